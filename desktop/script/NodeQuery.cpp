/*
 * Turns a textual query into nodes by walking down from the running scene, one step between
 * slashes at a time. A step gathers the matching visible descendants of the nodes found so far,
 * and may pick one by number. The last result is sorted by drawing order, so that callers can take
 * the first node as the one on top. Names, classes and texts are read by the same helpers that
 * print the tree, so what is printed can be used as a query.
 */
#include "desktop/script/NodeQuery.h"

#include "desktop/Words.h"
#include "engine/base/Strings.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/EditBox.h"

#include <cxxabi.h>

#include <iomanip>
#include <sstream>
#include <typeindex>

using namespace engine;

namespace desktop {
namespace {

using Nodes = std::vector<Node*>;

/// Without its namespace.
const std::string& classOf(const Node& node) {
    // Demangled names are kept by type. References into a std::map stay valid as it grows, so
    // returning one is sound.
    static std::map<std::type_index, std::string> names;
    auto& name = names[typeid(node)];
    if (name.empty()) {
        const std::unique_ptr<char, decltype(&std::free)> full(
            abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), std::free);
        name = full ? full.get() : typeid(node).name();
        // Cuts after the last colon before any template argument: "engine::Label" becomes "Label",
        // and "a::List<b::Item>" becomes "List<b::Item>". Without a colon rfind gives npos, and
        // npos + 1 is 0, so nothing is cut.
        name.erase(0, name.rfind(':', name.find('<')) + 1);
    }
    return name;
}

void collectShown(const Node& parent, const std::string& word, Nodes& found) {
    for (Node* child : parent.getChildren()) {
        // A hidden node hides its whole subtree from queries.
        if (!child->isVisible())
            continue;
        const bool matches = child->getName() == word || classOf(*child) == word || textOf(*child) == word;
        // The parents of a later step may lie inside one another and reach the same child twice; a
        // duplicate would spoil the counting by number.
        if (matches && std::ranges::find(found, child) == found.end())
            found.push_back(child);
        collectShown(*child, word, found);
    }
}

Nodes findBelow(const Nodes& parents, const std::string& step) {
    const auto bracket = step.ends_with(']') ? step.rfind('[') : step.npos;
    // Brackets count as a position only if a number stands in them; otherwise they belong to the
    // word, as in a label that reads "[new]".
    const auto position =
        bracket == step.npos ? std::nullopt : tryNumber<int>(step.substr(bracket + 1, step.size() - bracket - 2));
    Nodes found;
    for (const Node* parent : parents)
        collectShown(*parent, position ? step.substr(0, bracket) : step, found);
    if (!position)
        return found;
    // Positions start at 1 and run over the matches below all parents together. One out of range
    // finds nothing.
    return *position >= 1 && *position <= std::ssize(found) ? Nodes{found[*position - 1]} : Nodes();
}

} // namespace

Nodes findShown(const std::string& query) {
    Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene || query.empty())
        return {};
    Nodes found{scene};
    std::istringstream steps(query);
    for (std::string step; std::getline(steps, step, '/');)
        found = findBelow(found, step);
    // The steps look only at descendants, so the scene itself is matched here, and only when
    // nothing below it was.
    if (found.empty() && (scene->getName() == query || classOf(*scene) == query))
        return {scene};
    // Nodes of which neither is drawn above the other keep the order of the tree.
    std::ranges::stable_sort(found, [](const Node* a, const Node* b) { return a != b && a->isDrawnAbove(b); });
    return found;
}

std::optional<std::string> textOf(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node))
        return label->getString();
    if (const auto* button = dynamic_cast<const ControlButton*>(&node))
        return button->getTitleForState(button->getState());
    if (const auto* box = dynamic_cast<const EditBox*>(&node))
        return box->getText();
    return std::nullopt;
}

Vec2 middleOf(const Node& node) {
    return node.convertToWorldSpace(node.getContentSize().center());
}

void printTree(std::ostream& out, const Node& node, int depth) {
    out << std::string(2 * depth, ' ');
    // The name is left out where it would only repeat the class.
    if (!node.getName().empty() && node.getName() != classOf(node))
        out << node.getName() << ": ";
    out << classOf(node);
    if (const auto text = textOf(node); text && !text->empty())
        out << ' ' << std::quoted(*text);
    const Vec2 middle = middleOf(node);
    out << format(" at %.0f %.0f", middle.x, middle.y);
    if (const Size size = node.getContentSize(); size != Size())
        out << format(", %.0fx%.0f", size.width, size.height);
    out << (node.isVisible() ? "\n" : ", hidden\n");
    if (node.isVisible()) {
        for (const Node* child : node.getChildren())
            printTree(out, *child, depth + 1);
    }
}

} // namespace desktop
