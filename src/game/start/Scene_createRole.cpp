#include "game/start/Scene_createRole.h"

#include <utility>

#include "game/profile/Config_city.h"
#include "game/profile/Config_talk.h"
#include "shell/aniCacher.h"
#include "shell/publicFuncs.h"
#include "shell/standing.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr double cardSpace = 400, dotSpace = 24, dotTime = 0.5;
constexpr double slip = 13; // pixels that are no swipe yet

} // namespace

Citys::Citys(RtAgent& owner, UIBase& father, const std::string& cityID)
    : GameWidget(owner, "slt_createCity", father) {
    const Record& cards = Config_city::getCityResList();
    auto card = newSpriteWith(*symbols["cont_slt_createCity_img"].getNode(), rtAgent,
                              aniCacher::getAni(cards["path"].text()), cards["sprite"][cityID].text());
    card->setScale(1.5);
}

Scene_createRole::Scene_createRole()
    : GameScene("scene_createrole"),
      part_(symbols, "create"),
      steps_(own<GameAction>("layer_create", symbols)) {
    steps_->timeline().setCurrentFrame(0);
    listen();
    catchSwipes();
    symbols["btn_create_1"].show();
    symbols["btn_create_2"].hide();
}

void Scene_createRole::listen() {
    auto tapped = [this](const char* button, auto handler) {
        listeners_ += selectors.listen(std::string(button) + "_evTapped", handler);
    };
    tapped("btn_create_last", [this] { evLast(); });
    tapped("btn_create_next", [this] { evNext(); });
    tapped("btn_create_talk", [this] { evTalk(packs_.at(getCurCity() - 1)); });
    tapped("btn_create_equip_detail", [this] {
        if (curEquip_) evSeeEquip(cue_->equip(curEquip_));
    });
    tapped("btn_create_cue_confirm", [this] { evEnter(); });
    tapped("btn_creat_cue_firm_desc", [this] { stand<Dialog_cueInfo>(*cue_); });
    auto shown = [this](bool numbers) {
        return [this, numbers] {
            property_->root().setVisible(numbers);
            secondDesc_->root().setVisible(!numbers);
            symbols.label("txt_create_property").setText(numbers ? "能力" : "介绍");
        };
    };
    listeners_ += selectors.listen("swh_creat_cueProperty_evOn", shown(true));
    listeners_ += selectors.listen("swh_creat_cueProperty_evOff", shown(false));
}

void Scene_createRole::catchSwipes() {
    publicFuncs::addCut(symbols["cut_create_slt_cue"]);
    UIBase& area = symbols["slide_create_slt_cue"];
    ui::TouchNodePtr touch = ui::getOrRegisterNode(rtAgent, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    auto placeOf = [&node = *area.getNode()](const ui::TouchEvent& finger) {
        return node.screenToLocal({finger.x, finger.y}).x;
    };
    swipe_ = ui::FreePress(*touch, {.down =
                                        [this, placeOf](auto& finger) {
                                            if (step_ != 2 || changing_ || dotLock_) swipe_.cancel();
                                            swipeStart_ = placeOf(finger);
                                        },
                                    .up =
                                        [this, placeOf](auto& finger) {
                                            const double way = placeOf(finger) - swipeStart_;
                                            if (finger.cancelled() || changing_ || std::abs(way) <= slip)
                                                return;
                                            (way > 0 ? evLastCue : evNextCue)();
                                        }});
}

void Scene_createRole::initCitys() {
    packs_ = Config_talk::getInitialTalkPackIDList();
    const auto cities = Config_city::getCitysIDList();
    wheel_ = own<TestCircleList>(
        rtAgent, static_cast<int>(packs_.size()), cardSpace,
        [&](int card) {
            UIBase& place = symbols["cont_create_slt_city"];
            return citys_.emplace_back(own<Citys>(rtAgent, place, cities.at(card - 1)))->root().getNode();
        },
        TestCircleList::Axis::x, TestCircleList::Feel{.scale = 0.4, .bright = 0.5});
    wheel_->addScroll(symbols["slide_create_slt_city"], symbols["cut_create_slt_city"]);
    listeners_ += wheel_->evMoveEnd.add([this](int card) {
        changeCityDot(card);
        showPack(card);
    });
    showPack(1);
}

void Scene_createRole::showPack(int card) {
    const TalkPack& pack = Config_talk::getTalkPackData(packs_.at(card - 1));
    symbols.label("txt_create_talkPack_desc").setText(pack.desc);
    evTalkPack(pack.id);
}

// Aims at the place from home, wherever an earlier move has left the dot.
void Scene_createRole::changeCityDot(int card) {
    UIBase& dot = symbols["spi_create_page_point_1"];
    cityDot_.cancel();
    cityDot_ = transition::change(rtAgent, dotTime, dot.getPosition().x, (card - 1) * dotSpace,
                                  [&dot](double x) { dot.setPosition(x, {}); });
}

// Past the last dot it comes back from beyond the first.
void Scene_createRole::changeDotPos(int difference) {
    if (difference == 0) return;
    UIBase& dot = symbols["spi_create_page_point_2"];
    const double start = dot.getPosition().x;
    const int side = difference > 0 ? 1 : -1;
    const bool wraps = std::abs(difference) != 1;
    dotLock_ = InputLock(rtAgent);
    transition::timePeriod(
        rtAgent, dotTime,
        [=, &dot](double progress) {
            const double moved =
                wraps ? -side * progress + (progress > 0.5 ? difference + side : 0) : difference * progress;
            dot.setPosition(start + moved * dotSpace, {});
        },
        [this] { dotLock_.release(); });
}

void Scene_createRole::stepBtnShowOrHide(int step) {
    symbols["btn_create_last"].setVisible(step != 1);
    symbols["btn_create_next"].setVisible(step != 3);
}

void Scene_createRole::changeStep(int from, int to, Done done) {
    stepLock_ = InputLock(rtAgent);
    changing_ = true;
    symbols["btn_create_next"].hide(); // it would lie over what moves
    symbols["btn_create_2"].setVisible(to != 1);
    symbols["slide_create_slt_city"].setVisible(to == 1);
    if (to == 3) curEquip_ = 0;
    async::series(rtAgent, partsOf(from, to), [this, to, done = std::move(done)] {
        step_ = to;
        changing_ = false;
        stepLock_.release();
        if (done) done();
    });
}

std::vector<async::Task> Scene_createRole::partsOf(int from, int to) {
    auto clip = [this](const char* name) {
        return [this, name](Callback next) { steps_->play(name, next); };
    };
    if (from == 1) return {clip("create_1_to_2")};
    if (to == 1) return {clip("create_2_to_1")};
    if (to == 3)
        return {clip("create_2_to_3_1"), [this](Callback next) { cueShow_->cueRotateOut(next); },
                clip("create_2_to_3_2"),
                [this](Callback next) {
                    cueShow_->lookAt(1, true, next);
                    slots_->select("1");
                }};
    return {[this](Callback next) { cueShow_->lookAt(1, false, next); }, clip("create_3_to_2_1"),
            [this](Callback next) { cueShow_->cueRotateIn(next); }, clip("create_3_to_2_2")};
}

void Scene_createRole::initCues(Cue::Ptr cue) {
    cue_ = std::move(cue);
    cueShow_ = own<CueShow>(symbols["cont_create_act_cue_show"], cue_);
    cueShow_->cueWait();
    listeners_ += cueShow_->evOpen.add([this](int slot) { part_.show(cue_->equip(slot), rtAgent); });
    desc_ = own<Widget_cueDesc>(rtAgent, symbols["cont_create_unit_cueDesc_2"]);
    property_ = own<Widget_cueProPertyDesc>(rtAgent, symbols["cont_create_unit_cueDesc_1"]);
    property_->initInfo(*cue_);
    secondDesc_ = own<Widget_cueDesc>(rtAgent, symbols["cont_create_unit_cueDesc_1"]);
    secondDesc_->root().hide();
    fillCue();
}

void Scene_createRole::changeCue(Cue::Ptr cue, Done done) {
    cue_ = std::move(cue);
    changing_ = true;
    cueShow_->changeCue(cue_, [this, done = std::move(done)] {
        changing_ = false;
        cueShow_->cueWait();
        if (done) done();
    });
    fillCue();
}

void Scene_createRole::fillCue() {
    for (Widget_cueDesc* panel : {desc_.get(), secondDesc_.get()}) panel->setInfo(*cue_);
    property_->setInfo(*cue_);
    for (auto& logo : logos_) logo->remove();
    logos_ = {cue_->createLogo(*symbols["cont_create_cue_logo"].getNode(), rtAgent),
              cue_->createLogoText(*symbols["cont_create_cue_type"].getNode(), rtAgent)};
    symbols.label("txt_create_cue_property_name").setText(cue_->data.name);
    symbols.label("txt_create_cueSystem_cueCopyright").setText(cue_->data.copyright);
}

void Scene_createRole::initEquipBtn() {
    SwitchGroup::Switches switches;
    symbols.list("hor_create_slt_equip_btn")
        .createList(
            [&](UIBase& place, int slot) {
                auto& button =
                    equipBtns_.emplace_back(own<EquipBtn>(rtAgent, place, slot, cue_->equip(slot)));
                switches.emplace_back(std::to_string(slot), &button->toggle());
                return button.get();
            },
            Cue::slots);
    slots_ = std::make_unique<SwitchGroup>(std::move(switches));
    slots_->select("1");
    part_.show(cue_->equip(1), rtAgent);
    listeners_ += slots_->evSelected.add([this](const std::string& slot) { selectPart(std::stoi(slot)); });
}

void Scene_createRole::selectPart(int slot) {
    part_.show(cue_->equip(slot), rtAgent);
    if (std::exchange(curEquip_, slot) != 0) cueShow_->lookAt(slot, true);
}
