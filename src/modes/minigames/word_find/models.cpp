/*
 * Keeps the state of the grid and of the selected word, and reports changes to the views. The
 * board creates one cell for each place that isn't a hole, and Refill later changes the letters in
 * these cells. The selection and the hint refer to the same cell objects, so a state set through
 * the selection is also seen by the board's IsAny.
 */
#include "modes/minigames/word_find/models.h"

#include "rules/modes/word_find.h"

namespace Lexaro {

using enum VadiRiveTileVisualState;

bool VadiRiveTileModel::CanBeSelected() const {
    // Tiles that shake after a wrong word or are being upgraded can already be selected. Tiles
    // that fall or vanish can't.
    return VisualState == READY || VisualState == SELECTED || VisualState == WRONG_SELECTION ||
        VisualState == UPGRADING;
}

void VadiRiveTileModel::SetVisualState(VadiRiveTileVisualState state, int delayMultiplier) {
    VisualState = state;
    DelayMultiplier = delayMultiplier;
    RaiseChange();
}

// ---- The grid ----

VadiRiveBoardModel::VadiRiveBoardModel(Grid grid) {
    static constexpr int Width = VadiRiveGrid::TILE_COLLECTION_WIDTH;
    int left = Width;
    int top = Width;
    for (int i = 0; i < std::ssize(grid); ++i) {
        if (IsHole(*grid[size_t(i)])) continue;
        // A new cell starts as DISABLED. The first Refill therefore treats its tile as new and
        // lets it fall from above, although the cell already holds it.
        auto& tile = *Tiles.emplace_back(Make<VadiRiveTileModel>());
        tile.Tile = grid[size_t(i)];
        tile.Index = i;
        left = std::min(left, i % Width);
        top = std::min(top, i / Width);
    }
    // Needs a second pass, as left and top are known only after all tiles. With a Width of 5,
    // index 7 is column 2, row 1; if left and top are 1, it becomes column 1, row 0.
    for (auto& tile : Tiles) {
        tile->Column = tile->Index % Width - left;
        tile->Row = tile->Index / Width - top;
        Columns = std::max(Columns, tile->Column + 1);
        Rows = std::max(Rows, tile->Row + 1);
    }
}

Ref<VadiRiveTileModel> VadiRiveBoardModel::TileAt(int column, int row) const {
    auto found =
        std::ranges::find_if(Tiles, [&](auto& tile) { return tile->Column == column && tile->Row == row; });
    // Points outside the grid also give null, which the view relies on when it looks up a touch.
    return found == Tiles.end() ? nullptr : *found;
}

Ref<VadiRiveTileModel> VadiRiveBoardModel::TileByIndex(int index) const {
    auto found = std::ranges::find(Tiles, index, [](auto& tile) { return tile->Index; });
    return found == Tiles.end() ? nullptr : *found;
}

bool VadiRiveBoardModel::IsAny(VadiRiveTileVisualState state) const {
    return std::ranges::any_of(Tiles, [&](auto& tile) { return tile->VisualState == state; });
}

VadiRiveTiles VadiRiveBoardModel::TilesWithoutPremium() const {
    auto plain = Tiles;
    std::erase_if(plain, [](auto& tile) { return IsPremium(tile->Tile->Type); });
    return plain;
}

// Goes from the bottom up, so that the cells above still have their old tiles.
void VadiRiveBoardModel::Refill(Grid grid) {
    std::vector<int> fallingCounts(static_cast<size_t>(Columns));  // tiles that fall, by column
    std::vector<int> newTileCounts(static_cast<size_t>(Columns));  // new tiles from above the grid, by column
    for (auto& cell : std::views::reverse(Tiles)) {
        auto& tile = grid[size_t(cell->Index)];
        // A DISABLED cell still holds its vanished tile, so it doesn't count as a source.
        auto from = std::ranges::find_if(
            Tiles, [&](auto& other) { return other->Tile == tile && other->VisualState != DISABLED; });
        if (from != Tiles.end() && *from == cell) continue;
        const size_t column = size_t(cell->Column);
        int row = 0;
        if (from != Tiles.end()) {
            row = (*from)->Row;
        } else {
            ++newTileCounts[column];
            // New tiles queue above the grid in rows -1, -2 and so on. If the lower two of four
            // rows vanish and the others drop, the old tiles fall two rows, and so do the new
            // ones: from -1 to 1 and from -2 to 0.
            row = -newTileCounts[column];
        }
        cell->Tile = tile;
        cell->FallingFrom = cell->Row - row;
        // Comes last, because the view reads Tile and FallingFrom when the state changes. The
        // lowest falling tile of a column gets 0 and starts first.
        cell->SetVisualState(FALLING, fallingCounts[column]++);
    }
}

void VadiRiveBoardModel::StartVortex() {
    for (auto& tile : Tiles) tile->SetVisualState(ON_VORTEX);
    // The board's view starts its own vortex animation on this change, so the tiles must already
    // be ON_VORTEX.
    RaiseChange();
}

void VadiRiveBoardModel::FallOff() {
    for (auto& tile : Tiles) {
        if (tile->VisualState != DISABLED) {
            // The wave starts at the bottom left: with 4 rows, row 3 of column 0 gets 0, and row 0
            // of column 2 gets 5.
            tile->SetVisualState(FALLING_OFF, Rows - 1 - tile->Row + tile->Column);
        }
    }
}

// ---- The selected word ----

bool VadiRiveSelectedModel::AddToSelection(const Ref<VadiRiveTileModel>& tile) {
    auto& path = SelectedModels;
    // Checked first, because the last tile but one is already in the path and would be refused
    // below.
    if (path.size() > 1 && path.end()[-2] == tile) {
        path.back()->SetVisualState(READY);
        path.pop_back();
    } else if (tile->CanBeSelected() && !std::ranges::count(path, tile) &&
        (path.empty() || tile->IsNeighbourOf(*path.back()))) {
        path.push_back(tile);
        tile->SetVisualState(SELECTED);
    } else {
        return false;
    }
    RaiseChange();
    return true;
}

void VadiRiveSelectedModel::SelectPath(const VadiRiveTiles& path) {
    // The common beginning stays untouched. The rest is reset before new tiles are selected, so a
    // tile that merely changes its place in the word ends up SELECTED. The path must not be
    // SelectedModels itself, which is changed here.
    const auto [selected, wanted] = std::ranges::mismatch(SelectedModels, path);
    for (auto tile = selected; tile != SelectedModels.end(); ++tile) (*tile)->SetVisualState(READY);
    SelectedModels.erase(selected, SelectedModels.end());
    for (auto tile = wanted; tile != path.end(); ++tile) {
        SelectedModels.push_back(*tile);
        (*tile)->SetVisualState(SELECTED);
    }
    RaiseChange();
}

void VadiRiveSelectedModel::ClearSelection(VadiRiveTileVisualState state) {
    int order = 0;
    // The selection is already empty when the tiles report their change. Their order in the word
    // becomes their delay.
    for (auto& tile : std::exchange(SelectedModels, {})) tile->SetVisualState(state, order++);
    RaiseChange();
}

std::vector<int> VadiRiveSelectedModel::GetSelectedIndices() const {
    std::vector<int> indices;
    for (auto& tile : SelectedModels) indices.push_back(tile->Index);
    return indices;
}

void VadiRiveSelectedModel::ShowHint(VadiRiveTiles word) {
    HintedModels = std::move(word);
    RaiseChange();
}

Ref<VadiRiveTileModel> VadiRiveSelectedModel::NextHintTile() const {
    auto [selected, hinted] = std::ranges::mismatch(SelectedModels, HintedModels);
    // With the hint A, B, C, selecting A gives B, and an empty selection gives A. A wrong tile or
    // the complete hint gives null.
    return selected == SelectedModels.end() && hinted != HintedModels.end() ? *hinted : nullptr;
}

}
