#pragma once

#include <filesystem>

#include "Level.h"

// Levels as the records that the game reads.
namespace maps {

// Every map: the balls, the shots and what they pot.
struct Record {
    explicit Record(const Places& places);
    void add(const char* name, const std::string& value) {
        text_ += std::string(",\n    ") + name + " = " + value;
    }
    void addShots(const std::vector<Step>& steps);
    void save(const std::filesystem::path& folder, const std::string& id) const;

private:
    std::string text_;
};

std::string listOf(const std::vector<std::string>& items);
std::string text(double number, int parts = 10); // rounded to so many parts of one
std::string text(Vec place);

void saveRoadLevel(const std::filesystem::path& folder, const std::string& id, const Level& level,
                   bool isKBall = false);

} // namespace maps
