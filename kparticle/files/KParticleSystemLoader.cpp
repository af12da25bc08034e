/*
 * Gives the particle properties of a scene file to the matching setters of a KParticleSystem. A
 * table built from ParticleProperties.def maps property names to setters, each wrapped by the type
 * of value it takes. The handlers pass name and value to setByName, which looks in that table, and
 * a name that is not there goes on to the same kind of handler in NodeLoader. Sprite frames,
 * textures and blend functions are not among the table's types, so their handlers compare the name
 * themselves.
 */
#include "kparticle/files/KParticleSystemLoader.h"

#include "kparticle/system/KParticleSystem.h"

#include <unordered_map>
#include <variant>

using namespace engine;
using namespace KKP;

namespace nimbrel {
namespace {

template <class Value>
using Accessor = std::function<void(KParticleSystem&, const Value&)>;

/// By the type in which a scene file must give the value.
using Setter =
    std::variant<Accessor<float>, Accessor<int>, Accessor<bool>, Accessor<Vec2>, Accessor<Vec3>, Accessor<std::string>,
                 Accessor<MinMaxCurveData>, Accessor<MinMaxGradientData>, Accessor<EmissionData>>;

// Deduces the value type from the setter's signature, so a table entry needs only the member's
// address. A setter that takes const Vec3& gives an Accessor<Vec3>, because decay drops the const
// and the reference.
template <class Owner, class Parameter>
Setter setter(void (Owner::*member)(Parameter)) {
    // A seed arrives as an integer and keeps its bits.
    using Value = std::conditional_t<std::is_same_v<Parameter, uint32_t>, int, std::decay_t<Parameter>>;
    // The std::function calls the member on its first argument and converts the value to the
    // parameter's type: an int of -1 reaches a uint32_t setter as 4294967295.
    return Accessor<Value>(member);
}

// Built on the first call and never deleted, so the table still exists while other statics are
// destroyed at exit. Its string_view keys point to string literals, which last as long as the
// program.
const std::unordered_map<std::string_view, Setter>& particlePropertySetters() {
    // A PROPERTY entry named X gives the key "X" and the setter setX, while a SPECIAL entry names
    // its member itself. The kind and the place are ignored here.
    static const auto* setters = new std::unordered_map<std::string_view, Setter>{
#define SPECIAL(kind, name, member) {#name, setter(&KParticleSystem::member)},
#define PROPERTY(kind, name, place) SPECIAL(kind, name, set##name)
#include "kparticle/system/ParticleProperties.def"
    };
    return *setters;
}

} // namespace

template <class T>
bool KParticleSystemLoader::setByName(const Property& property, const T& value) {
    const auto found = particlePropertySetters().find(property.name);
    if (found == particlePropertySetters().end())
        return false;
    // The setter must hold exactly T. An integer given for a float setter is not converted; it
    // goes to logUnexpected and the node keeps its value.
    if (const auto* set = std::get_if<Accessor<T>>(&found->second))
        (*set)(property.nodeAs<KParticleSystem>(), value);
    else
        logUnexpected(property);
    // Also true after a mismatch of types: the name is known, so the handler of the base must not
    // be tried as well.
    return true;
}

Node* KParticleSystemLoader::createNode(Node*, KIVReader&) {
    return KParticleSystem::create();
}

void KParticleSystemLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeFloat(property, value);
}

void KParticleSystemLoader::onHandlePropTypeInteger(const Property& property, int value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeInteger(property, value);
}

// An unknown name ends in the base's plain integer handler, not in its labeled one.
void KParticleSystemLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    onHandlePropTypeInteger(property, value);
}

void KParticleSystemLoader::onHandlePropTypeFloatXY(const Property& property, Vec2 value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeFloatXY(property, value);
}

// The table knows Vec3 but no array, hence the repacking; the base still gets the array.
void KParticleSystemLoader::onHandlePropTypeFloatXYZ(const Property& property, const std::array<float, 3>& value) {
    if (!setByName(property, Vec3{value[0], value[1], value[2]}))
        NodeLoader::onHandlePropTypeFloatXYZ(property, value);
}

void KParticleSystemLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void KParticleSystemLoader::onHandlePropTypeSeparatorCheck(const Property& property, bool value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeSeparatorCheck(property, value);
}

void KParticleSystemLoader::onHandlePropTypeString(const Property& property, const std::string& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeString(property, value);
}

// Shares the std::string setters with onHandlePropTypeString, so the table does not tell a file
// name from other text.
void KParticleSystemLoader::onHandlePropTypeMaterialFile(const Property& property, const std::string& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMaterialFile(property, value);
}

void KParticleSystemLoader::onHandlePropTypeMinMaxCurveData(const Property& property, const MinMaxCurveData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMinMaxCurveData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeMinMaxGradientData(const Property& property,
                                                               const MinMaxGradientData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMinMaxGradientData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeEmissionData(const Property& property, const EmissionData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeEmissionData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name == "displayFrame")
        property.nodeAs<KParticleSystem>().setDisplayFrame(frame);
    else
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
}

void KParticleSystemLoader::onHandlePropTypeTexture(const Property& property, Texture* texture) {
    if (property.name == "texture")
        property.nodeAs<KParticleSystem>().setTexture(texture);
    else
        NodeLoader::onHandlePropTypeTexture(property, texture);
}

void KParticleSystemLoader::onHandlePropTypeBlendFunc(const Property& property, const BlendFunc& value) {
    if (property.name == "blendFunc")
        property.nodeAs<KParticleSystem>().setBlendFunc(value);
    else
        NodeLoader::onHandlePropTypeBlendFunc(property, value);
}

} // namespace nimbrel
