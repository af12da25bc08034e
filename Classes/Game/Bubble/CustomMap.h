#pragma once

#include "engine/base/Ref.h"

#include <iterator>
#include <utility>
#include <vector>

/// An ordered map from small non-negative keys to counted objects, held as a flat array.
///
/// It may be changed while it is walked: a walk reads each entry when it gets there and skips the empty ones. What
/// leaves the map lives until the end of the frame, so plain pointers taken from it last as long as the work in hand.
template <class Key, class Value>
class CustomMap {
public:
    using Entry = std::pair<Key, Value>;

    template <int Step>
    class Iterator {
    public:
        Iterator(const CustomMap& map, Key key) : _map(&map), _key(key) { skipEmpty(); }

        Entry operator*() const { return {_key, _map->at(_key)}; }
        Iterator& operator++() {
            _key += Step;
            skipEmpty();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return _key < 0 || _key >= _map->keyLimit(); }

    private:
        void skipEmpty() {
            while (*this != std::default_sentinel && !_map->at(_key))
                _key += Step;
        }

        const CustomMap* _map;
        Key _key;
    };

    struct Descending {
        const CustomMap& map;
        Iterator<-1> begin() const { return {map, map.keyLimit() - 1}; }
        std::default_sentinel_t end() const { return {}; }
    };

    CustomMap() = default;
    CustomMap(const CustomMap&) = delete;
    CustomMap& operator=(const CustomMap&) = delete;
    ~CustomMap() { clear(); }

    /// Null for an empty entry and for any key outside the map.
    Value at(Key key) const { return static_cast<size_t>(key) < _values.size() ? _values[key] : nullptr; }

    /// Replaces what the key holds. A null value or a negative key changes nothing.
    void insert(Key key, Value value) {
        if (!value || key < 0)
            return;
        value->retain();
        erase(key);
        if (key >= keyLimit())
            _values.resize(key + 1);
        _values[key] = value;
    }

    void erase(Key key) {
        if (at(key))
            std::exchange(_values[key], nullptr)->autorelease();
    }
    void setNull(Key key) { erase(key); }

    void clear() {
        for (Key key = 0; key < keyLimit(); ++key)
            erase(key);
        _values.clear();
    }

    bool empty() const { return begin() == end(); }
    /// Every key in use is below this one.
    Key keyLimit() const { return static_cast<Key>(_values.size()); }

    Iterator<1> begin() const { return {*this, 0}; }
    std::default_sentinel_t end() const { return {}; }
    Descending descending() const { return {*this}; }

private:
    std::vector<Value> _values;
};

class MBubble;

/// Cell index to bubble: `for (auto [index, bubble] : map)` goes from the top left to the bottom right.
using BubbleMap = CustomMap<int, MBubble*>;
using BubbleList = std::vector<MBubble*>;
