// Everything that rules can ask about a player. Some questions can be answered only by the client, or only
// by the server. The other side keeps the default answer that is given here.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/clock.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

struct UserFeatureStatsDto;
using EventSummaryModel = EventSummaryDto;

class IRuleDataService {
public:
    virtual ~IRuleDataService() = default;
    virtual int UserId() const { return 0; }  // the signed-in player, or 0
    virtual DateTime GetNow() { return Clock::Instance()->ServerTime(); }
    virtual Text GetGameConfig(int userId, const Text& key) = 0;

    // ---- The player ----
    virtual int GetPlayerLevel(int userId) = 0;
    virtual DateTime GetLastDatePlayed(int userId) = 0;
    virtual DateTime GetInstallDate(int userId) = 0;
    virtual Text GetFtueState(int /*userId*/) { return ""; }
    virtual Text GetPhotoUrl(int userId) = 0;
    virtual Value GetUserAttribute(int userId, const Text& key) = 0;
    virtual bool IsUserInSegment(int /*userId*/, const Text& /*segment*/) { return false; }
    virtual bool HasDefaultGameMode(int userId, int gameMode) = 0;
    virtual bool HasBeenAffectedByStreamLineKillSwitch(int /*userId*/) { return false; }
    virtual bool IsFacebookConnected(int /*userId*/) { return false; }
    virtual bool IsAddressBookConnected(int userId) = 0;
    virtual bool IsPushEnabled(int /*userId*/) { return false; }

    // ---- What the player has and has done ----
    virtual OrderedMap<Text, int> GetInventory(int userId) = 0;
    virtual int GetCommodityBalance(int userId, const Text& key) { return GetInventory(userId).Get(key); }
    virtual bool GetEnoughCoins(int /*userId*/, const CollectionsEnoughCoinsRuleParams&) { return false; }
    virtual Value GetUserStat(int userId, const Text& key) = 0;
    // Null if the player has never seen the feature.
    virtual Ref<UserFeatureStatsDto> DynamicContentStats(int userId, int featureId) = 0;
    virtual int GetEventOccurrences(int userId, const Text& eventName, DateTime from, DateTime to) = 0;
    virtual Ref<EventSummaryModel> GetEventSummary(int userId, const Text& eventName) = 0;
    virtual bool IsGameEventStatus(int /*userId*/, const GameEventRuleParams& rule) {
        return rule.EventStatus == GameEventStatusType::INACTIVE;
    }
    virtual int GetTreeclimbCurrentLevel(int /*userId*/, const TreeclimbLevelRuleParams&) { return 0; }

    // ---- Adverts ----
    virtual bool HasAcceptedAdsMopubGdpr(int /*userId*/) { return false; }
    virtual bool HasAcceptedIDFA(int /*userId*/) { return false; }
    virtual bool HasNotDeterminedIDFA(int /*userId*/) { return false; }
    virtual bool HasDeniedIDFA(int /*userId*/) { return false; }
    virtual bool CanRequestIDFAAuthorization(int /*userId*/) { return false; }
    virtual bool IsOfferWallLoaded() { return false; }
    virtual bool IsStoreVideoAdLoaded() { return false; }
};

}

namespace Lexaro {

// What rules can ask about a metagame object.
struct MetagameObjectFacts {
    int Amount = 0;
    std::optional<int> AmountToComplete;  // only for objects that are collected piece by piece
    // The status depends on other rules, so this function works it out only when it is needed.
    Function<MetagameObjectStatus()> Status;
};

class ILexaroRuleDataService : public IRuleDataService {
public:
    virtual std::optional<MetagameObjectFacts> GetMetagameObject(int userId, const Text& key) = 0;
    virtual std::vector<MetagameObjectFacts> GetMetagameObjects(int /*userId*/, MetagameObjectType) {
        return {};
    }
    virtual bool CanUseBoosterInActiveGame(int /*userId*/, const BoostersInActiveGameRuleParams&) {
        return false;
    }
};

}
