/*
 * Plays a game from its start action to its end with bots, and can feed the recorded actions to
 * another game. PlayOut finds the seat of the current player, lets that seat's bot choose, turns
 * the choice into an action and posts it. After each accepted turn it compares tiles and scores
 * with what the game's own records account for. A failure is kept as text in the result, which
 * also ends the loop.
 */
#include "rules/modes/self_play.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro {

// The start action counts too: with it, the 1000th turn makes 1001 actions, and the game is given
// up.
static constexpr size_t MostTurns = 1000;

static ClassicLexaroDataParcel& Rules(const GameDetailDto& game) { return *GetParcelOrFail<ClassicLexaroDataParcel>(game.Data); }

static Ref<ActionBase> ChooseTurn(const GameDetailDto& game, BaseBot& bot, int seat) {
    auto& classic = Rules(game);
    auto locale = *game.GameLocale();
    auto score = [&](int player) { return game.Players[player]->Score; };
    bot.Initialize(BotMoveHelper::CreateRack(locale, classic.Players[seat].As<LexaroPlayerStateDataParcel>()->Rack), classic.BoardLayout, classic.BoardState);
    // The last argument is the bot's lead. Seat 0 compares itself with seat 1, and each other seat
    // with seat 0: at 300 to 280, seat 1 passes -20.
    BotTurn turn = bot.Run(locale, -1, score(seat) - score(seat ? 0 : 1));
    if (turn.turnType == TurnActionType::PlaceWord) {
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::ToTransferTiles(turn.tileSubmissions);
        return play;
    }
    if (turn.turnType == TurnActionType::SwapLetters) {
        auto swap = Make<SwapTilesAction>();
        swap->Tiles = BotMoveHelper::ToTransferTiles(turn.swappingTiles);
        return swap;
    }
    return Make<PassTurnAction>();
}

// How many tiles there are of each letter, by id: in the bag, on the racks and on the board.
static std::array<int, 32> CountTiles(const GameDetailDto& game) {
    auto& classic = Rules(game);
    std::array<int, 32> counts{};
    auto bag = classic.TileBag->AvailableTiles();
    // The bag is a flat list of pairs, an id and its count: {1, 9, 2, 2} adds 9 to letter 1 and 2
    // to letter 2.
    for (size_t i = 0; i < bag.size(); i += 2) counts[bag[i]] += bag[i + 1];
    for (auto& player : classic.Players) {
        for (auto& letter : player.As<LexaroPlayerStateDataParcel>()->Rack) ++counts[*CharacterMappings::LetterId(*game.GameLocale(), letter)];
    }
    // A blank on the board carries the letter it stands for. Counted as that letter, it would look
    // like a lost blank and a new letter.
    for (auto& tile : classic.BoardState->Tiles()) ++counts[tile->IsBlank ? 0 : tile->GetCharacterCode()];
    return counts;
}

static std::string FindBroken(const GameDetailDto& game, const std::array<int, 32>& fullBag) {
    if (CountTiles(game) != fullBag) return "a tile came or went";
    auto& classic = Rules(game);
    for (size_t seat = 0; seat < game.Players.size(); ++seat) {
        auto& player = *game.Players[seat];
        // An offset of -5 and turns of 20 and 12 points must give a score of 27.
        int sum = classic.Players[seat].As<LexaroPlayerStateDataParcel>()->RackTilesOffset;
        for (auto& action : classic.Actions) sum += action->UserId == player.UserId ? action->Score() : 0;
        if (player.Score != sum) return Concat("player ", player.UserId, " has ", player.Score, " points instead of ", sum);
    }
    return "";
}

PlayedGame PlayOut(const Ref<GameDetailDto>& game, std::span<const std::unique_ptr<BaseBot>> bots) {
    PlayedGame played{game, {}, ""};
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    auto apply = [&](const Ref<ActionBase>& action) {
        action->UserId = game->CurrentPlayerId;
        // Game time advances by a minute per action: the start is at minute 0, the first turn at
        // minute 1.
        action->TurnDate = game->StartDate.AddMinutes(double(played.posted.size()));
        if (!manager.ProcessAction(action)) played.broken = "a turn was refused";
        // A refused action is recorded as well, so it is the last one in the list.
        played.posted.push_back(action);
        Rules(*game).Events.clear();
    };
    const auto fullBag = CountTiles(*game);
    apply(StartOf(*game));
    while (!game->IsGameOver() && played.broken.empty()) {
        int seat = int(std::ranges::find(game->Players, game->CurrentPlayerId, [](auto& player) { return player->UserId; }) - game->Players.begin());
        apply(ChooseTurn(*game, *bots[seat], seat));
        if (played.broken.empty()) played.broken = FindBroken(*game, fullBag);
        if (played.posted.size() > MostTurns) played.broken = "it does not end";
    }
    return played;
}

void Replay(const Ref<GameDetailDto>& game, std::span<const Ref<ActionBase>> posted) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    // Processing can write to an action, so the recorded ones are copied and stay usable.
    for (auto& action : posted) manager.ProcessAction(DeepCopy(action));
}

}
