/*
 * Copies tiles from the board into action records and turns finished actions into analytics
 * events. The creating functions share one path: the tiles are converted first, then sub-actions
 * are attached for what the move uses up. The publishing functions build each event inside
 * TryPublish, so a failure is logged with the game's id and the remaining events still go out.
 */
#include "match/core/game_actions.h"

#include "framework/shell/api/display_service.h"
#include "match/core/boost_analytics.h"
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

std::vector<Ref<TransferTile>> ToTransferTiles(const TileList& tiles) {
    std::vector<Ref<TransferTile>> transferTiles;
    for (auto& tile : tiles) {
        transferTiles.push_back(TransferTile::FromTile(*tile->Data));
        // FromTile only gets the tile's data, so the index is filled in here from the board's own
        // entry.
        transferTiles.back()->BoardIndex = uint16_t(tile->Index);
    }
    return transferTiles;
}

// Collects the source index of each golden tile, not the index where the tile lies now. Without
// golden tiles, no sub-action is added.
static void AddUsedGoldenTiles(ActionBase& action, const TileList& tiles) {
    auto usedTiles = Make<ClearGoldenTileSubAction>();
    for (auto& tile : tiles) {
        if (tile->GoldenTile) {
            usedTiles->GoldenTileSourceBoardIds.push_back(tile->GoldenTile->SourceBoardIndex);
        }
    }
    if (!usedTiles->GoldenTileSourceBoardIds.empty()) action.SubActions.Add(usedTiles);
}

Ref<PlayTilesAction> CreatePlayTilesAction(const TileList& tiles) {
    auto play = Make<PlayTilesAction>();
    play->Tiles = ToTransferTiles(tiles);
    AddUsedGoldenTiles(*play, tiles);
    auto blanks = Make<ClearSpecialBlankTileSubAction>();
    // Two special blanks among seven tiles give a count of 2. At 0 the sub-action is left out.
    blanks->BlankTilesPlayed =
        int(std::ranges::count_if(tiles, [](auto& tile) { return tile->IsSpecialBlank; }));
    if (blanks->BlankTilesPlayed > 0) play->SubActions.Add(blanks);
    return play;
}

Ref<SwapTilesAction> CreateSwapTilesAction(const TileList& tiles) {
    auto swap = Make<SwapTilesAction>();
    swap->Tiles = ToTransferTiles(tiles);
    AddUsedGoldenTiles(*swap, tiles);
    return swap;
}

void SetSwappedTiles(SwapTilesBaseBoostAction& boost, const TileList& tiles) {
    boost.Tiles = ToTransferTiles(tiles);
    AddUsedGoldenTiles(boost, tiles);
}

// ---- Analytics ----

static void TryPublish(const GameDetailDto& game, const Function<Ref<AnalyticsEvent>()>& describe) {
    // The event is built inside the try, so an exception from a service lookup is caught as well
    // as one from publishing. A null event means that there is nothing to publish.
    try {
        if (auto event = describe()) Service<IDataEventService>()->Publish(*event);
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"game_id", game.GameId}});
    }
}

static Ref<AnalyticsEvent> DescribeGameAction(const GameDetailDto& game, const Ref<ActionBase>& action) {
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
    // The time left is set only in modes with player clocks, and only if clocks exist for this
    // game. Fractions are cut off, so 12.9 seconds are reported as 12.
    if (ModeRules::HasPlayerClocks(game.GameMode)) {
        if (auto clocks = Service<IBlitzService>()->GetClocks(game.GameId)) {
            const auto timeLeft =
                clocks->SelfTimer().Timer->CalculateTimeLeft(Clock::Instance()->ServerTime());
            values.Set("time_left", std::trunc(timeLeft.TotalSeconds()));
        }
    }
    // An assessment that praises a move is posted together with the turn, which counts already.
    if (values.Get("action_type").As<Text>() == "AssessGoodAction") {
        values.Set("turn_count", values.Get("turn_count").To<int>() - 1);
    }
    // Other kinds of action don't get a boost usage from here.
    if (action.Is<CompleteTurnActionBase>() || action.Is<BoostUsageAction>()) {
        values.Set("boost_usage", Text(BoostUsageData(game, action)));
    }
    return event;
}

void PublishPostedActions(const GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions) {
    // Each action has its own TryPublish, so one that fails doesn't hold back those after it.
    for (auto& action : actions) TryPublish(game, [&] { return DescribeGameAction(game, action); });
}

void PublishInvalidWords(
    const GameDetailDto& game, const PlayTilesAction& play, const TilePlacement& placement) {
    // Sends one event for each word, so a play with two invalid words is reported twice.
    for (auto& word : placement.InvalidWords) {
        TryPublish(game, [&] { return GameInvalidWordSubmitted::Generate(game, play, word.Word); });
    }
}

}
