/*
 * Chooses what a baked node plays and runs its clock. `switchAnimation` takes a model from the
 * manager, and `resetPlayInfo` prepares a record for each of its slots. `update` then moves the
 * clock through `setFramePosition`, until `reachEnd` finishes, loops or leaves a fade; drawing
 * reads the resulting frame and fraction. While `_finished` is false there is a model, which is
 * why several methods use `_model` untested.
 */
#include "bake/node/KivBakeNode.h"

#include "bake/file/KivSpineBakeManage.h"
#include "bake/node/KivMixAnimationBakeModel.h"
#include "engine/files/FolderOf.h"

using namespace engine;

KivBakeNode* KivBakeNode::create(const std::string& bakeName) {
    KivBakeNode* node = create();
    node->_bakeName = bakeName;
    // The base method leaves `_alwaysUpdated` false, so `stopAutoDraw` can still unschedule the
    // node.
    node->Node::scheduleUpdate();
    return node;
}

void KivBakeNode::setBakeDataFile(const std::string& path) {
    constexpr std::string_view kExtension = KivSpineBakeManage::kExtension;
    const std::string folder = folderOf(path);
    _bakeDataFile = path;
    _bakeName = path.substr(folder.size());
    if (path.empty())
        return _stopSelfDraw();
    if (_bakeName.find(kExtension) != std::string::npos)
        _bakeName.resize(_bakeName.size() - kExtension.size());
    KivSpineBakeManage::getInstance()->loadAnimationFile(_bakeName, folder, false);
}

std::vector<std::string> KivBakeNode::getAnimations() const {
    std::vector<std::string> names;
    KivSpineBakeManage::getInstance()->fetchAnimations(_bakeName, names);
    return names;
}

float KivBakeNode::getAnimDuration(const std::string& name) const {
    const KivAnimationBakeModel* model = KivSpineBakeManage::getInstance()->getAnimateByName(_bakeName, name);
    // 30 frames at a rate of 15 last 2 seconds. The rate belongs to the model, so another node's
    // `playAnimation` changes this result too.
    const int rate = model ? model->getCurrentFrameRate() : 0;
    return rate > 0 ? float(model->getTotalBakeFrame()) / float(rate) : 0;
}

void KivBakeNode::scheduleUpdate() {
    _alwaysUpdated = true;
    Node::scheduleUpdate();
}

void KivBakeNode::startAutoDraw() {
    _startSelfDraw();
    Node::scheduleUpdate();
}

void KivBakeNode::stopAutoDraw() {
    if (!_alwaysUpdated)
        unscheduleUpdate();
}

void KivBakeNode::setModel(KivAnimationBakeModel* model) {
    if (_model)
        _model->cancelEvents(this);
    _model = model;
}

void KivBakeNode::resetPlayInfo() {
    _firstUpdatePending = true;
    _finished = _paused = false;
    _currentFrame = 1;
    _framePosition = 1;
    _frameFraction = 0;
    _drawOrderCursor = 0;
    for (const auto& [key, slot] : _model->getSlotArr()) {
        BKAE_FRAME_PLAY& play = _playRecords[key];
        slot.initBKAE_FRAME_PLAY(play);
        play.attached = _attachedNodes.contains(slot.getSlotName());
        // Slot 7 needs 8 places. A map's entries keep their addresses, so the table may point at
        // them while more are added.
        _playRecordTable.resize(std::max<size_t>(_playRecordTable.size(), key + 1));
        _playRecordTable[key] = &play;
    }
}

bool KivBakeNode::switchAnimation(const std::string& name, bool loop) {
    const RefPtr held(this);
    stopCurrentAnimation();
    setModel(KivSpineBakeManage::getInstance()->getAnimateByName(_bakeName, name));
    // The listener may have started something else meanwhile.
    _finished = true;
    if (!_model)
        return false;
    resetPlayInfo();
    _loop = loop;
    return true;
}

bool KivBakeNode::playAnimation(const std::string& name, bool loop, float speed) {
    if (_bakeName.empty()) {
        _stopSelfDraw();
        return false;
    }
    const RefPtr held(this);
    if (switchAnimation(name, loop)) {
        startAutoDraw();
        // A speed of 1.5 gives 22.5, cut to 22. A negative one gives 0, at which the clock stands
        // still.
        _model->setCurrentFrameRate(std::max(0, truncatedToInt(speed * KivAnimationBakeModel::kNormalRate)));
        handleEvent(_eventCallback);
    }
    return true;
}

bool KivBakeNode::playMixAnimation(const std::string& name, bool loop, float duration, Vec2 offset) {
    if (!_finished && _model->isMixAnimation())
        return false;
    // The fade adds the father's offset itself.
    std::map<int32_t, BKAE_FRAME_PLAY> shown = _playRecords;
    for (auto& [key, play] : shown) {
        for (Vertex& vertex : play.vertices) {
            vertex.x -= _drawOffset.x;
            vertex.y -= _drawOffset.y;
        }
    }
    const auto fade = makeRef<KivMixAnimationBakeModel>();
    if (_model && fade->setMixInfo(_currentFrame, duration, std::move(shown), name, _model->getAimationName(),
                                   _bakeName, offset)) {
        setModel(fade);
        // A fade's clock starts at 0, not at 1. `finishMix` sets it to 1 for the animation that
        // follows.
        _framePosition = _frameFraction = 0;
        _currentFrame = 0;
        _loop = loop;
        _finished = false;
    } else {
        playAnimation(name, loop, 1);
    }
    return true;
}

void KivBakeNode::setBakeFrame(const KivBakeNodeFrame& frame) {
    const RefPtr held(this);
    _pose = frame;
    if (frame.animationName.empty())
        return _stopSelfDraw();
    if (!switchAnimation(frame.animationName, frame.loop))
        return;
    stopAutoDraw();
    _startSelfDraw();
    // Otherwise the first draw would work out the frame from `_framePosition` again and undo the
    // wrap that `reachEnd` makes for a looped pose.
    _firstUpdatePending = false;
    // The clock stands at 1 here, so 2 seconds at a rate of 15 lead to position 31.
    updateSelfFunc(frame.time, true);
}

bool KivBakeNode::stopCurrentAnimation() {
    if (_finished)
        return false;
    // Set before the listener is told, so that a stop from inside it returns at once.
    _finished = true;
    _paused = false;
    _model->cancelEvents(this);
    tell(RBN_STATE::Stopped);
    return true;
}

bool KivBakeNode::setPaused(bool paused) {
    if (_finished)
        return false;
    _paused = paused;
    tell(paused ? RBN_STATE::Paused : RBN_STATE::Resumed);
    return true;
}

void KivBakeNode::handleEvent(const EventCallback& callback) {
    if (_model)
        _model->handleEventByFrame(this, callback);
}

void KivBakeNode::tell(RBN_STATE state) {
    // Copies, since the listener may replace both.
    if (const Listener listener = _listener)
        listener(std::string(_model->getAimationName()), state);
}

void KivBakeNode::update(float dt) {
    // An attached node gets its time from its carrier, and would otherwise be moved on twice.
    if (_selfDraw)
        updateSelfFunc(dt, false);
}

void KivBakeNode::updateRealCurrentBakeFrame(float position) {
    _drawOrderCursor = 0;
    setFramePosition(position);
}

void KivBakeNode::setFramePosition(float position) {
    // Also for NaN.
    _framePosition = position > 0 ? std::min(position, float(INT32_MAX)) : 0;
    // Position 3.25 gives frame 4 and fraction 0.25, a quarter of the way from frame 3. The sum is
    // a double and is limited to the frame count before it becomes an int, so it cannot overflow.
    const float whole = std::floor(_framePosition);
    _frameFraction = _framePosition - whole;
    _currentFrame = int(std::min<double>(whole + 1.0, _model ? _model->getTotalBakeFrame() : 1));
}

void KivBakeNode::updateSelfFunc(float dt, bool setPose) {
    if (!_model)
        return;
    const RefPtr held(this);
    // This precedes the checks, so attached nodes play on while this one is paused or finished.
    // Their listeners may also stop this node, hence the test of `_finished` afterwards.
    updateAttachedNodes(dt, setPose);
    if (_finished)
        return;
    if (!_paused)
        setFramePosition(_framePosition + float(_model->getCurrentFrameRate()) * dt);
    if (_framePosition >= _model->getTotalBakeFrame() - 1.0 + _model->getLastDrawOverTime())
        reachEnd(setPose);
}

void KivBakeNode::reachEnd(bool setPose) {
    const int totalFrames = _model->getTotalBakeFrame();
    if (_model->isMixAnimation()) {
        finishMix();
    } else if (!_loop) {
        _finished = true;
        _currentFrame = totalFrames;
        tell(RBN_STATE::Finished);
    } else if (setPose) {
        // With 30 frames, position 64.5 shows frame 5 at fraction 0.5, while `_framePosition`
        // stays at 64.5.
        _currentFrame = int(int64_t(_framePosition) % totalFrames) + 1;
    } else {
        // The fraction is kept for an even loop: 30.4 becomes 1.4. Whole frames beyond the end are
        // dropped.
        updateRealCurrentBakeFrame(_frameFraction + 1);
    }
}

KivMixAnimationBakeModel& KivBakeNode::mix() const {
    return static_cast<KivMixAnimationBakeModel&>(*_model);
}

void KivBakeNode::finishMix() {
    // Holds the fade while the listener runs. If that has put another model in its place, the
    // listener's choice stands.
    const RefPtr fade(&mix());
    tell(RBN_STATE::MixFinished);
    if (_model.get() != fade.get())
        return;
    setModel(fade->getNextAnimation());
    resetPlayInfo();
}
