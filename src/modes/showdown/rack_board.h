// The two rows of tiles in a round: the rack, and the slots in which the player lays a word.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/showdown_dealer.h"

namespace Lexaro {

struct BoostsDataParcel;

// A tile. It stays the same object when it moves from one row to the other.
struct ShowdownTileModel : ModelBase {
    ShowdownPremiumTileStatus PremiumStatus;
    Text Letter;
    int Score;

    ShowdownTileModel(ShowdownPremiumTileStatus status, Text letter, int score)
        : PremiumStatus(status), Letter(std::move(letter)), Score(score) {}
    bool IsPremiumTile() const { return PremiumStatus != ShowdownPremiumTileStatus::NORMAL; }
};

using ShowdownTiles = std::vector<Ref<ShowdownTileModel>>;

// Keeps the tiles in their rows. A tile that leaves the rack leaves a gap. In the word there are no gaps.
class ShowdownRackBoardController {
public:
    ShowdownRackBoardController(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles);

    const ShowdownTiles& Rack() const { return _rack; }  // null where a tile is missing
    const ShowdownTiles& Word() const { return _word; }
    const std::vector<PremiumTileType>& Slots() const { return _dealer.Slots; }
    ShowdownTiles RackTiles() const;  // without the gaps
    bool IsTileOnBoard(const Ref<ShowdownTileModel>& tile) const { return std::ranges::count(_word, tile); }

    Text GeneratedWord() const;
    int GeneratedWordScore() const;  // the tiles needn't form a valid word
    bool IsGeneratedWordValid() const { return _word.size() > 1 && _rules.IsWordValid(GeneratedWord()); }

    // ---- Dealing ----
    // Both make sure that the rack can form a word.
    void FlushBoardAndAddTiles();  // removes the word and refills the rack; one of the new tiles is special
    void ReplaceTilesKeepingPremiumStatus();

    // ---- Moves ----
    // Both return false if there is no free slot for the tile.
    bool AddTileToBoard(const Ref<ShowdownTileModel>& tile) {
        return MoveTileToBoardPosition(_word.size(), tile);
    }
    bool MoveTileToBoardPosition(size_t position, const Ref<ShowdownTileModel>& tile);
    void MoveTileToRack(Ref<ShowdownTileModel> tile);
    void RecallTiles();

    // ---- The gilder ----
    bool IsGilderBoostAvailable() const;
    // Turns one of the tiles with the lowest status golden, and returns it. Returns null if all are golden.
    Ref<ShowdownTileModel> GildTile();

private:
    ShowdownTiles GetAllTiles() const;
    void ReplaceRack(const std::vector<ShowdownTile>& rack);
    void AddToRack(Ref<ShowdownTileModel> tile) {
        *std::ranges::find(_rack, Ref<ShowdownTileModel>()) = std::move(tile);
    }

    const ShowdownModule& _rules;
    ShowdownDealer _dealer;
    ShowdownTiles _rack, _word;
};

// Finds the words that a rack can lay into the slots.
class ShowdownVadiRiveer {
public:
    explicit ShowdownVadiRiveer(const DictionaryManager& dictionary) : _scanner(dictionary.Dawg()) {}

    // The words are scored as on a board where the first slot is the start square.
    std::vector<Move> GetPossibleMovesWithBoardScores(
        const ShowdownTiles& rack, std::span<const PremiumTileType> slots) const;
    // The tiles of the rack that spell the move's word.
    ShowdownTiles ConvertDawgMoveToShowdownWord(const Move& move, const ShowdownTiles& rack) const;

private:
    DawgBoardScanner _scanner;
};

// Chooses the word for the quick word boost. It isn't the best one: its score lies between two limits, which
// depend on the average score of all words. If no word is between them, the closest one is chosen.
namespace ShowdownQuickWord {
// `moves` must not be empty.
Move GetMoveFromPossibleMoves(std::vector<Move> moves, const BoostsDataParcel& limits, IRandom& random);
}

}
