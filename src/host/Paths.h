#pragma once

#include <filesystem>

// Where a build's made resources lie, and where the system keeps a player's files for good.
std::filesystem::path shippedResources();
std::filesystem::path playersData();
