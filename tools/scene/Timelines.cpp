/*
 * Gathers the timelines of a scene tree, resolves the names that point to them and writes them
 * with their events as sequences. The constructor walks the whole tree and keeps pointers into it,
 * so the scene must outlive the object. An id is the index in the collected list and is also
 * written as the sequence id. reach() records the latest key time of a timeline, so it must have
 * been told of the node keys before write() settles the durations. Sounds that stand outside the
 * timelines are merged into those they name during write().
 */
#include "tools/scene/Timelines.h"

#include <algorithm>

namespace tools {

namespace {

namespace info = NimbrelInfo;

/// Key times that are sums may miss a length by a rounding error.
constexpr double kTimeTolerance = 1e-4;

template <typename Keyframe>
Keyframe& startAt(Keyframe* keyframe, double time) {
    keyframe->set_time(time);
    return *keyframe;
}

// The two messages hold the same content under different field names, so it is copied piece by
// piece. That lets toSoundEvent parse both properties and timeline events.
void writeSoundEvent(info::WiseKeyframe& keyframe, const info::Wise& event) {
    keyframe.set_bnk_file_name(event.bnkfile());
    keyframe.set_event_name(event.eventname());
    keyframe.set_play_flag(event.playflag());
    for (const info::WiseParam& parameter : event.params()) {
        info::WiseKeyframeParam& copy = *keyframe.add_params();
        copy.set_key(parameter.key());
        copy.set_value(parameter.value());
    }
}

} // namespace

Timelines::Timelines(const Element& scene, bool strict) : _strict(strict) {
    collect(scene);
}

// Has to name the same tags as collect(): the scene writer skips these elements in the belief that
// they were gathered.
bool Timelines::reads(const Element& element) {
    return element.tag == "timeline" || element.tag == "sound";
}

// Goes depth first in source order, which fixes the ids. It does not descend into a timeline, so a
// sound inside one stays that timeline's own event and needs no "in".
void Timelines::collect(const Element& element) {
    if (element.tag == "sound")
        return _sounds.push_back(&element);
    if (element.tag != "timeline") {
        for (const Element& child : element.children)
            collect(child);
        return;
    }
    element.allowOnly("name length next loop autoplay");
    const std::string& name = element.required("name");
    if (std::ranges::count(_timelines, name, &Timeline::name))
        throw SourceError(element.where, "there is a timeline " + inQuotes(name) + " already");
    // A missing length stays empty, which differs from 0: only then does the last key set the
    // duration.
    _timelines.push_back({&element, name, element.read<std::optional<double>>("length", toNumber, std::nullopt)});
}

Words Timelines::names() const {
    Words names;
    for (const Timeline& timeline : _timelines)
        names.push_back(timeline.name);
    return names;
}

std::vector<int> Timelines::idsOf(const std::string& patterns) const {
    std::vector<int> ids;
    for (const std::string& pattern : words(patterns)) {
        // Comparing sizes finds a pattern without a match even when earlier patterns have added
        // ids. Two patterns that match one timeline give its id twice.
        const size_t before = ids.size();
        for (size_t id = 0; id < _timelines.size(); ++id) {
            if (matches(pattern, _timelines[id].name))
                ids.push_back(static_cast<int>(id));
        }
        if (ids.size() == before)
            throw BadValue("there is no timeline " + inQuotes(pattern) + ", only: " + join(names(), ", "));
    }
    return ids;
}

// Works on copies, so taking "in" off a sound leaves the scene as it was. It has to go, because
// writeEvent() refuses attributes it does not know.
std::vector<Element> Timelines::eventsOf(int id) const {
    std::vector<Element> events = _timelines[id].source->children;
    for (const Element* sound : _sounds) {
        const std::vector<int> ids = located(sound->where, [&] { return idsOf(sound->required("in")); });
        if (std::ranges::count(ids, id))
            events.emplace_back(*sound).take("in");
    }
    // A stable sort keeps source order among events at the same time, with those inside the
    // timeline ahead of the outside sounds.
    std::ranges::stable_sort(events, {}, [](const Element& event) { return event.number("at", 0); });
    return events;
}

int Timelines::idOf(const std::string& name) const {
    const std::vector<int> ids = idsOf(name);
    if (ids.size() != 1)
        throw BadValue(inQuotes(name) + " should name one timeline");
    return ids.front();
}

// A loop is a timeline that is followed by itself. "loop" wins over "next", which is then not even
// read.
int Timelines::followerOf(int id) const {
    const Element& source = *_timelines[id].source;
    if (source.flag("loop", false))
        return id;
    return source.read(
        "next", [this](const std::string& name) { return idOf(name); }, nimbrel::kNoSequence);
}

void Timelines::reach(int id, double time) {
    Timeline& timeline = _timelines[id];
    // With a length of 1, a key at 1.00005 passes and one at 1.001 is refused. Without strict,
    // late keys are accepted and the given length stays.
    if (_strict && timeline.length && time > *timeline.length + kTimeTolerance)
        throw BadValue("a key at " + numberText(time) + " s lies after the end of " + inQuotes(timeline.name) + " at " +
                       numberText(*timeline.length) + " s");
    timeline.lastKey = std::max(timeline.lastKey, time);
}

void Timelines::write(info::KivFile& file, ValueWriter& values) {
    // Stands for "none yet", by which the loop below notices a second autoplay.
    file.set_autoplaysequenceid(nimbrel::kNoSequence);
    for (int id = 0; id < static_cast<int>(_timelines.size()); ++id) {
        const Timeline& timeline = _timelines[id];
        const Element& source = *timeline.source;
        info::Sequences& sequence = *file.add_sequences();
        sequence.set_name(values.intern(timeline.name));
        sequence.set_sequenceid(id);
        sequence.set_chainedsequenceid(followerOf(id));

        // Must come before the duration is set: writeEvent() calls reach(), which may raise
        // lastKey, and the reference to the timeline sees the new value.
        for (const Element& event : eventsOf(id))
            located(event.where, [&] { writeEvent(event, sequence, values); });

        sequence.set_duration(timeline.length.value_or(timeline.lastKey));
        // Compares ids, so it also catches a timeline whose "next" names itself. One without a
        // length and without a key after 0 has a duration of 0.
        if (_strict && sequence.duration() <= 0 && sequence.chainedsequenceid() == id)
            throw SourceError(source.where, "a timeline that loops needs a length above 0");
        if (source.flag("autoplay", false)) {
            if (file.autoplaysequenceid() != nimbrel::kNoSequence)
                throw SourceError(source.where, "only one timeline can start by itself");
            file.set_autoplaysequenceid(id);
        }
    }
}

void Timelines::writeEvent(const Element& event, info::Sequences& sequence, ValueWriter& values) {
    // Limits the tags to these four, so the last branch below can only be a shake.
    event.requireTag("callback sound soundEvent shake");
    const double time = event.number("at", 0);
    reach(sequence.sequenceid(), time);

    if (event.tag == "callback") {
        event.allowOnly("at name");
        const Binding handler = toBinding(event.required("name"));
        info::CallbackKeyframe& keyframe = startAt(sequence.add_callbackkeyframes(), time);
        keyframe.set_selectorname(values.intern(handler.name));
        keyframe.set_targettype(static_cast<int>(handler.target));
    } else if (event.tag == "sound") {
        event.allowOnly("at file value");
        const std::vector<double> numbers = toNumbers(event.value("value", "0 0 0"), 3, 3);
        info::SoundKeyframe& keyframe = startAt(sequence.add_soundkeyframes(), time);
        keyframe.set_soundfile(values.intern(event.required("file")));
        keyframe.set_parama(numbers[0]);
        keyframe.set_paramb(numbers[1]);
        keyframe.set_paramc(numbers[2]);
    } else if (event.tag == "soundEvent") {
        event.allowOnly("at value");
        writeSoundEvent(startAt(sequence.add_wisekeyframes(), time), toSoundEvent(event.required("value")));
    } else {
        event.allowOnly("at value");
        const std::vector<double> numbers = toNumbers(event.required("value"), 2, 2);
        info::ShakeKeyframe& keyframe = startAt(sequence.add_shakekeyframes(), time);
        // toInteger reads text, so the parsed number is turned back into text for it.
        keyframe.set_vibratea(toInteger(numberText(numbers[0])));
        keyframe.set_vibrateb(toInteger(numberText(numbers[1])));
    }
}

} // namespace tools
