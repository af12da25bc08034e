#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventStorage.h"

#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "runtimes/store/MMKV.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace kivlog {
namespace {

constexpr const char* kEventsKey = "KivGoogleLogEventsV2";
constexpr std::size_t kMostEvents = 400;

using Entries = std::vector<std::string>;

/// Held while the entries change: the pause does not go through the worker.
std::mutex entriesMutex;

/// What is stored, or would be if the disk had room. After a failed write nothing is lost while the app runs, and
/// nothing that was taken out comes back; the next write makes up for it.
Entries& storedEntries() {
    // Never destroyed: a worker may still store events while the process ends.
    static auto* entries = [] {
        auto* lastRun = new Entries;
        KivEventStorage::store().getVector(kEventsKey, *lastRun);
        return lastRun;
    }();
    return *entries;
}

void writeEntries() {
    if (storedEntries().empty())
        KivEventStorage::store().removeValueForKey(kEventsKey);
    else
        KivEventStorage::store().set(kEventsKey, storedEntries());
}

EventList _parseEventStringToList(const Entries& entries) {
    EventList events;
    std::ranges::transform(entries, std::back_inserter(events), KivLogEvent::makeEventFromString);
    return events;
}

void _discardOldEvents(Entries& entries) {
    if (entries.size() > kMostEvents)
        entries.erase(entries.begin(), entries.end() - kMostEvents);
}

/// Gives the other entries that are still stored afterwards.
Entries _persist(const EventList& events) {
    // A record that was read back may be written differently, so only its id tells which one it is.
    EventIds added;
    Entries entries;
    for (const auto& event : events)
        if (added.insert(event->id()).second)
            entries.push_back(event->toString());

    const std::lock_guard lock(entriesMutex);
    // A pause leaves records both queued and stored. Were both kept, each pause in an outage would double them.
    const auto isAdded = [&](const std::string& entry) { return added.contains(KivLogEvent::idOf(entry)); };
    std::ranges::remove_copy_if(storedEntries(), std::back_inserter(entries), isAdded);
    // A failed batch may come back after younger records were stored, and must not push those out.
    std::ranges::stable_sort(entries, {}, KivLogEvent::idOf);
    _discardOldEvents(entries);
    storedEntries() = entries;
    writeEntries();
    std::erase_if(entries, isAdded);
    return entries;
}

EventList _readFile() {
    const std::lock_guard lock(entriesMutex);
    const Entries entries = std::exchange(storedEntries(), {});
    writeEntries();
    return _parseEventStringToList(entries);
}

} // namespace

MMKV& KivEventStorage::store() {
    static MMKV* opened = MMKV::mmkvWithID("kiv.gorvan.log", FileUtils::getInstance()->getWritablePath());
    return *opened;
}

void KivEventStorage::persist(EventList events) {
    if (!events.empty())
        TaskPool::getInstance()->enqueue(TaskPool::Kind::Other, [events = std::move(events)] { _persist(events); });
}

void KivEventStorage::readFromFile(std::function<void(EventList)> completion) {
    const auto events = std::make_shared<EventList>();
    TaskPool::getInstance()->enqueue(
        TaskPool::Kind::Other, [events] { *events = _readFile(); },
        [events, completion = std::move(completion)] { completion(std::move(*events)); });
}

EventList KivEventStorage::onPausePersistAndRead(const EventList& events) {
    return _parseEventStringToList(_persist(events));
}

} // namespace kivlog
