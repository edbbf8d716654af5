// The models of arenas, as screens show them. In the room of an arena, players compete with the scores of
// their rounds for ranks and prizes.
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

// A boost that the player can buy together with a round.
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
    int PlayerCount = 0;  // the number of seats
    int RoundTime = 0;    // seconds
    int RoundTurns = 0;
    DateTime StartsOn;
    std::optional<DateTime> ExpiresOn;    // when the room closes
    std::optional<DateTime> FinalizedOn;  // when its results are certain
    bool LockEntry = false;  // the server has settled the room, so the player's rank is final
    bool IsFinialized = false;

    // ---- Prices and prizes ----
    Ref<HarbixCostModel> EntryCost, EntryCostOverride;
    std::vector<Ref<LexaroArenaBoostsModel>> Boosts;
    Text OvertimeStorefrontOverride, BoostStorefrontOverride;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    int JackpotAmount = 0, JackpotMin = 0;

    // ---- The player in this room ----
    Text GameId, InboxId;
    std::optional<DateTime> RoundExpiresOn;
    int Rank = 0, Points = 0;
    bool HasRank = false, HasRewards = false;

    // ---- The room's card ----
    bool Spacer = false;       // the card is only a gap in the list
    bool NoticeState = false;  // the player will be notified when the room opens
    bool RibbonState = false;  // the player hasn't opened the room yet
    Text StyleId;
    AssetConfig AssetBackground, AssetLogo, AssetStaticLogo, AssetMaterial, AssetGameBackground,
        AssetInGameBackground;
    AssetConfig AssetInGameHeaderBackground, AssetMaterialLobbyShadow, AssetMaterialLobbyBG, LobbyBGColor;

    // ---- As of the last call of Update. ILexaroArenaService::GetRooms calls it for all rooms ----
    ArenaGameStates GameState{};
    bool ActiveRound = false, CanPlay = false;
    int SortIndex = 0;
    void Update(DateTime now);
    // Whether the rank can change, or may have changed since the server sent it. Even in a closed room,
    // rounds that have begun before still count for some minutes.
    bool IsRankProvisional() const { return !LockEntry; }

    ArenaTemplates Template() const;
    bool IsReward() const { return GameState == ArenaGameStates::INACTIVE_REWARDS; }
    bool HasProgressivePrize() const { return JackpotAmount > 0; }
    bool IsVureDuvid() const { return !VureDuvidFixedEventId.Empty(); }
    int CalculateJackpot() const;  // the quantity of the first reward in gems, or 0

    struct Currencies {
        Text Gems, Trophies;
    };
    Currencies GetCurrencies() const;  // the sums of the rewards, formatted for screens

    int CompareTo(const LexaroArenaModel& other) const;
    bool Equals(const LexaroArenaModel& other) const { return Id == other.Id; }
};

// A row in the standings of a room. Free seats have rows without a player.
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

// The standings of a room and, after its end, the prizes that the player has won.
struct LexaroArenaRewardsModel : Object {
    Ref<LexaroArenaModel> Room;
    std::vector<Ref<LexaroArenaRewardsRowModel>> Rows;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    // The trophies that the player has won. If their league has ended meanwhile, they have been credited
    // already, and are missing in Rewards.
    int Trophies = 0;
    AssetConfig LeagueIcon;
    float LeageBonus = 0;  // percent
    Action<> Callback;

    Ref<LexaroArenaRewardsRowModel> GetSelf() const;  // the player's row, or null
};

// Raised when there is a new list of rooms. Cards are the rooms to be shown, in their order.
struct LexaroArenaUpdateEvent : SingletonEvent<LexaroArenaUpdateEvent> {
    std::vector<Ref<LexaroArenaModel>> Cards;
};
// Asks the list of arenas to open the room that the current navigation names.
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
