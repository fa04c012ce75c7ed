#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "host/RecordBuilder.h"
#include "host/TextCursor.h"

// What the readers of both text forms share.
class RecordReader {
public:
    Result<Record> read() {
        Record record;
        skipSpace();
        if (!value(record)) return failure(problem_);
        skipSpace();
        if (!cursor_.atEnd()) return failure("text after the end");
        return record;
    }

protected:
    explicit RecordReader(std::string_view text) : cursor_(text) {}
    ~RecordReader() = default;

    virtual void skipSpace() = 0;
    virtual bool value(Record& into) = 0; // false: `fail` has said why
    virtual bool quoted(std::string& into) = 0;

    bool text(Record& into) {
        std::string text;
        if (!quoted(text)) return false;
        into = std::move(text);
        return true;
    }
    bool fail(const char* problem) {
        problem_ = problem;
        return false;
    }

    TextCursor cursor_;
    RecordBuilder builder_;

private:
    Result<Record> failure(const char* what) const { return Result<Record>::failure(cursor_.failure(what)); }
    const char* problem_ = "";
};
