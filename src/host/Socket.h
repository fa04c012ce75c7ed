#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

enum class Io { ok, wouldBlock, closed, error };

// A non-blocking IPv4 TCP connection, polled once a frame by whoever holds it.
class Socket {
public:
    Socket() = default;
    explicit Socket(int handle);
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;
    ~Socket();

    // Names are resolved off the main thread: `open` returns at once, `connected` turns ok or error later.
    void open(const std::string& host, uint16_t port);
    Io connected();

    // Appends what has arrived; what came before the end of the stream is delivered before `closed`.
    Io receive(std::string& into, size_t most = 1 << 16);
    // Sends what the system takes now; `sent` is the number of bytes taken.
    Io send(std::string_view bytes, size_t& sent);
    void close();
    bool isOpen() const { return handle_ >= 0 || resolving_ != nullptr; }
    const std::string& error() const { return error_; }

private:
    struct Resolving;
    void connect(uint32_t address, uint16_t port); // in network order
    Io fail(int code);

    std::shared_ptr<Resolving> resolving_;
    int handle_ = -1;
    int untold_ = 0; // the error that came right behind the last bytes
    std::string error_;
};

// The listening side, for the game server on this machine.
class ServerSocket {
public:
    // Port 0 lets the system choose; only this machine can reach it unless `everywhere`.
    explicit ServerSocket(uint16_t port, bool everywhere = false);
    ~ServerSocket();
    ServerSocket(const ServerSocket&) = delete;
    ServerSocket& operator=(const ServerSocket&) = delete;

    bool accept(Socket& into); // false: nobody waits
    uint16_t port() const { return port_; }
    bool isOpen() const { return handle_ >= 0; }
    const std::string& error() const { return error_; }

private:
    int handle_ = -1;
    uint16_t port_ = 0;
    std::string error_;
};
