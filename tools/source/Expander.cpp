/*
 * Expands variables, conditions, loops and templates until plain elements remain. Elements
 * normally pass through append(), which unrolls a loop attribute, and then appendUnlessRuledOut(),
 * which tests the condition and acts on the tag; nested content comes back through
 * appendChildren(). Scopes carry variables, templates and slot content along that path. Libraries
 * are loaded into a scope first, and expand() then works in an inner scope of the one it is given.
 * Templates keep pointers to their definition and home scope, so both must stay in place while the
 * templates are in use.
 */
#include "tools/source/Expander.h"

#include "tools/source/Expression.h"

#include <algorithm>
#include <utility>

namespace tools {

namespace {

using Elements = std::vector<Element>;

// Limits templates in progress inside one another: 40 may be open, and the next use is refused.
constexpr int kDeepestTemplates = 40;
constexpr int kLongestLoop = 10'000;

/// What one variable of a loop runs through: words, or whole numbers that may have no end.
class Series {
public:
    // "a b c" gives three words. "0..7" gives first 0 and count 7 - 0 + 1 = 8. "3.." leaves the
    // count unset, which marks a series without end.
    Series(std::string variable, const std::string& text) : _variable(std::move(variable)) {
        const size_t dots = text.find("..");
        if (dots == std::string::npos) {
            _words = words(text);
            _count = static_cast<double>(_words.size());
            return;
        }
        _first = toInteger(text.substr(0, dots));
        if (const std::string last = text.substr(dots + 2); !trim(last).empty())
            _count = toInteger(last) - _first + 1;
        // "1..0" is how "1..{count}" says none.
        if (_count && *_count < 0)
            throw BadValue("the range " + text + " falls; ranges only rise, so count down with {last - i}");
    }

    const std::string& variable() const { return _variable; }
    std::optional<double> count() const { return _count; }
    // An empty word list also lands in the number branch, but its count of 0 means the loop takes
    // no turn and doesn't ask for a value.
    std::string operator[](int i) const { return _words.empty() ? numberText(_first + i) : _words[i]; }

private:
    std::string _variable;
    Words _words;
    double _first = 0;
    std::optional<double> _count;
};

// Endless series follow the finite ones: "a b c" beside "1.." runs three turns with 1, 2 and 3,
// while "a b c" beside "0..3" fails because 3 differs from 4. At least one series must be finite.
// The limit is checked before the cast, so the length fits an int.
int commonLength(const std::vector<Series>& loop) {
    std::optional<double> length;
    for (const Series& series : loop) {
        if (length && series.count() && series.count() != length)
            throw BadValue("the lists of the loop differ in length");
        length = series.count() ? series.count() : length;
    }
    if (!length || *length > kLongestLoop)
        throw BadValue("the loop has no end within " + std::to_string(kLongestLoop) + " turns");
    return static_cast<int>(*length);
}

/// What takes the attributes and children that a template has no place for: its first element that is a thing.
Element& mainElement(Elements& made, const Location& use) {
    const auto found = std::ranges::find_if(
        made, [](const Element& e) { return !e.tag.empty() && e.tag != "timeline" && e.tag != "defs"; });
    if (found == made.end())
        throw SourceError(use, "the template makes no element that could take these attributes or children");
    return *found;
}

class Expander {
public:
    Elements children(const Element& parent, Scope& scope) {
        Elements made;
        appendChildren(parent, scope, made);
        return made;
    }

    // The loop is unrolled before the element's own condition is tested, so the condition sees the
    // loop variable and can skip single turns.
    void append(const Element& element, Scope& scope, Elements& made) {
        const Attribute* loop = element.find("for");
        if (!loop) {
            appendUnlessRuledOut(element, scope, made);
            return;
        }
        // The first " in " splits the text: in "i in 0..7" it is at 1, so the variable is "i" and
        // the series starts at 1 + 4 = 5, giving "0..7".
        const size_t in = loop->value.find(" in ");
        if (in == std::string::npos)
            throw SourceError(place(loop->where), R"(a loop is written for="i in 0..7")");
        const Attribute series{std::string(trim(loop->value.substr(0, in))), loop->value.substr(in + 4), loop->where};
        repeat({series}, loop->where, scope, [&](Scope& turn) { appendUnlessRuledOut(element, turn, made); });
    }

private:
    // Adds the use of the template being expanded. That location was itself made by place(), so
    // nested uses form a chain back to the outermost one. Outside a template the pointer is null.
    Location place(const Location& where) const { return {where.file, where.line, _usedAt}; }

    Attribute filledIn(const Attribute& attribute, const Scope& scope) const {
        const Location where = place(attribute.where);
        return {attribute.name, located(where, [&] { return interpolate(attribute.value, scope); }), where};
    }

    std::vector<Attribute> attributesOf(const Element& element, const Scope& scope) const {
        std::vector<Attribute> attributes;
        for (const Attribute& attribute : element.attributes) {
            // Both have been dealt with by the time an element is made, so they don't reach the
            // output or a template's arguments.
            if (attribute.name != "for" && attribute.name != "if")
                attributes.push_back(filledIn(attribute, scope));
        }
        return attributes;
    }

    bool holds(const std::string& condition, const Location& where, const Scope& scope) const {
        // Braces are replaced by their text first, and the resulting text is then evaluated as an
        // expression.
        return located(place(where), [&] { return evaluate(interpolate(condition, scope), scope).isTrue(); });
    }

    // All lists are filled in from the surrounding scope before the first turn, so one list can't
    // use another's variable. Each turn gets a fresh inner scope, so what it sets doesn't carry
    // over to the next turn.
    template <typename Body>
    void repeat(const std::vector<Attribute>& lists, const Location& where, const Scope& scope, Body body) {
        std::vector<Series> loop;
        for (const Attribute& list : lists)
            located(place(list.where), [&] { loop.emplace_back(list.name, interpolate(list.value, scope)); });
        const int length = located(place(where), [&] { return commonLength(loop); });
        for (int i = 0; i < length; ++i) {
            Scope turn = scope.inner();
            for (const Series& series : loop)
                turn.variables[series.variable()] = series[i];
            body(turn);
        }
    }

    void appendChildren(const Element& parent, Scope& scope, Elements& made) {
        enum class Before { NoIf, Held, Failed } before = Before::NoIf;
        for (const Element& child : parent.children) {
            // The state is reset at each child, so <else> works only directly after an <if>. Text
            // between them, or an earlier <else>, makes it an error.
            const Before previous = std::exchange(before, Before::NoIf);
            if (child.tag == "if") {
                before = holds(child.required("test"), child.where, scope) ? Before::Held : Before::Failed;
                if (before == Before::Held)
                    appendChildren(child, scope, made);
            } else if (child.tag == "else") {
                if (previous == Before::NoIf)
                    throw SourceError(place(child.where), "<else> must follow an <if>");
                if (previous == Before::Failed)
                    appendChildren(child, scope, made);
            } else {
                append(child, scope, made);
            }
        }
    }

    void appendUnlessRuledOut(const Element& element, Scope& scope, Elements& made) {
        if (const Attribute* condition = element.find("if");
            condition && !holds(condition->value, condition->where, scope))
            return;

        if (element.tag == "let") {
            // Variables are set one at a time, so a later one may use those before it in the same
            // <let>.
            for (const Attribute& variable : element.attributes)
                scope.variables[variable.name] = filledIn(variable, scope).value;
        } else if (element.tag == "define") {
            // The body is not expanded here but at each use, with this scope as its home. A later
            // definition of the same tag in this scope replaces the earlier one.
            scope.templates[element.required("tag")] = {&element, &scope};
        } else if (element.tag == "for") {
            // Each attribute is one variable with its series, and all of them advance together.
            repeat(element.attributes, element.where, scope, [&](Scope& turn) { appendChildren(element, turn, made); });
        } else if (element.tag == "slot") {
            appendSlot(element, scope, made);
        } else if (element.tag == "style") {
            made.push_back(element); // its braces are those of CSS
        } else if (const Scope::Template* found = scope.findTemplate(element.tag)) {
            std::ranges::move(instantiate(*found, element, scope), std::back_inserter(made));
        } else {
            made.push_back(plain(element, scope));
        }
    }

    // Attributes are filled in from the surrounding scope, while children get an inner one, so a
    // <let> among them ends with this element. Pieces of text come through here too, with an empty
    // tag.
    Element plain(const Element& element, const Scope& scope) {
        Scope inside = scope.inner();
        return {.tag = element.tag,
                .attributes = attributesOf(element, scope),
                .children = children(element, inside),
                .text = filledIn({"", element.text, element.where}, scope).value,
                .where = place(element.where)};
    }

    void appendSlot(const Element& slot, Scope& scope, Elements& made) {
        if (!scope.slots)
            throw SourceError(place(slot.where), "<slot> stands outside a template");
        const std::string name = slot.value("name");
        const auto given = scope.slots->content.find(name);
        if (given == scope.slots->content.end()) {
            appendChildren(slot, scope, made);
            return;
        }
        // Marking the slot tells instantiate() that its content has been placed. The content was
        // expanded in the user's scope and is copied as it is, so a slot that occurs twice yields
        // it twice. Without given content, the slot's own children serve as the default.
        scope.slots->filled.insert(name);
        made.insert(made.end(), given->second.begin(), given->second.end());
    }

    // Expands the children of a use in the user's scope, before the template body. Taking the slot
    // attribute sorts them and keeps it out of the output.
    Scope::Slots slotsOf(const Element& use, const Scope& scope) {
        Scope::Slots slots;
        Scope inside = scope.inner();
        for (Element& child : children(use, inside)) {
            const auto slot = child.take("slot");
            slots.content[slot ? slot->value : ""].push_back(std::move(child));
        }
        return slots;
    }

    /// Moves the parameters out of the arguments into the scope. A default may use the parameters before it.
    void bindParameters(const Element& definition, Element& arguments, Scope& inside) {
        // Counts template uses from 1 within one Expander, so numbers repeat between separate
        // calls of expand().
        inside.variables["uid"] = std::to_string(++_uses);
        for (const Attribute& parameter : definition.attributes) {
            if (parameter.name == "tag")
                continue;
            const auto given = arguments.take(parameter.name);
            if (!given && parameter.value == "?")
                throw SourceError(arguments.where, "<" + arguments.tag + "> needs " + inQuotes(parameter.name));
            // With w="2" and h="{w}" in the definition, a use giving only w="5" binds both to 5.
            // Taking given values out leaves in the arguments just what isn't a parameter.
            inside.variables[parameter.name] = given ? given->value : filledIn(parameter, inside).value;
        }
    }

    // Arguments and slot content are worked out in the user's scope, but the body runs under the
    // scope where the template was defined, so it doesn't see the user's variables.
    Elements instantiate(Scope::Template found, const Element& use, const Scope& scope) {
        if (_depth == kDeepestTemplates)
            throw SourceError(use.where, "<" + use.tag + "> uses itself without end");

        Element arguments{.tag = use.tag, .attributes = attributesOf(use, scope), .where = place(use.where)};
        Scope::Slots slots = slotsOf(use, scope);
        Scope inside{.outer = found.home, .slots = &slots};

        // Switched only after arguments and slots are expanded, so their faults still point to the
        // user's context. An exception skips the restoring below, which does no harm as both
        // callers use a temporary Expander.
        const auto outerUse = std::exchange(_usedAt, std::make_shared<const Location>(arguments.where));
        ++_depth;
        bindParameters(*found.definition, arguments, inside);
        Elements made = children(*found.definition, inside);
        --_depth;
        _usedAt = outerUse;

        // Leftover arguments replace attributes of the same name on the main element. It is looked
        // up only when something is left over, so a template without one works for uses that add
        // nothing.
        for (Attribute& attribute : arguments.attributes)
            mainElement(made, arguments.where).set(std::move(attribute));
        for (auto& [name, content] : slots.content) {
            if (slots.filled.contains(name))
                continue;
            if (!name.empty())
                throw SourceError(content.front().where, "<" + use.tag + "> has no slot " + inQuotes(name));
            // Unnamed content that no slot took goes after the main element's own children; named
            // content without a slot is an error.
            std::ranges::move(content, std::back_inserter(mainElement(made, arguments.where).children));
        }
        return made;
    }

    std::shared_ptr<const Location> _usedAt;
    int _depth = 0;
    int _uses = 0;
};

} // namespace

Element expand(const Element& root, const Scope& scope) {
    Scope inside = scope.inner();
    Elements made;
    Expander().append(root, inside, made);
    // None come out if the root's condition fails; several can come from a loop or from a template
    // with more than one element.
    if (made.size() != 1)
        throw SourceError(root.where, "the root must come out as one element");
    return std::move(made.front());
}

std::vector<Element> loadLibrary(const Element& library, Scope& scope) {
    library.requireTag("library");
    // Clashes are looked for among all direct children before anything is expanded, so such a
    // clash leaves the scope unchanged.
    for (const Element& child : library.children) {
        if (child.tag == "define" && scope.templates.contains(child.required("tag")))
            throw SourceError(child.where, "another library of this folder defines <" + child.value("tag") + ">");
        for (const Attribute& variable : child.attributes) {
            if (child.tag == "let" && scope.variables.contains(variable.name))
                throw SourceError(variable.where, "another library of this folder sets " + inQuotes(variable.name));
        }
    }
    // Runs in the given scope itself, not an inner one, so that definitions and variables stay
    // there for later use. What is returned is the elements the library makes besides those.
    return Expander().children(library, scope);
}

} // namespace tools
