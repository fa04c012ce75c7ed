#include "game/match/Widget_titleBg.h"

#include <fmt/core.h>

#include <utility>

#include "game/profile/Config_head.h"
#include "game/profile/UserInfo.h"
#include "shell/aniCacher.h"
#include "toolkit/gameui/Button.h"
#include "toolkit/gameui/ListViewPanel2.h"

TitleCard::TitleCard(RtAgent& owner, UIBase& father, const std::string& name)
    : GameWidget(owner, "unit_" + name, father), name_(name) {
    listeners_ += selectors.listen(part("btn", "info").name() + "_evTapped", [this] { evInfo(); });
}

void TitleCard::remove() {
    talk_.reset();
    GameWidget::remove();
}

void TitleCard::setInfo(const std::string& nickname, const std::string& head, bool vip) {
    symbols.label("txt_" + name_ + "_name").setText(nickname);
    part("spi", "icon_vip").setVisible(vip);
    part("spi", "icon_common").setVisible(!vip);
    setHead(head);
}

void TitleCard::setHead(const std::string& head) {
    constexpr double scale = 0.5;
    if (head_) head_->remove();
    head_ = Config_head::getHeadData(head).icon.create(*part("cont", "head_icon").getNode(), rtAgent);
    if (head_) head_->setScale(scale);
}

void TitleCard::setRing(const TextureRecord& ring) {
    if (ring_) ring_->remove();
    part("cut", "ring").addCut();
    ring_ = ring.create(*part("cont", "ring").getNode(), rtAgent);
    part("btn", "ring").show();
}

void TitleCard::talkShow(const Record& tips, double seconds, std::function<void()> done) {
    talk_ = makeBubble();
    talk_->showTips(tips, seconds, [this, done = std::move(done)] {
        talk_.reset();
        evTalkEnd();
        if (done) done();
    });
}

Widget_titlePlayer::Widget_titlePlayer(RtAgent& owner, UIBase& father)
    : TitleCard(owner, father, "titlePlayer") {
    listeners_ += the<UserInfo>().evHead.add([this](const std::string& head) { setHead(head); });
}

Own<TalkBubble> Widget_titlePlayer::makeBubble() {
    return own<Widget_talkPlayer>(rtAgent, part("cont", "talkPlayer"));
}

Own<TalkBubble> Widget_titleEnemy::makeBubble() {
    return own<Widget_talkEnemy>(rtAgent, part("cont", "talkEnemy"));
}

namespace {

class Widget_titleBall : public GameWidget {
public:
    Widget_titleBall(RtAgent& owner, UIBase& father) : GameWidget(owner, "slt_titleBall", father) {}
};

const Animation& ballSheet() {
    return aniCacher::getAni("res://ani/asset/game/ani/ani_club_object_ball.plist", 24, Grouping::byName);
}

} // namespace

void Widget_titleBallBg::remove() {
    balls_.clear();
    holes_.clear();
    GameWidget::remove();
}

void Widget_titleBallBg::initTargetHoles(int count) {
    auto& list = symbols.list("hor_titleBallBg_slt_famousLife");
    list.remove();
    balls_.clear();
    holes_.clear();
    list.createList(
        [this](UIBase& item, int) { return holes_.emplace_back(own<Widget_titleBall>(rtAgent, item)).get(); },
        count);
}

void Widget_titleBallBg::placeBall(int ball, size_t hole) {
    auto& sprite = balls_[ball];
    if (sprite) sprite->remove();
    sprite = newSpriteWith(*holes_.at(hole)->symbols["ani_titleBall"].getNode(), rtAgent, ballSheet(),
                           fmt::format("ball{:02}_wait", ball));
}

void Widget_titleBallBg::initTargetBalls(int group) {
    for (auto& [ball, sprite] : std::exchange(balls_, {})) sprite->remove();
    for (size_t hole = 0; hole < holes_.size(); ++hole)
        placeBall(group == 7 ? int(hole) + 1 : 15 - int(hole), hole);
}

void Widget_titleBallBg::initRadTBalls(const std::vector<int>& balls) {
    initTargetHoles(int(balls.size()));
    for (size_t hole = 0; hole < balls.size(); ++hole) placeBall(balls[hole], hole);
}

void Widget_titleBallBg::targetBallsInBagAni(int ball) {
    auto found = balls_.find(ball);
    if (found == balls_.end()) return;
    auto sprite = std::move(found->second);
    balls_.erase(found);
    sprite->playAction(fmt::format("ball{:02}_lost", ball), [sprite] { sprite->remove(); });
}

void Widget_titleBg::remove() {
    playerInfo.reset();
    enemyInfo.reset();
    leftBallBg.reset();
    rightBallBg.reset();
    agent_.remove();
}

void Widget_titleBg::setLeftBtn(const std::string& name) {
    symbols_["btn_titleBg_" + name].show();
}

void Widget_titleBg::setLeftBtnState(const std::string& name, bool on) {
    symbols_.button("btn_titleBg_" + name).setEnabled(on);
}

void Widget_titleBg::addPlayerInfo() {
    playerInfo = own<Widget_titlePlayer>(agent_, symbols_["cont_titleBg_unit_titlePlayer"]);
}

void Widget_titleBg::addEnemyInfo() {
    enemyInfo = own<Widget_titleEnemy>(agent_, symbols_["cont_titleBg_unit_titleEnemy"]);
}

void Widget_titleBg::addLeftBallHoles() {
    leftBallBg = own<Widget_titleBallBg>(agent_, symbols_["cont_titleBg_unit_titleBallBg_l"]);
    leftBallBg->initTargetHoles(7);
}

void Widget_titleBg::addRightBallHoles() {
    rightBallBg = own<Widget_titleBallBg>(agent_, symbols_["cont_titleBg_unit_titleBallBg_r"]);
    rightBallBg->initTargetHoles(7);
}
