#include "host/Xml.h"

#include <expat.h>
#include <fmt/format.h>

#include <algorithm>
#include <exception>
#include <memory>
#include <utility>

namespace {

struct Parsing {
    const XmlHandler& handler;
    XML_Parser parser;
    std::string text = {};
    std::exception_ptr thrown = {}; // cannot pass through the parser, which is written in C

    // Text may come in pieces; it is handed on whole.
    void flush() {
        if (std::string whole = std::exchange(text, {}); !whole.empty() && handler.text) handler.text(whole);
    }

    template <class F>
    static void guard(void* user, F&& callback) {
        auto& self = *static_cast<Parsing*>(user);
        try {
            if (!self.thrown) callback(self);
        } catch (...) {
            self.thrown = std::current_exception();
            XML_StopParser(self.parser, XML_FALSE);
        }
    }
};

void onStart(void* user, const char* name, const char** pairs) {
    Parsing::guard(user, [&](Parsing& self) {
        self.flush();
        std::map<std::string, std::string> attributes;
        for (; *pairs; pairs += 2) {
            std::string key = *pairs;
            std::transform(key.begin(), key.end(), key.begin(),
                           [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
            attributes[key] = pairs[1];
        }
        if (self.handler.start) self.handler.start(name, attributes);
    });
}

void onEnd(void* user, const char* name) {
    Parsing::guard(user, [&](Parsing& self) {
        self.flush();
        if (self.handler.end) self.handler.end(name);
    });
}

void onText(void* user, const char* text, int length) {
    Parsing::guard(user, [&](Parsing& self) { self.text.append(text, static_cast<size_t>(length)); });
}

} // namespace

std::string parseXml(std::string_view document, const XmlHandler& handler) {
    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser(XML_ParserCreate(nullptr),
                                                                        XML_ParserFree);
    Parsing parsing{handler, parser.get()};
    XML_SetUserData(parser.get(), &parsing);
    XML_SetElementHandler(parser.get(), onStart, onEnd);
    XML_SetCharacterDataHandler(parser.get(), onText);
    if (document.size() > (64 << 20)) return "too long";
    auto status = XML_Parse(parser.get(), document.data(), static_cast<int>(document.size()), XML_TRUE);
    if (parsing.thrown) std::rethrow_exception(parsing.thrown);
    if (status == XML_STATUS_OK) return {};
    return fmt::format("line {}: {}", XML_GetCurrentLineNumber(parser.get()),
                       XML_ErrorString(XML_GetErrorCode(parser.get())));
}
