// Arenas: rooms in which players compete round by round for ranks and prizes, as their cards show them.
#pragma once
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/mvvm/view_interfaces.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/enums/leagues.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/boosts.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Harbix {
struct RuleDto;
}

namespace Lexaro {

struct LexaroPlayerModel;
struct PurchaseItemModel;

struct LexaroArenaBoostsModel : Object {
    Text Id;
    BoostType Boost{};
    Ref<Lexaro::PurchaseItemModel> PurchaseItemModel;
    Ref<HarbixCostModel> Cost;
    bool IsSelected = false, Blocked = false;

    int CompareTo(const LexaroArenaBoostsModel& other) const;
    bool Equals(const LexaroArenaBoostsModel& other) const { return Id == other.Id && Boost == other.Boost; }
};

struct LexaroArenaModel : ModelBase {
    enum class ArenaTypes : int32_t { LEXARO = 1, RARADID = 2, DAROREDI = 3 };
    enum class ArenaGameStates : int32_t {
        DEFAULT = 0,
        ACTIVE = 1,
        HIDDEN = 2,
        INACTIVE_REWARDS = 21,
        INACTIVE_UPCOMING = 22,
        INACTIVE_EXPIRED = 23,
        INACTIVE_FINALIZED = 24,
    };
    enum class ArenaTemplates : int32_t { NA, ACTIVE, SPACER, UPCOMING };

    // ---- The room ----
    Text Id, RoomId, Name, FlavorCopy, VureDuvidFixedEventId;
    int TierId = 0, Priority = 0;
    ArenaTypes GameType = ArenaTypes::LEXARO;
    GameLocale Locale{};
    LeaderboardUpdateRule UpdateRule{};
    std::vector<Ref<RuleDto>> EligibilityRules;
    int PlayerCount = 0, RoundTime = 0, RoundTurns = 0;
    DateTime StartsOn;
    std::optional<DateTime> ExpiresOn, FinalizedOn;
    bool LockEntry = false, IsFinialized = false;

    // ---- What it costs and brings ----
    Ref<HarbixCostModel> EntryCost, EntryCostOverride;
    std::vector<Ref<LexaroArenaBoostsModel>> Boosts;
    Text OvertimeStorefrontOverride, BoostStorefrontOverride;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    int JackpotAmount = 0, JackpotMin = 0;

    // ---- The player in it ----
    Text GameId, InboxId;
    std::optional<DateTime> RoundExpiresOn;
    int Rank = 0, Points = 0;
    bool HasRank = false, HasRewards = false;

    // ---- Its card ----
    bool Spacer = false;  // no arena at all
    bool NoticeState = false, RibbonState = false;
    Text StyleId;
    AssetConfig AssetBackground, AssetLogo, AssetStaticLogo, AssetMaterial, AssetGameBackground,
        AssetInGameBackground;
    AssetConfig AssetInGameHeaderBackground, AssetMaterialLobbyShadow, AssetMaterialLobbyBG, LobbyBGColor;

    // ---- As of the last Update ----
    ArenaGameStates GameState{};
    bool ActiveRound = false, CanPlay = false;
    int SortIndex = 0;
    void Update(DateTime now);

    ArenaTemplates Template() const;
    bool IsReward() const { return GameState == ArenaGameStates::INACTIVE_REWARDS; }
    bool HasProgressivePrize() const { return JackpotAmount > 0; }
    bool IsVureDuvid() const { return !VureDuvidFixedEventId.Empty(); }
    int CalculateJackpot() const;  // the first reward of gems

    struct Currencies {
        Text Gems, Trophies;
    };
    Currencies GetCurrencies() const;  // summed up, for people

    int CompareTo(const LexaroArenaModel& other) const;
    bool Equals(const LexaroArenaModel& other) const { return Id == other.Id; }
};

struct LexaroArenaRewardsRowModel : Object, IPersistent {
    enum class Templates : int32_t { REAL, EMPTY_NEVERPLAYED, EMPTY };

    int Id = 0, Index = 0, Place = 0, Score = 0;
    Templates Template{};
    bool IsSelf = false, IsRewardFlow = false;
    Text DisplayName;
    Ref<LexaroPlayerModel> Player;
    std::vector<Ref<HarbixRewardModel>> Rewards;

    bool IsPersistent() const override { return IsSelf; }
    int CompareTo(const LexaroArenaRewardsRowModel& other) const { return Index - other.Index; }
    bool Equals(const LexaroArenaRewardsRowModel& other) const { return Id == other.Id; }
};

// An arena's final standings.
struct LexaroArenaRewardsModel : Object {
    Ref<LexaroArenaModel> Room;
    std::vector<Ref<LexaroArenaRewardsRowModel>> Rows;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    int Trophies = 0;  // that were won; a league that has ended meanwhile has taken them from the rewards
    AssetConfig LeagueIcon;
    float LeageBonus = 0;
    Action<> Callback;

    Ref<LexaroArenaRewardsRowModel> GetSelf() const;  // or null
};

struct LexaroArenaUpdateEvent : SingletonEvent<LexaroArenaUpdateEvent> {
    std::vector<Ref<LexaroArenaModel>> Cards;
};
// the card that the navigation names is to open
struct LexaroArenaExpandEvent : SingletonEvent<LexaroArenaExpandEvent> {};

struct LexaroArenaNotificationEvent : AnalyticsEvent {
    LexaroArenaModel::ArenaTypes GameType;
    Text InstanceId;
    int TierId;
    DateTime StartDate;

    explicit LexaroArenaNotificationEvent(const LexaroArenaModel& arena)
        : GameType(arena.GameType), InstanceId(arena.Id), TierId(arena.TierId), StartDate(arena.StartsOn) {}
    Text GetAnalyticsEventName() const override { return "arena_notification"; }
    Value::Map ToEventSpec() const override;
    Value GetDefaultValue() const override { return TierId; }
};

}
