/*
 * Keeps track of which tiles lie in the row and how the reels move. BoardTiles holds reel indices,
 * and while a tile is dragged, InsertionPoint can stand in its place. A drag begins with
 * DragStart, continues with MoveDraggedTile, and ends with DropTile, which TapTile and DragCancel
 * also use. Movements are started through SetAnimateState on the reels, while the row itself
 * changes at once.
 */
#include "modes/minigames/tumbler/models.h"

namespace Lexaro {

using enum RaradidTileAnimationType;

const Ref<PremiumTile>& RaradidReelModel::TileAt(int place) const {
    const int length = int(Reel->Tiles.size());
    // In C++ the remainder of a negative number is negative, so the length is added. With 5 tiles,
    // place -1 gives -1 + 5 = 4, the last tile. The reel must have at least one tile.
    return Reel->Tiles[size_t((place % length + length) % length)];
}

bool RaradidReelModel::CanBeTaken() const {
    return AnimateState == IDLE || AnimateState == UPGRADE;
}

void RaradidReelModel::SetAnimateState(RaradidTileAnimationType state, int delayMultiplier) {
    AnimateState = state;
    DelayMultiplier = delayMultiplier;
    RaiseChange();
}

RaradidSlotMachineModel::RaradidSlotMachineModel(const RaradidReelCollection& reels) {
    for (auto& reel : reels.Reels) ReelModels.emplace_back(Make<RaradidReelModel>())->Reel = reel;
}

std::optional<int> RaradidSlotMachineModel::BoardIndexOf(int reel) const {
    auto found = std::ranges::find(BoardTiles, reel);
    return found == BoardTiles.end() ? std::nullopt : std::optional(int(found - BoardTiles.begin()));
}

std::vector<int> RaradidSlotMachineModel::BoardRackIndices() const {
    auto word = BoardTiles;
    std::erase(word, InsertionPoint);
    return word;
}

std::vector<Ref<RaradidReelModel>> RaradidSlotMachineModel::ReelsInReadingOrder() const {
    std::vector<Ref<RaradidReelModel>> reels;
    for (int index : BoardRackIndices()) reels.push_back(ReelModels[size_t(index)]);
    for (auto& reel : ReelModels) {
        // With 5 reels and the word {3, 0}, the order is 3, 0, 1, 2, 4.
        if (!std::ranges::count(reels, reel)) reels.push_back(reel);
    }
    return reels;
}

bool RaradidSlotMachineModel::IsAtRest() const {
    return std::ranges::all_of(ReelModels, [](auto& reel) { return reel->AnimateState == IDLE; });
}

bool RaradidSlotMachineModel::IsReadyForTyping() const {
    return !DraggedReel && std::ranges::all_of(ReelModels, [](auto& reel) { return reel->CanBeTaken(); });
}

// ---- Dragging ----

bool RaradidSlotMachineModel::DragStart(int reel) {
    if (DraggedReel || !ReelModels.at(size_t(reel))->CanBeTaken()) return false;
    DraggedReel = reel;
    // Must be read before the next line replaces the tile in the row.
    _wasInWord = BoardIndexOf(reel).has_value();
    std::ranges::replace(BoardTiles, reel, InsertionPoint);
    RaiseChange();
    return true;
}

void RaradidSlotMachineModel::MoveDraggedTile(std::optional<int> boardIndex) {
    if (!DraggedReel) return;
    auto row = BoardRackIndices();
    // The index counts places among the other tiles. In a row of 3, index 9 becomes 3, the end.
    if (boardIndex) row.insert(row.begin() + std::clamp(*boardIndex, 0, int(row.size())), InsertionPoint);
    const auto previousRow = std::exchange(BoardTiles, row);
    // Drags call this often, so an unchanged row isn't reported.
    if (previousRow != row) RaiseChange();
}

void RaradidSlotMachineModel::DropTile() {
    if (!DraggedReel) return;
    const int tile = *std::exchange(DraggedReel, std::nullopt);
    // Without an insertion point nothing is replaced, and the tile is back on its reel.
    std::ranges::replace(BoardTiles, InsertionPoint, tile);
    RaiseChange();
}

// If the player has dragged the tile quickly to a place in the row, it lands there instead of at the end.
void RaradidSlotMachineModel::TapTile() {
    if (_wasInWord) return DragCancel();
    if (!BoardIndexOf(InsertionPoint)) MoveDraggedTile(int(BoardTiles.size()));
    DropTile();
}

void RaradidSlotMachineModel::DragCancel() {
    MoveDraggedTile(std::nullopt);
    DropTile();
}

// ---- The whole row ----

void RaradidSlotMachineModel::Recall() {
    DraggedReel.reset();
    BoardTiles.clear();
    RaiseChange();
}

void RaradidSlotMachineModel::LayTiles(const std::vector<int>& reels) {
    BoardTiles = reels;
    RaiseChange();
}

void RaradidSlotMachineModel::MoveTilesToBoard(const std::vector<int>& reels) {
    DraggedReel.reset();
    BoardTiles = reels;
    for (size_t i = 0; i < reels.size(); ++i) ReelModels[size_t(reels[i])]->SetAnimateState(TO_BOARD, int(i));
    RaiseChange();
}

void RaradidSlotMachineModel::EmptyBoard(RaradidTileAnimationType how) {
    int order = 0;
    // The states are set before Recall, which clears the row they are taken from.
    for (int reel : BoardRackIndices()) ReelModels[size_t(reel)]->SetAnimateState(how, order++);
    Recall();
}

void RaradidSlotMachineModel::SpinReels() {
    int order = 0;
    for (auto& reel : ReelModels) reel->SetAnimateState(SHUFFLE_TO_RACK, order++);
    Recall();
}

}
