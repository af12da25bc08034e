#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

/// The process-wide store of small values. Thread-safe; a set outlives a kill at once, but never waits for the
/// disk: the file gets it some seconds later, in the background. A value set as one type reads sensibly as another.
class Settings {
public:
    static constexpr const char* kFileName = "VexelPrefsFile.xml";

    static Settings* getInstance();

    /// Names the folder of the store's file. Until the host has done so, values live in memory only.
    void open(const std::string& folder);
    std::string folder() const;
    /// Whether the file was found damaged, emptied or missing, so that values may have fallen back to older ones or
    /// none.
    bool lostValues() const;

    bool getBool(const std::string& key, bool fallback = false) const;
    int getInt(const std::string& key, int fallback = 0) const;
    float getFloat(const std::string& key, float fallback = 0) const;
    double getDouble(const std::string& key, double fallback = 0) const;
    std::string getString(const std::string& key, const std::string& fallback = {}) const;
    bool contains(const std::string& key) const;

    void setBool(const std::string& key, bool value);
    void setInt(const std::string& key, int value);
    void setFloat(const std::string& key, float value);
    void setDouble(const std::string& key, double value);
    void setString(const std::string& key, const std::string& value);
    void remove(const std::string& key);

    /// A value in its stored form.
    struct Change {
        std::string key;
        std::string text;
    };
    static std::string toText(bool value);
    static std::string toText(int value);
    static std::string toText(float value);
    static std::string toText(double value);
    static std::string toText(std::string value) { return value; }
    /// For values that only make sense side by side: a kill keeps all of them or none.
    void setTogether(std::vector<Change> changes);

    /// Has the file written now, and does not wait for it.
    void flush();
    /// Returns when the file on the disk holds every set so far; false when it could not be written. Takes
    /// milliseconds: for leaving the app, and for whoever is about to read the file itself.
    bool flushAndWait();
    /// For whoever replaces the file: writes what is pending, then leaves the file alone until `reload`.
    void prepareReload();
    /// Forgets the memory copy without writing it, and reads the file anew at the next access; but not where the file
    /// is the one that `prepareReload` has left.
    void reload();

private:
    struct State;

    Settings();

    std::unique_ptr<State> _state;
};

} // namespace engine
