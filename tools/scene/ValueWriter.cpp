/*
 * Turns the text of a property into the message field that its type calls for, and keeps the
 * string table and the references that a whole scene shares. write() notes the source place and
 * calls fill(), which picks a parser by type. The parsers are mostly free functions that throw
 * BadValue, to which located() adds the place. Texts that the schema holds as indexes go through
 * intern(); names of other assets go through refer(), which also records them. Some parsers are
 * open to other writers, such as the timelines, which use toBinding and toSoundEvent.
 */
#include "tools/scene/ValueWriter.h"

#include "tools/scene/ParticleValues.h"
#include "tools/source/Rgba.h"

#include <cmath>

namespace tools {

namespace {

namespace info = NimbrelInfo;
using nimbrel::PropertyType;

constexpr int kTouchUpInside = 32;
constexpr std::string_view kInsetPrefix = "100%-";
constexpr const char* kLanguageFile = "texts.plist";

// The unit is a plain int because it can come from either of two enums, PositionUnit or SizeUnit.
struct Length {
    float amount;
    int unit;
};

/// Positions and sizes share their first three units.
Length toCoordinate(std::string_view word) {
    using enum nimbrel::PositionUnit;
    // The comparison with Points yields 0 or 1, the length of the suffix to drop: "50%" is read as
    // 50 and "10s" as 10, while "10" stays whole.
    const auto unit = word.ends_with('%') ? Percent : word.ends_with('s') ? ScaledPoints : Points;
    return {static_cast<float>(toNumber(word.substr(0, word.size() - (unit != Points)))), static_cast<int>(unit)};
}

// The prefix is tested first, as the whole word is not a number. "100%-20s" gives the amount 20
// with the unit InsetScaledPoints, so the inset is stored without its minus sign.
Length toExtent(std::string_view word) {
    using enum nimbrel::SizeUnit;
    if (!word.starts_with(kInsetPrefix))
        return toCoordinate(word);
    const Length inset = toCoordinate(word.substr(kInsetPrefix.size()));
    return {inset.amount, static_cast<int>(word.ends_with('s') ? InsetScaledPoints : InsetPoints)};
}

// Callers index the result without further checks, so the fewest words they ask for must cover
// what they read. The example appears in the error message.
Words wordsBetween(const std::string& text, size_t fewest, size_t most, std::string_view example) {
    Words parts = words(text);
    if (parts.size() < fewest || parts.size() > most)
        throw BadValue(inQuotes(text) + " should look like " + inQuotes(example));
    return parts;
}

// Width and height have separate units: "200 50%" is 200 points by 50 percent.
info::Size toSize(const std::string& text) {
    const Words parts = wordsBetween(text, 2, 2, "200 50%");
    const Length width = toExtent(parts[0]);
    const Length height = toExtent(parts[1]);
    info::Size size;
    size.set_width(width.amount);
    size.set_height(height.amount);
    size.set_widthunit(width.unit);
    size.set_heightunit(height.unit);
    return size;
}

/// A single number is both halves of a pair, but has no variance.
info::Vec2 toPair(const std::string& text, bool isVariance = false) {
    const std::vector<double> numbers = toNumbers(text, 1, 2);
    info::Vec2 pair;
    pair.set_x(numbers.front());
    // "2" gives (2, 2), but as a variance it gives (2, 0). With one number, front() and back() are
    // the same.
    pair.set_y(isVariance && numbers.size() == 1 ? 0 : numbers.back());
    return pair;
}

info::Vec3 toTriple(const std::string& text) {
    const std::vector<double> numbers = toNumbers(text, 3, 3);
    info::Vec3 triple;
    triple.set_x(numbers[0]);
    triple.set_y(numbers[1]);
    triple.set_z(numbers[2]);
    return triple;
}

int toByte(const std::string& text) {
    // Rounds before the range check, so "255.4" passes as 255 while "255.5" becomes 256 and is
    // refused.
    const double number = std::round(toNumber(text));
    if (number < 0 || number > 255)
        throw BadValue(inQuotes(text) + " is not between 0 and 255");
    return static_cast<int>(number);
}

info::Color3 toOpaqueColor(const std::string& text) {
    const Rgba color = toRgba(text);
    // Color3 has no place for opacity, so it would be lost in silence. A colour written without
    // opacity reads as 255 here.
    if (color[3] != 255)
        throw BadValue("this colour has no opacity of its own; use \"opacity\"");
    return toColor3(color);
}

info::Color4FVar toVariedColor(const std::string& text) {
    const Words parts = wordsBetween(text, 1, 2, "#ffcc00ff #00200000");
    const Rgba color = toRgba(parts[0]);
    const Rgba variance = parts.size() > 1 ? toRgba(parts[1]) : Rgba{};
    // Only "#rgba" and "#rrggbbaa", with 5 and 9 characters, state an opacity. In a shorter form
    // it reads as 255, which would make the opacity vary fully, so it counts as 0 instead. In the
    // example below "#00200000" gives a green variance of 32/255 and none for opacity.
    const bool variesOpacity = parts.size() > 1 && (parts[1].size() == 5 || parts[1].size() == 9);
    info::Color4FVar value;
    value.set_r(color[0] / 255.f);
    value.set_g(color[1] / 255.f);
    value.set_b(color[2] / 255.f);
    value.set_a(color[3] / 255.f);
    value.set_rvar(variance[0] / 255.f);
    value.set_gvar(variance[1] / 255.f);
    value.set_bvar(variance[2] / 255.f);
    value.set_avar(variesOpacity ? variance[3] / 255.f : 0);
    return value;
}

info::Flip toFlip(const std::string& text) {
    // The index of the word doubles as a set of bits: none is 0, x is 1, y is 2 and xy is 3. The
    // order of the words therefore matters.
    const int axes = toChoice(text, "none x y xy");
    info::Flip flip;
    flip.set_flipx(axes & 1);
    flip.set_flipy(axes & 2);
    return flip;
}

info::Blendmode toBlend(const std::string& text) {
    // Source and destination factors for premultiplied pictures.
    constexpr const char* kFactors[] = {"1 771", "1 1", "1 769", "774 771"};
    // One word is a name and two are the factors themselves. The names must stand in the order of
    // kFactors: "add" has index 1 and so gives "1 1".
    const bool named = words(text).size() == 1;
    const Words factors =
        wordsBetween(named ? kFactors[toChoice(text, "normal add screen multiply")] : text, 2, 2, "1 771");
    info::Blendmode mode;
    mode.set_src(toInteger(factors[0]));
    mode.set_dst(toInteger(factors[1]));
    return mode;
}

struct Pose {
    std::string animation;
    float time = 0;
    bool loop = false;
};

Pose toPose(const std::string& text) {
    Words parts = wordsBetween(text, 0, 3, "walk 0.5 loop");
    // "loop" is a flag only after another word, so a lone "loop" is the name of an animation.
    // "walk loop" gives walk at time 0, looping.
    const bool loop = parts.size() > 1 && parts.back() == "loop";
    // Drops the flag by subtracting the bool; otherwise "walk loop" would have its second word
    // read as a time.
    parts.resize(parts.size() - loop);
    return {parts.empty() ? "" : parts[0], parts.size() > 1 ? static_cast<float>(toNumber(parts[1])) : 0, loop};
}

std::pair<std::string, std::string> toAssignment(const std::string& text) {
    if (const auto parts = cut(text, '='))
        return *parts;
    throw BadValue(inQuotes(text) + " should look like \"name=value\"");
}

// The first word is the path and the others are "name=value" parameters. If a name is repeated,
// the last value stays. An empty text gives an empty path and no parameters.
info::MaterialBall toMaterial(const std::string& text) {
    const Words parts = words(text);
    info::MaterialBall material;
    material.set_materialballpath(parts.empty() ? "" : parts[0]);
    for (size_t i = 1; i < parts.size(); ++i) {
        const auto [name, number] = toAssignment(parts[i]);
        (*material.mutable_params())[name] = toNumber(number);
    }
    return material;
}

} // namespace

// The index of the word before the colon is cast to TargetType, so the words must follow the order
// of its values. "owner:close" has index 2 and the name "close"; a bare "close" goes to the
// document root.
Binding toBinding(const std::string& text) {
    const auto parts = cut(text, ':');
    if (!parts)
        return {nimbrel::TargetType::DocumentRoot, text};
    return {static_cast<nimbrel::TargetType>(toChoice(parts->first, "none root owner event")), parts->second};
}

info::Position toPosition(const std::string& text) {
    const Words parts = wordsBetween(text, 2, 3, "10 50% topLeft");
    const Length x = toCoordinate(parts[0]);
    const Length y = toCoordinate(parts[1]);
    info::Position position;
    position.set_x(x.amount);
    position.set_y(y.amount);
    position.set_xunit(x.unit);
    position.set_yunit(y.unit);
    // Without a third word the corner stays unset and reads as the message's default.
    if (parts.size() > 2)
        position.set_referencecorner(toChoice(parts[2], "bottomLeft topLeft topRight bottomRight"));
    return position;
}

info::Wise toSoundEvent(const std::string& text) {
    // A text cannot have more words than characters, so text.size() means no upper limit.
    const Words parts = wordsBetween(text, 2, text.size(), "bank event flag pitch=2");
    info::Wise event;
    event.set_bnkfile(parts[0]);
    event.set_eventname(parts[1]);
    for (size_t i = 2; i < parts.size(); ++i) {
        // May stand anywhere after the event name, before or between parameters.
        if (parts[i] == "flag") {
            event.set_playflag(true);
            continue;
        }
        const auto [name, number] = toAssignment(parts[i]);
        info::WiseParam& parameter = *event.add_params();
        parameter.set_key(name);
        parameter.set_value(toNumber(number));
    }
    return event;
}

// Keeps a reference to the file, which must outlive the writer. The empty string gets index 0 only
// if the file's string table is still empty at this point.
ValueWriter::ValueWriter(info::KivFile& file) : _file(file) {
    intern(""); // what every absent index reads
}

// The size before adding is the index of the new string, so the map and the table stay in step
// only while strings are added here. A known text returns its old index: after the empty string,
// the first new text gets 1.
int ValueWriter::intern(const std::string& text) {
    const auto [entry, isNew] = _indexes.try_emplace(text, _file.stringcache_size());
    if (isNew)
        _file.add_stringcache(text);
    return entry->second;
}

info::Value ValueWriter::write(const PropertySpec& spec, const std::string& text, const Location& where) {
    // Set before fill() runs, because refer() attaches this place to the references it records.
    _where = where;
    info::Value value;
    located(where, [&] { fill(value, spec, text); });
    return value;
}

// An empty name means that nothing is needed, so it is interned but not recorded. Repeated names
// are recorded again with their own places, which lets a later error point to each use.
int ValueWriter::refer(Reference::Kind kind, const std::string& name) {
    if (!name.empty())
        _references.push_back({kind, name, _where});
    return intern(name);
}

// "ui:hero" gives the sheet "ui" and the frame "hero.png". A name with a dot keeps its ending, and
// an empty one stays empty instead of becoming ".png". The sheet is interned but does not count as
// a reference.
info::SpriteFrame ValueWriter::frame(const PropertySpec& spec, const std::string& text) {
    auto [sheet, name] = cut(text, ':').value_or(std::pair{std::string(), text});
    if (!name.empty() && name.find('.') == std::string::npos)
        name += ".png";
    info::SpriteFrame frame;
    frame.set_spritesheet(intern(sheet));
    frame.set_framename(
        refer(spec.is(PropertySpec::Stretched) ? Reference::Kind::StretchedFrame : Reference::Kind::Frame, name));
    return frame;
}

// Sets one field of the value according to the type. Types with no case of their own end in the
// default, as whole numbers or words from a list of choices.
void ValueWriter::fill(info::Value& value, const PropertySpec& spec, const std::string& text) {
    using enum PropertyType;
    switch (spec.type) {
    case Position: *value.mutable_position() = toPosition(text); break;
    case Size: *value.mutable_size() = toSize(text); break;
    case Point:
    case PointLock:
    case ScaleLock:
    case FloatXY:
    case FloatVar: *value.mutable_vec2() = toPair(text, spec.type == FloatVar); break;
    case FloatXYZ: *value.mutable_vec3() = toTriple(text); break;
    case Degrees:
    case Float:
    case FloatScale: value.set_floatvalue(toNumber(text)); break;
    case Check:
    case SeparatorCheck: value.set_boolvalue(toFlag(text)); break;
    case Byte: value.set_intvalue(toByte(text)); break;
    case Percent: value.mutable_percent()->set_value(toInteger(text)); break;
    case Color3: *value.mutable_color3() = toOpaqueColor(text); break;
    case Color4: *value.mutable_color4() = toColor4(toRgba(text)); break;
    case Color4FVar: *value.mutable_color4fvar() = toVariedColor(text); break;
    case Flip: *value.mutable_flip() = toFlip(text); break;
    case BlendFunc: *value.mutable_mode() = toBlend(text); break;
    case Text:
    // A backslash followed by "n" in the source becomes a real line break before the text is
    // interned.
    case String: value.set_intvalue(intern(replaceAll(text, "\\n", "\n"))); break;
    case SpineSkin: value.set_stringvalue(text); break;
    case FntFile:
    case FontTTF:
    case SpineSkel:
    case SpineAtlas:
    case PbVertsFile:
    case MaterialFile:
    case BakeDataFile:
    case PolygonFile: value.set_intvalue(refer(Reference::Kind::File, text)); break;
    case KIVFile:
    case TableviewKivFile: value.set_intvalue(refer(Reference::Kind::Scene, text)); break;
    case SpriteFrame: *value.mutable_spriteframe() = frame(spec, text); break;
    // Uses the frame parser for its ".png" rule and its reference, but keeps only the index of the
    // name.
    case Texture: value.set_intvalue(frame(spec, text).framename()); break;
    case FrameSet:
        // Commas part the frames, so each can name a sheet of its own before a colon.
        for (const std::string& name : split(text, ','))
            *value.mutable_frameset()->add_frames() = frame(spec, name);
        break;
    case SpriteFrameI18n:
        for (const std::string& entry : split(text, ',')) {
            const auto [language, name] = toAssignment(entry);
            (*value.mutable_spriteframei18n()->mutable_value())[language] = frame(spec, name);
        }
        break;
    case FontI18n:
        value.mutable_fonti18n()->set_localized(true);
        for (const std::string& entry : split(text, ',')) {
            const auto [language, font] = toAssignment(entry);
            (*value.mutable_fonti18n()->mutable_value())[language] = refer(Reference::Kind::File, font);
        }
        break;
    case PolygonVerts:
        for (const std::string& point : split(text, ','))
            *value.mutable_polygonverts()->add_verts() = toPair(point);
        break;
    case SkelFrame: {
        const Pose pose = toPose(text);
        value.mutable_skelframe()->set_animation(intern(pose.animation));
        value.mutable_skelframe()->set_progress(pose.time);
        value.mutable_skelframe()->set_loop(pose.loop);
        break;
    }
    case BakeAnimation: {
        // Has the same text form as SkelFrame, but this message holds the name itself and not an
        // index.
        const Pose pose = toPose(text);
        value.mutable_bakeanimation()->set_animationname(pose.animation);
        value.mutable_bakeanimation()->set_time(pose.time);
        value.mutable_bakeanimation()->set_loop(pose.loop);
        break;
    }
    case Block:
    case BlockControl:
    case Callbacks: fillHandler(value, spec.type, text); break;
    case Localization:
    case LocalizationV2: fillLocalized(value, spec.type, text); break;
    case MaterialBall:
        *value.mutable_materialball() = toMaterial(text);
        // Called for the reference alone; the index is dropped because the message already holds
        // the path as text.
        refer(Reference::Kind::File, value.materialball().materialballpath());
        break;
    case Wise: *value.mutable_wise() = toSoundEvent(text); break;
    case MinMaxCurveData: *value.mutable_minmaxcurvedata() = toParticleCurve(text); break;
    case MinMaxGradientData: *value.mutable_minmaxgradientdata() = toParticleColor(text); break;
    case EmissionData: *value.mutable_emissiondata() = toBursts(text); break;
    default:
        // A number is accepted even where there are choices, and is then not checked against them.
        // asNumber returns an optional, so "0" counts as a number too.
        value.set_intvalue(spec.choices.empty() || asNumber(text) ? toInteger(text) : toChoice(text, spec.choices));
    }
}

void ValueWriter::fillHandler(info::Value& value, PropertyType type, const std::string& text) {
    const Words parts = wordsBetween(text, 0, type == PropertyType::BlockControl ? 2 : 1, "onClick");
    // An empty text is a valid way to have no handler: the target is None and the name is empty,
    // which has index 0.
    const Binding handler = parts.empty() ? Binding{nimbrel::TargetType::None} : toBinding(parts[0]);
    const int name = intern(handler.name);
    const int target = static_cast<int>(handler.target);
    if (type == PropertyType::Block) {
        value.mutable_block()->set_selectorname(name);
        value.mutable_block()->set_targettype(target);
    } else if (type == PropertyType::Callbacks) {
        value.mutable_callbacks()->set_callbackname(name);
        value.mutable_callbacks()->set_targettype(target);
    } else {
        value.mutable_block_control()->set_selectorname(name);
        value.mutable_block_control()->set_targettype(target);
        // Only a BlockControl may have a second word, the number of its control events: "onClick
        // 64" stores 64, while "onClick" alone stores 32.
        value.mutable_block_control()->set_controlevents(parts.size() > 1 ? toInteger(parts[1]) : kTouchUpInside);
    }
}

void ValueWriter::fillLocalized(info::Value& value, PropertyType type, const std::string& text) {
    const auto [file, key] = cut(text, ':').value_or(std::pair{std::string(), text});
    // With a file, the file is what the scene needs and the key is not recorded. Without a colon
    // the whole text is the key and is recorded as a TextKey. The returned index is not used,
    // since both models hold plain texts.
    refer(file.empty() ? Reference::Kind::TextKey : Reference::Kind::File, file.empty() ? key : file);
    if (type == PropertyType::Localization) {
        info::LocalizationModel& model = *value.mutable_localization();
        // An empty key turns localization off, and refer() records nothing for it unless a file is
        // named.
        model.set_localized(!key.empty());
        model.set_usecustomfile(!file.empty());
        model.set_customfilepath(file);
        model.set_key(key);
    } else {
        info::LocalizationModelV2& model = *value.mutable_localizationv2();
        model.set_localized(!key.empty());
        // This model has no flag for a custom file, so a text without one gets the name of the
        // common language file.
        model.set_lanfile(file.empty() ? kLanguageFile : file);
        model.set_lankey(key);
    }
}

} // namespace tools
