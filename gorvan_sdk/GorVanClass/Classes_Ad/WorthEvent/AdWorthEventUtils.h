#pragma once

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWESendingTime.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/FacebookQueue.h"

#include <map>
#include <memory>

namespace engine {
class Json;
}

namespace ad::event {

class AdWorthEvent;

/// Sends the conversions of "ad_worth_event.json" when their conditions hold. Without network a moment passes unused,
/// but for the day's first login. The file is read anew on each UTC day, and when a hot update has replaced it.
class AdWorthEventUtils : public gorvan::Singleton<AdWorthEventUtils> {
public:
    AdWorthEventUtils();
    ~AdWorthEventUtils();

    void sendEventsInTimePoint(AWESendingTime point);
    /// Once, when the SDK has started.
    void sendTotalWorthForEventByGame();
    void sendWithInterAdShouldShow() { sendEventsInTimePoint(AWESendingTime::interShouldShow); }
    void sendWithInterAdShow() { sendEventsInTimePoint(AWESendingTime::interShow); }

    // For conditions; false for a number that names no event.
    bool getEventResult(int number) const;
    bool getEventHasBeSent(int number) const;

    // For send platforms.
    void setFacebookEventIdxAndValue(int index, float value) { _facebook.add(index, value); }
    void setFacebookCustomEventIdxAndValue(const std::string& name, float value) { _facebook.add(name, value); }
    std::string getAdjustEventTokenWithName(const std::string& name) const;
    static void sendAdJustEvent(const std::string& token, float value);
    static void sendTiktokEvent(const std::string& name, float value);

private:
    void _init() override;
    void _addConfigUpdateListener();
    void _reinitializeEvent();
    void _releaseAll();
    void _read();
    void _initEvents(const engine::Json& entries);
    void _initAdJust();
    void _readAdJustConfigFromFile();
    void _scheduler();
    void tick();
    void tellOfFirstLogin();
    void _sendEvent(AWESendingTime point);

    std::map<int, std::unique_ptr<AdWorthEvent>> _events;
    FacebookQueue _facebook;
    std::map<std::string, std::string> _adjustTokens;
    gorvan::UtcDay _dayOfRead = gorvan::UtcDay::today();
    bool _hasStarted = false;
};

} // namespace ad::event
