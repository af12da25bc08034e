/*
 * Reads a skeleton's JSON file into the tables that skeletons share, turning the names of bones
 * and slots into indexes. `load` passes the contents to a `Parser`, which reads bones, slots,
 * skins and animations in that order, because the later parts look up names in the earlier ones.
 * An unknown bone, slot or region throws and ends the reading. Lengths are scaled on the way in,
 * while angles and bone scale factors stay as written.
 */
#include "runtimes/skeleton/SkeletonData.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "runtimes/skeleton/Atlas.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace skeleton {
namespace {

template <class T>
const T* findNamed(const std::vector<T>& items, const std::string& name) {
    // The first of several items with the same name wins. The result points into the vector and is
    // good only until that grows.
    const auto found = std::ranges::find(items, name, &T::name);
    return found == items.end() ? nullptr : &*found;
}

template <class T>
int indexOf(const std::vector<T>& items, const std::string& name, const char* kind) {
    const T* item = findNamed(items, name);
    if (!item)
        throw std::invalid_argument(std::string("there is no ") + kind + " \"" + name + '"');
    return static_cast<int>(item - items.data());
}

/// Each key is the list [time, values...].
template <class Read>
auto readTrack(const Json& keys, Read read) {
    // `decltype` only asks for the type that `read` returns; nothing is read here.
    Track<decltype(read(keys))> track;
    for (const Json& key : keys.asArray())
        track.push_back({key[0].asFloat(), read(key)});
    // Keys with equal times keep their order in the file, so the last of them is the one that
    // holds from that time on.
    std::ranges::stable_sort(track, {}, [](const auto& key) { return key.time; });
    return track;
}

float numberOf(const Json& key) {
    return key[1].asFloat();
}

Vec2 pairOf(const Json& key) {
    return {key[1].asFloat(), key[2].asFloat()};
}

// Fills the given data in place and keeps references to it and to the atlas, so both must outlive
// the parser. After an exception the data may be partly filled.
class Parser {
public:
    Parser(SkeletonData& data, const Atlas& atlas, float scale) : _data(data), _atlas(atlas), _scale(scale) {}

    void read(const Json& json) {
        if (!json["bones"].isArray())
            throw std::invalid_argument("it is missing or has no \"bones\"");
        for (const Json& bone : json["bones"].asArray())
            readBone(bone);
        for (const Json& slot : json["slots"].asArray())
            readSlot(slot);
        for (const auto& [name, skin] : json["skins"].asObject())
            readSkin(name, skin);
        for (const auto& [name, animation] : json["animations"].asObject())
            readAnimation(name, animation);
    }

private:
    Placement readPlacement(const Json& json) const {
        // A missing factor must count as 1, since 0 would make the picture vanish. The common type
        // of the two branches is float, so a factor of 0.5 is not cut to an integer.
        const auto factor = [&](const char* key) { return json.contains(key) ? json[key].asFloat() : 1; };
        // At `_scale` 0.5 an x of 40 becomes 20, while rotation and factors are untouched.
        return {Vec2{json["x"].asFloat(), json["y"].asFloat()} * _scale,
                json["rotation"].asFloat(),
                {factor("scaleX"), factor("scaleY")}};
    }

    void readBone(const Json& json) {
        const std::string& parent = json["parent"].asString();
        // The bone itself is added only afterwards, so a parent that is the bone itself or comes
        // later in the file is refused. The single pass of `updateWorldTransform` relies on this.
        const int parentIndex = parent.empty() ? BoneData::kNoParent : indexOf(_data.bones, parent, "earlier bone");
        _data.bones.push_back({json["name"].asString(), parentIndex, readPlacement(json)});
    }

    void readSlot(const Json& json) {
        // The index is the slot's position in the list, which makes file order the drawing order
        // and also addresses the lists in each skin.
        _data.slots.push_back({json["name"].asString(), static_cast<int>(_data.slots.size()),
                               indexOf(_data.bones, json["bone"].asString(), "bone"), json["picture"].asString()});
    }

    void readSkin(const std::string& name, const Json& json) {
        Skin& skin = _data.skins.emplace_back(Skin{name});
        // Slots that the skin does not mention get an empty map, so lookups by slot index stay in
        // range.
        skin.attachments.resize(_data.slots.size());
        for (const auto& [slotName, pictures] : json.asObject()) {
            const int slot = indexOf(_data.slots, slotName, "slot");
            for (const auto& [picture, attachment] : pictures.asObject())
                skin.attachments[slot][picture] = readAttachment(picture, attachment);
        }
    }

    Attachment readAttachment(const std::string& picture, const Json& json) const {
        // "region" lets a picture show a region of another name, so several pictures can share one
        // region.
        const std::string& name = json.contains("region") ? json["region"].asString() : picture;
        const AtlasRegion* region = _atlas.findRegion(name);
        if (!region)
            throw std::invalid_argument("the atlas has no region \"" + name + '"');
        Attachment attachment{region->createFrame(), readPlacement(json)};
        // The frame's own size is not scaled, so the scale goes into the factors here: a factor of
        // 2 at `_scale` 0.5 becomes 1. The position was already scaled by `readPlacement`.
        attachment.placement.scale = attachment.placement.scale * _scale;
        return attachment;
    }

    void readAnimation(const std::string& name, const Json& json) {
        Animation& animation = _data.animations.emplace_back(Animation{name, json["length"].asFloat()});
        for (const auto& [bone, tracks] : json["bones"].asObject()) {
            // Moves are added to scaled setup positions and so need the same scale: [0.5, 10, 4]
            // at `_scale` 2 becomes (20, 8) at 0.5 s.
            animation.bones.push_back({indexOf(_data.bones, bone, "bone"),
                                       readTrack(tracks["move"], [&](const Json& key) { return pairOf(key) * _scale; }),
                                       readTrack(tracks["turn"], numberOf), readTrack(tracks["size"], pairOf)});
        }
        for (const auto& [slot, tracks] : json["slots"].asObject()) {
            // Pictures stay names, which `getAttachment` looks up in the skin of the moment, so
            // one animation serves different skins.
            animation.slots.push_back({indexOf(_data.slots, slot, "slot"),
                                       readTrack(tracks["picture"], [](const Json& key) { return key[1].asString(); }),
                                       readTrack(tracks["opacity"], numberOf)});
        }
    }

    SkeletonData& _data;
    const Atlas& _atlas;
    float _scale;
};

} // namespace

std::shared_ptr<const SkeletonData> SkeletonData::load(const std::string& file, const Atlas& atlas, float scale) {
    const FileUtils* files = FileUtils::getInstance();
    if (!files->fileExists(file))
        log::error("The skeleton %s is missing", file.c_str());
    std::shared_ptr<SkeletonData> data;
    // `data` is set before parsing starts, so it may hold part of a skeleton after a failure.
    // Returning it only when `isWhole` keeps that from callers.
    const bool isWhole = files->load(file, [&](const std::string&, const Bytes& contents) {
        data = std::make_shared<SkeletonData>();
        Parser(*data, atlas, scale).read(Json::parse(asText(contents)));
    });
    return isWhole ? data : nullptr;
}

const Animation* SkeletonData::findAnimation(const std::string& name) const {
    return findNamed(animations, name);
}

const Skin* SkeletonData::findSkin(const std::string& name) const {
    return findNamed(skins, name);
}

} // namespace skeleton
