/*
 * Bakes a skeleton by posing it at evenly spaced times and recording each slot's picture, corners
 * and opacity. `bakeSkeleton` checks the recipe's events, starts a bake run and gives each
 * animation its own `AnimationCapture`, which sets up slots and points, captures frame after frame
 * and then finishes the model. Finishing is what hands a model to the manager, so a failure has to
 * be undone there. All captures pose the same skeleton, one after the other.
 */
#include "bake/file/SkeletonBaker.h"

#include "bake/file/KivSpineBakeManage.h"
#include "runtimes/skeleton/Skeleton.h"

#include <stdexcept>

using namespace engine;
using skeleton::Animation;
using skeleton::Skeleton;

namespace {

constexpr int kMostFrames = 32768;
constexpr uint16_t kQuadIndices[] = {0, 1, 2, 2, 3, 0};

[[noreturn]] void refuse(const std::string& what, const std::string& name) {
    throw std::invalid_argument(what + " \"" + name + '"');
}

Vec2 placeOf(const Skeleton& skeleton, const std::string& boneName) {
    const skeleton::Bone* bone = skeleton.findBone(boneName);
    if (!bone)
        refuse("there is no bone", boneName);
    return bone->world.origin;
}

void captureSlot(const Skeleton& skeleton, const skeleton::Slot& slot, KivSlotBakeModel& model) {
    const skeleton::Attachment* attachment = skeleton.getAttachment(slot);
    if (!attachment || !attachment->frame)
        return model.bakeFrameSkip();
    Quad quad = skeleton.quadOf(slot, *attachment);
    quad.setColor(vertexColor(Color3B::white(), toByte(slot.opacity), true));
    // In the order in which a replacement skin gives a quad its corners.
    std::array corners{quad.bottomRight, quad.bottomLeft, quad.topLeft, quad.topRight};
    // The capture cuts fractions off, which would shrink a picture that lies round the origin by up to two points.
    for (Vertex& corner : corners) {
        corner.x = std::round(corner.x);
        corner.y = std::round(corner.y);
        // Written as a negated test so that NaN, for which each of these comparisons is false, is
        // refused too. Keeping only 16 bits would turn 40000 into -25536.
        if (!(std::abs(corner.x) <= INT16_MAX && std::abs(corner.y) <= INT16_MAX))
            refuse("a position does not fit 16 bits in the slot", model.getSlotName());
    }
    model.bakeFrameInfo(*slot.picture, *slot.picture, attachment->frame->getTexture(), BlendFunc::kPremultiplied,
                        {corners, kQuadIndices});
}

class AnimationCapture {
public:
    // The duration is rounded to whole steps, with one as the least. Half a second at 15 frames a
    // second is 7.5, so 8 steps, from which `run` makes 10 frames: steps 0 to 8, and the end once
    // more.
    AnimationCapture(Skeleton& skeleton, const Animation& animation, const BakeRecipe& recipe)
        : _skeleton(skeleton), _animation(animation), _recipe(recipe),
          _steps(std::max(1, truncatedToInt(std::round(animation.duration * recipe.frameRate)))),
          _model(makeRef<KivAnimationBakeModel>(recipe.bakeName, animation.name)) {}

    void run() {
        if (_steps >= kMostFrames)
            refuse("there are too many frames in the animation", _animation.name);
        begin();
        for (int step = 0; step <= _steps; ++step)
            captureFrame(_animation.duration * step / _steps);
        // A node ends one frame before the last, and then stays somewhere between the last two.
        captureFrame(_animation.duration);
        _model->setBakeFinish(0);
        // Tested after `setBakeFinish`, which drops unused slots and trims the draw orders to
        // match. The model may be with the manager by then; the exception makes `bakeSkeleton`
        // release it.
        if (const char* fault = _model->findFault())
            refuse(fault + std::string(" in the animation"), _animation.name);
    }

private:
    void begin() {
        _model->setCurrentFrameRate(_recipe.frameRate);
        // `captureFrame` finds these pointers by slot index, so they must be added in index order.
        // They stay valid as more slots come, because a map does not move its entries.
        for (const skeleton::SlotData& slot : _skeleton.getData().slots)
            _slots.push_back(&_model->addSlotByName({slot.name, slot.getIndex()}));
        _skeleton.setToSetupPose();
        _skeleton.updateWorldTransform();
        for (const std::string& point : _recipe.points) {
            _model->addboneAttachNames(point);
            _model->bakeAModePointBeginPos(point, placeOf(_skeleton, point));
        }
    }

    void captureFrame(float time) {
        _skeleton.setToSetupPose();
        _skeleton.apply(_animation, time, 1);
        _skeleton.updateWorldTransform();

        _model->drawOneFrame();
        _model->updateDrawOrder(_skeleton.getDrawOrder());
        for (const skeleton::Slot& slot : _skeleton.getDrawOrder())
            captureSlot(_skeleton, slot, *_slots[slot.getData().getIndex()]);
        // Goes by the model's names, which hold a point once even if the recipe repeats it. Two
        // places in one frame would count as a fault.
        for (const std::string& point : _model->getAllboneAttachNames())
            _model->bakeAModePoint(point, placeOf(_skeleton, point));
        for (const BakeRecipe::Event& event : _recipe.events) {
            // Frames count from 1. At 15 a second, an event at 0.4 s belongs to frame 6, one at 0
            // to frame 1, and one past the end to frame `_steps`.
            const int frame = std::clamp(truncatedToInt(std::round(event.time * _recipe.frameRate)), 1, _steps);
            if (event.animation == _animation.name && frame == _model->getTotalBakeFrame())
                _model->addEventData(event.name);
        }
    }

    Skeleton& _skeleton;
    const Animation& _animation;
    const BakeRecipe& _recipe;
    const int _steps;
    const RefPtr<KivAnimationBakeModel> _model;
    /// By slot index.
    std::vector<KivSlotBakeModel*> _slots;
};

} // namespace

void bakeSkeleton(Skeleton& skeleton, const BakeRecipe& recipe) {
    for (const BakeRecipe::Event& event : recipe.events) {
        if (!skeleton.getData().findAnimation(event.animation))
            refuse("there is no animation", event.animation);
    }
    KivSpineBakeManage* manager = KivSpineBakeManage::getInstance();
    manager->startBake(recipe.bakeName);
    try {
        for (const Animation& animation : skeleton.getData().animations)
            AnimationCapture(skeleton, animation, recipe).run();
    } catch (...) {
        // Removes the whole bake, including the animations finished before the one that failed.
        manager->releaseAimationFile(recipe.bakeName);
        throw;
    }
}
