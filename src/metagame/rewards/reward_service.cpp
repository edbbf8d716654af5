#include "metagame/rewards/reward_service.h"

#include "app/lobby/api/home_lobby_service.h"
#include "base/culture.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/rewards/reward_views.h"

namespace Lexaro {

using Services = CommonServiceFactory;
using enum RewardFlyUpTarget;

static bool InHomeLobby() {
    auto home = Services::GetServiceIfExists<IHomeLobbyService>();
    return home && home->IsEnabled();
}

void RewardService::Init() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { TryUpdateHeader(); });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        _locked = false;
        ResetHeader();
    });
    UpdateHeader();
}

void RewardService::Publish() {
    _header->IsVisible = _showCounter > 0 || !_flights.empty();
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
    header.TicketsMax = Services::GetService<IHarbixCommodityService>()->TicketCap();
    header.XpPercent = std::min(self.XpPercent(), 1.f);
    header.XpLabel = Culture::Current().Number(int(header.XpPercent * 100) / 100.0, "P0");
    Publish();
}

void RewardService::TryUpdateHeader() { _flights.empty() && !_locked ? UpdateHeader() : Publish(); }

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
    if (counter == &_header->Tickets && _header->TicketsMax) *counter = std::max(0, std::min(*counter, *_header->TicketsMax));
    Publish();
}

bool RewardService::CanAfford(RewardFlyUpTarget type, int amount) const {
    const int* counter = Counter(type);
    return counter && *counter >= amount;
}

// ---- Where it is seen ----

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
    if (InHomeLobby()) _header->IsEnabled = false;
    if (_showCounter > 0) --_showCounter, RevertDisplayLayer();
    Publish();
}

void RewardService::UpdateHeaderState(bool enabled) {
    if (enabled) return InHomeLobby() ? EnableHeader("Popups") : SetDisplayLayer("Popups");
    if (InHomeLobby()) DisableHeader();
    if (GetSortingLayer() == "Popups") ResetHeader();
}

void RewardService::ToggleLayer(bool value, const Text& layer) {
    if (!InHomeLobby() && value == (GetSortingLayer() == layer)) return;
    value ? EnableHeader(layer) : DisableHeader();
}

void RewardService::ResetHeader() {
    CancelAll();
    _layers.clear();
    _header->SortingLayer = "Default";
    _header->ClickEnabled = true;
    Show(1);
}

// ---- Fly-ups ----

static std::optional<RewardFlyUpTarget> TargetOf(const HarbixCommodityModel& commodity) {
    switch (commodity.Category()) {
    case HarbixCategoryEnum::CURRENCY_COINS: return COINS;
    case HarbixCategoryEnum::CURRENCY_GEMS: return GEMS;
    case HarbixCategoryEnum::CURRENCY_XP: return XP;
    case HarbixCategoryEnum::CURRENCY_PROGRESSIONS: return TROPHIES;
    case HarbixCategoryEnum::TICKETS: return TICKETS;
    case HarbixCategoryEnum::LEXARO_MASTERS: return LEXARO_MASTERS;
    case HarbixCategoryEnum::CHARMS: return CHARMS;
    case HarbixCategoryEnum::THEMED_COINS: return THEMED_COINS;
    default: return std::nullopt;
    }
}

void RewardService::FlyUp(const RewardConfig& config) {
    bool allFly = !config.CommodityKeys.empty() && config.CommodityKeys.size() == config.Counts.size();
    if (!allFly) Log().Warn("RewardConfig:Validate - CommodityKeys does not match Counts");
    for (size_t i = 0; allFly && i < config.Counts.size(); ++i) allFly = Launch(config.CommodityKeys[i], config.Counts[i], config);
    Publish();
    if (allFly) RewardFlyUpEvent::Raise(RewardFlyUpEvent::START);
    else if (config.Callback) config.Callback();
}

bool RewardService::Launch(const Text& key, int quantity, const RewardConfig& config) {
    auto commodity = Services::GetService<IHarbixCommodityService>()->GetCommodity(key, true);
    auto target = commodity ? TargetOf(*commodity) : std::nullopt;
    if (!target) {
        LogInfo().Message("RewardService:FlyUp - commodity is unknown.");
        return false;
    }
    auto flight = _flights.emplace_back(Make<Flight>(*target, quantity, config.Callback, nullptr));
    flight->view = &RewardFlyupVM::Launch({
        .Icon = commodity->GetBestHeaderIcon(1),
        .Quantity = quantity,
        .Target = *target,
        .Source = config.Source,
        .Delay = config.Delay,
        .Stationary = config.Stationary,
        .OnLanded = [this, alive = Weak<Flight>(flight)] {
            if (alive) Land(*alive);
        },
        .OnEnded = [this, alive = std::weak_ptr(flight.Shared())] {
            Ref<Flight> ended = alive.lock();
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
