// The root of a minigame's screen. It stays loaded. For each round, it shows the new models of the game's
// service.
#include "app/lobby/api/game_scene.h"
#include "app/lobby/api/tooltip_service.h"
#include "engine/canvas.h"
#include "framework/shell/api/toast_service.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/arenas/star_meter.h"
#include "modes/minigames/music.h"
#include "modes/minigames/register.h"
#include "modes/minigames/tile_view.h"
#include "modes/minigames/tumbler/game_service.h"
#include "modes/minigames/word_find/game_service.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

namespace {

// Enter picks the game's service, listens for its GameReset and asks it to create the room. The
// views stay unbound and the page invisible until OnGameReset binds the new models and fades the
// page in. A change to a leaving state drops the service first and fades the screen out
// afterwards, so _game is already null while the old models are still on show.
class MinigameScene final : public ObservableBehaviour, public IGameScene {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MinigameScene, _gameType, _screen, _page, _headerVM, _countersVM, _starMeterVM,
            _wordBankVM, _wordVM, _playVM, _messagingVM, _startVM, _roundOverVM);
    }

    SceneStates State() const override { return _state; }
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnBackButton(const Ref<NavigationModel>&) override {}

    void Enter(Ref<GameDetailDto>, Answer<bool> callback, bool, bool) override {
        // A FadeOut of the previous round may still be running. StopAll keeps it from hiding the
        // new round, but then it never reaches its own cleanup, so the views are unbound here.
        UnbindViews();
        StopAll();
        Service<ITooltipService>()->DestroyAllTooltips();
        Service<IToastService>()->SetPaused(true);
        _game = MinigameServiceOf(_gameType).As<MinigameGameService>();
        // Connected before BeginCreateRoom, so that a reset raised during that call isn't missed.
        _gameReset = _game->GameReset.Connect([this] { OnGameReset(); });
        SetOpacity(*_page, 0);
        // A screen that is still active, for example in an interrupted FadeOut, goes straight to
        // full opacity instead of starting again from 0.
        if (!_screen->node->ActiveSelf()) {
            Start(Animate(0.25f, EquationEnum::QuadEaseOut, [this](float t) { _screen->alpha = t; }));
        } else {
            _screen->alpha = 1;
        }
        _screen->blocksRaycasts = true;
        _screen->node->SetActive(true);
        ChangeState(SceneStates::ENTER);
        callback(true);
        _game->BeginCreateRoom();
    }

    void ChangeState(SceneStates state) override {
        // Stored before the event is raised, so handlers that ask for State() get the new one.
        const SceneStates previousState = std::exchange(_state, state);
        if (previousState == state) return;
        SceneStateChangedEvent::Raise(NavigationRoute::GAME, state);
        // After the first leaving state _game is null, so a second one raises its event but
        // doesn't restart the fade.
        if (state == SceneStates::NONE || state == SceneStates::ENTER || !_game) return;
        LeaveRound();
        // Stops a fade-in that is still running, which would raise the alpha while FadeOut lowers
        // it.
        StopAll();
        Start(FadeOut(state == SceneStates::UNLOAD ? 0.2f : 0));
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _boosts, _background, _isThemed); }
    // Covers a scene that is destroyed in the middle of a round. Otherwise the toasts would stay
    // paused.
    void OnDestroyed() override { LeaveRound(); }

    // Some arena rooms have a background of their own.
    void ShowRoomBackground() {
        auto seat = GetParcel<SitNGoDataParcel>(_game->Networking().Game()->Data);
        auto room = seat ? Service<ILexaroArenaService>()->GetRoomByID(seat->RoomId) : nullptr;
        const bool isThemed = room && room->AssetInGameBackground.IsValid();
        // Without a themed room, _background keeps its previous value, so _isThemed must be
        // checked along with it.
        if (isThemed) _background.Set(Make<AssetConfig>(room->AssetInGameBackground));
        _isThemed.Set(isThemed);
    }

    void OnGameReset() {
        ShowRoomBackground();
        _headerVM->Bind(_game->HeaderModel);
        _countersVM->Bind(_game->CountersModel);
        _starMeterVM->Bind(Make<ArenaStarMeterModel>(*_game->Networking().Game()));
        _wordBankVM->Bind(_game->WordBankModel);
        _wordVM->Bind(_game->WordModel);
        _playVM->Bind(_game->PlayModel());
        _messagingVM->Bind(_game->MessagingModel);
        _startVM->Bind(_game->StartModel);
        _roundOverVM->Bind(_game->RoundOverModel);
        // AddRange appends. The list is cleared in UnbindViews, which Enter calls before it
        // connects to GameReset.
        _boosts.AddRange(_game->Boosts);
        Start(Animate(0.25f, EquationEnum::QuadEaseOut, [this](float t) { SetOpacity(*_page, t); }));
    }

    void UnbindViews() {
        for (auto& view : {_headerVM, _countersVM, _starMeterVM, _wordBankVM, _wordVM, _playVM, _messagingVM,
                 _startVM, _roundOverVM}) {
            view->Unbind();
        }
        _boosts.Clear();
    }

    void LeaveRound() {
        if (!_game) return;
        _gameReset = {};
        // _game becomes null before Leave runs, so a nested call of LeaveRound returns at its
        // first check. The exchanged reference keeps the service alive until Leave is done.
        std::exchange(_game, nullptr)->Leave();
        Service<IToastService>()->SetPaused(false);
    }

    Routine FadeOut(float seconds) {
        // Input is released at once, but the views stay bound until the fade ends, so that they
        // don't go blank in sight of the player.
        _screen->blocksRaycasts = false;
        co_await Animate(seconds, EquationEnum::Linear, [this](float t) { _screen->alpha = 1 - t; });
        UnbindViews();
        _screen->node->SetActive(false);
    }

    // Listed in Describe. It selects the service in Enter, so the class isn't tied to one
    // minigame.
    GameType _gameType{};
    Weak<CanvasGroup> _screen;  // the whole screen
    Weak<Node> _page;           // everything except the background
    Weak<ViewModel<>> _headerVM, _countersVM, _starMeterVM, _wordBankVM, _wordVM, _playVM, _messagingVM,
        _startVM, _roundOverVM;
    ObservableList<Ref<MinigameBoostModel>> _boosts;
    Observable<Ref<AssetConfig>> _background;
    Observable<bool> _isThemed;

    SceneStates _state = SceneStates::NONE;
    Ref<MinigameGameService> _game;  // null while the player is elsewhere
    Connection _gameReset;
};

}

static void RegisterMinigameServices() {
    CommonServiceFactory::Register<IRaradidNetworkingService, RaradidGameService>();
    CommonServiceFactory::Register<IVadiRiveNetworkingService, VadiRiveGameService>();
    CommonServiceFactory::Register<IMinigameMusic, MinigameMusic>();
}

static void RegisterMinigames() {
    REGISTER_PARTS(MinigameScene, MinigameTileView);
    RegisterMinigameHud();
    RegisterWordFindViews();
    RegisterTumblerViews();
}

// Holds just the two functions. Nothing is registered until they are called.
const Feature MinigamesFeature{
    .parts = RegisterMinigames,
    .services = RegisterMinigameServices,
};

}
