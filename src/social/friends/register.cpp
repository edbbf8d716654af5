#include "social/friends/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "engine/parts.h"
#include "platform/foundation/common_service_factory.h"
#include "social/friends/master_list_popup.h"

namespace Lexaro {

void RegisterFriends() {
    Parts::Register<MasterListPopupContent>("MasterListPopupContent");
}

void RegisterFriendsServices() {
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_FRIENDS_PAGE, [](auto&) {
        return Make<MasterListPopupContent::HomeLobbyFriendsScreenConfig>();
    });
}

}
