// Answers the questions of the server's rules. The answers are always about the signed-in player, whatever
// user id a rule passes.
#pragma once
#include "rules/triggers/api/rule_data_service.h"

namespace Lexaro {

// Implements the interface through which rules ask about the player, such as the level, the
// inventory, statistics, past events, consents and metagame objects. Each question is a method of
// its own that hands back a plain value or a small model. The class declares no fields, so it
// keeps no state between two questions, and they can be asked in any order.
class RuleDataService final : public ILexaroRuleDataService {
public:
    int UserId() const override;
    Text GetGameConfig(int, const Text& key) override;

    bool GetEnoughCoins(int userId, const CollectionsEnoughCoinsRuleParams& rule) override;
    int GetPlayerLevel(int) override;
    DateTime GetLastDatePlayed(int) override;
    DateTime GetInstallDate(int) override;
    Text GetPhotoUrl(int) override;
    Value GetUserAttribute(int userId, const Text& key) override;
    bool IsUserInSegment(int, const Text& segment) override;
    bool HasDefaultGameMode(int, int gameMode) override;
    bool HasBeenAffectedByStreamLineKillSwitch(int) override;
    bool IsFacebookConnected(int) override;
    bool IsAddressBookConnected(int) override;
    bool HasAcceptedAdsMopubGdpr(int) override;
    bool HasAcceptedIDFA(int) override { return true; }  // no other program tracks the player here
    bool CanRequestIDFAAuthorization(int) override;
    // The offer wall has no state of its own here. Its answer is that of the store's video ad, so
    // a change to IsStoreVideoAdLoaded also changes what rules about the offer wall see.
    bool IsOfferWallLoaded() override { return IsStoreVideoAdLoaded(); }
    bool IsStoreVideoAdLoaded() override;

    OrderedMap<Text, int> GetInventory(int) override;
    int GetCommodityBalance(int, const Text& key) override;
    Value GetUserStat(int, const Text& key) override;
    Ref<UserFeatureStatsDto> DynamicContentStats(int, int featureId) override;
    int GetEventOccurrences(int, const Text& eventName, DateTime from, DateTime to) override;
    Ref<EventSummaryModel> GetEventSummary(int, const Text& eventName) override;

    // An empty optional is a possible answer, so a caller has to check it before reading the
    // facts.
    std::optional<MetagameObjectFacts> GetMetagameObject(int, const Text& key) override;
    std::vector<MetagameObjectFacts> GetMetagameObjects(int, MetagameObjectType type) override;
    bool IsGameEventStatus(int, const GameEventRuleParams& rule) override;
    int GetTreeclimbCurrentLevel(int, const TreeclimbLevelRuleParams& rule) override;
    bool IsPushEnabled(int) override;
    bool CanUseBoosterInActiveGame(int, const BoostersInActiveGameRuleParams& rule) override;
};

}
