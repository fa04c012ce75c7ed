/*
 * Draws the 2D scene tree and converts points between its coordinate systems. A stage sets its
 * camera on the canvas and hands it to the root; drawTree then adds each node's matrix, colour and
 * effects and goes down to the children. Parents own their children through shared pointers, while
 * the way up is a raw pointer that must be cleared whenever the two part. Changes of order only
 * mark the parent, and the sorting waits for the next draw. The point conversions use the same
 * matrices as the drawing, so touches match the picture.
 */
#include "host/DisplayNode.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "host/App.h"
#include "host/Display.h"
#include "host/Loop.h"
#include "host/Own.h"

struct DisplayNode::Effects {
    std::optional<Blend> blend;
    std::optional<Sampler> sampler;
    std::optional<Box> scissor;
    TechniquePtr technique;
    std::function<void(Technique&)> hook;

    // Nothing is popped here: drawTree opens a Canvas::Saved before the call. The hook runs after
    // its technique is pushed, and a hook without a technique never runs.
    void push(Canvas& canvas) const {
        if (blend) canvas.pushBlend(*blend);
        if (sampler) canvas.pushSampler(*sampler);
        if (scissor) canvas.pushScissor(*scissor);
        if (technique) {
            canvas.pushTechnique(technique);
            if (hook) hook(*technique);
        }
    }
};

DisplayNode::DisplayNode() = default;

DisplayNode::~DisplayNode() {
    // Others may hold a child longer than its parent lives, and its raw pointer would dangle.
    for (auto& child : children_) child->parent_ = nullptr;
}

void DisplayNode::setZ(double z) {
    z_ = z;
    // Only a mark, so many changes within one frame cost a single sort.
    if (parent_) parent_->unsorted_ = true;
}

void DisplayNode::sortChildrenByZ(bool on) {
    sorted_ = on;
    unsorted_ = true;
}

void DisplayNode::append(NodePtr child) {
    insert(std::move(child), nullptr);
}

void DisplayNode::insertBefore(DisplayNode& sibling) {
    if (!sibling.parent_) throw std::logic_error("the sibling stands in no tree");
    if (&sibling != this) sibling.parent_->insert(shared_from_this(), &sibling);
}

// With a null `before` no child matches, the search ends at the end, and the child is appended.
void DisplayNode::insert(NodePtr child, const DisplayNode* before) {
    if (child->removed_) throw std::logic_error("a removed node cannot be shown again");
    // The walk starts at this node itself. A cycle would make stage() and drawTree run forever.
    for (DisplayNode* node = this; node; node = node->parent_)
        if (node == child.get()) throw std::logic_error("a node cannot stand below itself");
    // Must come before the search: the child may already stand in this very list, and taking it
    // out would invalidate the place found.
    child->detach();
    auto place =
        std::find_if(children_.begin(), children_.end(), [&](auto& other) { return other.get() == before; });
    child->parent_ = this;
    children_.insert(place, std::move(child));
    unsorted_ = true;
}

void DisplayNode::detach() {
    if (!parent_) return;
    DisplayNode* parent = std::exchange(parent_, nullptr);
    // byZ_ still holds the raw pointer; the mark makes drawChildren rebuild it at its next call.
    parent->unsorted_ = true;
    // This may free the node itself, so none of its members is read from here on.
    std::erase_if(parent->children_, [this](auto& child) { return child.get() == this; });
}

void DisplayNode::remove() {
    if (removed_) return;
    removed_ = true;
    // Whoever is still at work with the node may finish: its memory stays until the end of the frame.
    bury(weak_from_this().lock());
    detach();
    byZ_.clear();
    // The list is emptied and the links are cut first, so a child's own detach() finds no parent
    // and leaves the list being walked alone.
    for (auto& child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        child->remove();
    }
}

Stage2D* DisplayNode::stage() const {
    const DisplayNode* node = this;
    while (node->parent_) node = node->parent_;
    return node->stage_;
}

void DisplayNode::setBlend(std::optional<Blend> blend) {
    effects().blend = blend;
}
void DisplayNode::setScissor(std::optional<Box> local) {
    effects().scissor = local;
}
void DisplayNode::setSampler(std::optional<Sampler> sampler) {
    effects().sampler = sampler;
}
void DisplayNode::setTechnique(TechniquePtr technique, std::function<void(Technique&)> hook) {
    effects().technique = std::move(technique);
    effects().hook = std::move(hook);
}

DisplayNode::Effects& DisplayNode::effects() {
    if (!effects_) effects_ = std::make_unique<Effects>();
    return *effects_;
}

Matrix DisplayNode::matrix() const {
    if (rotation == 0) return {scalex, 0, 0, scaley, x, y};
    double c = std::cos(rotation), s = std::sin(rotation);
    // A quarter turn at scale 1 gives {0, 1, -1, 0, x, y}: the point (1, 0) goes to (0, 1), which
    // is down, so the turn is clockwise.
    return {c * scalex, s * scalex, -s * scaley, c * scaley, x, y};
}

Matrix DisplayNode::localToWorldMatrix() const {
    Matrix matrix = this->matrix();
    for (const DisplayNode* node = parent_; node; node = node->parent_) matrix = node->matrix() * matrix;
    return matrix;
}

Point DisplayNode::parentToLocal(Point p) const {
    return matrix().inverse()(p);
}
Point DisplayNode::localToWorld(Point p) const {
    return localToWorldMatrix()(p);
}
Point DisplayNode::worldToLocal(Point p) const {
    return localToWorldMatrix().inverse()(p);
}

Point DisplayNode::localToScreen(Point p) const {
    Stage2D* stage = this->stage();
    return stage ? stage->worldToScreen(localToWorld(p)) : the<Display>().contentToScreen(localToWorld(p));
}

Point DisplayNode::screenToLocal(Point p) const {
    Stage2D* stage = this->stage();
    return worldToLocal(stage ? stage->screenToWorld(p) : the<Display>().screenToContent(p));
}

void DisplayNode::drawTree(Canvas& canvas) {
    if (!visible_ || !(color.a > 0)) return;
    Canvas::Saved saved(canvas);
    // The matrix goes before the effects, because the scissor box is given in the node's own
    // coordinates.
    canvas.apply(matrix());
    if (color != Color{}) canvas.setColor(color);
    if (effects_) effects_->push(canvas);
    draw(canvas);
    if (!children_.empty()) drawChildren(canvas);
}

void DisplayNode::drawChildren(Canvas& canvas) {
    if (!sorted_) {
        for (size_t i = 0; i < children_.size(); ++i) children_[i]->drawTree(canvas); // one may add another
        return;
    }
    if (unsorted_) {
        unsorted_ = false;
        byZ_.clear();
        for (auto& child : children_) byZ_.push_back(child.get());
        // Children added with z 1, 5, 5 draw as second, third, first: the one with z 1 ends up on
        // top.
        std::stable_sort(byZ_.begin(), byZ_.end(), [](auto* a, auto* b) { return a->z_ > b->z_; });
    }
    for (size_t i = 0; i < byZ_.size(); ++i) byZ_[i]->drawTree(canvas);
}

Stage2D::Stage2D(std::string name) : name(std::move(name)), root_(std::make_shared<DisplayNode>()) {
    root_->stage_ = this;
}

Stage2D::~Stage2D() {
    root_->remove();
    // A holder of rootPtr() can outlive the stage, and stage() must not lead it to a dead one.
    root_->stage_ = nullptr;
}

void Stage2D::clear() {
    while (!root_->children_.empty()) root_->children_.back()->remove();
}

void Stage2D::setCamera(Point center, Size size) {
    camera_ = {center.x - size.w / 2, center.y - size.h / 2, center.x + size.w / 2, center.y + size.h / 2};
}

Matrix Stage2D::worldToContent() const {
    if (!camera_) return {1, 0, 0, 1, x, y};
    Size content = the<Display>().content();
    double kx = content.w / camera_->width(), ky = content.h / camera_->height();
    // With content 1136 wide and a camera 568 wide around x = 568, l is 284 and kx is 2: world 284
    // lands at 0 and world 568 at 568, the middle. The camera's size must not be zero.
    return {kx, 0, 0, ky, x - camera_->l * kx, y - camera_->t * ky};
}

Point Stage2D::screenToWorld(Point screen) const {
    return worldToContent().inverse()(the<Display>().screenToContent(screen));
}

Point Stage2D::worldToScreen(Point world) const {
    return the<Display>().contentToScreen(worldToContent()(world));
}

void Stage2D::draw(Canvas& canvas) {
    if (!visible_) return;
    // A picture that can't be drawn spoils its own stage, not those above it.
    guarded(the<Loop>(), "the drawing of a stage", [&] {
        Canvas::Saved saved(canvas);
        // Clipped before the camera's matrix is applied, since shown() is in content units.
        canvas.pushScissor(the<Display>().shown());
        canvas.apply(worldToContent());
        canvas.setColor(color);
        root_->drawTree(canvas);
    });
}

void BgColorStage::draw(Canvas& canvas) const {
    canvas.fillView({red, green, blue, 1});
}
