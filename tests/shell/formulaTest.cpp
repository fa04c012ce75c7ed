#include "shell/formula.h"

#include <gtest/gtest.h>

#include "shell/define.h"

namespace {

void expectPoint(Point point, double x, double y) {
    EXPECT_DOUBLE_EQ(point.x, x);
    EXPECT_DOUBLE_EQ(point.y, y);
}

// These numbers reach the server: they must not change by a unit.
TEST(Formula, convertsBetweenTheSpacesOfTheTable) {
    using namespace formula;
    expectPoint(table2physics(-216, 0), -29491, 0);
    expectPoint(table2physics(13, -13), 1775, -1774);
    expectPoint(table2ccs(0, 0), 480, -266);
    for (auto [x, y] : {Point{-432, 216}, Point{100.5, -3}}) {
        expectPoint(ccs2table(table2ccs(x, y).x, table2ccs(x, y).y), x, y);
        expectPoint(orvik2table(table2orvik(x, y).x, table2orvik(x, y).y), x, y);
    }
    EXPECT_EQ(T_PHYSICS::LINE_CUT, -55705);
}

TEST(Formula, powerAndForceRoundUpEachWay) {
    EXPECT_EQ(formula::forceOfPower(50), 26480);
    EXPECT_EQ(formula::powerOfForce(26480), 51);
    EXPECT_EQ(formula::forceOfPower(99), T_PHYSICS::HIT_MAX);
}

TEST(Formula, partsOfTheSpinDisc) {
    struct {
        double x, y;
        int area;
    } cases[] = {{0.1, 0.1, 5}, {0.8, 0, 4}, {0, 0.8, 3}, {0, -0.8, 1}, {-0.8, 0, 2}};
    for (auto& [x, y, area] : cases) EXPECT_EQ(formula::getSpinArea(x, y), area) << x << " " << y;
}

} // namespace
