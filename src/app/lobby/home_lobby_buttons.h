// The home lobby's rows of buttons: their settings, their controllers and the views of the buttons.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "base/record.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/view_model.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {
struct DynamicImpressionEvent;
}

namespace Lexaro {

// ---- Settings of a row ----

struct HomeLobbyButtonConfiguration : Record {
    ::Lexaro::TopLevelRoute TopLevelRoute{};
    ::Base::Text TopLevelRouteData;
    ::Base::Text AssetBundle, Prefab, Image, Image_Selected;
    ::Base::Text Text, FeatureLock, GameObjectName, AnalyticsInteractionObject;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeLobbyButtonConfig : Record {
    std::vector<Ref<HomeLobbyButtonConfiguration>> HomeLobbyButtons;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// One setting for each row, such as "home-lobby-footer-buttons".
inline const Setting<Ref<HomeLobbyButtonConfig>> HomeLobbyButtons{
    "home-lobby-{header|footer|eott-footer|new-games|reward-header|redeeming-header}-buttons"};
}

// ---- Rows ----

class HomeLobbyButtonsController : public IHomeLobbyButtonsController {
public:
    HomeLobbyButtonsController(const Text& row, Text flowName, Text screenSection);

    std::vector<HomeLobbyButton> GetButtons() override;
    void ButtonPressed(const HomeLobbyButtonModel& model) override;
    int GetLobbyPipCounter(const HomeLobbyButtonModel& model) const override;

protected:
    std::vector<Ref<HomeLobbyButtonModel>> _buttons;
    Connections _connections;

private:
    Text _flowName, _screenSection;
    int _newFriends = 0;
    Service<IHomeLobbyService> _lobby;
};

// The row whose buttons are the lobby's tabs. The tab of the current view is selected, and a promotion can
// highlight a tab.
class HomeLobbyFooterButtonsController : public HomeLobbyButtonsController {
public:
    HomeLobbyFooterButtonsController(const Text& row, Text flowName, Text screenSection);

    void OnNavigationUpdated(NavigationViews view) override;
    void ButtonPressed(const HomeLobbyButtonModel& model) override;
    int GetHighlightedIndex() const override { return _highlighted ? _highlighted->Index : -1; }

private:
    void HandleDynamicImpression(const DynamicImpressionEvent& evt);
    void TryRemoveHighlight(TopLevelRoute route);

    Ref<HomeLobbyButtonModel> _selected, _highlighted;
};

// ---- Views of the buttons ----

class HomeLobbyFooterButtonVM : public ViewModel<HomeLobbyButtonModel, IHomeLobbyButtonsController> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    virtual void OnClick();

private:
    void OnStarted() override;
    void ShowBadge();

    // There is something new behind the button, but nothing to count in _pipCount.
    Observable<bool> _isBadged;
    // _pipCount counts things to collect, such as free chests, and not people who wait for the player.
    Observable<bool> _isOnOffer;
    Connection _badgeChanges;
    Observable<LocalizableString> _text;
    Observable<FeatureLocks> _featureLocks;
    Observable<Ref<AssetConfig>> _image, _imageSelected, _prefab;
    Observable<Action<>> _onClick;
    Observable<bool> _selected, _isHighlighted, _hasNavigationView;
    Observable<int> _pipCount;
};

// A button in the lobby's header. While the player is offline, only the profile and the store open.
class HomeLobbyHeaderButtonVM : public HomeLobbyFooterButtonVM {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelUpdate() override;
    void OnClick() override;

private:
    ObservableEvent _noConnectionEvent;
    Observable<bool> _isOnline;
    Connection _networkChanges;
};

}
