/*
 * Replaces the braced parts of a text by their values. `interpolate` cuts out each part and
 * `evaluate` hands it to a fresh `Evaluator`, which descends from `conditional` through `binary`
 * and `unary` to `primary` and eats the text from the front of `_rest`. There is no syntax tree:
 * the parsing methods return the value of what they have just read. `_live` tells them whether to
 * compute or only to move on.
 */
#include "tools/source/Expression.h"

#include "tools/source/Functions.h"

#include <cmath>
#include <utility>

namespace tools {

namespace {

using Operand = const Term&;

struct Operator {
    std::string_view sign;
    int precedence;
    Term (*apply)(Operand, Operand);
};

// Texts that read as numbers compare as numbers, so '1.0' equals 1. If either side is no number,
// the texts must be the same.
bool equal(Operand a, Operand b) {
    return a.isNumber() && b.isNumber() ? a.number() == b.number() : a.text() == b.text();
}

// Quotes do not keep a number from being one: '1' + '2' is 3, while 'a' + 1 is "a1".
Term add(Operand a, Operand b) {
    return a.isNumber() && b.isNumber() ? Term(a.number() + b.number()) : Term(a.text() + b.text());
}

/// The remainder has the divisor's sign, so that it can index a list.
Term modulo(Operand a, Operand b) {
    // For -1 % 5 the quotient -0.2 is rounded down to -1, and -1 - 5 * -1 gives 4.
    return a.number() - b.number() * std::floor(a.number() / b.number());
}

// `not` reads its operand from this level up, so `not a == b` denies the whole comparison but
// stops before `and`.
constexpr int kComparison = 3;

// A sign stands before any that it begins with.
const Operator kOperators[] = {
    {"or", 1, [](Operand a, Operand b) -> Term { return a.isTrue() || b.isTrue(); }},
    {"and", 2, [](Operand a, Operand b) -> Term { return a.isTrue() && b.isTrue(); }},
    {"==", kComparison, [](Operand a, Operand b) -> Term { return equal(a, b); }},
    {"!=", kComparison, [](Operand a, Operand b) -> Term { return !equal(a, b); }},
    {"<=", kComparison, [](Operand a, Operand b) -> Term { return a.number() <= b.number(); }},
    {">=", kComparison, [](Operand a, Operand b) -> Term { return a.number() >= b.number(); }},
    {"<", kComparison, [](Operand a, Operand b) -> Term { return a.number() < b.number(); }},
    {">", kComparison, [](Operand a, Operand b) -> Term { return a.number() > b.number(); }},
    {"+", 4, add},
    {"-", 4, [](Operand a, Operand b) -> Term { return a.number() - b.number(); }},
    {"*", 5, [](Operand a, Operand b) -> Term { return a.number() * b.number(); }},
    {"/", 5, [](Operand a, Operand b) -> Term { return a.number() / b.number(); }},
    {"%", 5, modulo},
};

// A minus is no part of a word, so `a-b` subtracts, while `1.5` and `#fc0` are each read in one
// piece.
bool isWordCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.' || c == '#';
}

/// Evaluates while it parses. The branch that a condition does not take is parsed with `_live` off.
class Evaluator {
public:
    Evaluator(std::string_view text, const Scope& scope) : _rest(text), _scope(scope) {}

    // Text left over is a fault, as in `1 2`. Only the final value must be finite, so `1 / 0 > 5`
    // may pass through infinity.
    Term whole() {
        Term result = conditional();
        if (!trim(_rest).empty())
            throw BadValue("cannot read " + inQuotes(_rest));
        if (result.isNumber() && !std::isfinite(result.number()))
            throw BadValue("the result is no finite number");
        return result;
    }

private:
    // Drops leading blanks even when the sign is not there, which `primary` relies on before it
    // takes a word. A sign made of letters must also end the word, so `or` is not found in
    // `order`.
    bool comes(std::string_view sign) {
        _rest = trim(_rest);
        const bool splitsWord =
            isWordCharacter(sign.back()) && _rest.size() > sign.size() && isWordCharacter(_rest[sign.size()]);
        return _rest.starts_with(sign) && !splitsWord;
    }

    bool accept(std::string_view sign) {
        if (!comes(sign))
            return false;
        _rest.remove_prefix(sign.size());
        return true;
    }

    void expect(std::string_view sign) {
        if (!accept(sign))
            throw BadValue(inQuotes(sign) + " is missing");
    }

    Term branch(bool taken) {
        // Inside a branch that is off, a nested one stays off even if its own condition holds.
        const bool wasLive = std::exchange(_live, _live && taken);
        Term result = conditional();
        _live = wasLive;
        return result;
    }

    Term conditional() {
        Term condition = binary(0);
        if (!accept("?"))
            return condition;
        // Both branches are read so that `_rest` ends up behind them. The one not taken looks
        // nothing up, so `true ? 1 : x` is 1 even without a variable x.
        Term yes = branch(condition.isTrue());
        expect(":");
        Term no = branch(!condition.isTrue());
        return condition.isTrue() ? yes : no;
    }

    const Operator* nextOperator() {
        for (const Operator& candidate : kOperators) {
            if (comes(candidate.sign))
                return &candidate;
        }
        return nullptr;
    }

    // The right side takes only operators that bind tighter, which groups equal ones from the
    // left: in `10 - 4 - 3` it reads just 4, and the loop goes on with 6 - 3. In `1 + 2 * 3` it
    // takes `2 * 3` whole.
    Term binary(int lowestPrecedence) {
        Term left = unary();
        for (auto* op = nextOperator(); op && op->precedence >= lowestPrecedence; op = nextOperator()) {
            expect(op->sign);
            const Term right = binary(op->precedence + 1);
            // With `_live` off the operands are placeholders, and applying the operator to them
            // would mean nothing.
            left = _live ? op->apply(left, right) : Term();
        }
        return left;
    }

    Term unary() {
        // The minus covers one operand with its indexes, so `-a[0] * 2` negates the word before it
        // multiplies.
        if (accept("-"))
            return -unary().number();
        if (accept("not"))
            return !binary(kComparison).isTrue();
        Term value = primary();
        while (accept("[")) {
            const Term index = conditional();
            expect("]");
            // The index passes through its text, which is rounded to six decimals, so a tiny error
            // from earlier arithmetic does not stop it from being whole.
            value = _live ? wordOf(value, toInteger(index.text())) : Term();
        }
        return value;
    }

    static Term wordOf(const Term& list, int index) {
        const Words items = words(list.text());
        if (index < 0 || index >= static_cast<int>(items.size()))
            throw BadValue(inQuotes(list.text()) + " has no word " + std::to_string(index));
        return items[index];
    }

    Term primary() {
        if (accept("(")) {
            Term value = conditional();
            expect(")");
            return value;
        }
        if (accept("'")) {
            // Blanks inside the quotes stay, as nothing trims here. There is no escape, so a text
            // cannot hold a single quote.
            std::string text = takeWhile([](char c) { return c != '\''; });
            expect("'");
            return _live ? Term(std::move(text)) : Term();
        }
        const std::string word = takeWhile(isWordCharacter);
        if (word.empty())
            throw BadValue("a value is missing");
        if (accept("("))
            return call(word);
        return _live ? valueOf(word) : Term();
    }

    // Numbers come first, so a variable named like one is never found. Colours, `true` and `false`
    // stay texts.
    Term valueOf(const std::string& word) const {
        if (const auto number = asNumber(word))
            return *number;
        if (word.starts_with('#') || word == "true" || word == "false")
            return word;
        if (const std::string* value = _scope.findVariable(word))
            return *value;
        throw BadValue("there is no variable " + inQuotes(word));
    }

    // At least one argument is needed: for `f()` the first `conditional` finds no value and
    // throws.
    Term call(const std::string& name) {
        std::vector<Term> arguments;
        do {
            arguments.push_back(conditional());
        } while (accept(","));
        expect(")");
        return _live ? callFunction(name, arguments) : Term();
    }

    std::string takeWhile(bool (*belongs)(char)) {
        std::string taken;
        for (; !_rest.empty() && belongs(_rest.front()); _rest.remove_prefix(1))
            taken += _rest.front();
        return taken;
    }

    // A view of the caller's text, which must outlive the evaluator.
    std::string_view _rest;
    const Scope& _scope;
    bool _live = true;
};

} // namespace

Term evaluate(std::string_view expression, const Scope& scope) {
    try {
        return Evaluator(expression, scope).whole();
    } catch (const BadValue& fault) {
        throw BadValue("in {" + std::string(expression) + "}: " + fault.what());
    }
}

// "{{a} {1 + 2}" becomes "{a} 3": a closing brace on its own is plain text. Inserted values are
// not searched for braces again.
std::string interpolate(std::string_view text, const Scope& scope) {
    std::string result;
    for (size_t open = text.find('{'); open != std::string_view::npos; open = text.find('{')) {
        result += text.substr(0, open);
        text.remove_prefix(open + 1);
        if (text.starts_with('{')) {
            result += '{';
            text.remove_prefix(1);
            continue;
        }
        // The first closing brace ends the expression, even one inside quotes.
        const size_t close = text.find('}');
        if (close == std::string_view::npos)
            throw BadValue("a brace is not closed");
        result += evaluate(text.substr(0, close), scope).text();
        text.remove_prefix(close + 1);
    }
    return result += text;
}

} // namespace tools
