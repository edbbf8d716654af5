// For tests: a match that has just begun, without a screen or a network. Squares count from 0 in the upper
// left corner, with 15 in a row. The star in the middle is square 112.
#pragma once
#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/testing.h"
#include "match/core/board_model.h"
#include "match/core/dictionary_service.h"
#include "match/core/game_data_service.h"
#include "match/core/game_service.h"
#include "match/core/turn_data.h"
#include "match/core/turn_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/testing.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/testing.h"
#include "platform/games/peer_data_service.h"
#include "platform/services/user_service.h"
#include "rules/modes/testing.h"
#include "sdk/ads/api/board_ads.h"
#include "sdk/ads/api/testing.h"

namespace Lexaro {

// Stand-ins for services that a match needs: nobody plays live, nothing is sold, and there are no adverts.
struct QuietLive : ILivePVPService {
    bool IsFeatureEnabled() const override { return false; }
    bool IsNavigatingToBoard() const override { return false; }
    bool IsSearchingForMatch() const override { return false; }
    void PublishSysUIAnalytics(LivePVPUIAnalytics) override {}
    bool IsOfferedInGame() const override { return false; }
    bool IsInvitePending() const override { return false; }
    bool IsSessionStarting() const override { return false; }
    bool IsConnected() const override { return false; }
    void OpenLoadingPopup() override {}
    void Quit() override {}
    void TryRematch(Action<> /*create*/) override {}
    std::vector<int> OnlineUsers() const override { return {}; }
    bool IsUserOnline(int /*userId*/) const override { return false; }
    bool IsInviteHeld() const override { return false; }
    void ShowHeldInvite() override {}
    bool HasPendingInvite(const Text& /*gameId*/) const override { return false; }
    bool IsFeatureAndMatchMeAvailable() const override { return false; }
    void BeginMatchMeSearch(Answer<> ended) override { ended(); }
    void CancelMatchMeSearch(bool /*returns*/) override {}
};
struct EmptyStore : ILexaroPurchaseService {
    void GetProducts(const Text& /*storefront*/, Answer<Products> callback) override { callback({}); }
    bool CanAfford(const PurchaseItemModel&) override { return false; }
    bool EnsureCanAfford(const PurchaseItemModel&, const Text& /*from*/, const Text& /*trigger*/) override {
        return false;
    }
    void DisplayUpsell(const Text& /*commodityKey*/, int /*missing*/, const Text& /*from*/,
        const Text& /*trigger*/) override {}
    void Buy(Ref<LexaroPurchaseModel> /*purchase*/) override {}
};
struct QuietBoardAds : IBoardAdsController {
    void ShowAd(GameMode, Answer<> onAdShown) override { onAdShown(); }
    void IncrementTurnOpportunities(const GameDetailDto&) override {}
    bool ShowsBanner(const GameDetailDto&) const override { return false; }
};

// Stands in for the server, and applies the player's moves to its own record of the game.
struct MatchServer : GameDataService {
    Ref<GameDetailDto> game;

    void PlayTurn(Ref<GameDetailDto>, Ref<ProcessEventsRequest> turn, GameAnswer) override {
        Apply(turn->Actions);
    }
    void Apply(const std::vector<Ref<ActionBase>>& actions) {
        HxGameProgressManager rules(game);
        rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        for (auto& action : actions) EXPECT_TRUE(rules.ProcessAction(DeepCopy(action)));
        ++game->Version;
    }
    ClassicLexaroDataParcel& Data() { return *GetParcel<ClassicLexaroDataParcel>(game->Data); }
};

struct MatchTest : testing::Test {
    static constexpr int me = 11, other = 22;
    static constexpr int Down = 15;  // from a square to the one below it

    const std::vector<Text> ownLetters{"h", "o", "u", "s", "e", "x", "q"};
    TestGame match;  // what the test prepares here reaches client and server with EnterMatch()
    Ref<MatchServer> server = Make<MatchServer>();
    Ref<LexaroGameService> gameService = Make<LexaroGameService>();
    Ref<LexaroTurnService> turnService;
    std::unique_ptr<BoardModel> board;

    MatchTest() {
        PlayerPrefsProxy::DeleteAll();
        auto user = Make<DeviceUserDto>();
        user->Id = me;
        CommonServiceFactory::GetService<UserService>()->User = user;
        CommonServiceFactory::Register<IDataEventService, DataEventService>();
        CommonServiceFactory::Register<IGameDataService>(server);
        CommonServiceFactory::Register<ILexaroPlayerService, QuietPlayers>();
        CommonServiceFactory::Register<ILexaroProfileService, QuietProfile>();
        CommonServiceFactory::Register<ITriggerService, QuietTriggers>();
        CommonServiceFactory::Register<IDisplayService, QuietDisplay>();
        CommonServiceFactory::Register<IAdsService, QuietAds>();
        CommonServiceFactory::Register<IBoardAdsController, QuietBoardAds>();
        CommonServiceFactory::Register<ILivePVPService, QuietLive>();
        CommonServiceFactory::Register<ILexaroPurchaseService, EmptyStore>();
        CommonServiceFactory::Register<IPeerDataUpdaterService, PeerDataUpdaterService>();
        CommonServiceFactory::Register<ILexaroGameService>(gameService);
        turnService = Make<LexaroTurnService>();
        CommonServiceFactory::Register<ILexaroTurnService>(turnService);
        auto dictionaries = Make<DictionaryService>();
        CommonServiceFactory::Register<IDictionaryService>(dictionaries);
        bool loaded = false;
        dictionaries->UseManager(GameLocale::English_US, false, [&](auto) { loaded = true; });
        Testing::RunUntil([&] { return loaded; });

        match.Start();
        match.Player(0).Rack = ownLetters;
        match.Player(1).Rack = {"c", "a", "t", "s", "e", "e", "e"};
        EnterMatch();
    }
    // Gives the server a copy of `match`, and the client enters it.
    void EnterMatch() {
        server->game = DeepCopy(match.game);
        EnterGame(match.game);
    }
    void EnterGame(Ref<GameDetailDto> record) {
        board = nullptr;
        gameService->Open(record);
        board = std::make_unique<BoardModel>();
    }
    // Lays these letters from the player's rack, from the square on to the right.
    void LayLetters(std::string_view word, int square) {
        for (char letter : word) {
            auto rack = board->Tiles.GetRackTiles();
            auto tile = std::ranges::find(
                rack, std::string(1, letter), [](auto& tile) { return tile->Content.Str(); });
            (*tile)->DragStart();
            (*tile)->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
            ++square;
        }
    }
    void OpponentPlays(Ref<ActionBase> action) { server->Apply({TestGame::By(other, action)}); }
    // The client gets the server's record.
    void ReceiveRecord() { gameService->Match()->UpdateRecord(DeepCopy(server->game)); }
    // The letters on the rack, from left to right.
    std::string Rack() {
        auto rack = board->Tiles.GetRackTiles();
        std::ranges::sort(rack, {}, &TileModel::Index);
        std::string letters;
        for (auto& tile : rack) letters += tile->Content.View();
        return letters;
    }
    // The letters on `length` squares to the right, or with the step Down, with a dot for each free one.
    std::string LettersOn(int square, int length, int step = 1) {
        std::string word;
        for (int i = 0; i < length; ++i) {
            auto tile = board->Tiles.GetTile(square + i * step, TileLayer::BOARD);
            word += tile ? tile->Content.Str() : ".";
        }
        return word;
    }
};

}
