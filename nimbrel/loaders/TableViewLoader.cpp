/*
 * Creates table views with a data source of their own and fills it with the roots of an embedded
 * file. The roots are added first, then reloadData makes the table ask for its cells again. A
 * table that has been given another kind of source is left alone.
 */
#include "nimbrel/loaders/TableViewLoader.h"

#include "engine/ui/TableView.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr Size kViewSize{200, 200};
constexpr Size kCellSize{50, 50};

} // namespace

/// Shows the roots of the embedded file, one a cell.
class TableViewLoader::TableViewDataSource : public Ref, public engine::TableViewDataSource {
public:
    void add(Node* content) { _contents.emplace_back(content); }

    int numberOfCellsInTableView(TableView*) override { return NodeLoader::kTableCellCount; }
    Size cellSizeForTable(TableView*) override { return kCellSize; }

    TableViewCell* tableCellAtIndex(TableView* table, int index) override {
        TableViewCell* cell = table->dequeueCell();
        if (!cell)
            cell = TableViewCell::create();
        // A reused cell may still hold the root it last showed. Nothing is cleaned up here or
        // below, since the roots are shown again later.
        cell->removeAllChildren(false);
        // The cell count is fixed, but there may be fewer roots: with two of them, index 2 gives
        // an empty cell.
        if (index < std::ssize(_contents)) {
            // The root may still sit in another cell, and a node can have only one parent.
            _contents[index]->removeFromParentAndCleanup(false);
            cell->addChild(_contents[index]);
        }
        return cell;
    }

private:
    // Keeps the roots alive while no cell holds them.
    std::vector<RefPtr<Node>> _contents;
};

namespace {

/// Owns its first data source; its user object is taken when it is the root of a file.
class SampleTableView : public TableView {
public:
    bool init() override { return TableView::init(_cells, kViewSize); }

private:
    // Made together with the table, so that it exists when init hands it over.
    RefPtr<TableViewLoader::TableViewDataSource> _cells = makeRef<TableViewLoader::TableViewDataSource>();
};

} // namespace

Node* TableViewLoader::createNode(Node*, KIVReader&) {
    return engine::create<SampleTableView>();
}

// "container" is swallowed so that ScrollViewLoader does not replace the table's own container
// with the file's root.
void TableViewLoader::onHandlePropTypeKIVFile(const Property& property, Node* root) {
    if (property.name != "container")
        ScrollViewLoader::onHandlePropTypeKIVFile(property, root);
}

void TableViewLoader::onHandlePropTypeTableviewKivFile(const Property& property, std::span<Node* const> roots) {
    if (property.name != "tableviewKivFile")
        return ScrollViewLoader::onHandlePropTypeTableviewKivFile(property, roots);
    auto& table = property.nodeAs<TableView>();
    auto* cells = dynamic_cast<TableViewDataSource*>(table.getDataSource());
    if (!cells)
        return;
    for (Node* root : roots) {
        if (root)
            cells->add(root);
    }
    table.reloadData();
}

void TableViewLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "vordering")
        property.nodeAs<TableView>().setVerticalFillOrder(TableView::VerticalFillOrder{value});
    else
        ScrollViewLoader::onHandlePropTypeIntegerLabeled(property, value);
}

} // namespace nimbrel
