/*
 * Reads property lists in XML or binary form into Records and keeps the parsed documents. parse()
 * picks the reader by the first bytes and turns its exceptions into a failed Result. XmlReader
 * builds values on a stack of open containers as parser events arrive; BinaryReader loads the
 * table of offsets first and then follows object numbers recursively from object 0. parseUri()
 * stores successful results in the SheetCache.
 */
#include "toolkit/sprites/plist.h"

#include <bit>
#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "host/App.h"
#include "host/Files.h"
#include "host/TextCursor.h"
#include "host/Xml.h"
#include "toolkit/core/uri.h"
#include "toolkit/sprites/SheetCache.h"

namespace plist {
namespace {

// Both readers refuse deeper nesting. In BinaryReader each level is a further round of recursive
// calls, so this also bounds the use of the stack.
constexpr int maxDepth = 128;
constexpr std::string_view binaryHeader = "bplist00";

[[noreturn]] void fail(const std::string& message) {
    throw std::runtime_error(message);
}

std::string_view trim(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::optional<double> number(std::string_view text) {
    TextCursor cursor(text);
    double value = 0;
    // The number has to fill the whole text: "12" passes, "12px" does not.
    if (!cursor.takeNumber(value) || !cursor.atEnd()) return {};
    return value;
}

// The value of the attribute in a piece of markup like <?xml encoding="UTF-8"?>.
std::string_view attribute(std::string_view markup, std::string_view name) {
    size_t at = markup.find(name);
    // The closing quote must be the same character as the opening one, so either kind works.
    // Without the name or a quote the result is empty, which checkHead() accepts as no encoding
    // given.
    size_t open = at == markup.npos ? at : markup.find_first_of("\"'", at);
    if (open == markup.npos) return {};
    return markup.substr(open + 1, markup.find(markup[open], open + 1) - open - 1);
}

// Sprite sheets come from many tools; the head tells whether one wrote the format that is read here.
void checkHead(std::string_view text) {
    // The search ends at the root element, so that text further inside can't pass for a head.
    std::string_view head = text.substr(0, text.find("<plist"));
    size_t declaration = head.find("<?xml");
    if (declaration == head.npos) fail("plist without an XML declaration");
    std::string_view encoding =
        attribute(head.substr(declaration, head.find("?>") - declaration), "encoding");
    if (!encoding.empty() && encoding != "UTF-8") fail("plist was not encoded as UTF-8");
    size_t type = head.find("<!DOCTYPE plist");
    if (type == head.npos || head.find("PropertyList-1.0.dtd", type) == head.npos)
        fail("plist without its document type");
}

// The handlers note an error in error_ instead of throwing through the parser, and read() throws
// it afterwards. The first error stays, since start() and end() do nothing further once it is set.
class XmlReader {
public:
    Record read(std::string_view text) {
        checkHead(text);
        XmlHandler handler;
        handler.start = [this](const std::string& name, const auto&) { start(name); };
        handler.end = [this](const std::string& name) { end(name); };
        handler.text = [this](const std::string& piece) { text_ += piece; };
        if (std::string error = parseXml(text, handler); !error.empty()) fail(error);
        if (!error_.empty()) fail(error_);
        // Values outside a container gather in root_, so a plist with no value is refused just
        // like one with two.
        if (!done_ || root_.size() != 1) fail("plist without exactly one value");
        return root_.front();
    }

private:
    struct Open {
        bool dictionary = false;
        Record value;
        std::optional<std::string> key;
    };

    void start(const std::string& name) {
        text_.clear();
        if (!error_.empty()) return;
        if (name == "plist") {
            if (started_) error_ = "plist inside a plist";
            started_ = true;
        } else if (!started_) {
            error_ = "unknown element " + name;
        } else if (name == "dict" || name == "array") {
            if (open_.size() >= maxDepth) error_ = "plist nested too deeply";
            open_.push_back({name == "dict", name == "dict" ? Record::table() : Record::list(), {}});
        }
    }

    void end(const std::string& name) {
        if (!error_.empty()) return;
        std::string_view text = trim(text_);
        if (name == "plist") {
            done_ = true;
        } else if (name == "dict" || name == "array") {
            // The container leaves the stack before it is added, so that add() finds its father on
            // top, or an empty stack when it is the root value.
            Record value = std::move(open_.back().value);
            open_.pop_back();
            add(std::move(value));
        } else if (name == "true" || name == "false") {
            add(name == "true");
        } else if (name == "string") {
            add(text);
        } else if (name == "integer" || name == "real") {
            // Text that is no number gets the same error as an empty field.
            if (auto value = number(text))
                add(*value);
            else
                empty(name);
        } else if (name == "key" || name == "date") {
            if (text.empty())
                empty(name);
            else if (name == "date")
                add(text);
            else if (open_.empty() || !open_.back().dictionary)
                error_ = "key outside a dictionary";
            else
                open_.back().key = text;
        } else {
            error_ = "unknown element " + name;
        }
        // The view in text looks into text_, so clearing has to wait until the value has been
        // handed on.
        text_.clear();
    }

    void empty(const std::string& name) { error_ = "Empty field for type " + name; }

    void add(Record value) {
        if (open_.empty()) {
            root_.push_back(std::move(value));
            return;
        }
        Open& father = open_.back();
        if (!father.dictionary) {
            father.value.append(std::move(value));
        } else if (father.key) {
            // A value uses up its key. The reset makes a second value without a new key an error
            // instead of a silent replacement.
            father.value.set(*father.key, std::move(value));
            father.key.reset();
        } else {
            error_ = "value without a key";
        }
    }

    std::vector<Open> open_;
    std::vector<Record> root_;
    std::string text_, error_;
    bool started_ = false, done_ = false;
};

// Every offset and count comes from the file, so every access is checked against its end.
class BinaryReader {
public:
    explicit BinaryReader(std::string_view bytes) : bytes_(bytes) {}

    Record read() {
        // The last 32 bytes are the trailer. Without this check the subtraction below would wrap
        // around on short input.
        if (bytes_.size() < binaryHeader.size() + 32) broken();
        size_t trailer = bytes_.size() - 32;
        size_t entry = byte(trailer + 6);
        reference_ = byte(trailer + 7);
        size_t table = unsignedAt(trailer + 24, 8);
        if (entry == 0 || entry > 8 || reference_ == 0 || reference_ > 8 || table >= trailer) broken();
        // In 100 bytes the trailer begins at 68, so a table at 60 with entries of 1 byte gives 8
        // offsets. An incomplete entry before the trailer is left out.
        for (size_t at = table; at + entry <= trailer; at += entry) offsets_.push_back(unsignedAt(at, entry));
        end_ = table;
        // The vector gets its full length before reading starts, because object() holds a
        // reference into it while it recurses, and resizing would invalidate that.
        read_.resize(offsets_.size());
        return object(0, 0);
    }

private:
    enum class Progress { none, reading, done };
    struct Object {
        Progress progress = Progress::none;
        Record value;
    };

    [[noreturn]] static void broken() { fail("not a valid plist file."); }

    size_t byte(size_t at) const {
        if (at >= bytes_.size()) broken();
        return static_cast<unsigned char>(bytes_[at]);
    }
    uint64_t unsignedAt(size_t at, size_t size) const {
        // Comparing size with the bytes that remain avoids the sum at + size, which could wrap
        // around for a huge offset.
        if (size > 8 || at > bytes_.size() || size > bytes_.size() - at) broken();
        uint64_t value = 0;
        // The highest byte comes first: 01 02 is 1 * 256 + 2 = 258.
        for (size_t i = 0; i < size; ++i) value = value << 8 | byte(at + i);
        return value;
    }

    Record object(uint64_t index, int depth) {
        if (index >= offsets_.size() || depth > maxDepth) broken();
        Object& known = read_[index];
        // What contains itself is left out there: a record is a tree.
        if (known.progress == Progress::reading) return {};
        // An object that several containers refer to is read once, and its record is given out
        // again.
        if (known.progress == Progress::done) return known.value;
        known.progress = Progress::reading;
        known.value = readObject(offsets_[index], depth);
        known.progress = Progress::done;
        return known.value;
    }

    Record readObject(size_t at, int depth) {
        if (at >= end_) broken();
        // The upper four bits of the marker are the type and the lower four its size or count:
        // 0x53 is a string, type 5, of 3 bytes.
        size_t marker = byte(at++), type = marker >> 4, info = marker & 15;
        switch (type) {
            case 0:
                if (marker == 0x00) return {};
                if (marker != 0x08 && marker != 0x09) fail("Plist: unknown header " + std::to_string(marker));
                return marker == 0x09;
            case 1:
                return integer(at, info);
            case 2:
                return real(at, info);
            case 5: {
                size_t count = countAt(at, info);
                // Reading a long count can move at beyond end_, so that is tested before the
                // subtraction, which would otherwise wrap around.
                if (at > end_ || count > end_ - at) broken();
                return std::string(bytes_.substr(at, count));
            }
            case 10: {
                size_t count = references(at, info, 1);
                Record list = Record::list();
                for (size_t i = 0; i < count; ++i) list.append(member(at, i, depth));
                return list;
            }
            case 13: {
                size_t count = references(at, info, 2);
                Record table = Record::table();
                for (size_t i = 0; i < count; ++i) {
                    Record key = member(at, i, depth);
                    if (!key.isText()) fail("Plist: key of dictionary is not string");
                    // The references to the keys come first and those to the values after them:
                    // with 3 entries, key 0 belongs to the value at reference 3.
                    table.set(key.text(), member(at, count + i, depth));
                }
                return table;
            }
            default:
                fail("Object type was not supported yet.");
        }
    }

    double integer(size_t at, size_t info) const {
        if (info > 3) broken();
        // The size is a power of two, so info 1 means 2 bytes. The 8-byte form alone is signed; FF
        // in one byte is 255. As the result is a double, integers beyond 2^53 may be rounded.
        uint64_t value = unsignedAt(at, size_t(1) << info);
        return info == 3 ? static_cast<double>(static_cast<int64_t>(value)) : static_cast<double>(value);
    }
    double real(size_t at, size_t info) const {
        if (info == 2) return std::bit_cast<float>(static_cast<uint32_t>(unsignedAt(at, 4)));
        if (info == 3) return std::bit_cast<double>(unsignedAt(at, 8));
        broken();
    }
    // A count of 15 says that the real one follows as an integer.
    size_t countAt(size_t& at, size_t info) const {
        // For 0x5F 0x10 0x14 the count is 20. The position is passed by reference and ends up
        // after the 0x14, where the content begins.
        if (info != 15) return info;
        size_t marker = byte(at++);
        if (marker >> 4 != 1 || (marker & 15) > 3) broken();
        size_t size = size_t(1) << (marker & 15);
        at += size;
        return unsignedAt(at - size, size);
    }
    size_t references(size_t& at, size_t info, size_t each) const {
        size_t count = countAt(at, info);
        // Dividing the space that remains avoids an overflow from multiplying a huge count. With
        // 40 bytes left, references of 2 bytes and two of them per entry, up to 10 entries fit.
        if (at > end_ || count > (end_ - at) / (reference_ * each)) broken();
        return count;
    }
    Record member(size_t at, size_t number, int depth) {
        return object(unsignedAt(at + number * reference_, reference_), depth + 1);
    }

    std::string_view bytes_;
    size_t reference_ = 1, end_ = 0;
    std::vector<size_t> offsets_;
    std::vector<Object> read_;
};

} // namespace

Result<Record> parse(std::string_view text) {
    try {
        return text.starts_with(binaryHeader) ? BinaryReader(text).read() : XmlReader().read(text);
    } catch (const std::exception& error) {
        return Result<Record>::failure(error.what());
    }
}

Result<RecordPtr> parseUri(std::string_view name) {
    std::string uri = uri::absolute(name);
    auto& documents = the<SheetCache>().documents;
    if (auto known = documents.find(uri); known != documents.end()) return known->second;
    auto document = the<Files>().readAs(uri, [](const std::string& text) { return parse(text); });
    // A failure isn't kept, so the next call for the same path tries the file again.
    if (!document) return Result<RecordPtr>::failure(uri + ": " + document.error());
    return documents[uri] = std::make_shared<const Record>(std::move(*document));
}

} // namespace plist
