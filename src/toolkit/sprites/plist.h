#pragma once

#include <string_view>

#include "host/Record.h"

// Property lists in their XML and binary forms: sprite sheets and particle documents.
namespace plist {

Result<Record> parse(std::string_view text);
// Read once and kept; the path counts from res://.
Result<RecordPtr> parseUri(std::string_view uri);

} // namespace plist
