#pragma once

#include <string>
#include <utility>

namespace engine {

/// Process-wide switches through which the game tunes the engine and the scene readers. They have no lock: set them on
/// the main thread, and those that loader threads read before the first load.
class EngineConfig {
public:
    EngineConfig() = delete;

    /// Put before the file name of the older reader's sound keyframes.
    static std::string getSbxEfxPrefix() { return _sbxEfxPrefix; }
    static void setSbxEfxPrefix(std::string text) { _sbxEfxPrefix = std::move(text); }

    /// While off, the sound keyframes of timelines do nothing.
    static bool getSBXAudioEnable() { return _sbxAudioEnable; }
    static void setSBXAudioEnable(bool on) { _sbxAudioEnable = on; }

    /// Scene readers take frames by bare name instead of loading the sheet that the file names.
    static bool getIgnoreSBXPath() { return _ignoreSBXPath; }
    static void setIgnoreSBXPath(bool on) { _ignoreSBXPath = on; }

    /// The older reader makes every node cascade its opacity.
    static bool getOpacitySBXEnable() { return _opacitySBXEnable; }
    static void setOpacitySBXEnable(bool on) { _opacitySBXEnable = on; }

    /// The older reader makes every node cascade its colour.
    static bool getColorSBXEnable() { return _colorSBXEnable; }
    static void setColorSBXEnable(bool on) { _colorSBXEnable = on; }

    /// The older reader posts "SBX_PLAY_SOUND" for each sound keyframe.
    static bool pushNotificationWhenSBXSoundPlayed() { return _pushNotificationWhenSBXSoundPlayed; }
    static void setPushNotificationWhenSBXSoundPlayed(bool on) { _pushNotificationWhenSBXSoundPlayed = on; }

    /// Showing a particle system restarts it, hiding stops it.
    static bool getParticleVisibleReset() { return _particleVisibleReset; }
    static void setParticleVisibleReset(bool on) { _particleVisibleReset = on; }

    /// Particle colours follow the displayed opacity.
    static bool getParticleOpacity() { return _particleOpacity; }
    static void setParticleOpacity(bool on) { _particleOpacity = on; }

    /// A hidden particle system skips its update.
    static bool isParticleUpdateOptimize() { return _particleUpdateOptimize; }
    static void setParticleUpdateOptimize(bool on) { _particleUpdateOptimize = on; }

    /// Setting the particle total keeps the emission rate.
    static bool isSBXParticleUseEmitrate() { return _sbxParticleUseEmitrate; }
    static void setSBXParticleUseEmitrate(bool on) { _sbxParticleUseEmitrate = on; }

    /// The older reader takes a particle texture from "displayFrame" instead of "texture".
    static bool isSBXParticleUseTexturePlist() { return _sbxParticleUseTexturePlist; }
    static void setSBXParticleUseTexturePlist(bool on) { _sbxParticleUseTexturePlist = on; }

    /// The older reader groups particles with their emitter after a texture property.
    static bool isSBXParticlePositionTypeSettable() { return _sbxParticlePositionTypeSettable; }
    static void setSBXParticlePositionTypeSettable(bool on) { _sbxParticlePositionTypeSettable = on; }

    /// The same after a sprite-frame property.
    static bool isParticlePositionTypeGroupWhenSetTexture() { return _particlePositionTypeGroupWhenSetTexture; }
    static void setParticlePositionTypeGroupWhenSetTexture(bool on) { _particlePositionTypeGroupWhenSetTexture = on; }

    /// Loaded in place of a missing picture; none while empty.
    static std::string getDefaultEmptyPic() { return _defaultEmptyPic; }
    static void setDefaultEmptyPic(std::string text) { _defaultEmptyPic = std::move(text); }

    /// A missing picture is tried as ".webp".
    static bool isPictureReplaceWebp() { return _pictureReplaceWebp; }
    static void setPictureReplaceWebp(bool on) { _pictureReplaceWebp = on; }

    /// An unknown frame name is loaded as a picture file and cached as a frame.
    static bool getAutoAddSingleImage2Cache() { return _autoAddSingleImage2Cache; }
    static void setAutoAddSingleImage2Cache(bool on) { _autoAddSingleImage2Cache = on; }

    /// Two threads decode pictures instead of one.
    static bool isAddImageAsyncWith2Threads() { return _addImageAsyncWith2Threads; }
    static void setAddImageAsyncWith2Threads(bool on) { _addImageAsyncWith2Threads = on; }

    /// A sound is taken from the ".ogg" file of its name where there is one.
    static bool isAndroidMp3ReplaceOgg() { return _androidMp3ReplaceOgg; }
    static void setAndroidMp3ReplaceOgg(bool on) { _androidMp3ReplaceOgg = on; }

    /// The API level from which a phone mixes effects itself; without effect on a desktop.
    static int minAudioCacheSupportAndroidSystemVersion() { return _minAudioCacheSupportAndroidSystemVersion; }
    static void setMinAudioCacheSupportAndroidSystemVersion(int value) {
        _minAudioCacheSupportAndroidSystemVersion = value;
    }

    /// A bitmap font's own size is not divided by the content scale factor.
    static bool isIgnoreScaleFactor4Label() { return _ignoreScaleFactor4Label; }
    static void setIgnoreScaleFactor4Label(bool on) { _ignoreScaleFactor4Label = on; }

    /// Bake files stay in memory whole instead of being read one animation at a time.
    static bool isCharacterRbCache() { return _characterRbCache; }
    static void setCharacterRbCache(bool on) { _characterRbCache = on; }

    /// A horizontal scroll view replaces a positive x offset by 0.
    static bool isScrollViewContentOffsetForceLessThanZero() { return _scrollViewContentOffsetForceLessThanZero; }
    static void setScrollViewContentOffsetForceLessThanZero(bool on) { _scrollViewContentOffsetForceLessThanZero = on; }

    /// Kept for hosts; nothing here reads it.
    static bool isAdmobBannerMoveToUpByNumPixels() { return _admobBannerMoveToUpByNumPixels; }
    static void setAdmobBannerMoveToUpByNumPixels(bool on) { _admobBannerMoveToUpByNumPixels = on; }

    /// Kept for hosts; nothing here reads it.
    static float getMergeScale() { return _mergeScale; }
    static void setMergeScale(float value) { _mergeScale = value; }

private:
    static inline std::string _sbxEfxPrefix;
    static inline bool _sbxAudioEnable = true;
    static inline bool _ignoreSBXPath = false;
    static inline bool _opacitySBXEnable = false;
    static inline bool _colorSBXEnable = false;
    static inline bool _pushNotificationWhenSBXSoundPlayed = false;
    static inline bool _particleVisibleReset = false;
    static inline bool _particleOpacity = false;
    static inline bool _particleUpdateOptimize = false;
    static inline bool _sbxParticleUseEmitrate = false;
    static inline bool _sbxParticleUseTexturePlist = false;
    static inline bool _sbxParticlePositionTypeSettable = true;
    static inline bool _particlePositionTypeGroupWhenSetTexture = true;
    static inline std::string _defaultEmptyPic;
    static inline bool _pictureReplaceWebp = false;
    static inline bool _autoAddSingleImage2Cache = false;
    static inline bool _addImageAsyncWith2Threads = false;
    static inline bool _androidMp3ReplaceOgg = false;
    static inline int _minAudioCacheSupportAndroidSystemVersion = 17;
    static inline bool _ignoreScaleFactor4Label = false;
    static inline bool _characterRbCache = true;
    static inline bool _scrollViewContentOffsetForceLessThanZero = false;
    static inline bool _admobBannerMoveToUpByNumPixels = false;
    static inline float _mergeScale = 1;
};

} // namespace engine
