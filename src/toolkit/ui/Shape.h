#pragma once

#include <memory>

#include "host/Canvas.h"
#include "host/Geometry.h"

namespace ui {

// Where a touch node reacts, in the node's own coordinates.
class Shape {
public:
    virtual ~Shape() = default;
    bool test(double x, double y) const { return revert != contains(x, y); }
    virtual void render(Canvas& canvas) const = 0; // for the developer tools
    bool revert = false;                           // true: everything but the shape

protected:
    virtual bool contains(double x, double y) const = 0;
};
using ShapePtr = std::shared_ptr<Shape>;

// Its edges belong to it.
class Rect : public Shape {
public:
    explicit Rect(const Box& edges) : l(edges.l), t(edges.t), r(edges.r), b(edges.b) {}
    static Rect newWithRect(double x, double y, double w, double h) { return Rect({x, y, x + w, y + h}); }
    static Rect newWithSize(double w, double h) { return Rect({-w / 2, -h / 2, w / 2, h / 2}); }
    double l, t, r, b;
    void render(Canvas& canvas) const override { canvas.fillRect({l, t, r, b}); }

protected:
    bool contains(double x, double y) const override { return l <= x && x <= r && t <= y && y <= b; }
};

// Its rim does not belong to it.
class Circle : public Shape {
public:
    explicit Circle(double radius) : Circle(0, 0, radius) {}
    Circle(double px, double py, double radius) : x(px), y(py), r(radius) {}
    double x, y, r;
    void render(Canvas& canvas) const override { canvas.outlineCircle(x, y, r); }

protected:
    bool contains(double px, double py) const override {
        return (px - x) * (px - x) + (py - y) * (py - y) < r * r;
    }
};

// Everywhere: makes a node swallow every touch that reaches it.
class ScreenMask : public Shape {
public:
    void render(Canvas&) const override {}

protected:
    bool contains(double, double) const override { return true; }
};

} // namespace ui
