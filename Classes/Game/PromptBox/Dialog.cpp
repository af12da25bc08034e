/*
 * Gives the dialogs their common set-up and their single close. Constructors only register names
 * through bindText() and bindWrapper(); onNodeLoaded() uses the bound nodes once the scene file is
 * read. It calls onLoaded() last, so a subclass can override the defaults set before it.
 */
#include "Classes/Game/PromptBox/Dialog.h"

#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/text/Label.h"

using namespace engine;

void Dialog::bindText(const std::string& name, std::string id, std::source_location place) {
    _texts[name].id = std::move(id);
    // The binding fills the label inside the map entry later. std::map does not move its entries
    // when others are added, so that place stays valid.
    bindMember(name, _texts[name].label, place);
}

void Dialog::bindWrapper(const std::string& name, std::source_location place) {
    bindMember(name, _wrapper, place);
}

void Dialog::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::swallowTouches(this);
    for (const auto& [name, text] : _texts)
        screen::setTextId(text.label, text.id);
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    setKeyboardEnabled(true);
    onLoaded();
}

void Dialog::onKeyReleased(KeyEvent& key) {
    screen::closeByKey(this, key, [this] { playCloseAnim(); });
}

void Dialog::closeWith(const std::string& timeline, std::function<void()> closed) {
    if (!std::exchange(_closing, true))
        screen::play(this, timeline, std::move(closed));
}
