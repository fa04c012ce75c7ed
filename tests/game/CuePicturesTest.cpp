#include "game/cue/Cue.h"
#include "game/profile/Config_city.h"
#include "game/profile/Config_head.h"
#include "support/ToolkitTest.h"
#include "toolkit/display/Stages.h"
#include "toolkit/text/Text.h"

namespace {

// The templates with their pictures and texts, to look at in build/screens/profile.
class CuePicturesTest : public ToolkitTest {
protected:
    Stage2DPtr stage = the<Stages>().newStage2D("page");

    NodePtr cell(int index, int columns, double w, double h, double x = 70, double y = 60) {
        NodePtr node = stage->add();
        node->setPosition(x + index % columns * w, y + index / columns * h);
        return node;
    }
    void write(DisplayNode& node, const std::string& text, double x, double y, int size = 16) {
        auto label = node.add<Text>(gameui::cacheTTF("res://launcher/fnt/font_sys.ttf", size), text);
        label->setAnchor(-0.5, -0.5);
        label->setPosition(x, y);
    }
    void look(const std::string& name) {
        frame();
        savePicture("profile/" + name);
        stage->clear();
    }
};

TEST_F(CuePicturesTest, cues) {
    int index = 0;
    for (const std::string& id : Cue::getCueIDList()) {
        Cue cue(id);
        NodePtr node = cell(index++ % 3, 1, 0, 210, 75, 80);
        ASSERT_TRUE(cue.createInBox(*node, agent)) << id;
        auto logo = cue.createLogo(*node, agent), name = cue.createLogoText(*node, agent);
        ASSERT_TRUE(logo && name) << id;
        logo->setPosition(130, 0);
        name->setPosition(245, 0);
        write(*node, cue.data.name + "|cffffffff\n" + cue.data.desc, 320, -60);
        for (int tech = 1; tech <= 3; ++tech) {
            cue.createIconTech(*node, agent, tech)->setPosition(560, 50 * tech - 100);
            write(*node, cue.data.descTech.at(tech - 1), 590, 50 * tech - 110);
        }
        write(*node, cue.data.cueDescTitle + "\n" + cue.data.cueDesc, 830, -70, 12);
        if (index % 3 == 0 || index == 13) look("cues_" + std::to_string((index + 2) / 3));
    }
}

TEST_F(CuePicturesTest, parts) {
    for (int quality = 1; quality <= 5; ++quality) {
        for (int slot = 1; slot <= Cue::slots; ++slot) {
            const Equip& part =
                Equip::getEquipByID(std::to_string(quality) + "050" + std::to_string(slot) + "001");
            NodePtr node = cell((quality - 1) % 3 * 6 + slot - 1, 6, 187, 210);
            ASSERT_TRUE(part.createIconWithBg(*node, agent));
            EXPECT_EQ(part.battle.create(*node->add(), agent) != nullptr, slot > 4)
                << "a match shows ferrule and tip";
            node->children().back()->setPosition(75, 0);
            write(*node, part.name + "|cffffffff\n" + part.desc, -60, 50, 11);
        }
        if (quality == 3 || quality == 5) look("parts_" + std::to_string(quality / 2));
    }
}

TEST_F(CuePicturesTest, headsAndCities) {
    int index = 0;
    for (const HeadData* head : Config_head::getHeadDataList(Config_head::getHeadIDList())) {
        NodePtr node = cell(index++, 12, 92, 130);
        head->icon.create(*node, agent)->setScale(0.6);
        write(*node, head->name, -40, 45, 14);
    }
    index = 0;
    for (const CityData* city : Config_city::getAllCityDatas()) {
        NodePtr node = cell(index++, 8, 140, 0, 80, 420);
        city->show.create(*node, agent)->setScale(0.5);
        write(*node, city->name, -20, 130);
    }
    look("heads");
}

} // namespace
