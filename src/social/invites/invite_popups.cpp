/*
 * Puts the invitation rewards on the screen: a popup with the milestones and the share buttons, a
 * button elsewhere that leads to it, and a popup that answers an opened invitation link. The first
 * two read the model of IRewardedInvitesService at the start and again on each
 * RewardedInvitesEvent. They don't change the model themselves; collecting goes through the
 * service, which raises the event when the model has changed. The third works from its config,
 * which carries either a friend or a refusal.
 */
#include "social/invites/invite_popups.h"

#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/api/account_service.h"
#include "rules/play/api/records/game.h"
#include "social/api/contacts.h"
#include "social/api/inbox_service.h"
#include "social/api/native_share_service.h"
#include "social/api/records/friends.h"
#include "social/api/records/players.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

// One milestone in the popup's list. It only copies state into observables; whether the reward can
// be collected is decided by the model's CanCollect, so that rule has to be changed there.
class RewardedInvitesMilestoneVM final : public ViewModel<RewardedInvitesMilestoneModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _reward, _milestoneRequirement, _isComplete, _isCollected, _canCollect);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& milestone = *Model();
        _reward.Set(milestone.Reward);
        _milestoneRequirement.Set(milestone.Target);
        _isComplete.Set(milestone.IsComplete);
        _isCollected.Set(milestone.IsCollected);
        _canCollect.Set(milestone.CanCollect());
    }

    Observable<Ref<HarbixRewardModel>> _reward;
    Observable<int> _milestoneRequirement;
    Observable<bool> _isComplete, _isCollected, _canCollect;
};

class RewardedInvitesPopupContent final : public DynamicGamePopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _milestones, _bigRewardModel, _percent, _currentProgress, _showCollectButton,
            _busy, _hasContacts, _animateBigRewardIntro, _onClickCollect, _onClickShare, _onClickContacts);
        DynamicGamePopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        // The popup shows the same progress as a waiting toast would. DismissToasts also keeps a
        // toast that is already on the screen from coming back afterwards.
        _invites->DismissToasts();
        _hasContacts.Set(Service<IAddressBookService>()->IsEnabled());
        Service<InviteAnalytics>()->TrackImpression(AnalyticsScreen(), InviteStep::NextFlow);
        _connections +=
            DomainEvents::RegisterDomainEventHandler<RewardedInvitesEvent>([this](auto&) { ShowProgress(); });
        // Losing the connection closes the popup through Cancel, so the end of the flow is
        // reported in this case too.
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            if (!event.IsReachable()) Cancel();
        });
        ShowProgress();
        // ShowProgress has just set the real value. Setting 0 after it leaves the bar empty until
        // ShowProgress runs again, at the latest in OnIntroComplete. In the other order there
        // would be nothing left to fill.
        _percent.Set(0);
    }
    void OnIntroComplete() override {
        DynamicGamePopupContent::OnIntroComplete();
        ShowProgress();  // now the bar fills
    }

    // Rebuilds everything from the current track, so it can be called as often as needed. Without
    // a track, as before the first challenge has arrived, the popup keeps what it has.
    void ShowProgress() {
        const auto track = _invites->Model()->CurrentTrack;
        if (_busy || !track) return;  // while a reward is being collected, the popup still shows it
        _milestones.Clear(false);
        _milestones.AddRange(track->Milestones);
        _currentProgress.Set(track->Progress);
        _showCollectButton.Set(_invites->Model()->CanCollect());
        const auto index = track->CurrentMilestoneIndex();
        const auto& next = *track->Milestones[index];
        // Has to be read before the next line replaces it, since the comparison below needs the
        // old reward.
        const Ref<HarbixRewardModel> shownReward = _bigRewardModel;
        _bigRewardModel.Set(next.Reward);
        // Also true when no reward was shown before, so the first one is animated too. A different
        // quantity of the same commodity raises nothing.
        if (next.Reward && (!shownReward || shownReward->CommodityKey != next.Reward->CommodityKey)) {
            _animateBigRewardIntro.Raise();
        }
        // At least 1, so that a target equal to the one before it can't cause a division by zero.
        const int friendsNeeded = std::max(next.Target - next.StartValue, 1);
        const float milestoneProgress =
            std::clamp(float(track->Progress - next.StartValue) / float(friendsNeeded), 0.f, 1.f);
        // Take three milestones, from 0 to 1, 1 to 3 and 3 to 6, with the first one collected. A
        // progress of 2 gives index 1 and milestoneProgress (2 − 1) / 2 = 0.5, so the bar stands
        // at (1 + 0.5) / 3 = 0.5. A progress of 5 is clamped, and the bar waits at (1 + 1) / 3
        // until the second reward is collected.
        _percent.Set((float(index) + milestoneProgress) / float(track->Milestones.size()));
    }
    // _busy stops a second click while the server is asked. It also makes ShowProgress ignore the
    // event that the service raises just before it answers, which is why the answer clears _busy
    // first and then calls ShowProgress itself.
    void Collect() {
        if (_busy || !NetworkHealthHelper::IsInternetReachable()) return;
        _busy.Set(true);
        _showCollectButton.Set(false);
        // The service also answers when there is nothing to collect or the reward is refused, so
        // _busy is cleared in those cases too. The popup may be gone by then, hence the weak
        // reference.
        _invites->Collect([self = Weak(this)] {
            if (!self) return;
            self->_busy.Set(false);
            self->ShowProgress();
        });
    }
    void Share(ShareApplication application) {
        Service<InviteAnalytics>()->TrackShare(AnalyticsScreen(), InviteStep::NextFlow, application);
        if (application == ShareApplication::AddressBook) {
            Service<IAddressBookService>()->StartAddressBookUIFlow(
                AddressBookIntegrationPoint::INVITE_FRIENDS);
        } else {
            Service<IShareService>()->ShareLink(application);
        }
    }
    // The popup may close while a reward is being collected. The player gets the reward all the same.
    void Cancel() override {
        // The network handler may call this while the popup is already closing. Without the check,
        // the close would be reported twice.
        if (IsBeingClosed()) return;
        DynamicGamePopupContent::Cancel();
        Service<InviteAnalytics>()->TrackClick(AnalyticsScreen(), InviteStep::FinishFlow, "close");
    }
    InviteAnalytics::Screen AnalyticsScreen() const {
        return {.Source = ConfigAs<InvitePopupConfig>().Source,
            .Entity = "friend_invite_flow",
            .Name = "friend_invite_popup",
            .Flow = InviteAnalytics::InviteFlow};
    }

    ObservableList<Ref<RewardedInvitesMilestoneModel>> _milestones;
    // The reward of the next milestone, or the one that can be collected now.
    Observable<Ref<HarbixRewardModel>> _bigRewardModel;
    ObservableEvent _animateBigRewardIntro;  // a reward of another kind takes its place
    // The progress towards the last milestone, 0 to 1. The bar shows all milestones at equal distances.
    Observable<float> _percent;
    Observable<int> _currentProgress;
    Observable<bool> _showCollectButton, _busy, _hasContacts;
    Observable<Action<>> _onClickCollect{{this, &RewardedInvitesPopupContent::Collect}};
    Observable<Action<>> _onClickShare{[this] { Share(ShareApplication::Share); }},
        _onClickContacts{[this] { Share(ShareApplication::AddressBook); }};
    Service<IRewardedInvitesService> _invites;
    Connections _connections;
};

// A button on another screen that opens RewardedInvitesPopupContent. It also shows the next reward.
class RewardedInvitesAccessPointVM final : public ViewModel<RewardedInvitesModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, RewardedInvitesAccessPointVM, _entity); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _canCollect, _friendsLeft, _remark, _rewardIcon, _showLexaroMasterCurrency,
            _medal, _onClick);
        ViewModel::Fields(binder);
    }
    // Binding at once shows the state that the service already has. With the event alone, the
    // button would stay empty until the next change.
    void OnStarted() override {
        _modelChanges = DomainEvents::RegisterDomainEventHandler<RewardedInvitesEvent>(
            [this](auto&) { Bind(Service<IRewardedInvitesService>()->Model()); });
        Bind(Service<IRewardedInvitesService>()->Model());
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto track = Model()->CurrentTrack;
        if (!track) return;
        const auto& next = *track->Milestones[track->CurrentMilestoneIndex()];
        _canCollect.Set(Model()->CanCollect());
        // With a target of 6 and a progress of 4, 2 friends are left. It is 0 when the target has
        // been passed but the reward still waits.
        _friendsLeft.Set(std::max(next.Target - track->Progress, 0));
        // CurrentMilestoneIndex gives a collected milestone only when the whole track is
        // collected, so next.IsCollected means that this track has no reward left.
        if (_canCollect) {
            _remark.Set("INVITE_TOAST_TEXT"_text);
        } else if (next.IsCollected) {
            _remark.Set("INVITE_CARD_TEXT"_text);
        } else {
            _remark.Set("INVITE_NEXT"_text);
        }
        _rewardIcon.Set(next.Reward ? next.Reward->GetIcon() : nullptr);
        Service<ILexaroMastersService> masters;
        // The order matters: a milestone may have no reward, and the masters service is asked
        // about the chest only once it is ready.
        _showLexaroMasterCurrency.Set(next.Reward && masters->IsReady() &&
            masters->HasPrizeBoxLexaroMasterCurrencyReward(next.Reward->CommodityKey));
        if (_showLexaroMasterCurrency) _medal.Set(masters->CurrencyCommodity()->IconConfig);
    }
    // In the streamlined mode, the button shares at once, without the popup and without a
    // TrackEntry. A waiting reward is the exception, because it is collected in the popup.
    void OpenInvites() {
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode() && !_canCollect) {
            Service<INativeShareService>()->GenericInvite();
        } else {
            Service<InviteAnalytics>()->TrackEntry(_entity);
            Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::Other));
        }
    }

    Text _entity;  // the name of this button in analytics
    Observable<bool> _canCollect;
    Observable<bool> _showLexaroMasterCurrency;  // the reward is a chest that also contains medals
    Observable<int> _friendsLeft;
    Observable<LocalizableString> _remark;  // how many friends are missing, or that the reward is waiting
    Observable<Ref<AssetConfig>> _rewardIcon, _medal;
    Observable<Action<>> _onClick{{this, &RewardedInvitesAccessPointVM::OpenInvites}};
    Connection _modelChanges;
};

class InvitationAcceptedPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _player, _hasPlayer, _message, _name, _rewards, _isOlderAccount, _ownNameAndLevel);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const auto& config = ConfigAs<InvitationAcceptedConfig>();
        const auto inviter = config.Friend;
        _hasPlayer.Set(bool(inviter));
        // A refusal comes without a friend, so everything below, which reads the inviter, has to
        // be skipped. _leadsToGift stays false, and the popup then leads nowhere.
        if (!inviter) {
            const bool isOwn = Errors::General::EntityConflict.Is(config.Refusal);
            titleLocalizationKey = "INVITATION_REFUSED_TITLE";
            return _message.Set(isOwn ? "INVITATION_IS_OWN"_text : "INVITATION_UNKNOWN"_text);
        }
        auto player = Make<LexaroPlayerModel>(*inviter->User);
        _player.Set(player);
        _name.Set(player->DisplayName());
        _rewards.AddRange(HarbixRewardModel::CreateRewards(inviter->Rewards));
        // Decides the message, the label of the accept button and whether the inbox opens
        // afterwards, so that the three always agree.
        _leadsToGift =
            !inviter->Rewards.empty() && !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
        _message.Set(_leadsToGift ? "INVITATION_FRIENDS_AND_GIFT"_text : "INVITATION_FRIENDS"_text);
        if (_leadsToGift) {
            acceptButtonLocalizationKey = "INVITATION_OPEN_GIFT";
        } else if (!inviter->Rewards.empty()) {
            Service<IInboxService>()->Refresh(true);  // in the streamlined game, this claims the gift
        }
        // The guest may have started the game with a name that somebody else uses here.
        _isOlderAccount.Set(!Service<IAccountService>()->IsNewUser());
        const auto self = Service<ILexaroProfileService>()->Self();
        _ownNameAndLevel.Set({self->DisplayName(), Concat(self->Level)});
    }
    // Navigates only after the outro, so that the inbox doesn't open while this popup is still
    // leaving.
    void OnOutroAfterAcceptComplete() override {
        if (_leadsToGift) Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _hasPlayer, _isOlderAccount;
    Observable<Text> _name;
    Observable<std::vector<Text>> _ownNameAndLevel;
    Observable<LocalizableString> _message;
    ObservableList<Ref<HarbixRewardModel>> _rewards;
    bool _leadsToGift = false;  // which is in the inbox
};

}

void RegisterInvitePopups() {
    REGISTER_PARTS(RewardedInvitesAccessPointVM, RewardedInvitesMilestoneVM, RewardedInvitesPopupContent,
        InvitationAcceptedPopupContent);
}

}
