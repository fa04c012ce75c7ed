#pragma once

#include <string>

// How full a treasure box is: its level from 0 to 4, and the bar to the next one.
class FamousBox {
public:
    FamousBox() = default;
    FamousBox(std::string boxID, double levelScores, double specialScore)
        : id(std::move(boxID)), exp(levelScores), score(specialScore) {}

    std::string id;
    double exp = 0;   // what its levels have scored
    double score = 0; // what all boxes of the city held; only for the last one

    void updateScore(double more) { score += more; }

    int lv() const;
    double lastMaxExp() const; // where the level began
    double curLvExp() const { return exp - lastMaxExp(); }
    double maxExp() const; // what the level needs
};
