#pragma once

#include <functional>
#include <memory>
#include <string>

namespace kivprotocol {

using AdCallback = std::function<void()>;

/// The bridge from scenes to the host's ads; callbacks must run on the main thread. This base is the built-in one: it
/// has no video, shows nothing and never calls back.
class KivAdImpl {
public:
    virtual ~KivAdImpl() = default;

    virtual void show(const std::string& /*placement*/, const AdCallback& /*onClosed*/) {}
    virtual bool hasVideo(const std::string& /*placement*/) { return false; }
    virtual void showVideo(const std::string& /*placement*/, const AdCallback& /*onRewarded*/,
                           const AdCallback& /*onNotRewarded*/) {}
    virtual void cancelShowCallback() {}
};

/// Where scenes and scripts ask for interstitials and rewarded videos.
class KivAd {
public:
    static KivAd* getInstance();

    void setKivAdImpl(std::shared_ptr<KivAdImpl> impl) { _impl = std::move(impl); }

    void show(const std::string& placement, const AdCallback& onClosed);
    bool hasVideo(const std::string& placement);
    /// Without any implementation `onNotRewarded` runs at once.
    void showVideo(const std::string& placement, const AdCallback& onRewarded, const AdCallback& onNotRewarded);
    void cancelShowCallback();

private:
    std::shared_ptr<KivAdImpl> _impl = std::make_shared<KivAdImpl>();
};

} // namespace kivprotocol
