#pragma once

#include <string>

#include "physics/Table.h"

// The start-up globals: the design screen, and how the table (physics/Table.h) lies on it.
inline constexpr double WIDTH = 960, HEIGHT = 640;
inline constexpr double XZERO = 480, YZERO = 374; // the table's centre on the design screen
inline constexpr double BALLR = 13;               // for drawing and placing; the physics has its own
inline constexpr double REQUESTINTERVAL = 0.1;    // seconds: scripted moves, and live messages to the server

std::string defaultBallImage(int ball);       // the match balls
std::string defaultLadderBallImage(int ball); // the ball faces of menus
