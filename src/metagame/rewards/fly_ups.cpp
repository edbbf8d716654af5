/*
 * Animates the pieces of a reward from a source to a counter on the screen. RewardFlyUpBinder
 * collects bound values into a RewardConfig and hands a copy to the reward service.
 * RewardFlyupVM::Launch creates the view for one plan, whose routines load the picture, show the
 * amount and move each piece. The pieces look up their destination in a shared list of enabled
 * targets, where the order decides which target wins. When a piece lands, its target bounces, and
 * after the last one the plan's OnEnded is called.
 */
#include "metagame/rewards/fly_ups.h"

#include "base/culture.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/audio_service.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/binders/tweener.h"
#include "metagame/api/commodity_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static constexpr float Pi = 3.14159265f;

// ---- Targets ----

// All enabled targets. The first one of a kind is the one to which its fly-ups go.
static std::vector<RewardFlyUpTargetVM*> enabledTargets;

void RewardFlyUpTargetVM::Describe(PartFields& f) {
    PART_FIELDS(f, RewardFlyUpTargetVM, _targetType, _isNonHeaderTarget, _minRewardTime);
}

void RewardFlyUpTargetVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isRewarding, _onHit);
}

RewardFlyUpTargetVM* RewardFlyUpTargetVM::FindPrimary(RewardFlyUpTarget type) {
    auto found = std::ranges::find(enabledTargets, type, &RewardFlyUpTargetVM::_targetType);
    return found == enabledTargets.end() ? nullptr : *found;
}

// Erasing first keeps each target in the list just once. With the list [A, B], SetPrimary(true) on
// B gives [B, A]. A target at the back is still found if no other one of its kind is enabled.
void RewardFlyUpTargetVM::SetPrimary(bool isPrimary) {
    std::erase(enabledTargets, this);
    enabledTargets.insert(isPrimary ? enabledTargets.begin() : enabledTargets.end(), this);
}

void RewardFlyUpTargetVM::OnEnabled() {
    SetPrimary(true);
    // Each enabled target reacts for itself. With a header counter H and a counter P on the page,
    // FOCUS_HEADER moves H to the front and P to the back, and FOCUS_DEFAULT does the reverse.
    _focusConnection =
        DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([this](const RewardFlyUpEvent& e) {
            if (e.Option == RewardFlyUpEvent::FOCUS_HEADER) SetPrimary(!_isNonHeaderTarget);
            if (e.Option == RewardFlyUpEvent::FOCUS_DEFAULT) SetPrimary(_isNonHeaderTarget);
        });
}

void RewardFlyUpTargetVM::OnDisabled() {
    // The list holds plain pointers, so a target has to leave it before it goes away.
    std::erase(enabledTargets, this);
    _focusConnection = {};
    // The bounce may be cut off before its last lines, so the flag and the scale are reset here as
    // well.
    _isRewarding.Set(false);
    // A counter that is fading out must not go on with it when it is shown again.
    if (auto* tweener = node->Get<Tweener>()) tweener->CompleteTween();
    Place()->scale = {1, 1, 1};
}

void RewardFlyUpTargetVM::OnPieceLanded() {
    _onHit.Raise();
    // Pieces can land faster than a bounce ends. The old bounce is stopped so that only one
    // routine writes the scale, and _isRewarding stays true until the last bounce is over.
    _bounce.Stop();
    _bounce = Start(Bounce());
}

Routine RewardFlyUpTargetVM::Bounce() {
    _isRewarding.Set(true);
    for (float left = 1; left > 0; left -= Time::Delta() / _minRewardTime) {
        // The size jumps to 1.25 and falls back quickly at first, then slowly. Halfway through,
        // `left` is 0.5 and the size is 1.0625.
        const float size = 1 + 0.25f * left * left;
        Place()->scale = {size, size, 1};
        co_await NextFrame();
    }
    Place()->scale = {1, 1, 1};
    _isRewarding.Set(false);
}

// ---- The fly-up ----

void RewardFlyupVM::Describe(PartFields& f) {
    PART_FIELDS(
        f, RewardFlyupVM, _piece, _count, _maxPieces, _pieceDelay, _flightTime, _scatter, _extraShowTime);
}

RewardFlyupVM& RewardFlyupVM::Launch(Plan plan) {
    Node& flyUpNode = plan.Kind.Prefab->Instantiate();
    flyUpNode.SurviveSceneChanges();
    auto& view = *flyUpNode.Get<RewardFlyupVM>();
    // The prefab is read from the plan above, before the plan is moved away. Both routines read
    // _plan, so they start only after this line.
    view._plan = std::move(plan);
    view.Start(view.LoadPicture());
    view.Start(view.Fly());
    return view;
}

int RewardFlyupVM::GetFlyupParticlesAmount() const {
    // Gems come in large amounts, so their pieces grow with the square root: 50 gems give 7
    // pieces. The lower bound of 0 keeps a negative quantity out of the root. Other kinds get one
    // piece for each unit, and Fly limits both to _maxPieces.
    return _plan.Kind.Target == RewardFlyUpTarget::STORE_GEMS ? int(std::sqrt(std::max(_plan.Quantity, 0)))
                                                              : _plan.Quantity;
}

const Transform* RewardFlyupVM::FindDestination() const {
    if (_plan.Stationary) return nullptr;
    // The reference is weak. If the custom target disappears during the flight, the pieces turn to
    // the kind's counter.
    if (_plan.CustomTarget) return &_plan.CustomTarget->Place();
    auto* target = RewardFlyUpTargetVM::FindPrimary(_plan.Kind.Target);
    return target ? target->Place() : nullptr;
}

Routine RewardFlyupVM::LoadPicture() {
    // A texture in the plan wins over the kind's icon. The commodity's header icon is loaded only
    // if both are absent.
    _picture = _plan.Texture ? Make<Sprite>(_plan.Texture) : _plan.Kind.Icon;
    auto icon = HarbixRewardModel(_plan.Kind.CommodityKey, 1).GetHeaderIcon();
    if (_picture || !icon) co_return;
    // `load` has to live until the picture has arrived.
    auto load =
        Service<IAssetService>()->LoadAsset<Sprite>(*icon, [this](auto& loaded) { _picture = loaded; });
    co_await Until([this] { return bool(_picture); });
}

Routine RewardFlyupVM::Fly() {
    co_await NextFrame();  // so that Launch has returned before any callback
    co_await Seconds(_plan.Delay);
    const bool canPlay = _plan.Stationary || FindDestination();
    // Without a target the fly-up still runs to its end with no pieces, so that OnEnded is called
    // and nobody waits for it in vain.
    if (!canPlay) Log::Warn("RewardFlyupVM - Play - target is null.", {{"target", _plan.Kind.Target}});
    const bool hasPieces = canPlay && _plan.Kind.ShowParticles;
    const int pieceCount = hasPieces ? std::min(GetFlyupParticlesAmount(), _maxPieces) : 0;

    // The weak reference empties itself when that fly-up is destroyed, and the next one may sound
    // again.
    static Weak<RewardFlyupVM> soundingFlyUp;  // fly-ups that overlap make only one sound
    if (pieceCount > 0 && !soundingFlyUp) {
        soundingFlyUp = this;
        Service<IAudioService>()->PlayCachedSound("scatterpickup");
    }
    if (pieceCount > 0 && _count && !_plan.CustomTarget) Start(ShowCount());
    for (int i = 0; i < pieceCount; ++i) {
        const float angle = float(i) * 2.4f;  // no two pieces fly in the same direction
        const Vec2 direction{std::cos(angle), std::sin(angle)};
        // Pieces with odd numbers burst less far, 90 instead of 150 units with the default
        // scatter, so the burst fills two rings.
        const float reach = i % 2 ? 0.6f : 1;
        Start(FlyPiece(direction * _scatter * reach));
        co_await Seconds(_pieceDelay);
    }
    // FlyPiece raises the count before its first pause, so a piece that was just started is
    // already included.
    co_await Until([this] { return _flyingPieces == 0; });
    if (_plan.UseExtraTime && _extraShowTime > 0) co_await Seconds(_extraShowTime);
    _plan.OnEnded();
}

Routine RewardFlyupVM::ShowCount() {
    // This is the full quantity, even if fewer pieces fly.
    _count->text = Format("+{0:N0}", _plan.Quantity);
    auto& sign = *_count->node->GetInParents<CanvasGroup>();
    auto& place = sign.node->Place();
    const Vec3 from = Place()->ToLocal(_plan.Source);
    for (float t = 0; t < 1; t += Time::Delta() / _flightTime) {
        // The sign starts 48 units above the source and rises by 64 more, slowing down. It is
        // fully visible from an eighth to three quarters of the time, then fades out.
        place.position = from + Vec3{0, 48 + 64 * (1 - (1 - t) * (1 - t)), 0};
        sign.alpha = std::min({1.f, t * 8, (1 - t) * 4});
        co_await NextFrame();
    }
    sign.alpha = 0;
}

Routine RewardFlyupVM::FlyPiece(Vec2 scatter) {
    ++_flyingPieces;
    Node& piece = _piece->Instantiate(node);
    auto& image = *piece.Get<Image>();
    const Vec3 from = Place()->ToLocal(_plan.Source);
    const Vec3 burstEnd = from + Vec3{scatter.x, scatter.y, 0};
    // Stationary pieces keep this value and end where their burst ends. For the others it is
    // replaced as soon as a destination is found.
    Vec3 to = burstEnd;
    for (float t = 0; t < 1; t += Time::Delta() / _flightTime) {
        // The position is read again in each frame, so pieces follow a counter that moves. If the
        // target vanishes, they go on to its last known place.
        if (auto* place = FindDestination()) to = Place()->ToLocal(place->WorldPosition());
        // The burst is nearly over before the pull is felt. At t = 0.5 the burst has reached about
        // 0.94 of its way and the pull only 0.125, and towards t = 1 the pull brings the piece to
        // `to`.
        const float burst = 1 - std::pow(1 - t, 4.f);
        const float pull = t * t * t;
        const Vec3 drifting = from + (burstEnd - from) * burst;
        const float shrink = _plan.Stationary ? std::min((1 - t) * 4, 1.f) : 1;
        const float size = std::min(t * 8, 1.f) * shrink * (1 + 0.3f * std::sin(t * Pi));
        // The picture may arrive during the flight, so it is set in each frame. Until then the
        // piece is transparent instead of a blank square.
        image.sprite = _picture;
        image.color = _picture ? _plan.Kind.Color : Color{0, 0, 0, 0};
        piece.Place().position = drifting + (to - drifting) * pull;
        piece.Place().scale = {size, size, 1};
        co_await NextFrame();
    }
    piece.Destroy();
    if (!_plan.Stationary) {
        auto* target = RewardFlyUpTargetVM::FindPrimary(_plan.Kind.Target);
        // With a custom target the piece has landed elsewhere, so the kind's counter doesn't
        // bounce.
        if (target && !_plan.CustomTarget) target->OnPieceLanded();
        const bool isStar = _plan.Kind.Target == RewardFlyUpTarget::XP;
        Service<IAudioService>()->PlayCachedSound(
            isStar ? "star_reward" : "lexaro_endgame_tilepoint_transfer", {.Priority = -1, .Volume = 0.5f});
    }
    // The count falls only after this call, so OnEnded follows the last OnLanded.
    _plan.OnLanded();
    --_flyingPieces;
}

// ---- Fly-ups in screen files ----

void RewardFlyUpBinder::Describe(PartFields& f) {
    PART_FIELDS(f, RewardFlyUpBinder, _commodity, _quantity, _texture, _delaySource, _stationary, _play,
        _complete, _autoPlay, _useExtraTime);
}

void RewardFlyUpBinder::OnStarted() {
    // These two values only adjust the next fly-up. The commodity, the quantity and the texture
    // may also start one.
    _stationary.Bind<bool>([this](bool value) { _config.Stationary = value; });
    _delaySource.Bind<float>([this](float seconds) { _config.Delay = seconds; });
    _commodity.Bind<Text>([this](const Text& key) {
        _config.CommodityKeys = {key};
        PlayWhenComplete();
    });
    _commodity.Bind<std::vector<Text>>([this](auto& keys) {
        _config.CommodityKeys = keys;
        PlayWhenComplete();
    });
    _quantity.Bind<int>([this](int count) {
        _config.Counts = {count};
        PlayWhenComplete();
    });
    _quantity.Bind<float>([this](float count) {
        // Fractions are cut off, so 2.9 becomes 2.
        _config.Counts = {int(count)};
        PlayWhenComplete();
    });
    _quantity.Bind<std::vector<int>>([this](auto& counts) {
        _config.Counts = counts;
        PlayWhenComplete();
    });
    _texture.Bind<Ref<CompressedImageDto>>([this](const Ref<CompressedImageDto>& image) {
        _hasImage = bool(image);
        // The old texture and its request are dropped first. Otherwise a late answer for the
        // previous image could replace the new one.
        _textureAsset = nullptr;
        _textureConnection = {};
        if (image) {
            _textureConnection = Service<IAssetService>()->LoadTextureFromUrl(
                *image, [this](auto& loaded) { _textureAsset = loaded; });
        }
        PlayWhenComplete();
    });
    _play.Bind([this] { Play(); });
}

void RewardFlyUpBinder::PlayWhenComplete() {
    // The values can arrive in any order, and the one that completes the set starts the fly-up.
    const bool isComplete =
        _autoPlay && _hasImage && !_config.CommodityKeys.empty() && !_config.Counts.empty();
    if (isComplete && node->ActiveInHierarchy()) Play();
}

void RewardFlyUpBinder::Play() {
    // A copy is sent, so later changes of the bound fields don't reach this request. The source is
    // the node's position at this moment.
    RewardConfig config = _config;
    config.Source = Place()->WorldPosition();
    config.UseExtraTime = _useExtraTime;
    // The fly-up can outlast this binder, so the callback holds it weakly.
    config.Callback = [self = Weak(this)] {
        if (self) self->_complete.InvokeAction();
    };
    Service<IRewardService>()->FlyUp(config, _textureAsset);
}

}
