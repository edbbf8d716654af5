// The popups that tournaments open.
#pragma once
#include "framework/shell/api/popup_content.h"

namespace Lexaro {

class GameRoomController;
struct LexaroPlayerModel;

// The player has won a bracket of eight, or everything.
class TournamentWinnerPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        int UserId;
        bool Final;
        Action<> Close;
        Config(int userId, bool final, Action<> close)
            : PopupConfig("TournamentWinnerPopup", "popups/gamerooms.ab"),
              UserId(userId),
              Final(final),
              Close(std::move(close)) {}
    };

    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _final;
};

}
