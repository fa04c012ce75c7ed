#include "toolkit/gameui/CCSRoot.h"

#include "host/App.h"
#include "host/Display.h"
#include "toolkit/core/uri.h"
#include "toolkit/gameui/gameui.h"

namespace gameui {

CCSRoot::CCSRoot(UIBase& father, DescriptionPtr data, const Symbols& symbols)
    : UIBase(father, data, symbols) {
    if (!data_->ccsPath.empty() && getAutoCreateInnerCCS()) build(symbols);
}

void CCSRoot::build(const Symbols& symbols) {
    const Document& document = loadFromCache(toAbsUri(data_->ccsPath));
    actionData_ = document.actionData;
    ccs_ = createNode(*this, document.root, symbols);
}

void CCSRoot::display(const Selectors& selectors, RtAgent& agent) {
    ccs_->toNode(selectors, agent);
    ccs_->setPosition(0, 0);
    if (uri::extension(data_->ccsPath) == ".ccb") return; // the older editor's keep their own size
    const Size content = the<Display>().content();
    ccs_->setSize(content.w, content.h);
}

void CCSRoot::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    if (ccs_) display(selectors, agent);
}

UIBase* CCSRoot::createCCS(const Symbols& symbols, const Selectors& selectors) {
    if (data_->ccsPath.empty() || ccs_) return nullptr;
    build(symbols);
    display(selectors, getRtAgent());
    return ccs_.get();
}

void CCSRoot::remove() {
    removeCCS();
    UIBase::remove();
}

} // namespace gameui
