// Console commands for developers, which simulate the opponent and the server of a live match.
#include "base/strings.h"
#include "framework/mvvm/game_console.h"
#include "match/core/board_model.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

// A live match has two players, so the first opponent is the one meant. Without opponents the
// result is 0.
static int OtherPlayer() {
    auto ids = Service<ILexaroGameService>()->OpponentsIds();
    return ids.empty() ? 0 : ids[0];
}

// Parses places such as "7,7;8,7" into the numbers of their squares.
static std::vector<int> ParseSquares(const Text& squaresText, const BoardSquares& squares) {
    // The column comes first and squares are numbered row by row. On a board 15 squares wide,
    // "7,7;8,7" gives 7 + 7 * 15 = 112 and 8 + 7 * 15 = 113.
    std::vector<int> squareNumbers;
    for (auto& place : Split(squaresText, ";", /*skipEmpty=*/true)) {
        const auto parts = Split(place, ",");
        const auto x = ParseNumber<int>(parts[0]);
        // A place that doesn't have exactly two numbers is skipped without a message, so on the
        // same board "7,7;8" gives only 112.
        const auto y = parts.size() == 2 ? ParseNumber<int>(parts[1]) : std::nullopt;
        if (x && y) squareNumbers.push_back(*x + *y * squares.Width);
    }
    return squareNumbers;
}

// The commands keep references to live and its Overrides, so they must not run after live is gone.
// The caller owns the returned connections and with them decides how long the commands stay.
Connections AddLiveCommands(LiveMatches& live) {
    Connections commands;
    auto addCommand = [&](const char* name, auto run, const char* help) {
        commands += GameConsole::AddCallback(name, std::move(run), help);
    };
    // The overrides are read each time LiveConnection needs them, so a command affects the next
    // request or status and not one already on its way.
    auto& overrides = live.Connection.Overrides;
    addCommand(
        "livepvp-invites-open", [&] { overrides.Invites = LivePVPSessionStatus::Open; },
        "Invitations to play live go nowhere");
    addCommand(
        "livepvp-invites-join", [&] { overrides.Invites = LivePVPSessionStatus::AlreadyOpen; },
        "The opponent is there already");
    // An empty value makes AnswerFromOverrides return false, and OpenSession sends its request
    // again.
    addCommand(
        "livepvp-invites-from-server", [&] { overrides.Invites = {}; }, "Invitations go to the server again");
    // This replaces the answers to status requests. Statuses that real players send still arrive
    // through the Session channel.
    addCommand(
        "livepvp-opponent-status-online", [&] { overrides.OpponentStatus = LivePVPStatus::AVAILABLE; },
        "Everybody says that he is there");
    addCommand(
        "livepvp-opponent-status-offline", [&] { overrides.OpponentStatus = LivePVPStatus::OFFLINE; },
        "Everybody says that he is not");
    addCommand(
        "livepvp-opponent-status-from-server", [&] { overrides.OpponentStatus = {}; },
        "Everybody answers for himself again");
    // The player must already share a game with this user on the device, otherwise the search ends
    // without a result.
    addCommand(
        "livepvp-match-me-set-opponent", [&](int userId) { overrides.MatchMeOpponent = userId; },
        "The search finds the game with this player");
    addCommand(
        "livepvp-match-me-from-server", [&] { overrides.MatchMeOpponent = {}; }, "The server searches again");
    addCommand(
        "livepvp-place-tiles",
        [&](Text tiles, Text highlighted) {
            // The board is needed for its width, without which places can't be turned into square
            // numbers.
            auto* board = live.Session.Board();
            if (!board) return Log::Warn("This command only can be used in game");
            LivePVPTilesDto message;
            message.GameId = live.Model.GameId;
            message.TilesIndexes = ParseSquares(tiles, board->BoardModel()->Squares);
            message.HighlightIndexes = ParseSquares(highlighted, board->BoardModel()->Squares);
            message.UpdateTime = Clock::Instance()->ServerTime();
            live.Session.OnTiles(OtherPlayer(), message);
        },
        "The opponent lays tiles: \"7,7;8,7\", and those of them that form a word");
    // Only Session is told, unlike with the real event, which also reaches the pending
    // invitations.
    addCommand(
        "livepvp-opponent-leave-session", [&] { live.Session.OnClosed(live.Model.SessionId); },
        "The opponent leaves the live match");
    addCommand(
        "livepvp-invite-answer-accepted",
        [&] { live.Session.OnInviteAnswer(OtherPlayer(), live.Model.GameId, /*isAccepted=*/true); },
        "The opponent accepts");
    addCommand(
        "livepvp-invite-answer-declined",
        [&] { live.Session.OnInviteAnswer(OtherPlayer(), live.Model.GameId, /*isAccepted=*/false); },
        "The opponent declines");

    // The game and the opponent of the simulated invitations.
    struct SimulatedInviter {
        Text gameId;
        int userId = 0;
    };
    // Three commands share this object and run long after this function has returned, so each
    // holds a reference to it.
    auto inviter = std::make_shared<SimulatedInviter>();
    auto receiveInvite = [&live, inviter](bool isRematch) {
        if (inviter->gameId.Empty()) {
            return Log::Warn("Please set first the data using livepvp-set-invite-opponent-from-current-game");
        }
        auto dto = Make<LivePVPInviteDto>();
        dto->InformedBy = inviter->userId;
        dto->GameId = Guid::Parse(inviter->gameId).value_or(Guid());
        // Each run gets a new session. If the last invitation from the same player to the same
        // game is still pending, it is renewed instead of added again.
        dto->SessionId = Guid::New();
        // LiveInvites::Show treats this as a rematch only while the named game is still the
        // current one.
        if (isRematch) dto->RematchGameId = Guid::Parse(live.Session.GameId()).value_or(Guid());
        dto->ExpirationTime =
            Clock::Instance()->ServerTime().AddSeconds(Settings::LivePvpInviteWaitingTimeSeconds());
        // From here on the invitation is handled like a real one. The game is requested from the
        // server too, so it has to exist there.
        live.Invites.OnReceived(dto);
    };
    addCommand(
        "livepvp-set-invite-opponent-from-current-game",
        [&live, inviter] {
            if (!live.Session.Board()) return Log::Warn("This command only can be used in game");
            *inviter = {live.Model.GameId, OtherPlayer()};
        },
        "The two commands after this one invite to the game that is open now");
    addCommand(
        "livepvp-receive-invite", [receiveInvite] { receiveInvite(/*isRematch=*/false); },
        "Its opponent invites");
    addCommand(
        "livepvp-receive-rematch", [receiveInvite] { receiveInvite(/*isRematch=*/true); },
        "The same, as a rematch of the game that is open then");
    return commands;
}

}
