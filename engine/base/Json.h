#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

/// An immutable JSON value, cheap to copy. Reads are lenient: what is missing or of another type is null, empty, 0 or
/// false, so `reply["data"]["list"][0].asInt()` is safe on any input.
class Json {
public:
    using Array = std::vector<Json>;
    using Object = std::map<std::string, Json>;
    enum class Type { Null, Bool, Number, String, Array, Object };
    /// Compact has no blanks; Spaced separates with ", " and ": ".
    enum class Layout { Compact, Spaced };

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : _value(value) {}
    template <std::integral T>
    Json(T value) : _value(static_cast<std::int64_t>(value)) {}
    Json(double value) : _value(value) {}
    Json(const char* text) : Json(std::string(text)) {}
    Json(std::string text);
    Json(Array items);
    Json(Object members);
    Json(const void*) = delete;
    template <std::convertible_to<Json> T>
    Json(const std::vector<T>& items) : Json(Array(items.begin(), items.end())) {}
    template <std::convertible_to<Json> T>
    Json(const std::map<std::string, T>& members) : Json(Object(members.begin(), members.end())) {}

    /// Strict JSON. A bad text gives null and a reason in `error`, which is emptied otherwise.
    static Json parse(std::string_view text, std::string* error = nullptr);
    /// The one text form of peers and stored records: keys in byte order, doubles as "%.17g", non-finite ones null.
    std::string dump(Layout layout = Layout::Compact) const;

    Type type() const;
    bool isNull() const { return type() == Type::Null; }
    bool isBool() const { return type() == Type::Bool; }
    bool isNumber() const { return type() == Type::Number; }
    bool isString() const { return type() == Type::String; }
    bool isArray() const { return type() == Type::Array; }
    bool isObject() const { return type() == Type::Object; }

    bool asBool() const;
    /// Truncated toward zero and held within the type's range.
    int asInt() const;
    std::int64_t asInt64() const;
    float asFloat() const { return static_cast<float>(asDouble()); }
    double asDouble() const;
    const std::string& asString() const;
    const Array& asArray() const;
    const Object& asObject() const;

    bool contains(const std::string& key) const { return asObject().contains(key); }
    const Json& operator[](const std::string& key) const;
    const Json& operator[](std::size_t index) const;

    /// Numbers are equal by value: 5 equals 5.0.
    bool operator==(const Json& other) const;

private:
    template <class T>
    using Shared = std::shared_ptr<const T>;

    template <class T>
    const T& sharedOrEmpty() const;
    void write(std::string& out, Layout layout) const;

    std::variant<std::monostate, bool, std::int64_t, double, Shared<std::string>, Shared<Array>, Shared<Object>> _value;
};

} // namespace engine
