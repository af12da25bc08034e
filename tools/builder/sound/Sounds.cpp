/*
 * Turns sound descriptions into encoded files. Instruments are first copied into the plays that
 * name them, so each sound element holds all that its mix depends on, and its XML can serve as the
 * cache key. The mixer then reads the scores, synthesises the notes, and applies room, ending and
 * loudness in that order. For the key to stay true, the mixer must take its input from the element
 * alone.
 */
#include "tools/builder/sound/Sounds.h"

#include "tools/builder/sound/Score.h"
#include "tools/builder/sound/Signal.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace tools {

namespace {

constexpr double kUsualLoudness = -22;
constexpr double kHighestPeak = -1.5; // leaves room for the encoder's overshoot
constexpr double kLongestSound = 600;
constexpr size_t kSamplesOfSilence = 1024;

double frequencyOf(double pitch) {
    // Twelve semitones double the frequency: 69 gives 440 Hz, 81 gives 880 Hz. Fractions are
    // allowed.
    return 440 * std::exp2((pitch - 69) / 12);
}

/// A time or length, refused unless a sound can have it.
double within(double seconds) {
    // Written as a negation so that NaN, which fails every comparison, is refused as well.
    if (!(seconds >= 0 && seconds <= kLongestSound))
        throw BadValue("times lie between 0 and " + numberText(kLongestSound) + " seconds");
    return seconds;
}

/// Puts the voices of the named instruments into the plays, so that a sound says all it is made from.
void addVoices(Element& sound, const std::vector<const Element*>& instruments) {
    for (Element& play : sound.children) {
        const auto name = play.take("instrument");
        if (!name)
            continue;
        const auto found = std::ranges::find_if(instruments, [&](const Element* instrument) {
            return instrument->tag == "instrument" && instrument->value("name") == name->value;
        });
        if (found == instruments.end())
            throw SourceError(name->where, "there is no instrument " + inQuotes(name->value));
        // Copies the voices behind those the play already has; the instrument stays as it is for
        // other plays.
        play.children.insert(play.children.end(), (*found)->children.begin(), (*found)->children.end());
    }
}

std::vector<Element> readSounds(const SourceTree& sources, const Source& source) {
    Element root = sources.expanded(source);
    const auto isInstrument = [](const Element& child) { return child.tag == "instrument"; };
    std::vector<Element> own;
    std::ranges::copy_if(root.children, std::back_inserter(own), isInstrument);
    std::erase_if(root.children, isInstrument);
    std::vector<const Element*> instruments = sources.sharedElements(source);
    // Own instruments go in front of the shared ones and the search takes the first match, so they
    // win; of two with one name in a file, the later wins. The pointers lead into `own`, which
    // must not change from here on.
    for (const Element& instrument : own)
        instruments.insert(instruments.begin(), &instrument);

    std::vector<Element> sounds = namedItems(std::move(root), "sound", "sounds", source.path.stem());
    for (Element& sound : sounds)
        addVoices(sound, instruments);
    return sounds;
}

/// Mixes one sound. Scores repeat their notes, so each is synthesised once.
class Mixer {
public:
    // Seconds per beat. At the default tempo of 60 a beat is one second, so beats can be read as
    // seconds; 120 gives 0.5.
    explicit Mixer(const Element& sound) : _sound(sound), _beat(60 / sound.number("tempo", 60)) {
        sound.allowOnly("name tempo loop loudness reverb room");
    }

    // May be called once, as it moves the signal out.
    Signal mix() {
        if (_sound.children.empty()) {
            // Returns before the loudness check, which would refuse this silence.
            _signal.add(Samples(kSamplesOfSilence), 0, 0, 0);
            return std::move(_signal);
        }
        for (const Element& play : _sound.children)
            located(play.where, [&] { perform(play); });
        // Comes before the ending is chosen, so that in a loop the echo also runs on into the
        // start. Even a room of 0 gets a tail of 0.1 seconds.
        _signal.addRoom(_sound.number("reverb", 0), std::max(within(_sound.number("room", 1)), 0.1));
        const bool loops = _sound.find("loop");
        if (loops)
            _signal.wrapAround(within(_sound.number("loop", 0) * _beat));
        else
            _signal.trimSilence();

        const double loudness = _signal.loudness(loops);
        if (!std::isfinite(loudness))
            throw BadValue("the sound is silent");
        // A sound measured at -30 with the usual target of -22 is raised by 8 dB. The peak is
        // checked after this, because the gain moves it too.
        _signal.amplify(_sound.number("loudness", kUsualLoudness) - loudness);
        if (const double excess = _signal.peak() - kHighestPeak; excess > 0)
            throw BadValue("the sound would clip; lower its loudness by " + numberText(std::ceil(excess)));
        return std::move(_signal);
    }

private:
    void perform(const Element& play) {
        play.requireTag("play");
        play.allowOnly("at step notes gain pan transpose swing strum humanize");
        std::string score = play.value("notes");
        std::vector<Voice> voices;
        std::string instrument;
        for (const Element& child : play.children) {
            // Notes may stand in the attribute, in text between the voices, or both; they are
            // joined into one score.
            score += " " + child.text;
            if (!child.tag.empty()) {
                voices.push_back(Voice::read(child));
                instrument += toXml(child);
            }
        }
        if (voices.empty())
            throw BadValue("a play needs an instrument or voices");

        const double step = play.number("step", 1) * _beat;
        const double unevenness = play.number("humanize", 0);
        for (const Note& note : readScore(score)) {
            // Start and end are both swung, so a note lasts until the delayed start of the next.
            // With a swing of 0.3, step 0 lasts 1.3 steps and step 1 lasts 0.7. A swing above 1
            // would make odd notes negative in length, which `within` refuses.
            const double start = swung(note.start, play) * step;
            const double length = within(swung(note.start + note.length, play) * step - start);
            const double pitch = note.pitch + play.number("transpose", 0);
            // The key holds the voices' XML, pitch and length, all that the synthesis is given.
            // Strength, pan and timing are left out because they are applied while mixing, so
            // plays with equal voices share notes.
            Samples& samples = _notes[instrument + numberText(pitch) + " " + numberText(length)];
            if (samples.empty()) {
                for (const Voice& voice : voices)
                    voice.play(frequencyOf(pitch), length, samples);
            }
            // The strum is in seconds, not beats: at 0.02 the third note of a chord comes 0.04
            // seconds late. A `humanize` of 1 adds up to 0.015 seconds and takes off up to 30 % of
            // the gain.
            const double late = note.placeInChord * play.number("strum", 0) + unevenness * chance() * kLatest;
            const double gain = play.number("gain", 1) * note.strength * (1 - unevenness * chance() * kSoftest);
            _signal.add(samples, within(play.number("at", 0) * _beat + start + late), gain, play.number("pan", 0));
        }
    }

    static double swung(int step, const Element& play) { return step + (step % 2 ? play.number("swing", 0) : 0); }
    double chance() { return static_cast<double>(_chance()) / std::minstd_rand::max(); }

    // How far a fully uneven player strays.
    static constexpr double kLatest = 0.015;
    static constexpr double kSoftest = 0.3;

    const Element& _sound;
    double _beat;
    Signal _signal;
    std::map<std::string, Samples> _notes;
    // Starts from the default seed in every mixer, so the same sound gets the same unevenness in
    // each build.
    std::minstd_rand _chance;
};

} // namespace

void buildSounds(Build& build) {
    const auto sounds = build.gather(build.sources.under("sounds", ".xml"),
                                     [&](const Source* source) { return readSounds(build.sources, *source); });
    build.forEach(sounds, [&](const Element& sound) {
        // The mixing is wrapped in a function for the cache to call, instead of being done up
        // front.
        const auto make = [&] { return located(sound.where, [&] { return Mixer(sound).mix().oggVorbis(); }); };
        build.emit(sound.value("name") + ".ogg", build.cache.get(build.cache.keyOf(toXml(sound)), make), sound.where);
    });
}

} // namespace tools
