/*
 * Keeps named texts in memory and brings them to a file in the background. The setters turn their
 * value into text and end in State::set, which adds the change to a journal, updates the memory
 * copy and plans a write some seconds ahead; State::write then stores a snapshot and empties the
 * journal. Getters go through State::current, which reads file and journal at the first access
 * after open or reload. mutex guards the state, and fileMutex, taken first, keeps write, open,
 * release and takeBack apart.
 */
#include "engine/files/Settings.h"

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Worker.h"
#include "engine/files/FileUtils.h"
#include "engine/files/KeyValueJournal.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

namespace engine {
namespace {

using Text = std::shared_ptr<const std::string>;

/// The file grows with the days of play, and a level sets dozens of values.
constexpr double kGatherSeconds = 10;
constexpr double kRetrySeconds = 1;

// The start value, 1 for "true" and 0 for other text, is what remains if readNumber stores
// nothing, so a stored bool reads as 1 or 0.
double toNumber(const std::string& text) {
    double number = text == "true";
    readNumber(text, number);
    return number;
}

} // namespace

struct Settings::State {
    std::mutex fileMutex; ///< Taken before `mutex`, and held while the file is written.
    std::mutex mutex;
    std::string folder;
    /// Where the file may not be replaced, sets stay in memory: even in the journal, they would replace the unread
    /// values at the next start.
    keyValueFile::Contents contents;
    KeyValueJournal journal; ///< What a kill would lose while the file waits for the disk.
    // True at first, so that current reads no file until forget has set it to false for a known
    // folder.
    bool loaded = true;
    bool dirty = false;
    bool fileIsBeingReplaced = false;
    /// Its text. Where nobody replaces it after all, the memory copy still holds what the disk had no room for.
    std::string releasedFile;
    bool lastWriteFailed = false;
    bool writeIsPlanned = false;
    bool exiting = false;
    /// One thread waits for its time, the other writes when asked.
    Worker writer{2};

    std::string path() const { return folder + '/' + kFileName; }
    bool ownsFile() const { return contents.mayBeReplaced && !fileIsBeingReplaced; }

    // Needs mutex held. Entries that an earlier run left in the journal are laid over the file's
    // values and make the copy dirty, so that the file gets them too.
    keyValueFile::Entries& current() {
        if (!std::exchange(loaded, true)) {
            contents = keyValueFile::read(path());
            journal.replayOnto(contents);
            if (!journal.isEmpty())
                markDirty();
        }
        return contents.entries;
    }

    // The shared pointer keeps the text alive after the lock is gone, even if another thread
    // replaces the value.
    Text get(const std::string& key) {
        const std::lock_guard lock(mutex);
        const auto& entries = current();
        const auto found = entries.find(key);
        return found == entries.end() ? nullptr : found->second;
    }

    bool holds(const std::string& key, const Text& text) {
        const auto& entries = current();
        const auto found = entries.find(key);
        return found == entries.end() ? !text : text && *text == *found->second;
    }

    /// A null text removes the key.
    void set(std::vector<std::pair<std::string, Text>> changes) {
        std::unique_lock lock(mutex);
        // Sets that change nothing cost neither a journal entry nor a write.
        std::erase_if(changes, [this](const auto& change) { return holds(change.first, change.second); });
        if (changes.empty())
            return;
        if (ownsFile()) {
            // Must come before the loop below, which moves the texts away. A write posted here has
            // to wait for mutex, so it sees the new values.
            std::vector<KeyValueJournal::Change> records;
            for (const auto& [key, text] : changes)
                records.push_back({key, text.get()});
            if (!journal.append(records))
                writeSoon(); // Nothing else would outlive a kill.
        }
        for (auto& [key, text] : changes)
            if (text)
                contents.entries[key] = std::move(text);
            else
                contents.entries.erase(key);
        markDirty();
        // Once exiting is set, planWrite plans nothing, so this thread writes by itself. It must
        // let go of mutex first, because write takes fileMutex before it.
        const bool writerIsGone = exiting;
        lock.unlock();
        if (writerIsGone)
            write();
    }

    void markDirty() {
        dirty = true;
        planWrite(kGatherSeconds);
    }

    void writeSoon() {
        writer.post([this] { write(); });
    }

    // Needs mutex held. A plan that is already waiting stands, even if it is due later than the
    // new one. The exchange comes last, so that the flag rises only when a job is posted.
    void planWrite(double secondsFromNow) {
        if (folder.empty() || exiting || !ownsFile() || std::exchange(writeIsPlanned, true))
            return;
        writer.post([this, secondsFromNow] {
            Worker::sleep(secondsFromNow);
            {
                const std::lock_guard lock(mutex);
                // Cleared before the write, so that a failed one can plan its retry.
                writeIsPlanned = false;
            }
            write();
        });
    }

    bool write() {
        const std::lock_guard fileLock(fileMutex);
        std::unique_lock lock(mutex);
        if (!fileIsBeingReplaced)
            current(); // The last run's journal may hold what the file lacks.
        if (!ownsFile())
            return false;
        if (!dirty || folder.empty())
            return true;
        // Cleared before the unlock: a set that arrives during the slow write makes it true again,
        // which keeps the journal from being cleared below.
        dirty = false;
        const bool mayWrite = journal.catchUp();
        const auto snapshot = contents;
        const auto target = path();
        lock.unlock();
        const bool written = mayWrite && keyValueFile::write(target, snapshot);
        lock.lock();
        if (written)
            contents.isDamaged = false;
        else
            dirty = true;
        if (!dirty)
            journal.clear();
        // True only for the first failure in a row, so the log gets one line and not one for each
        // retry.
        const bool failsAnew = !std::exchange(lastWriteFailed, !written) && !written;
        if (!written)
            planWrite(kRetrySeconds);
        lock.unlock();
        if (failsAnew)
            log::error("Cannot save %s; is the disk full? Trying again every second", target.c_str());
        return written;
    }

    void writeAtExit() {
        {
            const std::lock_guard lock(mutex);
            exiting = true;
        }
        write();
    }

    void open(const std::string& newFolder) {
        const std::scoped_lock lock(fileMutex, mutex);
        folder = newFolder;
        fileIsBeingReplaced = false;
        forget();
    }

    void release(bool isWritten) {
        const std::scoped_lock lock(fileMutex, mutex);
        fileIsBeingReplaced = true;
        // takeBack compares this with the file to tell whether it was replaced. After a failed
        // write the journal stays, as it holds what the file lacks.
        releasedFile = FileUtils::getInstance()->readText(path());
        if (isWritten)
            journal.clear();
    }

    void takeBack() {
        const std::scoped_lock lock(fileMutex, mutex);
        // Cleared first, as planWrite does nothing while the file counts as being replaced.
        const bool wasReleased = std::exchange(fileIsBeingReplaced, false);
        if (wasReleased && FileUtils::getInstance()->readText(path()) == releasedFile) {
            if (dirty)
                planWrite(kRetrySeconds);
            return;
        }
        forget();
        // Otherwise the next access would replay the old changes onto the new file.
        journal.clear();
    }

    // Without a folder, memory is the only copy and is kept.
    void forget() {
        if (folder.empty())
            return;
        loaded = dirty = false;
        journal.open(path());
    }
};

Settings::Settings() : _state(std::make_unique<State>()) {}

Settings* Settings::getInstance() {
    // Never destroyed, so the exit handler can still use it.
    static auto* instance = new Settings;
    return instance;
}

void Settings::open(const std::string& folder) {
    // Pending values go to the old folder before the state turns to the new one.
    flushAndWait();
    FileUtils::getInstance()->createFolder(folder);
    _state->open(folder);

    static std::once_flag started;
    std::call_once(started, [] { std::atexit([] { getInstance()->_state->writeAtExit(); }); });
}

std::string Settings::folder() const {
    const std::lock_guard lock(_state->mutex);
    return _state->folder;
}

bool Settings::lostValues() const {
    const std::lock_guard lock(_state->mutex);
    // Loads the file if need be, since lostValues comes from the read.
    _state->current();
    return _state->contents.lostValues;
}

bool Settings::getBool(const std::string& key, bool fallback) const {
    return getDouble(key, fallback) != 0;
}

int Settings::getInt(const std::string& key, int fallback) const {
    using Limits = std::numeric_limits<int>;
    const double number = getDouble(key, fallback);
    // NaN gives 0, 2.9 gives 2 and 3e9 gives 2147483647; without the clamp, the cast of the last
    // would be undefined.
    return std::isnan(number) ? 0 : static_cast<int>(std::clamp<double>(number, Limits::min(), Limits::max()));
}

float Settings::getFloat(const std::string& key, float fallback) const {
    return static_cast<float>(getDouble(key, fallback));
}

double Settings::getDouble(const std::string& key, double fallback) const {
    const auto text = _state->get(key);
    return text ? toNumber(*text) : fallback;
}

std::string Settings::getString(const std::string& key, const std::string& fallback) const {
    const auto text = _state->get(key);
    return text ? *text : fallback;
}

bool Settings::contains(const std::string& key) const {
    return _state->get(key) != nullptr;
}

void Settings::setBool(const std::string& key, bool value) {
    setString(key, toText(value));
}
void Settings::setInt(const std::string& key, int value) {
    setString(key, toText(value));
}
void Settings::setFloat(const std::string& key, float value) {
    setString(key, toText(value));
}
void Settings::setDouble(const std::string& key, double value) {
    setString(key, toText(value));
}

void Settings::setString(const std::string& key, const std::string& value) {
    _state->set({{key, std::make_shared<const std::string>(value)}});
}

void Settings::remove(const std::string& key) {
    _state->set({{key, nullptr}});
}

std::string Settings::toText(bool value) {
    return value ? "true" : "false";
}
std::string Settings::toText(int value) {
    return std::to_string(value);
}
std::string Settings::toText(float value) {
    // Widened first, so 0.1f is stored as 0.10000000149011612, which narrows back to the same
    // float.
    return toText(double{value});
}
/// The shortest text that reads back as the same number.
std::string Settings::toText(double value) {
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

void Settings::setTogether(std::vector<Change> changes) {
    std::vector<std::pair<std::string, Text>> texts;
    for (auto& [key, text] : changes)
        texts.emplace_back(std::move(key), std::make_shared<const std::string>(std::move(text)));
    // One call, hence one journal append for the whole group.
    _state->set(std::move(texts));
}

void Settings::flush() {
    _state->writeSoon();
}

bool Settings::flushAndWait() {
    return _state->write();
}

void Settings::prepareReload() {
    // The write ends before release marks the file, and its result decides whether the journal is
    // cleared.
    _state->release(flushAndWait());
}

void Settings::reload() {
    _state->takeBack();
}

} // namespace engine
