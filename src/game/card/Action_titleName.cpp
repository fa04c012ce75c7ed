#include "game/card/Action_titleName.h"

#include "shell/Config_dialog.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr const char* alone = "19001001"; // the beginner's title
constexpr size_t c = 2;
constexpr double leaving = 0.25;
constexpr double clipLength = 20; // frames, of a and b

char letterOf(size_t place) {
    return static_cast<char>('a' + place);
}

// Where a place shows its picture; the last one also has a band and a gem.
std::vector<std::pair<std::string, std::string>> containers(size_t place, int slot) {
    const std::string letter(1, letterOf(place)), end = "_" + std::to_string(slot);
    std::vector<std::pair<std::string, std::string>> all = {{"cont_titlename_txt_" + letter + end, letter}};
    if (place == c) {
        all.push_back({"cont_titlename_c2_bg" + end, "c2"});
        all.push_back({"cont_titlename_diamond_c3" + end, "c3"});
    }
    return all;
}

} // namespace

std::string titleText(const TitleIds& title) {
    std::string text;
    if (title.size() >= 4 && title[3] == alone) return Config_dialog::getTitleNameText(alone).text();
    for (size_t i = 0; i < std::min<size_t>(title.size(), 3); ++i)
        text += Config_dialog::getTitleNameText(title[i]).text();
    return text;
}

Action_titleName::Action_titleName(UIBase& father, const TitleIds& title)
    : GameAction("act_titleName", father),
      before_(placed(title)),
      burst_(own<GameAction>("act_titleName_generalFX", father)) {
    draw(before_, 1);
}

Action_titleName::Places Action_titleName::placed(const TitleIds& title) {
    if (title.size() >= 4 && title[3] == alone) return {"", "", alone};
    if (title.size() < 3) return {};
    return {title[0], title[1], title[2]};
}

void Action_titleName::draw(const Places& ids, int slot) {
    for (size_t place = 0; place < ids.size(); ++place) {
        if (ids[place].empty()) continue;
        for (auto& [container, kind] : containers(place, slot)) {
            if (kind == "c3" && ids[place] == alone) continue;
            const std::string file = "img_titlename_" + kind + "_" + ids[place] + ".png";
            pictures_[container] =
                symbols[container].getNode()->add<Image>("res://ani/asset/general/img/" + file);
        }
    }
    symbols["nod_titlename_diamond_c3_FX"].setVisible(!ids[c].empty() && ids[c] != alone);
}

void Action_titleName::leave(size_t place) {
    for (auto& [container, kind] : containers(place, 1))
        if (auto picture = pictures_.find(container); picture != pictures_.end())
            transition::fadeOut(rtAgent, *picture->second, leaving);
}

void Action_titleName::titleNameChange(const TitleIds& title, std::function<void()> done) {
    Places after = placed(title);
    std::deque<size_t> changed;
    for (size_t place = 0; place < after.size(); ++place) {
        if (after[place] == before_[place])
            after[place].clear();
        else if (after[place].empty())
            leave(place);
        else
            changed.push_back(place);
    }
    if (changed.empty()) {
        if (done) done();
        return;
    }
    draw(after, 2);
    timeline().setCurrentFrame(clipLength *
                               static_cast<double>(changed.front())); // old and new don't overlap
    playNext(std::move(changed), std::move(done));
}

// One after another; light bursts behind the last.
void Action_titleName::playNext(std::deque<size_t> places, std::function<void()> done) {
    const size_t place = places.front();
    places.pop_front();
    auto left = std::make_shared<int>(places.empty() ? 2 : 1);
    auto ended = [this, left, places, done = std::move(done)] {
        if (--*left > 0) return;
        if (!places.empty()) return playNext(places, done);
        if (done) done();
    };
    if (places.empty()) burst_->play("act_titlename_generalFX", ended);
    play(std::string("act_titlename_") + letterOf(place), [this, place, ended] {
        // The next clip shows the first slot again.
        for (auto& [container, kind] : containers(place, 1))
            if (auto picture = pictures_.find(container); picture != pictures_.end())
                picture->second->remove();
        ended();
    });
}
