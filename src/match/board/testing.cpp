/*
 * Drives a running client from a test: it creates and enters a match, reads the board model, and
 * plays by posting pointer events. The class stores no board. Manager() looks it up in the live
 * scenes at each call and throws if there is none, and Board() goes through it. So the client has
 * to be started and a match entered before a test reads the rack, lays tiles or waits for a turn.
 */
#include "match/board/testing.h"

#include "engine/hand.h"
#include "engine/scene.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/hud/letter_count.h"
#include "match/board/board_scene.h"
#include "match/board/view/drop_targets.h"
#include "match/core/game_data.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/move_generator.h"

namespace Lexaro {

using enum BoardManagerStates;

namespace {

BoardScene* FindScene() {
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            if (auto* board = root->Get<BoardScene>()) return board;
        }
    }
    return nullptr;
}

IBoardManager* FindManager() {
    auto* scene = FindScene();
    return scene ? scene->BoardManager() : nullptr;
}

}

// ---- Entering a match ----

void RunningMatch::StartWithSeed(int seed) {
    Start();
    Wait(1);  // the server must have answered the requests of the start before it gets the seed
    ControlServer(Concat("seed=", seed));
}

void RunningMatch::StartMatch(GameMode mode, int seed) {
    StartWithSeed(seed);
    EnterGame(CreateGame(mode)->GameId);
}

// Turns the callback of the service into a blocking call: the lambda stores the answer in a local
// variable, and the wait ends once it is set. A refused request throws, so a failure never reaches
// the caller as a game.
Ref<GameDetailDto> RunningMatch::CreateGame(GameMode mode, std::vector<int> opponents, GameLocale locale) {
    auto request = Make<LexaroGameCreateRequest>();
    request->GameMode = mode;
    request->Locale = locale;
    LexaroGameCreateRequest::OpponentList opponentList;
    for (int userId : opponents) {
        opponentList.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
    }
    request->SetOpponents(opponentList);
    Ref<ResponseOf<GameDetailDto>> answer;
    Service<IGameDataService>()->CreateGame(request, [&](const auto& response) { answer = response; });
    WaitUntil([&] { return answer != nullptr; });
    if (!answer->IsSuccess) throw InvalidOperation("The server has not created the game");
    // The versus screen does this, too. Otherwise, the way to the board would lead to that screen.
    Service<ILexaroTurnService>()->SaveTurn(answer->Data->GameId, "0");
    return answer->Data;
}

void RunningMatch::EnterGame(const Text& gameId, Where where) {
    Service<INavigationService> navigation;
    Service<IGameDataService> games;
    WaitUntil([&] { return !navigation->IsBusy() && games->GetGameById(gameId); }, DefaultLimit, where);
    // Empty means no answer yet, false means a refusal. With a plain bool, a refusal would look
    // like waiting and run into the limit.
    std::optional<bool> hasEntered;
    navigation->NavigateToGame(
        games->GetGameById(gameId), false, [&](bool success) { hasEntered = success; });
    WaitUntil([&] { return hasEntered.has_value(); }, DefaultLimit, where);
    if (!*hasEntered) throw InvalidOperation("The game could not be entered");
    // A tile in slot 6 is dealt after 6 * 0.05 = 0.3 seconds and then moves for 0.3 more, see
    // TileAnimator::Deal().
    Wait(0.6);  // until the rack has appeared
}

void RunningMatch::ShowGame(const Ref<GameDetailDto>& game) {
    WaitUntil([] { return FindScene() != nullptr; });
    FindScene()->Enter(game, nullptr, /*quick=*/false, /*deeplink=*/false);
    WaitUntil([] { return IsOnBoard(); });
}

// ---- The match ----

bool RunningMatch::IsOnBoard() {
    return FindManager();
}

IBoardManager& RunningMatch::Manager() {
    if (auto* manager = FindManager()) return *manager;
    throw InvalidOperation("No match is on the screen");
}

std::string RunningMatch::Rack() {
    std::string letters;
    for (int slot = 0; slot < BoardTiles::RackPositions; ++slot) {
        auto tile = Board().Tiles.GetTile(slot, TileLayer::RACK);
        if (!tile) {
            letters += ".";
        } else {
            letters += tile->IsBlank ? "_" : tile->Content.Str();
        }
    }
    return letters;
}

void RunningMatch::AwaitState(BoardManagerStates state, Where where) {
    // IsOnBoard() has to come first, because Manager() throws without a match. So this may be
    // called before the board has appeared.
    WaitUntil([&] { return IsOnBoard() && Manager().State() == state; }, DefaultLimit, where);
}

void RunningMatch::AwaitTurn(Where where) {
    // For the player's turn, the state alone isn't enough, because the tiles may still be busy.
    // The end of the match counts at once.
    WaitUntil(
        [] {
            auto state = Manager().State();
            const bool isOver = state == ROUND_OVER || state == GAME_OVER;
            return isOver || (state == READY_SELF_PLAYER && !Board().Tiles.IsBusy);
        },
        60, where);
}

void RunningMatch::AwaitRack(Where where) {
    AwaitTurn(where);
    Wait(0.6);
}

void RunningMatch::GiveUp(Where where) {
    ChooseInMenu({"Resign", "ConfirmResign"}, where);
    WaitUntil([] { return Board().IsGameOver(); }, DefaultLimit, where);
}

// Letters that have no index in the dictionary's locale are left out, so the generator works with
// a shorter rack. Of several moves with the same score, the first one wins.
Text RunningMatch::BestWord() {
    auto& rules = Board().Rules();
    auto& words = *rules.Dictionary->Dawg();
    auto& layout = *rules.Classic->BoardLayout;
    RackLetters rack;
    for (auto& letter : rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId)) {
        if (const int index = Dawg::LetterToIndex(letter, words.Locale()); index >= 0) rack.push_back(index);
    }
    AllValidMovesFilter validMoves(layout);
    GenerateMoves(words, layout, rules.Classic->BoardState->FlagsBySquare(layout), rack, validMoves);
    const auto best = std::ranges::max_element(validMoves.Moves, {}, &Move::score);
    return best == validMoves.Moves.end() ? Text("") : best->word;
}

// ---- With the pointer ----

Vec2 RunningMatch::PositionOf(TileLayer layer, int index) {
    auto* target = TileDropManager::GetDropTarget(layer, index);
    if (!target) {
        throw InvalidOperation(Concat("There is no ", EnumName(layer), " ", index, " on the screen"));
    }
    return Hand::Middle(*target->node);
}

void RunningMatch::Drag(Vec2 from, Vec2 to) {
    using Event = Input::Event;
    // A frame runs after each event, so that the client gets press, move and release one after the
    // other. With two equal positions this is a tap, which is how TapAt() uses it.
    for (auto [kind, at] : {std::pair{Event::Down, from}, {Event::Move, to}, {Event::Up, to}}) {
        Input::Post({kind, Input::Mouse, at});
        Frame();
    }
}

// With asBlank, the first blank on the rack is taken, and the letter matters only later, in the
// choice. Otherwise it is the first tile with this letter.
void RunningMatch::LayTile(const Text& letter, int square, bool asBlank) {
    const auto rack = Board().Tiles.GetRackTiles();
    const auto validMoves = std::ranges::find_if(
        rack, [&](auto& tile) { return asBlank ? tile->IsBlank : tile->Content == letter; });
    if (validMoves == rack.end()) throw InvalidOperation(Concat("There is no ", letter, " in ", Rack()));
    const auto tile = *validMoves;
    Drag(PositionOf(TileLayer::RACK, tile->Index), PositionOf(TileLayer::BOARD, square));
    // The drag changes this same tile object, so its Index now has to be the square, no longer the
    // slot. A tile that went back to the rack fails at IsBoard(), even if slot and square have the
    // same number.
    if (!tile->IsBoard() || tile->Index != square) {
        const auto obstacle =
            Hand::Obstacle(TileDropManager::GetDropTarget(TileLayer::BOARD, square)->node->Path());
        throw InvalidOperation(Concat("The tile has not gone to its square: ", tile->ToString(),
            obstacle.empty() ? "" : ". ", obstacle));
    }
    if (!asBlank) return;
    // The player chooses the blank's letter.
    Wait(0.4);
    for (auto* choice : AwaitNode("Lexaro_BlankTile/Card/Letters").GetInChildren<CountVM>()) {
        if (choice->Model()->letter == letter) TapAt(Hand::Middle(*choice->node));
    }
    WaitUntil([] { return !Board().Tiles.IsBusy; });
}

// Lets a bot choose a word for the player's rack, then lays its tiles one by one with the pointer.
// If the bot's turn is of another kind, this returns before a tile has moved.
bool RunningMatch::LayWord(double skill) {
    auto& rules = Board().Rules();
    auto game = Service<ILexaroGameService>()->Game();
    AdjustableBot bot(skill);
    auto rack = BotMoveHelper::CreateRack(game->GameLocale, rules.RackOf(game->SelfUserId));
    bot.Initialize(rack, rules.Classic->BoardLayout, rules.Classic->BoardState);
    BotTurn turn = bot.Run(game->GameLocale);
    if (turn.turnType != TurnActionType::PlaceWord) return false;
    for (auto& tile : BotMoveHelper::ToTransferTiles(turn.tileSubmissions)) {
        LayTile(*Tile::GetLetterForFlag(game->GameLocale, tile->Flags), *tile->BoardIndex,
            Tile::IsBlankTile(tile->Flags));
    }
    return true;
}

void RunningMatch::PlayAWord(double skill, Where where) {
    if (!LayWord(skill)) throw InvalidOperation(Concat("No word can be laid with ", Rack()));
    Tap("Play", where);
    // The state must first leave the player's turn. Otherwise AwaitTurn() could return at once,
    // still in the turn that was just played.
    WaitUntil([] { return Manager().State() != READY_SELF_PLAYER; }, 30, where);
    AwaitTurn(where);
}

void RunningMatch::ChooseInMenu(std::initializer_list<std::string_view> buttons, Where where) {
    Tap("Menu", where);
    for (auto button : buttons) {
        Wait(0.35);  // the menu takes no taps while it is opening
        Tap(button, where);
    }
}

}
