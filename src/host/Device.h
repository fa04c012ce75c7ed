#pragma once

#include <array>
#include <string>

// What the game asks of the system it runs on.
namespace device {
inline constexpr const char* osName = "win32"; // every desktop build
std::string name();
std::string locale();
std::array<int, 6> localTime(); // year, month 1..12, day, hour, minute, second
double clock();                 // seconds, those in which the system sleeps too
double processAge();            // seconds since the system started this process
} // namespace device

// Services that a phone's host application may offer. On the desktop none is there, and asking does nothing.
class Analytics {
public:
    virtual ~Analytics() = default;
    virtual void event(const std::string& category, const std::string& action, const std::string& label,
                       double value) = 0;
    virtual void screen(const std::string& name) = 0;
    virtual void user(const std::string& id, const std::string& category, const std::string& action) = 0;
};
