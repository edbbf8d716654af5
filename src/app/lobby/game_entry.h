// The way into a listed game: its word list, its scene, and that scene's intro.
#pragma once
#include "app/lobby/scenes.h"
#include "base/routine.h"

namespace Lexaro {

class DictionaryManager;

class GameEntry : public Tracked {
public:
    static constexpr float IntroLimit = 20;  // seconds; a scene that takes longer has failed

    explicit GameEntry(Scenes& scenes) : _scenes(scenes) {}

    // `entered` hears once how it ended, unless the entry is stopped before.
    void Begin(
        Ref<NavigationModel> nav, Ref<GameDetailDto> game, bool fromGame, Function<void(bool)> entered);
    void Stop();

private:
    struct Attempt {
        Ref<NavigationModel> nav;
        Ref<GameDetailDto> game;
        bool fromGame;
        Function<void(bool)> entered;
        Ref<DictionaryManager> words;
        Routines limit;
    };
    // The next step, as an answer that is not heard once the attempt is over.
    template <class T>
    Answer<T> Then(void (GameEntry::*step)(T));

    void OnWords(Ref<DictionaryManager> words);
    void OnBoardScene(bool loaded);
    void OnCommonWords(Ref<DictionaryManager> words);
    void EnterBoard();
    void EnterMinigame(Scenes::Kind kind);
    void Enter(IGameScene& scene, Ref<GameDetailDto> game, bool quick, bool deeplink);
    Routine LimitIntro();
    void Fail(std::string_view message);
    void End(bool success);

    Scenes& _scenes;
    Ref<Attempt> _attempt;
};

}
