#include "shell/GameWidget.h"

GameWidget::GameWidget(RtAgent& owner, const std::string& layoutKey, UIBase& father)
    : GameLayout(owner, layoutKey) {
    rootNode = gameui::newCCSNode(rtAgent, &father, layoutUri(layoutKey), symbols, selectors);
    addAutoSound({"sound_widget_bt", "================组件按钮音效=================="}, selectors);
}
