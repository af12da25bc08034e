/*
 * Compiles each tree found under "scripts" and emits it. All trees are gathered first, since one
 * source may hold several, and each is then handled in its own attempt.
 */
#include "tools/builder/Trees.h"

#include "tools/script/TreeCompiler.h"

namespace tools {

namespace {

/// Any constant may end up on a label.
void noteCharacters(const Element& element, Characters& characters) {
    characters.note(element.text, element.where);
    for (const Element& child : element.children)
        noteCharacters(child, characters);
}

} // namespace

void buildTrees(Build& build, Characters& characters) {
    const auto trees = build.gather(build.sources.under("scripts", ".xml"), [&](const Source* source) {
        return namedItems(build.sources.expanded(*source), "tree", "trees", source->path.stem());
    });
    for (const Element& tree : trees) {
        build.attempt([&] {
            build.emit(treeFileOf(tree.value("name")), compileTree(tree), tree.where);
            // Comes after compileTree, so a tree that fails to compile adds no characters.
            noteCharacters(tree, characters);
        });
    }
}

} // namespace tools
