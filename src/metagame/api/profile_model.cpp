/*
 * Copies a server record into the model that the screens read, and answers a few questions about
 * the result. The constructor creates each nested object, and Hydrate replaces three of them with
 * the record's own or with empty ones, so readers needn't check them for null. LoadUserInventory
 * reads the record that Hydrate has stored, so it does nothing before Hydrate has run.
 */
#include "metagame/api/profile_model.h"

#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/records/profile.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

// Passes on the same object, not a copy, so the model and its Dto share it.
template <class R>
static Ref<R> OrEmpty(const Ref<R>& record) {
    return record ? record : Make<R>();
}

LexaroProfileModel::LexaroProfileModel()
    : Stats(Make<ProfileStatsDTO>()),
      HeadToHeadStats(Make<HeadToHeadStatsDto>()),
      AdditionalStats(Make<SubscriberStats>()),
      MetagameInventory(Make<MetagameObjectInventory>()) {
    LastDatePlayed = DateTime::UtcNow();
}

// The record must not be null. MetagameInventory, the currencies and Segments keep their old
// values.
void LexaroProfileModel::Hydrate(Ref<ProfileDTO> dto) {
    Dto = dto;
    Stats = OrEmpty(dto->Stats);
    HeadToHeadStats = OrEmpty(dto->HeadToHead);
    AdditionalStats = OrEmpty(dto->AdditionalStats);
    NoAdsExpiration = dto->NoAdsExpiration;
    // Without a date, the earliest one is used, which counts as long expired.
    WordPowerMeterExpiration = dto->WPMExpiration.value_or(DateTime::Min());
    PrivacyAppearOffline = dto->PrivacyOnlineStatus == OnlineStatus::Offline;
    PrivacyHideFromSearches = dto->PrivacyHideFromSearches;
    PrivacyHideFromSocial = dto->PrivacyHideFromSocial;
    PrivacyHideSensitiveWords = dto->PrivacyHideSensitiveWords;
    PrivacyChatGlobalMute = dto->PrivacyChatGlobalMute;
    RestrictLivePVPGames = dto->RestrictLivePVPGames;
    AdsMopubGdpr = dto->AdsMopubGdpr;
    IsRecentlyReengaged = dto->IsRecentlyReengaged;
    DaysSinceReengagement = dto->DaysSinceReengagement;
    SettingIsAudioEnabled = dto->SettingIsAudioEnabled;
    SettingIsTileTrailEnabled = dto->SettingIsTileTrailEnabled;
    GameRoomsLanguage = dto->GameRoomsLanguage.value_or(dto->PrimaryLanguage);
    LexaroPlayerModel::Hydrate(*dto);
}

void LexaroProfileModel::IncrementStats(const OrderedMap<Text, int>& updates) {
    // Stats may belong to Dto, so the increase can show up there, too.
    for (auto& [key, increase] : updates) Stats->UserStats[key] += increase;
    // Raised once after the loop, so that listeners see all increases together.
    RaiseChange();
}

void LexaroProfileModel::LoadUserInventory() {
    if (IsSelf() || !Dto || Dto->UserMetagameObjects.empty()) return;
    Service<IMetagameObjectService>()->LoadUserInventory(*this, Dto->UserMetagameObjects);
}

bool LexaroProfileModel::NoAdsEnabled() const {
    // The comparison is strict: at the exact moment of expiry, the period is over.
    return NoAdsExpiration > Clock::Instance()->ServerTime();
}

int LexaroProfileModel::CountCollectedTiles() const {
    auto isOwned = [](auto& tile) { return tile->Status() == MetagameObjectStatus::OWNED; };
    return int(std::ranges::count_if(MetagameInventory->Get(MetagameObjectType::Tile), isOwned));
}

}
