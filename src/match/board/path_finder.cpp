/*
 * Spreads out from the start square and notes for each square reached its step count and the
 * square before it. When the target is taken or no open square is left, these links are followed
 * back to give the path.
 */
#include "match/board/path_finder.h"

namespace Lexaro {

// The A* algorithm. Among equally promising squares, the one that was found last is tried first.
LexaroBoardPathFinder::Path LexaroBoardPathFinder::GetPath(int fromIndex, int toIndex) const {
    struct Location {
        int steps = -1;  // from the start; -1: not reached yet
        int parent = -1;
        bool isClosed = false;
    };
    // An empty board has no square 0 to stand in for an invalid index.
    if (_squares.Count() == 0) return {};
    const int from = _squares.Contains(fromIndex) ? fromIndex : 0;
    const int to = _squares.Contains(toIndex) ? toIndex : 0;
    const int width = _squares.Width;
    std::vector<Location> locations(size_t(_squares.Count()));
    auto estimate = [&](int index) {
        return locations[index].steps + std::abs(index / width - to / width) +
            std::abs(index % width - to % width);
    };

    locations[from].steps = 0;
    int current = from;
    for (std::deque<int> open{from}; !open.empty();) {
        auto best = std::ranges::min_element(open, {}, estimate);
        current = *best;
        open.erase(best);
        locations[current].isClosed = true;
        if (current == to) break;
        // DOWN comes last and so wins ties. On an open 3x3 board from 0 to 8, squares 1 and 3 both
        // get 1 + 3 = 4, and 3 is taken first.
        for (EdgeType edge : {EdgeType::LEFT, EdgeType::RIGHT, EdgeType::UP, EdgeType::DOWN}) {
            const int next = _squares.GetNeighborIndex(current, edge);
            const int steps = locations[current].steps + 1;
            // Only the square to be entered is tested, so a hidden start can be left, but a hidden
            // target is never reached.
            if (next < 0 || _squares.Squares[next]->IsHidden || locations[next].isClosed) continue;
            if (locations[next].steps < 0) {
                open.push_front(next);
            } else if (locations[next].steps <= steps) {
                continue;
            }
            locations[next] = {steps, current};
        }
    }
    Path path{{}, current == to};
    // The start keeps the parent -1, which ends the loop.
    for (int index = current; index >= 0; index = locations[index].parent) path.Squares.push_back(index);
    return path;
}

}
