/*
 * Carries event records from the queue to the uploader, with the store as a refuge. Tracking only
 * adds to the queue; a flush joins the stored records to it and sends a copy, so records stay
 * queued until deleteEvents drops them. Once an upload has started, the uploader must call
 * endFlush, or no later flush begins.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventLogger.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventStorage.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogRequestHandle.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogTokenHandle.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

using namespace engine;

namespace kivlog {
namespace {

constexpr std::size_t kFullQueue = 20;
constexpr float kFlushSeconds = 60;

} // namespace

void KivEventLogger::_init() {
    Scheduler::getInstance()->schedule(
        this, "kivGoogleLogSchedulerName", [this](float) { postFlush(); }, Timing::every(kFlushSeconds));
}

void KivEventLogger::trackEvent(const std::string& name, const std::map<std::string, std::string>& properties) {
    track(KivLogEvent::makeEvent(name, properties));
}

void KivEventLogger::trackFirebaseEvent(const std::string& name, const Json::Object& properties) {
    track(KivLogEvent::makeEventFromFirebase(name, properties));
}

void KivEventLogger::track(KivLogEvent::Shared event) {
    _eventQueue.addEvent(std::move(event));
    // The queue can stay above the limit during an upload; the flushes posted meanwhile are turned
    // away by _prepareToFlush.
    if (_eventQueue.size() >= kFullQueue)
        postFlush();
    KivLogTokenHandle::updateToken();
}

void KivEventLogger::onResume() {
    KivLogTokenHandle::updateToken();
    _prepareToFlush();
}

void KivEventLogger::onPause() {
    if (_isFlushing || !_checkIsCanSend())
        return saveEventsToFile();
    _isFlushing = true;
    // Stores and reads without the worker, whose answer might come too late in a pause. The queue
    // is on disk before the upload starts.
    _flush(KivEventStorage::onPausePersistAndRead(_eventQueue.getNowEventList()));
}

void KivEventLogger::deleteEvents(const EventIds& ids) {
    // At once as well: a pause before the worker's answer would store them, or send them again.
    _eventQueue.clearEvents(ids);
    // Reading empties the store, so the records not named in the ids live on in the queue.
    KivEventStorage::readFromFile([this, ids](EventList stored) {
        _eventQueue.addEvent(std::move(stored));
        _eventQueue.clearEvents(ids);
    });
}

void KivEventLogger::saveEventsToFile() {
    KivEventStorage::persist(_eventQueue.exportAllEvents());
}

bool KivEventLogger::_checkIsCanSend() {
    return GorvanPlatform::isNetworkAvailable() && !KivLogTokenHandle::getToken().empty();
}

void KivEventLogger::postFlush() {
    // Tracking may happen on any thread, but _isFlushing belongs to the main thread.
    postToMainThread([this] { _prepareToFlush(); });
}

void KivEventLogger::_prepareToFlush() {
    if (_isFlushing)
        return;
    if (!_checkIsCanSend())
        return saveEventsToFile();
    // Set before the read, which ends later, so that no second flush starts in between.
    _isFlushing = true;
    KivEventStorage::readFromFile([this](EventList stored) { _flush(std::move(stored)); });
}

void KivEventLogger::_flush(EventList stored) {
    _eventQueue.addEvent(std::move(stored));
    const EventList batch = _eventQueue.getNowEventList();
    // Without an upload no reply will end the flush.
    if (batch.empty())
        return endFlush();
    KivLogRequestHandle::sendEvent(batch);
}

} // namespace kivlog
