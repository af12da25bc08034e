#pragma once

#include <memory>

namespace standin {

/// Puts the stand-in server on a free port of the loopback address for as long as it lives; `Server::address` and
/// `settings` then name that port. Delays are real time here, and a request line above 8192 bytes gets 414.
class Socket {
public:
    /// Throws when there is no port to be had.
    Socket();
    ~Socket();

private:
    struct Listener;

    std::unique_ptr<Listener> _listener;
};

} // namespace standin
