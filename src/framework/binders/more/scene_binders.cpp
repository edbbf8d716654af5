// Binders for sprites, meshes, particles and trails.
#include "engine/app.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/renderer.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/effect_binders.h"
#include "framework/binders/more/mesh.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void Mesh::Describe(PartFields& f) {
    PART_FIELDS(f, Mesh, Points, Triangles, Tint);
    f.Check(&Mesh::CheckTriangles);
}

// The index list is read in groups of three, and each entry must lie between 0 and the number of
// points minus 1. With 4 points, {0, 1, 2, 0, 2, 3} passes, while {0, 1, 4} and a list of five
// entries throw. A mesh without triangles passes, even if it has no points.
void Mesh::CheckTriangles() const {
    const bool isWhole = Triangles.size() % 3 == 0;
    auto isMissing = [&](int index) { return index < 0 || size_t(index) >= Points.size(); };
    if (!isWhole || std::ranges::any_of(Triangles, isMissing)) {
        throw FormatError("each triangle of a mesh needs three of its points, counted from 0");
    }
}

// Adds one vertex per point, in the order of Points, so the triangle indices can be copied as they
// are. Skipping or merging points here would break them. All vertices share Tint and have zero
// texture coordinates. The result is a copy, so later changes to the mesh don't show until it is
// converted again.
VertexBuffer Mesh::ToVertexBuffer() const {
    VertexBuffer buffer;
    for (Vec2 point : Points) buffer.AddVertex({.position = point, .color = Tint, .uv0 = {}, .uv1 = {}});
    buffer.triangles.assign(Triangles.begin(), Triangles.end());
    return buffer;
}

namespace {

// A null mesh empties the filter, so the former shape doesn't stay.
constexpr auto ShowMesh = [](MeshFilter& filter, const Ref<Mesh>& mesh) {
    filter.mesh = mesh ? mesh->ToVertexBuffer() : VertexBuffer();
    App::RequestRedraw();
};

// Starts or stops all particle systems on its node and below.
class ParticleSystemsPlayStateBinder final : public StateBinderBase {
    void OnBind(bool state) override {
        // The systems are looked up at each call, so one that is added later keeps its own state
        // until the next call.
        for (auto* particles : node->GetInChildren<Particles>(true)) {
            if (state) {
                particles->Play();
            } else {
                particles->Stop();
            }
        }
    }
};

// Pictures can come as a sprite, an asset config or an image to load from a URL. All three end in
// SetMaterialTexture, which decides by the kind of renderer where the picture goes.
class RendererBinder final : public WithTarget<Component, Renderer> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_renderer");
        PART_FIELDS(f, RendererBinder, _sprite, _material, _materialColor, _rendererColor, _textureSlot);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        // Without a target nothing is bound, because the callbacks below work on it.
        if (!_target) return;
        _material.Bind<Ref<Material>>(
            [this](const Ref<Material>& material) { SetMaterial(*_target, material); });
        _rendererColor.Bind<Color>([this](Color color) {
            // Renderers of other kinds ignore this color; _materialColor is the one that reaches
            // them, through the material.
            if (auto* sprite = dynamic_cast<SpriteRenderer*>(_target.Get())) sprite->color = color;
        });
        _materialColor.Bind<Color>([this](Color color) { _target->OwnMaterial().SetMainColor(color); });
        _sprite.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { SetMaterialTexture(sprite); });
        _sprite.Bind<Ref<AssetConfig>>([this](const Ref<AssetConfig>& config) {
            // A null config changes nothing: the picture stays, and _load keeps the connection of
            // the previous request.
            if (!config) return;
            _load = _assets->LoadAsset<Sprite>(
                *config, [this](auto& sprite) { SetMaterialTexture(sprite); },
                AssetContext::GetParentContext(*this));
        });
        // Unlike an asset config, this source delivers a texture, so it uses the other overload of
        // SetMaterialTexture.
        _sprite.Bind<Ref<Lexaro::CompressedImageDto>>([this](const Ref<Lexaro::CompressedImageDto>& image) {
            if (!image) return;
            _load = _assets->LoadTextureFromUrl(
                *image, [this](auto& texture) { SetMaterialTexture(texture); },
                AssetContext::GetParentContext(*this));
        });
    }
    // Particles take the sprite itself. Other renderers get just its texture, without any region
    // that the sprite may cut out of it. Null leaves the current picture in place.
    void SetMaterialTexture(const Ref<Sprite>& sprite) {
        if (auto* particles = dynamic_cast<Particles*>(_target.Get()); particles && sprite) {
            particles->sprite = sprite;
        } else if (sprite) {
            SetMaterialTexture(sprite->texture);
        }
    }
    void SetMaterialTexture(const Ref<Texture>& texture) {
        if (auto* particles = dynamic_cast<Particles*>(_target.Get()); particles && texture) {
            // Particles are given their picture as a sprite, so the bare texture is wrapped in a
            // new one.
            particles->sprite = Make<Sprite>(texture);
        } else if (texture && _target) {
            _target->OwnMaterial().Set(_textureSlot.OrIfEmpty("_MainTex"), texture);
        }
    }
    ObserverOf<Ref<Sprite>, Ref<AssetConfig>, Ref<Lexaro::CompressedImageDto>> _sprite;
    ObserverOf<Ref<Material>> _material;
    ObserverOf<Color> _materialColor, _rendererColor;
    Text _textureSlot;
    Service<IAssetService> _assets;
    // Shared by both kinds of loading, so a new request of either kind replaces the connection of
    // the one before.
    Connection _load;
};

}

void RegisterSceneBinders() {
    REGISTER_PARTS(ParticleSystemsPlayStateBinder, RendererBinder);
    Follows("SpriteBinder", "_sprite", "_image", [](SpriteRenderer& renderer, const Ref<Sprite>& sprite) {
        // Null hides the renderer but leaves its last sprite set; the next sprite shows it again.
        // Each update therefore overwrites an enabled flag that was set elsewhere.
        renderer.enabled = sprite != nullptr;
        if (sprite) renderer.sprite = sprite;
    });
    // Here a null sprite is assigned like any other, and the renderer's enabled flag isn't
    // touched.
    Selects("MultipleSpriteStatesBinder", "_target",
        Sets{"Sprite", [](SpriteRenderer& renderer, const Ref<Sprite>& sprite) { renderer.sprite = sprite; }},
        Sets{"Color", [](SpriteRenderer& renderer, Color color) { renderer.color = color; }},
        Sets{"OrderInLayer", [](SpriteRenderer& renderer, int order) { renderer.sortingOrder = order; }});
    Assets::RegisterData<Mesh>("Mesh");
    Follows("MeshBinder", "_mesh", "_meshFilter", ShowMesh);
    Selects("MultipleMeshStatesBinder", "_targetFilter",
        Sets{"Mesh", [](MeshFilter& filter, const Ref<Mesh>& mesh) { ShowMesh(filter, mesh); }},
        Sets{"Material", [](MeshFilter& filter, const Ref<Material>& material) {
                 // The target is the filter, but the material belongs to the MeshRenderer on the
                 // same node. Without one, the material is ignored.
                 if (auto* renderer = filter.node->Get<MeshRenderer>()) renderer->material = material;
             }});
    // Switches just its target, whereas ParticleSystemsPlayStateBinder also reaches the systems
    // below its node.
    Switches("ParticleSystemStateBinder", "_target", [](Particles& particles, bool on) {
        if (on) {
            particles.Play();
        } else {
            particles.Stop();
        }
    });
    Selects("ParticleSystemEmissionBinder", "_target",
        Sets{"RatePerSecond", [](Particles& particles, float rate) { particles.rate = rate; }});
    Selects("MultipleParticleSystemStatesBinder", "_particleSystem",
        Sets{"StartColor", [](Particles& particles, Color color) { particles.startColor = color; }},
        Sets{"Material",
            [](Particles& particles, const Ref<Material>& material) { SetMaterial(particles, material); }});
    Selects("MultipleTrailRendererStatesBinder", "_target",
        Sets{"Gradient", [](TrailRenderer& trail, const Gradient& gradient) { trail.gradient = gradient; }});
    // The number becomes the width itself and isn't multiplied by the former one: 0.5 gives a
    // width of 0.5, whatever it was before.
    Follows("TrailWidthScaleBinder", "_scale", "_target",
        [](TrailRenderer& trail, float width) { trail.width = width; });
}

}
