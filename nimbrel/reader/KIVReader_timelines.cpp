/*
 * Turns the timelines of a scene file into sequences and keyframes for the animation manager.
 * readSequences builds the file-wide sequences with their callback, sound, Wise and shake
 * channels, while readAnimatedProperties goes through one node's tracks and files them by sequence
 * id and property name. Both end in KIVKeyframe objects that pair a time with a Value, and
 * _animatedProperties is left holding the names animated on the node read last.
 */
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/reader/PropertyDecoders.h"
#include "nimbrel/reader/SceneBudget.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

using namespace engine;

namespace nimbrel {
namespace {

// Builds one keyframe per key, in file order, with valueOf packing the payload into a Value. A
// channel without keys is null rather than empty, so whoever reads a sequence's channels has to
// allow for null.
template <class Keys, class ValueOf>
KIVSequenceProperty* readChannel(const Keys& keys, ValueOf valueOf) {
    if (keys.empty())
        return nullptr;
    auto* channel = create<KIVSequenceProperty>();
    for (const auto& key : keys)
        channel->getKeyframes().emplace_back(create<KIVKeyframe>(key.time(), valueOf(key)));
    return channel;
}

// The payload is a list told apart by position alone: a key at 0.5 with selector "onDone" and
// target type 1 becomes time 0.5 and ["onDone", 1].
KIVSequenceProperty* readCallbackKeyframesForSeq(const KIVReader& reader, const NimbrelInfo::Sequences& message) {
    return readChannel(message.callbackkeyframes(), [&](const NimbrelInfo::CallbackKeyframe& key) {
        return ValueVector{reader.readCachedString(key.selectorname()), key.targettype()};
    });
}

KIVSequenceProperty* readSoundKeyframesForSeq(const KIVReader& reader, const NimbrelInfo::Sequences& message) {
    return readChannel(message.soundkeyframes(), [&](const NimbrelInfo::SoundKeyframe& key) {
        return ValueVector{reader.readCachedString(key.soundfile()), key.parama(), key.paramb(), key.paramc()};
    });
}

KIVSequenceProperty* readWiseKeyframesForSeq(const NimbrelInfo::Sequences& message) {
    return readChannel(message.wisekeyframes(), [](const NimbrelInfo::WiseKeyframe& key) {
        ValueVector params;
        // Parameters are nested as [key, value] pairs in a list, which keeps their order and
        // repeated keys; a map would lose both.
        for (const auto& param : key.params())
            params.emplace_back(ValueVector{param.key(), param.value()});
        return ValueVector{key.bnk_file_name(), key.event_name(), key.play_flag(), std::move(params)};
    });
}

KIVSequenceProperty* readShakeKeyframesForSeq(const NimbrelInfo::Sequences& message) {
    return readChannel(message.shakekeyframes(), [](const NimbrelInfo::ShakeKeyframe& key) {
        return ValueVector{key.vibratea(), key.vibrateb()};
    });
}

// The number of options tells the curves apart: one for the types from RateIn to ElasticInOut,
// four control values for BezierByTime, none for the rest. The range test leans on the order of
// the enum, so a type inserted between those two ends is given the single parameter as well.
KIVKeyframe::EasingOptions readEasingOptions(EasingType type, const NimbrelInfo::EasingOpt& options) {
    if (type >= EasingType::RateIn && type <= EasingType::ElasticInOut)
        return {options.easing1fopt().param()};
    if (type != EasingType::BezierByTime)
        return {};
    const NimbrelInfo::Easing4fOpt& curve = options.easing4fopt();
    return {curve.x1(), curve.y1(), curve.x2(), curve.y2()};
}

KIVKeyframe* readKeyframe(KIVReader& reader, PropertyType type, const NimbrelInfo::Keyframe& message) {
    auto* keyframe = create<KIVKeyframe>(message.time(), assignProtobufToValue(reader, type, message.value(), false));
    const auto easing = static_cast<EasingType>(message.easing().type());
    keyframe->setEasingType(easing);
    keyframe->setEasingOpt(readEasingOptions(easing, message.easing().opt()));

    std::vector<Vec2> points;
    for (const NimbrelInfo::Vec2& point : message.equalpoints())
        points.emplace_back(point.x(), point.y());
    keyframe->setEqualPoints(std::move(points));

    if (type == PropertyType::SpriteFrame) {
        // The value is a list of at least two names, and the lookup takes them in reverse: [a, b]
        // is asked for as b, then a.
        const Value& names = keyframe->getValue();
        keyframe->setObject(reader.getSpriteFrameByName(names[1].asString(), names[0].asString(), true));
    }
    return keyframe;
}

} // namespace

void KIVReader::readSequences() {
    for (const NimbrelInfo::Sequences& message : _file->sequences()) {
        auto* sequence = create<KIVSequence>();
        sequence->setDuration(message.duration());
        sequence->setName(readCachedString(message.name()));
        sequence->setSequenceId(message.sequenceid());
        sequence->setChainedSequenceId(message.chainedsequenceid());
        sequence->setCallbackChannel(readCallbackKeyframesForSeq(*this, message));
        sequence->setSoundChannel(readSoundKeyframesForSeq(*this, message));
        sequence->setWiseChannel(readWiseKeyframesForSeq(message));
        sequence->setShakeChannel(readShakeKeyframesForSeq(message));
        _animationManager->getSequences().emplace_back(sequence);
    }
    _animationManager->setAutoPlaySequenceId(_file->autoplaysequenceid());
}

// Collects the names animated in any sequence of the node: if sequence 0 moves "position" and
// sequence 1 "opacity", the set holds both. Clearing comes first, so a node without tracks does
// not inherit the names of the one before. Within a sequence a later track of the same name
// replaces the earlier one.
void KIVReader::readAnimatedProperties(Node* node, const NimbrelInfo::Node& message) {
    _animatedProperties.clear();
    KIVAnimationManager::PropertiesBySequence sequences;
    for (const NimbrelInfo::SequencePropertyMap& sequence : message.animatedproperties()) {
        KIVAnimationManager::Properties properties;
        for (const NimbrelInfo::SequenceProperty& track : sequence.properties()) {
            KIVSequenceProperty* property = readTrack(track);
            properties[property->getName()] = property;
            _animatedProperties.insert(property->getName());
        }
        sequences[sequence.sequenceid()] = std::move(properties);
    }
    // A node without sequences is not made known to the manager.
    if (!sequences.empty())
        _animationManager->addNode(node, std::move(sequences));
}

KIVSequenceProperty* KIVReader::readTrack(const NimbrelInfo::SequenceProperty& message) {
    const auto type = static_cast<PropertyType>(message.type());
    auto* property = create<KIVSequenceProperty>();
    property->setName(readCachedString(message.name()));
    property->setType(type);
    std::size_t longestText = 0; // A label shows one at a time.
    for (const NimbrelInfo::Keyframe& key : message.keyframes()) {
        KIVKeyframe* keyframe = readKeyframe(*this, type, key);
        property->getKeyframes().emplace_back(keyframe);
        if (_batch && type == PropertyType::SpriteFrame)
            _animationManager->addDisplayFrameKeykframe(keyframe);
        if (type == PropertyType::Text)
            longestText = std::max(longestText, keyframe->getValue().asString().size());
    }
    // Charges the longest text, not the sum: keyframes of 5, 12 and 8 bytes cost 12, and a track
    // of another type costs 0. The check comes after, so that it counts this track.
    _budget->takeText(longestText);
    checkBudget();
    return property;
}

} // namespace nimbrel
