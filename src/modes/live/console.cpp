// Console commands for developers, which simulate the opponent and the server of a live match.
#include "base/strings.h"
#include "framework/mvvm/game_console.h"
#include "match/core/board_model.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

static int OtherPlayer() {
    auto ids = Service<ILexaroGameService>()->OpponentsIds();
    return ids.empty() ? 0 : ids[0];
}

// Parses places such as "7,7;8,7" into the numbers of their squares.
static std::vector<int> ParseSquares(const Text& places, const BoardSquares& squares) {
    std::vector<int> found;
    for (auto& place : Split(places, ";", /*skipEmpty=*/true)) {
        const auto parts = Split(place, ",");
        const auto x = ParseNumber<int>(parts[0]);
        const auto y = parts.size() == 2 ? ParseNumber<int>(parts[1]) : std::nullopt;
        if (x && y) found.push_back(*x + *y * squares.Width);
    }
    return found;
}

Connections AddLiveCommands(LiveMatches& live) {
    Connections commands;
    auto add = [&](const char* name, auto run, const char* help) {
        commands += GameConsole::AddCallback(name, std::move(run), help);
    };
    auto& overrides = live.Connection.Overrides;
    add(
        "livepvp-invites-open", [&] { overrides.Invites = LivePVPSessionStatus::Open; },
        "Invitations to play live go nowhere");
    add(
        "livepvp-invites-join", [&] { overrides.Invites = LivePVPSessionStatus::AlreadyOpen; },
        "The opponent is there already");
    add("livepvp-invites-from-server", [&] { overrides.Invites = {}; }, "Invitations go to the server again");
    add(
        "livepvp-opponent-status-online", [&] { overrides.OpponentStatus = LivePVPStatus::AVAILABLE; },
        "Everybody says that he is there");
    add(
        "livepvp-opponent-status-offline", [&] { overrides.OpponentStatus = LivePVPStatus::OFFLINE; },
        "Everybody says that he is not");
    add(
        "livepvp-opponent-status-from-server", [&] { overrides.OpponentStatus = {}; },
        "Everybody answers for himself again");
    add(
        "livepvp-match-me-set-opponent", [&](int userId) { overrides.MatchMeOpponent = userId; },
        "The search finds the game with this player");
    add("livepvp-match-me-from-server", [&] { overrides.MatchMeOpponent = {}; }, "The server searches again");
    add(
        "livepvp-place-tiles",
        [&](Text tiles, Text highlighted) {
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
    add(
        "livepvp-opponent-leave-session", [&] { live.Session.OnClosed(live.Model.SessionId); },
        "The opponent leaves the live match");
    add(
        "livepvp-invite-answer-accepted",
        [&] { live.Session.OnInviteAnswer(OtherPlayer(), live.Model.GameId, /*isAccepted=*/true); },
        "The opponent accepts");
    add(
        "livepvp-invite-answer-declined",
        [&] { live.Session.OnInviteAnswer(OtherPlayer(), live.Model.GameId, /*isAccepted=*/false); },
        "The opponent declines");

    // The game and the opponent of the simulated invitations.
    struct Source {
        Text gameId;
        int userId = 0;
    };
    auto source = std::make_shared<Source>();
    auto invite = [&live, source](bool isRematch) {
        if (source->gameId.Empty()) {
            return Log::Warn("Please set first the data using livepvp-set-invite-opponent-from-current-game");
        }
        auto received = Make<LivePVPInviteDto>();
        received->InformedBy = source->userId;
        received->GameId = Guid::Parse(source->gameId).value_or(Guid());
        received->SessionId = Guid::New();
        if (isRematch) received->RematchGameId = Guid::Parse(live.Session.GameId()).value_or(Guid());
        received->ExpirationTime =
            Clock::Instance()->ServerTime().AddSeconds(Settings::LivePvpInviteWaitingTimeSeconds());
        live.Invites.OnReceived(received);
    };
    add(
        "livepvp-set-invite-opponent-from-current-game",
        [&live, source] {
            if (!live.Session.Board()) return Log::Warn("This command only can be used in game");
            *source = {live.Model.GameId, OtherPlayer()};
        },
        "The two commands after this one invite to the game that is open now");
    add("livepvp-receive-invite", [invite] { invite(/*isRematch=*/false); }, "Its opponent invites");
    add(
        "livepvp-receive-rematch", [invite] { invite(/*isRematch=*/true); },
        "The same, as a rematch of the game that is open then");
    return commands;
}

}
