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

static Ref<Error> Credit(const Client& client, const Text& key, int quantity) {
    CommodityCreditRequest request;
    request.CommodityKey = key;
    request.Quantity = quantity;
    return client.Failure(HttpMethod::Post, "inventory/adjust", Pack(request));
}

TEST(FairPlay, OthersSeeWhichTilesAPlayerHasCollected) {
    TestServer server;
    server.Set("setting=inventory-adjust-may-credit:true");
    Client anna(server);
    Client other(server);
    const int id = anna.Register()->Id;
    other.Register();
    EXPECT_FALSE(Credit(anna, "Tile.Woods.Birch", 1));
    const auto shown = other.Get<ProfileResponse>(Concat("profile/get/", id))->Profile;
    std::set<Text> tiles;
    for (auto& object : shown->UserMetagameObjects) {
        EXPECT_EQ(object->Status, MetagameObjectStatus::OWNED);
        tiles.insert(object->Key);
    }
    EXPECT_EQ(tiles, (std::set<Text>{"Tile.Global", "Tile.Woods.Birch"}));
}

TEST(FairPlay, NoRouteGivesSomethingForNothingOrTwice) {
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z&seed=1");
    const std::string table = Http("GET", server.Url() + "/test/routes").body;
    const auto lines = Split(table, "\n", true);
    ASSERT_GT(lines.size(), 100u);
    for (auto& line : lines) {
        const auto parts = Split(line, " ");
        const auto method = ParseEnum<HttpMethod>(parts[0]).value();
        const std::string path = parts[1].Str();
        if (path.starts_with("device/CanCleanCache")) continue;  // answered in plain text
        if (path == Api::FindLiveMatch.Path) continue;           // answered only after the clock has moved
        Client client(server);
        client.Register();
        const auto before = PossessionsOf(client);

        auto sent = client.Build(method, Replace(path, "{}", "1"));
        const std::string first = sent.Send().body;
        // The same request again gets the same answer, and neither of them gives the player anything.
        EXPECT_FALSE(Errors::General::InternalServerError.Is(Unpack<Response>(first)->Error)) << line;
        EXPECT_EQ(first, sent.Send().body) << line;
        for (auto& [key, count] : PossessionsOf(client)) {
            EXPECT_LE(count, before.Get(key)) << line << " gives " << key;
        }
    }

    Client client(server);
    client.Register();
    EXPECT_TRUE(
        Errors::General::Unauthorized.Is(client.Failure(HttpMethod::Post, "inventory/metagame/reset")));
}

// Makes values with which sums, lengths and names tend to go wrong.
struct ExtremeValues {
    template <class T>
    static T Some(std::mt19937_64& random) {
        auto one = [&](auto... values) -> T {
            return std::array{T(values)...}[random() % sizeof...(values)];
        };
        if constexpr (std::same_as<T, bool>) {
            return random() % 2;
        } else if constexpr (std::integral<T>) {
            return one(0, 1, 2, 10, 1000, -1, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
        } else if constexpr (std::floating_point<T>) {
            return one(
                0, 1, -1, 1e30, std::numeric_limits<T>::infinity(), std::numeric_limits<T>::quiet_NaN());
        } else if constexpr (std::same_as<T, Text>) {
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
            return T();
        }
    }
};

TEST(FairPlay, NonsenseBreaksNoRoute) {
    TestServer server;
    Filler<ExtremeValues> filler;
    int sent = 0;
    for (auto& line : Split(Http("GET", server.Url() + "/test/routes").body, "\n", true)) {
        const auto parts = Split(line, " ");
        if (parts[2].Empty() || parts[1] == Api::FindLiveMatch.Path) continue;
        Client client(server);
        client.Register();
        for (int i = 0; i < 10; ++i) {
            const auto body = Server::Pack(*filler.Make(*RecordType::Named(parts[2].View())));
            const auto reply =
                client.Build(ParseEnum<HttpMethod>(parts[0]).value(), Replace(parts[1], "{}", "1"), body)
                    .Send();
            ASSERT_NE(reply.status, 0) << line << ": The server has ended";
            if (reply.status == 200) {
                EXPECT_FALSE(Errors::General::InternalServerError.Is(Unpack<Response>(reply.body)->Error))
                    << line;
            }
            ++sent;
        }
        for (auto& [key, count] : PossessionsOf(client)) EXPECT_GE(count, 0) << line << ": " << key;
    }
    EXPECT_GT(sent, 500);
}

TEST(FairPlay, ALostAnswerIsSentAgainWithItsPrizes) {
    TestServer server;
    server.Set("setting=inventory-adjust-may-credit:true");
    Client client(server);
    client.Register();
    ASSERT_FALSE(Credit(client, "PrizeBox.Wood", 1));
    const Text id = client.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0)->Id;
    client.Get<ClaimPrizeboxDto>(Concat("prizebox/claim/v2/", id));

    auto video = client.Build(HttpMethod::Get, Concat("prizebox/claim/adrewards/", id));
    server.Set("route=prizebox&faults=cut");
    EXPECT_EQ(video.Send().status, 0);
    const auto owned = PossessionsOf(client);

    EXPECT_FALSE(Client::Read<RewardedAdResponse>(video.Send())->Data->Rewards.empty());
    EXPECT_EQ(PossessionsOf(client), owned);
}

TEST(FairPlay, LargeCreditsDoNotOverflow) {
    TestServer server;
    server.Set("setting=inventory-adjust-may-credit:true");
    Client client(server);
    client.Register();
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(Credit(client, "Stars", 2'000'000'000));
    EXPECT_EQ(PossessionsOf(client).Get("Stars"), std::numeric_limits<int>::max());
}

TEST(FairPlay, NestedBatchesAndHugeBodiesAreRefused) {
    TestServer server;
    Client client(server);
    client.Register();
    std::vector<Ref<BatchedRequest>> requests{Make<BatchedRequest>()};
    requests[0]->Method = HttpMethod::Post;
    requests[0]->MethodName = "/$batch";
    requests[0]->Content = Server::Serializer().Serialize(std::vector<Ref<BatchedRequest>>());

    auto reply = client.Build(HttpMethod::Post, "$batch", Server::Serializer().Serialize(requests)).Send();
    EXPECT_FALSE(Unpack<Response>(Unpack<BatchedResponse>(reply.body)->Data.at(0))->IsSuccess);

    for (auto [megabytes, isRead] : {std::pair(7, true), {9, false}}) {
        auto sent = client.Build(HttpMethod::Post, "users/setDevice", Bytes(size_t(megabytes) << 20));
        sent.headers.push_back("Content-Type: application/x-protobuf");
        EXPECT_EQ(sent.Send().status == 200, isRead) << megabytes;
    }
}

TEST(FairPlay, TakenOrUnreadableNamesAreRefused) {
    TestServer server;
    Client anna(server);
    Client other(server);
    anna.Register("Anna");
    const int id = other.Register("anna")->Id;
    auto name = [&] { return other.Get<ProfileResponse>(Concat("profile/get/", id))->Profile->DisplayName; };
    EXPECT_EQ(name(), "Joueur 2");

    for (std::string wish : {"ANNA", "\u0391nna", "Moderator", "Al", "<size=200>Big", "Two\nlines",
             "\xFF\xFE\xFF\xFE", "A name that is much longer than it may be"}) {
        UserUpdateRequest request;
        request.DisplayName = wish;
        EXPECT_TRUE(other.Failure(HttpMethod::Put, "me/profile", Pack(request))) << wish;
    }
    EXPECT_EQ(name(), "Joueur 2");

    UserUpdateRequest request;
    request.DisplayName = "Annabel";
    EXPECT_FALSE(other.Failure(HttpMethod::Put, "me/profile", Pack(request)));
    EXPECT_EQ(name(), "Annabel");
}

TEST(FairPlay, OtherPlayersCannotSeePrivateSettings) {
    TestServer server;
    Client anna(server);
    Client other(server);
    const int id = anna.Register("Anna")->Id;
    other.Register();
    PrivacyRequest privacy;
    privacy.HideFromSocial = privacy.HideSensitiveWords = true;
    ASSERT_FALSE(anna.Failure(HttpMethod::Put, "me/privacy", Pack(privacy)));

    const std::string route = Concat("profile/get/", id);
    EXPECT_TRUE(anna.Get<ProfileResponse>(route)->Profile->PrivacyHideFromSocial);
    const auto seen = other.Get<ProfileResponse>(route)->Profile;
    EXPECT_EQ(seen->DisplayName, "Anna");
    EXPECT_TRUE(seen->Stats);
    EXPECT_FALSE(seen->PrivacyHideFromSocial || seen->PrivacyHideSensitiveWords ||
        seen->SettingIsAudioEnabled || seen->SettingIsTileTrailEnabled);
}

TEST(FairPlay, ComputerPlayersCannotFillUpAGameRoom) {
    TestServer server;
    Client filler(server);
    Client late(server);
    filler.Register();
    late.Register();
    const std::string room = "game_room/night-owls";
    ASSERT_FALSE(filler.Failure(HttpMethod::Put, room + "/join"));
    for (int computer = 1; computer <= 200; ++computer) {
        filler.Failure(HttpMethod::Post, Concat(room, "/invite/", computer));
    }

    EXPECT_FALSE(late.Failure(HttpMethod::Put, room + "/join"));
}

TEST(FairPlay, OnlyTheOwnerCanReadTheServersFolder) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::all);
    ServerProcess server(folder);

    EXPECT_EQ(std::filesystem::status(folder).permissions(), std::filesystem::perms::owner_all);

    server.Kill();
    std::filesystem::remove_all(folder);
}
