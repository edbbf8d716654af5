// Boosts that look for words: what a player could lay now. They change neither board nor rack; each writes what it finds
// into its action.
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

    // Each throws CommonException for somebody who does not play. Moves that come with an action are used up, not searched for.
    void Handle(WordHintAction& hint) const;  // the squares of the best word
    void Handle(WordRadarAction& radar) const;  // every square that some word would fill
    void Handle(VadiRiveerRadarAction& radar) const;  // the same, to pick one of:
    void Handle(VadiRiveerSelectAction& select) const;  // a word through it
    void Handle(QuickWordAction& quick) const;  // a word as good as the player's usual ones

private:
    std::vector<Move> GetPossibleMoves(int userId) const;
    std::vector<uint16_t> EmptySquares(const Move& move) const;
    std::vector<Ref<TransferTile>> AllEmptySquares(int userId, const std::vector<Move>& found) const;
    std::vector<Ref<TransferTile>> QuickWord(int userId, std::vector<Move> moves) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;
    Ref<DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

// Those of the moves that score about as much as asked for, or the one that comes nearest.
std::vector<Move> FilterBasedOnScore(
    const std::vector<Move>& moves, const BoostsDataParcel& limits, int average);

}
