/*
 * Works out a player's standing in a league and the rows of its leaderboard. SetLeaderboard stores
 * the ranked entries in Players, and Rows later combines them with Status and Tier, asking the
 * tier for the zone and rewards of each place. Places are indexes from 0, whereas the rank in
 * Status counts from 1.
 */
#include "modes/api/league_models.h"

#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/player_model.h"
#include "metagame/api/records/progression.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

using enum LeagueZone;

void LeagueTierTheme::Describe(PartFields& f) {
    PART_FIELDS(f, LeagueTierTheme, Id, TopGradientColor, BottomGradientColor, GemImageAsset);
}

// ---- A tier ----

Text LeaguesTierModel::LocalizedName() const {
    return LocalizableString{Dto->Name, Dto->Name}.Localize();
}
int LeaguesTierModel::GetBonusXpPercent() const {
    // The metadata holds a fraction as text: "0.25" gives 25. Text that isn't a number gives 0.
    return RoundToInt(ParseNumber<float>(Dto->Metadata.Get("BonusXpPercent")).value_or(0) * 100);
}

Ref<AssetConfig> LeaguesTierModel::VanityFrameAsset() const {
    return Dto->VanityFrame.Empty()
        ? nullptr
        : Make<AssetConfig>("Frame", Concat("dlc/frames/leagues/", TierId, ".ab"));
}

// Demotion is tested first, so it wins if the zones overlap. With 30 players, 10 promotions and 5
// demotions, indexes 0–9 are promoted and 25–29 demoted. Without trophies the index is ignored:
// the result is DEMOTION if the tier demotes anyone, otherwise SAFETY.
LeagueZone LeaguesTierModel::GetZoneForIndex(int index, int64_t trophies) const {
    const bool isDemoted =
        Dto->Demotions > 0 && (trophies == 0 || index >= Dto->TotalPlayers - Dto->Demotions);
    if (isDemoted) return DEMOTION;
    if (trophies == 0 || index >= Dto->Promotions) return SAFETY;
    return IsTopTier ? TOP_REWARD : PROMOTION;
}

std::vector<Ref<HarbixRewardModel>> LeaguesTierModel::RewardsForIndex(int index) const {
    for (auto& band : Dto->RankRewards) {
        // The first matching band wins, so thresholds must ascend. With thresholds 1 and 3, index
        // 0 gets the first band, 1 and 2 the second, and 3 nothing.
        if (index < band->RankThreshold) return HarbixRewardModel::CreateRewards(band->Rewards);
    }
    return {};
}

// ---- The player ----

int LeaguesStatusModel::TierId() const {
    return Dto ? Dto->Tier : ROOKIE_ID;
}
int LeaguesStatusModel::Trophies() const {
    return Dto ? int(Dto->Points) : 0;
}
std::optional<int> LeaguesStatusModel::LeaderboardPosition() const {
    // Trophies above 0 imply that Dto isn't null, so this test must come before the access to
    // Rank.
    return Trophies() > 0 && Dto->Rank ? std::optional(int(*Dto->Rank)) : std::nullopt;
}
std::optional<DateTime> LeaguesStatusModel::EndDate() const {
    return Dto ? Dto->EndDate : std::nullopt;
}
bool LeaguesStatusModel::IsLeagueEnded() const {
    // A league without an end date never counts as ended.
    return EndDate() && *EndDate() <= Clock::Instance()->ServerTime();
}

void LeagueModel::SetLeaderboard(const LeaderboardResponse& dto) {
    // The entries without trophies come last, and are left out.
    std::vector entries(
        dto.Entries.begin(), std::ranges::find(dto.Entries, 0, [](auto& entry) { return entry->Score; }));
    // Sorting has to follow the cut above, which relies on the order in which the entries arrived.
    // Entries with equal ranks keep that order.
    std::ranges::stable_sort(entries, {}, [](auto& entry) { return entry->Rank; });
    Players.clear();
    for (auto& entry : entries) {
        // An entry without a player is kept with a null model, so that the entries after it don't
        // move up a place.
        Players.push_back(
            {entry->Player ? Make<LexaroPlayerModel>(*entry->Player) : nullptr, int(entry->Score)});
    }
}

LeagueZone LeagueModel::GetCurrentZone() const {
    const auto position = Status.LeaderboardPosition();
    if (!Tier) return SAFETY;
    const int trophies = position ? Status.Trophies() : 0;
    // Without a position, trophies is 0, so the index 0 passed here has no influence on the zone.
    return Tier->GetZoneForIndex(position.value_or(1) - 1, trophies);
}

// Tier must be set before this is called, and self must not be null.
std::vector<Ref<LeagueLeaderboardRowModel>> LeagueModel::Rows(const Ref<LexaroPlayerModel>& self) const {
    using enum LeagueLeaderboardRowModel::RowType;
    std::vector<Ref<LeagueLeaderboardRowModel>> rows;
    auto addRow = [&](auto type, int index, LeagueZone zone) -> LeagueLeaderboardRowModel& {
        auto& row = *rows.emplace_back(Make<LeagueLeaderboardRowModel>());
        row.Type = type;
        row.Index = index;
        row.Zone = zone;
        return row;
    };
    // At least half of the tier's places are shown, and more if there are more entries: 30 places
    // and 12 entries give 15 rows, the last three of them without a player.
    const int seats = std::max(RoundToInt(float(Tier->Dto->TotalPlayers) / 2), int(Players.size()));
    // If the player has no trophies, there is one more row at the end, which shows the player.
    const int rowCount = Status.Trophies() > 0 ? seats : seats + 1;
    auto entryOf = [&](int i) {
        if (i == seats) return LeaderboardEntryModel{self, 0};
        return i < int(Players.size()) ? Players[size_t(i)] : LeaderboardEntryModel();
    };
    // Starting with SAFETY prevents a closing mark above the first row.
    LeagueZone zoneAbove = SAFETY;
    for (int i = 0; i < rowCount; ++i) {
        const bool isUnranked = i == seats;
        const LeaderboardEntryModel entry = entryOf(i);
        const bool isSelf = entry.Player && entry.Player->UserId == self->UserId;
        // How many trophies there are doesn't matter for the zone.
        const LeagueZone zone = Tier->GetZoneForIndex(i, /*trophies=*/isUnranked ? 0 : 1);
        // The marks show where the zone of the best players ends, and where the demotion zone begins.
        if (zone != zoneAbove && zoneAbove != SAFETY) addRow(MARK, i, zoneAbove);
        // If demotion directly follows the best players' zone, both marks are added, one for each
        // zone. With safety in between, they are at different indexes.
        if (zone != zoneAbove && zone == DEMOTION) addRow(MARK, i, zone);
        zoneAbove = zone;
        auto& row = addRow(isSelf ? YOU : OPPONENT, i, zone);
        row.Entry = {isSelf ? self : entry.Player, entry.Score};
        // The extra row has an index too, and could fall into a reward band without this check.
        if (!isUnranked) row.Rewards = Tier->RewardsForIndex(i);
    }
    return rows;
}

}
