#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <utility>

namespace {

constexpr std::size_t kMaxDialogButtons = 3;

/// The player did not ask for this pause, so no ad greets them when they come back.
void leaveForStore() {
    ad::AdConditionGameResume::shared()->pauseBySDK();
}

} // namespace

template <class Callback>
Callback GorvanPlatform::exchange(Callback& slot, Callback next) {
    const std::lock_guard lock(_mutex);
    return std::exchange(slot, std::move(next));
}

void GorvanPlatform::showDialog(const std::string& title, const std::string& message,
                                const std::vector<std::string>& buttons, DialogCallback callback) {
    QZASSERT(buttons.size() <= kMaxDialogButtons, "原生弹窗框按钮数量不能超过3个");
    // The answer may come before the call returns, so the callback has to be waiting already.
    DialogCallback earlier = exchange(_dialogSlot, std::move(callback));
    if (!kJava.run("showDialog", title, message, buttons))
        exchange(_dialogSlot, std::move(earlier));
}

void GorvanPlatform::loadSnapshot(const std::string& name, LoadCallback callback) {
    exchange(_loadSlot, std::move(callback));
    kJava.run("loadDefaultSnapshot", name);
}

void GorvanPlatform::saveSnapshot(bool force, const std::string& name, const std::string& description,
                                  std::int64_t progress, const std::string& data, std::int64_t lastSyncTime,
                                  std::int64_t playedMilliseconds, SaveCallback callback) {
    exchange(_saveSlot, std::move(callback));
    kJava.run(force ? "forceSaveSnapshot" : "saveSnapshot", name, description, progress, lastSyncTime,
              playedMilliseconds, engine::toBytes(data));
}

void GorvanPlatform::checkGameServiceLoginStatus(LoginCallback callback) {
    exchange(_loginSlot, std::move(callback));
    kJava.run("checkGameServiceLoginStatus");
}

void GorvanPlatform::tryGameServiceLogin(LoginCallback callback) {
    exchange(_loginSlot, std::move(callback));
    kJava.run("tryGameServiceLogin");
}

void GorvanPlatform::dialogCallback(int button) {
    if (const auto callback = exchange(_dialogSlot))
        callback(button);
}

void GorvanPlatform::saveSnapshotCallback(const GorvanSDK::SaveSnapshotResult& result) {
    if (const auto callback = exchange(_saveSlot))
        callback(result);
}

void GorvanPlatform::loadSnapshotCallback(const GorvanSDK::LoadSnapshotResult& result) {
    if (const auto callback = exchange(_loadSlot))
        callback(result);
}

void GorvanPlatform::gameServiceLoginCallback(const GorvanSDK::ThirdPartyLogInResult& result) {
    if (const auto callback = exchange(_loginSlot))
        callback(result);
}

void GorvanPlatform::showMarket(const std::string& packageName) {
    leaveForStore();
    kJava.run(__func__, packageName);
}

void GorvanPlatform::showMarketForGorvan(const std::string& packageName) {
    leaveForStore();
    kJava.run(__func__, packageName);
}

void GorvanPlatform::showSelfMarket() {
    leaveForStore();
    kJava.run(__func__);
}

void GorvanPlatform::convertOldKVData() {
    engine::Settings::getInstance();
    kJava.run("convertOldKVData");
}
