#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::map<std::string, Value, std::less<>>;

/// A number, text, list or map of unknown kind, as property lists and keyframes hold them. Every read converts; what
/// cannot be converted, an absent key and an index past the end read as 0, false or "".
class Value {
public:
    enum class Type { Empty, Boolean, Byte, Integer, Real, DoubleReal, Text, List, Map };

    Value() = default;
    Value(bool value) : _value(value) {}
    Value(uint8_t value) : _value(value) {}
    Value(int value) : _value(value) {}
    Value(float value) : _value(value) {}
    Value(double value) : _value(value) {}
    Value(const char* text) : _value(std::string(text ? text : "")) {}
    Value(std::string text) : _value(std::move(text)) {}
    Value(ValueVector list);
    Value(ValueMap map);
    Value(const void*) = delete;

    Type getType() const { return static_cast<Type>(_value.index()); }
    bool isEmpty() const { return getType() == Type::Empty; }

    bool asBool() const;
    /// The low 8 bits.
    uint8_t asByte() const { return static_cast<uint8_t>(asInt()); }
    /// Truncates.
    int asInt() const;
    float asFloat() const { return static_cast<float>(asDouble()); }
    double asDouble() const;
    std::string asString() const;
    const ValueVector& asValueVector() const;
    const ValueMap& asValueMap() const;

    bool contains(std::string_view key) const;
    const Value& operator[](std::string_view key) const;
    const Value& operator[](int index) const;

    bool operator==(const Value& other) const;

private:
    // Lists and maps never change once inside, so copies share them.
    std::variant<std::monostate, bool, uint8_t, int, float, double, std::string, std::shared_ptr<const ValueVector>,
                 std::shared_ptr<const ValueMap>>
        _value;
};

/// The entry of that key, or an empty value.
const Value& valueAt(const ValueMap& map, std::string_view key);

} // namespace engine
