/*
 * Plays the costume's timelines and keeps a state that decides what a later request or a finished
 * timeline leads to. playSbxAnim changes both, whereas the random waiting poses and the win pose
 * play without touching the state. Once the "shoot" timeline has finished, the state becomes
 * "shootAnim", and playShootEnd then plays the proper ending instead of cutting to a resting pose.
 */
#include "Classes/Game/GameUI/Shooter/CosPlayRole.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

struct StartPose {
    const char* timeline;
    const char* state;
};

// Indexed by Pose, so the order must match the enum. The last entry plays "buy" but sets the state
// to "gameOver".
constexpr std::array<StartPose, 6> kPoses = {{{"static", "static"},
                                              {"showAnimation", "showAnimation"},
                                              {"normal", "normal"},
                                              {"win", "win"},
                                              {"gameOver", "gameOver"},
                                              {"buy", "gameOver"}}};

constexpr std::array<std::string_view, 4> kStatesThatDoNotAim = {"normal2", "normal1", "good", "perfect"};
constexpr int kNervousShots = 10;

} // namespace

CosPlayRole* CosPlayRole::LoadFromSBXI(int number, int pose) {
    auto* costume = SceneFile(format("CosPlayRole_%d", number)).read<CosPlayRole>();
    if (costume)
        costume->setContent(pose, number);
    return costume;
}

void CosPlayRole::setContent(int pose, int number) {
    _costumeIndex = number - 1;
    if (pose < 0 || pose >= std::ssize(kPoses))
        return;
    playSbxAnim(kPoses[pose].timeline);
    _state = kPoses[pose].state;
}

void CosPlayRole::playSbxAnim(const std::string& name) {
    // A refused shot leaves the state alone too, so playShootEnd will not end a pose that never
    // began.
    if (name == "shoot" && std::ranges::count(kStatesThatDoNotAim, _state) > 0)
        return;
    _state = name;
    playAnim(name);
}

void CosPlayRole::randomWaitState() {
    playAnim(Random::effects().below(2) == 0 ? "normal" : "normal1");
}

void CosPlayRole::playSbxAnimWin() {
    playAnim("win");
}

void CosPlayRole::playShootEnd() {
    const int shots = screen::game()->getStepNum();
    // Here the shooting timeline has not finished yet. A step number from 1 to 10 leads to
    // "nervous"; 0 or 11 leads to "normal".
    if (_state == "shoot" || _state == "shoot copy")
        playSbxAnim(shots >= 1 && shots <= kNervousShots ? "nervous" : "normal");
    else if (_state == "shootAnim")
        playSbxAnim("shootEnd");
}

void CosPlayRole::completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) {
    QCoreLayer::completedAnimationSequenceNamed(name, sequenceId, tag);
    if (name == "normal" || name == "shootEnd" || name == "shoot")
        playCallBack(name);
}

void CosPlayRole::playCallBack(const std::string& name) {
    if (name == "shoot")
        _state = "shootAnim";
    else
        randomWaitState();
}

void CosPlayRole::playSoundEffectDelay() {
    Sound::Shared()->playSoundEffect("girl_4.mp3");
}

void CosPlayRole::playSbxAnimWinFinish() {
    Sound::Shared()->playSoundEffect("girl_7.mp3");
}
