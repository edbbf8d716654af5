#include "engine/redraw.h"

namespace Engine {

namespace {

// Divides the picture into squares and remembers in which of them something has changed.
class Grid {
public:
    Grid(int width, int height)
        : _screen{0, 0, width, height},
          _columns((width + CellSide - 1) / CellSide),
          _rows((height + CellSide - 1) / CellSide),
          _changed(size_t(_columns) * _rows) {}

    void MarkChanged(const Raster::Area& area) {
        auto inside = area & _screen;
        if (inside.Empty()) return;
        for (int row = inside.top / CellSide; row <= (inside.bottom - 1) / CellSide; ++row) {
            auto line = _changed.begin() + row * _columns;
            std::fill(line + inside.left / CellSide, line + (inside.right - 1) / CellSide + 1, true);
        }
    }

    // Joins changed squares that are neighbours in a row, then rows that have changed in the same columns.
    // Parts don't become higher than MaxPartHeight, so that several threads can share the work.
    std::vector<Raster::Area> ChangedParts() const {
        std::vector<Raster::Area> parts;
        for (int row = 0; row < _rows; ++row) {
            for (int from = 0, to; from < _columns; from = to + 1) {
                to = from;
                while (to < _columns && _changed[size_t(row * _columns + to)]) ++to;
                if (from == to) continue;
                auto part =
                    Raster::Area{from * CellSide, row * CellSide, to * CellSide, (row + 1) * CellSide} &
                    _screen;
                auto above = std::ranges::find_if(parts, [&](auto& p) {
                    return p.bottom == part.top && p.left == part.left && p.right == part.right &&
                        p.bottom - p.top < MaxPartHeight;
                });
                if (above != parts.end()) {
                    above->bottom = part.bottom;
                } else {
                    parts.push_back(part);
                }
            }
        }
        return parts;
    }

private:
    static constexpr int CellSide = 32, MaxPartHeight = 64;
    Raster::Area _screen;
    int _columns, _rows;
    std::vector<bool> _changed;
};

}

// Finds the longest sequence of pieces that both versions have in the same order. Calls `call` with the
// indices of each of these pieces in `before` and in `now`, the last piece first.
static void ForEachKeptPiece(std::span<const Piece> before, std::span<const Piece> now, auto&& call) {
    std::unordered_map<uint64_t, size_t> places;
    places.reserve(before.size());
    for (size_t i = 0; i < before.size(); ++i) places[before[i].mark] = i;
    // A piece that both versions have. `previous` is the index of the link before it in a sequence, or −1.
    struct Link {
        size_t before, now;
        int previous;
    };
    std::vector<Link> links;
    // ends[n] is the last link of a sequence of n + 1 pieces. Of all such sequences, it is the one that
    // ends first in `before`.
    std::vector<int> ends;
    for (size_t i = 0; i < now.size(); ++i) {
        auto place = places.find(now[i].mark);
        if (place == places.end()) continue;
        auto end = std::ranges::lower_bound(
            ends, place->second, {}, [&](int link) { return links[size_t(link)].before; });
        links.push_back({place->second, i, end == ends.begin() ? -1 : end[-1]});
        int link = int(links.size()) - 1;
        if (end == ends.end()) {
            ends.push_back(link);
        } else {
            *end = link;
        }
    }
    for (int link = ends.empty() ? -1 : ends.back(); link >= 0; link = links[size_t(link)].previous) {
        call(links[size_t(link)].before, links[size_t(link)].now);
    }
}

std::vector<Raster::Area> ChangedAreas(
    std::span<const Piece> before, std::span<const Piece> now, int width, int height) {
    // Skips what is the same at the beginning and at the end.
    auto same = [](const Piece& a, const Piece& b) { return a.mark == b.mark; };
    auto head = size_t(std::ranges::mismatch(before, now, same).in1 - before.begin());
    before = before.subspan(head);
    now = now.subspan(head);
    while (!before.empty() && !now.empty() && same(before.back(), now.back())) {
        before = before.first(before.size() - 1);
        now = now.first(now.size() - 1);
    }
    std::vector<bool> isGone(before.size(), true);
    std::vector<bool> isNew(now.size(), true);
    ForEachKeptPiece(before, now, [&](size_t i, size_t j) {
        isNew[j] = false;
        isGone[i] = false;
    });
    Grid grid(width, height);
    for (size_t i = 0; i < before.size(); ++i) {
        if (isGone[i]) grid.MarkChanged(before[i].area);
    }
    for (size_t i = 0; i < now.size(); ++i) {
        if (isNew[i]) grid.MarkChanged(now[i].area);
    }
    return grid.ChangedParts();
}

}
