/*
 * Writes an expanded tree element as XML and has behaviac parse that text against the catalogue
 * before it is returned, so a fault surfaces here rather than in the game. The writer keeps one
 * source location per output line, which turns the line of a parse fault back into a place in the
 * source.
 */
#include "tools/script/TreeCompiler.h"

#include "nimbrel/script/agent/Catalogue.h"
#include "runtimes/tree/format/Tree.h"

namespace tools {

namespace {

using behaviac::AgentMeta;

/// The names and types of the catalogue, without its rules.
std::shared_ptr<const AgentMeta> describeCatalogue() {
    using namespace kiv;
    auto meta = std::make_shared<AgentMeta>(kAgentType);
// The macros must stand before the include, since each catalogue entry expands to one
// registration. The null function pointer only carries the signature's type and isn't called.
#define PROPERTY(Type, name) meta->RegisterMemberProperty(#name, {behaviac::kTypeOf<Type>});
#define METHOD(Result, name, parameters, ...)                                                                          \
    meta->RegisterMethod(#name, {behaviac::signatureOf(static_cast<Result(*) parameters>(nullptr))});
#include "nimbrel/script/agent/Catalogue.def"
    return meta;
}

/// Begins every element on a line of its own, so that the line of a fault leads back to its source.
class TreeWriter {
public:
    void write(const Element& element) {
        if (element.tag.empty())
            return writeText(element.text);
        if (!_lines.empty())
            _xml += '\n';
        _lines.push_back(element.where);
        _xml += "<" + element.tag;
        for (const Attribute& attribute : element.attributes) {
            _xml += " " + attribute.name + "=\"";
            writeText(attribute.value);
            _xml += '"';
        }
        _xml += ">";
        for (const Element& child : element.children)
            write(child);
        _xml += "</" + element.tag + ">";
    }

    const std::string& xml() const { return _xml; }
    const Location& sourceOf(int line) const { return _lines.at(line - 1); }

private:
    // A raw newline would shift the line count that sourceOf relies on. Escaping goes first, or
    // the ampersand of the inserted reference would itself be escaped.
    void writeText(std::string_view text) { _xml += replaceAll(escapeXml(text), "\n", "&#10;"); }

    std::string _xml;
    std::vector<Location> _lines;
};

} // namespace

std::string compileTree(Element tree) {
    static const auto catalogue = describeCatalogue();
    tree.allowOnly("name agent");
    // The name is accepted but left out of the written tree.
    tree.take("name");
    if (!tree.find("agent"))
        tree.set({"agent", kiv::kAgentType, tree.where});

    TreeWriter writer;
    writer.write(tree);
    try {
        behaviac::Tree::parse(writer.xml(), catalogue);
    } catch (const behaviac::TreeError& fault) {
        throw SourceError(writer.sourceOf(fault.line), fault.what());
    }
    return writer.xml() + '\n';
}

std::string treeFileOf(const std::string& name) {
    return std::string(kiv::kTreeFolder) + "/" + name + ".xml";
}

} // namespace tools
