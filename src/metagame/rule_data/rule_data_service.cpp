/*
 * Answers the questions that rules ask about the current player, by reading the profile model and
 * other services at the moment of the question. Where methods have a leading int, it is unnamed
 * and has no effect, so the answer is about the same player whatever is passed. Where data is
 * absent, many methods give a neutral value such as the current time, 0 or false. GetUserAttribute
 * tries named facts before the profile's attributes, and the feature at the end registers the
 * service along with a table of facts.
 */
#include "metagame/rule_data/rule_data_service.h"

#include "app/startup/app_config.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/brand_controller.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_boosts.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/dynamic_content_rule.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "metagame/collections/pack_mania.h"
#include "metagame/register.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/lobby_event.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/services/inventory_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/records/rules.h"
#include "sdk/ads/api/ad_tracking_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/event_data_service.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/contacts.h"
#include "social/api/records/profile.h"

namespace Lexaro {

// The profile model must exist before this is called. Its Dto can still be absent, which is why
// some methods below test it first.
static LexaroProfileModel& Self() {
    return *Service<ILexaroProfileService>()->Self();
}

int RuleDataService::UserId() const {
    return Self().UserId;
}
Text RuleDataService::GetGameConfig(int, const Text& key) {
    return Service<ISettings>()->FindSetting(key);
}

// ---- The player ----

bool RuleDataService::GetEnoughCoins(int, const CollectionsEnoughCoinsRuleParams& rule) {
    Service<ICollectionsService> collections;
    return rule.CoinType == CoinType::THEMED_COINS ? collections->HasEnoughThemedCoins()
                                                   : collections->HasEnoughMasterCoins();
}

int RuleDataService::GetPlayerLevel(int) {
    return Self().Level;
}
DateTime RuleDataService::GetLastDatePlayed(int) {
    // Without a Dto the player counts as having played just now, so a missing profile doesn't look
    // like a long absence.
    return Self().Dto ? Self().LastDatePlayed : GetNow();
}
Text RuleDataService::GetPhotoUrl(int) {
    return Self().PictureUrl;
}
bool RuleDataService::IsUserInSegment(int, const Text& segment) {
    return std::ranges::count(Self().Segments, segment) > 0;
}
bool RuleDataService::HasDefaultGameMode(int, int gameMode) {
    // Without a Dto the answer is false for every mode, so an unset default can't match by
    // accident.
    return Self().Dto && int(Self().DefaultGameMode) == gameMode;
}
bool RuleDataService::HasBeenAffectedByStreamLineKillSwitch(int) {
    return Self().Dto && Self().Dto->WasAffectedByStreamlineKillswitch;
}
bool RuleDataService::IsFacebookConnected(int) {
    return Service<IFacebookService>()->IsConnected();
}
bool RuleDataService::IsAddressBookConnected(int) {
    return Self().IsAddressBookConnected;
}
bool RuleDataService::HasAcceptedAdsMopubGdpr(int) {
    return Self().HasAcceptedMopub();
}

DateTime RuleDataService::GetInstallDate(int) {
    auto user = Service<UserService>()->User;
    // An unknown first login is treated as an installation at this moment.
    return user && user->FirstLoginDate ? *user->FirstLoginDate : GetNow();
}

// ---- Attributes ----

static int CountGames(const auto& isCounted) {
    return int(std::ranges::count_if(Service<IGameDataService>()->Games(),
        [&](auto& game) { return game->GameType == GameType::LEXARO && isCounted(*game); }));
}

// A game counts if its mode is persistent PvP, it is requested or being played, and none of its
// players is a practice bot. One bot among several players is enough to exclude it.
static bool IsActiveNonBotGame(const GameDetailDto& game) {
    return GameModeExtensions::IsPersistentPvP(game.GameMode) &&
        (game.Status == GameStatus::Requested || game.Status == GameStatus::Playing) &&
        std::ranges::none_of(
            game.Players, [](auto& player) { return Service<IBotService>()->IsPracticeBot(player->UserId); });
}

Value RuleDataService::GetUserAttribute(int, const Text& key) {
    // Facts come first, so a profile attribute with the same key as a fact is hidden by it.
    if (auto* fact = FindFact(key)) return fact->get();
    return Self().PlayerAttributes.Get(key);
}

// ---- Possessions and statistics ----

OrderedMap<Text, int> RuleDataService::GetInventory(int) {
    OrderedMap<Text, int> quantities;
    // Without an inventory the map stays empty, which looks the same as owning nothing.
    if (auto inventory = Service<InventoryService>()->Inventory()) {
        for (auto& [key, item] : inventory->InventoryItems) quantities.Set(key, item->Quantity);
    }
    return quantities;
}

int RuleDataService::GetCommodityBalance(int, const Text& key) {
    return Service<ILexaroProfileService>()->GetInventory(key);
}
Value RuleDataService::GetUserStat(int, const Text& key) {
    return Self().Stats->UserStats.Get(key);
}

Ref<UserFeatureStatsDto> RuleDataService::DynamicContentStats(int, int featureId) {
    auto rule = Service<IDynamicContentRuleService>()->GetById(featureId);
    return rule ? rule->Stats : nullptr;
}

// The name can also be a prefix, because the event service counts an event under each prefix of
// its indices. An event "game.start" therefore also adds to the count of "game".
int RuleDataService::GetEventOccurrences(int, const Text& eventName, DateTime from, DateTime to) {
    return Service<IEventDataService>()->GetEventOccurences(eventName, from, to);
}

Ref<EventSummaryModel> RuleDataService::GetEventSummary(int, const Text& eventName) {
    return Service<IEventDataService>()->GetEventSummary(eventName);
}

// The two amounts are read now, but the status is read when the function is called, so it can be
// newer than the amounts. The lambda holds its own reference, which keeps the object alive until
// then.
static MetagameObjectFacts FactsOf(const Ref<MetagameObjectBase>& object) {
    return {object->CountOwned(), object->AmountToComplete(), [object] { return object->Status(); }};
}

std::optional<MetagameObjectFacts> RuleDataService::GetMetagameObject(int, const Text& key) {
    auto object = Self().MetagameInventory->Get(key);
    // An unknown key gives no facts at all, which differs from a known object of which the player
    // owns none.
    return object ? std::optional(FactsOf(object)) : std::nullopt;
}

std::vector<MetagameObjectFacts> RuleDataService::GetMetagameObjects(int, MetagameObjectType type) {
    std::vector<MetagameObjectFacts> facts;
    for (auto& object : Self().MetagameInventory->Get(type)) facts.push_back(FactsOf(object));
    return facts;
}

bool RuleDataService::IsPushEnabled(int) {
    return Service<IPushNotificationService>()->IsPushEnabled();
}

// ---- Events ----

static GameEventStatusType StatusOf(GameEventType type) {
    using enum GameEventStatusType;
    // Pack Mania has no lobby event here. Its state comes from the collections service, so it is
    // never UPCOMING.
    if (type == GameEventType::PACK_MANIA) {
        Service<ICollectionsService> collections;
        if (!collections->FeatureEnabled()) return LOCKED;
        return collections->PackMania().HasActiveEvent() ? ACTIVE : INACTIVE;
    }
    // Types other than GAUNTLET and MASTERS keep Adventures, so a new event type needs its own
    // line here.
    auto id = LobbyEventId::Adventures;
    if (type == GameEventType::GAUNTLET) id = LobbyEventId::PuzzlePath;
    if (type == GameEventType::MASTERS) id = LobbyEventId::Masters;
    auto* event = Service<IEventsLobbyService>()->FindEvent(id);
    // The checks go from outside to inside: a missing or locked event is LOCKED, one without a
    // model, config or timer is INACTIVE, and only then does the timer decide. A timer that is
    // neither active nor upcoming gives INACTIVE again.
    if (!event || event->IsLocked()) return LOCKED;
    auto config = event->ExistsModel() ? event->GetEventConfigModel() : nullptr;
    if (!config || !config->TimerModel) return INACTIVE;
    if (config->TimerModel->IsActive()) return ACTIVE;
    return config->TimerModel->IsUpcoming() ? UPCOMING : INACTIVE;
}

bool RuleDataService::IsGameEventStatus(int, const GameEventRuleParams& rule) {
    return StatusOf(rule.EventType) == rule.EventStatus;
}

bool RuleDataService::CanRequestIDFAAuthorization(int) {
    return Service<IAdTrackingService>()->CanRequestIDFAAuthorization();
}

bool RuleDataService::IsStoreVideoAdLoaded() {
    Service<IAdsService> ads;
    // A loaded video isn't enough: the store placement must also be eligible for it.
    return ads->IsRewardedVideoLoaded() && ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED);
}

int RuleDataService::GetTreeclimbCurrentLevel(int, const TreeclimbLevelRuleParams& rule) {
    auto id = LobbyEventId::Adventures;
    if (rule.TreeclimbType == TreeclimbType::DUELS) id = LobbyEventId::Duels;
    if (rule.TreeclimbType == TreeclimbType::GAUNTLET) id = LobbyEventId::PuzzlePath;
    auto* event = Service<IEventsLobbyService>()->FindEvent(id);
    auto config = event && event->ExistsModel() ? event->GetEventConfigModel() : nullptr;
    // 0 stands both for no progress yet and for an event whose model, config or progress is
    // absent.
    return config && config->ProgressModel ? config->ProgressModel->Progress : 0;
}

bool RuleDataService::CanUseBoosterInActiveGame(int, const BoostersInActiveGameRuleParams& rule) {
    auto boost = Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType(rule.BoostType));
    if (!boost) return false;
    // This compares only the way of paying. Whether the player can afford the boost isn't checked
    // here.
    switch (rule.PaymentType) {
        case PaymentType::FREE: return boost->IsFree;
        case PaymentType::HARD_CURRENCY: return boost->IsHardCurrency();
        case PaymentType::SOFT_CURRENCY: return boost->IsSoftCurrency();
        case PaymentType::VIDEO_AD: return boost->IsVideoAd();
    }
    return false;
}

// The facts are functions, so no service is looked up while this constant is being built. Each
// value is worked out when its function is called.
const Feature RuleDataFeature{
    .services = [] { CommonServiceFactory::Register<IRuleDataService, RuleDataService>(); },
    .facts = {{"ClientVersion",
                  [] {
                      // Version 1.31.2 is 13102.
                      auto version = AppConfig::CurrentVersion();
                      // Versions keep their order only while the minor number and the revision
                      // stay below 100: 1.31.100 would give 13200, the same as 1.32.0.
                      return version.MajorVersion * 10000 + version.MinorVersion * 100 + version.Revision;
                  }},
        {"Brand", [] { return Service<BrandController>()->GetBrandName(); }},
        {"UiLocale", [] { return Service<ILocalizationService>()->Locale(); }},
        {"CountryCode", [] { return Service<IConfigSettingsService>()->CountryCode(); }},
        {"ArenaDebug", [] { return PlayerPrefsProxy::GetBool("ArenaDebug"); }},
        {"DaysSinceInstall",
            [] {
                Service<IRuleDataService> data;
                // Only full periods of 24 hours count: 1.75 days after the installation the result
                // is 1.
                return std::floor((data->GetNow() - data->GetInstallDate(0)).TotalDays());
            }},
        {"DaysSinceReactivation", [] { return Self().DaysSinceReengagement; }},
        {"ActiveGamesCount", [] { return CountGames(IsActiveNonBotGame); }},
        {"ActiveGamesCurrentTurnCount",
            [] {
                // The same filter as for ActiveGamesCount, narrowed to games in which it is this
                // player's turn.
                return CountGames([](auto& game) {
                    return IsActiveNonBotGame(game) && game.CurrentPlayerId == Self().UserId;
                });
            }},
        {"GamesInPendingResultsState",
            [] { return CountGames([](auto& game) { return game.IsGameOver(); }); }},
        {"GooglePreReg", [] { return false; }}, {"FacebookFriendsCount", [] { return false; }}},
};

}
