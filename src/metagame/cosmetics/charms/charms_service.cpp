/*
 * Keeps the player's charms in step with the server and activates them on request. StartIfEnabled
 * loads the manifest and the charms, then a ticker and several events keep both current. Changes
 * of the charms end in OnCharmsUpdated, which refreshes the indicators and reminders and raises
 * CharmsUpdatedEvent. An activation runs from TryActivateCharm through a popup and maybe a video
 * to RequestActivation, and a successful answer comes back through Update. The queries for the
 * player's charms find nothing until the service is ready and while the setting is off.
 */
#include "metagame/api/charms_service.h"

#include "framework/mvvm/of_player.h"
#include "framework/mvvm/server_clock.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/settings.h"
#include "metagame/cosmetics/charms/charm_commands.h"
#include "metagame/cosmetics/charms/charm_controllers.h"
#include "metagame/cosmetics/charms/charm_reminders.h"
#include "metagame/cosmetics/charms/charm_views.h"
#include "metagame/cosmetics/register.h"
#include "metagame/progression/feature_popups.h"
#include "modes/api/duels_service.h"
#include "modes/api/enums/events_lobby.h"
#include "modes/api/gauntlet_models.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/buffs.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/charm_rules.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

namespace {

// The state that belongs to one player, held through OfPlayer. _isReady says that the service has
// been started, not that the charms have arrived.
struct CharmsOfPlayer {
    bool _isReady = false;
    Ref<CharmVariantsManifestResponse> _manifest;
    std::vector<Ref<CharmVariantModel>> _variants;  // only those whose commodities are known
    ICharmsService::Charms _charms;
    std::map<Text, Ref<ActiveCharmUpdaterModel>> _indicators;  // the active charm of each group
    CharmsToastNotificationModule _toasts;
};

class CharmsService final : public BaseService,
                            OfPlayer<CharmsOfPlayer>,
                            public ICharmsService,
                            public Tracked {
public:
    bool IsReadyAndEnabled() const override { return _isReady && IsSwitchedOn(); }
    const std::vector<Ref<CharmVariantModel>>& CharmVariants() const override { return _variants; }
    Ref<CharmVariantModel> GetCharmVariant(const HarbixCommodityModel& token) const override;

    Charms GetActiveCharms() const override { return FindCharms(/*isActive=*/true); }
    Charms GetInactiveCharms() const override { return FindCharms(/*isActive=*/false); }
    Ref<CharmController> FindActiveCharm(const Text& group) const override;

    Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(const Text& group) override;
    Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(LobbyEventId card) override;
    bool HasActiveEventsLobbyCharm() const override;

    void TryActivateCharm(const Ref<CharmController>& charm) override;
    void Update(const std::vector<Ref<UserCharmDto>>& granted, bool justActivated) override;
    void RemoveActive(const Text& variantId) override;

private:
    void Init() override;
    void StartIfEnabled();
    bool IsSwitchedOn() const { return Settings::CharmsEnabled(); }
    Charms FindCharms(bool isActive) const;
    OrderedMap<Text, Text> GroupsByCard() const { return Settings::EventsLobbyRepresentativeCharmMapping(); }

    void RequestManifest();
    void UpdateVariants();
    void RequestUserCharms();
    void OnCharmsUpdated(bool charmActivated);
    void RemoveCharmsIf(Callee<bool(const CharmController&)> matches);

    void OnActivationConfirmed(const Ref<CharmController>& charm, bool withAds);
    void RequestActivation(const Ref<CharmController>& charm, bool withAds);
    void OnActivationAnswer(const CharmController& charm, const ResponseOf<UserCharmsResponse>& answer);

    // Stays outside CharmsOfPlayer, so the keys of scheduled notifications aren't lost with the
    // player's data and the next Update can clear them.
    CharmsLocalNotificationModule _notifications;

    Service<IHarbixCommodityService> _commodities;
    Service<INetworkRequestService> _requests;
    Service<IPopupsService> _popups;
};

}

void CharmsService::Init() {
    // Has to come first: with _isReady still true, StartIfEnabled would return without loading
    // anything.
    ClearPlayerData();
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { StartIfEnabled(); });
    StartIfEnabled();
}

void CharmsService::StartIfEnabled() {
    // Runs again at each update of the settings, so the service can start late. _isReady keeps the
    // handlers below from being connected twice.
    if (_isReady || !IsSwitchedOn()) return;
    _isReady = true;
    AddCharmCommands(_connections);
    _connections += Clock::Instance()->SecondTicker.Connect([this] {
        // RemoveCharmsIf dismisses the toasts about charms, so the new toasts have to follow it.
        auto expiredCharms = GetActiveCharms();
        std::erase_if(expiredCharms, [](auto& charm) { return !charm->IsExpired(); });
        // Expired charms that were never activated go as well, but without a toast, as the list
        // above holds active ones.
        RemoveCharmsIf([](auto& charm) { return charm.IsExpired(); });
        for (auto& charm : expiredCharms) _toasts.ShowExpiredToast(*charm->Model);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ServerDateMovedEvent>([this](auto&) {
        // The ends of the charms have moved, too. So the charms haven't expired, and are requested again.
        _charms.clear();
        RequestUserCharms();
    });
    // A variant that was left out because its commodity wasn't known may find it now.
    _connections += DomainEvents::RegisterDomainEventHandler<CommoditiesUpdatedEvent>(
        [this](auto&) { UpdateVariants(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([this](auto& change) {
        auto isCharm = [this](auto& line) {
            auto commodity = _commodities->GetCommodity(line.CommodityKey, true);
            return commodity && commodity->IsCharms();
        };
        if (std::ranges::any_of(change.Credits, isCharm)) RequestUserCharms();
    });
    RequestManifest();
    RequestUserCharms();
}

// ---- The available charms ----

void CharmsService::RequestManifest() {
    const CacheKey key("Charms.CacheKey", 0);
    // The cached manifest makes the variants available at once. Its version goes along with the
    // request, and if the request fails, the cached one stays in use.
    _manifest = Service<DiskBasedCache>()->Get<Ref<CharmVariantsManifestResponse>>(key);
    UpdateVariants();
    auto request = _manifest ? Api::GetCharmManifestSince(_manifest->Version) : Api::GetCharmManifest();
    _requests->SendNetworkRequest(std::move(request), [self = Weak(this), key](const auto& answer) {
        if (!answer->IsSuccess) {
            return Log::Error("CharmManifestCacheService load failed",
                {{"error_code", answer->Error ? answer->Error->ErrorCode : 0}});
        }
        // An empty list is taken to mean that nothing has changed, so it mustn't replace the
        // manifest.
        const bool isUnchanged = !answer->Data || answer->Data->CharmVariants.empty();
        if (!self || isUnchanged) return;
        self->_manifest = answer->Data;
        Service<DiskBasedCache>()->Set(key, self->_manifest);
        self->UpdateVariants();
    });
}

void CharmsService::UpdateVariants() {
    _variants.clear();
    if (!_manifest) return;
    for (auto& variant : _manifest->CharmVariants) {
        // Variants with an unknown commodity are left out of _variants but stay in the manifest,
        // from which the list is built afresh each time.
        if (auto kind = _commodities->GetCommodity(variant->Buff->Type)) {
            _variants.push_back(Make<CharmVariantModel>(variant, kind));
        }
    }
}

Ref<CharmVariantModel> CharmsService::GetCharmVariant(const HarbixCommodityModel& token) const {
    if (!IsReadyAndEnabled() || _variants.empty()) return nullptr;
    const auto metadata = token.Metadata.As<InboxTokenMetadata>();
    if (!metadata) {
        Log()
            .WithDimension("commodity_key", token.CommodityKey)
            .Warn("Tried to find a charm with an incompatible commodity");
        return nullptr;
    }
    // The redemption value takes precedence, and the fallback is tried if it has no match. An id
    // without a match is logged even if the fallback then succeeds, unless the id is empty.
    for (auto& id : {metadata->RedemptionValueCommodityKey, metadata->FallbackCommodityKey}) {
        auto found = std::ranges::find(_variants, id, [](auto& variant) { return variant->VariantId; });
        if (found != _variants.end()) return *found;
        if (!id.Empty()) {
            Log().WithDimension("charm_variant_id", id).Warn("No variant found with given variant id");
        }
    }
    return nullptr;
}

// ---- The player's charms ----

void CharmsService::RequestUserCharms() {
    _requests->SendNetworkRequest(Api::GetCharms(), [self = Weak(this)](const auto& answer) {
        // The player's data may have been cleared while the request was running. If the service
        // hasn't been started again since, the answer is dropped.
        if (!self || !self->_isReady) return;
        if (!answer->IsSuccess) {
            return self->Log()
                .WithDimension("error", answer->Error ? answer->Error->Message : Text())
                .Error("OnGetCharmsResponse failed");
        }
        // Update adds to the list, so the old charms have to go first or they would be there
        // twice. This waits for a successful answer: after a failure the known charms stay.
        self->_charms.clear();
        self->Update(answer->Data ? answer->Data->UserCharms : std::vector<Ref<UserCharmDto>>(), false);
    });
}

// Merges charms into the list and announces the result once. An active charm whose group already
// has an active one goes into that controller: with one active duels charm, a second one leaves
// the number of charms as it was. Inactive charms are simply appended, so the caller first has to
// remove an entry that a dto replaces.
void CharmsService::Update(const std::vector<Ref<UserCharmDto>>& granted, bool justActivated) {
    const bool isStreamlined = Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    for (auto& dto : granted) {
        const Text& group = dto->CharmVariant->Buff->Group;
        // The streamlined game has no gauntlets or adventures. Charms for these modes are kept for later.
        const bool isForMissingMode =
            group == CharmGroups::UnlimitedGauntlet || group == CharmGroups::UnlimitedAdventureHearts;
        if (isStreamlined && isForMissingMode) continue;
        if (auto active = dto->IsActive ? FindActiveCharm(group) : nullptr) {
            active->Update(*dto, justActivated);
        } else if (auto charm = CharmsFactory::GetCharmController(*dto); charm && !charm->IsExpired()) {
            // Charms of unknown commodities, for which the factory returns null, and charms that
            // have already expired don't get here.
            _charms.push_back(charm);
            if (justActivated) charm->Activated();
        }
    }
    OnCharmsUpdated(justActivated);
}

void CharmsService::RemoveActive(const Text& variantId) {
    RemoveCharmsIf([&](auto& charm) { return charm.Model->IsActive && charm.Model->VariantId == variantId; });
}

void CharmsService::RemoveCharmsIf(Callee<bool(const CharmController&)> matches) {
    const auto removed = std::erase_if(_charms, [&](auto& charm) { return matches(*charm); });
    // The ticker calls this each second. Without the check it would replace the reminders and
    // raise the event each time.
    if (removed > 0) OnCharmsUpdated(false);
}

// The event goes last, so that its handlers find the indicators and reminders up to date. Desktop
// notifications are for inactive charms, toasts for active and inactive ones alike.
void CharmsService::OnCharmsUpdated(bool charmActivated) {
    for (auto& [group, indicator] : _indicators) {
        const auto active = FindActiveCharm(group);
        indicator->CharmModel = active ? active->Model : nullptr;
        indicator->RaiseChange();
    }
    _notifications.Update(GetInactiveCharms());
    _toasts.Update(_charms);
    CharmsUpdatedEvent::Raise(charmActivated);
}

// Returns a new list, so callers may filter it or change _charms while they use it. It's empty if
// the feature is off, even if _charms isn't, and FindActiveCharm then finds nothing either.
ICharmsService::Charms CharmsService::FindCharms(bool isActive) const {
    Charms charms;
    if (IsReadyAndEnabled()) {
        std::ranges::copy_if(_charms, std::back_inserter(charms),
            [&](auto& charm) { return charm->Model->IsActive == isActive; });
    }
    return charms;
}

Ref<CharmController> CharmsService::FindActiveCharm(const Text& group) const {
    const Charms active = GetActiveCharms();
    auto found = std::ranges::find(active, group, [](auto& charm) { return charm->Model->Group; });
    return found == active.end() ? nullptr : *found;
}

// ---- Indicators ----

Ref<ActiveCharmUpdaterModel> CharmsService::GetActiveCharmUpdaterModel(const Text& group) {
    if (!IsReadyAndEnabled()) return nullptr;
    // There is one shared indicator per group, made at the first request. It can be asked for
    // before the charms have arrived, as OnCharmsUpdated fills it in later and raises its change.
    auto& indicator = _indicators[group];
    if (!indicator) indicator = Make<ActiveCharmUpdaterModel>();
    if (auto active = FindActiveCharm(group)) indicator->CharmModel = active->Model;
    return indicator;
}

Ref<ActiveCharmUpdaterModel> CharmsService::GetActiveCharmUpdaterModel(LobbyEventId card) {
    // The setting may give a card by its enum name or by its number, so a card with the value 3 is
    // also found under "3". The first match wins.
    for (auto& [name, group] : GroupsByCard()) {
        if (name == EnumName(card) || name == Concat(int(card))) return GetActiveCharmUpdaterModel(group);
    }
    return nullptr;
}

bool CharmsService::HasActiveEventsLobbyCharm() const {
    return std::ranges::any_of(
        GroupsByCard().Values(), [this](auto& group) { return IsCharmGroupActive(group); });
}

// ---- Activating a charm ----

static FeatureLocks LockOf(const Text& group) {
    if (group == CharmGroups::UnlimitedDuels) return FeatureLocks::DUELS;
    if (group == CharmGroups::UnlimitedGauntlet) return FeatureLocks::GAUNTLET;
    return group == CharmGroups::UnlimitedAdventureHearts ? FeatureLocks::ADVENTURES : FeatureLocks::NONE;
}

// Whether the charm is for a ladder that the player has won. The next one may begin only days later.
static bool IsLadderWon(const Text& group) {
    if (group == CharmGroups::UnlimitedDuels) return Service<IDuelsLeaderboardService>()->IsWon();
    Service<IGauntletService> gauntlets;
    return group == CharmGroups::UnlimitedGauntlet && gauntlets->HasActiveEvent() &&
        gauntlets->CurrentGauntlet()->IsMapComplete();
}

// The activation isn't sent here: the popup's callback goes on with OnActivationConfirmed. The
// order of the checks decides what the player sees, so a locked mode is reported before a conflict
// with an active charm.
void CharmsService::TryActivateCharm(const Ref<CharmController>& charm) {
    const OwnedCharmModel& model = *charm->Model;
    if (!IsReadyAndEnabled()) {
        return LogInfo()
            .WithDimension("charm_id", model.VariantId)
            .Message("Tried to activate charm but the feature is disabled or not initialized");
    }
    if (!std::ranges::count(GetInactiveCharms(), charm)) {
        return Log()
            .WithDimension("charm_id", model.VariantId)
            .Error("Couldn't activate the given charm because it's not owned");
    }
    // An activation of this charm is still waiting for its answer.
    if (model.Loading) return;
    // If the player can't use the charm yet, it would expire unused.
    if (auto locked = LockedFeaturePopupContent::ConfigIfLocked(LockOf(model.Group))) {
        return _popups->OpenPopup(locked);
    }
    // It would expire unused here, too. The ladder's own screen tells when the next one begins.
    if (IsLadderWon(model.Group)) return charm->CallToAction();
    // An active charm of the same group is no obstacle if the two are compatible. Update later
    // merges the new one into its controller.
    if (auto active = FindActiveCharm(model.Group);
        active && !AreCharmsCompatible(*active->Model->CharmVariantDto, *model.CharmVariantDto)) {
        return _popups->OpenPopup(Make<ConflictingCharmPopupConfig>(active));
    }
    // Stays empty if no rewarded video is eligible, and the popup then turns off its video button.
    std::optional<TimeSpan> extension;
    if (Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::CHARMS_EXTENSION)) {
        const auto mapping = Settings::CharmsRewardedVideoExtensionMapping();
        extension = CalculateCharmExtendedDurationWithVideoAd(mapping, *model.CharmVariantDto);
    }
    _popups->OpenPopup(Make<ActivateCharmPopupConfig>(
        charm, extension, [this, charm](bool withAds) { OnActivationConfirmed(charm, withAds); }));
}

void CharmsService::OnActivationConfirmed(const Ref<CharmController>& charm, bool withAds) {
    // Checked before the video, so that the player doesn't watch one for an activation that can't
    // be sent.
    if (!NetworkHealthHelper::IsInternetReachable()) {
        return _popups->OpenPopup(Make<NetworkDisconnectPopupContent::Config>());
    }
    if (!withAds) return RequestActivation(charm, false);
    Service<IAdsService>()->ShowRewardedVideo(
        AdsPlacement::CHARMS_EXTENSION, [self = Weak(this), charm](bool watched) {
            // Without a watched video nothing is requested. Loading hasn't been set yet, so the
            // charm can be tried again.
            if (self && watched) self->RequestActivation(charm, true);
        });
}

void CharmsService::RequestActivation(const Ref<CharmController>& charm, bool withAds) {
    charm->Model->SetLoading(true);
    auto& route = withAds ? Api::ActivateCharmExtended : Api::ActivateCharm;
    // The callback holds the charm by a Ref, because a reload may drop it from _charms before the
    // answer comes.
    _requests->SendNetworkRequest(
        route(charm->Model->ActivationId), [self = Weak(this), charm](const auto& answer) {
            // Comes before the checks and also after a failure. Otherwise the charm would stay in
            // the loading state, and TryActivateCharm would ignore it.
            charm->Model->SetLoading(false);
            if (self && self->_isReady) self->OnActivationAnswer(*charm, *answer);
        });
}

void CharmsService::OnActivationAnswer(
    const CharmController& charm, const ResponseOf<UserCharmsResponse>& answer) {
    if (answer.IsSuccess && answer.Data && !answer.Data->UserCharms.empty()) {
        // Update doesn't remove the inactive entry, so without this the charm would be in both
        // lists. It's found by its ActivationId, because a reload may have replaced the controller
        // in the meantime.
        std::erase_if(_charms, [&](auto& other) {
            return !other->Model->IsActive && other->Model->ActivationId == charm.Model->ActivationId;
        });
        return Update(answer.Data->UserCharms, true);
    }
    if (answer.IsSuccess) {
        Log().Error("OnActivateCharmResponse doesnt have the activated charm in the response");
    } else {
        Log()
            .WithDimension("error", answer.Error ? answer.Error->Message : Text())
            .Error("OnActivateCharmResponse failed");
    }
    // The server can report a conflict that TryActivateCharm didn't see, as the list here may be
    // out of date. If no active charm of the group is known, the charms are requested again
    // instead of opening the popup.
    const bool isConflict = LexaroErrors::Charms::ActivateIncompatibleCharms.Is(answer.Error);
    if (auto active = isConflict ? FindActiveCharm(charm.Model->Group) : nullptr) {
        _popups->OpenPopup(Make<ConflictingCharmPopupConfig>(active));
    } else {
        // The charm may have been activated although the answer was lost.
        RequestUserCharms();
    }
}

void RegisterCharmsService() {
    CommonServiceFactory::Register<ICharmsService, CharmsService>();
}

}
