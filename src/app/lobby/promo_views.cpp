// The views that show promotions in the home lobby.
#include "app/api/triggers.h"
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/api/records/settings.h"
#include "app/lobby/home_lobby_views.h"
#include "app/lobby/tooltips/bubble.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/event_promo_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"

namespace Lexaro {
namespace {

// A bubble that points to a tab of the lobby. It shows each promotion once, for a few seconds.
class BannerNotificationVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, BannerNotificationVM, _bubble, _tabs); }

private:
    // A bubble goes from HIDE_IDLE through SHOW, SHOW_IDLE and HIDE back to HIDE_IDLE. A new
    // promotion can start only in HIDE_IDLE, and a click counts only in SHOW_IDLE.
    enum class VisualState : int32_t { HIDE_IDLE = 0, HIDE = 1, SHOW_IDLE = 2, SHOW = 3 };
    static constexpr float TransitionSeconds = 0.25f;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _visualState, _title, _highlightedButton, _onClick);
    }
    void OnEnabled() override {
        _connections += _promos->OnUpdate.Connect([this] { ShowNextPromo(); });
        auto hideFollowed = [this](const DeepLinkActivatedDomainEvent& e) {
            // Only the top-level routes are compared, so a link to another place under the same
            // route hides the bubble too. Without a current promotion there is nothing to hide.
            const bool isFollowed = _currentPromo &&
                DeepLinkRoute(_currentPromo->DeepLinkPath).TopLevelRoute == e.Route->TopLevelRoute;
            if (isFollowed) Hide();
        };
        _connections += DomainEvents::RegisterDomainEventHandler<DeepLinkActivatedDomainEvent>(hideFollowed);
        ShowNextPromo();
    }
    void OnDisabled() override {
        _connections.Clear();
        // This stops the countdown or the hide timer, which would otherwise go on after the
        // disconnect. HIDE_IDLE is then set without a transition, because ShowNextPromo does
        // nothing in another state when the bubble is enabled again.
        ForgetPromo();
        _visualState.Set(VisualState::HIDE_IDLE);
    }
    void OnTick() override {
        // The tab moves when the window becomes wide or narrow.
        if (_currentPromo) PointToTab();
    }

    void ShowNextPromo() {
        // An update that comes while a bubble is visible or in transition is dropped here. Nothing
        // is lost by that, because the timer in Hide calls this method again and asks the service
        // anew.
        if (_visualState != VisualState::HIDE_IDLE) return;
        auto promos = _promos->GetEventPromos(Triggers::HomeLobby2BottomBarNotification);
        auto nextPromo = std::ranges::find_if(
            promos, [this](auto& promo) { return !_shownPromoIds.contains(promo->FeatureId); });
        if (nextPromo == promos.end()) return;
        _currentPromo = *nextPromo;
        // The id is stored as soon as the promotion is chosen, and OnDisabled keeps the set. So a
        // bubble that was cut short doesn't come back while this object lives.
        _shownPromoIds.insert(_currentPromo->FeatureId);
        _title.Set(_currentPromo->HeaderCopy);
        _highlightedButton.Set(_currentPromo->FooterIndexValue);
        _visualState.Set(VisualState::SHOW);
        _animation = Start(ShowForAWhile());
        _currentPromo->OnImpression();
    }
    Routine ShowForAWhile() {
        co_await Seconds(TransitionSeconds);
        _visualState.Set(VisualState::SHOW_IDLE);
        // The dismiss time includes the transition that has just passed: a setting of 5 seconds
        // leaves 4.75 here. With a setting of 0.25 or less, the wait below ends at its first
        // check.
        float secondsLeft = Settings::HomeLobbyBannerDismissTime() - TransitionSeconds;
        co_await Until([&secondsLeft, popups = Service<IPopupsService>()] {
            // Only the time counts in which no popup covers the bubble.
            if (!popups->IsPopupOpen()) secondsLeft -= Time::Delta();
            return secondsLeft <= 0;
        });
        Hide();
    }
    void PointToTab() {
        const auto tabs = _tabs ? _tabs->Children() : std::vector<Node*>();
        // The cast also catches a negative index: -1 becomes the largest size_t and fails the
        // check like an index past the last tab. The bubble then keeps the direction it had.
        if (!_bubble || size_t(_highlightedButton.Value()) >= tabs.size()) return;
        const auto tab = tabs[size_t(_highlightedButton.Value())]->Rect()->WorldRect();
        // Here y grows downwards. With this object at y = 500 and a tab from 900 to 1000, the
        // centre 950 is below, so the bubble points at the near edge, 900. For a tab above, the
        // near edge is its maximum y.
        const bool isBelow = tab.Center().y > Place()->WorldPosition().y;
        const float edge = isBelow ? tab.y : tab.Max().y;
        _bubble->PointAt({tab.Center().x, edge}, isBelow ? Bubble::Side::Below : Bubble::Side::Above);
    }
    // All ways to close a visible bubble meet here: the countdown, a click and a followed link.
    // The promotion is given up at once, while the bubble still needs its transition time to
    // disappear.
    void Hide() {
        ForgetPromo();
        _visualState.Set(VisualState::HIDE);
        _animation = After(TransitionSeconds, [this] {
            // The state must change first, or ShowNextPromo would return at its first check and
            // the remaining promotions would wait for the next update.
            _visualState.Set(VisualState::HIDE_IDLE);
            ShowNextPromo();
        });
    }
    void ForgetPromo() {
        _animation.Stop();
        // The exchange clears the promotion before the event is raised, so the event goes out once
        // for each promotion, and a second call only stops the animation.
        if (auto promo = std::exchange(_currentPromo, nullptr)) {
            DomainEvents::Raise(HomeLobbyButtonHighlightEvent{Make<DeepLinkRoute>(promo->DeepLinkPath)});
        }
    }
    void OnClick() {
        if (_visualState != VisualState::SHOW_IDLE) return;
        // Hide clears _currentPromo, so the promotion is kept in a local for the call after it. As
        // it is already cleared when the button's action runs, a deep link raised by that action
        // doesn't hide the bubble a second time.
        auto promo = _currentPromo;
        Hide();
        promo->CTAButtonClick();
    }

    Weak<Bubble> _bubble;
    Weak<Node> _tabs;
    Ref<DynamicEventPromoModel> _currentPromo;
    std::set<int> _shownPromoIds;  // feature ids of the promotions that were shown
    RoutineHandle _animation;
    Observable<VisualState> _visualState;
    Observable<Text> _title;
    Observable<int> _highlightedButton;
    Observable<Action<>> _onClick{{this, &BannerNotificationVM::OnClick}};
    Service<IDynamicEventPromoService> _promos;
    Connections _connections;
};

// A promotion at the top of the friends list or of the inbox.
class FriendsHeaderContainerVM final : public ViewModel<DynamicEventPromoModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _background, _logo, _title, _body, _onCta, _onCard);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _background.Set(Model()->BannerBackground);
        _logo.Set(Model()->LogoSprite);
        _title.Set(Model()->HeaderCopy);
        _body.Set(Model()->BodyCopy);
    }

    Observable<Ref<AssetConfig>> _background, _logo;
    Observable<Text> _title, _body;
    // The model is looked up at the tap and not when the action is made, so the button follows the
    // model that is set then.
    Observable<Action<>> _onCta{[this] { Model()->CTAButtonClick(); }};
    // A tap on the card does the same as on an event card.
    Observable<Action<>> _onCard{[this] {
        if (Model()->UseCTAForLobbyCarousel) {
            Model()->CTAButtonClick();
        } else {
            Model()->OpenPopup();
        }
    }};
};

}

// Both classes are in the unnamed namespace, so they can be registered only from this file.
void RegisterPromoViews() {
    REGISTER_PARTS(BannerNotificationVM, FriendsHeaderContainerVM);
}

}
