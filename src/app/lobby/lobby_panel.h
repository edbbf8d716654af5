// The lobby consists of panels as large as the screen, which slide in and out.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Engine {
class Image;
}
namespace Harbix {
class Tweener;
}

namespace Lexaro {

// Implemented by the content of a panel. When the panel begins to appear, OnNavigationShow is called. When
// it has stopped, OnNavigationUpdated and OnNavigationShowComplete follow. Content that is loaded only after
// that gets all three calls at once. OnNavigationHide is called when the panel has gone.
class ILobbyPanel {
public:
    virtual ~ILobbyPanel() = default;
    virtual void OnNavigationUpdated(const Ref<NavigationModel>& nav) = 0;
    virtual void OnNavigationShow() = 0;
    virtual void OnNavigationHide() = 0;
    virtual void OnNavigationShowComplete() = 0;
};

enum class LobbyPanelState : int32_t {
    INIT = 0,  // hidden
    APPEAR = 1,
    DISAPPEAR = 2,
    SLIDE_UP_FROM_OFFSCREEN = 3,
    SLIDE_IN = 4,
    SLIDE_OUT = 5,
    SLIDE_UP_FROM_SCREEN = 6,
    IS_SAME_TAB = 7,
};

struct LobbyPanelData : ModelBase {
    const AssetConfig Config;  // of the content; empty for the home panel, which the scene contains
    const NavigationViews PanelType;
    LobbyPanelState PanelState = LobbyPanelState::INIT;
    Ref<NavigationModel> Current;  // the navigation that led to this state
    float DirectionToAnimate = 1;  // side on which the panel comes or goes: 1 left, -1 right
    bool FirstLoad = false;        // the player has not yet arrived at home

    LobbyPanelData(AssetConfig config, NavigationViews type, std::vector<NavigationViews> footerPanelsOrder)
        : Config(std::move(config)), PanelType(type), _footerPanelsOrder(std::move(footerPanelsOrder)) {}

    void ChangeState(
        LobbyPanelState state, Ref<NavigationModel> current, NavigationViews previous, bool firstLoad);
    void Reset() { PanelState = LobbyPanelState::INIT; }  // raises no change

private:
    std::vector<NavigationViews> _footerPanelsOrder;  // from left to right
};

// A panel. It loads its content when it is first shown, and as a rule destroys it when a match begins.
class LobbyPanelVM : public ViewModel<LobbyPanelData>, public IAssetContextHolder {
public:
    enum class InternetVisualState : int32_t { ONLINE = 0, OFFLINE = 1, OFFLINE_COMPLETE = 2 };
    static constexpr float PANEL_TRANSITION_TIME = 0.3f;

    Text GetAssetContext() const override;
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnModelUpdate() override;

private:
    void MovePanel(float delay, float seconds, std::optional<float> toX, void (LobbyPanelVM::*complete)());
    void RaisePanelEvent(LobbyPanelNavigationEvent::NavigationState state);
    void NavigationShowComplete();
    void NavigationExitComplete();
    void SetActive(bool isActive);

    void Load();
    void Unload();
    ILobbyPanel* Content() const { return _content ? _content->Get<ILobbyPanel>() : nullptr; }
    void OnNavigation(const NavigationEvent& evt);
    void OnInternetUpdated(bool isOnline);

    Observable<InternetVisualState> _networkVisualState;
    Weak<Node> _root;  // parent of the content; if unset, this node
    Weak<Node> _content;
    bool _isLoaded = false;
    Weak<Tweener> _tweener;
    Service<IAssetService> _assets;
    Service<INavigationService> _navigation;
    Connection _contentLoad;
    Connections _connections;
};

// Belongs to a background that fades out to reveal the next one behind it. After that, the background takes
// over the picture of the next one and becomes opaque again.
class LobbyBGFade final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onTweenEnd); }
    void OnTweenEnd();

    Weak<Image> _next;
    Observable<Action<>> _onTweenEnd{{this, &LobbyBGFade::OnTweenEnd}};
};

}
