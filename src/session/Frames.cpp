/*
 * Turns records into length-prefixed JSON frames and back, and masks secret fields for printing. A
 * reader collects bytes with push(), and next() is then called until it returns false, since one
 * push can complete several frames.
 */
#include "session/Frames.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

bool isSecret(std::string_view name) {
    static constexpr std::array secrets{"password", "sid", "session", "phoneNumber", "code"};
    return std::find(secrets.begin(), secrets.end(), name) != secrets.end();
}

size_t lengthAt(const std::string& bytes, size_t at) {
    size_t length = 0;
    // The highest byte comes first into the sum: 2, 1, 0, 0 gives 258. Without the cast a byte
    // above 127 could be sign-extended and spoil the length.
    for (int i = 3; i >= 0; --i) length = length << 8 | static_cast<uint8_t>(bytes[at + i]);
    return length;
}

} // namespace

std::string packFrame(const Record& message) {
    std::string text = writeJson(message);
    std::string frame;
    frame.reserve(4 + text.size());
    for (size_t i = 0, length = text.size(); i < 4; ++i, length >>= 8)
        frame += static_cast<char>(length & 0xff);
    return frame += text;
}

Record withoutSecrets(const Record& value) {
    if (!value.isTable()) return value;
    Record copy = value;
    // List items have no names to check, but tables among them can hold secret fields. Positions
    // count from 1, hence i + 1.
    for (size_t i = 0; i < value.size(); ++i)
        if (value.items()[i].isTable())
            copy.set(static_cast<double>(i + 1), withoutSecrets(value.items()[i]));
    for (auto& field : value.fields()) {
        if (isSecret(field.name()))
            copy.setKey(field.key, "***");
        else if (field.value.isTable())
            copy.setKey(field.key, withoutSecrets(field.value));
    }
    return copy;
}

std::string logText(const Record& message) {
    return writeJson(withoutSecrets(message));
}

void FrameReader::push(std::string_view bytes) {
    // next() only moves start_ forward; the bytes it has passed are removed here, once for each
    // push.
    buffer_.erase(0, start_);
    start_ = 0;
    buffer_ += bytes;
}

bool FrameReader::next(Record& message, std::string& error) {
    error.clear();
    if (size() <= 4) return false;
    size_t length = lengthAt(buffer_, start_);
    // Compared before 4 is added, so a huge length can't overflow the sums below. With the default
    // limit the longest text is 1048572 bytes.
    if (length > most_ - 4) {
        // It could never be complete, and nothing behind it can be found.
        buffer_.clear();
        start_ = 0;
        error = "Buffer size exceeded.";
        return true;
    }
    if (size() < 4 + length) return false;
    auto read = readJson(std::string_view(buffer_).substr(start_ + 4, length));
    // Moved on before the result is looked at, so a text that can't be read is dropped and the
    // next frame can still be found.
    start_ += 4 + length;
    if (!read)
        error = read.error();
    else if (!read->isTable())
        error = "Not an object.";
    else
        message = std::move(*read);
    return true;
}
