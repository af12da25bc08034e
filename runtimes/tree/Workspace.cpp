#include "runtimes/tree/Workspace.h"

#include "engine/base/Log.h"
#include "runtimes/tree/CFileManager.h"
#include "runtimes/tree/format/Tree.h"

#include <utility>

namespace behaviac {
namespace {

std::string readFile(const std::string& path) {
    CFileManager* files = CFileManager::GetInstance();
    const std::unique_ptr<IFile> file = files ? files->FileOpen(path) : nullptr;
    std::string text(file ? file->GetSize() : 0, '\0');
    if (!file || !file->Read(text.data(), file->GetSize()))
        throw TreeError(1, "the file is missing or empty");
    return text;
}

std::vector<std::string> versionsOf(const std::string& path) {
    CFileManager* files = CFileManager::GetInstance();
    return files ? files->versionsOf(path) : std::vector{path};
}

} // namespace

Workspace* Workspace::GetInstance() {
    static auto* instance = new Workspace;
    return instance;
}

void Workspace::start() {
    if (_loader && !std::exchange(_started, true))
        _loader->load();
}

void Workspace::Cleanup() {
    if (std::exchange(_started, false))
        _loader->unLoad();
    _trees.clear();
    _faultyFiles.clear();
}

std::shared_ptr<const Tree> Workspace::load(const std::string& path, const std::shared_ptr<const AgentMeta>& meta) {
    if (const auto known = _trees.find(path); known != _trees.end() && known->second->meta == meta)
        return known->second;
    for (const std::string& file : versionsOf(_folder + path + ".xml")) {
        try {
            auto tree = std::make_shared<const Tree>(Tree::parse(readFile(file), meta));
            return _trees[path] = std::move(tree);
        } catch (const TreeError& error) {
            if (_faultyFiles.insert(file).second)
                engine::log::error("%s:%d: %s; the file does not run", file.c_str(), error.line, error.what());
        }
    }
    return nullptr;
}

} // namespace behaviac
