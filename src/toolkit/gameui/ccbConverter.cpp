#include "toolkit/gameui/ccbConverter.h"

#include <fmt/format.h>

#include <functional>
#include <map>
#include <numbers>
#include <stdexcept>

#include "toolkit/core/text.h"
#include "toolkit/core/uri.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/sprites/Animation.h"
#include "toolkit/sprites/plist.h"

namespace gameui {
namespace {

constexpr double front = 0; // the z of a button's pictures

// Both forms say the same with other names: the first has a property for each thing, the fourth pairs of
// them.
class CcbConverter {
public:
    CcbConverter(std::string_view uri, bool fourth, CcbResources* resources)
        : uri_(uri), fourth_(fourth), resources_(resources) {}

    Document convert(const Record& document) {
        Size stage;
        if (fourth_) {
            const Record& resolution = document["resolutions"][1]; // the first one counts
            stage = {resolution["width"].number(), resolution["height"].number()};
        } else {
            stage = {document["stageWidth"].number(), document["stageHeight"].number()};
        }
        auto root = node(need(document, "nodeGraph"), stage, stage);
        root->type = "gameui.Node";
        root->width = stage.w, root->height = stage.h;
        return {root, std::make_shared<ActionData>()};
    }

private:
    using Handler = void (CcbConverter::*)(Description&, const Record&);

    [[noreturn]] void fail(const std::string& message) const {
        throw std::runtime_error("layout " + uri_ + (name_.empty() ? "" : ", node " + name_) + ": " +
                                 message);
    }
    const Record& need(const Record& record, const char* key) const {
        if (!record.has(key)) fail(std::string(key) + " is missing");
        return record[key];
    }
    Point point(const Record& record, const char* key) const {
        const Record& pair = need(record, key);
        return {pair[1].number(), pair[2].number()};
    }

    // The properties of a node under their names; those that were added by hand go over the others.
    Record propertiesOf(const Record& node) const {
        if (!fourth_) return need(node, "properties");
        Record all = Record::table();
        for (const char* list : {"properties", "customProperties"})
            for (const Record& entry : node[list].items()) all.set(entry["name"].text(), entry["value"]);
        return all;
    }

    // `own` is the size of a node that names none.
    std::shared_ptr<Description> node(const Record& node, Size father, Size own = {}) {
        const Record from = propertiesOf(node);
        const Record& names = fourth_ ? node : from;
        auto to = std::make_shared<Description>();
        name_ = to->name = names["memberVarAssignmentName"].text();
        if (fourth_ && to->name.empty() && node["displayName"].text() != node["baseClass"].text())
            to->name = node["displayName"].text();
        std::string type = names["customClass"].text();
        if (type.empty()) type = node[fourth_ ? "baseClass" : "class"].text();

        to->visible = from["visible"].flag(true);
        fourth_ ? placeInFather(*to, from, father) : placeAtPoint(*to, from);
        look(*to, type, from);
        if (to->type == "gameui.Sprite" && !to->width) own = sizeOf(to->pssData.back().second);
        const Size size{to->width.value_or(own.w), to->height.value_or(own.h)};
        for (const Record& child : need(node, "children").items())
            to->childs.push_back(this->node(child, size));
        return to;
    }

    void look(Description& to, const std::string& type, const Record& from) {
        static const std::map<std::string_view, std::pair<Handler, bool>> handlers{
            // and whether only the fourth form has it
            {"CCNode", {&CcbConverter::plain, false}},
            {"CCMenu", {&CcbConverter::plain, false}},
            {"OrvikTrailerLayer", {&CcbConverter::plain, true}},
            {"CCSprite", {&CcbConverter::sprite, false}},
            {"Animation", {&CcbConverter::animation, false}},
            {"CCAnimation", {&CcbConverter::animation, false}},
            {"OrvikAnimation", {&CcbConverter::animation, true}},
            {"CCLayerColor", {&CcbConverter::layer, false}},
            {"CCMenuItemImage", {&CcbConverter::button, false}},
            {"CCSwitch", {&CcbConverter::toggle, false}},
            {"Switch", {&CcbConverter::toggle, true}},
            {"OrvikSwitch", {&CcbConverter::customToggle, true}},
            {"CCLabelBMFont", {&CcbConverter::bitmapLabel, false}},
            {"CCLabelTTF", {&CcbConverter::label, true}},
            {"CCScale9Sprite", {&CcbConverter::scale9, true}},
            {"CCGroup", {&CcbConverter::group, false}},
            {"CCPopupLayer", {&CcbConverter::popup, false}},
            {"CCBFile", {&CcbConverter::document, true}},
            {"CCParticleSystem", {&CcbConverter::particles, false}},
            {"CCParticleSystemQuad", {&CcbConverter::particles, true}},
        };
        if (type == "CCLayer") return fourth_ ? layer(to, from) : void();
        auto found = handlers.find(type);
        if (found != handlers.end() && (fourth_ || !found->second.second))
            return (this->*found->second.first)(to, from);
        warning("this type: " + type + " has not been supported yet.");
        if (!fourth_) to.type = type; // a custom class can name a widget class
    }

    // --- where a node stands

    void placeAtPoint(Description& to, const Record& from) const {
        const Point anchor = point(from, "anchorPoint"), size = point(from, "contentSize"),
                    position = point(from, "position");
        const bool relative = from["isRelativeAnchorPoint"].flag();
        to.anchorx = relative ? anchor.x - 0.5 : -0.5, to.anchory = relative ? 0.5 - anchor.y : 0.5;
        to.relateAnchorx = -0.5, to.relateAnchory = 0.5;
        to.width = size.x, to.height = size.y;
        to.x = position.x, to.y = -position.y;
        to.scalex = from["scaleX"].number(1), to.scaley = from["scaleY"].number(1);
        to.rotation = -from["rotation"].number() * std::numbers::pi / 180;
    }

    void placeInFather(Description& to, const Record& from, Size father) const {
        const Record& anchor = from["anchorPoint"];
        const bool ignored = from["ignoreAnchorPointForPosition"].flag();
        to.anchorx = ignored ? -0.5 : anchor[1].number() - 0.5;
        to.anchory = ignored ? 0.5 : 0.5 - anchor[2].number();
        if (const Record& size = from["contentSize"]) measure(to, size, father);

        const Record& position = from["position"];
        const double a = position[1].number(), b = position[2].number();
        enum From { bottomLeft, topLeft, topRight, bottomRight, percent, centre };
        const int corner = position[3].integer();
        if (corner == centre) warning("TODO");
        to.relateAnchorx = corner == topRight || corner == bottomRight ? 0.5 : corner == centre ? 0 : -0.5;
        to.relateAnchory = corner == topLeft || corner == topRight ? -0.5 : corner == centre ? 0 : 0.5;
        to.x = corner == topRight || corner == bottomRight ? -a : a;
        to.y = corner == topLeft || corner == topRight ? b : -b;
        if (corner == percent) to.x = father.w * a / 100, to.y = -father.h * b / 100;
        if (const Record& scale = from["scale"])
            to.scalex = scale[1].number(1), to.scaley = scale[2].number(1);
        to.rotation = from["rotation"].number() * std::numbers::pi / 180;
    }

    // Each side in pixels, or as a share of the father's.
    void measure(Description& to, const Record& size, Size father) const {
        const int kind = size[3].integer();
        if (kind < 0 || kind > 5) return;
        if (kind == 5) warning("TODO");
        const double a = size[1].number(), b = size[2].number();
        to.width = kind == 5 ? father.w : kind == 1 || kind == 3 ? father.w * a / 100 : a;
        to.height = kind == 5 ? father.h : kind == 1 || kind == 4 ? father.h * b / 100 : b;
    }

    // --- what a node shows

    std::string absolute(const std::string& file) const {
        return uri::isabs(file) ? file : uri::normjoin({uri::dirname(uri_), file});
    }
    void gather(std::vector<std::string> CcbResources::*list, const std::string& file) const {
        if (resources_) (resources_->*list).push_back(file);
    }
    void gatherSheet(const std::string& sheet, int reading) const {
        if (!resources_) return;
        resources_->anim.emplace_back(sheet, reading);
        resources_->res.push_back(uri::splitext(sheet).first + ".png");
    }

    // A frame of a sheet, or, without one, a file.
    PssData picture(const std::string& sheet, const std::string& frame) const {
        PssData pss;
        pss.type = sheet.empty() ? PssData::Type::image : PssData::Type::sprite;
        pss.file = sheet.empty() ? FileData{FileData::Type::image, absolute(frame), {}}
                                 : FileData{FileData::Type::sprite, frame, absolute(sheet)};
        return pss;
    }
    static Size sizeOf(const PssData& pss) {
        if (pss.type == PssData::Type::image) return getImageSize(pss.file.path);
        return Animation::newWithPlist(pss.file.plist, 10, Grouping::perFrame).getSize(pss.file.path);
    }
    // The two forms of a picture: two properties, or a pair.
    PssData pictureOf(const Record& from, const char* sheet, const char* frame, const char* pair) const {
        return fourth_ ? picture(from[pair][1].text(), from[pair][2].text())
                       : picture(from[sheet].text(), need(from, frame).text());
    }

    void colour(Description& to, const Record& from) const {
        const Record& opacity = from["opacity"];
        if (const Record& c = from["color"])
            to.color = Color{c[1].number() / 255, c[2].number() / 255, c[3].number() / 255, 1};
        if (opacity) to.alpha = opacity.number() / 255;
    }

    void plain(Description&, const Record&) {}

    void sprite(Description& to, const Record& from) {
        colour(to, from);
        if (const Record& blend = fourth_ ? from["blendFunc"] : need(from, "blendFunc"))
            to.blendEff = Blend{factorOf(blend[1].integer()).value_or(Factor::one),
                                factorOf(blend[2].integer()).value_or(Factor::invSrcAlpha)};
        PssData pss = pictureOf(from, "spriteFramesFile", "spriteFile", "displayFrame");
        pss.flipx = fourth_ ? from["flip"][1].flag() : from["flipX"].flag();
        pss.flipy = fourth_ ? from["flip"][2].flag() : from["flipY"].flag();
        if (pss.type == PssData::Type::sprite)
            gatherSheet(pss.file.plist, 0);
        else
            gather(&CcbResources::res, pss.file.path);
        to.type = "gameui.Sprite";
        to.pssData.emplace_back("default", std::move(pss));
    }

    // "ui/coin.plist" and its frame "coin_spin_0001.png": the action "spin".
    static std::string actionOf(const std::string& sheet, const std::string& frame) {
        const std::string base = uri::splitext(uri::basename(sheet)).first;
        const size_t at = frame.find(base);
        const std::string rest =
            at == frame.npos ? frame : frame.substr(std::min(frame.size(), at + base.size() + 1));
        const size_t number = rest.rfind('_');
        return rest.substr(0, number);
    }

    void animation(Description& to, const Record& from) {
        sprite(to, from);
        PssData& pss = to.pssData.back().second;
        if (pss.type != PssData::Type::sprite) return;
        pss.animFps = fourth_ ? from["fps"].number(10) : 10;
        if (!fourth_) return;
        pss.file.path = from["action"].text(actionOf(pss.file.plist, pss.file.path));
        gatherSheet(pss.file.plist, 1);
    }

    void layer(Description& to, const Record& from) {
        if (!from["color"]) return;
        if (!fourth_) need(from, "opacity");
        PssData pss;
        pss.type = PssData::Type::rect;
        pss.color = Color{from["color"][1].number() / 255, from["color"][2].number() / 255,
                          from["color"][3].number() / 255, 1};
        to.alpha = from["opacity"].number(255) / 255;
        to.pssData.emplace_back("color", std::move(pss));
    }

    // Its pictures give a control its size.
    void addLooks(Description& to, const std::vector<std::pair<const char*, PssData>>& looks) const {
        for (auto& [key, pss] : looks) {
            if (pss.file.path.empty() || pss.file.path == absolute("")) continue;
            PssData look = pss;
            look.z = front;
            if (to.pssData.empty()) {
                const Size size = sizeOf(look);
                to.width = size.w, to.height = size.h;
            }
            if (look.type == PssData::Type::sprite) gatherSheet(look.file.plist, 0);
            to.pssData.emplace_back(key, std::move(look));
        }
        to.touchEnable = true;
    }

    void button(Description& to, const Record& from) {
        to.type = "gameui.Button3State";
        auto look = [&](const char* first, const char* fourth) {
            return fourth_ ? picture(from[fourth][1].text(), from[fourth][2].text())
                           : picture(from["spriteFramesFile"].text(), from[first].text());
        };
        addLooks(to, {{"normal", look("spriteFileNormal", "normalSpriteFrame")},
                      {"pressed", look("spriteFileSelected", "selectedSpriteFrame")},
                      {"disabled", look("spriteFileDisabled", "disabledSpriteFrame")}});
        to.control.enabled = from["isEnabled"].flag(fourth_);
        to.control.selector = fourth_ ? from["block"][1].text() : from["selector"].text();
    }

    void toggle(Description& to, const Record& from) {
        if (!fourth_) {
            const std::string sheet = from["spriteFramesFile"].text();
            return addToggle(to, from,
                             {picture(sheet, from["spriteFileSelected"].text()), picture(sheet, ""),
                              picture(sheet, from["spriteFileNormal"].text()), picture(sheet, ""),
                              picture(sheet, from["spriteFileDisabled"].text())});
        }
        const std::string sheet = from["normalSpriteFrame"][1].text();
        addToggle(to, from,
                  {picture(sheet, from["normalSpriteFrame"][2].text()),
                   picture(sheet, from["selectedSpriteFrame"][2].text()),
                   picture(sheet, from["normalOff"].text()), picture(sheet, from["selectedOff"].text()),
                   picture(sheet, from["disabledSpriteFrame"][2].text())});
    }

    void customToggle(Description& to, const Record& from) {
        const std::string sheet = from["normalOn"][1].text();
        auto look = [&](const char* key) { return picture(sheet, from[key][2].text()); };
        addToggle(
            to, from,
            {look("normalOn"), look("selectedOn"), look("normalOff"), look("selectedOff"), look("disabled")});
    }

    // On, on and pressed, off, off and pressed, disabled.
    void addToggle(Description& to, const Record& from, const std::array<PssData, 5>& looks) const {
        to.type = "gameui.LegacySwitch";
        addLooks(to, {{"nodeNormal", looks[0]},
                      {"normalBack", looks[1]},
                      {"nodeDisable", looks[2]},
                      {"pressBack", looks[3]},
                      {"disableBack", looks[4]}});
        to.control.enabled = from["isEnabled"].flag(true);
        to.control.state = from["defaultState"].flag();
        to.control.selector = from["selector"].text();
    }

    void addText(Description& to, const Record& from, PssData pss) const {
        colour(to, from);
        pss.type = PssData::Type::text;
        pss.text = from["string"].text();
        to.type = "gameui.Label";
        to.pssData.emplace_back("text", std::move(pss));
    }

    void bitmapLabel(Description& to, const Record& from) {
        PssData pss;
        pss.bmfont = absolute(need(from, fourth_ ? "fntFile" : "fontFile").text());
        gather(&CcbResources::font, pss.bmfont);
        gather(&CcbResources::res, uri::splitext(pss.bmfont).first + ".png");
        addText(to, from, std::move(pss));
    }

    // The one TrueType font of the game stands for those of the document.
    void label(Description& to, const Record& from) {
        PssData pss;
        pss.fontHeight = from["fontSize"][1].integer();
        if (pss.fontHeight == 0) pss.fontHeight = 24;
        pss.horiAlignmentType = from["horizontalAlignment"].integer();
        if (const double width = from["dimensions"][1].number(); width > 0) pss.lineWidth = width;
        gather(&CcbResources::ttffont, from["fontName"].text());
        addText(to, from, std::move(pss));
    }

    void scale9(Description& to, const Record& from) {
        colour(to, from);
        PssData pss = picture(from["spriteFrame"][1].text(), need(from, "spriteFrame")[2].text());
        if (pss.type == PssData::Type::sprite) gatherSheet(pss.file.plist, 0);
        const Point size = point(from, "preferedSize");
        to.width = size.x, to.height = size.y;
        pss.scale9 = true;
        const double left = from["insetLeft"].number(), top = from["insetTop"].number(),
                     right = from["insetRight"].number(), bottom = from["insetBottom"].number();
        if (left != 0 || top != 0 || right != 0 || bottom != 0) {
            const Size texture = sizeOf(pss);
            pss.cuts = Box{left, top, texture.w - right, texture.h - bottom};
        }
        to.pssData.emplace_back("default", std::move(pss));
    }

    void group(Description& to, const Record&) { to.type = "gameui.Group"; }

    // Not to be seen before it pops up.
    void popup(Description& to, const Record&) {
        to.type = "gameui.PopupLayer";
        to.scalex = to.scaley = 0;
    }

    void document(Description& to, const Record& from) {
        const std::string file = from["ccbFile"].text();
        if (file.empty()) fail("CCBFile Need URI.");
        if (to.name.empty()) to.name = "ccb_" + file;
        to.type = "gameui.CCSRoot";
        to.ccsPath = absolute(file);
    }

    void particles(Description& to, const Record& from) {
        PssData pss;
        pss.type = PssData::Type::particle;
        pss.file.path = absolute(need(from, fourth_ ? "texture" : "spriteFile").text());
        pss.particles = std::make_shared<const Record>(shower(from));
        gather(&CcbResources::res, pss.file.path);
        to.type = "gameui.ParticleEmitter";
        to.pssData.emplace_back("particle", std::move(pss));
    }

    // The same shower as a particle document describes it.
    Record shower(const Record& from) const {
        Record to = Record::table();
        auto copy = [&](const char* name, const char* key) { to.set(name, from[key]); };
        auto range = [&](const char* value, const char* spread, std::string key,
                         const char* spreadKey = nullptr) {
            const Record& pair = from[key];
            to.set(value, fourth_ ? pair[1] : pair);
            to.set(spread, fourth_ ? pair[2] : from[spreadKey ? spreadKey : key + "Var"]);
        };
        auto colours = [&](const std::string& name, const std::string& key) {
            constexpr const char* channels[] = {"Red", "Green", "Blue", "Alpha"};
            for (int i = 0; i < 4; ++i) {
                to.set(name + channels[i], fourth_ ? from[key][1][i + 1] : from[key][i + 1]);
                to.set(name + "Variance" + channels[i],
                       fourth_ ? from[key][2][i + 1] : from[key + "Var"][i + 1]);
            }
        };
        const bool radius = from["emitterMode"].number() != 0;
        copy("emitterType", "emitterMode");
        copy("maxParticles", "totalParticles");
        copy("emissionRate", "emissionRate");
        copy("duration", "duration");
        range("particleLifespan", "particleLifespanVariance", "life");
        to.set("sourcePositionx", 0).set("sourcePositiony", 0);
        to.set("sourcePositionVariancex", from["posVar"][1])
            .set("sourcePositionVariancey", from["posVar"][2]);
        colours("startColor", "startColor");
        colours("finishColor", "endColor");
        range("startParticleSize", "startParticleSizeVariance", "startSize");
        range("finishParticleSize", "finishParticleSizeVariance", "endSize");
        range("angle", "angleVariance", "angle");
        range("rotationStart", "rotationStartVariance", "startSpin");
        range("rotationEnd", "rotationEndVariance", "endSpin");
        if (!fourth_ || !radius) {
            range("speed", "speedVariance", "speed");
            to.set("gravityx", from["gravity"][1]).set("gravityy", from["gravity"][2]);
            range("tangentialAcceleration", "tangentialAccelVariance", "tangentialAccel");
            range("radialAcceleration", "radialAccelVariance", "radialAccel");
        }
        if (!fourth_ || radius) {
            range("minRadius", "minRadiusVariance", "startRadius");
            range("maxRadius", "maxRadiusVariance", "endRadius");
            range("rotatePerSecond", "rotatePerSecondVariance", "rotatePerSecond");
        }
        return to.set("blendFuncSource", from["blendFunc"][1])
            .set("blendFuncDestination", from["blendFunc"][2]);
    }

    const std::string uri_;
    const bool fourth_;
    CcbResources* const resources_;
    std::string name_; // of the node that is read
};

} // namespace

Document procCCB(const Record& document, std::string_view uri, CcbResources* resources) {
    return CcbConverter(uri, document["fileVersion"].number() >= 4, resources).convert(document);
}

Document convertCCBToOrvikUI(const Record& source) {
    if (source.isTable()) {
        if (!source.has("filepath"))
            throw std::invalid_argument("ccb table must take a property: \"filepath\"");
        return CcbConverter(source["filepath"].text(), false, nullptr).convert(source);
    }
    const std::string uri = uri::absolute(source.text());
    auto document = plist::parseUri(uri);
    if (!document) throw std::runtime_error("layout " + uri + ": " + document.error());
    return CcbConverter(uri, false, nullptr).convert(**document);
}

} // namespace gameui
