/*
 * Plays matches over HTTP with moves that a bot helper suggests, and fills a database directly
 * with SQL. The bulk data is copied from what one user already has, so that user needs a profile
 * and at least one match first, for example from PlayMatch. AddNeighbours creates the other
 * accounts and returns the first new id, which AddFriends and AddTwoYears then take as the start
 * of the range to choose from. AddNeighbours and AddTwoYears each work in one transaction, so a
 * failure halfway leaves nothing behind.
 */
#include "server/core/match_testing.h"

#include <iostream>

#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/social/inbox.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server::Testing {

ProcessEventsRequest BestTurn(const GameDetailDto& game) {
    auto play = Make<PlayTilesAction>();
    // No tiles means that the helper found no word to lay, and the turn becomes a pass.
    play->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(game);
    ProcessEventsRequest turn;
    turn.Actions = {play->Tiles.empty() ? Ref<ActionBase>(Make<PassTurnAction>()) : play};
    turn.Actions[0]->UserId = game.CurrentPlayerId;
    turn.Actions[0]->Id = Guid::New().ToString();
    return turn;
}

Client::PreparedRequest BestTurn(const Player& player, const GameDetailDto& game) {
    return player.Build(HttpMethod::Post, "hxgame/" + game.GameId.Str(), Pack(BestTurn(game)));
}

void PlayMatch(const Player& one, const Player& other, int turns) {
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.SetOpponentUserId(other.userId);
    auto game = one.Post<GameDetailDto>("hxgame", request);
    // Each reply holds the match after the turn, and the next player and move are chosen from that
    // state.
    for (; turns > 0 && !game->IsGameOver(); --turns) {
        auto& player = game->CurrentPlayerId == one.userId ? one : other;
        game = Client::Read<GameDetailDto>(BestTurn(player, *game).Send())->Data;
    }
}

// The player's longest match. It is finished if the player has finished any, because it grows with each turn.
static Database::Row LongestMatch(Database& database, int userId) {
    // The length is that of the packed record in bytes. A user without matches makes at(0) throw.
    return database
        .Run(
            "SELECT version, game, summary FROM games JOIN seats ON game_id = id WHERE user = ? ORDER BY length(game) DESC LIMIT 1",
            {userId})
        .at(0);
}

int AddNeighbours(Database& database, int userId, int players, int matches) {
    static constexpr int FriendsOfEach = 10;
    // New ids start above the highest existing one, so "id >= first" selects just the new accounts
    // in the statements below.
    const int first = database.Run("SELECT max(id) FROM accounts")[0][0].To<int>() + 1;
    Database::Transaction change(database);
    // One profile object serves for all new players: the id and names are overwritten before each
    // save, and the rest stays as the user has it.
    const auto profile = FindProfile(database, userId);
    for (int i = 0; i < players; ++i) {
        profile->UserId = first + i;
        profile->Name = profile->DisplayName = Concat("Neighbour ", i);
        database.Run(
            "INSERT INTO accounts (id, device) VALUES (?, ?)", {profile->UserId, Guid::New().ToString()});
        SaveProfile(database, *profile);
    }
    // Each text completes an INSERT, and `who` stands for the new player's id. The join gives
    // every new player a copy of each of the user's rows. Prize boxes get a random key each, and
    // the presence times are spread by id so that they differ.
    for (auto* rows : {"possessions SELECT who, key, count FROM possessions",
             "tallies SELECT who, key, day, count FROM tallies",
             "recent_plays (user, time, play, duel) SELECT who, time, play, duel FROM recent_plays",
             "prize_boxes SELECT hex(randomblob(16)), who, key, contents, granted, medals FROM prize_boxes",
             "accepted_terms SELECT who, version FROM accepted_terms",
             "presence SELECT who, seen - who % 1000 * 864000000000, returned, hidden FROM presence"}) {
        database.Run(Concat("INSERT INTO ", rows,
                         " JOIN (SELECT id AS who FROM accounts WHERE id >= ?) WHERE user = ?")
                         .c_str(),
            {first, userId});
    }
    // Each round picks one random id for every new player, from `first` to `first + players - 1`.
    // A pick that repeats an existing pair is ignored, so a player can end up with fewer than ten.
    for (int i = 0; i < FriendsOfEach; ++i) {
        database.Run(
            "INSERT OR IGNORE INTO favorites SELECT id, ?1 + abs(random()) % ?2 FROM accounts WHERE id >= ?1",
            {first, players});
    }
    // Each computer player becomes a favourite of every tenth new player. One with the id 11 gets
    // those whose ids end in 9.
    for (auto& computer : Opponents()) {
        database.Run(
            "INSERT INTO favorites SELECT id, ?1 FROM accounts WHERE id >= ?2 AND (id + ?1) % 10 = 0",
            {computer->UserId, first});
    }
    const auto match = LongestMatch(database, userId);
    for (int i = 0; i < matches; ++i) {
        const Text id = Guid::New().ToString();
        // The multiplier is a prime, so unless `players` is a multiple of it, everyone gets a turn
        // as `one` before anybody repeats. The distance to `other` grows by one after each such
        // round: with 1,000 players, match 1 pairs 919 with 920, and match 1,001 pairs 919 with
        // 921.
        const int one = i * 7919 % players;
        const int other = (one + 1 + i / players) % players;
        const bool isAgainstComputer = i % 3 == 0;
        // Matches 0, 3, 6 and so on go to the computer players, which take turns in the order of
        // their list.
        const int opponent =
            isAgainstComputer ? Opponents()[size_t(i / 3) % Opponents().size()]->UserId : first + other;
        // The stored record is copied unchanged and still names the original players. Only the
        // seats connect the copy with the new ones.
        database.Run("INSERT INTO games VALUES (?, ?, ?, ?)", {id, match[0], match[1], match[2]});
        database.Run("INSERT INTO seats (user, game_id, done) VALUES (?, ?, 1)", {first + one, id});
        // People have left the finished match. Computer players never do.
        database.Run(
            "INSERT INTO seats (user, game_id, done) VALUES (?, ?, ?)", {opponent, id, !isAgainstComputer});
    }
    change.Commit();
    return first;
}

// Adds fewer if there aren't enough accounts from `firstNeighbour` on.
void AddFriends(Database& database, int userId, int firstNeighbour, int friends) {
    database.Run("INSERT OR IGNORE INTO favorites SELECT ?, id FROM accounts WHERE id >= ? LIMIT ?",
        {userId, firstNeighbour, friends});
}

// There must be at least one account from `firstNeighbour` on, because the loops divide by their
// number.
void AddTwoYears(Database& database, int userId, int firstNeighbour) {
    static constexpr int Days = 700, Matches = 3000, Friends = 1000, Messages = 2000;
    Database::Transaction change(database);
    const int neighbours =
        database.Run("SELECT count(*) FROM accounts WHERE id >= ?", {firstNeighbour})[0][0].To<int>();
    const GameStore games(database);
    const auto match = Unpack<GameDetailDto>(LongestMatch(database, userId)[1].As<Bytes>());
    // Points into the loaded match, so that the loop below can put another neighbour into the same
    // record each time.
    const auto other =
        std::ranges::find_if(match->Players, [&](auto& player) { return player->UserId != userId; });
    for (int i = 0; i < Matches; ++i) {
        match->GameId = Guid::New().ToString();
        (*other)->UserId = firstNeighbour + i % neighbours;
        games.Save(*match);
        games.AddPlayers(*match);
        games.Close(match->GameId);
    }
    AddFriends(database, userId, firstNeighbour, Friends);
    // Repeats each tally of the user on each of the 700 days before it: one of day 1,000 also
    // appears on days 999 to 300. Tallies that exist already are kept.
    database.Run(
        "WITH days (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM days WHERE n < ?) "
        "INSERT OR IGNORE INTO tallies SELECT user, key, day - n, count FROM tallies, days WHERE user = ?",
        {Days, userId});
    for (int i = 0; i < Messages; ++i) {
        auto message = InboxEntry(Concat("friend-", i), "INBOX_NEW_FRIEND", "Message");
        message.ReferenceId = Concat(firstNeighbour + i % neighbours);
        PostToInbox(database, userId, message);
    }
    change.Commit();
}

// A variable that is set but doesn't begin with a number counts as 0, not as the fallback.
int NumberFromEnvironment(const char* name, int fallback) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : fallback;
}

std::mt19937_64 RandomFromEnvironment() {
    const int seed = NumberFromEnvironment("SEED", int(std::random_device()() % 1'000'000));
    // Flushed at once, so the seed is visible even if the test crashes later. Running again with
    // this SEED repeats the same random numbers.
    std::cout << "SEED=" << seed << std::endl;
    return std::mt19937_64{uint64_t(seed)};
}

}
