#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/DisplayNode.h"
#include "host/Event.h"
#include "host/Own.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/Description.h"

class Font;
class ProgressBar;

namespace gameui {
class Symbols;
class Selectors;
} // namespace gameui

// The root of all layout widgets. A widget has a size, an anchor (the point of its own rectangle that lies on
// its display node's origin: (-0.5, -0.5) top left, (0, 0) centre, (0.5, 0.5) bottom right), and a position
// measured from the relative anchor, a point of its father's rectangle.
//
// It is built with all its children, then displayed once by `toNode`, then lives until `remove`.
class UIBase : public Removable {
public:
    using Maybe = std::optional<double>; // absent: keeps what it has

    UIBase(UIBase& father, gameui::DescriptionPtr data, const gameui::Symbols& symbols);
    UIBase(NodePtr host, gameui::DescriptionPtr data); // the root of a tree, in a plain display node
    ~UIBase() override;

    // Makes the display nodes, touch nodes and presentations of the whole tree; controls publish their
    // events.
    virtual void toNode(const gameui::Selectors& selectors, RtAgent& agent);
    // Ends the widget with its subtree: at once, and safe twice.
    void remove() override;
    // Empty as soon as the widget is removed.
    std::weak_ptr<UIBase> weak() const { return life_; }

    Event<> evRemoved;
    Event<Size> evResized;

    const std::string& name() const { return data_->name; }
    const gameui::Description& data() const { return *data_; }
    UIBase* father() const { return father_.lock().get(); }
    const std::vector<Own<UIBase>>& getChilds() const { return childs_; }
    const NodePtr& getNode() const { return node_; }
    RtAgent& getRtAgent() const { return *rta_; }
    std::shared_ptr<ui::Node> touchNode() const;

    void setPosition(Maybe x, Maybe y); // y counts downward, where layouts count it upward
    Point getPosition() const { return {x_, y_}; }
    Point getNodePosition() const;
    void move(double dx, double dy = 0);
    virtual void setAnchor(Maybe ax, Maybe ay);
    Point getAnchor() const { return {anchorx_, anchory_}; }
    void setRelateAnchor(Maybe ax, Maybe ay);
    // Children that keep margins are laid out again.
    virtual void setSize(Maybe w, Maybe h);
    void setOwnSize(Size size); // and leaves the children where they are
    virtual Size getSize() const { return {width_, height_}; }
    void setScale(Maybe sx, Maybe sy = {}); // one value scales both ways
    Point getScale() const { return {scalex_, scaley_}; }
    void setRotation(Maybe radians);
    void setAlpha(double alpha);
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    void setVisible(bool visible);
    bool visible() const { return visible_; }

    Box getLocalRect() const;             // in its own node's space
    Box getRect() const { return rect_; } // in its father's, as of the last toNode or setSize
    // A relative path starts at the layout's base.
    std::string toAbsUri(std::string_view path);
    void setBaseUri(std::string uri) { baseuri_ = std::move(uri); }

    // Puts this widget in the other's place and hides the other.
    void replaceNode(UIBase& other);
    void flash(double period = 1);
    void stopFlash();

    // Presentations: the drawings of the widget, by name ("default", "text", "normal" ...).
    NodePtr createPresentation(const gameui::PssData& data);
    void replacePresentations(std::string_view key, const gameui::PssData& data);
    void updatePresentation(); // the background colour follows the size
    void hideAllPss();
    void showPss(std::string_view key);
    void hidePss(std::string_view key);
    NodePtr getPss(std::string_view key) const;
    template <class T>
    std::shared_ptr<T> getPss(std::string_view key) const {
        return std::dynamic_pointer_cast<T>(getPss(key));
    }

    void createTouchListener(); // taps and touches on its rectangle
    void addCut();              // clips drawing and touches to its rectangle, whatever its size becomes

    // Keeps the root that was made for this widget alone, and removes it with the widget.
    void keepRoot(Own<UIBase> root) { root_ = std::move(root); }

protected:
    // For panels that build their children themselves: fields only, no children, no symbol.
    struct OwnFields {};
    UIBase(UIBase& father, gameui::DescriptionPtr data, OwnFields);

    void place();
    // The texture and the area of a picture, for what draws it in a way of its own.
    struct Area {
        TexturePtr texture;
        Box texels;
    };
    Area areaOf(const gameui::FileData& file);
    // A bar as large as the widget, filled with the picture of a presentation, which it replaces.
    std::shared_ptr<ProgressBar> addBar(std::string_view key, double value, double length);

    gameui::DescriptionPtr data_;
    std::vector<Own<UIBase>> childs_;
    NodePtr node_;
    RtAgent* rta_ = nullptr;
    double x_, y_, width_, height_, anchorx_, anchory_, relateAnchorx_, relateAnchory_;
    double scalex_, scaley_, rotation_, alpha_;
    bool visible_, touchable_;

private:
    const std::string& baseUri() const;
    NodePtr createDrawing(const gameui::PssData& data);
    NodePtr createPicture(const gameui::PssData& data);
    std::shared_ptr<Font> fontOf(const gameui::PssData& data);
    void updateRect();
    void cut();
    void layOut(UIBase& child, double widthRatio, double heightRatio);

    std::shared_ptr<UIBase> life_; // holds nothing: tells others that the widget is there
    std::weak_ptr<UIBase> father_;
    std::vector<std::pair<std::string, NodePtr>> pss_;
    std::string baseuri_;
    NodePtr host_;
    Own<UIBase> root_;
    Box rect_;
    bool clips_ = false;
    Timer flash_;
};
