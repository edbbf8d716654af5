// The gauntlet: a ladder of levels in stages. In a level, the player takes one turn on each of several
// boards, on which a game has already begun.
#include "base/unicode.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/api/records/ladder_routes.h"
#include "platform/foundation/random_choices.h"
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

static void PrepareGauntlet(LadderFile& file) {
    PrepareLadder("gauntlet", file);
    for (int index = 0; auto& event : file.Events) {
        const bool hasBoards =
            std::ranges::all_of(event->Steps, [](auto& level) { return level->Boards > 0; });
        if (!hasBoards || !event->Steps[0]->SafeZone) {
            throw FormatError(Concat(
                "Events[", index, "]: the first level needs \"SafeZone\": true, and each needs Boards"));
        }
        ++index;
    }
}

static const Content<LadderFile> gauntletFile{"gauntlet.json", PrepareGauntlet};
static void CloseGame(Call& call, Climb& climb);
static constexpr LadderKind GauntletLadder{
    .Name = "gauntlet",
    .File = gauntletFile,
    .InboxTitle = "GAUNTLET_INBOX_TITLE",
    .WaitPrices = Settings::GauntletWaitPrices,
    .VideoStorefront = StoreFrontContexts::CooldownBypassGauntlet,
    .CharmGroup = "UnlimitedGauntlet",
    .BanksAtSafeZones = true,
    .HoursToFinish = 96,  // a level has no clock, and may stay open for days
    .EndGame = CloseGame,
};

int GauntletStep(Database& database, int userId) {
    return PositionOn(GauntletLadder, database, userId);
}
static constexpr const char* FreeKeepKey =
    "FreeEntry.GAUNTLET.LossAversionBypass";  // replaces gems in PriceForKeeping

// ---- Boards ----

static Ref<GameDetailDto> NewSoloGame(const Text& id, int userId, GameLocale locale) {
    return NewClassicGame(
        id, {userId}, ReadBoard(ContentFolder() / "rules/boards/classic.txt", locale), locale);
}

// The different scores that common words bring, the lowest first. Blanks aren't used, because what they add
// is the player's luck.
static std::vector<int> FindScores(const Ref<ClassicLexaroDataParcel>& classic) {
    std::set<int> scores;
    for (auto& word : FindWordsWithoutBlanks(*classic, classic->Players[0]->UserId)) {
        scores.insert(word->Score);
    }
    return {scores.begin(), scores.end()};
}

// The score that the player is expected to reach: this percentile of the scores, or 0 if there are none.
static int ExpectedScore(const std::vector<int>& scores, double percentile) {
    if (scores.empty()) return 0;
    // The settings may have a wrong percentile, such as 30 instead of 0.3.
    const double share = std::clamp(percentile, 0.0, 1.0);
    return scores[size_t(std::lround(share * double(scores.size() - 1)))];
}

// Blanks count as vowels.
static bool HasEnoughVowels(const std::vector<Text>& rack, GameLocale locale) {
    static constexpr int MinVowels = 2;
    const auto vowels = std::ranges::count_if(rack, [&](auto& letter) {
        return letter == Tile::BLANK_LETTER || CharacterMappings::IsVowel(locale, letter);
    });
    return vowels >= MinVowels;
}

// Returns a board on which a computer player has laid a few words. It lays more until the board and the rack
// allow a decent score. If no word fits in the end, ExpectedScore is 0.
static Ref<GauntletBoard> TryToPrepareBoard(const Text& id, GameLocale locale, double percentile) {
    static constexpr int MinWords = 4, MaxWords = 8, MinScore = 10;
    // Easy boards have a lower percentile, but are judged by this one. Otherwise, the computer player would
    // lay eight words on most of them.
    static constexpr double MinJudgedPercentile = 0.45;
    auto game = NewSoloGame(id, Opponents().at(0)->UserId, locale);
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game->Data);
    classic->BotDifficultyKey = "MEDIUM";
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(locale));
    manager.ProcessAction(MakeStartAction(*game));
    auto board = Make<GauntletBoard>();
    for (int words = 1; words <= MaxWords && board->ExpectedScore == 0 && !game->IsGameOver(); ++words) {
        manager.ProcessAction(ChooseAction(*game));
        const bool isLast = words == MaxWords;
        if (words < MinWords) continue;
        if (!isLast && !HasEnoughVowels(PlayerOf(*classic, classic->Players[0]->UserId)->Rack, locale)) {
            continue;
        }
        const auto scores = FindScores(classic);
        const bool isGoodEnough =
            ExpectedScore(scores, std::max(percentile, MinJudgedPercentile)) >= MinScore;
        if (isLast || isGoodEnough) board->ExpectedScore = ExpectedScore(scores, percentile);
    }
    board->BoardLayout = classic->BoardLayout;
    board->BoardState = classic->BoardState;
    board->TileBag = classic->TileBag;
    board->Rack = PlayerOf(*classic, classic->Players[0]->UserId)->Rack;
    return board;
}

// Prepares a board on which a word fits, because the player can neither pass nor exchange tiles there.
static Ref<GauntletBoard> PrepareBoard(const Text& id, GameLocale locale, double percentile) {
    static constexpr int MaxAttempts = 10;
    auto board = TryToPrepareBoard(id, locale, percentile);
    for (int attempt = 2; board->ExpectedScore == 0 && attempt <= MaxAttempts; ++attempt) {
        // The tiles are drawn with the id as seed, so another board needs another id.
        board = TryToPrepareBoard(Concat(id, '/', attempt), locale, percentile);
    }
    return board;
}

static std::optional<GauntletPlayerSegment> FindPlayerSegment(Call& call) {
    const auto usualWordScore = UsualWordScore(call.database, call.userId);
    for (auto& range : GauntletSegmentScoreConfig::Default().SegmentAverageWordScoreRange) {
        if (usualWordScore && range.Contains(*usualWordScore)) return range.PlayerSegment;
    }
    return std::nullopt;
}

// `levelDifficulty` is for players of the middle segment. Players in higher segments get more difficult
// boards, those in lower segments easier ones.
static GauntletDifficulty DifficultyForSegment(
    std::optional<GauntletPlayerSegment> segment, GauntletDifficulty levelDifficulty) {
    using enum GauntletDifficulty;
    const int stepsHarder =
        int(segment.value_or(GauntletPlayerSegment::Medium)) - int(GauntletPlayerSegment::Medium);
    return GauntletDifficulty(std::clamp(int(levelDifficulty) + stepsHarder, int(Easy), int(Extreme)));
}

static Ref<GauntletDataParcel> PrepareLevel(
    Call& call, const LadderStep& level, const Text& gameId, GameLocale locale) {
    const auto config = Settings::GauntletRules();
    auto gauntlet = Make<GauntletDataParcel>();
    gauntlet->PlayerSegment = FindPlayerSegment(call);
    const auto difficulty = DifficultyForSegment(gauntlet->PlayerSegment, level.Difficulty);
    // Analytics use this as the level's id. For example, 203 stands for three medium boards.
    gauntlet->BoardDistributionConfigId = int(difficulty) + level.Boards;
    double percentile = 0;
    for (auto& entry : config->ScorePercentilePerBoardDifficulty) {
        // If the entry for this difficulty is missing, the one below it is used.
        if (entry->Difficulty <= difficulty) percentile = entry->Percentile;
    }
    gauntlet->BoardIndex = gauntlet->ExtraBoardIndex = -1;
    gauntlet->RemaininigBoardBonus = config->RemainingBoardBonus;
    // The setting has a number for each number of boards. A level with more boards gets the last one.
    auto& purchases = config->AvailablePurchases;
    const size_t index = std::min(size_t(level.Boards), purchases.size());
    gauntlet->ExtensionsRemaining = index > 0 ? purchases[index - 1] : 0;
    const int turnCount = level.Boards + gauntlet->ExtensionsRemaining;
    static constexpr int BoardsPerTurn = 2;  // the player can swap the board once in each turn
    for (int number = 1; number <= BoardsPerTurn * turnCount; ++number) {
        auto board = PrepareBoard(Concat(gameId, '/', number), locale, percentile);
        board->BoardId = number;
        board->Difficulty = difficulty;
        auto& boards = number <= level.Boards ? gauntlet->Boards : gauntlet->ExtraBoards;
        boards.push_back(board);
        if (number <= level.Boards) gauntlet->TargetScore += board->ExpectedScore;
    }
    return gauntlet;
}

// ---- Games ----

// The player leaves the game of the last level, which can't be extended afterwards.
static void CloseGame(Call& call, Climb& climb) {
    LeaveGame(call, std::exchange(climb.State->GameId, nullptr));
}

static bool HasRunningGame(Call& call, const Climb& climb) {
    const auto game = GameStore(call.database).Find(climb.State->GameId);
    return game && !game->IsGameOver();
}

static Ref<Response> CreateGauntletGame(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    auto climb = Climb::FromRequest(call, GauntletLadder, request.TreeClimbKey);
    // Players can't avoid a loss by starting a new game.
    if (HasRunningGame(call, climb)) throw CommonException(Errors::Turns::GameNotPlayable);
    climb.PayForEntry(request);
    CloseGame(call, climb);
    climb.State->GameId = gameId;
    climb.Save();

    auto& level = *climb.Event().Steps[size_t(climb.State->Position)];
    auto gauntlet = PrepareLevel(call, level, gameId, request.Locale);
    gauntlet->TreeClimbKey = climb.Key;
    gauntlet->CurrentLevel = climb.State->Position;
    auto targetScore = Make<TargetScoreDataParcel>();
    targetScore->TargetScore = gauntlet->TargetScore;
    auto turnLimit = Make<TurnLimitDataParcel>();
    turnLimit->TurnLimit = level.Boards;
    turnLimit->StatusOnExpire = GameStatus::Lost;

    auto game = NewSoloGame(gameId, call.userId, request.Locale);
    game->GameMode = GameMode::GAUNTLET;
    game->Data.insert(game->Data.end(), {gauntlet, targetScore, turnLimit});
    game->Config->Modules.insert(
        game->Config->Modules.end(), {"GauntletModule", "TargetScoreModule", "TurnLimitGameModule"});
    using enum BoostType;
    AddBoosts(
        *game, /*freeUses=*/0, {{SwapTileBoost, 1}, {WordRadarBoost, 1}, {WordSpyBoost, 1}, {SwapBoard, 1}});
    CopyRequestDetails(*game, request);
    BeginGame(call, game);
    return SaveNewGame(call, game);
}

// Updates the player's position after every change of the game. If a lost game is extended, the loss
// is taken back.
static void UpdateGauntlet(Call& call, GameDetailDto& game) {
    auto gauntlet = GetParcelOrFail<GauntletDataParcel>(game.Data);
    Climb climb(call, GauntletLadder, gauntlet->TreeClimbKey);
    auto& state = *climb.State;
    if (state.GameId != game.GameId) return;
    state.PendingLoss = false;
    state.NextEntry.reset();
    if (game.IsGameOver() && gauntlet->CurrentScore >= gauntlet->TargetScore) {
        ++state.Position;
        state.GameId = nullptr;
        // If the gauntlet has ended during the level, its prizes can't be collected on the map any more.
        if (climb.IsOver()) climb.PostUnclaimedRewards();
    } else if (game.IsGameOver() && climb.SafePosition() == state.Position) {
        // The player can't lose any levels, and only has to wait.
        climb.StartCooldown();
    } else {
        // After a loss, the player decides: see DecideLoss.
        state.PendingLoss = game.IsGameOver();
    }
    climb.Save();
}

const Mode Gauntlets{
    .GameMode = GameMode::GAUNTLET,
    .Host = BoardGames,
    .LockKey = "Lock.Gauntlet",
    .Create = CreateGauntletGame,
    .AdmitAction = AdmitBoardAction<Posted::InGauntlets>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = UpdateGauntlet,
    .PayPlayers = PayForTurns,  // the prizes come with the ladder
};

// ---- Routes ----

// The price for keeping the position after the loss of a level.
static Ref<LineItemAdjustmentDto> PriceForKeeping(Call& call, const LadderStep& level) {
    return Trade(call).CountOf(FreeKeepKey) > 0 ? LineOf(FreeKeepKey, 1) : LineOf("Gems", level.KeepGems);
}

static Ref<Response> RespondWithGauntlet(Call& call, const Climb& climb) {
    auto tree = Make<LexaroTreeClimbGauntletDto>();
    climb.Describe(*tree);
    tree->StyleId = climb.Event().StyleId;
    tree->AssetName = climb.Event().AssetName;
    tree->CurrentLevel = climb.State->Position;
    tree->PlayerSegment = FindPlayerSegment(call);
    tree->HasPendingLossAversion = climb.State->PendingLoss;
    for (auto& step : climb.Event().Steps) {
        auto& level = *tree->LevelDefinitions.emplace_back(Make<GauntletLevelDefinition>());
        level.LevelOrder = int(tree->LevelDefinitions.size());
        level.NumberOfBoards = step->Boards;
        level.IsSafeZone = step->SafeZone;
        level.IsHardLevel = step->Difficulty >= GauntletDifficulty::Hard;
        level.LossAversionCost = PriceForKeeping(call, *step);
    }
    auto list = Make<LexaroTreeClimbGauntletResponse>();
    list->Trees = {tree};
    return Response::Success<LexaroTreeClimbGauntletResponse>(list);
}

static Ref<Response> ListGauntlets(Call& call) {
    Climb::PostRewardsOfPastLadders(call, GauntletLadder);
    const auto climb = Climb::Current(call, GauntletLadder);
    // After an edit of gauntlet.json there may be nothing left to lose.
    const bool losesNothing = climb.SafePosition() == std::min(climb.State->Position, climb.Goal());
    if (losesNothing && climb.State->PendingLoss) {
        climb.State->PendingLoss = false;
        climb.Save();
    }
    return RespondWithGauntlet(call, climb);
}

static Ref<Response> AcknowledgeGauntlet(Call& call) {
    auto climb = Climb::FromRequest(call, GauntletLadder, call.pathArguments[0]);
    auto answer = Make<LexaroTreeClimbAcknowledgeResponse>();
    answer->LastAcknowledgedScore = std::exchange(climb.State->Acknowledged, climb.State->Position);
    answer->Tree = Make<LexaroTreeClimbDto>();
    climb.Describe(*answer->Tree);
    climb.Save();
    return Response::Success<LexaroTreeClimbAcknowledgeResponse>(answer);
}

static Ref<Response> PayAheadInGauntlet(Call& call) {
    auto climb = Climb::FromRequest(call, GauntletLadder, call.pathArguments[0]);
    climb.PayAhead(*call.Body<PayAheadRequest>());
    climb.Save();
    return RespondWithGauntlet(call, climb);
}

// Takes the price for keeping the position, unless a charm or a video ad pays for it. Throws CommonException
// if the player can't pay.
static void PayForPosition(Call& call, const Climb& climb, const PayAheadRequest& request) {
    if (climb.HasCharm()) return;
    if (CountVideoPurchase(call, StoreFrontContexts::GauntletLossAversion, request.ListingId)) return;
    // No gems are taken if a charm that was meant to pay has run out, or if the ladder is over.
    if (!request.BypassCharmId.Empty() || climb.IsOver()) {
        throw CommonException(LexaroErrors::Gauntlet::PayLossAversionFailed);
    }
    // There may be fewer levels since an edit of gauntlet.json.
    const int level = std::min(climb.State->Position, climb.Goal() - 1);
    auto cost = PriceForKeeping(call, *climb.Event().Steps[size_t(level)]);
    // The price has changed if the player has used a free entry at another device.
    const Text agreed = call.query.Get("price", "");
    if (!agreed.Empty() && agreed != Concat(int(cost->Quantity), ' ', cost->CommodityKey)) {
        throw CommonException(LexaroErrors::Gauntlet::PayLossAversionFailed);
    }
    Trade(call).Take(cost->CommodityKey, cost->Quantity, LexaroErrors::Gauntlet::PayLossAversionFailed);
}

// After a loss, the player pays to keep the position, or falls back to the last safe zone and waits.
static Ref<Response> DecideLoss(Call& call) {
    auto climb = Climb::FromRequest(call, GauntletLadder, call.pathArguments[0]);
    const auto request = call.Body<PayAheadRequest>();
    if (!climb.State->PendingLoss) return RespondWithGauntlet(call, climb);
    climb.State->PendingLoss = false;
    const bool keepsPosition = EqualIgnoreCase(call.pathArguments[1].View(), "true");
    if (keepsPosition) {
        PayForPosition(call, climb, *request);
    } else {
        climb.State->Position = climb.SafePosition();
        climb.StartCooldown();
    }
    CloseGame(call, climb);
    climb.Save();
    return RespondWithGauntlet(call, climb);
}

static Ref<Response> ClaimGauntletPrizes(Call& call) {
    auto climb = Climb::FromRequest(call, GauntletLadder, call.pathArguments[0]);
    auto granted = climb.ClaimRewards(1, climb.Goal());
    AddPackManiaBonus(call, GameMode::GAUNTLET, *granted);
    climb.Save();
    return Response::Success<TreeClimbRewardResponse>(granted);
}

static Ref<Response> SendToInbox(Call& call) {
    auto climb = Climb::FromRequest(call, GauntletLadder, call.pathArguments[0]);
    if (call.Body<TreeClimbClaimMultipleRequest>()->TreeLevel > climb.SafePosition()) {
        return Response::Failure(LexaroErrors::Gauntlet::NotInSafeZone);
    }
    climb.PostUnclaimedRewards(PackManiaBonus(call.userId, GameMode::GAUNTLET));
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
