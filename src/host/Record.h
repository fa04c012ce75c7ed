#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "host/Result.h"

class Record;
// Shared data is const: templates, layouts, program data. Who wants to change one copies the Record.
using RecordPtr = std::shared_ptr<const Record>;

// The one dynamic value: nothing, a truth value, a number, a text, or a table with a list part counted from 1
// and entries under names (or other numbers). Layouts, program data, templates, account files and server
// messages are records. Missing things answer with a default, so a half-filled reply cannot hurt a screen:
//     record["basicData"]["name"].text()      record["tips"][2].number(300)
class Record {
public:
    enum class Kind { nothing, truth, number, text, table };

    Record() = default;
    Record(std::same_as<bool> auto value) : value_(value) {} // not from pointers
    template <class Number>
    requires(std::is_arithmetic_v<Number> && !std::same_as<Number, bool>) Record(Number value)
        : value_(static_cast<double>(value)) {}
    Record(const char* value) : value_(std::string(value)) {}
    Record(std::string value) : value_(std::move(value)) {}
    Record(std::string_view value) : value_(std::string(value)) {}

    // list({1, 2}) and table({{"x", 1}, {"y", 2}})
    static Record list(std::vector<Record> items = {});
    static Record table(std::vector<std::pair<std::string, Record>> fields = {});

    Kind kind() const;
    bool isTable() const { return kind() == Kind::table; }
    bool isText() const { return kind() == Kind::text; }
    bool isNumber() const { return kind() == Kind::number; }
    // Everything but nothing and false is true: 0 and "" too.
    explicit operator bool() const;

    double number(double otherwise = 0) const; // a numeric text counts as its number
    int integer(int otherwise = 0) const;      // rounded towards zero, limited to the range of int
    bool flag(bool otherwise = false) const;   // nothing: otherwise; else its truth
    std::string text(std::string_view otherwise = "") const; // a number as its decimal text: 12, 2.4
    const std::string* textIf() const;                       // the text itself, without a copy

    // Entries; what is missing, or asked of something that is no table, is an empty record.
    const Record& operator[](std::string_view name) const;
    const Record& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    const Record& operator[](double number) const; // from 1
    const Record& operator[](int number) const { return (*this)[static_cast<double>(number)]; }
    bool has(std::string_view name) const { return (*this)[name].kind() != Kind::nothing; }

    // The list part: entries 1, 2, 3 ... up to the first gap.
    size_t size() const { return items().size(); }
    const std::vector<Record>& items() const;
    // All other entries, in a fixed order: numbers, then names, each ascending.
    using Key = std::variant<double, bool, std::string>;
    struct Field;
    const std::vector<Field>& fields() const;
    bool empty() const; // no entries at all

    // Changing. What is no table yet becomes one; setting nothing removes the entry.
    Record& set(std::string_view name, Record value);
    Record& set(double number, Record value);
    Record& setKey(const Key& key, Record value);
    Record& append(Record value);
    // The entry for change in place; made when missing. The reference holds until the record is changed
    // elsewhere or copied.
    Record& at(std::string_view name);
    Record& at(double number);

    bool operator==(const Record& other) const;

private:
    friend class RecordBuilder;
    struct Table;
    explicit Record(std::shared_ptr<Table> table) : value_(std::move(table)) {}
    Table& makeTable();
    Record& entry(const Key& key);
    // In the order of Kind. A table is shared until one of its records changes it.
    std::variant<std::monostate, bool, double, std::string, std::shared_ptr<Table>> value_;
};

struct Record::Field {
    Key key;
    Record value;
    std::string name() const; // the key as text
    bool operator==(const Field&) const = default;
};

// The text form `return {...}`: data only, whatever stands in the file. White space, line breaks and `--`
// comments are allowed; depth and size are limited. The error names the line.
Result<Record> readRecord(std::string_view text);
// Writes exactly one form, without spaces, that reads back equal.
std::string writeRecord(const Record& record);

// JSON as the game server speaks it. The reader is lenient and never deeper than 128 levels.
Result<Record> readJson(std::string_view text);
std::string writeJson(const Record& record);

// A number as people write it: 12, 2.4, never 12.0 or 2.400000.
std::string numberText(double number);

// Fills "%d", "%s", "%02d", "%%" of a text that comes from data. A missing argument is empty; nothing that
// the text asks for can read beyond the arguments.
std::string fill(std::string_view text, const std::vector<Record>& arguments);
