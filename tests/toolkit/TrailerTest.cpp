/*
 * Runs the ready-made effects on nodes, labels and lists, and checks where they begin, where they
 * stop and that they report their end once. The fixture counts the reports in ends, which most
 * tests pass in as end. showRows() has to come first wherever rows(), shown() or symbols are used,
 * as it creates the widgets they look up. Time passes only through play() and frame(), so states
 * in between can be checked at chosen moments.
 */
#include "toolkit/effects/trailer.h"

#include <fmt/format.h>

#include "support/ToolkitTest.h"
#include "toolkit/display/Stages.h"

struct TrailerTest : ToolkitTest {
    int ends = 0;
    std::function<void()> end = [this] { ++ends; };

    // Five rows, and a number.
    void showRows() {
        std::string rows;
        for (int i = 1; i <= 5; ++i)
            rows += "{Style='row',Name='row" + std::to_string(i) + "',Size={400,60},Position={480," +
                    std::to_string(600 - 80 * i) + "}},";
        // The rows stand 80 apart, from y = 520 for row1 to y = 200 for row5.
        showNodes(rows + "{Style='text',Name='txt',Size={200,32},Position={20,40},LabelText='0'}");
    }
    trailer::Widgets rows() {
        trailer::Widgets all;
        for (int i = 1; i <= 5; ++i) all.push_back(&symbols["row" + std::to_string(i)]);
        return all;
    }
    // One sign for each row from the first to the fifth, "+" for visible and "-" for hidden.
    std::string shown() {
        std::string text;
        for (UIBase* row : rows()) text += row->visible() ? '+' : '-';
        return text;
    }
};

TEST_F(TrailerTest, nodesGoFromOneLookToAnother) {
    struct Case {
        const char* name;
        std::function<void(DisplayNode&)> start;
        const char *first, *last; // x, y, scales, rotation, alpha
    };
    using namespace trailer;
    // The first look is compared before any frame has run, so an effect has to set its start at
    // once. The case for rotation, which gets no callback, calls end() itself to keep the count
    // the same.
    const Case cases[] = {
        {"moveDistance", [&](auto& n) { moveDistance(agent, n, 1, 5, 6, end); }, "10 20 2 3 1 1",
         "15 26 2 3 1 1"},
        {"moveFromDistance", [&](auto& n) { moveFromDistance(agent, n, 1, 5, 6, end); }, "15 26 2 3 1 1",
         "10 20 2 3 1 1"},
        {"appearMoveIn", [&](auto& n) { appearMoveIn(agent, n, 1, 5, {}, end); }, "5 20 2 3 1 0",
         "10 20 2 3 1 1"},
        {"appearMoveOutFromDistance", [&](auto& n) { appearMoveOutFromDistance(agent, n, 1, 5, 6, end); },
         "10 20 2 3 1 1", "5 14 2 3 1 0"},
        {"appearIn", [&](auto& n) { appearIn(agent, n, 1, 0, 0, end); }, "10 20 0 0 1 0", "10 20 2 3 1 1"},
        {"appearOut", [&](auto& n) { appearOut(agent, n, 1, 4, 5, end); }, "10 20 2 3 1 0", "10 20 4 5 1 1"},
        {"appearalphaOut", [&](auto& n) { appearalphaOut(agent, n, 1, 4, 5, end); }, "10 20 2 3 1 1",
         "10 20 4 5 1 0"},
        {"scale", [&](auto& n) { scale(agent, n, 1, 1, 2, 3, 4, end); }, "10 20 1 2 1 1", "10 20 3 4 1 1"},
        {"scaleOut", [&](auto& n) { scaleOut(agent, n, 1, 3, {}, end); }, "10 20 2 3 1 1", "10 20 3 3 1 1"},
        {"scaleIn", [&](auto& n) { scaleIn(agent, n, 1, 0, {}, end); }, "10 20 0 0 1 1", "10 20 2 3 1 1"},
        {"flash", [&](auto& n) { flash(agent, n, 1, end); }, "10 20 2 3 1 0", "10 20 2 3 1 0"},
        {"rotation", [&](auto& n) { rotation(agent, n, 1, 4), end(); }, "10 20 2 3 1 1", "10 20 2 3 4 1"},
        {"elasticityShow", [&](auto& n) { elasticityShow(agent, n, 1, 0, 20, 15, 20, end); }, "0 20 2 3 1 1",
         "10 20 2 3 1 1"},
        {"elasticityShow without a way", [&](auto& n) { elasticityShow(agent, n, 0.9, 5, 5, 5, 5, end); },
         "5 5 2 3 1 1", "10 20 2 3 1 1"},
        {"elasticityScale", [&](auto& n) { elasticityScale(agent, n, 1, 0, 0, 4, 4, end); }, "10 20 0 0 1 1",
         "10 20 2 3 1 1"},
    };
    for (const Case& each : cases) {
        auto node = std::make_shared<DisplayNode>();
        node->setPosition(10, 20);
        node->setScale(2, 3);
        node->rotation = 1;
        auto look = [&] {
            // Six digits are enough to compare and hide the small remainders of the arithmetic.
            return fmt::format("{:.6g} {:.6g} {:.6g} {:.6g} {:.6g} {:.6g}", node->x, node->y, node->scalex,
                               node->scaley, node->rotation, node->color.a);
        };
        each.start(*node);
        EXPECT_EQ(look(), each.first) << each.name;
        // A little longer than the longest effect, so that the last look is final.
        play(1.1);
        EXPECT_EQ(look(), each.last) << each.name;
        // Sets the counter back, so that a missing or doubled report is blamed on its own case.
        EXPECT_EQ(std::exchange(ends, 0), 1) << each.name;
    }
}

TEST_F(TrailerTest, numbersCountInSteps) {
    showRows();
    gameui::Label& label = symbols.label("txt");
    struct Case {
        double from, to, step;
        const char *middle, *last;
    };
    // Halfway lie 5, 2.35, 0.035 and 4.5. What falls between two steps is shown as the upper one:
    // "2.4", "0.04" and "5", also when counting down.
    for (const Case& each : {Case{0, 10, 1, "5", "10"}, Case{0, 4.7, 0.1, "2.4", "4.7"},
                             Case{0, 0.07, 0.01, "0.04", "0.07"}, Case{9, 0, 1, "5", "0"}}) {
        trailer::changeTextNumber(agent, label, 1, each.from, each.to, each.step, end);
        play(0.5);
        EXPECT_EQ(label.getText(), each.middle);
        play(0.5);
        EXPECT_EQ(label.getText(), each.last);
    }
    EXPECT_EQ(ends, 4);
}

TEST_F(TrailerTest, widgetsAreRightAgainWhenTheyHaveLeft) {
    showRows();
    UIBase& row = symbols["row1"];
    // Remembered before anything moves; the later checks measure against it.
    Point home = row.getPosition();
    trailer::uiNodeFadeOut(agent, row, 0.5, end);
    // Runs together with the fade. The place is already restored when the callback is called, so
    // the callback may start the next effect from there.
    trailer::uiNodeMoveOut(agent, row, 0.5, {}, 0, [&] {
        EXPECT_EQ(row.getPosition().y, home.y);
        end();
    });
    play(0.4);
    EXPECT_EQ(row.getPosition().x, home.x);
    EXPECT_NE(row.getPosition().y, home.y);
    play(0.2);
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(row.visible());
    // The row is hidden but opaque again, so whoever shows it next need not repair its alpha.
    EXPECT_EQ(row.getNode()->color.a, 1);

    trailer::drop(agent, row, 0.5, end);
    play(0.7);
    EXPECT_TRUE(row.visible());
    EXPECT_NEAR(row.getPosition().y, home.y, 1e-9);
    trailer::packUp(agent, row, 0.5, end);
    play(0.7);
    EXPECT_FALSE(row.visible());
    EXPECT_EQ(row.getPosition().y, home.y);
    EXPECT_EQ(ends, 4);
}

TEST_F(TrailerTest, listsComeAndGoRowByRow) {
    showRows();
    trailer::listViewMoveIn(agent, rows(), 0.3, 0.1, 3, end);
    EXPECT_EQ(shown(), "+----");
    play(0.15);
    // The second row follows after 0.1 seconds. At that pace the fifth would wait until 0.4, yet
    // all five show by 0.35: the later rows do not each wait their turn.
    EXPECT_EQ(shown(), "++---");
    play(0.2);
    EXPECT_EQ(shown(), "+++++");
    EXPECT_EQ(ends, 1);
    play(1);
    trailer::listViewMoveOut(agent, rows(), 0.05, 0.1, 3, end);
    play(0.12);
    EXPECT_EQ(shown(), "-++++");
    // Taken away while the list is still leaving. The effect must skip it and still report its
    // end.
    symbols["row3"].remove(); // what is gone is left out
    play(0.3);
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(symbols["row5"].visible());
}

TEST_F(TrailerTest, aDroppedThingComesToRestOnItsGround) {
    auto node = std::make_shared<DisplayNode>();
    node->setPosition(0, 300);
    trailer::gravityDrop(agent, *node, 50, 0, 30, 0, 2000, end);
    double lowest = 0;
    // Stops at the end of the effect or after 300 frames, so a drop that never rests fails the
    // count below instead of hanging.
    for (int i = 0; i < 300 && !ends; ++i) {
        frame();
        // A larger y is further down, so the maximum is the deepest point; the ground is at 300.
        lowest = std::max(lowest, node->y);
    }
    EXPECT_EQ(ends, 1);
    EXPECT_NEAR(node->y, 300, 3);
    EXPECT_LT(lowest, 320); // within the way of one frame
}

TEST_F(TrailerTest, effectsRunUntilTheyAreCancelled) {
    showRows();
    UIBase& row = symbols["row1"];
    trailer::Effect shake = trailer::shakeInterval(agent, row, 0.5, 0.1, 2, 0.2);
    play(0.6);
    EXPECT_NEAR(row.getNode()->rotation, 0.2, 0.04);
    shake.cancel();
    // After cancelling, the rotation has this second to get back to 0.
    play(1);
    EXPECT_NEAR(row.getNode()->rotation, 0, 1e-9);

    gameui::Label& label = symbols.label("txt");
    trailer::Effect texts = trailer::uiNodeChangeText(agent, label, "a", "b", 0.5);
    std::string seen;
    for (int i = 0; i < 4; ++i) {
        play(0.5);
        seen += label.getText();
    }
    // The text changes as often as it is read here, so which of the two comes first is left open,
    // but they must alternate.
    EXPECT_TRUE(seen == "abab" || seen == "baba") << seen;
    texts.cancel();
    // No frame runs after cancel(), so it must restore the alpha itself.
    EXPECT_EQ(label.getNode()->color.a, 1);
}

TEST_F(TrailerTest, aFlashEndsWithItsAgent) {
    auto white = [&] {
        // The frame comes first, so that the pixel shows the present state and not the one before
        // the last change.
        frame();
        return display.readPixels().pixels[0] == '\xff';
    };
    trailer::flashScreen(agent, 0.1, end);
    EXPECT_TRUE(white());
    play(0.2);
    EXPECT_FALSE(white());
    EXPECT_EQ(ends, 1);
    RtAgent short_(agent);
    trailer::flashScreen(short_, 1, end);
    EXPECT_TRUE(white());
    // The flash would last a whole second; removing its agent clears the screen by the next frame.
    short_.remove();
    EXPECT_FALSE(white());
}

TEST_F(TrailerTest, scrollsUnrollAndRollUp) {
    showRows();
    UIBase &bt = symbols["row1"], &icon = symbols["row2"], &font = symbols["row3"];
    trailer::Scrolls scrolls(agent, {{bt, icon, font}});
    // The constructor hides the three widgets of the scroll at once; the other rows are untouched.
    EXPECT_EQ(shown(), "---++");
    scrolls.scorllFlash(0.4, end);
    play(1);
    EXPECT_EQ(shown(), "+++++");
    EXPECT_NEAR(font.getScale().x, 1, 1e-9);
    EXPECT_EQ(ends, 1);
    scrolls.scorllLeaveFlash(0.4, end);
    play(1);
    EXPECT_FALSE(bt.visible());
    // The font stays rolled up with a scale of 0, from which scorllFlash would have to unroll it
    // again.
    EXPECT_EQ(font.getScale().x, 0);
    EXPECT_EQ(ends, 2);
}
