#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

// Start, end and text events of an XML document, entities expanded. Attribute names come in lower case.
struct XmlHandler {
    std::function<void(const std::string& name, const std::map<std::string, std::string>& attributes)> start;
    std::function<void(const std::string& name)> end;
    std::function<void(const std::string& text)> text;
};

// Empty text on success, else what is wrong and where.
std::string parseXml(std::string_view document, const XmlHandler& handler);
