// The requests about levels, quests, metagame objects and dynamic content.
#pragma once
#include "metagame/api/records/achievements.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/metagame_objects.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/achievements.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro::Api {

// The first type is what the request sends and the second what it brings back; void means that
// nothing is sent beyond the path. A {} in a path stands for a value that the caller supplies, so
// this route needs one.
inline constexpr Endpoint<void, AchievementManifestResponseV2> GetLevels{
    Get, "config/achievements/manifest/{}"};
inline constexpr Endpoint<void, CompletedAchievementsResponse> ListClaimedLevels{
    Get, "achievement/completed"};
inline constexpr Endpoint<AchievementCompleteRequest, CompleteAchievementsResponse> ClaimLevels{
    Post, "achievement/complete"};
// A Post that sends no record: the value in the path is all that the route itself carries.
inline constexpr Endpoint<void, LevelUpRewardedAdResponse> ClaimLevelVideo{Post, "achievement/adreward/{}"};

inline constexpr Endpoint<void, DailyPointsManifestResponse> GetPointChests{
    Get, "config/dailypoints/manifest"};
inline constexpr Endpoint<void, ChallengesGetResponse> ListChallenges{Get, "challenges"};
inline constexpr Endpoint<void, ChallengeAcknowledgedResponse> AcknowledgeChallenge{
    Post, "challenges/acknowledge/{}"};
// Takes two values where AcknowledgeChallenge takes one. The paths are otherwise the same, so the
// number of values decides which route is addressed.
inline constexpr Endpoint<void, ChallengeAcknowledgedResponse> AcknowledgeChallengeUpTo{
    Post, "challenges/acknowledge/{}/{}"};
// This route and the next two share the verb and the answer type. They differ in what follows the
// value in the path: nothing, claim-videoad or claim-to-inbox.
inline constexpr Endpoint<void, ChallengeDismissResponse> DismissChallenge{Put, "challenges/{}"};
inline constexpr Endpoint<void, ChallengeDismissResponse> DismissChallengeForVideo{
    Put, "challenges/{}/claim-videoad"};
inline constexpr Endpoint<void, ChallengeDismissResponse> DismissChallengeToInbox{
    Put, "challenges/{}/claim-to-inbox"};
// This and BuyChallengeProgress answer with the same type as ListChallenges, so one handler can
// take in all three answers.
inline constexpr Endpoint<void, ChallengesGetResponse> ExtendChallenge{Post, "challenges/{}/extend"};
inline constexpr Endpoint<PurchaseChallengeProgressRequest, ChallengesGetResponse> BuyChallengeProgress{
    Post, "challenges/{}/purchaseprogress"};

inline constexpr Endpoint<void, ManifestResponse> GetMetagame{Get, "metagame/manifest"};
// A Post, unlike GetMetagame, because it has a ManifestRequest to send. The answer has the same
// type.
inline constexpr Endpoint<ManifestRequest, ManifestResponse> GetMetagameByRoots{
    Post, "metagame/manifest/byroots"};
inline constexpr Endpoint<CompleteMetagameObjectRequest, CompleteMetagameObjectResponse>
    CompleteMetagameObject{Post, "metagame/complete"};
inline constexpr Endpoint<EquipMetagameObjectRequest> EquipMetagameObject{Post, "metagame/equip"};
inline constexpr Endpoint<MetagameInventoryRequest> ResetMetagame{Post, "inventory/metagame/reset"};
// The value must not be "reset": that would give the path of ResetMetagame, which has the same
// verb and request type.
inline constexpr Endpoint<MetagameInventoryRequest, UserMetagameObjectsResponse> CheckMetagame{
    Post, "inventory/metagame/{}"};

// Has the same types as ListTriggersOfConverted, so a caller can switch between the two routes
// without changing how it builds the request or reads the answer.
inline constexpr Endpoint<TriggerRequest, TriggerResponse> ListTriggers{Post, "dynamiccontent/triggers"};
// Used instead of ListTriggers if the player's account has just come from another game.
inline constexpr Endpoint<TriggerRequest, TriggerResponse> ListTriggersOfConverted{
    Post, "dynamiccontent/triggers/streamline"};
inline constexpr Endpoint<void, LocalTriggerDTO> FindTriggerByLink{Get, "dynamiccontent/dlid/{}"};
inline constexpr Endpoint<void, LocalTriggerDTO> RunTriggerActions{Get, "dynamiccontent/actions/{}"};
inline constexpr Endpoint<SaveEventsRequest> LogTriggerEvents{Post, "dynamiccontent/logevents"};
// Shares its path with ListEventData; only the verb tells writing from reading.
inline constexpr Endpoint<EventDataPushRequest> SaveEventData{Post, "eventdata"};
inline constexpr Endpoint<void, EventDataResponse> ListEventData{Get, "eventdata"};

}
