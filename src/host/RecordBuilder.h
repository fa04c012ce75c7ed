#pragma once

#include <string_view>
#include <vector>

#include "host/Record.h"

// Puts together the tables of a text that is being read. All open tables share two stacks, so that each
// table takes exactly the memory it needs.
class RecordBuilder {
public:
    static constexpr size_t maxDepth = 128;

    bool open(); // false: too deep
    void item(Record value);
    void field(Record::Key key, Record value);
    Record close();

private:
    struct Open {
        size_t firstItem, firstField;
        double place = 0; // of the last item; nothings count too, and leave a gap
        bool sorted = true;
    };
    void sortFields(size_t first);

    std::vector<Open> open_;
    std::vector<Record> items_;
    std::vector<Record::Field> fields_;
};
