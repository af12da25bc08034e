/*
 * Flattens a particle system whose settings are grouped in child elements into one element with an
 * attribute for each property. Two tables map the short setting names to properties, and an
 * Unfolder applies them first to the system itself and then to each child that is a module.
 * Explicit settings become attributes at once, while defaults are collected and added after the
 * last module, so that any explicit value wins. Children that are not modules stay in place.
 */
#include "tools/scene/ParticleModules.h"

#include "tools/source/SourceError.h"

#include <algorithm>
#include <utility>

namespace tools {

namespace {

/// Properties with the values that they get unless the source says otherwise.
using Defaults = std::vector<std::pair<const char*, const char*>>;

// Maps one source attribute to one property. Its defaults are noted only when the attribute is
// given, which is how naming a setting can switch on the feature behind it.
struct Setting {
    std::string_view name;
    std::string property;
    /// The words for the values 0, 1, ...
    std::string_view choices;
    Defaults defaults;
};

// A group of settings under one tag. Its own defaults are noted whenever the tag occurs, even
// without attributes.
struct Module {
    std::string_view tag;
    std::vector<Setting> settings;
    Defaults defaults;
    /// Rewrites the attributes that are more than one setting under another name.
    void (*prepare)(Element&) = nullptr;
};

/// The axes of a module are all evaluated in the way of the simplest, so the others are made to look like the richest.
void alignAxes(Element& module, const std::string& absent) {
    // Joined only to search the three axes at once for the marks of a range or a keyed curve.
    const std::string all = module.value("x") + module.value("y") + module.value("z");
    const bool twoEnds = all.find('~') != std::string::npos;
    // A range counts as keyed too, so its plain numbers are also turned into curves.
    const bool hasKeys = twoEnds || all.find(':') != std::string::npos;
    for (const char* axis : {"x", "y", "z"}) {
        // An axis that is not given gets the value absent, so the module has all three axes
        // afterwards.
        Attribute curve = module.take(axis).value_or(Attribute{axis, absent, module.where});
        if (hasKeys) {
            // The factor before "*" is split off first, so that it is not taken for a part of the
            // curve. Without one it is 1, which changes nothing.
            const auto [factor, shape] = cut(curve.value, '*').value_or(std::pair{std::string("1"), curve.value});
            Words ends = split(shape, '~');
            // For x="3 ~ 5" and no y, x becomes "1 * 0: 3 ~ 0: 5", and y, from "0", becomes "1 *
            // 0: 0 ~ 0: 0". A constant is a curve with one key at 0, and a single curve serves as
            // both ends. Spaces aside, all three axes then have the same form.
            if (twoEnds && ends.size() == 1)
                ends.push_back(ends.front());
            for (std::string& end : ends)
                end = end.find(':') == std::string::npos ? "0: " + end : end;
            curve.value = factor + " * " + join(ends, " ~ ");
        }
        module.set(std::move(curve));
    }
}

// An axis left out of a velocity or a force is 0, so it adds no motion.
void prepareVector(Element& module) {
    alignAxes(module, "0");
}

void prepareLimit(Element& limit) {
    // Without this return, a limit on the speed alone would get three axes from alignAxes, and the
    // defaults of "x" would switch it to separate axes.
    if (!limit.find("x") && !limit.find("y") && !limit.find("z"))
        return;
    if (limit.find("speed"))
        throw BadValue("a limit is either the speed or one for each axis");
    // An axis left out gets a limit too high to matter, since 0 would stop the motion along it.
    alignAxes(limit, "1e9");
}

// The source gives gravity as an acceleration, and the property is a multiple of 9.8: 19.6 becomes
// 2, and 4.9 becomes 0.5.
void prepareStart(Element& start) {
    constexpr double kOneGravity = 9.8;
    if (start.find("gravity"))
        start.set({"gravity", numberText(start.number("gravity", 0) / kOneGravity), start.where});
}

// One range in the source serves up to three properties. It is copied only for the looks that are
// given: with size and spin, sizeRange and spinRange are set and colorRange is not. The range
// itself is taken out, because it is not a setting and allowOnly would reject it later.
void prepareBySpeed(Element& module) {
    const std::string range = module.required("range");
    module.take("range");
    for (const std::string looks : {"size", "color", "spin"}) {
        if (module.find(looks))
            module.set({looks + "Range", range, module.where});
    }
}

// Turns inherit="color size" into color="true" and size="true", which the settings then pick up. A
// word that is no setting becomes an attribute that nobody takes, and allowOnly rejects it.
void prepareSubEmitter(Element& module) {
    for (const std::string& quality : words(module.take("inherit").value_or(Attribute{}).value))
        module.set({quality, "true", module.where});
}

// These attributes stand on the system element itself. Others there are left alone, since the
// element can also have ordinary node properties. For "space", "world" is 0 and "local" is 1,
// because the property asks for local space; the modules that ask for world space list the words
// the other way round.
const Module& systemItself() {
    static const auto* module = new Module{"KParticleSystem",
                                           {{"length", "LengthInSec"},
                                            {"loop", "Looping"},
                                            {"delay", "StartDelay"},
                                            {"pace", "Speed"},
                                            {"seed", "RandomSeed"},
                                            {"autoplay", "PlayOnAwake"},
                                            {"most", "InitialModuleMaxNumParticles"},
                                            {"space", "UseLocalSpace", "world local"},
                                            {"scaling", "ScalingMode", "hierarchy local none"},
                                            {"tilt", "Rotation3D"},
                                            {"material", "MaterialFile", "", {{"useMaterialFile", "true"}}}}};
    return *module;
}

const std::vector<Module>& modules() {
    // Attached to "x" alone, which is enough: prepareLimit fills in all three axes as soon as one
    // is given, so "x" is then always present.
    const Defaults limitsAxes{{"ClampVelocityModuleSeparateAxis", "true"}, {"ClampVelocityModuleDampen", "1"}};
    static const auto* table = new std::vector<Module>{
        {"start",
         {{"life", "InitialModuleLifetime"},
          {"speed", "InitialModuleSpeed"},
          {"size", "InitialModuleSize"},
          {"rotation", "InitialModuleRotation"},
          {"color", "InitialModuleColor"},
          {"gravity", "InitialModuleGravityModifier"},
          {"inheritVelocity", "InitialModuleInheritVelocity"}},
         {{"InitialModuleSpeed", "0"}, {"InitialModuleRotation", "0"}},
         prepareStart},
        {"emit",
         {{"rate", "EmissionModuleRate"},
          {"over", "EmissionModuleType", "time distance"},
          {"bursts", "EmissionModuleBurst"}},
         {{"EmissionModuleRate", "0"}}},
        {"shape",
         {{"type", "ShapeModuleType",
           "sphere sphereSurface hemisphere hemisphereSurface cone box point coneRim coneVolume coneSurface circle"},
          {"radius", "ShapeModuleRadius"},
          {"thickness", "ShapeModuleRadiusThickness"},
          {"angle", "ShapeModuleAngle"},
          {"length", "ShapeModuleLength"},
          {"arc", "ShapeModuleArc"},
          {"spread", "ShapeModuleSpreadSpaceThickness", "", {{"ShapeModuleBurstSpread", "true"}}},
          {"x", "ShapeModuleBoxX"},
          {"y", "ShapeModuleBoxY"},
          {"z", "ShapeModuleBoxZ"},
          {"randomDirection", "ShapeModuleRandomDirection"}}},
        {"overLife",
         {{"size", "SizeModuleCurve", "", {{"SizeModuleEnabled", "true"}}},
          {"color", "ColorModuleGradient", "", {{"ColorModuleEnabled", "true"}}},
          {"spin", "RotationModuleRate", "", {{"RotationModuleEnabled", "true"}}}}},
        {"bySpeed",
         {{"size", "SizeBySpeedModuleCurve", "", {{"SizeBySpeedModuleEnabled", "true"}}},
          {"color", "ColorBySpeedModuleGradient", "", {{"ColorBySpeedModuleEnabled", "true"}}},
          {"spin", "RotationBySpeedModuleCurve", "", {{"RotationBySpeedModuleEnabled", "true"}}},
          {"sizeRange", "SizeBySpeedModuleRange"},
          {"colorRange", "ColorBySpeedModuleRange"},
          {"spinRange", "RotationBySpeedModuleRange"}},
         {},
         prepareBySpeed},
        {"velocity",
         {{"x", "VelocityModuleXCurve"},
          {"y", "VelocityModuleYCurve"},
          {"z", "VelocityModuleZCurve"},
          {"space", "VelocityModuleInWorldSpace", "local world"}},
         {{"VelocityModuleEnabled", "true"}},
         prepareVector},
        {"force",
         {{"x", "ForceModuleXCurve"},
          {"y", "ForceModuleYCurve"},
          {"z", "ForceModuleZCurve"},
          {"space", "ForceModuleInWorldSpace", "local world"},
          {"flutter", "ForceModuleRandomizePerFrame"}},
         {{"ForceModuleEnabled", "true"}},
         prepareVector},
        {"limit",
         {{"dampen", "ClampVelocityModuleDampen"},
          {"speed", "ClampVelocityModuleMagnitude", "", {{"ClampVelocityModuleDampen", "1"}}},
          {"x", "ClampVelocityModuleXCurve", "", limitsAxes},
          {"y", "ClampVelocityModuleYCurve"},
          {"z", "ClampVelocityModuleZCurve"},
          {"space", "ClampVelocityModuleInWorldSpace", "local world"},
          {"drag", "ClampVelocityModuleDrag"},
          {"dragBySize", "ClampVelocityModuleMultiplyDragByParticleSize"},
          {"dragBySpeed", "ClampVelocityModuleMultiplyDragByParticleVelocity"}},
         {{"ClampVelocityModuleEnabled", "true"}, {"ClampVelocityModuleDampen", "0"}, {"ClampVelocityModuleDrag", "0"}},
         prepareLimit},
        {"sheet",
         {{"across", "UVModuleTilesX"},
          {"down", "UVModuleTilesY"},
          {"row", "UVModuleRowIndex", "", {{"UVModuleAnimationType", "1"}, {"UVModuleRandomRow", "false"}}},
          {"randomRow", "UVModuleRandomRow", "", {{"UVModuleAnimationType", "1"}}},
          {"prefix", "UVModuleFrameNamePrefix", "", {{"UVModuleMode", "1"}}},
          {"first", "UVModuleFrameStartIndex"},
          {"last", "UVModuleFrameEndIndex"},
          {"progress", "UVModuleCurve"},
          {"cycles", "UVModuleCycles"}},
         {{"UVModuleEnabled", "true"}, {"UVModuleCurve", "0: 0; 1: 1"}}},
        {"draw",
         {{"mode", "RendererRenderMode", "billboard stretched horizontal vertical none"},
          {"sort", "RendererSortMode", "none depth youngestFirst oldestFirst"},
          {"scale", "RendererScale"},
          {"lengthScale", "RendererLengthScale"},
          {"velocityScale", "RendererVelocityScale"}}},
        {"subEmitter",
         {{"on", "SubEmitterModuleSubEmitterType", "birth collision death"},
          {"color", "SubEmitterModuleInheritColor"},
          {"size", "SubEmitterModuleInheritSize"},
          {"rotation", "SubEmitterModuleInheritRotation"},
          {"life", "SubEmitterModuleInheritLifetime"},
          {"duration", "SubEmitterModuleInheritDuration"}},
         {{"SubEmitterModuleEnabled", "true"}},
         prepareSubEmitter},
    };
    return *table;
}

// Works on one system, which it holds by reference. unfold may run for any number of modules, and
// addDefaults must follow the last of them.
class Unfolder {
public:
    explicit Unfolder(Element& system) : _system(system) {}

    /// Takes from the element what the module knows.
    void unfold(const Module& module, Element& source) {
        // Must run before the settings are taken, since it creates or rewrites the attributes that
        // they look for.
        if (module.prepare)
            located(source.where, [&] { module.prepare(source); });
        for (const Setting& setting : module.settings) {
            // Taking removes the attribute, so what remains on a module afterwards is unknown to
            // it.
            if (std::optional<Attribute> given = source.take(setting.name))
                give(setting, *given);
        }
        // Noted after the defaults of the settings, which therefore win. <limit speed="3"/> notes
        // a dampen of 1 for the speed and then 0 for the module, and 1 is used. With only a drag,
        // the 0 remains.
        note(module.defaults, source.where);
    }

    /// The first default for a property wins.
    void addDefaults() {
        // The search finds explicit values as well as defaults set in an earlier round. An
        // explicit randomRow thus survives the "false" that "row" brings along.
        for (const Attribute& attribute : _defaults) {
            if (!_system.find(attribute.name))
                _system.set(attribute);
        }
    }

private:
    void give(const Setting& setting, Attribute given) {
        // A word becomes its index as text: "cone" is the fifth shape and gives "4".
        if (!setting.choices.empty())
            given.value = std::to_string(located(given.where, [&] { return toChoice(given.value, setting.choices); }));
        // Appends without looking for an attribute of the same name, so two "emit" elements that
        // both have a rate leave two attributes.
        _system.attributes.push_back({setting.property, given.value, given.where});
        note(setting.defaults, given.where);
    }

    // A default gets the place of the setting or module that caused it, as it has none of its own
    // in the source.
    void note(const Defaults& defaults, const Location& where) {
        for (const auto& [property, value] : defaults)
            _defaults.push_back({property, value, where});
    }

    Element& _system;
    std::vector<Attribute> _defaults;
};

std::string namesOfSettings(const Module& module) {
    Words names;
    for (const Setting& setting : module.settings)
        names.emplace_back(setting.name);
    return join(names);
}

} // namespace

// Works on its own copy of the element, to which the unfolder refers until the defaults are in.
Element withModulesUnfolded(Element system) {
    Unfolder unfolder(system);
    unfolder.unfold(systemItself(), system);
    // The children are moved out first, so that the ones to keep can be put back into the same
    // list during the loop. They keep their order.
    for (Element& child : std::exchange(system.children, {})) {
        const auto module = std::ranges::find(modules(), child.tag, &Module::tag);
        // Tracks, properties and nested nodes end up here and are left to later steps.
        if (module == modules().end()) {
            system.children.push_back(std::move(child));
            continue;
        }
        // The settings must be taken before the check, because prepare may accept names, such as
        // "range" or "inherit", that are not in the list of settings.
        unfolder.unfold(*module, child);
        child.allowOnly(namesOfSettings(*module));
        if (!child.children.empty())
            throw SourceError(child.where, "<" + child.tag + "> holds nothing; a sub-emitter stands beside it");
    }
    // Only now are the explicit values of all modules known, so a default cannot get ahead of one.
    unfolder.addDefaults();
    return system;
}

} // namespace tools
