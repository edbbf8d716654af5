/*
 * Runs effects of the engine in a hidden window and checks them by what comes out: the colour of a
 * drawn pixel, a count of particles, or the state that SDL and SDL_mixer report. The fixture gives
 * each test a canvas and unloads the scene afterwards. The tests pass time with App::Step in fixed
 * lengths, and those with sound call RegisterEngine before they load their clips.
 */
#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/audio.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/register.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

struct Effects : testing::Test {
    Effects() {
        // The canvas node exists by now, because member initializers run before this body.
        Display::OpenHidden(366, 650);
        canvas.Add<Canvas>();
    }
    ~Effects() override { Scene::UnloadAll(); }
    Node& canvas = Node::New("Canvas");

    // The centre of the window: 366 / 2 = 183 and 650 / 2 = 325.
    static Color32 Middle() { return Display::Picture().Row(325)[183]; }
};

}

TEST_F(Effects, MaterialsChangeColours) {
    auto& image = Node::New("Image", &canvas).Add<Image>();
    image.color = Color{1, 0, 0, 1};
    auto material = Make<Material>();
    image.material = material;

    material->Set("_Hue", 120.f);
    EXPECT_GT(Middle().g, Middle().r + 50);

    // The hue stays set. Without saturation the colour is a grey, whose channels are equal.
    material->Set("_Sat", 0.f);
    EXPECT_EQ(Middle().g, Middle().r);
}

TEST_F(Effects, ParticlesAreEmittedAndExpire) {
    auto& particles = Node::New("Particles", &canvas).Add<UiParticles>();
    particles.playOnAwake = false;
    particles.loop = false;
    particles.burst = 5;
    particles.rate = 10;
    particles.Clear();
    particles.Stop();
    particles.Play();

    EXPECT_EQ(particles.ParticleCount(), 5);
    // Half a second at 10 particles a second adds 5 to the burst of 5.
    for (int i = 0; i < 5; ++i) App::Step(0.1);
    EXPECT_EQ(particles.ParticleCount(), 10);
    // Two more seconds outlast both the emission, which doesn't loop, and the last particle.
    for (int i = 0; i < 20; ++i) App::Step(0.1);
    EXPECT_EQ(particles.ParticleCount(), 0);
    EXPECT_FALSE(particles.IsPlaying());
}

TEST_F(Effects, SilentMusicPausesAndOnlyItsPlayerStopsIt) {
    RegisterEngine();
    const auto music = Assets::Load<AudioClip>("sounds/rush_music/sound");
    auto& source = Node::New("Sound").Add<AudioSource>();
    auto& next = Node::New("Next").Add<AudioSource>();
    // The second player takes the music over from the first. Silence pauses the music, and a
    // volume above 0 resumes it at once, without a step.
    for (auto* player : {&source, &next}) {
        player->clip = music;
        player->loop = true;
        player->volume = 0;
        player->Play();
        EXPECT_TRUE(Mix_PausedMusic());
        player->volume = 0.5f;
        EXPECT_TRUE(Mix_PlayingMusic() && !Mix_PausedMusic());
    }
    App::SetPaused(true);
    EXPECT_TRUE(Mix_PausedMusic());
    next.volume = 0.6f;  // fades go on
    EXPECT_TRUE(Mix_PausedMusic());
    App::SetPaused(false);
    EXPECT_TRUE(Mix_PlayingMusic() && !Mix_PausedMusic());

    // The music belongs to the other player by now, so this leaves it playing.
    source.Stop();
    EXPECT_TRUE(Mix_PlayingMusic());
    next.node->DestroyNow();
    EXPECT_FALSE(Mix_PlayingMusic());

    // While the game is paused and silent, its audio device is closed.
    App::SetPaused(true);
    App::Step(0.1);
    App::SetPaused(false);
    // Its volume is still 0.5 from the loop, so the music isn't paused for silence.
    source.Play();
    EXPECT_TRUE(Mix_PlayingMusic() && !Mix_PausedMusic());
}

TEST_F(Effects, SoundsFindAnotherDeviceWhenTheirsIsGone) {
    RegisterEngine();
    auto& source = Node::New("Sound").Add<AudioSource>();
    source.clip = Assets::Load<AudioClip>("sounds/times_up/sound");
    source.Play();
    constexpr SDL_AudioDeviceID device = 2;  // SDL gives this id to the first device that a program opens
    ASSERT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_PLAYING);

    SDL_CloseAudioDevice(device);
    SDL_Event lost;
    // The zeroes also say that the event is about an output and not a capture device.
    SDL_zero(lost);
    lost.type = SDL_AUDIODEVICEREMOVED;
    lost.adevice.which = device;
    Display::Events().Raise(lost);

    // The new device gets the id that has just become free, so the same number is checked.
    source.Play();
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_PLAYING);

    // While the game is paused, the device is closed as soon as it is silent.
    App::SetPaused(true);
    App::Step(0.1);
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_PLAYING);

    source.Stop();
    App::Step(0.1);
    // SDL also reports this status for an id that isn't open.
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_STOPPED);

    App::SetPaused(false);
    source.Play();
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_PLAYING);

    // Otherwise it stays open while the player thinks, and is closed when nobody has played for a while.
    source.Stop();
    const auto rest = [](int seconds) {
        for (int i = 0; i < seconds; ++i) App::Step(1);
    };
    // The limit lies between 100 and 130 silent seconds.
    rest(100);
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_PLAYING);
    rest(30);
    EXPECT_EQ(SDL_GetAudioDeviceStatus(device), SDL_AUDIO_STOPPED);
}
