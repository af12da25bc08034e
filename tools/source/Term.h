#pragma once

#include "tools/source/Words.h"

#include <variant>

namespace tools {

/// The value of an expression: a number or a text, each readable as the other.
class Term {
public:
    Term(double number = 0) : _value(number) {}
    Term(std::string text) : _value(std::move(text)) {}

    bool isNumber() const { return _value.index() == 0 || asNumber(std::get<1>(_value)); }
    double number() const { return _value.index() == 0 ? std::get<0>(_value) : toNumber(std::get<1>(_value)); }
    std::string text() const { return _value.index() == 0 ? numberText(std::get<0>(_value)) : std::get<1>(_value); }
    bool isTrue() const { return isNumber() ? number() != 0 : !text().empty() && text() != "false"; }

private:
    std::variant<double, std::string> _value;
};

} // namespace tools
