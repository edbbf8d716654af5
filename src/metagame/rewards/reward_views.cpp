#include "metagame/rewards/reward_views.h"

#include "base/culture.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/audio_service.h"
#include "metagame/api/commodity_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using Services = CommonServiceFactory;

static constexpr float Pi = 3.14159265f;

// ---- The counters ----

void RewardHeaderVM::Fields(ObservableBinder& binder) {
    binder.Field("_level", _level);
    binder.Field("_xp", _xp);
    binder.Field("_coins", _coins);
    binder.Field("_gems", _gems);
    binder.Field("_tickets", _tickets);
    binder.Field("_lexaroMasters", _lexaroMasters);
    binder.Field("_xpPercent", _xpPercent);
    binder.Field("_xpLabel", _xpLabel);
    binder.Field("_ticketLabel", _ticketLabel);
    binder.Field("_isVisible", _isVisible);
    binder.Field("_isEnabled", _isEnabled);
    binder.Field("_isAlternativeMode", _isAlternativeMode);
    binder.Field("_isRedeemingReward", _isRedeemingReward);
    binder.Field("_canClick", _canClick);
    ViewModel::Fields(binder);
}

void RewardHeaderVM::OnCreated() { Bind(Services::GetService<IRewardService>()->RewardHeaderModel()); }

void RewardHeaderVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& header = *Model();
    _level.Set(header.Level);
    _xp.Set(header.Xp);
    _coins.Set(header.Coins);
    _gems.Set(header.Gems);
    _tickets.Set(header.Tickets);
    _lexaroMasters.Set(header.LexaroMasters);
    _xpPercent.Set(header.XpPercent);
    _xpLabel.Set(header.XpLabel);
    _ticketLabel.Set(header.TicketsMax ? Format("{0}/{1}", header.Tickets, *header.TicketsMax) : Format("{0:N0}", header.Tickets));
    _isVisible.Set(header.IsVisible);
    _isEnabled.Set(header.IsEnabled);
    _isAlternativeMode.Set(header.IsAlternativeMode);
    _isRedeemingReward.Set(header.SortingLayer == "Rewards");
    _canClick.Set(header.IsClickable());
    if (auto* canvas = node->Get<Canvas>()) canvas->sortingLayer = ParseEnum<SortingLayer>(header.SortingLayer).value_or(SortingLayer::Default);
}

// ---- A reward ----

void HarbixRewardVM::Describe(PartFields& f) { f.Field("_dataSource", &HarbixRewardVM::_dataSource); }

void HarbixRewardVM::Fields(ObservableBinder& binder) {
    binder.Field("_commodity", _commodity);
    binder.Field("_name", _name);
    binder.Field("_namePlural", _namePlural);
    binder.Field("_quantity", _quantity);
    binder.Field("_quantityLabel", _quantityLabel);
    binder.Field("_icon", _icon);
    binder.Field("_headerIcon", _headerIcon);
    binder.Field("_claimed", _claimed);
    ViewModel::Fields(binder);
}

void HarbixRewardVM::OnStarted() {
    _dataSource.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void HarbixRewardVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& reward = *Model();
    _commodity.Set(reward.CommodityKey);
    _name.Set(reward.Name);
    _namePlural.Set(reward.PluralName);
    _quantity.Set(reward.Quantity);
    _quantityLabel.Set(Format("{0:N0}", reward.Quantity));
    _icon.Set(reward.GetIcon());
    _headerIcon.Set(reward.GetHeaderIcon());
    _claimed.Set(reward.Claimed);
    _flyUpAsked = reward.FlyUpEvent.AddListener([this] { FlyUp(); });
}

void HarbixRewardVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _flyUpAsked = {};
}

void HarbixRewardVM::FlyUp() {
    auto& reward = *Model();
    Services::GetService<IRewardService>()->FlyUp({.CommodityKeys{reward.CommodityKey}, .Counts{reward.Quantity}, .Source = Place()->WorldPosition(),
                                                   .Callback = reward.FlyUpComplete,
                                                   .Stationary = IHarbixCommodityService::IsStationary(reward.CommodityKey)});
}

// ---- Targets ----

static std::vector<RewardFlyUpTargetVM*> targets;  // the enabled ones; of each kind the first is flown to

void RewardFlyUpTargetVM::Describe(PartFields& f) {
    f.Field("_targetType", &RewardFlyUpTargetVM::_targetType);
    f.Field("_isNonHeaderTarget", &RewardFlyUpTargetVM::_isNonHeaderTarget);
}

RewardFlyUpTargetVM* RewardFlyUpTargetVM::Primary(RewardFlyUpTarget type) {
    auto found = std::ranges::find(targets, type, &RewardFlyUpTargetVM::_targetType);
    return found == targets.end() ? nullptr : *found;
}

void RewardFlyUpTargetVM::Enter(bool primary) {
    std::erase(targets, this);
    targets.insert(primary ? targets.begin() : targets.end(), this);
}

void RewardFlyUpTargetVM::OnEnabled() {
    Enter(true);
    _focus = DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([this](const RewardFlyUpEvent& e) {
        if (e.Option == RewardFlyUpEvent::FOCUS_HEADER) Enter(!_isNonHeaderTarget);
        if (e.Option == RewardFlyUpEvent::FOCUS_DEFAULT) Enter(_isNonHeaderTarget);
    });
}

void RewardFlyUpTargetVM::OnDisabled() {
    std::erase(targets, this);
    _focus = {};
    Place()->scale = {1, 1, 1};
}

void RewardFlyUpTargetVM::Hit() {
    _onHit.Raise();
    _bounce.Stop();
    _bounce = Start(Bounce());
}

Routine RewardFlyUpTargetVM::Bounce() {
    for (float left = 1; left > 0; left -= Time::Delta() / 0.2f) {
        const float size = 1 + 0.25f * left * left;
        Place()->scale = {size, size, 1};
        co_await NextFrame();
    }
    Place()->scale = {1, 1, 1};
}

// ---- The swarm ----

void RewardFlyupVM::Describe(PartFields& f) {
    f.Field("_piece", &RewardFlyupVM::_piece);
    f.Field("_maxPieces", &RewardFlyupVM::_maxPieces);
    f.Field("_pieceDelay", &RewardFlyupVM::_pieceDelay);
    f.Field("_flightTime", &RewardFlyupVM::_flightTime);
    f.Field("_scatter", &RewardFlyupVM::_scatter);
}

RewardFlyupVM& RewardFlyupVM::Launch(Plan plan) {
    Node& made = Assets::Load<Template>("globals/commodities/FlyUp")->Instantiate();
    made.SurviveSceneChanges();
    auto& view = *made.Get<RewardFlyupVM>();
    view._plan = std::move(plan);
    view.Start(view.Fly());
    return view;
}

Routine RewardFlyupVM::Fly() {
    co_await NextFrame();
    co_await Seconds(_plan.Delay);
    const int pieces = _plan.Icon && RewardFlyUpTargetVM::Primary(_plan.Target) ? std::min(_plan.Quantity, _maxPieces) : 0;
    if (pieces > 0) Services::GetService<IAudioService>()->PlayCachedSound("scatterpickup");
    for (int i = 0; i < pieces; ++i) {
        const float angle = float(i) * 2.4f;  // no two go the same way
        Start(FlyPiece(Vec2{std::cos(angle), std::sin(angle)} * _scatter * (i % 2 ? 0.6f : 1)));
        co_await Seconds(_pieceDelay);
    }
    co_await Until([this] { return _flying == 0; });
    _plan.OnEnded();
}

Routine RewardFlyupVM::FlyPiece(Vec2 scatter) {
    ++_flying;
    Node& piece = _piece->Instantiate(node);
    auto load = Services::GetService<IAssetService>()->LoadAsset<Sprite>(*_plan.Icon, [&piece](auto& icon) { piece.Get<Image>()->sprite = icon; });
    const Vec3 from = Place()->ToLocal(_plan.Source), out = from + Vec3{scatter.x, scatter.y, 0};
    Vec3 to = out;
    for (float t = 0; t < 1; t += Time::Delta() / _flightTime) {
        if (auto* target = RewardFlyUpTargetVM::Primary(_plan.Target); target && !_plan.Stationary) {
            to = Place()->ToLocal(target->Place()->WorldPosition());
        }
        const float burst = 1 - std::pow(1 - t, 4.f), pull = t * t * t;
        const Vec3 drifting = from + (out - from) * burst;
        const float size = std::min(t * 8, 1.f) * (1 + 0.3f * std::sin(t * Pi));
        piece.Place().position = drifting + (to - drifting) * pull;
        piece.Place().scale = {size, size, 1};
        co_await NextFrame();
    }
    piece.Destroy();
    if (auto* target = RewardFlyUpTargetVM::Primary(_plan.Target); target && !_plan.Stationary) target->Hit();
    Services::GetService<IAudioService>()->PlayCachedSound("lexaro_endgame_tilepoint_transfer", {.Volume = 0.5f});
    _plan.OnLanded();
    --_flying;
}

}
