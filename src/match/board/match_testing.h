// For tests of matches on the screen, against the real server or a Referee.
#pragma once
#include <gtest/gtest.h>

#include "engine/hand.h"
#include "match/board/testing.h"
#include "match/core/game_data_service.h"
#include "match/core/turn_data.h"
#include "platform/games/api/game_events.h"
#include "rules/modes/testing.h"

namespace Lexaro {

// A clock that goes on with the frames.
struct FrameClock : StoppedClock {
    DateTime ServerTime() override { return Now.AddSeconds(Frame::RealNow()); }
    DateTime DeviceTime() override { return ServerTime(); }
};

// Stands in for the server, so that the test decides about the racks and the opponents' turns.
struct Referee : GameDataService, TestGame {
    using TestGame::Start;
    static constexpr int Opponent = 12;
    bool isSilent = false;  // moves take effect, but the client gets no answers
    void ApplyActions(const std::vector<Ref<ActionBase>>& actions) {  // in the server's record
        for (auto& action : actions) {
            auto copy = DeepCopy(action);
            // The copy lacks what an extension adds. A real server reads that from the store's listing.
            if (auto extension = action.As<ExtendGameAction>()) {
                copy = Make<ExtendGameAction>(*extension);
                game->Status = GameStatus::Playing;
            }
            EXPECT_TRUE(manager->ProcessAction(copy));
        }
        ++game->Version;
    }
    void NotifyClient() {  // sends the record to the client
        GamesUpdatedEvent::Raise(std::vector{game->GameId}, std::vector{DeepCopy(game)}, std::vector<int>());
    }
    void PlayTurn(Ref<GameDetailDto>, Ref<ProcessEventsRequest> turn, GameAnswer) override {
        ApplyActions(turn->Actions);
    }
    void PlayTurnNow(Ref<GameDetailDto>, Ref<ProcessEventsRequest> turn, GameAnswer answer) override {
        ApplyActions(turn->Actions);
        if (isSilent) return _unanswered.push_back(std::move(answer));
        GetGameFromServer(game->GameId, std::move(answer), false);
    }
    void OnGameResultsShown(const Text&, GameAnswer answer) override {
        if (isSilent) return _unanswered.push_back(std::move(answer));
        answer(Kindrel::Response::Success<GameDetailDto>(nullptr));
    }
    void GetGameFromServer(const Text&, GameAnswer answer, bool) override {
        NotifyClient();
        answer(Kindrel::Response::Success<GameDetailDto>(DeepCopy(game)));
    }

private:
    std::vector<GameAnswer> _unanswered;  // an answer that is destroyed would report a failure
};

struct Match : testing::Test, RunningMatch {
    static int TilesOnBoard() { return int(Board().Tiles.GetTilesOfLayer(TileLayer::BOARD).size()); }
    static int TilesInRecord() { return int(Board().Rules().Classic->BoardState->Tiles().size()); }
    // The turns so far. Those of the player are named by their type, all others are "*".
    static std::string Turns() {
        std::string turns;
        for (auto& turn : Service<ILexaroTurnService>()->Turns()) {
            const bool isOwn = turn->CurrentPlayer() == CurrentPlayer::SELF;
            turns += Concat(turns.empty() ? "" : " ", isOwn ? EnumName(turn->TurnType) : Text("*"));
        }
        return turns;
    }
    static std::string Sorted(std::string letters) {
        std::ranges::sort(letters);
        return letters;
    }
    // Presses a key, or types letters one after the other, and waits until the board has reacted.
    void PressKey(Key key, double seconds = 0.5) {
        Hand::Press(key);
        Wait(seconds);
    }
    void TypeLetters(std::string_view letters, double secondsEach = 0.3) {
        for (char letter : letters) {
            Hand::Type(std::string(1, letter));
            Wait(secondsEach);
        }
    }
    Ref<GameDetailDto> GameOnServer(const Text& gameId) {
        Ref<ResponseOf<GameDetailDto>> answer;
        Service<IGameDataService>()->GetGameFromServer(
            gameId, [&](const auto& response) { answer = response; });
        WaitUntil([&] { return answer != nullptr; });
        EXPECT_TRUE(answer->IsSuccess);
        return answer->Data;
    }
    // Starts the client with a Referee in place of the server.
    Ref<Referee> StartWithReferee() {
        allowsClientErrors = true;  // the real server doesn't know the referee's games
        Start();
        auto referee = Make<Referee>();
        CommonServiceFactory::Register<IGameDataService>(referee);
        CommonServiceFactory::Register<IClock, FrameClock>();
        return referee;
    }
    void PlayWord() {
        ASSERT_TRUE(LayWord());
        Tap("Play");
        AwaitState(BoardManagerStates::TILES_ANIMATE);
    }
};

}
