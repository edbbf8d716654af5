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

static bool InHomeLobby() {
    auto home = Services::GetServiceIfExists<IHomeLobbyService>();
    return home && home->IsEnabled();
}

void RewardService::Init() {
    if (_kinds.empty()) {
        if (auto repository = Assets::Load<RewardRepository>(RepositoryPath)) {
            _kinds.assign(repository->Commodities.begin(), repository->Commodities.end());
        } else {
            Log().WithDimension("reward_config", RepositoryPath).Error("Failed to download");
        }
    }
    _connections.Clear();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { TryUpdateHeader(); });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        ResetHeader();
        if (_toolbar) _toolbar->Destroy();
    });
    UpdateHeader();
}

void RewardService::Publish() {
    _header->IsVisible = _showCounter > 0 || !_flights.empty();
    if (!_toolbar && _header->IsVisible && _header->IsEnabled) {
        _toolbar = &Assets::Load<Template>("lobby/home2/prefabs/HomeLobbyHeaderToolbar")->Instantiate();
        _toolbar->SurviveSceneChanges();
    }
    _header->RaiseChange();
}

// ---- The counters ----

void RewardService::UpdateHeader() {
    if (_locked) return;
    auto& self = *_profile->Self();
    auto& header = *_header;
    header.Level = self.Level;
    header.Xp = self.Xp;
    header.Coins = self.Coins;
    header.Gems = self.Gems;
    header.Trophies = self.Trophies;
    header.Tickets = self.Tickets;
    header.TicketsMax = Service<IHarbixCommodityService>()->TicketCap();
    if (Service<ILexaroMastersService> masters; masters->IsReady()) {
        header.LexaroMasters = masters->CurrentProgress();
    }
    ReckonProgress();
    Publish();
}

void RewardService::ReckonProgress() {
    _header->XpPercent =
        std::min(LexaroPlayerServiceHelper::GetInbetweenXPPercent(_header->Xp, _header->Level), 1.f);
    _header->XpLabel = Culture::Current().Number(int(_header->XpPercent * 100) / 100.0, "P0");
}

void RewardService::TryUpdateHeader() {
    if (_flights.empty() && !_locked) {
        UpdateHeader();
    } else {
        Publish();
    }
}

void RewardService::SetLockState(bool locked) {
    _locked = locked;
    if (!locked) TryUpdateHeader();
}

int* RewardService::Counter(RewardFlyUpTarget type) const {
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
    int* counter = Counter(type);
    if (counter) *counter += delta;
    if (counter == &_header->Xp) ReckonProgress();
    if (counter == &_header->Tickets && _header->TicketsMax) {
        *counter = std::max(0, std::min(*counter, *_header->TicketsMax));
    }
    Publish();
}

void RewardService::UpdateHeader(const Text& commodityKey, int delta) {
    if (auto* kind = GetCommodityConfig(commodityKey)) UpdateHeader(kind->Target, delta);
}

bool RewardService::CanAfford(RewardFlyUpTarget type, int amount) const {
    const int* counter = Counter(type);
    return counter && *counter >= amount;
}

// ---- Where the header is shown ----

void RewardService::SetDisplayLayer(const Text& layer) {
    _layers.push_back(std::exchange(_header->SortingLayer, layer));
    Publish();
}

void RewardService::RevertDisplayLayer() {
    if (_layers.empty()) return;
    _header->SortingLayer = _layers.back();
    _layers.pop_back();
    Publish();
}

void RewardService::EnableHeader(const Text& layer) {
    if (!layer.Empty()) SetDisplayLayer(layer);
    if (InHomeLobby()) _header->IsEnabled = true;
    IncrementShow();
}

void RewardService::DisableHeader() {
    if (_showCounter > 0) {
        --_showCounter;
        RevertDisplayLayer();
    }
    // On any other layer, a popup below still needs the header.
    if (GetSortingLayer() == "Default") _header->IsEnabled = false;
    Publish();
}

void RewardService::UpdateHeaderState(bool enabled) {
    if (enabled) {
        if (InHomeLobby()) {
            EnableHeader("Popups");
        } else {
            SetDisplayLayer("Popups");
        }
        return;
    }
    // In the home lobby, another popup above or below this one may still need the header.
    const bool isPassedOn = InHomeLobby() && GetSortingLayer() == "Popups";
    if (InHomeLobby()) DisableHeader();
    if (GetSortingLayer() == "Popups" && !isPassedOn) ResetHeader();
}

void RewardService::ToggleLayer(bool value, const Text& layer) {
    if (!InHomeLobby() && value == (GetSortingLayer() == layer)) return;
    if (value) {
        EnableHeader(layer);
    } else {
        DisableHeader();
    }
}

void RewardService::ResetHeader() {
    CancelAll();
    _layers.clear();
    _header->SortingLayer = "Default";
    _header->ClickEnabled = true;
    _header->IsEnabled = false;
    Show(1);
}

// ---- Fly-ups ----

void RewardCommodityConfig::Describe(PartFields& f) {
    PART_FIELDS(f, RewardCommodityConfig, CommodityKey, Target, Prefab, Icon, ShowParticles, Color);
}

// Each event of the masters has a currency of its own, but all of them share one fly-up and one counter.
RewardCommodityConfig* RewardService::GetCommodityConfig(const Text& commodityKey) {
    const Text key = IsLexaroMastersCurrency(commodityKey) ? "LexaroMastersCurrency" : commodityKey;
    auto found =
        std::ranges::find_if(_kinds, [&](auto& kind) { return EqualIgnoreCase(kind.CommodityKey, key); });
    return found == _kinds.end() ? nullptr : &*found;
}

void RewardService::AddCommodity(
    const Text& commodityKey, RewardFlyUpTarget target, const Ref<AssetConfig>& prefab) {
    if (!prefab) return Log().Warn("FlyUpConfig is null");
    _connections += Service<IAssetService>()->LoadAsset<Template>(
        *prefab, [this, commodityKey, target](const Ref<Template>& view) {
            if (view && !GetCommodityConfig(commodityKey)) _kinds.push_back({commodityKey, target, view});
        });
}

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
    bool allFly = config.Validate();
    for (size_t i = 0; allFly && i < config.Counts.size(); ++i) {
        allFly = Launch(config.CommodityKeys[i], config.Counts[i], config, texture);
    }
    Publish();
    if (allFly) {
        RewardFlyUpEvent::Raise(RewardFlyUpEvent::START);
    } else if (config.Callback) {
        config.Callback();
    }
}

bool RewardService::Launch(
    const Text& key, int quantity, const RewardConfig& config, const Ref<Texture>& texture) {
    auto* kind = GetCommodityConfig(key);
    if (!kind || !kind->Prefab) {
        LogInfo().Message("RewardService:FlyUp - commodity is unknown.");
        return false;
    }
    auto flight = _flights.emplace_back(Make<Flight>(kind->Target, quantity, config.Callback, nullptr));
    flight->view = &RewardFlyupVM::Launch({
        .Kind = *kind,
        .Texture = texture,
        .Quantity = quantity,
        .Source = config.Source,
        .Delay = config.Delay,
        .UseExtraTime = config.UseExtraTime,
        .Stationary = config.Stationary,
        .OnLanded =
            [this, alive = Weak<Flight>(flight)] {
                if (alive) Land(*alive);
            },
        .OnEnded =
            [this, alive = Watcher(flight.Held())] {
                Ref<Flight> ended(alive.Hold());
                if (!ended) return;
                End(ended);
                if (ended->callback) ended->callback();
            },
    });
    return true;
}

void RewardService::End(Ref<Flight> flight) {
    std::erase(_flights, flight);
    if (flight->view) flight->view->node->Destroy();
    Land(*flight);
    if (!_flights.empty()) return;
    RewardFlyUpEvent::Raise(RewardFlyUpEvent::END);
    TryUpdateHeader();
}

void RewardService::CancelAll() {
    while (!_flights.empty()) End(_flights.back());
}

}
