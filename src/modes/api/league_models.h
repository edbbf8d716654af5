// The models of the player's league, as screens show them. The server calculates ranks and results. The
// client only finds out in which zone a rank is.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "engine/math.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct LeaderboardResponse;
struct LeagueProgressionDto;
struct LexaroLeagueTierDto;
struct LexaroPlayerModel;

// What happens to a player at the end of the week. In the top tier, the best players are in TOP_REWARD,
// because there is no higher tier.
enum class LeagueZone : int32_t { PROMOTION = 0, SAFETY = 1, DEMOTION = 2, TOP_REWARD = 3 };
ENUM_NAMES(LeagueZone, PROMOTION, SAFETY, DEMOTION, TOP_REWARD)

struct LeagueTierTheme {
    int Id = 0;
    Engine::Color TopGradientColor, BottomGradientColor;
    AssetConfig GemImageAsset;
    static void Describe(PartFields& f);
};

struct LeaguesTierModel : ModelBase {
    const int TierId;
    const bool IsTopTier;
    const Ref<LexaroLeagueTierDto> Dto;
    const LeagueTierTheme Theme;

    LeaguesTierModel(int tierId, bool isTopTier, Ref<LexaroLeagueTierDto> dto, LeagueTierTheme theme)
        : TierId(tierId), IsTopTier(isTopTier), Dto(std::move(dto)), Theme(std::move(theme)) {}

    Text LocalizedName() const;
    int GetBonusXpPercent() const;
    Ref<AssetConfig> VanityFrameAsset() const;  // null for a tier without a frame

    // `index` is the player's rank minus 1. Players without trophies are never promoted. If the tier demotes
    // players, they are among them.
    LeagueZone GetZoneForIndex(int index, int64_t trophies) const;
    std::vector<Ref<HarbixRewardModel>> RewardsForIndex(int index) const;
};

struct LeaguesStatusModel {
    static constexpr int ROOKIE_ID = 0;

    Ref<LeagueProgressionDto> Dto;  // null until the server has answered
    std::optional<DateTime> LastTimePlayed;

    int TierId() const;
    int Trophies() const;
    std::optional<int> LeaderboardPosition() const;  // from 1; empty if the player has no trophies
    std::optional<DateTime> EndDate() const;
    bool IsLeagueEnded() const;
    bool CanShowEndOfLeague() const { return TierId() != ROOKIE_ID || Trophies() > 0; }
};

struct LeaderboardEntryModel {
    Ref<LexaroPlayerModel> Player;
    int Score = 0;
};

// A row of the table: a player, a free seat, or a mark between two zones.
struct LeagueLeaderboardRowModel : ModelBase {
    enum class RowType : int32_t { MARK, YOU, OPPONENT };

    RowType Type{};
    int Index = 0;  // a mark has the index of the row below it
    LeagueZone Zone{};
    LeaderboardEntryModel Entry;
    std::vector<Ref<HarbixRewardModel>> Rewards;
};

struct LeagueModel : ModelBase {
    Ref<LeaguesTierModel> Tier;  // null until it is loaded
    LeaguesStatusModel Status;
    std::vector<LeaderboardEntryModel> Players;  // the players with trophies, sorted by rank

    void SetLeaderboard(const LeaderboardResponse& dto);
    LeagueZone GetCurrentZone() const;
    // The rows of the table. Free seats are shown until there are rows for half of the tier's seats.
    std::vector<Ref<LeagueLeaderboardRowModel>> Rows(const Ref<LexaroPlayerModel>& self) const;
};

}
