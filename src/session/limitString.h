#pragma once

#include <string>
#include <string_view>

// Checks a nickname, for the player who types it and again on the server: "310200" valid, "310202" a
// character that isn't allowed, "310203" too long, "310204" empty.
std::string limitString(std::string_view text);
