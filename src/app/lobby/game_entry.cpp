/*
 * Leads one attempt at a time through asynchronous steps: the word list, the board's scene, a
 * second word list for adventures, and the intro of the scene. Then wraps the steps in callbacks
 * that hold the attempt weakly, so replacing or clearing _attempt is enough to cancel what is
 * still under way. Success and failure both finish in End, which clears the attempt before it
 * reports, so that no late callback can report again.
 */
#include "app/lobby/game_entry.h"

#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/minigame_services.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

using enum NavigationViews;

// A game whose locale is missing or Unknown uses the primary language of the player's profile.
static GameLocale LocaleOf(const GameDetailDto& game) {
    auto locale = game.GameLocale().value_or(GameLocale::Unknown);
    return locale != GameLocale::Unknown ? locale : Service<ILexaroProfileService>()->PrimaryLanguage();
}

template <class T>
Answer<T> GameEntry::Then(void (GameEntry::*step)(T)) {
    return [self = Weak(this), attempt = Weak<Attempt>(_attempt), step](T value) {
        // If attempt A's word list arrives after Begin has started attempt B, the pointers differ
        // and the step is skipped.
        if (!self || !attempt || attempt != self->_attempt.Get()) return;
        try {
            (self.Get()->*step)(std::move(value));
        } catch (...) {
            MainThread::Report("Entering a game");
            // Checked again because the step may have ended the attempt, or even begun a new one,
            // before it threw.
            if (attempt && attempt == self->_attempt.Get()) self->End(false);
        }
    };
}

void GameEntry::Begin(
    Ref<NavigationModel> nav, Ref<GameDetailDto> game, bool fromGame, Function<void(bool)> entered) {
    Stop();
    _attempt = Make<Attempt>(Attempt{std::move(nav), game, fromGame, std::move(entered), {}, {}});
    Service<IDictionaryService>()->UseManager(LocaleOf(*game), false, Then(&GameEntry::OnWordsLoaded));
}

void GameEntry::OnWordsLoaded(Ref<DictionaryManager> words) {
    if (!words) return Fail("The game's word list can't be loaded");
    _attempt->words = std::move(words);
    // A board scene that is already there needs no loading screen.
    if (_scenes.Get(Scenes::Board)) return OnBoardSceneLoaded(true);
    // The second argument runs if the wait is cancelled. It must not be an Answer: StopLoading drops it
    // unused, and an Answer would then report a failure.
    Service<ILoadingScreenService>()->StartLoading(
        this, [self = Weak(this), attempt = Weak<Attempt>(_attempt)] {
            if (self && attempt && attempt == self->_attempt.Get()) self->End(false);
        });
    _scenes.Load(Scenes::Board, [sender = this, next = Then(&GameEntry::OnBoardSceneLoaded)](bool loaded) {
        Service<ILoadingScreenService>()->StopLoading(sender);
        next(loaded);
    });
}

void GameEntry::OnBoardSceneLoaded(bool loaded) {
    if (!loaded) return Fail("Error when trying to load board bundles");
    auto view = _attempt->nav->View;
    // Minigames come this way only after the board's scene has loaded, and EnterMinigame relies on
    // that when it unloads the board.
    if (auto minigame = Scenes::OfMinigame(view)) return EnterMinigame(*minigame);
    if (view != GAME_ARENA_ADVENTURES) return EnterBoard();
    Service<IDictionaryService>()->UseManager(
        LocaleOf(*_attempt->game), true, Then(&GameEntry::OnCommonWordsLoaded));
}

void GameEntry::OnCommonWordsLoaded(Ref<DictionaryManager> words) {
    if (!words) return Fail("Can't load game arena adventures");
    EnterBoard();
}

void GameEntry::EnterBoard() {
    // This reference keeps `nav` valid to the end of the method, even if a call below ends the
    // attempt.
    auto attempt = _attempt;
    auto& nav = *attempt->nav;
    auto* board = _scenes.Get(Scenes::Board);
    if (!board) return Fail("Error when try to load the Lexaro Scene");
    board->ChangeState(SceneStates::UNLOAD_QUICK);
    // The opponent may have moved while the scene was being loaded.
    auto game = Service<IGameDataService>()->GetGameById(nav.Id);
    // The game given to Begin serves if the data service doesn't know the id.
    if (!game) game = attempt->game;
    Service<ILexaroGameService>()->Open(game);
    if (nav.View != GAME_LEXARO) {
        const bool isInstant = GameModeExtensions::IsInstantRoundStart(game->GameMode);
        return Enter(*board, game, /*quick=*/isInstant, /*deeplink=*/false);
    }
    // One reason is enough: coming from another game makes the entry quick even without a popup or
    // a native link.
    bool quick = Service<IPopupsService>()->IsPopupOpen() || nav.IsNativeDeepLink || attempt->fromGame;
    Enter(*board, game, quick, nav.IsNativeDeepLink);
}

void GameEntry::EnterMinigame(Scenes::Kind kind) {
    auto* scene = _scenes.Get(kind);
    if (!scene) return Fail(kind == Scenes::Tumbler ? "Veruvov is not loaded" : "Divu Daro is not loaded");
    _scenes.Get(Scenes::Board)->ChangeState(SceneStates::UNLOAD_FORCE);
    MinigameServiceOf(kind == Scenes::Tumbler ? GameType::RARADID : GameType::WORD_FIND)
        ->InitFromDTO(_attempt->game, _attempt->words);
    Enter(*scene, _attempt->game, /*quick=*/false, /*deeplink=*/false);
}

void GameEntry::Enter(IGameScene& scene, Ref<GameDetailDto> game, bool quick, bool deeplink) {
    // The limit starts first because the scene may call End at once, and then there would be no
    // _attempt left to hold it.
    _attempt->introLimit.Start(LimitIntro());
    scene.Enter(std::move(game), Then(&GameEntry::End), quick, deeplink);
}

// Measured in frame time, which stands still while the computer sleeps: the scene can't go on then, either.
Routine GameEntry::LimitIntro() {
    co_await RealSeconds(MaxIntroSeconds);
    Fail("The game's scene doesn't finish its intro");
}

void GameEntry::Fail(std::string_view message) {
    Log::Error(message, {{"navigation_view", _attempt->nav->View}});
    End(false);
}

void GameEntry::End(bool success) {
    // Taken out of the member first, since `entered` may call Begin: the new attempt is then not
    // overwritten. The local reference keeps the old one alive until its callback returns.
    auto attempt = std::exchange(_attempt, nullptr);
    attempt->introLimit.StopAll();
    if (success) {
        Log::Info("AsyncHandleInternalGameNavigate Enter", {{"navigation_view", attempt->nav->View}});
        // The other scenes are hidden only after a success. Views without a minigame belong to the
        // board.
        auto* scene = _scenes.Get(Scenes::OfMinigame(attempt->nav->View).value_or(Scenes::Board));
        _scenes.HideAllExcept(scene, /*popupOpen=*/false);
    }
    attempt->entered(success);
}

void GameEntry::Stop() {
    _attempt = nullptr;
}

}
