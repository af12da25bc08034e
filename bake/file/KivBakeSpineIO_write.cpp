/*
 * Turns baked animation models into one bake file. The records lie one after another from the
 * first byte, then comes an index of their offsets and lengths, and last a trailer of two 32-bit
 * integers that locates the index. Each model is copied into a protobuf message, slot by slot,
 * before it is serialized. Equal models have to give equal bytes, so the maps are serialized in
 * sorted order and withoutNegativeZero drops the sign of a zero.
 */
#include "bake/file/KivBakeSpineIO.h"
#include "bake/schema/bake_info.pb.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"

#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

using namespace engine;
namespace proto = KivSpineBakeProto;

namespace {

/// With sorted maps, so that a build can tell that nothing has changed.
std::string bytesOf(const google::protobuf::MessageLite& message) {
    std::string bytes;
    {
        // The inner block ends the streams before the string is returned. CodedOutputStream holds
        // buffer space ahead of need and gives the unused end back in its destructor.
        google::protobuf::io::StringOutputStream sink(&bytes);
        google::protobuf::io::CodedOutputStream stream(&sink);
        stream.SetSerializationDeterministic(true);
        message.SerializeToCodedStream(&stream);
    }
    return bytes;
}

/// A zero is left out of a message, but protobuf would write a negative one.
float withoutNegativeZero(float value) {
    // -0.0f compares equal to 0, so it takes the first branch and loses its sign; other values
    // pass unchanged.
    return value == 0 ? 0 : value;
}

void fill(proto::Vec2* message, const auto& point) {
    message->set_x(withoutNegativeZero(point.x));
    message->set_y(withoutNegativeZero(point.y));
}

void fillBounds(auto& message, const BakeBounds& bounds) {
    message.set_maxxpos(bounds.maxXPos);
    message.set_maxypos(bounds.maxYPos);
    message.set_minxpos(bounds.minXPos);
    message.set_minypos(bounds.minYPos);
}

void writeMeshes(const KivSlotBakeModel& slot, proto::KivSlotBakeModel& message) {
    for (const PositionSet& positions : slot.getPosArray()) {
        // Added before the loop over the points, so an empty set keeps its place and the later
        // sets keep their numbers when read back.
        auto* set = message.mutable_posarray()->add_bakeposarray();
        for (const BAKE_POS_INT position : positions)
            fill(set->add_pos(), position);
    }
    for (const UVSet& uvs : slot.getUvArray()) {
        auto* set = message.mutable_uvarray()->add_texarray();
        for (const Vec2 uv : uvs) {
            proto::Tex2F* entry = set->add_tex();
            entry->set_u(withoutNegativeZero(uv.x));
            entry->set_v(withoutNegativeZero(uv.y));
        }
    }
    for (const IndexSet& indices : slot.getIndicesArray())
        message.mutable_indicesarray()->add_indicesarr()->mutable_indices()->Add(indices.begin(), indices.end());
}

void writeLooks(const KivSlotBakeModel& slot, proto::KivSlotBakeModel& message) {
    for (const BlendFunc& blend : slot.getBlendFuncArray()) {
        proto::BlendFunc* entry = message.add_blendfuncarray();
        entry->set_src(blend.src);
        entry->set_dst(blend.dst);
    }
    for (const Color3B color : slot.getColorArray()) {
        proto::Color3B* entry = message.add_colorarray();
        entry->set_r(color.r);
        entry->set_g(color.g);
        entry->set_b(color.b);
    }
    message.mutable_alphaarray()->Add(slot.getAlphaArray().begin(), slot.getAlphaArray().end());
    for (const Texture* texture : slot.getTextureArray()) {
        // Only the part after the folder is stored. A null texture gives an empty path instead of
        // being skipped, so that the names stay in step with the texture array.
        const std::string path = texture ? texture->getPath() : "";
        message.add_texfilenamearr(path.substr(folderOf(path).size()));
    }
}

void _writeSlotBakeModel(const KivSlotBakeModel& slot, proto::KivSlotBakeModel& message) {
    message.set_slotname(slot.getSlotName());
    message.set_slottexname(slot.getSlotTexName());
    message.set_slotindex(slot.getSlotIndex());
    message.mutable_framechangearr()->Add(slot.getFrameChangeArr().begin(), slot.getFrameChangeArr().end());
    writeMeshes(slot, message);
    writeLooks(slot, message);
    fillBounds(message, slot.getBounds());
}

void writeTimeline(const KivAnimationBakeModel& animation, proto::KivAnimationBakeModel& message) {
    message.set_totalbakeframe(animation.getTotalBakeFrame());
    message.set_currentframerate(animation.getCurrentFrameRate());
    message.set_lastdrawovertime(withoutNegativeZero(animation.getLastDrawOverTime()));
    for (const DrawOrder& order : animation.getDrawOrderArr())
        message.mutable_draworderarr()->add_draworders()->mutable_draworder()->Add(order.begin(), order.end());
    for (const DrawOrderMD& change : animation.getDrawOrderArrIndex()) {
        proto::DrawOrderMD* entry = message.add_draworderarrindex();
        entry->set_frame(change.frame);
        entry->set_draworderindex(change.drawOrderIndex);
    }
    for (const EventMD& event : animation.getEventArr()) {
        proto::EventMD* entry = message.add_eventarr();
        entry->set_frame(event.frame);
        entry->mutable_eventname()->Add(event.eventNames.begin(), event.eventNames.end());
    }
}

void _writeAnimationBakeModel(const KivAnimationBakeModel& animation, proto::KivAnimationBakeModel& message) {
    message.set_filename(animation.getFileName());
    message.set_animatename(animation.getAimationName());
    for (const auto& [name, points] : animation.getBoneAttachs()) {
        // Looking the name up creates its entry, so a name without points is kept. A protobuf map
        // has no order of its own; bytesOf sorts the entries on output.
        proto::Vec2Array& list = (*message.mutable_boneattachs())[name];
        for (const Vec2 point : points)
            fill(list.add_points(), point);
    }
    for (const auto& [key, slot] : animation.getSlotArr())
        _writeSlotBakeModel(slot, (*message.mutable_slotarr())[key]);
    writeTimeline(animation, message);

    fillBounds(message, animation.getChannels().bounds);
    fill(message.mutable_leftbottompos(), animation.getLeftBottom());
    fill(message.mutable_righttoppos(), animation.getRightTopPos());
    fill(message.mutable_leftbottomsubsizepos(), animation.getLeftBottomSubSizePos());
    fill(message.mutable_righttopsubsizepos(), animation.getRightTopSubSizePos());
}

} // namespace

void spine::KivBakeSpineIO::write(const std::string& path, const BakeModels& models) {
    if (models.empty())
        return;
    std::string file;
    proto::BakeDataIndex index;
    for (const auto& [name, model] : models) {
        proto::KivAnimationBakeModel message;
        _writeAnimationBakeModel(*model, message);
        const std::string record = bytesOf(message);
        proto::DataInfo& place = (*index.mutable_dataindex())[name];
        // The size of the file so far is where this record will start, so the offset is taken
        // before the record is appended. Records of 300 and 200 bytes get the offsets 0 and 300.
        place.set_offset(std::ssize(file));
        place.set_length(std::ssize(record));
        file += record;
    }
    const std::string indexBytes = bytesOf(index);
    // Taken before the index is appended, while the size of the file is still the offset of the
    // index: 500 after two records of 300 and 200 bytes. findIndex relies on the offset coming
    // first and the length second.
    const int32_t trailer[] = {int32_t(file.size()), int32_t(indexBytes.size())};
    file += indexBytes;
    file.append(reinterpret_cast<const char*>(trailer), sizeof trailer);
    FileUtils::getInstance()->writeFile(path, file);
}
