#pragma once

#include <functional>
#include <map>
#include <string>

#include "host/RtAgent.h"

// Plain HTTP/1.1, without blocking. URLs are "http://host[:port]/path"; another form throws at the call, and
// every other failure reaches the callback. Ends with the agent.
namespace http {

struct Response {
    int code = 0;
    std::string errmsg; // the reason phrase
    std::string content;
    std::map<std::string, std::string> headers; // names in lower case
};
using Headers = std::map<std::string, std::string>;
using OnResponse = std::function<void(const std::string& error, Response response)>;
using OnData = std::function<void(const std::string& error, std::string content)>;

void async_query(RtAgent& agent, const std::string& url, const std::string& method, Headers headers,
                 const std::string& data, OnResponse onResponse);

// The content of a good reply. Another reply is an error such as "404 Not Found"; `get` follows redirects.
void get(RtAgent& agent, const std::string& url, OnData onData);
void post(RtAgent& agent, const std::string& url, Headers headers, const std::string& data, OnData onData);

} // namespace http
