// Boosts that change a player's rack without costing the turn.
#pragma once
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/dictionary_manager.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct BlankTileBoostAction;
struct SwapTilesBaseBoostAction;

class RackBoosts {
public:
    // `boosts` is null where nobody has a second rack to begin with.
    RackBoosts(Ref<ClassicLexaroDataParcel> game, Ref<BoostsDataParcel> boosts,
        Ref<DictionaryManager> dictionary, Ref<IRandom> random)
        : _game(std::move(game)),
          _boosts(std::move(boosts)),
          _dictionary(std::move(dictionary)),
          _random(std::move(random)) {}

    // These throw CommonException for tiles that the player does not have; then nothing has changed.
    bool Exchange(SwapTilesBaseBoostAction& swap) const;  // false: the bag has too few tiles
    void MakeBlank(const BlankTileBoostAction& boost, int maxBlanks) const;

    // ---- The second rack, put aside at the start: players may take it in place of the first ----

    void PutAside(int starter) const;  // for everybody
    void GiveBack(int userId) const;  // to the bag

private:
    void TakeSecondRack(SwapTilesBaseBoostAction& swap, LexaroPlayerStateDataParcel& player) const;
    LexaroPlayerStateDataParcel& Player(int userId) const;
    std::vector<LocaleLetter> LettersOf(std::span<const Text> rack) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;
    Ref<DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

}
