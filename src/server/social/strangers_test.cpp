// Tests how players find each other: suggestions, the match of the day, searches, and lists of friends.
#include <gtest/gtest.h>

#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/testing.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;

TEST(Strangers, AreSuggestedThroughFriendsIfTheLanguageFits) {
    TestServer server;
    server.Set("clock=2024-01-31T08:00:00Z");
    Client alma(server);
    Client friendOfBoth(server);
    Client stranger(server);
    const int almaId = alma.Register("Alma")->Id;
    const int friendId = friendOfBoth.Register("Benno")->Id;
    const int strangerId = stranger.Register("Carla")->Id;
    alma.Failure(HttpMethod::Post, Concat("me/favorites/", friendId));
    friendOfBoth.Failure(HttpMethod::Post, Concat("me/favorites/", strangerId));
    stranger.Failure(HttpMethod::Post, "users/setDevice");  // marks the player as online

    // Some hours later, many other players are online.
    server.Set("clock=2024-01-31T14:00:00Z");
    for (int others = 0; others < 60; ++others) {
        Client other(server);
        other.Register();
        other.Failure(HttpMethod::Post, "users/setDevice");
    }

    SuggestedPlayersRequest wish;
    auto isSuggested = [&] {
        const auto suggested =
            alma.Post<SuggestedUsersResponse>("me/suggested_players", wish)->SuggestedUsers;
        const auto people =
            std::ranges::count_if(suggested, [&](auto& player) { return player->UserId >= almaId; });
        EXPECT_LT(people, 60);
        return std::ranges::count(suggested, strangerId, [](auto& player) { return player->UserId; }) == 1;
    };
    EXPECT_TRUE(isSuggested());
    wish.Language = GameLocale::French;
    EXPECT_TRUE(isSuggested());
    wish.Language = GameLocale::German;
    EXPECT_FALSE(isSuggested());

    // The stranger is the opponent of the day, and stays so after going offline.
    const int64_t day = DateTime(2024, 1, 31).Ticks() / TimeSpan::PerDay;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)", {almaId, day, strangerId});
    FriendsModuleRequest list;
    list.Filter = FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY;
    list.Take = 1;
    const auto match = alma.Post<FriendsModuleResponse>("me/friends", list)->Friends.at(0);
    EXPECT_EQ(match->Reason, MatchReason::MATCH_OF_THE_DAY);
    EXPECT_EQ(match->User->UserId, strangerId);
}

TEST(Strangers, NewMatchesAreRefusedIfTheOpponentsListIsFull) {
    TestServer server;
    Client alma(server);
    Client benno(server);
    Client carla(server);
    const int almaId = alma.Register("Alma")->Id;
    const int bennoId = benno.Register("Benno")->Id;
    // Alma has looked at the results of all these matches, Benno at none.
    SqliteFile file(server.Folder() / "server.db");
    for (int match = 0; match < 49; ++match) {
        for (int player : {almaId, bennoId}) {
            file.Run("INSERT INTO seats (user, game_id, done) VALUES (?, ?, ?)",
                {player, Concat("match-", match), player == almaId});
        }
    }
    auto begin = [&](int opponent) {
        LexaroGameCreateRequest game;
        game.SetOpponentUserId(opponent);
        return alma.Failure(HttpMethod::Post, "hxgame", Pack(game));
    };
    EXPECT_FALSE(begin(bennoId));
    EXPECT_TRUE(Errors::General::TooManyRequests.Is(begin(bennoId)))
        << "Benno's list is full, although Alma's isn't";
    EXPECT_FALSE(begin(carla.Register("Carla")->Id));
}

TEST(Strangers, ANewLevelIsShownBeforeItsPrizesAreClaimed) {
    TestServer server;
    server.Set("setting=inventory-adjust-may-credit:true");
    Client alma(server);
    Client benno(server);
    alma.Register("Alma");
    PlayerListRequest who;
    who.UserIds = {benno.Register("Benno")->Id};

    // Benno has enough stars for level 3, but hasn't claimed its prizes.
    CommodityCreditRequest stars;
    stars.CommodityKey = "Stars";
    stars.Quantity = 400;
    ASSERT_FALSE(benno.Failure(HttpMethod::Post, "inventory/adjust", Pack(stars)));

    EXPECT_EQ(alma.Post<PlayerListResponse>("player/list", who)->Players.at(0)->Level, 3);
    EXPECT_EQ(alma.Get<ProfileResponse>(Concat("profile/get/", who.UserIds[0]))->Profile->Level, 3);
}

TEST(Strangers, DoNotSeemOnlineAfterTheClockWasAhead) {
    TestServer server;
    Client alma(server);
    Client benno(server);
    PlayerListRequest who;
    who.UserIds = {benno.Register("Benno")->Id};

    server.Set("clock=2027-06-01T12:00:00Z");
    benno.Failure(HttpMethod::Post, "users/setDevice");
    server.Set("clock=2026-12-29T12:00:00Z");
    alma.Register("Alma");

    server.Set("clock=2026-12-29T17:00:00Z");
    EXPECT_LT(alma.Post<PlayerListResponse>("player/list", who)->Players.at(0)->LastSeen,
        DateTime(2026, 12, 29, 13));
}

TEST(Strangers, AreFoundByAnyPartOfTheirCurrentName) {
    TestServer server;
    Client alma(server);
    Client other(server);
    alma.Register("Alma");
    const int otherId = other.Register("Анна Бецольд")->Id;
    auto isFound = [&](std::string_view part) {
        PlayerSearchRequest search;
        search.Query = part;
        return std::ranges::count(alma.Post<PlayerListResponse>("player/search", search)->Players, otherId,
                   [](auto& player) { return player->UserId; }) == 1;
    };
    for (auto* part : {"ецо", "БЕЦ", "бецольд", " а б ", "на", "ц"}) EXPECT_TRUE(isFound(part)) << part;
    using namespace std::string_view_literals;
    for (auto part :
        {"ецоп"sv, "анн* OR ецо"sv, "\"ецо\""sv, "\"\"\""sv, "анн\0"sv, "\xd0\xd0\xd0"sv, "name:анна"sv}) {
        EXPECT_FALSE(isFound(part)) << part;
    }

    UserUpdateRequest change;
    change.DisplayName = "Hannelore";
    ASSERT_FALSE(other.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    for (bool hasRestarted : {false, true}) {
        EXPECT_TRUE(isFound("nelo")) << hasRestarted;
        EXPECT_FALSE(isFound("ецо")) << hasRestarted;
        server.Restart();
    }
}

TEST(Strangers, FriendListsAreSortedAcrossAllPages) {
    TestServer server;
    Client alma(server);
    const int almaId = alma.Register("Alma")->Id;
    std::map<std::string, std::unique_ptr<Client>> friends;
    for (auto* name : {"Zora", "benno", "Clara", "Dora", "Emil", "Frida"}) {
        auto& client = friends[name];
        client = std::make_unique<Client>(server);
        alma.Failure(HttpMethod::Post, Concat("me/favorites/", client->Register(name)->Id));
    }
    PrivacyRequest shy;
    shy.HideFromSurfacedMatchs = true;
    friends["Clara"]->Failure(HttpMethod::Put, "me/privacy", Pack(shy));
    BlockListRequest block;
    block.BuddyId = almaId;
    friends["Dora"]->Failure(HttpMethod::Post, "me/blocklist", Pack(block));

    // Frida's account was damaged before this version of the server could add the columns that lists need.
    SqliteFile(server.Folder() / "server.db")
        .Run(
            "UPDATE accounts SET profile = x'FF', brief = x'FF', hides = NULL, created = NULL, average = NULL WHERE name = 'frida'");

    FriendsModuleRequest list;
    list.Filter = FriendFilters::FAVORITES;
    list.Order = FriendSortOrder::ALPHABETICALLY;
    list.Take = 2;
    std::vector<Text> names;
    for (; list.Skip < 5; list.Skip += 2) {
        const auto page = alma.Post<FriendsModuleResponse>("me/friends", list);
        EXPECT_EQ(page->Total, 4) << "Dora has blocked Alma";
        for (auto& user : page->Friends) {
            names.push_back(user->User->DisplayName);
            EXPECT_EQ(user->User->Level, 1)
                << "The whole profile is needed, not only what lists are sorted by";
            EXPECT_EQ(user->Reason, MatchReason::FRIEND_RECENTLY_JOINED);
        }
    }
    EXPECT_EQ(names, (std::vector<Text>{"benno", "Clara", "Emil", "Zora"}));
}

TEST(Strangers, FriendsWhoComeBackAreAnnouncedUnlessTheyHide) {
    TestServer server;
    server.Set("clock=2027-03-01T12:00:00Z");
    Client alma(server);
    Client benno(server);
    Client clara(server);
    alma.Register("Alma");
    for (auto* other : {&benno, &clara}) {
        alma.Failure(HttpMethod::Post,
            Concat("me/favorites/", other->Register(other == &benno ? "Benno" : "Clara")->Id));
    }
    PrivacyRequest hidden;
    hidden.OnlineStatus = OnlineStatus::Offline;
    benno.Failure(HttpMethod::Put, "me/privacy", Pack(hidden));
    server.Set("clock=2027-03-09T12:00:00Z");
    for (auto* other : {&benno, &clara}) other->Failure(HttpMethod::Post, "users/setDevice");

    FriendsModuleRequest list;
    list.Filter = FriendFilters::FAVORITES;
    list.Traits = FriendTraits::NEW_AND_RETURNED_FRIENDS;
    list.Take = 5;
    const auto back = alma.Post<FriendsModuleResponse>("me/friends", list);
    ASSERT_EQ(back->Friends.size(), 1u);
    EXPECT_EQ(back->Friends[0]->User->DisplayName, "Clara");
    EXPECT_EQ(back->Friends[0]->Reason, MatchReason::FRIEND_IS_BACK);
    ASSERT_TRUE(back->ReengagedFriend);
    EXPECT_EQ(back->ReengagedFriend->User->DisplayName, "Clara");
}
