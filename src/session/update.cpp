#include "session/update.h"

#include <fmt/core.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "host/App.h"
#include "host/Files.h"
#include "host/print.h"
#include "session/ResourceIndex.h"
#include "session/http.h"
#include "toolkit/core/uri.h"

namespace {

constexpr int workers = 2;

// A blank would end the request's path, and another file's bytes would come.
std::string encoded(std::string_view path) {
    std::string url;
    for (unsigned char c : path) url += c <= ' ' || c == 0x7f ? fmt::format("%{:02X}", c) : std::string(1, c);
    return url;
}

std::optional<int64_t> parseRevision(std::string_view text) {
    size_t start = text.find_first_not_of(" \t\r\n\v\f");
    if (start == text.npos) return {};
    return readRevision(text.substr(start, text.find_last_not_of(" \t\r\n\v\f") + 1 - start));
}

// An index may name files of the cache, nothing else on the device.
bool staysInside(std::string_view path) {
    for (unsigned char c : path)
        if (c < ' ' || c == 0x7f || c == '\\') return false;
    if (path.find("://") != path.npos || path.find("##") != path.npos) return false;
    for (size_t start = 0; start <= path.size();) {
        size_t end = std::min(path.find('/', start), path.size());
        std::string_view component = path.substr(start, end - start);
        if (component.empty() || component == "." || component == "..") return false;
        start = end + 1;
    }
    return true;
}

// An open network answers everything with its login page. What the game has in angle brackets is XML.
bool isPage(std::string_view content) {
    content.remove_prefix(std::min(content.find_first_not_of("\xef\xbb\xbf \t\r\n"), content.size()));
    return content.starts_with('<') &&
           (!content.starts_with("<?xml") || content.find("<html") != content.npos);
}

// Servers and networks also refuse in plain words. What no kind is known of may hold anything.
bool beginsLike(std::string_view path, std::string_view content) {
    using namespace std::string_view_literals;
    struct Kind {
        std::vector<std::string_view> extensions, beginnings;
    };
    static const Kind kinds[] = {{{".png", ".jpg"}, {"\x89PNG", "\xff\xd8", "BM"}},
                                 {{".ogg", ".wav"}, {"OggS", "RIFF"}},
                                 {{".ttf"}, {"\0\1\0\0"sv, "OTTO", "true", "ttcf"}},
                                 {{".plist"}, {"<?xml", "\xef\xbb\xbf<?xml", "bplist"}},
                                 {{".fnt"}, {"info ", "common ", "<?xml"}}};
    for (const Kind& kind : kinds)
        if (std::ranges::any_of(kind.extensions, [&](auto end) { return path.ends_with(end); }))
            return std::ranges::any_of(kind.beginnings,
                                       [&](auto start) { return content.starts_with(start); });
    return true;
}

class Pass : public std::enable_shared_from_this<Pass> {
public:
    Pass(RtAgent& agent, UpdateArgs args, std::function<void(const std::string&)> callback)
        : agent_(agent), args_(std::move(args)), callback_(std::move(callback)), files_(the<Files>()) {}

    void start();

private:
    struct File {
        std::string path;
        int64_t revision;
    };

    std::string local(std::string_view name) const { return "@" + uri::normjoin({args_.localDir, name}); }
    std::string shipped(std::string_view name) const {
        return "@" + uri::normjoin({args_.localStartupDir, name});
    }
    std::optional<ResourceIndex> readAt(const std::string& place) const;

    void readLocalIndex();
    void recoverJournal();
    void saveLocalIndex();
    std::string write(const std::string& place, std::string_view content);

    void fetchRevision();
    void fetchIndex(int64_t revision);
    void loadIndex();
    void compare(const std::optional<ResourceIndex>& index);
    bool isFileOfCache(const std::string& path) const;
    void work();
    std::string store(const File& file, const std::string& content);
    void fail(const std::string& error);
    void finish();

    RtAgent& agent_;
    UpdateArgs args_;
    std::function<void(const std::string&)> callback_;
    Files& files_;
    ResourceIndex localIndex_;
    std::vector<File> outdated_;
    size_t next_ = 0;
    int working_ = 0;
    std::string failure_;
};

std::optional<ResourceIndex> Pass::readAt(const std::string& place) const {
    auto text = files_.read(place);
    return text ? readIndex(*text) : std::nullopt;
}

std::string Pass::write(const std::string& place, std::string_view content) {
    return files_.write(place, content).empty() ? "" : "Cannot write uri " + place.substr(1);
}

void Pass::start() {
    readLocalIndex();
    recoverJournal();
    if (args_.notUpdateIndex)
        loadIndex();
    else
        fetchRevision();
}

void Pass::readLocalIndex() {
    std::string place = local(args_.localIndexFile);
    auto index = readAt(place);
    if (!index && files_.exists(place)) {
        index = readAt(local(args_.localIndexBackupFile));
        if (index) write(place, writeIndex(*index));
    }
    if (!index) index = readAt(shipped(args_.localIndexFile));
    localIndex_ = index.value_or(ResourceIndex());
}

// What an interrupted pass has stored counts.
void Pass::recoverJournal() {
    auto text = files_.read(local(args_.localIndexTempFile));
    for (auto& [path, revision] : readJournal(text ? *text : "")) localIndex_[path] = revision;
    saveLocalIndex();
}

// The backup first and the journal last: whenever the process ends, one of them is whole. Only what the
// journal tells is new, and on a full disk it stays: nobody has to stay out for that.
void Pass::saveLocalIndex() {
    const std::string journal = local(args_.localIndexTempFile), content = writeIndex(localIndex_);
    if (auto text = files_.read(journal); !text || text->empty()) return;
    std::string error = write(local(args_.localIndexBackupFile), content);
    if (error.empty()) error = write(local(args_.localIndexFile), content);
    if (error.empty()) error = write(journal, "");
    if (!error.empty()) print("{}\n", error);
}

void Pass::fetchRevision() {
    checkRev(agent_, args_, [self = shared_from_this()](const std::string& error, int64_t revision) {
        if (!error.empty()) return self->fail(error);
        if (self->args_.onRevisionDone) self->args_.onRevisionDone(revision);
        if (revision > self->localIndex_[self->args_.indexFile])
            self->fetchIndex(revision);
        else
            self->loadIndex();
    });
}

void Pass::fetchIndex(int64_t revision) {
    File file{args_.indexFile, revision};
    http::get(agent_, uri::normjoin({args_.remoteDir, encoded(file.path)}) + "." + std::to_string(revision),
              [self = shared_from_this(), file](const std::string& error, const std::string& content) {
                  if (!error.empty()) return self->fail(error);
                  if (!readIndex(content)) {
                      // Not recorded, so that the next pass fetches it again.
                      print("the index of revision {} is incomplete\n", file.revision);
                      return self->compare(self->readAt(self->shipped(file.path)));
                  }
                  std::string problem = self->store(file, content);
                  problem.empty() ? self->loadIndex() : self->fail(problem);
              });
}

void Pass::loadIndex() {
    auto index = readAt(local(args_.indexFile));
    compare(index ? index : readAt(shipped(args_.indexFile)));
}

void Pass::compare(const std::optional<ResourceIndex>& index) {
    if (!index) return fail("Cannot open " + args_.indexFile);
    for (auto& [path, revision] : *index) {
        auto known = localIndex_.find(path);
        if (known != localIndex_.end() && known->second >= revision) continue;
        if (!isFileOfCache(path)) {
            print("the index names no file of the game: {}\n", encoded(path));
            continue;
        }
        if (!args_.filter || args_.filter(path)) outdated_.push_back({path, revision});
    }
    if (args_.onIndexDone)
        args_.onIndexDone(static_cast<int>(index->size()), static_cast<int>(outdated_.size()));
    working_ = workers;
    for (int i = 0; i < workers; ++i) work();
}

bool Pass::isFileOfCache(const std::string& path) const {
    return staysInside(path) && path != args_.indexFile && path != args_.localIndexFile &&
           path != args_.localIndexBackupFile && path != args_.localIndexTempFile;
}

void Pass::work() {
    if (next_ == outdated_.size() || !failure_.empty()) {
        if (--working_ == 0) finish();
        return;
    }
    const File& file = outdated_[next_++];
    http::get(agent_,
              uri::normjoin({args_.remoteDir, encoded(file.path)}) + "." + std::to_string(file.revision),
              [self = shared_from_this(), &file](std::string error, const std::string& content) {
                  if (error.empty()) error = self->store(file, content);
                  if (error.empty() && self->args_.onFileDone) self->args_.onFileDone(file.path);
                  if (self->failure_.empty()) self->failure_ = error;
                  self->work();
              });
}

// The journal tells only of what lies in its place.
std::string Pass::store(const File& file, const std::string& content) {
    if (file.path.ends_with(Files::recordExtension) && !readRecord(content)) return "No record: " + file.path;
    if (content.empty()) return "Nothing in the place of " + file.path;
    if (isPage(content)) return "A page in the place of " + file.path;
    if (!beginsLike(file.path, content)) return "Something else in the place of " + file.path;
    std::string place = local(file.path);
    std::string error = write(place, content);
    if (!error.empty()) return error;
    localIndex_[file.path] = file.revision;
    std::string journal = local(args_.localIndexTempFile);
    return files_.append(journal, indexLine(file.revision, file.path)).empty()
               ? ""
               : "Cannot write uri " + journal.substr(1);
}

void Pass::fail(const std::string& error) {
    callback_(error);
}

void Pass::finish() {
    saveLocalIndex();
    callback_(failure_);
}

} // namespace

void update(RtAgent& agent, UpdateArgs args, std::function<void(const std::string&)> callback) {
    if (args.localDir.empty()) throw std::invalid_argument("invalid args: localDir");
    if (args.remoteDir.empty()) throw std::invalid_argument("invalid args: remoteDir");
    if (args.localIndexFile.empty()) args.localIndexFile = args.indexFile + ".local";
    if (args.localIndexBackupFile.empty()) args.localIndexBackupFile = args.localIndexFile + ".bak";
    if (args.localIndexTempFile.empty()) args.localIndexTempFile = args.localIndexFile + ".tmp";
    std::make_shared<Pass>(agent, std::move(args), std::move(callback))->start();
}

void checkRev(RtAgent& agent, const UpdateArgs& args,
              std::function<void(const std::string&, int64_t)> callback) {
    http::get(agent, uri::normjoin({args.remoteDir, args.revisionFile}),
              [callback = std::move(callback)](const std::string& error, const std::string& content) {
                  if (!error.empty()) return callback(error, 0);
                  auto revision = parseRevision(content);
                  if (!revision) return callback("invalid response content", 0);
                  print("resource revision: {}\n", *revision);
                  callback("", *revision);
              });
}

UpdateArgs poolUpdate(const std::string& updateUrl) {
    UpdateArgs args;
    args.localDir = "data://cache/";
    args.remoteDir = updateUrl;
    args.indexFile = "pool.idx";
    args.revisionFile = "pool.rev";
    args.localIndexFile = "local.index";
    args.localIndexBackupFile = "local.indexbak";
    return args;
}
