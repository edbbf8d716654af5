// Gets the links with which the player invites friends, accepts invitations from others, and collects the
// rewards for friends who have joined.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/toast_service.h"
#include "platform/games/api/deep_link_route.h"
#include "social/api/rewarded_invites_service.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

struct InvitesOfPlayer {
    Ref<RewardedInvitesModel> _model = Make<RewardedInvitesModel>();
    std::map<ShareApplication, RewardedInviteData> _links;  // those that the server has sent
    std::map<ShareApplication, std::vector<Answer<RewardedInviteData>>> _linkCallbacks;
    Ref<ToastModel> _toast;  // the last one about the player's progress
    int _newGameCount = 0;  // games that invited friends have begun, and that the player hasn't opened yet
    bool _isReady = false;  // the player has signed in, so invitations can be accepted
    Routines _popupRoutines;  // popups about invitations, which wait until they may appear
};

class RewardedInvitesService final : public BaseService,
                                     OfPlayer<InvitesOfPlayer>,
                                     public IRewardedInvitesService {
public:
    RewardedInvitesService();

    Ref<RewardedInvitesModel> Model() const override { return _model; }
    void GetLink(ShareApplication application, Answer<RewardedInviteData> callback) override;
    void Collect(Answer<> callback) override;
    void DismissToasts() override;
    bool TryShowFtue() override;

private:
    void Init() override;
    void UpdateModel();
    void ShowToast();
    void OnLinkActivated(const Ref<DeepLinkRoute>& link);
    void AcceptInvitation(const Text& code);
    void ShowPopupOnceQuiet(Ref<PopupConfig> popup);

    // Codes from links that were opened before the player had signed in.
    std::vector<Text> _pendingCodes;
    // An activated link can arrive twice: in the event, and from the queue when Init is called.
    Ref<DeepLinkRoute> _lastLink;
    Connection _linkConnection;
};

}
