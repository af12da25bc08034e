/*
 * Turns the bytes of a bake file back into an index and into animation models. A file ends in two
 * numbers that locate its index, and the index gives the range of each animation, so that one
 * record can be decoded without the others. Protobuf does the parsing, and small converters then
 * copy the messages into the model's own types. A failed parse gives no value or null, while the
 * contents of a record that parses are left for the caller to check.
 */
#include "bake/file/KivBakeSpineIO.h"
#include "bake/schema/bake_info.pb.h"

#include <bit>
#include <cstring>

using namespace engine;
namespace proto = KivSpineBakeProto;

namespace {

bool parse(google::protobuf::MessageLite& message, std::span<const uint8_t> bytes) {
    // ParseFromArray takes its length as an int, so a larger span is refused before the cast could
    // cut it.
    return bytes.size() <= INT32_MAX && message.ParseFromArray(bytes.data(), int(bytes.size()));
}

template <class Convert>
auto listOf(const auto& messages, Convert convert) {
    // The element type comes from a call that is never evaluated, so an empty list is fine here
    // and gives an empty vector.
    std::vector<decltype(convert(*messages.begin()))> list;
    list.reserve(messages.size());
    std::ranges::transform(messages, std::back_inserter(list), convert);
    return list;
}

/// Numbers keep their low bits.
template <class T>
std::vector<T> copyOf(const auto& values) {
    return {values.begin(), values.end()};
}

PositionSet positionsOf(const proto::PosArray::BakePosArray& set) {
    return listOf(set.pos(), [](const proto::Vec2& point) { return BAKE_POS_INT::of(point.x(), point.y()); });
}

UVSet uvsOf(const proto::UVArray::TexArray& set) {
    return listOf(set.tex(), [](const proto::Tex2F& uv) { return Vec2(uv.u(), uv.v()); });
}

Color3B colorOf(const proto::Color3B& color) {
    // Keeps the low eight bits of each channel, so a stored 300 becomes 44.
    return {uint8_t(color.r()), uint8_t(color.g()), uint8_t(color.b())};
}

KivSlotBakeModel _readSlotBakeModel(const proto::KivSlotBakeModel& message) {
    KivSlotBakeModel slot(message.slotname(), message.slotindex());
    slot.setSlotTexName(message.slottexname());
    for (const auto& set : message.posarray().bakeposarray())
        slot.addPosArray(positionsOf(set));
    for (const proto::BlendFunc& blend : message.blendfuncarray())
        slot.addBlendFuncToArray({blend.src(), blend.dst()});
    for (const proto::Color3B& color : message.colorarray())
        slot.addColorToArray(colorOf(color));
    for (const uint32_t alpha : message.alphaarray())
        slot.addAlphaToArray(uint8_t(alpha));
    for (const auto& set : message.uvarray().texarray())
        slot.addUvArray(uvsOf(set));
    for (const auto& set : message.indicesarray().indicesarr())
        slot.addIndicesArray(copyOf<uint16_t>(set.indices()));
    for (const uint32_t changes : message.framechangearr())
        slot.addFrameChangeToArr(uint8_t(changes));
    slot.setBounds({message.maxxpos(), message.maxypos(), message.minxpos(), message.minypos()});
    slot.initBakeFrameInfos();
    return slot;
}

DrawOrder drawOrderOf(const proto::DrawOrderArray::DrawOrders& order) {
    return copyOf<int32_t>(order.draworder());
}

DrawOrderMD changeOf(const proto::DrawOrderMD& change) {
    return {change.frame(), change.draworderindex()};
}

EventMD eventOf(const proto::EventMD& event) {
    return {event.frame(), copyOf<std::string>(event.eventname())};
}

RefPtr<KivAnimationBakeModel> _readAnimationBakeModel(const proto::KivAnimationBakeModel& message) {
    BoneAttachs points;
    for (const auto& [name, list] : message.boneattachs())
        points[name] = listOf(list.points(), [](const auto& point) { return Vec2(point.x(), point.y()); });
    std::map<int32_t, KivSlotBakeModel> slots;
    for (const auto& [key, slot] : message.slotarr())
        slots.emplace(key, _readSlotBakeModel(slot));

    auto animation = makeRef<KivAnimationBakeModel>(message.filename(), message.animatename());
    animation->setBoneAttachs(std::move(points));
    animation->setTotalBakeFrame(message.totalbakeframe());
    animation->setSlotArr(std::move(slots));
    animation->setDrawOrderArr(listOf(message.draworderarr().draworders(), drawOrderOf));
    animation->setDrawOrderArrIndex(listOf(message.draworderarrindex(), changeOf));
    animation->setEventArr(listOf(message.eventarr(), eventOf));
    animation->setCurrentFrameRate(message.currentframerate());
    animation->setLastDrawOverTime(message.lastdrawovertime());
    return animation;
}

} // namespace

std::optional<std::span<const uint8_t>> BakeRange::within(std::span<const uint8_t> file) const {
    // Subtracting keeps the test from overflowing, which offset + length could do with huge
    // claims. In a file of 100 bytes, offset 90 allows a length of 10 but not 11, and offset 200
    // leaves -100, which a length of 0 already exceeds.
    if (offset < 0 || length < 0 || length > std::ssize(file) - offset)
        return std::nullopt;
    return file.subspan(offset, length);
}

namespace spine::KivBakeSpineIO {

std::optional<BakeIndex> findIndex(std::span<const uint8_t> file) {
    // The trailer is copied into the integers as raw bytes, which gives the right numbers only on
    // a little-endian machine.
    static_assert(std::endian::native == std::endian::little);
    int32_t trailer[2];
    if (file.size() < sizeof trailer)
        return std::nullopt;
    std::memcpy(trailer, file.last(sizeof trailer).data(), sizeof trailer);
    // The first number is the offset of the index and the second its length. With 500 bytes of
    // records and an index of 40, the trailer holds 500 and 40 and the file has 548 bytes.
    const auto index = BakeRange{trailer[0], trailer[1]}.within(file);
    return index ? readIndex(*index) : std::nullopt;
}

std::optional<BakeIndex> readIndex(std::span<const uint8_t> index) {
    proto::BakeDataIndex message;
    if (!parse(message, index))
        return std::nullopt;
    // The ranges are copied as stored; BakeRange::within is what compares one with the size of a
    // file.
    BakeIndex ranges;
    for (const auto& [name, place] : message.dataindex())
        ranges[name] = {place.offset(), place.length()};
    return ranges;
}

RefPtr<KivAnimationBakeModel> readAnimationBakeModel(std::span<const uint8_t> record) {
    proto::KivAnimationBakeModel message;
    return parse(message, record) ? _readAnimationBakeModel(message) : nullptr;
}

} // namespace spine::KivBakeSpineIO
