#include "modes/minigames/tumbler/models.h"

namespace Lexaro {

using enum RaradidTileAnimationType;

const Ref<PremiumTile>& RaradidReelModel::TileAt(int place) const {
    const int length = int(Reel->Tiles.size());
    return Reel->Tiles[size_t((place % length + length) % length)];
}

bool RaradidReelModel::CanBeTaken() const {
    return AnimateState == IDLE || AnimateState == UPGRADE;
}

void RaradidReelModel::Animate(RaradidTileAnimationType state, int delayMultiplier) {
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
    std::erase(word, Insertion);
    return word;
}

std::vector<Ref<RaradidReelModel>> RaradidSlotMachineModel::AsSeen() const {
    std::vector<Ref<RaradidReelModel>> reels;
    for (int index : BoardRackIndices()) reels.push_back(ReelModels[size_t(index)]);
    for (auto& reel : ReelModels) {
        if (!std::ranges::count(reels, reel)) reels.push_back(reel);
    }
    return reels;
}

bool RaradidSlotMachineModel::IsAtRest() const {
    return std::ranges::all_of(ReelModels, [](auto& reel) { return reel->AnimateState == IDLE; });
}

bool RaradidSlotMachineModel::CanBeTyped() const {
    return !Dragged && std::ranges::all_of(ReelModels, [](auto& reel) { return reel->CanBeTaken(); });
}

// ---- Dragging ----

bool RaradidSlotMachineModel::DragStart(int reel) {
    if (Dragged || !ReelModels.at(size_t(reel))->CanBeTaken()) return false;
    Dragged = reel;
    _isFromBoard = BoardIndexOf(reel).has_value();
    std::ranges::replace(BoardTiles, reel, Insertion);
    RaiseChange();
    return true;
}

void RaradidSlotMachineModel::DragOver(std::optional<int> boardIndex) {
    if (!Dragged) return;
    auto row = BoardRackIndices();
    if (boardIndex) row.insert(row.begin() + std::clamp(*boardIndex, 0, int(row.size())), Insertion);
    const auto before = std::exchange(BoardTiles, row);
    if (before != row) RaiseChange();
}

void RaradidSlotMachineModel::Drop() {
    if (!Dragged) return;
    const int tile = *std::exchange(Dragged, std::nullopt);
    std::ranges::replace(BoardTiles, Insertion, tile);
    RaiseChange();
}

// If the player has dragged the tile quickly to a place in the row, it lands there instead of at the end.
void RaradidSlotMachineModel::Tap() {
    if (_isFromBoard) return DragCancel();
    if (!BoardIndexOf(Insertion)) DragOver(int(BoardTiles.size()));
    Drop();
}

void RaradidSlotMachineModel::DragCancel() {
    DragOver(std::nullopt);
    Drop();
}

// ---- The whole row ----

void RaradidSlotMachineModel::Recall() {
    Dragged.reset();
    BoardTiles.clear();
    RaiseChange();
}

void RaradidSlotMachineModel::Lay(const std::vector<int>& reels) {
    BoardTiles = reels;
    RaiseChange();
}

void RaradidSlotMachineModel::MoveTilesToBoard(const std::vector<int>& reels) {
    Dragged.reset();
    BoardTiles = reels;
    for (size_t i = 0; i < reels.size(); ++i) ReelModels[size_t(reels[i])]->Animate(TO_BOARD, int(i));
    RaiseChange();
}

void RaradidSlotMachineModel::EmptyBoard(RaradidTileAnimationType how) {
    int order = 0;
    for (int reel : BoardRackIndices()) ReelModels[size_t(reel)]->Animate(how, order++);
    Recall();
}

void RaradidSlotMachineModel::Spin() {
    int order = 0;
    for (auto& reel : ReelModels) reel->Animate(SHUFFLE_TO_RACK, order++);
    Recall();
}

}
