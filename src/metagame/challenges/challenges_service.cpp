/*
 * Loads the manifest of available challenges and the player's assigned ones, first from the disk
 * cache and then from the server, and raises ChallengesUpdatedEvent when the assigned list is
 * loaded. The state lives in one Session; the answer handlers hold it weakly and stop if it has
 * gone. Requests that grant rewards share MakeGrantHandler: it turns the answer into rewards,
 * waits until they may be shown, shows them, reloads the assigned challenges and then answers the
 * caller. Domain events lead to the same refresh functions, or change single models between two
 * loads.
 */
#include "metagame/challenges/challenges_service.h"

#include "app/popups/api/interruptions.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/server_clock.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

using Requests = Service<INetworkRequestService>;

static CacheKey AvailableChallengesKey() {
    return {"avail_challenges", 0};
}
static CacheKey AssignedChallengesKey() {
    return {"assign_challenges", 0};
}
namespace {

// Reports a challenge as the server sent it. OnChallengeUpdated publishes this before it looks the
// challenge up, so challenges that aren't in the assigned list are reported too.
struct ChallengeProgressEvent : AnalyticsEvent {
    explicit ChallengeProgressEvent(Ref<ChallengeDto> challenge) : challenge(std::move(challenge)) {}
    const Ref<ChallengeDto> challenge;

    Text GetAnalyticsEventName() const override { return "challenge_progress"; }
    Value::Map ToEventSpec() const override {
        return {{"challenge_id", challenge->ChallengeId}, {"id", challenge->Id},
            {"progress", GetDefaultValue()}, {"goal", SaturatedInt(challenge->Goal)},
            {"type", challenge->Type}, {"tier", challenge->Tier}};
    }
    // The indices go from the general to the specific: the event's name, the type of the
    // challenge, then its id.
    std::vector<Text> GetEventIndices() const override {
        return {GetAnalyticsEventName(), EnumName(challenge->Type), Concat(challenge->ChallengeId)};
    }
    Value GetDefaultValue() const override { return SaturatedInt(challenge->Progress); }
    bool TrackMarketing() const override { return true; }
};

}

// While a session exists, a second call does nothing, so the event handlers aren't registered
// twice.
void ChallengesService::Init() {
    if (_session) return;
    _session = Make<Session>();
    Service<DiskBasedCache> cache;
    // The cached manifest is used whatever its age, because the server's answer will replace the
    // whole list.
    if (auto cachedManifest = cache->Get<Ref<DailyPointsManifestResponse>>(AvailableChallengesKey())) {
        LoadAvailable(*cachedManifest);
    }
    // A cached list whose refill time has passed belongs to an earlier period. It is skipped, and
    // IsLoaded() stays false until the server has answered.
    if (auto cachedChallenges = cache->Get<Ref<ChallengesGetResponse>>(AssignedChallengesKey());
        cachedChallenges && cachedChallenges->NextRefill > Now()) {
        LoadAssigned(*cachedChallenges);
        ChallengesUpdatedEvent::Raise();
    }
    // Both calls need the session made above: the first stores its connections there, and the
    // second captures it for the answer.
    SubscribeToEvents();
    RefreshAllChallengesFromServer();
}

// ---- The lists ----

static ChallengesService::Challenges FilterChallenges(
    ChallengesService::Challenges challenges, const auto& matches) {
    // `challenges` is a copy of the session's list, so erasing here leaves that list whole. The
    // models themselves are shared with it.
    std::erase_if(challenges, [&](auto& challenge) { return !matches(*challenge->Dto); });
    return challenges;
}

ChallengesService::Challenges ChallengesService::GetAvailableByType(ChallengeType type) const {
    return _session
        ? FilterChallenges(_session->availableChallenges, [&](auto& dto) { return dto.Type == type; })
        : Challenges();
}

ChallengesService::Challenges ChallengesService::GetActiveByType(ChallengeType type) const {
    return _session
        ? FilterChallenges(_session->assignedChallenges, [&](auto& dto) { return dto.Type == type; })
        : Challenges();
}

// Goes through the assigned list and not through `ids`, so an unknown id is left out and a
// repeated id doesn't give a challenge twice.
ChallengesService::Challenges ChallengesService::GetActiveById(const std::vector<Text>& ids) const {
    auto challenges = _session ? FilterChallenges(_session->assignedChallenges,
                                     [&](auto& dto) { return std::ranges::count(ids, dto.Id) > 0; })
                               : Challenges();
    // CompareTo isn't a strict weak order, so this sorts by insertion instead of calling std::sort.
    for (auto next = challenges.begin(); next != challenges.end(); ++next) {
        // The challenges before `next` are already placed. This finds the first of them that
        // `next` must precede and moves `next` there, shifting the rest by one: with 1, 3 placed
        // and 2 next, it finds 3 and gives 1, 2, 3. If there is none, find_if returns `next` and
        // the rotation changes nothing.
        std::rotate(std::find_if(challenges.begin(), next,
                        [&](auto& placed) { return (*next)->CompareTo(*placed) < 0; }),
            next, next + 1);
    }
    return challenges;
}

// Makes new models instead of updating the old ones, so a model that a caller kept from before is
// no longer the one in the list. No event is raised here; RefreshAllChallengesFromServer goes on
// to load the assigned challenges, and that raises it.
void ChallengesService::LoadAvailable(const DailyPointsManifestResponse& manifest) {
    _session->availableChallenges.clear();
    for (auto& dto : manifest.Challenges) _session->availableChallenges.push_back(Make<ChallengeModel>(dto));
}

// Replaces the assigned list and sets the timer to the earliest coming change. Say it is 10:00,
// the refill is at 24:00, and three challenges end at 9:00 without extensions, at 9:30 with one
// extension, and at 15:00. The first is dropped, the second is kept but doesn't count for the
// timer, and the refresh runs one second after 15:00.
void ChallengesService::LoadAssigned(const ChallengesGetResponse& answer) {
    const DateTime now = Now();
    // A refill time that has passed must not set the timer. The wait would be a second at most,
    // and each answer with the same time would lead to another request.
    DateTime nextRefresh = answer.NextRefill > now ? answer.NextRefill : DateTime::Max();
    _session->assignedChallenges.clear();
    for (auto& dto : answer.Challenges) {
        // A challenge without an expiration never ends, so it doesn't shorten the wait either.
        const DateTime end = dto->Expiration.value_or(DateTime::Max());
        const bool canBeExtended = dto->Extensions > 0;
        // An ended challenge stays in the list while it has extensions left, so that it can still
        // be extended.
        if (end <= now && !canBeExtended) continue;
        _session->assignedChallenges.push_back(Make<ChallengeModel>(dto));
        if (end > now) nextRefresh = std::min(nextRefresh, end);
    }
    _session->nextRefill = answer.NextRefill;
    _session->isLoaded = true;
    // The old timer is stopped before the return below. Otherwise it would keep running with a
    // time from the previous list.
    _session->refreshTimer.Dispose();
    if (nextRefresh == DateTime::Max()) return;
    // One second is added, because the server might otherwise still be in the old day.
    _session->refreshTimer =
        TickerTimeout((nextRefresh - now).TotalSeconds() + 1, [this] { RefreshAssignedChallenges(); });
}

// ---- Asking the server ----

void ChallengesService::RefreshAllChallengesFromServer(Done done) {
    // The assigned challenges are requested after this answer even if it is a failure. So `done`
    // gets the result of the second request, and a failed manifest shows up only in the log.
    Requests()->SendNetworkRequest(Api::GetPointChests(),
        [this, session = Weak<Session>(_session), done = std::move(done)](const auto& answer) mutable {
            if (!session) return;
            if (answer->IsSuccess && answer->Data) {
                Service<DiskBasedCache>()->Set(AvailableChallengesKey(), answer->Data);
                LoadAvailable(*answer->Data);
            } else {
                Log()
                    .WithDimension("error_message", answer->Error ? answer->Error->Message : Text())
                    .Warn("RequestManifest");
            }
            RefreshAssignedChallenges(std::move(done));
        });
}

// Listing, extending and buying progress all answer with the whole assigned list, so they share
// this handler and each of them also brings the list up to date.
Function<void(Ref<ResponseOf<ChallengesGetResponse>>)> ChallengesService::MakeChallengesHandler(
    const char* requestName, Done done) {
    return [this, session = Weak<Session>(_session), requestName, done = std::move(done)](
               const Ref<ResponseOf<ChallengesGetResponse>>& answer) {
        if (!session) return;
        std::vector<Text> ids;
        // Remembered for the handlers in SubscribeToEvents, which load again after a long pause or
        // when the connection is healthy again. The old list is kept on failure.
        session->hasLastLoadFailed = !answer->IsSuccess || !answer->Data;
        if (session->hasLastLoadFailed) {
            Log()
                .WithDimension("error_message", answer->Error ? answer->Error->Message : Text())
                .Warn(requestName);
        } else {
            Service<DiskBasedCache>()->Set(AssignedChallengesKey(), answer->Data);
            LoadAssigned(*answer->Data);
            for (auto& dto : answer->Data->Challenges) ids.push_back(dto->Id);
        }
        // Raised after a failure too, then without ids. `done` comes last, so the caller already
        // finds the new list in place.
        ChallengesUpdatedEvent::Raise(ids);
        done(HarbixResponse<>(answer));
    };
}

void ChallengesService::RefreshAssignedChallenges(Done done) {
    // Without a session there is nowhere to put the answer, so the caller gets an error at once
    // and no request is sent.
    if (!_session) {
        Log().Warn("RefreshAssignedChallenges() ERROR: Not Initialized");
        return done(HarbixDataState::ERROR);
    }
    Requests()->SendNetworkRequest(
        Api::ListChallenges(), MakeChallengesHandler("RefreshDailyPointChest", std::move(done)));
}

void ChallengesService::ExtendChallenge(const Text& id, Done done) {
    Requests()->SendNetworkRequest(
        Api::ExtendChallenge(id), MakeChallengesHandler("ExtendChallenge", std::move(done)));
}

void ChallengesService::PurchaseProgress(
    const Text& id, Ref<PurchaseItemModel> cost, Ref<PurchaseChallengeProgressRequest> request, Done done) {
    Requests()->SendNetworkRequest(Api::BuyChallengeProgress(std::move(request), id),
        MakeChallengesHandler("PurchaseProgress", [cost, done = std::move(done)](auto result) {
            // The cost is taken from the local inventory only when the server has accepted the
            // purchase. By then the handler has already loaded the new progress.
            if (result.IsSuccess()) DomainEvents::Raise(LocalInventoryEvent{.Debits = cost->Debits});
            done(result);
        }));
}

// ---- Collecting ----

ChallengesService::Rewards ChallengesService::ToRewards(
    const std::vector<Ref<ChallengeInventoryAdjustmentsDto>>& granted) {
    // A line without box ids becomes one reward with the full quantity, and a line with ids
    // becomes one reward of quantity 1 for each id, in reverse order. So 50 of one commodity and
    // two boxes with the ids a and b give three rewards: the 50, then b, then a.
    Rewards rewards;
    for (auto& grant : granted) {
        if (!grant->Adjustments) continue;
        auto& instances = grant->Adjustments->CommodityInstanceIds;
        for (auto& line : grant->Adjustments->Adjustments) {
            // Tags name the line's own boxes. Without them, all boxes of this kind belong to the line.
            const bool hasOwnIds = !instances.Empty() && !line->Tags.empty();
            auto ids = hasOwnIds ? line->Tags : instances.Get(line->CommodityKey);
            if (ids.empty()) {
                rewards.push_back(Make<HarbixRewardModel>(line->CommodityKey, line->Quantity));
            } else if (std::ssize(ids) != line->Quantity) {
                // The ids decide, not the quantity: with a quantity of 3 and two ids, this logs
                // the error and two rewards are made.
                Log::Error("ChallengeModule - Incorrect quantity and hash count");
            }
            std::ranges::reverse(ids);
            for (auto& id : ids) {
                rewards.emplace_back(Make<HarbixRewardModel>(line->CommodityKey, 1))->PrizeBoxId = id;
            }
        }
    }
    return rewards;
}

// Shows what the rewards have led to: a completed tile, a new level, or a feature that is now unlocked.
static void ShowConsequences(ChallengesService::Rewards rewards, Answer<> done) {
    // Only the first reward of the category "Tiles" is completed, even if there are more.
    auto tile = std::ranges::find(rewards, "Tiles", [](auto& reward) { return reward->CategoryKey; });
    if (tile != rewards.end()) Service<IMetagameObjectService>()->Complete((*tile)->CommodityKey, nullptr);
    Service<ILevelUpService>()->ShowLevelup([rewards, done = std::move(done)](LevelUpResult) mutable {
        Service<ILevelUpService> levels;
        // any_of stops at the first lock that TryQueueFeatureUnlock accepts, so at most one
        // feature is queued here. `done` then waits until PostFeature has answered.
        const bool unlocksFeature = std::ranges::any_of(rewards, [&](auto& reward) {
            return reward->CategoryKey == "Locks" && levels->TryQueueFeatureUnlock(reward->CommodityKey);
        });
        if (!unlocksFeature) return done();
        levels->PostFeature([done = std::move(done)](bool) { done(); });
    });
}

// The parameters are taken by value, because the routine can be suspended at co_await long after
// its caller has returned.
Routine ChallengesService::ShowGrantedRewards(
    Function<bool()> mayOpen, Text id, Rewards rewards, HarbixResponse<> result, Done done) {
    if (!mayOpen()) {
        OnPostponed.Raise(id);
        // This also waits if there are no rewards, because the caller may collect the next ones when it gets
        // its answer.
        co_await Until(std::move(mayOpen));
    }
    // The caller gets `result`, the outcome of the grant, and not the outcome of this refresh. A
    // failed refresh therefore doesn't make collected rewards look like a failure.
    Answer<> refreshAndAnswer = [this, session = Weak<Session>(_session), result,
                                    done = std::move(done)]() mutable {
        if (session) RefreshAssignedChallenges([result, done = std::move(done)](auto) { done(result); });
    };
    // Failed requests come here too, as they have no rewards. They skip the signals and the prize
    // boxes, but still refresh and answer.
    if (rewards.empty()) co_return refreshAndAnswer();
    OnClaiming.Raise();
    Service<IPrizeBoxService>()->Show(PrizeBoxPlace::CHALLENGE, rewards,
        [this, session = Weak<Session>(_session), id, rewards, refresh = std::move(refreshAndAnswer)](
            HarbixResponse<> showResult) mutable {
            // Raised whether or not the boxes could be shown, so that a listener of OnClaiming
            // also hears of the end. Only a successful show leads to the level-up; both ways end
            // in the refresh.
            if (session) OnClaimed.Raise(id);
            if (showResult.IsSuccess()) return ShowConsequences(rewards, std::move(refresh));
            refresh();
        });
}

template <class R>
Function<void(Ref<ResponseOf<R>>)> ChallengesService::MakeGrantHandler(Text id, Done done) {
    // The open check is made together with the request, and ShowGrantedRewards asks it when the
    // answer is there.
    return [this, session = Weak<Session>(_session), mayOpen = MakeOpenCheck(), id = std::move(id),
               done = std::move(done)](const Ref<ResponseOf<R>>& answer) mutable {
        if (!session) return;
        // Asking too early is an expected refusal. It is tested before the general failure, so
        // that it is logged as information and not as a warning.
        if (LexaroErrors::Challenges::NotReadyForDismissal.Is(answer->Error)) {
            Log().Info("OnAcknowledgedProgress() Too Early");
        } else if (!answer->IsSuccess) {
            Log().Warn("OnAcknowledgedProgress() Request Failed");
        }
        auto rewards = answer->IsSuccess && answer->Data
            ? ToRewards(answer->Data->ChallengeInventoryAdjustments)
            : Rewards();
        session->routines.Start(ShowGrantedRewards(
            std::move(mayOpen), id, std::move(rewards), HarbixResponse<>(answer), std::move(done)));
    };
}

void ChallengesService::AcknowledgedProgress(const Text& id, std::optional<int> upTo, Done done) {
    auto handler = MakeGrantHandler<ChallengeAcknowledgedResponse>(id, std::move(done));
    Requests()->SendNetworkRequest(
        upTo ? Api::AcknowledgeChallengeUpTo(id, *upTo) : Api::AcknowledgeChallenge(id), std::move(handler));
}

// AcknowledgedProgress answers when its rewards have been shown and the list is refreshed, so the
// dismissal is sent only after that and shows its own rewards separately. If the first step fails,
// the challenge isn't dismissed and `done` gets that failure.
void ChallengesService::AcknowledgeAndDismiss(const Text& id, Done done) {
    AcknowledgedProgress(
        id, std::nullopt, [this, id, done = std::move(done)](HarbixResponse<> result) mutable {
            if (result.IsSuccess()) {
                Dismiss(id, Dismissal::Plain, std::move(done));
            } else {
                done(result);
            }
        });
}

void ChallengesService::Dismiss(const Text& id, Dismissal dismissal, Done done) {
    auto handler = MakeGrantHandler<ChallengeDismissResponse>(id, std::move(done));
    // The three routes have the same signature, so a pointer picks one and the request below is
    // written once.
    const auto* route = &Api::DismissChallenge;
    if (dismissal == Dismissal::ToInbox) {
        route = &Api::DismissChallengeToInbox;
    } else if (dismissal == Dismissal::ViaAd) {
        route = &Api::DismissChallengeForVideo;
    }
    Requests()->SendNetworkRequest((*route)(id), std::move(handler));
}

// ---- Events ----

void ChallengesService::SubscribeToEvents() {
    // The handlers use _session without a check, so their connections are stored in the session
    // itself.
    auto& connections = _session->connections;
    connections += DomainEvents::RegisterDomainEventHandler<ChallengeUpdatedDomainEvent>(
        [this](auto& event) { OnChallengeUpdated(event); });
    connections += DomainEvents::RegisterDomainEventHandler<ChallengesAssignedDomainEvent>(
        [this](auto&) { RefreshAssignedChallenges(); });
    connections += DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>(
        [this](auto&) { RefreshAssignedChallenges(); });
    connections += DomainEvents::RegisterDomainEventHandler<ServerDateMovedEvent>(
        [this](auto&) { RefreshAssignedChallenges(); });
    connections += DomainEvents::RegisterDomainEventHandler<LevelUpEvent>(
        [this](auto&) { RefreshAllChallengesFromServer(); });
    connections +=
        DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { OnLocksChanged(); });
    connections += DomainEvents::RegisterDomainEventHandler<ChallengeUpdatedLocalEvent>([this](auto& event) {
        // any_of stops at the first challenge that takes the event. If none does, no update is
        // raised.
        const bool isApplied = std::ranges::any_of(
            _session->assignedChallenges, [&](auto& challenge) { return challenge->ApplyLocalEvent(event); });
        if (isApplied) ChallengesUpdatedEvent::Raise(std::vector{event.ChallengeId});
    });
    connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        // An unknown refill time counts as infinitely far away, so then only a failed load makes
        // the list stale.
        const bool isStale =
            _session->hasLastLoadFailed || _session->nextRefill.value_or(DateTime::Max()) < Now();
        if (!event.IsPaused && event.IsPausedForLongTime && isStale) RefreshAllChallengesFromServer();
    });
    connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
        // Progress that was applied only on this device also counts as unconfirmed, so a healthy
        // connection leads to a fresh load that replaces it with the server's state.
        const bool isUnconfirmed = _session->hasLastLoadFailed ||
            std::ranges::any_of(
                _session->assignedChallenges, [](auto& challenge) { return challenge->UpdatedLocally; });
        if (event.Status == NetworkHealthStatus::CONNECTED_HEALTHY && isUnconfirmed) {
            RefreshAllChallengesFromServer();
        }
    });
}

void ChallengesService::OnChallengeUpdated(const ChallengeUpdatedDomainEvent& event) {
    const Ref<ChallengeDto> dto = event.Challenge;
    if (!dto) return;
    Service<IDataEventService>()->Publish(ChallengeProgressEvent(dto));
    // The result shares its models with the session's list, so Hydrate below updates the challenge
    // there. A challenge that isn't in the list can't be patched, so the whole list is loaded.
    const auto matching = GetActiveById({dto->Id});
    if (matching.empty()) return RefreshAssignedChallenges();
    ChallengeModel& challenge = *matching[0];
    challenge.Hydrate(dto);
    ChallengesUpdatedEvent::Raise(std::vector{dto->Id});
    // The player collects the rewards of these challenges with a tap.
    if (challenge.IsChest() || dto->Type == ChallengeType::SOCIAL_INVITE) return;
    // The milestone goes first: if the challenge is complete as well, this event only acknowledges
    // it. The limit is the progress just taken over from the event. A challenge with a
    // RedeemedDate isn't dismissed a second time.
    if (event.MilestoneAchieved) {
        AcknowledgedProgress(dto->Id, challenge.Progress);
    } else if (dto->IsComplete() && !dto->RedeemedDate) {
        Dismiss(dto->Id, Dismissal::Plain);
    }
}

void ChallengesService::OnLocksChanged() {
    std::vector<Text> changed;
    for (auto* list : {&_session->assignedChallenges, &_session->availableChallenges}) {
        for (auto& challenge : *list) {
            if (challenge->CheckAllLockTypes()) changed.push_back(challenge->Id());
        }
    }
    // One event names all the changed challenges. None is raised if the lock that changed has
    // nothing to do with them.
    if (!changed.empty()) ChallengesUpdatedEvent::Raise(changed);
}

}
