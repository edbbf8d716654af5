#pragma once
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/of_player.h"
#include "social/api/rewarded_invites_service.h"

namespace Lexaro {

struct InvitesOfPlayer {
    Ref<RewardedInvitesModel> _model = Make<RewardedInvitesModel>();
    std::map<ShareApplication, RewardedInviteData> _links;
    std::map<ShareApplication, std::vector<Answer<RewardedInviteData>>> _waiting;
    int _newGames = 0;  // that friends have begun who came by a link
    Connections _commands, _connections;
};

class RewardedInvitesService final : public BaseService, OfPlayer<InvitesOfPlayer>, public IRewardedInvitesService {
public:
    RewardedInvitesService();

    Ref<RewardedInvitesModel> Model() const override { return _model; }
    void GetLink(ShareApplication application, Answer<RewardedInviteData> callback) override;
    bool IsLinkOnItsWay(ShareApplication application) const override { return _waiting.contains(application); }
    void Collect(Answer<> callback) override;
    void DismissToasts() override;
    bool TryShowFtue() override;

private:
    void Init() override;
    void Refresh();
    void ShowToast();
    void Accept(const Text& code);

    Connection _opened;
};

}
