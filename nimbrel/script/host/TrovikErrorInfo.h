#pragma once

#include <string>

/// What went wrong in one step of a script. A failing step writes it, yields 0, false or nothing, and the tree goes on.
struct TrovikErrorInfo {
    enum Type { None = 0, FoundByAgent = 1, FoundByHost = 2 };

    Type errorType = None;
    std::string errorDes;

    static TrovikErrorInfo ofAgent(std::string text) { return {FoundByAgent, std::move(text)}; }
    static TrovikErrorInfo ofHost(std::string text) { return {FoundByHost, std::move(text)}; }
};
