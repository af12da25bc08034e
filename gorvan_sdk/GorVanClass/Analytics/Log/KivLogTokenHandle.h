#pragma once

#include <string>

namespace kivlog {

/// Fetches the token that uploads need, and a new one when it is due. The token server enciphers it for the private
/// key that the settings name. Any thread.
class KivLogTokenHandle {
public:
    /// Reads the settings and asks for the first token. While one that an upload needs is empty, none is asked for.
    static void initInSingleThread();

    /// Drops an expired token; from its refresh time on asks for the next, one request at a time.
    static void updateToken();
    /// After `updateToken`; empty without one.
    static std::string getToken();
};

} // namespace kivlog
