#pragma once

#include <map>
#include <string>

/// What a scene wants preloaded: file name to kind.
using ResourceRecord = std::map<std::string, std::string>;

namespace ResourceKind {
inline constexpr const char* kMusic = "BackgroundMusic";
inline constexpr const char* kEffect = "Effect";
inline constexpr const char* kSheet = "plist";
inline constexpr const char* kTexture = "Texture";
} // namespace ResourceKind

/// Hears how far the preloading has come.
class AsyncProcessProtocol {
public:
    /// One more load has finished; `percent` runs up to 100.
    virtual void updateTimerProcess(const char* text, float percent) = 0;
    virtual void onProcessFinished(ResourceRecord* record) = 0;
    virtual void onComplete() = 0;
    virtual void updateNumOfCurrTotal(int /*current*/, int /*total*/) {}

protected:
    ~AsyncProcessProtocol() = default;
};
