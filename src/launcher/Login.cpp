#include "launcher/Login.h"

#include <filesystem>
#include <memory>
#include <utility>

#include "host/App.h"
#include "host/Files.h"
#include "host/Host.h"
#include "host/print.h"
#include "session/BuildConfig.h"
#include "session/Cache.h"
#include "session/NetLogin.h"
#include "session/Session.h"
#include "session/StoreLogins.h"
#include "session/update.h"
#include "toolkit/audio/AudioManager.h"

namespace {

constexpr const char* deviceFolder = "clinet_config";
constexpr int tapsOpenTheDoor = 20;

// For a device whose record of the last player is lost: whoever's account was written last.
std::string findLastFolder() {
    const Files& files = the<Files>();
    std::string last;
    std::filesystem::file_time_type time;
    for (const std::string& folder : files.list("@data://")) {
        std::error_code missing;
        const auto written = std::filesystem::last_write_time(
            files.path("@data://" + folder + "/user" + Files::recordExtension), missing);
        if (missing || folder == deviceFolder || (!last.empty() && written <= time)) continue;
        last = folder;
        time = written;
    }
    return last;
}

void openLastFolder() {
    Cache& cache = the<Cache>();
    cache.setPath(deviceFolder);
    std::string last = Cache::accountFolder(cache.getData("uid")["curUid"]);
    if (last.empty()) last = findLastFolder();
    if (!last.empty()) cache.setPath(last);
}

// Records that have no entry at all yet get the usual ones. The answer is the player's options, also when a
// full disk keeps nothing.
Record fillRecords(Cache& cache) {
    Record option = cache.getData("option");
    auto defaults = the<Files>().data("data.programData.general.accountDefaults");
    if (!defaults) {
        print("account defaults: {}\n", defaults.error());
        return option;
    }
    for (auto& field : (*defaults)->fields())
        if (cache.getData(field.name()).empty()) cache.saveData(field.name(), field.value);
    return option.empty() ? (**defaults)["option"] : option;
}

} // namespace

Login::Login() : agent_(RtAgent::root(), "login") {
    openLastFolder();
    Cache& cache = the<Cache>();
    isKlickEnough_ = cache.getData("clientCfg")["isKlickEnough"].flag();
    launcher_ = own<Launcher>(agent_, the<BuildConfig>().CHANNAL, cache.getData("user")["userName"].text());
    listeners_ += launcher_->evLogin.add(
        [this](const std::string& name, const std::string& password) { start(name, password); });
    listeners_ += launcher_->evDoor.add([this] { tapDoor(); });
    listeners_ += launcher_->evCloseNotice.add([this] {
        if (auto close = std::exchange(closeNotice_, {})) launcher_->noticeOut(close);
    });
}

void Login::remove() {
    listeners_.clear();
    launcher_.reset();
    agent_.remove();
}

void Login::reset() {
    signingIn_ = false;
    launcher_->reset();
}

void Login::start(const std::string& name, const std::string& password) {
    if (std::exchange(signingIn_, true)) return;
    name_ = name;
    password_ = password;
    launcher_->conecting(true);
    NetLogin::connectSever(the<BuildConfig>().debugcfg.severID, agent_.guard([this] {
        NetLogin::serverIsStart(
            agent_.guard([this](const Record& err, const Record& data) { serverAnswered(err, data); }));
    }));
}

void Login::serverAnswered(const Record& err, const Record& data) {
    launcher_->conecting(false);
    if (err) {
        print("=====================获取是否开服:{}\n", err.text());
        signingIn_ = false;
    } else if (isKlickEnough_ || data["isServerStart"]) {
        launcher_->showNotice();
        closeNotice_ = [this] { signIn(); };
    } else {
        launcher_->showServerStartNotice(data["serviceStartTime"]);
        closeNotice_ = [this] { reset(); };
    }
}

void Login::tapDoor() {
    if (isKlickEnough_ || ++doorTaps_ < tapsOpenTheDoor) return;
    isKlickEnough_ = true;
    the<Cache>().saveValueWithKey("clientCfg", "isKlickEnough", true);
}

void Login::signIn() {
    const std::string& channel = the<BuildConfig>().CHANNAL;
    auto done = agent_.guard([this](const Record& err, const Record& reply) { signedIn(err, reply); });
    launcher_->conecting(true);
    if (channel == "GUEST")
        NetLogin::login(done);
    else if (channel == "LOGIN")
        NetLogin::loginUserPass(name_, password_, done);
    else
        signInAtStore(channel);
}

void Login::signInAtStore(const std::string& channel) {
    auto* stores = App::current().find<StoreLogins>();
    if (!stores || !stores->login.count(channel)) return reset();
    stores->login[channel](agent_.guard([this, channel](const Record& err, const Record& account) {
        if (err) return signedIn(err, {});
        auto done =
            agent_.guard([this](const Record& error, const Record& reply) { signedIn(error, reply); });
        if (channel == "XIAOMI")
            NetLogin::xiaomiLogin(account["uid"].text(), account["session"].text(), done);
        else
            NetLogin::ucLogin(account["session"].text(), done);
    }));
}

void Login::signedIn(const Record& err, const Record& reply) {
    if (err) {
        reset();
        launcher_->setLoginUserPassTips(err);
        return;
    }
    startDownload([this, reply] { enterGame(reply); });
}

void Login::startDownload(std::function<void()> callback) {
    BuildConfig& config = the<BuildConfig>();
    if (config.NO_UPDATE) return callback();
    launcher_->showUpdate();
    UpdateArgs args = poolUpdate(config.updateUrl);
    args.onRevisionDone = [&config](int64_t revision) { config.revision = revision; };
    args.onIndexDone = [this](int total, int outdated) {
        print("{} of {} files need to be update.\n", outdated, total);
        launcher_->setDownloadCount(outdated);
    };
    args.onFileDone = [this, done = std::make_shared<int>(0)](const std::string&) {
        launcher_->setDownloadDone(++*done);
    };
    update(agent_, args, [this, callback](const std::string& error) {
        if (error.empty()) return callback();
        print("更新失敗 {}\n", error);
        the<NativeUi>().confirmCancel("网络连接不成功，是否重试？", "错误", "重试", "取消",
                                      agent_.guard([this, callback](bool retry) {
                                          retry ? startDownload(callback) : the<Host>().exit();
                                      }));
    });
}

void Login::enterGame(const Record& reply) {
    Cache& cache = the<Cache>();
    cache.setPath(deviceFolder);
    cache.saveData("uid", Record::table({{"curUid", reply["uid"]}}));
    cache.setPath(Cache::accountFolder(reply["uid"]));
    // A session that went on has told no more than whose it is.
    if (reply.has("sid")) cache.saveData("user", reply);
    const Record option = fillRecords(cache);
    the<AudioManager>().setSoundOn(option["sound"].flag());
    the<AudioManager>().setMusicOn(option["music"].flag());
    evEntered.dispatch();
}
