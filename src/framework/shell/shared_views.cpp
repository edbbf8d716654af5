/*
 * Defines small views that several screens can share, and registers them. Those with a model build
 * on ObservedVM, which binds whatever model its observer delivers; OnModelUpdate then copies the
 * model's values into observables. Presses come back through observables that hold an Action.
 * SwitchBinder works the other way round: it receives a bool and moves nodes itself.
 */
#include "framework/shell/shared_views.h"

#include "engine/app.h"
#include "engine/image.h"
#include "framework/binders/state_binder_base.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/event_branding.h"
#include "framework/shell/expando.h"

namespace Lexaro {

namespace {

// A view model whose model is a field of another view model.
template <class M>
class ObservedVM : public ViewModel<M> {
public:
    // Subclasses without a Describe of their own inherit this one, and `_observer` with it.
    static void Describe(PartFields& f) { PART_FIELDS(f, ObservedVM, _observer); }

protected:
    void OnStarted() override {
        // Bind comes from a base class that depends on M, so the compiler finds it only through
        // `this->`.
        _observer.BindModel([this](const Ref<Object>& model) { this->Bind(model); });
    }

private:
    ObserverOf<ObservableValue> _observer;
};

class BannerVM final : public ObservedVM<BannerModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _text, _bannerColor, _bannerShadowColor, _textColor);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _text.Set(Model()->Text);
        _bannerColor.Set(Model()->BannerColor);
        _bannerShadowColor.Set(Model()->BannerShadowColor);
        _textColor.Set(Model()->TextColor);
    }
    Observable<LocalizableString> _text;
    Observable<Color> _bannerColor, _bannerShadowColor, _textColor;
};

class LogoVM final : public ObservedVM<LogoModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _logoSprite, _logoAnimatedPrefab);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Each update makes new AssetConfig objects from the model's values.
        _logoSprite.Set(Make<AssetConfig>(Model()->LogoSprite));
        _logoAnimatedPrefab.Set(Make<AssetConfig>(Model()->LogoAnimatedPrefab));
    }
    Observable<Ref<AssetConfig>> _logoSprite, _logoAnimatedPrefab;
};

class DynamicContentButtonVM final : public ObservedVM<DynamicContentInfoModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _assetConfig, _hasAsset, _isNew, _onPressed);
        ViewModel::Fields(binder);
    }
    void OnEnabled() override {
        _badgesChanged = DomainEvents::RegisterDomainEventHandler<IngameBadgeChangeEvent>(
            [this](auto&) { UpdateBadge(); });
        // Catches up with badges that changed while no handler was registered.
        UpdateBadge();
    }
    // Gives up the handler from OnEnabled by replacing its connection with an empty one.
    void OnDisabled() override { _badgesChanged = {}; }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _assetConfig.Set(Model()->AssetConfig);
        _hasAsset.Set(bool(Model()->AssetConfig));
        UpdateBadge();
    }
    void UpdateBadge() {
        // Enabling or a badge event can come before there is a model.
        if (Model()) _isNew.Set(!_badges->IsSeen(Model()->NewBadgeCategory, Model()->NewBadgeId));
    }
    // Needs a bound model. The content counts as seen even if the link doesn't open, but the
    // analytics event is sent only if DynamicLinkToID returns true.
    void OpenContent() {
        _badges->AddSeen(Model()->NewBadgeCategory, Model()->NewBadgeId, /*force=*/true);
        if (Service<ITriggerService>()->DynamicLinkToID(Model()->FeatureId)) {
            AnalyticsModule().TrackUIEvent(Model()->AnalyticsModel);
        }
    }
    Observable<Ref<AssetConfig>> _assetConfig;
    Observable<bool> _hasAsset, _isNew;
    Observable<Action<>> _onPressed{{this, &DynamicContentButtonVM::OpenContent}};
    Service<IIngameBadgesService> _badges;
    Connection _badgesChanged;
};

class IsModelLoadedVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, IsModelLoadedVM, _modelSource); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isModelLoaded); }
    void OnStarted() override {
        if (!_modelSource.HasObservable()) return Log::Error("Model source is not set");
        // A null model sets this back to false.
        _modelSource.BindModel([this](const Ref<Object>& model) { _isModelLoaded.Set(bool(model)); });
    }
    ObserverOf<ObservableValue> _modelSource;
    Observable<bool> _isModelLoaded;
};

// Keeps its state in itself, not in a model. It starts closed, and each press reverses it.
class OpenableElementVM final : public ViewModel<Object> {
    enum class Status : int32_t { OPENED = 0, CLOSED = 1 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _status, _onPressed);
        ViewModel::Fields(binder);
    }
    Observable<Status> _status{Status::CLOSED};
    Observable<Action<>> _onPressed{
        [this] { _status.Set(_status == Status::CLOSED ? Status::OPENED : Status::CLOSED); }};
};

// Shows a switch: the knob slides from one end of the track to the other, and the track changes its colour.
class SwitchBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, SwitchBinder, _track, _knob, _offColor, _onColor);
    }

private:
    void OnBind(bool on) override {
        _isOn = on;
        // Ends a slide still under way, which would otherwise go on moving the knob towards the
        // old state.
        StopAll();
        // The first value places the knob at once, because there is no earlier position to slide
        // from. An inactive switch doesn't slide either.
        if (_position && IsActiveAndEnabled()) {
            Start(SlideKnob(on));
        } else {
            PlaceKnob(on);
        }
    }
    void OnDisabled() override {
        // Puts the knob at its end, so that an interrupted slide doesn't leave it halfway.
        if (_position) PlaceKnob(_isOn);
    }
    Routine SlideKnob(float to) {
        constexpr float slideSeconds = 0.15f;
        // `from` is read once, so a switch reversed in mid-slide starts from where the knob is.
        // With frames of 0.03 seconds, `t` grows by 0.2 each time.
        for (float from = *_position, t = 0; t < 1; t += Time::Delta() / slideSeconds) {
            // Fast at first, then slower: at half the time, the knob has covered 0.5 * 1.5 = 0.75
            // of the way.
            PlaceKnob(Lerp(from, to, t * (2 - t)));
            co_await NextFrame();
        }
        // The loop ends without drawing `t` = 1, so this sets the exact end.
        PlaceKnob(to);
    }
    void PlaceKnob(float position) {
        _position = position;
        Vec2 track = _track->Rect()->Size();
        // The knob travels the track's width less its height, around the centre. On a track of 100
        // by 40, it goes from -30 to 30.
        _knob->Rect()->anchoredPosition = Vec2{(track.x - track.y) * (position - 0.5f), 0};
        _track->color = Lerp(_offColor, _onColor, position);
    }

    Weak<Image> _track;
    Weak<Node> _knob;
    Color _offColor, _onColor;
    // Empty until the first OnBind.
    std::optional<float> _position;  // 0 is off, 1 is on
    bool _isOn = false;
};

}

void RegisterSharedViews() {
    RegisterDropdown();
    Assets::RegisterData<DLCDataCommon>("DLCDataCommon");
    REGISTER_PARTS(BannerVM, DynamicContentButtonVM, Expando);
    // These are templates, so they are registered under names spelled out without the <>.
    Parts::Register<ExpandoContent<>>("ExpandoContent");
    Parts::Register<ExpandoLoader<>>("ExpandoLoader");
    REGISTER_PARTS(IsModelLoadedVM, LogoVM, OpenableElementVM, SwitchBinder);
}

}
