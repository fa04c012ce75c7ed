// JSON as the game server speaks it.

#include <fmt/format.h>

#include <cmath>

#include "host/RecordReader.h"
#include "host/Utf8.h"

namespace {

class Reader final : public RecordReader {
public:
    explicit Reader(std::string_view text) : RecordReader(text) {}

private:
    void skipSpace() override {
        static constexpr auto space = TextCursor::set(" \t\r\n");
        for (;;) {
            cursor_.takeWhile(space);
            if (cursor_.peek() != '/' || !cursor_.take("/*")) return;
            cursor_.skipPast("*/");
        }
    }

    bool value(Record& into) override {
        switch (cursor_.peek()) {
            case '{':
                return object(into);
            case '[':
                return array(into);
            case '"':
            case '\'':
                return text(into);
            case 't':
                into = true;
                return cursor_.take("true") || fail("a value is expected");
            case 'f':
                into = false;
                return cursor_.take("false") || fail("a value is expected");
            case 'n':
                return cursor_.take("null") || fail("a value is expected");
            default: {
                double number;
                if (!cursor_.takeNumber(number)) return fail("a value is expected");
                into = number;
                return true;
            }
        }
    }

    bool array(Record& into) {
        if (!builder_.open()) return fail("too deep");
        cursor_.next();
        skipSpace();
        while (!cursor_.take(']')) {
            Record item;
            if (!value(item)) return false;
            builder_.item(std::move(item));
            if (!comma(']')) return false;
        }
        into = builder_.close();
        return true;
    }

    bool object(Record& into) {
        if (!builder_.open()) return fail("too deep");
        cursor_.next();
        skipSpace();
        while (!cursor_.take('}')) {
            std::string name;
            if (cursor_.peek() != '"' && cursor_.peek() != '\'') return fail("a name is expected");
            if (!quoted(name)) return false;
            skipSpace();
            if (!cursor_.take(':')) return fail("':' is expected");
            skipSpace();
            Record entry;
            if (!value(entry)) return false;
            builder_.field(std::move(name), std::move(entry));
            if (!comma('}')) return false;
        }
        into = builder_.close();
        return true;
    }

    bool comma(char end) {
        skipSpace();
        if (!cursor_.take(',') && cursor_.peek() != end) return fail("a comma is expected");
        skipSpace();
        return true;
    }

    bool quoted(std::string& into) override {
        char quote = cursor_.next();
        static constexpr auto plain = [] {
            TextCursor::Set all;
            all.fill(true);
            for (char c : {'"', '\'', '\\'}) all[static_cast<unsigned char>(c)] = false;
            return all;
        }();
        into = cursor_.takeWhile(plain);
        for (;;) {
            if (cursor_.atEnd()) return fail("a text does not end");
            char c = cursor_.next();
            if (c == quote) return true;
            if (c == '\\')
                escaped(into);
            else
                into += c;
            into += cursor_.takeWhile(plain);
        }
    }

    void escaped(std::string& into) {
        static constexpr std::string_view names = "bfnrt", codes = "\b\f\n\r\t";
        char c = cursor_.next();
        size_t known = names.find(c);
        if (known != names.npos)
            into += codes[known];
        else if (c == 'u')
            unicode(into);
        else
            into += c;
    }

    // Text should travel as plain UTF-8, but other programs' writers may escape it.
    void unicode(std::string& into) {
        char32_t code = hex4();
        if (code >= 0xd800 && code < 0xdc00 && cursor_.take("\\u"))
            code = 0x10000 + ((code - 0xd800) << 10) + (hex4() & 0x3ff);
        into += encodeUtf8({&code, 1});
    }

    unsigned hex4() {
        unsigned code = 0;
        for (int i = 0; i < 4; ++i) {
            static constexpr std::string_view hex = "0123456789abcdef0123456789ABCDEF";
            size_t digit = cursor_.atEnd() ? hex.npos : hex.find(cursor_.peek());
            if (digit == hex.npos) break;
            code = code * 16 + static_cast<unsigned>(digit % 16);
            cursor_.next();
        }
        return code;
    }
};

void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (char c : text) {
        if (c == '\\' || c == '"' || c == '\'') out += '\\';
        if (c == '\n')
            out += "\\n";
        else if (c == '\t')
            out += "\\t";
        else
            out += c;
    }
    out += '"';
}

void write(std::string& out, const Record& record);

// How long the array is that a table becomes; 0 when it is an object. One whose few numbers lie far apart
// (ids, say) would be an array of nothing but nulls, larger than any message may be: it is an object too.
size_t arrayLength(const Record& table) {
    constexpr double longest = 1 << 18;
    if (table.fields().empty()) return table.size();
    for (const Record::Field& field : table.fields()) {
        auto* number = std::get_if<double>(&field.key);
        if (!number || *number < 1 || *number > longest || *number != std::floor(*number)) return 0;
    }
    return static_cast<size_t>(std::get<double>(table.fields().back().key));
}

void writeTable(std::string& out, const Record& table) {
    const char* comma = "";
    size_t length = arrayLength(table);
    if (length > 0 || table.empty()) {
        out += '[';
        for (size_t i = 1; i <= length; ++i) {
            out += std::exchange(comma, ",");
            write(out, table[static_cast<double>(i)]);
        }
        out += ']';
        return;
    }
    out += '{';
    auto field = [&](const std::string& name, const Record& value) {
        out += std::exchange(comma, ",");
        writeText(out, name);
        out += ':';
        write(out, value);
    };
    for (size_t i = 0; i < table.size(); ++i) field(std::to_string(i + 1), table.items()[i]);
    for (const Record::Field& entry : table.fields()) field(entry.name(), entry.value);
    out += '}';
}

void write(std::string& out, const Record& record) {
    switch (record.kind()) {
        case Record::Kind::nothing:
            out += "null";
            break;
        case Record::Kind::truth:
            out += record.flag() ? "true" : "false";
            break;
        case Record::Kind::number:
            out += std::isfinite(record.number()) ? numberText(record.number()) : "null";
            break;
        case Record::Kind::text:
            writeText(out, *record.textIf());
            break;
        case Record::Kind::table:
            writeTable(out, record);
            break;
    }
}

} // namespace

Result<Record> readJson(std::string_view text) {
    return Reader(text).read();
}

std::string writeJson(const Record& record) {
    std::string out;
    write(out, record);
    return out;
}
