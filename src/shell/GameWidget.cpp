#include "shell/GameWidget.h"

GameWidget::GameWidget(RtAgent& owner, const std::string& layoutKey, UIBase& father)
    : GameLayout(owner, layoutKey) {
    build(&father);
}

GameWidget::GameWidget(RtAgent& owner, const std::string& layoutKey) : GameLayout(owner, layoutKey) {
    build(nullptr);
}

void GameWidget::build(UIBase* father) {
    rootNode = gameui::newCCSNode(rtAgent, father, layoutUri(ccsName), symbols, selectors);
    addAutoSound({"sound_widget_bt", "================组件按钮音效=================="}, selectors);
}
