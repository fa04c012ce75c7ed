#pragma once

#include <string>

#include "host/Record.h"

// Reads templates, the game's read-only definitions. Every reader of a family is a namespace like this one,
// built on these functions. The records are shared and stay for the life of the program; a missing one is
// reported by name and reads as an empty record, so that a screen shows gaps and goes on.
namespace GameConfig {
const Record& readTemplate(const std::string& dottedPath); // "data.templateData.loading.loading_main"
const Record& readTemplateByID(const std::string& id);     // "10401001"
std::string templatePath(const std::string& id);           // empty when no family has the id
const Record& readJson(const std::string& uri);            // read once, until clearCache
void clearCache();
} // namespace GameConfig
