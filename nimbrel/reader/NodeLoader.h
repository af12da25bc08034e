#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "nimbrel/reader/PropertyRecords.h"
#include "nimbrel/schema/Codes.h"

#include <array>
#include <optional>
#include <span>

namespace engine {
class Node;
class SpriteFrame;
class Texture;
struct BlendFunc;
struct LocalizationFonts;
struct LocalizationModel;
struct LocalizationModelV2;
} // namespace engine

namespace NimbrelInfo {
class Node;
class Value;
} // namespace NimbrelInfo

namespace KKP {
struct EmissionData;
struct MinMaxCurveData;
struct MinMaxGradientData;
} // namespace KKP

namespace nimbrel {

class KIVReader;

/// The property that a handler is asked to apply.
struct Property {
    engine::Node* node;
    engine::Node* parent; ///< Null for the root of a file. The node is not its child yet.
    const std::string& name;
    KIVReader& reader;
    /// Takes what no handler knows.
    engine::ValueMap& customProperties;

    /// The node as the kind that its loader creates.
    template <class T>
    T& nodeAs() const {
        return dynamic_cast<T&>(*node);
    }
};

struct Color4FVar {
    engine::Color4F color;
    engine::Color4F variance;
};

/// Creates the nodes of one class of scene files and applies their properties. This base makes plain nodes and knows
/// what every node has; a derived loader acts on the names it knows and passes the others to its base. Numbers, flags
/// and strings that nobody knows become custom properties, other values are logged.
class NodeLoader : public engine::Ref {
public:
    /// How often the cell file of a table view is read.
    static constexpr int kTableCellCount = 3;

    static NodeLoader* create();
    bool init() { return true; }

    /// Null when the node cannot be made.
    engine::Node* loadNode(engine::Node* parent, KIVReader& reader) { return createNode(parent, reader); }
    /// Answers the custom properties.
    engine::ValueMap parseProperties(engine::Node* node, engine::Node* parent, KIVReader& reader,
                                     const NimbrelInfo::Node& message);

protected:
    virtual engine::Node* createNode(engine::Node* parent, KIVReader& reader);

    virtual void onHandlePropTypePosition(const Property& property, engine::Vec2 value);
    virtual void onHandlePropTypePoint(const Property& property, engine::Vec2 value);
    virtual void onHandlePropTypePointLock(const Property& p, engine::Vec2) { logUnexpected(p); }
    virtual void onHandlePropTypeSize(const Property& property, engine::Size value);
    virtual void onHandlePropTypeScaleLock(const Property& property, engine::Vec2 value);
    virtual void onHandlePropTypeFloat(const Property& property, float value);
    virtual void onHandlePropTypeDegrees(const Property& property, float value);
    virtual void onHandlePropTypeFloatScale(const Property& p, float) { logUnexpected(p); }
    virtual void onHandlePropTypeInteger(const Property& property, int value);
    virtual void onHandlePropTypeIntegerLabeled(const Property& p, int) { logUnexpected(p); }
    /// x is the value, y its variance.
    virtual void onHandlePropTypeFloatVar(const Property& p, engine::Vec2) { logUnexpected(p); }
    virtual void onHandlePropTypeFloatXY(const Property& property, engine::Vec2 value);
    virtual void onHandlePropTypeCheck(const Property& property, bool value);
    virtual void onHandlePropTypeSpriteFrame(const Property& p, engine::SpriteFrame*) { logUnexpected(p); }
    virtual void onHandlePropTypeTexture(const Property& p, engine::Texture*) { logUnexpected(p); }
    virtual void onHandlePropTypeByte(const Property& property, std::uint8_t value);
    virtual void onHandlePropTypeColor3(const Property& property, engine::Color3B value);
    virtual void onHandlePropTypeColor4FVar(const Property& p, const Color4FVar&) { logUnexpected(p); }
    virtual void onHandlePropTypeFlip(const Property& p, Flip) { logUnexpected(p); }
    virtual void onHandlePropTypeBlendFunc(const Property& property, const engine::BlendFunc& value);
    virtual void onHandlePropTypeFntFile(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeString(const Property& property, const std::string& value);
    virtual void onHandlePropTypeText(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeFontTTF(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeBlock(const Property& p, const std::optional<BlockData>&) { logUnexpected(p); }
    virtual void onHandlePropTypeBlockControl(const Property& p, const BlockControlData&) { logUnexpected(p); }
    virtual void onHandlePropTypeKIVFile(const Property& p, engine::Node*) { logUnexpected(p); }
    virtual void onHandlePropTypeSpineSkel(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeSpineAtlas(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeSkelFrame(const Property& p, const AnimationPose&) { logUnexpected(p); }
    virtual void onHandlePropTypeSpineSkin(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeFrameSet(const Property& p, const std::vector<FramePath>&) { logUnexpected(p); }
    virtual void onHandlePropTypePercent(const Property& p, int) { logUnexpected(p); }
    virtual void onHandlePropTypeColor4(const Property& p, engine::Color4B) { logUnexpected(p); }
    virtual void onHandlePropTypeCallbacks(const Property& p, const std::optional<CallbacksData>&) { logUnexpected(p); }
    virtual void onHandlePropTypeLocalization(const Property& p, const engine::LocalizationModel&) { logUnexpected(p); }
    virtual void onHandlePropTypeLocalizationV2(const Property& p, const engine::LocalizationModelV2&) {
        logUnexpected(p);
    }
    /// A root is null where the sub-file could not be read.
    virtual void onHandlePropTypeTableviewKivFile(const Property& p, std::span<engine::Node* const>) {
        logUnexpected(p);
    }
    virtual void onHandlePropTypePbVertsFile(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeSeparatorCheck(const Property& p, bool) { logUnexpected(p); }
    virtual void onHandlePropTypeMinMaxGradientData(const Property& p, const KKP::MinMaxGradientData&) {
        logUnexpected(p);
    }
    virtual void onHandlePropTypeMinMaxCurveData(const Property& p, const KKP::MinMaxCurveData&) { logUnexpected(p); }
    virtual void onHandlePropTypeEmissionData(const Property& p, const KKP::EmissionData&) { logUnexpected(p); }
    virtual void onHandlePropTypeFloatXYZ(const Property& p, const std::array<float, 3>&) { logUnexpected(p); }
    virtual void onHandlePropTypeMaterialFile(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeMaterialBall(const Property& p, const MaterialBall&) { logUnexpected(p); }
    virtual void onHandlePropTypeBakeDataFile(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypeBakeAnimation(const Property& p, const AnimationPose&) { logUnexpected(p); }
    virtual void onHandlePropTypePolygonFile(const Property& p, const std::string&) { logUnexpected(p); }
    virtual void onHandlePropTypePolygonVerts(const Property& p, const std::vector<engine::Vec2>&) { logUnexpected(p); }
    virtual void onHandlePropTypeWise(const Property& p, const WiseEventData&) { logUnexpected(p); }
    /// Language code to the list [sheet name, frame name].
    virtual void onHandlePropTypeSpriteFrameI18n(const Property& p, const engine::ValueMap&) { logUnexpected(p); }
    virtual void onHandlePropTypeFontI18n(const Property& p, const engine::LocalizationFonts&) { logUnexpected(p); }

    static void logUnexpected(const Property& property);

private:
    /// Decodes the value in any case, for what that loads; hands it to the handler of its type only when `apply`.
    void handleProperties(const Property& property, PropertyType type, const NimbrelInfo::Value& value, bool apply);
};

} // namespace nimbrel
