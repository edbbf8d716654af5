// Blitz games: each player has a clock for the whole game. The server keeps the time and decides who has run
// out of it. The client only shows the clocks.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/shell/delayed_callback.h"
#include "match/board/api/board_leave.h"
#include "modes/api/blitz_clocks.h"

namespace Lexaro {

struct BlitzTimerDataParcel;
struct GameDetailDto;
struct LexaroBoardStateEvent;

// Updates the clocks of one game from its record, and asks the server for the outcome when one has run down.
class BlitzGameController : public Object {
public:
    BlitzGameController(const GameDetailDto& game, const BlitzTimerDataParcel& blitzData, int selfUserId);

    const Ref<BlitzGameModel> Model;
    void Update(const GameDetailDto& game);
    void Stop();

private:
    static constexpr double EXPIRE_TIME_BUFFER_SECONDS = 0.25, RetrySeconds = 5;

    void OnTimerExpired();

    DelayedCallback _expiryTimer{[this] { OnTimerExpired(); }};
};

// Leaving the board doesn't stop the player's clock. While the clock runs, the player has to confirm leaving.
class BlitzCloseGameController {
public:
    void OnGameOpened(Ref<BlitzGameModel> game);
    void OnGameClosed() { OnGameOpened(nullptr); }

    void OnCloseConfirmationPopupShown();
    void OnCloseConfirmationPopupAccepted();
    void OnCloseConfirmationPopupCanceled();

private:
    bool TryLeaveBoard();

    Ref<BlitzGameModel> _currentGameModel;
    bool _isConfirmed = false;
    BoardLeaveHelper _boardLeaveHelper{[this] { return TryLeaveBoard(); }, ELeaveBoardPriority::MEDIUM};
};

// Handles the popup that offers notifications for the player's turns.
struct BlitzEnableNotificationsController {
    void OnEnableNotificationsPopupShown();
    void OnEnableNotificationsPopupAccepted();
    void OnEnableNotificationsPopupCanceled();
};

struct BlitzOfPlayer {
    OrderedMap<Text, Ref<BlitzGameController>> _blitzGames;
};

class BlitzService final : public BaseService, OfPlayer<BlitzOfPlayer>, public IBlitzService {
public:
    bool IsEnabled() const override;
    // Whether players can start blitz games against random opponents, outside the game rooms.
    static bool OffersQuickMatch();

    Ref<BlitzGameModel> GetClocks(const Text& gameId) override;
    std::vector<Ref<BlitzGameModel>> GamesWithRunningClock() override;
    bool IsFastClockRunning() const override;
    // Both return null for a game that isn't a blitz game.
    Ref<BlitzGameController> GetOrCreateGame(const Text& gameId);
    Ref<BlitzGameController> GetOrCreateGame(const GameDetailDto& game);

    BlitzCloseGameController CloseGameController;
    BlitzEnableNotificationsController EnableNotificationsController;

private:
    void Init() override;
    void OnBoardState(const LexaroBoardStateEvent& change);
};

}
