/*
 * Preloads the entries of a record and counts them off. startProcess() fixes the total and starts
 * all loads at once; each load's callback ends in step(), which reports the share done and, at the
 * last one, calls complete(). The counters are not reset, so an object serves for one run.
 */
#include "Classes/Scene/LaunchProcess.h"

#include "engine/audio/Audio.h"
#include "engine/base/MainThread.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

using namespace engine;

LaunchProcess* LaunchProcess::create(AsyncProcessProtocol* protocol, ResourceRecord* record) {
    return autoreleased<LaunchProcess>(protocol, record);
}

void LaunchProcess::startProcess() {
    // Works on a copy, so the loop does not depend on the owner's map, and a null record counts as
    // an empty one.
    const ResourceRecord record = _record ? *_record : ResourceRecord();
    _total = static_cast<int>(record.size());
    // With no entries step() would never run, so the end is posted separately.
    if (record.empty())
        postToMainThread(whileAlive(this, [this] { complete(); }));
    for (const auto& [name, kind] : record)
        startLoad(name, kind);
}

void LaunchProcess::startLoad(const std::string& name, const std::string& kind) {
    // Music and effects both fall through to the last branch and are preloaded as audio.
    if (kind == ResourceKind::kSheet)
        addSpriteFramesWithFile(name);
    else if (kind == ResourceKind::kTexture)
        TextureCache::getInstance()->addImageAsync(name, whileAlive(this, [this](Texture*) { step(); }));
    else
        addMusicWithFile(name);
}

void LaunchProcess::addSpriteFramesWithFile(const std::string& sheet) {
    // The sheet "ui" loads ui.png first and reads ui.plist in the callback. The name is captured
    // by value because the caller's string may be gone by then.
    const auto onLoaded = [this, sheet](Texture* texture) { addSpriteFramesWithFileCallBack(texture, sheet); };
    TextureCache::getInstance()->addImageAsync(sheet + ".png", whileAlive(this, onLoaded));
}

void LaunchProcess::addSpriteFramesWithFileCallBack(Texture*, const std::string& sheet) {
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet + ".plist");
    step();
}

void LaunchProcess::addMusicWithFile(const std::string& file) {
    Audio::getInstance()->preload(file, whileAlive(this, [this](bool) { step(); }));
}

void LaunchProcess::step() {
    ++_finished;
    // The third of four loads reports 100 * 3 / 4 = 75.
    if (_protocol)
        _protocol->updateTimerProcess("", 100.0f * static_cast<float>(_finished) / static_cast<float>(_total));
    if (_finished == _total)
        complete();
}

void LaunchProcess::complete() {
    // Must stay the last step: MBaseScene::onComplete drops its reference to this object, which
    // may destroy it.
    if (_protocol)
        _protocol->onComplete();
}
