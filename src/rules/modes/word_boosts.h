// Boosts that find words which the player could lay now. They don't change the board or the rack: each one
// writes its result into its action.
#pragma once
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/board/move.h"
#include "rules/play/dictionary_manager.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct QuickWordAction;
struct VadiRiveerRadarAction;
struct VadiRiveerSelectAction;
struct WordHintAction;
struct WordRadarAction;

class WordBoosts {
public:
    WordBoosts(Ref<ClassicLexaroDataParcel> game, Ref<BoostsDataParcel> boosts,
        Ref<DictionaryManager> dictionary, Ref<IRandom> random)
        : _game(std::move(game)),
          _boosts(std::move(boosts)),
          _dictionary(std::move(dictionary)),
          _random(std::move(random)) {}

    // Each function throws CommonException if the user doesn't take part in the game. If an action comes with
    // CachedMoves, the function takes these out of the action instead of searching for moves.
    void Handle(WordHintAction& hint) const;  // finds the squares of the best word
    void Handle(WordRadarAction& radar) const;  // finds all squares that some word would fill
    void Handle(VadiRiveerRadarAction& radar) const;  // finds the same squares; the player picks one
    void Handle(VadiRiveerSelectAction& select) const;  // finds a word that fills the picked square
    void Handle(QuickWordAction& quick) const;  // finds a word that suits the player's average score

private:
    std::vector<Move> GetPossibleMoves(int userId, bool avoidsOffensiveCrossings = false) const;
    std::vector<uint16_t> EmptySquaresOf(const Move& move) const;
    std::vector<Ref<TransferTile>> MarkEmptySquares(int userId, const std::vector<Move>& cachedMoves) const;
    std::vector<Ref<TransferTile>> QuickWord(int userId, std::vector<Move> moves) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;
    Ref<DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

// Returns the moves whose scores are within the limits for this average score. If there are none, returns the
// move that comes nearest.
std::vector<Move> FilterBasedOnScore(
    const std::vector<Move>& moves, const BoostsDataParcel& limits, int averageScore);

}
