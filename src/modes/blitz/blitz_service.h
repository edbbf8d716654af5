// Games against the clock. The server keeps the time and says who has run out of it; here it is only shown.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/shell/delayed_callback.h"
#include "match/board/api/board_leave.h"
#include "modes/api/blitz_clocks.h"

namespace Lexaro {

struct BlitzTimerDataParcel;
struct GameDetailDto;
struct LexaroBoardStateEvent;

// Sets the clocks of one game by its record, and asks for the verdict when one of them has run down.
class BlitzGameController : public Object {
public:
    BlitzGameController(const GameDetailDto& game, const BlitzTimerDataParcel& blitzData, int selfUserId);

    const Ref<BlitzGameModel> Model;
    void Update(const GameDetailDto& game);
    void Stop();

private:
    static constexpr double EXPIRE_TIME_BUFFER_SECONDS = 0.25, SecondsUntilAskedAgain = 5;

    void OnTimerExpired();

    DelayedCallback _expiry{[this] { OnTimerExpired(); }};
};

// Leaving the board does not stop the player's clock: he is asked whether he means it.
class BlitzCloseGameController {
public:
    void OnGameOpened(Ref<BlitzGameModel> game);
    void OnGameClosed() { OnGameOpened(nullptr); }

    void OnCloseConfirmationPopupShown() const;
    void OnCloseConfirmationPopupAccepted();
    void OnCloseConfirmationPopupCanceled() const;

private:
    bool TryLeaveBoard() const;

    Ref<BlitzGameModel> _currentGameModel;
    bool _isConfirmed = false;
    BoardLeaveHelper _boardLeaveHelper{[this] { return TryLeaveBoard(); }, ELeaveBoardPriority::MEDIUM};
};

// The invitation to be told when it is one's turn.
struct BlitzEnableNotificationsController {
    void OnEnableNotificationsPopupShown() const;
    void OnEnableNotificationsPopupAccepted() const;
    void OnEnableNotificationsPopupCanceled() const;
};

struct BlitzOfPlayer {
    OrderedMap<Text, Ref<BlitzGameController>> _blitzGames;
    Connections _connections;
};

class BlitzService final : public BaseService, OfPlayer<BlitzOfPlayer>, public IBlitzService {
public:
    bool IsEnabled() const override;
    static bool OffersQuickMatch();  // against anybody, outside the game rooms

    Ref<BlitzGameModel> GetClocks(const Text& gameId) override;
    std::vector<Ref<BlitzGameModel>> GamesAgainstTime() override;
    bool IsTimePressing() const override;
    Ref<BlitzGameController> GetOrCreateGame(const Text& gameId);  // both null for what is no blitz game
    Ref<BlitzGameController> GetOrCreateGame(const GameDetailDto& game);

    BlitzCloseGameController CloseGameController;
    BlitzEnableNotificationsController EnableNotificationsController;

private:
    void Init() override;
    void OnBoardState(const LexaroBoardStateEvent& change);
};

}
