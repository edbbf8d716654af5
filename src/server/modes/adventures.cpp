#include "server/modes/adventures.h"

#include "app/startup/api/records/settings.h"
#include "base/numbers.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/settings.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/adventure_levels.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/posted_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"
#include "server/core/content.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/modes/calendar.h"
#include "server/players/levels.h"
#include "server/players/statistics.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

constexpr const char* HeartKey = "AdventureHearts";

// ---- What adventures.json says ----

struct AdventureEvent : Record {
    Text Name, AssetName;
    bool Mirrored = false;
    Ref<AlertSpotMetadataDto> AlertSpot;  // what its lobby highlights

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureFile : Record {
    int Format = 0;  // only for older servers: they refuse a file that has a name they don't know
    Ref<Server::Calendar> Calendar;
    std::vector<Ref<AdventureEvent>> Events;
    int MaxHearts = 0, MinutesPerHeart = 0;
    OrderedMap<int, OrderedMap<Text, int>> Stages;  // the rewards of each stage, by its last level
    Ref<AdventureTuning> Tuning;
    std::vector<Ref<AdventureLevelDesign>> Levels;

    TimeSpan HeartInterval() const { return TimeSpan::FromMinutes(std::max(1, MinutesPerHeart)); }

    // `steps` makes a level harder or easier, see DifficultySteps. Later runs are harder, too.
    Ref<LexaroTreeClimbAdventureLevelDto> MakeLevel(
        const AdventureEvent& event, int index, int run, int steps) const {
        auto level = Levels.at(size_t(index))->ToLevel(index + 1, event.Mirrored);
        Tuning->Harden(*level, run, steps);
        return level;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

void PrepareAdventures(AdventureFile& file) {
    CheckCalendar(file);
    if (!file.Tuning || file.Levels.empty()) throw FormatError("it needs Tuning and Levels");
    const int levelCount = int(file.Levels.size());
    for (int index = 0; index < levelCount; ++index) {
        try {
            file.Levels[size_t(index)]->ToLevel(index + 1, /*isMirrored=*/false);
        } catch (const FormatError& fault) {
            throw FormatError(Concat("Levels[", index, "]: ", fault.what()));
        }
    }
    // Only those who have the rewards of all stages can begin the next run.
    for (int lastLevel : file.Stages.Keys()) {
        if (lastLevel < 1 || lastLevel > levelCount) {
            throw FormatError(Concat("Stages: there is no level ", lastLevel));
        }
    }
    TakeTurns("adventures", *file.Calendar, file.Events, &AdventureEvent::Name);
}

const Content<AdventureFile> adventuresFile{"adventures.json", PrepareAdventures};

// The current adventure, or the next one.
struct Adventure : Round {
    Text Key;  // unique, even if the calendar is edited
    Ref<AdventureEvent> Event;

    explicit Adventure(const Round& round)
        : Round(round),
          Key(Concat("adventure-", round.Number, '-', round.Start.Format("yyyy-MM-dd"))),
          Event(round.PickFrom(adventuresFile->Events)) {}
    bool IsOpen(const Text& key) const { return key == Key && !IsOver(); }
};

Adventure CurrentAdventureOf(Database& database, int userId);

// The progress of one player in one adventure.
struct Journey : Record {
    bool IsPlayed = false;  // the player's hearts were filled up at its beginning
    int Run = 0;
    int Won = 0;  // levels of this run
    int Acknowledged = 0;  // the levels won that the player has seen
    std::vector<int> Claimed;  // stages of this run, by their last levels
    Text GameId;  // the last attempt at the next level
    int Retries = 0;
    bool IsLost = false, HasCostAHeart = false;
    std::vector<int> Results;  // GamesResultType of all attempts, the latest at the end
    Text EventName;

    static Ref<Journey> Load(Database& database, int userId, const Text& key) {
        return UnpackStoredOrNew<Journey>(
            database.Run("SELECT state FROM journeys WHERE user = ? AND key = ?", {userId, key}));
    }
    // The journey ends together with the current adventure. Journeys of past adventures keep their end.
    void Save(Database& database, int userId, const Text& key) {
        const Adventure currentAdventure = CurrentAdventureOf(database, userId);
        if (key == currentAdventure.Key) EventName = currentAdventure.Event->Name;
        database.Run(
            "INSERT INTO journeys VALUES (?1, ?2, ?3, ?4) "
            "ON CONFLICT DO UPDATE SET state = ?3, ends = iif(key = ?5, ?4, ends)",
            {userId, key, Pack(*this), currentAdventure.End.Ticks(), currentAdventure.Key});
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(AdventureEvent, Name = 1, AssetName = 2, Mirrored = 3, AlertSpot = 4);
RECORD(AdventureFile, Calendar = 1, Events = 2, MaxHearts = 3, MinutesPerHeart = 4, Stages = 5, Tuning = 6,
    Levels = 7, Format = 8);
RECORD(Journey, IsPlayed = 1, Run = 2, Won = 3, Acknowledged = 4, Claimed = 5, GameId = 6, Retries = 7,
    IsLost = 8, HasCostAHeart = 9, Results = 10, EventName = 11);

// The current adventure for this player. An edit of the calendar starts a new one, but players who have begun
// the old one keep it, with its boards, until it ends.
Adventure CurrentAdventureOf(Database& database, int userId) {
    Adventure currentAdventure(adventuresFile->Calendar->Current());
    const auto begunAdventures = database.Run(
        "SELECT key, replace(key, 'adventure-', '') + 0 FROM journeys WHERE user = ? AND ends > ? "
        "ORDER BY ends DESC",
        {userId, currentAdventure.Start.Ticks()});
    if (!begunAdventures.empty()) {
        currentAdventure.Key = begunAdventures[0][0].As<Text>();
        currentAdventure.Number = begunAdventures[0][1].To<int>();
        auto& events = adventuresFile->Events;
        const Text name = Journey::Load(database, userId, currentAdventure.Key)->EventName;
        const auto begun = std::ranges::find(events, name, [](auto& event) { return event->Name; });
        currentAdventure.Event = begun == events.end() ? currentAdventure.PickFrom(events) : *begun;
    }
    return currentAdventure;
}

// ---- Hearts ----

// A player's hearts. They are stored in the inventory. While some are missing, the table `hearts` says when
// the next one is due.
class Hearts {
public:
    // Adds the hearts that are due by now.
    Hearts(Database& database, int userId, const AdventureFile& adventures)
        : _database(database), _userId(userId), _adventures(adventures) {
        const auto nextDue = NextDue();
        if (!nextDue) return;
        const int64_t interval = adventures.HeartInterval().Ticks();
        const int64_t lateTicks = Now().Ticks() - nextDue->Ticks();
        const int arrivedHearts =
            lateTicks < 0 ? 0 : int(std::min<int64_t>(1 + lateTicks / interval, CountMissing()));
        SetNextDue(*nextDue + TimeSpan(arrivedHearts * interval));
        Add(arrivedHearts);
    }

    int Count() const { return Trade(_database, _userId).CountOf(HeartKey); }
    int CountMissing() const { return std::max(0, _adventures.MaxHearts - Count()); }
    bool AreUnlimited() const {
        return ActiveCharm(_database, _userId, "UnlimitedAdventureHearts") != nullptr;
    }
    std::optional<DateTime> NextDue() const {
        auto rows = _database.Run("SELECT due FROM hearts WHERE user = ?", {_userId});
        if (rows.empty()) return std::nullopt;
        const DateTime due(rows[0][0].To<int64_t>(), DateTimeKind::Utc);
        // A later date was saved while the clock was ahead.
        return std::min(due, Now() + _adventures.HeartInterval());
    }

    void Add(int count) {
        Trade(_database, _userId).Give(HeartKey, count);
        if (CountMissing() == 0) {
            _database.Run("DELETE FROM hearts WHERE user = ?", {_userId});
        } else if (!NextDue()) {
            SetNextDue(Now() + _adventures.HeartInterval());
        }
    }
    bool TrySpend() {
        if (AreUnlimited() || Count() == 0) return false;
        Add(-1);
        return true;
    }

private:
    void SetNextDue(DateTime due) {
        _database.Run("INSERT OR REPLACE INTO hearts VALUES (?, ?)", {_userId, due.Ticks()});
    }

    Database& _database;
    const int _userId;
    const AdventureFile& _adventures;
};

// ---- Difficulty ----

// By how many steps levels are made harder for the caller. Less than 0 makes them easier.
int DifficultySteps(Call& call, const Journey& journey) {
    const auto tuning = AdventuresDifficultyConfig::Default();
    const auto usualWordScore = UsualWordScore(call.database, call.userId);
    int steps = 0;
    for (auto& range : tuning->AvgWordModifier) {
        const bool hasNoMaximum = range->Max == AdventuresRangeModifier::Infinite;
        if (usualWordScore && *usualWordScore >= range->Min &&
            (hasNoMaximum || *usualWordScore <= range->Max)) {
            steps += range->Modifier;
        }
    }
    // StartLevel adds the last loss to the results later, because an extension can undo it.
    auto results = journey.Results;
    if (journey.IsLost) results.push_back(int(GamesResultType::Lost));
    for (auto& rule : tuning->LevelSkillModifiers) {
        auto lastResults = results | std::views::reverse | std::views::take(rule->FromLastGames);
        if (std::ranges::count(lastResults, int(rule->Type)) >= rule->NumberOfGames) steps += rule->Modifier;
    }
    return steps;
}

// ---- Routes ----

Ref<LexaroTreeClimbAdventuresDto> DescribeAdventure(
    Call& call, const AdventureFile& adventures, const Adventure& adventure, const Journey& journey) {
    auto& event = *adventure.Event;
    auto tree = Make<LexaroTreeClimbAdventuresDto>();
    tree->Key = adventure.Key;
    tree->Name = event.Name;
    tree->AssetName = event.AssetName;
    tree->AlertSpot = event.AlertSpot;
    tree->StyleId = "globals/adventures/data.ab";
    tree->StartDate = adventure.Start;
    tree->EndDate = adventure.End;
    tree->MinAppVersionRequired = "1.0.0";
    tree->EntryCost = LineOf(HeartKey, 1);
    tree->Goal = int(adventures.Levels.size());
    tree->CurrentScore = tree->CurrentLevel = journey.Won;
    tree->AcknowledgedScore = journey.Acknowledged;
    tree->CurrentRun = journey.Run;
    tree->IsEventPlayed = journey.IsPlayed;
    const int steps = DifficultySteps(call, journey);
    for (int index = 0; index < tree->Goal; ++index) {
        auto& level = *tree->Levels.emplace_back(adventures.MakeLevel(event, index, journey.Run, steps));
        level.Board->Squares.clear();  // clients get them with the game
    }
    for (auto& [lastLevel, rewards] : adventures.Stages) {
        auto& stage = *tree->FixedRewards.emplace_back(Make<TreeClimbFixedRewardDto>());
        stage.Key = Concat(lastLevel);
        stage.Score = lastLevel;
        stage.Claimed = std::ranges::count(journey.Claimed, lastLevel);
        for (auto& [key, quantity] : rewards) stage.Rewards.push_back(LineOf(key, quantity));
    }
    return tree;
}

// The rewards of the stages that the player has completed but not claimed.
OrderedMap<Text, int> UnclaimedPrizes(int userId, const AdventureFile& adventures, const Journey& journey) {
    OrderedMap<Text, int> prizes;
    const auto bonus = PackManiaBonus(userId, GameMode::ADVENTURE);
    for (auto& [stage, rewards] : adventures.Stages) {
        if (stage > journey.Won || std::ranges::count(journey.Claimed, stage)) continue;
        for (auto& [commodity, quantity] : rewards) prizes[commodity] += quantity;
        for (auto& pack : bonus) prizes[pack->CommodityKey] += pack->Quantity;
    }
    return prizes;
}

// Posts the unclaimed rewards of past adventures to the player's inbox, and deletes the journeys, because the
// stages may change one day. A level that was being played when its adventure ended can still be won and
// complete a stage, so its journey is kept for some minutes.
void PostPrizesOfPastAdventures(Call& call, const AdventureFile& adventures) {
    static constexpr double MinutesToFinish = 30;
    const int64_t finishDeadline = Now().AddMinutes(-MinutesToFinish).Ticks();
    const Adventure currentAdventure = CurrentAdventureOf(call.database, call.userId);
    const auto past = call.database.Run(
        "SELECT key, ends FROM journeys WHERE user = ? AND ends <= ?", {call.userId, Now().Ticks()});
    for (auto& row : past) {
        const Text key = row[0].As<Text>();
        if (currentAdventure.IsOpen(key)) continue;
        auto journey = Journey::Load(call.database, call.userId, key);
        const bool isPlaying = !journey->GameId.Empty() && !journey->IsLost;
        if (isPlaying && row[1].To<int64_t>() > finishDeadline) continue;
        LeaveGame(call, journey->GameId);
        const auto prizes = UnclaimedPrizes(call.userId, adventures, *journey);
        call.database.Run("DELETE FROM journeys WHERE user = ? AND key = ?", {call.userId, key});
        if (prizes.Empty()) continue;
        const Text id = Concat(key, '-', journey->Run, '-', journey->Won, '-', Now().Ticks());
        PostToInbox(
            call.database, call.userId, InboxEntry(id, "ADVENTURES_INBOX_TITLE", "Adventure"), prizes);
    }
}

Ref<Response> ListAdventures(Call& call) {
    PostPrizesOfPastAdventures(call, *adventuresFile);
    auto answer = Make<LexaroTreeClimbAdventureResponse>();
    for (const Adventure& adventure :
        {CurrentAdventureOf(call.database, call.userId), Adventure(adventuresFile->Calendar->Next())}) {
        if (adventure.IsOver() || (adventure.Start > Now() && call.query.Get("includeUpcoming") != "true")) {
            continue;
        }
        answer->Trees.push_back(DescribeAdventure(
            call, *adventuresFile, adventure, *Journey::Load(call.database, call.userId, adventure.Key)));
    }
    const auto due = Hearts(call.database, call.userId, *adventuresFile).NextDue();
    answer->Energy = Make<LexaroTreeClimbAdventureEnergy>();
    auto& energy = *answer->Energy;
    energy.MaxHearts = adventuresFile->MaxHearts;
    energy.HeartsRefreshInterval = adventuresFile->HeartInterval();
    energy.HeartsRechargeDate = due ? *due - adventuresFile->HeartInterval() : Now();
    return Response::Success<LexaroTreeClimbAdventureResponse>(answer);
}

// Fills up the player's hearts, once for each adventure.
Ref<Response> FillUpHearts(Call& call) {
    const Text key = call.Body<AdventuresLivesResetRequest>()->TreeKey;
    if (!CurrentAdventureOf(call.database, call.userId).IsOpen(key)) {
        return Response::Failure(LexaroErrors::Adventures::InvalidAdventuresLivesReset);
    }
    auto journey = Journey::Load(call.database, call.userId, key);
    if (journey->IsPlayed) return Response::Success();
    journey->IsPlayed = true;
    Hearts hearts(call.database, call.userId, *adventuresFile);
    hearts.Add(hearts.CountMissing());
    journey->Save(call.database, call.userId, key);
    return Response::Success();
}

Ref<Response> AcknowledgeLevels(Call& call) {
    auto journey = Journey::Load(call.database, call.userId, call.pathArguments[0]);
    if (journey->Acknowledged != journey->Won) {
        journey->Acknowledged = journey->Won;
        journey->Save(call.database, call.userId, call.pathArguments[0]);
    }
    return Response::Success();
}

// Rewards can also be claimed after the adventure has ended.
Ref<Response> ClaimStages(Call& call, const std::vector<Text>& rewardKeys) {
    auto journey = Journey::Load(call.database, call.userId, call.pathArguments[0]);
    auto answer = Make<TreeClimbRewardResponse>();
    for (auto& rewardKey : rewardKeys) {
        const int stage = ParseNumber<int>(rewardKey).value_or(0);
        if (!adventuresFile->Stages.Contains(stage) || stage > journey->Won ||
            std::ranges::count(journey->Claimed, stage)) {
            continue;
        }
        journey->Claimed.push_back(stage);
        for (auto& [key, quantity] : adventuresFile->Stages.Get(stage)) {
            answer->Rewards.push_back(Trade(call).Give(key, quantity));
        }
        AddPackManiaBonus(call, GameMode::ADVENTURE, *answer);
    }
    if (answer->Rewards.empty()) return Response::Failure(Errors::TreeClimb::RewardNotFound);
    journey->Save(call.database, call.userId, call.pathArguments[0]);
    return Response::Success<TreeClimbRewardResponse>(answer);
}

// Starts the next run at the first level. All rewards can be won again.
Ref<Response> StartNextRun(Call& call) {
    const auto journey = Journey::Load(call.database, call.userId, call.pathArguments[0]);
    if (journey->Won < std::ssize(adventuresFile->Levels) ||
        journey->Claimed.size() < adventuresFile->Stages.Count()) {
        return Response::Failure(Errors::TreeClimb::NotEnoughPoints);
    }
    Journey nextRun;
    nextRun.IsPlayed = true;
    nextRun.Run = journey->Run + 1;
    nextRun.Save(call.database, call.userId, call.pathArguments[0]);
    return Response::Success();
}

// ---- Games ----

void AddAdventureBoosts(GameDetailDto& game) {
    using enum BoostType;
    auto boosts = Make<BoostsDataParcel>();
    boosts->MaxUsesPerTurn = {{VadiRiveerBoost, 3}, {SwapTileBoost, 3}, {BlankTileBoost, 2}};
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostStorefrontContext = StoreFrontContexts::GameBoostsLexaroAdventure;
    boosts->MaxRackBlankTiles = 2;
    LimitQuickWords(*boosts);
    // The finder's word must help to win the level. So it may score as much as the level needs in each turn,
    // even if the player usually scores less.
    const int targetScore = GetParcelOrFail<TargetScoreDataParcel>(game.Data)->TargetScore;
    const int turns = GetParcelOrFail<TurnLimitDataParcel>(game.Data)->TurnLimit;
    const int neededScore = (targetScore + turns - 1) / turns;  // rounded up
    boosts->AbsMinQuickWordScore = std::max(boosts->AbsMinQuickWordScore, neededScore);
    boosts->AbsMaxQuickWordScore = std::max(boosts->AbsMaxQuickWordScore, neededScore);
    boosts->BoostsAvailablePerUser.Set(game.CurrentPlayerId, boosts->BoostsAvailable);
    boosts->MaxUsesPerTurnPerUser.Set(game.CurrentPlayerId, boosts->MaxUsesPerTurn);
    boosts->VideoAdUsagesLeft[game.CurrentPlayerId].Set(VadiRiveerBoost, 1);
    // Swapping tiles is the only way to get rid of a bad rack.
    boosts->FreebiesLeft[game.CurrentPlayerId].Set(SwapTileBoost, 1);
    game.Data.push_back(boosts);
    game.Config->Modules.insert(game.Config->Modules.begin() + 1, "LexaroBoostModule");
}

bool HasMoves(const ClassicLexaroDataParcel& classic, int userId) {
    const auto rack = BotMoveHelper::CreateRack(classic.Locale, PlayerOf(classic, userId)->Rack);
    return !DawgBoardScanner(DictionaryManager::ForLocale(classic.Locale)->Dawg())
                .Scan(*classic.BoardLayout, *classic.BoardState, rack)
                .empty();
}

// Checks what the rules don't: that the tile isn't on a missing square, and that the score of a
// blank is possible.
bool IsLaidHonestly(const GameDetailDto& game, const TransferTile& tile, int userId) {
    auto& missingSquares = GetParcelOrFail<DisabledSquaresDataParcel>(game.Data)->BoardIndexes;
    if (tile.BoardIndex && std::ranges::count(missingSquares, *tile.BoardIndex)) return false;
    if (!tile.ScoreOverride || !Tile::IsBlankTile(tile.Flags)) return true;
    auto goldenTiles = GetParcelOrFail<GoldenTileDataParcel>(game.Data)->GeneratedTilesPerPlayer.Get(userId);
    return *tile.ScoreOverride == Settings::AdventuresBlankTileScore() ||
        std::ranges::any_of(goldenTiles, [&](auto& goldenTile) {
            return goldenTile->Letter == Tile::BLANK_LETTER && goldenTile->Score == *tile.ScoreOverride;
        });
}

// Starts the player's next level. An unfinished attempt counts as lost.
Ref<Response> StartLevel(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    const Adventure currentAdventure = CurrentAdventureOf(call.database, call.userId);
    auto journey = Journey::Load(call.database, call.userId, request.TreeClimbKey);
    if (!currentAdventure.IsOpen(request.TreeClimbKey) ||
        journey->Won >= std::ssize(adventuresFile->Levels)) {
        return Response::Failure(Errors::TreeClimb::CannotStartGame);
    }
    Hearts hearts(call.database, call.userId, *adventuresFile);
    const bool isRetry = !journey->GameId.Empty();
    const bool abandonsAttempt = isRetry && !journey->IsLost;
    // The player needs a heart to play, and another one for an unfinished attempt.
    const int neededHearts = abandonsAttempt ? 2 : 1;
    if (!hearts.AreUnlimited() && hearts.Count() < neededHearts) {
        return Response::Failure(Errors::Economy::InsufficientFunds);
    }
    if (abandonsAttempt) hearts.TrySpend();
    LeaveGame(call, journey->GameId);
    // This comes before the last loss is added to the results, so that the level is as difficult as the lobby
    // has just shown.
    const int steps = DifficultySteps(call, *journey);
    journey->GameId = gameId;
    journey->Retries = isRetry ? journey->Retries + 1 : 0;
    if (isRetry) journey->Results.push_back(int(GamesResultType::Lost));
    journey->IsLost = journey->HasCostAHeart = false;
    journey->Save(call.database, call.userId, request.TreeClimbKey);

    const auto level = adventuresFile->MakeLevel(*currentAdventure.Event, journey->Won, journey->Run, steps);
    auto game = NewAdventureGame(gameId, call.userId, request.Locale, *level, *adventuresFile->Tuning);
    auto& adventure = *GetParcelOrFail<AdventureDataParcel>(game->Data);
    adventure.TreeClimbKey = request.TreeClimbKey;
    adventure.Run = journey->Run;
    adventure.RetryNumber = journey->Retries;
    adventure.StageNumber = 1 + int(std::ranges::count_if(adventuresFile->Stages.Keys(), [&](int lastLevel) {
        return lastLevel < level->Number;
    }));
    auto& header = *GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    header.StartContext = game->StartContext = request.StartContext;
    header.GameMode = game->GameMode;
    header.GameType = game->GameType;
    game->GameCreateFunnel = request.GameCreationFunnel;
    game->LastTurnDate = game->StartDate;
    game->Players[0]->PlayerType = PlayerType::Human;
    AddAdventureBoosts(*game);
    AddStarRewards(*game);

    DealRacks(game, request.Locale);
    return SaveNewGame(call, game);
}

Ref<Error> AdmitAdventureAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    const auto play = action.As<PlayTilesAction>();
    const bool isReshuffle = action.Is<RackReshuffleAction>();
    // Developers can reshuffle the rack and end the game at any time.
    const bool isForDevelopers = isReshuffle || action.Is<GameOverAction>();
    if (isForDevelopers && !game.IsGameOver() && Settings::DeveloperCommandsEnabled()) return nullptr;
    if (auto refusal = AdmitBoardAction(call, game, action, Posted::InAdventures)) return refusal;
    bool isAllowed = true;
    if (play) {
        isAllowed = std::ranges::all_of(
            play->Tiles, [&](auto& tile) { return IsLaidHonestly(game, *tile, call.userId); });
    } else if (isReshuffle) {
        // Players get another rack only if they can't lay any word.
        isAllowed = !HasMoves(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), call.userId);
    }
    return isAllowed ? nullptr : Ref<Error>(Errors::Turns::InvalidStateTransition);
}

// Updates the journey after every change of its game. A lost level costs a heart at once. The player gets it
// back if the game is extended.
void UpdateJourney(Call& call, GameDetailDto& game) {
    auto& database = call.database;
    auto adventure = GetParcelOrFail<AdventureDataParcel>(game.Data);
    const int userId = game.Players.at(0)->UserId;
    auto journey = Journey::Load(database, userId, adventure->TreeClimbKey);
    if (journey->GameId != game.GameId) return;
    const bool isWon = game.IsGameOver() && game.GameOverReason == GameOverReason::WINNING_CONDITIONS_REACHED;
    const bool isLost = game.IsGameOver() && !isWon;
    const bool wasLost = std::exchange(journey->IsLost, isLost);
    if (wasLost != isLost) {
        Hearts hearts(database, userId, *adventuresFile);
        if (journey->HasCostAHeart && hearts.CountMissing() > 0) hearts.Add(1);
        journey->HasCostAHeart = isLost && hearts.TrySpend();
    }
    if (isWon) {
        ++journey->Won;
        journey->GameId = nullptr;
        journey->Results.push_back(int(GamesResultType::Win));
    }
    journey->Save(database, userId, adventure->TreeClimbKey);
}

}

const Mode Adventures{
    .GameMode = GameMode::ADVENTURE,
    .Host = BoardGames,
    .LockKey = "Lock.Adventures",
    .Create = StartLevel,
    .AdmitAction = AdmitAdventureAction,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = UpdateJourney,
    .PayPlayers = PayForTurns,  // the prizes come with the stages
};

int AdventureLevel(Database& database, int userId) {
    return Journey::Load(database, userId, CurrentAdventureOf(database, userId).Key)->Won;
}

void RefillHearts(Database& database, int userId) {
    if (database.Run("SELECT 1 FROM hearts WHERE user = ? AND due <= ?", {userId, Now().Ticks()}).empty()) {
        return;
    }
    // The constructor adds the hearts.
    [[maybe_unused]] const Hearts updatedHearts(database, userId, *adventuresFile);
}

Routes AdventureRoutes() {
    return {
        {Api::ListAdventures, ListAdventures},
        {Api::ResetAdventureLives, FillUpHearts},
        {Api::AcknowledgeAdventure, AcknowledgeLevels},
        {Api::ClaimAdventurePrize, [](Call& call) { return ClaimStages(call, {call.pathArguments[1]}); }},
        {Api::ClaimAdventurePrizes,
            [](Call& call) {
                return ClaimStages(call, call.Body<TreeClimbClaimMultipleRequest>()->RewardKeys);
            }},
        {Api::CompleteAdventure, StartNextRun},
    };
}

}
