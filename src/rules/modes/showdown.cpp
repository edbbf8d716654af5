#include "rules/modes/showdown.h"

#include "modes/api/records/showdown.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/auto_refill_bag.h"

namespace Lexaro {

void ShowdownModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<::Lexaro::ShowdownDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
}

const ShowdownLevelDto& ShowdownModule::Level() const { return *_game->Round->Level; }

std::optional<std::vector<LocaleLetter>> ShowdownModule::Draw(size_t count, std::span<const Text> rack, IRandom& random) const {
    return DrawAutoRefilled(*_game->TileBag, *_game->RiggedRack, count, rack, random);
}

Ref<ActionBase> ShowdownBoostModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    BaseBoostModule::ProcessAction(action, flags);
    if (action.Is<StartGameAction>()) ResolvePreGameBoosts();
    if (auto use = action.As<BoostUsageAction>()) Use(*use, flags, [] { return true; });
    return nullptr;
}

}
