// Tests what a flipped bit in the database costs. The disk flips one bit, either just after the database was
// copied or some matches later. At the next start, this may cost the row that contains the bit, but never a
// whole page or a player's matches. Only if the bit belongs to the data that leads to all tables, the latest
// matches may be lost.
//
// This test doesn't run with the others, because each run flips other bits. CI flips a few:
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
#include "server/core/match_testing.h"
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

// Reads everything that players can see.
class PageReader {
public:
    Things things;  // what the players have
    Things faults;  // the pages that don't open

    void ReadPages(const Client& client, int userId, const Text& chatRoom) {
        const LexaroGameListRequest noneKnown;
        auto idOfGame = [](auto& game) { return game->GameId; };
        Post<HarbixGamesListResponse>(
            client, "hxgame/list", noneKnown, [&](auto& list) { AddThings(list.Games, idOfGame); });
        Post<HarbixGameHistory>(
            client, "hxgame/history", noneKnown, [&](auto& list) { AddThings(list.Games, idOfGame); });
        Get<InventoryResponse>(client, "inventory/me/inventory", [&](auto& inventory) {
            for (auto& [key, line] : inventory.OwnedItems) {
                things.insert(Concat(userId, " has ", int(line->Count), ' ', key));
            }
        });
        Get<ChallengesGetResponse>(client, "challenges", [&](auto& list) {
            AddThings(list.Challenges, [&](auto& quest) { return Concat(userId, " has quest ", quest->Id); });
        });
        Get<PrizeBoxesResponse>(client, "prizebox/unclaimed",
            [&](auto& list) { AddThings(list.PrizeBoxes, [](auto& box) { return box->Id; }); });
        Get<ProfileResponse>(client, Concat("profile/get/", userId),
            [&](auto& answer) { things.insert(answer.Profile->DisplayName); });
        ReadMessagesRequest chat;
        chat.RoomId = chatRoom;
        Post<ReadMessagesResponse>(client, "chatroom/readMessages", chat, [&](auto& list) {
            AddThings(list.ChatMessages, [](auto& message) { return message->Message; });
        });
        FriendsModuleRequest friends;
        friends.Filter = FriendFilters::FAVORITES;
        Post<FriendsModuleResponse>(client, "me/friends", friends, [](auto&) {});
        for (auto* page :
            {"inbox/unclaimed", "adventure", "treeclimbs", "showdown", "puzzle", "leagues/status"}) {
            if (client.Failure(HttpMethod::Get, page)) faults.insert(page);
        }
    }

private:
    template <class T>
    void Get(const Client& client, const std::string& page, auto read) {
        ReadAnswer<T>(page, client.Build(HttpMethod::Get, page), read);
    }
    template <class T>
    void Post(const Client& client, const std::string& page, const Record& body, auto read) {
        ReadAnswer<T>(page, client.Build(HttpMethod::Post, page, Pack(body)), read);
    }
    template <class T>
    void ReadAnswer(const std::string& page, const Client::PreparedRequest& request, auto read) {
        const auto answer = Client::Read<T>(request.Send());
        if (answer->IsSuccess) {
            read(*answer->Data);
        } else {
            faults.insert(Concat(page, ": ", answer->Error->Message));
        }
    }
    void AddThings(auto& items, auto nameOf) {
        for (auto& item : items) things.insert(nameOf(item));
    }
};

}

// Picks a byte at random. It isn't zero, because most zeros are unused space. It is on a page that holds
// rows: most other pages are the middle of long records, where damage costs only the record itself.
static size_t PickByte(std::string_view file, std::mt19937_64& random) {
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
        SendHttp("POST", process->Url() + "/test?clock=2027-03-10T12:00:00Z");
        return process;
    };
    struct Person {
        int userId;
        std::string device, token;
    };
    std::vector<Person> people;
    Text chatRoom;  // of both players

    {
        auto process = start();
        const Player anna(process->Url(), "Anna");
        const Player ben(process->Url(), "Ben");
        anna.Send(HttpMethod::Post, Concat("me/favorites/", ben.userId));
        anna.ReachLevel(5);
        for (int turns : {1000, 1000, 4, 4, 4, 4}) PlayMatch(anna, ben, turns);
        chatRoom = Concat("game-", anna.userId, "-", ben.userId);
        for (auto* player : {&anna, &ben}) people.push_back({player->userId, player->device, player->token});
        process->Kill();
    }
    {
        Database database(file);
        Server::Testing::AddNeighbours(database, people[0].userId, /*players=*/10, /*matches=*/20);
    }
    // Opens and closes the file, so that SQLite writes its log into it.
    auto mergeLog = [&] { SqliteFile opened(file); };
    mergeLog();
    fs::copy_file(file, older);
    {
        auto process = start();
        const Player anna(process->Url(), people[0].userId, people[0].token);
        const Player ben(process->Url(), people[1].userId, people[1].token);
        for (int turns : {1000, 4, 4, 4}) PlayMatch(ben, anna, turns);
        process->Kill();
    }
    mergeLog();
    fs::rename(file, whole);

    // Reads the pages of both players. If a session is gone, or belongs to another player because of the
    // damage, the player signs in with the device.
    auto readPages = [&](const ServerProcess& process, PageReader& reader) {
        for (auto& person : people) {
            Client client(process.Url());
            client.device = person.device;
            client.token = person.token;
            const auto opened = client.Post<OpenResponse>("device/open", OpenRequest());
            if (!opened || !opened->User || opened->User->Id != person.userId) {
                client.token.clear();
                const auto session = client.Get<UserLoginResponse>("me/sessions");
                if (session) client.token = session->SecretKey.Str();
            }
            reader.ReadPages(client, person.userId, chatRoom);
        }
    };

    auto random = RandomFromEnvironment();
    Things allThings;  // what the players have without a flip
    int flipsWithLosses = 0;
    int flipsWithLostMatches = 0;
    int restorations = 0;  // starts that needed the copy
    const int flips = NumberFromEnvironment("FLIPS", 800);
    // The first start is without a flip. It shows what the players have.
    for (int flip = 0; flip <= flips; ++flip) {
        const bool isCopyOlder = flip % 2;
        std::string bytes(AsChars(*ReadFile(whole)));
        const size_t at = PickByte(bytes, random);
        const int bit = int(random() % 8);
        if (flip) bytes[at] = char(bytes[at] ^ 1 << bit);
        for (auto* log : {"-wal", "-shm"}) {
            fs::remove(file.string() + log);
            fs::remove(copy.string() + log);
        }
        fs::copy_file(isCopyOlder ? older : whole, copy, fs::copy_options::overwrite_existing);
        WriteFile(file, AsBytes(bytes));
        const auto copyTime = fs::last_write_time(copy);

        PageReader reader;
        try {
            auto process = start();
            restorations += process->DataLoss() == ServerProcess::Loss::SinceCopy;
            // Waits until the server has made a new copy.
            for (int waits = 0; waits < 100 && fs::exists(copy) && fs::last_write_time(copy) == copyTime;
                ++waits) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
            readPages(*process, reader);
            process->Kill();
        } catch (const std::exception& failure) {
            reader.faults.insert(failure.what());
        }
        if (!flip) {
            allThings = reader.things;
            ASSERT_EQ(reader.faults, Things());
            ASSERT_GT(allThings.size(), 30u);
            continue;
        }

        Things lost;
        std::ranges::set_difference(allThings, reader.things, std::inserter(lost, lost.end()));
        const bool areManyLost = lost.size() > 1;
        flipsWithLosses += !lost.empty();
        flipsWithLostMatches += isCopyOlder && areManyLost;
        if ((areManyLost && !isCopyOlder) || !reader.faults.empty()) {
            const std::string neighbourhood = bytes.substr(at < 40 ? 0 : at - 40, 80);
            ADD_FAILURE() << "Bit " << bit << " of byte " << at << " costs " << Join(lost, ", ")
                          << "; faults: " << Join(reader.faults, ", ")
                          << "; the bytes around it: " << Base::HexLower(AsBytes(neighbourhood));
        }
    }
    std::cout << restorations << " starts needed the copy, " << flipsWithLosses << " flips cost something, "
              << flipsWithLostMatches << " the latest matches\n";
    EXPECT_LE(flipsWithLostMatches, 1 + flips / 50);
    fs::remove_all(folder);
}
