// The screen of a game room, and the popups for joining, editing and leaving it.
#include "app/popups/api/error_popups.h"
#include "base/culture.h"
#include "base/encoding.h"
#include "base/strings.h"
#include "education/api/ftue_step.h"
#include "engine/device.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/time_format.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/arena.h"
#include "modes/tournaments/tournament_form.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/profile_stats.h"
#include "social/api/records/settings.h"
#include "social/api/triggers.h"
#include "social/chat/message_views.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/group_chat.h"
#include "social/rooms/register.h"
#include "social/rooms/room_picture.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

// ---- The base class ----

void RoomPopup::ProcessConfig() {
    // Listens for changes and then calls OnRoomChanged once itself, so that the first state is
    // shown by the same code as later ones. The call is virtual: an override in a derived class
    // runs before the rest of that class's ProcessConfig, and can't rely on anything set there.
    PopupContent::ProcessConfig();
    _room.Set(Controller().Model);
    _connections += Room().OnChange([this] { OnRoomChanged(); });
    OnRoomChanged();
}

void RoomPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _room, _name);
    PopupContent::Fields(binder);
}

// The new popup gets the same controller, so both show the same model and follow the same changes.
void RoomPopup::OpenRoomPopup(Text asset, Text archive) {
    Service<IPopupsService>()->OpenPopup(
        Make<Config>(std::move(asset), std::move(archive), ConfigAs<Config>().Controller));
}

namespace {

// ---- The room's picture ----

class SavePhotoChangesPopup final : public RoomPopup {
public:
    struct Config : RoomPopup::Config {
        const Ref<Texture> Picture;
        Config(Ref<GameRoomController> room, Ref<Texture> picture)
            : RoomPopup::Config("SavePhotoChangesPopup", PopupsArchive, std::move(room)),
              Picture(std::move(picture)) {}
    };

    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        _picture.Set(ConfigAs<Config>().Picture);
    }
    // The picture is encoded as PNG and handed to the controller only after the player has
    // accepted. Cancelling leaves the room's picture as it was.
    void OnOutroAfterAcceptComplete() override { Controller().ChangePicture(_picture.Value()->EncodePng()); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _picture);
        RoomPopup::Fields(binder);
    }
    Observable<Ref<Texture>> _picture;
};

// ---- The room's screen ----

class GameRoomPopup final : public RoomPopup, public ITournamentSummaryMessageClickHandler {
public:
    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        _tournaments.Set(Controller().Tournaments);
        _motdPoints.Set(Settings::GameRoomMatchOfTheDayPoints());
        _isLeaderboardEnabled.Set(Settings::GameRoomsLeaderboardEnabled());
        _chat.Set(Controller().OnOpen());
        // OnOpen may return no chat, and then the screen is shown without one.
        _isChatEnabled.Set(bool(_chat.Value()));
        if (_isLeaderboardEnabled) RequestWeekEnd();
        // The listener reports only later changes, so the call after it shows the tournaments that
        // are already there.
        _tournamentChanges = Controller().Tournaments->OnChange([this] { ShowPlayers(); });
        ShowPlayers();
        // OnRoomChanged takes the loading screen away when a change of the model makes the room
        // ready.
        if (!Room().IsReady) ShowLoadingScreen();
    }
    void OnIntroComplete() override {
        // The tutorials need both the end of the intro and a loaded room, which can come in either
        // order. This flag records the first condition, and OnRoomChanged tries again for the
        // second.
        _areTutorialsDue = true;
        TryStartTutorials();
    }
    // The value is forced because the observable may already hold 0 although the player has
    // scrolled the view.
    void OnFocus() override { _scrollPercentage.Set(0, /*forceSet=*/true); }
    void OnClick(const TournamentSummaryMessageModel& message) override {
        Service<GameRoomsService>()->OpenTournament(message.TournamentId);
    }
    // Ends what ProcessConfig began. The connections go first, so that changes of the room made by
    // OnClose no longer reach this popup. The loading screen is stopped as well, since the popup
    // can close before the room has been loaded.
    void Settle() override {
        _connections.Clear();
        Service<ILoadingScreenService>()->StopLoading(this);
        Controller().OnClose();
    }

private:
    // Starts the tutorial when the room has been loaded, but only if the player is a member. A link can lead
    // to any room.
    void TryStartTutorials() {
        if (!_areTutorialsDue || !Room().IsReady) return;
        // The flag stays set for someone who isn't a member. If the player joins while the screen
        // is open, a later change of the room can still start the tutorial.
        if (!std::ranges::count(Service<GameRoomsService>()->Lobby()->UserRooms, Controller().Model)) return;
        _areTutorialsDue = false;
        constexpr auto tutorial = FtueSequences::GAMEROOMS_GROUPSLOBBY_LOBBYONBOARDING;
        // Registered before the trigger is checked, so that no step of the tutorial is missed.
        _connections += DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([this](auto& step) {
            // The tutorial ends after this event.
            if (step.IsComplete && step.SequenceType == tutorial) After(0, [this] { ExplainRole(); });
        });
        const bool hasBegun = Service<ITriggerService>()->CheckTrigger(tutorial);
        // Without a tutorial there is no final step to wait for, so the role is explained right
        // away.
        if (!hasBegun) ExplainRole();
    }
    // Tells the leader and the admins what they can do.
    void ExplainRole() {
        // Any role other than MEMBER and LEADER is treated as admin here. This relies on
        // TryStartTutorials having checked that the player belongs to the room.
        const auto role = Room().SelfRole();
        if (role == GameRoomMemberRole::MEMBER) return;
        Service<ITriggerService>()->CheckTrigger(role == GameRoomMemberRole::LEADER
                ? Triggers::FtueGameRoomsLeader
                : Triggers::FtueGameRoomsAdmin);
    }
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _tournaments, _isSelfTheLeader, _uploadPhoto, _chat, _isChatEnabled,
            _isLeaderboardEnabled, _isMatchOfTheDay, _motdPoints, _startGame, _onOptionsPressed,
            _onMemberList, _onInviteList, _onLeaderboardPressed, _leaderboardEndDate, _isWeekKnown,
            _scrollPercentage, _players);
        RoomPopup::Fields(binder);
    }
    // Covers the screen until the room has been loaded.
    void ShowLoadingScreen() {
        // Leads back to the lobby if the player doesn't want to wait for the room.
        const Action<> giveUp = [] { Service<GameRoomsService>()->NavigateToGameRoomsLobby(); };
        Service<ILoadingScreenService>()->StartLoading(this, giveUp, LoadingScreenType::SERVER);
    }
    // Shows some of the players in the room's tournaments, as examples of possible opponents.
    void ShowPlayers() {
        constexpr size_t maxFaces = 4;
        std::vector<Ref<LexaroPlayerModel>> players;
        for (auto& tournament : Controller().Tournaments->All()) {
            for (auto& match : tournament->Model->Matches()) {
                for (auto& position : match->Positions) {
                    // Ids of 0 or less stand for no player and are skipped, and so is everything
                    // after the fourth face. The player and repeated opponents are left out below:
                    // if the positions hold 5, 5, 0 and the player's own id, only player 5 is
                    // shown.
                    if (position->UserId <= 0 || players.size() == maxFaces) continue;
                    auto player = Service<ILexaroPlayerService>()->GetPlayer(position->UserId);
                    if (!player->IsSelf() && !std::ranges::count(players, player)) players.push_back(player);
                }
            }
        }
        _players.Update(players, false);
    }
    // Asks for the running week's rankings just to learn when the week ends. The timer calls this
    // again at that time, which brings the end of the next week.
    void RequestWeekEnd() {
        RequestRoomData(
            this, Api::GetRoomStandings(Room().Id), [this](const Ref<SocialLeaderboardResponse>& week, auto) {
                if (!week) return;
                _leaderboardEndDate.Set(week->End);
                _isWeekKnown.Set(true);
                // A date that has already passed starts no timer, so an outdated answer can't make
                // the popup ask again and again.
                if (week->End > Clock::Instance()->ServerTime()) _nextWeek.Start(week->End);
            });
    }
    // Runs for each change of the room, and also when the timer for the match of the day ends, so
    // it must be harmless to repeat.
    void OnRoomChanged() override {
        RoomPopup::OnRoomChanged();
        if (Room().IsReady) Service<ILoadingScreenService>()->StopLoading(this);
        TryStartTutorials();
        _isSelfTheLeader.Set(Room().SelfRole() == GameRoomMemberRole::LEADER);
        _isMatchOfTheDay.Set(Controller().IsMatchOfTheDayAvailable());
        // With DateTime::Max(), the server hasn't sent the date yet.
        if (!_isMatchOfTheDay && Room().MatchOfTheDayExpirationTime != DateTime::Max()) {
            // Passing time alone doesn't change the model. The timer therefore calls OnRoomChanged
            // at that moment, which checks again whether the match is available.
            _nextMatchOfTheDay.Start(*Room().MatchOfTheDayExpirationTime);
        }
    }
    // Admins get the same options as plain members. Only for the leader does it matter whether the
    // name and description can be edited directly.
    void OpenOptionsPopup() {
        const char* asset = "MemberOptionsPopup";
        if (Room().SelfRole() == GameRoomMemberRole::LEADER) {
            asset = Room().HasTrustedLeader ? "TrustedLeaderOptionsPopup" : "LeaderOptionsPopup";
        }
        OpenRoomPopup(asset, PopupsArchive);
    }
    void Navigate(NavigationViews view) { Service<INavigationService>()->Navigate(view, Room().Id); }

    bool _areTutorialsDue = false;
    DelayedCallback _nextMatchOfTheDay{[this] { OnRoomChanged(); }};
    DelayedCallback _nextWeek{[this] { RequestWeekEnd(); }};
    Observable<Ref<RoomTournaments>> _tournaments;
    Observable<Ref<GroupChatRoomController>> _chat;
    Observable<bool> _isChatEnabled, _isLeaderboardEnabled, _isMatchOfTheDay, _isSelfTheLeader, _isWeekKnown;
    Observable<std::optional<DateTime>> _leaderboardEndDate;
    // Holds the room and not this popup, because the player may have closed the screen by the time
    // a file has been chosen and read.
    Observable<Action<>> _uploadPhoto{[this] {
        ChoosePicture([room = ConfigAs<Config>().Controller](const Ref<Texture>& picture) {
            Service<IPopupsService>()->OpenPopup(Make<SavePhotoChangesPopup::Config>(room, picture));
        });
    }};
    Connection _tournamentChanges;
    ObservableList<Ref<LexaroPlayerModel>> _players{true};
    Observable<float> _scrollPercentage;
    Observable<int> _motdPoints;
    // A press is ignored until the room has been loaded.
    Observable<Action<>> _startGame{[this] {
        if (Room().IsReady) Controller().StartGame();
    }};
    Observable<Action<>> _onOptionsPressed{{this, &GameRoomPopup::OpenOptionsPopup}};
    Observable<Action<>> _onMemberList{[this] { OpenRoomPopup("GameRoomMemberList", ScreensArchive); }};
    Observable<Action<>> _onInviteList{[this] { Navigate(NavigationViews::POPUP_GAME_ROOM_INVITE); }};
    Observable<Action<>> _onLeaderboardPressed{
        [this] { Navigate(NavigationViews::POPUP_GAME_ROOM_LEADERBOARD); }};
};

// ---- Joining and leaving ----

class JoinRoomConfirmationPopup final : public RoomPopup {
public:
    // Reports the popup as step 2 of the flow; the player's answer is step 3, whether it is to
    // join or to close. The members are requested separately, so the popup can open without them
    // and stays usable if that request fails.
    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        Track(/*order=*/2);
        RequestRoomData(this, Api::GetMembersSummary(Room().Id), [this](auto summary, auto) {
            if (!summary) return;
            for (int id : summary->UserIds | std::views::take(MaxFaces)) {
                _members.Add(Service<ILexaroPlayerService>()->GetPlayer(id));
            }
            _membersRelationship.Set(summary->FriendsSource);
            // std::ssize is signed, so few members give a negative number instead of a huge one.
            // With 9 ids, 6 faces are shown and the text is "+3"; with 6 or 4 the result is 0 or
            // -2 and the text stays empty.
            const auto hiddenCount = std::ssize(summary->UserIds) - MaxFaces;
            _moreMembers.Set(hiddenCount > 0 ? Concat('+', hiddenCount) : "");
            _knowsMembers.Set(_members.Any());
            // The count is written to the room's shared model, so other views of the room get it
            // too. RaiseChange also runs OnRoomChanged here, which sends no request, so this
            // doesn't repeat itself.
            Room().OnlineMembersCount = summary->OnlineMembersCount;
            Room().RaiseChange();
        });
    }
    void OnRoomChanged() override {
        RoomPopup::OnRoomChanged();
        const TimeSpan playerTime = TimeSpan::FromSeconds(Settings::StandardTournamentPlayerTimeS());
        auto toText = [](TimeSpan time) { return FormatTime(time, TimeRangeDisplay::AUTOMATIC, true); };
        _standardTournamentsParams.Set({Concat(Room().OpenStandardTournamentsCount),
            Concat(Settings::StandardTournamentMaxPlayers()), toText(playerTime)});
        // Takes the first and last choices as the limits, which requires TournamentPlayerChoices
        // and TournamentMinuteChoices to be sorted from the smallest to the largest.
        _specialTournamentsParams.Set(
            {Concat(Room().OpenSpecialTournamentsIds.size()), Concat(TournamentPlayerChoices.back()),
                toText(TimeSpan::FromMinutes(TournamentMinuteChoices.front())),
                toText(TimeSpan::FromMinutes(TournamentMinuteChoices.back()))});
    }
    // Needs a JoinRoomConfig for the section. OpenRoomPopup creates the plain Config, so this
    // popup can't be opened with it.
    void OnOutroAfterAcceptComplete() override {
        Track(/*order=*/3, "ok");
        Service<GameRoomsService>()->Join(Room().Id, ConfigAs<JoinRoomConfig>().Section.RegistrationContext);
    }
    void OnOutroAfterCancelComplete() override { Track(/*order=*/3, "close"); }

private:
    static constexpr int MaxFaces = 6;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _members, _moreMembers, _knowsMembers, _membersRelationship,
            _standardTournamentsParams, _specialTournamentsParams);
        RoomPopup::Fields(binder);
    }
    // `tapped` names the button for step 3 and stays null when the popup is merely shown.
    void Track(int order, const Text& tapped = nullptr) {
        RoomScreen screen{.Id = "JOIN_ROOM_" + Room().Id,
            .Name = "JOIN_ROOM_" + Room().Name,
            .Subcategory = "information",
            .PreviousName = "LOBBY_GAME_ROOMS"};
        screen.Track(ConfigAs<JoinRoomConfig>().Section.FlowName, order, tapped);
    }

    ObservableList<Ref<LexaroPlayerModel>> _members{true};  // those whom the player knows
    Observable<Text> _moreMembers;  // how many of them have no face here, such as "+3"
    Observable<bool> _knowsMembers;
    Observable<RoomFriendSource> _membersRelationship;
    // The number of open tournaments, the most players, and the time for each player or its limits.
    Observable<std::vector<Text>> _standardTournamentsParams, _specialTournamentsParams;
};

class LeaveRoomConfirmationPopup final : public RoomPopup {
public:
    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        const bool isPlainMember = Room().SelfRole() == GameRoomMemberRole::MEMBER;
        // The leader and the admins get a different question, as they would also give up their
        // role.
        _question.Set(isPlainMember ? "ROOMS_LEAVE_TEXT"_text : "ROOMS_LEAVE_ROLE_TEXT"_text);
        Track(/*order=*/2);
    }
    // The popup doesn't close here. If the player has left the room, all popups are removed. Otherwise, the
    // player can try again.
    void Accept() override {
        Track(/*order=*/3, "leave_button");
        Service<GameRoomsService>()->Leave(Room().Id);
    }
    void OnOutroAfterCancelComplete() override { Track(/*order=*/3, "stay_button"); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _question);
        RoomPopup::Fields(binder);
    }
    static void Track(int order, const Text& tapped = nullptr) {
        RoomScreen screen{.Id = "leave_room_popup",
            .Name = "leave_room_popup",
            .Subcategory = nullptr,
            .PreviousName = "room_details_popup"};
        screen.Track("game_room_leave", order, tapped);
    }

    Observable<LocalizableString> _question;
};

// ---- Options ----

class RoomOptionsPopup : public RoomPopup {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _onLeavePressed);
        RoomPopup::Fields(binder);
    }

private:
    // Reports step 1 of the "game_room_leave" flow. LeaveRoomConfirmationPopup continues it with
    // steps 2 and 3, so the name and the numbers have to stay in line with that class.
    Observable<Action<>> _onLeavePressed{[this] {
        RoomScreen screen{.Id = "room_details_popup",
            .Name = "room_details_popup",
            .Subcategory = "information",
            .PreviousName = Room().Name};
        screen.Track("game_room_leave", /*order=*/1, "leave_button");
        OpenRoomPopup("LeaveRoomConfirmationPopup", PopupsArchive);
    }};
};

class GameRoomMemberOptionsPopup final : public RoomOptionsPopup {
public:
    void ProcessConfig() override {
        RoomOptionsPopup::ProcessConfig();
        // An id of 0 or less means that the room has no leader, and then neither the player nor
        // the profile is requested.
        if (Room().LeaderId <= 0) return;
        _gameRoomHasLeader.Set(true);
        // Shows what is known of the leader at once. The profile, with the name and the
        // statistics, follows later, and if it can't be loaded the leader is hidden again.
        _leader.Set(Service<ILexaroPlayerService>()->GetPlayer(Room().LeaderId));
        Service<ILexaroProfileService>()->GetProfile(
            Room().LeaderId, [self = Weak(this)](const ILexaroProfileService::ProfileAnswer& answer) {
                if (!answer.IsSuccess()) {
                    if (self) self->_gameRoomHasLeader.Set(false);
                    return Log::Error(
                        "Error when requesting profile for game room leader in GameRoomMemberOptionsPopup");
                }
                if (self) self->ShowLeader(answer.Data);
            });
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _gameRoomHasLeader, _leader, _leaderName, _leaderStats);
        RoomOptionsPopup::Fields(binder);
    }
    void ShowLeader(const Ref<LexaroProfileModel>& leader) {
        const ProfileStats stats(*leader->Stats);
        // Replaces the player set by ProcessConfig with the full profile, which is a player model
        // too.
        _leader.Set(leader);
        _leaderName.Set(leader->DisplayName());
        _leaderStats.Set(
            Format("ROOMS_LEADER_STATS"_text.Localize(), stats.WordAverageScore(), stats.GameHighestScore()));
    }

    Observable<bool> _gameRoomHasLeader;
    Observable<Ref<LexaroPlayerModel>> _leader;
    Observable<Text> _leaderName, _leaderStats;  // empty until the leader's profile has been loaded
};

// For leaders who may change the room's name and description.
class GameRoomTrustedLeaderOptionsPopup final : public RoomOptionsPopup {
public:
    // The fields are filled here and not in OnRoomChanged, so a change of the room doesn't
    // overwrite what the leader is typing.
    void ProcessConfig() override {
        RoomOptionsPopup::ProcessConfig();
        _newName.Set(Room().Name);
        _newDescription.Set(Room().Description);
    }
    // Doesn't accept at once: the popup stays open until the controller calls back, and the typed
    // text isn't lost before that. The call names the base class explicitly, because a plain
    // Accept() would come back to this override and send the edit again.
    void Accept() override {
        Controller().Edit(Trim(_newName.Value()), Trim(_newDescription.Value()), [self = Weak(this)] {
            if (self) self->RoomOptionsPopup::Accept();
        });
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _newName, _newDescription);
        RoomOptionsPopup::Fields(binder);
    }
    Observable<Text> _newName, _newDescription;
};

// The other leaders have to ask for changes by email.
class GameRoomLeaderOptionsPopup final : public RoomOptionsPopup {
public:
    void ProcessConfig() override {
        RoomOptionsPopup::ProcessConfig();
        _supportEmail.Set(Settings::GameRoomsSupportEmail());
    }
    void OnOutroAfterAcceptComplete() override {
        // The limits are quoted in the mail's text, next to the current name and description.
        constexpr int MaxNameCharacters = 25, MaxDescriptionCharacters = 90;
        const auto subject =
            Format("GAMEROOMS_ROOMOPTIONSPOPUP_LEADERSUPPORTEMAIL_SUBJECT"_text.Localize(), Room().Name);
        const auto body = Format("GAMEROOMS_ROOMOPTIONSPOPUP_LEADERSUPPORTEMAIL_BODY"_text.Localize(),
            MaxNameCharacters, Room().Name, MaxDescriptionCharacters, Room().Description);
        // Both texts are escaped because they contain the room's name or description. In a room
        // called "A & B", a bare "&" would end the subject early; escaped, it becomes "%26". The
        // address is copied into the callback, which may run when this popup no longer exists.
        System::OpenUrl(Concat("mailto:", _supportEmail.Value(), "?subject=", UrlEscape(subject),
                            "&body=", UrlEscape(body)),
            [address = _supportEmail.Value()] { ShowNoMailProgram(address); });
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _supportEmail);
        RoomOptionsPopup::Fields(binder);
    }
    // The message includes the address, so that the player can write from another program.
    static void ShowNoMailProgram(const Text& address) {
        auto config = Make<ErrorPopupContent::Config>();
        config->localizedTitle = "ROOMS_NO_MAIL"_text;
        config->localizedMessage = "ROOMS_NO_MAIL_TEXT"_text;
        config->Args = address;
        Service<IPopupsService>()->OpenPopup(config);
    }
    Observable<Text> _supportEmail;
};

}

// Registers the views of this file and then those of the other files through their own functions,
// since their classes aren't visible here. A new file with views needs such a function and a call
// in this list.
void RegisterGameRooms() {
    REGISTER_PARTS(GameRoomPopup, SavePhotoChangesPopup, JoinRoomConfirmationPopup,
        LeaveRoomConfirmationPopup, GameRoomMemberOptionsPopup, GameRoomTrustedLeaderOptionsPopup,
        GameRoomLeaderOptionsPopup);
    RegisterRoomsLobbyViews();
    RegisterRoomMemberViews();
    RegisterGroupChatViews();
    RegisterRoomLeaderboard();
    RegisterRoomTournaments();
}

}
