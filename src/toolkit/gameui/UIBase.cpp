/*
 * Carries a layout widget from its description to the screen and away again. The constructors copy
 * the fields and build the children, toNode then makes the display and touch nodes from father to
 * child, and remove takes the subtree apart. Plain setters store their value and pass it on when
 * there is a node, so they work before toNode too; flash, replaceNode and the making of
 * presentations need the node. A new size runs down through layOut to the children.
 */
#include "toolkit/gameui/UIBase.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "host/App.h"
#include "toolkit/core/text.h"
#include "toolkit/core/uri.h"
#include "toolkit/display/ProgressBar.h"
#include "toolkit/display/Rect.h"
#include "toolkit/display/Scale9Sprite.h"
#include "toolkit/effects/ParticleEmitter.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/sprites/Animation.h"
#include "toolkit/text/fonts.h"
#include "toolkit/ui/Node.h"

using gameui::PssData;

UIBase::UIBase(UIBase& father, gameui::DescriptionPtr data, OwnFields) : UIBase(NodePtr(), std::move(data)) {
    // The father's life_ exists already, even while his constructor is still building children,
    // because the delegated constructor that makes it has finished.
    father_ = father.life_;
}

UIBase::UIBase(UIBase& father, gameui::DescriptionPtr data, const gameui::Symbols& symbols)
    : UIBase(father, std::move(data), OwnFields()) {
    childs_.reserve(data_->childs.size());
    for (const gameui::DescriptionPtr& child : data_->childs)
        childs_.push_back(gameui::createNode(*this, child, symbols));
    // The children built above are registered first, so a descendant with the same name keeps it
    // and this widget only causes a warning.
    if (!name().empty()) symbols.add(name(), *this);
}

// life_ points at this object but its deleter does nothing: resetting it expires the weak() and
// father_ links without freeing the widget.
UIBase::UIBase(NodePtr host, gameui::DescriptionPtr data)
    : data_(std::move(data)), life_(this, [](UIBase*) {}), host_(std::move(host)) {
    const gameui::Description& from = *data_;
    x_ = from.x.value_or(0), y_ = from.y.value_or(0);
    width_ = from.width.value_or(0), height_ = from.height.value_or(0);
    anchorx_ = from.anchorx, anchory_ = from.anchory;
    // Without a relative anchor the widget's own is used: with anchorx -0.5, x counts from the
    // father's left edge.
    relateAnchorx_ = from.relateAnchorx.value_or(anchorx_);
    relateAnchory_ = from.relateAnchory.value_or(anchory_);
    scalex_ = from.scalex, scaley_ = from.scaley, rotation_ = from.rotation;
    alpha_ = from.alpha, visible_ = from.visible, touchable_ = from.touchEnable;
}

UIBase::~UIBase() {
    UIBase::remove();
}

// The father's node_ must exist before this runs. Only the agent's address is kept, so the agent
// has to stay alive while the widget uses it.
void UIBase::toNode(const gameui::Selectors& selectors, RtAgent& agent) {
    rta_ = &agent;
    UIBase* father = this->father();
    node_ = (father ? father->node_ : host_)->add<DisplayNode>();
    node_->uiObject = this;
    node_->sortChildrenByZ(true);
    node_->setScale(scalex_, scaley_);
    node_->rotation = rotation_;
    node_->setVisible(visible_);
    if (data_->blendEff) node_->setBlend(*data_->blendEff);
    place();
    updateRect();
    ui::getOrRegisterNode(agent, *node_);
    for (auto& child : childs_) child->toNode(selectors, agent);

    if (data_->color) node_->color = *data_->color;
    node_->setAlpha(alpha_);
    for (auto& [key, pss] : data_->pssData) {
        NodePtr made = createPresentation(pss);
        if (auto picture = dynamic_cast<Picture*>(made.get())) picture->setAnchor(anchorx_, anchory_);
        pss_.emplace_back(key, std::move(made));
    }
    if (touchable_) createTouchListener();
    cut();
}

void UIBase::remove() {
    if (!life_) return;
    // Nobody finds the widget any more, and a second call, made by a listener, does nothing.
    life_.reset();
    // When the widget is removed on its own, listeners still find the father, the children and the
    // node in place; only weak() is already empty.
    evRemoved();
    flash_.cancel();
    if (UIBase* father = this->father()) {
        father_.reset();
        auto self = std::ranges::find(father->childs_, this, &Own<UIBase>::get);
        if (self != father->childs_.end()) {
            Own<UIBase> last = std::move(*self); // keeps this object until the end of the frame
            father->childs_.erase(self);
        }
    }
    // Taken out of childs_ and cut loose first, so a child that is removed along with this widget
    // does not reach back to erase itself from the list being cleared.
    auto childs = std::move(childs_);
    for (auto& child : childs) child->father_.reset();
    childs.clear();
    evRemoved.clear();
    evResized.clear();
    if (node_) {
        // The touch node is reached through node_, so it goes before the display node.
        if (auto touch = touchNode()) touch->remove();
        node_->uiObject = nullptr;
        node_->remove();
    }
    node_.reset();
    pss_.clear();
    root_.reset();
}

std::shared_ptr<ui::Node> UIBase::touchNode() const {
    return node_ ? node_->_ui.lock() : nullptr;
}

// A father of size 0 stands for the plain node of a root.
void UIBase::place() {
    if (!node_) return;
    double x = x_, y = y_;
    if (UIBase* father = this->father()) {
        // With x_ 10, a relative anchor of -0.5 and a father 200 wide whose anchor is 0, x becomes
        // 10 + (-0.5 - 0) * 200 = -90, which is 10 from the father's left edge.
        x += (relateAnchorx_ - father->anchorx_) * father->width_;
        y += (relateAnchory_ - father->anchory_) * father->height_;
    }
    node_->setPosition(x, y);
}

void UIBase::setPosition(Maybe x, Maybe y) {
    x_ = x.value_or(x_), y_ = y.value_or(y_);
    place();
}

Point UIBase::getNodePosition() const {
    return node_ ? Point{node_->x, node_->y} : Point{};
}

void UIBase::move(double dx, double dy) {
    setPosition(x_ + dx, y_ + dy);
}

void UIBase::setAnchor(Maybe ax, Maybe ay) {
    anchorx_ = ax.value_or(anchorx_), anchory_ = ay.value_or(anchory_);
    place();
}

void UIBase::setRelateAnchor(Maybe ax, Maybe ay) {
    relateAnchorx_ = ax.value_or(relateAnchorx_), relateAnchory_ = ay.value_or(relateAnchory_);
    place();
}

void UIBase::setSize(Maybe w, Maybe h) {
    Size old{width_, height_};
    width_ = w.value_or(width_), height_ = h.value_or(height_);
    // Growing from 100 to 150 gives a ratio of 1.5; an old side of 0 has no ratio, so 1 leaves the
    // child's side as it is.
    double widthRatio = old.w == 0 ? 1 : width_ / old.w, heightRatio = old.h == 0 ? 1 : height_ / old.h;
    // By index: who hears of a new size may remove widgets.
    for (size_t i = 0; i < childs_.size(); ++i) layOut(*childs_[i], widthRatio, heightRatio);
    // Before toNode the new size is only stored and laid out. A listener of a child may also have
    // removed this widget during the loop above.
    if (!node_) return;

    updateRect();
    for (auto& [key, pss] : pss_)
        if (auto picture = dynamic_cast<Scale9Sprite*>(pss.get())) picture->setSize(width_, height_);
    updatePresentation();
    // The touch shape and the scissor were made from the old rectangle, so both are set anew.
    if (touchable_) createTouchListener();
    cut();
    evResized({width_, height_});
}

void UIBase::setOwnSize(Size size) {
    width_ = size.w, height_ = size.h;
    updatePresentation();
}

// A side without both margins follows the father's ratio when the child keeps a single margin somewhere.
void UIBase::layOut(UIBase& child, double widthRatio, double heightRatio) {
    const gameui::Description& from = *child.data_;
    if (from.leftMargin || from.rightMargin || from.topMargin || from.bottomMargin) {
        bool fillsWidth = from.leftMargin && from.rightMargin,
             fillsHeight = from.topMargin && from.bottomMargin;
        // Each direction has both margins or neither, so nothing is scaled: a child with only left
        // and right margins keeps its height.
        if (!from.leftMargin == !from.rightMargin && !from.topMargin == !from.bottomMargin)
            widthRatio = heightRatio = 1;
        // In a father 200 wide, margins of 10 on the left and 20 on the right make the child 200 -
        // 10 - 20 = 170 wide; x_ stays as it was.
        double w = fillsWidth ? width_ - *from.leftMargin - *from.rightMargin : child.width_ * widthRatio;
        double h = fillsHeight ? height_ - *from.topMargin - *from.bottomMargin : child.height_ * heightRatio;
        // The product is the distance from the child's left edge to its anchor. For w 60, a centre
        // anchor and a margin of 10, x_ is 60 * 0.5 + 10 = 40, which fits a relative anchor on the
        // father's left edge.
        if (!fillsWidth && from.leftMargin) child.x_ = w * (0.5 + child.anchorx_) + *from.leftMargin;
        // Counted back from the father's right edge, hence negative: the same child with a right
        // margin of 10 gets -(10 + 0.5 * 60) = -40.
        if (!fillsWidth && from.rightMargin) child.x_ = -(*from.rightMargin + (0.5 - child.anchorx_) * w);
        if (!fillsHeight && from.topMargin) child.y_ = h * (0.5 + child.anchory_) + *from.topMargin;
        if (!fillsHeight && from.bottomMargin) child.y_ = -(*from.bottomMargin + (0.5 - child.anchory_) * h);
        child.setSize(w, h);
    }
    // Children without margins move too, because their relative anchor is a point of the father's
    // rectangle, which has just changed.
    child.place();
}

void UIBase::setScale(Maybe sx, Maybe sy) {
    if (!sy) sy = sx;
    scalex_ = sx.value_or(scalex_), scaley_ = sy.value_or(scaley_);
    if (node_) node_->setScale(scalex_, scaley_);
}

void UIBase::setRotation(Maybe radians) {
    rotation_ = radians.value_or(rotation_);
    if (node_) node_->rotation = rotation_;
}

void UIBase::setAlpha(double alpha) {
    alpha_ = alpha;
    if (node_) node_->setAlpha(alpha);
}

void UIBase::setVisible(bool visible) {
    visible_ = visible;
    if (node_) node_->setVisible(visible);
}

Box UIBase::getLocalRect() const {
    // An anchor of 0 and a width of 100 give -50 to 50; an anchor of -0.5 gives 0 to 100.
    return {(-0.5 - anchorx_) * width_, (-0.5 - anchory_) * height_, (0.5 - anchorx_) * width_,
            (0.5 - anchory_) * height_};
}

void UIBase::updateRect() {
    Box local = getLocalRect();
    rect_ = {local.l + node_->x, local.t + node_->y, local.r + node_->x, local.b + node_->y};
}

const std::string& UIBase::baseUri() const {
    UIBase* father = this->father();
    return baseuri_.empty() && father ? father->baseUri() : baseuri_;
}

std::string UIBase::toAbsUri(std::string_view path) {
    if (uri::isabs(path) || path.starts_with('@')) return std::string(path);
    // The base found is kept in this widget, so a later setBaseUri on the father no longer reaches
    // it or the widgets below that ask through it.
    if (baseuri_.empty()) baseuri_ = baseUri().empty() ? gameui::getBaseUri() : baseUri();
    // A logic_error passes the handlers below, which catch runtime_error only: a missing base is
    // not covered up by a placeholder.
    if (baseuri_.empty()) throw std::logic_error("No Base Uri.");
    return uri::absolute(uri::normjoin({baseuri_, path}));
}

void UIBase::replaceNode(UIBase& other) {
    relateAnchorx_ = other.relateAnchorx_, relateAnchory_ = other.relateAnchory_;
    anchorx_ = other.anchorx_, anchory_ = other.anchory_;
    x_ = other.x_, y_ = other.y_;
    setScale(other.scalex_, other.scaley_);
    node_->insertBefore(*other.node_);
    node_->setPosition(other.node_->x, other.node_->y);
    other.hide();
    show();
}

void UIBase::flash(double period) {
    // A second call keeps the running period; stopFlash must come first to change it.
    if (flash_.active()) return;
    flash_ = rta_->everyFrame([this, period](double time, double) {
        // The sine swings the alpha around 0.67 by a third, from about 0.34 to 1, once in each
        // period. It goes to the node directly, so alpha_ is untouched.
        node_->setAlpha(0.67 + std::sin(2 * std::numbers::pi * time / period) / 3);
    });
}

void UIBase::stopFlash() {
    flash_.cancel();
    // Ends at full alpha, not at the value the layout gave.
    setAlpha(1);
}

// What a screen shows may be missing without taking the whole screen with it: its name is printed, and the
// placeholder of missing pictures or the usual font stands in.

UIBase::Area UIBase::areaOf(const gameui::FileData& file) {
    auto whole = [](const std::string& uri) -> Area {
        TexturePtr texture = the<Textures>().get(uri);
        return {texture, {0, 0, texture->width(), texture->height()}};
    };
    if (file.type != gameui::FileData::Type::sprite) return whole(toAbsUri(file.path));
    try {
        Animation animation = Animation::newWithPlist(toAbsUri(file.plist), 10, Grouping::perFrame);
        const SpriteSet::Frame& frame = animation.frame(file.path);
        if (frame.orientation != upright) warning("plist中的图片不支持翻转格式" + animation.imguri());
        return {frame.texture, frame.texels};
    } catch (const std::runtime_error& error) {
        warning(error.what());
        return whole(toAbsUri(file.plist + "/" + file.path));
    }
}

std::shared_ptr<Font> UIBase::fontOf(const PssData& data) {
    if (data.bmfont.empty()) return gameui::cacheTTF({}, data.fontHeight);
    try {
        return bitmapFont(toAbsUri(data.bmfont));
    } catch (const std::runtime_error& error) {
        warning(error.what());
        return gameui::cacheTTF({}, data.fontHeight);
    }
}

NodePtr UIBase::createPicture(const PssData& data) {
    // Comes before the type check, so a scale9 picture may come from a file or a sheet; flips are
    // not applied to it.
    if (data.scale9) {
        Area area = areaOf(data.file);
        return node_->add<Scale9Sprite>(area.texture, area.texels, Size{width_, height_}, data.cuts);
    }
    auto flipped = [&data](auto picture) {
        picture->setFlip(data.flipx, data.flipy);
        return picture;
    };
    if (data.type == PssData::Type::image) return flipped(node_->add<Image>(toAbsUri(data.file.path)));
    if (data.animFps > 0)
        return flipped(newSpriteWith(
            *node_, *rta_, Animation::newWithPlist(toAbsUri(data.file.plist), data.animFps), data.file.path));
    Animation animation = Animation::newWithPlist(toAbsUri(data.file.plist), 10, Grouping::perFrame);
    // Asked only for its exception, which createPresentation turns into a placeholder; the result
    // is dropped.
    animation.frame(data.file.path); // throws when it is missing
    return flipped(newSpriteWith(*node_, *rta_, animation, data.file.path));
}

std::shared_ptr<ProgressBar> UIBase::addBar(std::string_view key, double value, double length) {
    std::shared_ptr<ProgressBar> bar;
    Size size{width_, height_};
    auto data = std::ranges::find(data_->pssData, key, &std::pair<std::string, PssData>::first);
    if (data == data_->pssData.end()) {
        bar = node_->add<ProgressBar>(value, length, size);
    } else {
        Area area = areaOf(data->second.file);
        bar = node_->add<ProgressBar>(area.texture, area.texels, value, length, size);
        if (data->second.scale9) bar->setScale9(data->second.cuts);
        bar->setZ(data->second.z.value_or(0));
    }
    bar->setAnchor(anchorx_, anchory_);
    // The bar is not entered in pss_, so showPss and hideAllPss do not reach it; the caller has to
    // manage it.
    hidePss(key);
    return bar;
}

NodePtr UIBase::createDrawing(const PssData& data) {
    switch (data.type) {
        case PssData::Type::text: {
            auto text = node_->add<Text>(fontOf(data), data.text, data.horiAlignmentType);
            if (data.lineWidth) {
                text->setMaxWidth(data.lineWidth);
                text->setText(data.text);
            }
            if (data.color) text->textColor = *data.color;
            return text;
        }
        case PssData::Type::rect: {
            auto rect = node_->add<Rect>(Size{width_, height_});
            if (data.color) rect->color = *data.color;
            return rect;
        }
        case PssData::Type::particle: {
            // For "fx/fire.plist" the picture is "fx/fire.png"; when the particles are already
            // given, the path itself is the texture.
            const std::string uri = toAbsUri(data.file.path), picture = uri::splitext(uri).first + ".png";
            auto shower =
                data.particles
                    ? node_->add<ParticleEmitter>(data.particles, *rta_, ParticleOptions{.texture = uri})
                    : node_->add<ParticleEmitter>(uri, *rta_, ParticleOptions{.texture = picture});
            shower->setParticlePosition(0, 0); // at the node, wherever the document's editor had it
            return shower;
        }
        default:
            return createPicture(data);
    }
}

NodePtr UIBase::createPresentation(const PssData& data) {
    NodePtr made;
    try {
        made = createDrawing(data);
    } catch (const std::runtime_error& error) {
        warning(error.what());
        made = node_->add<Image>(toAbsUri(uri::join({data.file.plist, data.file.path})));
    }
    made->setZ(data.z.value_or(0));
    if (data.alpha) made->setAlpha(*data.alpha);
    return made;
}

void UIBase::replacePresentations(std::string_view key, const PssData& data) {
    // Made before the old one is removed, so an exception leaves the old drawing in place.
    NodePtr made = createPresentation(data);
    auto old = std::ranges::find(pss_, key, &std::pair<std::string, NodePtr>::first);
    if (old == pss_.end()) {
        pss_.emplace_back(key, made);
        return;
    }
    if (!data.z) made->setZ(old->second->z());
    old->second->remove();
    old->second = made;
}

void UIBase::updatePresentation() {
    if (auto background = getPss<Rect>("color")) background->resize(width_, height_);
}

NodePtr UIBase::getPss(std::string_view key) const {
    auto found = std::ranges::find(pss_, key, &std::pair<std::string, NodePtr>::first);
    return found == pss_.end() ? nullptr : found->second;
}

void UIBase::hideAllPss() {
    for (auto& [key, pss] : pss_) pss->hide();
}

void UIBase::showPss(std::string_view key) {
    if (NodePtr pss = getPss(key)) pss->show();
}

void UIBase::hidePss(std::string_view key) {
    if (NodePtr pss = getPss(key)) pss->hide();
}

void UIBase::createTouchListener() {
    if (auto touch = ui::getOrRegisterNode(*rta_, *node_))
        touch->withShape(ui::Rect(getLocalRect())).catchTap().catchTouch();
}

void UIBase::addCut() {
    // Remembered so that setSize clips again to the new rectangle. The node is needed at once, so
    // this comes after toNode.
    clips_ = true;
    cut();
}

void UIBase::cut() {
    if (!clips_ && !data_->clipAble) return;
    node_->setScissor(getLocalRect());
    // An emptied list has given its touch node away.
    if (auto touch = ui::getOrRegisterNode(*rta_, *node_)) touch->withScissor(ui::Rect(getLocalRect()));
}
