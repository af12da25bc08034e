/*
 * Creates menus and sets their content size to zero before returning them.
 */
#include "nimbrel/loaders/MenuLoader.h"

#include "engine/ui/Menu.h"

using namespace engine;

namespace nimbrel {

Node* MenuLoader::createNode(Node*, KIVReader&) {
    Menu* menu = Menu::create();
    menu->setContentSize({});
    return menu;
}

} // namespace nimbrel
