/*
 * Compiles an expanded scene tree into the bytes of a scene file and a list of the things it needs
 * from other assets. A SceneWriter collects the timelines before anything is written, so nodes can
 * use one that is declared after them. It then goes through the scene's children once and fills
 * one shared message with the node tree, scripts, functions and batch frames. The timelines are
 * written last, because one without a length takes it from the latest key reported so far. The
 * overload for XML text parses and expands first, then compiles with the default, non-strict
 * options.
 */
#include "tools/scene/SceneCompiler.h"

#include "tools/scene/NodeWriter.h"
#include "tools/scene/ParticleModules.h"
#include "tools/source/Expander.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

namespace tools {

namespace {

namespace info = NimbrelInfo;

/// The reader's parser gives up at 100 nested messages, of which the keys of a node take up to six.
constexpr int kDeepestNode = 94;

/// The same scene gives the same bytes, whatever order its maps have in memory.
std::string serialize(const info::KivFile& file) {
    std::string bytes;
    {
        // The block ends before the bytes are returned because the coded stream gives back unused
        // buffer space in its destructor; until then the string can be longer than the message.
        google::protobuf::io::StringOutputStream output(&bytes);
        google::protobuf::io::CodedOutputStream coded(&output);
        coded.SetSerializationDeterministic(true);
        file.SerializeToCodedStream(&coded);
    }
    return bytes;
}

// Appends to the list, so a second function or batch frame of the same name extends the first
// one's entry.
void addWords(google::protobuf::RepeatedPtrField<std::string>& list, const std::string& text) {
    for (const std::string& word : words(text))
        *list.Add() = word;
}

// Serves one scene and one call of write(). It keeps references to the scene and the options, so
// both must outlive it.
class SceneWriter {
public:
    SceneWriter(const Element& scene, const SceneOptions& options)
        : _scene(scene), _options(options), _values(_file), _timelines(scene, options.strict) {}

    CompiledScene write() {
        _scene.allowOnly("name sheets");
        for (const Element& child : _scene.children) {
            // Any tag that is not known here is taken for the root node. Timelines and sounds are
            // passed over, as the constructor has read them already.
            if (child.tag == "script")
                writeScript(child);
            else if (child.tag == "function")
                writeFunction(child);
            else if (child.tag == "batchFrame")
                writeBatchFrame(child);
            else if (!Timelines::reads(child))
                writeRoot(child);
        }
        if (!_file.has_root())
            throw SourceError(_scene.where, "the scene has no root node");
        _timelines.write(_file, _values);
        std::vector<Reference> references = _values.references();
        // Trees are named by scripts and not by property values, so the value writer has not noted
        // them.
        references.insert(references.end(), _trees.begin(), _trees.end());
        return {serialize(_file), std::move(references)};
    }

private:
    void writeRoot(const Element& source) {
        if (_file.has_root())
            throw SourceError(source.where, "a scene has only one root node");
        writeNode(source, *_file.mutable_root(), 1);
        // Can be checked only after writeNode, which fills in the animated properties. Scenes
        // whose name ends in ".kivanim" may animate their root.
        const bool isAnimationFile = _scene.value("name").ends_with(".kivanim");
        if (_options.strict && !isAnimationFile && !_file.root().animatedproperties().empty())
            throw SourceError(source.where, "the root cannot be animated: that would stop the actions that the game "
                                            "runs on it. Animate a <Node> inside it");
    }

    // Unfolding comes before NodeWriter, which therefore meets flat properties. The unfolded copy
    // is a temporary that lives until the call returns.
    void writeNode(const Element& source, info::Node& node, int depth) {
        if (source.tag == "KParticleSystem")
            writeUnfoldedNode(withModulesUnfolded(source), node, depth);
        else
            writeUnfoldedNode(source, node, depth);
    }

    // The root has depth 1, so 94 levels pass and the 95th is refused before it is written.
    void writeUnfoldedNode(const Element& source, info::Node& node, int depth) {
        if (depth > kDeepestNode)
            throw SourceError(source.where, "nodes are nested deeper than " + std::to_string(kDeepestNode));
        NodeWriter(source, _options, _values, _timelines).write(node);
        // Names must be unique in the whole scene, not just among siblings. try_emplace leaves the
        // first place untouched, so the error can point to it. Nodes without a name are exempt.
        if (const std::string name = source.value("name"); _options.strict && !name.empty()) {
            if (const auto [first, isNew] = _members.try_emplace(name, source.where); !isNew)
                throw SourceError(source.where, "the name " + inQuotes(name) + " is taken at " + first->second.text());
        }
        for (const Element& child : source.children) {
            if (child.tag != "track" && child.tag != "property" && !Timelines::reads(child))
                writeNode(child, *node.add_children(), depth + 1);
        }
    }

    // Creates the message on first use, so a scene without scripts or functions has none.
    info::Trovik& scripts() {
        _file.mutable_trovik()->set_istroviknode(true);
        return *_file.mutable_trovik();
    }

    void writeScript(const Element& script) {
        script.allowOnly("tree on key");
        const std::string& tree = script.required("tree");
        // Called only for its error; the text itself is stored below. Without strict, any word
        // passes.
        if (_options.strict)
            located(script.where, [&] { toChoice(script.required("on"), "btn msg func"); });
        // Triggers are keyed by tree, so a second one would overwrite the first without notice.
        if (scripts().troviktrees().contains(tree))
            throw SourceError(script.where, "the file can hold only one trigger for the tree " + inQuotes(tree));
        _trees.push_back({Reference::Kind::Tree, tree, script.where});
        info::Trovik::TrovikTree& trigger = (*scripts().mutable_troviktrees())[tree];
        trigger.set_treetype(script.required("on"));
        trigger.set_treename(script.required("key"));
    }

    void writeFunction(const Element& function) {
        function.allowOnly("name bools strings");
        info::Trovik::FuncParamInfo& parameters = (*scripts().mutable_funcparamindexs())[function.required("name")];
        addWords(*parameters.mutable_boolkeys(), function.value("bools"));
        addWords(*parameters.mutable_stringkeys(), function.value("strings"));
    }

    void writeBatchFrame(const Element& frame) {
        frame.allowOnly("name textures");
        info::BatchKiv& table = *_file.mutable_batchkiv();
        auto& list = frame.find("name") ? (*table.mutable_frames())[frame.value("name")] : *table.mutable_textures();
        addWords(*list.mutable_texturename(), frame.value("textures"));
    }

    const Element& _scene;
    const SceneOptions& _options;
    // Must be declared before _values, whose constructor already adds a string to this message.
    info::KivFile _file;
    ValueWriter _values;
    Timelines _timelines;
    std::map<std::string, Location> _members;
    std::vector<Reference> _trees;
};

} // namespace

std::string compileScene(std::string_view xml) {
    Element root = expand(parseXml({"scene", std::string(xml)}));
    // The new element holds a copy of the old root before it replaces it, and takes its place so
    // that errors about the scene point there.
    if (root.tag != "scene")
        root = {.tag = "scene", .children = {root}, .where = root.where};
    return compileScene(root, {}).bytes;
}

CompiledScene compileScene(const Element& scene, const SceneOptions& options) {
    return SceneWriter(scene, options).write();
}

// Reads the declarations only; no node is compiled, so errors in node properties do not show up
// here.
Words timelineNames(const Element& scene) {
    return Timelines(scene, false).names();
}

} // namespace tools
