// The home lobby's rows of buttons, as the server's settings lay them out.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "base/signal.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_controller_pair.h"
#include "framework/shell/api/navigation_views.h"
#include "metagame/api/feature_locks.h"

namespace Lexaro {

struct HomeLobbyButtonModel : ModelBase {
    ::Lexaro::TopLevelRoute TopLevelRoute{};
    ::Base::Text TopLevelRouteData;                  // the rest of the link
    Ref<AssetConfig> Prefab, Image, Image_Selected;  // each may be missing
    ::Base::Text Text;                               // the caption's key
    bool Selected = false, Highlighted = false;
    int Index = 0;
    ::Lexaro::FeatureLocks FeatureLocks{};
    ::Base::Text GameObjectName, AnalyticsInteractionObject;

    ::Base::Text TopLevelRouteString() const { return EnumName(TopLevelRoute) + TopLevelRouteData; }
    void SetSelected(bool selected) {
        Selected = selected;
        RaiseChange();
    }
    void SetHighlighted(bool highlighted) {
        Highlighted = highlighted;
        RaiseChange();
    }
};

class IHomeLobbyButtonsController;
using HomeLobbyButton = Ref<ModelControllerPair<HomeLobbyButtonModel, IHomeLobbyButtonsController>>;

// Controls one row. Each of its buttons is shown by a HomeLobbyFooterButtonVM.
class IHomeLobbyButtonsController : public IController {
public:
    virtual std::vector<HomeLobbyButton> GetButtons() = 0;
    virtual void ButtonPressed(const HomeLobbyButtonModel& model) = 0;
    virtual int GetLobbyPipCounter(const HomeLobbyButtonModel& model) const = 0;  // the number in the badge

    // For the footer, whose buttons are tabs.
    virtual void OnNavigationUpdated(NavigationViews) {}
    virtual int GetHighlightedIndex() const { return -1; }
    Signal<int> OnSelectedButtonChanged;
};

}
