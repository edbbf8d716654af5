/*
 * Keeps the player's content rules in step with the server. Init applies the saved copy first, if
 * there is one, and then Update fetches what has changed; a successful answer passes through
 * SaveRules and then ApplyRules. MakeRequest tells the server what the device already has, from
 * the rules in memory and the date of the saved copy. A pushed rule goes to memory only. Events
 * that make the rules stale lead to Reload, which empties the store and runs Init again. Until
 * Init has created _cache, Update, Reload and OnRulePushed do nothing useful and return early.
 */
#include "metagame/liveops/rule_service.h"

#include "framework/assets/api/localization_service.h"
#include "framework/assets/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/triggers.h"
#include "metagame/liveops/dynamic_actions.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/services/api/account_service.h"
#include "sdk/analytics/api/event_data_service.h"

namespace Lexaro {

DynamicContentRuleService::DynamicContentRuleService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<PushDynamicContentDomainEvent>(
        [this](auto& event) { OnRulePushed(event.DynamicDTO); });
    _lasting += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(
        [this](auto&) { Reload(/*clearsCache=*/true); });
    _lasting += DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>(
        [this](auto&) { Reload(/*clearsCache=*/true); });
    _lasting += DomainEvents::RegisterDomainEventHandler<StreamlineModeSetEvent>([this](auto& e) {
        // A mode that comes in with the loaded profile is the one source that doesn't cause a
        // reload.
        if (e.ChangeSource != StreamlineModeSetEvent::Source::ProfileLoaded) Reload(/*clearsCache=*/true);
    });
    // Here the saved copy stays, so Init can apply it at once and then ask only for the changes.
    _lasting += DomainEvents::RegisterDomainEventHandler<AssetBundlesUnloadedEvent>(
        [this](auto&) { Reload(/*clearsCache=*/false); });
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        if (_cache) _cache->Reset();
        Clear();
    });
}

void DynamicContentRuleService::Init(Answer<bool> loaded) {
    // The version of the key contains the user id, so each player has a separate cache.
    constexpr int FirstVersion = 1'000'000'000;
    // For example, user id 42 gives version 1,000,000,042.
    CacheKey key("DynamicContentRuleService.Triggers", FirstVersion + Service<IAccountService>()->UserId());
    // MakeRequest runs when a fetch needs a request, not here, so it reads the ids, link and dates
    // of that moment.
    _cache =
        Make<DiskCacheProxy<TriggerResponse>>(key, [this](NetworkRequestPriority) { return MakeRequest(); });
    // Reload calls Init again for the same player, and the existing instrumentation is kept then.
    if (!_instrumentation) _instrumentation.emplace();
    auto savedRules = SavedRules();
    // Without a saved copy there is nothing to show yet, so `loaded` has to wait for the server
    // and gets false if the request fails.
    if (!savedRules) return Update(nullptr, std::move(loaded));
    ApplyRules(*savedRules);
    // The saved rules are enough to start with. The Update below refreshes them, and its failure
    // no longer matters to the caller.
    loaded(true);
    Update();
}

void DynamicContentRuleService::Reload(bool clearsCache) {
    if (!_cache) return;
    if (clearsCache) _cache->Reset();
    // The store must be empty before Init, or the request would list the old rules' ids as already
    // present.
    Clear();
    Init(nullptr);
}

// ---- Requests ----

TypedRequest<TriggerResponse> DynamicContentRuleService::MakeRequest() {
    auto request = Make<TriggerRequest>();
    request->FeatureIds = CachedIds();
    // Taking the link out of the field sends it with one request only. It also ends the repetition
    // in Update, which asks again as long as a link is waiting.
    request->DeepLinkId = std::exchange(_deepLinkId, nullptr);
    if (auto savedRules = SavedRules()) request->LastUpdated = savedRules->LastUpdated;
    const DateTime lastOccurrence = Service<IEventDataService>()->GetLastOccurrenceDateFromServer();
    // DateTime::Min() means that no occurrence is known, and the request then carries no date.
    if (lastOccurrence != DateTime::Min()) {
        const int days = Settings::EventDataMaxOccurrenceDays();
        // The later of the two dates limits how far back the request reaches. With a maximum of 30
        // days, an occurrence 45 days ago is sent as 30 days ago, while one 10 days ago is sent
        // unchanged.
        request->LastEventDataOccurrence =
            std::max(lastOccurrence, Clock::Instance()->ServerTime().AddDays(-double(days)));
    }
    const auto streamline = CommonServiceFactory::GetServiceIfExists<IStreamlineGameModeService>();
    return streamline && streamline->IsJustConvertedVaudryUser() ? Api::ListTriggersOfConverted(request)
                                                                 : Api::ListTriggers(request);
}

void DynamicContentRuleService::Update(const Text& deepLinkId, Answer<bool> callback) {
    if (!_cache) return callback(false);
    if (!deepLinkId.Empty()) _deepLinkId = deepLinkId;
    _cache->FetchRemote(
        [this, callback = std::move(callback)](const IDiskCacheProxy::Response& response, auto) mutable {
            auto answer = response.IsSuccess() ? response.Data.As<TriggerResponse>() : nullptr;
            if (answer) {
                // Saving comes first and works on deep copies, so the action results are still in
                // the answer when ApplyRules handles them.
                SaveRules(*answer);
                ApplyRules(*answer);
            }
            // The request was sent before the deep link was known, so another one asks for the link's
            // content.
            if (answer && !_deepLinkId.Empty()) return Update(nullptr, std::move(callback));
            callback(answer != nullptr);
        },
        NetworkRequestPriority::High);
}

// Turns the network's answer into a plain record, or null if the request failed. The record goes
// to the caller alone and isn't added to the store.
static void SendRuleRequest(TypedRequest<LocalTriggerDTO> request, Answer<Ref<LocalTriggerDTO>> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [callback = std::move(callback)](const auto& answer) {
            callback(answer->IsSuccess ? answer->Data : nullptr);
        });
}

void DynamicContentRuleService::GetByDeepLinkId(
    const Text& deepLinkId, Answer<Ref<LocalTriggerDTO>> callback) {
    SendRuleRequest(Api::FindTriggerByLink(deepLinkId), std::move(callback));
}

void DynamicContentRuleService::GetActionResultsById(int featureId, Answer<Ref<LocalTriggerDTO>> callback) {
    SendRuleRequest(Api::RunTriggerActions(featureId), std::move(callback));
}

// ---- Applying the server's answers ----

void DynamicContentRuleService::ApplyRules(const TriggerResponse& answer) {
    Service<IEventDataService>()->UpsertEventData(answer.EventOccurrences, answer.EventSummaries);
    // An empty list leaves the profile's segments as they are. Saved copies pass through here too,
    // not just fresh answers.
    if (!answer.UserSegments.empty()) {
        Service<ILexaroProfileService>()->Self()->Segments = answer.UserSegments;
    }
    // Expiry comes before the new rules are added, so an id that is in both lists ends up with its
    // new, unexpired rule.
    for (int id : answer.ExpiredTriggers) {
        if (auto rule = GetById(id)) rule->ForceExpire();
    }
    for (auto& record : answer.Triggers) {
        Service<DynamicActionService>()->HandleActions(record->ActionResults);
    }
    AddToData(answer.Triggers, answer.UserFeatureStats);
    // Must follow AddToData, since the check can only find rules that are in the store.
    Service<ITriggerService>()->CheckTrigger(Triggers::SystemShowImmediately);
}

void DynamicContentRuleService::OnRulePushed(const Ref<LocalTriggerDTO>& record) {
    if (!record || !_cache) return;
    // A pushed rule without triggers gets the one that is checked below, so it can be shown right
    // away.
    if (record->GameTriggers.empty()) record->GameTriggers = {Triggers::SystemShowImmediately};
    AddToData({record});
    Service<ITriggerService>()->CheckTrigger(Triggers::SystemShowImmediately);
}

// ---- The copy on this device ----

void DynamicContentRuleService::SaveRules(const TriggerResponse& answer) {
    OrderedMap<int, Ref<LocalTriggerDTO>> records;
    // Starts from the saved rules because the answer holds only changes: with 1 and 2 saved, 2
    // expired and 3 new, the copy ends up with 1 and 3.
    if (auto savedRules = SavedRules()) {
        for (auto& record : savedRules->Triggers) records.Set(record->FeatureId, record);
    }
    for (int id : answer.ExpiredTriggers) records.Remove(id);
    for (auto& record : answer.Triggers) {
        auto& copy = records[record->FeatureId] = DeepCopy(record);
        // Action results must be handled only once, not again each time the copy is loaded.
        copy->ActionResults = nullptr;
    }
    auto newCopy = Make<TriggerResponse>();
    newCopy->Triggers = records.Values();
    newCopy->LastUpdated = answer.LastUpdated;
    newCopy->UserSegments = answer.UserSegments;
    _cache->Set(newCopy);
}

// Removes the rules from the saved copy only, so the next load doesn't bring them back. They stay
// in memory until the store is cleared or they are replaced, and the copy is written only if
// something was removed.
void DynamicContentRuleService::ExpireFeature(const std::vector<int>& featureIds) {
    auto savedRules = SavedRules();
    if (!savedRules) return;
    const auto removed = std::erase_if(savedRules->Triggers,
        [&](auto& record) { return std::ranges::count(featureIds, record->FeatureId) > 0; });
    if (removed > 0) _cache->Set(savedRules);
}

}
