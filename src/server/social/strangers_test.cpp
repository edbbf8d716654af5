// Tests how players find each other: suggestions, the match of the day, searches, and lists of friends.
#include <gmock/gmock.h>

#include "base/files.h"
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

// Benno is the one reported and Alma the one who reports. The test reads the log file itself,
// because the report gives no answer that could be checked here.
TEST(Strangers, WhoAreReportedAreNamedInTheServersLog) {
    const TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    alma.Send(HttpMethod::Post, Concat("chat/report/", benno.userId));

    // Without a log file this yields an empty text, so the expectation below fails with a readable
    // message.
    const auto log = ReadFile(server.Folder() / "log/log.txt").value_or(Bytes());
    // The order in the pattern matters: the id and name of the reported player must come before
    // those of the reporter.
    EXPECT_THAT(std::string(AsChars(log)),
        testing::ContainsRegex(Concat(benno.userId, ".*Benno.*", alma.userId, ".*Alma")));
}

// Alma knows Carla only through Benno. The test checks that this link outweighs a crowd of players
// who were online more recently, and that the language can still rule Carla out.
TEST(Strangers, AreSuggestedThroughFriendsIfTheLanguageFits) {
    TestServer server;
    // The clock is fixed because the row that is inserted into match_days below must belong to the
    // server's current day.
    server.Set("clock=2024-01-31T08:00:00Z");
    const Player alma(server, "Alma");
    const Player friendOfBoth(server, "Benno");
    const Player stranger(server, "Carla");
    alma.Send(HttpMethod::Post, Concat("me/favorites/", friendOfBoth.userId));
    friendOfBoth.Send(HttpMethod::Post, Concat("me/favorites/", stranger.userId));
    stranger.Send(HttpMethod::Post, "users/setDevice");  // marks the player as online

    // Some hours later, many other players are online.
    static constexpr int Others = 60;
    server.Set("clock=2024-01-31T14:00:00Z");
    // These 60 players have no link to Alma, and were online six hours after Carla. If recent
    // activity alone counted, they would come before her.
    for (int i = 0; i < Others; ++i) Player(server).Send(HttpMethod::Post, "users/setDevice");

    SuggestedPlayersRequest request;
    // The lambda holds the request by reference, so each change of Language below applies to the
    // next call.
    auto isSuggested = [&] {
        const auto suggested =
            alma.Post<SuggestedUsersResponse>("me/suggested_players", request)->SuggestedUsers;
        // Alma's account is the first that is made here, so ids from hers upward belong to the
        // players of this test. Those with lower ids aren't counted.
        const auto people =
            std::ranges::count_if(suggested, [&](auto& player) { return player->UserId >= alma.userId; });
        // All 60 others are online, so a smaller count shows that the list is limited and doesn't
        // simply contain everybody.
        EXPECT_LT(people, Others);
        // Exactly one is expected, so a player who is listed twice fails the test as well.
        return std::ranges::count(suggested, stranger.userId, [](auto& player) { return player->UserId; }) ==
            1;
    };
    EXPECT_TRUE(isSuggested());
    request.Language = GameLocale::French;
    EXPECT_TRUE(isSuggested());
    request.Language = GameLocale::German;
    EXPECT_FALSE(isSuggested());

    // The stranger is the opponent of the day, and stays so after going offline.
    const int64_t day = DateTime(2024, 1, 31).Ticks() / TimeSpan::PerDay;
    // Writing the row directly fixes who the opponent of the day is, instead of leaving the choice
    // to the server. The day is a whole number: the ticks at midnight divided by the ticks of one
    // day.
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)",
            {alma.userId, day, stranger.userId});
    FriendsModuleRequest list;
    // Both kinds are asked for but just one entry is taken, so the match of the day must come
    // before the recommended players.
    list.Filter = FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY;
    list.Take = 1;
    const auto match = alma.Post<FriendsModuleResponse>("me/friends", list)->Friends.at(0);
    EXPECT_EQ(match->Reason, MatchReason::MATCH_OF_THE_DAY);
    EXPECT_EQ(match->User->UserId, stranger.userId);
}

// Matches count towards the limit until the player has looked at their result, and the opponent's
// list matters as well as the caller's.
TEST(Strangers, NewMatchesAreRefusedIfTheOpponentsListIsFull) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    // Alma has looked at the results of all these matches, Benno at none.
    SqliteFile database(server.Folder() / "server.db");
    // With 49 unseen matches, the first new one is Benno's 50th and is still allowed. The next one
    // is refused.
    for (int match = 0; match < 49; ++match) {
        for (auto* player : {&alma, &benno}) {
            // The last value is true for Alma and false for Benno. That is the only difference
            // between their lists.
            database.Run("INSERT INTO seats (user, game_id, done) VALUES (?, ?, ?)",
                {player->userId, Concat("match-", match), player == &alma});
        }
    }
    // This really begins a game when it succeeds, so the order of the calls below matters. The
    // result is empty, and counts as false, if there was no error.
    auto beginAndGetError = [&](const Player& opponent) {
        LexaroGameCreateRequest request;
        request.SetOpponentUserId(opponent.userId);
        return alma.Failure(HttpMethod::Post, "hxgame", Pack(request));
    };
    EXPECT_FALSE(beginAndGetError(benno));
    EXPECT_TRUE(Errors::General::TooManyRequests.Is(beginAndGetError(benno)))
        << "Benno's list is full, although Alma's isn't";
    // Alma can still begin a match with somebody whose list has room, so the refusal above was due
    // to Benno's list and not to hers.
    EXPECT_FALSE(beginAndGetError(Player(server, "Carla")));
}

TEST(Strangers, ANewLevelIsShownBeforeItsPrizesAreClaimed) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    // Benno sends no request after this, so no prize is claimed. The level that Alma sees must
    // follow from the stars alone.
    benno.Give("Stars", 400);  // enough for level 3

    PlayerListRequest list;
    list.UserIds = {benno.userId};
    // The list and the profile are separate requests, and both must show the same level.
    EXPECT_EQ(alma.Post<PlayerListResponse>("player/list", list)->Players.at(0)->Level, 3);
    EXPECT_EQ(alma.Get<ProfileResponse>(Concat("profile/get/", benno.userId))->Profile->Level, 3);
}

// Benno's last visit is saved with a date that lies in the future once the clock is set back. It
// must not make Benno look present from then on.
TEST(Strangers, DoNotSeemOnlineAfterTheClockWasAhead) {
    TestServer server;
    const Player benno(server, "Benno");
    server.Set("clock=2027-06-01T12:00:00Z");
    benno.Send(HttpMethod::Post, "users/setDevice");  // marks Benno as online
    server.Set("clock=2026-12-29T12:00:00Z");
    // Alma joins after the clock was set back, so only Benno has dates from the time when it was
    // ahead.
    const Player alma(server, "Alma");

    server.Set("clock=2026-12-29T17:00:00Z");
    PlayerListRequest list;
    list.UserIds = {benno.userId};
    // The limit is one hour after the clock was set back, and four hours before the present time
    // of 17:00. If the future date were merely cut to the present, the result would be 17:00 and
    // the test would fail.
    EXPECT_LT(alma.Post<PlayerListResponse>("player/list", list)->Players.at(0)->LastSeen,
        DateTime(2026, 12, 29, 13));
}

// The setting stretches the time for which players count as recently online to eight hours. The
// date that is shown for a hidden player must lie before that span, however long it is.
TEST(Strangers, WhoHideSeemOfflineHoweverLongOthersSeemOnline) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    server.Set("clock=2026-12-29T17:00:00Z");
    server.Set(R"(setting=friends-module-config:{"RecentlyOnlineMaxAgeHours":8})");
    PrivacyRequest privacy;
    privacy.OnlineStatus = OnlineStatus::Offline;
    // The privacy is set before the visit, so the visit at 17:00 is made by a player who hides
    // already.
    benno.Send(HttpMethod::Put, "me/privacy", Pack(privacy));
    benno.Send(HttpMethod::Post, "users/setDevice");  // marks Benno as online

    PlayerListRequest list;
    list.UserIds = {benno.userId};
    // At 17:00, eight hours back is 09:00. Any later date would still make Benno seem recently
    // online.
    EXPECT_LT(alma.Post<PlayerListResponse>("player/list", list)->Players.at(0)->LastSeen,
        DateTime(2026, 12, 29, 9));
}

// Covers parts from the middle of a word, other letter cases, and text that isn't Latin. It also
// checks that a changed name replaces the old one for searches.
TEST(Strangers, AreFoundByAnyPartOfTheirCurrentName) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player anna(server, "Анна Бецольд");
    auto isFound = [&](std::string_view part) {
        PlayerSearchRequest search;
        search.Query = part;
        const auto found = alma.Post<PlayerListResponse>("player/search", search)->Players;
        return std::ranges::count(found, anna.userId, [](auto& player) { return player->UserId; }) == 1;
    };
    // The part " а б " spans the end of the first name and the start of the second. The blanks
    // around it must not matter. A single letter is enough too.
    for (auto* part : {"ецо", "БЕЦ", "бецольд", " а б ", "на", "ц"}) EXPECT_TRUE(isFound(part)) << part;
    using namespace std::string_view_literals;
    // Stars, OR, quotes and "name:" have a meaning in full-text queries, but must be taken as
    // plain text here and find nobody. The others are a part with one letter too many, a zero
    // byte, and broken UTF-8. The string views keep the zero byte, at which a plain C string would
    // end.
    for (auto part :
        {"ецоп"sv, "анн* OR ецо"sv, "\"ецо\""sv, "\"\"\""sv, "анн\0"sv, "\xd0\xd0\xd0"sv, "name:анна"sv}) {
        EXPECT_FALSE(isFound(part)) << part;
    }

    UserUpdateRequest change;
    change.DisplayName = "Hannelore";
    // If the change of name were refused, the checks below would say nothing, so the test stops
    // here.
    ASSERT_FALSE(anna.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    // The first round checks the running server, and the second one what it finds after a restart.
    // The old name must not come back from the database.
    for (bool hasRestarted : {false, true}) {
        EXPECT_TRUE(isFound("nelo")) << hasRestarted;
        EXPECT_FALSE(isFound("ецо")) << hasRestarted;
        server.Restart();
    }
}

// Players who haven't accepted the terms are neither found nor suggested, unless the setting turns
// the terms off.
TEST(Strangers, AreFoundOnlyBeyondTheFirstScreen) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    // Searches and suggestions answer with different records, but both contain players of this
    // type, so one check serves both.
    auto isIn = [&](const std::vector<Ref<BasePlayer>>& players) {
        return std::ranges::count(players, benno.userId, [](auto& player) { return player->UserId; }) == 1;
    };
    auto isFound = [&] {
        PlayerSearchRequest search;
        search.Query = "Benno";
        return isIn(alma.Post<PlayerListResponse>("player/search", search)->Players);
    };
    auto isSuggested = [&] {
        const SuggestedPlayersRequest request;
        return isIn(alma.Post<SuggestedUsersResponse>("me/suggested_players", request)->SuggestedUsers);
    };
    EXPECT_TRUE(isFound());
    EXPECT_TRUE(isSuggested());

    // Removing this row puts Benno back to the state before accepting. The account itself stays as
    // it was, so the terms alone explain the difference.
    SqliteFile(server.Folder() / "server.db")
        .Run("DELETE FROM accepted_terms WHERE user = ?", {benno.userId});
    EXPECT_FALSE(isFound());
    EXPECT_FALSE(isSuggested());
    // Benno still hasn't accepted anything. With the feature off, that no longer matters.
    server.Set("setting=terms-of-service-feature-enabled:false");
    EXPECT_TRUE(isFound());
    EXPECT_TRUE(isSuggested());
}

TEST(Strangers, AreFoundByTheirNamesWithAccents) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player joseph(server, "Joseph");  // an older account than Jose's
    // The Player objects are gone after each round, but their accounts stay on the server. Only
    // their ids are needed here.
    for (auto* name : {"Jose", "Juergen", "Jurgen", "Oneill"}) {
        alma.Send(HttpMethod::Post, Concat("me/favorites/", Player(server, name).userId));
    }
    alma.Send(HttpMethod::Post, Concat("me/favorites/", joseph.userId));

    using Names = std::vector<Text>;
    // An umlaut matches both spellings, so "Jürgen" finds Jurgen and Juergen. The search puts Jose
    // before the older account Joseph, as the closer match, while the list of friends is
    // alphabetical: Juergen before Jurgen. Nobody named Séverine is made here, so she is one of
    // the server's own players and no friend of Alma. Text without usable letters must find
    // nobody, rather than everybody.
    const std::tuple<std::string_view, Names, Names> cases[] = {
        // what is typed, who is found among all players, and who in the list of friends
        {"José", {"Jose", "Joseph"}, {"Jose", "Joseph"}},
        {"Jürgen", {"Jurgen", "Juergen"}, {"Juergen", "Jurgen"}},
        {"o’neill", {"Oneill"}, {"Oneill"}},
        {"Séverine", {"Séverine"}, {}},
        {"😀", {}, {}},
        {"'", {}, {}},
        {"王", {}, {}},
        {"\"José\"", {}, {}},
    };
    for (auto& [typed, players, friends] : cases) {
        PlayerSearchRequest search;
        search.Query = typed;
        const auto result = alma.Post<PlayerListResponse>("player/search", search);
        Names found;
        for (auto& player : result->Players) found.push_back(player->DisplayName);
        EXPECT_EQ(found, players) << typed;

        FriendsModuleRequest list;
        list.Filter = FriendFilters::FAVORITES;
        list.Order = FriendSortOrder::ALPHABETICALLY;
        list.Take = 10;
        list.Search = typed;
        list.Locale = GameLocale::German;
        const auto answer = alma.Post<FriendsModuleResponse>("me/friends", list);
        // The answer repeats the text as it was typed, with its accents, and not in the form that
        // is used for comparing.
        EXPECT_EQ(answer->Search, typed);
        EXPECT_EQ(answer->Locale, list.Locale);
        // The vector still holds the names from the search above.
        found.clear();
        for (auto& user : answer->Friends) found.push_back(user->User->DisplayName);
        EXPECT_EQ(found, friends) << typed;
    }
}

// The invitation goes by name, not by id, because hiding affects whether a name can be looked up.
TEST(Strangers, CanInviteThoseWhoHideFromSearchesOnlyAsFriends) {
    TestServer server;
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    PrivacyRequest privacy;
    privacy.HideFromSurfacedMatchs = true;
    ASSERT_FALSE(benno.Failure(HttpMethod::Put, "me/privacy", Pack(privacy)));
    LexaroGameCreateRequest invitation;
    invitation.SetOpponentName("Benno");

    // The error is the one for an unknown name, so it doesn't reveal that Benno exists but hides.
    EXPECT_TRUE(
        Errors::Games::OpponentNameNotFound.Is(alma.Failure(HttpMethod::Post, "hxgame", Pack(invitation))));
    alma.Send(HttpMethod::Post, Concat("me/favorites/", benno.userId));
    // The same request works now. It is enough that Alma has added Benno; he does nothing himself.
    EXPECT_FALSE(alma.Failure(HttpMethod::Post, "hxgame", Pack(invitation)));
}

// Six friends are added in an order that isn't alphabetical, and then read in pages of two.
// Sorting just the entries of one page would give a wrong order.
TEST(Strangers, FriendListsAreSortedAcrossAllPages) {
    TestServer server;
    const Player alma(server, "Alma");
    std::map<std::string, Player> friends;
    // The small letter in "benno" is intended: compared byte by byte, this name would come after
    // "Zora".
    for (auto* name : {"Zora", "benno", "Clara", "Dora", "Emil", "Frida"}) {
        // References to elements of a map stay valid when others are added, and the map keeps the
        // players for the requests below.
        const auto& newFriend = friends.emplace(name, Player(server, name)).first->second;
        alma.Send(HttpMethod::Post, Concat("me/favorites/", newFriend.userId));
    }
    PrivacyRequest withoutSuggestions;
    withoutSuggestions.HideFromSurfacedMatchs = true;
    // Clara hides from suggestions only, so she must stay in the list of a friend.
    friends.at("Clara").Send(HttpMethod::Put, "me/privacy", Pack(withoutSuggestions));
    BlockListRequest block;
    block.BuddyId = alma.userId;
    friends.at("Dora").Send(HttpMethod::Post, "me/blocklist", Pack(block));

    // Frida's account was damaged before this version of the server could add the columns that lists need.
    SqliteFile(server.Folder() / "server.db")
        .Run(
            "UPDATE accounts SET profile = x'FF', brief = x'FF', hides = NULL, created = NULL, average = NULL WHERE name = 'frida'");

    FriendsModuleRequest list;
    list.Filter = FriendFilters::FAVORITES;
    list.Order = FriendSortOrder::ALPHABETICALLY;
    list.Take = 2;
    std::vector<Text> names;
    // Skip is 0, 2 and 4. The third page lies beyond the four friends and must be empty, but still
    // report the same total.
    for (; list.Skip < 5; list.Skip += 2) {
        const auto page = alma.Post<FriendsModuleResponse>("me/friends", list);
        // Of the six friends, Dora is missing because of the block, and Frida because her account
        // can't be read.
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

// Benno and Clara behave alike except that Benno hides, so nothing but the privacy can explain why
// Clara alone is announced.
TEST(Strangers, FriendsWhoComeBackAreAnnouncedUnlessTheyHide) {
    TestServer server;
    server.Set("clock=2027-03-01T12:00:00Z");
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    const Player clara(server, "Clara");
    for (auto* player : {&benno, &clara}) {
        alma.Send(HttpMethod::Post, Concat("me/favorites/", player->userId));
    }
    PrivacyRequest hidden;
    hidden.OnlineStatus = OnlineStatus::Offline;
    benno.Send(HttpMethod::Put, "me/privacy", Pack(hidden));

    // Both come back after eight days.
    server.Set("clock=2027-03-09T12:00:00Z");
    for (auto* player : {&benno, &clara}) player->Send(HttpMethod::Post, "users/setDevice");

    FriendsModuleRequest list;
    list.Filter = FriendFilters::FAVORITES;
    list.Traits = FriendTraits::NEW_AND_RETURNED_FRIENDS;
    list.Take = 5;
    const auto announced = alma.Post<FriendsModuleResponse>("me/friends", list);
    // The test must stop here if the list is empty, because the next lines read its first entry.
    ASSERT_EQ(announced->Friends.size(), 1u);
    EXPECT_EQ(announced->Friends[0]->User->DisplayName, "Clara");
    EXPECT_EQ(announced->Friends[0]->Reason, MatchReason::FRIEND_IS_BACK);
    // Clara is expected twice: in the list, and in this separate field, which must be set before
    // it is read.
    ASSERT_TRUE(announced->ReengagedFriend);
    EXPECT_EQ(announced->ReengagedFriend->User->DisplayName, "Clara");
}

// The guest's absence decides about the reward, and one return is rewarded once, even if the next
// link comes from somebody else.
TEST(Strangers, InvitationsRewardPlayersWhoComeBackOnce) {
    TestServer server;
    server.Set("clock=2027-03-01T12:00:00Z");
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    const Player clara(server, "Clara");
    // The inviter asks for a link, and the guest accepts with the code, which is the part of the
    // link after the last slash.
    auto followLinkOf = [](const Player& inviter, const Player& guest) {
        const Text link =
            inviter.Post<CreateSocialInviteLinkResponse>("social-invites/link", FriendsModuleRequest())->Url;
        const std::string code(link.View().substr(link.View().rfind('/') + 1));
        return guest.Post<FriendsModuleUser>("social-invites/accept/" + code, FriendsModuleRequest());
    };

    // Benno stays away for eight days. Clara plays all the time.
    for (auto* date : {"2027-03-04", "2027-03-07", "2027-03-09"}) {
        // Clara's visits are at most three days apart, while Benno is away from 1 to 9 March.
        server.Set(Concat("clock=", date, "T12:00:00Z"));
        clara.Send(HttpMethod::Post, "users/setDevice");
    }

    // The order matters: this call uses up the reward for Benno's return, so the next one, with
    // Clara's link, must give nothing.
    EXPECT_FALSE(followLinkOf(alma, benno)->Rewards.empty());
    EXPECT_TRUE(followLinkOf(clara, benno)->Rewards.empty());
    // Alma's link brought a reward before. It brings none for Clara, who was never away for long.
    EXPECT_TRUE(followLinkOf(alma, clara)->Rewards.empty());
}
