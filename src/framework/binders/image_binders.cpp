// Binders for what pictures show: sprites, textures, materials, and how much of them.
#include "base/numbers.h"
#include "engine/app.h"
#include "engine/image.h"
#include "engine/renderer.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/mesh.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void Mesh::Describe(PartFields& f) {
    PART_FIELDS(f, Mesh, Points, Triangles, Tint);
    f.Check(&Mesh::Check);
}

void Mesh::Check() const {
    const bool isWhole = Triangles.size() % 3 == 0;
    if (!isWhole || std::ranges::any_of(Triangles, [&](int at) { return at < 0 || size_t(at) >= Points.size(); })) {
        throw FormatError("each triangle of a mesh needs three of its points, counted from 0");
    }
}

VertexBuffer Mesh::Buffer() const {
    VertexBuffer buffer;
    for (Vec2 point : Points) buffer.AddVertex({.position = point, .color = Tint, .uv0 = {}, .uv1 = {}});
    buffer.triangles.assign(Triangles.begin(), Triangles.end());
    return buffer;
}

namespace {

class ImageSpriteBinder final : public Aimed<Component, Image> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_image");
        PART_FIELDS(f, ImageSpriteBinder, _sprite, _preserveAspect, _setNativeSize, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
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

class ImageMaterialBinder final : public Aimed<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_image");
        PART_FIELDS(f, ImageMaterialBinder, _material, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        _material.Bind<Ref<Material>>([this](const Ref<Material>& material) {
            if (!_target) return;
            _target->enabled = material || _keepImageEnabledOnNull;
            if (material) _target->material = material;
        });
    }
    ObserverOf<Ref<Material>> _material;
    bool _keepImageEnabledOnNull = false;
};

class ImageFillBinder final : public Aimed<Component, Image> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_control");
        PART_FIELDS(f, ImageFillBinder, _dataSource, _inverse, _minMax);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        _dataSource.Bind<float>([this](float value) {
            if (_inverse) value = 1 - value;
            if (_minMax.y > std::max(0.f, _minMax.x)) value = Lerp(_minMax.x, _minMax.y, value);
            if (_target) _target->fillAmount = value;
        });
    }
    ObserverOf<float> _dataSource;
    bool _inverse = false;
    Vec2 _minMax;  // the fill for 0 and 1; none: these themselves
};

// ---- One of several looks ----

struct ImageProperties {
    Ref<Sprite> Sprite;
    ObserverOf<Ref<Engine::Sprite>, Ref<AssetConfig>> SpriteObserver;  // instead of all the rest; an AssetConfig is loaded
    Engine::Color Color;
    Ref<Engine::Material> Material;

    static void Describe(PartFields& f) {
        PART_FIELDS(f, ImageProperties, Sprite, SpriteObserver, Color, Material);
    }
};

class MultipleImageStatesBinder final : public Aimed<MultipleStatesBinderBase<ImageProperties>, Image> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
        PART_FIELDS(f, MultipleImageStatesBinder, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        if (_target && Exposes("Sprite") && !*_target->sprite && !_keepImageEnabledOnNull) _target->enabled = false;
    }
    void Bind(int i) override {
        if (!_target) return;
        auto& option = _properties[size_t(i)];
        _load = {};
        if (Exposes("SpriteObserver") && option.SpriteObserver.HasObservable()) {
            if (!option.SpriteObserver.IsValue<Ref<AssetConfig>>()) return Show(option.SpriteObserver.GetValue<Ref<Sprite>>());
            if (!_keepImageEnabledOnNull) _target->enabled = false;
            if (auto config = option.SpriteObserver.GetValue<Ref<AssetConfig>>()) return Load(*config);
        }
        if (Exposes("Sprite")) Show(option.Sprite);
        if (Exposes("Color")) ColorMultiplier::Show(*_target, option.Color);
        if (Exposes("Material")) _target->material = option.Material;
    }
    void Show(const Ref<Sprite>& sprite) {
        if (!_keepImageEnabledOnNull) _target->enabled = sprite != nullptr;
        _target->sprite = sprite;
    }
    void Load(const AssetConfig& config) {
        _load = _assets->LoadAsset<Sprite>(config, [this](auto& sprite) {
            if (sprite && _target) Show(sprite);
        }, AssetContext::GetParentContext(*this));
    }
    bool _keepImageEnabledOnNull = false;
    Service<IAssetService> _assets;
    Connection _load;
};

// ---- Properties of materials ----

enum class MaterialPropertyType { FLOAT = 0, INT = 1 };
ENUM_NAMES(MaterialPropertyType, FLOAT, INT)

class MaterialPropertyBinder final : public Aimed<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_control");
        PART_FIELDS(f, MaterialPropertyBinder, _dataSource, _propertyName, _propertyType, _shared, _normalize,
            _minValue, _maxValue, _reachMinAt, _reachMaxAt, _ignoreInitial, _activeState, inverseState);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        if (!_target) return;
        if (!*_target->material) _target->material = Make<Material>();
        else if (!_shared) _target->material = (*_target->material)->Copy();
        _ignoring = _ignoreInitial;
        _dataSource.Bind<int>([this](int value) { Set(float(value)); });
        _dataSource.Bind<int64_t>([this](int64_t value) { Set(float(value)); });
        _dataSource.Bind<float>([this](float value) { Set(value); });
        _dataSource.Bind<bool>([this](bool on) { Set(on ? _reachMaxAt : _reachMinAt); });
        _dataSource.BindEnum([this](int state) { Set((state == _activeState) != inverseState ? _reachMaxAt : _reachMinAt); });
        _ignoring = false;
    }
    void Set(float value) {
        if (_ignoring || !_target || !*_target->material) return;
        if (_normalize && _reachMaxAt != _reachMinAt) value = (value - _reachMinAt) / (_reachMaxAt - _reachMinAt) * (_maxValue - _minValue);
        value = std::clamp(value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
        auto& material = **_target->material;
        if (_propertyType == MaterialPropertyType::INT) material.Set(_propertyName, SaturatedInt(value));
        else material.Set(_propertyName, value);
        _target->MarkDirty();
    }
    ObserverOf<int, int64_t, float, bool, AnyEnum> _dataSource;
    Text _propertyName;
    MaterialPropertyType _propertyType{};
    bool _shared = false;                          // whoever has the same material changes, too
    bool _normalize = false;                       // the reach becomes the distance between the values, from 0; then cut to these
    float _minValue = 0, _maxValue = 1;
    float _reachMinAt = 0, _reachMaxAt = 1;        // also what flags and enumerations stand for
    bool _ignoreInitial = false, _ignoring = false;
    int _activeState = 0;
    bool inverseState = false;
};

constexpr auto ShowMesh = [](MeshFilter& filter, const Ref<Mesh>& mesh) {
    filter.mesh = mesh ? mesh->Buffer() : VertexBuffer();
    App::PictureChanged();
};

// What shows nothing is not there.
template <class T, class A>
void ShowOnly(T& part, Property<Ref<A>> T::*what, const Ref<A>& asset) {
    part.enabled = asset != nullptr;
    if (asset) part.*what = asset;
}

}

void RegisterImageBinders() {
    REGISTER_PARTS(ImageSpriteBinder, ImageMaterialBinder, ImageFillBinder);
    Chooses("ImageSpriteStateBinder", {"_target", "_activeSprite", "_inactiveSprite", "_ignoreInactive"},
            [](Image& image, const Ref<Sprite>& sprite) { image.sprite = sprite; });
    REGISTER_PARTS(MultipleImageStatesBinder, MaterialPropertyBinder);

    Follows("SpriteBinder", "_sprite", "_image",
            [](SpriteRenderer& renderer, const Ref<Sprite>& sprite) { ShowOnly(renderer, &SpriteRenderer::sprite, sprite); });
    Follows("RawImageTextureBinder", "_texture", "_rawImage",
            [](RawImage& image, const Ref<Texture>& texture) { ShowOnly(image, &RawImage::texture, texture); });
    Selects("MultipleSpriteStatesBinder", "_target",
            Sets{"Sprite", [](SpriteRenderer& renderer, const Ref<Sprite>& sprite) { renderer.sprite = sprite; }},
            Sets{"Color", [](SpriteRenderer& renderer, Color color) { renderer.color = color; }},
            Sets{"OrderInLayer", [](SpriteRenderer& renderer, int order) { renderer.sortingOrder = order; }});

    Assets::RegisterData<Mesh>("Mesh");
    Follows("MeshBinder", "_mesh", "_meshFilter", ShowMesh);
    Selects("MultipleMeshStatesBinder", "_targetFilter",
            Sets{"Mesh", [](MeshFilter& filter, const Ref<Mesh>& mesh) { ShowMesh(filter, mesh); }},
            Sets{"Material", [](MeshFilter& filter, const Ref<Material>& material) {
                if (auto* renderer = filter.node->Get<MeshRenderer>()) renderer->material = material;
            }});
}

}
