/*
 * Keeps a player's state on a ladder: the position, the win streak, and one timer each for the
 * event and for the next free entry. Server records, single values or another model fill it, and
 * questions about time compare the timers with the current server time. The helpers at the end
 * serve the ladders' services: one gives up a match that can't be played, the others check a
 * reward response and turn it into models.
 */
#include "modes/api/tree_climb_model.h"

#include "match/core/api/dictionary_service.h"
#include "match/core/game_actions.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

// TreeId, Name and AssetConfig stay empty here, since only a server record supplies them.
TreeClimbModel::TreeClimbModel(int position, int previousPosition, int goal, int winStreak, DateTime endDate,
    DateTime nextEntryDate, Ref<HarbixCostModel> entryCost)
    : PreviousPosition(previousPosition),
      Position(position),
      WinStreak(winStreak),
      Goal(goal),
      CooldownModel(Make<::Harbix::TimerModel>(nextEntryDate)),
      TimerModel(Make<::Harbix::TimerModel>(endDate)),
      EntryCost(std::move(entryCost)) {}

bool TreeClimbModel::Active() const {
    return TimerModel->IsActive(Now());
}
bool TreeClimbModel::HasExpired() const {
    return TimerModel->HasExpired(Now());
}
bool TreeClimbModel::IsFree() const {
    // With a cost but no cooldown timer, as in a model that no record has filled, the entry isn't
    // free.
    return !EntryCost || (CooldownModel && CooldownModel->HasExpired(Now()));
}

void TreeClimbModel::Hydrate(
    const TreeClimbDto& record, ::Harbix::AssetConfig style, Text cooldownStoreOverride) {
    // Both timers are new objects, so whoever still holds the old ones doesn't see the new dates.
    // EntryCost isn't part of the record and stays as it is.
    TimerModel = Make<::Harbix::TimerModel>(record.StartDate, record.EndDate);
    CooldownModel = Make<::Harbix::TimerModel>();
    Position = record.CurrentScore;
    PreviousPosition = record.AcknowledgedScore;
    WinStreak = record.WinStreak;
    Goal = record.Goal;
    TreeId = record.Key;
    Name = record.Name;
    AssetConfig = std::move(style);
    CooldownStoreOverride = std::move(cooldownStoreOverride);
    // Needs the CooldownModel created above.
    UpdateNextEntryDate(record);
}

void TreeClimbModel::UpdateNextEntryDate(const TreeClimbDto& record) {
    // Without a date, the cooldown ends now, which makes the next entry free.
    CooldownModel->SetExpireTime(record.NextEntryDate.value_or(Now()));
}

// Mind the order of the three numbers: the win streak comes second here, but the previous position
// does in the constructor.
void TreeClimbModel::Hydrate(int position, int winStreak, int previousPosition) {
    Position = position;
    WinStreak = winStreak;
    PreviousPosition = previousPosition;
    RaiseChange();
}

void TreeClimbModel::UpdateNextEntryTime(DateTime time) {
    // Changes the existing timer, so models that share it get the new time too. CooldownModel
    // mustn't be null.
    CooldownModel->SetExpireTime(time);
    RaiseChange();
}

void TreeClimbModel::ResetCooldown() {
    UpdateNextEntryTime(Now());
}

void TreeClimbModel::UpdateTreeClimbModel(const TreeClimbModel& other) {
    // The timers and the cost are shared with `other`, not copied. They are set before Hydrate,
    // because that raises the change. Goal, TreeId, Name and AssetConfig stay.
    TimerModel = other.TimerModel;
    CooldownModel = other.CooldownModel;
    EntryCost = other.EntryCost;
    Hydrate(other.Position, other.WinStreak, other.PreviousPosition);
}

// ---- Used by the services of all ladders ----

void TreeClimbHelper::ForfeitFailedMatch(const Ref<ResponseOf<GameDetailDto>>& response) {
    if (!response || !response->Data || !NetworkHealthHelper::IsInternetReachable()) return;
    auto game = response->Data;
    const GameLocale locale =
        game->GameLocale().value_or(Service<ILexaroProfileService>()->PrimaryLanguage());
    // Holds its own reference to the game, which therefore lives until the word list has arrived.
    auto forfeit = [game](Ref<DictionaryManager> dictionary) {
        if (!dictionary) {
            return Log::Error(
                "A failed match could not be forfeited: no word list", {{"game_id", game->GameId}});
        }
        // The manager needs the word list before it can record the failure. The resulting actions
        // are published in the client first, then the same request goes out as a turn.
        HxGameProgressManager manager(game);
        manager.Init(dictionary);
        manager.TimedModeSyncFailed();
        auto request = manager.GetProcessRequest();
        GameActionsController::PublishPostedActions(*game, request->Actions);
        Service<IGameDataService>()->PlayTurn(game, request);
    };
    Service<IDictionaryService>()->UseManager(locale, /*useCommon=*/false, forfeit);
}

bool TreeClimbHelper::CheckTreeClimbRewardResponse(const Ref<ResponseOf<TreeClimbRewardResponse>>& response) {
    // The order matters: each test relies on the ones before it, so Data is read only when it
    // exists. A successful response with an empty list also counts as an error.
    if (!response) {
        Log::Error("TreeClimbRewardResponse error: received null response");
    } else if (!response->IsSuccess) {
        Log::Error("TreeClimbRewardResponse is not successful",
            {{"error", response->Error ? response->Error->Message : nullptr}});
    } else if (!response->Data) {
        Log::Error("TreeClimbRewardResponse error: received null response Data");
    } else if (response->Data->Rewards.empty()) {
        Log::Error("TreeClimbRewardResponse error: received Data with empty or null Rewards");
    } else {
        return true;
    }
    return false;
}

std::vector<Ref<HarbixRewardModel>> TreeClimbHelper::OnTreeClimbRewardResponse(
    const Ref<ResponseOf<TreeClimbRewardResponse>>& response) {
    std::vector<Ref<HarbixRewardModel>> rewards;
    // Callers get an empty list for a bad response, and the reason is in the log.
    if (!CheckTreeClimbRewardResponse(response)) return rewards;
    for (auto& line : response->Data->Rewards) {
        if (!line || line->CommodityKey.Empty()) continue;
        auto commodity = Service<IHarbixCommodityService>()->GetCommodity(line->CommodityKey);
        // Card packs carry their instance ids in Tags. A commodity that isn't found is treated
        // like any other that is no card pack.
        auto& instanceIds = commodity && commodity->IsCardPack() ? line->Tags : line->CommodityInstanceIds;
        // One line can yield several models, so they are appended to the list.
        std::ranges::move(HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, instanceIds),
            std::back_inserter(rewards));
    }
    return rewards;
}

}
