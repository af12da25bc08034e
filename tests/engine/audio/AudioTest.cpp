/*
 * Plays small made-up sounds through the mixer and judges the result by the sample values that
 * reach the device. The sounds hold one constant value, so sounding voices simply add up: one
 * gives 8000, one at half volume beside another gives 12000. A test opens the device, asks for
 * voices, calls finishLoading so that decoding ends and its results arrive, and then reads the mix
 * with output. The audio object, the file system and the task pool are shared by the tests, so the
 * fixture gives each test a new package folder and closes the device behind it. The later tests
 * feed damaged, mislabelled or overlong files straight to the decoder or through the same path.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Limiter.h"
#include "engine/audio/SoundFile.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/MainThread.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <SDL_mixer.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <sndfile.h>

#include <future>

using namespace engine;
using testing::ElementsAre;
using testing::Field;

namespace {

// Three voices at this level still fit a 16-bit sample (24000), while ten (80000) are far beyond
// it.
constexpr int level = 8000;
// The explicit length keeps the zero bytes, at which the literal would otherwise end. The tag
// counts 16 bytes behind its 10-byte header, but the title inside claims a far greater size, so a
// reader must trust the outer count to find the music.
const std::string kTag("ID3\3\0\0\0\0\0\x10TIT2\x7f\0\0\6\0\0\0title", 26);

/// A WAVE file of one constant sample value.
std::string wave(std::uint32_t frames, std::uint32_t rate = 44100) {
    std::string file;
    // Writes each value as it lies in memory, so the argument's type decides the width of the
    // field. That is why the 16-bit fields below are cast and the 32-bit ones are not.
    const auto put = [&](auto... values) { (file.append(reinterpret_cast<const char*>(&values), sizeof values), ...); };
    file += "RIFF";
    // The size leaves out the first 8 bytes: 4 for "WAVE", 24 for the format chunk and 8 for the
    // data header make 36. Ten frames give 76 here and a file of 84 bytes.
    put(36 + 4 * frames);
    file += "WAVEfmt ";
    // Plain samples, two channels, 16 bits. A frame therefore takes 4 bytes, from which the bytes
    // per second follow.
    put(16, std::uint16_t(1), std::uint16_t(2), rate, 4 * rate, std::uint16_t(4), std::uint16_t(16));
    file += "data";
    put(4 * frames);
    // One value for each channel of each frame.
    for (std::uint32_t i = 0; i < 2 * frames; ++i)
        put(std::int16_t(level));
    return file;
}

/// So large that it is read as it plays, however short.
std::string asMusic(std::string sound) {
    // The padding is a chunk of its own behind the samples, so the sound keeps its length while
    // the file grows by 300,008 bytes. The type must be 32 bits wide because its bytes become the
    // chunk's size field.
    const std::uint32_t size = 300'000;
    return sound.append("JUNK").append(reinterpret_cast<const char*>(&size), sizeof size).append(size, '\0');
}

/// A second of noise and three of silence, which take fewer bits. Its first frame tells the length.
std::string quietingMp3() {
    constexpr int kRate = 44100;
    const std::string path = FileUtils::getInstance()->makeTemporaryFolder() + "/quieting.mp3";
    SF_INFO format{.samplerate = kRate, .channels = 2, .format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
    // Only with a variable rate does the silence take fewer bits than the noise. A length guessed
    // from the loud opening would then come out wrong.
    int mode = SF_BITRATE_MODE_VARIABLE;
    sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
    // A fixed seed makes the same file each time, on which the byte offsets in the tests below
    // rely.
    Random random(3);
    std::vector<short> samples(2 * 4 * kRate);
    // Fills 2 * 44100 samples, one second of both channels. The other three seconds keep the zeros
    // of the vector.
    std::generate_n(samples.begin(), 2 * kRate, [&] { return static_cast<short>(random.between(-9000, 9000)); });
    sf_writef_short(file, samples.data(), 4 * kRate);
    // Closing writes out what the encoder still holds, so it must come before the file is read
    // back.
    sf_close(file);
    return FileUtils::getInstance()->readText(path);
}

/// A few bytes a second.
std::string silentOgg(int seconds) {
    constexpr int kRate = 8000;
    const std::string path = FileUtils::getInstance()->makeTemporaryFolder() + "/silent.ogg";
    SF_INFO format{.samplerate = kRate, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
    // One channel, so a second is as many samples as frames, and the same zeros can be written
    // again for every second.
    const std::vector<short> second(kRate);
    while (seconds-- > 0)
        sf_write_short(file, second.data(), kRate);
    sf_close(file);
    return FileUtils::getInstance()->readText(path);
}

/// The last sample of the next buffer that the mixer hands to the device.
int output() {
    // Filled on the mixer's thread. The hook may run again before it is removed, and setting a
    // promise twice throws, so the flag lets only the first buffer through.
    struct Probe {
        std::promise<int> sample;
        bool taken = false;
    } probe;
    auto sample = probe.sample.get_future();
    // The hook is a plain function pointer, so the lambda captures nothing and gets the probe as
    // its argument. Without an open device it is not called, and the wait below would not end.
    Mix_SetPostMix(
        [](void* data, Uint8* buffer, int length) {
            // Steps back one 16-bit sample from the end of the buffer. This is right only while
            // the mix is in 16-bit form, whatever the device itself uses.
            if (auto& probe = *static_cast<Probe*>(data); !std::exchange(probe.taken, true))
                probe.sample.set_value(reinterpret_cast<std::int16_t*>(buffer + length)[-1]);
        },
        &probe);
    sample.wait();
    // The probe lives on this stack frame, so the hook has to go before the function returns.
    Mix_SetPostMix(nullptr, nullptr);
    return sample.get();
}

} // namespace

/// Stands between the mixer and a device that has one form only: who permits changes gets that one.
extern "C" SDL_AudioDeviceID SDL_OpenAudioDevice(const char* device, int records, const SDL_AudioSpec* wanted,
                                                 SDL_AudioSpec* obtained, int permitted) {
    // The request is constant, so the changes go into a copy. A caller that permits none passes
    // its own form on unchanged.
    SDL_AudioSpec form = *wanted;
    if (permitted & SDL_AUDIO_ALLOW_FREQUENCY_CHANGE)
        form.freq = 48000;
    if (permitted & SDL_AUDIO_ALLOW_CHANNELS_CHANGE)
        form.channels = 6;
    if (permitted & SDL_AUDIO_ALLOW_FORMAT_CHANGE)
        form.format = AUDIO_F32SYS;
    // This definition takes the place of the library's function of the same name, so the real one
    // has to be looked up as the next in order. It also has to stand outside the unnamed
    // namespace, or the library could not find it.
    static const auto open = reinterpret_cast<decltype(&SDL_OpenAudioDevice)>(dlsym(RTLD_NEXT, "SDL_OpenAudioDevice"));
    return open(device, records, &form, obtained, permitted);
}

namespace {

struct Sounds : testing::Test {
    Audio* audio = Audio::getInstance();

    Sounds() {
        auto* files = FileUtils::getInstance();
        files->setPackageFolder(files->makeTemporaryFolder());
        files->writeFile("assets/music.wav", wave(4410));
        files->writeFile("assets/pop.wav", wave(10));
        // Begins like an Ogg file and then stops, so that a look at the first letters alone would
        // accept it. The next file is empty.
        files->writeFile("assets/broken.ogg", "OggS, but no more");
        files->writeFile("assets/broken.mp3", "");
        // This driver needs no sound hardware but still asks for buffers. It has to be chosen
        // before a test opens the device.
        setenv("SDL_AUDIODRIVER", "dummy", true);
    }
    ~Sounds() override { audio->closeDevice(); }

    // The order matters: the workers post their results to the main thread, so these can be run
    // only once the pool is idle.
    static void finishLoading() {
        TaskPool::getInstance()->waitUntilIdle();
        runPostedFunctions();
    }
};

} // namespace

TEST_F(Sounds, WhatIsAskedOfAVoiceIsHeard) {
    ASSERT_TRUE(audio->openDevice());
    // At 400,044 bytes it is large enough to be read while it plays, whereas music.wav is decoded
    // whole. Both ways must obey the same commands.
    FileUtils::getInstance()->writeFile("assets/streamed.wav", wave(100000));
    for (const std::string name : {"music", "streamed"}) {
        SCOPED_TRACE(name);
        const int id = audio->play(name, true, 0);
        audio->setVolume(id, 0.5f); // While it is still being decoded.
        finishLoading();
        EXPECT_EQ(output(), level / 2);

        // Suspending and waking all sound must not wake a voice that was paused on its own.
        audio->pause(id);
        audio->setSuspended(true);
        audio->setSuspended(false);
        EXPECT_EQ(output(), 0);
        audio->resume(id);
        // The name with its extension leads to the same file. The first voice has kept its half
        // volume, so 4000 and 8000 add up.
        audio->play(name + ".wav", true);
        finishLoading();
        EXPECT_EQ(output(), level / 2 + level);

        audio->setSuspended(true);
        EXPECT_EQ(output(), 0);
        audio->setSuspended(false);
        audio->stop(id);
        EXPECT_EQ(output(), level);
        // Now two voices share the sound, and dropping it from the cache has to silence both at
        // once.
        audio->play(name, true);
        audio->uncache(name);
        EXPECT_EQ(output(), 0);
    }
}

TEST_F(Sounds, ADeviceOfAnotherFormGetsTheMixConverted) {
    ASSERT_TRUE(audio->openDevice());
    int rate, channels;
    Uint16 format;
    Mix_QuerySpec(&rate, &format, &channels);
    EXPECT_THAT(std::tuple(rate, format, channels), testing::FieldsAre(44100, AUDIO_S16SYS, 2));
}

TEST_F(Sounds, AMixThatWouldClipIsTurnedDown) {
    ASSERT_TRUE(audio->openDevice());
    for (int i = 0; i < 10; ++i)
        audio->play("music", true);
    finishLoading();
    // Ten voices add up to 80000. Cut off, they would read 32767, so the upper bound shows that
    // the mix was turned down and the lower one that it stayed loud.
    EXPECT_THAT(output(), testing::AllOf(testing::Gt(3 * level), testing::Lt(31000)));
}

TEST(Limiter, KeepsTheBalanceOfALoudMomentAndThenRecovers) {
    constexpr int kRate = 1000;
    std::vector<std::int16_t> samples(2 * kRate, 1000);
    samples[0] = -30000;
    samples[1] = 15000;
    // Four times -30000 does not fit, so the gain must fall to at most 32768 / 30000, about 1.09.
    // The quiet sample just behind still feels that gain and stays below 1100, while after one
    // second the full factor is back: 4000.
    Limiter(4, kRate).apply(samples);
    EXPECT_LT(samples[0], -25000);
    // Both channels of a frame get the same gain, so -30000 and 15000 keep their ratio exactly.
    EXPECT_EQ(samples[0], -2 * samples[1]);
    EXPECT_LT(samples[2], 1100);
    EXPECT_NEAR(samples.back(), 4000, 10);
}

TEST_F(Sounds, TheIdOfAnEndedSoundDoesNotSteerItsChannelsNextVoice) {
    ASSERT_TRUE(audio->openDevice());
    const int ended = audio->play("pop");
    finishLoading();
    const int music = audio->play("music", true);
    // The buffer mixed here gives the ten frames of the first sound time to end before its old id
    // is used.
    output();
    finishLoading();
    audio->pause(ended);
    audio->stop(ended);
    EXPECT_EQ(output(), level);
    EXPECT_THAT(audio->voices(), ElementsAre(Field(&Audio::Voice::id, music)));
}

TEST_F(Sounds, MusicStartsAlsoWhileEffectsFillEveryChannel) {
    ASSERT_TRUE(audio->openDevice());
    for (int i = 0; i < 100; ++i)
        audio->pause(audio->play("pop"));
    audio->play("music", true);
    finishLoading();
    EXPECT_EQ(output(), level);
}

TEST_F(Sounds, PreloadsCompleteLaterAndBadFilesPlayNothing) {
    ASSERT_TRUE(audio->openDevice());
    std::vector<bool> results;
    for (const char* file : {"music", "music", "broken.ogg", "broken.mp3", "missing"}) {
        // Each request gets its own answer, in the order of asking, even when two name the same
        // file.
        audio->preload(file, [&](bool loaded) { results.push_back(loaded); });
        // Whether a file is good is not known yet, so even a missing one gets a valid id. Its
        // voice disappears once loading has failed, which leaves the two of the music.
        EXPECT_GT(audio->play(file, true), 0);
    }
    EXPECT_TRUE(results.empty());
    finishLoading();
    EXPECT_THAT(results, ElementsAre(true, true, false, false, false));
    EXPECT_EQ(audio->voices().size(), 2u);
}

TEST_F(Sounds, ADamagedFilePlaysOrIsNamedInTheLog) {
    ASSERT_TRUE(audio->openDevice());
    const support::LogCapture log;
    Random random(5);
    // The name changes with each run, so neither the cache nor the count of log lines carries
    // over. Of the 60 bytes 44 are header, where damage does the most.
    for (int run = support::longRun(40, 1000); run > 0; --run) {
        const std::string name = "assets/" + std::to_string(run) + ".wav";
        FileUtils::getInstance()->writeFile(name, support::damaged(wave(4), random));
        // A failure is reported exactly once although the file is both preloaded and played, and a
        // success leaves no line.
        audio->preload(name, [&](bool loaded) { EXPECT_EQ(log.countOf(name), loaded ? 0 : 1) << name; });
        audio->play(name, true);
        finishLoading();
        audio->uncache(name);
    }
}

TEST_F(Sounds, DamagedMusicPlaysOrIsNamedInTheLog) {
    using namespace std::string_literals;
    ASSERT_TRUE(audio->openDevice());
    const std::string good = asMusic(wave(2000));
    // Byte 12 lies right behind "WAVE", so the extra chunk is met before the real format and data.
    const auto withChunk = [&](const std::string& chunk) { return std::string(good).insert(12, chunk); };
    // The chunk says 60 bytes and holds them (28 + 4 + 28), but the number in the middle counts
    // about two billion loops where there is room for one.
    const std::string loops =
        "smpl"s + "\x3c\0\0\0"s + std::string(28, '\0') + "\xff\xff\xff\x7f"s + std::string(28, '\1');
    const std::string format = "fmt \x10\0\0\0\1\0\2\0\x44\xac\0\0\x10\xb1\2\0\4\0\x10\0"s;
    // The third case announces a chunk longer than the whole file. The last is an MP3 file behind
    // a tag, so the same extension covers two formats.
    std::vector<std::string> cases{withChunk(loops), withChunk(format), withChunk("fmt \xff\xff\xff\x1f"s),
                                   kTag + asMusic(quietingMp3())};
    Random random(6);
    for (int run = support::longRun(20, 500); run > 0; --run)
        cases.push_back(support::damaged(good.substr(0, 300), random) + good.substr(300));
    const support::LogCapture log;
    for (const std::string& contents : cases) {
        const std::string name = "assets/music" + std::to_string(&contents - cases.data()) + ".sound";
        FileUtils::getInstance()->writeFile(name, contents);
        audio->preload(name, [&](bool loaded) { EXPECT_EQ(log.countOf(name), loaded ? 0 : 1) << name; });
        audio->play(name, true);
        finishLoading();
        // Loading alone may not touch all of a streamed file, so a buffer is mixed from it before
        // it is dropped.
        output();
        audio->uncache(name);
    }
}

TEST_F(Sounds, MusicEndsOrGoesRoundWithoutAGap) {
    ASSERT_TRUE(audio->openDevice());
    FileUtils::getInstance()->writeFile("assets/short.wav", asMusic(wave(700)));
    // At half the rate, 700 frames last as long as 1400 of the mixer's, so this loop also crosses
    // its seam while being converted.
    FileUtils::getInstance()->writeFile("assets/slow.wav", asMusic(wave(700, 22050)));
    const int looping = audio->play("short", true);
    audio->play("slow", true);
    audio->play("short");
    finishLoading();
    // Gives the third voice, which does not loop, time to end. The two loops then make 16000 at
    // each probe, and a gap at a seam would show as a lower value.
    output();
    for (int i = 0; i < 5; ++i)
        EXPECT_NEAR(output(), 2 * level, 30);
    EXPECT_EQ(audio->voices().size(), 2u);
    audio->stop(looping);
    EXPECT_NEAR(output(), level, 30);
}

TEST(SoundFile, KeepsItsLengthAtAnyRate) {
    constexpr int kRate = 44100;
    for (const std::uint32_t rate : {8000, 22050, 44100, 48000, 96000}) {
        for (const std::uint32_t frames : {1000, 4096, 8192, 20000}) {
            const Bytes file = toBytes(wave(frames, rate));
            const auto samples = SoundFile(file, kRate).readAll();
            // Two samples a frame, scaled by the rates: 1000 frames at 8000 become 11025 frames or
            // 22050 samples.
            EXPECT_NEAR(samples.size(), 2.0 * frames * kRate / rate, 2) << frames << " at " << rate;
            // Close to the end the level must still be there, so the length was not reached by
            // adding silence or by losing what the converter held back.
            EXPECT_NEAR(samples.at(samples.size() - 40), level, level / 10) << frames << " at " << rate;
        }
    }
}

TEST(SoundFile, ReadsAnMp3FileToItsEndWhateverItSaysOfItsLength) {
    constexpr std::size_t kLengthFrame = 417;
    constexpr std::size_t kSamples = 2 * 4 * 44100;
    const std::string good = quietingMp3();
    // Without its first frame the file says nothing of its length.
    const std::string bare = good.substr(kLengthFrame);
    const auto lengthOf = [&](int frames) {
        // The count of frames is a big-endian number 8 bytes behind the mark, and this overwrites
        // its lower half. The true count is near 153, so 10 is far too few and 9999 far too many.
        return std::string(good).replace(good.find("Xing") + 10, 2, {char(frames >> 8), char(frames)});
    };
    // The last case puts bytes that look like the start of a frame into the middle of the music.
    for (const std::string& contents : {good, bare, kTag + bare, lengthOf(10), lengthOf(9999),
                                        std::string(good).insert(20'000, "\xff\xfb no music")}) {
        const Bytes bytes = toBytes(contents);
        SoundFile file(bytes, 44100);
        std::vector<std::int16_t> samples(3 * kSamples);
        // The buffer is three times as long as the music, so a looping read has to start over to
        // fill it.
        EXPECT_EQ(file.read(samples, true), samples.size());
        file.rewind();
        // The encoder works in blocks of 1152 frames and pads the ends, so the length may differ
        // by two such blocks.
        EXPECT_NEAR(file.read(samples, false), kSamples, 2 * 2 * 1152) << contents.size();
    }
}

TEST(SoundFile, ReadsAnMp3FileOnAfterALostBlock) {
    // The block is overwritten, not removed, so everything behind it stays where it was. A reader
    // that gave up there would deliver less than three quarters.
    const Bytes bytes = toBytes(quietingMp3().replace(20'000, 4096, 4096, '\0'));
    std::vector<std::int16_t> samples(2 * 4 * 44100);
    EXPECT_GT(SoundFile(bytes, 44100).read(samples, false), samples.size() * 3 / 4);
}

TEST_F(Sounds, OnlyKnownFormatsOfSensibleLengthArePlayed) {
    ASSERT_TRUE(audio->openDevice());
    const std::string midi("MThd\0\0\0\6\0\0\0\1\0\1MTrk\0\0\0\x0c\xff\xff\xff\x7f\x90\x40\x40\0\xff\x2f\0", 34);
    const struct {
        const char* name;
        std::string contents;
        bool isPlayed;
    } cases[] = {
        {"silence.ogg", silentOgg(5), true}, {"endless.ogg", silentOgg(190), false},
        {"slow.wav", wave(700, 1), false},   {"slowMusic.wav", wave(70'000, 1), false},
        {"song.mid", midi, false},           {"longSong.mid", midi + std::string(300'000, '\0'), false},
    };
    for (const auto& [name, contents, isPlayed] : cases) {
        FileUtils::getInstance()->writeFile(std::string("assets/") + name, contents);
        audio->preload(name, [=](bool loaded) { EXPECT_EQ(loaded, isPlayed) << name; });
        finishLoading();
    }
}

TEST_F(Sounds, ADamagedPatchGivesWayToThePackagedSound) {
    ASSERT_TRUE(audio->openDevice());
    const support::AssetFolder patch;
    // Covers the packaged file with one that ends after four letters. Dropping the name from the
    // cache must also silence the sound that was played in its place.
    patch.write("music.wav", "RIFF");
    audio->play("music", true);
    finishLoading();
    EXPECT_EQ(output(), level);
    audio->uncache("music");
    EXPECT_EQ(output(), 0);
}

TEST_F(Sounds, WithoutADeviceOnlyLoopsLast) {
    setenv("SDL_AUDIODRIVER", "none such", true);
    EXPECT_FALSE(audio->openDevice());
    const int music = audio->play("music", true);
    // Without a device nothing ends by being played, so a sound that does not loop is gone at once
    // and its id must do no harm. The loop stays listed and still takes commands.
    audio->setVolume(audio->play("pop"), 0);
    audio->pause(music);
    EXPECT_THAT(audio->voices(), ElementsAre(Field(&Audio::Voice::paused, true)));
}

TEST_F(Sounds, AnOggFileOfTheSameNameIsPreferredWhenTheSwitchIsOn) {
    EXPECT_EQ(audio->resolve("broken.mp3"), "assets/broken.mp3");
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    EXPECT_EQ(audio->resolve("broken.mp3"), "assets/broken.ogg");
    // No pop.ogg exists, so the name stays as it is. The switch holds for the whole program and is
    // turned off again for the tests that follow.
    EXPECT_EQ(audio->resolve("pop.wav"), "assets/pop.wav");
    EngineConfig::setAndroidMp3ReplaceOgg(false);
}
