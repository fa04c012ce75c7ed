#include "session/BuildConfig.h"

#include <stdexcept>

BuildConfig BuildConfig::read(Files& files) {
    // Always the shipped one: what an update brings is found with it.
    auto text =
        files.read(std::string("@res://data/programData/general/buildConfig") + Files::recordExtension);
    auto read = text ? readRecord(*text) : Result<Record>::failure(text.error());
    if (!read) throw std::runtime_error("build configuration: " + read.error());
    const Record& record = *read;

    BuildConfig config;
    config.CHANNAL = record["CHANNAL"].text(config.CHANNAL);
    config.updateUrl = record["updateUrl"].text();
    config.NO_UPDATE = record["NO_UPDATE"].flag();
    config.NO_LOGO = record["NO_LOGO"].flag();
    config.MUTE = record["_MUTE"].flag();
    for (auto& server : record["servers"].items())
        config.servers.push_back({server[1].text(), server[2].text(), server[3].integer()});
    const Record& debug = record["debugcfg"];
    config.debugcfg.mode = debug["mode"].text(config.debugcfg.mode);
    config.debugcfg.severID = debug["severID"].integer(config.debugcfg.severID);
    config.debugcfg.isRegister = debug["isRegister"].flag(config.debugcfg.isRegister);
    config.debugcfg.isLoading = debug["isLoading"].flag(config.debugcfg.isLoading);
    config.debugcfg.DEBUG_PRAISE = debug["DEBUG_PRAISE"].flag(config.debugcfg.DEBUG_PRAISE);
    return config;
}
