// Binders that load content while a screen runs: animated logos, templates with their models,
// videos, and textures from the network. A logo or template that can't be loaded is tried again
// when the connection changes.
#include "engine/clip.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/video_player.h"
#include "framework/assets/api/load_asset_task.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/assets/api/video_config.h"
#include "framework/assets/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/view_model.h"
#include "platform/network/api/network_events.h"

namespace Harbix {

namespace {

using Lexaro::LoadAssetTask;

// Calls retry on each connectivity event, whatever the change was, for as long as the caller keeps
// the returned Connection. The callers therefore test a failure flag before they load again.
Connection WhenConnectionChanges(Function<void()> retry) {
    return DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>(
        [retry = std::move(retry)](auto&) { retry(); });
}

// Shows a logo. While the state is true, an animated version replaces the still picture. If there is no
// still picture, the animated version is always shown.
class AssetLogoStateBinder final : public StateBinderBase {
    // MakeInstance turns these into the clip names "Intro" and "Idle", so the ClipPlayer in a logo
    // template needs clips with those names.
    enum class AnimatorAssetLogoDefaultState : int32_t { INTRO = 0, IDLE = 1 };

public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, AssetLogoStateBinder, _prefabSource, _imageSource, _setNativeSize, _preserveAspect,
            _startsWithIntro);
        f.Method("TriggerIntroAnimation", &AssetLogoStateBinder::TriggerIntroAnimation);
        f.Method("PlayLogoAnimation", &AssetLogoStateBinder::PlayLogoAnimation);
    }
    // Takes effect when the next instance is made; one that is already on screen goes on as it is.
    // MakeInstance uses the request once and then returns to the default.
    void TriggerIntroAnimation() { _nextState = AnimatorAssetLogoDefaultState::INTRO; }
    // Pauses the animation, or lets it go on from where it was paused.
    void PlayLogoAnimation(bool play) {
        // Kept even when there is no instance, so that MakeInstance can start a later one paused.
        _isAnimated = play;
        if (auto* player = Player()) player->enabled = play;
    }

private:
    void OnCreated() override { Target().enabled = false; }
    void OnStart() override {
        _prefabSource.Bind<Ref<AssetConfig>>([this](auto& config) { LoadPrefab(config); });
        _imageSource.Bind<Ref<AssetConfig>>([this](auto& config) { LoadImage(config); });
        // Loads only the part that failed, with the value its source has now.
        _connectivity = WhenConnectionChanges([this] {
            if (_failedPrefab) LoadPrefab(_prefabSource.GetValue<Ref<AssetConfig>>());
            if (_failedImage) LoadImage(_imageSource.GetValue<Ref<AssetConfig>>());
        });
    }
    void OnBind(bool state) override {
        _state = state;
        Render();
    }

    // Removes the old animation before the new one is loaded, since it belongs to the earlier
    // config. With no config, Render goes back to the still picture if there is one.
    void LoadPrefab(const Ref<AssetConfig>& config) {
        _failedPrefab = false;
        _prefab = nullptr;
        RemoveInstance();
        if (!config) return Render();
        _prefabLoad = LoadAssetTask<Template>(
            *config,
            [this](auto& prefab) {
                _prefab = prefab;
                Render();
            },
            [this] { _failedPrefab = true; }, AssetContext::GetParentContext(*this));
    }
    void LoadImage(const Ref<AssetConfig>& config) {
        _failedImage = false;
        if (!config) {
            Target().sprite = nullptr;
            return Render();
        }
        _imageLoad = LoadAssetTask<Sprite>(
            *config,
            [this](auto& sprite) {
                Target().sprite = sprite;
                // The sprite must be in place first, because the native size is taken from it.
                if (_setNativeSize) Target().SetNativeSize();
                Target().preserveAspect = _preserveAspect;
                Render();
            },
            [this] { _failedImage = true; }, AssetContext::GetParentContext(*this));
    }

    // Brings the node in line with _state, _prefab, _instance and the sprite, so it can follow a
    // change to any of them, in whatever order the loads are answered. For example, with an image
    // source and a true state but no template yet, the still picture stays. When the template
    // arrives, the next call makes the instance and hides the picture.
    void Render() {
        const bool isAlwaysAnimated = !_imageSource.HasObservable();
        if (!_state && !isAlwaysAnimated) {
            RemoveInstance();
        } else if (_prefab && !_instance) {
            MakeInstance();
        }
        Target().enabled = !_instance && *Target().sprite;
    }
    void MakeInstance() {
        _instance = &_prefab->Instantiate(node);
        // A template without a ClipPlayer is shown too, just without a clip. The pause is applied
        // last, so that an earlier PlayLogoAnimation(false) also holds for a new instance.
        if (auto* player = Player()) {
            player->PlayNamed(_nextState == AnimatorAssetLogoDefaultState::INTRO ? "Intro" : "Idle");
            player->enabled = _isAnimated;
        }
        _nextState = DefaultState();
    }
    void RemoveInstance() {
        if (_instance) _instance->Destroy();
        // Cleared at once, so that Render sees in the same call that no instance is left and can
        // show the still picture.
        _instance = nullptr;
    }
    AnimatorAssetLogoDefaultState DefaultState() const {
        return _startsWithIntro ? AnimatorAssetLogoDefaultState::INTRO : AnimatorAssetLogoDefaultState::IDLE;
    }
    ClipPlayer* Player() const {
        return _instance ? _instance->GetFirstInChildren<ClipPlayer>(true) : nullptr;
    }
    Image& Target() const { return *node->Get<Image>(); }

    ObserverOf<Ref<AssetConfig>> _prefabSource, _imageSource;
    bool _setNativeSize = true, _preserveAspect = false, _startsWithIntro = true;
    AnimatorAssetLogoDefaultState _nextState = AnimatorAssetLogoDefaultState::INTRO;
    bool _isAnimated = true;
    bool _state = false, _failedPrefab = false, _failedImage = false;
    Ref<Template> _prefab;
    Weak<Node> _instance;
    Connection _prefabLoad, _imageLoad, _connectivity;
};

// Loads a template, makes its tree below the node, and binds a model to the view model in it.
class AssetPrefabBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, AssetPrefabBinder, _dataSource, _modelSource, _loadingState, _onLoaded, _onLoadFailed);
    }

private:
    void OnStarted() override {
        _dataSource.Bind<Ref<AssetConfig>>([this](auto& config) { Load(config); });
        _connectivity = WhenConnectionChanges([this] {
            if (_failed) Load(_dataSource.GetValue<Ref<AssetConfig>>());
        });
    }

    // Resets _failed, so that a retry which fails sets it again and waits for the next change.
    // Without a valid config no load begins, and _loadingState remains true.
    void Load(const Ref<AssetConfig>& config) {
        _failed = false;
        // Drops the earlier load, so that its late answer can't replace the tree that is asked for
        // now.
        _load = {};
        _loadingState.Set(true);
        if (!config || !config->IsValid()) return;
        _load = LoadAssetTask<Template>(
            *config, [this](auto& prefab) { ShowInstance(*prefab); },
            [this] {
                _failed = true;
                // After a failure no tree is left, and _loadingState stays true until a later load
                // succeeds.
                RemoveInstance();
                _onLoadFailed.InvokeAction();
            },
            AssetContext::GetParentContext(*this));
    }
    // The previous tree stays on screen until the new one is here to replace it. The model is read
    // once and bound before _loadingState and _onLoaded tell others, so they find a tree that
    // already has its model.
    void ShowInstance(const Template& prefab) {
        RemoveInstance();
        _instance = &prefab.Instantiate(node);
        auto* view = _instance->GetFirstInChildren<ViewModel<>>();
        if (const auto model = _modelSource.GetValue(); view && model) view->Bind(model);
        _loadingState.Set(false);
        _onLoaded.InvokeAction(_instance);
    }
    void RemoveInstance() {
        if (_instance) _instance->Destroy();
        _instance = nullptr;
    }

    ObserverOf<Ref<AssetConfig>> _dataSource;
    ObserverOf<ObservableValue> _modelSource;
    ObserverOf<bool> _loadingState;  // true until the tree is shown
    ObserverOf<Action<Weak<Node>>> _onLoaded;
    ActionObserver _onLoadFailed;
    bool _failed = false;
    Weak<Node> _instance;
    Connection _load, _connectivity;
};

// Shows a video, and a spinner while it is loading.
class AssetVideoBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, AssetVideoBinder, _dataSource, _videoPlayer, _rawImage, _spinner, _onVideoLoaded);
    }

private:
    void OnStarted() override {
        // Both handlers are connected before the source is bound, because the first config may
        // start Prepare at once and its answer must find them.
        _prepared = _videoPlayer->prepared.Connect([this] {
            ShowSpinner(false);
            _rawImage->texture = _videoPlayer->Picture();
            _videoPlayer->Play();
            if (_onVideoLoaded) _onVideoLoaded->StartDefaultTweeningSequence();
        });
        _error = _videoPlayer->failed.Connect([this](const Text& error) {
            ShowSpinner(false);
            Log::Error("A film can't be shown", {{"error", error}, {"film", *_videoPlayer->url}});
        });
        _dataSource.Bind<Ref<VideoConfig>>([this](auto& config) {
            if (!config || config->Address().Empty()) return;
            _videoPlayer->url = config->Address();
            // Comes before Prepare: if the player answered within that call, a spinner shown
            // afterwards would stay on top of a running video.
            ShowSpinner(true);
            _videoPlayer->Prepare();
        });
    }
    void OnDisabled() override { _videoPlayer->Stop(); }
    void ShowSpinner(bool isVisible) {
        if (_spinner) _spinner->SetActive(isVisible);
    }

    ObserverOf<Ref<VideoConfig>> _dataSource;
    // _videoPlayer and _rawImage must be set, as they are used without a test. _spinner and
    // _onVideoLoaded may be left out.
    Weak<VideoPlayer> _videoPlayer;
    Weak<RawImage> _rawImage;
    Weak<Node> _spinner;
    Weak<Tweener> _onVideoLoaded;
    Connection _prepared, _error;
};

// Loads the picture at a URL, and offers it as a texture that other components can bind.
class ObservableTextureLoader final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ObservableTextureLoader, _observer); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _texture, _aspectRatio, _isTextureLoaded);
    }
    void OnStarted() override {
        _observer.Bind<Text>([this](const Text& url) { Load(url); });
    }
    // An empty URL lowers _isTextureLoaded, but _texture and _aspectRatio keep the values of the
    // last picture.
    void Load(const Text& url) {
        if (url.Empty()) {
            _load = {};  // the previous picture may still be loading
            return _isTextureLoaded.Set(false);
        }
        Lexaro::CompressedImageDto image;
        image.OriginalUrl = url;
        _load = Service<IAssetService>()->LoadTextureFromUrl(
            image,
            [this](const Ref<Texture>& texture) {
                if (!texture) return;  // the previous texture stays
                // The flag is set last, so that whoever waits for it finds the texture and its
                // ratio in place. A picture of 8 by 2 pixels gives the ratio 4.
                _texture.Set(texture);
                _aspectRatio.Set(texture->Size().x / texture->Size().y);
                _isTextureLoaded.Set(true);
            },
            AssetContext::GetParentContext(*this));
    }

    ObserverOf<Text> _observer;
    Observable<Ref<Texture>> _texture;
    Observable<float> _aspectRatio;
    Observable<bool> _isTextureLoaded;
    Connection _load;
};

}

// Must run before a template that names one of these binders is made into nodes, as the names are
// looked up among the registered parts.
void RegisterAssetContentBinders() {
    REGISTER_PARTS(AssetLogoStateBinder, AssetPrefabBinder, AssetVideoBinder, ObservableTextureLoader);
}

}
