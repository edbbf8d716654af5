#include "engine/redraw.h"

namespace Engine {

namespace {

// Divides the picture into squares and remembers in which of them something has changed.
class Grid {
public:
    Grid(int width, int height)
        : _screen{0, 0, width, height},
          _columns((width + Side - 1) / Side),
          _rows((height + Side - 1) / Side),
          _changed(size_t(_columns) * _rows) {}

    void Add(const Raster::Area& area) {
        auto inside = area & _screen;
        if (inside.Empty()) return;
        for (int row = inside.top / Side; row <= (inside.bottom - 1) / Side; ++row) {
            auto line = _changed.begin() + row * _columns;
            std::fill(line + inside.left / Side, line + (inside.right - 1) / Side + 1, true);
        }
    }

    // Joins changed squares that are neighbours in a row, then rows that have changed in the same columns.
    // Parts don't become higher than MaxPartHeight, so that several threads can share the work.
    std::vector<Raster::Area> Parts() const {
        std::vector<Raster::Area> parts;
        for (int row = 0; row < _rows; ++row) {
            for (int from = 0, to; from < _columns; from = to + 1) {
                to = from;
                while (to < _columns && _changed[size_t(row * _columns + to)]) ++to;
                if (from == to) continue;
                auto part = Raster::Area{from * Side, row * Side, to * Side, (row + 1) * Side} & _screen;
                auto above = std::ranges::find_if(parts, [&](auto& p) {
                    return p.bottom == part.top && p.left == part.left && p.right == part.right &&
                        p.bottom - p.top < Tallest;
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
    static constexpr int Side = 32, Tallest = 128;
    Raster::Area _screen;
    int _columns, _rows;
    std::vector<bool> _changed;
};

}

// Finds the longest sequence of pieces that both versions have in the same order. Calls `call` with the
// indices of each of these pieces in `before` and in `now`, the last piece first.
static void EachKept(std::span<const Piece> before, std::span<const Piece> now, auto&& call) {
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

std::vector<Raster::Area> Changed(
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
    std::vector<bool> gone(before.size(), true);
    std::vector<bool> fresh(now.size(), true);
    EachKept(before, now, [&](size_t i, size_t j) {
        fresh[j] = false;
        gone[i] = false;
    });
    Grid grid(width, height);
    for (size_t i = 0; i < before.size(); ++i) {
        if (gone[i]) grid.Add(before[i].area);
    }
    for (size_t i = 0; i < now.size(); ++i) {
        if (fresh[i]) grid.Add(now[i].area);
    }
    return grid.Parts();
}

}
