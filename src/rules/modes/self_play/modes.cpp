// Sets up a game of each mode and plays it to the end. Besides taking turns, the players wait, bluff, leave
// the game and use boosts.
#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/coach.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/modes/daily_puzzle_maker.h"
#include "rules/modes/new_game.h"
#include "rules/modes/self_play/table.h"
#include "rules/modes/tumbler.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/play/tile_placement.h"
#include "rules/words/anagram_finder.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro::SelfPlay {

// ---- Setting up ----

static constexpr int SquareCount = 15 * 15;

// The path is relative to the working directory. A missing file throws here, before a game is set
// up with incomplete rules.
template <class R>
static Ref<R> ReadRules(const char* name) {
    auto file = ReadFile(Concat("content/rules/", name));
    if (!file) throw IoError(Concat("Cannot read content/rules/", name));
    return FromJson<R>(AsChars(*file), /*strict=*/true);
}

static Ref<BoardLayout> NewBoard(const Table& table) {
    return ReadBoard("content/rules/boards/classic.txt", table.locale);
}

// The seed serves both as the first argument, in text form, and as the last one, so a table's seed
// determines the game that it gets.
static Ref<GameDetailDto> NewBoardGame(
    const Table& table, GameMode mode, const std::vector<int>& players = {Player1, Player2}) {
    auto game = NewClassicGame(Concat(table.seed), players, NewBoard(table), table.locale, table.seed);
    game->GameMode = mode;
    return game;
}

// Adds a rules module and its data to a game; `settings` has the data's fields as JSON. A clock goes in front
// of the other modules, so that it can stop a late turn before they apply it.
template <std::derived_from<DataParcel> Parcel>
static Parcel& AddModule(GameDetailDto& game, const Text& module, std::string_view settings = "{}") {
    // The name alone decides: "TimeLimitGameModule" and "BlitzTimerModule" count as clocks. A new
    // module with "Time" in its name moves to the front as well, whatever it does.
    const bool isClock = module.View().find("Time") != std::string_view::npos;
    auto& modules = game.Config->Modules;
    modules.insert(isClock ? modules.begin() : modules.end(), module);
    auto parcel = FromJson<Parcel>(settings, /*strict=*/true);
    game.Data.push_back(parcel);
    // The game's data holds the parcel too, so callers can go on setting fields through this
    // reference after the module has been added.
    return *parcel;
}

// Shuffles all 225 squares and keeps the first ones, so that no square comes twice in one list.
// The count must not exceed 225, or the list would be padded with square 0. Two separate calls can
// pick the same square.
static std::vector<int> PickSquares(Table& table, size_t count) {
    std::vector<int> squares(SquareCount);
    std::iota(squares.begin(), squares.end(), 0);
    ShuffleInPlace(squares, table.random);
    squares.resize(count);
    return squares;
}

// ---- Playing on a board ----

static ClassicLexaroDataParcel& ClassicDataOf(const Table& table) {
    return *GetParcelOrFail<ClassicLexaroDataParcel>(table.game->Data);
}

static std::vector<Ref<TransferTile>> PickRackTiles(Table& table) {
    auto tiles = BotMoveHelper::ToTransferTiles(BotMoveHelper::CreateRack(
        table.locale, PlayerOf(ClassicDataOf(table), table.game->CurrentPlayerId)->Rack));
    ShuffleInPlace(tiles, table.random);
    // Keeps at least one tile: a rack of 7 gives 1 to 7 tiles. The rack must not be empty.
    tiles.resize(1 + size_t(table.random.Next(int(tiles.size()))));
    return tiles;
}

// Waits from 1 to maxSeconds seconds before the turn. A refusal counts as an error here, so modes
// in which a turn may rightly be refused post their turns themselves.
static void TakeTurn(Table& table, int maxSeconds = 20) {
    table.Wait(1 + table.random.Next(maxSeconds));
    table.Check(table.Post(table.ChooseTurn()), "a turn was refused");
}

// The end of the game is tested only between steps, so a step that posts several actions must look
// for it itself. There is no limit on the steps: each must bring the game closer to its end.
static void PlayToEnd(Table& table, Callee<void()> playStep) {
    while (!table.game->IsGameOver()) playStep();
}

static void PlayTurns(Table& table, int maxSeconds = 20) {
    PlayToEnd(table, [&] { TakeTurn(table, maxSeconds); });
}

// ---- Against others ----

static void PlayClassic(Table& table) {
    table.Start(NewBoardGame(table, GameMode::CLASSIC));
    PlayTurns(table);
}

static void PlayMultiplayer(Table& table) {
    std::vector players{Player1, Player2, Player3};
    // Even seeds play with four, odd seeds with three.
    if (table.seed % 2 == 0) players.push_back(Player4);
    table.Start(NewBoardGame(table, GameMode::MODERN, players));
    // Counts those who are still playing. It is kept here and goes down with each resignation.
    size_t playerCount = table.game->Players.size();
    PlayToEnd(table, [&] {
        TakeTurn(table);
        // Two players must remain, so at most one of three or two of four leave early. Without the
        // first test, somebody could resign from a finished game.
        if (table.game->IsGameOver() || playerCount == 2 || !table.OneIn(20)) return;
        --playerCount;
        // The one who leaves is the player before the current one, so the resignation comes while
        // it is somebody else's turn.
        table.Check(table.Post(Make<PlayerLeaveByResignOutOfTurnAction>(),
                        ClassicDataOf(table).GetPreviousPlayingUserId(table.game->CurrentPlayerId)),
            "he cannot leave");
    });
}

static void PlayWithBoosts(Table& table) {
    auto game = NewBoardGame(table, GameMode::MODERN);
    AddBoosts(*game, 0);
    auto& boosts = *GetParcel<BoostsDataParcel>(game->Data);
    using enum BoostType;
    boosts.FreeBoosts = {
        SwapTileBoost, BlankTileBoost, WordRadarBoost, WordHintBoost, QuickWordBoost, VadiRiveerBoost};
    table.Start(game);
    // In half of the turns, the player first uses one of these boosts, if possible.
    enum { Radar, Hint, WordFinder, QuickWord, SwapTiles, BlankTile, ChoiceCount = 12 };
    PlayToEnd(table, [&] {
        const auto& rack = PlayerOf(ClassicDataOf(table), game->CurrentPlayerId)->Rack;
        // The values 0 to 5 are the named boosts and 6 to 11 mean none, so each boost has a chance
        // of 1 in 12 per turn.
        const int choice = table.random.Next(ChoiceCount);
        const bool needsMoves =
            choice == Radar || choice == Hint || choice == WordFinder || choice == QuickWord;
        // Searching for moves takes work, so it happens only for the four boosts that depend on
        // one. The other two don't look at this value.
        const bool hasMoves = needsMoves && !BotMoveHelper::SuggestCurrentPlayerMaxMove(*game).empty();
        // The results of these boosts are not checked: if one is refused, the player simply goes
        // on to the turn.
        if (choice == Radar && hasMoves) table.Post(Make<WordRadarAction>());
        if (choice == Hint && hasMoves) table.Post(Make<WordHintAction>());
        if (choice == WordFinder && hasMoves) table.Post(Make<VadiRiveerRadarAction>());
        if (choice == QuickWord && hasMoves) {
            auto word = Make<QuickWordAction>();
            // The action is posted without tiles, and the rules fill in the word that they choose.
            // That is why it is kept in a variable and read afterwards.
            table.Post(word);
            auto play = Make<PlayTilesAction>();
            for (auto& tile : word->Tiles) play->Tiles.push_back(DeepCopy(tile));
            // With tiles, the quick word is the turn itself, so the step ends here. Without them,
            // the player takes an ordinary turn below.
            if (!play->Tiles.empty()) return table.Check(table.Post(play), "a quick word was refused");
        }
        if (choice == SwapTiles) {
            auto swap = Make<SwapTilesBoostAction>();
            swap->Tiles = PickRackTiles(table);
            // The swap is posted only while the bag still holds at least a full rack of tiles.
            if (ClassicDataOf(table).TileBag->TilesLeft() >= BoardLayout::RACK_TILE_MAX) table.Post(swap);
        }
        // Only a rack without a blank gets one, in exchange for a randomly picked tile.
        if (choice == BlankTile && std::ranges::count(rack, Text(Tile::BLANK_LETTER)) == 0) {
            auto blank = Make<BlankTileBoostAction>();
            blank->Tile = PickRackTiles(table)[0];
            table.Post(blank);
        }
        TakeTurn(table);
    });
}

static void PlayExpress(Table& table) {
    auto game = NewBoardGame(table, GameMode::EXPRESS);
    AddModule<LexaroExpressDataParcel>(*game, "ExpressGameModule");
    // The limit comes from the mode's own configuration, and the check at the end reads the same
    // value, so a changed configuration needs no change here.
    AddModule<TurnLimitDataParcel>(*game, "TurnLimitGameModule").TurnLimit = ExpressModuleConfig().TurnLimit;
    table.Start(game);
    PlayTurns(table);
    table.Check(ClassicDataOf(table).TurnCount() <= ExpressModuleConfig().TurnLimit, "it has too many turns");
}

static void PlayDuel(Table& table) {
    const DuelModuleConfig duel;
    auto game = NewBoardGame(table, GameMode::DUEL);
    AddModule<LexaroDuelDataParcel>(*game, "DuelGameModule");
    AddModule<TurnLimitDataParcel>(*game, "TurnLimitGameModule").TurnLimit = duel.TurnCount;
    // Although it is added last, this clock ends up in front of the duel and the turn limit,
    // because AddModule goes by its name.
    auto& limit =
        AddModule<TimeLimitDataParcel>(*game, "TimeLimitGameModule", R"({"StatusOnExpire": "Resigned"})");
    limit.TimeLimit = duel.TurnDuration;
    limit.PassOnExpireTurnLimit = duel.PassOnExpireTurnLimit;
    table.Start(game);
    // The second player raises the stakes before the first turn, without having the turn.
    table.Post(Make<AnteUpAction>(), Player2);
    PlayToEnd(table, [&] {
        table.Wait(1 + table.random.Next(45));
        // The result is ignored, unlike in TakeTurn: after a wait of up to 45 seconds, the clock
        // may stop the turn.
        table.Post(table.ChooseTurn());
    });
    table.Check(ClassicDataOf(table).TurnCount() <= duel.TurnCount, "it has too many turns");
}

static void PlayBlitz(Table& table) {
    auto game = NewBoardGame(table, GameMode::BLITZ);
    auto& timer = AddModule<BlitzTimerDataParcel>(*game, "BlitzTimerModule", R"({"TimeLimitSeconds": 140})");
    table.Start(game);
    // The clock is started by the server rather than by a player, and before the first turn.
    table.PostAsServer(Make<StartTimerAction>());
    PlayTurns(table);
    const bool hasRunOut = timer.UserTimeLeft[Player1] <= 0 || timer.UserTimeLeft[Player2] <= 0;
    const bool hasWinnerTime = timer.UserTimeLeft.Get(game->WinningPlayerId) > 0;
    // Binds only games that were decided by the clock: one player must have no time left, and the
    // winner must have some. With 0 and 35 seconds left, the player with 35 must have won. Games
    // that ended otherwise pass whatever the clocks show.
    table.Check(game->GameOverReason != GameOverReason::RAN_OUT_OF_TIME || (hasRunOut && hasWinnerTime),
        "the wrong clock decided");
}

static void PlayOvertime(Table& table) {
    auto game = NewBoardGame(table, GameMode::LEXARO_DOT_COM);
    GetParcel<GameHeaderDataParcel>(game->Data)->StartContext = StartContext::Random;
    game->Data.push_back(
        FromJson<OverTimeDataParcel>(R"({"OverTimeType": "OVERTIME_3_1", "TimeLimitSeconds": 180})"));
    // Added by hand instead of with AddModule, which would find "Time" in the name and put the
    // module in front of the others.
    game->Config->Modules.push_back("OverTimeGameModule");
    table.Start(game);
    PlayToEnd(table, [&] {
        table.Wait(1 + table.random.Next(32));
        // An accepted turn completes the step. A refused one is right only if the time is up: then
        // the server's check must end the game, and if it goes on, the turn was refused without
        // reason.
        if (table.Post(table.ChooseTurn())) return;
        table.PostAsServer(Make<CheckOverTimeAction>());
        table.Check(game->IsGameOver(), "a turn was refused in time");
    });
}

// Whether the rules accept a play when they don't look up its words. Any letters will do, unless two tiles
// spell a letter that has a tile of its own, such as "c" and "h" in Spanish.
static bool IsValidWithoutDictionary(const Table& table, const PlayTilesAction& play) {
    auto& classic = ClassicDataOf(table);
    // The dictionary is needed here to turn the transferred tiles into board tiles, not to look up
    // words.
    const auto tiles = ToTiles(play.Tiles, *DictionaryManager::ForLocale(table.locale));
    // Only a trial: without commit, the board stays as it is, so the same play can still be posted
    // afterwards.
    const auto placement = PlaceTiles(
        *classic.BoardLayout, *classic.BoardState, tiles, /*dictionary=*/nullptr, /*commit=*/false);
    return placement.State == BoardSubmitState::OK;
}

static void PlayWithChallenges(Table& table) {
    auto game = NewBoardGame(table, GameMode::LEXARO_DOT_COM);
    auto& challenges = AddModule<TurnChallengeDataParcel>(
        *game, "TurnChallengeGameModule", R"({"TurnChallengeGameOverWaitingTimeSeconds": 30})");
    // Odd seeds play with one kind of challenge and even seeds with the other.
    challenges.TurnChallengeType = table.seed % 2 ? TurnChallengeType::Double : TurnChallengeType::FivePoint;
    // Words must be accepted without being looked up. Otherwise the rules would refuse a bluff at
    // once, and there would be nothing to challenge.
    GetParcel<ClassicLexaroDataParcel>(game->Data)->DoNotValidateWords = true;
    table.Start(game);
    PlayToEnd(table, [&] {
        auto turn = table.ChooseTurn();
        auto play = turn.As<PlayTilesAction>();
        // A bluff swaps the first and the last letter of a play.
        auto swapEnds = [&] { std::swap(play->Tiles.front()->Flags, play->Tiles.back()->Flags); };
        bool isBluff = play && table.OneIn(6);
        if (isBluff) swapEnds();
        // A bluff that fails for other reasons than its words would be refused as a turn, so the
        // original play is restored and posted instead.
        if (isBluff && !IsValidWithoutDictionary(table, *play)) {
            swapEnds();
            isBluff = false;
        }
        table.Wait(10);
        table.Check(table.Post(turn), "a turn was refused");
        // Only a play that went through can be challenged, not a pass or a swap.
        if (game->IsGameOver() || !play || play->StopPropagation) return;
        // After the last word, the game doesn't end at once but waits, as the last recorded action
        // shows, to leave time for a challenge.
        const bool isLast = ClassicDataOf(table).Actions.back().Is<GameOverWaitingAction>();
        // Every bluff is challenged. So is about one in six of the other plays, so that challenges
        // of honest words occur too.
        if (isBluff || table.OneIn(6)) {
            table.Post(Make<ChallengeWordAction>());
        } else if (isLast) {
            // Without a challenge, a pass accepts the last word, which lets the waiting game end.
            table.Check(table.Post(Make<PassTurnAction>()), "the last word could not be accepted");
        }
    });
}

// Puts three modules that hand out rewards into one ordinary game, to see that they work side by
// side and that no turn is refused because of them.
static void PlayForRewards(Table& table) {
    auto game = NewBoardGame(table, GameMode::MODERN);
    auto& thresholds = AddModule<ThresholdRewardsDataParcel>(*game, "ThresholdRewardsModule");
    // These are the default thresholds of the configuration, not values made up for this game.
    thresholds.RewardThresholds = ThresholdRewardsConfig::Default()->RewardThresholds;
    thresholds.ScoreThresholds = ThresholdRewardScoreThresholdsConfig::Default()->ScoreThresholds;
    AddModule<DailyPointsDataParcel>(*game, "DailyPointsModule").ScoreScalar = 0.5;
    AddModule<PlayAFriendRewardsDataParcel>(*game, "TurnRewardsModule");
    GetParcel<ClassicLexaroDataParcel>(game->Data)->PointsToXpMultiplier = 1.5;
    table.Start(game);
    PlayTurns(table);
}

// Asks the coach about a move without making it, then counts the verdict in the table's report.
// The kind of move decides the entry: praise and missed plays are listed by the key of the
// verdict, a pass or swap without praise by its kind. The board doesn't change, so several moves
// can be judged in one turn.
static void AssessMove(Table& table, AssessMoveKind kind, const std::vector<Ref<TransferTile>>& tiles = {}) {
    auto assessment = Make<AssessMoveAction>();
    assessment->MoveKind = kind;
    assessment->Tiles = tiles;
    table.MeasureTime("a coach's verdict, on client and server", [&] { table.Post(assessment); });
    // The verdict is not in the action. The rules leave it in the game's data, where the next
    // assessment replaces it.
    auto verdict = GetParcel<EducationDataParcel>(table.game->Data)->LastAssessment;
    if (!verdict) return;  // there is no move that the coach could suggest
    auto& occurrences = table.report.occurrences;
    if (verdict->IsPraise) {
        ++occurrences[Concat("praise: ", verdict->Assessment->Key)];
    } else if (kind == AssessMoveKind::Play) {
        ++occurrences[Concat("missed: ", verdict->Assessment->Key)];
    } else {
        ++occurrences[Concat("missed by: ", EnumName(kind))];
    }
    for (auto& warning : verdict->Warnings) ++occurrences[Concat("warning: ", warning->Key)];
    for (auto& feedback : verdict->Feedback()) {
        // Catches a key that is shown in place of its text, and a "<" that is left in the finished
        // message.
        table.Check(
            feedback.Message != feedback.Key && feedback.Message.View().find('<') == std::string_view::npos,
            Concat("the coach says ", feedback.Message));
    }
}

static void PlayCoached(Table& table) {
    // Static, so the file is read once, however many coached games are played.
    static const auto texts = ReadRules<CoachTexts>("coach.json");
    auto game = NewBoardGame(table, GameMode::EDUCATION);
    AddCoach(*game, *texts, 8);
    auto education = GetParcel<EducationDataParcel>(game->Data);
    table.Start(game);
    PlayToEnd(table, [&] {
        // Only the first player has a coach. The opponent takes ordinary turns.
        if (game->CurrentPlayerId != Player1) return TakeTurn(table);
        // The suggestions are made outside of any action, so they must be added to both copies of
        // the game. With only one changed, the two would differ from here on.
        table.ChangeBothGames([&](GameDetailDto& served) {
            table.MeasureTime("a coach's suggestions", [&] { SuggestMoves(served, *texts); });
        });
        // The coach first judges a pass and a random swap, which are not carried out: the player
        // still has the whole turn.
        AssessMove(table, AssessMoveKind::Pass);
        AssessMove(table, AssessMoveKind::Swap, PickRackTiles(table));
        // There is no best move when the coach has nothing to suggest. The check and the boosts
        // that build on it are then left out.
        if (auto best = education->MoveAssessor->BestSuggestedMove()) {
            AssessMove(table, AssessMoveKind::Play, best->Move->Tiles);
            // The coach must praise the very move that it suggests. This has to be read before the
            // next assessment replaces the verdict.
            table.Check(education->LastAssessment->IsPraise, "the coach finds fault with its own move");
            if (table.OneIn(4)) table.Post(Make<EducationWordSpyBoostAction>());
            if (table.OneIn(4)) table.Post(Make<EducationQuickWordBoostAction>());
        }
        auto turn = table.ChooseTurn();
        // The play is judged before it is posted, while the board and the rack are still those it
        // was chosen for.
        if (auto play = turn.As<PlayTilesAction>()) AssessMove(table, AssessMoveKind::Play, play->Tiles);
        table.Check(table.Post(turn), "a turn was refused");
    });
}

// The board has every kind of special square, and the game has both goals: a target score and a finish line.
static void PlayAdventure(Table& table) {
    const AdventuresFeatureConfig features;
    static constexpr int ComputerPlayer = -3;
    // Odd seeds play alone, even seeds against the computer.
    const auto players = table.seed % 2 ? std::vector{Player1} : std::vector{Player1, ComputerPlayer};
    auto game = NewBoardGame(table, GameMode::ADVENTURE, players);
    auto classic = GetParcel<ClassicLexaroDataParcel>(game->Data);
    classic->DelegateRackRefill = features.IsRackDelegateActive;
    auto extra = Make<BoardExtraFeatures>();
    classic->BoardLayout->Extra = extra;
    // Both lists need an entry for each of the 225 squares, as they are indexed by square.
    extra->Board.resize(SquareCount);
    extra->FloatingMultipliers.resize(SquareCount);

    // The empty object in the settings creates the rack modifiers. Without it, there would be
    // nothing for the assignments below to write to.
    auto& adventure =
        AddModule<AdventureDataParcel>(*game, "AdventuresGameModule", R"({"AdventuresRackModifiers": {}})");
    adventure.QuarantineTurns = features.QuarantineTileTurns;
    adventure.AdventuresRackModifiers->MaxRackRetries = features.RackGenerationMaxRetries;
    adventure.AdventuresRackModifiers->RackType = AdventuresRackDifficultyConfig::Default()->RackTypes.at(0);
    auto& goldenTiles =
        AddModule<GoldenTileDataParcel>(*game, "GoldenTileGameModule", R"({"GoldenTileScore": 20})");
    // Drawn apart from the premium squares below, so one square can be in both lists and the two
    // features meet there.
    goldenTiles.BoardIndexes = PickSquares(table, 20);
    AddModule<PremiumSquareGeneratorDataParcel>(
        *game, "PremiumSquareGeneratorGameModule", R"({"BonusAmount": 2})")
        .BoardIndexes = PickSquares(table, 20);
    auto& spinningSquares =
        AddModule<RandomPremiumSquareDataParcel>(*game, "RandomPremiumSquareGameModule").PremiumSquares;
    // Six different squares, each of which gets an object of its own, as their states change
    // separately.
    for (int square : PickSquares(table, 6)) {
        spinningSquares.Set(
            square, FromJson<BoardRandomPremiumSquare>(R"({"Type": "DL", "IsSpinning": true})"));
    }
    AddModule<TargetScoreDataParcel>(*game, "TargetScoreModule").TargetScore = 300;
    AddModule<FinishLineDataParcel>(*game, "FinishLineModule").FinishLines = PickSquares(table, 2);
    // Set in about half of the games, so that both ways of combining the goals are played.
    AddModule<WinningConditionsDataParcel>(*game, "WinningConditionsModule", R"({"TargetConditions": 3})")
        .AllConditions = table.OneIn(2);
    // Ends the game after 16 turns at the latest if the goals are not reached, and then it counts
    // as lost.
    AddModule<TurnLimitDataParcel>(
        *game, "TurnLimitGameModule", R"({"TurnLimit": 16, "StatusOnExpire": "Lost"})");
    table.Start(game);

    PlayToEnd(table, [&] {
        auto turn = table.ChooseTurn();
        auto play = turn.As<PlayTilesAction>();
        // Without a word to play, the person has the rack reshuffled and the computer passes. If
        // the bot wanted to swap tiles, that turn is dropped, not posted.
        if (!play) {
            if (game->CurrentPlayerId == Player1) {
                table.Post(Make<RackReshuffleAction>());
            } else {
                table.Post(Make<PassTurnAction>());
            }
            return;
        }
        // The player uses golden tiles that were earned earlier, where the play has their letters.
        auto spentTiles = Make<ClearGoldenTileSubAction>();
        for (auto& goldenTile : goldenTiles.GeneratedTilesPerPlayer.Get(game->CurrentPlayerId)) {
            // The value is that of a real tile, so a blank that stands for the same letter doesn't
            // match.
            const uint8_t flags = Tile::GetFlagForLetter(table.locale, goldenTile->Letter, false);
            // Each tile of the play takes one golden tile at most: one with a score override is
            // already used. With two e's in the play and three golden e's, two are spent and the
            // third is kept.
            auto tile = std::ranges::find_if(
                play->Tiles, [&](auto& tile) { return tile->Flags == flags && !tile->ScoreOverride; });
            if (tile == play->Tiles.end()) continue;
            (*tile)->ScoreOverride = goldenTile->Score;
            // The golden tile is identified by the square it came from, not by its letter, as a
            // player can have several with the same letter.
            spentTiles->GoldenTileSourceBoardIds.push_back(goldenTile->SourceBoardIndex);
            ++table.report.occurrences["a golden tile played"];
        }
        // Added only if something is spent. It travels with the play, so the golden tiles are used
        // up in the same step that scores them.
        if (!spentTiles->GoldenTileSourceBoardIds.empty()) play->SubActions.Add(spentTiles);
        table.Check(table.Post(play), "a turn was refused");
    });
}

// ---- Alone on a board ----

static void StartWithTimeLimit(Table& table, const Ref<GameDetailDto>& game, int seconds) {
    // Even seeds play as a tournament, whose clock needs an action of the server to start. Odd
    // seeds play without that action.
    const bool isTournament = table.seed % 2 == 0;
    if (isTournament) {
        AddModule<TournamentDataParcel>(*game, "TournamentModule").TournamentEnd = game->StartDate;
    } else {
        AddModule<SitNGoDataParcel>(*game, "SitNGoModule");
    }
    // The limit is stored in milliseconds: 240 seconds become 240000. Though it is added last, the
    // clock goes in front of the modules that the caller has added.
    AddModule<TimeLimitDataParcel>(*game, "TimeLimitGameModule").TimeLimit = seconds * 1000;
    table.Start(game);
    if (isTournament) table.Check(table.PostAsServer(Make<StartTimerAction>()), "the clock does not start");
}

// One player against a limit of 240 seconds. With waits of at most 20 seconds, there is time for
// about 12 turns or more.
static void PlayArena(Table& table) {
    auto game = NewBoardGame(table, GameMode::SIT_N_GO, {Player1});
    StartWithTimeLimit(table, game, 240);
    PlayTurns(table);
}

// A board with an "a" in the middle, a bag without that tile, and a full rack.
static Ref<GauntletBoard> PrepareBoard(Table& table) {
    auto board = Make<GauntletBoard>();
    board->BoardLayout = NewBoard(table);
    board->BoardState = Make<BoardState>(*board->BoardLayout);
    // A copy, so that drawing tiles for this board doesn't empty the bag that belongs to the
    // layout.
    board->TileBag = DeepCopy(board->BoardLayout->TileBagState);
    auto draw = [&] { return board->TileBag->TryPullLetter(table.random).value(); };
    // Taken out before the rack is drawn, so the tile on the board cannot turn up a second time.
    // The bag must contain an "a".
    const auto letter = board->TileBag->TryPullSpecificLetter("a");
    const uint8_t flags = Tile::GetFlagForLetter(table.locale, letter->Letter, /*isBlank=*/false);
    // 225 / 2 is 112, which is row 7 and column 7 when counted from 0: the middle of the 15 by 15
    // squares.
    board->BoardState->AddTiles(std::vector{Make<Tile>(flags, SquareCount / 2)});
    while (board->Rack.size() < BoardLayout::RACK_TILE_MAX) board->Rack.push_back(draw().Letter);
    return board;
}

static void PlayGauntlet(Table& table) {
    static constexpr int Boards = 4;
    auto game = NewBoardGame(table, GameMode::GAUNTLET, {Player1});
    // Both indexes start at -1, in front of the first board of their list.
    auto& gauntlet = AddModule<GauntletDataParcel>(
        *game, "GauntletModule", R"({"BoardIndex": -1, "ExtraBoardIndex": -1})");
    gauntlet.RemaininigBoardBonus = GauntletModuleConfig::Default()->RemainingBoardBonus;
    // Makes six boards: the first four go to the main list, the last two to the extra ones.
    for (int i = 0; i < Boards + 2; ++i) {
        auto& boards = i < Boards ? gauntlet.Boards : gauntlet.ExtraBoards;
        boards.push_back(PrepareBoard(table));
    }
    AddModule<TargetScoreDataParcel>(*game, "TargetScoreModule").TargetScore = 100;
    // There are as many turns as main boards.
    AddModule<TurnLimitDataParcel>(*game, "TurnLimitGameModule", R"({"StatusOnExpire": "Lost"})").TurnLimit =
        Boards;
    table.Start(game);
    PlayToEnd(table, [&] {
        // The index goes from -1 to 0 and then to 1, the second and last extra board. After that,
        // no further swap is tried.
        if (gauntlet.ExtraBoardIndex < 1 && table.OneIn(4)) table.Post(Make<SwapBoardAction>());
        TakeTurn(table);
    });
}

// ---- Word puzzles ----

static Ref<WordSubmitAction> MakeSubmission(std::vector<int> selection) {
    auto submit = Make<WordSubmitAction>();
    submit->SelectedIndices = std::move(selection);
    return submit;
}

// Joined into larger JSON texts as it stands, so it must remain a complete array.
static constexpr const char* PremiumWeightsJson =
    R"([{"PremiumType": "DOUBLE_LETTER", "Weight": 4}, {"PremiumType": "TRIPLE_LETTER", "Weight": 2},
    {"PremiumType": "DOUBLE_WORD", "Weight": 2}, {"PremiumType": "TRIPLE_WORD", "Weight": 1}])";

// Plays a word puzzle against the clock. `findBestWord` returns the tiles of the best word and its expected
// score, or no tiles if there is no word.
static void PlayPuzzle(Table& table, Ref<GameDetailDto> game, const Text& boostModule,
    const std::vector<BoostType>& boosts, Callee<std::pair<std::vector<int>, int>()> findBestWord) {
    // Both puzzles get the same settings for their boosts. Only the module and the boosts to
    // choose from differ.
    AddModule<BoostsDataParcel>(*game, boostModule,
        Concat(R"({"UpgradeSpawnPremiumCount": 3, "UpgradePremiumWeights": )", PremiumWeightsJson, "}"));
    StartWithTimeLimit(table, game, 120);
    PlayToEnd(table, [&] {
        table.Wait(1 + table.random.Next(10));
        if (table.OneIn(8)) {
            // A boost takes up the whole step, and its result is not checked, as the rules may
            // refuse it.
            table.Post(BoostActionFactory::FromBoostType(PickRandom(boosts, table.random)));
            return;
        }
        // Must come before the submission, which changes the tiles: the expected score belongs to
        // the tiles as they are now.
        auto [selection, score] = findBestWord();
        if (selection.empty()) {
            // Without a word to find, only new tiles help, so the player resets the board instead
            // of waiting for the clock.
            table.Post(Make<BoardResetAction>());
            return;
        }
        auto submit = MakeSubmission(selection);
        table.Post(submit);
        // When the game is over, the word may have come too late to score, so its points are
        // compared only while the game goes on.
        table.Check(game->IsGameOver() || submit->Score() == score,
            Concat("a word has ", submit->Score(), " points instead of ", score));
    });
}

static void PlayWordFind(Table& table) {
    auto game = NewGame(
        Concat(table.seed), {Player1}, GameType::WORD_FIND, GameMode::TOURNAMENT, table.locale, table.seed);
    auto& grid = AddModule<VadiRiveDataParcel>(*game, "VadiRiveGameModule",
        Concat(R"({
        "BonusesSettings": {"WordLength": {"5": 10}, "UniqueWord": 2},
        "GeneratorSettings": {"MinPremiumTilesSetup": 3, "MaxPremiumTilesSetup": 6, "MinPremiumTilesGame": 3, "MaxPremiumTilesGame": 7,
            "MinVowelsRatioPercent": 30, "MaxVowelsRatioPercent": 50, "MaxWordPremiumTiles": 2, "DefaultSameLetterLimit": 2,
            "PremiumWeightsGameBetweenMinMax": [{"PremiumType": "NONE", "Weight": 9}, {"PremiumType": "DOUBLE_WORD", "Weight": 1}],
            "PremiumWeightsGameAfterMaximum": [{"PremiumType": "NONE", "Weight": 1}],
            "PremiumWeightsSetup": )",
            PremiumWeightsJson, R"(, "PremiumWeightsGameBelowMinimum": )", PremiumWeightsJson, "}}"));
    // Letters come as often as in the bag of the game's language, so the grid suits each locale.
    grid.GeneratorSettings->LetterWeights = LettersOfTheBag(table.locale);
    grid.FeedbackPhrases = PhrasesCollection::Default().ToFeedbackPhrases();
    grid.BoardLayout.assign(VadiRiveGrid::TILE_COUNT, PremiumTileType::NONE);
    // Tries to make 0 to 3 holes, depending on the seed: 7 gives three tries. The same cell can be
    // drawn twice, so there may be fewer holes than tries.
    for (int holes = table.seed % 4; holes > 0; --holes) {
        grid.BoardLayout[size_t(table.random.Next(VadiRiveGrid::TILE_COUNT))] = PremiumTileType::DISABLED;
    }
    // Counted from the layout rather than calculated from the seed, because holes can coincide.
    const auto cells = std::ranges::count(grid.BoardLayout, PremiumTileType::NONE);

    PlayPuzzle(table, game, "VadiRiveBoostModule",
        {BoostType::VadiRiveVortex, BoostType::VadiRiveUpgrade, BoostType::VadiRiveHint}, [&] {
            auto& module = table.manager->Module<VadiRiveGameModule>();
            auto& tiles = *module.PlayerState()->TileCollection;
            // Tested before each word: after tiles were removed, refilled or changed by a boost,
            // vowels and consonants together must still fill all open cells.
            table.Check(tiles.VowelTilesCount + tiles.ConsonantTilesCount == cells,
                "the grid has lost count of its letters");
            auto words = module.BestWords();
            if (words.empty()) return std::pair(std::vector<int>(), 0);
            // The search puts the best word first.
            return std::pair(words[0].indices, words[0].score);
        });
}

static void PlayTumbler(Table& table) {
    auto game = NewGame(
        Concat(table.seed), {Player1}, GameType::RARADID, GameMode::TOURNAMENT, table.locale, table.seed);
    static constexpr int ReelLength = 12;
    auto& reels = AddModule<RaradidDataParcel>(*game, "RaradidGameModule",
        Concat(R"({
        "BoardSettings": {"ReelCount": 7},
        "BonusesSettings": {"WordLength": {"7": 25}, "UniqueWord": 2},
        "GeneratorSettings": {"PremiumOccurrence": 0.2, "MaxPremiumTiles": 3, "MaxWordPremiumTiles": 4, "MinVowelsRatioPercent": 30,
            "MaxVowelsRatioPercent": 50, "DefaultSameLetterLimit": 2, "PremiumWeights": )",
            PremiumWeightsJson, "}}"));
    // Set from the constant, so that the check of the reels below compares with the same length.
    reels.BoardSettings->ReelLength = ReelLength;
    reels.GeneratorSettings->LetterWeights = LettersOfTheBag(table.locale);
    PlayPuzzle(table, game, "RaradidBoostModule",
        {BoostType::RaradidRespin, BoostType::RaradidUpgrade, BoostType::RaradidHint}, [&] {
            auto& module = table.manager->Module<RaradidGameModule>();
            // However the last word or boost changed the reels, each must be full again before the
            // next word is chosen.
            for (auto& reel : module.PlayerState()->Reels->Reels) {
                table.Check(reel->Tiles.size() == ReelLength, "a reel has changed its length");
            }
            auto words = module.FindWords();
            return std::pair(words.BestSolution, words.BestSolutionScore);
        });
}

// The player doesn't know the hidden words, and so tries all words that the wheel can spell, in random order.
static void PlayDailyPuzzle(Table& table) {
    static const auto settings = ReadRules<DailyPuzzleSettings>("daily_puzzle.json");
    auto puzzleOfDay = MakeDailyPuzzle(table.locale, table.seed);
    table.Start(NewDailyPuzzleGame(Concat(table.seed), Player1, *puzzleOfDay, *settings));
    auto puzzle = GetParcel<DailyPuzzleDataParcel>(table.game->Data);
    auto& progress = *puzzle->Progress;

    std::vector<Text> words;
    // Flattens the anagrams, which come grouped by length, into a single list, so that short and
    // long words mix when shuffled.
    for (auto& [length, found] : FindAnagrams(*DictionaryManager::ForLocale(table.locale)->Dawg(),
             {table.locale, Join(puzzleOfDay->Tiles, "")})) {
        for (auto& word : found) words.push_back(word.Word);
    }
    // Uses the table's own random numbers, so the same seed tries the words in the same order.
    ShuffleInPlace(words, table.random);
    int pieces = 0;
    for (auto word = words.begin(); word != words.end() && !table.game->IsGameOver(); ++word) {
        if (table.OneIn(4) && progress.CanUseHint()) {
            auto hint = Make<DailyPuzzleHintBoostAction>();
            // The action states what the player was shown, free or at a price. Both are read right
            // before posting, because each hint can change them.
            hint->IsFreebie = progress.Hints.HasFreebieHint();
            hint->Price = progress.Hints.CurrentHintPrice;
            table.Post(hint);
            table.Check(hint->Result == DailyPuzzleHintResult::SUCCESS, "a hint has failed");
        }
        // The result is not checked: many words are not among the hidden ones, and a wrong guess
        // is part of the game.
        table.Post(MakeSubmission(SpellOnWheel(*puzzle->TilesCollection, *word)));
        // The module tells only what the latest action has brought, so it is added up after each
        // word.
        pieces += table.manager->Module<DailyPuzzleGameModule>().ObtainedPuzzlePieces;
    }
    // Each milestone brings one piece, and there is one more besides: three milestones make four
    // pieces.
    table.Check(
        pieces == int(puzzle->ScoreMilestones.size()) + 1, Concat("the day has brought ", pieces, " pieces"));
}

// The table of all modes: a name, the function that plays it and the group of actions it belongs
// to. A new play function is not used until it is listed here.
std::span<const Mode> AllModes() {
    // Static, because the returned span only points to the array, which must outlive the call.
    static constexpr Mode modes[] = {
        {"classic", PlayClassic, Posted::OnBoards},
        {"multiplayer", PlayMultiplayer, Posted::OnBoards},
        {"boosts", PlayWithBoosts, Posted::WithBoosts},
        {"express", PlayExpress, Posted::WithBoosts},
        {"duel", PlayDuel, Posted::InDuels},
        {"blitz", PlayBlitz, Posted::WithBoosts},
        {"overtime", PlayOvertime, Posted::OnBoards},
        {"challenges", PlayWithChallenges, Posted::WithChallenges},
        {"rewards", PlayForRewards, Posted::OnBoards},
        {"coached", PlayCoached, Posted::InCoachedGames},
        {"adventure", PlayAdventure, Posted::InAdventures},
        {"arena", PlayArena, Posted::InRushes},
        {"gauntlet", PlayGauntlet, Posted::InGauntlets},
        {"word-find", PlayWordFind, Posted::InMinigames},
        {"tumbler", PlayTumbler, Posted::InMinigames},
        {"daily-puzzle", PlayDailyPuzzle, Posted::InDailyPuzzles},
    };
    return modes;
}

}
