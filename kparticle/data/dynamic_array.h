#pragma once

#include <algorithm>
#include <cassert>
#include <memory>
#include <span>

namespace KKP {

/// An array of plain values that may lie in someone else's memory until it outgrows that. It never gives memory back,
/// and what a resize adds has no particular value.
template <class T>
class dynamic_array {
public:
    size_t size() const { return _size; }
    bool empty() const { return _size == 0; }
    T* data() { return _room.data(); }
    const T* data() const { return _room.data(); }
    T* begin() { return data(); }
    T* end() { return data() + _size; }
    const T* begin() const { return data(); }
    const T* end() const { return data() + _size; }

    T& operator[](size_t index) {
        assert(index < _size);
        return data()[index];
    }
    const T& operator[](size_t index) const {
        assert(index < _size);
        return data()[index];
    }

    void resize(size_t size) {
        if (size > _room.size())
            moveToRoomFor(size + size / 2);
        _size = size;
    }
    void assign(size_t size, const T& value) {
        resize(size);
        std::ranges::fill(*this, value);
    }
    void assign_external(std::span<T> memory) {
        _owned.reset();
        _room = memory;
        _size = memory.size();
    }

private:
    void moveToRoomFor(size_t capacity) {
        auto larger = std::make_unique<T[]>(capacity);
        std::ranges::copy(*this, larger.get());
        _owned = std::move(larger);
        _room = {_owned.get(), capacity};
    }

    std::unique_ptr<T[]> _owned;
    std::span<T> _room;
    size_t _size = 0;
};

} // namespace KKP
