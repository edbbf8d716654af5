#pragma once
#include "base/routine.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/of_player.h"
#include "platform/games/api/deep_link_route.h"
#include "social/api/rewarded_invites_service.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

struct InvitesOfPlayer {
    Ref<RewardedInvitesModel> _model = Make<RewardedInvitesModel>();
    std::map<ShareApplication, RewardedInviteData> _links;
    std::map<ShareApplication, std::vector<Answer<RewardedInviteData>>> _waiting;
    int _newGames = 0;  // that friends have begun who came by a link
    bool _isReady = false;  // the start is over: until then he may say that he has an account
    Routines _news;  // wait for a moment in which he can be told
    Connections _commands, _connections;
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
    void Refresh();
    void ShowToast();
    void Hear(const Ref<DeepLinkRoute>& link);
    void Accept(const Text& code);
    void Tell(Ref<PopupConfig> news);

    std::vector<Text> _codes;  // of invitations that have come before the start was over
    Ref<DeepLinkRoute> _lastLink;
    Connection _activated;
};

}
