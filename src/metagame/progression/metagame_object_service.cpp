/*
 * Joins the server's list of metagame objects with the player's progress, and has the server
 * confirm what the client believes was reached. The manifest comes from disk or the server into
 * _manifest, and from there, together with the user records, into a player's inventory. Eval then
 * looks for completed tasks. Objects ahead of the server queue up for SendWaitingChecks, while
 * Complete asks for the completion of a single object. Both answers return through UpdateInventory
 * and SaveUserInventoryCache, which stores the new state and raises the update event.
 */
#include "metagame/progression/metagame_object_service.h"

#include "app/startup/api/auth_service.h"
#include "app/startup/api/records/client_storage.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/metagame_analytics.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/vanity_service.h"
#include "metagame/progression/packaged_manifests.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

using enum MetagameObjectStatus;

static constexpr double CoolDownSeconds = 5;

static CacheKey OwnObjectsKey() {
    return {"MetagameObjectService.SelfMetagameInventoryCache", 1};
}

static void ReportStatus(const UserMetagameObjectDto& user) {
    Service<IDataEventService>()->Publish(StateChangedEvent(user));
}

static void AddOnce(std::vector<Text>& keys, const Text& key) {
    if (std::ranges::count(keys, key) == 0) keys.push_back(key);
}

// Raises one event for all changed objects.
static void NotifyObjectsUpdated(const std::vector<Text>& changed) {
    std::vector<Text> keys;
    for (auto& key : changed) AddOnce(keys, key);
    if (!keys.empty()) MetagameObjectsUpdatedEvent::Raise(keys);
}

MetagameObjectService::MetagameObjectService() {
    AddConsoleCommands();
    _lasting += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([this](auto&) { ClearCache(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>(
        [this](auto&) { OwnInventory().Clear(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) { Eval(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>(
        [this](auto&) { SendWaitingChecks(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>([this](auto&) {
        // The manifest contains the objects' names in the player's language.
        if (!_manifest.Empty()) RefreshInventory();
    });
}

MetagameObjectInventory& MetagameObjectService::OwnInventory() const {
    return *_profile->Self()->MetagameInventory;
}

void MetagameObjectService::ClearCache() {
    OwnInventory().Clear();
    ClearPlayerData();
}

// ---- The manifest ----

void MetagameObjectService::ApplyManifest(const ManifestResponse& manifest) {
    for (auto& dto : manifest.Objects) {
        // Starts from the value so far, so a partial manifest with older dates can't move it back.
        // The next UpdateManifest sends it as lastModified.
        _lastModified = std::max(_lastModified, dto->DateModified);
        _manifest.Set(dto->Key, dto);
    }
}

// Must run before ApplyManifest, because it empties _manifest. With A and B known and a whole
// manifest of A and C, B is left in missing and turned off in the player's inventory, and
// ApplyManifest then fills _manifest with A and C.
void MetagameObjectService::DropMissing(const ManifestResponse& wholeManifest) {
    auto missing = std::exchange(_manifest, {});
    for (auto& dto : wholeManifest.Objects) missing.Remove(dto->Key);
    for (auto& [key, dto] : missing) {
        const auto object = OwnInventory().TryGetMetagameObject(key);
        if (!object) continue;
        // The old dto may be shared with other holders of the same Ref, so Active changes on a
        // copy.
        object->Dto = Make<MetagameObjectDto>(*dto);
        object->Dto->Active = false;
    }
}

// With a list on disk the callback runs before this returns, and the server is asked for changes
// afterwards. Without one the callback has to wait for the server, hence the high priority.
void MetagameObjectService::LoadRootManifest(Answer<bool> callback) {
    auto savedManifest = _cache->Get<Ref<ManifestResponse>>(RootManifestKey());
    if (!savedManifest) return UpdateManifest(std::move(callback), NetworkRequestPriority::High);
    ApplyManifest(*savedManifest);
    callback(true);
    UpdateManifest(nullptr, NetworkRequestPriority::Background);
}

void MetagameObjectService::UpdateManifest(Answer<bool> callback, NetworkRequestPriority priority) {
    auto request = Api::GetMetagame().At(priority);
    const bool wantsAll = _lastModified == DateTime::Min();
    if (!wantsAll) {
        request.Params.Set("lastModified", _lastModified.Format("yyyy-MM-dd HH:mm:ss") + "Z");
    }
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request),
        [self = Weak(this), wantsAll, callback = std::move(callback)](const auto& answer) {
            if (self && answer->IsSuccess && answer->Data && !answer->Data->Objects.empty()) {
                if (wantsAll) self->DropMissing(*answer->Data);
                self->ApplyManifest(*answer->Data);
                // The answer may contain only the changed objects, so the file is written from the
                // merged _manifest.
                auto fullManifest = Make<ManifestResponse>();
                fullManifest->Objects = self->_manifest.Values();
                self->_cache->Set(RootManifestKey(), fullManifest);

                std::vector<Text> keys;
                for (auto& dto : answer->Data->Objects) keys.push_back(dto->Key);
                // Without the player's Dto the inventory is left alone. LoadUserInventory applies
                // the whole _manifest later.
                if (self->_profile->Self()->Dto) {
                    self->UpdateInventory(self->OwnInventory(), {});
                    NotifyObjectsUpdated(keys);
                }
            }
            callback(answer->IsSuccess);
        });
}

void MetagameObjectService::ManifestByRoot(std::vector<int> rootIds, Answer<Ref<ManifestResponse>> callback) {
    auto request = Make<ManifestRequest>();
    request->RootIds = std::move(rootIds);
    auto onAnswer = [callback = std::move(callback)](
                        const auto& answer) { callback(answer->IsSuccess ? answer->Data : nullptr); };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetMetagameByRoots(request), std::move(onAnswer));
}

void MetagameObjectService::RefreshInventory() {
    _lastModified = DateTime::Min();  // requests the whole manifest
    UpdateManifest(
        [self = Weak(this)](bool) {
            if (!self) return;
            // Runs even if the manifest request failed, with the list known so far. The empty user
            // list adds no user records, so this only brings the manifest's data into the objects,
            // then saves and evaluates them.
            self->LoadUserInventory(*self->_profile->Self(), {});
            Service<IVanityService>()->LoadPlayerInventory();
        },
        NetworkRequestPriority::High);
}

// ---- A player's objects ----

void MetagameObjectService::UpdateInventory(
    MetagameObjectInventory& inventory, const UserDtos& userDtos) const {
    // Goes through the whole manifest each time, so an inventory that was just cleared gets the
    // manifest's objects back.
    for (auto& [key, dto] : _manifest) inventory.UpsertMetagameObjectDto(dto);
    for (auto& user : userDtos) inventory.UpsertUserMetagameObjectDto(user);
}

void MetagameObjectService::LoadUserInventory(LexaroProfileModel& profile, const UserDtos& userDtos) {
    UpdateInventory(*profile.MetagameInventory, userDtos);
    // Other players' inventories are only filled. Saving and evaluating apply to the player's own
    // profile, recognised by its address.
    if (&profile != _profile->Self().Get()) return;
    SaveUserInventoryCache();
    Eval();
}

bool MetagameObjectService::LoadUserInventoryCache() {
    auto savedInventory = _cache->Get<Ref<UserMetagameInventory>>(OwnObjectsKey());
    if (!savedInventory || savedInventory->UserMetagameObjectDtos.Empty()) return false;
    UpdateInventory(OwnInventory(), savedInventory->UserMetagameObjectDtos.Values());
    Eval();
    return true;
}

void MetagameObjectService::SaveUserInventoryCache() {
    auto savedBefore = _cache->Get<Ref<UserMetagameInventory>>(OwnObjectsKey());
    auto savedNow = Make<UserMetagameInventory>();
    savedNow->UserMetagameObjectDtos = OwnInventory().GetAndSetUserMetagameObjectDtos();
    _cache->Set(OwnObjectsKey(), savedNow);

    std::vector<Text> changed;
    for (auto& [key, user] : savedNow->UserMetagameObjectDtos) {
        auto old = savedBefore ? savedBefore->UserMetagameObjectDtos.Get(key) : nullptr;
        // An object saved with amount 0 and now at 1 counts as changed, and so does one that
        // wasn't saved before. The first save therefore reports every object in it.
        if (!old || old->Amount != user->Amount || old->Status != user->Status) changed.push_back(key);
    }
    NotifyObjectsUpdated(changed);
}

// ---- Checks and completion by the server ----

void MetagameObjectService::Eval(std::vector<Text> updatedKeys, Answer<std::vector<Text>> callback) {
    const auto available = OwnInventory().GetObjectsAvailableForCompletion();
    std::set<int> evaluated;
    std::vector<Text> aheadKeys;  // keys of objects with progress that the server doesn't know yet
    MetagameObjectsPendingCompletion pending;
    for (auto& [id, child] : available) {
        // Visits the root and the parent before the object itself. Two objects under the same root
        // would bring it up twice, so evaluated lets each id through once. A root or parent that
        // isn't available for completion is skipped.
        for (int objectId : {child->Dto->RootId, child->Dto->ParentId, id}) {
            const bool isNew = evaluated.insert(objectId).second;
            auto object = isNew ? available.Get(objectId) : nullptr;
            if (!object) continue;
            object->CheckForCompletedTasks();
            if (object->Status() == PENDING_COMPLETION) pending.ObjectsPendingCompletion.push_back(object);
            if (object->IsAheadOfServer()) aheadKeys.push_back(object->Dto->Key);
        }
    }
    if (aheadKeys.empty()) {
        // With nothing to ask the server, the callback runs now with no keys. Otherwise it waits
        // in the queue and gets the keys from the server's answer.
        callback({});
    } else {
        for (auto& key : aheadKeys) AddOnce(_keysToCheck, key);
        _checkCallbacks.push_back(std::move(callback));
        SendWaitingChecks();
    }
    updatedKeys.insert(updatedKeys.end(), aheadKeys.begin(), aheadKeys.end());
    if (!pending.ObjectsPendingCompletion.empty()) DomainEvents::Raise(pending);
    for (auto& object : pending.ObjectsPendingCompletion) updatedKeys.push_back(object->Dto->Key);
    NotifyObjectsUpdated(updatedKeys);
}

static bool IsReported(MetagameObjectType type) {
    using enum MetagameObjectType;
    return type == Tile || type == Lock || type == Collection || type == UpgradeableTile ||
        type == UpgradeableCollection;
}

void MetagameObjectService::SendWaitingChecks() {
    // expired() is false while a request still holds its token. Keys added meanwhile wait until
    // the answer's handler calls this method again.
    if (!_runningCheck.expired() || _keysToCheck.empty()) return;
    if (Service<IStartupService>()->State() != StartupState::COMPLETE) return;
    auto request = Make<MetagameInventoryRequest>();
    // Keys and callbacks are taken out of their queues together, so that each callback is answered
    // by the request that contains its keys.
    request->Keys = std::exchange(_keysToCheck, {});
    auto thisCheck = std::make_shared<char>();
    _runningCheck = thisCheck;
    auto onAnswer = [self = Weak(this), thisCheck, callbacks = std::exchange(_checkCallbacks, {})](
                        const auto& answer) {
        // The answer doesn't count if the client has restarted since the request was sent.
        if (!self || self->_runningCheck.lock() != thisCheck) return;
        // This handler still owns the token, so the pointer wouldn't expire by itself before
        // SendWaitingChecks runs below, and the next check would not be sent.
        self->_runningCheck.reset();
        std::vector<Text> keys;
        if (answer->IsSuccess && answer->Data) {
            for (auto& user : answer->Data->UserMetagameObjects) {
                keys.push_back(user->Key);
                auto object = self->OwnInventory().Get(user->Key);
                // Compared before UpdateInventory stores the server's record, after which the
                // difference would be gone.
                const bool hasNewStatus = object && object->UserStatus != user->Status;
                if (hasNewStatus && IsReported(object->Dto->MetagameObjectType)) {
                    ReportStatus(*user);
                }
            }
            self->UpdateInventory(self->OwnInventory(), answer->Data->UserMetagameObjects);
            self->SaveUserInventoryCache();
            NotifyObjectsUpdated(keys);
        }
        // After a failure the list is empty. The keys aren't queued again here, but a later Eval
        // adds them if their objects are still ahead.
        for (auto& callback : callbacks) callback(keys);
        self->SendWaitingChecks();
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::CheckMetagame(request, _profile->Self()->UserId), std::move(onAnswer));
}

void MetagameObjectService::Complete(const Text& key, Answer<bool> callback) {
    auto coolDown = _coolDowns.find(key);
    // The limit itself still counts: a refusal at second 100 blocks calls up to and including
    // second 105.
    const bool isCoolingDown =
        coolDown != _coolDowns.end() && coolDown->second >= Clock::Instance()->ServerTime();
    if (isCoolingDown) {
        Log().WithDimension("key", key).Warn("MetagameObjectService.Complete cooldown for key");
        return callback(false);
    }
    // insert fails if the key is already there, so a second call during a request gets false at
    // once and sends nothing.
    const bool isUnderWay = !_completingKeys.insert(key).second;
    if (isUnderWay) return callback(false);
    auto request = Make<CompleteMetagameObjectRequest>();
    request->Key = key;
    auto onAnswer = [self = Weak(this), key, callback = std::move(callback)](const auto& answer) {
        // After a restart of the client, _completingKeys doesn't contain the key any more.
        const bool isExpected = self && self->_completingKeys.erase(key);
        // A failed request or one without data gives false without starting a cool-down, so the
        // caller may try again at once.
        const bool hasData = isExpected && answer->IsSuccess && answer->Data;
        callback(hasData && self->OnCompleted(key, *answer->Data));
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::CompleteMetagameObject(request), std::move(onAnswer));
}

void MetagameObjectService::EquipMetagameObject(
    Ref<EquipMetagameObjectRequest> request, Answer<bool> callback) {
    auto onAnswer = [callback = std::move(callback)](
                        const Ref<Response>& answer) { callback(answer->IsSuccess); };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::EquipMetagameObject(request), std::move(onAnswer));
}

bool MetagameObjectService::OnCompleted(const Text& key, const CompleteMetagameObjectResponse& response) {
    auto user = response.UserMetagameObjectDto;
    // Any other status means that the server refused. Nothing is stored or paid, and Complete
    // turns the key away until the cool-down is over.
    if (!user || (user->Status != COMPLETED && user->Status != OWNED)) {
        _coolDowns[key] = Clock::Instance()->ServerTime() + TimeSpan::FromSeconds(CoolDownSeconds);
        return false;
    }
    ReportStatus(*user);
    UpdateInventory(OwnInventory(), {user});
    SaveUserInventoryCache();
    if (response.InventoryAdjustmentDto) {
        LocalInventoryEvent rewards;
        for (auto& line : response.InventoryAdjustmentDto->Adjustments) {
            rewards.Credits.push_back({line->CommodityKey, line->Quantity});
        }
        DomainEvents::Raise(rewards);
    }
    // The key goes into Eval's update event even if nothing else has changed. The evaluation can
    // also find further objects whose tasks are now complete.
    Eval({key});
    return true;
}

}
