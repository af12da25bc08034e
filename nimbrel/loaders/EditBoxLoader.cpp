/*
 * Builds a KIVEditBox and applies the scene file's properties to it, with one handler per value
 * type. A handler compares the property name first and passes names it does not know to the
 * WidgetLoader handler of the same type. Plain settings go through the EditBox interface, while
 * insets and events need KIVEditBox itself.
 */
#include "nimbrel/loaders/EditBoxLoader.h"

#include "nimbrel/loaders/InsetProperties.h"
#include "nimbrel/nodes/KIVEditBox.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {

Node* EditBoxLoader::createNode(Node*, KIVReader&) {
    return engine::create<KIVEditBox>();
}

void EditBoxLoader::onHandlePropTypeString(const Property& property, const std::string& value) {
    if (property.name == "placeHolder")
        property.nodeAs<EditBox>().setPlaceHolder(value);
    else if (property.name == "text")
        property.nodeAs<EditBox>().setText(value);
    else
        WidgetLoader::onHandlePropTypeString(property, value);
}

// The number in the file is used directly as the InputMode value, so renumbering that enum would
// change what existing files mean.
void EditBoxLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "inputMode")
        property.nodeAs<EditBox>().setInputMode(EditBox::InputMode{value});
    else
        WidgetLoader::onHandlePropTypeIntegerLabeled(property, value);
}

void EditBoxLoader::onHandlePropTypeInteger(const Property& property, int value) {
    if (property.name == "maxLength")
        property.nodeAs<EditBox>().setMaxLength(value);
    else
        WidgetLoader::onHandlePropTypeInteger(property, value);
}

// False is accepted but changes nothing: the flag is set for true and not cleared here, and
// "password" does not reach WidgetLoader either way.
void EditBoxLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name != "password")
        WidgetLoader::onHandlePropTypeCheck(property, value);
    else if (value)
        property.nodeAs<EditBox>().setInputFlag(EditBox::InputFlag::Password);
}

void EditBoxLoader::onHandlePropTypeFontTTF(const Property& property, const std::string& font) {
    if (property.name == "fontName")
        property.nodeAs<EditBox>().setFontName(font);
    else
        WidgetLoader::onHandlePropTypeFontTTF(property, font);
}

void EditBoxLoader::onHandlePropTypeFloatScale(const Property& property, float value) {
    if (property.name == "fontSize")
        property.nodeAs<EditBox>().setFontSize(Value(value).asInt());
    else
        WidgetLoader::onHandlePropTypeFloatScale(property, value);
}

void EditBoxLoader::onHandlePropTypeColor4(const Property& property, Color4B value) {
    if (property.name == "fontColor")
        property.nodeAs<EditBox>().setFontColor(value);
    else
        WidgetLoader::onHandlePropTypeColor4(property, value);
}

void EditBoxLoader::onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) {
    if (property.name != "background")
        return WidgetLoader::onHandlePropTypeFrameSet(property, frames);
    // The lambda ignores the index, as a single picture is asked for. It captures by reference, so
    // it must run before this call ends.
    takePictures(property, frames, 1, [&](std::size_t, const std::string& name, TextureSource source) {
        property.nodeAs<EditBox>().loadBackgroundTexture(name, source);
    });
}

// The cast to KIVEditBox comes before the name is looked at, so it runs for every float property;
// applyInset changes nothing when it returns false.
void EditBoxLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (!applyInset(property.nodeAs<KIVEditBox>(), property.name, value))
        WidgetLoader::onHandlePropTypeFloat(property, value);
}

void EditBoxLoader::onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) {
    // One member pointer can stand for either setter; null means that the name is not an event of
    // the edit box.
    const auto set = property.name == "textChangedEvent" ? &KIVEditBoxDelegate::setTextChangeEvent
                     : property.name == "returnEvent"    ? &KIVEditBoxDelegate::setReturnEvent
                                                         : nullptr;
    if (!set)
        return WidgetLoader::onHandlePropTypeCallbacks(property, callback);
    (property.nodeAs<KIVEditBox>().useOwnDelegate().*
     set)(property.reader.resolveSelector(&KIVSelectorResolver::onResolveKIVUIEditBoxSelector, callback));
}

} // namespace nimbrel
