#pragma once

#include <string>

// A name for who can't think of one: two to six characters.
std::string randomNickName();
