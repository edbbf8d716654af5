// The player's league as screens show it. Ranks and outcomes are the server's; the client only tells zones from places.
#pragma once
#include "base/enum_names.h"
#include "engine/math.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct LeaderboardResponse;
struct LeagueProgressionDto;
struct LexaroLeagueTierDto;
struct LexaroPlayerModel;

// the top tier's best have nowhere to rise to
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

    // An index is a rank less one. Who has no trophies never rises, and sinks if anybody does.
    LeagueZone GetZoneForIndex(int index, int64_t trophies) const;
    std::vector<Ref<HarbixRewardModel>> RewardsForIndex(int index) const;
};

struct LeaguesStatusModel {
    static constexpr int ROOKIE_ID = 0;

    Ref<LeagueProgressionDto> Dto;  // null until the server has told
    std::optional<DateTime> LastTimePlayed;

    int TierId() const;
    int Trophies() const;
    std::optional<int> LeaderboardPosition() const;  // from 1; none without trophies
    std::optional<DateTime> EndDate() const;
    bool IsLeagueEnded() const;
    bool CanShowEndOfLeague() const { return TierId() != ROOKIE_ID || Trophies() > 0; }
};

struct LeaderboardEntryModel {
    Ref<LexaroPlayerModel> Player;
    int Score = 0;
};

// A line of the table: a player, an empty seat, or the mark where a zone ends.
struct LeagueLeaderboardRowModel : ModelBase {
    enum class RowType : int32_t { MARK, YOU, OPPONENT };

    RowType Type{};
    int Index = 0;  // a mark has that of the row below it
    LeagueZone Zone{};
    LeaderboardEntryModel Entry;
    std::vector<Ref<HarbixRewardModel>> Rewards;
};

struct LeagueModel : ModelBase {
    Ref<LeaguesTierModel> Tier;  // null until it is known
    LeaguesStatusModel Status;
    std::vector<LeaderboardEntryModel> Players;  // that have trophies, by rank

    void SetLeaderboard(const LeaderboardResponse& dto);
    LeagueZone GetCurrentZone() const;
    // at least half the seats
    std::vector<Ref<LeagueLeaderboardRowModel>> Rows(const Ref<LexaroPlayerModel>& self) const;
};

}
