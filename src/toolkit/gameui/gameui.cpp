#include "toolkit/gameui/gameui.h"

#include <stdexcept>

#include "host/App.h"
#include "host/Display.h"
#include "host/Texture.h"
#include "toolkit/core/uri.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/CCSRoot.h"
#include "toolkit/gameui/ListViewPanel.h"
#include "toolkit/gameui/ListViewPanel2.h"
#include "toolkit/gameui/Module.h"
#include "toolkit/gameui/WaterflowLayoutPanel.h"
#include "toolkit/gameui/converter.h"
#include "toolkit/gameui/legacyWidgets.h"
#include "toolkit/text/TrueTypeFont.h"
#include "toolkit/text/fonts.h"
#include "toolkit/ui/Node.h"

namespace gameui {
namespace {

template <class T>
Own<UIBase> make(UIBase& father, DescriptionPtr data, const Symbols& symbols) {
    return own<T>(father, std::move(data), symbols);
}

using Maker = Own<UIBase> (*)(UIBase&, DescriptionPtr, const Symbols&);
const std::map<std::string_view, Maker> classes = {
    {"gameui.Node", make<UIBase>},
    {"gameui.CCSRoot", make<CCSRoot>},
    {"gameui.Button", make<Button>},
    {"gameui.Switch", make<Switch>},
    {"gameui.ButtonSwitch", make<ButtonSwitch>},
    {"gameui.Label", make<Label>},
    {"gameui.Sprite", make<Sprite>},
    {"gameui.LoadingBar", make<LoadingBar>},
    {"gameui.Slider", make<Slider>},
    {"gameui.ParticleEmitter", make<UIBase>},
    {"gameui.ListViewPanel", make<ListViewPanel>},
    {"gameui.ListViewPanel2", make<ListViewPanel2>},
    {"gameui.WaterflowLayoutPanel", make<WaterflowLayoutPanel>},
    {"gameui.Button3State", make<Button3State>},
    {"gameui.LegacySwitch", make<LegacySwitch>},
    {"gameui.Group", make<Group>},
    {"gameui.PopupLayer", make<PopupLayer>},
    {"gameui.ScreenMask", make<ScreenMask>},
};

// The root of a tree, with the node it stands in and, if it was made for it alone, the stage.
class Root : public UIBase {
public:
    Root(NodePtr place, DescriptionPtr data, Stage2DPtr stage)
        : UIBase(place, std::move(data)), place_(std::move(place)), stage_(std::move(stage)) {}
    ~Root() override { Root::remove(); }

    void remove() override {
        UIBase::remove();
        if (!place_) return;
        if (auto touch = place_->_ui.lock()) touch->remove();
        place_->remove();
        place_.reset();
        if (!stage_) return;
        if (auto touch = stage_->_ui.lock()) touch->remove();
        the<Stages>().removeStage(*stage_);
    }

private:
    NodePtr place_;
    Stage2DPtr stage_;
};

Own<UIBase> makeRoot(RtAgent& agent, NodePtr host, std::string name) {
    auto data = std::make_shared<Description>();
    data->name = std::move(name);
    return newRoot(agent, std::move(host), std::move(data));
}

// The first layout without a configured base says where relative paths start.
void settleBaseUri(UIBase& root, std::string_view uri) {
    std::string& base = the<Module>().baseUri;
    if (base.empty()) base = uri::dirname(uri);
    root.setBaseUri(base);
}

Own<UIBase> build(RtAgent& agent, UIBase& father, const Document& document, const Symbols& symbols,
                  const Selectors& selectors) {
    Own<UIBase> root = createNode(father, document.root, symbols);
    root->toNode(selectors, agent);
    return root;
}

} // namespace

Own<UIBase> createNode(UIBase& father, DescriptionPtr data, const Symbols& symbols) {
    auto maker = classes.find(data->type);
    if (maker == classes.end()) throw std::logic_error("no widget class " + data->type);
    return maker->second(father, std::move(data), symbols);
}

Own<UIBase> newRoot(RtAgent& agent, NodePtr host, DescriptionPtr data) {
    Stage2DPtr stage;
    if (!host) {
        stage = the<Stages>().newStage2D(data ? data->name : "root");
        host = stage->rootPtr();
    }
    if (!data) data = std::make_shared<Description>();
    Own<UIBase> root = own<Root>(host->add<DisplayNode>(), std::move(data), std::move(stage));
    root->toNode({}, agent);
    return root;
}

Own<UIBase> newCCSScene(RtAgent& agent, std::string_view uri, const Symbols& symbols,
                        const Selectors& selectors, std::shared_ptr<Stage2D> stage) {
    const Document& document = loadFromCache(uri);
    Size content = the<Display>().content();
    Own<UIBase> frame = makeRoot(agent, stage ? stage->rootPtr() : nullptr, "CSD_" + std::string(uri));
    settleBaseUri(*frame, uri);
    // The bottom left corner, from where documents count.
    frame->setPosition(0, content.h);
    frame->setSize(content.w, content.h);
    frame->setAnchor(-0.5, 0.5);
    Own<UIBase> root = build(agent, *frame, document, symbols, selectors);
    root->setSize(content.w, content.h);
    root->keepRoot(std::move(frame));
    return root;
}

Own<UIBase> newCCSNode(RtAgent& agent, UIBase* father, std::string_view uri, const Symbols& symbols,
                       const Selectors& selectors) {
    const Document& document = loadFromCache(uri);
    if (father) return build(agent, *father, document, symbols, selectors);
    Own<UIBase> frame = makeRoot(agent, nullptr, "CSD_" + std::string(uri));
    settleBaseUri(*frame, uri);
    Own<UIBase> root = build(agent, *frame, document, symbols, selectors);
    root->keepRoot(std::move(frame));
    return root;
}

const Document& loadCCBFile(std::string_view uri) {
    Document document = convertFile(uri);
    return the<Module>().layouts[std::string(uri)] = std::move(document);
}

const Document& loadFromCache(std::string_view uri) {
    auto& layouts = the<Module>().layouts;
    auto known = layouts.find(uri);
    return known == layouts.end() ? loadCCBFile(uri) : known->second;
}

void setBaseUri(std::string uri) {
    the<Module>().baseUri = std::move(uri);
}
const std::string& getBaseUri() {
    return the<Module>().baseUri;
}
void setAutoCreateInnerCCS(bool on) {
    the<Module>().autoCreateInnerCCS = on;
}
bool getAutoCreateInnerCCS() {
    return the<Module>().autoCreateInnerCCS;
}

void setDefaultTTF(const DefaultTTF& font) {
    DefaultTTF& now = the<Module>().font;
    if (!font.uri.empty()) now.uri = font.uri;
    if (font.size) now.size = font.size;
    if (font.textureWidth) now.textureWidth = font.textureWidth;
    if (font.textureHeight) now.textureHeight = font.textureHeight;
}

std::shared_ptr<Font> cacheTTF(std::string_view uri, int size) {
    const DefaultTTF& normal = the<Module>().font;
    std::pair key{uri.empty() ? normal.uri : std::string(uri), size ? size : normal.size};
    auto& font = the<Fonts>().trueType[key];
    if (!font)
        font = std::make_shared<TrueTypeFont>(
            TrueTypeFont::Args{key.first, 0, key.second, normal.textureWidth, normal.textureHeight});
    return font;
}

Size getImageSize(std::string_view uri) {
    TexturePtr texture = the<Textures>().get(uri);
    return {texture->width(), texture->height()};
}

} // namespace gameui
