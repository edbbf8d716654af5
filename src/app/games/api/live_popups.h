// Popups around live matches, in which both players are online at the same time.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/shell/api/popup_config.h"

namespace Harbix {
class TimerModel;
}

namespace Lexaro {

struct GameDetailDto;
struct LexaroPlayerModel;

enum class LivePVPInfoType : int32_t {
    LEAVING_CONFIRMATION,
    OPPONENT_LEFT,
    WAIT_BEFORE_LEAVING,
    OPPONENT_BUSY,
    OPPONENT_DECLINED,
    OPPONENT_TIMEOUT,
    OPPONENT_REMATCH,
    ACCEPTED_BUT_OPPONENT_LEFT,
    CONNECTION_LOST,
    OPPONENT_OFFLINE,
    STOP_LIVE_CONFIRMATION,
    OPPONENT_OFFLINE_FROM_TOAST_INVITE,
    RECEIVE_INVITE_WHILE_IN_GAME,
    DISCONNECT,
    LOADING,
    MATCH_ME_CANNOT_FIND_PLAYER,
};
ENUM_NAMES(LivePVPInfoType, LEAVING_CONFIRMATION, OPPONENT_LEFT, WAIT_BEFORE_LEAVING, OPPONENT_BUSY,
    OPPONENT_DECLINED, OPPONENT_TIMEOUT, OPPONENT_REMATCH, ACCEPTED_BUT_OPPONENT_LEFT, CONNECTION_LOST,
    OPPONENT_OFFLINE, STOP_LIVE_CONFIRMATION, OPPONENT_OFFLINE_FROM_TOAST_INVITE,
    RECEIVE_INVITE_WHILE_IN_GAME, DISCONNECT, LOADING, MATCH_ME_CANNOT_FIND_PLAYER)

// A message with one or two buttons. It closes only once and calls at most one of the three actions.
struct LivePVPGenericInfoPopupConfig : PopupConfig {
    LivePVPInfoType InfoType;
    Ref<LexaroPlayerModel> Opponent;
    Ref<TimerModel> Timer;
    Action<> AcceptButtonAction;
    Action<> RejectButtonAction;  // shows a second button if set
    // Also called when the time is up, the session's status changes or the popup is removed.
    Action<> CloseButtonAction;
    bool DisableCloseFromBlackout = false;

    explicit LivePVPGenericInfoPopupConfig(LivePVPInfoType type)
        : PopupConfig("LivePVPGenericPopupContent", "popups/livepvp/genericinfopopup.ab"), InfoType(type) {}
};

// Says that the opponent of a game is online, and offers to open the game.
struct LivePVPOnlinePopupConfig : PopupConfig {
    Ref<LexaroPlayerModel> Opponent;
    Ref<::Lexaro::GameDetailDto> GameDetailDto;

    LivePVPOnlinePopupConfig(Ref<LexaroPlayerModel> opponent, Ref<::Lexaro::GameDetailDto> game)
        : PopupConfig("LivePVPOnlinePopUp", "popups/livepvp/genericinfopopup.ab"),
          Opponent(std::move(opponent)),
          GameDetailDto(std::move(game)) {}
};

}
