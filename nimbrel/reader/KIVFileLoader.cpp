#include "nimbrel/reader/KIVFileLoader.h"

#include "nimbrel/reader/KIVFile.h"

using namespace engine;

namespace nimbrel {

Node* KIVFileLoader::createNode(Node*, KIVReader&) {
    return KIVFile::create();
}

void KIVFileLoader::onHandlePropTypeKIVFile(const Property& property, Node* root) {
    // Overrides come here with the embedded root as their node.
    if (auto* placeholder = dynamic_cast<KIVFile*>(property.node); placeholder && property.name == "kivFile")
        placeholder->setKIVFileNode(root);
    else
        NodeLoader::onHandlePropTypeKIVFile(property, root);
}

} // namespace nimbrel
