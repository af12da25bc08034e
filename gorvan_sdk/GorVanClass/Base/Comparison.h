#pragma once

#include "engine/base/Log.h"
#include "gorvan_sdk/GorVanClass/Base/NameTable.h"

/// How the conditions of ad rules and of worth events hold a measured value against a configured one.
namespace GorvanSDK {

enum class OperatorType { EQ, NE, GT, GE, LT, LE, IN, NOTIN, CONTAINS, NOTCONTAINS };

inline const gorvan::NameTable<OperatorType> kOperatorNames{
    {"EQ", OperatorType::EQ},
    {"NE", OperatorType::NE},
    {"GT", OperatorType::GT},
    {"GE", OperatorType::GE},
    {"LT", OperatorType::LT},
    {"LE", OperatorType::LE},
    {"IN", OperatorType::IN},
    {"NOTIN", OperatorType::NOTIN},
    {"CONTAINS", OperatorType::CONTAINS},
    {"NOTCONTAINS", OperatorType::NOTCONTAINS},
};

constexpr bool comparesNumbers(OperatorType type) {
    return type <= OperatorType::LE;
}

/// False for the operators that are not meant for numbers.
template <class Number>
bool compare(OperatorType type, const Number& actual, const Number& configured) {
    switch (type) {
    case OperatorType::EQ: return actual == configured;
    case OperatorType::NE: return actual != configured;
    case OperatorType::GT: return actual > configured;
    case OperatorType::GE: return actual >= configured;
    case OperatorType::LT: return actual < configured;
    case OperatorType::LE: return actual <= configured;
    default: engine::log::debug("Unsupported operation for type"); return false;
    }
}

} // namespace GorvanSDK
