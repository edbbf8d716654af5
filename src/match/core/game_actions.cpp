#include "match/core/game_actions.h"

#include "framework/shell/api/display_service.h"
#include "match/core/boost_usage_data.h"
#include "metagame/api/profile_service.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/log.h"
#include "rules/board/api/records/board.h"
#include "rules/board/mode_rules.h"
#include "match/core/game_action_event.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/tile_placement.h"

namespace Lexaro::GameActionsController {

using TileList = BoardTiles::TileList;

std::vector<Ref<TransferTile>> ToTransfer(const TileList& tiles) {
    std::vector<Ref<TransferTile>> sent;
    for (auto& tile : tiles) {
        sent.push_back(TransferTile::FromTile(*tile->Data));
        sent.back()->BoardIndex = uint16_t(tile->Index);
    }
    return sent;
}

static void ClearGoldenTiles(ActionBase& action, const TileList& tiles) {
    auto clear = Make<ClearGoldenTileSubAction>();
    for (auto& tile : tiles) {
        if (tile->GoldenTile) clear->GoldenTileSourceBoardIds.push_back(tile->GoldenTile->SourceBoardIndex);
    }
    if (!clear->GoldenTileSourceBoardIds.empty()) action.SubActions.Add(clear);
}

Ref<PlayTilesAction> CreatePlayTilesAction(const TileList& tiles) {
    auto play = Make<PlayTilesAction>();
    play->Tiles = ToTransfer(tiles);
    ClearGoldenTiles(*play, tiles);
    auto blanks = Make<ClearSpecialBlankTileSubAction>();
    blanks->BlankTilesPlayed =
        int(std::ranges::count_if(tiles, [](auto& tile) { return tile->IsSpecialBlank; }));
    if (blanks->BlankTilesPlayed > 0) play->SubActions.Add(blanks);
    return play;
}

Ref<SwapTilesAction> CreateSwapTilesAction(const TileList& tiles) {
    auto swap = Make<SwapTilesAction>();
    swap->Tiles = ToTransfer(tiles);
    ClearGoldenTiles(*swap, tiles);
    return swap;
}

void SetSwappedTiles(SwapTilesBaseBoostAction& boost, const TileList& tiles) {
    boost.Tiles = ToTransfer(tiles);
    ClearGoldenTiles(boost, tiles);
}

// ---- Analytics ----

static void Publish(const GameDetailDto& game, const Function<Ref<AnalyticsEvent>()>& describe) {
    try {
        if (auto event = describe()) Service<IDataEventService>()->Publish(*event);
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"game_id", game.GameId}});
    }
}

static Ref<AnalyticsEvent> Describe(const GameDetailDto& game, const Ref<ActionBase>& action) {
    auto self = Service<ILexaroProfileService>()->Self();
    auto event = GameActionDataEvent::Generate(game, action,
        {
            .PlayerLevel = self->Level,
            .PhotoUploaded = self->HasUploadedPhoto(),
            .FacebookConnected = self->IsFacebookConnected(),
            .IsLandscape = Service<IDisplayService>()->IsLandscape(),
        });
    if (!event) return nullptr;
    auto& values = event->Values;
    values.Set("is_live_action", Service<ILivePVPService>()->IsConnected());
    if (ModeRules::HasPlayerClocks(game.GameMode)) {
        if (auto clocks = Service<IBlitzService>()->GetClocks(game.GameId)) {
            const auto left = clocks->SelfTimer().Timer->CalculateTimeLeft(Clock::Instance()->ServerTime());
            values.Set("time_left", std::trunc(left.TotalSeconds()));
        }
    }
    // An assessment that praises a move is posted together with the turn, which counts already.
    if (values.Get("action_type").As<Text>() == "AssessGoodAction") {
        values.Set("turn_count", values.Get("turn_count").To<int>() - 1);
    }
    if (action.Is<CompleteTurnActionBase>() || action.Is<BoostUsageAction>()) {
        values.Set("boost_usage", Text(BoostUsageData(game, action)));
    }
    return event;
}

void PublishPosted(const GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions) {
    for (auto& action : actions) Publish(game, [&] { return Describe(game, action); });
}

void PublishInvalidWords(
    const GameDetailDto& game, const PlayTilesAction& play, const TilePlacement& placement) {
    for (auto& word : placement.Failure) {
        Publish(game, [&] { return GameInvalidWordSubmitted::Generate(game, play, word.Word); });
    }
}

}
