// Tests what players get from the server if they don't use the real client, but try to cheat.
#include <gtest/gtest.h>

#include "base/strings.h"
#include "metagame/api/records/metagame_objects.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/live_routes.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "sdk/ads/api/records/ads.h"
#include "server/core/testing.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "wire/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
using Server::Unpack;

// A route as the server lists it.
struct ListedRoute {
    HttpMethod method;
    // Parameters stand in it as "{}". The tests put "1" there before they send a request.
    std::string path;
    Text bodyType;  // empty if the body is empty, or isn't a single record
};

// Asks the running server instead of keeping a list here, so a new route is tested without a
// change to this file. Each line of the answer holds method, path and body type, separated by
// single spaces. `parts[2]` is read for every line, so a line needs three parts even if the body
// type is empty.
static std::vector<ListedRoute> ListRoutes(const TestServer& server) {
    std::vector<ListedRoute> routes;
    for (auto& line : Split(SendHttp("GET", server.Url() + "/test/routes").body, "\n", true)) {
        const auto parts = Split(line, " ");
        routes.push_back({ParseEnum<HttpMethod>(parts[0]).value(), parts[1].Str(), parts[2]});
    }
    return routes;
}

TEST(FairPlay, OthersSeeWhichTilesAPlayerHasCollected) {
    TestServer server;
    const Player anna(server);
    const Player other(server);
    anna.Give("Tile.Woods.Birch");

    const auto profile = other.Get<ProfileResponse>(Concat("profile/get/", anna.userId))->Profile;
    std::set<Text> tiles;
    for (auto& object : profile->UserMetagameObjects) {
        EXPECT_EQ(object->Status, MetagameObjectStatus::OWNED);
        tiles.insert(object->Key);
    }
    // "Tile.Global" wasn't given above: a new player has it from the start.
    EXPECT_EQ(tiles, (std::set<Text>{"Tile.Global", "Tile.Woods.Birch"}));
}

TEST(FairPlay, NoRouteGivesSomethingForNothingOrTwice) {
    TestServer server;
    // With a fixed time and seed, the answers don't depend on when the test runs.
    server.Set("clock=2027-03-10T12:00:00Z&seed=1");
    const auto routes = ListRoutes(server);
    // If the list came back empty or cut short, the loop would pass without testing anything.
    ASSERT_GT(routes.size(), 100u);
    for (auto& [method, path, bodyType] : routes) {
        if (path.starts_with("device/CanCleanCache")) continue;  // answered in plain text
        if (path == Api::FindLiveMatch.Path) continue;           // answered only after the clock has moved
        // Each route gets a new player, so a gain can only come from the route that is being
        // tested.
        const Player player(server);
        const auto before = PossessionsOf(player);

        // `request` is built once and sent twice, which makes the second sending a repetition.
        // `player.Send` below builds a request of its own, so the server has to handle it anew.
        const auto request = player.Build(method, Replace(path, "{}", "1"));
        const std::string answer = request.Send().body;
        // The same request again gets the same answer, and neither of them gives the player anything.
        EXPECT_FALSE(Errors::General::InternalServerError.Is(Unpack<Response>(answer)->Error)) << path;
        EXPECT_EQ(answer, request.Send().body) << path;
        // For the server, this is another request.
        player.Send(method, Replace(path, "{}", "1"));
        for (auto& [key, count] : PossessionsOf(player)) {
            // Only a gain is an error. A route may take something from the player, so lower counts
            // pass.
            EXPECT_LE(count, before.Get(key)) << path << " gives " << key;
        }
    }

    EXPECT_TRUE(Errors::General::Unauthorized.Is(
        Player(server).Failure(HttpMethod::Post, "inventory/metagame/reset")));
}

// Makes values with which sums, lengths and names tend to go wrong.
struct ExtremeValues {
    template <class T>
    static T RandomValue(std::mt19937_64& random) {
        // Converts all values to T before it picks one, so they may change in narrow types: 1000
        // becomes 232 in an unsigned byte, and -1 becomes the maximum of any unsigned type.
        auto one = [&](auto... values) -> T {
            return std::array{T(values)...}[random() % sizeof...(values)];
        };
        // Has to come before the branch for integers, because bool is integral, too. There, six of
        // the eight values would turn into true.
        if constexpr (std::same_as<T, bool>) {
            return random() % 2;
        } else if constexpr (std::integral<T>) {
            return one(0, 1, 2, 10, 1000, -1, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
        } else if constexpr (std::floating_point<T>) {
            return one(
                0, 1, -1, 1e30, std::numeric_limits<T>::infinity(), std::numeric_limits<T>::quiet_NaN());
        } else if constexpr (std::same_as<T, Text>) {
            // Among these are keys that exist, a number too large for 64 bits, a path that leads
            // out of its folder, bytes that aren't UTF-8, and a text of 500 characters.
            return one("", "1", "-1", "Coins", "PrizeBox.Wood", "night-owls", "99999999999999999999",
                "' OR 1=1 --", "../../x", "\xff\xfe", std::string(500, 'x'));
        } else if constexpr (std::same_as<T, Bytes>) {
            return AsBytes(std::string(random() % 40, 'x'));
        } else if constexpr (std::same_as<T, DateTime>) {
            return one(DateTime::Min(), DateTime::Max());
        } else if constexpr (std::same_as<T, TimeSpan>) {
            return one(
                TimeSpan(std::numeric_limits<int64_t>::min()), TimeSpan(std::numeric_limits<int64_t>::max()));
        } else if constexpr (std::same_as<T, Decimal>) {
            return Decimal(Decimal::Mantissa(random()), random() % 2, 0);
        } else {
            // Types without a branch get their default value. This would include enums, for which
            // std::integral is false.
            return T();
        }
    }
};

TEST(FairPlay, NonsenseBreaksNoRoute) {
    TestServer server;
    Filler<ExtremeValues> filler;
    int sent = 0;
    for (auto& [method, path, bodyType] : ListRoutes(server)) {
        // Without a body type there is no record to fill with nonsense.
        if (bodyType.Empty() || path == Api::FindLiveMatch.Path) continue;
        // The ten bodies for a route go to the same player, so their effects can add up before the
        // possessions are checked.
        const Player player(server);
        for (int i = 0; i < 10; ++i) {
            const auto body = Pack(*filler.Make(*RecordType::Named(bodyType.View())));
            const auto reply = player.Build(method, Replace(path, "{}", "1"), body).Send();
            // Status 0 means that no answer arrived. The test stops here, because all later
            // requests would fail as well and hide which route was the cause.
            ASSERT_NE(reply.status, 0) << path << ": The server has ended";
            // A refusal with another status is fine, and its body needn't be a Response.
            if (reply.status == 200) {
                EXPECT_FALSE(Errors::General::InternalServerError.Is(Unpack<Response>(reply.body)->Error))
                    << path;
            }
            ++sent;
        }
        for (auto& [key, count] : PossessionsOf(player)) EXPECT_GE(count, 0) << path << ": " << key;
    }
    // With ten requests per route, this takes at least 51 routes that have a body type.
    EXPECT_GT(sent, 500);
}

TEST(FairPlay, ALostAnswerIsSentAgainWithItsPrizes) {
    TestServer server;
    const Player player(server);
    player.Give("PrizeBox.Wood");
    const Text id = player.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0)->Id;
    player.Get<ClaimPrizeboxDto>(Concat("prizebox/claim/v2/", id));

    const auto video = player.Build(HttpMethod::Get, Concat("prizebox/claim/adrewards/", id));
    // The server handles the next request, but its answer doesn't arrive. The fault has to be used
    // up by the first `Send`, because the second one needs its answer.
    server.Set("route=prizebox&faults=cut");
    EXPECT_EQ(video.Send().status, 0);
    // Taken after the cut answer, so it already contains the prizes. If the repetition granted
    // them again, the comparison at the end would fail.
    const auto possessions = PossessionsOf(player);

    EXPECT_FALSE(Client::Read<RewardedAdResponse>(video.Send())->Data->Rewards.empty());
    EXPECT_EQ(PossessionsOf(player), possessions);
}

TEST(FairPlay, LargeCreditsDoNotOverflow) {
    TestServer server;
    const Player player(server);
    for (int i = 0; i < 2; ++i) player.Give("Stars", 2'000'000'000);
    // The sum would be 4,000,000,000, but an int ends at 2,147,483,647. The count stays at this
    // maximum instead of turning negative.
    EXPECT_EQ(player.OwnedCount("Stars"), std::numeric_limits<int>::max());
}

TEST(FairPlay, NestedBatchesAndHugeBodiesAreRefused) {
    TestServer server;
    const Player player(server);
    std::vector<Ref<BatchedRequest>> requests{Make<BatchedRequest>()};
    requests[0]->Method = HttpMethod::Post;
    requests[0]->MethodName = "/$batch";
    // The inner batch is empty, so nothing in its content can be the reason for the refusal.
    requests[0]->Content = Server::Serializer().Serialize(std::vector<Ref<BatchedRequest>>());

    auto reply = player.Build(HttpMethod::Post, "$batch", Server::Serializer().Serialize(requests)).Send();
    // The outer batch is answered normally. The refusal is in the answer to its first request.
    EXPECT_FALSE(Unpack<Response>(Unpack<BatchedResponse>(reply.body)->Data.at(0))->IsSuccess);

    // The limit lies somewhere between 7 and 9 MiB. Only the status is checked, so the zeros in
    // the body needn't mean anything.
    for (auto [megabytes, isAccepted] : {std::pair(7, true), {9, false}}) {
        auto request = player.Build(HttpMethod::Post, "users/setDevice", Bytes(size_t(megabytes) << 20));
        request.headers.push_back("Content-Type: application/x-protobuf");
        EXPECT_EQ(request.Send().status == 200, isAccepted) << megabytes;
    }
}

TEST(FairPlay, TakenOrUnreadableNamesAreRefused) {
    TestServer server;
    const Player anna(server, "Anna");
    const Player other(server, "anna");
    auto currentName = [&] {
        return other.Get<ProfileResponse>(Concat("profile/get/", other.userId))->Profile->DisplayName;
    };
    // Returns whether the server accepts the name.
    auto tryToRename = [&](const std::string& name) {
        UserUpdateRequest request;
        request.DisplayName = name;
        return other.Failure(HttpMethod::Put, "me/profile", Pack(request)) == nullptr;
    };
    // "anna" differs from "Anna" only in case, so the server has given this player a name of its
    // own choice.
    EXPECT_EQ(currentName(), "Joueur2");

    // The second name starts with a Greek Alpha, which looks like an A. The others are taken but
    // for case, reserved, too short, contain markup or a line break, aren't UTF-8, or are too long
    // (41 characters).
    for (const char* name : {"ANNA", "\u0391nna", "Moderator", "Al", "<size=200>Big", "Two\nlines",
             "\xFF\xFE\xFF\xFE", "A name that is much longer than it may be"}) {
        EXPECT_FALSE(tryToRename(name)) << name;
    }
    EXPECT_EQ(currentName(), "Joueur2");

    // A name may begin with another player's name, as only whole names count as taken.
    EXPECT_TRUE(tryToRename("Annabel"));
    EXPECT_EQ(currentName(), "Annabel");
}

TEST(FairPlay, OtherPlayersCannotSeePrivateSettings) {
    TestServer server;
    const Player anna(server, "Anna");
    const Player other(server);
    PrivacyRequest privacy;
    privacy.HideFromSocial = privacy.HideSensitiveWords = true;
    ASSERT_FALSE(anna.Failure(HttpMethod::Put, "me/privacy", Pack(privacy)));

    const std::string route = Concat("profile/get/", anna.userId);
    // Shows that the setting was stored. Otherwise, its absence from the other player's view would
    // prove nothing.
    EXPECT_TRUE(anna.Get<ProfileResponse>(route)->Profile->PrivacyHideFromSocial);
    const auto profile = other.Get<ProfileResponse>(route)->Profile;
    EXPECT_EQ(profile->DisplayName, "Anna");
    EXPECT_TRUE(profile->Stats);
    EXPECT_FALSE(profile->PrivacyHideFromSocial || profile->PrivacyHideSensitiveWords ||
        profile->SettingIsAudioEnabled || profile->SettingIsTileTrailEnabled);
}

TEST(FairPlay, ComputerPlayersCannotFillUpAGameRoom) {
    TestServer server;
    const Player member(server);
    const Player latecomer(server);
    const std::string room = "game_room/night-owls";
    ASSERT_FALSE(member.Failure(HttpMethod::Put, room + "/join"));
    // The results of the invitations are ignored: the server may refuse them or let computer
    // players make room. What counts is that a person can still join afterwards.
    for (int computer = 1; computer <= 200; ++computer) {
        member.Send(HttpMethod::Post, Concat(room, "/invite/", computer));
    }

    EXPECT_FALSE(latecomer.Failure(HttpMethod::Put, room + "/join"));
}

TEST(FairPlay, OnlyTheOwnerCanReadTheServersFolder) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    std::filesystem::create_directories(folder);
    // Opens the folder to everybody first, so that the check below can only succeed if the server
    // itself restricts a folder that already exists.
    std::filesystem::permissions(folder, std::filesystem::perms::all);
    ServerProcess server(folder);

    EXPECT_EQ(std::filesystem::status(folder).permissions(), std::filesystem::perms::owner_all);

    // The server has to end before its folder is removed, or it could still write files there.
    server.Kill();
    std::filesystem::remove_all(folder);
}
