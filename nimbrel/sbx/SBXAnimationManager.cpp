/*
 * Makes the action of a sound keyframe, which plays the file and, if switched on, posts the
 * sound's id.
 */
#include "nimbrel/sbx/SBXAnimationManager.h"

#include "engine/action/Actions.h"
#include "engine/audio/Audio.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/NotificationCenter.h"

using namespace engine;

namespace nimbrel {

Action* SBXAnimationManager::actionForSound(const std::string& file) const {
    // Captures a copy of the name, because the action runs later; switches and prefix are read at
    // that time.
    return act::call([file] {
        if (!EngineConfig::getSBXAudioEnable())
            return;
        const int id = Audio::getInstance()->play(EngineConfig::getSbxEfxPrefix() + file);
        if (EngineConfig::pushNotificationWhenSBXSoundPlayed())
            NotificationCenter::getInstance()->post("SBX_PLAY_SOUND", {.value = id});
    });
}

} // namespace nimbrel
