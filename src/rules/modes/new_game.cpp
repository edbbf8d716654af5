/*
 * Builds the data of a game before any manager runs it. NewGame makes the players and the header,
 * NewClassicGame puts the board, the bag and the classic player states on top, and AddBoosts and
 * AddPowerMeter append further parcels. Parcels in Data and module names in Config belong
 * together, so functions that add a module add its data, too. The extras have to be added before
 * the action from MakeStartAction is processed, and the players must exist before AddBoosts runs.
 */
#include "rules/modes/new_game.h"

#include "base/files.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/board_design.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

// Throws if the file can't be read, so callers get a layout or an exception. The design contains
// only the board; the letters come from the locale and the mode.
Ref<BoardLayout> ReadBoard(const std::filesystem::path& design, GameLocale locale, GameMode mode) {
    auto file = ReadFile(design);
    if (!file) throw IoError("Cannot read " + design.string());
    auto layout = ReadBoardDesign(AsChars(*file));
    layout->TileBagState = LetterSets::NewBag({locale, GameType::LEXARO, mode});
    return layout;
}

Ref<GameDetailDto> NewGame(const Text& id, const std::vector<int>& playerIds, GameType type, GameMode mode,
    GameLocale locale, int seed) {
    auto game = Make<GameDetailDto>();
    game->GameId = id;
    game->Version = 1;
    game->GameType = type;
    game->GameMode = mode;
    game->Status = GameStatus::Playing;
    game->StartDate = Clock::Instance()->ServerTime();
    game->Config = Make<GameModuleConfig>();
    for (int userId : playerIds) game->Players.emplace_back(Make<PlayerStateBase>())->UserId = userId;
    // Throws if there are no players, since a game needs someone to begin.
    game->CurrentPlayerId = playerIds.at(0);

    auto header = Make<GameHeaderDataParcel>();
    header->Locale = locale;
    // The seed in the header is never 0. An explicit seed is used as it is, otherwise the id
    // supplies one, and if that happens to be 0, it becomes 1.
    header->RandomSeed = seed ? seed : StringToSeed(id);
    if (header->RandomSeed == 0) header->RandomSeed = 1;
    game->Data = {header};
    return game;
}

Ref<GameDetailDto> NewClassicGame(
    const Text& id, const std::vector<int>& playerIds, Ref<BoardLayout> layout, GameLocale locale, int seed) {
    auto game = NewGame(id, playerIds, GameType::LEXARO, GameMode::CLASSIC, locale, seed);
    game->Config->Modules = {"ClassicLexaroGameModule"};

    auto classic = Make<ClassicLexaroDataParcel>();
    classic->Locale = locale;
    classic->BoardLayout = layout;
    classic->BoardState = Make<BoardState>(*layout);
    // Games may share a layout, but each draws from its own bag. Without the copy, letters taken
    // in one game would be missing in the others.
    classic->TileBag = DeepCopy(layout->TileBagState);
    classic->CloseGameScoreDeltaThreshold = 10;
    for (int userId : playerIds) {
        // These are separate from the records in game->Players, but in the same order, so an index
        // means the same player in both lists.
        classic->Players.emplace_back(Make<LexaroPlayerStateDataParcel>())->UserId = userId;
    }
    game->Data.push_back(classic);
    return game;
}

void AddBoosts(GameDetailDto& game, int freeUses) {
    using enum BoostType;
    AddBoosts(game, freeUses,
        /*usesPerTurn=*/
        {{QuickWordV2Boost, 8}, {SwapTileBoost, 3}, {BlankTileBoost, 2}, {WordRadarBoost, 3},
            {WordSpyBoost, 3}, {ScholarBoost, 1}});
}

void AddBoosts(GameDetailDto& game, int freeUses, OrderedMap<BoostType, int> usesPerTurn) {
    auto boosts = Make<BoostsDataParcel>();
    // The parameter is empty after the move. The code below must read the limits from the parcel.
    boosts->MaxUsesPerTurn = std::move(usesPerTurn);
    auto hintTypes = std::vector{BoostType::QuickWordV2Boost, BoostType::QuickWordBoost,
        BoostType::WordSpyBoost, BoostType::SwapTileBoost};
    // Hints are offered only for boosts that were selected. With the default limits,
    // QuickWordBoost drops out and the other three stay.
    std::erase_if(hintTypes, [&](BoostType type) { return !boosts->MaxUsesPerTurn.Contains(type); });
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostStorefrontContext = StoreFrontContexts::GameBoosts(game.GameType, game.GameMode);
    boosts->MaxRackBlankTiles = 2;
    // Turns off the rule for beginners (see RackBoosts). It depends on statistics that may differ between
    // client and server, which would then draw different letters.
    boosts->UniqueBoostsFromStart = -2;
    LimitQuickWords(*boosts);
    // Every player gets separate entries, because free uses and video ads are counted per player
    // and boost.
    for (auto& player : game.Players) {
        boosts->BoostsAvailablePerUser.Set(player->UserId, boosts->BoostsAvailable);
        boosts->HintsAvailablePerUser.Set(player->UserId, hintTypes);
        boosts->MaxUsesPerTurnPerUser.Set(player->UserId, boosts->MaxUsesPerTurn);
        for (BoostType type : boosts->BoostsAvailable) {
            boosts->FreebiesLeft[player->UserId].Set(type, freeUses);
            boosts->VideoAdUsagesLeft[player->UserId].Set(type, 1);
        }
    }
    // These two parcels are added whichever boosts were selected, while the one for swapping tiles
    // depends on the selection. A second call of AddBoosts would add parcels and the module again.
    game.Data.insert(game.Data.end(), {boosts, Make<QuickWordV2DataParcel>(), Make<WordSpyDataParcel>()});
    if (boosts->MaxUsesPerTurn.Contains(BoostType::SwapTileBoost)) {
        game.Data.push_back(Make<SwapTilesV2DataParcel>());
    }
    game.Config->Modules.push_back("LexaroBoostModule");
}

void LimitQuickWords(BoostsDataParcel& boosts) {
    // The limits are the default values of the config record, so they are defined in one place.
    const LexaroBoostThresholdsConfig limits;
    boosts.MinPercentOfAvgScoreQuickWord = limits.MinPercentOfAvgScoreQuickWord;
    boosts.MaxPercentOfAvgScoreQuickWord = limits.MaxPercentOfAvgScoreQuickWord;
    boosts.AbsMinQuickWordScore = limits.AbsMinQuickWordScore;
    boosts.AbsMaxQuickWordScore = limits.AbsMaxQuickWordScore;
}

// Most moves score little, so the lower levels cover smaller ranges of scores. The highest level is only for
// the best move.
void AddPowerMeter(GameDetailDto& game) {
    auto meter = Make<WordPowerMeterDataParcel>();
    auto addLevel = [&](int moves, int level, float upTo) {
        auto& step = *meter->Data.emplace_back(Make<WordPowerMeterData>());
        // The new step is already in the list, so the ids begin with 1.
        step.Id = int(meter->Data.size());
        step.Count = moves;
        step.Value = level;
        step.Percent = upTo;
    };
    // If only one move is possible, it is the best.
    addLevel(/*moves=*/1, /*level=*/10, /*upTo=*/1);
    // Ten limits give the levels 1 to 10. A step begins where the previous one ends: 0.3 lies
    // between 0.28 and 0.39 and thus belongs to level 5. The limits must keep rising.
    for (int level = 0; float upTo : {0.05f, 0.11f, 0.19f, 0.28f, 0.39f, 0.51f, 0.65f, 0.81f, 0.999f, 1.f}) {
        ++level;
        addLevel(/*moves=*/2, level, upTo);
    }
    // The same as the largest number of moves among the steps above.
    meter->MaxPowerCount = 2;
    game.Data.push_back(meter);
}

Ref<StartGameAction> MakeStartAction(const GameDetailDto& game) {
    auto start = Make<StartGameAction>();
    // The player who begins is also the one who sends the action. OverTimeGameModule relies on
    // this when it looks for the starter, and it creates its clocks from the list of players.
    start->UserId = game.CurrentPlayerId;
    start->GameId = game.GameId;
    for (auto& player : game.Players) start->Players.push_back(player->UserId);
    return start;
}

}
