#include "game/cabinet/CueShow.h"

#include <algorithm>
#include <utility>

#include "host/App.h"
#include "host/Texture.h"
#include "shell/aniCacher.h"

namespace {

constexpr std::array bodyNodes = {"dalun_01",   "houba_01",   "houba_02",   "houba_03",  "houba_04",
                                  "qianjie_01", "qianjie_02", "qianjie_03", "qianjie_04"};
constexpr std::array slotNodes = {"dalun", "houba", "jieya", "qianjie", "xianjiao", "pitou"};

void drop(std::vector<std::shared_ptr<Picture>>& pictures) {
    for (auto& picture : pictures) picture->remove();
    pictures.clear();
}

} // namespace

CueShow::CueShow(UIBase& father, Cue::Ptr cue) : GameAction("act_cueShow", father), cue_(std::move(cue)) {
    drawBody();
    for (int slot = 1; slot <= Cue::slots; ++slot) changeEquip(slot, cue_->equip(slot));
}

void CueShow::drawBody() {
    const TextureRecord& show = cue_->data.show;
    the<Textures>().get(show.image, true)->load(); // seen from afar it must not flicker
    const Animation& sheet = aniCacher::getAni(show.path);
    drop(body_);
    for (size_t i = 0; i < std::min(bodyNodes.size(), show.sprite.size()); ++i) {
        DisplayNode& place = *symbols["cont_cueShow_skin_" + std::string(bodyNodes[i])].getNode();
        body_.push_back(newSpriteWith(place, rtAgent, sheet, show.sprite[i]));
    }
}

void CueShow::changeEquip(int slot, const Equip& part) {
    const TextureRecord& pieces = cue_->data.indexType == "sCue" ? part.sCue : part.nCue;
    const Animation& sheet = aniCacher::getAni(pieces.path);
    auto& pictures = parts_.at(slot - 1);
    drop(pictures);
    for (size_t i = 0; i < pieces.sprite.size(); ++i) {
        const std::string place =
            "cont_cueShow_equip_" + std::string(slotNodes[slot - 1]) + "_0" + std::to_string(i + 1);
        pictures.push_back(newSpriteWith(*symbols[place].getNode(), rtAgent, sheet, pieces.sprite[i]));
    }
}

void CueShow::clip(const std::string& name, Done done) {
    onTheWay_ = false;
    play("act_cueShow_" + name, std::move(done));
}

void CueShow::turn(const char* name, Done done) {
    slot_ = 1;
    open_ = false;
    clip(name, std::move(done));
}

void CueShow::openCuePart(int slot, Done done) {
    slot_ = slot;
    open_ = true;
    clip("open_part_" + std::to_string(slot), std::move(done));
    evOpen(slot);
}

void CueShow::closeCuePart(int slot, Done done) {
    open_ = false;
    clip("close_part_" + std::to_string(slot), std::move(done));
}

void CueShow::moveOutCuePart(int slot, Done done) {
    clip("part_" + std::to_string(slot) + "_out", std::move(done));
}

void CueShow::moveInCuePart(int slot, Done done) {
    clip("part_" + std::to_string(slot) + "_in", std::move(done));
}

void CueShow::moveCue(int from, int to, Done done) {
    slot_ = from;
    if (from == to) {
        if (done) done();
        return;
    }
    const int next = to > from ? from + 1 : from - 1;
    clip(std::to_string(from) + "_to_" + std::to_string(next),
         [this, next, to, done = std::move(done)] { moveCue(next, to, done); });
}

void CueShow::lookAt(int slot, bool open, Done done) {
    wish_ = {slot, open, std::move(done)};
    if (!onTheWay_) goOn(true); // the slot that is open already closes and opens again
}

void CueShow::goOn(bool starting) {
    const Done next = [this] { goOn(); };
    if (open_ && (starting || slot_ != wish_.slot || !wish_.open)) {
        closeCuePart(slot_, next);
    } else if (slot_ != wish_.slot) {
        moveCue(slot_, slot_ + (wish_.slot > slot_ ? 1 : -1), next);
    } else if (!open_ && wish_.open) {
        openCuePart(slot_, next);
    } else {
        onTheWay_ = false;
        if (Done done = std::move(wish_.done)) done();
        return;
    }
    onTheWay_ = true; // which each clip ends, unless it is told so
}

void CueShow::changeCue(Cue::Ptr cue, Done done) {
    cue_ = std::move(cue);
    cueHide([this, done = std::move(done)] {
        drawBody();
        cueShow(done);
    });
}
