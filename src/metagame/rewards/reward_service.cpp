/*
 * Keeps the numbers in the header in step with the player's profile, and lets rewards fly to them.
 * Profile events copy the profile into _header, but not while something is flying or the counters
 * are locked; until then the numbers change by deltas. Once the last flight has ended and nothing
 * locks them, the profile is copied again and corrects them. Sorting layers form a stack, so a
 * layer that was set has to be reverted in turn. PublishHeader passes the changes on to the views.
 */
#include "metagame/rewards/reward_service.h"

#include "app/lobby/api/home_lobby_service.h"
#include "base/culture.h"
#include "base/unicode.h"
#include "engine/sprite.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/rewards/fly_ups.h"
#include "modes/api/masters_service.h"

namespace Lexaro {

using Services = CommonServiceFactory;
using enum RewardFlyUpTarget;

static constexpr const char* RepositoryPath = "globals/prefabs/RewardRepository";

static bool IsInHomeLobby() {
    auto home = Services::GetServiceIfExists<IHomeLobbyService>();
    return home && home->IsEnabled();
}

void RewardService::Init() {
    if (_commodityConfigs.empty()) {
        if (auto repository = Assets::Load<RewardRepository>(RepositoryPath)) {
            _commodityConfigs.assign(repository->Commodities.begin(), repository->Commodities.end());
        } else {
            Log().WithDimension("reward_config", RepositoryPath).Error("Failed to download");
        }
    }
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { TryUpdateHeader(); });
    // The toolbar survives scene changes, so it has to be destroyed explicitly. ResetHeader comes
    // first and ends the flights that are still in the air.
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        ResetHeader();
        if (_toolbar) _toolbar->Destroy();
    });
    UpdateHeader();
}

void RewardService::PublishHeader() {
    // A flight makes the header visible even if nobody has asked for it. The toolbar is created
    // only when the header is both visible and enabled.
    _header->IsVisible = _showCounter > 0 || !_flights.empty();
    if (!_toolbar && _header->IsVisible && _header->IsEnabled) {
        _toolbar = &Assets::Load<Template>("lobby/home2/prefabs/HomeLobbyHeaderToolbar")->Instantiate();
        _toolbar->SurviveSceneChanges();
    }
    _header->RaiseChange();
}

// ---- The counters ----

void RewardService::UpdateHeader() {
    if (_isLocked) return;
    auto& self = *_profile->Self();
    auto& header = *_header;
    header.Level = self.Level;
    header.Xp = self.Xp;
    header.Coins = self.Coins;
    header.Gems = self.Gems;
    header.Trophies = self.Trophies;
    header.Tickets = self.Tickets;
    header.TicketsMax = Service<IHarbixCommodityService>()->TicketCap();
    // Until the service is ready, the counter keeps its last value.
    if (Service<ILexaroMastersService> masters; masters->IsReady()) {
        header.LexaroMasters = masters->CurrentProgress();
    }
    UpdateLevelProgress();
    PublishHeader();
}

void RewardService::UpdateLevelProgress() {
    _header->XpPercent =
        std::min(LexaroPlayerServiceHelper::GetInbetweenXPPercent(_header->Xp, _header->Level), 1.f);
    // The label is cut, not rounded: 0.996 becomes 99 / 100.0 and reads 99%, so 100% appears only
    // when the level is full.
    _header->XpLabel = Culture::Current().FormatNumber(int(_header->XpPercent * 100) / 100.0, "P0");
}

void RewardService::TryUpdateHeader() {
    // The profile may already include a reward that is still flying. Copying it now would raise
    // the counter before the reward arrives, so the header is only published.
    if (_flights.empty() && !_isLocked) {
        UpdateHeader();
    } else {
        PublishHeader();
    }
}

void RewardService::SetLockState(bool locked) {
    _isLocked = locked;
    if (!locked) TryUpdateHeader();
}

Connection RewardService::HoldCounters() {
    // Holds can overlap. With two of them, the first release leaves _holdCount at 1 and the
    // counters locked; the second brings it to 0 and unlocks them.
    ++_holdCount;
    SetLockState(true);
    return Connection([self = Weak(this)] {
        if (self && --self->_holdCount == 0) self->SetLockState(false);
    });
}

// Returns null for a target without a counter. UpdateHeader then only publishes, and CanAfford
// says no.
int* RewardService::FindCounter(RewardFlyUpTarget type) const {
    switch (type) {
        case COINS: return &_header->Coins;
        case GEMS:
        case STORE_GEMS: return &_header->Gems;
        case XP: return &_header->Xp;
        case TROPHIES: return &_header->Trophies;
        case TICKETS:
        case TICKETS_SMALL: return &_header->Tickets;
        case LEXARO_MASTERS: return &_header->LexaroMasters;
        default: return nullptr;
    }
}

void RewardService::UpdateHeader(RewardFlyUpTarget type, int delta) {
    int* counter = FindCounter(type);
    if (counter) *counter += delta;
    if (counter == &_header->Xp) UpdateLevelProgress();
    // With a cap of 5, a gain of 3 on 4 tickets gives 5, and a loss of 3 on 2 gives 0. Without a
    // cap neither limit applies.
    if (counter == &_header->Tickets && _header->TicketsMax) {
        *counter = std::max(0, std::min(*counter, *_header->TicketsMax));
    }
    PublishHeader();
}

void RewardService::UpdateHeader(const Text& commodityKey, int delta) {
    if (auto* commodity = GetCommodityConfig(commodityKey)) UpdateHeader(commodity->Target, delta);
}

bool RewardService::CanAfford(RewardFlyUpTarget type, int amount) const {
    // This asks the number in the header, which can differ from the profile during a flight or a
    // lock.
    const int* counter = FindCounter(type);
    return counter && *counter >= amount;
}

// ---- Where the header is shown ----

void RewardService::SetDisplayLayer(const Text& layer) {
    // The old layer goes onto a stack, so that RevertDisplayLayer can bring it back when popups
    // are nested.
    _previousLayers.push_back(std::exchange(_header->SortingLayer, layer));
    PublishHeader();
}

void RewardService::RevertDisplayLayer() {
    if (_previousLayers.empty()) return;
    _header->SortingLayer = _previousLayers.back();
    _previousLayers.pop_back();
    PublishHeader();
}

void RewardService::EnableHeader(const Text& layer) {
    if (!layer.Empty()) SetDisplayLayer(layer);
    if (IsInHomeLobby()) _header->IsEnabled = true;
    IncrementShow();
}

void RewardService::DisableHeader() {
    if (_showCounter > 0) {
        --_showCounter;
        RevertDisplayLayer();
    }
    // On any other layer, a popup below still needs the header.
    if (GetSortingLayer() == "Default") _header->IsEnabled = false;
    PublishHeader();
}

void RewardService::UpdateHeaderState(bool enabled) {
    if (enabled) {
        if (IsInHomeLobby()) {
            EnableHeader("Popups");
        } else {
            SetDisplayLayer("Popups");
        }
        return;
    }
    // In the home lobby, another popup above or below this one may still need the header.
    const bool mayBeNeeded = IsInHomeLobby() && GetSortingLayer() == "Popups";
    // mayBeNeeded had to be read before this call, which can change the layer. If two popups are
    // open in the home lobby, closing one returns to Popups, and the header isn't reset.
    if (IsInHomeLobby()) DisableHeader();
    if (GetSortingLayer() == "Popups" && !mayBeNeeded) ResetHeader();
}

void RewardService::ToggleLayer(bool value, const Text& layer) {
    // Outside the home lobby a repeated call does nothing, for example switching off a layer that
    // isn't the current one. Otherwise it would change the stack of layers a second time.
    if (!IsInHomeLobby() && value == (GetSortingLayer() == layer)) return;
    if (value) {
        EnableHeader(layer);
    } else {
        DisableHeader();
    }
}

void RewardService::ResetHeader() {
    CancelAll();
    _previousLayers.clear();
    _header->SortingLayer = "Default";
    _header->ClickEnabled = true;
    _header->IsEnabled = false;
    SetShowCounter(1);
}

// ---- Fly-ups ----

void RewardCommodityConfig::Describe(PartFields& f) {
    PART_FIELDS(f, RewardCommodityConfig, CommodityKey, Target, Prefab, Icon, ShowParticles, Color);
}

// Each event of the masters has a currency of its own, but all of them share one fly-up and one counter.
RewardCommodityConfig* RewardService::GetCommodityConfig(const Text& commodityKey) {
    const Text key = IsLexaroMastersCurrency(commodityKey) ? "LexaroMastersCurrency" : commodityKey;
    auto found = std::ranges::find_if(
        _commodityConfigs, [&](auto& kind) { return EqualIgnoreCase(kind.CommodityKey, key); });
    return found == _commodityConfigs.end() ? nullptr : &*found;
}

void RewardService::AddCommodity(
    const Text& commodityKey, RewardFlyUpTarget target, const Ref<AssetConfig>& prefab) {
    if (!prefab) return Log().Warn("FlyUpConfig is null");
    _connections += Service<IAssetService>()->LoadAsset<Template>(
        *prefab, [this, commodityKey, target](const Ref<Template>& view) {
            // Two requests for one key may be loading at once, so the check waits for the asset,
            // and the first to arrive wins.
            if (view && !GetCommodityConfig(commodityKey)) {
                _commodityConfigs.push_back({commodityKey, target, view});
            }
        });
}

// Counts[i] is the amount of CommodityKeys[i], so both lists need the same length and at least one
// entry.
bool RewardConfig::Validate() const {
    const char* fault = nullptr;
    if (CommodityKeys.empty()) {
        fault = "CommodityKeys is invalid ";
    } else if (Counts.empty()) {
        fault = "Counts is invalid ";
    } else if (Counts.size() != CommodityKeys.size()) {
        fault = "CommodityKeys does not match Counts";
    }
    if (fault) Log::Warn(Concat("RewardConfig:Validate - ", fault));
    return !fault;
}

void RewardService::FlyUp(const RewardConfig& config, Ref<Texture> texture) {
    bool areAllFlying = config.Validate();
    for (size_t i = 0; areAllFlying && i < config.Counts.size(); ++i) {
        areAllFlying = LaunchFlyUp(config.CommodityKeys[i], config.Counts[i], config, texture);
    }
    PublishHeader();
    if (areAllFlying) {
        RewardFlyUpEvent::Raise(RewardFlyUpEvent::START);
    } else if (config.Callback) {
        // A caller who waits for the callback can go on at once if the config is invalid or a
        // commodity is unknown.
        config.Callback();
    }
}

bool RewardService::LaunchFlyUp(
    const Text& key, int quantity, const RewardConfig& config, const Ref<Texture>& texture) {
    auto* commodity = GetCommodityConfig(key);
    if (!commodity || !commodity->Prefab) {
        LogInfo().Message("RewardService:FlyUp - commodity is unknown.");
        return false;
    }
    // The list owns the flight. The view's handlers hold it weakly, so they do nothing once it has
    // been ended and released.
    auto flight = _flights.emplace_back(Make<Flight>(commodity->Target, quantity, config.Callback, nullptr));
    flight->view = &RewardFlyupVM::Launch({
        .Kind = *commodity,
        .Texture = texture,
        .Quantity = quantity,
        .Source = config.Source,
        .Delay = config.Delay,
        .UseExtraTime = config.UseExtraTime,
        .Stationary = config.Stationary,
        .OnLanded =
            [this, landingFlight = Weak<Flight>(flight)] {
                if (landingFlight) AddToCounter(*landingFlight);
            },
        .OnEnded =
            [this, endingFlight = Watcher(flight.Held())] {
                // This reference keeps the flight alive after EndFlight has erased it, so that its
                // callback can still be called.
                Ref<Flight> ended(endingFlight.Hold());
                if (!ended) return;
                EndFlight(ended);
                if (ended->callback) ended->callback();
            },
    });
    return true;
}

// The flight is passed by value, because CancelAll passes an element of _flights, and a reference
// to it would dangle after the erase. AddToCounter also runs for a flight that was cancelled in
// the air.
void RewardService::EndFlight(Ref<Flight> flight) {
    std::erase(_flights, flight);
    if (flight->view) flight->view->node->Destroy();
    AddToCounter(*flight);
    if (!_flights.empty()) return;
    RewardFlyUpEvent::Raise(RewardFlyUpEvent::END);
    TryUpdateHeader();
}

// EndFlight erases the flight it gets, which ends the loop. The callbacks of these flights are not
// called.
void RewardService::CancelAll() {
    while (!_flights.empty()) EndFlight(_flights.back());
}

}
