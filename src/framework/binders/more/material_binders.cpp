// Binders that replace the materials of graphics, or set their properties.
#include "base/numbers.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/particles.h"
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/more/mesh.h"
#include "framework/binders/picture_layers.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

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
        if (!*_target->material) {
            _target->material = Make<Material>();
        } else if (!_shared) {
            _target->material = (*_target->material)->Copy();
        }
        _ignoring = _ignoreInitial;
        _dataSource.Bind<int>([this](int value) { Set(float(value)); });
        _dataSource.Bind<int64_t>([this](int64_t value) { Set(float(value)); });
        _dataSource.Bind<float>([this](float value) { Set(value); });
        _dataSource.Bind<bool>([this](bool on) { Set(on ? _reachMaxAt : _reachMinAt); });
        _dataSource.BindEnum(
            [this](int state) { Set((state == _activeState) != inverseState ? _reachMaxAt : _reachMinAt); });
        _ignoring = false;
    }
    void Set(float value) {
        if (_ignoring || !_target || !*_target->material) return;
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
    bool _ignoring = false;
    int _activeState = 0;
    bool inverseState = false;
};

enum class SupportedPropertyType : int32_t { Color = 0, Float = 1, Vector = 2 };
ENUM_NAMES(SupportedPropertyType, Color, Float, Vector)

// Sets up to four properties in the graphic's own copy of its material. Clips may change their values.
class UIMaterialExposer final : public Aimed<Component, Graphic> {
public:
    struct PropertyValue {
        Text _name;
        Engine::Color _value;  // a Float property uses only the first component
        SupportedPropertyType _type = SupportedPropertyType::Float;
        static void Describe(PartFields& f) { PART_FIELDS(f, PropertyValue, _name, _value, _type); }
        friend bool operator==(const PropertyValue&, const PropertyValue&) = default;
    };
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_graphic");
        PART_FIELDS(f, UIMaterialExposer, _prop0, _prop1, _prop2, _prop3);
    }

private:
    void OnEnabled() override { OnLateTick(); }
    void OnDisabled() override {
        if (_target && _base) _target->material = std::exchange(*_base, nullptr);
        _base.reset();
        _lastAssigned.clear();
    }
    void OnLateTick() override {
        if (!_target) _target = node->Get<Graphic>();
        std::vector<PropertyValue> values;
        for (auto& value : {_prop0, _prop1, _prop2, _prop3}) {
            if (!value._name.Empty()) values.push_back(value);
        }
        if (!_target || values == _lastAssigned) return;
        if (!_base) _base = *_target->material;
        auto own = *_base ? (*_base)->Copy() : Make<Material>();
        for (auto& value : values) {
            if (value._type == SupportedPropertyType::Float) {
                own->Set(value._name, value._value.r);
            } else {
                own->Set(value._name, value._value);
            }
        }
        _target->material = own;
        _lastAssigned = std::move(values);
    }
    PropertyValue _prop0, _prop1, _prop2, _prop3;
    std::vector<PropertyValue> _lastAssigned;
    std::optional<Ref<Material>> _base;  // the graphic's original material, restored by OnDisabled
};

// Makes particles show one picture over another.
class ParticleSystemOverlayMaterialBinder final : public Aimed<Component, Particles> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_system");
        PART_FIELDS(f, ParticleSystemOverlayMaterialBinder, _foregroundSource, _backgroundSource, _background,
            _foreground, _adjustX, _adjustY, _adjustScale);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        Show();
        _foregroundSource.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { Take(_foreground, sprite); });
        _backgroundSource.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { Take(_background, sprite); });
    }
    void Take(Ref<Sprite>& layer, const Ref<Sprite>& sprite) {
        if (!sprite) return;
        layer = sprite;
        Show();
    }
    void Show() {
        if (!_target || !_background) return;
        _target->sprite = _foreground ? Layered(*_background, *_foreground, /*tint=*/{}, LayerMode::Normal,
                                            /*tiled=*/false, {_adjustX, _adjustY}, _adjustScale)
                                      : _background;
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
