#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "host/Canvas.h"
#include "host/Geometry.h"

class DisplayNode;
class Stage2D;
class UIBase;
namespace ui {
class Node;
}
using NodePtr = std::shared_ptr<DisplayNode>;

// A node of the 2D scene tree. x grows to the right, y downward, rotation is clockwise in radians.
// What a node draws is a subclass of it, added as a child: `node->add<Image>(uri)`.
class DisplayNode : public std::enable_shared_from_this<DisplayNode> {
public:
    DisplayNode();
    virtual ~DisplayNode();
    DisplayNode(const DisplayNode&) = delete;
    DisplayNode& operator=(const DisplayNode&) = delete;

    double x = 0, y = 0;
    double scalex = 1, scaley = 1;
    double rotation = 0;
    Color color; // mask: multiplies down the tree

    void setPosition(double px, double py) { x = px, y = py; }
    void setScale(double sx, double sy) { scalex = sx, scaley = sy; }
    void setScale(double s) { scalex = scaley = s; }
    void setAlpha(double a) { color.a = a; }
    void setBrightness(double v) { color.r = color.g = color.b = v; }

    void show() { visible_ = true; }
    void hide() { visible_ = false; }
    void setVisible(bool visible) { visible_ = visible; }
    bool visible() const { return visible_; }

    // Children draw in the order in which they were added, or, when asked, in descending z: a small z lies in
    // front; of equal ones the later.
    void setZ(double z);
    double z() const { return z_; }
    void sortChildrenByZ(bool on);

    template <class T = DisplayNode, class... Args>
    std::shared_ptr<T> add(Args&&... args) {
        auto child = std::make_shared<T>(std::forward<Args>(args)...);
        append(child);
        return child;
    }
    void append(NodePtr child);              // takes it from where it was
    void insertBefore(DisplayNode& sibling); // moves this node just before the sibling
    void remove();                           // with its subtree; safe twice
    bool removed() const { return removed_; }

    DisplayNode* parent() const { return parent_; }
    Stage2D* stage() const;
    const std::vector<NodePtr>& children() const { return children_; }

    // Effects, for the node and its subtree.
    void setBlend(std::optional<Blend> blend);
    void setScissor(std::optional<Box> local);
    void setSampler(std::optional<Sampler> sampler);
    // The hook runs right before the node draws, to set the parameters.
    void setTechnique(TechniquePtr technique, std::function<void(Technique&)> hook = {});

    Matrix matrix() const; // local to parent
    Point parentToLocal(Point p) const;
    Point localToWorld(Point p) const;
    Point worldToLocal(Point p) const;
    Point localToScreen(Point p) const; // screen: view pixels
    Point screenToLocal(Point p) const;

    // What the node itself shows, in its own coordinates, below its children.
    virtual void draw(Canvas&) {}
    void drawTree(Canvas& canvas);

    // Links kept for the widget toolkit: the widget that made the node, and its touch node.
    UIBase* uiObject = nullptr;
    std::weak_ptr<ui::Node> _ui;

private:
    friend class Stage2D;
    void insert(NodePtr child, const DisplayNode* before);
    void detach();
    void drawChildren(Canvas& canvas);
    Matrix localToWorldMatrix() const;

    struct Effects;
    Effects& effects();
    std::vector<NodePtr> children_;
    std::vector<DisplayNode*> byZ_; // the children as they are drawn, when sorted
    DisplayNode* parent_ = nullptr;
    Stage2D* stage_ = nullptr; // set on a stage's root node
    std::unique_ptr<Effects> effects_;
    double z_ = 0;
    bool visible_ = true, removed_ = false, sorted_ = false, unsorted_ = false;
};

// A stage: a root of nodes with a camera. World coordinates are the content area, origin at the top left.
class Stage2D {
public:
    explicit Stage2D(std::string name = {});
    ~Stage2D();

    std::string name;
    double x = 0, y = 0;
    Color color;

    template <class T = DisplayNode, class... Args>
    std::shared_ptr<T> add(Args&&... args) {
        return root_->add<T>(std::forward<Args>(args)...);
    }
    DisplayNode& root() { return *root_; }
    const NodePtr& rootPtr() const { return root_; }
    void clear(); // removes all nodes

    void setVisible(bool visible) { visible_ = visible; }
    bool visible() const { return visible_; }

    // What the camera shows; without one the whole content area.
    void setCamera(Point center, Size size);
    Point screenToWorld(Point screen) const;
    Point worldToScreen(Point world) const;

    void draw(Canvas& canvas);

    std::weak_ptr<ui::Node> _ui; // the stage's touch root, kept for the toolkit
    int locks = 0;               // likewise

private:
    Matrix worldToContent() const;
    NodePtr root_;
    bool visible_ = true;
    std::optional<Box> camera_;
};

// Fills the whole view at its place in the order.
class BgColorStage {
public:
    std::string name;
    double red = 0, green = 0, blue = 0;
    void draw(Canvas& canvas) const;
};
