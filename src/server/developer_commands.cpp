// Commands with which developers change their account from the client's console. The setting
// "developer-commands-enabled" has to allow them.
#include "app/startup/api/records/settings.h"
#include "base/numbers.h"
#include "base/unicode.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/api/records/banned_event.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/content.h"
#include "server/economy/commodities.h"
#include "server/core/router.h"
#include "server/economy/metagame.h"
#include "server/economy/trade.h"
#include "server/games/game_store.h"
#include "server/modes/daily_puzzle.h"
#include "server/social/tournaments.h"
#include "devtools/api/records/command_routes.h"

namespace Lexaro::Server {

namespace {

using Words = std::vector<Text>;

// Returns a null text if there are too few words, so commands can leave out their last words.
// Words count from 0 after the command's name: of [give stars 500], word 0 is "stars" and word 1
// is "500".
Text WordAt(const Words& words, size_t index) {
    return index < words.size() ? words[index] : nullptr;
}
// Falls back both when the word is missing and when it isn't a number, so callers can't tell these
// cases apart. [give stars] and [give stars many] both give the quantity 1.
int NumberAt(const Words& words, size_t index, int fallback) {
    return ParseNumber<int>(WordAt(words, index).OrIfEmpty("").View()).value_or(fallback);
}

// The console passes words in lower case.
Text FindCommodityKey(const Text& word) {
    for (auto& [key, commodity] : commodities->AllCommodities) {
        if (ToLower(key) == ToLower(word)) return key;
    }
    for (auto& commodity : CosmeticCommodities()) {
        if (ToLower(commodity->Key) == ToLower(word)) return commodity->Key;
    }
    return nullptr;
}

Text GiveCommodity(Call& call, const Words& words) {
    const Text key = FindCommodityKey(WordAt(words, 0).OrIfEmpty(""));
    const int quantity = NumberAt(words, 1, 1);
    // A null text makes RunCommand answer with ParameterValidationFailed. [give stars 0] ends
    // here, before anything is given.
    if (key.Empty() || quantity < 1) return nullptr;
    Trade(call).Give(key, quantity);
    return Concat(quantity, ' ', key);
}

Text LeaveAllGames(Call& call, const Words&) {
    const GameStore games(call.database);
    // The map stays empty: no version counts as known, so no game is left out for being unchanged.
    OrderedMap<Text, int> knownVersions;
    const auto openGames = games.FindChanged(call.userId, knownVersions);
    for (auto& game : openGames) games.Leave(game->GameId, call.userId);
    // The number is that of the games found. With none, the answer is "0 games left", which isn't
    // empty and so counts as success.
    return Concat(openGames.size(), " games left");
}

Text BeginPuzzle(Call& call, const Words& words) {
    const auto locale = ParseEnum<GameLocale>(WordAt(words, 1).OrIfEmpty(""), true);
    // The day is passed on as an optional number, so a missing day differs from day 0. A missing
    // or unreadable language becomes Unknown.
    RestartPuzzle(
        call, ParseNumber<int>(WordAt(words, 0).OrIfEmpty("").View()), locale.value_or(GameLocale::Unknown));
    return "The day's puzzle begins anew";
}

Text GivePuzzlePieces(Call& call, const Words& words) {
    const int pieces = NumberAt(words, 0, 0);
    GrantPuzzlePieces(call, pieces);
    return Concat(pieces, " pieces");
}

Text SendTestEvent(Call& call, const Words& words) {
    ServerTestEvent event;
    event.Number = NumberAt(words, 0, 0);
    event.String = WordAt(words, 1);
    call.push.Send(call.userId, event);
    return "Sent";
}

// Tells the player about a ban, but doesn't ban the player.
Text SendBanEvent(Call& call, const Words& words) {
    BannedEvent ban;
    ban.BanType = UnauthorizedRequestType::UserIsBanned;
    // [test-ban 60] sets the end to the server's time plus 60 seconds. With 0 or no number,
    // BannedUntilUtc stays unset, which stands for a ban for good.
    if (const int seconds = NumberAt(words, 0, 0); seconds > 0) {
        ban.BannedUntilUtc = Clock::Instance()->ServerTime().AddSeconds(seconds);
    }
    call.push.Send(call.userId, ban);
    return "Sent";
}

// ---- Games with several players ----
// The console replaces the word gameid by the id of the game on the screen.

// Lets a player act in a game, as if the request came from the player's client. Returns
// whether the action has succeeded.
bool ActAsPlayer(Call& call, const Text& gameId, int userId,
    const std::function<void(HxGameProgressManager&)>& applyAction) {
    const auto game = GameStore(call.database).Find(gameId);
    // A finished game takes no more actions. The false keeps EjectPlayers from counting a player
    // whose game has ended in the meantime.
    if (game->IsGameOver()) return false;
    // These rules work on the game loaded here, to produce the request that a client would send.
    // Nothing in this function stores the game; the request goes to the route for turns below.
    HxGameProgressManager rules(game);
    rules.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    applyAction(rules);
    const Bytes body = Pack(*rules.GetProcessRequest());
    // A copy, since EjectPlayers calls this in a loop and compares players with call.userId:
    // changing the caller's own Call would make the wrong players leave.
    Call playersCall = call;
    playersCall.userId = userId;
    playersCall.body = body;
    const auto answer =
        call.router.RunRoute(HttpMethod::Post, Api::TakeTurn(nullptr, gameId).Endpoint, playersCall);
    return answer && answer->IsSuccess;
}

Text PassTurn(Call& call, const Words& words) {
    const auto game = GameStore(call.database).Find(WordAt(words, 0), call.userId);
    // 0 if the game isn't found. The test of userId below then skips ActAsPlayer, which needs a
    // game that exists.
    const int userId = game ? game->CurrentPlayerId : 0;
    auto pass = Make<PassTurnAction>();
    pass->UserId = userId;
    pass->TurnDate = Clock::Instance()->ServerTime();
    const bool hasPassed =
        userId && ActAsPlayer(call, game->GameId, userId, [&](auto& rules) { rules.ProcessAction(pass); });
    return hasPassed ? "Passed" : "";
}

// Ends the player's part in the game in the way that the kind of game demands.
void LeaveMatch(HxGameProgressManager& rules, int userId) {
    // Taken from the rules' own game, which ActAsPlayer has just loaded. When several players
    // leave in a row, the turn may have moved on since EjectPlayers read the game.
    const bool isOnTurn = rules.CurrentGame->CurrentPlayerId == userId;
    if (rules.CurrentGame->IsMultiplayer()) {
        const auto leave =
            isOnTurn ? Make<PlayerLeaveByResignAction>() : Make<PlayerLeaveByResignOutOfTurnAction>();
        leave->UserId = userId;
        leave->TurnDate = Clock::Instance()->ServerTime();
        rules.ProcessAction(leave);
    } else if (isOnTurn) {
        rules.Forfeit(userId);
    } else {
        rules.ForfeitOutOfTurn(userId);
    }
}

// Removes one player from the game or, if no player is named, all except the caller.
Text EjectPlayers(Call& call, const Words& words) {
    const GameStore games(call.database);
    const auto game = games.Find(WordAt(words, 0), call.userId);
    // This looks at the word and not at the number. A second word that isn't a number makes
    // chosenId 0 but leaves isForAll false, so a mistyped id doesn't eject everybody.
    const bool isForAll = WordAt(words, 1).Empty();
    const int chosenId = NumberAt(words, 1, 0);
    int leaverCount = 0;
    // If the game isn't found, the list is empty, leaverCount stays 0 and the command fails.
    for (int userId : game ? games.PlayersOf(game->GameId) : std::vector<int>()) {
        const bool isMeant = isForAll ? userId != call.userId : userId == chosenId;
        if (!isMeant) continue;
        const bool hasLeft =
            ActAsPlayer(call, game->GameId, userId, [&](auto& rules) { LeaveMatch(rules, userId); });
        // Counts those who have really left. If a game of four ends once two others have left, the
        // third attempt returns false, and the answer says 2.
        if (hasLeft) ++leaverCount;
    }
    return leaverCount ? Concat(leaverCount, " players have left") : Text();
}

Text ResignGame(Call& call, const Words& words) {
    // Naming the caller as the second word makes EjectPlayers pick just this player. Without it,
    // everybody else would leave.
    return EjectPlayers(call, {WordAt(words, 0), Concat(call.userId)});
}

// ---- Tournaments ----
// The console replaces the words roomid and tournamentid by the ids of those on the screen.

Text OpenTournament(Call& call, const Words& words) {
    return OpenTestTournament(call, WordAt(words, 1), NumberAt(words, 0, 0));
}
Text SeatPlayers(Call& call, const Words& words) {
    return FillTournament(call, WordAt(words, 0), NumberAt(words, 1, 0));
}
Text EndMatches(Call& call, const Words& words) {
    return EndTournamentMatches(call, WordAt(words, 0), /*evenLaterOnes=*/false);
}

Text EndTournament(Call& call, const Words& words) {
    // Tested first, so that a tournament to be called off isn't filled with players.
    if (WordAt(words, 1) == "cancel") return CancelTournament(call, WordAt(words, 0));
    constexpr int maxPlayers = 64;
    // Seats are taken before the matches are ended. The text that this returns is dropped; the
    // console gets the answer of EndTournamentMatches.
    FillTournament(call, WordAt(words, 0), maxPlayers);
    return EndTournamentMatches(call, WordAt(words, 0), /*evenLaterOnes=*/true);
}

// Replaces the results of last week by those of this week, for all players. So the weekly
// leaderboards begin at zero.
Text StartLeaderboardWeek(Call& call, const Words&) {
    // The last day number divisible by 7, up to today. On day 1000 that is 994, so this week is
    // 994 to 1000 and last week 987 to 993.
    const int monday = DayNumber() - DayNumber() % 7;
    // Last week goes first, because the update puts this week's rows on the same days. In the
    // other order, this would delete the rows just moved.
    call.database.Run(
        "DELETE FROM tallies WHERE key IN ('Words.TotalScore', 'Wins') AND day < ? AND day >= ?",
        {monday, monday - 7});
    // With monday at 994, a row of day 996 moves to day 989.
    call.database.Run(
        "UPDATE tallies SET day = day - 7 WHERE key IN ('Words.TotalScore', 'Wins') AND day >= ?", {monday});
    return "A new week";
}
Text ClearLeaderboards(Call& call, const Words&) {
    // There is no condition on the day or the user: past weeks go as well, and for all players.
    call.database.Run("DELETE FROM tallies WHERE key IN ('Words.TotalScore', 'Wins')");
    return "Nobody has won anything";
}

// `run` returns the answer for the console, or an empty text if the words don't fit.
struct Command {
    const char *key, *description;
    Text (*run)(Call& call, const Words& words);
};
// One function can serve several keys, but it doesn't learn which one was used. The words alone
// decide what EjectPlayers does, so multiplayer-eject-player without an id acts like
// multiplayer-eject-all-players.
constexpr Command AllCommands[] = {
    {"give", "[give stars 500] adds to what the player owns; [give level 7] what he lacks for that level",
        GiveCommodity},
    {"nukeallgames", "The player leaves all of his games", LeaveAllGames},
    {"multiplayer-pass-turn", "[multiplayer-pass-turn gameid] whoever is on turn passes", PassTurn},
    {"multiplayer-eject-player", "[multiplayer-eject-player gameid 100000001] that player leaves",
        EjectPlayers},
    {"multiplayer-eject-all-players", "[multiplayer-eject-all-players gameid] the others leave",
        EjectPlayers},
    {"multiplayer-end-game-win", "[multiplayer-end-game-win gameid] the others give up", EjectPlayers},
    {"multiplayer-end-game-lose", "[multiplayer-end-game-lose gameid] the player gives up", ResignGame},
    {"social-leaderboards-rollover", "the current week is now the previous week, and a new one begins",
        StartLeaderboardWeek},
    {"social-leaderboards-empty", "erases all that the weekly leaderboards count", ClearLeaderboards},
    {"tournament-open", "[tournament-open 8 roomid] that room has another tournament for so many players",
        OpenTournament},
    {"tournament-register-players",
        "[tournament-register-players tournamentid 3] so many computer players take seats", SeatPlayers},
    {"tournament-match-complete",
        "[tournament-match-complete tournamentid] the matches that computer players have begun end",
        EndMatches},
    {"tournament-complete",
        "[tournament-complete tournamentid] all seats are taken, and all matches end that no person plays; with the word cancel it is called off",
        EndTournament},
    {"test-server-event",
        "[test-server-event 7 word] the server pushes an event with both, which the log shows",
        SendTestEvent},
    {"test-ban", "[test-ban 60] the player reads that he is shut out for so many seconds, or for good",
        SendBanEvent},
    {"puzzle-start", "[puzzle-start day language] today's puzzle begins anew, as on that day", BeginPuzzle},
    {"puzzle-grant-puzzle-pieces", "[puzzle-grant-puzzle-pieces 5] adds to this month's pieces",
        GivePuzzlePieces},
};

bool AreCommandsAllowed() {
    return Settings::DeveloperCommandsEnabled();
}

Ref<Response> ListCommands(Call&) {
    auto list = Make<CommandInfoList>();
    // Where commands aren't allowed, the client gets an empty list and no error, unlike in
    // RunCommand.
    if (!AreCommandsAllowed()) return Response::Success<CommandInfoList>(list);
    for (auto& command : AllCommands) {
        auto& info = *list->Commands.emplace_back(Make<CommandInfo>());
        info.Key = command.key;
        info.Description = command.description;
    }
    return Response::Success<CommandInfoList>(list);
}

Ref<Response> RunCommand(Call& call) {
    if (!AreCommandsAllowed()) return Response::Failure(Errors::General::Unauthorized);
    const auto request = call.Body<CommandEvent>();
    const auto* command =
        std::ranges::find(AllCommands, request->Key, [](auto& entry) { return Text(entry.key); });
    if (command == std::end(AllCommands)) return Response::Failure(Errors::General::EntityNotFound);
    auto answer = Make<CommandResponse>();
    answer->Message = command->run(call, request->Arguments);
    // An empty text is the one sign of failure that a command can return, so a successful one has
    // to say something.
    if (answer->Message.Empty()) return Response::Failure(Errors::General::ParameterValidationFailed);
    return Response::Success<CommandResponse>(answer);
}

}

Routes DeveloperCommandRoutes() {
    return {{Api::ListCommands, ListCommands}, {Api::RunCommand, RunCommand}};
}

}
