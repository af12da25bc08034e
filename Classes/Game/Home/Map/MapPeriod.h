#pragma once

#include <array>

/// Which level lies where on a map that repeats four design cells: table cell i shows design cell i mod 4.
class MapPeriod {
public:
    static constexpr int kCells = 4;
    using Counts = std::array<int, kCells>;

    struct Place {
        int tableCell = 0;
        int button = 0;

        int designCell() const { return tableCell % kCells; }
    };

    /// From the number of level buttons of each design cell.
    explicit MapPeriod(const Counts& counts = {});

    int levelCount() const { return _starts.back(); }
    /// On a map without levels everything lies at the start.
    Place placeOf(int level) const;
    int firstLevelOf(int tableCell) const;

private:
    std::array<int, kCells + 1> _starts{};
};
