#pragma once

#include "bake/file/KivBakeSpineIO.h"
#include "engine/base/Bytes.h"

/// Keeps the bake files. It reads each once, decodes an animation when it is first asked for, and gives the same model
/// to everybody. A bake's name is that of its file without folder and ".rb".
class KivSpineBakeManage : public engine::Ref {
public:
    static constexpr const char* kExtension = ".rb";

    static KivSpineBakeManage* getInstance();

    /// The folder ends in "/" or is empty. A name is loaded once, also when its file is missing. On demand, the index
    /// comes through the Java side, and so does each record unless `EngineConfig::isCharacterRbCache`.
    void loadAnimationFile(const std::string& bakeName, const std::string& folder, bool onDemand);
    /// Nodes keep the animation they show. The bake may be loaded again.
    void releaseAimationFile(const std::string& bakeName) { _bakes.erase(bakeName); }

    /// Null for an unknown name. A file with a damaged record gives way to the one that it hides, with a line in the
    /// log.
    KivAnimationBakeModel* getAnimateByName(const std::string& bakeName, const std::string& animationName);
    /// Appends the names in the file's index.
    void fetchAnimations(const std::string& bakeName, std::vector<std::string>& names) const;

    // A bake run.
    void startBake(const std::string& bakeName) { _currentBakeName = bakeName; }
    /// A model that is there under the name stays.
    void setCurrentAnimationBakeModel(const std::string& animationName, KivAnimationBakeModel* model);
    /// Writes the models of every bake that is kept, each bake to its own file.
    void endBakeSaveToFile(const std::string& folder) const;

    // For callers outside this repository.
    /// Loads that are under way come to nothing.
    static void destoryInstance();
    /// Tools get the same service.
    KivSpineBakeManage* setInNimbrelToolMode() { return this; }
    /// Reads on a worker; the bake is there in a later frame.
    void loadAnimationFileAsync(const std::string& bakeName, const std::string& folder, bool onDemand);

private:
    struct File {
        std::string path;
        BakeIndex index;
        /// Empty when the records are fetched on demand.
        engine::Bytes bytes;
    };
    struct Bake {
        File file;
        BakeModels models;
    };

    /// For any thread.
    static File _parseProtoData(const std::string& path, bool onDemand);
    static File readFirstWhole(std::span<const std::string> paths, bool onDemand);
    /// Takes the file that this one hides in its place, if there is one.
    static bool giveWay(File& file);
    static engine::RefPtr<KivAnimationBakeModel> readRecord(const File& file, BakeRange range);

    std::map<std::string, Bake> _bakes;
    std::string _currentBakeName;
};
