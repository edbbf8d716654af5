// The page of one tournament, with its bracket. Here the player can join it and open the next match.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/delayed_callback.h"
#include "modes/tournaments/tournament_controller.h"

namespace Lexaro {

class GroupChatRoomController;
struct LexaroPlayerModel;

class TournamentLobbyPopup final : public PopupContent {
public:
    enum class Remark : int32_t {
        LOADING = 0,
        NOT_AVAILABLE = 1,
        OPEN = 2,
        WAITING = 3,
        ACTIVE = 4,
        YOUR_TURN = 5,
        FINISHED = 6,
        CANCELLED = 7,
        WON = 8
    };

    struct Config : PopupConfig {
        const Ref<TournamentController> Controller;
        explicit Config(Ref<TournamentController> controller)
            : PopupConfig("TournamentLobby", "globals/gamerooms/prefabs/tournaments_prefabs.ab"),
              Controller(std::move(controller)) {}
        Text GetId() const override { return Concat(PopupConfig::GetId(), '_', Controller->Id); }
    };

    void ProcessConfig() override;
    void OnIntroComplete() override;
    void Settle() override;
    void OnClose() override;
    void OnPositionClicked(const TournamentPositionModel& position);
    void ShowWinnerPopup();

private:
    enum class QuickAccessState : int32_t { Hidden = 0, Left = 1, Right = 2 };

    void Fields(ObservableBinder& binder) override;
    TournamentController& Controller() const { return *ConfigAs<Config>().Controller; }
    TournamentModel& Tournament() const { return *Controller().Model; }
    void OpenChat();
    void UpdatePage();
    void ShowFacts();
    Remark CurrentRemark() const;
    void ShowPlayersBracket();
    Routine ShowFreePlace(int players);
    void ShowQuickAccess();
    Routine OpenWinnerPopupSoon();
    void OpenWinnerPopup();
    void ShowInfo();
    Routine WaitUntilSeenFor(double seconds);  // waits until the player has seen this popup for so long
    Routine ShowProgress();
    Routine OpenNextMatch();

    Ref<Object> _matchSubscription;
    Connections _connections, _commands;
    Routines _routines;  // these also run while another popup is in front
    Text _lastGameId;  // when the player gets another game, it opens automatically
    int _lastPlayerCount = 0;
    bool _hasShownPlayersBracket = false;  // the page with the player's own place has been shown
    bool _isWinnerPopupDue = false;  // it opens in a moment, or when this popup closes
    Ref<LexaroPlayerModel> _champion;

    Observable<Ref<TournamentModel>> _tournament;
    ObservableList<Ref<TournamentBracketModel>> _brackets{true};
    Observable<int> _bracketIndex;
    Observable<Remark> _remark;
    // Number of players, number of places, time per player, number of players left, name of the champion.
    Observable<std::vector<Text>> _facts;
    Observable<bool> _canJoin, _canPlay, _hasPages, _isChatEnabled;
    Observable<QuickAccessState> _quickAccessState;
    Observable<Ref<GroupChatRoomController>> _chat;
    Observable<Action<>> _onJoin{[this] { Controller().Join(); }};
    Observable<Action<>> _onPlay{[this] { Controller().PlayMatch(); }};
    Observable<Action<>> _quickAccess{{this, &TournamentLobbyPopup::ShowPlayersBracket}};
    Observable<Action<>> _onInfoPressed{{this, &TournamentLobbyPopup::ShowInfo}};
};
ENUM_NAMES(TournamentLobbyPopup::Remark, LOADING, NOT_AVAILABLE, OPEN, WAITING, ACTIVE, YOUR_TURN, FINISHED,
    CANCELLED, WON)

// Adds the developers' commands for the tournament. They are in console.cpp.
Connections AddTournamentCommands(TournamentLobbyPopup& lobby, const Ref<TournamentModel>& tournament);

}
