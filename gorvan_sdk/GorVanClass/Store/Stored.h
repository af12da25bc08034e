#pragma once

#include "engine/base/Json.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"

#include <cstdint>
#include <string>

/// A stored value is one declaration, beside the code that uses it: store, type, key, default.
///
///     const Setting<int> kLaunches{"launches"};                  kLaunches.add(1);
///     const Family<PlatformValue<int>, int> kFails{"fails%d"};   kFails(level).get();
///
/// Nothing is cached, since cloud save and hot update rewrite the stores.
namespace gorvan {

/// The engine's settings: bool, int, float, double and text. A set outlives a kill without a flush.
struct SettingsStore {
    template <class T>
    static T read(const std::string& key, const T& fallback);
    template <class T>
    static void write(const std::string& key, const T& value);
    static bool contains(const std::string& key);
    static void remove(const std::string& key);
};

/// The Java side's store: bool, int, 64-bit integer and text. It knows a default only for an int.
struct PlatformStore {
    template <class T>
    static T read(const std::string& key, const T& fallback);
    template <class T>
    static void write(const std::string& key, const T& value);
};

template <class Store, class T>
struct Stored {
    using Type = T;

    std::string key;
    T fallback{};

    T get() const { return Store::template read<T>(key, fallback); }
    void set(const T& value) const { Store::template write<T>(key, value); }
    /// For `Settings::setTogether`, where several values only make sense side by side.
    engine::Settings::Change to(const T& value) const requires std::same_as<Store, SettingsStore> {
        return {key, engine::Settings::toText(value)};
    }
    /// Returns the sum. A count stops at its type's limits.
    T add(T amount) const {
        const T sum = sumOf(get(), amount);
        set(sum);
        return sum;
    }
    bool exists() const { return Store::contains(key); }
    void remove() const { Store::remove(key); }
};

template <class T>
using Setting = Stored<SettingsStore, T>;
template <class T>
using PlatformValue = Stored<PlatformStore, T>;

/// Values whose keys follow a printf pattern, with one place for each of `Parts`.
template <class Value, class... Parts>
struct Family {
    const char* pattern;
    typename Value::Type fallback{};

    Value operator()(const Parts&... parts) const { return {engine::format(pattern, printable(parts)...), fallback}; }

private:
    static const char* printable(const std::string& text) { return text.c_str(); }
    static auto printable(std::integral auto number) { return number; }
};

/// A JSON array in a stored text; a text that is none reads as an empty one.
template <class Store = SettingsStore>
struct StoredList {
    std::string key;
    /// Beyond this many, the oldest items go.
    std::size_t limit = SIZE_MAX;
    engine::Json::Layout layout = engine::Json::Layout::Spaced;

    engine::Json::Array get() const { return engine::Json::parse(text().get()).asArray(); }
    void set(engine::Json::Array items) const {
        if (items.size() > limit)
            items.erase(items.begin(), items.end() - static_cast<std::ptrdiff_t>(limit));
        text().set(engine::Json(std::move(items)).dump(layout));
    }
    void append(engine::Json item) const {
        auto items = get();
        items.push_back(std::move(item));
        set(std::move(items));
    }
    void clear() const { text().set({}); }

private:
    Stored<Store, std::string> text() const { return {key}; }
};

} // namespace gorvan
