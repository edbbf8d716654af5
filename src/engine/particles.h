// Sparks, confetti, coins: many small pictures that fly by themselves.
#pragma once
#include "engine/gradient.h"
#include "engine/renderer.h"

namespace Engine {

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
    Property<float> duration{this, 1};        // of one round of emitting
    Property<float> rate{this, 10};           // new ones a second
    Property<int> burst{this, 0};             // and at once, at the start of each round
    Property<int> maxParticles{this, 200};
    Property<Span> lifetime{this, {1, 1}};
    Property<Span> speed{this, {100, 100}};
    Property<Span> direction{this, {0, 360}};  // degrees, 0 to the right, anticlockwise
    Property<Span> startSize{this, {16, 16}};
    Property<Span> startRotation{this};
    Property<Span> spin{this};                 // degrees a second
    Property<Vec2> area{this};                 // where they start, about the node
    Property<Vec2> gravity{this};
    Property<Color> startColor{this};
    Property<Gradient> colorOverLife{this};
    Property<Curve> sizeOverLife{this};

    void Play();
    void Stop();  // no new ones; those that fly end their way
    void Clear();
    void Emit(int count);
    bool Playing() const { return _playing; }
    int Alive() const { return int(_all.size()); }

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
    std::vector<Particle> _all;
    bool _playing = false;
    double _began = 0, _since = 0;  // the first round; this one
    float _due = 0;
    VertexBuffer _mesh;
};

// The same in a canvas.
class UiParticles : public Particles {};

}
