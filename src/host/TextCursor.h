/*
 * A cursor made of three pointers into borrowed text, which must outlive both the cursor and the
 * views it hands out. Reading single characters checks for the end first, and the searches for
 * words and marks work on rest().
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

// Walks over a text that may end anywhere: behind the end it reads zeros.
class TextCursor {
public:
    using Set = std::array<bool, 256>;
    // The cast to unsigned char keeps bytes from 0x80 up from giving a negative index where char
    // is signed.
    static constexpr Set set(std::string_view characters) {
        Set result{};
        for (char c : characters) result[static_cast<unsigned char>(c)] = true;
        return result;
    }

    explicit TextCursor(std::string_view text)
        : start_(text.data()), at_(start_), end_(start_ + text.size()) {}

    bool atEnd() const { return at_ == end_; }
    char peek() const { return at_ == end_ ? '\0' : *at_; }
    char next() { return at_ == end_ ? '\0' : *at_++; }
    // The increment comes last, so the cursor moves only on a match.
    bool take(char c) { return at_ != end_ && *at_ == c && ++at_; }
    bool take(std::string_view word) {
        bool found = rest().starts_with(word);
        if (found) at_ += word.size();
        return found;
    }
    std::string_view takeWhile(const Set& wanted) {
        const char* from = at_;
        while (at_ != end_ && wanted[static_cast<unsigned char>(*at_)]) ++at_;
        return {from, static_cast<size_t>(at_ - from)};
    }
    // Without the mark the cursor goes to the end, so a loop that runs until atEnd() still stops.
    void skipPast(std::string_view mark) {
        size_t found = rest().find(mark);
        at_ = found == std::string_view::npos ? end_ : at_ + found + mark.size();
    }
    std::string_view rest() const { return {at_, static_cast<size_t>(end_ - at_)}; }

    bool takeNumber(double& number); // false: none stands here

    std::string failure(std::string_view what) const; // names the line

private:
    const char *start_, *at_, *end_;
};
