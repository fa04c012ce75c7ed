#include "server/Commands.h"

namespace server {

Commands::Commands() {
    addSessionRows(*this);
    addProfileRows(*this);
    addCueRows(*this);
    addCheckinRows(*this);
    addGuideRows(*this);
    addMasterRows(*this);
    addFamousRows(*this);
    addLadderRows(*this);
}

const Commands::Handler* Commands::find(const std::string& cmd) const {
    auto handler = handlers_.find(cmd);
    return handler == handlers_.end() ? nullptr : &handler->second;
}

const Commands::OpenHandler* Commands::findOpen(const std::string& cmd) const {
    auto handler = openHandlers_.find(cmd);
    return handler == openHandlers_.end() ? nullptr : &handler->second;
}

void Commands::fill(Record& player) const {
    for (auto& fill : fills_) fill(player);
}

} // namespace server
