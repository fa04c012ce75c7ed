#pragma once

#include <map>
#include <memory>
#include <string>

#include "host/Record.h"

struct Sheet;

// The toolkit's part that keeps every property list and sprite sheet of the run.
struct SheetCache {
    std::map<std::string, RecordPtr, std::less<>> documents;
    std::map<std::string, std::shared_ptr<const Sheet>, std::less<>> sheets;
};
