// Adds to analytics events which screen the player is on, and which one came before it. The views of the
// lobby and the games are described here. Popups bring their own description.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popup_analytics.h"

namespace Harbix {
class Popup;
}

namespace Lexaro {

struct ScreensOfPlayer {
    Connection _popupChanges;  // to the description of the topmost popup
};

class ScreenContextService final : public BaseService,
                                   OfPlayer<ScreensOfPlayer>,
                                   public IScreenContextService {
public:
    using Screen = Ref<const PopupContentAnalyticsModel>;

    void FillInScreens(UIAnalyticsModel& event) const override;

private:
    void Init() override;
    void SetScreen(Screen screen);
    void OnPopupsChanged(const std::vector<Popup*>& popups);

    Screen _current = Make<PopupContentAnalyticsModel>();
    Screen _previous = _current;
    NavigationViews _lastView = NavigationViews::NONE;
};

}
