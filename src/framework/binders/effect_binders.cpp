// Binders for what stands in a scene or moves by itself: particles, trails, renderers.
#include "engine/particles.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

void Play(Particles& particles, bool on) { on ? particles.Play() : particles.Stop(); }

// Particles draw a picture of their own: the material's.
void Dress(Renderer& renderer, const Ref<Material>& material) {
    renderer.material = material;
    auto* particles = dynamic_cast<Particles*>(&renderer);
    if (const auto picture = particles && material ? material->MainTexture() : nullptr) particles->sprite = Make<Sprite>(picture);
}

// All at or below its node.
class ParticleSystemsPlayStateBinder final : public StateBinderBase {
    void OnBind(bool state) override {
        for (auto* particles : node->GetInChildren<Particles>(true)) Play(*particles, state);
    }
};

class ParticleSystemPlayStateBinder final : public Aimed<StateBinderBase, Particles> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_particleSystem");
        PART_FIELDS(f, ParticleSystemPlayStateBinder, _delayTimer, _material);
    }

private:
    void OnStart() override {
        _material.Bind<Ref<Material>>([this](const Ref<Material>& material) {
            if (material && _target) Dress(*_target, material);
        });
    }
    void OnBind(bool state) override {
        if (!_target || !IsActiveAndEnabled()) return;
        _delayed.Stop();
        if (!state || _delayTimer <= 0) return Play(*_target, state);
        _delayed = After(_delayTimer, [this] {
            if (_target) _target->Play();
        });
    }
    float _delayTimer = 0;  // seconds
    ObserverOf<Ref<Material>> _material;
    RoutineHandle _delayed;
};

class RendererBinder final : public Aimed<Component, Renderer> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_renderer");
        PART_FIELDS(f, RendererBinder, _sprite, _material, _materialColor, _rendererColor, _textureSlot);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        if (!_target) return;
        _material.Bind<Ref<Material>>([this](const Ref<Material>& material) { Dress(*_target, material); });
        _rendererColor.Bind<Color>([this](Color color) {
            if (auto* sprite = dynamic_cast<SpriteRenderer*>(_target.Get())) sprite->color = color;
        });
        _materialColor.Bind<Color>([this](Color color) { _target->OwnMaterial().SetMainColor(color); });
        _sprite.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { SetMaterialTexture(sprite); });
        _sprite.Bind<Ref<AssetConfig>>([this](const Ref<AssetConfig>& config) {
            if (!config) return;
            _load = _assets->LoadAsset<Sprite>(*config, [this](auto& sprite) { SetMaterialTexture(sprite); }, AssetContext::GetParentContext(*this));
        });
        _sprite.Bind<Ref<Lexaro::CompressedImageDto>>([this](const Ref<Lexaro::CompressedImageDto>& image) {
            if (!image) return;
            _load = _assets->LoadTextureFromUrl(*image, [this](auto& texture) { SetMaterialTexture(texture); }, AssetContext::GetParentContext(*this));
        });
    }
    void SetMaterialTexture(const Ref<Sprite>& sprite) {
        if (auto* particles = dynamic_cast<Particles*>(_target.Get()); particles && sprite) particles->sprite = sprite;
        else if (sprite) SetMaterialTexture(sprite->texture);
    }
    void SetMaterialTexture(const Ref<Texture>& texture) {
        if (auto* particles = dynamic_cast<Particles*>(_target.Get()); particles && texture) particles->sprite = Make<Sprite>(texture);
        else if (texture && _target) _target->OwnMaterial().Set(_textureSlot.OrIfEmpty("_MainTex"), texture);
    }
    ObserverOf<Ref<Sprite>, Ref<AssetConfig>, Ref<Lexaro::CompressedImageDto>> _sprite;
    ObserverOf<Ref<Material>> _material;
    ObserverOf<Color> _materialColor, _rendererColor;
    Text _textureSlot;
    Service<IAssetService> _assets;
    Connection _load;
};

}

void RegisterEffectBinders() {
    Switches("ParticleSystemStateBinder", "_target", [](Particles& particles, bool on) { Play(particles, on); });
    REGISTER_PARTS(ParticleSystemsPlayStateBinder, ParticleSystemPlayStateBinder);
    Selects("ParticleSystemEmissionBinder", "_target", Sets{"RatePerSecond", [](Particles& particles, float rate) { particles.rate = rate; }});
    Selects("MultipleParticleSystemStatesBinder", "_particleSystem",
            Sets{"StartColor", [](Particles& particles, Color color) { particles.startColor = color; }},
            Sets{"Material", [](Particles& particles, const Ref<Material>& material) { Dress(particles, material); }});
    Selects("MultipleTrailRendererStatesBinder", "_target",
            Sets{"Gradient", [](TrailRenderer& trail, const Gradient& gradient) { trail.gradient = gradient; }});
    REGISTER_PARTS(RendererBinder);
}

}
