#include "shell/TestCircleList.h"

#include "support/ShellTest.h"

namespace {

class CircleListTest : public ShellTest {
protected:
    Own<TestCircleList> wheel;
    std::vector<NodePtr> items;
    std::vector<int> rests;

    void build(int amount, double interval, TestCircleList::Axis axis = TestCircleList::Axis::x) {
        showNodes(R"({Style="group",Name="cut",Size={800,400},Position={80,80}},
                     {Style="group",Name="items",Size={0,0},Position={480,320}})");
        items.clear();
        rests.clear();
        wheel = own<TestCircleList>(
            agent, amount, interval,
            [&](int) { return items.emplace_back(symbols["items"].getNode()->add()); }, axis,
            TestCircleList::Feel{.scale = 0.4, .bright = 0.5});
        wheel->addScroll(symbols["cut"], symbols["cut"]);
        wheel->evMoveEnd.always([&](int selected) { rests.push_back(selected); });
    }
    // The finger comes down on another item than the selected one, and makes a step each frame; it leaves in
    // the frame of the last one.
    int flick(const std::vector<double>& steps) {
        Point finger = place(symbols["cut"]);
        finger.x += 250;
        press(finger.x, finger.y);
        for (size_t i = 0; i < steps.size(); ++i) {
            input.touch(TouchKind::move, finger.x += steps[i], finger.y);
            if (i + 1 < steps.size()) frame();
        }
        release(finger.x, finger.y);
        play(3);
        EXPECT_FALSE(wheel->isMoving());
        return rests.empty() ? 0 : rests.back();
    }
};

TEST_F(CircleListTest, everyFlickComesToRestOnAnItem) {
    auto rested = [](int frames) {
        std::vector<double> steps(frames, 5.0);
        steps.insert(steps.end(), 10, 0.0);
        return steps;
    };
    std::vector<double> back(12, 10.0);
    back.insert(back.end(), 4, -5.0);
    struct {
        const char* what;
        double interval;
        std::vector<double> steps;
        int selected;
    } cases[] = {
        {"a tap on the second", 400, {}, 2},
        {"150 pixels to the right, and a rest", 400, rested(30), 7},
        {"100 pixels, and a rest", 400, rested(20), 1},
        {"100 pixels, and already on the way back", 400, back, 7},
        {"the fastest", 400, {30}, 7},
        {"the fastest after 350 pixels", 400, std::vector<double>(7, 50.0), 6},
        {"one whose forces would balance for ever", 45, {-25, -10, -10}, 0},
    };
    for (auto& each : cases) {
        SCOPED_TRACE(each.what);
        build(7, each.interval);
        const int selected = flick(each.steps);
        EXPECT_EQ(rests.size(), 1u);
        if (each.selected) {
            EXPECT_EQ(selected, each.selected);
        }
        EXPECT_EQ(items.at(wheel->getSelected() - 1)->x, 0) << "the selected item stands in the middle";
    }
}

TEST_F(CircleListTest, theRowHasNoEnd) {
    build(8, 100, TestCircleList::Axis::y);
    auto places = [&] {
        std::vector<double> all;
        for (auto& item : items) all.push_back(item->y / 100);
        return all;
    };
    EXPECT_EQ(places(), (std::vector<double>{0, 1, 2, 3, 4, -3, -2, -1}));
    EXPECT_EQ(items[3]->scalex, 0) << "too small to be seen, and not mirrored";
    for (int round = 0; round < 2; ++round) {
        wheel->setStartPosition(2);
        EXPECT_EQ(places(), (std::vector<double>{-2, -1, 0, 1, 2, 3, 4, -3}));
    }
    EXPECT_EQ(wheel->getSelected(), 3);
    EXPECT_TRUE(rests.empty());
}

} // namespace
