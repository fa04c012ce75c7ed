#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "host/Record.h"

// A message on the wire, in both directions: the length of the text in four bytes, the lowest first, then the
// JSON text of one object.
std::string packFrame(const Record& message);

// Without the values of passwords, session ids and telephone numbers: what may be printed.
Record withoutSecrets(const Record& message);
std::string logText(const Record& message); // the same as text

// Cuts what arrives into messages.
class FrameReader {
public:
    static constexpr size_t mostBytes = 1 << 20; // of one frame with its length
    explicit FrameReader(size_t most = mostBytes) : most_(most) {}

    void push(std::string_view bytes);

    // Takes the first message out; false when none is complete. What isn't a message is taken out as well and
    // leaves the reason in `error`.
    bool next(Record& message, std::string& error);
    size_t size() const { return buffer_.size() - start_; } // of what hasn't been taken out

private:
    std::string buffer_;
    size_t most_, start_ = 0;
};
