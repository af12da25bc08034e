/*
 * Plays scripts in a running game and compares the sound effects they set off with the expected
 * files. The fixture's play listener gathers the names, and effectsOf returns those of one script
 * and empties the list for the next. Looped voices are left out, but their files must still
 * resolve.
 */
#include "engine/audio/Audio.h"
#include "tests/support/desktop/ScriptedApp.h"

#include <gmock/gmock.h>

using engine::Audio;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {

class SceneSounds : public testing::Test {
protected:
    SceneSounds() {
        Audio::getInstance()->setPlayListener([this](const Audio::Voice& voice) {
            EXPECT_NE(Audio::getInstance()->resolve(voice.file), "") << voice.file;
            if (!voice.loop)
                _heard.push_back(voice.file);
        });
    }
    // The listener captures this fixture, so it is taken off before the members go.
    ~SceneSounds() override { Audio::getInstance()->setPlayListener({}); }

    std::vector<std::string> effectsOf(const std::string& script) {
        EXPECT_EQ(_game.play(script), "");
        return std::exchange(_heard, {});
    }

private:
    std::vector<std::string> _heard;
    support::ScriptedApp _game;
};

TEST_F(SceneSounds, AWalkThroughTheMenusIsHeardUntilTheSwitchIsOff) {
    const std::string openSettings = "tap m_pBtnSetting\n until MSettingViewUI\n wait 1\n";
    const std::string closeSettings = "tap nodeClose\n until MSettingViewUI gone\n";
    EXPECT_THAT(effectsOf("save levels 1\n until sbxQCoreBtn\n wait 1.5\n tap sbxQCoreBtn\n until MainLayer gone\n"
                          "until OpenDance gone\n wait 2"),
                IsSupersetOf({"click.ogg", "breeze.ogg"}));
    EXPECT_THAT(effectsOf(openSettings + closeSettings),
                ElementsAre("click.ogg", "window_open.ogg", "click.ogg", "window_close.ogg"));

    // The result is dropped on purpose: only what follows the switch has to be silent.
    effectsOf(openSettings + "tap nodeSound1");
    EXPECT_THAT(effectsOf(closeSettings + openSettings), IsEmpty());
}

TEST_F(SceneSounds, AWinRingsOnceForEachStar) {
    // Two stars give exactly star_01 and star_02; a third sound or another order would fail.
    EXPECT_THAT(effectsOf("until sbxQCoreBtn\n wait 2\n show MGameOverWinLayer win_2_stars\n wait 3"),
                ElementsAre("waves.ogg", "window_open.ogg", "star_01.ogg", "star_02.ogg"));
}

} // namespace
