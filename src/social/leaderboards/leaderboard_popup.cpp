// The popup with the weekly rankings of the player's friends and opponents.
#include "app/lobby/api/global_popup_manager.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "match/hud/screenshot_utils.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/settings.h"
#include "social/invites/sharing.h"
#include "social/leaderboards/circle_boards.h"
#include "social/leaderboards/register.h"

namespace Lexaro {

namespace {

// Shows the model that CircleBoardsService keeps up to date, so it opens with whatever is already
// cached.
class SocialLeaderboardPopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, SocialLeaderboardPopupContent, rtScreenshot);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _boards, _shareClick);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        Service<CircleBoardsService> circle;
        _boards.Set(circle->Boards());
        // Opening the popup counts as seeing the rankings: this removes the badge and starts its
        // pause of a day.
        circle->MarkSeen();
        ReportWeeklyBoards("IMPRESSION", "social_leaderboard_enter", /*entity=*/"",
            EnumName(Service<INavigationService>()->Current()->Route));
        // A change of scene is handled as if the player had accepted the popup. The connection is
        // a member because the handler uses this object.
        _sceneChanges =
            DomainEvents::RegisterDomainEventHandler<SceneTransitionEvent>([this](auto&) { Accept(); });
    }
    void OnClose() override {
        PopupContent::OnClose();
        // Sent from OnClose rather than from a button, so it doesn't depend on how the popup came
        // to be closed.
        ReportWeeklyBoards("CLICK", "close");
    }
    // The request has a picture, so the share panel opens without waiting for an invite link. The
    // screen file must set rtScreenshot, the area that is rendered.
    void Share() {
        OpenSharePanel({.Context = RewardedInviteContext::SHARE_LEXARO_SCORE,
            .Message = "SHARE_WEEKLY_BOARD"_text,
            .Picture = ScreenshotUtils::RenderForSharing(*rtScreenshot)});
    }

    Weak<RectTransform> rtScreenshot;
    Observable<Ref<WeeklyBoardsModel>> _boards;
    Observable<Action<>> _shareClick{{this, &SocialLeaderboardPopupContent::Share}};
    Connection _sceneChanges;
};

// The view models of the ranking are registered along with the popup, as its content is a
// WeeklyBoardsModel that they display.
void RegisterLeaderboards() {
    RegisterWeeklyBoards();
    REGISTER_PARTS(SocialLeaderboardPopupContent);
}

// The popup is tied to a navigation view, so other code can open it by navigating there. Each call
// of the factory makes a new configuration.
void RegisterLeaderboardServices() {
    CommonServiceFactory::Register<CircleBoardsService, CircleBoardsService>();
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_SOCIAL_LEADERBOARD, [](auto&) {
        return Make<PopupConfig>("SocialLeaderboardExpandedPopup", "popups/socialleaderboard.ab");
    });
}

}

// Registering the service and initializing it are separate steps. Init reads the settings and the
// player's id, so both must be available by the late stage.
const Feature LeaderboardsFeature{
    .parts = RegisterLeaderboards,
    .services = RegisterLeaderboardServices,
    .start = {{StartStage::LATE, Initialize<CircleBoardsService>}},
};

}
