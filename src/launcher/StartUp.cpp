#include "launcher/StartUp.h"

#include <utility>
#include <vector>

#include "host/App.h"
#include "host/Files.h"
#include "host/Host.h"
#include "host/Pictures.h"
#include "host/print.h"
#include "launcher/bestFit.h"
#include "session/BuildConfig.h"
#include "session/Session.h"
#include "session/update.h"
#include "toolkit/display/Stages.h"
#include "toolkit/effects/loading.h"
#include "toolkit/effects/transition.h"
#include "toolkit/gameui/gameui.h"

namespace {

constexpr double logoHeld = 1, logoFades = 2; // seconds
constexpr int fontHeight = 22;

// What runs before and during the login screen; everything else is fetched after the sign-in.
bool isOfBoot(const std::string& path) {
    return path.starts_with("orvikplugins/") || path.starts_with("launcher/") ||
           path.starts_with("script/sdk/");
}

// A stage in the middle of the content, over a plain colour.
Stage2DPtr newStage(double red, double green, double blue) {
    auto background = the<Stages>().newBgColorStage();
    background->red = red, background->green = green, background->blue = blue;
    Stage2DPtr stage = the<Stages>().newStage2D("start-up");
    Size content = the<Display>().content();
    stage->root().setPosition(content.w / 2, content.h / 2);
    return stage;
}

} // namespace

StartUp::StartUp(std::function<void()> enterGame)
    : agent_(RtAgent::root(), "start-up"), enterGame_(std::move(enterGame)), filter_(the<Files>()) {
    bestFit::fitContent();
    showSplash();
    if (the<BuildConfig>().NO_UPDATE)
        useUpdates();
    else
        updateBoot();
}

void StartUp::showSplash() {
    Stage2DPtr stage = newStage(0.031, 0.055, 0.075);
    stage->add<Image>("res://prelauncher/prelauncher_1.png");
    stage->add<Image>("res://prelauncher/prelauncher_2.png");
    stage->add<Image>("res://prelauncher/prelauncher_3.png")->setPosition(-15, 60);
}

void StartUp::updateBoot() {
    BuildConfig& config = the<BuildConfig>();
    UpdateArgs args = poolUpdate(config.updateUrl);
    args.filter = isOfBoot;
    args.onRevisionDone = [&config](int64_t revision) { config.revision = revision; };
    args.onIndexDone = [](int total, int outdated) {
        print("{} of {} files need to be update.\n", outdated, total);
    };
    update(agent_, args, [this](const std::string& error) {
        if (error.empty()) {
            agent_.nextFrame([this] { useUpdates(); });
            return;
        }
        print("更新失敗 {}\n", error);
        the<NativeUi>().confirmCancel("网络连接不成功，是否重试？", "错误", "重试", "取消",
                                      [this](bool retry) { retry ? updateBoot() : the<Host>().exit(); });
    });
}

// From now on the copies of the update cache stand for the shipped files.
void StartUp::useUpdates() {
    the<Stages>().removeAllStages();
    filter_.setContentScaleSuffixFilter({}, [] { return the<Display>().pixelsPerContent(); });
    filter_.setUpdateCacheFilter();
    the<BuildConfig>().NO_LOGO ? openLogin() : showLogo();
}

void StartUp::showLogo() {
    Stage2DPtr stage = newStage(17 / 255.0, 16 / 255.0, 27 / 255.0);
    auto logo = stage->add<Image>("res://prelauncher/img_flash_creen.jpg");
    agent_.wait(logoHeld, [this, logo] {
        transition::fadeOut(agent_, *logo, logoFades, [this] {
            the<Stages>().removeAllStages();
            openLogin();
        });
    });
}

void StartUp::openLogin() {
    App& app = App::current();
    gameui::setDefaultTTF({"res://launcher/fnt/font_sys.ttf", fontHeight});
    gameui::setBaseUri("res://launcher/");
    // It keeps the resource revision that it starts with.
    app.add<Session>(the<BuildConfig>());
    login_ = own<Login>();
    entered_ = login_->evEntered.add([this] { leaveLogin(); });
}

// The login screen stands until the pictures of the first loading screen are there, so no frame is dark.
void StartUp::leaveLogin() {
    std::vector<std::string> pictures;
    if (auto general = the<Files>().data("data.templateData.loading.loading_general"))
        for (const Record& uri : (**general)["resList"].items()) pictures.push_back(uri.text());
    loading::startLoad(pictures, agent_.guard([this] {
        login_.reset();
        enterGame_();
    }));
}
