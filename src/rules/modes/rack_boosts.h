// Boosts that change a player's rack without ending the turn.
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
    // If `boosts` is null, players get no second rack.
    RackBoosts(Ref<ClassicLexaroDataParcel> game, Ref<BoostsDataParcel> boosts,
        Ref<DictionaryManager> dictionary, Ref<IRandom> random)
        : _game(std::move(game)),
          _boosts(std::move(boosts)),
          _dictionary(std::move(dictionary)),
          _random(std::move(random)) {}

    // These two throw CommonException if the player lacks one of the tiles. Then they have changed nothing.
    bool SwapTiles(SwapTilesBaseBoostAction& swap);  // returns false if the bag has too few tiles
    void MakeBlank(const BlankTileBoostAction& boost, int maxBlanks);

    // ---- The second rack ----
    // It is drawn when the game starts. Before the first turn, a player may take it instead of the first one.

    void DrawSecondRacks(int starter);  // draws a second rack for every player
    void ReturnSecondRack(int userId);  // returns the player's second rack to the bag

private:
    void UseSecondRack(SwapTilesBaseBoostAction& swap, LexaroPlayerStateDataParcel& player);
    LexaroPlayerStateDataParcel& GetPlayer(int userId) const;
    std::vector<LocaleLetter> LettersOf(std::span<const Text> rack) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;
    Ref<DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

}
