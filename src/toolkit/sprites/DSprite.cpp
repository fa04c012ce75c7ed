/*
 * Chooses the variant of an action that fits the sprite's facing. resolve() stores the action in
 * current_, sets the flips and returns the variant's name, which the other methods hand to Sprite.
 * While an action plays once, current_ holds the lasting action to return to, and a new facing is
 * just remembered.
 */
#include "toolkit/sprites/DSprite.h"

#include <limits>

DSprite::DSprite(const Animation& animation, std::string_view action, RtAgent& agent)
    : Sprite(animation.set(), {}, agent), directions_(animation.directions()), set_(animation.set()) {
    changeAction(action);
}

std::string DSprite::resolve(std::string_view action) {
    current_ = action;
    const Direction* best = nullptr;
    double nearest = -std::numeric_limits<double>::infinity();
    for (const Direction& direction : directions_) {
        if (!set_->find(current_ + "_" + direction.name)) continue;
        // The dot product measures nearness: facing 0.3,0.9 scores 0.3 against 1,0 and 0.9 against
        // 0,1. On a tie the earlier direction stays.
        double nearness = direction.x * x_ + direction.y * y_;
        if (nearness > nearest) nearest = nearness, best = &direction;
    }
    setFlip(best && best->flipx, best && best->flipy);
    return best ? current_ + "_" + best->name : current_;
}

bool DSprite::changeAction(std::string_view action) {
    playing_ = false;
    return Sprite::changeAction(shown_ = resolve(action));
}

bool DSprite::playAction(std::string_view action, std::function<void()> finished) {
    // Saved first, because resolve() overwrites current_.
    std::string back = current_;
    auto end = [this, back, finished = std::move(finished)] {
        if (!back.empty()) changeAction(back);
        if (finished) finished();
    };
    playing_ = Sprite::playAction(resolve(action), end);
    // The flips already belong to the action that didn't start, so they are put back.
    if (!playing_) resolve(back);
    current_ = back;
    return playing_;
}

void DSprite::setDirection(double x, double y) {
    x_ = x, y_ = y;
    if (playing_ || current_.empty()) return;
    if (std::string variant = resolve(current_); variant != shown_) Sprite::changeAction(shown_ = variant);
}
