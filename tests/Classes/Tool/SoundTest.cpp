#include "Classes/Tool/Sound.h"

#include "engine/audio/Audio.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/Settings.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using namespace support;

namespace {

auto track(const char* file, float volume, bool paused) {
    return FieldsAre(_, file, true, volume, paused);
}

} // namespace

TEST(Sound, MusicThatStartsWhileOffIsHeardWithoutARestart) {
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    Settings::getInstance()->setBool("BT_SND_KEY_MUSIC_ENABLED", false);
    Sound& sound = *Sound::Shared();
    Audio& audio = *Audio::getInstance();
    const int id = sound.playBackgroundMusic("_main_bgm.mp3");
    sound.resumeBackgroundMusic();
    EXPECT_THAT(audio.voices(), ElementsAre(track("_main_bgm.mp3", 0, false)));

    sound.switchMusic();
    EXPECT_THAT(audio.voices(), ElementsAre(FieldsAre(id, _, true, 1, false)));
    EXPECT_TRUE(Settings::getInstance()->getBool("BT_SND_KEY_MUSIC_ENABLED"));

    sound.playMoreBackgroundMusic("_BGM_island_1.mp3");
    sound.pauseBackgroundMusic();
    EXPECT_THAT(audio.voices(), ElementsAre(track("_main_bgm.mp3", 0, true), track("_BGM_island_1.mp3", 0, true)));
    sound.playBackgroundMusic("_BGM_island_2.mp3");
    EXPECT_THAT(audio.voices(), ElementsAre(track("_BGM_island_2.mp3", 1, false)));
}

TEST(Sound, EffectsKeepTheirDistanceAndFollowTheSwitchOfTheMoment) {
    freshStage();
    runFor(1);
    std::string played;
    Audio::getInstance()->setPlayListener([&](const Audio::Voice& voice) { played += voice.file + " "; });
    Sound& sound = *Sound::Shared();
    sound.playSoundEffect("cao", 100);
    runFor(0.05f);
    EXPECT_EQ(sound.playSoundEffect("cao", 100), 0);
    sound.playSoundEffect("logo", 100);
    sound.playSoundEffectForDelay(0.2f, "cao", 100);
    sound.playSoundEffectForDelay(0.6f, "shitou", 100);
    runFor(0.4f);

    EXPECT_FALSE(sound.switchSound());
    EXPECT_FALSE(EngineConfig::getSBXAudioEnable());
    runFor(0.4f);
    EXPECT_EQ(played, "cao logo cao ");
}
