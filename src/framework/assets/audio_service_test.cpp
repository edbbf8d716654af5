/*
 * Tests the audio service first, then the binders that call it. The first group uses the real
 * service and reads the result from the audio sources under the lasting node "Sounds", with slow
 * loads simulated by SlowAssets. The second group registers AudioCallLog in place of the service,
 * steps the time by hand and compares the calls as text. Both fixtures register their service
 * before a test shows anything.
 */
#include "framework/assets/audio_service.h"

#include "engine/parts.h"
#include "engine/slider.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/testing.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

namespace {

struct AudioServices : BinderTest {
    Ref<IAudioService> sounds;
    AudioServices() {
        sounds = Make<AudioService>();
        CommonServiceFactory::Register<IAudioService>(sounds);
    }
    // The settings outlive a service, so a test that mutes sounds or changes the loudness would
    // affect the next one.
    ~AudioServices() override {
        for (const char* key : {"SoundsEnabled", "Loudness"}) PlayerPrefsProxy::DeleteKey(key);
    }

    // Returns the clip that each voice plays, or "." for silence. The voices for single sounds come first,
    // then those for loops.
    std::string PlayingClips() {
        std::string clips;
        // The service adds its sources in a fixed order, so the text has seven places for single
        // sounds and then four for loops.
        for (auto* source : Scene::Lasting().Find("Sounds")->GetAll<AudioSource>()) {
            // A muted loop still plays, at volume 0, and has to count as silence here.
            bool isAudible = source->IsPlaying() && source->volume > 0;
            clips += isAudible ? source->clip->Get()->name.Str() : ".";
        }
        return clips;
    }
    static Ref<AudioClip> NewClip(const char* name) {
        auto clip = Make<AudioClip>(nullptr, 10);
        clip->name = name;
        return clip;
    }
};

// Holds each load back until the test calls its function in `pendingLoads`, as if the server were slow.
struct SlowAssets : AssetService {
    std::vector<Function<void()>> pendingLoads;
    Connection Load(const AssetConfig& config, const AssetType& type, Function<void(const Ref<Asset>&)> done,
        const Text& context) override {
        // `type` is held by reference and must outlive the delayed call. The other arguments are
        // copied or moved, because they may be gone by then.
        pendingLoads.push_back([this, config, &type, done = std::move(done), context]() mutable {
            auto load = AssetService::Load(config, type, std::move(done), context);
        });
        return {};
    }
};

}

TEST_F(AudioServices, ANewSoundReplacesTheLeastImportantOne) {
    // Fills all seven voices for single sounds, so that each further sound has to replace one.
    for (int priority : {3, 1, 1, 5, 2, 1, 4}) sounds->PlaySound(NewClip("-"), {.Priority = priority});
    EXPECT_EQ(PlayingClips(), "-------....");

    // The lowest priority is 1, in the voices 1, 2 and 5. The sounds a, b and d take them in turn.
    // The sound c has priority 0, finds nothing less important and is dropped without using up a
    // turn. A null clip is ignored in spite of its high priority.
    sounds->PlaySound(NewClip("a"), {.Priority = 1});
    sounds->PlaySound(NewClip("b"), {.Priority = 1});
    sounds->PlaySound(NewClip("c"), {.Priority = 0});
    sounds->PlaySound(NewClip("d"), {.Priority = 1});
    sounds->PlaySound(nullptr, {.Priority = 9});
    EXPECT_EQ(PlayingClips(), "-ab--d-....");
}

TEST_F(AudioServices, ASoundStartedTwiceAtOnceIsHeardOnce) {
    const auto clip = NewClip("a");
    // The first and the third call have the same clip and the same start, so the third is dropped.
    // The second starts 0.1 seconds later and gets its own voice.
    for (float delay : {0.f, 0.1f, 0.f}) sounds->PlaySound(clip, {.Delay = delay});
    EXPECT_EQ(PlayingClips(), "aa.........");
}

TEST_F(AudioServices, ANewLoopReplacesTheOldestAndMutedLoopsResume) {
    // The loops a to d fill the four voices, and e takes the first one again.
    for (auto* name : {"a", "b", "c", "d", "e"}) sounds->PlaySound(NewClip(name), {.Loop = true});
    EXPECT_EQ(PlayingClips(), ".......ebcd");

    sounds->SetSoundsEnabled(false);
    // While sounds are off, f is dropped for good. The loop g takes the next voice in turn, that
    // of b, and runs silently until sounds are on again.
    sounds->PlaySound(NewClip("f"));
    sounds->PlaySound(NewClip("g"), {.Loop = true});
    EXPECT_EQ(PlayingClips(), "...........");
    // After another start of the game, the sounds are still off.
    EXPECT_FALSE(AudioService().SoundsEnabled());

    sounds->SetSoundsEnabled(true);
    EXPECT_EQ(PlayingClips(), ".......egcd");
}

TEST_F(AudioServices, ALoopStopsOnlyForItsInvoker) {
    // Both loops use the same clip, so only the invoker tells them apart. They take the first two
    // loop voices, and the second one is left after the stop.
    for (int invoker : {1, 2}) sounds->PlayCachedSound("click", {.Loop = true, .Invoker = invoker});
    sounds->StopContinuousCachedSound("click", 1);
    EXPECT_EQ(PlayingClips(), "........sound..");

    // Without an invoker, the change reaches the loop of invoker 2. It runs on at volume 0, which
    // PlayingClips shows as silence.
    sounds->ChangeSoundVolume("click", 0);
    EXPECT_EQ(PlayingClips(), "...........");
}

TEST_F(AudioServices, LoopsLoadWhenAudibleAndStartUnlessStopped) {
    const auto assets = Make<SlowAssets>();
    CommonServiceFactory::Register<IAssetService>(assets);
    sounds->SetSoundsEnabled(false);
    // While sounds are off, the loop is put on the waiting list and nothing is loaded. The volume
    // is changed in that list, so the loop must later start at 1, not at 0.
    sounds->PlayCachedSound("click", {.Loop = true, .Volume = 0});
    sounds->ChangeSoundVolume("click", 1);
    EXPECT_EQ(assets->pendingLoads.size(), 0);

    // Turning sounds on sends the waiting loop through PlayCachedSound again, which now begins its
    // load.
    sounds->SetSoundsEnabled(true);
    sounds->PlayCachedSound("validword", {.Loop = true});
    // The stop removes the loop from the waiting list but doesn't end its load. Two loads are
    // therefore pending, and just one of them leads to a sound.
    sounds->StopContinuousCachedSound("validword");
    EXPECT_EQ(assets->pendingLoads.size(), 2);

    for (auto& load : assets->pendingLoads) load();
    EXPECT_EQ(PlayingClips(), ".......sound...");

    // The last loop arrives while the sounds are off, and starts when they are turned on.
    sounds->StopContinuousCachedSound("click");
    // The second request finds the load already begun, so it only joins the waiting list. There is
    // one new pending load, the last in the list.
    sounds->PlayCachedSound("footernav", {.Loop = true});
    sounds->StopContinuousCachedSound("footernav");
    sounds->PlayCachedSound("footernav", {.Loop = true});
    sounds->SetSoundsEnabled(false);
    // The clip arrives and is kept, but its loop goes back to the waiting list because sounds are
    // off.
    assets->pendingLoads.back()();
    EXPECT_EQ(PlayingClips(), "...........");

    // The clip is there now, so the loop starts without a further load. It takes the second loop
    // voice, since the turn moves on even though the first is free.
    sounds->SetSoundsEnabled(true);
    EXPECT_EQ(PlayingClips(), "........sound..");
}

TEST_F(AudioServices, EnablingSoundsKeepsASoundThatIsStillLoading) {
    const auto assets = Make<SlowAssets>();
    CommonServiceFactory::Register<IAssetService>(assets);
    sounds->PlayCachedSound("click");
    // Sounds are already on, so this call must leave the waiting list of the unfinished load
    // alone. Otherwise the click would be lost.
    sounds->SetSoundsEnabled(true);
    for (auto& load : assets->pendingLoads) load();

    EXPECT_EQ(PlayingClips(), "sound..........");
}

TEST_F(AudioServices, TheLoudnessSliderSetsAndSavesTheVolume) {
    Show(R"("LoudnessVM": {"_slider": "Slider"}, "children": [{"name": "Slider", "Slider": {}}])");
    auto& slider = Part<Slider>("Slider");
    App::Step(0);
    EXPECT_EQ(*slider.value, 1);

    // The sound starts before the slider moves, which shows that a running voice is changed, too.
    // Its own volume of 0.5 times the loudness of 0.5 gives 0.25.
    sounds->PlaySound(NewClip("a"), {.Volume = 0.5f});
    slider.value = 0.5f;
    EXPECT_EQ(*Scene::Lasting().Find("Sounds")->GetAll<AudioSource>()[0]->volume, 0.25f);

    EXPECT_EQ(AudioService().Loudness(), 0.5f);
}

TEST_F(AudioServices, EveryAudioTypeHasASound) {
    Testing::HeardLog log;
    // Plays each value of both enums. A value whose sound can't be found would leave a warning in
    // the log.
    for (auto type : EnumValues<Lexaro::LexaroAudioType>()) Lexaro::LexaroAudioConfig::PlaySound(type);
    for (auto type : EnumValues<Lexaro::LexaroButtonAudioType>()) {
        Lexaro::LexaroAudioConfig::PlayButtonSound(type);
    }
    EXPECT_THAT(log.Messages(LogLevel::Warn), testing::IsEmpty());

    // A missing sound would have been reported, but only once.
    for (int i = 0; i < 2; ++i) sounds->PlayCachedSound("no such sound");
    EXPECT_EQ(log.Messages(LogLevel::Warn).size(), 1);
}

// ---- Binders ----

namespace {

// Writes down which sounds are asked for, and when.
struct AudioCallLog : IAudioService {
    std::string calls;
    // Times in the log are counted from here, so they don't depend on what ran before.
    const double startTime = Frame::Now();
    bool SoundsEnabled() const override { return true; }
    void SetSoundsEnabled(bool) override {}
    float Loudness() const override { return 1; }
    void SetLoudness(float) override {}
    void PlayCachedSound(const Text& name, const PlayOptions& options) override {
        AddCall(options.Loop ? "loop " : "play ", name);
    }
    void PlaySound(const Ref<AudioClip>&, const PlayOptions&) override {}
    void StopContinuousCachedSound(const Text& name, int) override { AddCall("stop ", name); }
    void ChangeSoundVolume(const Text&, float volume, int) override { AddCall("volume ", volume); }
    template <class T>
    void AddCall(const char* what, const T& value) {
        // An entry has the form "2.5 play click; ". The delay of a sound isn't written, so the
        // time is that of the call.
        calls += Concat(Frame::Now() - startTime, ' ', what, value, "; ");
    }
};

struct AudioBinders : BinderTest {
    Ref<AudioCallLog> callLog = Make<AudioCallLog>();
    AudioBinders() { CommonServiceFactory::Register<IAudioService>(callLog); }
    void Wait(double seconds) {
        // Steps of half a second make the times in the log multiples of 0.5.
        for (double t = 0; t < seconds; t += 0.5) App::Step(0.5);
    }
    // Empties the log as well, so each check sees just the calls since the one before.
    std::string ConsumeCalls() { return std::exchange(callLog->calls, ""); }
};

}

TEST_F(AudioBinders, ASoundRepeatsAfterItsCooldown) {
    Show(R"("AudioFileStateBinder": {"_dataSource": "@_event", "_defaultAudio": {"Name": "click"},
        "_delay": 0.5, "_cooldown": 2, "_repeatCount": 2})");
    App::Step(0);

    // The event is raised every half second from 0 to 6. Of these 13 times, three lead to a sound:
    // at 0, 2.5 and 4.5.
    for (int i = 0; i < 13; ++i) {
        vm->_event.Raise();
        Wait(0.5);
    }
    EXPECT_EQ(ConsumeCalls(), "0 play click; 2.5 play click; 4.5 play click; ");

    // An inactive screen forgets the cooldown.

    vm->_event.Raise();
    // At 6.5 the sound has just been played, so without this switch the second event would fall
    // into the cooldown.
    screen->SetActive(false);
    screen->SetActive(true);
    vm->_event.Raise();
    EXPECT_EQ(ConsumeCalls(), "6.5 play click; 6.5 play click; ");
}

TEST_F(AudioBinders, LoopsStopWhenTheirTimeStateOrScreenEnds) {
    Show(R"("AudioFileStateBinder": {
            "_dataSource": "@_event", "_defaultAudio": {"Name": "a"}, "_loopPlayTime": 3},
        "ContinuousAudioFileStateBinder": {
            "_dataSource": "@_flag", "_activeState": 1, "_audioFile": {"Name": "b"},
            "_volumeSource": "@_float", "_volumeMultiplier": 0.5})");
    App::Step(0);

    vm->_event.Raise();
    vm->_flag.Set(true);
    vm->_float.Set(1);
    // Lets the time pass the 3 seconds of the first loop, which must stop by itself while the
    // second goes on. The volume of 1 is multiplied by 0.5 before it is sent.
    Wait(4);
    EXPECT_EQ(ConsumeCalls(), "0 loop a; 0 loop b; 0 volume 0.5; 3 stop a; ");

    vm->_flag.Set(false);
    vm->_flag.Set(true);
    // Destroying the screen stops both loops. This includes the first one, which had already
    // stopped at 3.
    screen->DestroyNow();
    EXPECT_EQ(ConsumeCalls(), "4 stop b; 4 loop b; 4 stop a; 4 stop b; ");
}

TEST_F(AudioBinders, SoundsPlayAtPercentagesAndInStates) {
    Show(R"("MultipleAudioFilePercentBinder": {"_rangeToObserve": "@_float", "_audios": [
            {"AudioFile": {"Name": "end"}, "Percent": 1},
            {"AudioFile": {"Name": "low"}, "Percent": 0.25},
            {"AudioFile": {"Name": "middle"}, "Percent": 0.5}]},
        "MultipleAudioFileStateBinder": {
            "_dataSource": "@_number", "_states": [1, 2], "exposedProperties": ["AudioFile"],
            "_invoker": "@_event",
            "_properties": [{"AudioFile": {"Name": "one"}}, {"AudioFile": {"Name": "two"}}]})");
    App::Step(0);

    // The percentages are deliberately out of order. The step from 0.2 to 0.3 passes 0.25, and the
    // step to 1.5 passes 0.5 and 1, which play in rising order. Going back to 0.9 plays nothing.
    for (float value : {0.1f, 0.2f, 0.3f, 1.5f, 0.9f}) vm->_float.Set(value);
    // The number and the event together give one sound. The value 2 stands second in `_states`, so
    // it is the second file.
    vm->_number.Set(2);
    vm->_event.Raise();
    EXPECT_EQ(ConsumeCalls(), "0 play low; 0 play middle; 0 play end; 0 play two; ");
}

TEST_F(AudioBinders, MusicFadesOutAndRestartsWithItsState) {
    Show(R"("MusicFileStateBinder": {
        "_dataSource": "@_number", "_audioClip": {"Name": "m"}, "_states": [0, 1], "_properties": [
            {"VolumeStart": 1, "VolumeEnd": 1},
            {"VolumeStart": 1, "VolumeEnd": 0, "FadeTime": 1}]})");
    App::Step(0);

    vm->_number.Set(1);
    // Two seconds go beyond the fade of one second. Halfway the volume is 0.5, and at its end the
    // loop is stopped, so returning to state 0 has to start it again.
    Wait(2);
    vm->_number.Set(0);
    EXPECT_EQ(
        ConsumeCalls(), "0 loop m; 0 volume 1; 0 volume 1; 0.5 volume 0.5; 1 stop m; 2 loop m; 2 volume 1; ");
}

TEST_F(AudioBinders, ButtonsClick) {
    // Uses the real button template, so the test also fails if that template loses its click
    // sound.
    auto& button = Assets::Load<Template>("ui/common/Button")->Instantiate();
    auto& touch = button.Add<TouchManager>();
    App::Step(0);

    touch.TouchUp.Raise(touch);
    EXPECT_EQ(ConsumeCalls(), "0 play click; ");
}
