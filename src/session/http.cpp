/*
 * Sends HTTP requests over non-blocking sockets and reads the replies piece by piece. async_query
 * builds the request text and gives a Query to a frame listener, which connects, sends and
 * receives a little each frame. The bytes go to a Reader, a state machine whose current step is a
 * member function, and finish() ends the query and calls back. get and post sit on top and turn a
 * status other than 200 into an error; get also goes through follow(), which starts a new query
 * for each redirect.
 */
#include "session/http.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>

#include "host/Socket.h"
#include "host/print.h"

namespace http {

namespace {

// Counted from the last byte sent or received, so a slow transfer may take longer as a whole.
constexpr double mostSilence = 30; // seconds without a byte
constexpr int mostRedirects = 5;
constexpr size_t bytesAFrame = 1 << 20;
constexpr size_t mostBytes = 64 << 20; // of a reply: no file of the game is so long

struct Url {
    std::string host, path;
    uint16_t port = 80;
};

bool isSpace(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}
bool isHostLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '.' || c == '-';
}

// The whole text must be digits of the base: an empty text, a sign, a space, "0x1f" or a value too
// big for size_t gives nothing.
std::optional<size_t> number(std::string_view digits, int base) {
    size_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, base);
    if (error != std::errc() || end != digits.data() + digits.size()) return {};
    return value;
}

std::optional<Url> parseUrl(std::string_view text) {
    constexpr std::string_view scheme = "http://";
    if (!text.starts_with(scheme)) return {};
    text = text.substr(scheme.size());
    Url url;
    // The host ends at the first other character. Unless that is ':' or '/', the url is refused
    // below.
    auto hostEnd = std::find_if_not(text.begin(), text.end(), isHostLetter);
    url.host.assign(text.begin(), hostEnd);
    text.remove_prefix(url.host.size());
    if (text.starts_with(':')) {
        // For ":8080/x" the slash is at 5, so four characters are taken. Without a slash the count
        // is huge and takes the rest; the check for '/' below then refuses the url.
        auto port = number(text.substr(1, text.find('/') - 1), 10);
        if (!port || *port < 1 || *port > 65535) return {};
        url.port = static_cast<uint16_t>(*port);
        text.remove_prefix(text.find('/') == text.npos ? text.size() : text.find('/'));
    }
    if (url.host.empty() || !text.starts_with('/')) return {};
    // Cut at the first white space, which would otherwise break up the request line.
    url.path.assign(text.begin(), std::find_if(text.begin(), text.end(), isSpace));
    return url;
}

std::string lower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return text;
}

// Takes the bytes of one reply as they come.
class Reader {
public:
    enum class State { more, done, failed };

    Reader(bool withBody) : withBody_(withBody) {}

    Response response;
    std::string error;

    // Bytes may be split anywhere. What the steps can't use yet stays in buffer_ for the next
    // push, and at_ marks how far they have read.
    State push(std::string_view bytes) {
        received_ += bytes.size();
        buffer_ += bytes;
        State state;
        size_t before;
        Step step;
        do { // until a step neither takes anything nor leads to another
            before = at_;
            step = step_;
            state = (this->*step)();
        } while (state == State::more && (at_ != before || step_ != step));
        buffer_.erase(0, at_);
        at_ = 0;
        // Or is going to be.
        if (std::max(received_, left_) > mostBytes) return fail("The reply is too long.");
        return state;
    }

    // The server has closed: the end of a body that told no length, too early for all others.
    State end() {
        if (step_ == &Reader::untilClose) return State::done;
        return fail("Connection closed.");
    }

private:
    using Step = State (Reader::*)();

    State fail(const char* message) {
        error = message;
        return State::failed;
    }
    // Nothing means that the line end hasn't come yet, and at_ stays for another try. An empty
    // line is a result of its own: it ends the headers.
    std::optional<std::string> line() {
        size_t end = buffer_.find("\r\n", at_);
        if (end == std::string::npos) return {};
        std::string text = buffer_.substr(at_, end - at_);
        at_ = end + 2;
        return text;
    }

    State status() {
        auto text = line();
        // Empty lines before the status line are passed over.
        if (!text || text->empty()) return State::more;
        // In "HTTP/1.1 404 Not Found" the spaces are at 8 and 12, which gives 404 and "Not Found".
        // A line without a reason phrase is refused.
        size_t code = text->find(' '), reason = text->find(' ', code + 1);
        if (code == 0 || code == text->npos || reason == text->npos || reason + 1 == text->size())
            return fail("Invalid response.");
        auto value = number(std::string_view(*text).substr(code + 1, reason - code - 1), 10);
        if (!value || *value > 999) return fail("Invalid response.");
        response.code = static_cast<int>(*value);
        response.errmsg = text->substr(reason + 1);
        step_ = &Reader::header;
        return State::more;
    }

    State header() {
        auto text = line();
        if (!text) return State::more;
        if (text->empty()) return body();
        size_t colon = text->find(':');
        // A line without a colon is skipped. When a name comes twice, the later value replaces the
        // earlier.
        if (colon == std::string::npos) return State::more;
        // If only blanks follow the colon, the search gives npos, and min() turns that into the
        // end of the text, so the value is empty. Trimming matters for the length, as number()
        // takes no spaces.
        std::string value = text->substr(std::min(text->find_first_not_of(" \t", colon + 1), text->size()));
        value.erase(value.find_last_not_of(" \t") + 1);
        response.headers[lower(text->substr(0, colon))] = std::move(value);
        return State::more;
    }

    // Picks how the end of the body is found: by chunks first, then by length, else by the closing
    // of the connection. Looking a header up with [] adds it empty if it is missing, and number()
    // gives nothing for an empty text. A length of 0 is done in the same push, as the loop there
    // runs sized() once more.
    State body() {
        if (!withBody_) return State::done;
        if (lower(response.headers["transfer-encoding"]) == "chunked") {
            step_ = &Reader::chunkSize;
        } else if (auto length = number(response.headers["content-length"], 10)) {
            left_ = *length;
            step_ = &Reader::sized;
        } else {
            step_ = &Reader::untilClose;
        }
        return State::more;
    }

    void take() {
        size_t size = std::min(left_, buffer_.size() - at_);
        response.content.append(buffer_, at_, size);
        at_ += size;
        left_ -= size;
    }
    State sized() {
        take();
        return left_ ? State::more : State::done;
    }
    // Never done by itself: it takes what is there, and end() completes the reply.
    State untilClose() {
        left_ = buffer_.size() - at_;
        take();
        return State::more;
    }

    State chunkSize() {
        auto text = line();
        if (!text) return State::more;
        // Whatever follows a ';' is ignored: "1a;x=y" is a chunk of 26 bytes.
        std::string digits = text->substr(0, text->find(';'));
        digits.erase(digits.find_last_not_of(" \t") + 1);
        auto size = number(digits, 16);
        if (!size) return fail("Invalid chunk size.");
        // The last chunk ends the reply. Lines after it aren't read, which does no harm as the
        // query then closes its socket.
        if (*size == 0) return State::done;
        left_ = *size;
        step_ = &Reader::chunk;
        return State::more;
    }
    State chunk() {
        take();
        // With 26 bytes left and 10 at hand, 16 remain and the step stays. At 0 the line end that
        // closes the chunk is due.
        if (left_ == 0) step_ = &Reader::chunkEnd;
        return State::more;
    }
    State chunkEnd() {
        auto text = line();
        if (!text) return State::more;
        if (!text->empty()) return fail("Invalid chunk.");
        step_ = &Reader::chunkSize;
        return State::more;
    }

    Step step_ = &Reader::status;
    std::string buffer_;
    size_t at_ = 0, left_ = 0, received_ = 0;
    bool withBody_;
};

// One request on its way; held by its own frame listener.
struct Query {
    Query(bool withBody, std::string message, OnResponse callback)
        : outgoing(std::move(message)), reader(withBody), onResponse(std::move(callback)) {}

    Socket socket;
    std::string outgoing;
    Reader reader;
    OnResponse onResponse;
    Timer frames;
    double lastByte = -1;
    bool connected = false;

    void frame(double time) {
        // The clock starts with the first frame, so -1 stands for no time yet.
        if (lastByte < 0) lastByte = time;
        if (!connected) return connect(time);
        if (!outgoing.empty()) send(time);
        // active() tells whether finish() has run. A failed send ends the query, and the later
        // steps must not call back a second time. Receiving doesn't wait for the request to be
        // sent in full, so an early reply is read too.
        if (frames.active()) receive(time);
        if (frames.active() && time - lastByte >= mostSilence) finish("Timed out.");
    }

    void connect(double time) {
        Io state = socket.connected();
        if (state == Io::ok) {
            connected = true;
            lastByte = time;
            send(time);
        } else if (state != Io::wouldBlock) {
            finish(socket.error());
        } else if (time - lastByte >= mostSilence) {
            finish("Timed out.");
        }
    }

    void send(double time) {
        size_t sent = 0;
        Io state = socket.send(outgoing, sent);
        // A send may take only a part. The rest stays in outgoing for the next frame.
        outgoing.erase(0, sent);
        if (sent) lastByte = time;
        if (state == Io::closed || state == Io::error) finish(socket.error());
    }

    void receive(double time) {
        std::string bytes;
        Io state = socket.receive(bytes, bytesAFrame);
        if (state == Io::wouldBlock) return;
        if (state == Io::error) return finish(socket.error());
        lastByte = time;
        // A close is a good end only for a body without a length. reader.error is empty when the
        // reply is complete, and finish() takes an empty error for success.
        auto read = state == Io::closed ? reader.end() : reader.push(bytes);
        if (read != Reader::State::more) finish(reader.error);
    }

    // Stops the frames and closes the socket before the callback, which may start another query,
    // as follow() does. After an error the response holds what had been read so far.
    void finish(const std::string& error) {
        frames.cancel();
        socket.close();
        onResponse(error, std::move(reader.response));
    }
};

std::string statusError(const Response& response) {
    // Other 2xx codes count as errors too.
    return response.code == 200 ? "" : fmt::format("{} {}", response.code, response.errmsg);
}

void follow(RtAgent& agent, const std::string& url, int redirects, OnData onData) {
    async_query(agent, url, "GET", {}, {},
                [&agent, redirects, onData](const std::string& error, Response response) {
                    if (!error.empty()) return onData(error, {});
                    auto location = response.headers.find("location");
                    if ((response.code != 301 && response.code != 302) || location == response.headers.end())
                        return onData(statusError(response), std::move(response.content));
                    if (!parseUrl(location->second)) return onData("Invalid url: " + location->second, {});
                    // `redirects` counts those already followed: five are, and the sixth is an
                    // error, so one get makes at most six requests.
                    if (redirects == mostRedirects) return onData("Too many redirects.", {});
                    follow(agent, location->second, redirects + 1, onData);
                });
}

} // namespace

void async_query(RtAgent& agent, const std::string& text, const std::string& method, Headers headers,
                 const std::string& data, OnResponse onResponse) {
    auto url = parseUrl(text);
    if (!url) throw std::invalid_argument("Invalid url: " + text);
    print("{} {}\n", method, text);
    // Replaces a Host that the caller gave, as the next line does with Content-Length when there
    // is data.
    headers["Host"] = url->host;
    if (!data.empty()) headers["Content-Length"] = std::to_string(data.size());
    std::string message = fmt::format("{} {} HTTP/1.1\r\n", method, url->path);
    for (auto& [name, value] : headers) message += fmt::format("{}: {}\r\n", name, value);
    message += "\r\n" + data;

    // For other methods the reply ends with its headers. A reply to HEAD may name a length though
    // no body follows, and waiting for it would end in a time-out.
    bool withBody = method == "GET" || method == "POST";
    auto query = std::make_shared<Query>(withBody, std::move(message), std::move(onResponse));
    query->socket.open(url->host, url->port);
    // The listener's copy of the pointer keeps the query alive after this function returns.
    query->frames = agent.everyFrame([query](double time, double) { query->frame(time); });
}

void get(RtAgent& agent, const std::string& url, OnData onData) {
    follow(agent, url, 0, std::move(onData));
}

// Follows no redirect: a 302 reaches onData as an error, along with the content of that reply.
void post(RtAgent& agent, const std::string& url, Headers headers, const std::string& data, OnData onData) {
    async_query(agent, url, "POST", std::move(headers), data,
                [onData = std::move(onData)](const std::string& error, Response response) {
                    onData(error.empty() ? statusError(response) : error, std::move(response.content));
                });
}

} // namespace http
