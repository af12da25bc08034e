#include "bake/file/KivBakeSpineIO.h"
#include "bake/schema/bake_info.pb.h"

#include <bit>
#include <cstring>

using namespace engine;
namespace proto = KivSpineBakeProto;

namespace {

bool parse(google::protobuf::MessageLite& message, std::span<const uint8_t> bytes) {
    return bytes.size() <= INT32_MAX && message.ParseFromArray(bytes.data(), int(bytes.size()));
}

template <class Convert>
auto listOf(const auto& messages, Convert convert) {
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
    return {uint8_t(color.r()), uint8_t(color.g()), uint8_t(color.b())};
}

SlotChannels _readSlotBakeModel(const proto::KivSlotBakeModel& slot) {
    return {
        .slotName = slot.slotname(),
        .slotIndex = slot.slotindex(),
        .slotTexName = slot.slottexname(),
        .posArray = listOf(slot.posarray().bakeposarray(), positionsOf),
        .blendFuncArray = listOf(slot.blendfuncarray(),
                                 [](const auto& blend) {
                                     return BlendFunc{blend.src(), blend.dst()};
                                 }),
        .colorArray = listOf(slot.colorarray(), colorOf),
        .alphaArray = copyOf<uint8_t>(slot.alphaarray()),
        .uvArray = listOf(slot.uvarray().texarray(), uvsOf),
        .indicesArray =
            listOf(slot.indicesarray().indicesarr(), [](const auto& set) { return copyOf<uint16_t>(set.indices()); }),
        .frameChangeArr = copyOf<uint8_t>(slot.framechangearr()),
        .bounds = {slot.maxxpos(), slot.maxypos(), slot.minxpos(), slot.minypos()},
    };
}

AnimationChannels _readAnimationBakeModel(const proto::KivAnimationBakeModel& message) {
    AnimationChannels animation{message.filename(), message.animatename()};
    for (const auto& [name, list] : message.boneattachs())
        animation.boneAttachs[name] =
            listOf(list.points(), [](const auto& point) { return Vec2(point.x(), point.y()); });
    for (const auto& [key, slot] : message.slotarr())
        animation.slotArr.emplace(key, _readSlotBakeModel(slot));
    for (const auto& order : message.draworderarr().draworders())
        animation.drawOrderArr.push_back(copyOf<int32_t>(order.draworder()));
    for (const proto::DrawOrderMD& change : message.draworderarrindex())
        animation.drawOrderArrIndex.push_back({change.frame(), change.draworderindex()});
    for (const proto::EventMD& event : message.eventarr())
        animation.eventArr.push_back({event.frame(), copyOf<std::string>(event.eventname())});
    animation.totalBakeFrame = message.totalbakeframe();
    animation.currentFrameRate = message.currentframerate();
    animation.lastDrawOverTime = message.lastdrawovertime();
    return animation;
}

} // namespace

std::optional<std::span<const uint8_t>> BakeRange::within(std::span<const uint8_t> file) const {
    if (offset < 0 || length < 0 || length > std::ssize(file) - offset)
        return std::nullopt;
    return file.subspan(offset, length);
}

namespace spine::KivBakeSpineIO {

std::optional<BakeIndex> findIndex(std::span<const uint8_t> file) {
    static_assert(std::endian::native == std::endian::little);
    int32_t trailer[2];
    if (file.size() < sizeof trailer)
        return std::nullopt;
    std::memcpy(trailer, file.last(sizeof trailer).data(), sizeof trailer);
    const auto index = BakeRange{trailer[0], trailer[1]}.within(file);
    return index ? readIndex(*index) : std::nullopt;
}

std::optional<BakeIndex> readIndex(std::span<const uint8_t> index) {
    proto::BakeDataIndex message;
    if (!parse(message, index))
        return std::nullopt;
    BakeIndex ranges;
    for (const auto& [name, place] : message.dataindex())
        ranges[name] = {place.offset(), place.length()};
    return ranges;
}

RefPtr<KivAnimationBakeModel> readAnimationBakeModel(std::span<const uint8_t> record) {
    proto::KivAnimationBakeModel message;
    return parse(message, record) ? makeRef<KivAnimationBakeModel>(_readAnimationBakeModel(message)) : nullptr;
}

} // namespace spine::KivBakeSpineIO
