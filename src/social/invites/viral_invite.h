// An invitation to invite: an element that is on many screens, and seen on those that live operations name.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

struct ViralFriendInviteModel : ModelBase {
    bool Visible = false;

    void SetVisible(bool visible) {
        if (std::exchange(Visible, visible) != visible) RaiseChange();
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
    bool _inboxOpened = false;
    Connections _connections;
};

void RegisterViralInvite();

}
