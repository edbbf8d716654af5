/*
 * Plugs the friends code into the app as one Feature, with its views, services, start steps, a
 * link and two facts. The lambdas look up their services when they run, not when the feature is
 * built. The friends page and the friends list share one navigation name, and the state of the
 * home lobby decides which of them opens.
 */
#include "social/friends/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/home_lobby_service.h"
#include "engine/parts.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/game_rooms_service.h"
#include "social/friends/friends_page_service.h"
#include "social/friends/gifting_service.h"
#include "social/friends/master_list_popup.h"
#include "social/friends/social_player_service.h"

namespace Lexaro {

static void RegisterFriends() {
    REGISTER_PARTS(MasterListPopupContent);
    RegisterFriendsPage();
    RegisterPlayerLists();
}

static void RegisterFriendsServices() {
    CommonServiceFactory::Register<ISocialPlayerService, SocialPlayerService>();
    CommonServiceFactory::Register<GiftingService, GiftingService>();
    // One object is registered under both types, so callers of the class and of the interface
    // share its state.
    auto page = Make<FriendsPageService>();
    CommonServiceFactory::Register<FriendsPageService>(page);
    CommonServiceFactory::Register<IFriendsPageService>(page);
    Service<GlobalPopupManager>()->AddPopup(
        NavigationViews::POPUP_FRIENDS_PAGE, [](auto&) -> Ref<PopupConfig> {
            // Checked at each opening, so a change of the lobby needs no new registration.
            if (!Service<IHomeLobbyService>()->IsEnabled()) {
                return Service<IFriendsPageService>()->PageConfig();
            }
            return Make<MasterListPopupContent::HomeLobbyFriendsScreenConfig>();
        });
}

// A const at namespace level is private to its file by default; the extern declaration in
// register.h makes this one visible to others.
const Feature FriendsFeature{
    .parts = RegisterFriends,
    .services = RegisterFriendsServices,
    .start = {{StartStage::LATE, Initialize<ISocialPlayerService>},
        {StartStage::LATE, Initialize<IFriendsPageService>}},
    .links = {{.route = TopLevelRoute::SOCIAL_LOBBY,
        .lock = FeatureLocks::SOCIAL,
        .find =
            [](auto&, auto& id) {
                // This only logs a warning; the link leads to the friends page either way.
                if (Service<IGameRoomsService>()->IsConfigEnabled()) {
                    Log::Warn("Trying to navigate to Social Lobby with the gamerooms feature enabled",
                        {{"id", id}});
                }
                return Make<NavigationModel>(NavigationViews::POPUP_FRIENDS_PAGE, "");
            }}},
    .facts = {{"FavoritesCount", [] { return Service<ISocialPlayerService>()->GetFavoritesCount(); }},
        {"SuggestedMatchesCount",
            [] { return int(Service<ISocialPlayerService>()->GetSuggestedOnlinePlayers().size()); }}},
};

}
