#include "game/famous/famousCache.h"

#include "host/App.h"
#include "session/Cache.h"
#include "shell/GameConfig.h"

namespace famousCache {

constexpr const char* file = "famousCache";

Record load(const std::string& levelID) {
    const Record kept = the<Cache>().getData(file);
    const bool fits =
        kept["levelID"].text() == levelID && !GameConfig::templatePath(kept["mapId"].text()).empty();
    return fits ? kept : Record();
}

void save(const std::string& levelID, const std::string& mapId) {
    the<Cache>().saveData(file, Record::table({{"levelID", levelID},
                                               {"mapId", mapId},
                                               {"map", GameConfig::readTemplateByID(mapId)["map"]}}));
}

void clear() {
    the<Cache>().saveData(file, Record::table());
}

} // namespace famousCache
