// Plays live matches on the real server: with a resident (server/social/residents.h), and with another
// player, whose requests the test sends.
#include <gtest/gtest.h>

#include "app/games/api/start_match.h"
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
#include "platform/foundation/data_event_service.h"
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
#include "sdk/analytics/analytics.h"
#include "sdk/core/service_factory.h"
#include "server/core/testing.h"
#include "social/api/records/reactions.h"
#include "social/api/social_interaction_event.h"
#include "social/chat/chat_room_service.h"

using namespace Lexaro;

namespace {

// Another player. The test sends this player's requests, as if they came from another device.
struct LivePerson : Server::Testing::Client {
    // The Client base is constructed before this member, so Register can already send its request
    // when id is initialised. The name given to a LivePerson isn't kept here; the tests refer to
    // the person by this id.
    int id;
    explicit LivePerson(const std::string& name)
        : Client(Service<NetworkService>()->BaseUrl), id(Register(name)->Id) {
        // The result is dropped here, unlike in AnswerInvite and Resign, where a failed request
        // fails the test.
        Failure(HttpMethod::Post, "device/open");
    }

    // Ben's side of both steps: the first call for a game invites the player, and a call after the
    // player's own invitation accepts it. Without a rematch id, the empty text doesn't parse and
    // value_or supplies a default Guid. The game id must be parseable, because its result is
    // dereferenced directly.
    Ref<LivePVPOpenSessionResponse> OpenSession(const Text& gameId, const Text& rematched = {}) const {
        LivePVPOpenSessionRequest request;
        request.GameId = *Guid::Parse(gameId);
        request.RematchGameId = Guid::Parse(rematched.OrIfEmpty("")).value_or(Guid());
        return Post<LivePVPOpenSessionResponse>("livepvp", request);
    }
    void AnswerInvite(const Text& gameId, bool accepted) const {
        LivePVPInviteAnswerRequest request;
        request.GameId = *Guid::Parse(gameId);
        request.IsAccepted = accepted;
        EXPECT_FALSE(Failure(HttpMethod::Post, "livepvp/answer", Server::Pack(request)));
    }
    // Begins a game against the player. It can be the rematch of an earlier one. Returns its id.
    Text Challenge(const Text& rematchOf = {}) const {
        // Ben is the creator here, so the opponent named in the request is the player under test.
        // In CreateGame it is the other way round: the player creates the game and Ben is the
        // opponent.
        LexaroGameCreateRequest request;
        request.GameMode = ::Lexaro::GameMode::MODERN;
        request.GameIdToRematch = rematchOf;
        request.SetOpponentUserId(OwnUserId());
        return Post<GameDetailDto>("hxgame", request)->GameId;
    }
    // Ends the game in the player's favour. A test can pass an earlier time to act out news that
    // arrives late; without one, TurnDate is a default DateTime.
    void Resign(const Text& gameId, DateTime when = {}) const {
        auto resignation = Make<ResignAction>();
        resignation->UserId = OwnUserId();  // the winner
        resignation->TurnDate = when;
        ProcessEventsRequest request;
        request.Actions = {resignation};
        EXPECT_FALSE(Failure(HttpMethod::Post, Concat("hxgame/", gameId), Server::Pack(request)));
    }
    // Takes the session's id and not the game's, so a test has to keep the id from OpenSession or
    // read it from the model. The result is dropped, so a refusal by the server doesn't fail the
    // test here.
    void LeaveSession(Guid session) const {
        LivePVPLeaveSessionRequest request;
        request.SessionId = session;
        Failure(HttpMethod::Post, "livepvp/leave", Server::Pack(request));
    }
    // Status and tile messages both go this way: the server gets them from Ben with the player as
    // the one target. They reach the client as messages between players, so nothing arrives while
    // it is unsubscribed from its channel.
    void SendMessage(const Ref<PeerDataMessageDto>& message) const {
        PeerDataRequest request;
        request.Channel = LivePVPChannels::Session;
        request.TargetPlayers = {OwnUserId()};
        request.Message = message;
        Failure(HttpMethod::Post, "player/peer-data-update", Server::Pack(request));
    }
    void SendStatus(const char* status, const Text& gameId) const {
        auto message = Make<ValueContextMessageDto>();
        message->Value = status;
        message->Context = gameId;
        SendMessage(message);
    }
    // A message holds the complete set of squares, not a change to the last one. The time decides
    // whether the client still accepts it, so tests choose it freely to make a message look
    // outdated.
    void SendTiles(const Text& gameId, std::vector<int> squares, DateTime time) const {
        auto message = Make<LivePVPTilesDto>();
        message->GameId = gameId;
        message->TilesIndexes = std::move(squares);
        message->UpdateTime = time;
        SendMessage(message);
    }
};

// Writes down the sounds instead of playing them.
struct SoundRecorder : AudioService {
    // A space follows each name, so a single sound reads "opponent_played_word " with the space at
    // its end. Two sounds would give a longer text and fail a comparison with one name.
    std::string sounds;
    void PlayCachedSound(const Text& name, const PlayOptions&) override { sounds += Concat(name, ' '); }
};

struct LiveTest : testing::Test, RunningMatch {
    static constexpr int Resident = 44;

    LiveTest() {
        // This has to be set before StartAtHome, which starts the client.
        settings["eott-next-game-button-feature-enabled"] = "true";
        StartAtHome();
    }
    // Kept apart from the constructor so that a test can call Quit and then start the client a
    // second time, as after a crash. The server gets the same seed on each start.
    void StartAtHome() {
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        Wait(0.5);
        ControlServer("seed=7");
    }
    // Looks the model up at each call, so the result is right even after the client has been
    // restarted. Don't keep the reference across Quit. TheLiveMatches must not be null here, so
    // the server has to offer live matches.
    static LivePVPSessionModel& Match() { return TheLiveMatches()->Model; }
    // The default argument is evaluated at the call, so a timeout can be reported at the line of
    // the test that waited and not at this helper.
    void AwaitLive(LivePVPState state, Where where = Where::current()) {
        WaitUntil([&] { return Match().Is(state); }, 40, where);
    }
    // Creates a game, and accepts the other player's invitation to play it live. Returns the game's id.
    Text PlayLive(const LivePerson& other) {
        const Text id = CreateGame(::Lexaro::GameMode::MODERN, {other.id})->GameId;
        other.OpenSession(id);
        AwaitNode("LivePVPToast");
        Tap("Accept");
        // READY is sent once before LOADING is awaited and once after it. Ben is thus heard of
        // both on the way to the board and when loading has begun, and the state can go on to
        // CONNECTED.
        other.SendStatus("READY", id);
        AwaitLive(LivePVPState::LOADING);
        other.SendStatus("READY", id);
        AwaitLive(LivePVPState::CONNECTED);
        return id;
    }
    // Invites an opponent who is at the board, too.
    void Invite(const LivePerson& other, const Text& gameId) {
        // The player must already be at the board of this game. Ben's READY has to arrive before
        // the tap: with the opponent known to be there, the tap leads to SHORT_WAIT, whereas
        // otherwise a popup asks whether to wait.
        other.SendStatus("READY", gameId);
        WaitUntil([] { return Match().IsGameReady(); });
        Tap("Live");
        Wait(0.2);
        other.SendStatus("READY", gameId);
        AwaitLive(LivePVPState::SHORT_WAIT);
    }
    // Does something while the client gets no messages from the server. Then the client connects again.
    void RunWhileDisconnected(const std::function<void()>& action) {
        // Only the player's own channel is dropped, so Ben's requests still reach the server
        // during the action. The pauses on both sides keep the action's messages from slipping in
        // before the gap or after it.
        Service<IPusherService> news;
        news->Unsubscribe(Concat(OwnUserId()));
        Wait(0.5);
        action();
        Wait(0.5);
        news->Subscribe(Concat(OwnUserId()), nullptr);
        Wait(0.5);
    }
    // The squares on which the board shows the opponent's tiles before they are played.
    static std::vector<int> Previews() {
        // Reads the layer that is separate from the tiles already played, so the result is empty
        // when nothing is previewed, also after the opponent's word has been played.
        std::vector<int> squares;
        for (auto& tile : Board().Tiles.GetTilesOfLayer(TileLayer::OPPONENT_BOARD)) {
            squares.push_back(tile->Index);
        }
        return squares;
    }
    // Plays a word if it is the player's turn.
    void LetOtherPlay() {
        // If the opponent is already on turn, nothing has to be done. Afterwards the caller can
        // wait for the opponent's tiles or word in either case.
        if (!Board().IsMyTurn()) return;
        LayWord();
        Wait(1);
        Tap("Play");
    }
    // Lets time go by until the client takes the connection to the opponent for lost.
    void AwaitLostConnection() {
        // Gives up after 95 steps without failing, and stops as soon as the model is no longer
        // connected. Callers therefore check the state or the message themselves.
        for (int seconds = 0; seconds < 95 && Match().IsConnected(); ++seconds) Frame(1);
    }
    // Waits for the result of the match, and skips the prizes that may come first.
    void SkipToResult(const std::string& button = "Rematch") {
        // Prizes come in some matches and not in others, so either button ends the first wait. The
        // parameter names the button that shows that the result is there, such as ViewBoard where
        // a test wants to go back to the finished game.
        WaitUntil([&] { return IsShown("Skip") || IsShown(button); });
        if (IsShown("Skip")) Tap("Skip");
        AwaitNode(button);
    }
};

// The player and Ben have a game, but neither of them is at its board.
struct LiveTestWithBen : LiveTest {
    // The order of these two members matters: they are initialised as declared, and the game needs
    // Ben's id. The LiveTest constructor has run before both, so the client is already at home.
    const LivePerson ben{"Benedikt"};
    const Text gameId = CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
};

}

TEST_F(LiveTest, AComputerPlayerJoinsAndItsTilesAppearOneByOne) {
    EnterGame(CreateGame(::Lexaro::GameMode::MODERN, {Resident})->GameId);
    WaitUntil([] { return Match().IsGameReady(); });  // the resident has come to the board, too
    Tap("Live");
    AwaitLive(LivePVPState::SHORT_WAIT);
    EXPECT_FALSE(Service<ITriggerService>()->HintRunning());  // no hint about live matches is needed now
    AwaitLive(LivePVPState::CONNECTED);
    EXPECT_FALSE(IsShown("Live"));

    LetOtherPlay();
    // Two or more previewed squares mean that the resident is laying a word that hasn't been
    // played yet. The long limit leaves time for the resident to think.
    WaitUntil([] { return Previews().size() > 1; }, 60);
    EXPECT_TRUE(IsShown("Purse"));  // boosts have to be paid for in live matches, too

    // In a wide window, the chat opens beside the board, which shows the resident's word at once.
    Tap("Chat");
    AwaitTurn();
    WaitUntil([] { return IsShown("Names/Turn"); }, 2);
    EXPECT_TRUE(Previews().empty());
    Hand::Press(Key::Back);
    Wait(0.5);

    // In a narrow window, the chat covers the board, which waits with the resident's word until the chat is
    // closed. The player's clock waits, too.
    LetOtherPlay();
    UseNarrowWindow();
    // Installed after the player's own word has been played, and emptied again once the chat is
    // open. What remains are the sounds made while the chat covers the board.
    auto recorder = Make<SoundRecorder>();
    CommonServiceFactory::Register<IAudioService>(recorder);
    Tap("Chat");
    Wait(1);
    EXPECT_FALSE(IsShown("Names/Turn"));
    recorder->sounds.clear();
    // Read during the resident's turn. The model turns to the player while the chat is still open,
    // and 1.5 seconds then pass. From 20, a running clock would reach 21.5 and miss the limit of
    // 21, so it must have stood still.
    const float own = Match().PlayerSessionTime;
    WaitUntil([] { return Match().IsMyTurn; }, 60);
    Wait(1.5);
    EXPECT_EQ(recorder->sounds, "opponent_played_word ");
    EXPECT_TRUE(IsShown("Names/Turn"));
    EXPECT_LT(Match().PlayerSessionTime, own + 1);
    Hand::Press(Key::Back);
    AwaitTurn();
    EXPECT_TRUE(Previews().empty());
    EXPECT_GT(Match().OpponentSessionTime, 3);
    // The resident's picture is dimmed, but a tap on it still opens the profile.
    EXPECT_EQ(Hand::Obstacle("Seats/Opponent/Avatar/Touch"), "");
    WaitUntil([] { return Match().Players.Get(Resident).IsPlayingLive(); });

    // Leaving a connected match asks first. In this popup, Reject is the button that ends the
    // match and leads away from the board.
    Tap("Back");
    AwaitPopup("LivePVPGenericPopupContent");
    Tap("Reject");
    WaitUntil([] { return !IsOnBoard(); });

    // A tap at home is reported without the match that the player has left.
    Value::Map report;
    Text screen;
    // The handler writes to report and screen. The connection is declared after them and so is
    // destroyed before them.
    auto connection = Corvane::SdkService<Corvane::Analytics>()->OnEvent.Connect(
        [&](const Text& name, const Value::Map& event) {
            if (name == "sys.ui") screen = event.Get("screen_id").ToText();
            if (name == "sys.social_interactions") report = event;
        });
    TheLiveMatches()->Analytics.Publish(LivePVPUIAnalytics::MATCH_ME_CAROUSEL);
    EXPECT_EQ(report.Get("reference_type"), "HomeLobbyCarousel_LiveMatchMe");
    EXPECT_EQ(screen, "LOBBY/LOBBY_HOME");
    EXPECT_EQ(report.Get("game_id"), "");
    EXPECT_EQ(report.Get("target_user_id"), "[]");
}

TEST_F(LiveTestWithBen, AnInvitationAcceptedInTheLobbyStartsALiveMatch) {
    ben.OpenSession(gameId);
    // The test never enters the game itself: accepting the toast has to bring the player to the
    // board.
    Tap("Accept");
    WaitUntil([] { return IsOnBoard(); });
    ben.SendStatus("READY", gameId);
    AwaitLive(LivePVPState::LOADING);
    EXPECT_FALSE(Service<ITriggerService>()->HintRunning()) << "The player needs no hint to play live";
    // This status completes the connection as READY does in PlayLive.
    ben.SendStatus("PLAYING_LIVEPVP", gameId);
    AwaitLive(LivePVPState::CONNECTED);

    // In Ben's turn, the board shows where Ben lays tiles, unless the player lays some. Outdated messages are
    // ignored.
    const DateTime now = Clock::Instance()->ServerTime();
    if (Board().IsMyTurn()) {
        LayWord();
        Wait(1);
        // The message is sent while the player still has tiles laid, and the test waits until the
        // model has dealt with it before playing. That way, the empty preview below shows that it
        // was ignored and not merely still on its way.
        ben.SendTiles(gameId, {0}, now);  // arrives too late: Ben's turn is over
        WaitUntil([] { return !Match().TilesRequiredFeedback; });
        Tap("Play");
        WaitUntil([] { return !Board().IsMyTurn(); });
        Wait(2);
        EXPECT_TRUE(Previews().empty());
    }
    // Traced by time: {0, 1} at +10 is shown, {5} at +9 is older and ignored, and {1, 2} at +10
    // replaces the first set. An equal time is thus still accepted; requiring a later one would
    // break the last step.
    ben.SendTiles(gameId, {0, 1}, now.AddSeconds(10));
    WaitUntil([] { return Previews() == std::vector{0, 1}; });
    ben.SendTiles(gameId, {5}, now.AddSeconds(9));
    ben.SendTiles(gameId, {1, 2}, now.AddSeconds(10));
    WaitUntil([] { return Previews().size() == 2 && std::ranges::count(Previews(), 2); });
    WaitUntil([] { return Match().Players.begin()->second.Value == LivePVPStatus::THINKING; }, 10);

    // Nothing more is heard of Ben.
    AwaitLostConnection();
    // Silence ends only the live part. The state goes back to AVAILABLE and the game itself goes
    // on, which is why the player is still on the board after closing the message.
    EXPECT_TRUE(Match().Is(LivePVPState::AVAILABLE));
    EXPECT_TRUE(Previews().empty());
    WaitUntil([] { return IsShown("Agree"); });
    Wait(0.5);
    EXPECT_FALSE(IsShown("Footer/Tray")) << "The player hasn't asked for other games";
    Tap("Agree");
    EXPECT_TRUE(IsOnBoard());
}

TEST_F(LiveTest, TheOpponentSeesATypedWordOnItsFinalSquares) {
    const LivePerson ben("Benedikt");
    PlayLive(ben);
    AwaitTurn();
    // Listens as Ben's device and must exist before the first letter is typed, or the tiles
    // message could be missed.
    Server::Testing::Listener listener(ben, ben.id);

    const Text word = BestWord();
    for (char letter : word.View()) {
        Hand::Type(Text(std::string(1, letter)));
        Wait(0.2);
    }
    Wait(1);

    std::vector<int> laidSquares;
    for (auto& tile : Board().Tiles.GetBoardPlayableTiles()) laidSquares.push_back(tile->Index);
    // Other messages, such as a status, can come first. As gives null for them, so the loop reads
    // on. The first tiles message must already hold the final squares: for a word of four letters,
    // a message after the first letter would hold one square and fail the comparison.
    Ref<LivePVPTilesDto> sentTiles;
    while (!sentTiles) sentTiles = listener.AwaitEvent<PeerDataUpdaterEvent>()->Message.As<LivePVPTilesDto>();
    EXPECT_EQ(sentTiles->TilesIndexes, laidSquares);

    ben.LeaveSession(Match().SessionId);
    WaitUntil([] { return IsShown("Agree"); });
    EXPECT_EQ(Board().Tiles.GetBoardPlayableTiles().size(), laidSquares.size());
}

TEST_F(LiveTestWithBen, AMissedInvitationIsShownAgainAtTheBoard) {
    ben.OpenSession(gameId);
    // The client must know of the invitation before its toast is dismissed. Dismissed too early,
    // the toast could still appear afterwards and the invitation wouldn't count as missed.
    WaitUntil([&] { return bool(TheLiveMatches()->Invites.Find(gameId)); });
    Service<IToastService>()->DismissToastsForRefId(gameId);
    EnterGame(gameId);
    AwaitPopup("LivePVPGenericPopupContent");

    Wait(0.5);
    Hand::Type("s");
    Hand::Press(Key::Enter);
    Wait(0.5);
    EXPECT_EQ(Service<IPopupsService>()->CurrentPopupName(), "LivePVPGenericPopupContent")
        << "These keys were meant for a word on the board";

    // With the pause before it, this puts 1.1 seconds between the ignored Enter and the next one,
    // which is taken as the answer.
    Wait(0.6);
    Hand::Press(Key::Enter);
    AwaitLive(LivePVPState::LOADING);
}

TEST_F(LiveTestWithBen, AfterAnAnswerAtTheBoardNoToastAsksAgain) {
    ben.OpenSession(gameId);
    AwaitNode("LivePVPToast");
    Wait(0.6);
    EnterGame(gameId);
    AwaitPopup("LivePVPGenericPopupContent");
    Wait(1);
    Tap("Reject");
    AwaitNoPopup();

    // Lifting the pause lets waiting toasts appear. The invitation was answered in the popup, so
    // it must not be among them.
    Service<IToastService>()->SetPaused(false);  // as after the player's turn
    Wait(1);
    EXPECT_FALSE(IsShown("LivePVPToast"));
}

TEST_F(LiveTestWithBen, AFinishedMatchCannotBePlayedLive) {
    EnterGame(gameId);
    AwaitNode("Live");
    ben.Resign(gameId);

    SkipToResult("ViewBoard");
    Tap("ViewBoard");
    Wait(1);
    EXPECT_FALSE(IsShown("Live"));
}

TEST_F(LiveTestWithBen, AWithdrawnInvitationDisappears) {
    // The session's id is kept because Ben withdraws by session. The test does this twice: while
    // the invitation is a toast in the lobby, and while it is a popup over a word the player has
    // laid.
    Guid session = ben.OpenSession(gameId)->SessionId;
    AwaitNode("LivePVPToast");
    ben.LeaveSession(session);
    WaitUntil([] { return !IsShown("LivePVPToast"); }, 5);

    EnterGame(gameId);
    ASSERT_TRUE(LayWord());
    const auto laid = Board().Tiles.GetBoardPlayableTiles().size();
    session = ben.OpenSession(gameId)->SessionId;
    AwaitPopup("LivePVPGenericPopupContent");
    ben.LeaveSession(session);
    WaitUntil([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 5);
    Wait(1);
    EXPECT_EQ(Board().Tiles.GetBoardPlayableTiles().size(), laid)
        << "The player's tiles must stay on the board";
}

TEST_F(LiveTestWithBen, TheOpponentCanLeaveIgnoreOrDeclineALiveMatch) {
    EnterGame(gameId);
    // The laid word makes the Play/Ready plate appear, which inviteAndAnswer waits for. Without
    // tiles on the board, its check that the plate disappears would prove nothing.
    ASSERT_TRUE(LayWord());
    auto inviteAndAnswer = [&](bool accepted) {
        AwaitNode("Play/Ready");
        Invite(ben, gameId);
        Wait(0.5);
        EXPECT_FALSE(IsShown("Play/Ready"))
            << "The button is translucent now, so this plate would show through it";
        ben.AnswerInvite(gameId, accepted);
    };
    inviteAndAnswer(true);
    AwaitLive(LivePVPState::CONNECTED);
    ben.LeaveSession(Match().SessionId);
    AwaitLive(LivePVPState::AVAILABLE);
    Tap("Agree");
    AwaitNoPopup();

    Invite(ben, gameId);
    WaitUntil([] { return IsShown("Agree"); }, 35);  // Ben doesn't answer
    EXPECT_TRUE(Match().Is(LivePVPState::AVAILABLE));
    Tap("Agree");
    AwaitNoPopup();

    // Counts by the exact context text, so events for other reasons, such as the session Ben left
    // and the invitation he ignored, don't add to it.
    int reportedCount = 0;
    auto connection = Service<IDataEventService>()->Subscribe<SocialInteractionEvent>([&](auto& event) {
        reportedCount += event.Context == R"({"total_session":"0","reason":"invite_declined"})";
    });
    // Ben declines twice, so the player can't invite Ben for five minutes.
    for (int times = 0; times < 2; ++times) {
        inviteAndAnswer(false);
        Tap("Agree");
        AwaitNoPopup();
    }
    EXPECT_EQ(reportedCount, 2);
    EXPECT_TRUE(Match().Is(LivePVPState::DISABLED));
    // One second more than the five minutes, which are 300 seconds, so the block has surely run
    // out.
    Skip(TimeSpan::FromSeconds(301));
    AwaitLive(LivePVPState::AVAILABLE);
}

TEST_F(LiveTestWithBen, TheBackKeyAsksBeforeEndingTheWait) {
    Service<IPopupsService> popups;
    EnterGame(gameId);
    Tap("Live");
    Tap("Agree");  // Ben isn't there, but the player waits
    AwaitLive(LivePVPState::LONG_WAITING);
    AwaitNoPopup();

    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    // Button0 is the choice to go on waiting: the state stays LONG_WAITING, and Ben's later answer
    // still leads to a connection.
    Tap("Button0");
    AwaitNoPopup();
    EXPECT_TRUE(Match().Is(LivePVPState::LONG_WAITING));
    ben.AnswerInvite(gameId, true);
    AwaitLive(LivePVPState::CONNECTED);

    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_FALSE(popups->IsPopupOpen()) << "The player can't leave while the word is being played";
}

TEST_F(LiveTestWithBen, AnOpponentMayAcceptBeforeTheServersAnswerArrives) {
    EnterGame(gameId);
    ben.SendStatus("READY", gameId);
    WaitUntil([] { return Match().IsGameReady(); });
    // The answers to the first three requests are lost, so Ben accepts before the client gets one.
    ControlServer("route=livepvp$&faults=cut,cut,cut");
    Tap("Live");
    ben.SendStatus("READY", gameId);
    // Asks the server as Ben until it lists the invitation. This shows that the player's request
    // has arrived although its answer was cut. The client, without an answer, must still be
    // LOADING.
    WaitUntil([&] {
        return !ben.Post<LivePVPStateResponse>("livepvp/state", LivePVPStateRequest())->Invites.empty();
    });
    EXPECT_TRUE(Match().Is(LivePVPState::LOADING));
    ben.AnswerInvite(gameId, true);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTestWithBen, MissedMessagesAreCaughtUpAfterReconnecting) {
    EnterGame(gameId);
    Invite(ben, gameId);
    // Ben's call accepts the player's invitation, but the client misses the news. It has to learn
    // of it after subscribing again, or it would stay in SHORT_WAIT.
    RunWhileDisconnected([&] { ben.OpenSession(gameId); });
    AwaitLive(LivePVPState::CONNECTED);

    RunWhileDisconnected([&] { ben.LeaveSession(Match().SessionId); });
    AwaitLive(LivePVPState::AVAILABLE);
    WaitUntil([] { return IsShown("Agree"); });
    // The client has missed the message that Ben has left, so it only speaks of the connection.
    EXPECT_EQ(TextOf("Message"), "The connection was lost. Your game goes on turn by turn.");
}

TEST_F(LiveTestWithBen, WakingThisDeviceDoesNotEndAMatchOnAnother) {
    Guid session;
    RunWhileDisconnected([&] { session = ben.OpenSession(gameId)->SessionId; });
    AwaitNode("LivePVPToast");
    TheLiveMatches()->Connection.AnswerInvite(gameId, true);  // as another device of the player would
    Wait(0.5);

    // Nothing happens in the gap; the point is the reconnection, which makes this device catch up
    // with the session that was accepted elsewhere.
    RunWhileDisconnected([] {});
    ApplicationPauseEvent::Raise(false);  // this device wakes up
    Wait(1);
    // Opening the game's session again gives the same id while the session lives, and a new one
    // after it has ended. RefusingToWaitAfterAcceptingEndsTheSession relies on the same rule.
    EXPECT_EQ(ben.OpenSession(gameId)->SessionId, session);
}

TEST_F(LiveTest, OfflinePlayersReadThatTheConnectionWasLost) {
    const LivePerson ben("Benedikt");
    PlayLive(ben);

    Service<IPusherService>()->Unsubscribe(Concat(OwnUserId()));
    Device::SetNetwork(Reachability::None);
    AwaitLostConnection();
    WaitUntil([] { return IsShown("Agree"); });

    // The message is already on the screen, so the return of the network must not change its text.
    Device::SetNetwork(Reachability::LocalNetwork);
    EXPECT_EQ(TextOf("Message"), "The connection was lost. Your game goes on turn by turn.");
}

TEST_F(LiveTestWithBen, RefusingToWaitAfterAcceptingEndsTheSession) {
    const Guid session = ben.OpenSession(gameId)->SessionId;
    AwaitNode("LivePVPToast");
    Tap("Accept");
    AwaitLive(LivePVPState::LOADING);
    AwaitPopup("LivePVPGenericPopupContent");  // nothing is heard of Ben
    // Fetching the state while the player is still being asked must not end the accepted session.
    // The equal id below proves that it goes on until the player rejects.
    TheLiveMatches()->RefreshState();
    Wait(1);
    EXPECT_EQ(ben.OpenSession(gameId)->SessionId, session);

    Tap("Reject");
    AwaitLive(LivePVPState::AVAILABLE);
    Wait(1);
    EXPECT_NE(ben.OpenSession(gameId)->SessionId, session);
}

TEST_F(LiveTest, TheSearchSoonFindsAnUnblockedOpponent) {
    // Otherwise the search would find one of these three, who are about as good as the player.
    for (int resident : {41, 42, 43}) Service<ChatRoomService>()->SetUserBlocked(resident, true);
    Wait(1);
    // The service treats live matches as available only when they are unlocked, as IsAvailable
    // shows.
    LiveMatches::Unlock();

    Tap("NewGame");
    Tap("Cards/MatchMeLive");
    WaitUntil([] { return Match().IsConnected(); }, 12);
    WaitUntil([] { return IsShown("Opponent1/Face/Avatar"); }, 1);
    WaitUntil([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 5);
    EXPECT_TRUE(IsOnBoard());
    EXPECT_FALSE(TheLiveMatches()->Search.IsSearching());
}

TEST_F(LiveTest, AGameWithSomebodyOnlineBeginsWithTheHintToPlayLive) {
    const LivePerson ben("Benedikt");
    const StartMatchData match{
        .StartContext = StartContext::LiveOnlineNow, .GameMode = ::Lexaro::GameMode::MODERN};
    // The match is started with a context and not by a tap on Live, so the hint has to come from
    // the context and from Ben being online.
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(ben.id), Make<StartMatchData>(match)));
    WaitUntil([] { return IsOnBoard() && Service<ITriggerService>()->HintRunning(); }, 8);
}

TEST_F(LiveTest, ACancelledSearchLeavesNoMatchBehind) {
    // Looks only at unfinished games that the search has begun. A game that was found and then
    // ended after the cancellation doesn't count as left behind.
    auto countOpenGames = [] {
        return std::ranges::count_if(Service<IGameDataService>()->Games(), [](auto& game) {
            return game->StartContext == StartContext::LiveMatchMe && !game->IsGameOver();
        });
    };
    auto cancelAfter = [&](auto condition) {
        bool ended = false;
        TheLiveMatches()->Search.Begin([&] { ended = true; });
        WaitUntil(condition, 12);
        TheLiveMatches()->Search.Cancel();
        // The callback must run after a cancellation, too, or a caller would wait forever for the
        // end of the search.
        WaitUntil([&] { return ended; });
        Wait(8);  // for late answers of the server
        // Fetches the list again, so that a game created on the server after the cancellation
        // would be counted as well.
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
    EnterGame(CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId);
    Tap("Live");
    AwaitPopup("LivePVPGenericPopupContent");  // Ben isn't there
    EXPECT_TRUE(Match().Is(LivePVPState::LOADING));
    // Closes the question without a tap on either button. It has to count as a refusal, or the
    // match would stay in LOADING.
    Service<IPopupsService>()->DestroyAllPopups();

    AwaitLive(LivePVPState::AVAILABLE);
    // No session is left to end, so a single tap leads home without a further question.
    Tap("Back");
    WaitUntil([] { return !IsOnBoard(); });
}

TEST_F(LiveTest, BlockingAnOpponentEndsTheLiveMatch) {
    const LivePerson ben("Benedikt");
    const Text id = PlayLive(ben);
    Service<ChatRoomService> chat;
    // Ends with Ben unblocked and the Live button back, so it can be repeated from another state.
    // It is used when the match is connected, in SHORT_WAIT and in LOADING.
    auto block = [&] {
        chat->SetUserBlocked(ben.id, true);
        AwaitLive(LivePVPState::AVAILABLE);
        Wait(1);
        EXPECT_FALSE(IsShown("Live") || Service<IPopupsService>()->IsPopupOpen());
        chat->SetUserBlocked(ben.id, false);
        AwaitNode("Live");
    };
    block();
    Invite(ben, id);
    block();
    Tap("Live");
    AwaitLive(LivePVPState::LOADING);  // Ben hasn't answered yet
    block();
    chat->SetUserBlocked(ben.id, true);
    WaitUntil([] { return !IsShown("Live"); });
}

TEST_F(LiveTest, DuringATurnInvitationsWaitBehindTheChatButton) {
    const LivePerson ben("Benedikt");
    const Text other = CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    EnterGame(CreateGame(::Lexaro::GameMode::MODERN, {Resident})->GameId);
    // The player must be on turn before the invitation arrives. Only then is it held back from the
    // screen and marked at the chat button.
    WaitUntil([] { return Board().IsMyTurn(); }, 60);
    Wait(1);

    ben.OpenSession(other);
    WaitUntil([] { return IsShown("Invited"); });
    Tap("Chat");
    Tap("Accept");
    WaitUntil([&] { return Match().GameId == other; });
}

TEST_F(LiveTest, AnInterruptedInvitationIsShownAgain) {
    const LivePerson ben("Benedikt");
    ben.OpenSession(CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId);
    Service<IToastService> toasts;
    Service<ILivePVPService> live;
    AwaitNode("LivePVPToast");
    Wait(0.6);
    // While the toast can be seen, the invitation isn't held. It becomes held when the pause
    // removes the toast, and stops being held once it has been answered.
    EXPECT_FALSE(live->IsInviteHeld());

    toasts->SetPaused(true);  // as at the beginning of the player's turn
    WaitUntil([] { return !IsShown("LivePVPToast"); });
    EXPECT_TRUE(live->IsInviteHeld());

    toasts->SetPaused(false);
    Tap("Reject");
    WaitUntil([] { return !IsShown("LivePVPToast"); });
    Wait(0.5);
    EXPECT_FALSE(live->IsInviteHeld() || IsShown("LivePVPToast"));
}

TEST_F(LiveTestWithBen, HiddenPlayersAreVisibleOnceTheyAskToPlay) {
    Service<ILexaroProfileService> profile;
    // The initialiser names one setting and leaves the other fields at their defaults. The later
    // call does the same with AppearOffline, so the two reasons for being hidden are tried one
    // after the other.
    profile->SetPrivacySettings({.RestrictLivePVPGames = true});
    // Players who don't want live matches are hidden, so that no opponent waits for them.
    WaitUntil([] { return TheLiveMatches()->IsHidden(); });
    profile->SetPrivacySettings({.AppearOffline = true});
    // The client is hidden already because of the earlier setting, so IsHidden couldn't tell when
    // the new one has arrived. The profile can.
    WaitUntil([&] { return profile->Self()->PrivacyAppearOffline; });
    EnterGame(gameId);
    EXPECT_TRUE(TheLiveMatches()->IsHidden());

    // A player who asks for a live match can be seen.
    Tap("Live");
    EXPECT_FALSE(TheLiveMatches()->IsHidden());
}

TEST_F(LiveTest, OpponentsAreAskedRegularlyWhetherTheyAreOnline) {
    LiveMatches::Unlock();
    const LivePerson ben("Benedikt");
    const Text id = CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    Service<IPopupsService> popups;
    // Closing a popup at home brings the player back to the lobby, and this is an occasion to ask
    // the opponents.
    auto openAndClosePopup = [&] {
        popups->OpenPopup(Make<PopupConfig>("TicketsPopupContent", "popups/gamemodes.ab"));
        AwaitPopup("TicketsPopupContent");
        popups->DestroyAllPopups();
        Wait(1);
    };
    auto isBenAwaited = [&] { return Match().Players.Get(ben.id).IsAwaited; };

    // The opponents are asked at most every 30 seconds.
    openAndClosePopup();
    EXPECT_TRUE(isBenAwaited());
    WaitUntil([&] { return !isBenAwaited(); });  // Ben hasn't answered
    openAndClosePopup();
    // This return to the lobby comes within the 30 seconds, so Ben isn't asked again yet. The next
    // request follows by itself once the time is over.
    EXPECT_FALSE(isBenAwaited());
    WaitUntil(isBenAwaited);
    ben.SendStatus("AVAILABLE", id);
    WaitUntil([&] { return Service<ILivePVPService>()->IsUserOnline(ben.id); }, 3);

    EnterGame(id);
    // Time on the board counts towards the 30 seconds. After the return home, a request is
    // therefore due at once, and 3 seconds are enough to see it.
    Wait(30);
    Tap("Header/Back");
    WaitUntil([] { return !IsOnBoard(); });
    WaitUntil(isBenAwaited, 3);
}

TEST_F(LiveTest, AnOutdatedStatusDoesNotPreventALiveMatch) {
    const Text id = CreateGame(::Lexaro::GameMode::MODERN, {Resident})->GameId;
    EnterGame(id);
    WaitUntil([] { return Match().IsGameReady(); });
    Tap("Header/Back");
    WaitUntil([] { return !IsOnBoard(); });
    Wait(2);

    // As if the resident had last been seen 11 minutes earlier.
    const auto resident = Service<ILexaroPlayerService>()->GetPlayer(Resident);
    // Both times move by the same 11 minutes, so the status looks old and so does the moment it
    // was stored. Changing one alone would give a state that contradicts itself.
    resident->CacheTime = resident->CacheTime.AddMinutes(-11);
    resident->LastSeen = resident->LastSeen->AddMinutes(-11);
    EnterGame(id);
    WaitUntil([] { return Match().IsGameReady(); });
}

TEST_F(LiveTest, AfterACrashThePlayerIsAskedToContinue) {
    const LivePerson ben("Benedikt");
    const Text id = PlayLive(ben);

    Quit();
    StartAtHome();
    AwaitNode("LivePVPToast");
    // The toast must still be there after 6 seconds, since the test taps it only then.
    Wait(6);  // the player doesn't answer at once
    Tap("Accept");
    // Ben sends nothing after the restart, so the match may still be waiting. Any state but
    // AVAILABLE shows that it is being continued.
    WaitUntil([&] { return IsOnBoard() && Match().GameId == id && !Match().Is(LivePVPState::AVAILABLE); });
}

TEST_F(LiveTest, TheSearchGoesOnIfTheFoundOpponentGivesUp) {
    bool ended = false;
    TheLiveMatches()->Search.Begin([&] { ended = true; });
    // The search has brought the player to the board but the opponent isn't connected yet. This is
    // the moment in which the opponent can still give up.
    WaitUntil([] { return IsOnBoard() && Match().IsWaiting(); }, 12);
    const Text firstGameId = Match().GameId;

    GameRemovedEvent::Raise(firstGameId);

    WaitUntil([&] { return ended; }, 30);
    EXPECT_TRUE(Match().IsConnected());
    EXPECT_NE(Match().GameId, firstGameId);
}

TEST_F(LiveTest, ASearchRestartedAtOnceFindsOnlyOneOpponent) {
    TheLiveMatches()->Search.Begin(nullptr);
    // Cancelled before an answer can have been handled. A late answer to the first search must not
    // add a second game beside that of the new search.
    TheLiveMatches()->Search.Cancel();
    bool ended = false;
    TheLiveMatches()->Search.Begin([&] { ended = true; });
    WaitUntil([&] { return ended; }, 12);
    EXPECT_TRUE(Match().IsConnected());
    const auto gamesFound = std::ranges::count(Service<IGameDataService>()->Games(),
        StartContext::LiveMatchMe, [](auto& game) { return game->StartContext; });
    EXPECT_EQ(gamesFound, 1);
}

TEST_F(LiveTest, AMutualRematchStartsWithoutFurtherQuestions) {
    const LivePerson ben("Benedikt");
    const Text first = CreateGame(::Lexaro::GameMode::MODERN, {ben.id})->GameId;
    EnterGame(first);
    ben.Resign(first);
    WaitUntil([] { return IsShown("MatchSummaryVM"); });

    // Ben's client doesn't create the rematch in time, so the player's client does.
    Match().IsOpponentTryingRematch = true;
    int rematchesBegun = 0;
    // The callback runs when this client has to create the rematch itself. It only counts here and
    // creates nothing, so the test can ask a second time for the same game.
    TheLiveMatches()->Rematch.Request([&] { ++rematchesBegun; });
    WaitUntil([&] { return rematchesBegun == 1; }, 6);

    // This time, Ben's client creates the rematch.
    TheLiveMatches()->Rematch.Request([&] { ++rematchesBegun; });
    const Text next = ben.Challenge(/*rematchOf=*/first);
    ben.OpenSession(next, first);
    WaitUntil([&] { return IsOnBoard() && Match().GameId == next; });

    // The finished game may already be gone from the list, which is as good as a result that has
    // been seen. The parcel is read only if the game is still there.
    const auto played = Service<IGameDataService>()->GetGameById(first);
    EXPECT_TRUE(
        !played || PlayerOf(*GetParcel<ClassicLexaroDataParcel>(played->Data), OwnUserId())->SeenGameResults);
    // As long as the limit in which the first request called back. A callback left over from the
    // second request would have raised the count to 2 by then.
    Wait(6);
    EXPECT_EQ(rematchesBegun, 1);
}

TEST_F(LiveTest, PlayingLiveOrTakingARematchAcceptsTheMatch) {
    const LivePerson ben("Benedikt");
    // Read with Ben's request, so it tells what the server has stored and not what the client
    // believes.
    auto isAccepted = [&](const Text& id) {
        const auto match = ben.Get<GameDetailDto>(Concat("hxgame/", id));
        return PlayerOf(*GetParcel<ClassicLexaroDataParcel>(match->Data), OwnUserId())->Status ==
            LexaroPlayerStatus::Play;
    };
    auto challenge = [&](const Text& after) {
        const Text id = ben.Challenge(after);
        // Waits until the client knows the game, because the steps that follow enter it or expect
        // its rematch button to change.
        WaitUntil([&] { return bool(Service<IGameDataService>()->GetGameById(id)); });
        EXPECT_FALSE(isAccepted(id));
        return id;
    };
    const Text first = challenge({});
    // The board opens without the versus screen, as after a search for an opponent.
    Service<ILexaroTurnService>()->SaveTurn(first, "0");
    EnterGame(first);
    Invite(ben, first);
    ben.OpenSession(first);
    AwaitLive(LivePVPState::CONNECTED);
    WaitUntil([&] { return isAccepted(first); }, 5);

    ben.Resign(first);
    SkipToResult();

    const Text next = challenge(first);
    // The changed text shows that the client has linked Ben's new game to the finished one. A tap
    // before that would ask for a rematch and not accept this one.
    WaitUntil([] { return TextOf("Rematch") == "Accept rematch"; });
    Tap("Rematch");
    WaitUntil([&] { return IsOnBoard() && Match().GameId == next; });
    WaitUntil([&] { return isAccepted(next); }, 5);
}

TEST_F(LiveTest, ARematchStaysLiveEvenIfTheOpponentIsSlow) {
    const LivePerson ben("Benedikt");
    const Text first = PlayLive(ben);
    LetOtherPlay();
    WaitUntil([] { return !Match().IsMyTurn; });
    Wait(3);
    // Both clocks are read in Ben's turn. About 8 seconds then pass before the news, so from 10 an
    // uncorrected clock would show about 18. Counted to the resignation, it stays below 14. The
    // player's clock isn't running and must be exactly the same.
    const float ownTime = Match().PlayerSessionTime;
    const float opponentTime = Match().OpponentSessionTime;

    // The news of Ben's resignation arrives late. Both clocks count only until the resignation.
    const DateTime resignedAt = Clock::Instance()->ServerTime();
    Wait(8);
    ben.Resign(first, resignedAt);
    WaitUntil([] { return IsShown("Skip") || IsShown("Rematch"); });
    Wait(1);
    EXPECT_EQ(Match().PlayerSessionTime, ownTime);
    EXPECT_LT(Match().OpponentSessionTime, opponentTime + 4);

    SkipToResult();
    Wait(0.5);
    Match().IsOpponentTryingRematch = true;
    Tap("Rematch");
    ben.LeaveSession(Match().SessionId);  // to go on to the next match
    WaitUntil([&] { return IsOnBoard() && Match().GameId != first; }, 20);
    AwaitLive(LivePVPState::LOADING);
    // Ben comes only after the player has reached the new board and is LOADING. Naming the first
    // game makes this session its rematch, and the match must still get connected.
    ben.OpenSession(Match().GameId, first);
    ben.SendStatus("READY", Match().GameId);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTest, TheOpponentsRematchIsOfferedAndPlayedLive) {
    const LivePerson ben("Benedikt");
    const Text first = PlayLive(ben);

    ben.Resign(first);
    WaitUntil([] { return IsShown("MatchSummaryVM"); });

    const Text next = ben.Challenge(/*rematchOf=*/first);
    // Ben leaves the old session before opening one for the new game, so the offer the player
    // accepts belongs to the rematch.
    ben.LeaveSession(Match().SessionId);
    ben.OpenSession(next, first);

    Tap("Agree");
    WaitUntil([&] { return IsOnBoard() && Match().GameId == next; });
    ben.SendStatus("READY", next);
    AwaitLive(LivePVPState::CONNECTED);
}

TEST_F(LiveTest, ARematchOfALiveMatchIsLiveToo) {
    const Text id = CreateGame(::Lexaro::GameMode::MODERN, {Resident})->GameId;
    EnterGame(id);
    Tap("Live");
    AwaitLive(LivePVPState::CONNECTED);
    AwaitTurn();
    // Two turns let the player's clock run, so that its value of 0 in the rematch shows a reset
    // and not a clock that never started.
    for (int turn = 0; turn < 2; ++turn) {
        ASSERT_TRUE(LayWord());
        Wait(1);
        Tap("Play");
        AwaitTurn();
    }
    ChooseInMenu({"Resign", "ConfirmResign"});

    SkipToResult();
    Wait(0.5);
    // The connection outlives the end of the game. The rematch can build on it without a new
    // invitation.
    EXPECT_TRUE(Match().IsConnected());

    Tap("Rematch");
    WaitUntil([&] { return IsOnBoard() && Match().IsConnected() && Match().GameId != id; }, 60);
    // The new session carries the id of the finished game, which marks it as the rematch of that
    // game.
    EXPECT_EQ(TheLiveMatches()->Session.RematchGameId, id);
    EXPECT_EQ(Match().PlayerSessionTime, 0);
}
