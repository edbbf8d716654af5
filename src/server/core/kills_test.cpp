// Tests that the server keeps everything that it has answered. While two players go on playing, it is killed
// again and again, at any moment: while it saves a turn, while it copies the database, or while it starts.
// The copy must always be intact.
//
// This test doesn't run with the others, because each run is different. CI kills the server a few times:
//
//   KILLS=85 build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter='Kills.*'
#include <gtest/gtest.h>

#include <future>

#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

// Sends a request until it is answered, as the client does. It is the same request each time, so the server
// carries it out only once.
template <class T>
Ref<T> SendUntilAnswered(
    const Client& client, HttpMethod method, const std::string& route, const Bytes& body = {}) {
    const auto request = client.Build(method, route, body);
    for (int tries = 0; tries < 2000; ++tries) {
        const auto reply = request.Send();
        if (reply.status == 200) {
            if (auto answer = Client::Read<T>(reply); answer->IsSuccess) return answer->Data;
        }
        std::this_thread::sleep_for(10ms);
    }
    throw InvalidOperation("Never answered: " + route);
}

struct Possessions {
    std::map<Text, int> owned;
    std::set<Text> boxes;
    bool operator==(const Possessions&) const = default;
};

Possessions ReadPossessions(const Client& client) {
    const auto inventory =
        SendUntilAnswered<InventoryResponse>(client, HttpMethod::Get, "inventory/me/inventory");
    const auto unclaimed =
        SendUntilAnswered<PrizeBoxesResponse>(client, HttpMethod::Get, "prizebox/unclaimed");
    Possessions all;
    for (auto& [key, line] : inventory->OwnedItems) all.owned[key] = line->Count;
    for (auto& box : unclaimed->PrizeBoxes) all.boxes.insert(box->Id);
    return all;
}

void Give(const Client& client, const char* key, int quantity) {
    CommodityCreditRequest gift;
    gift.CommodityKey = key;
    gift.Quantity = quantity;
    SendUntilAnswered<InventoryTransactionResponse>(client, HttpMethod::Post, "inventory/adjust", Pack(gift));
}

Ref<GameDetailDto> TakeTurn(const Client& client, const GameDetailDto& game) {
    const std::string route = "hxgame/" + game.GameId.Str();
    return SendUntilAnswered<GameDetailDto>(client, HttpMethod::Post, route, Pack(BestTurn(game)));
}

// A server that can be killed again and again. Each time, it is started again at the same address.
class MortalServer {
public:
    MortalServer() { Start(0); }
    ~MortalServer() {
        _process->Kill();
        fs::remove_all(_folder);
    }
    std::string Url() const { return _process->Url(); }
    const fs::path& Folder() const { return _folder; }

    // Starts the server again, and waits until it has copied the database.
    void MakeCopy() {
        _process->Kill();
        fs::remove(CopyPath());
        Start(_process->Port());
        while (!fs::exists(CopyPath())) std::this_thread::sleep_for(10ms);
    }
    // Kills the server so many times, at random moments, and starts it again each time.
    void KillAndRestart(int times) {
        auto random = RandomFromEnvironment();
        for (int kill = 0; kill < times; ++kill) {
            // Every other time, the server is killed within half a second, while it copies the database.
            const unsigned longestLife = kill % 2 ? 5000 : 500;
            std::this_thread::sleep_for(std::chrono::milliseconds(random() % longestLife));
            _process->Kill();
            ExpectIntactCopy();
            Start(_process->Port());
        }
    }

private:
    void Start(int port) {
        _process = std::make_unique<ServerProcess>(
            _folder, std::vector<std::string>{"--test", "--port", Concat(port)});
        SendHttp("POST", _process->Url() + "/test?setting=inventory-adjust-may-credit:true");
    }
    fs::path CopyPath() const { return _folder / "server.db.copy"; }
    void ExpectIntactCopy() const {
        // SQLite creates files beside a database that it opens. So it doesn't open the copy itself.
        const fs::path examined = _folder / "examined.db";
        fs::copy_file(CopyPath(), examined, fs::copy_options::overwrite_existing);
        EXPECT_EQ(SqliteFile(examined).Run("PRAGMA integrity_check")[0][0].ToText(), "ok");
        EXPECT_EQ(SqliteFile(examined).Run("SELECT count(*) FROM accounts")[0][0].To<int>(), 2);
    }

    const fs::path _folder = fs::temp_directory_path() / Guid::New().Digits();
    std::unique_ptr<ServerProcess> _process;
};

}

TEST(Kills, DISABLED_LoseNoAnsweredRequest) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    MortalServer server;
    const Player anna(server.Url(), "Anna");
    const Player ben(server.Url(), "Ben");
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.SetOpponentUserId(ben.userId);
    auto newGame = [&] {
        return SendUntilAnswered<GameDetailDto>(anna, HttpMethod::Post, "hxgame", Pack(request));
    };
    auto game = newGame();
    // With 3,000 more matches, it takes a while to copy the database.
    SqliteFile(server.Folder() / "server.db")
        .Run(
            "WITH numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 3000) "
            "INSERT INTO games SELECT 'other ' || n, version, game, summary FROM games, numbers");
    server.MakeCopy();

    const auto killing =
        std::async(std::launch::async, [&] { server.KillAndRestart(NumberFromEnvironment("KILLS", 85)); });
    int turns = 0, prizes = 0;
    while (killing.wait_for(0s) != std::future_status::ready) {
        auto& player = game->CurrentPlayerId == anna.userId ? anna : ben;
        game = game->IsGameOver() ? newGame() : TakeTurn(player, *game);
        ++turns;

        auto before = ReadPossessions(anna);  // the turn may have brought prizes, too
        Give(anna, "Coins", 7);
        Give(anna, "PrizeBox.Wood", 1);
        auto withGifts = ReadPossessions(anna);
        EXPECT_EQ(withGifts.owned["Coins"], before.owned["Coins"] + 7);
        ASSERT_EQ(withGifts.boxes.size(), before.boxes.size() + 1);

        const Text box =
            *std::ranges::find_if(withGifts.boxes, [&](auto& id) { return !before.boxes.contains(id); });
        SendUntilAnswered<ClaimPrizeboxDto>(anna, HttpMethod::Get, "prizebox/claim/v2/" + box.Str());
        ++prizes;

        const auto withPrize = ReadPossessions(anna);
        EXPECT_EQ(withPrize.boxes.size(), withGifts.boxes.size() - 1);
        EXPECT_NE(withPrize.owned, withGifts.owned);
        const std::string route = "hxgame/" + game->GameId.Str();
        EXPECT_EQ(SendUntilAnswered<GameDetailDto>(anna, HttpMethod::Get, route)->Version, game->Version);
        EXPECT_EQ(ReadPossessions(anna), withPrize);
    }

    EXPECT_EQ(ErrorsIn(server.Folder()), std::vector<std::string>());
    std::cout << turns << " turns and " << prizes << " prizes\n";
}
