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

// ---- The setting of a row ----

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
inline const Setting<Ref<HomeLobbyButtonConfig>> HomeLobbyButtons{"home-lobby-{}-buttons"};  // of a row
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

// Its buttons are tabs: one is selected as the navigation says, one may be lit by a promotion.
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

// ---- Their views ----

class HomeLobbyFooterButtonVM : public ViewModel<HomeLobbyButtonModel, IHomeLobbyButtonsController> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    virtual void OnClick();

private:
    void OnStarted() override;
    void ShowBadge();

    Observable<bool> _isBadged;  // something there is new, though nothing can be counted
    Observable<bool> _isOnOffer;  // what counts there may be had, but nobody waits for the player
    Connection _badges;
    Observable<LocalizableString> _text;
    Observable<FeatureLocks> _featureLocks;
    Observable<Ref<AssetConfig>> _image, _imageSelected, _prefab;
    Observable<Action<>> _onClick;
    Observable<bool> _selected, _isHighlighted, _hasNavigationView;
    Observable<int> _pipCount;
};

// Without a network only profile and store open.
class HomeLobbyHeaderButtonVM : public HomeLobbyFooterButtonVM {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelUpdate() override;
    void OnClick() override;

private:
    ObservableEvent _noConnectionEvent;
    Observable<bool> _isOnline;
    Connection _network;
};

}
