#pragma once

#include "Classes/Scene/AsyncProcessProtocol.h"
#include "engine/base/Ref.h"

namespace engine {
class Texture;
}

/// Loads everything in a record in the background, and reports each finished load and then the end. A load that fails
/// counts as finished.
class LaunchProcess : public engine::Ref {
public:
    /// Neither argument is owned.
    static LaunchProcess* create(AsyncProcessProtocol* protocol, ResourceRecord* record);

    LaunchProcess(AsyncProcessProtocol* protocol, ResourceRecord* record) : _protocol(protocol), _record(record) {}

    /// Returns at once; all reports come in later frames, for as long as this object is held.
    virtual void startProcess();
    virtual ResourceRecord* getDataInfo() const { return _record; }

    void addSpriteFramesWithFile(const std::string& sheet);
    void addSpriteFramesWithFileCallBack(engine::Texture* texture, const std::string& sheet);
    void addMusicWithFile(const std::string& file);

private:
    void startLoad(const std::string& name, const std::string& kind);
    void step();
    void complete();

    engine::WeakPtr<AsyncProcessProtocol> _protocol;
    ResourceRecord* _record;
    int _total = 0;
    int _finished = 0;
};
