/*
 * Holds the player's own profile and answers requests for those of others. Init empties the queue
 * of unsent changes and connects the handlers that keep _self in step with server answers and
 * events. LoadSelf then runs in a fixed order: account, profile, inventory, and last the routine
 * that keeps the inventory current. Profiles are obtained through _cache, and HydrateSelf copies
 * the player's own into _self. Answers that arrive after the service has gone or lost _hasInit are
 * dropped.
 */
#include "metagame/progression/profile_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/server_clock.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/records/costs.h"
#include "metagame/progression/profile_cache.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_events.h"
#include "platform/services/inventory_service.h"
#include "platform/services/user_service.h"
#include "rules/play/stats_events.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/contacts.h"

namespace Lexaro {

// The type_identity_t keeps the handler out of template deduction, so a lambda can convert to the
// Function and the caller must name the event type.
template <class E>
static Connection On(std::type_identity_t<Function<void(const E&)>> handler) {
    return DomainEvents::RegisterDomainEventHandler<E>(std::move(handler));
}

void LexaroProfileService::Init() {
    _cache.Times = Settings::ProfileExpirationTimes();
    _cache.DeleteOldProfiles();
    _changesToSend.clear();  // requests sent during a restart of the client are never answered
    _hasInit = true;

    // The cache reports other players' profiles here, too. For the player's own, the waiting edits
    // are repeated in queue order before HydrateSelf takes the profile over, so that of two edits
    // to one field the later wins.
    _connections += _cache.ProfileUpdatedFromServer.Connect([this](const Ref<ProfileDTO>& dto) {
        if (dto->UserId != _self->UserId) return;
        // The server may have sent this profile before it received these changes.
        for (auto& change : _changesToSend) change.edit(*dto);
        HydrateSelf(dto);
    });
    _connections +=
        Service<IDataEventService>()->Subscribe<StatsUpdateEvent>([this](const StatsUpdateEvent& e) {
            if (e.UserId == _self->UserId) _self->IncrementStats(e.StatUpdates);
        });
    // With 12 as the latest state and 10 as the loaded one, a late 11 is ignored, 13 is taken, and
    // 4 is taken as well because it is below 10. Any difference between the two numbers makes
    // KeepInventoryUpToDate fetch again.
    _connections += On<PurseStateReceivedEvent>([this](auto& e) {
        // Answers can arrive in the wrong order, so only a higher number is newer. But after a restart, the
        // server may name a lower number than that of its last inventory.
        if (e.State > _latestServerState || e.State < _loadedServerState) _latestServerState = e.State;
    });
    // The profile contains dates that may have changed, such as the end of the time without adverts.
    _connections += On<ServerDateMovedEvent>([this](auto&) { RefreshSelf(); });
    // ProcessInventoryTransactionResponse and OnRewardsGranted raise this event instead of
    // adjusting counts themselves, so their changes go through ApplyChange, too.
    _connections += On<LocalInventoryEvent>([this](auto& e) { ApplyChange(e); });
    _connections += On<RewardsGrantedDomainEvent>([this](auto& e) { OnRewardsGranted(e); });
    // A match concerns both players. Their profiles are only marked here, without the immediate
    // request that RefreshSelf makes.
    _connections += On<GameCompletedDomainEvent>([this](auto& e) {
        for (int userId : {e.SelfId, e.OpponentId}) SetDirty(userId);
    });
    auto raiseProfileEvent = [this](auto&) { LexaroProfileEvent::Raise(_self); };
    _connections += On<LeveledUpEvent>(raiseProfileEvent);
    _connections += On<PushEnabledEvent>(raiseProfileEvent);
    _connections += On<PushDisabledEvent>(raiseProfileEvent);
    _connections += On<BasePlayerUpdatedEvent>([this](auto& e) {
        if (!e.FromProfile) _cache.HydrateFromPlayer(*e.Player);
    });
    _connections += On<LexaroFavoriteStateChangedEvent>([this](auto& e) {
        EditOtherProfile(e.UserID, [&](ProfileDTO& dto) { dto.IsFavorite = e.IsFavorite; });
    });
    _connections += On<GamesUpdatedEvent>([this](auto& e) {
        for (int opponent : e.Opponents) SetDirty(opponent);
    });
    _connections += On<AddressBookConnectedStatusChangedEvent>([this](auto& e) {
        EditOwnProfile([&](ProfileDTO& dto) {
            if (e.Status == ConnectedStatus::None) {
                dto.IsAddressBookConnected = dto.IsPhoneNumberVerified = false;
            }
            // The |= can set a flag but not clear it: Connected followed by PhoneNumberVerified
            // leaves both true. Only None, above, resets them.
            dto.IsAddressBookConnected |= e.Status == ConnectedStatus::Connected;
            dto.IsPhoneNumberVerified |= e.Status == ConnectedStatus::PhoneNumberVerified;
        });
    });
    _connections += On<FacebookAttachedEvent>([this](auto&) {
        const FacebookInfo info = Service<IFacebookService>()->Info();
        // Without a display name, the id isn't taken over either, so the two fields change
        // together.
        if (!info.DisplayName.Empty()) {
            EditOwnProfile([&](ProfileDTO& dto) {
                dto.DisplayName = info.DisplayName;
                dto.FacebookId = info.Id;
            });
        }
    });
    _connections += On<FacebookDetachedEvent>([this](auto&) {
        EditOwnProfile([](ProfileDTO& dto) {
            dto.DisplayName = dto.Name;
            dto.FacebookId = nullptr;
        });
    });
    // While the list is empty, LoadInventory finds no saved counts and waits for the server
    // instead of answering from them.
    _connections += On<TeardownStartEvent>([this](auto&) {
        if (auto inventory = _inventory->Inventory()) inventory->InventoryItems.Clear();
    });
}

// The dto itself is changed as well: whoever shares it sees the computed level. Hydrate must run
// first, since the level is read back from _self.
void LexaroProfileService::HydrateSelf(Ref<ProfileDTO> dto) {
    _self->Hydrate(dto);
    // The level follows from the experience. The server sends the last level that the player has claimed.
    dto->Level = _self->Level;
    _self->AddFlag(LexaroPlayerFlags::SELF);
}

// The profile must be marked first, or GetProfile could be answered from the cache. No callback is
// needed, because the handler of ProfileUpdatedFromServer takes the result over.
void LexaroProfileService::RefreshSelf() {
    SetDirty(_self->UserId);
    GetProfile(_self->UserId, nullptr);
}

void LexaroProfileService::LoadSelf(Answer<HarbixResponse<>> callback) {
    auto user = Service<UserService>()->User;
    if (!user || user->Id == 0) {
        Log().Error("LexaroProfileService.Init - InvalidAccount");
        return callback(HarbixDataState::ERROR);
    }
    static constexpr const char* TelemetryProcess = "LexaroProfileService.LoadSelf";
    StartTelemetryProcessEvent::Raise(TelemetryProcess, "service");
    // Wrapping the callback ends the telemetry process on failure as well as on success.
    callback = [callback = std::move(callback)](const HarbixResponse<>& response) {
        EndTelemetryProcessEvent::Raise(TelemetryProcess);
        callback(response);
    };
    const int userIdBefore = std::exchange(_self->UserId, user->Id);
    if (userIdBefore != user->Id) _self->Level = 0;  // was the previous player's
    _cache.GetOrCreate(
        user->Id, [self = Weak(this), callback = std::move(callback)](const auto& response) mutable {
            if (!self || !self->_hasInit) return;
            if (!response.IsSuccess()) {
                self->Log().Error("LexaroProfileService.LOADING_PROFILE failed to load profile");
                return callback(HarbixDataState::ERROR);
            }
            self->HydrateSelf(response.Data);
            // The inventory has to come second: CopyCurrencies stores the experience through
            // EditOwnProfile, which does nothing until the profile is loaded.
            self->LoadInventory([self, callback = std::move(callback)](bool loaded) {
                if (!self || !self->_hasInit) return;
                if (!loaded) {
                    self->Log().Error("LexaroProfileService.LOADING_INVENTORY failed to load inventory");
                    return callback(HarbixDataState::ERROR);
                }
                // If LoadInventory answers from saved counts, ApplyInventory hasn't run yet, so
                // the counts must be copied to _self here.
                self->CopyCurrencies();
                LexaroProfileInitEvent::Raise(self->_self);
                // LoadSelf can run more than once, and a second loop beside the first would fetch
                // each inventory twice.
                self->_inventoryRoutine.StopAll();
                self->_inventoryRoutine.Start(self->KeepInventoryUpToDate());
                callback(HarbixDataState::SUCCESS);
            });
        });
}

// Ids up to 2, including zero and negative ones, get an empty model at once and no request. A
// failed answer keeps its state but has null as its data.
void LexaroProfileService::GetProfile(int userId, Answer<ProfileAnswer> callback) {
    constexpr int lastWithoutAccount = 2;  // the tutorial's opponent
    if (userId <= lastWithoutAccount) return callback(ProfileAnswer(Make<LexaroProfileModel>()));
    _cache.GetOrCreate(userId, [callback = std::move(callback)](const auto& response) {
        callback(
            response.ConvertResponseData(response.Data ? Make<LexaroProfileModel>(response.Data) : nullptr));
    });
}

// The answers come in the order of their arrival, not that of userIds. Failures count too, so the
// callback runs once, after the last answer.
void LexaroProfileService::GetProfiles(
    const std::vector<int>& userIds, Answer<std::vector<ProfileAnswer>> callback) {
    // With no ids, no answer would ever complete the count.
    if (userIds.empty()) return callback({});
    struct Gathering {
        std::vector<ProfileAnswer> answers;
        Answer<std::vector<ProfileAnswer>> callback;
    };
    auto gathering = Make<Gathering>();
    gathering->callback = std::move(callback);
    for (int userId : userIds) {
        // The count is copied, because userIds is a reference that may be gone when the answers
        // arrive. The shared gathering lives as long as one of these callbacks does.
        GetProfile(userId, [gathering, count = userIds.size()](const ProfileAnswer& answer) {
            gathering->answers.push_back(answer);
            if (gathering->answers.size() == count) gathering->callback(gathering->answers);
        });
    }
}

}
