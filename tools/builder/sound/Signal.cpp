/*
 * Mixes mono notes into stereo frames, adds an echo, fits the end, measures level and encodes the
 * result as Ogg Vorbis. All steps of a signal work in place on the same frames, so their order
 * matters: the echo lengthens the sound before it is wrapped or trimmed, and a gain is worked out
 * from the loudness measured after that. Levels are in decibels, where silence is minus infinity.
 */
#include "tools/builder/sound/Signal.h"

#include "tools/builder/Owned.h"
#include "tools/builder/sound/Biquad.h"

#include <sndfile.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <numeric>

namespace tools {

namespace {

constexpr double kLowestAudible = 35;
constexpr double kSilenceBelowPeak = 54;
constexpr double kMomentSeconds = 0.4;
constexpr double kVorbisQuality = 0.4;

size_t framesIn(double seconds) {
    return static_cast<size_t>(std::lround(seconds * kSampleRate));
}

double gainOf(double decibels) {
    return std::pow(10, decibels / 20);
}

/// Delay lines that feed each other evenly and lose their treble first.
class Room {
public:
    explicit Room(double timeToSilence) {
        for (size_t i = 0; i < _lines.size(); ++i) {
            _lines[i].samples.resize(kLengths[i]);
            // A sound loses 60 dB over the whole time, and each pass through a line takes its
            // share. A line lasting a tenth of that time loses 6 dB per pass, a gain of about 0.5.
            _lines[i].feedback = gainOf(-60.0 * kLengths[i] / kSampleRate / timeToSilence);
        }
        for (size_t i = 0; i < _diffusers.size(); ++i)
            _diffusers[i].samples.resize(kDiffuserLengths[i]);
        _lowCut.setHighpass(kLowestEcho);
    }

    std::array<double, 2> operator()(double input) {
        input = _lowCut(input);
        for (Line& diffuser : _diffusers) {
            // An all-pass stage: it smears a click into many without favouring any pitch. The
            // oldest sample must be read before the push, which overwrites that same slot.
            const double delayed = diffuser.oldest();
            const double fed = input + kDiffusion * delayed;
            diffuser.push(fed);
            input = delayed - kDiffusion * fed;
        }

        std::array<double, 2> output{};
        double sum = 0;
        for (size_t i = 0; i < _lines.size(); ++i) {
            Line& line = _lines[i];
            // Moves 55 % of the way to the new value each time, so slow changes pass in full while
            // fast ones are smoothed away; repeated passes darken the echo.
            line.damped += kBrightness * (line.oldest() * line.feedback - line.damped);
            sum += line.damped;
            // Even lines go to the left and odd ones to the right, with mixed signs so that the
            // sides differ.
            output[i % 2] += (i & 2 ? -0.5 : 0.5) * line.damped;
        }
        // Needs the sum over all lines, hence a second loop. Taking off a quarter of the sum from
        // each of the eight outputs is a reflection, which mixes the lines without adding or
        // losing energy; the loss comes from feedback and damping alone.
        for (size_t i = 0; i < _lines.size(); ++i)
            _lines[i].push((i & 4 ? -input : input) + _lines[i].damped - sum * 2 / _lines.size());
        return output;
    }

private:
    // All lengths are different primes, so the repeats of two lines seldom fall together.
    static constexpr std::array kLengths{1123, 1327, 1559, 1801, 2069, 2357, 2671, 3011};
    static constexpr std::array kDiffuserLengths{149, 211, 373, 557};
    static constexpr double kDiffusion = 0.6;
    static constexpr double kBrightness = 0.55;
    static constexpr double kLowestEcho = 220;

    struct Line {
        std::vector<double> samples;
        size_t at = 0;
        double feedback = 0;
        double damped = 0;

        double oldest() const { return samples[at]; }
        void push(double sample) {
            samples[at] = sample;
            at = at + 1 == samples.size() ? 0 : at + 1;
        }
    };

    std::array<Line, kLengths.size()> _lines;
    std::array<Line, kDiffuserLengths.size()> _diffusers;
    Biquad _lowCut;
};

/// The ear's weighting of ITU-R BS.1770.
class Weighting {
public:
    Weighting() {
        _head.setHighShelf(1500, 4);
        _lowCut.setHighpass(38, 0.5);
    }

    double power(double sample) { return std::pow(_lowCut(_head(sample)), 2); }

private:
    Biquad _head;
    Biquad _lowCut;
};

/// A file without a name, for an encoder that wants to seek.
struct MemoryFile {
    const int descriptor = memfd_create("sound", 0);

    ~MemoryFile() { close(descriptor); }

    std::string bytes() const {
        // A failed seek counts as empty, and the read that follows then fails on the bad
        // descriptor and throws.
        std::string content(std::max<off_t>(lseek(descriptor, 0, SEEK_END), 0), '\0');
        if (pread(descriptor, content.data(), content.size(), 0) != static_cast<ssize_t>(content.size()))
            throw BadValue("the encoded sound cannot be read back");
        return content;
    }
};

} // namespace

void Signal::add(const Samples& note, double time, double gain, double pan) {
    // The squares of sine and cosine add up to 1, so a note keeps its power wherever it is placed:
    // pan 0 gives 0.71 on both sides, pan -1 gives 1 and 0.
    const double angle = (std::clamp(pan, -1.0, 1.0) + 1) * std::numbers::pi / 4;
    const auto left = static_cast<float>(gain * std::cos(angle));
    const auto right = static_cast<float>(gain * std::sin(angle));
    // The time must not be negative, as frames are counted in an unsigned type.
    const size_t start = framesIn(time);
    _frames.resize(std::max(_frames.size(), start + note.size()));
    for (size_t i = 0; i < note.size(); ++i) {
        _frames[start + i][0] += left * note[i];
        _frames[start + i][1] += right * note[i];
    }
}

void Signal::addRoom(double share, double roomTime) {
    Room room(roomTime);
    std::array<Biquad, 2> lowCuts;
    for (Biquad& lowCut : lowCuts)
        lowCut.setHighpass(kLowestAudible);
    // Silent frames are added first so that the echo has room to die away after the last note.
    _frames.resize(_frames.size() + framesIn(roomTime));
    for (auto& frame : _frames) {
        const std::array<double, 2> echo = room(share * (frame[0] + frame[1]) / 2);
        // The low cut runs over dry sound and echo together, and so works even with a share of 0.
        // Each side has its own filter because a filter remembers its past.
        for (size_t side = 0; side < frame.size(); ++side)
            frame[side] = static_cast<float>(lowCuts[side](frame[side] + echo[side]));
    }
}

void Signal::wrapAround(double seconds) {
    // At least one frame, or the remainder below would divide by zero. With a length of 100,
    // frames 100 and 200 are both added to frame 0; a shorter sound is padded with silence.
    const size_t length = std::max<size_t>(framesIn(seconds), 1);
    for (size_t i = length; i < _frames.size(); ++i) {
        _frames[i % length][0] += _frames[i][0];
        _frames[i % length][1] += _frames[i][1];
    }
    _frames.resize(length);
}

void Signal::trimSilence() {
    // The limit follows the sound's own peak. For an all-zero sound it is 0, and nothing is cut.
    const double silence = gainOf(peak() - kSilenceBelowPeak);
    while (!_frames.empty() && std::max(std::abs(_frames.back()[0]), std::abs(_frames.back()[1])) < silence)
        _frames.pop_back();
    const size_t fade = std::min(framesIn(0.02), _frames.size());
    // Counts back from the end: the last frame is multiplied by 0 and earlier ones by ever more,
    // which avoids a click.
    for (size_t i = 0; i < fade; ++i) {
        for (float& sample : _frames[_frames.size() - 1 - i])
            sample *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

void Signal::amplify(double decibels) {
    const auto gain = static_cast<float>(gainOf(decibels));
    for (auto& frame : _frames)
        frame = {frame[0] * gain, frame[1] * gain};
}

double Signal::loudness(bool ofWhole) const {
    std::array<Weighting, 2> weightings;
    // Running totals, one more than there are frames, so that the energy of any window is a single
    // subtraction.
    std::vector<double> energyUntil{0};
    for (const auto& frame : _frames)
        energyUntil.push_back(energyUntil.back() + weightings[0].power(frame[0]) + weightings[1].power(frame[1]));

    const size_t window = ofWhole ? _frames.size() : framesIn(kMomentSeconds);
    double most = 0;
    for (size_t end = 0; end < energyUntil.size(); ++end)
        most = std::max(most, energyUntil[end] - energyUntil[end - std::min(end, window)]);
    // Divides by the full window even if the sound is shorter: 0.1 seconds at a steady level
    // measure 6 dB less than 0.4 seconds of it. Silence yields minus infinity, which callers must
    // expect.
    return 10 * std::log10(most / static_cast<double>(window)) - 0.691;
}

double Signal::peak() const {
    float highest = 0;
    for (const auto& frame : _frames)
        highest = std::max({highest, std::abs(frame[0]), std::abs(frame[1])});
    return 20 * std::log10(highest);
}

std::string Signal::oggVorbis() const {
    const MemoryFile memory;
    SF_INFO format{.samplerate = kSampleRate, .channels = 2, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    // SF_FALSE leaves the descriptor to `memory`, which is declared first and so outlives the
    // encoder.
    Owned<SNDFILE, sf_close> file(sf_open_fd(memory.descriptor, SFM_WRITE, &format, SF_FALSE));
    if (!file)
        throw BadValue(std::string("the sound cannot be encoded: ") + sf_strerror(nullptr));
    double quality = kVorbisQuality;
    // Has to be set before the first frames are written.
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);

    // The encoder takes stack space for all that it is handed at once.
    constexpr size_t kFramesAtOnce = 4096;
    for (size_t at = 0; at < _frames.size(); at += kFramesAtOnce) {
        const auto count = static_cast<sf_count_t>(std::min(kFramesAtOnce, _frames.size() - at));
        if (sf_writef_float(file.get(), _frames[at].data(), count) != count)
            throw BadValue(std::string("the sound cannot be encoded: ") + sf_strerror(file.get()));
    }
    // Closing writes out what the encoder still holds, so it must come before the bytes are read.
    file.reset();
    return memory.bytes();
}

} // namespace tools
