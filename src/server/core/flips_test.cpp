// Tests what a flipped bit in the database costs. The disk flips one bit, either just after the database was
// copied or some matches later. At the next start, this may cost the row that contains the bit, but never a
// whole page or a player's matches. Only if the bit belongs to the data that leads to all tables, the latest
// matches may be lost.
//
// This test doesn't run with the others, because each run flips other bits:
//
//   FLIPS=800 build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter='Flips.*'
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/strings.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/town_testing.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/friends.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Database;
using Server::Pack;
namespace fs = std::filesystem;

namespace {

using Things = std::set<Text>;

// Asks the server for everything that a player can see. Notes the player's things in `seen`, and the pages
// that don't open in `shut`.
class Look {
public:
    Look(const Client& client, int userId, const Text& room, Things& seen, Things& shut)
        : _client(client), _seen(seen), _shut(shut) {
        Open<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest(),
            [&](auto& list) { Note(list.Games, [](auto& game) { return game->GameId; }); });
        Open<HarbixGameHistory>("hxgame/history", LexaroGameListRequest(),
            [&](auto& list) { Note(list.Games, [](auto& game) { return game->GameId; }); });
        Open<InventoryResponse>("inventory/me/inventory", [&](auto& purse) {
            for (auto& [key, line] : purse.OwnedItems) {
                seen.insert(Concat(userId, " has ", int(line->Count), ' ', key));
            }
        });
        Open<ChallengesGetResponse>("challenges", [&](auto& list) {
            Note(list.Challenges, [&](auto& quest) { return Concat(userId, " has quest ", quest->Id); });
        });
        Open<PrizeBoxesResponse>("prizebox/unclaimed",
            [&](auto& list) { Note(list.PrizeBoxes, [](auto& box) { return box->Id; }); });
        Open<ProfileResponse>(
            Concat("profile/get/", userId), [&](auto& answer) { seen.insert(answer.Profile->DisplayName); });
        ReadMessagesRequest chat;
        chat.RoomId = room;
        Open<ReadMessagesResponse>("chatroom/readMessages", chat,
            [&](auto& list) { Note(list.ChatMessages, [](auto& message) { return message->Message; }); });
        FriendsModuleRequest friends;
        friends.Filter = FriendFilters::FAVORITES;
        Open<FriendsModuleResponse>("me/friends", friends, [](auto&) {});
        for (auto* page :
            {"inbox/unclaimed", "adventure", "treeclimbs", "showdown", "puzzle", "leagues/status"}) {
            if (_client.Failure(HttpMethod::Get, page)) shut.insert(page);
        }
    }

private:
    template <class T>
    void Open(const std::string& page, auto look) {
        Take<T>(page, _client.Build(HttpMethod::Get, page), look);
    }
    template <class T>
    void Open(const std::string& page, const Record& body, auto look) {
        Take<T>(page, _client.Build(HttpMethod::Post, page, Pack(body)), look);
    }
    template <class T>
    void Take(const std::string& page, const Client::Sent& request, auto look) {
        const auto answer = Client::Read<T>(request.Send());
        if (answer->IsSuccess) {
            look(*answer->Data);
        } else {
            _shut.insert(Concat(page, ": ", answer->Error->Message));
        }
    }
    void Note(auto& things, auto name) {
        for (auto& thing : things) _seen.insert(name(thing));
    }

    const Client& _client;
    Things &_seen, &_shut;
};

}

// Picks a byte at random. It isn't zero, because most zeros are unused space. It is on a page that holds
// rows: most other pages are the middle of long records, where damage costs only the record itself.
static size_t AnyByte(std::string_view file, std::mt19937_64& random) {
    static constexpr size_t Page = 4096;
    // The first byte of a page says what it holds. These are the pages of tables and indexes.
    static constexpr std::string_view KindsOfTables = "\2\5\12\15";
    for (;;) {
        const size_t page = random() % (file.size() / Page) * Page;
        if (page && KindsOfTables.find(file[page]) == KindsOfTables.npos) continue;
        for (int tries = 0; tries < 1000; ++tries) {
            if (const size_t at = page + random() % Page; file[at]) return at;
        }
    }
}

TEST(Flips, DISABLED_CostAtMostOneRow) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    const fs::path folder = fs::temp_directory_path() / Guid::New().Digits();
    const fs::path file = folder / "server.db";
    const fs::path copy = file.string() + ".copy";
    const fs::path whole = folder / "whole";  // the database before any damage
    const fs::path older = folder / "older";  // the same, some matches earlier
    auto start = [&] {
        auto process = std::make_unique<ServerProcess>(folder, std::vector<std::string>{"--test"});
        Http("POST", process->Url() + "/test?clock=2027-03-10T12:00:00Z");
        return process;
    };
    struct Person {
        int userId;
        std::string device, token;
    };
    std::vector<Person> people;
    Text room;  // the chat of both players

    {
        auto process = start();
        const Player anna(process->Url(), "Anna");
        const Player ben(process->Url(), "Ben");
        anna.Failure(HttpMethod::Post, Concat("me/favorites/", ben.userId));
        anna.ReachLevel(5);
        for (int turns : {1000, 1000, 4, 4, 4, 4}) PlayMatch(anna, ben, turns);
        room = Concat("game-", anna.userId, "-", ben.userId);
        for (auto* player : {&anna, &ben}) people.push_back({player->userId, player->device, player->token});
        process->Kill();
    }
    {
        Database database(file);
        Server::Testing::AddNeighbours(database, people[0].userId, 10, 20);
    }
    // Opens and closes the file, so that SQLite writes its log into it.
    auto settle = [&] { SqliteFile all(file); };
    settle();
    fs::copy_file(file, older);
    {
        auto process = start();
        const Player anna(process->Url(), people[0].userId, people[0].token);
        const Player ben(process->Url(), people[1].userId, people[1].token);
        for (int turns : {1000, 4, 4, 4}) PlayMatch(ben, anna, turns);
        process->Kill();
    }
    settle();
    fs::rename(file, whole);

    // Looks at the things of both players. If a session is gone, or belongs to another player because of the
    // damage, the player signs in with the device.
    auto look = [&](const ServerProcess& process, Things& shut) {
        Things seen;
        for (auto& person : people) {
            Client client(process.Url());
            client.device = person.device;
            client.token = person.token;
            const auto opened = client.Post<OpenResponse>("device/open", OpenRequest());
            if (!opened || !opened->User || opened->User->Id != person.userId) {
                client.token.clear();
                const auto back = client.Get<UserLoginResponse>("me/sessions");
                if (back) client.token = back->SecretKey.Str();
            }
            Look(client, person.userId, room, seen, shut);
        }
        return seen;
    };

    std::mt19937_64 random{std::random_device()()};
    Things before, shut;
    const char* flips = std::getenv("FLIPS");
    int costly = 0;  // flips that cost something
    int restored = 0;  // starts that needed the copy
    int dear = 0;  // flips that cost the latest matches
    const int most = flips ? std::atoi(flips) : 800;
    // The first start is without a flip. It shows what the players have.
    for (int flip = 0; flip <= most; ++flip) {
        const bool isOld = flip % 2;
        std::string bytes(AsChars(*ReadFile(whole)));
        const size_t at = AnyByte(bytes, random);
        const int bit = int(random() % 8);
        if (flip) bytes[at] = char(bytes[at] ^ 1 << bit);
        for (auto* log : {"-wal", "-shm"}) {
            fs::remove(file.string() + log);
            fs::remove(copy.string() + log);
        }
        fs::copy_file(isOld ? older : whole, copy, fs::copy_options::overwrite_existing);
        WriteFile(file, AsBytes(bytes));
        const auto old = fs::last_write_time(copy);

        Things now;
        shut.clear();
        try {
            auto process = start();
            restored += process->Lost() == ServerProcess::Loss::SinceCopy;
            // Waits until the server has made a new copy.
            for (int waits = 0; waits < 100 && fs::exists(copy) && fs::last_write_time(copy) == old;
                ++waits) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
            now = look(*process, shut);
            process->Kill();
        } catch (const std::exception& failure) {
            shut.insert(failure.what());
        }
        if (!flip) {
            before = now;
            ASSERT_EQ(shut, Things());
            ASSERT_GT(before.size(), 30u);
            continue;
        }

        Things lost;
        std::ranges::set_difference(before, now, std::inserter(lost, lost.end()));
        costly += !lost.empty();
        dear += isOld && lost.size() > 1;
        if ((!isOld && lost.size() > 1) || !shut.empty()) {
            ADD_FAILURE() << "Bit " << bit << " of byte " << at << " costs " << Join(lost, ", ")
                          << "; shut: " << Join(shut, ", ") << "; it stood in "
                          << ToJson(Value(
                                 Text(Base::HexLower(AsBytes(bytes.substr(at < 40 ? 0 : at - 40, 80))))));
        }
    }
    std::cout << restored << " starts needed the copy, " << costly << " flips cost something, " << dear
              << " the latest matches\n";
    EXPECT_LE(dear, 1 + most / 50);
    fs::remove_all(folder);
}
