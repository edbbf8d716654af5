#include "match/hud/hints/hint_views.h"

#include "app/lobby/tooltips/bubble.h"
#include "app/lobby/tooltips/in_reach.h"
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

void PublishImpression(const DynamicHintConfig& hint, const Text& trigger) {
    if (hint.AnalyticsScreenName.Empty()) return;
    ScreenInteractionEvent seen;
    seen.ScreenName = hint.AnalyticsScreenName;
    seen.EntityName = Replace(ToLower(hint.AnalyticsEntityName.OrIfEmpty(trigger)), "hint_", "");
    seen.InteractionCategory = "hint";
    seen.InteractionType = "IMPRESSION";
    Service<IDataEventService>()->Publish(seen);
}

}

void RegisterHints() {
    REGISTER_PARTS(HintPrefabVM, HintsBinder, HintVM);
}

// ---- What has a hint ----

void HintsBinder::Describe(PartFields& f) {
    PART_FIELDS(f, HintsBinder, _trigger, _sortingOrder, _initialCheckDelay, _navigationView, _checkOnEnable,
        _ignoreRules, _earlyTap, _respectAdSpace, _group, _offset);
}

void HintsBinder::OnEnabled() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<HintCloseEvent>([this](auto&) { Highlight(false); });
    _connections += DomainEvents::RegisterDomainEventHandler<HintCheckEvent>([this](auto& event) {
        if (event.HintTriggerName == _trigger) StartCheck(event.IgnoreConditions);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& event) {
        bool hasArrived = event.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED;
        if (hasArrived && _navigationView != NavigationViews::NONE && event.View == _navigationView) {
            StartCheck(_ignoreRules);
        }
    });
    if (_checkOnEnable) StartCheck(_ignoreRules);
}

void HintsBinder::OnDisabled() {
    _connections.Clear();
    _check.Stop();
    if (auto triggers = CommonServiceFactory::GetServiceIfExists<ITriggerService>()) {
        if (!_queued.Empty()) triggers->HintQueueToggle(std::exchange(_queued, nullptr), true);
        if (_selfCanvas) triggers->HintClose(true, true);
    }
    Highlight(false);
}

void HintsBinder::StartCheck(bool ignoreRules) {
    if (_check.Running() || !Service<ITriggerService>()->HintsReady()) return;
    _check = Start(Check(_trigger, ignoreRules));
}

// Others that come in the same frame get into the queue meanwhile.
Routine HintsBinder::Check(Text trigger, bool ignoreRules) {
    Service<ITriggerService> triggers;
    triggers->HintQueueToggle(_queued = trigger, false);
    co_await NextFrame();
    co_await Seconds(_initialCheckDelay);
    if (triggers->CheckTrigger(trigger, nullptr, false, ignoreRules)) {
        auto onInteract = [self = Weak(this)] {
            if (self) self->_onInteract.Raise();
        };
        if (triggers->HintDisplay({.Trigger = trigger,
                .Focus = node,
                .Group = _group,
                .RespectAdSpace = _respectAdSpace,
                .EarlyTap = _earlyTap,
                .Offset = _offset,
                .Callback = onInteract})) {
            Highlight(true);
        }
    }
    triggers->HintQueueToggle(std::exchange(_queued, nullptr), true);
}

void HintsBinder::Highlight(bool on) {
    if (_selfCanvas) std::exchange(_selfCanvas, nullptr)->overrideSorting = false;
    if (!on) return;
    auto& layer = *Main::Instance()->ftueCanvas->Get<Canvas>();
    _selfCanvas = &node->GetOrAdd<Canvas>();
    _selfCanvas->overrideSorting = true;
    _selfCanvas->sortingLayer = *layer.sortingLayer;
    _selfCanvas->sortingOrder = layer.sortingOrder + _sortingOrder;
}

// ---- A presentation ----

void HintStyle::Describe(PartFields& f) {
    PART_FIELDS(f, HintStyle, HintColor, Icon);
}

void HintPrefabVM::Describe(PartFields& f) {
    PART_FIELDS(f, HintPrefabVM, _bubble, _banner);
}

void HintPrefabVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _state, _alignment, _title, _hasTitle, _message, _buttonText, _color, _icon, _isCta,
        _isClosable, _showArrow, _interact, _close, _next);
}

void HintPrefabVM::OnCreated() {
    _interact.Set({this, &HintPrefabVM::OnCtaPressed});
    _close.Set([this] {
        if (CanClose() && !(_isCta && _request.Config->ForceClick)) ChangeState(State::CLOSING);
    });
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
    _isCta.Set(hint.IsCta && !hint.CTAButtonLabel.Empty());
    _isClosable.Set(_isCta && !hint.ForceClick);
    _showArrow.Set(_bubble && (!hint.IsCta || hint.ShowArrow));
    _color.Set(style.HintColor);
    _icon.Set(style.Icon);
    _picture = {};
    if (hint.IsCta && !hint.IconStyleID.Empty()) {
        const AssetConfig picture = Lexaro::AssetConfigs::DownloadedIcon(hint.IconStyleID.View());
        _picture = Service<IAssetService>()->LoadAsset<Sprite>(picture, [this](auto& sprite) {
            if (sprite) _icon.Set(sprite);
        });
    }
    const auto focus = _request.Focus->Rect()->WorldRect(), screen = Rect()->WorldRect();
    _alignment.Set(Lexaro::Alignments::GetAlignment(focus.Center() - screen.Min(), screen.Size(), true));
    if (_bubble) PointAtFocus();
    ChangeState(State::OPENING);
}

void HintPrefabVM::UpdateAdspace(float height) {
    if (_banner) {
        StandOpposite(height);
    } else if (_request.RespectAdSpace && _request.Focus) {
        PointAtFocus();
    }
}

// Its card gets its size only when it is seen.
void HintPrefabVM::OnTick() {
    const bool isSeen = _state == State::OPENING || _state == State::OPENED;
    if (isSeen && _bubble && _request.Focus && _bubble->Card().Rect()->Size() != _cardSize) PointAtFocus();
}

// It doesn't cover what it speaks of, nor an advert.
void HintPrefabVM::StandOpposite(float adspace) {
    using enum Lexaro::Alignment;
    const float margin = 16, aboveButtons = IsWide(*_display.Get()) ? 48 : 264;
    const bool isLow = _alignment == TOP_LEFT || _alignment == TOP_CENTER || _alignment == TOP_RIGHT;
    _banner->anchorMin = _banner->anchorMax = Vec2{0.5f, isLow ? 0.f : 1.f};
    _banner->anchoredPosition = Vec2{0, isLow ? aboveButtons : -margin - adspace};
    // with a button it is higher
    _banner->node.Get<Lexaro::Bubble>()->Card().Rect()->pivot = Vec2{0.5f, isLow ? 0.f : 1.f};
}

// However far it has opened yet.
static Engine::Rect PlaceOfCard(Lexaro::Bubble& bubble, Node& viewer) {
    auto& card = *bubble.Card().Rect();
    const Vec2 size = card.Size(),
               corner =
                   Lexaro::SeenFrom(*bubble.node, viewer).Min() + card.anchoredPosition - *card.pivot * size;
    return {corner.x, corner.y, size.x, size.y};
}

// The hint points from the side on which there is more room; in a wide window from that on which it covers least.
void HintPrefabVM::PointAtFocus() {
    using enum Lexaro::Bubble::Side;
    struct Spot {
        Node* focus;
        Lexaro::Bubble::Side side;
        float shift = 0;
    };
    auto point = [&](const Spot& spot) {
        const auto focus = spot.focus->Rect()->WorldRect();
        const Vec2 edge{spot.side == Right ? focus.Max().x
                : spot.side == Left        ? focus.x
                                           : focus.Center().x,
            spot.side == Below       ? focus.y
                : spot.side == Above ? focus.Max().y
                                     : focus.Center().y};
        _bubble->PointAt(edge + _request.Offset, spot.side, spot.shift);
    };
    _cardSize = _bubble->Card().Rect()->Size();
    const bool isHigh = _request.Focus->Rect()->WorldRect().Center().y > Place()->WorldPosition().y;
    Spot best{_request.Focus.Get(), isHigh ? Below : Above};
    if (!IsWide(*_display.Get())) return point(best);
    const auto inReach = Lexaro::InReach(*node);
    const auto screen = Rect()->LocalRect();
    const Vec2 reach = _cardSize * 0.4f;
    float least = std::numeric_limits<float>::max();
    for (Node* focus : {_request.Focus.Get(), _request.Group.Get()}) {
        if (!focus || least == 0) continue;
        for (auto side : {isHigh ? Below : Above, isHigh ? Above : Below, Right, Left}) {
            for (float shift : {0.f, 1.f, -1.f}) {
                const Spot spot{focus, side, shift * (side == Right || side == Left ? reach.y : reach.x)};
                point(spot);
                const auto card = PlaceOfCard(*_bubble, *node);
                const float covered = Lexaro::Covered(inReach, card);
                const bool isOnScreen = screen.Contains(card.Min()) && screen.Contains(card.Max());
                if (isOnScreen && covered < least) least = covered, best = spot;
            }
        }
    }
    point(best);
}

void HintPrefabVM::ChangeState(State state) {
    _state.Set(state);
    if (state == State::CLOSED) CloseHint(true);
    if (state != State::OPENED) return;
    DynamicImpressionEvent impression;
    impression.FeatureId = _request.Config->FeatureId;
    impression.GameTrigger = _request.Trigger;
    DomainEvents::Raise(impression);
}

void HintPrefabVM::OnCtaPressed() {
    if (_state != State::OPENING && _state != State::OPENED) return;
    auto hint = _request.Config;
    auto fill = [&](DynamicContentEvent& event, int id) {
        event.FeatureId = event.ComponentId = id;
        event.ComponentName = Lexaro::AssetConfigs::DownloadedIcon(hint->IconStyleID.View()).assetBundleName;
        event.GameTrigger = _request.Trigger;
        event.TemplateId = "DynamicHintConfigCTA";
    };
    if (_request.Callback) _request.Callback();
    CloseHint(true);

    DynamicConversionMetadataEvent conversion;
    fill(conversion, hint->FeatureId);
    conversion.ContentType = DynamicComponentType::HINT_CONFIG_CTA;
    conversion.DeepLink = hint->CTADeeplinkPath;
    conversion.DeeplinkParams = hint->CTADeeplinkParams;
    DomainEvents::Raise(conversion);

    constexpr int linksOfHints = 3945;  // they count for no rule
    DynamicLinkEvent link;
    fill(link, linksOfHints);
    link.Path = hint->CTADeeplinkPath;
    link.DeeplinkParams = hint->CTADeeplinkParams;
    DomainEvents::Raise(link);
}

// ---- The layer ----

void HintVM::Describe(PartFields& f) {
    PART_FIELDS(f, HintVM, _fullscreenVM, _bannerVM, _tooltipVM, _styles);
}

void HintVM::OnCreated() {
    _adspaceChanged =
        DomainEvents::RegisterDomainEventHandler<Lexaro::AdsBannerSpaceEvent>([this](auto& event) {
            _adspace = event.Height;
            if (_shown) _shown->UpdateAdspace(_adspace);
        });
}

void HintVM::ShowHint(HintRequest request) {
    _config = request.Config;
    _trigger = request.Trigger;
    _showing = Start(Show(std::move(request)));
}

Routine HintVM::Show(HintRequest request) {
    using enum Lexaro::HintsType;
    auto hint = request.Config;
    co_await Seconds(hint->Delay);
    if (!request.Focus) co_return CloseHint(true);
    _shown = hint->HintType == TOOLTIP ? _tooltipVM : hint->HintType == BANNER ? _bannerVM : _fullscreenVM;
    _shown->Hydrate(
        std::move(request), _styles.at(size_t(hint->StyleID) < _styles.size() ? size_t(hint->StyleID) : 0));
    _shown->UpdateAdspace(_adspace);
    if (hint->Timeout < 0 || hint->Timeout + hint->Delay == 0) co_return;
    co_await Seconds(hint->Timeout);
    CloseHint(true);
}

// The wheel scrolls away what is explained.
void HintVM::OnTick() {
    if (Input::Wheel() != Vec2{}) OnTouched();
}

// Who is doing something while it is still to come needs none.
void HintVM::OnTouched() {
    if (_config && !(_config->IsCta && _config->ForceClick && !_config->CTAButtonLabel.Empty())) {
        CloseHint(!_shown);
    }
}

bool HintVM::Hide(bool force) {
    if (!force && !(_shown && _shown->CanClose())) return false;
    _showing.Stop();
    if (auto shown = std::exchange(_shown, nullptr)) {
        shown->ChangeState(HintPrefabVM::State::HIDDEN);
        PublishImpression(*_config, _trigger);
    }
    _config = nullptr;
    return true;
}

}
