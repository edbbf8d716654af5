// Asks the server for an invitation link when the player first shares one in an application. The link is kept
// and sent again and again, because everybody who follows it counts.
#include "social/invites/invites_service.h"

#include "app/games/api/game_card.h"
#include "app/popups/api/interruptions.h"
#include "app/popups/api/toasts.h"
#include "app/startup/api/auth_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/challenges/challenges_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "social/api/contacts.h"
#include "social/api/records/friends.h"
#include "social/api/records/invite_routes.h"
#include "social/api/share_service.h"
#include "social/api/social_player_events.h"
#include "social/api/social_player_service.h"
#include "social/invites/invite_popups.h"

namespace Lexaro {

// Holds the progress that the player last saw in a toast. ShowToast stays silent until the
// progress goes beyond it.
static Text SeenProgressKey() {
    return PlayerKey("rewarded_invites:toast_progress_seen");
}

// ---- Rewards ----

size_t RewardedInvitesTrackModel::CurrentMilestoneIndex() const {
    // A milestone that is reached but not collected still counts as current. When all three of
    // three are collected, find returns the end, and min(3, 3 − 1) gives 2, the last one. An empty
    // track gives 0, so a caller must know that there are milestones before it uses the index.
    const auto open =
        std::ranges::find(Milestones, false, [](auto& milestone) { return milestone->IsCollected; });
    return std::min(size_t(open - Milestones.begin()), std::max(Milestones.size(), size_t(1)) - 1);
}

// Builds all tracks and milestones anew, so references to the old ones are out of date afterwards.
// Progress and AcknowledgedProgress must be set before the call, because every milestone is
// compared with them. The targets are expected in ascending order.
void RewardedInvitesModel::SetMilestones(const std::vector<std::pair<int, Ref<HarbixRewardModel>>>& targets) {
    Tracks.clear();
    CurrentTrack = nullptr;
    CurrentMilestone = nullptr;
    // Isn't reset at the start of a track, so the first milestone of the second track starts where
    // the first track ended.
    int previousTarget = 0;
    for (size_t i = 0; i < targets.size(); ++i) {
        const auto& [target, reward] = targets[i];
        // Opens a new track after every Length milestones. It also holds for i = 0, so
        // Tracks.back() below always exists.
        if (i % RewardedInvitesTrackModel::Length == 0) {
            auto& track = *Tracks.emplace_back(Make<RewardedInvitesTrackModel>());
            track.Index = int(Tracks.size()) - 1;
            track.Progress = Progress;
        }
        auto milestone = Tracks.back()->Milestones.emplace_back(Make<RewardedInvitesMilestoneModel>());
        // exchange returns the old target and stores the new one: targets of 1, 3 and 6 get the
        // start values 0, 1 and 3.
        milestone->StartValue = std::exchange(previousTarget, target);
        milestone->Target = target;
        milestone->Reward = reward;
        // With targets of 1, 3 and 6, a progress of 4 and an acknowledged progress of 1, the first
        // milestone is complete and collected, the second only complete and the third neither. The
        // second becomes the current one.
        milestone->IsComplete = Progress >= target;
        milestone->IsCollected = AcknowledgedProgress >= target;
        // The current milestone is the first one whose reward isn't collected, or the last one.
        const bool isOpen = !milestone->IsComplete || !milestone->IsCollected;
        const bool isLast = i + 1 == targets.size();
        // Once a current milestone is found, the later ones are skipped, even if they are open
        // too.
        if (CurrentMilestone || (!isOpen && !isLast)) continue;
        milestone->IsCurrent = true;
        CurrentMilestone = milestone;
        CurrentTrack = Tracks.back();
    }
}

// Copies the first active invitation challenge into the model and tells the views. Without such a
// challenge, the model stays as it is and no event is raised.
void RewardedInvitesService::UpdateModel() {
    auto challenges = Service<ChallengesService>()->GetActiveByType(ChallengeType::SOCIAL_INVITE);
    if (challenges.empty()) return;
    auto& challenge = *challenges[0];
    // Has to be worked out before the model is overwritten. The comparison of ids keeps the first
    // load, or a change to another challenge, from looking like a gain: going from 2 to 3 in the
    // same challenge brings a toast, but loading a new one at 3 doesn't.
    const bool hasGained = _model->Id == challenge.Id() && challenge.Progress > _model->Progress;
    _model->Id = challenge.Id();
    _model->Progress = challenge.Progress;
    _model->AcknowledgedProgress = challenge.ProgressAcknowledged();
    std::vector<std::pair<int, Ref<HarbixRewardModel>>> targets;
    for (auto& milestone : challenge.Dto->Milestones) {
        auto& prizes = milestone->Rewards;
        // Only the first prize of a milestone is shown. A milestone without prizes gets a null
        // reward, so whoever reads Reward has to check it.
        targets.emplace_back(milestone->Milestone,
            prizes.empty() ? nullptr : Make<HarbixRewardModel>(prizes[0]->CommodityKey, prizes[0]->Quantity));
    }
    _model->SetMilestones(targets);
    RewardedInvitesEvent::Raise(_model);
    if (hasGained) ShowToast();
}

// Collects the reward of the current milestone only; further open ones need further calls. The
// callback is called in every case: at once when nothing can be collected, otherwise after the
// server's answer, whether it agreed or not.
void RewardedInvitesService::Collect(Answer<> callback) {
    if (!_model->CanCollect()) return callback();
    Service<ChallengesService>()->AcknowledgedProgress(
        _model->Id, _model->CurrentMilestone->Target, [this, callback = std::move(callback)](auto answer) {
            if (!answer.IsSuccess()) LogInfo().Message("The reward for an invitation was refused");
            // Comes before the callback, so that the caller already finds the new state in the
            // model.
            UpdateModel();
            callback();
        });
}

void RewardedInvitesService::ShowToast() {
    // The current milestone is collected only when all of them are. Then there is nothing left to
    // announce.
    if (!_model->CurrentMilestone || _model->CurrentMilestone->IsCollected) return;
    if (_model->Progress <= PlayerPrefsProxy::GetInt(SeenProgressKey())) return;
    // Removes the previous toast, so that only the newest progress is announced. It must run
    // before _toast is replaced below, because it invalidates the toast that _toast points to.
    DismissToasts();
    const auto& milestone = *_model->CurrentMilestone;
    auto toast = Make<LexaroToastChallengeModel>();
    toast->Theme = ToastUITheme::REWARDED_INVITES;
    toast->Title = "INVITE_TOAST_TITLE"_text;
    if (_model->CanCollect()) {
        toast->Message = "INVITE_TOAST_TEXT"_text;
    } else {
        toast->Message = "INVITE_NEXT"_text;
        toast->MessageParameters = Concat(std::max(milestone.Target - _model->Progress, 0));
    }
    // The bar covers only the current milestone. With a start value of 3, a target of 6, an
    // acknowledged progress of 3 and a progress of 8, it runs from 3 to 6 and moves from 3 to 6,
    // since the progress is capped at the target.
    toast->StartingProgress = milestone.StartValue;
    toast->PreviousProgress = std::max(_model->AcknowledgedProgress, milestone.StartValue);
    toast->Progress = std::min(_model->Progress, milestone.Target);
    toast->Goal = milestone.Target;
    if (milestone.Reward) {
        toast->Reward = milestone.Reward->GetIcon();
        toast->RewardQuantity = milestone.Reward->Quantity;
    }
    toast->RefId = _model->Id;
    // The toast is out of date if the player has collected the reward in the meantime.
    toast->TestValid = [model = _model, collectedProgress = _model->AcknowledgedProgress] {
        return model->AcknowledgedProgress == collectedProgress;
    };
    // Reads the progress when the toast is seen, not when it was queued, so friends who joined in
    // between count as seen too.
    toast->ToastSeen = [model = _model] { PlayerPrefsProxy::PutInt(SeenProgressKey(), model->Progress); };
    toast->ToastSelected = [] {
        Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::Prompt));
    };
    _toast = toast;
    Service<IToastService>()->QueueToast(toast);
}

void RewardedInvitesService::DismissToasts() {
    // The id is empty until the first challenge has been read. It is the same id that ShowToast
    // puts into RefId.
    if (!_model->Id.Empty()) Service<IToastService>()->DismissToastsForRefId(_model->Id);
    // A popup hides the toast that is on the screen. It must not return when the popup closes.
    if (_toast) _toast->TestValid = [] { return false; };
}

// ---- Links ----

static const char* ChannelOf(ShareApplication application) {
    switch (application) {
        case ShareApplication::AddressBook: return "address_book";
        case ShareApplication::WhatsApp: return "whatsapp";
        case ShareApplication::Share: return "os_share";
        default: return "fb";
    }
}

// Answers at once if the link is known. Otherwise the callback joins a list for the application,
// and only the first one in the list sends a request. The callback may receive an invitation
// without a link, so it has to check HasURL.
void RewardedInvitesService::GetLink(ShareApplication application, Answer<RewardedInviteData> callback) {
    if (auto knownLink = _links.find(application); knownLink != _links.end()) {
        return callback(knownLink->second);
    }
    auto& callbacks = _linkCallbacks[application];
    callbacks.push_back(std::move(callback));
    // The server has been asked already.
    if (callbacks.size() > 1) return;

    // The id is made here and sent to the server with the request. It is kept together with the
    // link, so every later use of the link carries the same id.
    RewardedInviteData invite{application, ChannelOf(application), Guid::New().ToString()};
    auto request = Api::GetInviteLink().With("invite_id", invite.InviteId).With("channel", invite.Channel);
    if (Service<IFriendsPageService>()->IsFriendsPageOpen()) request.AddParameter("context", "friends_page");
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [this, model = _model, invite](const auto& answer) mutable {
            if (model != _model) return;  // the client has restarted
            if (answer->IsSuccess && answer->Data) invite.Url = answer->Data->Url.OrIfEmpty("");
            // Only a usable link is kept. After a failure, the next call to GetLink asks the
            // server again.
            if (invite.HasURL()) {
                _links[invite.ShareApplication] = invite;
            } else {
                Log().WithDimension("channel", invite.Channel).Error("The server gave no invitation link");
            }
            // Takes the list out of the map before any callback runs. A callback that calls
            // GetLink again then starts a new list instead of changing the one that is being
            // walked through, and the emptied entry lets a new request be sent.
            const auto callbacks = std::move(_linkCallbacks.extract(invite.ShareApplication).mapped());
            for (auto& callback : callbacks) callback(invite);
        });
}

// ---- Invitations from others ----

// Returns the code in a link such as "lexaroqz://HOME_LOBBY/invite/CODE", or an absent text.
static Text InvitationCodeIn(const Text& link) {
    // In the example above, argument 1 is "invite" and argument 2 is CODE. A link of another kind
    // gives an absent text, which OnLinkActivated ignores.
    const DeepLinkRoute route(link);
    return route.PeekArgument(1) == "invite" ? route.PeekArgument(2) : Text();
}

// The service doesn't wait until the client follows the link. An invitation counts even if the player is in a
// match that no link may interrupt.
RewardedInvitesService::RewardedInvitesService() {
    // Listens from the constructor on, because a link may be activated before Init runs.
    // OnLinkActivated keeps its code until the player is authenticated.
    _linkConnection = DomainEvents::RegisterDomainEventHandler<DeepLinkActivatedDomainEvent>(
        [this](auto& event) { OnLinkActivated(event.Route); });
}

void RewardedInvitesService::OnLinkActivated(const Ref<DeepLinkRoute>& link) {
    // The same link can arrive twice, through the event and through the queue that Init looks at.
    // Without this check, its invitation would be accepted twice.
    if (_lastLink == link) return;
    _lastLink = link;
    const Text code = InvitationCodeIn(link->FullRoute);
    if (code.Empty()) return;
    if (_isReady) {
        AcceptInvitation(code);
    } else {
        _pendingCodes.push_back(code);
    }
}

// Both outcomes end in a popup: the friend on success, the reason for the refusal otherwise. An
// answer that arrives after a restart of the client is dropped, as in GetLink.
void RewardedInvitesService::AcceptInvitation(const Text& code) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::AcceptInvite(code), [this, model = _model](const auto& answer) {
            if (model != _model) return;
            if (!answer->IsSuccess || !answer->Data) {
                return ShowPopupOnceQuiet(Make<InvitationAcceptedConfig>(answer->Error));
            }
            ClearSocialPlayerCacheEvent::Raise();
            // The server may have begun a match between the two players.
            Service<IGameDataService>()->Refresh();
            ShowPopupOnceQuiet(Make<InvitationAcceptedConfig>(answer->Data));
        });
}

// The popup is taken by value because the coroutine goes on after its caller has returned; a
// reference could be left dangling.
static Routine OpenOnceQuiet(Ref<PopupConfig> popup) {
    co_await Until(&MayInterruptPlayer);
    Service<IPopupsService>()->OpenPopup(popup);
}

void RewardedInvitesService::ShowPopupOnceQuiet(Ref<PopupConfig> popup) {
    _popupRoutines.Start(OpenOnceQuiet(std::move(popup)));
}

// ---- Setup ----

static Connections AddShareCommands() {
    using enum ShareApplication;
    Connections commands;
    for (auto [name, application] : {std::pair{"share-facebook", Facebook}, {"share-messenger", Messenger},
             {"share-generic", Share}, {"share-whatsapp", WhatsApp}, {"share-address-book", AddressBook}}) {
        // The application is captured by value, since the command runs long after the loop
        // variable is gone.
        commands += GameConsole::AddCallback(
            name, [application] { Service<IShareService>()->ShareLink(application); },
            "Shares the player's link");
    }
    commands += GameConsole::AddCallback(
        "share-reset-prefs", [] { PlayerPrefsProxy::DeleteKey(SeenProgressKey()); },
        "The toast of friends who have joined comes again");
    return commands;
}

void RewardedInvitesService::Init() {
    // This line assigns while the following ones add, so it has to stay first, or it would replace
    // the handlers registered before it.
    _connections = AddShareCommands();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChallengesUpdatedEvent>([this](auto&) { UpdateModel(); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& event) {
        if (event.Context != GameCardContext::LOBBY) return;
        // Counted afresh with each update of the lobby, so the number drops again when such games
        // are gone. Cards of other kinds give a null game and don't count.
        _newGameCount = int(std::ranges::count_if(event.Cards, [](auto& card) {
            auto game = card.template As<PvPGameCard>();
            return game && game->IsNewSocialInviteGame;
        }));
    });
    _connections += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>([this](auto&) {
        _isReady = true;
        // The list is emptied before the codes are used, so a later authentication doesn't accept
        // the same invitations again.
        for (auto& code : std::exchange(_pendingCodes, {})) AcceptInvitation(code);
    });
    // The challenges may have been loaded before the handler above was registered; their update
    // would otherwise be missed.
    UpdateModel();
    // A link may have been activated before this service was created.
    if (auto link = Service<IDeepLinkService>()->PeekQueue()) OnLinkActivated(link);
}

// Explains the new games with friends. There is one tutorial for a single game and one for several, and the
// player sees only one of them.
bool RewardedInvitesService::TryShowFtue() {
    using enum FtueSequences;
    Service<ITriggerService> triggers;
    Service<IPopupsService> popups;
    // Gives up without a trace while something else has the player's attention. Nothing is marked
    // as seen, so a later call can still show the tutorial.
    if (!_newGameCount || triggers->FtueRunning() || triggers->HintRunning()) return false;
    if (popups->IsPopupOpen() || popups->IsLoadingAnyPopup()) return false;
    const FtueSequences shown = _newGameCount > 1 ? REWARDED_INVITES_MULTIPLE : REWARDED_INVITES;
    const FtueSequences other = _newGameCount > 1 ? REWARDED_INVITES : REWARDED_INVITES_MULTIPLE;
    return triggers->CheckTrigger(
        shown,
        [other](bool hasBegun) {
            if (!hasBegun) return;
            // Marking the other tutorial as completed is what keeps the player from seeing both.
            // It happens only once the chosen one has begun; otherwise both remain available.
            Service<ITriggerService>()->FtueCompleteSequence(other);
            Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        },
        /*allowDynamic=*/false, /*ignoreRules=*/false);
}

}
