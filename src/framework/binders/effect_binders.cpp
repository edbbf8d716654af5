/*
 * Starts or stops a particle system when a bound state changes, with an optional delay before the
 * start, and can swap its material through a second bound value.
 */
#include "framework/binders/effect_binders.h"

#include "engine/particles.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

void SetMaterial(Renderer& renderer, const Ref<Material>& material) {
    renderer.material = material;
    auto* particles = dynamic_cast<Particles*>(&renderer);
    // The sprite stays as it was if the renderer isn't a Particles, the material is null or it has
    // no main texture.
    if (const auto picture = particles && material ? material->MainTexture() : nullptr) {
        particles->sprite = Make<Sprite>(picture);
    }
}

namespace {

class ParticleSystemPlayStateBinder final : public WithTarget<StateBinderBase, Particles> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_particleSystem");
        PART_FIELDS(f, ParticleSystemPlayStateBinder, _delayTimer, _material);
    }

private:
    void OnStart() override {
        _material.Bind<Ref<Material>>([this](const Ref<Material>& material) {
            if (material && _target) SetMaterial(*_target, material);
        });
    }
    void OnBind(bool state) override {
        if (!_target || !IsActiveAndEnabled()) return;
        // Each new state first cancels a waiting start, so true followed by false within the delay
        // leaves the particles stopped.
        _delayed.Stop();
        if (!state) return _target->Stop();
        if (_delayTimer <= 0) return _target->Play();
        // The target is tested again when the delay ends, because it may be gone by then.
        _delayed = After(_delayTimer, [this] {
            if (_target) _target->Play();
        });
    }
    float _delayTimer = 0;  // seconds
    ObserverOf<Ref<Material>> _material;
    RoutineHandle _delayed;
};

}

void RegisterEffectBinders() {
    REGISTER_PARTS(ParticleSystemPlayStateBinder);
}

}
