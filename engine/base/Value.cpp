/*
 * Stores one value of several kinds and converts it when it is read. Number reads go through
 * asDouble, and lookups through asValueMap or asValueVector. Reads that find nothing return a
 * reference to a shared empty object, so lookups can be chained without checks.
 */
#include "engine/base/Value.h"

#include "engine/base/Numbers.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>

namespace engine {
namespace {

template <class T>
const T& nothing() {
    // Never destroyed, so a reference to it stays valid until the process ends.
    static const auto* empty = new T;
    return *empty;
}

/// The number that the text begins with, whatever the locale.
double leadingNumber(std::string_view text) {
    // If the text holds nothing else, the search returns npos; min turns that into the full
    // length, as removing more is undefined.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n+"), text.size()));
    double number = 0;
    readNumber(text, number);
    return std::isfinite(number) ? number : 0;
}

/// The shortest text that reads back as the same number.
template <class Real>
std::string shortestText(Real number) {
    // Fixed notation writes out every zero: the largest double has 309 digits before the point,
    // the smallest 324 behind it, so 400 characters are enough.
    char buffer[400];
    return {buffer, std::to_chars(buffer, std::end(buffer), number, std::chars_format::fixed).ptr};
}

} // namespace

Value::Value(ValueVector list) : _value(std::make_shared<const ValueVector>(std::move(list))) {}

Value::Value(ValueMap map) : _value(std::make_shared<const ValueMap>(std::move(map))) {}

// Of the words, only the exact "true" counts; other text is true if it begins with a number other
// than 0, so "1" is true and "yes" false.
bool Value::asBool() const {
    const auto* text = std::get_if<std::string>(&_value);
    return (text && *text == "true") || asDouble() != 0;
}

int Value::asInt() const {
    const double number = asDouble();
    // Clamping comes before the cast because converting a number outside the range of int is
    // undefined: 3e9 reads as 2147483647. NaN would pass through the clamp, so it is caught first.
    return std::isnan(number) ? 0 : static_cast<int>(std::clamp<double>(number, INT_MIN, INT_MAX));
}

double Value::asDouble() const {
    return std::visit(
        []<class T>(const T& value) -> double {
            if constexpr (std::is_arithmetic_v<T>)
                return value;
            else if constexpr (std::is_same_v<T, std::string>)
                return leadingNumber(value);
            else
                return 0;
        },
        _value);
}

std::string Value::asString() const {
    switch (getType()) {
    case Type::Boolean: return asBool() ? "true" : "false";
    case Type::Byte:
    case Type::Integer: return std::to_string(asInt());
    // Formatted as a float, 0.1f gives "0.1"; widened to double it would give
    // "0.10000000149011612".
    case Type::Real: return shortestText(asFloat());
    case Type::DoubleReal: return shortestText(asDouble());
    case Type::Text: return std::get<std::string>(_value);
    default: return {};
    }
}

const ValueVector& Value::asValueVector() const {
    const auto* list = std::get_if<std::shared_ptr<const ValueVector>>(&_value);
    // The pointer is checked too: a moved-from value still counts as a list but holds null.
    return list && *list ? **list : nothing<ValueVector>();
}

const ValueMap& Value::asValueMap() const {
    const auto* map = std::get_if<std::shared_ptr<const ValueMap>>(&_value);
    return map && *map ? **map : nothing<ValueMap>();
}

bool Value::contains(std::string_view key) const {
    return asValueMap().contains(key);
}

const Value& Value::operator[](std::string_view key) const {
    return valueAt(asValueMap(), key);
}

const Value& Value::operator[](int index) const {
    const ValueVector& list = asValueVector();
    return index >= 0 && index < std::ssize(list) ? list[index] : nothing<Value>();
}

// Kinds must match, so 1 and 1.0 differ. Lists and maps are compared by content, as the variant
// would compare only their pointers.
bool Value::operator==(const Value& other) const {
    if (getType() != other.getType())
        return false;
    switch (getType()) {
    case Type::List: return asValueVector() == other.asValueVector();
    case Type::Map: return asValueMap() == other.asValueMap();
    default: return _value == other._value;
    }
}

const Value& valueAt(const ValueMap& map, std::string_view key) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : nothing<Value>();
}

} // namespace engine
