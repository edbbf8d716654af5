// A button with which the player can invite friends. Many screens contain it, but it is only visible in the
// views that the server's configuration lists.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

struct ViralFriendInviteModel : ModelBase {
    bool Visible = false;

    void SetVisible(bool visible) {
        if (Visible == visible) return;
        Visible = visible;
        RaiseChange();
    }
};

class ViralFriendInviteService final : public BaseService {
public:
    const Ref<ViralFriendInviteModel> Model = Make<ViralFriendInviteModel>();

private:
    void Init() override;
    void UpdateConfig();
    void UpdateModel();

    std::vector<NavigationViews> _acceptableViews;
    NavigationViews _currentView{};
    bool _isInboxOpen = false;
};

void RegisterViralInvite();

}
