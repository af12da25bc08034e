/*
 * Declares the loader that creates a KParticleSystem and takes its properties, with one handler
 * for each form in which a value can arrive. Numbers, flags, strings, curves, gradients and
 * emission data end in setByName, which picks the setter by name and value type. Sprite frame,
 * texture and blend function each match one fixed name instead. A name that finds no match goes to
 * NodeLoader.
 */
#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Reads the class "KParticleSystem" of scene files, whose properties are named after the node's setters.
class KParticleSystemLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;

    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeInteger(const Property& property, int value) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypeFloatXY(const Property& property, engine::Vec2 value) override;
    void onHandlePropTypeFloatXYZ(const Property& property, const std::array<float, 3>& value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    // Uses the same bool setters as onHandlePropTypeCheck; the two differ only in the base handler
    // that gets an unknown name.
    void onHandlePropTypeSeparatorCheck(const Property& property, bool value) override;
    void onHandlePropTypeString(const Property& property, const std::string& value) override;
    // Passes the string on to a setter as it is and loads nothing itself.
    void onHandlePropTypeMaterialFile(const Property& property, const std::string& value) override;
    void onHandlePropTypeMinMaxCurveData(const Property& property, const KKP::MinMaxCurveData& value) override;
    void onHandlePropTypeMinMaxGradientData(const Property& property, const KKP::MinMaxGradientData& value) override;
    void onHandlePropTypeEmissionData(const Property& property, const KKP::EmissionData& value) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
    void onHandlePropTypeTexture(const Property& property, engine::Texture* texture) override;
    void onHandlePropTypeBlendFunc(const Property& property, const engine::BlendFunc& value) override;

private:
    /// False for a name that has no setter.
    template <class T>
    static bool setByName(const Property& property, const T& value);
};

} // namespace nimbrel
