/*
 * Implements a value that is nothing, a flag, a number, a text or a table, and the builder that
 * assembles nested tables. A table holds the values of keys 1 to n in a list and the others as
 * fields sorted by key; writes move values between the two as gaps open and close. The builder
 * gathers the contents of all open tables on two common stacks, and closing a table cuts its part
 * off the end.
 */
#include "host/Record.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "host/RecordBuilder.h"
#include "host/TextCursor.h"

namespace {

// Failed lookups return a reference to this, so chained lookups such as r["a"]["b"] need no test
// in between.
const Record nothing;

bool before(const Record::Field& field, const Record::Key& key) {
    return field.key < key;
}

bool before(const Record::Field& field, std::string_view name) {
    // Keys that are not text count as before any name, so text must sort last in `fields`. What
    // `place` finds by name is then a text key or the end.
    auto* text = std::get_if<std::string>(&field.key);
    return !text || *text < name;
}

template <class Fields, class Key>
auto place(Fields& fields, const Key& key) {
    return std::lower_bound(fields.begin(), fields.end(), key,
                            [](const Record::Field& field, const Key& k) { return before(field, k); });
}

} // namespace

struct Record::Table {
    std::vector<Record> items;
    std::vector<Field> fields; // by key

    // The item that a key names, or the fields' part.
    Record* item(double place) {
        // With three items, 2 gives items[1], while 0, 1.5 and 4 give nullptr. NaN fails the
        // comparisons, and the range is checked before the cast.
        if (place >= 1 && place <= static_cast<double>(items.size()) && place == std::floor(place))
            return &items[static_cast<size_t>(place) - 1];
        return nullptr;
    }
    // Fields whose number now follows the list belong to it. They may stand behind others: 0, or 1.5.
    void growList() {
        auto next = [this] { return Key(static_cast<double>(items.size() + 1)); };
        for (;;) {
            // next() moves on with each item taken: after two items, fields 3, 4 and 7 give up 3
            // and 4, and 7 stays a field.
            auto first = place(fields, next()), last = first;
            for (; last != fields.end() && last->key == next(); ++last)
                items.push_back(std::move(last->value));
            if (first == last) return;
            fields.erase(first, last);
        }
    }
};

Record Record::list(std::vector<Record> items) {
    Record result(std::make_shared<Table>());
    double place = 0;
    // An item that is nothing leaves a gap: of {a, nothing, c}, c becomes a field with the key 3.
    for (Record& item : items) result.set(++place, std::move(item));
    return result;
}

Record Record::table(std::vector<std::pair<std::string, Record>> fields) {
    Record result(std::make_shared<Table>());
    for (auto& [name, value] : fields) result.set(name, std::move(value));
    return result;
}

Record::Kind Record::kind() const {
    return static_cast<Kind>(value_.index());
}

Record::operator bool() const {
    return flag();
}

double Record::number(double otherwise) const {
    if (auto* number = std::get_if<double>(&value_)) return *number;
    // Text counts only when nothing but blanks surrounds the number: " 12 " gives 12, "12px" gives
    // `otherwise`.
    if (auto* text = textIf()) {
        static constexpr auto space = TextCursor::set(" \t\r\n");
        TextCursor cursor(*text);
        double number;
        cursor.takeWhile(space);
        if (!cursor.takeNumber(number)) return otherwise;
        cursor.takeWhile(space);
        if (cursor.atEnd()) return number;
    }
    return otherwise;
}

int Record::integer(int otherwise) const {
    double value = number(otherwise);
    if (std::isnan(value)) return otherwise;
    // The clamp comes first because casting a double beyond int's range is undefined; 1e12 gives
    // 2147483647. NaN would pass through the clamp.
    return static_cast<int>(
        std::clamp<double>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

bool Record::flag(bool otherwise) const {
    if (auto* truth = std::get_if<bool>(&value_)) return *truth;
    return kind() == Kind::nothing ? otherwise : true;
}

std::string Record::text(std::string_view otherwise) const {
    if (auto* text = textIf()) return *text;
    if (auto* number = std::get_if<double>(&value_)) return numberText(*number);
    return std::string(otherwise);
}

const std::string* Record::textIf() const {
    return std::get_if<std::string>(&value_);
}

const Record& Record::operator[](std::string_view name) const {
    auto& all = fields();
    auto found = place(all, name);
    return found != all.end() && std::get<std::string>(found->key) == name ? found->value : nothing;
}

const Record& Record::operator[](double number) const {
    auto* table = std::get_if<std::shared_ptr<Table>>(&value_);
    if (!table) return nothing;
    if (Record* item = (*table)->item(number)) return *item;
    auto& all = (*table)->fields;
    auto found = place(all, Key(number));
    return found != all.end() && found->key == Key(number) ? found->value : nothing;
}

const std::vector<Record>& Record::items() const {
    static const std::vector<Record> none;
    auto* table = std::get_if<std::shared_ptr<Table>>(&value_);
    return table ? (*table)->items : none;
}

const std::vector<Record::Field>& Record::fields() const {
    static const std::vector<Field> none;
    auto* table = std::get_if<std::shared_ptr<Table>>(&value_);
    return table ? (*table)->fields : none;
}

bool Record::empty() const {
    return items().empty() && fields().empty();
}

Record::Table& Record::makeTable() {
    // Copies share one table until one of them is written to, and the writer gets its own here.
    // Nested tables stay shared until they are written to themselves. Any other value is replaced
    // by an empty table.
    auto* table = std::get_if<std::shared_ptr<Table>>(&value_);
    if (!table)
        value_ = std::make_shared<Table>();
    else if (table->use_count() > 1)
        value_ = std::make_shared<Table>(**table);
    return *std::get<std::shared_ptr<Table>>(value_);
}

Record& Record::set(std::string_view name, Record value) {
    return setKey(Key(std::string(name)), std::move(value));
}

Record& Record::set(double number, Record value) {
    return setKey(Key(number), std::move(value));
}

Record& Record::setKey(const Key& key, Record value) {
    if (value.kind() != Kind::nothing) {
        entry(key) = std::move(value);
        return *this;
    }
    Table& table = makeTable();
    auto* number = std::get_if<double>(&key);
    if (number && table.item(*number)) {
        // What stands behind the gap leaves the list.
        size_t gap = static_cast<size_t>(*number) - 1;
        // Removing 2 from a list of three makes the third item field 3 and leaves one item. The
        // sort is needed because these number keys are pushed at the back, behind any text keys.
        for (size_t i = gap + 1; i < table.items.size(); ++i)
            table.fields.push_back({static_cast<double>(i + 1), std::move(table.items[i])});
        table.items.resize(gap);
        std::ranges::sort(table.fields, {}, &Field::key);
        return *this;
    }
    auto found = place(table.fields, key);
    if (found != table.fields.end() && found->key == key) table.fields.erase(found);
    return *this;
}

Record& Record::append(Record value) {
    return set(static_cast<double>(size() + 1), std::move(value));
}

Record& Record::at(std::string_view name) {
    return entry(Key(std::string(name)));
}

Record& Record::at(double number) {
    return entry(Key(number));
}

// The reference lasts until the next change to this record, which may move the storage. Asking for
// a missing key creates it with the value nothing.
Record& Record::entry(const Key& key) {
    Table& table = makeTable();
    if (auto* number = std::get_if<double>(&key)) {
        if (std::isnan(*number)) throw std::invalid_argument("a record's key is not a number");
        if (Record* item = table.item(*number)) return *item;
        if (*number == static_cast<double>(table.items.size() + 1)) {
            table.items.emplace_back();
            table.growList();
            // Filling 2 between item 1 and field 3 pulls 3 into the list, which may move the
            // items, so the new one is looked up afterwards.
            return *table.item(*number);
        }
    }
    auto found = place(table.fields, key);
    if (found == table.fields.end() || found->key != key) found = table.fields.insert(found, {key, {}});
    return found->value;
}

bool Record::operator==(const Record& other) const {
    if (value_ == other.value_) return true; // also a table that both share
    return isTable() && other.isTable() && items() == other.items() && fields() == other.fields();
}

std::string Record::Field::name() const {
    if (auto* text = std::get_if<std::string>(&key)) return *text;
    if (auto* number = std::get_if<double>(&key)) return numberText(*number);
    return std::get<bool>(key) ? "true" : "false";
}

bool RecordBuilder::open() {
    // A refused open pushes nothing, so it must not be paired with close().
    if (open_.size() == maxDepth) return false;
    open_.push_back({items_.size(), fields_.size()});
    return true;
}

void RecordBuilder::item(Record value) {
    Open& table = open_.back();
    // The place counts nothings too: in {a, nothing, c}, c has place 3 but only one item is
    // stored, so it becomes field 3.
    ++table.place;
    if (value.kind() == Record::Kind::nothing) return;
    if (table.place == static_cast<double>(items_.size() - table.firstItem + 1))
        items_.push_back(std::move(value));
    else
        field(table.place, std::move(value));
}

void RecordBuilder::field(Record::Key key, Record value) {
    if (value.kind() == Record::Kind::nothing) return;
    Open& table = open_.back();
    // Equal keys clear the flag too, since it is sortFields that removes duplicates.
    if (fields_.size() > table.firstField && !(fields_.back().key < key)) table.sorted = false;
    fields_.push_back({std::move(key), std::move(value)});
}

Record RecordBuilder::close() {
    Open opened = open_.back();
    open_.pop_back();
    auto table = std::make_shared<Record::Table>();
    auto items = items_.begin() + static_cast<std::ptrdiff_t>(opened.firstItem);
    table->items.assign(std::make_move_iterator(items), std::make_move_iterator(items_.end()));
    items_.erase(items, items_.end());

    if (!opened.sorted) sortFields(opened.firstField);
    auto fields = fields_.begin() + static_cast<std::ptrdiff_t>(opened.firstField);
    table->fields.assign(std::make_move_iterator(fields), std::make_move_iterator(fields_.end()));
    fields_.erase(fields, fields_.end());

    // growList searches `fields`, so it has to wait for the sort above. With two items and fields
    // 2 and 3, field 2 is dropped and 3 joins the list.
    if (!table->fields.empty() && std::holds_alternative<double>(table->fields.front().key)) {
        std::erase_if(table->fields, [&](const Record::Field& field) {
            auto* number = std::get_if<double>(&field.key);
            return number && table->item(*number); // an item wins over a field of the same number
        });
        table->growList();
    }
    return Record(std::move(table));
}

// Of equal keys the last one stays.
void RecordBuilder::sortFields(size_t first) {
    auto fields = fields_.begin() + static_cast<std::ptrdiff_t>(first);
    std::ranges::stable_sort(fields, fields_.end(), {}, &Record::Field::key);
    // The stable sort keeps equal keys in written order, and unique run from the back keeps the
    // last of each. For a=1, b=2, a=3 the survivors a=3 and b=2 gather at the end, so the erase
    // cuts off the front.
    auto last = std::unique(std::make_reverse_iterator(fields_.end()), std::make_reverse_iterator(fields),
                            [](const auto& a, const auto& b) { return a.key == b.key; });
    fields_.erase(fields, last.base());
}
