// The popups that tournaments open.
#pragma once
#include "framework/shell/api/popup_content.h"

namespace Lexaro {

struct LexaroPlayerModel;

// Congratulates the player who has won a bracket of eight players or the whole tournament.
class TournamentWinnerPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        int UserId;
        bool Final;  // true: the whole tournament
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
