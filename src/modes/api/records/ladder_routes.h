// The requests about duels, gauntlets, adventures and express events.
#pragma once
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/tree_climb.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, LexaroTreeClimbResponse> ListDuels{Get, "treeclimbs"};
inline constexpr Endpoint<void, LexaroTreeClimbAcknowledgeResponse> AcknowledgeDuels{
    Post, "treeclimbs/{}/acknowledge"};
// The values in the path are the keys of the ladder and of the prize.
inline constexpr Endpoint<void, TreeClimbRewardResponse> ClaimDuelPrize{Post, "treeclimbs/{}/claim/{}"};
inline constexpr Endpoint<void, TreeClimbRewardResponse> CompleteDuels{Post, "treeclimbs/{}/complete"};
inline constexpr Endpoint<void, TreeClimbRewardResponse> ForceCompleteDuels{
    Post, "treeclimbs/{}/force-complete"};
inline constexpr Endpoint<PayAheadRequest, LexaroTreeClimbResponse> PayAheadInDuels{
    Post, "treeclimbs/{}/payahead"};

inline constexpr Endpoint<void, LexaroTreeClimbGauntletResponse> ListGauntlets{Get, "gauntlet"};
inline constexpr Endpoint<void, LexaroTreeClimbAcknowledgeResponse> AcknowledgeGauntlet{
    Post, "gauntlet/{}/acknowledge"};
inline constexpr Endpoint<PayAheadRequest, LexaroTreeClimbGauntletResponse> PayAheadInGauntlet{
    Post, "gauntlet/{}/payahead"};
// The second value in the path is true if the player pays for keeping the progress.
inline constexpr Endpoint<PayAheadRequest, LexaroTreeClimbGauntletResponse> DecideGauntletLoss{
    Post, "gauntlet/{}/lossaversion/{}"};
inline constexpr Endpoint<void, TreeClimbRewardResponse> ClaimGauntletPrizes{Post, "gauntlet/{}/claim-v2"};
inline constexpr Endpoint<TreeClimbClaimMultipleRequest, LexaroUnclaimedRewardsResponse>
    SendGauntletPrizesToInbox{Post, "gauntlet/{}/claim-v2/send-to-inbox"};

inline constexpr Endpoint<void, LexaroTreeClimbAdventureResponse> ListAdventures{Get, "adventure"};
inline constexpr Endpoint<AdventuresLivesResetRequest> ResetAdventureLives{Post, "adventure/lives/reset"};
inline constexpr Endpoint<> AcknowledgeAdventure{Post, "adventure/{}/acknowledge"};
inline constexpr Endpoint<void, TreeClimbRewardResponse> ClaimAdventurePrize{Post, "adventure/{}/claim/{}"};
inline constexpr Endpoint<TreeClimbClaimMultipleRequest, TreeClimbRewardResponse> ClaimAdventurePrizes{
    Post, "adventure/{}/claim-multiple"};
inline constexpr Endpoint<> CompleteAdventure{Post, "adventure/{}/complete"};

inline constexpr Endpoint<void, LexaroExpressResponse> ListExpressEvents{Get, "express"};

}
