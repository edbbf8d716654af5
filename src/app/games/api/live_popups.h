// What the player is told and asked around matches in which both players are there.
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

// It closes once, and at most one of the actions runs.
struct LivePVPGenericInfoPopupConfig : PopupConfig {
    LivePVPInfoType InfoType;
    Ref<LexaroPlayerModel> Opponent;
    Ref<TimerModel> Timer;
    Action<> AcceptButtonAction;
    Action<> RejectButtonAction;  // with it there is a second button
    Action<> CloseButtonAction;   // also when the time is up, or the session's status changes
    bool DisableCloseFromBlackout = false;

    explicit LivePVPGenericInfoPopupConfig(LivePVPInfoType type)
        : PopupConfig("LivePVPGenericPopupContent", "popups/livepvp/genericinfopopup.ab"), InfoType(type) {}
};

// The opponent of that game is online.
struct LivePVPOnlinePopupConfig : PopupConfig {
    Ref<LexaroPlayerModel> Opponent;
    Ref<::Lexaro::GameDetailDto> GameDetailDto;

    LivePVPOnlinePopupConfig(Ref<LexaroPlayerModel> opponent, Ref<::Lexaro::GameDetailDto> game)
        : PopupConfig("LivePVPOnlinePopUp", "popups/livepvp/genericinfopopup.ab"),
          Opponent(std::move(opponent)),
          GameDetailDto(std::move(game)) {}
};

}
