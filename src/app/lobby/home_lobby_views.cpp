/*
 * Holds the views of the home lobby: its main panel, the rows of buttons, the bar of a wide window
 * and the parts that move while a list scrolls. The view models copy settings and service state
 * into observables, and refresh them through events. BelowLobbyBar and LobbyBar work together
 * through PageBelowBarEvent: a page tells when it moves below the bar, and the bar then selects
 * the page's tab. ExposeScrollPositionVM publishes a scroll position that the two binders can turn
 * into movement or fading. RegisterHomeLobbyViews makes the parts known by name.
 */
#include "app/lobby/home_lobby_views.h"

#include "app/api/triggers.h"
#include "app/games/api/game_card.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/api/records/settings.h"
#include "app/lobby/home_lobby_buttons.h"
#include "app/lobby/lobby_panel.h"
#include "education/api/records/settings.h"
#include "engine/canvas.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/startup_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {
namespace {

// The state of the lobby's main panel. Its subscriptions last from OnEnabled to OnDisabled, so a
// hidden panel does no work and catches up when it is shown again.
class HomeLobbyVM : public LobbyPanelVM {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _hasActiveGame, _hasGames, _defaultGameMode, _expressFeatureActive,
            _expressBurstActive, _gameRoomsFeatureActive, _featureButtonToShow, _newCarousel,
            _onNavigateToSelectGameMode, _onNavigateToLeaderboards, _onNavigateToNewGame);
        LobbyPanelVM::Fields(binder);
    }

    // These actions only report the tap. Another part of the same button opens the view.
    void OnCreated() override {
        using namespace HomeLobbyAnalyticsCommands;
        _onNavigateToNewGame.Set([] { OnButtonInteraction(NEW_GAME_BUTTON, CENTER); });
        _onNavigateToLeaderboards.Set([] { OnButtonInteraction(SOCIAL_LEADERBOARD_BUTTON, CENTRAL); });
        _onNavigateToSelectGameMode.Set(OnModeButton);
    }

    void OnEnabled() override {
        Service<IRewardService>()->ResetHeader();
        Service<INavigationService>()->SaveBackNavigationView(NavigationViews::LOBBY_HOME);
        RefreshOnEvents<ConfigSettingsUpdatedEvent, LexaroProfileEvent, LexaroExpressEnabledEvent,
            LexaroExpressSeenEvent, LexaroExpressReceivedEvent>();
        // These two values come from the cards in the event, so Refresh doesn't touch them. Cards
        // that aren't PVP set _hasGames but not _hasActiveGame.
        _whileShown += DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& e) {
            if (e.Context != GameCardContext::LOBBY) return;
            _hasGames.Set(!e.Cards.empty());
            _hasActiveGame.Set(std::ranges::any_of(
                e.Cards, [](auto& card) { return card->Template == GameCardTemplates::PVP; }));
        });
        // Catches up with changes that happened while the panel was disabled and heard no events.
        Refresh();
    }
    void OnDisabled() override { _whileShown.Clear(); }

private:
    // Registers one handler for each event type in the list. The events' contents are ignored,
    // because Refresh reads everything again from the services.
    template <class... Events>
    void RefreshOnEvents() {
        ((_whileShown += DomainEvents::RegisterDomainEventHandler<Events>([this](auto&) { Refresh(); })),
            ...);
    }

    void Refresh() {
        Service<ILexaroExpressService> express;
        bool hasRooms = Service<IGameRoomsService>()->IsConfigEnabled();
        // The coach is left out in the streamlined mode even if the education feature is on.
        bool hasCoach = Settings::EducationFeatureEnabled() &&
            !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
        _gameRoomsFeatureActive.Set(hasRooms);
        FeatureLocks button = FeatureLocks::NONE;
        // There is room for one feature button, and the coach goes before the game rooms. If both
        // are available, the button shows EDUCATION, while _gameRoomsFeatureActive still says that
        // rooms exist.
        if (hasCoach) {
            button = FeatureLocks::EDUCATION;
        } else if (hasRooms) {
            button = FeatureLocks::GAME_ROOMS;
        }
        _featureButtonToShow.Set(button);
        _newCarousel.Set(Settings::HomeLobbyNewCarousel());
        _defaultGameMode.Set(express->DefaultGameMode());
        _expressFeatureActive.Set(express->FeatureEnabled());
        _expressBurstActive.Set(express->GetShouldShowBurst());
    }

    Observable<bool> _hasActiveGame, _hasGames, _expressFeatureActive, _expressBurstActive,
        _gameRoomsFeatureActive, _newCarousel;
    Observable<FeatureLocks> _featureButtonToShow;
    Observable<GameMode> _defaultGameMode;
    Observable<Action<>> _onNavigateToSelectGameMode, _onNavigateToLeaderboards, _onNavigateToNewGame;
    Connections _whileShown;
};

// ---- Rows of buttons ----

using Buttons = ObservableList<HomeLobbyButtonModel, IHomeLobbyButtonsController>;

// Shows the buttons of the row named by the template argument. The list is filled once, on
// creation; later changes reach the views through the button models, not through this list.
template <HomeLobbyRow row>
class ButtonRowVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _buttons, _numberOfButtons); }
    void OnCreated() override {
        _buttons.AddRange(_lobby->GetButtons(row));
        _numberOfButtons.Set(_buttons.Count());
    }

    Service<IHomeLobbyService> _lobby;
    Connections _connections;

private:
    // The settings decide the order of the buttons, so the list must not sort them.
    Buttons _buttons{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<int> _numberOfButtons;
};

// Keeps the header's buttons hidden until startup is complete. It also turns off the reward header
// while it is in use, because HomeLobbyVM and this header share the top of the screen.
class HomeLobbyHeaderVM : public ButtonRowVM<HomeLobbyRow::Header> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showButtons);
        ButtonRowVM::Fields(binder);
    }
    void OnCreated() override {
        ButtonRowVM::OnCreated();
        // Startup may be over before this view exists, and then no event would come. So the state
        // is read once here, and the event covers the other case.
        _showButtons.Set(Service<IStartupService>()->IsComplete());
        _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            if (e.State == StartupState::COMPLETE) _showButtons.Set(true);
        });
    }
    void OnEnabled() override { Service<IRewardService>()->DisableHeader(); }

private:
    Observable<bool> _showButtons;
};

// Carries two rows at once, the usual one and the one for redeeming. _numberOfButtons counts the
// first row only.
class HomeLobbyRewardHeaderVM : public ButtonRowVM<HomeLobbyRow::RewardHeader> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _redeemingButtons);
        ButtonRowVM::Fields(binder);
    }
    void OnCreated() override {
        ButtonRowVM::OnCreated();
        _redeemingButtons.AddRange(_lobby->GetButtons(HomeLobbyRow::RedeemingHeader));
    }

private:
    Buttons _redeemingButtons{/*disableSorting=*/true, /*disableEquals=*/true};
};

class HomeLobbyFooterVM : public ButtonRowVM<HomeLobbyRow::Footer> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, highlightedButton, _selectedButton, _showBannerNotification);
        ButtonRowVM::Fields(binder);
    }
    void OnCreated() override {
        ButtonRowVM::OnCreated();
        auto controller = _lobby->ButtonsController(HomeLobbyRow::Footer);
        // A disabled home lobby has no footer row. The view then stays without highlight, banner
        // and subscriptions.
        if (!controller) return;
        // A promotion may have highlighted a tab before this view was created, and its event is
        // gone by now. The index is -1 if no tab has been highlighted.
        highlightedButton.Set(controller->GetHighlightedIndex());
        UpdateBanner();
        _connections +=
            controller->OnSelectedButtonChanged.Connect([this](int index) { _selectedButton.Set(index); });
        _connections += _promos->OnUpdate.Connect([this] { UpdateBanner(); });
        _connections += DomainEvents::RegisterDomainEventHandler<BannerNotificationHighlightEvent>(
            [this](auto& e) { highlightedButton.Set(e.Index); });
        // Leaving the home view hides the banner. Coming back doesn't show it again; that takes an
        // update of the promotions.
        _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) {
            if (e.View != NavigationViews::LOBBY_HOME) _showBannerNotification.Set(false);
        });
    }

private:
    void UpdateBanner() {
        _showBannerNotification.Set(
            !_promos->GetEventPromos(Triggers::HomeLobby2BottomBarNotification).empty());
    }

    Observable<int> highlightedButton, _selectedButton;
    Observable<bool> _showBannerNotification;
    Service<IDynamicEventPromoService> _promos;
};

// ---- The bar of a wide window, and the pages below it ----

// The bar with the lobby's tabs at the top of a wide window. Some pages open below the bar. While such a page
// is open, the bar is drawn in front of the popups, and the page's tab is selected.
class LobbyBar final : public Component {
    void OnEnabled() override {
        _pageChanges = DomainEvents::RegisterDomainEventHandler<PageBelowBarEvent>([this](auto& e) {
            if (e.IsThere) {
                // Pages are kept in a list because openings and closings overlap. If page A leads
                // to page B, the list goes from A to A, B and then to B, so B's tab stays selected
                // when A closes. The closing page needn't be the last one, hence the search.
                _pages.push_back(e.Page);
            } else if (auto closedPage = std::ranges::find(_pages, e.Page); closedPage != _pages.end()) {
                _pages.erase(closedPage);
            }
            ShowPageTab(_pages.empty() ? NavigationViews::NONE : _pages.back());
        });
    }
    void OnDisabled() override {
        // From now on the bar doesn't hear when a page closes, so it can't keep the list of open pages.
        _pageChanges = {};
        _pages.clear();
        const auto* canvas = node->Get<Canvas>();
        // The canvas is added by ShowPageTab, so a bar that has never had a page below it may have
        // none. If its sorting is still overridden, the bar goes back behind the popups and the
        // tab of the current view is selected.
        if (canvas && *canvas->overrideSorting) ShowPageTab(NavigationViews::NONE);
    }
    void ShowPageTab(NavigationViews page) {
        const bool hasPage = page != NavigationViews::NONE;
        auto& popups = *Main::Instance()->popupsCanvas->Get<Canvas>();
        auto& canvas = node->GetOrAdd<Canvas>();
        canvas.overrideSorting = hasPage;
        canvas.sortingLayer = *popups.sortingLayer;
        // One above the popups' canvas in the same layer is enough to draw the bar in front of
        // them.
        canvas.sortingOrder = *popups.sortingOrder + 1;
        auto tabs = Service<IHomeLobbyService>()->ButtonsController(HomeLobbyRow::Footer);
        // NONE must not reach the controller, because the daily puzzle's button maps to NONE and
        // would be selected. Without a page, the current view decides the tab.
        if (tabs) tabs->OnNavigationUpdated(hasPage ? page : Service<INavigationService>()->Current()->View);
    }
    Connection _pageChanges;
    // The open pages, the latest last. A page that leads to another one closes after the other has opened.
    std::vector<NavigationViews> _pages;
};

// Belongs to a page that the lobby's bar leads to. While the bar is visible, the page begins below it and
// hides the currency header, because the bar has its own.
class BelowLobbyBar final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, BelowLobbyBar, _view, _counters); }

private:
    void OnEnabled() override { OnTick(); }
    // The width of the window, the lobby's state and the route can each change while the page is
    // open, so the answer is worked out again on each tick.
    void OnTick() override {
        const bool isBarVisible = IsWide(*_display.Get()) && _lobby->IsEnabled() &&
            _navigation->Current()->Route == NavigationRoute::LOBBY;
        MoveBelowBar(isBarVisible);
    }
    void OnDisabled() override { MoveBelowBar(false); }
    void MoveBelowBar(bool isBelow) {
        constexpr float barHeight = 144;
        const bool wasBelow = std::exchange(_isBelow, isBelow);
        // Called on every tick, so it acts only on a change. Otherwise the page would sink further
        // each time, and the service's count of pages would drift.
        if (wasBelow == isBelow) return;
        // Moves the top edge by the height of the bar less the space already kept for the currency
        // header. With _counters at 100 the edge goes down by 44, and later up by the same 44.
        Rect()->offsetMax += Vec2{0, (barHeight - _counters) * (isBelow ? -1 : 1)};
        if (_counters > 0) {
            auto header = Service<IRewardService>()->RewardHeaderModel();
            if (isBelow) {
                header->FadeOut();
            } else {
                header->FadeIn();
            }
        }
        // HomeLobbyService counts these events and LobbyBar keeps its list from them, so each
        // opening must be followed by a closing. OnDisabled sees to that when a page goes away
        // while it is below the bar.
        DomainEvents::Raise(PageBelowBarEvent{_view, isBelow});
    }

    NavigationViews _view{};  // of the page
    float _counters = 0;  // height of the currency header above the page; 0 if the page has none
    bool _isBelow = false;
    Service<IDisplayService> _display;
    Service<IHomeLobbyService> _lobby;
    Service<INavigationService> _navigation;
};

// ---- Parts that move with the scrolling ----

// Tells other parts how far a list is scrolled, and lets them scroll it back.
class ExposeScrollPositionVM : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ExposeScrollPositionVM, _scrollRect); }

protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _scrollVerticalPosition, _resetScroll);
    }
    void OnCreated() override {
        // Without a scroll rect there is nothing to report, and the reset action stays unset.
        if (!_scrollRect) return;
        _resetScroll.Set({this, &ExposeScrollPositionVM::ResetScroll});
        _scrollChanges = _scrollRect->changed.Connect(
            [this](Vec2) { _scrollVerticalPosition.Set(Content()->anchoredPosition->y); });
    }
    void OnEnabled() override {
        // Takes the present position as the one to return to, so the list must be unscrolled at
        // this moment. OnDisabled resets it for that reason: otherwise the next start would
        // remember a scrolled position.
        if (Content()) _initialPosition = Content()->anchoredPosition->y;
    }
    void OnDisabled() override { ResetScroll(); }

private:
    RectTransform* Content() const { return _scrollRect ? _scrollRect->content.Get() : nullptr; }
    void ResetScroll() {
        if (!Content()) return;
        Content()->anchoredPosition = Vec2(Content()->anchoredPosition->x, _initialPosition);
        // Published directly, so the parts that follow the list return to their places without
        // waiting for the scroll rect to report the change.
        _scrollVerticalPosition.Set(_initialPosition);
    }

    Weak<ScrollRect> _scrollRect;
    Observable<float> _scrollVerticalPosition;
    Observable<Action<>> _resetScroll;
    float _initialPosition = 0;
    Connection _scrollChanges;
};

// Moves its node up while the player scrolls, at most to _topPosition.
class HomeLobbyFollowScrollBinder : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, HomeLobbyFollowScrollBinder, _scrollValue, _topPosition);
    }
    void OnStarted() override {
        // The starting height is captured once, when the binder starts. With a start of -500 and a
        // top of -100, scrolling by 200 gives -300 and by 600 gives -100. Negative values, as when
        // a list is pulled past its start, leave the node where it began.
        _scrollValue.Bind<float>([this, bottom = Rect()->anchoredPosition->y](float scrolled) {
            Rect()->anchoredPosition = Vec2(0, std::min(bottom + std::max(scrolled, 0.f), _topPosition));
        });
    }

private:
    ObserverOf<float> _scrollValue;
    float _topPosition = 0;
};

// Fades out and shrinks its node while the list scrolls from _showPosition to _hidePosition.
class HomeLobbyFadeElementBinder : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, HomeLobbyFadeElementBinder, _scrollValue, _showPosition, _hidePosition, _hideScale);
    }
    void OnStarted() override {
        // Alpha falls in a straight line between the two positions. From 100 to 300, a scroll of
        // 150 gives 150 / 200 = 0.75. With _hideScale at 0.5, the scale is then 0.875.
        _scrollValue.Bind<float>([this](float scrolled) {
            float alpha = 1;
            if (scrolled > _hidePosition) {
                alpha = 0;
            } else if (scrolled > _showPosition) {
                // Reached only if the scroll lies above _showPosition and not above _hidePosition,
                // so the divisor is greater than 0 even when both settings are equal.
                alpha = (_hidePosition - scrolled) / (_hidePosition - _showPosition);
            }
            auto& group = node->GetOrAdd<CanvasGroup>();
            group.alpha = alpha;
            // A node that has faded out completely must not catch taps meant for what lies under
            // it.
            group.blocksRaycasts = alpha > 0;
            group.interactable = alpha > 0;
            float scale = std::lerp(_hideScale, 1.f, alpha);
            Place()->scale = Vec3(scale, scale, scale);
        });
    }

private:
    ObserverOf<float> _scrollValue;
    float _showPosition = 0, _hidePosition = 0, _hideScale = 1;
};

}

void RegisterHomeLobbyViews() {
    REGISTER_PARTS(HomeLobbyVM, HomeLobbyHeaderVM, HomeLobbyRewardHeaderVM, HomeLobbyFooterVM);
    // An instance of a template has no simple class name, so this row is registered under a name
    // written out by hand.
    Parts::Register<ButtonRowVM<HomeLobbyRow::EOTTGames>>("HomeLobbyEottFooterVM");
    REGISTER_PARTS(HomeLobbyFooterButtonVM, HomeLobbyHeaderButtonVM, ExposeScrollPositionVM,
        HomeLobbyFollowScrollBinder, HomeLobbyFadeElementBinder, LobbyBar, BelowLobbyBar);
}

}
