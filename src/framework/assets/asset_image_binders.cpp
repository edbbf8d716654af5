// Binders for pictures that are loaded while a screen runs: sprites from archives and pictures from the
// network. A model or an observer says which picture to show. It stays hidden until it has been loaded.
#include "engine/image.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/assets/register.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_events.h"

namespace Harbix {

namespace {

using Lexaro::CompressedImageDto;

// If loading fails, the binder tries again once immediately, and after that each
// time the connection changes.
template <class Source, class Element>
class ImageBinderBase : public ViewModel<Source> {
public:
    // Each derived class passes its own name for the shared _source field, such as "_sprite" or
    // "_imageDto", and templates use that name.
    static void Describe(PartFields& f, std::string_view source) {
        f.Field(source, &ImageBinderBase::_source);
        PART_FIELDS(f, ImageBinderBase, _setNativeSize, _material, _color, _onLoaded, _onLoadFailed);
    }

protected:
    // Begins to load a picture. Must call FinishLoading in the end, unless the source names no picture.
    virtual Connection Load(const Source& source) = 0;
    virtual void Clear() = 0;  // removes the picture

    // Each load ends here. A first failure sets _isRetry and loads the same source again; a second
    // one finds _isRetry set and goes on to TryComplete, which reports it. _failed then stays
    // true, so the next connection change calls ShowSource, which clears _isRetry and so allows
    // two more attempts.
    void FinishLoading(bool success) {
        _hasPicture = success;
        _failed = !success;
        if (success || _isRetry) return TryComplete();
        _isRetry = true;
        Log::Warn("A picture did not load; once more", {{"node", this->node->Path()}});
        StartLoading();
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isLoaded);
        ViewModel<Source>::Fields(binder);
    }
    void OnCreated() override {
        // Also finds a missing element early: Target throws when the node is created and not when
        // the first picture arrives.
        Target().enabled = false;
        _connectivity = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto&) {
            if (_failedMaterial) LoadMaterial(_material.GetValue<Ref<AssetConfig>>());
            if (_failed) ShowSource(_requestedSource);
        });
    }
    void OnStarted() override {
        _material.Bind<Ref<AssetConfig>>([this](auto& config) { LoadMaterial(config); });
        _color.Bind<Ref<AssetConfig>>([this](auto& config) { LoadColor(config); });
        _source.template Bind<Ref<Source>>([this](auto& source) { ShowSource(source); });
    }
    // A bound model and the _source observer both lead to ShowSource, so the one that came last
    // decides the picture.
    void OnModelBind() override {
        ViewModel<Source>::OnModelBind();
        ShowSource(this->Model());
    }

    Element& Target() {
        auto* element = this->node->template Get<Element>();
        if (!element) {
            throw InvalidOperation(
                Concat(this->node->Path(), " needs a ", TypeName(typeid(Element)), " to show its picture"));
        }
        return *element;
    }

    bool _setNativeSize = false;
    Service<IAssetService> _assets;

private:
    // Takes the source by value, because the retry passes _requestedSource itself, which is
    // assigned here. An empty source removes the picture and lowers _isLoaded without invoking
    // _onLoaded or _onLoadFailed.
    void ShowSource(Ref<Source> source) {
        _requestedSource = std::move(source);
        _isRetry = _failed = false;
        // Counted even if no load follows. If a callback within Load empties the source, the
        // StartLoading that is still running sees another number and doesn't store its connection.
        ++_loadCount;
        _load = {};
        if (_requestedSource) return StartLoading();
        Clear();
        _hasPicture = false;
        Target().enabled = false;
        _isLoaded.Set(false);
    }
    void StartLoading() {
        // Say this load is number 5 and fails within the call to Load. FinishLoading then starts
        // number 6 and stores its connection; back here 5 no longer equals 6, so the finished load
        // doesn't overwrite it.
        int loadNumber = ++_loadCount;
        auto connection = Load(*_requestedSource);
        // The answer may have come within the call and begun another load. The connection of
        // that one must stay.
        if (loadNumber == _loadCount) _load = std::move(connection);
    }

    void LoadMaterial(const Ref<AssetConfig>& config) {
        _failedMaterial = false;
        if (!config || !config->IsValid()) return;
        _materialLoad = _assets->LoadAsset<Material>(
            *config,
            [this](auto& material) {
                // A null answer marks the material for another try when the connection changes.
                // The element keeps the material it has.
                _failedMaterial = !material;
                if (material) Target().material = material;
                // The picture may have come first and be hidden for want of its material. Without
                // this call it would stay hidden.
                if (_hasPicture) TryComplete();
            },
            this->AssetContextName());
    }
    // The picture doesn't wait for the colour: TryComplete looks at the material alone. If the
    // load fails, the element keeps its present colour.
    void LoadColor(const Ref<AssetConfig>& config) {
        if (!config) return;
        _colorLoad = _assets->LoadAsset<Material>(
            *config,
            [this](auto& material) {
                if (material) Target().color = material->MainColor();
            },
            this->AssetContextName());
    }

    // Shows the picture once it is loaded and, if a material is bound, the element has one. The
    // element is enabled before _isLoaded and _onLoaded tell others, so they find it visible.
    void TryComplete() {
        bool isComplete = _hasPicture && (!_material.HasObservable() || *Target().material);
        Target().enabled = isComplete;
        _isLoaded.Set(isComplete);
        if (isComplete) {
            _onLoaded.InvokeAction(Weak<Node>(this->node));
        } else {
            _onLoadFailed.InvokeAction();
        }
    }

    ObserverOf<Ref<Source>> _source;
    ObserverOf<Ref<AssetConfig>> _material, _color;  // both name a material; _color only uses its colour
    ObserverOf<Action<Weak<Node>>> _onLoaded;
    ActionObserver _onLoadFailed;
    Observable<bool> _isLoaded;

    Ref<Source> _requestedSource;
    int _loadCount = 0;  // counts the loads, to tell them apart
    // _failed is the result of the last attempt and leads to a retry on a connection change;
    // _isRetry tells that the immediate second attempt has been used.
    bool _hasPicture = false, _isRetry = false, _failed = false, _failedMaterial = false;
    Connection _load, _materialLoad, _colorLoad, _connectivity;
};

class AssetImageBinder final : public ImageBinderBase<AssetConfig, Image> {
public:
    static void Describe(PartFields& f) {
        ImageBinderBase::Describe(f, "_sprite");
        PART_FIELDS(f, AssetImageBinder, _useSlicesToPreserveAspect, _useSpritePivot);
    }

private:
    Connection Load(const AssetConfig& config) override {
        // Returns without FinishLoading, since trying an invalid config again couldn't help. So
        // there is no retry and no _onLoadFailed.
        if (!config.IsValid()) {
            Log::Warn("AssetImageBinder Error Invalid Asset",
                {{"asset", config.ToString()}, {"asset_name", node->name}});
            return {};
        }
        return _assets->LoadAsset<Sprite>(
            config,
            [this](auto& sprite) {
                // The sprite is set before FitToSprite, which may take the native size from it.
                // FinishLoading comes last, because it makes the picture visible or starts another
                // load.
                Target().sprite = sprite;
                if (sprite) FitToSprite(*sprite);
                FinishLoading(sprite != nullptr);
            },
            AssetContextName());
    }
    void Clear() override { Target().sprite = nullptr; }

    void FitToSprite(const Sprite& sprite) {
        auto& rect = *node->Rect();
        // Remembered at the first sprite, before the size is changed below. Otherwise each further
        // sprite would be scaled to fit the result of the one before.
        if (!_originalSize) _originalSize = rect.LocalRect().Size();
        if (_setNativeSize) Target().SetNativeSize();
        if (_useSlicesToPreserveAspect) {
            // What lies within the sprite's borders fills the node. The borders reach beyond it.
            Vec2 innerSize = sprite.rect.Size() -
                Vec2{sprite.border.left + sprite.border.right, sprite.border.bottom + sprite.border.top};
            // A sprite of 100 by 60 with borders of 20 across and 10 down has an inner size of 80
            // by 50. In a node of 160 by 150 the scales are 2 and 3; the smaller one gives the
            // node 200 by 120, and the inner part 160 by 100 fits the original size. An inner size
            // of zero uses the scale 1 and so avoids a division by zero.
            float scaleX = innerSize.x ? _originalSize->x / innerSize.x : 1;
            float scaleY = innerSize.y ? _originalSize->y / innerSize.y : 1;
            rect.sizeDelta = sprite.rect.Size() * std::min(scaleX, scaleY);
            Target().preserveAspect = false;
        }
        if (_useSpritePivot) rect.pivot = sprite.pivot;
    }

    bool _useSlicesToPreserveAspect = false, _useSpritePivot = false;
    std::optional<Vec2> _originalSize;
};

class CompressedImageBinder final : public ImageBinderBase<CompressedImageDto, RawImage> {
public:
    static void Describe(PartFields& f) {
        ImageBinderBase::Describe(f, "_imageDto");
        PART_FIELDS(f, CompressedImageBinder, _localLoadingImage);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _textureRatio);
        ImageBinderBase::Fields(binder);
    }
    Connection Load(const CompressedImageDto& image) override {
        // The previous picture disappears as soon as a load begins, and the loading image takes
        // its place. Only ShowTexture hides that image again, so it also stays after a failure.
        Clear();
        if (image.OriginalUrl.Empty()) {
            Log::Warn("CompressedImageBinder Error compressedUrl and OriginalURL null or empty",
                {{"asset_name", node->name}});
            return {};
        }
        return _assets->LoadTextureFromUrl(
            image,
            [this](const Ref<Texture>& texture) {
                // Texture, size and ratio are set before FinishLoading, so that they are ready
                // when _onLoaded is invoked.
                if (texture) ShowTexture(texture);
                FinishLoading(texture != nullptr);
            },
            AssetContextName());
    }
    void Clear() override {
        Target().texture = nullptr;
        Target().enabled = false;
        if (_localLoadingImage) _localLoadingImage->SetActive(true);
    }
    void ShowTexture(const Ref<Texture>& texture) {
        Target().texture = texture;
        if (_localLoadingImage) _localLoadingImage->SetActive(false);
        if (_setNativeSize) node->Rect()->sizeDelta = texture->Size();
        // Width divided by height: 6 by 4 pixels give 1.5.
        _textureRatio.Set(texture->Size().x / texture->Size().y);
    }

    Weak<Node> _localLoadingImage;  // shown while the picture is loading
    Observable<float> _textureRatio;
};

}

void RegisterAssetImageBinders() {
    REGISTER_PARTS(AssetImageBinder, CompressedImageBinder);
}

}
