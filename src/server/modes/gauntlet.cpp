// The gauntlet: levels in stages, each of a few boards on which somebody has begun a game.
#include "base/unicode.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/api/records/ladder_routes.h"
#include "platform/foundation/algorithms.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/board_state.h"
#include "rules/modes/gauntlet.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/rack_tiles.h"
#include "server/core/content.h"
#include "server/economy/collections.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/boosts.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/games/opponents.h"
#include "server/modes/ladders.h"
#include "server/players/statistics.h"

namespace Lexaro::Server {

static const Content<LadderFile> gauntletFile{"gauntlet.json", TryCalendar};
static void CloseGame(Call& call, Climb& climb);
static constexpr LadderKind Gauntlet{"gauntlet", gauntletFile, "GAUNTLET_INBOX_TITLE",
    Settings::GauntletWaitPrices, StoreFrontContexts::CooldownBypassGauntlet, "UnlimitedGauntlet", true,
    CloseGame};

int GauntletStep(Database& database, int userId) {
    return StepOn(Gauntlet, database, userId);
}
static constexpr const char* FreeKeep = "FreeEntry.GAUNTLET.LossAversionBypass";

// ---- Boards ----

static Ref<GameDetailDto> NewSoloGame(const Text& id, int userId, GameLocale locale) {
    return NewClassicGame(
        id, {userId}, ReadBoard(ContentFolder() / "rules/boards/classic.txt", locale), locale);
}

// The score above so large a part of those that words which people know can bring there. What a blank brings is the player's luck.
static int ExpectedScore(const Ref<ClassicLexaroDataParcel>& classic, double percentile) {
    std::set<int> scores;
    for (auto& word : FindWordsWithoutBlanks(*classic, classic->Players[0]->UserId)) {
        scores.insert(word->Score);
    }
    return scores.empty() ? 0
                          : *std::next(scores.begin(), std::lround(percentile * double(scores.size() - 1)));
}

static bool HasVowels(const std::vector<Text>& rack, GameLocale locale) {
    return std::ranges::count_if(rack, [&](auto& letter) {
        return letter == Tile::BLANK_LETTER || CharacterMappings::IsVowel(locale, letter);
    }) >= 2;
}

// A computer opponent lays a few words, and goes on until he leaves a board and a rack with which one can do something.
static Ref<GauntletBoard> PrepareBoard(const Text& id, GameLocale locale, double percentile) {
    static constexpr int Words = 4, MostWords = 8, LeastScore = 10;
    auto game = NewSoloGame(id, Opponents().at(0)->UserId, locale);
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game->Data);
    classic->BotDifficultyKey = "MEDIUM";
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(locale));
    manager.ProcessAction(StartOf(*game));
    auto board = Make<GauntletBoard>();
    for (int words = 1; words <= MostWords && board->ExpectedScore == 0 && !game->IsGameOver(); ++words) {
        manager.ProcessAction(ChooseAction(*game));
        const bool isLast = words == MostWords;
        if (words < Words ||
            !(isLast || HasVowels(PlayerOf(*classic, classic->Players[0]->UserId)->Rack, locale))) {
            continue;
        }
        const int score = ExpectedScore(classic, percentile);
        if (isLast || score >= LeastScore) board->ExpectedScore = score;
    }
    board->BoardLayout = classic->BoardLayout;
    board->BoardState = classic->BoardState;
    board->TileBag = classic->TileBag;
    board->Rack = PlayerOf(*classic, classic->Players[0]->UserId)->Rack;
    return board;
}

static std::optional<GauntletPlayerSegment> SegmentOf(Call& call) {
    const auto words = UsualWordScore(call.database, call.userId);
    for (auto& range : GauntletSegmentScoreConfig::Default().SegmentAverageWordScoreRange) {
        if (words && range.Contains(*words)) return range.PlayerSegment;
    }
    return std::nullopt;
}

// A level is as hard as it says for players of the middle. Each rank above them gets boards one rank harder.
static GauntletDifficulty DifficultyFor(
    std::optional<GauntletPlayerSegment> segment, GauntletDifficulty ofLevel) {
    using enum GauntletDifficulty;
    const int harder =
        int(segment.value_or(GauntletPlayerSegment::Medium)) - int(GauntletPlayerSegment::Medium);
    return GauntletDifficulty(std::clamp(int(ofLevel) + harder, int(Easy), int(Extreme)));
}

static Ref<GauntletDataParcel> PrepareLevel(
    Call& call, const LadderStep& level, const Text& gameId, GameLocale locale) {
    const auto config = Settings::GauntletRules();
    auto gauntlet = Make<GauntletDataParcel>();
    gauntlet->PlayerSegment = SegmentOf(call);
    const auto difficulty = DifficultyFor(gauntlet->PlayerSegment, level.Difficulty);
    double percentile = 0;
    for (auto& entry : config->ScorePercentilePerBoardDifficulty) {
        // one that is missing is like the one below
        if (entry->Difficulty <= difficulty) percentile = entry->Percentile;
    }
    gauntlet->BoardIndex = gauntlet->ExtraBoardIndex = -1;
    gauntlet->RemaininigBoardBonus = config->RemainingBoardBonus;
    gauntlet->ExtensionsRemaining = config->AvailablePurchases.at(size_t(level.Boards - 1));
    const int turns = level.Boards + gauntlet->ExtensionsRemaining;
    for (int number = 1; number <= 2 * turns; ++number) {  // in each turn the board may be swapped once
        auto board = PrepareBoard(Concat(gameId, '/', number), locale, percentile);
        board->BoardId = number, board->Difficulty = difficulty;
        (number <= level.Boards ? gauntlet->Boards : gauntlet->ExtraBoards).push_back(board);
        if (number <= level.Boards) gauntlet->TargetScore += board->ExpectedScore;
    }
    return gauntlet;
}

// ---- Games ----

// The last level's game cannot be extended any more.
static void CloseGame(Call& call, Climb& climb) {
    LeaveGame(call, std::exchange(climb.State->GameId, nullptr));
}

static bool IsBeingPlayed(Call& call, const Climb& climb) {
    const auto game = GameStore(call.database).Find(climb.State->GameId);
    return game && !game->IsGameOver();
}

static Ref<Response> CreateGauntletGame(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    auto climb = Climb::Asked(call, Gauntlet, request.TreeClimbKey);
    // nobody escapes a loss by beginning anew
    if (IsBeingPlayed(call, climb)) throw CommonException(Errors::Turns::GameNotPlayable);
    climb.Enter(request);
    CloseGame(call, climb);
    climb.State->GameId = gameId;
    climb.Save();

    auto& level = *climb.Event().Steps[size_t(climb.State->Position)];
    auto gauntlet = PrepareLevel(call, level, gameId, request.Locale);
    gauntlet->TreeClimbKey = climb.Key;
    gauntlet->CurrentLevel = climb.State->Position;
    auto target = Make<TargetScoreDataParcel>();
    target->TargetScore = gauntlet->TargetScore;
    auto turns = Make<TurnLimitDataParcel>();
    turns->TurnLimit = level.Boards;
    turns->StatusOnExpire = GameStatus::Lost;

    auto game = NewSoloGame(gameId, call.userId, request.Locale);
    game->GameMode = GameMode::GAUNTLET;
    game->Data.insert(game->Data.end(), {gauntlet, target, turns});
    game->Config->Modules.insert(
        game->Config->Modules.end(), {"GauntletModule", "TargetScoreModule", "TurnLimitGameModule"});
    using enum BoostType;
    OfferBoosts(*game, 0, {{SwapTileBoost, 1}, {WordRadarBoost, 1}, {WordSpyBoost, 1}, {SwapBoard, 1}});
    NoteRequest(*game, request);
    BeginGame(call, game);
    return KeepGame(call, game);
}

// A loss is taken back when the game is extended.
static void FollowGauntletGame(Call& call, GameDetailDto& game) {
    auto gauntlet = GetParcelOrFail<GauntletDataParcel>(game.Data);
    Climb climb(call, Gauntlet, gauntlet->TreeClimbKey);
    auto& state = *climb.State;
    if (state.GameId != game.GameId) return;
    state.PendingLoss = false, state.NextEntry.reset();
    if (game.IsGameOver() && gauntlet->CurrentScore >= gauntlet->TargetScore) {
        ++state.Position, state.GameId = nullptr;
    } else if (game.IsGameOver() && climb.Banked() == state.Position) {
        climb.StartCooldown();
    } else {
        state.PendingLoss = game.IsGameOver();
    }
    climb.Save();
}

const Mode Gauntlets{
    .GameMode = GameMode::GAUNTLET,
    .KeptBy = BoardGames,
    .Lock = "Lock.Gauntlet",
    .Create = CreateGauntletGame,
    .WhyRefused = WhyRefusedOnBoard<Posted::InGauntlets>,
    .RunOut = NeverRunsOut,
    .Follow = FollowGauntletGame,
    .Pay = PayForTurns,  // the ladder has the prizes
};

// ---- Routes ----

static Ref<LineItemAdjustmentDto> KeepCost(Call& call, const LadderStep& level) {
    return Trade(call).Owns(FreeKeep) > 0 ? LineOf(FreeKeep, 1) : LineOf("Gems", level.KeepGems);
}

static Ref<Response> ListOfGauntlets(Call& call, const Climb& climb) {
    auto tree = Make<LexaroTreeClimbGauntletDto>();
    climb.Describe(*tree);
    tree->StyleId = climb.Event().StyleId, tree->AssetName = climb.Event().AssetName;
    tree->CurrentLevel = climb.State->Position;
    tree->PlayerSegment = SegmentOf(call);
    tree->HasPendingLossAversion = climb.State->PendingLoss;
    for (auto& step : climb.Event().Steps) {
        auto& level = *tree->LevelDefinitions.emplace_back(Make<GauntletLevelDefinition>());
        level.LevelOrder = int(tree->LevelDefinitions.size());
        level.NumberOfBoards = step->Boards;
        level.IsSafeZone = step->SafeZone;
        level.IsHardLevel = step->Difficulty >= GauntletDifficulty::Hard;
        level.LossAversionCost = KeepCost(call, *step);
    }
    auto list = Make<LexaroTreeClimbGauntletResponse>();
    list->Trees = {tree};
    return Response::Success<LexaroTreeClimbGauntletResponse>(list);
}

static Ref<Response> ListGauntlets(Call& call) {
    Climb::PostUnclaimedOfThePast(call, Gauntlet);
    const auto climb = Climb::Current(call, Gauntlet);
    // since gauntlet.json was edited
    const bool losesNothing = climb.Banked() == std::min(climb.State->Position, climb.Goal());
    if (losesNothing && std::exchange(climb.State->PendingLoss, false)) climb.Save();
    return ListOfGauntlets(call, climb);
}

static Ref<Response> AcknowledgeGauntlet(Call& call) {
    auto climb = Climb::Asked(call, Gauntlet, call.names[0]);
    auto answer = Make<LexaroTreeClimbAcknowledgeResponse>();
    answer->LastAcknowledgedScore = std::exchange(climb.State->Acknowledged, climb.State->Position);
    climb.Describe(*(answer->Tree = Make<LexaroTreeClimbDto>()));
    climb.Save();
    return Response::Success<LexaroTreeClimbAcknowledgeResponse>(answer);
}

static Ref<Response> PayAheadInGauntlet(Call& call) {
    auto climb = Climb::Asked(call, Gauntlet, call.names[0]);
    climb.PayAhead(*call.Body<PayAheadRequest>());
    climb.Save();
    return ListOfGauntlets(call, climb);
}

// He pays to stay where he is, or falls back to the safe zone and waits.
static Ref<Response> DecideLoss(Call& call) {
    auto climb = Climb::Asked(call, Gauntlet, call.names[0]);
    const auto request = call.Body<PayAheadRequest>();
    if (!std::exchange(climb.State->PendingLoss, false)) return ListOfGauntlets(call, climb);
    if (!EqualIgnoreCase(call.names[1].View(), "true")) {
        climb.State->Position = climb.Banked();
        climb.StartCooldown();
    } else if (!climb.HasCharm() &&
        !CountVideoPurchase(call, StoreFrontContexts::GauntletLossAversion, request->ListingId)) {
        // No gems when a charm was to do it and has run out on the way, nor for a place from which nobody plays on.
        if (!request->BypassCharmId.Empty() || climb.IsOver()) {
            throw CommonException(LexaroErrors::Gauntlet::PayLossAversionFailed);
        }
        // gauntlet.json may have had more of them
        const int level = std::min(climb.State->Position, climb.Goal() - 1);
        auto cost = KeepCost(call, *climb.Event().Steps[size_t(level)]);
        // he may have used what would make it free at another device
        const Text agreed = call.query.Get("price", "");
        if (!agreed.Empty() && agreed != Concat(int(cost->Quantity), ' ', cost->CommodityKey)) {
            throw CommonException(LexaroErrors::Gauntlet::PayLossAversionFailed);
        }
        Trade(call).Take(cost->CommodityKey, cost->Quantity, LexaroErrors::Gauntlet::PayLossAversionFailed);
    }
    CloseGame(call, climb);
    climb.Save();
    return ListOfGauntlets(call, climb);
}

static Ref<Response> ClaimGauntletPrizes(Call& call) {
    auto climb = Climb::Asked(call, Gauntlet, call.names[0]);
    auto granted = climb.Claim(1, climb.Goal());
    AddPackManiaBonus(call, GameMode::GAUNTLET, *granted);
    climb.Save();
    return Response::Success<TreeClimbRewardResponse>(granted);
}

static Ref<Response> SendToInbox(Call& call) {
    auto climb = Climb::Asked(call, Gauntlet, call.names[0]);
    if (call.Body<TreeClimbClaimMultipleRequest>()->TreeLevel > climb.Banked()) {
        return Response::Failure(LexaroErrors::Gauntlet::NotInSafeZone);
    }
    climb.PostUnclaimed(PackManiaBonus(GameMode::GAUNTLET));
    climb.Save();
    return Response::Success<LexaroUnclaimedRewardsResponse>(Make<LexaroUnclaimedRewardsResponse>());
}

Routes GauntletRoutes() {
    return {
        {Api::ListGauntlets, ListGauntlets},
        {Api::AcknowledgeGauntlet, AcknowledgeGauntlet},
        {Api::PayAheadInGauntlet, PayAheadInGauntlet},
        {Api::DecideGauntletLoss, DecideLoss},
        {Api::ClaimGauntletPrizes, ClaimGauntletPrizes},
        {Api::SendGauntletPrizesToInbox, SendToInbox},
    };
}

}
