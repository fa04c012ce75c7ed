#pragma once

#include "host/Geometry.h"

// Conversions between the four coordinate spaces of the table:
// orvik    the design screen, origin at the top left, y downward
// ccs      widgets, origin at the bottom left, y downward; the files of the layouts count it upward
// table    origin at the table's centre, y upward
// physics  table space in 16.16 fixed point, 1.0 = 480 table pixels
namespace formula {
double distance(double x1, double y1, double x2, double y2);
// Which part of the spin disc an offset lies in: 1 top, 2 left, 3 bottom, 4 right, 5 centre.
int getSpinArea(double x, double y);

Point table2ccs(double x, double y);
Point ccs2table(double x, double y);
Point table2physics(double x, double y); // whole numbers, rounded up
Point physics2table(double x, double y);
Point physics2ccs(double x, double y);
Point ccs2physics(double x, double y);
Point orvik2table(double x, double y);
Point table2orvik(double x, double y);
Point orvik2ccs(double x, double y);
Point ccs2orvik(double x, double y);
Point physics2orvik(double x, double y);
Point orvik2physics(double x, double y);

// The power bar's 0..99 and the shot force. Each rounds up, so going there and back gains a step.
int forceOfPower(double power);
int powerOfForce(double force);
} // namespace formula
