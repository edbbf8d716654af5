// Binders that set the sprite or the texture of an image, or how much of it is filled.
#include "engine/image.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

class ImageSpriteBinder final : public WithTarget<Component, Image> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_image");
        PART_FIELDS(f, ImageSpriteBinder, _sprite, _preserveAspect, _setNativeSize, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        // Without a sprite the image is switched off, or stays on with its old sprite if
        // _keepImageEnabledOnNull is set. The native size comes last because it depends on the
        // sprite just assigned.
        _sprite.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) {
            if (!_target) return;
            _target->enabled = sprite || _keepImageEnabledOnNull;
            _target->preserveAspect = _preserveAspect;
            if (!sprite) return;
            _target->sprite = sprite;
            if (_setNativeSize) _target->SetNativeSize();
        });
    }
    ObserverOf<Ref<Sprite>> _sprite;
    bool _preserveAspect = false, _setNativeSize = false, _keepImageEnabledOnNull = false;
};

class ImageFillBinder final : public WithTarget<Component, Image> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_control");
        PART_FIELDS(f, ImageFillBinder, _dataSource, _inverse, _minMax);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        _dataSource.Bind<float>([this](float value) {
            // Inverting comes before the range. With _inverse and a _minMax of (0.2, 0.6), a value
            // of 0.25 becomes 0.75 and then 0.2 + 0.75 * 0.4 = 0.5.
            if (_inverse) value = 1 - value;
            // The range counts only if its upper end is above both 0 and the lower end, so (0.6,
            // 0.2) is ignored just like (0, 0).
            if (_minMax.y > std::max(0.f, _minMax.x)) value = Lerp(_minMax.x, _minMax.y, value);
            if (_target) _target->fillAmount = value;
        });
    }
    ObserverOf<float> _dataSource;
    bool _inverse = false;
    Vec2 _minMax;  // the fill amounts for the values 0 and 1; (0, 0): the value itself
};

// ---- One of several looks ----

struct ImageProperties {
    // Within this struct the field's name hides the type, which is why the types below are written
    // with Engine.
    Ref<Sprite> Sprite;
    // If the screen file links it, its sprite is shown and the other properties are ignored. An AssetConfig
    // is loaded first.
    ObserverOf<Ref<Engine::Sprite>, Ref<AssetConfig>> SpriteObserver;
    Engine::Color Color;
    Ref<Engine::Material> Material;

    static void Describe(PartFields& f) {
        PART_FIELDS(f, ImageProperties, Sprite, SpriteObserver, Color, Material);
    }
};

class MultipleImageStatesBinder final : public WithTarget<MultipleStatesBinderBase<ImageProperties>, Image> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, MultipleImageStatesBinder, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        // An image that still has no sprite after the base's start would be a plain rectangle.
        // ShowSprite switches it on again once there is one.
        if (_target && Exposes("Sprite") && !*_target->sprite && !_keepImageEnabledOnNull) {
            _target->enabled = false;
        }
    }
    // Applies option i, which must be a valid index into _properties. Properties that aren't
    // exposed keep the values they had before.
    void Bind(int i) override {
        if (!_target) return;
        auto& option = _properties[size_t(i)];
        // The load of the previous state is dropped, as its sprite could otherwise arrive late and
        // replace that of this state.
        _load = {};
        if (Exposes("SpriteObserver") && option.SpriteObserver.HasObservable()) {
            if (!option.SpriteObserver.IsValue<Ref<AssetConfig>>()) {
                return ShowSprite(option.SpriteObserver.GetValue<Ref<Sprite>>());
            }
            // This hides the previous state's sprite while the new one loads. With a null config
            // the method goes on below, where the option's own sprite, if exposed, can switch the
            // image on again.
            if (!_keepImageEnabledOnNull) _target->enabled = false;
            if (auto config = option.SpriteObserver.GetValue<Ref<AssetConfig>>()) return LoadSprite(*config);
        }
        if (Exposes("Sprite")) ShowSprite(option.Sprite);
        if (Exposes("Color")) ColorMultiplier::SetColor(*_target, option.Color);
        if (Exposes("Material")) _target->material = option.Material;
    }
    void ShowSprite(const Ref<Sprite>& sprite) {
        if (!_keepImageEnabledOnNull) _target->enabled = sprite != nullptr;
        _target->sprite = sprite;
    }
    void LoadSprite(const AssetConfig& config) {
        _load = _assets->LoadAsset<Sprite>(
            config,
            [this](auto& sprite) {
                // A load that yields no sprite leaves the image as Bind left it: off, unless
                // _keepImageEnabledOnNull is set.
                if (sprite && _target) ShowSprite(sprite);
            },
            AssetContext::GetParentContext(*this));
    }
    bool _keepImageEnabledOnNull = false;
    Service<IAssetService> _assets;
    Connection _load;
};

}

void RegisterImageBinders() {
    REGISTER_PARTS(ImageSpriteBinder, ImageFillBinder);
    // An empty sprite is assigned like any other here, and this function doesn't switch the image
    // off for it.
    Chooses("ImageSpriteStateBinder", {"_target", "_activeSprite", "_inactiveSprite", "_ignoreInactive"},
        [](Image& image, const Ref<Sprite>& sprite) { image.sprite = sprite; });
    REGISTER_PARTS(MultipleImageStatesBinder);

    Follows(
        "RawImageTextureBinder", "_texture", "_rawImage", [](RawImage& image, const Ref<Texture>& texture) {
            image.enabled = texture != nullptr;  // without a texture it would be a plain rectangle
            // The old texture stays assigned while the image is off.
            if (texture) image.texture = texture;
        });
}

}
