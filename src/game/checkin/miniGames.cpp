#include "game/checkin/miniGames.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/table/Logic_gameBall.h"
#include "host/Pictures.h"
#include "shell/aniCacher.h"
#include "toolkit/core/algorithm.h"

namespace {

constexpr double chalkTime = 10, markSpace = 2, tipRadius = 95;
constexpr size_t chalked = 1600; // marks that cover the tip well enough

constexpr double quarter = std::numbers::pi / 2, squareness = 0.4, pixelsPerRadian = 150, tapRadius = 13;
constexpr int balls = 4, numbers = 15;
constexpr double skinWidth = 1024, skinHeight = 512, skinScale = 0.49;

// What is left above whole quarter turns. A drag out and back may end a rounding error below one.
double aboveQuarter(double angle) {
    return std::max(0.0, divmod(angle + 1e-6, quarter).second - 1e-6);
}

} // namespace

void SignInGame::end(int stars, Grade grade) {
    if (!std::exchange(ended_, true)) host_.result(stars, std::move(grade));
}

Widget_minigameChalk::Widget_minigameChalk(RtAgent& owner, UIBase& father, Host host)
    : SignInGame(owner, "unit_miniGame_chalk", father, std::move(host)) {
    UIBase& area = symbols["area_miniGame_chalk"];
    auto touch = ui::getOrRegisterNode(rtAgent, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    press_ = ui::FreePress(*touch, {.down = [this](auto& finger) { last_ = onTip(finger); },
                                    .move = [this](auto& finger) { rub(finger); }});
    host_.start(chalkTime);
}

void Widget_minigameChalk::gameOver() {
    press_ = {};
    end(1);
}

Point Widget_minigameChalk::onTip(const ui::TouchEvent& finger) const {
    return symbols["cont_miniGame_chalk_center"].getNode()->screenToLocal({finger.x, finger.y});
}

void Widget_minigameChalk::rub(const ui::TouchEvent& finger) {
    if (cells_.size() >= chalked) {
        press_.cancel();
        return end(3, [](double left) { return left >= 6 ? 3 : left >= 3 ? 2 : 1; });
    }
    const Point at = symbols["area_miniGame_chalk"].getNode()->screenToLocal({finger.x, finger.y});
    DisplayNode& chalk = *symbols["spi_miniGame_chalk"].getNode();
    chalk.setPosition(at.x, at.y);
    const Point to = onTip(finger), way{to.x - last_.x, to.y - last_.y};
    const double steps = std::floor(std::max(std::abs(way.x), std::abs(way.y)) / markSpace);
    const double length = std::max(std::abs(way.x), std::abs(way.y));
    for (int i = 1; i <= steps; ++i)
        mark({last_.x + way.x * markSpace * i / length, last_.y + way.y * markSpace * i / length});
    mark(to);
    last_ = to;
}

void Widget_minigameChalk::mark(Point point) {
    if (std::hypot(point.x, point.y) > tipRadius) return;
    auto cell = [](double value) { return static_cast<int>(std::floor(value / markSpace)); };
    if (!cells_.insert({cell(point.x), cell(point.y)}).second) return;
    symbols["cont_miniGame_chalk_center"]
        .getNode()
        ->add<Image>("res://ani/asset/game/img/chalk.png")
        ->setPosition(point.x, point.y);
}

Widget_minigameHand::Widget_minigameHand(RtAgent& owner, UIBase& father, const MiniGame& game, Host host)
    : SignInGame(owner, "unit_miniGame_hand", father, std::move(host)),
      level_(Config_signIn::getRandomLevelData(game)) {
    const Animation& sheet = aniCacher::getAni(level_.hand.path);
    for (size_t place = 1; place <= level_.hand.sprite.size(); ++place) {
        const std::string number = std::to_string(place);
        newSpriteWith(*symbols["cont_miniGame_hand_" + number].getNode(), rtAgent, sheet,
                      level_.hand.sprite[place - 1]);
        listeners_ +=
            selectors.listen("btn_miniGame_hand_" + number + "_evTapped", [this, place] { pick(place); });
    }
}

void Widget_minigameHand::pick(size_t place) {
    if (picks_ == 2) return;
    const std::string number = std::to_string(place);
    right_ += level_.isCorrect.at(place - 1);
    symbols.button("btn_miniGame_hand_" + number).setEnabled(false);
    symbols["cont_miniGame_hand_" + number].getNode()->setBrightness(1.5);
    if (++picks_ < 2) return;
    for (size_t i = 1; i <= level_.isCorrect.size(); ++i)
        symbols["spi_miniGame_hand_" + std::to_string(i) + (level_.isCorrect[i - 1] ? "_right" : "_wrong")]
            .show();
    const auto& stars = level_.stars;
    end(static_cast<int>(stars[0] * right_ * right_ + stars[1] * right_ + stars[2]));
}

Logic_piercingEyeBall::Logic_piercingEyeBall(RtAgent& owner, UIBase& place, UIBase& area, int number)
    : number_(number), agent_(owner, "eye ball") {
    const std::string skin = (number < 10 ? "0" : "") + std::to_string(number);
    auto ball = place.getNode()->add<Image>("res://ani/asset/game/img/eye_turn_" + skin + ".png");
    ball->setSize(skinWidth, skinHeight);
    ball->setScale(skinScale / 2, skinScale); // as wide as it is high
    ball->setSampler(Sampler{.linear = true, .repeat = true});
    ball->setTechnique(sphereTechnique(),
                       [this](Technique& shared) { shared.setMatrix("u_move", rotation_); });
    ball_ = ball;
    turn(0, quarter); // its number is behind

    auto touch = ui::getOrRegisterNode(agent_, *area.getNode());
    touch->withShape(ui::Rect(area.getLocalRect()));
    auto placeOf = [&node = *area.getNode()](const ui::TouchEvent& finger) {
        return node.screenToLocal({finger.x, finger.y});
    };
    press_ = ui::FreePress(*touch, {.down =
                                        [this, placeOf](auto& finger) {
                                            from_ = placeOf(finger);
                                            fromRoll_ = roll_, fromPitch_ = pitch_;
                                        },
                                    .move =
                                        [this, placeOf](auto& finger) {
                                            const Point at = placeOf(finger);
                                            turn(fromRoll_ - (at.y - from_.y) / pixelsPerRadian,
                                                 fromPitch_ + (at.x - from_.x) / pixelsPerRadian);
                                        },
                                    .up =
                                        [this, placeOf](auto& finger) {
                                            const Point at = placeOf(finger);
                                            const double way = std::hypot(at.x - from_.x, at.y - from_.y);
                                            if (!finger.cancelled() && isSquare(way < tapRadius))
                                                evResult(number_);
                                        }});
}

// A tap means the number that is seen, also a little short of the middle; a turn ends only beyond it.
bool Logic_piercingEyeBall::isSquare(bool isTap) const {
    auto off = [isTap](double angle) { return isTap ? std::remainder(angle, quarter) : aboveQuarter(angle); };
    return std::hypot(off(roll_), off(pitch_)) <= squareness;
}

// A quaternion of the whole angles: the ball turns by twice of each.
void Logic_piercingEyeBall::turn(double roll, double pitch) {
    roll_ = roll, pitch_ = pitch;
    const double sr = std::sin(roll), cr = std::cos(roll), sp = std::sin(pitch), cp = std::cos(pitch);
    const double w = cr * cp, x = sr * cp, y = cr * sp, z = -sr * sp;
    const double rows[] = {1 - 2 * (y * y + z * z),
                           2 * (x * y - w * z),
                           2 * (x * z + w * y),
                           0,
                           2 * (x * y + w * z),
                           1 - 2 * (x * x + z * z),
                           2 * (y * z - w * x),
                           0,
                           2 * (x * z - w * y),
                           2 * (y * z + w * x),
                           1 - 2 * (x * x + y * y),
                           0,
                           0,
                           0,
                           0,
                           1};
    std::transform(std::begin(rows), std::end(rows), rotation_.begin(),
                   [](double value) { return static_cast<float>(value); });
}

Widget_minigamePiercingEye::Widget_minigamePiercingEye(RtAgent& owner, UIBase& father, Host host)
    : SignInGame(owner, "unit_miniGame_eye_turn", father, std::move(host)) {
    std::vector<int> left;
    for (int number = 1; number <= numbers; ++number) left.push_back(number);
    for (int slot = 1; slot <= balls; ++slot) {
        const int number = randomItem(left);
        std::erase(left, number);
        const std::string name = "_minigame_eye_ball_" + std::to_string(slot);
        auto& ball = balls_.emplace_back(
            own<Logic_piercingEyeBall>(rtAgent, symbols["cont" + name], symbols["area" + name], number));
        listeners_ += ball->evResult.add([this, slot](int) { picked(slot - 1); });
    }
    target_ = balls_[static_cast<size_t>(randomf(0, balls))]->getBallID();
    symbols.label("fnt_tips_minigame_eye_turn").setText(target_);
}

void Widget_minigamePiercingEye::picked(size_t slot) {
    balls_[slot]->stopTouches();
    if (balls_[slot]->getBallID() != target_) {
        ++wrong_;
        symbols["cont_minigame_eye_ball_" + std::to_string(slot + 1)].setAlpha(0.4);
        return;
    }
    symbols["spi_minigame_eye_rihgt_" + std::to_string(slot + 1)].show();
    end(wrong_ == 0 ? 3 : wrong_ < 3 ? 2 : 1);
}
