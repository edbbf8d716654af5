// Which screen the player is on and was on before, for what he does there: each lobby and game has a description, each popup
// brings its own.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popup_analytics.h"

namespace Harbix {
class Popup;
}

namespace Lexaro {

struct ScreensOfPlayer {
    Connections _connections;
    Connection _popupChanges;  // of the popup on top
};

class ScreenContextService final : public BaseService,
                                   OfPlayer<ScreensOfPlayer>,
                                   public IScreenContextService {
public:
    using Screen = Ref<const PopupContentAnalyticsModel>;

    void FillInScreens(UIAnalyticsModel& event) const override;

private:
    void Init() override;
    void Enter(Screen screen);
    void OnPopups(const std::vector<Popup*>& popups);

    Screen _current = Make<PopupContentAnalyticsModel>(), _previous = _current;
    NavigationViews _lastView = NavigationViews::NONE;
};

}
