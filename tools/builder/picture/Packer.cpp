#include "tools/builder/picture/Packer.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace tools {

namespace {

constexpr int kWidthStep = 128;

/// The lower edge of what is placed so far: from each x on, the depth that holds until the next.
class Skyline {
public:
    explicit Skyline(int width) : _width(width) {}

    /// Puts the box as far up as it goes, and then as far left.
    void place(Box& box) {
        std::optional<int> best;
        for (const auto& [x, depth] : _depths) {
            if (x + box.width > _width)
                break;
            if (const int y = depthOver(x, box.width); !best || y < *best) {
                best = box.y = y;
                box.x = x;
            }
        }
        const int end = box.x + box.width;
        const int depthAtEnd = std::prev(_depths.upper_bound(end))->second;
        _depths.erase(_depths.lower_bound(box.x), _depths.upper_bound(end));
        _depths[box.x] = box.y + box.height;
        _depths[end] = depthAtEnd;
    }

private:
    int depthOver(int x, int width) const {
        int deepest = 0;
        for (auto step = _depths.find(x); step != _depths.end() && step->first < x + width; ++step)
            deepest = std::max(deepest, step->second);
        return deepest;
    }

    int _width;
    std::map<int, int> _depths{{0, 0}};
};

Box packInto(int width, std::vector<Box>& boxes, const std::vector<size_t>& order) {
    Skyline skyline(width);
    Box used;
    for (const size_t i : order) {
        skyline.place(boxes[i]);
        used.width = std::max(used.width, boxes[i].x + boxes[i].width);
        used.height = std::max(used.height, boxes[i].y + boxes[i].height);
    }
    return used;
}

/// The area, with a slight liking for squares, which are easier to look at.
double costOf(const Box& sheet) {
    const double side = std::max(sheet.width, sheet.height);
    return static_cast<double>(sheet.width) * sheet.height + 0.1 * side * side;
}

} // namespace

std::optional<Box> pack(std::vector<Box>& boxes, int longestSide) {
    std::vector<size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(),
                             [&](size_t i) { return std::pair(boxes[i].height, boxes[i].width); });
    int widest = 0;
    for (const Box& box : boxes)
        widest = std::max(widest, box.width);

    std::optional<Box> best;
    std::vector<Box> trial = boxes;
    for (int width = longestSide; width >= widest && width > 0; width -= kWidthStep) {
        const Box used = packInto(width, trial, order);
        if (used.height <= longestSide && (!best || costOf(used) < costOf(*best))) {
            best = used;
            boxes = trial;
        }
    }
    return best;
}

} // namespace tools
