#include "game/table/lessonMarks.h"

#include <algorithm>
#include <cmath>

#include "physics/Table.h"
#include "shell/aniCacher.h"
#include "shell/formula.h"
#include "toolkit/effects/transition.h"

Logic_gameNoBag::Logic_gameNoBag(RtAgent& owner, UIBase& father)
    : agent_(owner, "pocket marks"), father_(father) {
    for (size_t pocket = 0; pocket < marks_.size(); ++pocket) {
        marks_[pocket] = own<GameAction>("act_masterNo", father);
        const Point at = formula::table2ccs(T_HOLE[pocket].x, T_HOLE[pocket].y);
        marks_[pocket]->setPosition(at.x, at.y);
        marks_[pocket]->hide();
    }
}

void Logic_gameNoBag::setStep(const PotList& step) {
    forbidden_ = {0, 1, 2, 3, 4, 5};
    wanted_.clear();
    std::map<int, int> waiting; // balls by pocket
    for (auto& [ball, pocket] : step) {
        constexpr double apart = 20;
        forbidden_.erase(pocket);
        const Hole& hole = T_HOLE.at(size_t(pocket));
        const Point at = formula::table2ccs(hole.x + apart * waiting[pocket]++, hole.y);
        Action_centerPoint& image = *(wanted_[ball] = own<Action_centerPoint>(father_, ball));
        image.setPosition(at.x, at.y);
        image.appear();
    }
}

void Logic_gameNoBag::arrived(int ball) {
    if (auto image = wanted_.find(ball); image != wanted_.end()) image->second->disappear();
}

void Logic_gameNoBag::appear(int pocket) {
    marks_[size_t(pocket)]->show();
    marks_[size_t(pocket)]->play("masterNo_in");
}

void Logic_gameNoBag::initNoShow(const PotList& step) {
    constexpr double apart = 0.1;
    setStep(step);
    for (int pocket : forbidden_) agent_.wait(apart * pocket, [this, pocket] { appear(pocket); });
}

void Logic_gameNoBag::resetNoShow(const PotList& step) {
    setStep(step);
    for (int pocket = 0; pocket < int(marks_.size()); ++pocket)
        marks_[size_t(pocket)]->play("masterNo_out", [this, pocket] {
            marks_[size_t(pocket)]->hide();
            if (forbidden_.contains(pocket)) appear(pocket);
        });
}

void Logic_gameNoBag::testInErrorBag(int pocket) {
    if (forbidden_.contains(pocket)) marks_[size_t(pocket)]->play("masterNo_error");
}

void Logic_gameCushionLight::light(int cushion) {
    constexpr double rise = 0.2;
    constexpr std::array<int, 18> rails = {0, 1, 2, 3, 4, 5, 1, 0, 1, 2, 2, 3, 3, 4, 4, 5, 5, 0};
    const int rail = rails.at(size_t(cushion));
    UIBase& glow = symbols_["s9_tableGame_glow_" + std::to_string(rail)];
    Timer& light = lights_[size_t(rail)];
    const double before = light.active() ? glow.getNode()->color.a : 0;
    light.cancel();
    glow.show();
    auto shine = [before](UIBase& lit, double part) {
        lit.setAlpha(part < rise ? before + (1 - before) * part / rise : 1 - (part - rise) / (1 - rise));
    };
    light = transition::timePeriod(agent_, 1, transition::on(glow, shine),
                                   transition::on(glow, [](UIBase& lit) { lit.hide(); }));
}

struct Bezier::Flight {
    std::string frame;
    int count;
    double speed, distance, time = 0;
    std::map<int, std::shared_ptr<::Sprite>> arrows; // under way
    int made = 0;
};

namespace {

constexpr double grain = 0.5; // pixels between two points

// By repeated division of the ways between the control points.
Point pointOf(const std::vector<double>& segment, double t) {
    std::array<Point, 4> points;
    const size_t count = segment.size() / 2;
    for (size_t i = 0; i < count; ++i) points[i] = {segment[2 * i], -segment[2 * i + 1]};
    for (size_t left = count - 1; left > 0; --left)
        for (size_t i = 0; i < left; ++i)
            points[i] = {points[i].x + (points[i + 1].x - points[i].x) * t,
                         points[i].y + (points[i + 1].y - points[i].y) * t};
    return points[0];
}

} // namespace

Bezier::Bezier(RtAgent& owner, UIBase& father, const Path& path)
    : agent_(owner, "arrows"), father_(father.getNode()) {
    constexpr int steps = 2000;
    if (path.empty()) return;
    Point last = pointOf(path.front(), 0);
    double way = 0;
    for (auto& segment : path) {
        for (int i = 1; i <= steps; ++i) {
            const Point at = pointOf(segment, double(i) / steps);
            const double step = std::hypot(at.x - last.x, at.y - last.y);
            way += step;
            if (way >= grain) {
                points_.push_back({at.x, at.y, std::atan2(at.y - last.y, at.x - last.x)});
                way = 0;
            }
            last = at;
        }
    }
}

void Bezier::remove() {
    clear();
    agent_.remove();
}

void Bezier::play(const std::string& kind, int count, double speed, double distance) {
    if (points_.empty()) return;
    if (!way_) way_ = father_->add();
    auto flight = std::make_shared<Flight>();
    flight->frame = kind == "arrowblue" ? "arrow_blue.png" : "arrow_yellow.png";
    flight->count = count;
    flight->speed = speed;
    flight->distance = distance;
    std::erase_if(flights_, [](const Timer& timer) { return !timer.active(); });
    auto timer = std::make_shared<Timer>();
    *timer = agent_.everyFrame([this, flight, timer](double, double step) {
        const auto kept = flight; // a listener may clear the way
        move(*kept, step);
        if (kept->made == kept->count && kept->arrows.empty()) timer->cancel();
    });
    flights_.push_back(*timer);
}

void Bezier::move(Flight& flight, double step) {
    const double apart = flight.distance / flight.speed;
    flight.time += step;
    while (flight.made < flight.count && flight.time >= (flight.made + 1) * apart)
        flight.arrows[++flight.made] = newSpriteWith(
            *way_, agent_, aniCacher::getAni("res://ani/asset/game/act/act_master_01.plist"), flight.frame);
    const auto arrows = flight.arrows; // listeners may clear them
    for (auto& [number, arrow] : arrows) {
        const double way = flight.speed * (flight.time - number * apart);
        const size_t point = size_t(std::max(1.0, std::ceil(way / grain)));
        if (point > points_.size()) {
            arrow->remove();
            flight.arrows.erase(number);
            arrivetarget(number);
            continue;
        }
        const Stop& at = points_[point - 1];
        arrow->setPosition(at.x, at.y);
        arrow->rotation = at.direction;
        arrowmoving(number, at.x, at.y);
    }
}

void Bezier::clear() {
    for (Timer& flight : flights_) flight.cancel();
    flights_.clear();
    if (way_) way_->remove();
    way_.reset();
}
