/*
 * Builds a table that gives each class key an ordered list of property specs, and answers lookups
 * in it. Small functions return groups of specs, makeClasses joins them into one list per class,
 * and nodeClasses builds the table on first use and keeps it. The order of a list matters twice:
 * it is the order in which values are applied, and findProperty takes the first match, so an
 * earlier short name hides a later one. The Animated flag decides which properties readTrack
 * accepts. toPropertyType stands apart from the table and turns a written type into its code.
 */
#include "tools/scene/NodeClasses.h"

#include "tools/source/Words.h"

#include <algorithm>

namespace tools {

namespace {

using enum nimbrel::PropertyType;
using enum PropertySpec::Flags;
using Properties = std::vector<PropertySpec>;

// Keeps the order of both lists, left before right, which the callers rely on for the order of
// application and for hidden short names. The left list comes by value, so a chain of sums passes
// one growing vector along.
Properties operator+(Properties first, const Properties& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// Makes one spec for each word in names, all with the same type and flags. The short name stays
// empty, so such a property can be reached by its full name only.
Properties each(nimbrel::PropertyType type, std::string_view names, int flags = 0) {
    Properties properties;
    for (const std::string& name : words(names))
        properties.push_back({name, type, "", flags});
    return properties;
}

// The position of a word in choices is the value that it stands for: in "left center right",
// "right" is 2. Putting a word in the middle therefore changes the meaning of the ones after it.
// The flags are 0, so readTrack refuses to animate a choice.
PropertySpec choice(std::string name, std::string shortName, std::string choices) {
    return {std::move(name), IntegerLabeled, std::move(shortName), 0, std::move(choices)};
}

Properties blend() {
    return {{"blendFunc", BlendFunc, "blend"}};
}

// NodeWriter::readAttribute turns the attribute "insets" into these four names, so both places
// must spell them alike.
Properties insets() {
    return each(Float, "insetLeft insetTop insetRight insetBottom");
}

// These specs are appended to every class. A class with its own short name "size" hides the one
// here, but contentSize can still be set by its full name.
Properties node() {
    return Properties{{"ignoreAnchorPointForPosition", Check, "ignoreAnchor"},
                      {"contentSize", Size, "size"},
                      {"anchorPoint", Point, "anchor"},
                      {"position", Position, "at", Animated},
                      {"scale", ScaleLock, "", Animated},
                      {"skew", FloatXY, "", Animated},
                      {"tag", Integer},
                      {"visible", Check, "", Animated},
                      {"opacity", Byte, "", Animated},
                      {"color", Color3, "", Animated}} +
           each(Degrees, "rotation rotationX rotationY", Animated) +
           each(Check, "cascadeOpacityEnabled cascadeColorEnabled");
}

Properties layer() {
    return each(Check, "isTouchEnabled isAccelerometerEnabled isMouseEnabled isKeyboardEnabled");
}

Properties gradientLayer() {
    return each(Color3, "startColor endColor") + each(Byte, "startOpacity endOpacity") + each(Point, "vector") +
           blend() + layer();
}

// The extra flags are added to Animated and do not replace it: TiledPolygonSprite passes Stretched
// and gets 1 | 8 = 9, so its frame can still have tracks.
Properties sprite(int frameFlags = 0) {
    return Properties{{"displayFrame", SpriteFrame, "frame", Animated | frameFlags},
                      {"flip", Flip},
                      {"materialBall", MaterialBall},
                      {"useMaterial", Check, "", Animated}} +
           blend();
}

// The frame comes before the insets and the size, so that it is applied first. "size" means
// preferedSize here, since this spec stands before the node's contentSize.
Properties nineSlice() {
    return Properties{{"spriteFrame", SpriteFrame, "frame", Stretched}} + insets() +
           Properties{{"preferedSize", Size, "size"}} + blend();
}

// The full name of the frame is a parameter because two classes share these properties but call
// the frame "displayFrame" or "progressFrame". In both, the source can write "frame".
Properties progressTimer(std::string frame) {
    return {{std::move(frame), SpriteFrame, "frame", Stretched},
            choice("type", "", "radial bar"),
            {"midpoint", Point},
            {"barChangeRate", Point},
            {"percentage", Float}};
}

// "size" sets the dimensions of the text and hides the node's contentSize.
Properties textLayout() {
    return Properties{{"dimensions", Size, "size"},
                      choice("horizontalAlignment", "align", "left center right"),
                      choice("verticalAlignment", "valign", "top center bottom"),
                      {"enableWrap", Check},
                      {"string", Text, "text", Animated}} +
           blend();
}

Properties localized() {
    return {{"localization", Localization, "textKey"}, {"localizationV2", LocalizationV2}};
}

// The type FontTTF matters beyond the value itself: NodeWriter::give completes a bare font name
// into a path when the short name "font" is used.
Properties outlineFont() {
    return {{"fontName", FontTTF, "font"}, {"fontSize", FloatScale}};
}

Properties bitmapLabel() {
    return Properties{{"fntFile", FntFile, "font"}, {"fontI18n", FontI18n}, {"lineSpace", Float}} + textLayout() +
           localized();
}

// "textKey" stands for localizationV2 here, whereas localized() gives that short name to
// localization.
Properties twoLayerLabel() {
    return Properties{
               {"frontBMFntFile", FntFile, "font"}, {"backBMFntFile", FntFile, "backFont"}, {"lineSpace", Float}} +
           each(FontI18n, "frontFontI18n backFontI18n") + each(Color3, "frontColor backColor") +
           each(Byte, "frontOpacity backOpacity") + textLayout() +
           Properties{{"localizationV2", LocalizationV2, "textKey"}};
}

Properties button() {
    return {{"preferedSize", Size, "size"},   {"zoomOnTouchDown", Check}, {"scaleRatio", Float},
            {"enabled", Check, "", Animated}, {"selected", Check},        {"kivControl", BlockControl, "onClick"}};
}

// The state goes into the full names and the word into the short ones: "|2" with "Pressed" gives
// "titleTTF|2", written "fontPressed". The first state has an empty word, so its short names are
// plain "frame", "font" and "text".
Properties buttonState(const std::string& state, const std::string& word) {
    return {{"backgroundSpriteFrame" + state, SpriteFrame, "frame" + word, Stretched},
            {"titleTTF" + state, FontTTF, "font" + word},
            {"titleTTFSize" + state, FloatScale, "fontSize" + word},
            {"titleColor" + state, Color3, "textColor" + word},
            {"title" + state, String, "text" + word}};
}

Properties controlButton() {
    return buttonState("|1", "") + buttonState("|2", "Pressed") + buttonState("|3", "Disabled") + localized() +
           each(Point, "labelAnchorPoint") + button();
}

Properties nodeButton() {
    return button() + each(Check, "touchMoveCancel swallowTouches") + each(Float, "touchMoveCancelDistance") +
           each(Wise, "wiseOnTouchDown wiseOnTouchUpInside");
}

// "onClick" names a Block here and a BlockControl in button(), so the same attribute is written
// with another type.
Properties menuItem() {
    return each(SpriteFrame, "normalSpriteFrame selectedSpriteFrame disabledSpriteFrame") +
           Properties{{"block", Block, "onClick"}, {"isEnabled", Check}};
}

// The start and end colours take no tracks, unlike the sizes, spins and speeds. The frame or
// texture is left to the callers, because one class needs it before these specs and another after
// them.
Properties emitter() {
    return Properties{choice("emitterMode", "", "gravity radius"), {"totalParticles", Integer}} +
           each(FloatVar,
                "life startSize endSize startSpin endSpin angle speed tangentialAccel radialAccel startRadius "
                "endRadius rotatePerSecond",
                Animated) +
           each(Point, "posVar gravity", Animated) + each(Float, "emissionRate duration") +
           each(Color4FVar, "startColor endColor") + each(Check, "emitFirstFrameEnabled") + blend() +
           Properties{choice("positionType", "", "free relative grouped")};
}

// Each SPECIAL or PROPERTY entry of the included list becomes one spec with its name and kind; the
// setter or place is dropped. The kinds must be enumerators of PropertyType, which the using
// declaration above makes visible. The word "none" must stay among the choices of the event, since
// readTrack puts a key with that value before a late first event.
Properties moduleParticles() {
    return Properties{
#define SPECIAL(kind, name, setter) {#name, kind},
#define PROPERTY(kind, name, place) SPECIAL(kind, name, set##name)
#include "kparticle/system/ParticleProperties.def"
               {"texture", Texture, "", Stretched},
               {"displayFrame", SpriteFrame, "frame", Stretched},
               {"nimbrelTimelineEvent", TimelineEvent, "event", TrackOnly, "none play clear pause resume"}} +
           blend();
}

Properties scrollView() {
    return {{"container", KIVFile},
            {"clipsToBounds", Check},
            {"bounces", Check},
            choice("direction", "", "horizontal vertical both")};
}

Properties skeleton() {
    return {{"dataFile", SpineSkel},
            {"atlasFile", SpineAtlas},
            {"skin", SpineSkin, "", Animated},
            {"frame", SkelFrame, "", Animated}};
}

// A switch that is stored as an integer: "false" is 0 and "true" is 1, by their places in the
// list, and the type is IntegerLabeled instead of Check.
Properties widget() {
    return {choice("bright", "", "false true")};
}

Properties checkBox() {
    return each(FrameSet, "backgrounds frontCross") + Properties{{"isSelected", Check}, {"clickEvent", Callbacks}} +
           widget();
}

Properties slider() {
    return each(FrameSet, "bar ball", Stretched) + Properties{{"percent", Percent}, {"valueEvent", Callbacks}} +
           widget();
}

// "text" is a plain String without the Animated flag here, while textLayout() has an animated Text
// under that short name.
Properties editBox() {
    return Properties{{"background", FrameSet, "", Stretched},
                      {"inputMode", IntegerLabeled},
                      {"password", Check},
                      {"fontColor", Color4},
                      {"maxLength", Integer}} +
           outlineFont() + insets() + each(String, "placeHolder text") +
           each(Callbacks, "textChangedEvent returnEvent") + widget();
}

Properties polygonClipping() {
    return {{"Inverted", Check}, {"PolygonFile", PolygonFile}, {"polygonVerts", PolygonVerts, "", Animated}};
}

// A class with an empty list has just the properties of node(). A key that is not in this table
// makes the constructor of NodeWriter throw.
std::map<std::string, Properties> makeClasses() {
    std::map<std::string, Properties> classes{
        {"Node", {}},
        {"Layer", layer()},
        {"LayerColor", blend() + layer()},
        {"LayerGradient", gradientLayer()},
        {"BlockTouchLayer", layer()},
        {"KivSafeAreaLayer", {}},
        {"Menu", layer()},
        {"MenuItemImage", menuItem()},
        {"Sprite", sprite()},
        {"SpriteI18n", sprite() + each(SpriteFrameI18n, "spriteFrameI18n")},
        {"DrulmFrameActionSprite", sprite() + each(String, "frameNamePrefix") + each(Byte, "frameIndex", Animated)},
        {"TiledPolygonSprite", sprite(Stretched) + each(PbVertsFile, "pbVertsFile")},
        {"NineSliceSprite", nineSlice()},
        {"ProgressTimer", progressTimer("displayFrame")},
        {"LabelTTF", outlineFont() + textLayout() + localized()},
        {"LabelBitmapFont", bitmapLabel()},
        {"KivLabel", twoLayerLabel()},
        {"ControlButton", controlButton()},
        {"KIVNodeButton", nodeButton()},
        {"ParticleSystemQuad", Properties{{"texture", Texture, "frame", Required | Stretched}} + emitter()},
        // The frame comes last, since a growing budget makes this emitter forget its place in the sheet.
        {"QuorvParticleSystem", emitter() + Properties{{"displayFrame", SpriteFrame, "frame", Stretched}}},
        {"KParticleSystem", moduleParticles()},
        {"KIVFile", {{"kivFile", KIVFile, "file", Required}, {"animation", AnimatedInteger, "", TrackOnly}}},
        {"ScrollView", scrollView()},
        {"TableView", scrollView() + Properties{{"tableviewKivFile", TableviewKivFile},
                                                choice("vordering", "", "topDown bottomUp")}},
        {"SkeletonAnimation", skeleton()},
        {"SkeletonAnimation4", skeleton()},
        {"CheckBox", checkBox()},
        {"Slider", slider()},
        {"EditBox", editBox()},
        {"KivBakeNode",
         {{"texture", Texture}, {"bakeDataFile", BakeDataFile}, {"bakeAnimation", BakeAnimation, "", Animated}}},
        {"KIVPolygonClippingNode", polygonClipping()},
        {"KIVPolygonClippingNode2", polygonClipping()},
        {"MatteNode", each(IntegerLabeled, "algorithmType") + blend()},
        {"MatteRenderNode", {}},
        // In ".sbxi" files only.
        {"EXControlButton", button()},
        {"SBXProgressTimer", progressTimer("progressFrame")},
    };
    // What every node has comes last: a frame must not undo a size, and a class's short names hide the node's.
    for (auto& [key, properties] : classes)
        properties = properties + node();
    // This must follow the loop, since "color" comes from node(). The key must match the one
    // above, because operator[] would add an empty class for an unknown key.
    std::erase_if(classes["KivLabel"],
                  [](const PropertySpec& spec) { return spec.name == "color"; }); // its layers have one each
    return classes;
}

} // namespace

// The table is built once, on the first call, and is never freed. References and pointers to its
// specs therefore stay valid until the program ends, which NodeWriter and specOf depend on.
const std::map<std::string, std::vector<PropertySpec>>& nodeClasses() {
    static const auto* classes = new auto(makeClasses());
    return *classes;
}

const std::vector<PropertySpec>* propertiesOfClass(const std::string& key) {
    const auto found = nodeClasses().find(key);
    return found == nodeClasses().end() ? nullptr : &found->second;
}

// Both names of one spec are tested before the next spec. For "size" on a NineSliceSprite,
// preferedSize matches by its short name before contentSize is reached. The result points into the
// given vector and lives no longer than it.
const PropertySpec* findProperty(const std::vector<PropertySpec>& properties, std::string_view name) {
    const auto found = std::ranges::find_if(
        properties, [&](const PropertySpec& spec) { return spec.name == name || spec.shortName == name; });
    // Many specs have an empty short name, so an empty name would match the first of them; it
    // yields null instead.
    return found == properties.end() || name.empty() ? nullptr : &*found;
}

// The place of a name in the list is its code: "Position" is 0, "Size" is 1, "Point" is 2. The
// list must keep the order of the enumerators, and a new name belongs where its code is. A number
// is taken as the code itself, so it needs no name here.
nimbrel::PropertyType toPropertyType(const std::string& text) {
    constexpr std::string_view kNamesByCode =
        "Position Size Point PointLock ScaleLock Degrees Integer Float FloatVar Check SpriteFrame Texture Byte Color3 "
        "Color4FVar Flip BlendFunc FntFile Text FontTTF IntegerLabeled Block AnimatedInteger KIVFile String "
        "BlockControl FloatScale FloatXY SkelFrame SpineSkel SpineAtlas FrameSet Percent Color4 Callbacks "
        "Localization TableviewKivFile PbVertsFile SeparatorCheck MinMaxGradientData MinMaxCurveData EmissionData "
        "FloatXYZ MaterialFile MaterialBall BakeDataFile BakeAnimation PolygonFile Wise TimelineEvent SpineSkin "
        "PolygonVerts LocalizationV2 SpriteFrameI18n FontI18n";
    return static_cast<nimbrel::PropertyType>(asNumber(text) ? toInteger(text) : toChoice(text, kNamesByCode));
}

} // namespace tools
