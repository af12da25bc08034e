#pragma once

#include <cmath>
#include <limits>
#include <string>
#include <type_traits>
#include <variant>

namespace behaviac {

/// How a node, or a whole tree, stands after a tick. A tree that is missing or was reset meanwhile is invalid.
enum EBTStatus { BT_INVALID = 0, BT_SUCCESS = 1, BT_FAILURE = 2, BT_RUNNING = 3 };

/// What trees hand to methods and get back.
using Value = std::variant<std::monostate, bool, int, float, std::string, EBTStatus>;
enum class Type { None, Bool, Int, Float, Text, Status };

/// Every class counts as a text, so that an agent may give its texts types that say what they stand for.
template <class T>
constexpr Type kTypeOf = std::is_void_v<T>              ? Type::None
                         : std::is_same_v<T, bool>      ? Type::Bool
                         : std::is_same_v<T, int>       ? Type::Int
                         : std::is_same_v<T, float>     ? Type::Float
                         : std::is_same_v<T, EBTStatus> ? Type::Status
                                                        : Type::Text;

/// Cuts toward zero and stays within the range of the integer; what is not a number gives 0.
template <class Integer>
Integer truncated(double number) {
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(number))
        return 0;
    if (number >= static_cast<double>(Limits::max()))
        return Limits::max();
    return number <= static_cast<double>(Limits::min()) ? Limits::min() : static_cast<Integer>(number);
}

} // namespace behaviac
