#include "support/ToolkitTest.h"
#include "toolkit/gameui/ListView.h"
#include "toolkit/gameui/ListViewPanel.h"
#include "toolkit/gameui/ListViewPanel2.h"
#include "toolkit/gameui/WaterflowLayoutPanel.h"
#include "toolkit/ui/Node.h"

using gameui::ListItem;
using gameui::ListViewPanel;
using gameui::ListViewPanel2;
using gameui::WaterflowLayoutPanel;

// Items of 100 by 100 that note where their list puts them.
struct ListTest : ToolkitTest {
    struct Cell : ListItem {
        explicit Cell(int n) : number(n) {}
        Size getSize() const override { return {100, 100}; }
        void placeAt(double x, double y) override { at = {x, y}; }
        int number;
        Point at;
    };
    std::vector<std::unique_ptr<Cell>> cells;
    gameui::ItemPanel::ItemMaker maker = [this](UIBase&, int number) {
        return cells.emplace_back(std::make_unique<Cell>(number)).get();
    };

    // A list of 300 by 300 in the middle of the screen.
    template <class T = ListViewPanel2>
    T& showList(const std::string& keys) {
        showNodes("{Name='list',Size={300,300},Position={330,170}," + keys + "}");
        return symbols.get<T>("list");
    }
    static constexpr const char* down =
        "ctype='ListViewObjectData',UserData='a=ListViewPanel2',DirectionType=0";
    static constexpr const char* flow = "ctype='ScrollViewObjectData',ScrollDirectionType='Vertical'";

    std::vector<double> rows() const {
        std::vector<double> all;
        for (auto& cell : cells) all.push_back(cell->at.y);
        return all;
    }
    // How far the items have moved up.
    double scrolled(UIBase& list) {
        Point corner = list.getNode()->children().back()->localToScreen({0, 0});
        return list.getNode()->localToScreen({0, -300}).y - corner.y;
    }
    void fling(double way) {
        press(480, 320);
        for (int i = 1; i <= 8; ++i) drag(480, 320 + way * i / 8);
        release(480, 320 + way);
    }
};

TEST_F(ListTest, itemsFollowEachOther) {
    auto& list = showList(std::string(down) + ",ItemMargin=10");
    list.createList(maker, 5);
    EXPECT_EQ(rows(), (std::vector<double>{0, 110, 220, 330, 440}));
    EXPECT_EQ(list.getScrollMaxVal(), 240);
    list.createList(maker, 2);
    EXPECT_EQ(cells[6]->number, 7);
    EXPECT_EQ(cells[6]->at.y, 660);
    EXPECT_EQ(list.getScrollMaxVal(), 460);
    EXPECT_FALSE(list.touchNode()->scissor()) << "without ClipAble, items may shine beyond their list";

    list.setContainerPosition(1);
    EXPECT_EQ(scrolled(list), 0);
    list.setSize({}, 400);
    EXPECT_EQ(scrolled(list), 100) << "the items begin where the taller list begins";
    EXPECT_EQ(list.getScrollMaxVal(), 360);
    list.setSize({}, 300);
    list.setContainerPosition(7);
    EXPECT_EQ(scrolled(list), 460) << "the newest line stands at the bottom, whole";

    list.removeItem(1);
    list.refresh();
    EXPECT_EQ(cells[1]->at.y, 0);
}

TEST_F(ListTest, aListWithoutBounceStopsAndCanBeFilledAgain) {
    auto& list = showList(std::string(down) + ",ItemMargin=10");
    list.createList(maker, 5);
    fling(-120);
    play(2);
    EXPECT_EQ(scrolled(list), 240);
    fling(-60);
    list.remove();
    cells.clear();
    list.createList(maker, 5);
    play(0.2);
    EXPECT_EQ(scrolled(list), 240) << "what comes anew stands where the old was";
    press(480, 320);
    drag(480, 340);
    drag(480, 360);
    EXPECT_EQ(scrolled(list), 220);
    int refills = 0;
    for (int i = 0; i < 2; ++i)
        list.whenStill([&] {
            ++refills;
            list.remove();
            cells.clear();
            list.createList(maker, 2);
        });
    drag(480, 370);
    EXPECT_EQ(scrolled(list), 210) << "nothing takes the list out from under a finger";
    release(480, 380);
    EXPECT_EQ(refills, 0) << "nor stops its fling";
    play(2);
    EXPECT_EQ(refills, 1);
    EXPECT_EQ(scrolled(list), 0) << "the new ones are too few";
}

TEST_F(ListTest, whatIsToBeSeenStaysInSightAfterAFling) {
    auto& list = showList(std::string(down) + ",ItemMargin=10");
    list.createList(maker, 5);
    fling(-120);
    list.setContainerPosition(1);
    play(2);
    EXPECT_EQ(scrolled(list), 0);
}

TEST_F(ListTest, anEmptiedListMayBeResized) {
    auto& list = showList("Style='list_down'");
    list.createList(maker, 5);
    list.remove();
    list.setWidthOrHeight(200, {});
    list.createList(maker, 5);
    fling(-60);
    EXPECT_GT(scrolled(list), 0);
}

TEST_F(ListTest, aRefilledListStillTakesItsTaps) {
    auto& list = showList("Style='list_down'");
    int taps = 0;
    root->createTouchListener();
    root->touchNode()->evTapped.always([&](auto&&...) { ++taps; });
    for (int i = 0; i < 2; ++i) {
        list.createList(maker, 5);
        tap(480, 320);
        EXPECT_EQ(taps, 0);
        list.remove();
    }
}

// A line's own button deletes it: the list is built anew in the middle of the touch.
TEST_F(ListTest, anItemMayRebuildItsList) {
    auto& list = showList(down);
    int taps = 0;
    gameui::ItemPanel::ItemMaker buttons = [&](UIBase& container, int number) {
        auto touch = ui::getOrRegisterNode(agent, *container.getNode()->add());
        touch->withShape(ui::Rect({0, 0, 100, 100})).catchTap().catchTouch();
        touch->evTapped.always([&](auto&&...) {
            ++taps;
            list.remove();
            list.createList(buttons, 5);
        });
        return maker(container, number);
    };
    list.createList(buttons, 5);
    for (int i = 0; i < 3; ++i) tap(380, 220);
    EXPECT_EQ(taps, 3);
    EXPECT_EQ(list.getItems().size(), 5u);
}

TEST_F(ListTest, aShortListStaysWhereItIs) {
    auto& list = showList(std::string(down) + ",ItemMargin=10");
    list.createList(maker, 2);
    list.refresh();
    fling(-100);
    EXPECT_EQ(scrolled(list), 0);
    play(1);
    EXPECT_EQ(scrolled(list), 0);
}

TEST_F(ListTest, itemsFlowIntoRows) {
    struct Case {
        double gap;
        int alignment;
        std::vector<Point> places;
    };
    // The first row counts a gap after its last item too.
    const Case cases[] = {
        {0, 0, {{0, 0}, {100, 0}, {200, 0}, {0, 100}}},
        {0, 2, {{0, 0}, {100, 0}, {200, 0}, {200, 100}}},
        {10, 0, {{0, 0}, {110, 0}, {0, 110}, {110, 110}}},
    };
    for (auto& c : cases) {
        cells.clear();
        auto& list = showList<WaterflowLayoutPanel>(flow);
        list.setRowAndLineWidth(c.gap, c.gap);
        list.addItem(maker, 4);
        list.createList(c.alignment);
        for (size_t i = 0; i < 4; ++i) {
            EXPECT_EQ(cells[i]->at.x, c.places[i].x) << c.gap << " " << i;
            EXPECT_EQ(cells[i]->at.y, c.places[i].y) << c.gap << " " << i;
        }
    }
}

TEST_F(ListTest, whatHasBecomeShorterComesBack) {
    auto& list = showList<WaterflowLayoutPanel>(std::string(flow) + ",IsBounceEnabled=true");
    list.setRowAndLineWidth(0, 0);
    list.addItem(maker, 15);
    list.createList();
    list.setContainerPosition(15);
    EXPECT_EQ(scrolled(list), 200);
    for (int i = 0; i < 12; ++i) list.removeItem(1);
    list.refresh();
    EXPECT_EQ(scrolled(list), 0);
}

TEST_F(ListTest, areasMoveWhenATextGrows) {
    auto& list = showList<ListViewPanel>(
        "ctype='ListViewObjectData',DirectionType=0,ItemMargin=8,Children={"
        "{Name='area1',Size={300,100},Children={{Name='text',Size={300,100}}}},"
        "{Name='area2',Size={300,180}}}");
    EXPECT_EQ(symbols["area2"].getPosition().y, 108);
    EXPECT_EQ(list.getScrollMaxVal(), -12);
    double top = symbols["text"].getNode()->y;
    list.updata("area1", "text", 300, 140);
    EXPECT_EQ(symbols["area2"].getPosition().y, 148);
    EXPECT_EQ(symbols["text"].getNode()->y, top);
    EXPECT_EQ(list.getScrollMaxVal(), 28);
    fling(-100);
    play(2);
    EXPECT_EQ(scrolled(list), 28);
    list.updata("area1", "text", 300, 20);
    EXPECT_EQ(scrolled(list), 0) << "a shorter text does not stay above the panel";
}

TEST_F(ListTest, aListEndsWithItsLayout) {
    auto& list = showList(down);
    list.createList(maker, 5);
    std::weak_ptr<UIBase> left = list.weak();
    fling(-50);
    list.whenStill([] { ADD_FAILURE() << "there is nothing left to fill"; });
    root.reset();
    EXPECT_TRUE(left.expired());
    play(0.5);
}

TEST_F(ListTest, ofAGridThePlayerChoosesUpToALimit) {
    showNodes("");
    for (const char* type : {"gameui.Node", "gameui.Switch"}) {
        auto grid = own<gameui::ListView>(agent, *root);
        std::string story;
        auto make = [&](gameui::ListView& list, int index, int row, int line) {
            auto data = std::make_shared<gameui::Description>();
            data->type = type;
            data->name = std::to_string(index);
            data->width = data->height = 80;
            story += data->name + "@" + std::to_string(row) + std::to_string(line) + " ";
            auto item = gameui::createNode(list, data, {});
            item->toNode({}, agent);
            if (auto* toggle = dynamic_cast<gameui::Toggle*>(item.get())) toggle->setState(false);
            return item;
        };
        grid->createList(9, 2, 2, 1, make);
        EXPECT_EQ(story, "0@11 1@12 2@21 3@22 ");
        story.clear();
        grid->setItemPosition(200, 200);
        grid->setMultiChoose([](UIBase& item) { return item.name() != "0"; }, 2);
        grid->evItemSelected.always([&](UIBase& item) { story += "+" + item.name(); });
        grid->evClearSelected.always([&](UIBase& item) { story += "-" + item.name(); });
        grid->evConfirmChoose.always([&](const std::vector<UIBase*>& all) {
            for (UIBase* item : all) story += " " + item->name();
        });
        Point corner = grid->getNode()->localToScreen({0, 0});
        auto tapItem = [&](int number) {
            tap(corner.x + number % 2 * 100 + 50, corner.y + number / 2 * 100 + 50);
        };
        for (int number : {0, 1, 2, 3, 1, 3, 1}) tapItem(number);
        grid->confirmMultiChoose();
        EXPECT_EQ(story, "+1+2-1+3 2 3") << type;
        grid->clearChoose();
        tapItem(1);
        EXPECT_EQ(story, "+1+2-1+3 2 3+1") << type;

        // A choice may end the list.
        grid->evItemSelected.always([&](UIBase&) { grid->removeItems(); });
        tapItem(2);
        EXPECT_TRUE(grid->chosen().empty());
    }
}
