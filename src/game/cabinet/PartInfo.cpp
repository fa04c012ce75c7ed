#include "game/cabinet/PartInfo.h"

#include "game/cue/Cue.h"

void PartInfo::show(const Equip& part, RtAgent& agent) {
    symbols_.label("txt_" + name_ + "name").setText(part.name);
    gameui::Label& words = symbols_.label("txt_" + name_ + "desc");
    words.wrap();
    words.setText(part.desc);
    // The screen has as many rows as its parts may need.
    for (size_t i = 0;; ++i) {
        const std::string row = name_ + "property_" + std::to_string(i + 1);
        UIBase *title = symbols_.find("txt_" + row), *amount = symbols_.find("fnt_" + row);
        if (!title || !amount) break;
        title->setVisible(i < part.property.size());
        amount->setVisible(i < part.property.size());
        if (i >= part.property.size()) continue;
        symbols_.label("txt_" + row).setText(Cue::getCuePropertyName(part.property[i].first));
        symbols_.label("fnt_" + row).setText("+" + Record(part.property[i].second).text());
    }
    if (picture_) picture_->remove();
    picture_ = part.createIconWithBg(*symbols_["cont_" + name_ + "icon"].getNode(), agent);
}
