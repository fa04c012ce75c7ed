#include "game/cabinet/CueLayer.h"

#include "launcher/bestFit.h"
#include "toolkit/ui/Node.h"

CueLayer::CueLayer(gameui::CCSRoot& place, const char* layoutKey)
    : place_(place), rtAgent(place.getRtAgent(), layoutKey) {
    place.createCCS(symbols, selectors);
    bestFit::fitScene(symbols);
    action_ = own<GameAction>(layoutKey, symbols);
    action_->timeline().setCurrentFrame(0); // where its way in begins
}

void CueLayer::remove() {
    listeners_.clear();
    action_.reset();
    rtAgent.remove();
    place_.removeCCS();
}

void CueLayer::lock() {
    place_.touchNode()->disable();
}

void CueLayer::unlock() {
    place_.touchNode()->enable();
}

void CueLayer::onTap(const std::string& button, std::function<void()> handler) {
    listeners_ += selectors.listen(button + "_evTapped", std::move(handler));
}
