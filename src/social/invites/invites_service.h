#pragma once
#include "framework/mvvm/game_console.h"
#include "social/api/rewarded_invites_service.h"


namespace Lexaro {

class RewardedInvitesService final : public BaseService, public IRewardedInvitesService {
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

    const Ref<RewardedInvitesModel> _model = Make<RewardedInvitesModel>();
    std::map<ShareApplication, RewardedInviteData> _links;
    std::map<ShareApplication, std::vector<Answer<RewardedInviteData>>> _waiting;
    int _newGames = 0;  // that friends have begun who came by a link
    Connection _opened;
    Connections _commands, _connections;
};

}
