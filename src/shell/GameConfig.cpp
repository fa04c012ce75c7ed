/*
 * Finds templates by path or id, and JSON documents by uri. An id goes through the idPath table to
 * its family, and from there to a path for readTemplate. A failed lookup is reported and answered
 * with one shared empty record instead of an exception.
 */
#include "shell/GameConfig.h"

#include <map>
#include <stdexcept>

#include "host/App.h"
#include "host/Files.h"
#include "host/Loop.h"

namespace {
// Handed out by reference, so it has to outlive every caller.
const Record nothing;

struct JsonDocuments {
    std::map<std::string, Record> read;
};

const Record& missing(const std::string& what, const std::string& error) {
    the<Loop>().report("template", std::runtime_error(what + ": " + error));
    return nothing;
}
} // namespace

namespace GameConfig {

const Record& readTemplate(const std::string& dottedPath) {
    Result<RecordPtr> read = the<Files>().data(dottedPath);
    return read ? **read : missing(dottedPath, read.error());
}

std::string templatePath(const std::string& id) {
    const std::string family = readTemplate("data.templateData.global.idPath.idPath")[id].text();
    // A family "goods" and the id "10401001" give "data.templateData.goods.goods_10401001".
    return family.empty() ? "" : "data.templateData." + family + "." + family + "_" + id;
}

const Record& readTemplateByID(const std::string& id) {
    const std::string path = templatePath(id);
    return path.empty() ? missing(id, "no family of templates has this id") : readTemplate(path);
}

const Record& readJson(const std::string& uri) {
    auto& read = theOrNew<JsonDocuments>().read;
    if (auto found = read.find(uri); found != read.end()) return found->second;
    Result<Record> record = the<Files>().readAs(uri, ::readJson);
    // A failure isn't stored, so the next call tries to read the document again.
    if (!record) return missing(uri, record.error());
    return read[uri] = std::move(*record);
}

void clearCache() {
    // Ends the records that readJson has handed out by reference; don't hold one across this call.
    theOrNew<JsonDocuments>().read.clear();
}

} // namespace GameConfig
