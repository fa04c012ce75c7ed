#include "shell/Shell.h"

#include <utility>

#include "host/Host.h"
#include "host/NativeUi.h"
#include "host/print.h"
#include "session/BuildConfig.h"
#include "session/Session.h"
#include "session/update.h"
#include "shell/Config_dialog.h"
#include "shell/Dialog_pushTips.h"
#include "shell/GameAudio.h"
#include "shell/GameNet.h"
#include "shell/standing.h"
#include "toolkit/gameui/gameui.h"

namespace {

Own<Dialog_conectTips> newConectTips() {
    auto tips = own<Dialog_conectTips>();
    tips->conecting();
    return tips;
}

} // namespace

Shell::Shell() : agent_(RtAgent::root(), "shell") {
    listenToSession();
    listenToRequests();
}

void Shell::listenToSession() {
    Session& session = the<Session>();
    listeners_ += session.onDisconnect.add([this](int reason) {
        reconnecting_ = newConectTips();
        print("======================您已断线!_index:{}\n", reason);
    });
    listeners_ += session.onLogined.add([this] {
        reconnecting_.reset();
        print("======================您已重新连接！\n");
    });
    listeners_ += session.onConnResumed.add([this] { checkRevision(); });
    // A refresh has taken the signs away with the other dialogs.
    listeners_ += the<GameDirector>().evRefreshed.add([this] {
        for (auto* sign : {&reconnecting_, &waiting_})
            if (*sign) *sign = newConectTips();
    });
}

void Shell::listenToRequests() {
    Requests& requests = the<Requests>();
    listeners_ += requests.evConnecting.add(
        [this](bool on) { waiting_ = on ? newConectTips() : Own<Dialog_conectTips>(); });
    listeners_ += requests.evError.add([](const std::string& code) {
        if (const Record& tips = Config_dialog::getErrTipsData(code); !tips.empty())
            stand<Dialog_pushTips>(tips);
    });
}

void Shell::checkRevision() {
    BuildConfig& config = the<BuildConfig>();
    if (config.NO_UPDATE || updating_) return;
    checkRev(agent_, poolUpdate(config.updateUrl),
             [this, &config](const std::string& error, int64_t revision) {
                 if (!error.empty()) return print("Err{}\n", error);
                 if (config.revision >= revision || std::exchange(updating_, true)) return;
                 const char* message = "线上版本已更新，请重新开启游戏并连线";
                 print("======={}\n", message);
                 the<NativeUi>().confirm(message, "警告", "确定", agent_.guard([this] { updateGame(); }));
             });
}

// The game never changes its files while it runs on them: its screens go first, with every finger on them,
// and after the update it ends.
void Shell::updateGame() {
    the<Standing>().removeAll();
    the<GameDirector>().refreshStage();
    gameui::setBaseUri("res://launcher/");
    update_ = own<Login>();
    update_->startDownload([] {
        print("=======更新游戏完成！！！！\n");
        the<NativeUi>().confirm("更新完成！请重新开启游戏并登录！", "警告", "确定",
                                [] { the<Host>().exit(); });
    });
}

void Shell::enterFirstModule(const std::string& mode) {
    struct First {
        const char *mode, *key;
        ModuleArgs args;
    };
    static const First firsts[] = {
        {"normal", "firstLoading", {}},     {"debugMain", "main", {}},
        {"debugClub", "clubReady", {}},     {"debugMaster", "masterKBall", {"10806001"}},
        {"debugFamous", "famousReady", {}}, {"debugTest", "famousReadyTest", {}}};
    for (const First& first : firsts)
        if (mode == first.mode) the<GameDirector>().moudle(first.key, first.args);
}

void addShell(App& app, std::vector<ModuleEntry> moudleList) {
    gameui::setBaseUri("res://ani/");
    app.add<GameDirector>(std::move(moudleList));
    app.add<GameAudio>();
    app.add<Requests>();
    app.add<Shell>();
    app.add<Standing>(); // the first to end: what stands may use everything else until then
}
