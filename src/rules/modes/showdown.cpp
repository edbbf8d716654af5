/*
 * Picks special tiles, scores words, draws letters and handles boosts for showdowns.
 * ShowdownModule finds the round's data in Init and reads them from there in Level and
 * DrawLetters, so Init must come first.
 */
#include "rules/modes/showdown.h"

#include "modes/api/records/showdown.h"
#include "platform/foundation/random_choices.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/auto_refill_bag.h"

namespace Lexaro {

SpecialTilesConfig::SpecialTilesConfig(std::vector<Ref<ShowdownSpecialTile>> kinds) {
    if (kinds.size() != AllTiles.size()) return;
    // The types in AllTiles run from bronze to gold, so sorting gives gold the highest score.
    // Kinds with scores 30, 5 and 12 become bronze 5, silver 12 and gold 30, each with its own
    // probability as weight.
    std::ranges::stable_sort(kinds, {}, [](auto& kind) { return kind->Score; });
    for (size_t i = 0; i < kinds.size(); ++i) {
        AllTiles[i] = {AllTiles[i].Type, kinds[i]->Score, kinds[i]->Probability};
    }
}

const SpecialTilesConfig::Kind& SpecialTilesConfig::PickKind(IRandom& random) const {
    return PickWeightedObject(AllTiles, random);
}

int ShowdownScoreCalculator::CalculateScore(
    std::span<const int> tileScores, std::span<const PremiumTileType> slots) {
    int sum = 0;
    int multiplier = 1;
    // Word multipliers are collected and applied to the whole sum at the end. Tiles scoring 1 and
    // 3, with letter multipliers 2 and 1 and word multipliers 1 and 2, give (2 + 3) * 2 = 10.
    // Tiles beyond the last slot count without a premium.
    for (size_t i = 0; i < tileScores.size(); ++i) {
        const PremiumTileType slot = i < slots.size() ? slots[i] : PremiumTileType::NONE;
        sum += tileScores[i] * LetterMultiplier(slot);
        multiplier *= WordMultiplier(slot);
    }
    return sum * multiplier;
}

void ShowdownModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<::Lexaro::ShowdownDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
}

const ShowdownLevelDto& ShowdownModule::Level() const {
    return *_game->Round->Level;
}

std::optional<std::vector<LocaleLetter>> ShowdownModule::DrawLetters(
    size_t count, std::span<const Text> rack, IRandom& random) const {
    return DrawFromRefillingBag(*_game->TileBag, *_game->RiggedRack, count, rack, random);
}

Ref<ActionBase> ShowdownBoostModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    BaseBoostModule::ProcessAction(action, flags);
    if (action.Is<StartGameAction>()) ResolvePreGameBoosts();
    // The condition is always true, so this module itself forbids no boost.
    if (auto use = action.As<BoostUsageAction>()) UseBoost(*use, flags, [] { return true; });
    return nullptr;
}

}
