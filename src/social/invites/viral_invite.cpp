/*
 * Decides when a button for inviting friends is visible, and opens the popup with the rewarded
 * invites when it is clicked. The service listens to configuration updates, navigation and popup
 * changes; each handler stores its part of the state and then calls UpdateModel. That method
 * reduces the state to one flag in a shared model, which announces only real changes. The view
 * model binds to this model when it starts, and combines the flag with open popups and the
 * network.
 */
#include "social/invites/viral_invite.h"

#include "base/json.h"
#include "engine/parts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/dynamic_configs.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace {

struct ViralFriendInviteConfig : DynamicConfigModel {
    Text AcceptableViews;  // a JSON list of the names of NavigationViews

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(ViralFriendInviteConfig, AcceptableViews = 1);
const ComponentKind<ViralFriendInviteConfig> inviteKind{DynamicComponentType::VIRAL_FRIEND_INVITE_CONFIG};

// Broken JSON is logged and gives an empty list, which hides the button in all views instead of
// letting the exception out into the update handler.
std::vector<NavigationViews> ParseViews(const Text& json) {
    try {
        return FromJson<std::vector<NavigationViews>>(json.View());
    } catch (const Exception& e) {
        Log::Warn("The screens with an invitation can't be read", {{"views", json}, {"error", e.what()}});
        return {};
    }
}

// The button. It is hidden while a popup is open, unless the screen file turns _respectPopup off.
class ViralFriendInviteVM final : public ViewModel<ViralFriendInviteModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ViralFriendInviteVM, _respectPopup); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isVisible, _onClick);
        ViewModel::Fields(binder);
    }
    void OnStarted() override { Bind(Service<ViralFriendInviteService>()->Model); }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // While a match opens, the screen with this button can still be seen.
        if (!Model()->Visible && Service<INavigationService>()->IsBusy()) return;
        Service<IPopupsService> popups;
        // A popup that is still loading counts, too, so the button doesn't remain visible until
        // the popup is there. With _respectPopup off, the model's flag and the network still
        // decide.
        const bool isCovered = _respectPopup && (popups->IsPopupOpen() || popups->IsLoadingAnyPopup());
        _isVisible.Set(Model()->Visible && !isCovered && NetworkHealthHelper::IsInternetReachable());
    }

    bool _respectPopup = true;
    Observable<bool> _isVisible;
    Observable<Action<>> _onClick{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_REWARDED_INVITES); }};
};

}

void ViralFriendInviteService::Init() {
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { UpdateConfig(); });
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& event) {
        _currentView = event.View;
        UpdateModel();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& change) {
        // Looks through the whole list, so the inbox counts even if another popup is open with it.
        // A popup may have no content or configuration yet, hence the checks.
        _isInboxOpen = std::ranges::any_of(change.Popups, [](auto* popup) {
            return popup->Content && popup->Content->popupConfig &&
                popup->Content->popupConfig->assetName == "InboxPopupContent";
        });
        UpdateModel();
    });
    // Applies a configuration that is already there, since OnUpdate reports only later ones.
    UpdateConfig();
}

void ViralFriendInviteService::UpdateConfig() {
    const auto configs = Service<IDynamicConfigService>()->GetAll(inviteKind, true);
    if (configs.empty()) return;  // the views stay as they are
    _acceptableViews = ParseViews(configs.front()->AcceptableViews);
    // Asks for the view, because no NavigationEvent may have arrived since the handler was
    // connected.
    _currentView = Service<INavigationService>()->Current()->View;
    UpdateModel();
}

// The inbox is followed as a popup, apart from _currentView, so it needs its own test. If the list
// has only POPUP_INBOX, the button appears when the inbox opens and goes when it closes.
void ViralFriendInviteService::UpdateModel() {
    auto isAcceptable = [this](
                            NavigationViews view) { return std::ranges::count(_acceptableViews, view) > 0; };
    Model->SetVisible(
        isAcceptable(_currentView) || (_isInboxOpen && isAcceptable(NavigationViews::POPUP_INBOX)));
}

void RegisterViralInvite() {
    REGISTER_PARTS(ViralFriendInviteVM);
}

}
