/*
 * Picks the advert that follows a turn, shows it and reports it, and counts turns as opportunities
 * for adverts. ShowAd takes the current game from the game service and lets PlacementAfterTurn
 * choose, where null means no advert. Without a placement ShowAd answers at once, otherwise when
 * the ads service calls back. Counting is separate: IncrementTurnOpportunities only tells the ads
 * service about a turn and shows nothing.
 */
#include "sdk/ads/board_ads_controller.h"

#include "framework/shell/api/display_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "sdk/ads/ads_banner.h"
#include "sdk/ads/api/enums/ads.h"
#include "sdk/ads/api/records/settings.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

namespace Mode = GameModeExtensions;

// ---- After a turn ----

// A player with little time left on the clock isn't held up by an advert.
static bool HasTimeForAdvert(const LexaroGameData& game) {
    if (!ModeRules::HasPlayerClocks(game.GameMode())) return true;
    const auto clocks = Service<IBlitzService>()->GetClocks(game.GameId());
    const double minimum = Settings::BlitzTimeLimitToSkipAds();
    // Clocks that can't be found count as too little time, so no advert appears.
    if (!clocks) return false;
    const auto timeLeft = clocks->SelfTimer().Timer->CalculateTimeLeft(Clock::Instance()->ServerTime());
    // Exactly the minimum is still enough: with a minimum of 30 seconds, 30.0 allows the advert
    // and 29.9 doesn't.
    return timeLeft.TotalSeconds() >= minimum;
}

// Null if there should be no advert.
static const char* PlacementAfterTurn(const LexaroGameData& game) {
    const GameMode mode = game.GameMode();
    if (Mode::ChangesBoards(mode) && game.GameDetailDto->IsGameOver()) return nullptr;
    if (Mode::IsAdventures(mode) && (game.FirstTurn || game.LastTurn)) return nullptr;
    if (!HasTimeForAdvert(game)) return nullptr;
    Service<ILivePVPService> live;
    // The opponent may join the live match at any moment.
    if (Mode::IsPersistentPvP(mode) && live->IsInvitePending()) return nullptr;
    // This comes before the choice by group or mode, so a connected live match uses its own
    // placement.
    if (Mode::IsPersistentPvP(mode) && live->IsConnected()) return AdsPlacement::LIVEPVP_INGAME_MATCH;
    const bool isGroupGame = Mode::IsModern(mode) && game.GameDetailDto->IsMultiplayer();
    return isGroupGame ? AdsPlacement::MULTIPLAYER_INTERSITIAL : Mode::TurnAdvert(mode);
}

static void PublishImpression(GameMode mode) {
    ScreenInteractionEvent impression;
    impression.InteractionType = EnumName(InteractionType::IMPRESSION);
    impression.InteractionCategory = "interstitial";
    impression.ScreenName = "lexaro";
    impression.EntityName = Concat("lexaro_", EnumName(mode));
    AnalyticsModule().Publish(impression);
}

void BoardAdsController::ShowAd(GameMode mode, Answer<> onAdShown) {
    const auto game = Service<ILexaroGameService>()->Game();
    // The placement follows from the mode of the current game; the parameter only labels the
    // impression.
    const char* placement = game ? PlacementAfterTurn(*game) : nullptr;
    if (!placement) return onAdShown();
    // The lambda owns the answer and a copy of the mode, because it may run after ShowAd has
    // returned.
    _ads->ShowInterstitial(placement, [onAdShown = std::move(onAdShown), mode](bool wasShown) {
        if (wasShown) PublishImpression(mode);
        onAdShown();
    });
}

// Only a tall window has room for a banner.
bool BoardAdsController::ShowsBanner(const GameDetailDto& game) const {
    return Service<IDisplayService>()->IsPortraitTall() && AdsBanner::IsAllowedIn(game) &&
        _ads->IsBannerEligible();
}

// ---- Counting turns ----

void BoardAdsController::IncrementTurnOpportunities(const GameDetailDto& game) {
    using enum AdsOpportunityId;
    const GameMode mode = game.GameMode;
    const bool isGroupGame = Mode::IsModern(mode) && game.IsMultiplayer();
    // A modern game with several players counts as MULTIPLAYER_TURN instead of its mode's own
    // opportunity. If it isn't PvP, one turn adds two counts, GLOBAL_TURN and MULTIPLAYER_TURN.
    const auto modeOpportunity = isGroupGame ? MULTIPLAYER_TURN : Mode::TurnOpportunity(mode);
    _ads->CountOpportunity(GLOBAL_TURN);
    if (Mode::IsPvP(mode)) _ads->CountOpportunity(PVP_TURN);
    if (modeOpportunity != NONE) _ads->CountOpportunity(modeOpportunity);
}

}
