#include "game/start/Logic_generalLoading.h"

#include "host/App.h"
#include "session/BuildConfig.h"

Logic_generalLoading::Logic_generalLoading(RtAgent& logic, const ModuleArgs& args) : ScreenModule(logic) {
    const std::string target = args.at(0).text();
    const ModuleArgs targetArgs(args.begin() + 1, args.end());
    if (the<BuildConfig>().debugcfg.isLoading)
        loadingLogic::seriesLoad(
            Config_loading::getLoadingList(target), {},
            [this](size_t total) { return scene_->progress(total); },
            rtAgent.guard([this, target, targetArgs] { leaveFor(target, targetArgs); }));
    else
        leaveFor(target, targetArgs);
}
