// Popups that start several games at once.
#include "app/games/api/game_create_source.h"
#include "app/games/api/start_games_popup.h"
#include "app/games/register.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "engine/sprite.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/parallel_action_task.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/api/account_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/contacts.h"
#include "social/api/login_flow_event.h"
#include "social/api/records/invites.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_model.h"
#include "social/api/social_player_service.h"

namespace Lexaro {
namespace {

using Player = Ref<LexaroPlayerModel>;

// Takes the first maxCount players in the order of the service, or fewer if there aren't enough.
// Each gets a new model made from the user's record.
std::vector<Player> SuggestedPlayers(size_t maxCount) {
    std::vector<Player> players;
    for (auto& user : Service<ISocialPlayerService>()->GetSuggestedOnlinePlayers()) {
        if (players.size() < maxCount) players.push_back(Make<LexaroPlayerModel>(*user->User));
    }
    return players;
}

// Calls back with null if the game couldn't be created.
void CreateGame(int opponentId, const Text& funnel, Function<void(Ref<GameDetailDto>)> onCreated) {
    Service<ILexaroExpressService> express;
    auto request = Make<LexaroGameCreateRequest>();
    request->GameType = GameType::LEXARO;
    request->GameMode = express->DefaultGameMode();
    request->Locale = Service<ILexaroProfileService>()->PrimaryLanguage();
    request->StartContext = StartContext::PlayAFriend;
    request->GameCreationFunnel = funnel;
    // Only modes that need a key get the current one; for the others it is empty.
    request->ExpressKey =
        GameModeExtensions::NeedsExpressKey(*request->GameMode) ? express->CurrentKey() : "";
    request->SetOpponentUserId(opponentId);
    Service<IGameDataService>()->CreateGame(
        request, [created = std::move(onCreated)](Ref<ResponseOf<GameDetailDto>> answer) {
            // A missing answer and one without success both become null, so the callers have a
            // single failure to handle.
            auto game = answer && answer->IsSuccess ? answer->Data : nullptr;
            // The game counts as shown, so that it opens without the versus screen.
            if (game) {
                // Done before the callback, because the callers navigate to the game from there.
                Service<ILexaroTurnService>()->SaveTurn(game->GameId, /*opponentTurnsShown=*/"0");
            }
            created(game);
        });
}

// ---- A few players, and one button to play with all of them ----

class PlayAFriendPopupContent final : public DynamicGamePopupContent {
public:
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        constexpr size_t maxFriends = 3;
        for (auto& player : SuggestedPlayers(maxFriends)) {
            _eligibleFriendsList.Add(Make<SocialPlayerModel>(player));
        }
        _eligibleFriendsAny.Set(_eligibleFriendsList.Any());
        // The cooldown starts when the popup is set up, whether or not the player presses the
        // button, and also when there was nobody to suggest. It uses the server's time, so the
        // clock of the device doesn't matter.
        PlayerPrefsProxy::PutDateTime("PlayAFriendCooldown", Clock::Instance()->ServerTime());
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _eligibleFriendsList, _eligibleFriendsAny, _isBusyCreatingGames, _onPlayAllClick);
        DynamicGamePopupContent::Fields(binder);
    }
    void OnPlayAllClick() {
        // The flag is never cleared, since the popup closes when all creations have ended. A
        // second press therefore can't create the games twice.
        if (_isBusyCreatingGames || IsBeingClosed()) return;
        _isBusyCreatingGames.Set(true);
        auto* source = node->Get<GameCreateSource>();
        // Each Add gives a function that reports one creation as finished, and Then runs when all
        // have reported.
        ParallelActionTask gameCreations;
        for (int i = 0; i < _eligibleFriendsList.Count(); ++i) {
            CreateGame(_eligibleFriendsList[i]->Player->UserId,
                source ? source->GameSource : "PlayTemplatePopup",
                [self = Weak(this), i, done = gameCreations.Add()](Ref<GameDetailDto> game) {
                    // Only the game with the first player in the list is opened afterwards. The
                    // other games are created too, but their answers are merely counted.
                    if (self && i == 0) self->_gameToStart = std::move(game);
                    // Called after a failure as well, and also if the popup is gone; otherwise a
                    // single failed game would keep the popup waiting.
                    done();
                });
        }
        gameCreations.Then([self = Weak(this)] {
            // If the player has closed the popup in the meantime, no game is opened.
            if (self && !self->IsBeingClosed()) self->OnFinishedCreatingGames();
        });
    }
    void OnFinishedCreatingGames() {
        Accept();
        // Null if the creation with the first player failed. The popup then just closes, even if
        // other games were created.
        if (auto game = std::exchange(_gameToStart, nullptr)) {
            Service<INavigationService>()->NavigateToGame(game);
        }
    }

    Ref<GameDetailDto> _gameToStart;
    ObservableList<Ref<SocialPlayerModel>> _eligibleFriendsList{true};
    Observable<bool> _eligibleFriendsAny, _isBusyCreatingGames;
    Observable<Action<>> _onPlayAllClick{{this, &PlayAFriendPopupContent::OnPlayAllClick}};
};

// ---- A list of players to choose from ----

struct PlayMultiFriendsModel : ModelBase {
    Ref<LexaroPlayerModel> Player;
    bool Selected = false;
};

// Works in two ways. If the config brings a DynamicStartGamesPopupModel, that rule sets title,
// look and kind of players, and the players come from a request of their own. Otherwise the
// suggestions of ISocialPlayerService are shown and reloaded whenever its cache is cleared. In
// both cases ShowPlayers builds the rows, PlayMultiFriendsItem shows them, and OnPlayAction
// creates a game for each selected one.
class PlayMultiFriendsPopup final : public DynamicGamePopupContent {
public:
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        // Must be set before SetAnalyticsData, because AnalyticsName puts the rule's
        // recommendation in front of the name.
        _dynamicPopupModel = Config().DynamicGamePopupModel.As<DynamicStartGamesPopupModel>();
        SetAnalyticsData(Make<PopupContentAnalyticsModel>(
            ANALYTICS_ID, AnalyticsName(ANALYTICS_ID), UIScreenType::Popup, "game", "", ANALYTICS_ID));
        // Returns before the subscription below, so a cleared cache doesn't replace the rule's
        // players with the usual ones.
        if (_dynamicPopupModel) return ShowSuggestionsOfRule();
        _playerCacheCleared =
            DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>([this](auto&) {
                // Each new game causes this event, too, but then the popup is about to close.
                if (!_isPlaying) Reload();
            });
        // Shows what is known already, without waiting. Only if that is nobody does the popup ask
        // for new suggestions.
        ShowPlayers(SuggestedPlayers(MaxSuggestions), LoadingStates::READY);
        if (!_friends.Any()) Reload();
    }
    void OnAnalyticsReadyToTrack() override {
        DynamicGamePopupContent::OnAnalyticsReadyToTrack();
        if (Config().ShowFbButton) {
            Analytics().TrackStartGamesPopupWithFacebook();
        } else {
            Analytics().TrackStartGamesPopup();
        }
    }
    void Accept() override {
        // While Facebook is connecting, the popup can be neither accepted nor cancelled. The
        // second check keeps OnClosing from running twice.
        if (_isConnecting || IsBeingClosed()) return;
        DynamicGamePopupContent::Accept();
        OnClosing();
    }
    void Cancel() override { CancelAndTrack(&IOnboardingAnalyticsController::TrackStartGamesPopupClose); }

    // Called by the row that was pressed. The popup makes the change, because the count and the
    // play button depend on all rows together.
    void ToggleSelection(PlayMultiFriendsModel& row) {
        row.Selected = !row.Selected;
        row.RaiseChange();
        UpdateAvailability();
    }

    static void Describe(PartFields& f) {
        DynamicGamePopupContent::Describe(f);
        PART_FIELDS(f, PlayMultiFriendsPopup, _icons, _backgrounds);
    }

private:
    std::vector<Ref<Sprite>> _icons;  // indexed by DynamicStartGamesPopupModel::Icon
    std::vector<Color> _backgrounds;  // indexed by DynamicStartGamesPopupModel::BackgroundGradient

    // READY means that suggestions at hand were shown at once. UNLOADING means that the rows were
    // cleared and an answer is awaited, and REFRESHED that it has arrived, even if it brought no
    // players.
    enum class LoadingStates : int32_t { READY = 0, UNLOADING = 1, REFRESHED = 2 };
    static constexpr const char* ANALYTICS_ID = "start_multi_games_popup";
    static constexpr int MaxSuggestions = 20, InitialSelectionCount = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _friends, _loadingState, _selectionCount, _canStartGames, _isPlaying,
            _showFbButton, _subtitle, _playAction, _connectFacebook, _onLater);
        DynamicGamePopupContent::Fields(binder);
    }
    // Ends the loading screen even if the popup is destroyed without being accepted or cancelled.
    // The service may already be gone by then.
    void OnDestroyed() override {
        if (auto loading = CommonServiceFactory::GetServiceIfExists<ILoadingScreenService>()) {
            loading->StopLoading(this);
        }
        DynamicGamePopupContent::OnDestroyed();
    }
    PlayMultiFriendsPopupConfig& Config() const { return ConfigAs<PlayMultiFriendsPopupConfig>(); }
    IOnboardingAnalyticsController& Analytics() const { return *Config().OnboardingAnalyticsController; }
    // With a rule, the recommendation comes first in lower case: a value named Recent would turn
    // start_multi_games_popup into recent_start_multi_games_popup. Without a rule the name stays
    // as it is.
    Text AnalyticsName(const Text& name) const {
        return _dynamicPopupModel
            ? Text(Concat(ToLower(EnumName(_dynamicPopupModel->Recommendation)), '_', name))
            : name;
    }

    // ---- The rows ----

    void Reload() {
        // With the rows gone the selection count is 0, so no game can be started from old rows
        // while the new ones are loading.
        ShowPlayers({}, LoadingStates::UNLOADING);
        Service<ISocialPlayerService>()->UpdateSuggestedOnlinePlayers([self = Weak(this)] {
            if (self) self->ShowPlayers(SuggestedPlayers(MaxSuggestions), LoadingStates::REFRESHED);
        });
    }
    void ShowSuggestionsOfRule() {
        auto& rule = *_dynamicPopupModel;
        // An empty title or subtitle keeps the popup's usual text.
        if (!rule.Title.Empty()) {
            titleString = rule.Title;
            titleLocalizationKey = titleString;
        }
        if (!rule.Subtitle.Empty()) _subtitle.Set({rule.Subtitle, rule.Subtitle});
        // The index comes from outside and may not fit the list. With four icons, 3 picks the last
        // one, while 4 gives no icon. A negative value turns into a huge number through the cast
        // and gives none either.
        icon = rule.IconActive && size_t(rule.Icon) < _icons.size() ? _icons[size_t(rule.Icon)] : nullptr;
        // Unlike the icon, a colour that doesn't fit leaves the present one in place.
        if (size_t(rule.BackgroundGradient) < _backgrounds.size()) {
            iconColor = _backgrounds[size_t(rule.BackgroundGradient)];
        }
        isCancelButtonVisible = rule.CloseButtonActive;
        // Builds an empty list first, so the popup has a valid state until the request is
        // answered.
        ShowPlayers({}, LoadingStates::UNLOADING);

        auto request = Make<SuggestedPlayersRequest>();
        request->Language = Service<ILexaroProfileService>()->PrimaryLanguage();
        request->Type = rule.Recommendation;
        request->RecommendationSize = rule.RecommendationSize;
        request->Size = rule.Size;
        Service<HarbixNetworkRequestFactory>()->SendNetworkRequest(Api::SuggestPlayers(request),
            [self = Weak(this)](const Ref<ResponseOf<SuggestedUsersResponse>>& answer) {
                if (!self) return;
                std::vector<Player> players;
                // A failed request is shown like an empty result: the list stays empty, but the
                // state still becomes REFRESHED, so the waiting ends.
                if (answer->IsSuccess && answer->Data) {
                    for (auto& user : answer->Data->SuggestedUsers) {
                        players.push_back(Make<LexaroPlayerModel>(*user));
                    }
                }
                // Sorts in descending order: Facebook friends come first, and within each group
                // those seen last. A friend seen a week ago stands before a stranger seen today.
                // Players who are equal in both keep the server's order.
                std::ranges::stable_sort(players, std::greater(),
                    [](auto& player) { return std::pair(player->IsFBFriend(), player->LastSeen); });
                self->ShowPlayers(players, LoadingStates::REFRESHED);
            });
    }
    // Replaces all rows, so a selection that the player made before a reload is lost and the
    // initial one applies again.
    void ShowPlayers(const std::vector<Player>& players, LoadingStates state) {
        _friends.Clear();
        for (auto& player : players) {
            auto row = Make<PlayMultiFriendsModel>();
            row->Player = player;
            // The count is read before the row is added, so rows 0, 1 and 2 start out selected.
            // With only two players, both are.
            row->Selected = _friends.Count() < InitialSelectionCount;
            _friends.Add(row);
        }
        Service<IFacebookService> facebook;
        const bool canConnect = facebook->IsAvailable() && !facebook->IsConnected();
        // Offered only if Facebook is available and not connected yet. During the onboarding the
        // config has to ask for the button as well; elsewhere being able to connect is enough.
        _showFbButton.Set(canConnect && (!Config().UsingLexaroOnboarding || Config().ShowFbButton));
        _loadingState.Set(state);
        // Has to follow the loop, since it counts the selected rows.
        UpdateAvailability();
    }
    // The indexes are in ascending order, so the first is the topmost selected row. OnPlayAction
    // relies on that to pick the game that opens.
    std::vector<int> SelectedIndexes() const {
        std::vector<int> indexes;
        for (int i = 0; i < _friends.Count(); ++i) {
            if (_friends[i]->Selected) indexes.push_back(i);
        }
        return indexes;
    }
    void UpdateAvailability() {
        _selectionCount.Set(int(SelectedIndexes().size()));
        // Reads the count that was set just above, so the order of the two lines matters.
        _canStartGames.Set(!_isConnecting && _selectionCount > 0);
    }

    // ---- The buttons ----

    void OnPlayAction() {
        if (_isPlaying) return Log::Info("Already playing");
        // From here on at least one row is selected, which selection.front() below needs.
        if (!_canStartGames) return;
        // Set before the first game is created. Otherwise the event that a new game causes would
        // make the popup reload and empty the rows that the loop below still reads.
        _isPlaying.Set(true);
        const auto selection = SelectedIndexes();
        std::string positions;
        // Lists the rows counted from 0: the first and the third give 0,2.
        for (int index : selection) positions += Concat(positions.empty() ? "" : ",", index);
        if (Config().ShowFbButton) {
            Analytics().TrackStartGamesPopupWithFacebookAccept(_selectionCount);
        } else {
            Analytics().TrackStartGamesPopupAccept(
                _selectionCount, Concat(R"({"selected_games_position":)", positions, '}'));
        }

        // The player can cancel while the games are being created. That closes the popup, but
        // requests that were already sent aren't taken back.
        _loading->StartLoading(this, {this, &PlayMultiFriendsPopup::Cancel});
        const Text funnel = _dynamicPopupModel ? AnalyticsName("PlayAFriend") : "PlayMultiFriendsPopup";
        // The popup closes when the game with the first player has been created, so that one comes last.
        for (int index : selection | std::views::reverse) {
            // With rows 0, 2 and 5 selected, the requests go out for 5, 2 and 0, and only the
            // answer for 0 closes the popup.
            CreateGame(_friends[index]->Player->UserId, funnel,
                [self = Weak(this), isFirst = index == selection.front()](Ref<GameDetailDto> game) {
                    // The answers for the other players are ignored, whether they succeeded or
                    // not. A popup that the player has cancelled must not open a game any more.
                    if (!self || !isFirst || self->IsBeingClosed()) return;
                    self->Accept();
                    // If the first game couldn't be created, the popup still closes, but the
                    // player stays where he is.
                    if (game) Service<INavigationService>()->NavigateToGame(game);
                });
        }
    }
    void OnConnectFacebook() {
        // Copies the flag, because the lambda is used again when the connection attempt has ended.
        // The press and its result are thus reported with the same value.
        auto reportLogin = [firstLogin = Config().IsFirstLogin](const char* action) {
            Service<IDataEventService>()->Publish(LoginFlowEvent(LoginType::Facebook, action, firstLogin,
                /*fromConfirmationPopup=*/false, LoginFlowEvent::LOCATION_START_GAMES_POPUP));
        };
        reportLogin(LoginFlowEvent::ACTION_PRESS_BUTTON);
        Analytics().TrackStartGamesPopupWithFacebookConnect();
        SetConnecting(true);
        Service<IAccountService>()->ConnectFacebook([self = Weak(this), reportLogin](bool success) {
            if (!self) return;
            self->SetConnecting(false);
            reportLogin(success ? LoginFlowEvent::ACTION_SUCCESFUL : LoginFlowEvent::ACTION_FAILED);
        });
    }
    void SetConnecting(bool connecting) {
        _isConnecting = connecting;
        if (connecting) {
            // No cancel action is passed, unlike in OnPlayAction, since Cancel does nothing while
            // the connection is being made.
            _loading->StartLoading(this);
        } else {
            _loading->StopLoading(this);
        }
        // Comes last, because it reads _isConnecting: the play button is off during the attempt
        // and comes back afterwards if rows are selected.
        UpdateAvailability();
    }
    // Closing and the later button differ only in the event given by `track`. With the Facebook
    // button shown, both report the same close event and `track` isn't used.
    void CancelAndTrack(void (IOnboardingAnalyticsController::*track)()) {
        if (_isConnecting || IsBeingClosed()) return;
        if (Config().ShowFbButton) {
            Analytics().TrackStartGamesPopupWithFacebookClose();
        } else {
            (Analytics().*track)();
        }
        // Calls the base class directly, because this class's Cancel leads back here and would
        // report the event again.
        DynamicGamePopupContent::Cancel();
        OnClosing();
    }
    void OnClosing() {
        _loading->StopLoading(this);
        // The callback is copied into a local, so it stays alive while it runs, even if it lets go
        // of the config.
        if (auto closed = Config().OnClosePlayMultiFriendsPopup) closed();
    }

    Ref<DynamicStartGamesPopupModel> _dynamicPopupModel;  // null: the popup offers the usual suggestions
    // Not observable, so whoever changes it has to call UpdateAvailability for the play button to
    // follow.
    bool _isConnecting = false;
    ObservableList<Ref<PlayMultiFriendsModel>> _friends;
    Observable<LoadingStates> _loadingState;
    Observable<int> _selectionCount;
    Observable<bool> _canStartGames, _isPlaying, _showFbButton;
    Observable<LocalizableString> _subtitle{"START_GAMES_TEXT"_text};
    Observable<Action<>> _playAction{{this, &PlayMultiFriendsPopup::OnPlayAction}},
        _connectFacebook{{this, &PlayMultiFriendsPopup::OnConnectFacebook}};
    Observable<Action<>> _onLater{
        [this] { CancelAndTrack(&IOnboardingAnalyticsController::TrackStartGamesPopupLater); }};
    Service<ILoadingScreenService> _loading;
    Connection _playerCacheCleared;
};

class PlayMultiFriendsItem final : public ViewModel<PlayMultiFriendsModel> {
    enum class SocialStates : int32_t { NONE = 0, FACEBOOK = 1, FAVORITE = 2 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _displayName, _description, _socialState, _isSelected, _onSelect);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& player = Model()->Player;
        // Toggling the selection also raises a change of the model. The player is the same then,
        // so views bound to it aren't notified without need.
        if (_player.Value() != player) _player.Set(player);
        _displayName.Set(player->DisplayName());
        _description.Set(DescribeLastSeen(*player));
        auto socialState = SocialStates::NONE;
        // A favourite who is also a Facebook friend is shown as a favourite.
        if (player->IsFavorite()) {
            socialState = SocialStates::FAVORITE;
        } else if (player->IsFBFriend()) {
            socialState = SocialStates::FACEBOOK;
        }
        _socialState.Set(socialState);
        _isSelected.Set(Model()->Selected);
    }

    Observable<Player> _player;
    Observable<Text> _displayName, _description;
    Observable<SocialStates> _socialState;
    Observable<bool> _isSelected;
    // Finds the popup by going up the node tree, so the row has to be placed somewhere below it.
    Observable<Action<>> _onSelect{
        [this] { node->GetInParents<PlayMultiFriendsPopup>()->ToggleSelection(*Model()); }};
};

}

void RegisterFriendGamePopups() {
    REGISTER_PARTS(PlayAFriendPopupContent, PlayMultiFriendsPopup, PlayMultiFriendsItem);
}

}
