#pragma once

#include "engine/base/Bytes.h"

#include <concepts>
#include <string>
#include <type_traits>
#include <variant>

namespace java {

/// An argument or result on its way to or from Java. The signature of the call decides a number's Java type.
class JavaValue {
public:
    using Strings = std::vector<std::string>;
    using Ints = std::vector<int>;

    /// Java's null, and the result of a void method.
    JavaValue() = default;
    JavaValue(bool value) : _value(value) {}
    template <class T>
    requires std::integral<T> || std::is_enum_v<T> JavaValue(T value) : _value(static_cast<std::int64_t>(value)) {}
    JavaValue(double value) : _value(value) {}
    JavaValue(const char* text) : _value(std::string(text ? text : "")) {}
    JavaValue(std::string text) : _value(std::move(text)) {}
    JavaValue(Strings texts) : _value(std::move(texts)) {}
    JavaValue(engine::Bytes bytes) : _value(std::move(bytes)) {}
    JavaValue(Ints numbers) : _value(std::move(numbers)) {}

    bool isNull() const { return is<std::monostate>(); }
    template <class T>
    bool is() const {
        return std::holds_alternative<T>(_value);
    }

    /// Numbers convert among each other; anything else of another type is empty, 0 or false.
    template <class T>
    T as() const {
        return std::visit(
            []<class Held>(const Held& held) -> T {
                if constexpr (std::is_same_v<Held, T> || (std::is_arithmetic_v<Held> && std::is_arithmetic_v<T>))
                    return static_cast<T>(held);
                else
                    return T{};
            },
            _value);
    }

    /// For logs and test failures.
    std::string describe() const;

    bool operator==(const JavaValue&) const = default;

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, Strings, engine::Bytes, Ints> _value;
};

using Arguments = std::vector<JavaValue>;

} // namespace java
