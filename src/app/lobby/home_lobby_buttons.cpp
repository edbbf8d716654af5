/*
 * Turns settings into rows of button models, handles their presses and fills the views of the
 * buttons. A row's constructor filters and converts its entries once, and GetButtons pairs each
 * model with the controller for the views. A press goes from a view's OnClick to the controller's
 * ButtonPressed, which reports it and then opens a deep link. The footer row adds a selected tab,
 * which follows navigation, and a highlighted one, which follows promotions. The controllers write
 * to the shared models, and the views copy the models' state in OnModelUpdate.
 */
#include "app/lobby/home_lobby_buttons.h"

#include "app/api/triggers.h"
#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/api/lobby_events.h"
#include "engine/node.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/records/settings.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/contacts.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

using Button = HomeLobbyButtonConfiguration;
const RecordType Button::record = RecordType::Of<Button>("HomeLobbyButtonConfiguration",
    {RECORD_FIELDS(Button, TopLevelRoute = 1, TopLevelRouteData = 2, AssetBundle = 3, Prefab = 4, Image = 5,
        Image_Selected = 6, Text = 7, FeatureLock = 8, GameObjectName = 9, AnalyticsInteractionObject = 10)});

RECORD(HomeLobbyButtonConfig, HomeLobbyButtons = 1);

// Settings may give an enumerator by number or by name. Numbers are tried first and cast as they
// are, without a check that such an enumerator exists. A text that is no number goes to ParseEnum.
template <NamedEnum E>
static std::optional<E> ParseNameOrNumber(const Text& text) {
    if (auto number = ParseNumber<int>(text)) return E(*number);
    return ParseEnum<E>(text);
}

static Ref<HomeLobbyButtonModel> MakeButtonModel(const Button& entry, int index) {
    auto makeAsset = [&](const Text& name) {
        // An empty name means that the entry has no such asset. It gives null, which OnModelUpdate
        // uses to fall back from the selected image to the normal one.
        return name.Empty() ? nullptr : Make<AssetConfig>(name, entry.AssetBundle);
    };
    auto model = Make<HomeLobbyButtonModel>();
    model->TopLevelRoute = entry.TopLevelRoute;
    model->TopLevelRouteData = entry.TopLevelRouteData;
    model->Prefab = makeAsset(entry.Prefab);
    model->Image = makeAsset(entry.Image);
    model->Image_Selected = makeAsset(entry.Image_Selected);
    model->Text = entry.Text;
    model->Index = index;
    // A lock that can't be parsed counts as NONE, so a wrong entry still yields a button.
    model->FeatureLocks = ParseNameOrNumber<FeatureLocks>(entry.FeatureLock).value_or(FeatureLocks::NONE);
    // The default name is made from the model's route, so the route has to be set before this
    // line.
    model->GameObjectName = entry.GameObjectName.OrIfEmpty("BTN_" + model->TopLevelRouteString());
    model->AnalyticsInteractionObject = entry.AnalyticsInteractionObject;
    return model;
}

// ---- Rows ----

// Whether the button would lead anywhere. Events and game rooms can be switched off.
static bool IsSwitchedOn(TopLevelRoute route) {
    if (route == TopLevelRoute::EVENTS_LOBBY) return Settings::EventsLobbyFeatureEnabled();
    if (route == TopLevelRoute::GAMEROOMS) return Service<IGameRoomsService>()->IsConfigEnabled();
    return true;
}

HomeLobbyButtonsController::HomeLobbyButtonsController(const Text& row, Text flowName, Text screenSection)
    : _flowName(std::move(flowName)), _screenSection(std::move(screenSection)) {
    // Without a setting for this row the controller still works, but has no buttons.
    if (auto config = Settings::HomeLobbyButtons(row)) {
        for (auto& entry : config->HomeLobbyButtons) {
            // The switches are read once, while the row is built. If one changes later, the row
            // keeps its buttons until a new controller is made.
            if (!entry || !IsSwitchedOn(entry->TopLevelRoute)) continue;
            // The index counts the buttons that are kept, not the entries in the setting. If the
            // second of three entries is switched off, the third gets index 1. So an index is also
            // the button's position in _buttons.
            _buttons.push_back(MakeButtonModel(*entry, int(_buttons.size())));
        }
    }
    // The counters aren't stored in the models. RaiseChange makes the views update, and they then
    // ask GetLobbyPipCounter for the present number.
    auto refreshButtons = [this](auto&) {
        for (auto& button : _buttons) button->RaiseChange();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyFooterCounterChangeEvent>(refreshButtons);
    _connections += DomainEvents::RegisterDomainEventHandler<HomeLobbyPipCardsLoadedEvent>(refreshButtons);
    _connections += DomainEvents::RegisterDomainEventHandler<FetchNewAndReturnedFriendsEvent>(
        [this, refreshButtons](auto& e) {
            // Stored before the refresh, because the views read it through GetLobbyPipCounter
            // while they update.
            _newFriends = e.NewAndReturnedFriendsNumber;
            refreshButtons(e);
        });
}

std::vector<HomeLobbyButton> HomeLobbyButtonsController::GetButtons() {
    std::vector<HomeLobbyButton> pairs;
    for (auto& button : _buttons) {
        pairs.push_back(PairOf<HomeLobbyButtonModel, IHomeLobbyButtonsController>(button, this));
    }
    return pairs;
}

void HomeLobbyButtonsController::ButtonPressed(const HomeLobbyButtonModel& model) {
    // Reported before the link is opened, so the press is recorded ahead of whatever the link
    // causes. Index starts at 0, so the first button of a row ends its section in "_0".
    _lobby->AnalyticsModule().PublishButtonPressedEvent(
        model.AnalyticsInteractionObject, _flowName, Concat(_screenSection, '_', model.Index));
    Service<IDeepLinkService> links;
    // Right after the start, the link would wait, and then close what the player opens meanwhile.
    links->SetPaused(false);
    links->GenerateDeepLink(model.TopLevelRoute, model.TopLevelRouteData);
}

// The friends page adds new and returned friends to the social lobby's own count: 2 friends and 3
// pips give 5. Other buttons with route data show 0, because the counters are kept by route alone
// and the number would belong to the whole route, not to the page.
int HomeLobbyButtonsController::GetLobbyPipCounter(const HomeLobbyButtonModel& model) const {
    if (model.TopLevelRouteData == "POPUP_FRIENDS_PAGE") {
        return _newFriends + _lobby->GetPipCount(TopLevelRoute::SOCIAL_LOBBY);
    }
    return model.TopLevelRouteData.Empty() ? _lobby->GetPipCount(model.TopLevelRoute) : 0;
}

HomeLobbyFooterButtonsController::HomeLobbyFooterButtonsController(
    const Text& row, Text flowName, Text screenSection)
    : HomeLobbyButtonsController(row, std::move(flowName), std::move(screenSection)) {
    auto removeHighlight = [this](auto& e) { TryRemoveHighlight(e.Route->TopLevelRoute); };
    _connections += DomainEvents::RegisterDomainEventHandler<DeepLinkActivatedDomainEvent>(removeHighlight);
    _connections += DomainEvents::RegisterDomainEventHandler<HomeLobbyButtonHighlightEvent>(removeHighlight);
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>(
        [this](auto& e) { HandleDynamicImpression(e); });
    // Selects the home tab before the first navigation event arrives. No view can be connected
    // yet, so the signal raised here reaches nobody; the selection itself stays in the model.
    OnNavigationUpdated(NavigationViews::LOBBY_HOME);
}

// Maps a button's route to the lobby view that counts as its tab. Routes without a case of their
// own, UNKNOWN among them, end at LOBBY_HOME.
static NavigationViews TabViewOf(TopLevelRoute route) {
    using enum TopLevelRoute;
    // Relies on the order of the enumerators: a route placed between SHOP_BUNDLES and
    // SHOP_MORE_OFFERS counts as part of the store.
    const bool isStore = route == GEM_STORE || (route >= SHOP_BUNDLES && route <= SHOP_MORE_OFFERS);
    if (isStore) return NavigationViews::LOBBY_STORE;
    if (route == DAILY_PUZZLE) return NavigationViews::NONE;  // opens a popup
    if (route == GAME_TYPES_LOBBY) return NavigationViews::LOBBY_ARENA;
    if (route == CHALLENGES) return NavigationViews::LOBBY_CHALLENGES;
    if (route == EVENTS_LOBBY) return NavigationViews::LOBBY_EVENTS;
    return route == TILES_LOBBY ? NavigationViews::LOBBY_TILES : NavigationViews::LOBBY_HOME;
}

static Ref<HomeLobbyButtonModel> FindButton(const std::vector<Ref<HomeLobbyButtonModel>>& buttons,
    Callee<bool(const HomeLobbyButtonModel&)> matches) {
    auto found = std::ranges::find_if(buttons, [&](auto& button) { return matches(*button); });
    return found == buttons.end() ? nullptr : *found;
}

void HomeLobbyFooterButtonsController::OnNavigationUpdated(NavigationViews view) {
    // The old tab is released before the search, so at most one tab is selected. If no button
    // leads to the view, none stays selected and no signal is raised.
    if (_selected) _selected->SetSelected(false);
    auto leadsThere = [&](auto& button) {
        // A button matches by its route or by route data that names the view. The second case
        // covers pages that have no route of their own.
        return TabViewOf(button.TopLevelRoute) == view || button.TopLevelRouteData == EnumName(view);
    };
    // TabViewOf returns LOBBY_HOME also for buttons that open a popup. So the real home button is preferred.
    _selected = FindButton(_buttons, [&](auto& button) {
        return leadsThere(button) && button.TopLevelRoute == TopLevelRoute::HOME_LOBBY;
    });
    if (!_selected) _selected = FindButton(_buttons, leadsThere);
    if (!_selected) return;
    _selected->SetSelected(true);
    OnSelectedButtonChanged.Raise(_selected->Index);
}

void HomeLobbyFooterButtonsController::ButtonPressed(const HomeLobbyButtonModel& model) {
    // Pressing the tab of a page that is already open does nothing and reports nothing. Tabs
    // without route data still follow their link when selected. The test compares addresses, so
    // callers must pass the row's own model and not a copy.
    const bool isOpenPage = &model == _selected.Get() && !model.TopLevelRouteData.Empty();
    if (!isOpenPage) HomeLobbyButtonsController::ButtonPressed(model);
}

void HomeLobbyFooterButtonsController::HandleDynamicImpression(const DynamicImpressionEvent& evt) {
    if (evt.GameTrigger != Triggers::HomeLobby2BottomBarNotification) return;
    auto promo = Service<IDynamicEventPromoService>()->GetPromoModelById(evt.FeatureId);
    if (!promo) return;
    // The result is optional. If the path can't be parsed, it equals no button's route, and the
    // search below finds nothing.
    auto route = ParseNameOrNumber<TopLevelRoute>(promo->DeepLinkPath);
    auto promotedButton = FindButton(_buttons, [&](auto& b) {
        return b.TopLevelRoute == route && b.TopLevelRouteData.Str() == promo->DeepLinkParams.Str();
    });
    if (!promotedButton) return;
    // A new promotion takes the highlight over from the previous one. This happens after the
    // checks, so a promotion that matches no button leaves the old highlight alone.
    if (_highlighted) _highlighted->SetHighlighted(false);
    _highlighted = promotedButton;
    promotedButton->SetHighlighted(true);
    BannerNotificationHighlightEvent::Raise(promotedButton->Index);
}

void HomeLobbyFooterButtonsController::TryRemoveHighlight(TopLevelRoute route) {
    if (auto found = FindButton(_buttons, [&](auto& button) { return button.TopLevelRoute == route; })) {
        found->SetHighlighted(false);
    }
}

// ---- Views of the buttons ----

void HomeLobbyFooterButtonVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _text, _featureLocks, _image, _imageSelected, _prefab, _onClick, _selected,
        _isHighlighted, _pipCount, _hasNavigationView, _isBadged, _isOnOffer);
    ViewModel::Fields(binder);
}

void HomeLobbyFooterButtonVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& model = *Model();
    _text.Set({model.Text, ""});
    _featureLocks.Set(model.FeatureLocks);
    _image.Set(model.Image);
    _imageSelected.Set(model.Image_Selected ? model.Image_Selected : model.Image);
    if (_prefab.Value() != model.Prefab) _prefab.Set(model.Prefab);
    _selected.Set(model.Selected);
    _isHighlighted.Set(model.Highlighted);
    _onClick.Set({this, &HomeLobbyFooterButtonVM::OnClick});
    node->name = model.GameObjectName;
    _pipCount.Set(Controller()->GetLobbyPipCounter(model));
    _isOnOffer.Set(TabViewOf(model.TopLevelRoute) == NavigationViews::LOBBY_STORE ||
        TabViewOf(model.TopLevelRoute) == NavigationViews::LOBBY_EVENTS);
    _hasNavigationView.Set(model.TopLevelRoute != TopLevelRoute::UNKNOWN);
    // Comes last because it reads _selected and _pipCount, which are set above.
    ShowBadge();
}

void HomeLobbyFooterButtonVM::OnStarted() {
    _badgeChanges = DomainEvents::RegisterDomainEventHandler<LobbyBadgeEvent>([this](auto&) { ShowBadge(); });
}

void HomeLobbyFooterButtonVM::ShowBadge() {
    // The badge event can arrive before the view has a model. OnModelUpdate calls this method
    // again once there is one.
    if (Model()) {
        // The badge gives way to stronger signs: a selected tab shows none, and neither does a
        // button with a number. With 0 pips and 2 badges it appears; with 1 pip and 2 badges it
        // doesn't.
        _isBadged.Set(!_selected && _pipCount == 0 &&
            Service<LobbyBadgeService>()->GetBadges(TabViewOf(Model()->TopLevelRoute)) > 0);
    }
}

void HomeLobbyFooterButtonVM::OnClick() {
    Controller()->ButtonPressed(*Model());
}

void HomeLobbyHeaderButtonVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _noConnectionEvent, _isOnline);
    HomeLobbyFooterButtonVM::Fields(binder);
}

void HomeLobbyHeaderButtonVM::OnCreated() {
    _networkChanges = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& e) { _isOnline.Set(e.IsReachable()); });
}

void HomeLobbyHeaderButtonVM::OnModelUpdate() {
    HomeLobbyFooterButtonVM::OnModelUpdate();
    // Events tell only of changes, so the present state is read here for a button that has just
    // received its model.
    _isOnline.Set(NetworkHealthHelper::IsInternetReachable());
}

void HomeLobbyHeaderButtonVM::OnClick() {
    auto feature = Model()->FeatureLocks;
    // The decision rests on the feature lock from the settings, not on the route. A button that
    // should open offline needs the lock PROFILE or STORE.
    if (_isOnline || feature == FeatureLocks::PROFILE || feature == FeatureLocks::STORE) {
        HomeLobbyFooterButtonVM::OnClick();
    } else {
        _noConnectionEvent.Raise();
        NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup();
    }
}

}
