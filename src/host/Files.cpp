/*
 * Maps URIs to paths below two roots and does the file work there. Reading passes the filter in
 * find() and then exactPath(); writing goes through writablePath(), which skips the filter and
 * accepts only the data root. A URI that climbs out becomes an empty path, on which the operations
 * then fail like on a missing file. Data files are searched for in several folders and kept in
 * memory once read, and the secrets are built on readOwn() and write().
 */
#include "host/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>

#include "host/Digest.h"
#include "host/Paths.h"
#include "host/print.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view resourceRoot = "res://", dataRoot = "data://";

bool takeRoot(std::string_view& uri, std::string_view root) {
    if (!uri.starts_with(root)) return false;
    uri.remove_prefix(root.size());
    return true;
}

// The path below a root, with its "." and ".." steps done; false when it climbs out.
bool stepDown(fs::path& path, std::string_view below) {
    // Counts the steps below the root: "a/../b" goes 1, 0, 1 and passes, while "a/../.." meets 0
    // at its second ".." and fails.
    size_t depth = 0;
    while (!below.empty()) {
        size_t end = std::min(below.find('/'), below.size());
        std::string_view step = below.substr(0, end);
        // The last step has no slash after it, and cutting off more than is left would be
        // undefined.
        below.remove_prefix(std::min(end + 1, below.size()));
        if (step.empty() || step == ".") continue;
        // The system would end the name at the zero byte and open something other than what was
        // checked.
        if (step.find('\0') != step.npos) return false;
        if (step != "..") {
            path /= step;
            ++depth;
        } else if (depth-- == 0) {
            return false;
        } else {
            path = path.parent_path();
        }
    }
    return true;
}

// Reads errno, so it must run before any other call that can change it.
std::string systemError(std::string_view uri) {
    return fmt::format("{}: {}", uri, std::strerror(errno));
}

// An open file that is written; every failure is remembered until `finish`.
class Output {
public:
    Output(const fs::path& path, int flags, mode_t mode)
        : file_(::open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~Output() { finish(); }

    bool write(std::string_view bytes) {
        // The system may take only part of the bytes, or be interrupted by a signal before taking
        // any: the loop goes on with the rest.
        while (file_ >= 0 && !bytes.empty()) {
            ssize_t count = ::write(file_, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) return false;
            bytes.remove_prefix(static_cast<size_t>(count));
        }
        return file_ >= 0;
    }
    bool sync() { return file_ >= 0 && ::fsync(file_) == 0; }
    bool finish() {
        // Giving up the descriptor first keeps the destructor from closing it again after an
        // explicit finish().
        int file = std::exchange(file_, -1);
        return file >= 0 && ::close(file) == 0;
    }

private:
    int file_;
};

} // namespace

Files::Files(fs::path resources, fs::path data)
    : resources_(resources.empty() ? shippedResources() : std::move(resources)),
      data_(data.empty() ? playersData() : std::move(data)) {}

fs::path Files::exactPath(std::string_view uri) const {
    if (uri.starts_with('@')) uri.remove_prefix(1);
    fs::path path = data_;
    if (!takeRoot(uri, dataRoot)) {
        // The answer is not needed: a name without any root also counts as a shipped one.
        takeRoot(uri, resourceRoot);
        path = resources_;
    }
    return stepDown(path, uri) ? path : fs::path();
}

fs::path Files::writablePath(std::string_view uri) const {
    uri.remove_prefix(uri.starts_with('@') ? 1 : 0);
    return uri.starts_with(dataRoot) ? exactPath(uri) : fs::path();
}

Files::Found Files::find(std::string_view uri) const {
    // The exact name has no variant, hence scale 0, which scale() turns into 1.
    if (uri.starts_with('@')) return {std::string(uri.substr(1)), 0};
    return filter_ ? filter_(uri) : Found{std::string(uri), 1};
}

double Files::scale(std::string_view uri) const {
    const double found = find(uri).scale;
    return found > 0 ? found : 1;
}

fs::path Files::path(std::string_view uri) const {
    return exactPath(find(uri).uri);
}

Result<std::string> Files::read(std::string_view uri) const {
    fs::path file = path(uri);
    std::error_code none;
    // False for an empty path and for a folder too. An empty regular file is read successfully, as
    // empty text.
    if (fs::is_regular_file(file, none)) {
        std::ifstream in(file, std::ios::binary);
        std::string bytes(fs::file_size(file, none), '\0');
        in.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        if (in) return bytes;
    }
    return Result<std::string>::failure(fmt::format("cannot read {}", uri));
}

Result<Record> Files::record(std::string_view uri) const {
    return readAs(uri, readRecord);
}

bool Files::isReplaced(std::string_view uri, std::string_view problem) const {
    // True only when the filter led to another file. That ends the retry in readAs(): its second
    // try starts with "@" and gets false here.
    if (uri.starts_with('@') || path(uri) == exactPath(uri)) return false;
    print("{}: {}; the shipped one counts\n", uri, problem);
    return true;
}

Record Files::readOwn(std::string_view uri) const {
    auto text = read(uri);
    if (!text) {
        print("Cannot open uri {}\n", uri);
        return Record::table();
    }
    auto record = readRecord(*text);
    if (record && record->isTable()) return *record;
    print("{} is damaged and set aside\n", uri);
    // Moved away so that the next write does not replace it. An earlier ".bad" of the same name is
    // overwritten.
    rename(uri, std::string(uri) + ".bad");
    return Record::table();
}

std::string Files::write(std::string_view uri, std::string_view bytes, bool onlyForOwner) const {
    fs::path file = writablePath(uri);
    if (file.empty()) return fmt::format("cannot write {}", uri);
    std::error_code none;
    fs::create_directories(file.parent_path(), none);
    fs::path fresh = file;
    // In the same folder, since a rename replaces a file in one step only within one file system.
    fresh += "~";
    // A leftover of an interrupted write would make O_EXCL fail. The file must also be new for the
    // mode to apply, as an existing one keeps its own.
    fs::remove(fresh, none);
    Output out(fresh, O_WRONLY | O_CREAT | O_EXCL, onlyForOwner ? 0600 : 0644);
    // The order matters: the bytes must be on the disk before the name points to them, or a power
    // cut could leave the name with incomplete contents.
    if (!out.write(bytes) || !out.sync() || !out.finish() || ::rename(fresh.c_str(), file.c_str()) != 0) {
        // Taken before the removal below, which may change errno.
        std::string error = systemError(uri);
        fs::remove(fresh, none); // on a full disk most of all
        return error;
    }
    // Or the new name may be lost with the power.
    Output(file.parent_path(), O_RDONLY | O_DIRECTORY, 0).sync();
    return {};
}

std::string Files::append(std::string_view uri, std::string_view bytes) const {
    fs::path file = writablePath(uri);
    if (file.empty()) return fmt::format("cannot write {}", uri);
    std::error_code none;
    fs::create_directories(file.parent_path(), none);
    Output out(file, O_WRONLY | O_CREAT | O_APPEND, 0644);
    // Closed here rather than by the destructor, because closing can still report a failed write
    // and the destructor drops that answer.
    return out.write(bytes) && out.finish() ? std::string() : systemError(uri);
}

bool Files::exists(std::string_view uri) const {
    std::error_code none;
    return fs::exists(path(uri), none);
}

bool Files::makeDirectory(std::string_view uri) const {
    fs::path folder = writablePath(uri);
    std::error_code none;
    fs::create_directories(folder, none);
    // Asks for the result, since create_directories also answers false for a folder that was
    // already there.
    return fs::is_directory(folder, none);
}

bool Files::remove(std::string_view uri) const {
    std::error_code none;
    return fs::remove(writablePath(uri), none);
}

bool Files::rename(std::string_view from, std::string_view to) const {
    fs::path source = writablePath(from), target = writablePath(to);
    // Both names must lie in the data root. An existing target file is replaced.
    return !source.empty() && !target.empty() && ::rename(source.c_str(), target.c_str()) == 0;
}

std::vector<std::string> Files::list(std::string_view folderUri) const {
    std::vector<std::string> names;
    std::error_code none;
    // A folder that is missing or can't be opened gives an empty list, not an exception.
    for (auto& entry : fs::directory_iterator(path(folderUri), none))
        names.push_back(entry.path().filename());
    std::sort(names.begin(), names.end());
    return names;
}

namespace {

// The folders in which a data file is looked for, in this order. Some also know a name as a folder with an
// "init" file.
struct SearchFolder {
    const char* name;
    bool asFolder;
};
constexpr SearchFolder searchFolders[] = {
    {"", true}, {"script/", true}, {"orvikplugins/", true}, {"data/", false}, {"launcher/", false}};

std::string findData(const Files& files, std::string_view dottedName, bool onlyShipped) {
    std::string name(dottedName);
    std::replace(name.begin(), name.end(), '.', '/');
    for (const SearchFolder& folder : searchFolders)
        for (const char* form : {"", "/init"}) {
            if (*form && !folder.asFolder) continue;
            for (const char* root : {"data://cache/", "res://"}) {
                if (onlyShipped && root != std::string_view("res://")) continue;
                std::string uri =
                    fmt::format("@{}{}{}{}{}", root, folder.name, name, form, Files::recordExtension);
                if (files.exists(uri)) return uri;
            }
        }
    return {};
}

} // namespace

Result<RecordPtr> Files::data(std::string_view dottedName) {
    auto known = loaded_.find(dottedName);
    if (known != loaded_.end()) return known->second;
    auto failure = [&](std::string_view problem) {
        return Result<RecordPtr>::failure(fmt::format("{}: {}", dottedName, problem));
    };
    std::string problem = "no such data file";
    // What an update has brought counts only where it can be read.
    for (bool onlyShipped : {false, true}) {
        const std::string uri = findData(*this, dottedName, onlyShipped);
        // The second round searches only a part of the first one's places. When it finds nothing,
        // the error from the unreadable file of the first round is what gets reported.
        if (uri.empty()) break;
        auto read = record(uri);
        // Kept under the dotted name for as long as this object lives, so later changes to the
        // file are not seen.
        if (read) return loaded_[std::string(dottedName)] = std::make_shared<const Record>(std::move(*read));
        problem = read.error();
    }
    return failure(problem);
}

// Whatever the account is called, its file lies in the one folder.
std::string Secrets::uri(const std::string& account) {
    return "@data://secrets/" + sha1(account);
}

Record Secrets::read(const std::string& account) const {
    return files_.readOwn(uri(account));
}

bool Secrets::write(const std::string& account, const Record& secrets) const {
    // Empty text from write() means success; `true` creates the file with mode 0600.
    return files_.write(uri(account), writeRecord(secrets), true).empty();
}
