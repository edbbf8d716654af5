// Plays live matches on the real server: with a resident (server/social/residents.h), and with another
// player, whose requests the test sends.
#include <gtest/gtest.h>

#include "engine/device.h"
#include "engine/hand.h"
#include "framework/assets/audio_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/testing.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/live/live_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/pusher_service.h"
#include "platform/network/network_service.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"
#include "server/core/testing.h"
#include "social/api/records/reactions.h"
#include "social/chat/chat_room_service.h"

using namespace Lexaro;

namespace {

// Another player. The test sends this player's requests, as if they came from another device.
struct LivePerson : Server::Testing::Client {
    int id;
    explicit LivePerson(const std::string& name)
        : Client(Service<NetworkService>()->BaseUrl), id(Register(name)->Id) {
        Failure(HttpMethod::Post, "device/open");
    }

    Ref<LivePVPOpenSessionResponse> Open(const Text& gameId, const Text& rematched = {}) const {
        LivePVPOpenSessionRequest request;
        request.GameId = *Guid::Parse(gameId);
        request.RematchGameId = Guid::Parse(rematched.OrIfEmpty("")).value_or(Guid());
        return Post<LivePVPOpenSessionResponse>("livepvp", request);
    }
    void Answer(const Text& gameId, bool accepted) const {
        LivePVPInviteAnswerRequest request;
        request.GameId = *Guid::Parse(gameId);
        request.IsAccepted = accepted;
        EXPECT_FALSE(Failure(HttpMethod::Post, "livepvp/answer", Server::Pack(request)));
    }
    // Begins a game against the player. It can be the rematch of an earlier one. Returns its id.
    Text Challenge(const Text& rematchOf = {}) const {
        LexaroGameCreateRequest request;
        request.GameMode = ::Lexaro::GameMode::MODERN;
        request.GameIdToRematch = rematchOf;
        request.SetOpponentUserId(OwnUserId());
        return Post<GameDetailDto>("hxgame", request)->GameId;
    }
    void Resign(const Text& gameId, DateTime when = {}) const {
        auto resignation = Make<ResignAction>();
        resignation->UserId = OwnUserId();  // the winner
        resignation->TurnDate = when;
        ProcessEventsRequest request;
        request.Actions = {resignation};
        EXPECT_FALSE(Failure(HttpMethod::Post, Concat("hxgame/", gameId), Server::Pack(request)));
    }
    void Leave(Guid session) const {
        LivePVPLeaveSessionRequest request;
        request.SessionId = session;
        Failure(HttpMethod::Post, "livepvp/leave", Server::Pack(request));
    }
    void Tell(const Ref<PeerDataMessageDto>& message) const {
        PeerDataRequest request;
        request.Channel = LivePVPChannels::Session;
        request.TargetPlayers = {OwnUserId()};
        request.Message = message;
        Failure(HttpMethod::Post, "player/peer-data-update", Server::Pack(request));
    }
    void Say(const char* status, const Text& gameId) const {
        auto message = Make<ValueContextMessageDto>();
        message->Value = status;
        message->Context = gameId;
        Tell(message);
    }
    void Lay(const Text& gameId, std::vector<int> squares, DateTime time) const {
        auto message = Make<LivePVPTilesDto>();
        message->GameId = gameId;
        message->TilesIndexes = std::move(squares);
        message->UpdateTime = time;
        Tell(message);
    }
};

// Writes down the sounds instead of playing them.
struct Ears : AudioService {
    std::string heard;
    void PlayCachedSound(const Text& name, const PlayOptions&) override { heard += Concat(name, ' '); }
};

struct LiveTest : testing::Test, RunningMatch {
    static constexpr int Resident = 44;

    LiveTest() {
        settings["eott-next-game-button-feature-enabled"] = "true";
        StartAtHome();
    }
    void StartAtHome() {
        Start();
        Until([] { return !Sees("Loading"); });
        Wait(0.5);
        TellServer("seed=7");
    }
    static LivePVPSessionModel& Match() { return Live()->Model; }
    void AwaitLive(LivePVPState state, Where where = Where::current()) {
        Until([&] { return Match().Is(state); }, 40, where);
    }
    // Creates a game, and accepts the other player's invitation to play it live. Returns the game's id.
    Text PlayLive(const LivePerson& other) {
        const Text id = Create(::Lexaro::GameMode::MODERN, {other.id})->GameId;
        other.Open(id);
        Await("LivePVPToast");
        Tap("Accept");
        other.Say("READY", id);
        AwaitLive(LivePVPState::LOADING);
        other.Say("READY", id);
        AwaitLive(LivePVPState::CONNECTED);
        return id;
    }
    // Invites an opponent who is at the board, too.
    void Invite(const LivePerson& other, const Text& gameId) {
        other.Say("READY", gameId);
        Until([] { return Match().IsGameReady(); });
        Tap("Live");
        Wait(0.2);
        other.Say("READY", gameId);
        AwaitLive(LivePVPState::SHORT_WAIT);
    }
    // Does something while the client gets no messages from the server. Then the client connects again.
    void Miss(const std::function<void()>& what) {
        Service<IPusherService> news;
        news->Unsubscribe(Concat(OwnUserId()));
        Wait(0.5);
        what();
        Wait(0.5);
        news->Subscribe(Concat(OwnUserId()), nullptr);
        Wait(0.5);
    }
    // The squares on which the board shows the opponent's tiles before they are played.
    static std::vector<int> Previews() {
        std::vector<int> squares;
        for (auto& tile : Board().Tiles.GetTilesOfLayer(TileLayer::OPPONENT_BOARD)) {
            squares.push_back(tile->Index);
        }
        return squares;
    }
    // Plays a word if it is the player's turn.
    void LetOtherPlay() {
        if (!Board().IsMyTurn()) return;
        LayWord();
        Wait(1);
        Tap("Play");
    }
    // Lets time go by until the client takes the connection to the opponent for lost.
    void AwaitLostConnection() {
        for (int seconds = 0; seconds < 95 && Match().IsConnected(); ++seconds) Frame(1);
    }
    // Waits for the result of the match, and skips the prizes that may come first.
    void SkipToResult(const std::string& button = "Rematch") {
        Until([&] { return Sees("Skip") || Sees(button); });
        if (Sees("Skip")) Tap("Skip");
        Await(button);
    }
};

// The player and Ben have a game, but neither of them is at its board.
struct LiveTestWithBen : LiveTest {
    const LivePerson ben{"Benedikt"};
    const Text id = Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
};

}

TEST_F(LiveTest, AComputerPlayerJoinsAndItsTilesAppearOneByOne) {
    Enter(Create(::Lexaro::GameMode::MODERN, {Resident})->GameId);
    Until([] { return Match().IsGameReady(); });  // the resident has come to the board, too
    Shot("live_button");
    Tap("Live");
    AwaitLive(LivePVPState::SHORT_WAIT);
    EXPECT_FALSE(Service<ITriggerService>()->HintRunning());  // no hint about live matches is needed now
    Shot("live_waiting");
    AwaitLive(LivePVPState::CONNECTED);
    EXPECT_FALSE(Sees("Live"));

    LetOtherPlay();
    Until([] { return Previews().size() > 1; }, 60);
    Shot("live_tiles");
    EXPECT_TRUE(Sees("Purse"));  // boosts have to be paid for in live matches, too

    // In a wide window, the chat opens beside the board, which shows the resident's word at once.
    Tap("Chat");
    AwaitTurn();
    Until([] { return Sees("Names/Turn"); }, 2);
    EXPECT_TRUE(Previews().empty());
    Shot("live_chat_beside");
    Hand::Press(Key::Back);
    Wait(0.5);

    // In a narrow window, the chat covers the board, which waits with the resident's word until the chat is
    // closed. The player's clock waits, too.
    LetOtherPlay();
    UseNarrowWindow();
    auto ears = Make<Ears>();
    CommonServiceFactory::Register<IAudioService>(ears);
    Tap("Chat");
    Wait(1);
    EXPECT_FALSE(Sees("Names/Turn"));
    ears->heard.clear();
    const float own = Match().PlayerSessionTime;
    Until([] { return Match().IsMyTurn; }, 60);
    Wait(1.5);
    EXPECT_EQ(ears->heard, "opponent_played_word ");
    EXPECT_TRUE(Sees("Names/Turn"));
    Shot("live_chat");
    EXPECT_LT(Match().PlayerSessionTime, own + 1);
    Hand::Press(Key::Back);
    AwaitTurn();
    EXPECT_TRUE(Previews().empty());
    EXPECT_GT(Match().OpponentSessionTime, 3);
    // The resident's picture is dimmed, but a tap on it still opens the profile.
    EXPECT_EQ(Hand::Obstacle("Seats/Opponent/Avatar/Touch"), "");
    Until([] { return Match().Players.Get(Resident).IsPlayingLive(); });

    Tap("Back");
    AwaitPopup("LivePVPGenericPopupContent");
    Shot("live_leaving");
    Tap("Reject");
    Until([] { return !IsOnBoard(); });
}

TEST_F(LiveTestWithBen, AnInvitationAcceptedInTheLobbyStartsALiveMatch) {
    ben.Open(id);
    Await("LivePVPToast");
    Wait(0.6);
    Shot("live_toast");
    Tap("Accept");
    Until([] { return IsOnBoard(); });
    ben.Say("READY", id);
    AwaitLive(LivePVPState::LOADING);
    ben.Say("PLAYING_LIVEPVP", id);
    AwaitLive(LivePVPState::CONNECTED);

    // In Ben's turn, the board shows where Ben lays tiles, unless the player lays some. Outdated messages are
    // ignored.
    const DateTime now = Clock::Instance()->ServerTime();
    if (Board().IsMyTurn()) {
        LayWord();
        Wait(1);
        ben.Lay(id, {0}, now);  // arrives too late: Ben's turn is over
        Until([] { return !Match().TilesRequiredFeedback; });
        Tap("Play");
        Until([] { return !Board().IsMyTurn(); });
        Wait(2);
        EXPECT_TRUE(Previews().empty());
    }
    ben.Lay(id, {0, 1}, now.AddSeconds(10));
    Until([] { return Previews() == std::vector{0, 1}; });
    ben.Lay(id, {5}, now.AddSeconds(9));
    ben.Lay(id, {1, 2}, now.AddSeconds(10));
    Until([] { return Previews().size() == 2 && std::ranges::count(Previews(), 2); });
    Until([] { return Match().Players.begin()->second.Value == LivePVPStatus::THINKING; }, 10);
    Shot("live_thinking");

    // Nothing more is heard of Ben.
    AwaitLostConnection();
    EXPECT_TRUE(Match().Is(LivePVPState::AVAILABLE));
    EXPECT_TRUE(Previews().empty());
    Until([] { return Sees("Agree"); });
    Shot("live_disconnected");
    Wait(0.5);
    EXPECT_FALSE(Sees("Footer/Tray")) << "The player hasn't asked for other games";
    Tap("Agree");
    EXPECT_TRUE(IsOnBoard());
}

TEST_F(LiveTest, TheOpponentSeesATypedWordOnItsFinalSquares) {
    const LivePerson ben("Benedikt");
    PlayLive(ben);
    AwaitTurn();
    Server::Testing::Listener hear(ben, ben.id);

    const Text word = BestWord();
    for (char letter : word.View()) {
        Hand::Type(Text(std::string(1, letter)));
        Wait(0.2);
    }
    Wait(1);

    std::vector<int> laid;
    for (auto& tile : Board().Tiles.GetBoardPlayableTiles()) laid.push_back(tile->Index);
    Ref<LivePVPTilesDto> told;
    while (!told) told = hear.Await<PeerDataUpdaterEvent>()->Message.As<LivePVPTilesDto>();
    EXPECT_EQ(told->TilesIndexes, laid);

    ben.Leave(Match().SessionId);
    Until([] { return Sees("Agree"); });
    EXPECT_EQ(Board().Tiles.GetBoardPlayableTiles().size(), laid.size());
}

TEST_F(LiveTestWithBen, AMissedInvitationIsShownAgainAtTheBoard) {
    ben.Open(id);
    Until([&] { return bool(Live()->Invites.Find(id)); });
    Service<IToastService>()->DismissToastsForRefId(id);
    Enter(id);
    AwaitPopup("LivePVPGenericPopupContent");

    Wait(0.5);
    Hand::Type("s");
    Hand::Press(Key::Enter);
    Wait(0.5);
    EXPECT_EQ(Service<IPopupsService>()->CurrentPopupName(), "LivePVPGenericPopupContent")
        << "These keys were meant for a word on the board";

    Wait(0.6);
    Hand::Press(Key::Enter);
    AwaitLive(LivePVPState::LOADING);
}

TEST_F(LiveTestWithBen, AfterAnAnswerAtTheBoardNoToastAsksAgain) {
    ben.Open(id);
    Await("LivePVPToast");
    Wait(0.6);
    Enter(id);
    AwaitPopup("LivePVPGenericPopupContent");
    Wait(1);
    Tap("Reject");
    AwaitNoPopup();

    Service<IToastService>()->SetPaused(false);  // as after the player's turn
    Wait(1);
    EXPECT_FALSE(Sees("LivePVPToast"));
}

TEST_F(LiveTestWithBen, AFinishedMatchCannotBePlayedLive) {
    Enter(id);
    Await("Live");
    ben.Resign(id);

    SkipToResult("ViewBoard");
    Tap("ViewBoard");
    Wait(1);
    Look("live_over");
    EXPECT_FALSE(Sees("Live"));
}

TEST_F(LiveTestWithBen, AWithdrawnInvitationDisappears) {
    Guid session = ben.Open(id)->SessionId;
    Await("LivePVPToast");
    ben.Leave(session);
    Until([] { return !Sees("LivePVPToast"); }, 5);

    Enter(id);
    ASSERT_TRUE(LayWord());
    const auto laid = Board().Tiles.GetBoardPlayableTiles().size();
    session = ben.Open(id)->SessionId;
    AwaitPopup("LivePVPGenericPopupContent");
    ben.Leave(session);
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 5);
    Wait(1);
    EXPECT_EQ(Board().Tiles.GetBoardPlayableTiles().size(), laid)
        << "The player's tiles must stay on the board";
}

TEST_F(LiveTestWithBen, TheOpponentCanLeaveIgnoreOrDeclineALiveMatch) {
    Enter(id);
    ASSERT_TRUE(LayWord());
    auto answer = [&](bool accepted) {
        Await("Play/Ready");
        Invite(ben, id);
        Wait(0.5);
        EXPECT_FALSE(Sees("Play/Ready"))
            << "The button is translucent now, so this plate would show through it";
        ben.Answer(id, accepted);
    };
    answer(true);
    AwaitLive(LivePVPState::CONNECTED);
    ben.Leave(Match().SessionId);
    AwaitLive(LivePVPState::AVAILABLE);
    Tap("Agree");
    AwaitNoPopup();

    Invite(ben, id);
    Until([] { return Sees("Agree"); }, 35);  // Ben doesn't answer
    EXPECT_TRUE(Match().Is(LivePVPState::AVAILABLE));
    Tap("Agree");
    AwaitNoPopup();

    // Ben declines twice, so the player can't invite Ben for five minutes.
    for (int times = 0; times < 2; ++times) {
        answer(false);
        Tap("Agree");
        AwaitNoPopup();
    }
    EXPECT_TRUE(Match().Is(LivePVPState::DISABLED));
    Skip(TimeSpan::FromSeconds(301));
    AwaitLive(LivePVPState::AVAILABLE);
}

TEST_F(LiveTestWithBen, TheBackKeyAsksBeforeEndingTheWait) {
    Service<IPopupsService> popups;
    Enter(id);
    Tap("Live");
    Tap("Agree");  // Ben isn't there, but the player waits
    AwaitLive(LivePVPState::LONG_WAITING);
    AwaitNoPopup();

    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    Tap("Button0");
    AwaitNoPopup();
    EXPECT_TRUE(Match().Is(LivePVPState::LONG_WAITING));
    ben.Answer(id, true);
    AwaitLive(LivePVPState::CONNECTED);

    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_FALSE(popups->IsPopupOpen()) << "The player can't leave while the word is being played";
}

TEST_F(LiveTestWithBen, AnOpponentMayAcceptBeforeTheServersAnswerArrives) {
    Enter(id);
    ben.Say("READY", id);
    Until([] { return Match().IsGameReady(); });
    // The answers to the first three requests are lost, so Ben accepts before the client gets one.
    TellServer("route=livepvp$&faults=cut,cut,cut");
    Tap("Live");
    ben.Say("READY", id);
    Until([&] {
        return !ben.Post<LivePVPStateResponse>("livepvp/state", LivePVPStateRequest())->Invites.empty();
    });
    EXPECT_TRUE(Match().Is(LivePVPState::LOADING));
    ben.Answer(id, true);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTestWithBen, MissedMessagesAreCaughtUpAfterReconnecting) {
    Enter(id);
    Invite(ben, id);
    Miss([&] { ben.Open(id); });
    AwaitLive(LivePVPState::CONNECTED);

    Miss([&] { ben.Leave(Match().SessionId); });
    AwaitLive(LivePVPState::AVAILABLE);
    Until([] { return Sees("Agree"); });
    // The client has missed the message that Ben has left, so it only speaks of the connection.
    EXPECT_EQ(Reads("Message"), "The connection was lost. Your game goes on turn by turn.");
}

TEST_F(LiveTestWithBen, WakingThisDeviceDoesNotEndAMatchOnAnother) {
    Guid session;
    Miss([&] { session = ben.Open(id)->SessionId; });
    Await("LivePVPToast");
    Live()->Connection.AnswerInvite(id, true);  // as another device of the player would
    Wait(0.5);

    Miss([] {});
    ApplicationPauseEvent::Raise(false);  // this device wakes up
    Wait(1);
    EXPECT_EQ(ben.Open(id)->SessionId, session);
}

TEST_F(LiveTest, OfflinePlayersReadThatTheConnectionWasLost) {
    const LivePerson ben("Benedikt");
    PlayLive(ben);

    Service<IPusherService>()->Unsubscribe(Concat(OwnUserId()));
    Device::SetNetwork(Reachability::None);
    AwaitLostConnection();
    Until([] { return Sees("Agree"); });

    Device::SetNetwork(Reachability::LocalNetwork);
    EXPECT_EQ(Reads("Message"), "The connection was lost. Your game goes on turn by turn.");
}

TEST_F(LiveTestWithBen, RefusingToWaitAfterAcceptingEndsTheSession) {
    const Guid session = ben.Open(id)->SessionId;
    Await("LivePVPToast");
    Tap("Accept");
    AwaitLive(LivePVPState::LOADING);
    AwaitPopup("LivePVPGenericPopupContent");  // nothing is heard of Ben
    Live()->Refresh();
    Wait(1);
    EXPECT_EQ(ben.Open(id)->SessionId, session);

    Tap("Reject");
    AwaitLive(LivePVPState::AVAILABLE);
    Wait(1);
    EXPECT_NE(ben.Open(id)->SessionId, session);
}

TEST_F(LiveTest, TheSearchSoonFindsAnUnblockedOpponent) {
    // Otherwise the search would find one of these three, who are about as good as the player.
    for (int resident : {41, 42, 43}) Service<ChatRoomService>()->SetUserBlocked(resident, true);
    Wait(1);
    LiveMatches::Unlock();

    Tap("NewGame");
    Tap("Cards/MatchMeLive");
    Until([] { return Match().IsConnected(); }, 12);
    Until([] { return Sees("Opponent1/Face/Avatar"); }, 1);
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 5);
    EXPECT_TRUE(IsOnBoard());
    EXPECT_FALSE(Live()->Search.IsSearching());
}

TEST_F(LiveTest, ACancelledSearchLeavesNoMatchBehind) {
    auto countOpenGames = [] {
        return std::ranges::count_if(Service<IGameDataService>()->Games(), [](auto& game) {
            return game->StartContext == StartContext::LiveMatchMe && !game->IsGameOver();
        });
    };
    auto cancelAfter = [&](auto condition) {
        bool ended = false;
        Live()->Search.Begin([&] { ended = true; });
        Until(condition, 12);
        Live()->Search.Cancel();
        Until([&] { return ended; });
        Wait(8);  // for late answers of the server
        Service<IGameDataService>()->Refresh();
        Wait(2);
        EXPECT_EQ(countOpenGames(), 0);
        EXPECT_FALSE(IsOnBoard());
    };
    cancelAfter([] { return true; });  // no opponent has been found yet
    cancelAfter([] { return IsOnBoard(); });  // the player has already been taken to the board
}

TEST_F(LiveTest, ClosingTheQuestionWhetherToWaitMeansNo) {
    const LivePerson ben("Benedikt");
    Enter(Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId);
    Tap("Live");
    AwaitPopup("LivePVPGenericPopupContent");  // Ben isn't there
    EXPECT_TRUE(Match().Is(LivePVPState::LOADING));
    Service<IPopupsService>()->DestroyAllPopups();

    AwaitLive(LivePVPState::AVAILABLE);
    Tap("Back");
    Until([] { return !IsOnBoard(); });
}

TEST_F(LiveTest, BlockingAnOpponentEndsTheLiveMatch) {
    const LivePerson ben("Benedikt");
    const Text id = PlayLive(ben);
    Service<ChatRoomService> chat;
    auto block = [&] {
        chat->SetUserBlocked(ben.id, true);
        AwaitLive(LivePVPState::AVAILABLE);
        Wait(1);
        EXPECT_FALSE(Sees("Live") || Service<IPopupsService>()->IsPopupOpen());
        chat->SetUserBlocked(ben.id, false);
        Await("Live");
    };
    block();
    Invite(ben, id);
    block();
    Tap("Live");
    AwaitLive(LivePVPState::LOADING);  // Ben hasn't answered yet
    block();
    chat->SetUserBlocked(ben.id, true);
    Until([] { return !Sees("Live"); });
}

TEST_F(LiveTest, DuringATurnInvitationsWaitBehindTheChatButton) {
    const LivePerson ben("Benedikt");
    const Text other = Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    Enter(Create(::Lexaro::GameMode::MODERN, {Resident})->GameId);
    Until([] { return Board().IsMyTurn(); }, 60);
    Wait(1);

    ben.Open(other);
    Until([] { return Sees("Invited"); });
    Shot("live_held");
    Tap("Chat");
    Await("LivePVPToast");
    Wait(0.6);
    Shot("live_held_toast");
    Tap("Accept");
    Until([&] { return Match().GameId == other; });
}

TEST_F(LiveTest, AnInterruptedInvitationIsShownAgain) {
    const LivePerson ben("Benedikt");
    ben.Open(Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId);
    Service<IToastService> toasts;
    Service<ILivePVPService> live;
    Await("LivePVPToast");
    Wait(0.6);
    EXPECT_FALSE(live->IsInviteHeld());

    toasts->SetPaused(true);  // as at the beginning of the player's turn
    Until([] { return !Sees("LivePVPToast"); });
    EXPECT_TRUE(live->IsInviteHeld());

    toasts->SetPaused(false);
    Tap("Reject");
    Until([] { return !Sees("LivePVPToast"); });
    Wait(0.5);
    EXPECT_FALSE(live->IsInviteHeld() || Sees("LivePVPToast"));
}

TEST_F(LiveTestWithBen, HiddenPlayersAreVisibleOnceTheyAskToPlay) {
    Service<ILexaroProfileService> profile;
    profile->SetPrivacySettings({.RestrictLivePVPGames = true});
    // Players who don't want live matches are hidden, so that no opponent waits for them.
    Until([] { return Live()->IsHidden(); });
    profile->SetPrivacySettings({.AppearOffline = true});
    Until([&] { return profile->Self()->PrivacyAppearOffline; });
    Enter(id);
    EXPECT_TRUE(Live()->IsHidden());

    // A player who asks for a live match can be seen.
    Tap("Live");
    EXPECT_FALSE(Live()->IsHidden());
}

TEST_F(LiveTest, OpponentsAreAskedRegularlyWhetherTheyAreOnline) {
    LiveMatches::Unlock();
    const LivePerson ben("Benedikt");
    const Text id = Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    Service<IPopupsService> popups;
    auto lookAtAPopup = [&] {
        popups->OpenPopup(Make<PopupConfig>("TicketsPopupContent", "popups/gamemodes.ab"));
        AwaitPopup("TicketsPopupContent");
        popups->DestroyAllPopups();
        Wait(1);
    };
    auto isAsked = [&] { return Match().Players.Get(ben.id).IsAwaited; };

    // The opponents are asked at most every 30 seconds.
    lookAtAPopup();
    EXPECT_TRUE(isAsked());
    Until([&] { return !isAsked(); });  // Ben hasn't answered
    lookAtAPopup();
    EXPECT_FALSE(isAsked());
    Until(isAsked);
    ben.Say("AVAILABLE", id);
    Until([&] { return Service<ILivePVPService>()->IsUserOnline(ben.id); }, 3);

    Enter(id);
    Wait(30);
    Tap("Header/Back");
    Until([] { return !IsOnBoard(); });
    Until(isAsked, 3);
}

TEST_F(LiveTest, AnOutdatedStatusDoesNotPreventALiveMatch) {
    const Text id = Create(::Lexaro::GameMode::MODERN, {Resident})->GameId;
    Enter(id);
    Until([] { return Match().IsGameReady(); });
    Tap("Header/Back");
    Until([] { return !IsOnBoard(); });
    Wait(2);

    // As if the resident had last been seen 11 minutes earlier.
    const auto resident = Service<ILexaroPlayerService>()->GetPlayer(Resident);
    resident->CacheTime = resident->CacheTime.AddMinutes(-11);
    resident->LastSeen = resident->LastSeen->AddMinutes(-11);
    Enter(id);
    Until([] { return Match().IsGameReady(); });
}

TEST_F(LiveTest, AfterACrashThePlayerIsAskedToContinue) {
    const LivePerson ben("Benedikt");
    const Text id = PlayLive(ben);

    Quit();
    StartAtHome();
    Await("LivePVPToast");
    Wait(6);  // the player doesn't answer at once
    Shot("live_go_on");
    Tap("Accept");
    Until([&] { return IsOnBoard() && Match().GameId == id && !Match().Is(LivePVPState::AVAILABLE); });
}

TEST_F(LiveTest, TheSearchGoesOnIfTheFoundOpponentGivesUp) {
    bool ended = false;
    Live()->Search.Begin([&] { ended = true; });
    Until([] { return IsOnBoard() && Match().IsWaiting(); }, 12);
    const Text first = Match().GameId;

    GameRemovedEvent::Raise(first);

    Until([&] { return ended; }, 30);
    EXPECT_TRUE(Match().IsConnected());
    EXPECT_NE(Match().GameId, first);
}

TEST_F(LiveTest, ASearchRestartedAtOnceFindsOnlyOneOpponent) {
    Live()->Search.Begin(nullptr);
    Live()->Search.Cancel();
    bool ended = false;
    Live()->Search.Begin([&] { ended = true; });
    Until([&] { return ended; }, 12);
    EXPECT_TRUE(Match().IsConnected());
    const auto found = std::ranges::count(Service<IGameDataService>()->Games(), StartContext::LiveMatchMe,
        [](auto& game) { return game->StartContext; });
    EXPECT_EQ(found, 1);
}

TEST_F(LiveTest, AMutualRematchStartsWithoutFurtherQuestions) {
    const LivePerson ben("Benedikt");
    const Text first = Create(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    Enter(first);
    ben.Resign(first);
    Until([] { return Sees("MatchSummaryVM"); });

    // Ben's client doesn't create the rematch in time, so the player's client does.
    Match().IsOpponentTryingRematch = true;
    int begun = 0;
    Live()->Rematch.Try([&] { ++begun; });
    Until([&] { return begun == 1; }, 6);

    // This time, Ben's client creates the rematch.
    Live()->Rematch.Try([&] { ++begun; });
    const Text next = ben.Challenge(/*rematchOf=*/first);
    ben.Open(next, first);
    Until([&] { return IsOnBoard() && Match().GameId == next; });

    const auto played = Service<IGameDataService>()->GetGameById(first);
    EXPECT_TRUE(
        !played || PlayerOf(*GetParcel<ClassicLexaroDataParcel>(played->Data), OwnUserId())->SeenGameResults);
    Wait(6);
    EXPECT_EQ(begun, 1);
}

TEST_F(LiveTest, PlayingLiveOrTakingARematchAcceptsTheMatch) {
    const LivePerson ben("Benedikt");
    auto isAccepted = [&](const Text& id) {
        const auto match = ben.Get<GameDetailDto>(Concat("hxgame/", id));
        return PlayerOf(*GetParcel<ClassicLexaroDataParcel>(match->Data), OwnUserId())->Status ==
            LexaroPlayerStatus::Play;
    };
    auto challenge = [&](const Text& after) {
        const Text id = ben.Challenge(after);
        Until([&] { return bool(Service<IGameDataService>()->GetGameById(id)); });
        EXPECT_FALSE(isAccepted(id));
        return id;
    };
    const Text first = challenge({});
    // The board opens without the versus screen, as after a search for an opponent.
    Service<ILexaroTurnService>()->SaveTurn(first, "0");
    Enter(first);
    Invite(ben, first);
    ben.Open(first);
    AwaitLive(LivePVPState::CONNECTED);
    Until([&] { return isAccepted(first); }, 5);

    ben.Resign(first);
    SkipToResult();

    const Text next = challenge(first);
    Until([] { return Reads("Rematch") == "Accept rematch"; });
    Tap("Rematch");
    Until([&] { return IsOnBoard() && Match().GameId == next; });
    Until([&] { return isAccepted(next); }, 5);
}

TEST_F(LiveTest, ARematchStaysLiveEvenIfTheOpponentIsSlow) {
    const LivePerson ben("Benedikt");
    const Text first = PlayLive(ben);
    LetOtherPlay();
    Until([] { return !Match().IsMyTurn; });
    Wait(3);
    const float own = Match().PlayerSessionTime;
    const float opponents = Match().OpponentSessionTime;

    // The news of Ben's resignation arrives late. Both clocks count only until the resignation.
    const DateTime resignedAt = Clock::Instance()->ServerTime();
    Wait(8);
    ben.Resign(first, resignedAt);
    Until([] { return Sees("Skip") || Sees("Rematch"); });
    Wait(1);
    EXPECT_EQ(Match().PlayerSessionTime, own);
    EXPECT_LT(Match().OpponentSessionTime, opponents + 4);

    SkipToResult();
    Wait(0.5);
    Match().IsOpponentTryingRematch = true;
    Tap("Rematch");
    ben.Leave(Match().SessionId);  // to go on to the next match
    Until([&] { return IsOnBoard() && Match().GameId != first; }, 20);
    AwaitLive(LivePVPState::LOADING);
    ben.Open(Match().GameId, first);
    ben.Say("READY", Match().GameId);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTest, TheOpponentsRematchIsOfferedAndPlayedLive) {
    const LivePerson ben("Benedikt");
    const Text first = PlayLive(ben);

    ben.Resign(first);
    Until([] { return Sees("MatchSummaryVM"); });

    const Text next = ben.Challenge(/*rematchOf=*/first);
    ben.Leave(Match().SessionId);
    ben.Open(next, first);

    Tap("Agree");
    Until([&] { return IsOnBoard() && Match().GameId == next; });
    ben.Say("READY", next);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTest, ARematchOfALiveMatchIsLiveToo) {
    const Text id = Create(::Lexaro::GameMode::MODERN, {Resident})->GameId;
    Enter(id);
    Tap("Live");
    AwaitLive(LivePVPState::CONNECTED);
    AwaitTurn();
    for (int turn = 0; turn < 2; ++turn) {
        ASSERT_TRUE(LayWord());
        Wait(1);
        Tap("Play");
        AwaitTurn();
    }
    Choose({"Resign", "ConfirmResign"});

    SkipToResult();
    Wait(0.5);
    EXPECT_TRUE(Match().IsConnected());
    Shot("live_rematch");

    Tap("Rematch");
    Until([&] { return IsOnBoard() && Match().IsConnected() && Match().GameId != id; }, 60);
    EXPECT_EQ(Live()->Session.RematchGameId, id);
    EXPECT_EQ(Match().PlayerSessionTime, 0);
}
