// The text form of records, `return {...}`.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "host/RecordReader.h"

namespace {

constexpr size_t maxSize = 64 << 20;

// What names are made of; none begins with a digit.
constexpr std::string_view nameCharacters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_";
constexpr std::string_view digits = nameCharacters.substr(0, 10);

bool reserved(std::string_view name) {
    static constexpr std::string_view words[] = {
        "and", "break", "do",  "else", "elseif", "end",    "false",  "for",  "function", "goto",  "if",
        "in",  "local", "nil", "not",  "or",     "repeat", "return", "then", "true",     "until", "while"};
    return std::binary_search(std::begin(words), std::end(words), name);
}

class Reader final : public RecordReader {
public:
    explicit Reader(std::string_view text) : RecordReader(text) {
        skipSpace();
        cursor_.take("return");
    }

private:
    void skipSpace() override {
        static constexpr auto space = TextCursor::set(" \t\r\n\f\v");
        for (;;) {
            cursor_.takeWhile(space);
            if (cursor_.peek() != '-' || !cursor_.take("--")) return;
            cursor_.skipPast(cursor_.take("[[") ? "]]" : "\n");
        }
    }

    bool value(Record& into) override {
        char first = cursor_.peek();
        if (first == '{') return table(into);
        if (first == '"' || first == '\'') return text(into);
        double number;
        if (cursor_.takeNumber(number)) {
            into = number;
            return true;
        }
        std::string_view word = name();
        if (word == "true")
            into = true;
        else if (word == "false")
            into = false;
        else if (word != "nil")
            return fail("a value is expected");
        return true;
    }

    bool table(Record& into) {
        if (!builder_.open()) return fail("too deep");
        cursor_.take('{');
        for (;;) {
            skipSpace();
            if (cursor_.take('}')) break;
            if (!entry()) return false;
            skipSpace();
            if (!cursor_.take(',') && !cursor_.take(';') && cursor_.peek() != '}')
                return fail("a comma is expected");
        }
        into = builder_.close();
        return true;
    }

    bool entry() {
        Record::Key key;
        Record entry;
        TextCursor before = cursor_;
        if (cursor_.take('[')) {
            skipSpace();
            if (!value(entry)) return false;
            skipSpace();
            if (!cursor_.take(']') || !toKey(entry, key)) return fail("a key is expected");
            entry = {};
        } else if (std::string_view word = name(); !word.empty()) {
            skipSpace();
            if (cursor_.peek() != '=') {
                cursor_ = before; // true, false or nil
                return item();
            }
            if (reserved(word)) return fail("a reserved word cannot be a name");
            key.emplace<std::string>(word);
        } else {
            return item();
        }
        skipSpace();
        if (!cursor_.take('=')) return fail("'=' is expected");
        skipSpace();
        if (!value(entry)) return false;
        builder_.field(std::move(key), std::move(entry));
        return true;
    }

    bool item() {
        Record entry;
        if (!value(entry)) return false;
        builder_.item(std::move(entry));
        return true;
    }

    static bool toKey(const Record& value, Record::Key& key) {
        if (value.isNumber())
            key = value.number();
        else if (value.isText())
            key = value.text();
        else if (value.kind() == Record::Kind::truth)
            key = value.flag();
        else
            return false;
        return true;
    }

    std::string_view name() {
        static constexpr auto start = TextCursor::set(nameCharacters.substr(digits.size()));
        static constexpr auto all = TextCursor::set(nameCharacters);
        return start[static_cast<unsigned char>(cursor_.peek())] ? cursor_.takeWhile(all)
                                                                 : std::string_view();
    }

    bool quoted(std::string& into) override {
        char quote = cursor_.next();
        static constexpr auto plain = [] {
            TextCursor::Set all;
            all.fill(true);
            for (char c : {'"', '\'', '\\', '\n'}) all[static_cast<unsigned char>(c)] = false;
            return all;
        }();
        for (;;) {
            into += cursor_.takeWhile(plain);
            if (cursor_.atEnd() || cursor_.peek() == '\n') return fail("a text does not end");
            char c = cursor_.next();
            if (c == quote) return true;
            if (c != '\\')
                into += c;
            else if (!escaped(into))
                return false;
        }
    }

    bool escaped(std::string& into) {
        char c = cursor_.peek();
        if (c < '0' || c > '9') {
            static constexpr std::string_view names = "abfnrtv", codes = "\a\b\f\n\r\t\v";
            if (cursor_.atEnd()) return fail("a text does not end");
            cursor_.next();
            size_t known = names.find(c);
            into += known == names.npos ? c : codes[known];
            return true;
        }
        int code = 0;
        for (int i = 0; i < 3 && cursor_.peek() >= '0' && cursor_.peek() <= '9'; ++i)
            code = code * 10 + cursor_.next() - '0';
        if (code > 255) return fail("a character beyond 255");
        into += static_cast<char>(code);
        return true;
    }
};

void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char c = static_cast<unsigned char>(text[i]);
        bool control = c < 32 || c == 127;
        if (c == '"' || c == '\\' || c == '\n') {
            out += '\\';
            out += text[i];
        } else if (control) {
            bool digitFollows = i + 1 < text.size() && digits.find(text[i + 1]) != digits.npos;
            out += digitFollows ? fmt::format("\\{:03}", c) : fmt::format("\\{}", c);
        } else {
            out += text[i];
        }
    }
    out += '"';
}

// Every digit that the number has, so that it reads back exactly.
void writeNumber(std::string& out, double number) {
    if (std::isnan(number))
        out += "nil";
    else if (std::isinf(number))
        out += number > 0 ? "1e999" : "-1e999";
    else if (number == std::floor(number) && number != 0 && std::abs(number) < 1e18)
        out += numberText(number); // the same digits, found much faster
    else
        fmt::format_to(std::back_inserter(out), "{:.55g}", number);
}

void write(std::string& out, const Record& record);

void writeKey(std::string& out, const Record::Key& key) {
    if (auto* name = std::get_if<std::string>(&key)) {
        bool bare = !name->empty() && name->find_first_not_of(nameCharacters) == name->npos &&
                    digits.find(name->front()) == digits.npos && !reserved(*name);
        if (bare) {
            out += *name;
        } else {
            out += '[';
            writeText(out, *name);
            out += ']';
        }
    } else {
        out += '[';
        write(out, std::holds_alternative<bool>(key) ? Record(std::get<bool>(key))
                                                     : Record(std::get<double>(key)));
        out += ']';
    }
    out += '=';
}

void writeTable(std::string& out, const Record& table) {
    out += '{';
    const char* comma = "";
    for (const Record& item : table.items()) {
        out += std::exchange(comma, ",");
        write(out, item);
    }
    for (const Record::Field& field : table.fields()) {
        out += std::exchange(comma, ",");
        writeKey(out, field.key);
        write(out, field.value);
    }
    out += '}';
}

void write(std::string& out, const Record& record) {
    switch (record.kind()) {
        case Record::Kind::nothing:
            out += "nil";
            break;
        case Record::Kind::truth:
            out += record.flag() ? "true" : "false";
            break;
        case Record::Kind::number:
            writeNumber(out, record.number());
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

Result<Record> readRecord(std::string_view text) {
    if (text.size() > maxSize) return Result<Record>::failure("too long");
    return Reader(text).read();
}

std::string writeRecord(const Record& record) {
    std::string out = "return ";
    write(out, record);
    return out;
}
