/*
 * Connects elements on the screen with their hints and presents the chosen hint. A binder on the
 * element queues its trigger, waits, checks it and passes the element along as the focus. The
 * layer then waits for the hint's delay, picks the fullscreen, banner or tooltip presentation,
 * fills it and closes it after its timeout. Presentations don't hide themselves: they ask the
 * trigger service to close the hint, and HintVM::Hide ends the routine and resets the state.
 */
#include "match/hud/hints/hint_views.h"

#include "app/lobby/tooltips/bubble.h"
#include "app/lobby/tooltips/visible_rects.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_configs.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/ads/api/board_ads.h"
#include "sdk/analytics/api/framework_events.h"

namespace Harbix {

namespace {

Text Localized(const Text& text) {
    return text.Empty() ? Text("") : LocalizableString{text, text}.Localize();
}
void CloseHint(bool force) {
    Service<ITriggerService>()->HintClose(force, true);
}

// Called when a visible hint is hidden. Without a screen name, nothing is reported. Without an
// entity name, the trigger stands in: HINT_PLAY_DROP is reported as "play_drop".
void PublishImpression(const DynamicHintConfig& hint, const Text& trigger) {
    if (hint.AnalyticsScreenName.Empty()) return;
    ScreenInteractionEvent impression;
    impression.ScreenName = hint.AnalyticsScreenName;
    impression.EntityName = Replace(ToLower(hint.AnalyticsEntityName.OrIfEmpty(trigger)), "hint_", "");
    impression.InteractionCategory = "hint";
    impression.InteractionType = "IMPRESSION";
    Service<IDataEventService>()->Publish(impression);
}

}

void RegisterHints() {
    REGISTER_PARTS(HintPrefabVM, HintsBinder, HintVM);
}

// ---- Elements with a hint ----

void HintsBinder::Describe(PartFields& f) {
    PART_FIELDS(f, HintsBinder, _trigger, _sortingOrder, _initialCheckDelay, _navigationView, _checkOnEnable,
        _ignoreRules, _earlyTap, _respectAdSpace, _group, _offset);
}

void HintsBinder::OnEnabled() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<HintCloseEvent>([this](auto&) { SetHighlighted(false); });
    _connections += DomainEvents::RegisterDomainEventHandler<HintCheckEvent>([this](auto& event) {
        if (event.HintTriggerName == _trigger) StartCheck(event.IgnoreConditions);
    });
    // Suits elements that should wait until their panel has arrived. A binder whose view is NONE
    // ignores navigation.
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& event) {
        bool hasArrived = event.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED;
        if (hasArrived && _navigationView != NavigationViews::NONE && event.View == _navigationView) {
            StartCheck(_ignoreRules);
        }
    });
    if (_checkOnEnable) StartCheck(_ignoreRules);
}

void HintsBinder::OnDisabled() {
    // Disconnected before the hint is closed below, so the handlers no longer react.
    // SetHighlighted is therefore called directly at the end.
    _connections.Clear();
    _checkRoutine.Stop();
    if (auto triggers = CommonServiceFactory::GetServiceIfExists<ITriggerService>()) {
        // A stopped routine doesn't reach its last line, so the trigger must leave the queue here.
        // Otherwise it could go on holding back less important hints.
        if (!_queuedTrigger.Empty()) triggers->HintQueueToggle(std::exchange(_queuedTrigger, nullptr), true);
        // A highlight means that this element's hint was displayed. It has to go together with the
        // element it points at.
        if (_highlightCanvas) triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);
    }
    SetHighlighted(false);
}

void HintsBinder::StartCheck(bool ignoreRules) {
    // A request during a running check, or before hints are ready, is dropped and not repeated
    // later.
    if (_checkRoutine.IsRunning() || !Service<ITriggerService>()->HintsReady()) return;
    _checkRoutine = Start(Check(_trigger, ignoreRules));
}

// Waits a frame, so that all elements which appear at the same time have queued their hints. CheckTrigger
// then accepts only the most important one.
Routine HintsBinder::Check(Text trigger, bool ignoreRules) {
    Service<ITriggerService> triggers;
    _queuedTrigger = trigger;
    triggers->HintQueueToggle(_queuedTrigger, false);
    co_await NextFrame();
    // The trigger stays queued during this delay. If an element with priority 9 waits two seconds
    // and one with priority 5 doesn't wait, the second fails its check after a frame, and the
    // first can still appear.
    co_await Seconds(_initialCheckDelay);
    if (triggers->CheckTrigger(trigger, /*callback=*/nullptr, /*allowDynamic=*/false, ignoreRules)) {
        // The hint can outlive the element, so the callback holds it weakly.
        auto onInteract = [self = Weak(this)] {
            if (self) self->_onInteract.Raise();
        };
        const bool isShown = triggers->HintDisplay({.Trigger = trigger,
            .Focus = node,
            .Group = _group,
            .RespectAdSpace = _respectAdSpace,
            .EarlyTap = _earlyTap,
            .Offset = _offset,
            .Callback = onInteract});
        if (isShown) SetHighlighted(true);
    }
    // Leaves the queue whether or not the hint was shown. The emptied member tells OnDisabled that
    // nothing is left to remove.
    triggers->HintQueueToggle(std::exchange(_queuedTrigger, nullptr), true);
}

void HintsBinder::SetHighlighted(bool isHighlighted) {
    // The previous highlight is undone first, so repeated calls are harmless. The canvas stays on
    // the node and merely stops overriding the order.
    if (auto canvas = std::exchange(_highlightCanvas, nullptr)) canvas->overrideSorting = false;
    if (!isHighlighted) return;
    auto& layer = *Main::Instance()->ftueCanvas->Get<Canvas>();
    _highlightCanvas = &node->GetOrAdd<Canvas>();
    _highlightCanvas->overrideSorting = true;
    _highlightCanvas->sortingLayer = *layer.sortingLayer;
    // The order is relative to the hint layer: with 100 there and 1 here, the element gets 101 and
    // is drawn above the layer.
    _highlightCanvas->sortingOrder = layer.sortingOrder + _sortingOrder;
}

// ---- The presentation of a hint ----

void HintStyle::Describe(PartFields& f) {
    PART_FIELDS(f, HintStyle, HintColor, Icon);
}

void HintPrefabVM::Describe(PartFields& f) {
    PART_FIELDS(f, HintPrefabVM, _bubble, _banner);
}

void HintPrefabVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _alignment, _title, _hasTitle, _message, _buttonText, _color, _icon, _isCta,
        _isClosable, _showArrow, _interact, _close, _next);
}

void HintPrefabVM::OnCreated() {
    _interact.Set({this, &HintPrefabVM::OnCtaPressed});
    _close.Set([this] {
        if (CanClose() && !(_isCta && _request.Config->ForceClick)) ChangeState(State::CLOSING);
    });
    // Moves on from the two transitional states. In other states the call does nothing, so it
    // can't reopen a hidden hint.
    _next.Set([this] {
        if (_state == State::OPENING) {
            ChangeState(State::OPENED);
        } else if (_state == State::CLOSING) {
            ChangeState(State::CLOSED);
        }
    });
}

void HintPrefabVM::Hydrate(HintRequest request, const HintStyle& style) {
    _request = std::move(request);
    auto& hint = *_request.Config;
    _title.Set(Localized(hint.Title));
    _hasTitle.Set(!hint.Title.Empty());
    _message.Set(Localized(hint.Text));
    _buttonText.Set(Localized(hint.CTAButtonLabel));
    // A call to action without a label has no button and is presented like a plain hint. This must
    // be set before _isClosable, which reads it.
    _isCta.Set(hint.IsCta && !hint.CTAButtonLabel.Empty());
    _isClosable.Set(_isCta && !hint.ForceClick);
    _showArrow.Set(_bubble && (!hint.IsCta || hint.ShowArrow));
    _color.Set(style.HintColor);
    _icon.Set(style.Icon);
    // Lets go of the previous hint's picture before this hint may request its own.
    _iconLoad = {};
    if (hint.IsCta && !hint.IconStyleID.Empty()) {
        const AssetConfig picture = Lexaro::AssetConfigs::DownloadedIcon(hint.IconStyleID.View());
        _iconLoad = Service<IAssetService>()->LoadAsset<Sprite>(picture, [this](auto& sprite) {
            // The style's icon remains until the picture arrives, and also if loading yields none.
            if (sprite) _icon.Set(sprite);
        });
    }
    const auto focus = _request.Focus->Rect()->WorldRect();
    const auto screen = Rect()->WorldRect();
    // The alignment tells where the focus lies on the screen. PlaceBanner relies on it, so it has
    // to be set before UpdateAdspace is called.
    _alignment.Set(Lexaro::Alignments::GetAlignment(focus.Center() - screen.Min(), screen.Size(), true));
    if (_bubble) PointAtFocus();
    ChangeState(State::OPENING);
}

// Hydrate doesn't place a banner, so RunHint calls this right after it. A bubble ignores the
// height itself but is pointed at the focus again.
void HintPrefabVM::UpdateAdspace(float height) {
    if (_banner) {
        PlaceBanner(height);
    } else if (_request.RespectAdSpace && _request.Focus) {
        PointAtFocus();
    }
}

// The card gets its final size only once it is visible. The bubble is then placed again.
void HintPrefabVM::OnTick() {
    const bool isVisible = _state == State::OPENING || _state == State::OPENED;
    // PointAtFocus stores the size it used, so the bubble is placed again only when the size
    // differs.
    if (isVisible && _bubble && _request.Focus && _bubble->Card().Rect()->Size() != _cardSize) PointAtFocus();
}

// Places the banner at the end of the screen where it covers neither the focus nor an advert.
void HintPrefabVM::PlaceBanner(float adspace) {
    using enum Lexaro::Alignment;
    const float margin = 16;
    const float aboveButtons = IsWide(*_display.Get()) ? 48 : 264;
    const bool isAtBottom = _alignment == TOP_LEFT || _alignment == TOP_CENTER || _alignment == TOP_RIGHT;
    _banner->anchorMin = _banner->anchorMax = Vec2{0.5f, isAtBottom ? 0.f : 1.f};
    // At the top, the banner moves down by the advert's height: with 50 units of advert, it sits
    // 66 below the edge. At the bottom, the advert's height plays no part.
    _banner->anchoredPosition = Vec2{0, isAtBottom ? aboveButtons : -margin - adspace};
    // A card with a button is higher. With this pivot, it grows towards the middle of the screen.
    _banner->node.Get<Lexaro::Bubble>()->Card().Rect()->pivot = Vec2{0.5f, isAtBottom ? 0.f : 1.f};
}

// Where the card is once the bubble has opened completely, in the viewer's coordinates.
static Engine::Rect PlaceOfCard(Lexaro::Bubble& bubble, Node& viewer) {
    auto& card = *bubble.Card().Rect();
    const Vec2 size = card.Size();
    // Uses the card's position, pivot and full size. With the bubble's corner at (100, 200), a
    // card at (10, 0), a size of 80 by 40 and the pivot (0.5, 0), the corner is (70, 200).
    const Vec2 corner =
        Lexaro::RectSeenFrom(*bubble.node, viewer).Min() + card.anchoredPosition - *card.pivot * size;
    return {corner.x, corner.y, size.x, size.y};
}

// The middle of the edge of `focus` on that side.
static Vec2 EdgeOf(const Engine::Rect& focus, Lexaro::Bubble::Side side) {
    using enum Lexaro::Bubble::Side;
    // The y axis points up. For a focus at (100, 200) that is 50 wide and 20 high, Below gives
    // (125, 200), Above (125, 220), Right (150, 210) and Left (100, 210).
    const Vec2 middle = focus.Center();
    if (side == Below) return {middle.x, focus.y};
    if (side == Above) return {middle.x, focus.Max().y};
    return {side == Right ? focus.Max().x : focus.x, middle.y};
}

// The bubble stands above or below the focus, where there is more room. In a wide window, it stands where it
// covers the least of what the player can press, on any side of the focus or of its group.
void HintPrefabVM::PointAtFocus() {
    using enum Lexaro::Bubble::Side;
    // Needs a bubble and a focus that still exists, which the callers make sure of.
    struct Spot {
        Node* focus;
        Lexaro::Bubble::Side side;
        float shift = 0;
    };
    // Moves the real bubble, since the card's place can only be measured afterwards. After trying
    // several spots, the best one must be applied again.
    auto pointFrom = [&](const Spot& spot) {
        const auto focus = spot.focus->Rect()->WorldRect();
        _bubble->PointAt(EdgeOf(focus, spot.side) + _request.Offset, spot.side, spot.shift);
    };
    _cardSize = _bubble->Card().Rect()->Size();
    const bool isInUpperHalf = _request.Focus->Rect()->WorldRect().Center().y > Place()->WorldPosition().y;
    const auto roomySide = isInUpperHalf ? Below : Above;
    const auto otherSide = isInUpperHalf ? Above : Below;
    Spot best{_request.Focus.Get(), roomySide};
    if (!IsWide(*_display.Get())) return pointFrom(best);
    const auto pressableRects = Lexaro::PressableRects(*node);
    const auto screen = Rect()->LocalRect();
    // The card may slide along the edge by up to 40 percent of its size. A card of 300 by 100
    // moves 120 sideways when above or below the focus, and 40 up or down when beside it.
    const Vec2 maxShift = _cardSize * 0.4f;
    float leastCovered = std::numeric_limits<float>::max();
    for (Node* focus : {_request.Focus.Get(), _request.Group.Get()}) {
        // There may be no group. It is also skipped if a spot at the focus itself already covers
        // nothing.
        if (!focus || leastCovered == 0) continue;
        for (auto side : {roomySide, otherSide, Right, Left}) {
            const bool isBeside = side == Right || side == Left;
            for (float shift : {0.f, 1.f, -1.f}) {
                const Spot spot{focus, side, shift * (isBeside ? maxShift.y : maxShift.x)};
                pointFrom(spot);
                const auto card = PlaceOfCard(*_bubble, *node);
                const float covered = Lexaro::CoveredArea(pressableRects, card);
                const bool isOnScreen = screen.Contains(card.Min()) && screen.Contains(card.Max());
                // Only a strictly smaller area wins, so the order of the loops decides ties: the
                // focus before its group, the roomy side first, unshifted before shifted. If no
                // spot fits on the screen, the initial one on the roomy side remains.
                if (isOnScreen && covered < leastCovered) {
                    leastCovered = covered;
                    best = spot;
                }
            }
        }
    }
    pointFrom(best);
}

void HintPrefabVM::ChangeState(State state) {
    _state.Set(state);
    // Forced, because an unforced close can be refused. HIDDEN, which HintVM::Hide sets, asks for
    // nothing here, so hiding doesn't request another close.
    if (state == State::CLOSED) CloseHint(true);
    if (state != State::OPENED) return;
    DynamicImpressionEvent impression;
    impression.FeatureId = _request.Config->FeatureId;
    impression.GameTrigger = _request.Trigger;
    DomainEvents::Raise(impression);
}

void HintPrefabVM::OnCtaPressed() {
    // Ignores presses while the hint is closing or already hidden, so one hint doesn't report two
    // conversions.
    if (_state != State::OPENING && _state != State::OPENED) return;
    // Keeps the hint's data at hand for the events raised after the close.
    auto hint = _request.Config;
    auto fillContent = [&](DynamicContentEvent& event, int id) {
        event.FeatureId = event.ComponentId = id;
        event.ComponentName = Lexaro::AssetConfigs::DownloadedIcon(hint->IconStyleID.View()).assetBundleName;
        event.GameTrigger = _request.Trigger;
        event.TemplateId = "DynamicHintConfigCTA";
    };
    if (_request.Callback) _request.Callback();
    CloseHint(true);

    DynamicConversionMetadataEvent conversion;
    // Uses the rule's own id, the same one as the impression in ChangeState, so the two can be
    // matched.
    fillContent(conversion, hint->FeatureId);
    conversion.ContentType = DynamicComponentType::HINT_CONFIG_CTA;
    conversion.DeepLink = hint->CTADeeplinkPath;
    conversion.DeeplinkParams = hint->CTADeeplinkParams;
    DomainEvents::Raise(conversion);

    // All links in hints are reported with this id, which belongs to no rule.
    constexpr int hintLinkId = 3945;
    DynamicLinkEvent link;
    fillContent(link, hintLinkId);
    link.Path = hint->CTADeeplinkPath;
    link.DeeplinkParams = hint->CTADeeplinkParams;
    DomainEvents::Raise(link);
}

// ---- The layer ----

void HintVM::Describe(PartFields& f) {
    PART_FIELDS(f, HintVM, _fullscreenVM, _bannerVM, _tooltipVM, _styles);
}

void HintVM::OnCreated() {
    _adsConnection =
        DomainEvents::RegisterDomainEventHandler<Lexaro::AdsBannerSpaceEvent>([this](auto& event) {
            // Remembered even while no hint is visible, because RunHint needs it to place the next
            // one.
            _adspace = event.Height;
            if (_visibleHint) _visibleHint->UpdateAdspace(_adspace);
        });
}

void HintVM::ShowHint(HintRequest request) {
    // Set before the delay starts, so OnTouched can already cancel the waiting hint.
    _config = request.Config;
    _trigger = request.Trigger;
    _hintRoutine = Start(RunHint(std::move(request)));
}

Routine HintVM::RunHint(HintRequest request) {
    using enum Lexaro::HintsType;
    // The request is moved away below, but the timeout is still needed after that.
    auto hint = request.Config;
    co_await Seconds(hint->Delay);
    // The element may have disappeared during the delay. The close is still needed, or the service
    // would consider the hint running and block others.
    if (!request.Focus) co_return CloseHint(true);
    if (hint->HintType == TOOLTIP) {
        _visibleHint = _tooltipVM;
    } else if (hint->HintType == BANNER) {
        _visibleHint = _bannerVM;
    } else {
        _visibleHint = _fullscreenVM;
    }
    // A negative id becomes a huge number in the conversion and so falls back to style 0, like an
    // id beyond the end. At least one style must exist, or at() throws.
    const size_t style = size_t(hint->StyleID) < _styles.size() ? size_t(hint->StyleID) : 0;
    _visibleHint->Hydrate(std::move(request), _styles.at(style));
    _visibleHint->UpdateAdspace(_adspace);
    const bool hasTimes = hint->Timeout + hint->Delay != 0;  // without any, the hint stays
    if (hint->Timeout < 0 || !hasTimes) co_return;
    // The timeout counts from the hint's appearance, not from the request. Hide stops this
    // routine, so an earlier close also ends the wait.
    co_await Seconds(hint->Timeout);
    CloseHint(true);
}

// Scrolling moves away what the hint points at, so it closes the hint like a tap.
void HintVM::OnTick() {
    if (Input::Wheel() != Vec2{}) OnTouched();
}

// A tap closes the hint, unless the player must press its button. It also cancels a hint that hasn't appeared
// yet: the player is busy and doesn't need it.
void HintVM::OnTouched() {
    if (!_config) return;
    // Without a label there is no button to press, so a tap has to remain a way out.
    const bool needsButton = _config->IsCta && _config->ForceClick && !_config->CTAButtonLabel.Empty();
    // A hint that is still waiting has no presentation, and Hide refuses an unforced close in that
    // case. Force is therefore used exactly then.
    if (!needsButton) CloseHint(!_visibleHint);
}

bool HintVM::Hide(bool force) {
    if (!force && !(_visibleHint && _visibleHint->CanClose())) return false;
    // Stopped first, so that a hint cancelled during its delay can't appear later.
    _hintRoutine.Stop();
    if (auto shown = std::exchange(_visibleHint, nullptr)) {
        shown->ChangeState(HintPrefabVM::State::HIDDEN);
        // Reached only if the hint had become visible, so one cancelled earlier isn't reported. It
        // reads _config, which must be cleared afterwards.
        PublishImpression(*_config, _trigger);
    }
    _config = nullptr;
    return true;
}

}
