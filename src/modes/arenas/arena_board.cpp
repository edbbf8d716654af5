// The board of a round in an arena. When the round is over, the summary opens.
#include "framework/shell/api/popups_service.h"
#include "match/board/manager/board_manager.h"
#include "match/core/player_data.h"
#include "metagame/api/local_inventory_event.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/arenas/register.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"

namespace Lexaro {

namespace {

class ArenaBoardManager final : public BoardManager {
    using BoardManager::BoardManager;

    static constexpr int MAX_REFRESH_FOR_SUMMARY_RETRIES = 3;

    Routine ShowResults() override;
    void OpenRoomSummary(const Ref<LexaroArenaModel>& room, bool isOnline);
    void CheckStarRewardsShouldBeReverted();
};

Routine ArenaBoardManager::ShowResults() {
    Service<ILexaroArenaService> arenas;
    auto parcel = Game->SitNGoDataParcel;
    // If the list of rooms lacks the room of this game, it is loaded again, up to three times.
    for (int tries = 0; parcel; ++tries) {
        co_await Exit.AwaitResults();
        Awaited<void> refreshed;
        if (auto room = arenas->GetRoomByID(parcel->RoomId)) {
            bool isOnline = NetworkHealthHelper::IsServerReachable();
            arenas->RefreshScore(room, refreshed.Callback());
            co_await Exit.WaitBehindLoadingScreen(refreshed);
            co_return OpenRoomSummary(room, isOnline);
        }
        Log::Warn("Couldn't find the room of a game in the arenas",
            {{"room_id", parcel->RoomId}, {"tries", tries + 1}});
        if (tries == MAX_REFRESH_FOR_SUMMARY_RETRIES) break;
        arenas->Refresh(refreshed.Callback());
        co_await Exit.WaitBehindLoadingScreen(refreshed);
    }
    Exit.LeaveTo(NavigationViews::LOBBY_ARENA, "LEXARO");
}

// Waits until all popups are closed.
Routine CallOncePopupsAreGone(Action<> call) {
    co_await PopupsGone();
    call();
}

void ArenaBoardManager::OpenRoomSummary(const Ref<LexaroArenaModel>& room, bool isOnline) {
    CheckStarRewardsShouldBeReverted();
    auto close = Guard(
        [this, id = Game->SitNGoDataParcel->RoomId] { Exit.LeaveTo(NavigationViews::LOBBY_ARENA, id); });
    if (GameService->Self()->Score == 0) return close();
    Service<ILexaroArenaService> arenas;
    arenas->OpenSummary({.Game = Board.Rules().Game,
        .Arena = room,
        .InternetAvailable = isOnline,
        .OnClose = close,
        .OnBuy = [arenas, room](Action<bool> bought) { arenas->Purchase(room, bought); },
        .OnRemoved = Guard([this, close] { StartInState(CallOncePopupsAreGone(close)); })});
}

// If the round is over, takes the prizes of its stars out of the local inventory. The summary then shows how
// the player gets them.
void ArenaBoardManager::CheckStarRewardsShouldBeReverted() {
    int endCount = 0;  // above 0 if the round is over
    LocalInventoryEvent reverted;
    for (auto& action : Board.Rules().Classic->Actions) {
        if (action.Is<GameOverAction>()) ++endCount;
        if (action.Is<ExtendGameAction>()) --endCount;
        auto starPrizes = action.As<ThresholdRewardAction>();
        if (!starPrizes) continue;
        for (auto& line : starPrizes->Rewards) {
            auto& key = line->CommodityKey;
            const bool isCurrency = key == "Stars" || key == "LexaroTrophies" || key == "Gems";
            if (isCurrency) reverted.Debits.push_back({key, line->Quantity});
        }
    }
    if (endCount > 0 && !reverted.Debits.empty()) DomainEvents::Raise(reverted);
}

}

void RegisterArenaBoard() {
    BoardManagerFactory::Register<ArenaBoardManager>(GameMode::SIT_N_GO);
}

}
