// The reels of Veruvov, and the row above them into which their front tiles are laid. The letters are the rules'.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/api/records/word_find_and_tumbler.h"

namespace Lexaro {

// A movement is ended by the reel's view, in IDLE.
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
    int DelayMultiplier = 0;  // its place among those that move with it

    // 0 is the front one, then those above; the reel goes round
    const Ref<PremiumTile>& TileAt(int place) const;
    bool CanBeTaken() const;
    void Animate(RaradidTileAnimationType state, int delayMultiplier = 0);
};

// Tiles go by the number of their reel.
class RaradidSlotMachineModel : public ModelBase {
public:
    static constexpr int Insertion = -1;  // in the row: where the tile in the hand would land
    explicit RaradidSlotMachineModel(const RaradidReelCollection& reels);

    std::vector<Ref<RaradidReelModel>> ReelModels;
    std::vector<int> BoardTiles;
    std::optional<int> Dragged;
    int PossibleSolutions = 0;

    std::optional<int> BoardIndexOf(int reel) const;
    std::vector<int> BoardRackIndices() const;  // the word
    std::vector<Ref<RaradidReelModel>> AsSeen() const;  // the word first, then those that are left
    bool IsAtRest() const;
    bool CanBeTyped() const;  // no reel turns, and no tile is in the hand

    // ---- The hand ----
    bool DragStart(int reel);
    void DragOver(std::optional<int> boardIndex);  // none: it is nearer to the reels
    void Drop();  // into the insertion, or back to its reel
    // from its reel to the end of the row, or from the row back
    void Tap();
    void DragCancel();

    // ---- The whole row ----
    void Recall();
    void Lay(const std::vector<int>& reels);  // as by hand
    void MoveTilesToBoard(const std::vector<int>& reels);
    void EmptyBoard(RaradidTileAnimationType how);
    void Spin();

private:
    bool _isFromBoard = false;  // the tile in the hand
};

}
