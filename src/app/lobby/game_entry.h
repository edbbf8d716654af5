// Takes the player into a game: loads the word list and the game's scene, then waits for the scene's intro.
#pragma once
#include "app/lobby/scenes.h"
#include "base/routine.h"

namespace Lexaro {

class DictionaryManager;

class GameEntry : public Tracked {
public:
    static constexpr float MaxIntroSeconds = 20;  // seconds; if the intro takes longer, the entry has failed

    explicit GameEntry(Scenes& scenes) : _scenes(scenes) {}

    // Calls `entered` once: true when the player is in the game, false if something failed. A new call of
    // Begin, or Stop, cancels the entry. Then `entered` isn't called.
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
        Routines introLimit;
    };
    // Wraps `step` in a callback that does nothing if this attempt has ended by then.
    template <class T>
    Answer<T> Then(void (GameEntry::*step)(T));

    void OnWordsLoaded(Ref<DictionaryManager> words);
    void OnBoardSceneLoaded(bool loaded);
    void OnCommonWordsLoaded(Ref<DictionaryManager> words);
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
