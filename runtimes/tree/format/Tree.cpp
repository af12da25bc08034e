/*
 * Turns the XML text of a tree into a `Tree` with methods and properties looked up and constants
 * converted, or throws a `TreeError` that names a line. `Tree::parse` runs a short-lived `Parser`,
 * which descends recursively: `readNode` picks the kind, and the reader for that kind takes its
 * attributes and child elements. Operands go through `readOperand` and `readCall`, which call each
 * other for nested calls. The wanted type travels downward, because a constant in the file does
 * not say what type it has.
 */
#include "runtimes/tree/format/Tree.h"

#include "engine/base/Numbers.h"

#include <pugixml.hpp>

#include <algorithm>
#include <optional>

namespace behaviac {
namespace {

using Kind = Tree::Kind;
using Operand = Tree::Operand;
using Xml = pugi::xml_node;
using Words = std::initializer_list<std::string_view>;

std::string inQuotes(std::string_view text) {
    return '"' + std::string(text) + '"';
}

// The names stand in the order of `Type`, whose value is the index; a new type needs its name at
// the same place.
std::string nameOf(Type type) {
    constexpr const char* kNames[] = {"nothing", "true or false", "an integer", "a number", "a text", "a status"};
    return kNames[static_cast<int>(type)];
}

bool isNumber(Type type) {
    return type == Type::Int || type == Type::Float;
}

// Callers cast the position to an enum or switch on it, so the order of `words` carries meaning
// and must follow the enum.
std::optional<int> indexAmong(Words words, std::string_view word) {
    const auto found = std::ranges::find(words, word);
    return found == words.end() ? std::nullopt : std::optional<int>(found - words.begin());
}

template <class Number>
std::optional<Value> toNumber(std::string_view text) {
    Number number{};
    // The number has to reach the end of the text, so "12px" gives nothing rather than 12.
    const auto [end, fault] = engine::readNumber(text, number);
    return fault == std::errc() && end == text.data() + text.size() ? std::optional<Value>(number) : std::nullopt;
}

// An empty result means that the text does not fit the type. Any string is a valid text.
std::optional<Value> toValue(std::string_view text, Type type) {
    switch (type) {
    case Type::Int: return toNumber<int>(text);
    case Type::Float: return toNumber<float>(text);
    case Type::Bool:
        // The condition asks whether the word was found, not what it means: "false" has index 0
        // and still enters the branch.
        if (const auto index = indexAmong({"false", "true"}, text))
            return *index == 1;
        return {};
    case Type::Status:
        // The words follow the enum from BT_SUCCESS on: "running" has index 2, and 1 + 2 is
        // BT_RUNNING. The invalid status cannot be written.
        if (const auto index = indexAmong({"success", "failure", "running"}, text))
            return static_cast<EBTStatus>(BT_SUCCESS + *index);
        return {};
    default: return std::string(text);
    }
}

// Serves one parse, as the node count is not reset. It owns neither the text nor the meta, so both
// must outlive it.
class Parser {
public:
    Parser(std::string_view xml, const AgentMeta& meta) : _xml(xml), _meta(meta) {}

    Tree::Node parse() {
        pugi::xml_document document;
        // Whitespace alone in an element is kept, so `<v> </v>` is a text of one space. Naming
        // UTF-8 avoids a conversion, so the offsets that `lineAt` gets count bytes of `_xml`.
        const auto result = document.load_buffer(
            _xml.data(), _xml.size(), pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
        if (!result)
            throw TreeError(lineAt(result.offset), result.description());
        const Xml tree = document.document_element();
        // The index is dropped here: a list of one word makes `choose` a check that throws.
        choose(tree, tree.name(), {"tree"});
        choose(tree, required(tree, "agent"), {_meta.getTypeName()});
        return readNode(partsOf(tree, 1, "<tree>", "node")[0], 1);
    }

    int nodeCount() const { return _nodeCount; }

private:
    Tree::Node readNode(Xml xml, int depth) {
        checkDepth(xml, depth);
        // Counted before the children are read, so parents come before their children. A sequence
        // of a `not` around a `do`, then another `do`, gets 0, 1, 2 and 3.
        Tree::Node node{.index = _nodeCount++};
        node.kind = Kind{choose(xml, xml.name(), {"sequence", "select", "all", "loop", "not", "do", "check", "set"})};
        switch (node.kind) {
        case Kind::Do: readDo(xml, node, depth); break;
        case Kind::Check: readCheck(xml, node, depth); break;
        case Kind::Set: readSet(xml, node, depth); break;
        default: readComposite(xml, node, depth);
        }
        return node;
    }

    void readComposite(Xml xml, Tree::Node& node, int depth) {
        if (node.kind == Kind::Loop) {
            // Although the field starts as `kForever`, the file must write -1 for an endless loop.
            // 0 passes, -2 is refused.
            node.times = std::get<int>(constantOf(xml, required(xml, "times"), Type::Int));
            if (node.times < Tree::Node::kForever)
                fail(xml, "a loop cannot run " + std::to_string(node.times) + " times");
        }
        const bool hasOneChild = node.kind == Kind::Loop || node.kind == Kind::Not;
        for (const Xml child : hasOneChild ? partsOf(xml, 1, tagOf(xml), "node") : partsOf(xml))
            node.children.push_back(readNode(child, depth + 1));
    }

    void readDo(Xml xml, Tree::Node& node, int depth) const {
        // Reads the call directly, not through `readOperand`, so a method that gives no value is
        // allowed here.
        node.operands.push_back(readCall(xml, depth));
        if (choose(xml, xml.attribute("result").as_string("success"), {"success", "failure"}) == 1)
            node.result = BT_FAILURE;
    }

    void readCheck(Xml xml, Tree::Node& node, int depth) const {
        node.comparison = Tree::Comparison{choose(xml, required(xml, "op"), {"eq", "ne", "lt", "le", "gt", "ge"})};
        const std::vector<Xml> sides = partsOf(xml, 2, "<check>", "value");
        // Settled from both sides before either is read, because a constant takes its type from
        // the other side.
        const Type type = commonTypeOf(sides[0], sides[1]);
        for (const Xml side : sides)
            node.operands.push_back(readOperand(side, type, depth + 1));
    }

    void readSet(Xml xml, Tree::Node& node, int depth) const {
        const Property& property = propertyNamed(xml, required(xml, "property"));
        // Only the address is kept, so the property must live as long as the tree; the `AgentMeta`
        // that the tree shares sees to that.
        node.operands.push_back({.type = property.type, .property = &property});
        node.operands.push_back(readOperand(partsOf(xml, 1, "<set>", "value")[0], property.type, depth + 1));
    }

    Operand readCall(Xml xml, int depth) const {
        const Method& method = methodOf(xml);
        const std::vector<Type>& parameters = method.signature.parameters;
        const std::vector<Xml> values = partsOf(xml, parameters.size(), inQuotes(required(xml, "call")), "value");
        Operand call{.type = method.signature.result, .method = &method};
        for (std::size_t i = 0; i < values.size(); ++i)
            call.arguments.push_back(readOperand(values[i], parameters[i], depth + 1));
        // Also true without arguments, which leaves both lists empty. With one property among the
        // values, all of them stay in `arguments`, constants included.
        if (std::ranges::all_of(call.arguments, &Operand::isConstant)) {
            for (Operand& argument : call.arguments)
                call.constantArguments.push_back(std::move(argument.constant));
            call.arguments.clear();
        }
        return call;
    }

    Operand readOperand(Xml xml, Type wanted, int depth) const {
        checkDepth(xml, depth);
        const std::optional<Type> given = typeOf(xml);
        if (!given)
            return {.type = wanted, .constant = constantOf(xml, textOf(xml), wanted)};
        if (given == Type::None)
            fail(xml, inQuotes(required(xml, "call")) + " gives no value");
        // Int and Float may replace each other; a Bool where an Int is wanted is refused.
        if (given != wanted && !(isNumber(*given) && isNumber(wanted)))
            fail(xml, "this gives " + nameOf(*given) + " where " + nameOf(wanted) + " belongs");
        Operand operand =
            tagOf(xml) == "<c>" ? readCall(xml, depth) : Operand{.property = &propertyNamed(xml, textOf(xml))};
        // Replaces the type that `readCall` set. What is really given can still be read from the
        // signature or the property.
        operand.type = wanted;
        return operand;
    }

    /// Nothing for a constant, which takes the type that is wanted.
    std::optional<Type> typeOf(Xml value) const {
        switch (choose(value, value.name(), {"v", "p", "c"})) {
        case 0: return {};
        case 1: return propertyNamed(value, textOf(value)).type;
        default: return methodOf(value).signature.result;
        }
    }

    Type commonTypeOf(Xml left, Xml right) const {
        const std::optional<Type> a = typeOf(left);
        const std::optional<Type> b = typeOf(right);
        // Two constants compare as numbers only if both are: "10" and "9" become Float, "10" and
        // "abc" Text.
        if (!a && !b)
            return toNumber<float>(textOf(left)) && toNumber<float>(textOf(right)) ? Type::Float : Type::Text;
        // Int beside Float gives Float in either order. Other mismatches take the left type, and
        // `readOperand` then refuses the right side.
        return a == Type::Int && b == Type::Float ? Type::Float : a ? *a : *b;
    }

    Value constantOf(Xml xml, std::string_view text, Type type) const {
        std::optional<Value> value = toValue(text, type);
        if (!value)
            fail(xml, inQuotes(text) + " is not " + nameOf(type));
        return std::move(*value);
    }

    const Method& methodOf(Xml xml) const {
        const Method* method = _meta.findMethod(required(xml, "call"));
        if (!method)
            fail(xml, "there is no method " + inQuotes(required(xml, "call")));
        return *method;
    }

    const Property& propertyNamed(Xml xml, const std::string& name) const {
        const Property* property = _meta.findProperty(name);
        if (!property)
            fail(xml, "there is no property " + inQuotes(name));
        return *property;
    }

    // Blank text has to be tolerated, as the parse options keep it in an element that holds
    // nothing else.
    std::vector<Xml> partsOf(Xml xml) const {
        std::vector<Xml> parts;
        for (const Xml child : xml.children()) {
            if (child.type() == pugi::node_element)
                parts.push_back(child);
            else if (std::string_view(child.value()).find_first_not_of(" \t\r\n") != std::string_view::npos)
                fail(xml, tagOf(xml) + " holds loose text; a constant is written <v>text</v>");
        }
        return parts;
    }

    std::vector<Xml> partsOf(Xml xml, std::size_t count, const std::string& owner, const std::string& part) const {
        std::vector<Xml> parts = partsOf(xml);
        if (parts.size() != count)
            fail(xml, owner + " takes " + std::to_string(count) + " " + part + (count == 1 ? "" : "s") + ", not " +
                          std::to_string(parts.size()));
        return parts;
    }

    // Joins the pieces, since a CDATA section is a node of its own: `a<![CDATA[<]]>b` gives "a<b".
    std::string textOf(Xml xml) const {
        std::string text;
        for (const Xml piece : xml.children()) {
            if (piece.type() == pugi::node_element)
                fail(piece, tagOf(xml) + " holds nothing but text");
            text += piece.value();
        }
        return text;
    }

    static std::string tagOf(Xml xml) { return "<" + std::string(xml.name()) + ">"; }

    // An attribute that is present but empty passes.
    std::string required(Xml xml, const char* attribute) const {
        if (!xml.attribute(attribute))
            fail(xml, tagOf(xml) + " needs " + inQuotes(attribute));
        return xml.attribute(attribute).value();
    }

    int choose(Xml xml, std::string_view word, Words choices) const {
        if (const auto index = indexAmong(choices, word))
            return *index;
        std::string message = inQuotes(word) + " is not one of:";
        for (const std::string_view choice : choices)
            message += " " + std::string(choice);
        fail(xml, message);
    }

    // Bounds the recursion. Nested calls count on from the depth of their node; 64 passes, 65
    // throws.
    void checkDepth(Xml xml, int depth) const {
        if (depth > Tree::kDeepestNesting)
            fail(xml, "the tree is nested deeper than " + std::to_string(Tree::kDeepestNesting));
    }

    int lineAt(std::ptrdiff_t offset) const {
        return 1 + static_cast<int>(std::ranges::count(_xml.substr(0, std::max<std::ptrdiff_t>(offset, 0)), '\n'));
    }

    [[noreturn]] void fail(Xml xml, const std::string& message) const {
        throw TreeError(lineAt(xml.offset_debug()), message);
    }

    std::string_view _xml;
    const AgentMeta& _meta;
    int _nodeCount = 0;
};

} // namespace

Tree Tree::parse(std::string_view xml, std::shared_ptr<const AgentMeta> meta) {
    // `meta` must not be null. Moving the pointer below does not move the object, so the addresses
    // in the nodes stay valid.
    Parser parser(xml, *meta);
    Node root = parser.parse();
    return {std::move(meta), std::move(root), parser.nodeCount()};
}

} // namespace behaviac
