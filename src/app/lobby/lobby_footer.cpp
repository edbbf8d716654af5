/*
 * Draws the lobby's row of tabs, reports the taps on them and turns a tap into a navigation. A tap
 * doesn't select a tab by itself: it asks the navigation service or raises a deep link, and the
 * row is laid out again when the tab published by LobbyScene changes. Counts, badges and settings
 * arrive as domain events. A hint from the footer's configuration can highlight a tab, show a
 * bubble over it and replace its destination, until the hint is followed or its tab is reached.
 */
#include "app/lobby/lobby_footer.h"

#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/api/records/settings.h"
#include "app/lobby/lobby_scene.h"
#include "app/lobby/tooltips/bubble.h"
#include "base/member_table.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/collections_service.h"
#include "modes/api/events_lobby_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

static constexpr float SelectedShare = 0.33f, OtherShare = 0.1675f, SlideSeconds = 0.2f;

// Indexed by FooterTab.
static constexpr struct TabInfo {
    NavigationViews view;
    std::string_view screenCategory, analyticsObject;
    TopLevelRoute pipRoute = TopLevelRoute::UNKNOWN;  // of the feature that counts the number on the tab
} TabInfos[] = {
    {NavigationViews::LOBBY_HOME, "", ""},
    {NavigationViews::LOBBY_STORE, "store", HomeLobbyAnalyticsCommands::STORE_TAB, TopLevelRoute::GEM_STORE},
    {NavigationViews::LOBBY_TILES, "vanity", "", TopLevelRoute::TILES_LOBBY},
    {NavigationViews::LOBBY_HOME, "home", HomeLobbyAnalyticsCommands::HOME_TAB},
    {NavigationViews::LOBBY_ARENA, "arena", HomeLobbyAnalyticsCommands::ARENA_TAB},
    {NavigationViews::LOBBY_SOCIAL, "social", ""},
    {NavigationViews::LOBBY_EVENTS, "events", HomeLobbyAnalyticsCommands::EVENTS_TAB},
    {NavigationViews::LOBBY_GAME_ROOMS, "game rooms", "", TopLevelRoute::GAMEROOMS},
};
// The table is read by the enum's value, so a new FooterTab needs a row at the same position. The
// check catches a wrong number of rows, but not a wrong order.
static_assert(std::size(TabInfos) == CountMembersFrom<FooterTab::NOTHING>());
// A value outside the enum gets row 0, which leads home, has no analytics name and counts nothing.
static const TabInfo& InfoOf(FooterTab tab) {
    return TabInfos[EnumDefined(tab) ? int(tab) : 0];
}

// The view that a tab leads to. Friends, and sometimes albums, are not panels of the lobby but pages of their
// own.
static NavigationViews ViewOf(FooterTab tab) {
    using enum NavigationViews;
    // The table's own view for these tabs is still used for badges, which are looked up with
    // InfoOf and not with this function.
    if (tab == FooterTab::SOCIAL) return POPUP_FRIENDS_PAGE;
    if (tab == FooterTab::BOARDS) return Service<ICollectionsService>()->GetLobbyNavigationView();
    return InfoOf(tab).view;
}

// ---- A tab ----

void LobbyFooterTabVM::Describe(PartFields& f) {
    PART_FIELDS(f, LobbyFooterTabVM, PanelId, _inactiveTextColor, _colors);
}

void LobbyFooterTabVM::Fields(ObservableBinder& binder) {
    binder.Field("_badgeEnabled", IsBadged);
    binder.Field("_highlightEnabled", IsHighlighted);
    SCREEN_FIELDS(binder, _count, _currentColor, _footerTextColor);
}

void LobbyFooterTabVM::OnStarted() {
    // The call is virtual, so that the events tab can combine the amount with its own badge
    // instead of showing it directly.
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyFooterCounterChangeEvent>([this](auto& e) {
        if (e.footerTab == PanelId) OnCounterChange(e.amount);
    });
    // The count may have changed while the program was paused, so it is read again on return.
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (!e.IsPaused) UpdateCountValue();
    });
    // The handler picks index 0 or 1, so both colours are needed. With fewer, the tab leaves
    // _currentColor alone and doesn't listen for selections.
    if (_colors.size() >= 2) {
        _currentColor.Set(_colors[1]);
        _connections += DomainEvents::RegisterDomainEventHandler<OnLobbyFooterSelect>(
            [this](auto& e) { _currentColor.Set(_colors[e.Tab == PanelId ? 0 : 1]); });
    }
    UpdateCountValue();
}

void LobbyFooterTabVM::UpdateCountValue() {
    auto route = InfoOf(PanelId).pipRoute;
    // Tabs whose row names no route keep the count that the events brought.
    if (route != TopLevelRoute::UNKNOWN) _count.Set(Service<IHomeLobbyService>()->GetPipCount(route));
}

void EventsLobbyFooterTabVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _charmInUse);
    LobbyFooterTabVM::Fields(binder);
}

void EventsLobbyFooterTabVM::OnStarted() {
    // The EVENTS row has no route, so the base class sets no count for it. The first count comes
    // from the call at the end.
    LobbyFooterTabVM::OnStarted();
    _connections += DomainEvents::RegisterDomainEventHandler<EventsLobbyChangedEvent>(
        [this](auto&) { ShowCharmAndCount(); });
    ShowCharmAndCount();
}

void EventsLobbyFooterTabVM::OnCounterChange(int amount) {
    _pendingRewards = amount;
    ShowCharmAndCount();
}

void EventsLobbyFooterTabVM::ShowCharmAndCount() {
    _charmInUse.Set(Service<IEventsLobbyService>()->HasActiveCharm());
    // An amount of 3 shows 3. An amount of 0 shows 1 with a pending badge and 0 without one.
    _count.Set(_pendingRewards > 0 ? _pendingRewards : Service<IEventsLobbyService>()->HasPendingBadge());
}

// ---- The row ----

void LobbyFooterVM::Describe(PartFields& f) {
    PART_FIELDS(f, LobbyFooterVM, Tabs, TabsColors, _backing, _hintBubble);
}

void LobbyFooterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _currentTab, _tooltipTab, _tooltipMessage, _onTabClick, _useEventsLobbyNewTab,
        _gameRoomsFeatureActive, _lastButtonFeatureLock);
}

Text LobbyFooterVM::GetAssetContext() const {
    return "LobbyFooter";
}

void LobbyFooterVM::OnStarted() {
    _onTabClick.Set({this, &LobbyFooterVM::OnFooterTabClick});
    // This must come before the first layout, which shares the row among the active tabs. A hidden
    // tab stays in Tabs, so that the positions still match TabsColors.
    for (auto& tab : Tabs) {
        if (tab->PanelId == FooterTab::EVENTS && !Service<IEventsLobbyService>()->FeatureEnabled()) {
            tab->node->SetActive(false);
        }
    }
    UpdateConfigSettings();
    // The value is looked up by name in a parent node, so it must stay among the fields that
    // LobbyScene exposes.
    _shownTab = Observer(node->GetInParents<LobbyScene>(), "_currentTab");
    _shownTab.Bind<FooterTab>([this](FooterTab tab) { OnNavigationUpdated(tab); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LobbyFooterConfigEvent>([this](auto&) { LoadConfig(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { UpdateConfigSettings(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyBadgeEvent>([this](auto&) {
        for (auto& tab : Tabs) {
            tab->IsBadged.Set(Service<LobbyBadgeService>()->GetBadges(InfoOf(tab->PanelId).view) > 0);
        }
    });
}

void LobbyFooterVM::OnDestroyed() {
    _connections.Clear();
    // The service may no longer exist at this point, so its absence is accepted.
    if (auto assets = CommonServiceFactory::GetServiceIfExists<IAssetService>()) {
        assets->UnloadAssetBundleCacheContext(GetAssetContext());
    }
}

void LobbyFooterVM::OnNavigationUpdated(FooterTab tab) {
    // The scene can report the tab that is already selected. Then neither the click delay nor the
    // slide starts anew.
    if (tab == _currentTab) return;
    // The delay of 0.25 seconds outlasts the 0.2 seconds in which the tabs slide, so no tap lands
    // on a moving row.
    _nextValidClick = Frame::Now() + NEXT_CLICK_DELAY;
    _currentTab.Set(tab);
    RenderFooterTabs();
}

bool LobbyFooterVM::CanNavigate() const {
    Service<IPopupsService> popups;
    return !popups->IsPopupOpen() && !popups->IsLoadingAnyPopup() &&
        !Service<ITriggerService>()->IsFtueBlockingNavigation();
}

void LobbyFooterVM::OnFooterTabClick(FooterTab tab) {
    if (!CanNavigate() || Frame::Now() < _nextValidClick) return;
    _nextValidClick = Frame::Now() + NEXT_CLICK_DELAY;
    FooterTab previousTab = _currentTab;
    auto& facts = InfoOf(tab);
    auto tabView = std::ranges::find_if(Tabs, [&](auto& each) { return each->PanelId == tab; });
    int pipCount = tabView == Tabs.end() ? 0 : (*tabView)->PipAmount();
    // Raised for a tap on the selected tab too. The second value tells listeners about that case.
    DomainEvents::Raise(OnLobbyFooterSelect{
        tab, tab == previousTab, pipCount, _navigation->Current()->View, InfoOf(previousTab).screenCategory});
    if (tab != previousTab && !facts.analyticsObject.empty()) {
        HomeLobbyAnalyticsCommands::OnButtonInteraction(
            facts.analyticsObject, HomeLobbyAnalyticsCommands::FOOTER, pipCount > 0);
    }
    // A tab with a hint leads where the hint says.
    const bool hasHint = tab != previousTab && _hint && _hint->PanelID == tab;
    // The hint is taken out before navigating, because RenderFooterTabs also uses up a hint whose
    // tab becomes current, and would report the same one a second time.
    auto followedHint = hasHint ? std::exchange(_hint, nullptr) : nullptr;
    // A hint without a link only draws attention to its tab, so the tab's usual destination
    // applies.
    if (!followedHint || followedHint->DeepLinkPath.Empty()) {
        _navigation->Navigate(ViewOf(tab));
    } else {
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(followedHint->DeepLinkPath)});
    }
    if (!followedHint) return;
    _hints->HandleAction(followedHint);
    LoadConfig();
}

void LobbyFooterVM::UpdateConfigSettings() {
    bool hasRooms = Service<IGameRoomsService>()->IsConfigEnabled();
    // Set before LoadConfig runs, which passes over game rooms while this is false.
    _gameRoomsFeatureActive.Set(hasRooms);
    // The player is in a place that has just been switched off. Going home takes the path of a
    // tap, with the same checks, delay and events.
    if (!hasRooms && _currentTab == FooterTab::GAME_ROOMS) OnFooterTabClick(FooterTab::HOME);
    LoadConfig();
    _useEventsLobbyNewTab.Set(Settings::FooterEventsLobbyTabNewIcon());
    // Notifies whatever is bound to the tab although its value is the same, since the settings
    // around it may have changed.
    _currentTab.RaiseChange();
}

void LobbyFooterVM::LoadConfig() {
    using enum FeatureAccessPointLocation;
    _hint = _hints->GetConfig();
    // The footer's last place goes to the first of these features that belongs in the footer. The server can
    // set other places than these.
    constexpr std::pair<FeatureLocks, FeatureAccessPointLocation> features[] = {
        {FeatureLocks::META, FOOTER}, {FeatureLocks::GAME_ROOMS, HEADER}, {FeatureLocks::SOCIAL, NONE}};
    FeatureLocks lastFeature = FeatureLocks::NONE;
    // Without values from the server, META is in the footer and wins at once. If the server moves
    // META to the header and GAME_ROOMS to the footer, game rooms win, provided they are active.
    // If it only moves META away, the result is NONE, because the other two have other places by
    // default.
    for (auto [feature, defaultPlace] : features) {
        if (Settings::FeatureAccessPoint.Or(defaultPlace, EnumName(feature)) != FOOTER) continue;
        if (feature == FeatureLocks::GAME_ROOMS && !_gameRoomsFeatureActive) continue;
        lastFeature = feature;
        break;
    }
    _lastButtonFeatureLock.Set(lastFeature);
    RenderFooterTabs();
}

void LobbyFooterVM::RenderFooterTabs() {
    // Reaching the hint's tab uses the hint up, however the player got there. This must precede
    // the loop, which would otherwise still treat the hint as open.
    if (_hint && _hint->PanelID == _currentTab) _hints->HandleAction(std::exchange(_hint, nullptr));
    for (auto& tab : Tabs) {
        const bool selected = tab->PanelId == _currentTab;
        // An opened tab needs no badge. It stays off until a LobbyBadgeEvent counts again.
        if (selected) tab->IsBadged.Set(false);
        tab->ShowName(selected || Settings::ActiveUnselectedFooterText());
        tab->IsHighlighted.Set(_hint && _hint->PanelID == tab->PanelId && _hint->Highlight);
    }
    // Away from home a tab can still be highlighted, but the bubble has no tab to point at.
    bool showsHint = _hint && _currentTab == FooterTab::HOME;
    if (showsHint) _tooltipMessage.Set({_hint->Message, _hint->Message});
    _tooltipTab.Set(showsHint ? _hint->PanelID : FooterTab::NOTHING);
    LayOutTabs();
}

// The tabs move when one is selected, and when the window becomes wide or narrow.
void LobbyFooterVM::OnTick() {
    auto tab = std::ranges::find(Tabs, _tooltipTab.Value(), [](auto& tab) { return tab->PanelId; });
    if (!_hintBubble || tab == Tabs.end()) return;
    // Read anew in each frame, so that the bubble follows a tab that is still sliding.
    const auto place = (*tab)->Rect()->WorldRect();
    _hintBubble->PointAt({place.Center().x, place.Max().y}, Bubble::Side::Above);
}

void LobbyFooterVM::LayOutTabs() {
    auto slideTo = [](Node& node, float left, float right) -> Tweener& {
        // A tab that was just tapped goes on growing back to its size.
        return node.GetOrAdd<Tweener>()
            .Tween(SlideSeconds)
            .SetEquation(EquationEnum::CubicEaseOut)
            .To(TweenType::MoveAnchorMinX, left)
            .To(TweenType::MoveAnchorMaxX, right);
    };
    auto widthOf = [&](auto& tab) {
        if (!tab->node->ActiveSelf()) return 0.f;
        return tab->PanelId == _currentTab ? SelectedShare : OtherShare;
    };
    // The shares of five tabs make 1. Fewer tabs are widened to fill the row.
    float x = 0, totalWidth = 0;
    // Five visible tabs, one of them selected, make 0.33 + 4 * 0.1675 = 1. Four make 0.8325, so
    // the selected one gets about 0.396 of the row and each other about 0.201. If five are visible
    // and none is selected, each gets 0.2 and the backing stays where it was.
    for (auto& tab : Tabs) totalWidth += widthOf(tab);
    for (size_t i = 0; i < Tabs.size(); ++i) {
        // Skipping hidden tabs also means that nothing is divided by a total of zero when no tab
        // is visible.
        if (!Tabs[i]->node->ActiveSelf()) continue;
        bool selected = Tabs[i]->PanelId == _currentTab;
        const float left = x;
        x += widthOf(Tabs[i]) / totalWidth;
        slideTo(*Tabs[i]->node, left, x);
        // The index counts hidden tabs too, so TabsColors needs an entry for each of Tabs; at()
        // throws if one is missing. The backing gets the same edges and time as its tab, which
        // keeps the two together.
        if (selected && _backing) slideTo(*_backing, left, x).ImageColorTo(TabsColors.at(i));
    }
}

}
