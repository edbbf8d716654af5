// How the player's circle has done this week: his friends, and those with whom he plays.
#include "app/lobby/api/global_popup_manager.h"
#include "engine/parts.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popup_content.h"
#include "match/aids/screenshot_utils.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/invite_routes.h"
#include "social/invites/sharing.h"
#include "social/leaderboards/register.h"
#include "social/leaderboards/weekly_boards.h"

namespace Lexaro {

namespace {

Ref<WeeklyBoardsModel> BoardsOfCircle() {
    static constexpr int DefaultSecondsToRefresh = 1800;
    auto boards = Make<WeeklyBoardsModel>();
    boards->CacheName = "Social.Leaderboards";
    boards->OpensWithMain = true;
    boards->StaleSeconds = Service<IConfigSettingsService>()->GetSetting("social-leaderboards-time-to-refresh", DefaultSecondsToRefresh);
    boards->Ask = [](const Text& period, auto take) {
        auto& boards = period == "current" ? Api::GetWeeklyBoards : Api::GetLastWeeklyBoards;
        Service<INetworkRequestService>()->SendNetworkRequest(boards(), [take = std::move(take)](const auto& answer) {
            take(answer->IsSuccess ? answer->Data : nullptr, answer->Error);
        });
    };
    return boards;
}

// The best of this week, above the player's friends.
class SocialLeaderboardCardVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _isShown, _boards); }
    void OnStarted() override {
        if (!Service<IConfigSettingsService>()->GetSetting("social-leaderboards-enabled", false)) return;
        _boards.Set(BoardsOfCircle());
        _isShown.Set(true);
    }

    Observable<bool> _isShown;
    Observable<Ref<WeeklyBoardsModel>> _boards;
};

class SocialLeaderboardPopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, SocialLeaderboardPopupContent, rtScreenshot);
    }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _boards, _shareClick);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _boards.Set(BoardsOfCircle());
        _leaving = DomainEvents::RegisterDomainEventHandler<SceneTransitionEvent>([this](auto&) { Accept(); });
    }
    void Share() {
        SendShare({RewardedInviteContext::SHARE_LEXARO_SCORE, {"SHARE_WEEKLY_BOARD", {}}, {}, ScreenshotUtils::Bake(*rtScreenshot)});
    }

    Weak<RectTransform> rtScreenshot;
    Observable<Ref<WeeklyBoardsModel>> _boards;
    Observable<Action<>> _shareClick{{this, &SocialLeaderboardPopupContent::Share}};
    Connection _leaving;
};

void RegisterLeaderboards() {
    RegisterWeeklyBoards();
    REGISTER_PARTS(SocialLeaderboardPopupContent, SocialLeaderboardCardVM);
}

void RouteLeaderboards() {
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_SOCIAL_LEADERBOARD, [](auto&) {
        return Make<PopupConfig>("SocialLeaderboardExpandedPopup", "popups/socialleaderboard.ab");
    });
}

}

const Feature LeaderboardsFeature{.parts = RegisterLeaderboards, .services = RouteLeaderboards};

}
