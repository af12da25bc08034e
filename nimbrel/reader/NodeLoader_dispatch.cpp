/*
 * Turns the stored properties of one scene node into calls of the loader's typed handlers.
 * parseProperties walks the node's own properties and then its extra ones; handleProperties
 * records a base value where a timeline needs it, decodes the stored value and passes the result
 * to the handler for its type. Extra properties serve embedding: on the root of a file they are
 * exported by name, and on a placeholder they override the embedded root. The list of exported
 * names travels as the user object of that root, so an embedded file must be read before its
 * overrides are parsed.
 */
#include "engine/render/SpriteFrame.h"
#include "nimbrel/reader/KIVFile.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/reader/NodeLoader.h"
#include "nimbrel/reader/PropertyDecoders.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

#include <utility>

using namespace engine;

namespace nimbrel {
namespace {

// Types outside this list leave no base value. A Float property, for instance, gets none even if a
// timeline animates it, though its handler is still called.
constexpr std::array kAnimatableTypes{PropertyType::Position, PropertyType::ScaleLock,      PropertyType::Degrees,
                                      PropertyType::Check,    PropertyType::SpriteFrame,    PropertyType::Byte,
                                      PropertyType::Color3,   PropertyType::Text,           PropertyType::SkelFrame,
                                      PropertyType::Color4,   PropertyType::SeparatorCheck, PropertyType::PolygonVerts};

/// The user object of a file's root while it is being read: the properties that an embedding file may override.
struct ExportedProperties : Ref {
    std::set<std::string> names;
};

// The cast yields null both for a root without a user object and for one that carries another
// type, so the first export replaces whatever was there. Later exports extend the same list.
void exportProperty(Node* root, const std::string& name) {
    auto* exported = dynamic_cast<ExportedProperties*>(root->getUserObject());
    if (!exported) {
        exported = autoreleased<ExportedProperties>();
        root->setUserObject(exported);
    }
    exported->names.insert(name);
}

// A root that exported nothing has no list, and then no name counts as exported.
bool isExported(const Node* root, const std::string& name) {
    const auto* exported = dynamic_cast<ExportedProperties*>(root->getUserObject());
    return exported && exported->names.contains(name);
}

void recordBaseValue(const Property& property, PropertyType type, const StoredValue& stored) {
    KIVReader& reader = property.reader;
    if (!reader.getAnimatedProperties().contains(property.name) || !std::ranges::count(kAnimatableTypes, type))
        return;
    KIVAnimationManager* player = reader.getAnimationManager();
    // The base value is the stored form, not the decoded one: a position keeps its corner and unit
    // codes beside x and y.
    const Value value = assignProtobufToValue(reader, type, stored, true);
    player->setBaseValue(value, property.node, property.name);
    if (type != PropertyType::SpriteFrame)
        return;
    // If the lookup finds no frame, only the base value with the two names remains.
    if (SpriteFrame* frame = parsePropTypeSpriteFrame(reader, stored)) {
        player->setObject(frame, property.node, property.name);
        // The value is the pair {sheet, frame} built by toValue. For {"ui.plist", "ok.png"} this
        // passes "ok.png" and then "ui.plist"; a changed order in toValue would break this line
        // without a compile error.
        player->addSpriteFrameForNode(property.node, property.name, value[1].asString(), value[0].asString());
    }
}

Node* parsePropTypeKIVFile(const Property& property, const StoredValue& value) {
    return property.reader.readSubFile(parsePropTypeString(property.reader, value), property.parent);
}

} // namespace

// The node's own properties must come first: a KIVFile property among them reads the embedded
// file, and the second loop asks the placeholder for its root. `custom` goes along with every
// property and is returned once both loops are done.
ValueMap NodeLoader::parseProperties(Node* node, Node* parent, KIVReader& reader, const NimbrelInfo::Node& message) {
    ValueMap custom;
    for (const NimbrelInfo::Property& stored : message.properties()) {
        const Property property{node, parent, reader.readCachedString(stored.name()), reader, custom};
        handleProperties(property, PropertyType{stored.type()}, stored.value(), true);
    }

    Node* target = node;
    for (const NimbrelInfo::Property& stored : message.extraproperties()) {
        const std::string& name = reader.readCachedString(stored.name());
        bool apply = true;
        // The embedded root stays the target, so only the first override is checked against what it exports.
        if (auto* placeholder = dynamic_cast<KIVFile*>(target); placeholder && placeholder->getKIVFileNode()) {
            target = placeholder->getKIVFileNode();
            // Suppose the embedded root exported `title` but not `scale`. A first override of
            // `title` is applied, while a first override of `scale` is decoded and then dropped.
            apply = isExported(target, name);
        } else if (target == reader.getAnimationManager()->getRootNode()) {
            // The root of the file being read exports the name and also takes the value itself.
            // The animation manager must already know its root here, or nothing is exported.
            exportProperty(target, name);
        }
        // `parent` remains the parent of the placeholder even after the target has moved to the
        // embedded root, so percentages refer to the same container for both.
        handleProperties({target, parent, name, reader, custom}, PropertyType{stored.type()}, stored.value(), apply);
    }
    return custom;
}

// `apply` gates just the handler call. The report to the reader, the base value and the decoding
// happen for rejected overrides too, with side effects such as the read of a sub file.
void NodeLoader::handleProperties(const Property& property, PropertyType type, const StoredValue& value, bool apply) {
    property.reader.takeProperty();
    recordBaseValue(property, type, value);

    KIVReader& reader = property.reader;
    const auto hand = [&](auto handler, const auto& decoded) {
        if (apply)
            (this->*handler)(property, decoded);
    };
    using L = NodeLoader;
    using T = PropertyType;
    // Known types return from their case, so only TimelineEvent and numbers without a case reach
    // the failure below the switch. A new type needs a case here as well as a decoder.
    switch (type) {
    case T::Position: return hand(&L::onHandlePropTypePosition, parsePropTypePosition(property, value));
    case T::Size: return hand(&L::onHandlePropTypeSize, parsePropTypeSize(property, value));
    case T::Point: return hand(&L::onHandlePropTypePoint, parsePropTypePoint(value));
    case T::PointLock: return hand(&L::onHandlePropTypePointLock, parsePropTypePointLock(value));
    case T::ScaleLock: return hand(&L::onHandlePropTypeScaleLock, parsePropTypeScaleLock(value));
    case T::Degrees: return hand(&L::onHandlePropTypeDegrees, parsePropTypeDegrees(value));
    case T::Integer:
    case T::AnimatedInteger: return hand(&L::onHandlePropTypeInteger, parsePropTypeInteger(value));
    case T::Float: return hand(&L::onHandlePropTypeFloat, parsePropTypeFloat(value));
    case T::FloatVar: return hand(&L::onHandlePropTypeFloatVar, parsePropTypeFloatVar(value));
    case T::Check: return hand(&L::onHandlePropTypeCheck, parsePropTypeCheck(value));
    case T::SpriteFrame: return hand(&L::onHandlePropTypeSpriteFrame, parsePropTypeSpriteFrame(reader, value));
    // A name that resolves to a sprite frame goes to the sprite frame handler. The image file is
    // loaded only if there is no such frame.
    case T::Texture:
        if (SpriteFrame* frame = parsePropTypeTexture2(reader, value))
            return hand(&L::onHandlePropTypeSpriteFrame, frame);
        return hand(&L::onHandlePropTypeTexture, parsePropTypeTexture(reader, value));
    case T::Byte: return hand(&L::onHandlePropTypeByte, parsePropTypeByte(value));
    case T::Color3: return hand(&L::onHandlePropTypeColor3, parsePropTypeColor3(value));
    case T::Color4FVar: return hand(&L::onHandlePropTypeColor4FVar, parsePropTypeColor4FVar(value));
    case T::Flip: return hand(&L::onHandlePropTypeFlip, parsePropTypeFlip(value));
    case T::BlendFunc: return hand(&L::onHandlePropTypeBlendFunc, parsePropTypeBlendFunc(value));
    case T::FntFile:
        return hand(&L::onHandlePropTypeFntFile, reader.getKIVRootPath() + parsePropTypeFntFile(reader, value));
    case T::Text: return hand(&L::onHandlePropTypeText, parsePropTypeText(reader, value));
    case T::FontTTF: return hand(&L::onHandlePropTypeFontTTF, parsePropTypeFontTTF(reader, value));
    case T::IntegerLabeled: return hand(&L::onHandlePropTypeIntegerLabeled, parsePropTypeIntegerLabeled(value));
    case T::Block: return hand(&L::onHandlePropTypeBlock, parsePropTypeBlock(property, value));
    case T::KIVFile: return hand(&L::onHandlePropTypeKIVFile, parsePropTypeKIVFile(property, value));
    case T::String: return hand(&L::onHandlePropTypeString, parsePropTypeString(reader, value));
    // Without a resolved selector no handler is called, whereas Block hands its empty optional on.
    // The plain return keeps this known type from reaching the failure below.
    case T::BlockControl:
        if (const auto block = parsePropTypeBlockControl(reader, value))
            hand(&L::onHandlePropTypeBlockControl, *block);
        return;
    case T::FloatScale: return hand(&L::onHandlePropTypeFloatScale, parsePropTypeFloatScale(value));
    case T::FloatXY: return hand(&L::onHandlePropTypeFloatXY, parsePropTypeFloatXY(value));
    case T::SkelFrame: return hand(&L::onHandlePropTypeSkelFrame, parsePropTypeSkelFrame(reader, value));
    case T::SpineSkel: return hand(&L::onHandlePropTypeSpineSkel, parsePropTypeSpineSkel(reader, value));
    case T::SpineAtlas: return hand(&L::onHandlePropTypeSpineAtlas, parsePropTypeSpineAtlas(reader, value));
    case T::FrameSet: return hand(&L::onHandlePropTypeFrameSet, parsePropTypeFrameSet(reader, value));
    case T::Percent: return hand(&L::onHandlePropTypePercent, parsePropTypePercent(value));
    case T::Color4: return hand(&L::onHandlePropTypeColor4, parsePropTypeColor4(value));
    case T::Callbacks: return hand(&L::onHandlePropTypeCallbacks, parsePropTypeCallbacks(property, value));
    case T::Localization: return hand(&L::onHandlePropTypeLocalization, parsePropTypeLocalization(reader, value));
    case T::TableviewKivFile: {
        std::array<Node*, kTableCellCount> roots;
        // The lambda runs once for each slot, so the file is read kTableCellCount times instead of
        // one root being put into all slots.
        std::ranges::generate(roots, [&] { return parsePropTypeKIVFile(property, value); });
        return hand(&L::onHandlePropTypeTableviewKivFile, roots);
    }
    case T::PbVertsFile: return hand(&L::onHandlePropTypePbVertsFile, parsePropTypeString(reader, value));
    case T::SeparatorCheck: return hand(&L::onHandlePropTypeSeparatorCheck, parsePropTypeSeparatorCheck(value));
    case T::MinMaxGradientData:
        return hand(&L::onHandlePropTypeMinMaxGradientData, parsePropTypeMinMaxGradientData(value));
    case T::MinMaxCurveData: return hand(&L::onHandlePropTypeMinMaxCurveData, parsePropTypeMinMaxCurveData(value));
    case T::EmissionData: return hand(&L::onHandlePropTypeEmissionData, parsePropTypeEmissionData(value));
    case T::FloatXYZ: return hand(&L::onHandlePropTypeFloatXYZ, parsePropTypeFloatXYZ(value));
    case T::MaterialFile: return hand(&L::onHandlePropTypeMaterialFile, parsePropTypeMaterialFile(reader, value));
    case T::MaterialBall: return hand(&L::onHandlePropTypeMaterialBall, parsePropTypeMaterialBall(value));
    case T::BakeDataFile: return hand(&L::onHandlePropTypeBakeDataFile, parsePropTypeString(reader, value));
    case T::BakeAnimation: return hand(&L::onHandlePropTypeBakeAnimation, parsePropTypeBakeAnimation(value));
    case T::PolygonFile: return hand(&L::onHandlePropTypePolygonFile, parsePropTypeString(reader, value));
    case T::Wise: return hand(&L::onHandlePropTypeWise, parsePropTypeWise(value));
    // The skin name stands in the value itself, not as an index into the reader's cached strings,
    // and it is not reported through takeText.
    case T::SpineSkin: return hand(&L::onHandlePropTypeSpineSkin, value.stringvalue());
    case T::PolygonVerts: return hand(&L::onHandlePropTypePolygonVerts, parsePropTypePolygonVerts(value));
    case T::LocalizationV2: return hand(&L::onHandlePropTypeLocalizationV2, parsePropTypeLocalizationV2(reader, value));
    case T::SpriteFrameI18n:
        return hand(&L::onHandlePropTypeSpriteFrameI18n, parsePropTypeSpriteFrameI18n(reader, value));
    case T::FontI18n: return hand(&L::onHandlePropTypeFontI18n, parsePropTypeFontI18n(reader, value));
    case T::TimelineEvent: break;
    }
    failUnknownType(reader, type);
}

} // namespace nimbrel
