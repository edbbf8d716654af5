#include "rules/modes/new_game.h"

#include "base/files.h"
#include "metagame/api/store_front_contexts.h"
#include "platform/foundation/algorithms.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/board_design.h"
#include "rules/board/letter_sets.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Lexaro {

Ref<BoardLayout> ReadBoard(const std::filesystem::path& design, GameLocale locale, GameMode mode) {
    auto file = ReadFile(design);
    if (!file) throw IoError("Cannot read " + design.string());
    auto layout = ReadBoardDesign(AsChars(*file));
    layout->TileBagState = LetterSets::NewBag({locale, GameType::LEXARO, mode});
    return layout;
}

Ref<GameDetailDto> NewClassicGame(const Text& id, const std::vector<int>& players, Ref<BoardLayout> layout, GameLocale locale, int seed) {
    auto game = Make<GameDetailDto>();
    game->GameId = id;
    game->Version = 1;
    game->GameType = GameType::LEXARO;
    game->GameMode = GameMode::CLASSIC;
    game->Status = GameStatus::Playing;
    game->StartDate = Clock::Instance()->ServerTime();
    game->Config = Make<GameModuleConfig>();
    game->Config->Modules = {"ClassicLexaroGameModule"};

    auto header = Make<GameHeaderDataParcel>();
    header->Locale = locale;
    header->RandomSeed = seed ? seed : StringToSeed(id);
    if (header->RandomSeed == 0) header->RandomSeed = 1;

    auto classic = Make<ClassicLexaroDataParcel>();
    classic->Locale = locale;
    classic->BoardLayout = layout;
    classic->BoardState = Make<BoardState>(*layout);
    classic->TileBag = DeepCopy(layout->TileBagState);

    for (int userId : players) {
        game->Players.push_back(Make<PlayerStateBase>());
        game->Players.back()->UserId = userId;
        classic->Players.push_back(Make<LexaroPlayerStateDataParcel>());
        classic->Players.back()->UserId = userId;
    }
    game->CurrentPlayerId = players.at(0);
    game->Data = {header, classic};
    return game;
}

void OfferBoosts(GameDetailDto& game, int freeUses) {
    using enum BoostType;
    auto boosts = Make<BoostsDataParcel>();
    boosts->BoostsAvailable = {SwapTileBoost, QuickWordBoost, BlankTileBoost};
    boosts->HintsAvailable = {WordHintBoost, WordRadarBoost, VadiRiveerBoost};
    boosts->BoostStorefrontContext = StoreFrontContexts::GameBoosts(game.GameType, game.GameMode);
    // A quick word is a little below what the player is used to.
    boosts->MinPercentOfAvgScoreQuickWord = 0.4f;
    boosts->MaxPercentOfAvgScoreQuickWord = 0.85f;
    boosts->AbsMinQuickWordScore = 10;
    boosts->AbsMaxQuickWordScore = 30;
    boosts->MaxRackBlankTiles = 2;
    for (auto& player : game.Players) {
        for (auto& offered : {boosts->BoostsAvailable, boosts->HintsAvailable}) {
            for (BoostType type : offered) boosts->FreebiesLeft[player->UserId].Set(type, freeUses);
        }
    }
    game.Data.push_back(boosts);
    game.Config->Modules.push_back("LexaroBoostModule");
}

Ref<StartGameAction> StartOf(const GameDetailDto& game) {
    auto start = Make<StartGameAction>();
    start->UserId = game.CurrentPlayerId;
    start->GameId = game.GameId;
    for (auto& player : game.Players) start->Players.push_back(player->UserId);
    return start;
}

}
