// The week's rankings of the player's friends and rivals. They are fetched while he does other things; once a day a dot at his
// friends' tab tells that they are new, if there are people among them.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/delayed_callback.h"
#include "social/leaderboards/weekly_boards.h"

namespace Lexaro {

struct BoardsOfPlayer {
    Ref<WeeklyBoardsModel> _boards;
    bool _isDotted = false;
    Connections _connections;
};

class CircleBoardsService final : public BaseService,
                                  OfPlayer<BoardsOfPlayer>,
                                  public IHomeLobbyPipCounter,
                                  public Tracked {
public:
    const Ref<WeeklyBoardsModel>& Boards() const { return _boards; }  // none if they are switched off
    void MarkSeen();
    int GetLobbyPipCount() const override { return _isDotted; }

private:
    void Init() override;
    void Refresh();
    void Dot();

    DelayedCallback _next{[this] { Refresh(); }};
};

}
