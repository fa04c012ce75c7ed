#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "host/Own.h"
#include "host/Pictures.h"
#include "physics/Ball.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/ui/FreePress.h"

// Draws a skin as a lit ball. Its matrix "u_move" turns back what the ball has turned, with y upward.
TechniquePtr sphereTechnique();

// Where ball sprites stand: all their shadows, then all balls, then all lights, so that sixteen balls take
// few draw calls. Their places are those of the father widget.
class BallLayer {
public:
    explicit BallLayer(UIBase& father);

    const NodePtr node, shadows, bodies, lights;
};

// One pool ball: a lit sphere whose skin turns with it.
class Logic_gameBall : public Removable {
public:
    Logic_gameBall(RtAgent& owner, BallLayer& layer, int index); // that of the match balls
    Logic_gameBall(RtAgent& owner, BallLayer& layer, int index, const std::string& skin);
    void remove() override;

    const int index;

    void setPosition(double x, double y);
    Point getPosition() const { return place_; }
    void setSkin(const std::string& uri);
    const std::string& getSkin() const { return skin_; }
    void show() { setLive(true); }
    void hide() { setLive(false); }
    bool getIsLive() const { return isLive_; } // on the table
    void setRotate(const pool::Quaternion& turn);
    void setScale(double scale);
    void setBrightness(double brightness); // 0: dark, as in a pocket
    void showHand();
    void hideHand();
    void setHand(Point place); // beside the ball, to which it points
    void rotating();           // on its spot, for ever
    void move(double duration, Point from, Point to, std::function<void()> done = {});
    // Others may hang their own nodes on the ball.
    const NodePtr& getNode() const { return lights_; }

    // Ball in hand: a finger moves the ball, and `moved` offers each place to who knows whether it is free.
    struct Drag {
        std::function<void()> down;
        std::function<void(Point place)> move; // in the father's space, not limited to the table
        std::function<void()> up;
    };
    void catchDrag(Drag drag); // a second call changes nothing until it is stopped
    void stopDrag();

private:
    void setLive(bool live);
    NodePtr frame(DisplayNode& parent, const char* name, double scale);

    RtAgent agent_;
    BallLayer& layer_;
    Point place_;
    double scale_ = 1;
    bool isLive_ = true;
    std::string skin_;
    NodePtr shadows_, lights_, mask_, hand_;
    std::shared_ptr<Image> body_;
    std::shared_ptr<std::array<float, 16>> rotate_ = std::make_shared<std::array<float, 16>>();
    std::optional<ui::FreePress> drag_;
    Timer moving_;
};
