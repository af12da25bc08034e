#pragma once

#include "engine/base/Geometry.h"

#include <string_view>

namespace engine {

/// A finger on the display, in world points.
class Touch {
public:
    explicit Touch(Vec2 location, int id = 0) : _id(id), _location(location), _previous(location), _start(location) {}

    int getId() const { return _id; }
    Vec2 getLocation() const { return _location; }
    Vec2 getPreviousLocation() const { return _previous; }
    Vec2 getStartLocation() const { return _start; }
    Vec2 getDelta() const { return _location - _previous; }

    void moveTo(Vec2 location) {
        _previous = _location;
        _location = location;
    }

private:
    int _id;
    Vec2 _location;
    Vec2 _previous;
    Vec2 _start;
};

enum class KeyCode { None = 0, Back = 6, Backspace = 7, Menu = 18, UpArrow = 28, Enter = 164 };

struct KeyEvent {
    KeyCode code = KeyCode::None;
    bool stopped = false;

    /// Keeps the event from the listeners below.
    void stopPropagation() { stopped = true; }
};

/// Name and data are valid only while the event is being dispatched.
struct CustomEvent {
    std::string_view name;
    void* userData = nullptr;
};

} // namespace engine
