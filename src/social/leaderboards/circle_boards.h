// Keeps the weekly rankings of the player's friends and opponents up to date in the background. Once a day, a
// badge on the friends' tab tells the player about them, unless everybody else in them is a computer player.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/delayed_callback.h"
#include "social/leaderboards/weekly_boards.h"

namespace Lexaro {

struct BoardsOfPlayer {
    Ref<WeeklyBoardsModel> _boards;
    bool _hasBadge = false;
};

class CircleBoardsService final : public BaseService,
                                  OfPlayer<BoardsOfPlayer>,
                                  public IHomeLobbyPipCounter,
                                  public Tracked {
public:
    const Ref<WeeklyBoardsModel>& Boards() const { return _boards; }  // null while the feature is disabled
    void MarkSeen();  // removes the badge until the next day
    int GetLobbyPipCount() const override { return _hasBadge; }

private:
    void Init() override;
    void Refresh();
    void ShowBadgeIfDue();  // shows the badge if it is due

    DelayedCallback _refreshTimer{[this] { Refresh(); }};
};

}
