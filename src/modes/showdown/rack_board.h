// The two rows of a round: the rack, and the slots in which the player makes a word of its tiles.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/showdown_dealer.h"

namespace Lexaro {

struct BoostsDataParcel;

// It stays the same object wherever it moves.
struct ShowdownTileModel : ModelBase {
    ShowdownPremiumTileStatus PremiumStatus;
    Text Letter;
    int Score;

    ShowdownTileModel(ShowdownPremiumTileStatus status, Text letter, int score)
        : PremiumStatus(status), Letter(std::move(letter)), Score(score) {}
    bool IsPremiumTile() const { return PremiumStatus != ShowdownPremiumTileStatus::NORMAL; }
};

using ShowdownTiles = std::vector<Ref<ShowdownTileModel>>;

// On the rack a tile keeps its place; the word's close up to the left.
class ShowdownRackBoardController {
public:
    ShowdownRackBoardController(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles);

    const ShowdownTiles& Rack() const { return _rack; }  // with gaps
    const ShowdownTiles& Word() const { return _word; }
    const std::vector<PremiumTileType>& Slots() const { return _dealer.Slots; }
    ShowdownTiles RackTiles() const;
    bool IsTileOnBoard(const Ref<ShowdownTileModel>& tile) const { return std::ranges::count(_word, tile); }

    Text GeneratedWord() const;
    int GeneratedWordScore() const;  // also of what is no word
    bool IsGeneratedWordValid() const { return _word.size() > 1 && _rules.IsWordValid(GeneratedWord()); }

    // ---- Dealing ----
    // Each time the rack has a word.
    void FlushBoardAndAddTiles();  // the word's tiles are gone, and of the new ones one is special
    void ReplaceTilesKeepingPremiumStatus();

    // ---- Moves ----
    // false when it is full
    bool AddTileToBoard(const Ref<ShowdownTileModel>& tile) {
        return MoveTileToBoardPosition(_word.size(), tile);
    }
    bool MoveTileToBoardPosition(size_t position, const Ref<ShowdownTileModel>& tile);
    void MoveTileToRack(Ref<ShowdownTileModel> tile);
    void RecallTiles();

    // ---- The gilder ----
    bool IsGilderBoostAvailable() const;
    Ref<ShowdownTileModel> Gild();  // one of the plainest; null when all are golden

private:
    ShowdownTiles GetAllTiles() const;
    void Replace(const std::vector<ShowdownTile>& rack);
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

    // Scored as on a board whose start is the first slot.
    std::vector<Move> GetPossibleMovesWithBoardScores(
        const ShowdownTiles& rack, std::span<const PremiumTileType> slots) const;
    ShowdownTiles ConvertDawgMoveToShowdownWord(const Move& move, const ShowdownTiles& rack) const;

private:
    DawgBoardScanner _scanner;
};

// Not the best word: one from a band about the average, or else the nearest to that band.
namespace ShowdownQuickWord {
// of at least one
Move GetMoveFromPossibleMoves(std::vector<Move> moves, const BoostsDataParcel& limits, IRandom& random);
}

}
