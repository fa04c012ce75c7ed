#pragma once

struct Point {
    double x = 0, y = 0;
};

struct Size {
    double w = 0, h = 0;
};

// Left, top, right, bottom; y grows downward.
struct Box {
    double l = 0, t = 0, r = 0, b = 0;
    double width() const { return r - l; }
    double height() const { return b - t; }
    bool contains(double x, double y) const { return l <= x && x <= r && t <= y && y <= b; }
};

// Colours multiply down the tree and may exceed 1 (a pressed button shines).
struct Color {
    double r = 1, g = 1, b = 1, a = 1;
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
};

// x' = a x + c y + e,  y' = b x + d y + f
struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;

    Point operator()(Point p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    // The inner one is applied first.
    Matrix operator*(const Matrix& in) const {
        return {a * in.a + c * in.b, b * in.a + d * in.b,     a * in.c + c * in.d,
                b * in.c + d * in.d, a * in.e + c * in.f + e, b * in.e + d * in.f + f};
    }
    // Of a flat matrix: everything goes to (0, 0).
    Matrix inverse() const {
        double determinant = a * d - b * c;
        if (determinant == 0) return {0, 0, 0, 0, 0, 0};
        double k = 1 / determinant;
        return {d * k, -b * k, -c * k, a * k, (c * f - d * e) * k, (b * e - a * f) * k};
    }
};
