// The rules of showdowns: knock-out rounds in which players make words against the clock. The player's client
// runs the rounds. These modules only store the actions and charge players for boosts.
#pragma once
#include "rules/modes/api/enums/puzzles.h"
#include "rules/play/api/records/showdown_parcels.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

// The players of an event are divided into shards. The server's push messages name a shard by this id.
inline Text ShowdownTournamentId(int eventId, int shard) {
    return Concat("ShowdownTournament_", eventId, '_', shard);
}

// One tile of each deal is special. Its score depends on its kind, not on its letter.
enum class ShowdownPremiumTileStatus : int32_t { NORMAL = 0, BRONZE = 1, SILVER = 2, GOLD = 3 };
ENUM_NAMES(ShowdownPremiumTileStatus, NORMAL, BRONZE, SILVER, GOLD)

struct SpecialTilesConfig {
    struct Kind {
        ShowdownPremiumTileStatus Type;
        int Score, Weight;
    };
    using enum ShowdownPremiumTileStatus;
    std::array<Kind, 3> AllTiles{{{BRONZE, 10, 50}, {SILVER, 15, 35}, {GOLD, 20, 15}}};

    SpecialTilesConfig() = default;
    // Keeps the defaults unless there are exactly three kinds.
    explicit SpecialTilesConfig(std::vector<Ref<ShowdownSpecialTile>> kinds);
    const Kind& GoldTile() const { return AllTiles.back(); }
    const Kind& PickKind(IRandom& random) const;
};

namespace ShowdownScoreCalculator {
// Scores a word whose tiles fill the slots from the first one on.
int CalculateScore(std::span<const int> tileScores, std::span<const PremiumTileType> slots);
}

class ShowdownModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>&, GameModuleProcessFlags) override { return nullptr; }
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        StoreAction(*_game, action, flags);
    }

    // ---- For the screens ----

    const ShowdownLevelDto& Level() const;  // of the current round
    bool IsWordValid(std::string_view word) const { return _dictionary->IsWordValid(word); }
    const ::Lexaro::DictionaryManager& Dictionary() const { return *_dictionary; }
    // Draws more letters for a rack. The bag never runs out, because drawn letters stay in it. Returns
    // nothing if the bag has fewer than `count` tiles.
    std::optional<std::vector<LocaleLetter>> DrawLetters(
        size_t count, std::span<const Text> rack, IRandom& random) const;

private:
    Ref<::Lexaro::ShowdownDataParcel> _game;
    Ref<::Lexaro::DictionaryManager> _dictionary;
};

class ShowdownBoostModule : public BaseBoostModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
};

}
