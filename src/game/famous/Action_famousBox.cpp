#include "game/famous/Action_famousBox.h"

#include <fmt/format.h>

#include "shell/publicFuncs.h"

namespace {

constexpr int highest = 4, places = 8, glows = 3;
constexpr const char* sheet = "res://ani/asset/main/act/act_main_01.plist";

void clear(std::vector<std::shared_ptr<Picture>>& pictures) {
    for (auto& picture : pictures) picture->remove();
    pictures.clear();
}

} // namespace

// Each part stands in two places, of which the layout mirrors one.
void Action_famousBox::drawBox(Pictures& pictures, const char* place, int level) {
    clear(pictures);
    for (int i = 1; i <= places; ++i)
        pictures.push_back(publicFuncs::createOneImgWithPlist(
            rtAgent, symbols[place + std::to_string(i)], sheet,
            fmt::format("img_famous_treasure_{}_{}.png", level, (i + 1) / 2)));
}

void Action_famousBox::drawBall(int level) {
    clear(ball_);
    for (const char* place : {"cont_treasure_ball_is", "cont_treasure_ball_os"})
        ball_.push_back(publicFuncs::createOneImgWithPlist(rtAgent, symbols[place], sheet,
                                                           fmt::format("img_famous_ball_{}.png", level)));
}

void Action_famousBox::setBox(int level) {
    timeline().cancel(); // a change that is under way
    timeline().setCurrentFrame(0);
    clear(change_);
    drawBox(box_, "cont_treasure_box_", level);
    drawBall(level);
    level_ = level;
}

void Action_famousBox::changeBox(int level, Done done) {
    if (level > highest || level == level_) {
        if (done) done();
        return;
    }
    play("act_treasure_ball_in", [this, level, done = std::move(done)] {
        drawBox(change_, "cont_treasure_fx_box_", level);
        drawBall(level);
        for (int glow = 1; glow <= glows; ++glow)
            symbols["rec_treasure_golw_" + std::to_string(glow)].setVisible(glow == level - 1);
        play("act_treasure_ball_out", [this, level, done] {
            drawBox(box_, "cont_treasure_box_", level);
            level_ = level;
            if (done) done();
        });
    });
}

void Action_famousBox::getBox(Done done) {
    openBox([this, done = std::move(done)] { closeBox(done); });
}

void Action_famousBox::exchangeBox(Done done) {
    play("act_treasure_box_disappear", [this, done = std::move(done)] {
        setBox(0);
        play("act_treasure_box_appear", done);
    });
}
