// Binders that replace the materials of graphics, or set their properties.
#include "base/numbers.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/particles.h"
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/picture_layers.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

class ImageMaterialBinder final : public WithTarget<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_image");
        PART_FIELDS(f, ImageMaterialBinder, _material, _keepImageEnabledOnNull);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        _material.Bind<Ref<Material>>([this](const Ref<Material>& material) {
            if (!_target) return;
            _target->enabled = material || _keepImageEnabledOnNull;
            if (material) _target->material = material;
        });
    }
    ObserverOf<Ref<Material>> _material;
    bool _keepImageEnabledOnNull = false;
};

enum class MaterialPropertyType { FLOAT = 0, INT = 1 };
ENUM_NAMES(MaterialPropertyType, FLOAT, INT)

class MaterialPropertyBinder final : public WithTarget<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_control");
        PART_FIELDS(f, MaterialPropertyBinder, _dataSource, _propertyName, _propertyType, _shared, _normalize,
            _minValue, _maxValue, _reachMinAt, _reachMaxAt, _ignoreInitial, _activeState, inverseState);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        if (!_target) return;
        if (!*_target->material) {
            _target->material = Make<Material>();
        } else if (!_shared) {
            _target->material = (*_target->material)->Copy();
        }
        _isIgnoringValues = _ignoreInitial;
        _dataSource.Bind<int>([this](int value) { SetProperty(float(value)); });
        _dataSource.Bind<int64_t>([this](int64_t value) { SetProperty(float(value)); });
        _dataSource.Bind<float>([this](float value) { SetProperty(value); });
        _dataSource.Bind<bool>([this](bool on) { SetProperty(on ? _reachMaxAt : _reachMinAt); });
        _dataSource.BindEnum([this](int state) {
            SetProperty((state == _activeState) != inverseState ? _reachMaxAt : _reachMinAt);
        });
        _isIgnoringValues = false;
    }
    void SetProperty(float value) {
        if (_isIgnoringValues || !_target || !*_target->material) return;
        if (_normalize && _reachMaxAt != _reachMinAt) {
            value = (value - _reachMinAt) / (_reachMaxAt - _reachMinAt) * (_maxValue - _minValue);
        }
        value = std::clamp(value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
        auto& material = **_target->material;
        if (_propertyType == MaterialPropertyType::INT) {
            material.Set(_propertyName, SaturatedInt(value));
        } else {
            material.Set(_propertyName, value);
        }
        _target->MarkDirty();
    }
    ObserverOf<int, int64_t, float, bool, AnyEnum> _dataSource;
    Text _propertyName;
    MaterialPropertyType _propertyType{};
    bool _shared = false;  // changes the material itself, and so all graphics that use it
    // With _normalize, the range _reachMinAt to _reachMaxAt is mapped to 0 to _maxValue - _minValue. Whether
    // mapped or not, the value is then limited to the range _minValue to _maxValue.
    bool _normalize = false;
    float _minValue = 0, _maxValue = 1;
    // A bool or an enumeration counts as _reachMaxAt when it is on, and as _reachMinAt when it is off.
    float _reachMinAt = 0, _reachMaxAt = 1;
    bool _ignoreInitial = false;  // don't set the value that the source has at the start
    bool _isIgnoringValues = false;
    int _activeState = 0;
    bool inverseState = false;
};

enum class SupportedPropertyType : int32_t { Color = 0, Float = 1, Vector = 2 };
ENUM_NAMES(SupportedPropertyType, Color, Float, Vector)

// Sets up to four properties in the graphic's own copy of its material. Clips may change their values.
class UIMaterialExposer final : public WithTarget<Component, Graphic> {
public:
    struct PropertyValue {
        Text _name;
        Engine::Color _value;  // a Float property uses only the first component
        SupportedPropertyType _type = SupportedPropertyType::Float;
        static void Describe(PartFields& f) { PART_FIELDS(f, PropertyValue, _name, _value, _type); }
        friend bool operator==(const PropertyValue&, const PropertyValue&) = default;
    };
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_graphic");
        PART_FIELDS(f, UIMaterialExposer, _prop0, _prop1, _prop2, _prop3);
    }

private:
    void OnEnabled() override { OnLateTick(); }
    void OnDisabled() override {
        if (_target && _originalMaterial) _target->material = std::exchange(*_originalMaterial, nullptr);
        _originalMaterial.reset();
        _lastAssigned.clear();
    }
    void OnLateTick() override {
        if (!_target) _target = node->Get<Graphic>();
        std::vector<PropertyValue> values;
        for (auto& value : {_prop0, _prop1, _prop2, _prop3}) {
            if (!value._name.Empty()) values.push_back(value);
        }
        if (!_target || values == _lastAssigned) return;
        if (!_originalMaterial) _originalMaterial = *_target->material;
        auto ownMaterial = *_originalMaterial ? (*_originalMaterial)->Copy() : Make<Material>();
        for (auto& value : values) {
            if (value._type == SupportedPropertyType::Float) {
                ownMaterial->Set(value._name, value._value.r);
            } else {
                ownMaterial->Set(value._name, value._value);
            }
        }
        _target->material = ownMaterial;
        _lastAssigned = std::move(values);
    }
    PropertyValue _prop0, _prop1, _prop2, _prop3;
    std::vector<PropertyValue> _lastAssigned;
    std::optional<Ref<Material>>
        _originalMaterial;  // the graphic's original material, restored by OnDisabled
};

// Makes particles show one picture over another, or the only one that there is.
class ParticleSystemOverlayMaterialBinder final : public WithTarget<Component, Particles> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_system");
        PART_FIELDS(f, ParticleSystemOverlayMaterialBinder, _foregroundSource, _backgroundSource, _background,
            _foreground, _adjustX, _adjustY, _adjustScale);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        UpdateSprite();
        _foregroundSource.Bind<Ref<Sprite>>(
            [this](const Ref<Sprite>& sprite) { ReplaceLayer(_foreground, sprite); });
        _backgroundSource.Bind<Ref<Sprite>>(
            [this](const Ref<Sprite>& sprite) { ReplaceLayer(_background, sprite); });
    }
    void ReplaceLayer(Ref<Sprite>& layer, const Ref<Sprite>& sprite) {
        if (!sprite) return;
        layer = sprite;
        UpdateSprite();
    }
    void UpdateSprite() {
        if (!_target || (!_background && !_foreground)) return;
        if (_background && _foreground) {
            _target->sprite = MakeLayered(*_background, *_foreground, /*tint=*/{}, LayerMode::Normal,
                /*tiled=*/false, {_adjustX, _adjustY}, _adjustScale);
        } else {
            _target->sprite = _background ? _background : _foreground;
        }
    }
    ObserverOf<Ref<Sprite>> _foregroundSource, _backgroundSource;
    Ref<Sprite> _background, _foreground;
    // The shift of the foreground, in parts of the background's size, and its scale.
    float _adjustX = 0, _adjustY = 0, _adjustScale = 1;
};

}

void RegisterMaterialBinders() {
    REGISTER_PARTS(
        ImageMaterialBinder, MaterialPropertyBinder, UIMaterialExposer, ParticleSystemOverlayMaterialBinder);
}

}
