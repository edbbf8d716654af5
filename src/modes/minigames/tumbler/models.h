// The models of the reels, and of the row above them, in which the player lays words from the front tiles.
// The letters come from the rules.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/api/records/word_find_and_tumbler.h"

namespace Lexaro {

// How a reel moves. When a movement has ended, the reel's view sets IDLE.
enum class RaradidTileAnimationType : int32_t {
    UNASSIGNED = 0,
    IDLE = 1,
    TO_BOARD = 5,
    SHUFFLE_TO_RACK = 6,
    UPGRADE = 9,
    WRONG_WORD = 10,
    ON_SUBMISSION = 11,
};

struct RaradidReelModel : ModelBase {
    Ref<RaradidReel> Reel;
    RaradidTileAnimationType AnimateState{};
    int DelayMultiplier = 0;  // the reel's position among those that move one after the other

    // 0 is the front tile, and 1 the tile above it. After the last tile, the first one follows again.
    const Ref<PremiumTile>& TileAt(int place) const;
    bool CanBeTaken() const;
    void SetAnimateState(RaradidTileAnimationType state, int delayMultiplier = 0);
};

// All reels and the row above them. A tile is identified by the index of its reel.
class RaradidSlotMachineModel : public ModelBase {
public:
    static constexpr int InsertionPoint = -1;  // stands in BoardTiles where the dragged tile would land
    explicit RaradidSlotMachineModel(const RaradidReelCollection& reels);

    std::vector<Ref<RaradidReelModel>> ReelModels;
    std::vector<int> BoardTiles;  // the row, from left to right
    std::optional<int> DraggedReel;
    int PossibleSolutions = 0;  // the number of words that the front tiles can form

    std::optional<int> BoardIndexOf(int reel) const;
    std::vector<int> BoardRackIndices() const;  // the row without the insertion point
    std::vector<Ref<RaradidReelModel>> ReelsInReadingOrder()
        const;  // first those of the word, then the others
    bool IsAtRest() const;
    bool IsReadyForTyping() const;  // no reel is turning, and no tile is being dragged

    // ---- Dragging ----
    // Returns false if another tile is being dragged, or if the reel is turning.
    bool DragStart(int reel);
    void MoveDraggedTile(
        std::optional<int> boardIndex);  // empty if the tile is nearer to the reels than to the row
    void DropTile();  // to the insertion point, or else back to its reel
    // Moves a tile from its reel to the end of the row, or from the row back to its reel.
    void TapTile();
    void DragCancel();

    // ---- The whole row ----
    void Recall();
    void LayTiles(const std::vector<int>& reels);  // as if the player had laid the tiles
    void MoveTilesToBoard(const std::vector<int>& reels);  // one after the other
    void EmptyBoard(RaradidTileAnimationType how);
    void SpinReels();

private:
    bool _wasInWord = false;  // the player has taken the dragged tile from the row
};

}
