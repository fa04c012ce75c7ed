#pragma once

#include "toolkit/gameui/Symbols.h"

namespace gameui {

// Another layout inside this one. Its names and selectors go to those of the layout around it.
class CCSRoot : public UIBase {
public:
    CCSRoot(UIBase& father, DescriptionPtr data, const Symbols& symbols);
    void toNode(const Selectors& selectors, RtAgent& agent) override;
    void remove() override;

    // For layouts that were built without it. Nothing when it stands already.
    UIBase* createCCS(const Symbols& symbols = {}, const Selectors& selectors = {});
    void removeCCS() { ccs_.reset(); }
    bool ccsCreated() const { return static_cast<bool>(ccs_); }
    const ActionDataPtr& actionData() const { return actionData_; }

private:
    void build(const Symbols& symbols);
    void display(const Selectors& selectors, RtAgent& agent);

    Own<UIBase> ccs_;
    ActionDataPtr actionData_;
};

} // namespace gameui
