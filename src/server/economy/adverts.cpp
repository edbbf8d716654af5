// Tells clients how adverts are set up, stores what players allow, and keeps the time without adverts.
#include "server/economy/adverts.h"

#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/triggers/api/records/rules.h"
#include "sdk/ads/api/records/ads.h"
#include "sdk/ads/api/records/ads_routes.h"
#include "server/core/content.h"
#include "server/players/accounts.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

static const Content<AdsConfig> adsFile{"ads.json"};

static Ref<Response> GetAdsConfig(Call&) {
    // A copy, so that the time of this request doesn't end up in the content that requests share.
    auto config = adsFile.Copy();
    config->LastRefresh = Now();
    return Response::Success<AdsConfig>(config);
}

static Ref<Response> SetConsent(Call& call) {
    auto profile = FindProfile(call.database, call.userId);
    profile->AdsMopubGdpr = call.Body<AdsMopubGdprRequest>()->Status;
    SaveProfile(call.database, *profile);
    return Response::Success();
}

static constexpr int64_t Forever = 365 * 100 * TimeSpan::PerDay;  // a date further ahead might not exist

void GrantNoAds(Database& database, int userId, const Text& key, int count) {
    using namespace CommodityKeys;
    const std::pair<std::string_view, int64_t> spans[] = {{NO_ADS_MINUTE, TimeSpan::PerMinute},
        {NO_ADS_HOUR, TimeSpan::PerHour}, {NO_ADS_DAY, TimeSpan::PerDay}, {NO_ADS_FOREVER, Forever}};
    const auto* span = std::ranges::find(spans, key.View(), &std::pair<std::string_view, int64_t>::first);
    if (span == std::end(spans) || count < 1) return;
    // The count is capped before the multiplication, which could overflow otherwise. For days,
    // Forever / span->second is 36500, so a count of 40000 gives 36500 days.
    GrantNoAds(database, userId, TimeSpan(span->second * std::min(int64_t(count), Forever / span->second)));
}

void GrantNoAds(Database& database, int userId, TimeSpan time) {
    auto profile = FindProfile(database, userId);
    // Time is added to what is left, or to now if it has run out: with 2 hours left, 1 more makes
    // 3. The outer limit keeps repeated grants within 36500 days from now.
    profile->NoAdsExpiration =
        std::min(std::max(profile->NoAdsExpiration, Now()) + time, Now() + TimeSpan(Forever));
    SaveProfile(database, *profile);
}

void MoveNoAds(Database& database, DateTime since, TimeSpan by) {
    // The server's date has moved already, so this is the time just before the move. If the date
    // has jumped from day 9 to day 10, an end on day 9.5 becomes 10.5, while one that was over by
    // day 9 stays over.
    const DateTime before = Now() - by;
    for (auto& row : database.Run("SELECT user FROM presence WHERE seen >= ?", {(since - by).Ticks()})) {
        const auto profile = FindProfile(database, row[0].To<int>());
        if (!profile || profile->NoAdsExpiration <= before) continue;
        profile->NoAdsExpiration = profile->NoAdsExpiration + by;
        // A damaged profile mustn't cost the other players their time.
        ChangeSeparately(database, {{"user_id", profile->UserId}}, [&] { SaveProfile(database, *profile); });
    }
}

Routes AdvertRoutes() {
    return {
        {Api::GetAdsConfig, GetAdsConfig},
        {Api::SetAdsConsent, SetConsent},
    };
}

}
