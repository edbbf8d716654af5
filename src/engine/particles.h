// Many small pictures that fly by themselves, such as sparks, confetti or coins.
#pragma once
#include "engine/gradient.h"
#include "engine/renderer.h"

namespace Engine {

// Each particle gets a random value between min and max.
struct Span {
    static void Describe(PartFields& f);
    float min = 0, max = 0;
    friend bool operator==(const Span&, const Span&) = default;
};

class Particles : public Renderer {
public:
    static void Describe(PartFields& f);

    Property<Ref<Sprite>> sprite{this};
    Property<bool> playOnAwake{this, true};
    Property<bool> loop{this, true};
    Property<float> duration{this, 1};  // seconds of a round, after which a loop begins again
    Property<float> rate{this, 10};     // new particles a second
    Property<int> burst{this, 0};       // additional ones at the start of each round
    Property<int> maxParticles{this, 200};
    Property<Span> lifetime{this, {1, 1}};
    Property<Span> speed{this, {100, 100}};
    Property<Span> direction{this, {0, 360}};  // in degrees, 0 to the right, anticlockwise
    Property<Span> startSize{this, {16, 16}};
    Property<Span> startRotation{this};
    Property<Span> spin{this};  // degrees a second
    Property<Vec2> area{this};  // the size of the area around the node where particles start
    Property<Vec2> gravity{this};
    Property<Color> startColor{this};
    Property<Gradient> colorOverLife{this};
    Property<Curve> sizeOverLife{this};

    void Play();
    void Stop();  // makes no new particles; the others fly on
    void Clear();
    void Emit(int count);
    bool IsPlaying() const { return _isPlaying; }
    int ParticleCount() const { return int(_particles.size()); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTick() override;
    void OnDraw(Painter& painter) override;

private:
    struct Particle {
        Vec2 place, velocity;
        float age = 0, life = 1, size = 1, turn = 0, spin = 0;
    };
    std::vector<Particle> _particles;
    bool _isPlaying = false;
    double _playStart = 0;  // when Play was called
    double _roundStart = 0;  // when the current round began
    float _dueParticles = 0;  // how much of the next particle is due
    VertexBuffer _mesh;
};

// Particles in a canvas.
class UiParticles : public Particles {};

}
