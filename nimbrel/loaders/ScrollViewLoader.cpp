/*
 * Creates scroll views and turns their properties into setter calls; names not known here go on to
 * NodeLoader. TableViewLoader derives from this loader and falls back on its handlers, so a change
 * here reaches table views too.
 */
#include "nimbrel/loaders/ScrollViewLoader.h"

#include "engine/base/Log.h"
#include "engine/ui/ScrollView.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {

Node* ScrollViewLoader::createNode(Node*, KIVReader&) {
    return ScrollView::create();
}

void ScrollViewLoader::onHandlePropTypeSize(const Property& property, Size value) {
    if (property.name == "contentSize")
        property.nodeAs<ScrollView>().setViewSize(value);
    else
        NodeLoader::onHandlePropTypeSize(property, value);
}

void ScrollViewLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "clipsToBounds")
        property.nodeAs<ScrollView>().setClippingToBounds(value);
    else if (property.name == "bounces")
        property.nodeAs<ScrollView>().setBounceable(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

// The root of the embedded file becomes the container. If the root is null, the view keeps the
// container it has, and a warning gives the file name that the reader's animation manager reports;
// loading goes on.
void ScrollViewLoader::onHandlePropTypeKIVFile(const Property& property, Node* root) {
    if (property.name != "container")
        NodeLoader::onHandlePropTypeKIVFile(property, root);
    else if (root)
        property.nodeAs<ScrollView>().setContainer(root);
    else
        log::warn("The container of a scroll view in %s cannot be read",
                  property.reader.getAnimationManager()->getKIVFileName().c_str());
}

// The "scale" of a scroll view comes as a single float and is set on the view itself, not on its
// container.
void ScrollViewLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "scale")
        property.node->setScale(value);
    else
        NodeLoader::onHandlePropTypeFloat(property, value);
}

void ScrollViewLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "direction")
        property.nodeAs<ScrollView>().setDirection(ScrollView::Direction{value});
    else
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

} // namespace nimbrel
