/*
 * Decodes stored property values into the types that the loader's handlers take. Numbers are
 * narrowed, positions and sizes are resolved against the container of the parent, and string
 * indexes are looked up in the reader's cache. Block and Callbacks take one of two ways: a
 * script-controlled read records the binding on the animation manager or the reader, and any other
 * read looks up the target at once. assignProtobufToValue is a separate path that builds generic
 * values for timelines and leaves positions unresolved.
 */
#include "nimbrel/reader/PropertyDecoders.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/render/TextureCache.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/reader/Placement.h"
#include "nimbrel/reader/SpriteFrameLookup.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

using namespace engine;

namespace nimbrel {
namespace {

// With a factor of 1 the scaled units give the same result as the plain ones, so ScaledPoints
// equals Points here.
constexpr float kUnitScale = 1;
constexpr float kAudioParamMaximum = 100;
constexpr int kMenuItemEvents = 1;

// Keeps the low eight bits and does not clamp: 300 becomes 44, and -1 becomes 255.
uint8_t lowByte(int value) {
    return static_cast<uint8_t>(value);
}

// Wraps in the same way at 65536, so 70000 becomes 4464.
uint16_t lowWord(uint32_t value) {
    return static_cast<uint16_t>(value);
}

// Serves both the engine's colour and the particle colour. Any type used here must take red,
// green, blue and alpha in this order in its braces.
template <class Color>
Color toColor(const NimbrelInfo::Color4& color) {
    return {lowByte(color.r()), lowByte(color.g()), lowByte(color.b()), lowByte(color.a())};
}

// Percentages and insets refer to the container of the parent, not to the node's own size.
Size containerOf(const Property& property) {
    return property.reader.getAnimationManager()->getContainerSize(property.parent);
}

Value toValue(const NimbrelInfo::Vec2& pair) {
    return ValueVector{pair.x(), pair.y()};
}

// The sheet comes first and the frame second. recordBaseValue reads the pair back by index, so the
// order must stay.
Value toValue(const KIVReader& reader, const NimbrelInfo::SpriteFrame& frame) {
    return ValueVector{reader.readCachedString(frame.spritesheet()), reader.readCachedString(frame.framename())};
}

// The flag tells whether the text names a frame of a sheet or a file. With the root path "ui/",
// "a.png" without a sheet gives {"ui/a.png", false}; with a sheet it gives {"a.png", true}, and
// the sheet is loaded on the way. If sheet paths are ignored by configuration, the name goes out
// without the root path.
FramePath toFramePath(KIVReader& reader, const NimbrelInfo::SpriteFrame& frame) {
    const std::string& name = reader.readCachedString(frame.framename());
    const std::string& sheet = reader.readCachedString(frame.spritesheet());
    if (name.empty() || EngineConfig::getIgnoreSBXPath())
        return {name, false};
    if (sheet.empty())
        return {reader.getKIVRootPath() + name, false};
    SpriteFrameLookup{reader.getKIVRootPath(), reader.getPlist(), reader.getLoadedSpriteSheet()}.loadSheet(sheet);
    return {name, true};
}

// A binding needs both a target and a name; if either is absent the result is empty, which callers
// treat as no callback.
std::optional<CallbacksData> findCallback(const KIVReader& reader, int nameIndex, int targetType) {
    const std::string& name = reader.readCachedString(nameIndex);
    Ref* target = reader.getTarget(static_cast<TargetType>(targetType));
    if (!target || name.empty())
        return {};
    return CallbacksData{name, target};
}

/// Leaves a binding to the script that controls the read.
void recordCallback(const Property& property, int nameIndex, TargetType target, std::optional<int> events) {
    KIVReader& reader = property.reader;
    const std::string& name = reader.readCachedString(nameIndex);
    // Bindings to the document go to the animation manager and those to the owner go to the
    // reader; other targets record nothing. Node and name are added in the same step so that their
    // entries match in order, and events follow only if the caller has some.
    if (target == TargetType::DocumentRoot) {
        KIVAnimationManager& document = *reader.getAnimationManager();
        document.addDocumentCallbackNode(property.node);
        document.addDocumentCallbackName(name);
        if (events)
            document.addDocumentCallbackControlEvents(*events);
    } else if (target == TargetType::Owner) {
        reader.addOwnerCallbackNode(property.node);
        reader.addOwnerCallbackName(name);
        if (events)
            reader.addOwnerCallbackControlEvents(*events);
    }
}

KKP::GradientNEWData toGradient(const NimbrelInfo::GradientNEWData& stored) {
    KKP::GradientNEWData gradient;
    for (const NimbrelInfo::Color3BData& key : stored.colorkeys()) {
        const NimbrelInfo::Color3& color = key.color();
        // Key times and channels are cut to 16 and 8 bits without a range check, as the carrier's
        // fields are that narrow.
        gradient.colorKeys.push_back({lowWord(key.time()), lowByte(color.r()), lowByte(color.g()), lowByte(color.b())});
    }
    for (const NimbrelInfo::AlphaData& key : stored.alphakeys())
        gradient.alphaKeys.push_back({lowWord(key.time()), lowWord(key.alpha())});
    return gradient;
}

KKP::AnimationCurveData toCurve(const NimbrelInfo::AnimationCurveData& stored) {
    KKP::AnimationCurveData curve{{}, stored.preinfinity(), stored.postinfinity()};
    // Keys keep the order of the file; nothing here sorts them by time.
    for (const NimbrelInfo::KeyframeData& key : stored.curve())
        curve.keys.push_back({key.time(), key.value(), key.inslope(), key.outslope()});
    return curve;
}

} // namespace

// Builds the generic form of a value for the animation manager. `isBaseValue` makes a difference
// for positions alone.
Value assignProtobufToValue(const KIVReader& reader, PropertyType type, const StoredValue& value, bool isBaseValue) {
    switch (type) {
    case PropertyType::Position: {
        // A keyframe stores a position as a bare pair in vec2, while a base value comes from the
        // position message with its corner and units. Reading the wrong member raises no error:
        // protobuf returns zeros for a field that is not set.
        if (!isBaseValue)
            return toValue(value.vec2());
        const NimbrelInfo::Position& at = value.position();
        return ValueVector{at.x(), at.y(), at.referencecorner(), at.xunit(), at.yunit()};
    }
    case PropertyType::Point:
    case PropertyType::ScaleLock:
    case PropertyType::FloatVar:
    case PropertyType::FloatXY: return toValue(value.vec2());
    case PropertyType::Degrees: return value.floatvalue();
    case PropertyType::Check: return value.boolvalue();
    case PropertyType::SpriteFrame: return toValue(reader, value.spriteframe());
    case PropertyType::Byte:
    case PropertyType::AnimatedInteger:
    case PropertyType::TimelineEvent: return value.intvalue();
    case PropertyType::Color3: {
        // Goes through the decoder of the static property, so animated and static colours wrap
        // out-of-range channels alike.
        const Color3B color = parsePropTypeColor3(value);
        return ValueMap{{"r", color.r}, {"g", color.g}, {"b", color.b}};
    }
    case PropertyType::Text: return reader.readCachedString(value.intvalue());
    case PropertyType::SkelFrame: {
        const AnimationPose pose = parsePropTypeSkelFrame(reader, value);
        // This pose is a map with named entries, while the BakeAnimation pose below is a list read
        // by position. Code that consumes them depends on these shapes.
        return ValueMap{{"animation", pose.name}, {"progress", pose.time}, {"loop", pose.loop}};
    }
    case PropertyType::BakeAnimation: {
        const AnimationPose pose = parsePropTypeBakeAnimation(value);
        return ValueVector{pose.name, pose.time, pose.loop};
    }
    case PropertyType::SpineSkin: return value.stringvalue();
    case PropertyType::PolygonVerts: {
        ValueVector points;
        for (const NimbrelInfo::Vec2& point : value.polygonverts().verts())
            points.push_back(toValue(point));
        return points;
    }
    // Logs and returns an empty value, so one unsupported track does not end the read.
    // handleProperties is stricter and calls failUnknownType.
    default:
        log::error("Timelines cannot hold values of the type %d: a track of %s plays as 0", static_cast<int>(type),
                   reader.getAnimationManager()->getKIVFileName().c_str());
        return {};
    }
}

// The message names the file, the script and the number of the type. The cast is needed because a
// scoped enum does not turn into an int for %d by itself.
void failUnknownType(const KIVReader& reader, PropertyType type) {
    reader.fail(format("文件【%s】trovikName【%s】无法解析的属性类型【%d】",
                       reader.getAnimationManager()->getKIVFileName().c_str(), reader.getScriptName().c_str(),
                       static_cast<int>(type)));
}

float parsePropTypeFloat(const StoredValue& value) {
    return value.floatvalue();
}

int parsePropTypeInteger(const StoredValue& value) {
    return value.intvalue();
}

uint8_t parsePropTypeByte(const StoredValue& value) {
    return lowByte(value.intvalue());
}

int parsePropTypePercent(const StoredValue& value) {
    return value.percent().value();
}

bool parsePropTypeCheck(const StoredValue& value) {
    return value.boolvalue();
}

// Corner and unit codes go from the file into the enumerations unchecked; getAbsolutePosition
// copes with unknown ones. An x of 50 in percent and a container 400 wide give 200 from the left
// corners.
Vec2 parsePropTypePosition(const Property& property, const StoredValue& value) {
    const NimbrelInfo::Position& at = value.position();
    return getAbsolutePosition(kUnitScale, {at.x(), at.y()}, PositionReferenceCorner{at.referencecorner()},
                               PositionUnit{at.xunit()}, PositionUnit{at.yunit()}, containerOf(property));
}

Size parsePropTypeSize(const Property& property, const StoredValue& value) {
    const NimbrelInfo::Size& size = value.size();
    return getAbsoluteSize(kUnitScale, {size.width(), size.height()}, SizeUnit{size.widthunit()},
                           SizeUnit{size.heightunit()}, containerOf(property));
}

Vec2 parsePropTypePoint(const StoredValue& value) {
    return {value.vec2().x(), value.vec2().y()};
}

std::array<float, 3> parsePropTypeFloatXYZ(const StoredValue& value) {
    return {value.vec3().x(), value.vec3().y(), value.vec3().z()};
}

std::vector<Vec2> parsePropTypePolygonVerts(const StoredValue& value) {
    std::vector<Vec2> points;
    for (const NimbrelInfo::Vec2& point : value.polygonverts().verts())
        points.emplace_back(point.x(), point.y());
    return points;
}

Color3B parsePropTypeColor3(const StoredValue& value) {
    return {lowByte(value.color3().r()), lowByte(value.color3().g()), lowByte(value.color3().b())};
}

Color4B parsePropTypeColor4(const StoredValue& value) {
    return toColor<Color4B>(value.color4());
}

Color4FVar parsePropTypeColor4FVar(const StoredValue& value) {
    const NimbrelInfo::Color4FVar& c = value.color4fvar();
    return {{c.r(), c.g(), c.b(), c.a()}, {c.rvar(), c.gvar(), c.bvar(), c.avar()}};
}

Flip parsePropTypeFlip(const StoredValue& value) {
    return {value.flip().flipx(), value.flip().flipy()};
}

BlendFunc parsePropTypeBlendFunc(const StoredValue& value) {
    return {static_cast<uint32_t>(value.mode().src()), static_cast<uint32_t>(value.mode().dst())};
}

// Reports the text to the reader, which a bare readCachedString does not do. The result refers to
// the reader's cached string, so a caller that keeps it longer than the cache must copy it.
const std::string& parsePropTypeString(const KIVReader& reader, const StoredValue& value) {
    const std::string& text = reader.readCachedString(value.intvalue());
    reader.takeText(text);
    return text;
}

SpriteFrame* parsePropTypeSpriteFrame(KIVReader& reader, const StoredValue& value) {
    const NimbrelInfo::SpriteFrame& frame = value.spriteframe();
    // The frame name goes first here and the sheet second, the reverse of the pair that toValue
    // builds.
    return reader.getSpriteFrameByName(reader.readCachedString(frame.framename()),
                                       reader.readCachedString(frame.spritesheet()), true);
}

SpriteFrame* parsePropTypeTexture2(KIVReader& reader, const StoredValue& value) {
    return reader.getSpriteFrameByName(parsePropTypeString(reader, value), "", true);
}

Texture* parsePropTypeTexture(const KIVReader& reader, const StoredValue& value) {
    const std::string& name = parsePropTypeString(reader, value);
    // An empty name means no texture. Without this test the cache would be asked for the bare root
    // path as an image.
    return name.empty() ? nullptr : TextureCache::getInstance()->addImage(reader.getKIVRootPath() + name);
}

// The paths keep the stored order of the frames, and each frame with a sheet may cause a load in
// toFramePath.
std::vector<FramePath> parsePropTypeFrameSet(KIVReader& reader, const StoredValue& value) {
    std::vector<FramePath> paths;
    for (const NimbrelInfo::SpriteFrame& frame : value.frameset().frames())
        paths.push_back(toFramePath(reader, frame));
    return paths;
}

std::optional<BlockData> parsePropTypeBlock(const Property& property, const StoredValue& value) {
    const KIVReader& reader = property.reader;
    const NimbrelInfo::Block& block = value.block();
    // In a script-controlled read the binding is only recorded, with a fixed event number, and the
    // handler receives an empty optional.
    if (reader.isJSControlled()) {
        recordCallback(property, block.selectorname(), TargetType{block.targettype()}, kMenuItemEvents);
        return {};
    }
    const auto callback = findCallback(reader, block.selectorname(), block.targettype());
    // `callback` is dereferenced only after a handler came back, so resolveSelector must return
    // none for an empty callback.
    if (auto handler = reader.resolveSelector(&KIVSelectorResolver::onResolveKIVMenuItemSelector, callback))
        return BlockData{std::move(handler), callback->target};
    return {};
}

std::optional<BlockControlData> parsePropTypeBlockControl(const KIVReader& reader, const StoredValue& value) {
    const NimbrelInfo::BlockControl& block = value.block_control();
    const auto callback = findCallback(reader, block.selectorname(), block.targettype());
    // Follows the same rule as Block: the target is read only behind a resolved handler. The
    // stored event mask goes along with it.
    if (auto handler = reader.resolveSelector(&KIVSelectorResolver::onResolveKIVControlSelector, callback))
        return BlockControlData{std::move(handler), callback->target, block.controlevents()};
    return {};
}

std::optional<CallbacksData> parsePropTypeCallbacks(const Property& property, const StoredValue& value) {
    const NimbrelInfo::Callbacks& callback = value.callbacks();
    if (!property.reader.isJSControlled())
        return findCallback(property.reader, callback.callbackname(), callback.targettype());
    // None records nothing and DocumentRoot keeps its meaning, while any other code counts as the
    // owner. No events are passed, since this binding has none to give.
    if (const TargetType target{callback.targettype()}; target != TargetType::None)
        recordCallback(property, callback.callbackname(),
                       target == TargetType::DocumentRoot ? target : TargetType::Owner, {});
    return {};
}

LocalizationModel parsePropTypeLocalization(const KIVReader& reader, const StoredValue& value) {
    const NimbrelInfo::LocalizationModel& model = value.localization();
    // Only the key is reported to the reader, not the path of the custom file. Both stand in the
    // message as text, so no cache lookup is needed.
    reader.takeText(model.key());
    return {model.localized(), model.usecustomfile(), model.customfilepath(), model.key()};
}

LocalizationModelV2 parsePropTypeLocalizationV2(const KIVReader& reader, const StoredValue& value) {
    const NimbrelInfo::LocalizationModelV2& model = value.localizationv2();
    reader.takeText(model.lankey());
    return {model.localized(), model.lanfile(), model.lankey()};
}

// Languages are stored as text, but the font files are indexes into the cached strings and must be
// looked up one by one.
LocalizationFonts parsePropTypeFontI18n(const KIVReader& reader, const StoredValue& value) {
    LocalizationFonts table{value.fonti18n().localized()};
    for (const auto& [language, file] : value.fonti18n().value())
        table.fonts[language] = reader.readCachedString(file);
    return table;
}

// Each language maps to a {sheet, frame} pair of names. Nothing is loaded here, so a missing frame
// does not show at this point.
ValueMap parsePropTypeSpriteFrameI18n(const KIVReader& reader, const StoredValue& value) {
    ValueMap frames;
    for (const auto& [language, frame] : value.spriteframei18n().value())
        frames[language] = toValue(reader, frame);
    return frames;
}

// The animation name is an index into the cached strings here, while parsePropTypeBakeAnimation
// finds its name as text in the message and needs no reader.
AnimationPose parsePropTypeSkelFrame(const KIVReader& reader, const StoredValue& value) {
    const NimbrelInfo::SkelFrame& frame = value.skelframe();
    return {reader.readCachedString(frame.animation()), frame.progress(), frame.loop()};
}

AnimationPose parsePropTypeBakeAnimation(const StoredValue& value) {
    const NimbrelInfo::BakeAnimation& animation = value.bakeanimation();
    return {animation.animationname(), animation.time(), animation.loop()};
}

MaterialBall parsePropTypeMaterialBall(const StoredValue& value) {
    const NimbrelInfo::MaterialBall& material = value.materialball();
    return {material.materialballpath(), {material.params().begin(), material.params().end()}};
}

WiseEventData parsePropTypeWise(const StoredValue& value) {
    const NimbrelInfo::Wise& stored = value.wise();
    WiseEventData event{stored.bnkfile(), stored.eventname(), {}, stored.playflag()};
    // Parameters without an event are dropped. Otherwise each gets the fixed limits 0 and 100,
    // which do not come from the file: a value of 40 is stored as {key, 40, 0, 100}. The value
    // itself is not clamped to them.
    if (!event.eventName.empty()) {
        for (const NimbrelInfo::WiseParam& param : stored.params())
            event.params.push_back({param.key(), param.value(), 0, kAudioParamMaximum});
    }
    return event;
}

KKP::MinMaxGradientData parsePropTypeMinMaxGradientData(const StoredValue& value) {
    using Color = KKP::MinMaxGradientData::Color;
    const NimbrelInfo::MinMaxGradientData& stored = value.minmaxgradientdata();
    // The order follows the struct: maximum before minimum for the gradients, but minimum before
    // maximum for the colours. Within each pair the types are equal, so a swap would go unnoticed
    // by the compiler.
    return {toGradient(stored.maxgradient()), toGradient(stored.mingradient()), toColor<Color>(stored.mincolor()),
            toColor<Color>(stored.maxcolor()), stored.minmaxstate()};
}

KKP::MinMaxCurveData parsePropTypeMinMaxCurveData(const StoredValue& value) {
    const NimbrelInfo::MinMaxCurveData& stored = value.minmaxcurvedata();
    // This calls the constructor, which wants the minimum curve before the maximum one, unlike the
    // gradient above.
    return {KKP::MinMaxCurveState{stored.minmaxstate()}, stored.scalar(), toCurve(stored.mincurve()),
            toCurve(stored.maxcurve())};
}

KKP::EmissionData parsePropTypeEmissionData(const StoredValue& value) {
    KKP::EmissionData emission;
    // Burst counts are cut to 16 bits, so 65536 would become 0.
    for (const NimbrelInfo::BurstData& burst : value.emissiondata().bursts())
        emission.bursts.push_back({burst.time(), lowWord(burst.count())});
    return emission;
}

} // namespace nimbrel
