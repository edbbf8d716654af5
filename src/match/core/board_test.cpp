// A match played without a screen.
#include <gtest/gtest.h>

#include "match/core/board_model.h"
#include "match/core/dictionary_service.h"
#include "match/core/game_data.h"
#include "match/core/game_service.h"
#include "match/core/player_data.h"
#include "match/core/rack_order.h"
#include "match/core/turn_data.h"
#include "match/core/turn_service.h"
#include "platform/games/game_data_service.h"
#include "platform/services/user_service.h"
#include "rules/modes/self_play.h"
#include "rules/modes/testing.h"
#include "rules/words/bots/bot_strategies.h"

using namespace Lexaro;
using enum TileAnimationType;

namespace {

constexpr int me = 11, other = 22;

// Moves go to a game of its own, as the server has it.
struct Server : GameDataService {
    Ref<GameDetailDto> game;

    void PlayTurn(Ref<GameDetailDto>, Ref<ProcessEventsRequest> turn, GameAnswer) override { Apply(turn->Actions); }
    void Apply(const std::vector<Ref<ActionBase>>& actions) {
        HxGameProgressManager rules(game);
        rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        for (auto& action : actions) EXPECT_TRUE(rules.ProcessAction(DeepCopy(action)));
        ++game->Version;
    }
    ClassicLexaroDataParcel& Data() { return *GetParcel<ClassicLexaroDataParcel>(game->Data); }
};

struct Board : testing::Test {
    TestGame match;
    Ref<Server> server = Make<Server>();
    Ref<LexaroGameService> game = Make<LexaroGameService>();
    Ref<LexaroTurnService> turns;
    std::unique_ptr<BoardModel> board;

    Board() {
        auto user = Make<DeviceUserDto>();
        user->Id = me;
        CommonServiceFactory::GetService<UserService>()->User = user;
        CommonServiceFactory::Register<IGameDataService>(server);
        CommonServiceFactory::Register<ILexaroGameService>(game);
        turns = Make<LexaroTurnService>();
        CommonServiceFactory::Register<ILexaroTurnService>(turns);
        auto dictionaries = Make<DictionaryService>();
        CommonServiceFactory::Register<IDictionaryService>(dictionaries);
        bool loaded = false;
        dictionaries->UseManager(GameLocale::English_US, false, [&](auto) { loaded = true; });
        while (!loaded) Frame::Step(0.01);

        match.Start();
        match.Player(0).Rack = {"h", "o", "u", "s", "e", "x", "q"};
        match.Player(1).Rack = {"c", "a", "t", "s", "e", "e", "e"};
        server->game = DeepCopy(match.game);
        Enter(match.game);
    }
    void Enter(Ref<GameDetailDto> record) {
        board = nullptr;
        game->InitData(record);
        board = std::make_unique<BoardModel>();
    }
    void Lay(std::string_view word, int square) {
        for (char letter : word) {
            auto rack = board->Tiles.GetRackTiles();
            auto tile = std::ranges::find(rack, std::string(1, letter), [](auto& tile) { return tile->Content.Str(); });
            (*tile)->DragStart();
            (*tile)->Move(square++, TileLayer::BOARD, SNAP);
        }
    }
    void OpponentPlays(Ref<ActionBase> action) { server->Apply({TestGame::By(other, action)}); }
    void Receive() { turns->OnDtoHydrate(Response::Success<GameDetailDto>(DeepCopy(server->game))); }
    std::string Word(int square, int length, int step = 1) {
        std::string word;
        for (int i = 0; i < length; ++i) {
            auto tile = board->Tiles.GetTile(square + i * step, TileLayer::BOARD);
            word += tile ? tile->Content.Str() : ".";
        }
        return word;
    }
};

}

TEST_F(Board, AWordIsSeenThenPlayedAndAnswered) {
    Lay("house", 110);
    auto preview = board->PlaceTurn(false);
    EXPECT_EQ(preview->PlayWordStatus, PlayWordStatus::VALID);
    EXPECT_EQ(board->CurrentScorePip.Score, preview->TurnScore);
    EXPECT_EQ(server->Data().TurnCount(), 0);

    auto turn = board->PlaceTurn(true);
    EXPECT_EQ(turn->PlayWordStatus, PlayWordStatus::PLAYED);
    EXPECT_EQ(turn->TurnScore, preview->TurnScore);
    EXPECT_EQ(server->Data().TurnCount(), 1);
    EXPECT_FALSE(board->Tiles.RackRecall(SNAP));  // it stays, although the rack is not filled yet
    EXPECT_EQ(board->UpdateRack(turn), 5);
    EXPECT_EQ(board->Rules().RackOf(me), server->Data().Players[0].As<LexaroPlayerStateDataParcel>()->Rack);
    EXPECT_EQ(board->PlaceTurn(true)->PlayWordStatus, PlayWordStatus::ERROR_NO_TILES);

    Ref<LexaroTurnData> answer;
    board->EndTurn(turn);
    board->GetOpponentsTurn([&](auto& turn) { answer = turn; });
    match.game = server->game;
    OpponentPlays(match.Word("seat", 10, 7, true));  // makes it houses
    Receive();
    ASSERT_TRUE(answer);
    EXPECT_EQ(Word(115, 4, 15), "seat");
    EXPECT_TRUE(board->Tiles.IsBusy);
    EXPECT_TRUE(board->IsMyTurn());

    board->Reinit();
    EXPECT_EQ(Word(110, 6), "houses");
    EXPECT_EQ(board->Tiles.GetRackTiles().size(), 7u);
}

TEST_F(Board, WhatIsRefusedChangesNothing) {
    Lay("xq", 112);
    auto turn = board->PlaceTurn(true);
    EXPECT_TRUE(turn->HasErrorStatus());
    EXPECT_EQ(server->Data().TurnCount(), 0);
    EXPECT_EQ(board->UpdateRack(turn), 0);
    EXPECT_TRUE(board->Tiles.RackRecall(SNAP));
    EXPECT_EQ(board->Tiles.GetRackTiles().size(), 7u);
}

TEST_F(Board, ExchangedTilesAreReplaced) {
    auto rack = board->Tiles.GetRackTiles();
    auto turn = board->SwapTurn({rack[5], rack[6]});
    EXPECT_EQ(turn->TilesSwapped, 2);
    EXPECT_EQ(board->UpdateRack(turn), 2);
    EXPECT_EQ(board->PassTurn()->PlayWordStatus, PlayWordStatus::ERROR_NOT_YOUR_TURN);
}

TEST_F(Board, ATurnMadeWhileTheBoardWasClosedIsShownFirst) {
    Lay("house", 110);
    board->PlaceTurn(true);
    game->ExitGame();
    match.game = server->game;
    OpponentPlays(match.Word("seat", 10, 7, true));
    Enter(DeepCopy(server->game));
    ASSERT_TRUE(board->OpponentTurnPending());
    EXPECT_EQ(Word(110, 5), "house");
    EXPECT_EQ(Word(115, 4, 15), "....");
    board->GetOpponentsTurn([](auto&) {});
    EXPECT_EQ(Word(115, 4, 15), "seat");
    Enter(DeepCopy(server->game));
    EXPECT_FALSE(board->OpponentTurnPending());
}

TEST_F(Board, TheRackStaysAsThePlayerHasPutIt) {
    SaveRackOrder("saved", {"e", "a", "t", "s"});
    EXPECT_EQ(InRackOrder("saved", {"s", "a", "t", "e", "r"}), (std::vector<Text>{"e", "a", "t", "s", "r"}));
    EXPECT_EQ(InRackOrder("saved", {"s", "x", "e"}), (std::vector<Text>{"e", "s", "x"}));

    auto rack = [&] {
        std::string letters;
        for (int i = 0; i < 7; ++i) letters += board->Tiles.GetTile(i, TileLayer::RACK)->Content.Str();
        return letters;
    };
    board->Tiles.RackSort(Culture::Invariant());
    EXPECT_EQ(rack(), "ehoqsux");
    Enter(match.game);
    EXPECT_EQ(rack(), "ehoqsux");
}

TEST_F(Board, TheEndIsToldOnceAllWasShown) {
    int told = 0;
    auto heard = board->OnGameOver.Connect([&] { ++told; });
    board->Tiles.IsBusy.Set(true);
    board->EndTurn(board->ForfeitTurn());
    EXPECT_TRUE(board->IsGameOver());
    for (int i = 0; i < 5; ++i) Frame::Step(1);
    EXPECT_EQ(told, 0);
    board->Tiles.IsBusy.Set(false);
    for (int i = 0; i < 5; ++i) Frame::Step(1);
    EXPECT_EQ(told, 1);
}

// By the moves of two computer opponents: every letter drawn here has to be the one that the server draws.
TEST_F(Board, AWholeMatchIsTheSameHereAndOnTheServer) {
    auto begin = [] { return NewClassicGame("g2", {me, other}, ClassicBoard(), GameLocale::English_US, 42); };
    std::vector<std::unique_ptr<BaseBot>> bots;
    for (int i = 0; i < 2; ++i) bots.push_back(std::make_unique<AdjustableBot>(0.5));
    auto played = PlayOut(begin(), bots);
    server->game = begin();
    server->Apply({played.posted[0]});
    Enter(DeepCopy(server->game));
    int ended = 0;
    auto heard = board->OnGameOver.Connect([&] { ++ended; });

    auto take = [&](const TransferTile& wanted) {
        for (auto& tile : board->Tiles.GetRackTiles()) {
            if (Tile::IsBlankTile(wanted.Flags) ? tile->IsBlank : tile->Data->Flags() == wanted.Flags) return tile;
        }
        throw InvalidOperation("The letter is not on the rack");
    };
    for (auto& action : std::span(played.posted).subspan(1)) {
        if (action->UserId == other) {
            server->Apply({action});
            Receive();
            continue;
        }
        Ref<LexaroTurnData> turn;
        if (auto play = action.As<PlayTilesAction>()) {
            for (auto& wanted : play->Tiles) {
                auto tile = take(*wanted);
                tile->Move(*wanted->BoardIndex, TileLayer::BOARD, SNAP);
                if (tile->IsBlank) board->Tiles.SetBlankTileLetterValue(*tile, *Tile::GetLetterForFlag(GameLocale::English_US, wanted->Flags));
            }
            turn = board->PlaceTurn(true);
        } else if (auto swap = action.As<SwapTilesAction>()) {
            BoardTiles::TileList tiles;
            for (auto& wanted : swap->Tiles) {
                tiles.push_back(take(*wanted));
                tiles.back()->TryMoveRack(TileLayer::TILE_SWAP_RACK, SNAP);
            }
            turn = board->SwapTurn(tiles);
        } else {
            turn = board->PassTurn();
        }
        ASSERT_EQ(turn->PlayWordStatus, PlayWordStatus::PLAYED);
        board->UpdateRack(turn);
        board->ClearPendingTiles();
        board->EndTurn(turn);
        board->GetOpponentsTurn([&](auto&) {
            board->EndOpponentsTurn();
            board->Tiles.IsBusy.Set(false);
        });
    }
    for (int i = 0; i < 5; ++i) Frame::Step(1);
    EXPECT_EQ(ended, 1);
    for (int seat : {0, 1}) EXPECT_EQ(board->Rules().Game->Players[seat]->Score, played.game->Players[seat]->Score);
    EXPECT_EQ(board->Tiles.GetTilesOfLayer(TileLayer::BOARD).size(), server->Data().BoardState->Tiles().size());
}
