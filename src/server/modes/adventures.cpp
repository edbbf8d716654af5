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

constexpr const char* Heart = "AdventureHearts";

// ---- What there is ----

struct AdventureEvent : Record {
    Text Name, AssetName;
    bool Mirrored = false;
    Ref<AlertSpotMetadataDto> AlertSpot;  // what its lobby draws attention to

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureFile : Record {
    Ref<Server::Calendar> Calendar;
    std::vector<Ref<AdventureEvent>> Events;
    int MaxHearts = 0, MinutesPerHeart = 0;
    OrderedMap<int, OrderedMap<Text, int>> Stages;  // their rewards, by their last levels
    Ref<AdventureTuning> Tuning;
    std::vector<Ref<AdventureLevelDesign>> Levels;

    TimeSpan HeartInterval() const { return TimeSpan::FromMinutes(std::max(1, MinutesPerHeart)); }

    Ref<LexaroTreeClimbAdventureLevelDto> Level(const Round& round, int index, int run, int steps) const {
        auto level = Levels.at(size_t(index))->ToLevel(index + 1, round.Of(Events)->Mirrored);
        Tuning->Harden(*level, run, steps);
        return level;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const Content<AdventureFile> adventuresFile{"adventures.json", TryCalendar};

// One that runs, or comes next.
struct Adventure : Round {
    Text Key;  // never the same again, even if the calendar is edited

    explicit Adventure(const Round& round)
        : Round(round), Key(Concat("adventure-", round.Number, '-', round.Start.Format("yyyy-MM-dd"))) {}
    bool IsOpen(const Text& key) const { return key == Key && !IsOver(); }
};

Adventure RunningFor(Database& database, int userId);

// One player in one adventure.
struct Journey : Record {
    bool IsPlayed = false;  // he has had his hearts filled for it
    int Run = 0, Won = 0, Acknowledged = 0;
    std::vector<int> Claimed;  // stages of this run, by their last levels
    Text GameId;               // his last try at the next level
    int Retries = 0;
    bool IsLost = false, HasCostAHeart = false;
    std::vector<int> Results;  // of his tries, the last at the end: GamesResultType

    static Ref<Journey> Find(Database& database, int userId, const Text& key) {
        return KeptOrNew<Journey>(
            database.Run("SELECT state FROM journeys WHERE user = ? AND key = ?", {userId, key}));
    }
    // It ends with the adventure that runs. One that has ended stays so.
    void Save(Database& database, int userId, const Text& key) const {
        const Adventure running = RunningFor(database, userId);
        database.Run(
            "INSERT INTO journeys VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET state = ?3, ends = iif(key = ?5, ?4, ends)",
            {userId, key, Pack(*this), running.End.Ticks(), running.Key});
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(AdventureEvent, Name = 1, AssetName = 2, Mirrored = 3, AlertSpot = 4);
RECORD(AdventureFile, Calendar = 1, Events = 2, MaxHearts = 3, MinutesPerHeart = 4, Stages = 5, Tuning = 6,
    Levels = 7);
RECORD(Journey, IsPlayed = 1, Run = 2, Won = 3, Acknowledged = 4, Claimed = 5, GameId = 6, Retries = 7,
    IsLost = 8, HasCostAHeart = 9, Results = 10);

// The adventure that runs, as he has it. After an edit of the calendar it is another one: whoever is on his way keeps his own, with its
// boards, until that one ends.
Adventure RunningFor(Database& database, int userId) {
    Adventure running(adventuresFile->Calendar->Current());
    const auto own = database.Run(
        "SELECT key, replace(key, 'adventure-', '') + 0 FROM journeys WHERE user = ? AND ends > ? ORDER BY ends DESC",
        {userId, running.Start.Ticks()});
    if (!own.empty()) running.Key = own[0][0].As<Text>(), running.Number = own[0][1].To<int>();
    return running;
}

// ---- Hearts ----

// They lie in the inventory. While some are missing, a row says when the next one is due.
class Hearts {
public:
    Hearts(Database& database, int userId, const AdventureFile& adventures)
        : _database(database), _userId(userId), _adventures(adventures) {
        const auto due = Due();
        if (!due) return;
        const int64_t interval = adventures.HeartInterval().Ticks(), late = Now().Ticks() - due->Ticks();
        const int come = late < 0 ? 0 : int(std::min<int64_t>(1 + late / interval, Missing()));
        SetDue(*due + TimeSpan(come * interval));
        Add(come);
    }

    int Count() const { return Trade(_database, _userId).Owns(Heart); }
    int Missing() const { return std::max(0, _adventures.MaxHearts - Count()); }
    bool AreUnlimited() const {
        return ActiveCharm(_database, _userId, "UnlimitedAdventureHearts") != nullptr;
    }
    std::optional<DateTime> Due() const {
        auto rows = _database.Run("SELECT due FROM hearts WHERE user = ?", {_userId});
        if (rows.empty()) return std::nullopt;
        const DateTime due(rows[0][0].To<int64_t>(), DateTimeKind::Utc);
        return std::min(due, Now() + _adventures.HeartInterval());  // of a clock that was ahead
    }

    void Add(int count) {
        Trade(_database, _userId).Give(Heart, count);
        if (Missing() == 0) {
            _database.Run("DELETE FROM hearts WHERE user = ?", {_userId});
        } else if (!Due()) {
            SetDue(Now() + _adventures.HeartInterval());
        }
    }
    bool Take() {
        if (AreUnlimited() || Count() == 0) return false;
        Add(-1);
        return true;
    }

private:
    void SetDue(DateTime due) {
        _database.Run("INSERT OR REPLACE INTO hearts VALUES (?, ?)", {_userId, due.Ticks()});
    }

    Database& _database;
    const int _userId;
    const AdventureFile& _adventures;
};

// ---- How hard it is for him ----

int StepsFor(Call& call, const Journey& journey) {
    const auto tuning = AdventuresDifficultyConfig::Default();
    const auto words = UsualWordScore(call.database, call.userId);
    int steps = 0;
    for (auto& range : tuning->AvgWordModifier) {
        if (words && *words >= range->Min &&
            (*words <= range->Max || range->Max == AdventuresRangeModifier::Infinite)) {
            steps += range->Modifier;
        }
    }
    for (auto& rule : tuning->LevelSkillModifiers) {
        auto last = journey.Results | std::views::reverse | std::views::take(rule->FromLastGames);
        if (std::ranges::count(last, int(rule->Type)) >= rule->NumberOfGames) steps += rule->Modifier;
    }
    return steps;
}

// ---- Routes ----

Ref<LexaroTreeClimbAdventuresDto> TreeOf(
    Call& call, const AdventureFile& adventures, const Adventure& adventure, const Journey& journey) {
    auto& event = *adventure.Of(adventures.Events);
    auto tree = Make<LexaroTreeClimbAdventuresDto>();
    tree->Key = adventure.Key;
    tree->Name = event.Name;
    tree->AssetName = event.AssetName;
    tree->AlertSpot = event.AlertSpot;
    tree->StyleId = "globals/adventures/data.ab";
    tree->StartDate = adventure.Start, tree->EndDate = adventure.End;
    tree->MinAppVersionRequired = "1.0.0";
    tree->EntryCost = LineOf(Heart, 1);
    tree->Goal = int(adventures.Levels.size());
    tree->CurrentScore = tree->CurrentLevel = journey.Won;
    tree->AcknowledgedScore = journey.Acknowledged;
    tree->CurrentRun = journey.Run;
    tree->IsEventPlayed = journey.IsPlayed;
    for (int index = 0, steps = StepsFor(call, journey); index < tree->Goal; ++index) {
        auto& level = *tree->Levels.emplace_back(adventures.Level(adventure, index, journey.Run, steps));
        level.Board->Squares.clear();  // they come with the game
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

// Posts the prizes that the player has earned in past adventures and has not claimed, and deletes his journeys
// there, as the stages may change. A level that was under way when its adventure ended can still be won, and may
// complete a stage.
void PostUnclaimedOfThePast(Call& call, const AdventureFile& adventures) {
    static constexpr double MinutesToFinish = 30;
    const int64_t lastEnd = Now().AddMinutes(-MinutesToFinish).Ticks();
    const Adventure running = RunningFor(call.database, call.userId);
    const auto past = call.database.Run(
        "SELECT key, ends FROM journeys WHERE user = ? AND ends <= ?", {call.userId, Now().Ticks()});
    for (auto& row : past) {
        const Text key = row[0].As<Text>();
        if (running.IsOpen(key)) continue;
        auto journey = Journey::Find(call.database, call.userId, key);
        const bool isPlaying = !journey->GameId.Empty() && !journey->IsLost;
        if (isPlaying && row[1].To<int64_t>() > lastEnd) continue;
        LeaveGame(call, journey->GameId);
        OrderedMap<Text, int> prizes;
        for (auto& [stage, rewards] : adventures.Stages) {
            if (stage > journey->Won || std::ranges::count(journey->Claimed, stage)) continue;
            journey->Claimed.push_back(stage);
            for (auto& [commodity, quantity] : rewards) prizes[commodity] += quantity;
            for (auto& pack : PackManiaBonus(GameMode::ADVENTURE)) {
                prizes[pack->CommodityKey] += pack->Quantity;
            }
        }
        call.database.Run("DELETE FROM journeys WHERE user = ? AND key = ?", {call.userId, key});
        if (prizes.Empty()) continue;
        const Text id = Concat(key, '-', journey->Run, '-', journey->Won, '-', Now().Ticks());
        PostToInbox(
            call.database, call.userId, InboxEntry(id, "ADVENTURES_INBOX_TITLE", "Adventure"), prizes);
    }
}

Ref<Response> List(Call& call) {
    PostUnclaimedOfThePast(call, *adventuresFile);
    auto answer = Make<LexaroTreeClimbAdventureResponse>();
    for (const Adventure& adventure :
        {RunningFor(call.database, call.userId), Adventure(adventuresFile->Calendar->Next())}) {
        if (adventure.IsOver() || (adventure.Start > Now() && call.query.Get("includeUpcoming") != "true")) {
            continue;
        }
        answer->Trees.push_back(TreeOf(
            call, *adventuresFile, adventure, *Journey::Find(call.database, call.userId, adventure.Key)));
    }
    const auto due = Hearts(call.database, call.userId, *adventuresFile).Due();
    auto& energy = *(answer->Energy = Make<LexaroTreeClimbAdventureEnergy>());
    energy.MaxHearts = adventuresFile->MaxHearts;
    energy.HeartsRefreshInterval = adventuresFile->HeartInterval();
    energy.HeartsRechargeDate = due ? *due - adventuresFile->HeartInterval() : Now();
    return Response::Success<LexaroTreeClimbAdventureResponse>(answer);
}

// Once for each adventure.
Ref<Response> ResetLives(Call& call) {
    const Text key = call.Body<AdventuresLivesResetRequest>()->TreeKey;
    if (!RunningFor(call.database, call.userId).IsOpen(key)) {
        return Response::Failure(LexaroErrors::Adventures::InvalidAdventuresLivesReset);
    }
    auto journey = Journey::Find(call.database, call.userId, key);
    if (std::exchange(journey->IsPlayed, true)) return Response::Success();
    Hearts hearts(call.database, call.userId, *adventuresFile);
    hearts.Add(hearts.Missing());
    journey->Save(call.database, call.userId, key);
    return Response::Success();
}

Ref<Response> Acknowledge(Call& call) {
    auto journey = Journey::Find(call.database, call.userId, call.names[0]);
    if (std::exchange(journey->Acknowledged, journey->Won) != journey->Won) {
        journey->Save(call.database, call.userId, call.names[0]);
    }
    return Response::Success();
}

// What was earned can be claimed after the adventure's end, too.
Ref<Response> Claim(Call& call, const std::vector<Text>& rewardKeys) {
    auto journey = Journey::Find(call.database, call.userId, call.names[0]);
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
    journey->Save(call.database, call.userId, call.names[0]);
    return Response::Success<TreeClimbRewardResponse>(answer);
}

// The next run begins at the first level, with all rewards to be won again.
Ref<Response> Complete(Call& call) {
    const auto journey = Journey::Find(call.database, call.userId, call.names[0]);
    if (journey->Won < std::ssize(adventuresFile->Levels) ||
        journey->Claimed.size() < adventuresFile->Stages.Count()) {
        return Response::Failure(Errors::TreeClimb::NotEnoughPoints);
    }
    Journey next;
    next.IsPlayed = true;
    next.Run = journey->Run + 1;
    next.Save(call.database, call.userId, call.names[0]);
    return Response::Success();
}

// ---- Games ----

void OfferAdventureBoosts(GameDetailDto& game) {
    using enum BoostType;
    auto boosts = Make<BoostsDataParcel>();
    boosts->MaxUsesPerTurn = {{VadiRiveerBoost, 3}, {SwapTileBoost, 3}, {BlankTileBoost, 2}};
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostStorefrontContext = StoreFrontContexts::GameBoostsLexaroAdventure;
    boosts->MaxRackBlankTiles = 2;
    LimitQuickWords(*boosts);
    boosts->BoostsAvailablePerUser.Set(game.CurrentPlayerId, boosts->BoostsAvailable);
    boosts->MaxUsesPerTurnPerUser.Set(game.CurrentPlayerId, boosts->MaxUsesPerTurn);
    boosts->VideoAdUsagesLeft[game.CurrentPlayerId].Set(VadiRiveerBoost, 1);
    // there is no other way to be rid of a bad rack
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

// The rules know which blanks may score, but not how much.
bool IsLaidHonestly(const GameDetailDto& game, const TransferTile& tile, int userId) {
    auto& holes = GetParcelOrFail<DisabledSquaresDataParcel>(game.Data)->BoardIndexes;
    if (tile.BoardIndex && std::ranges::count(holes, *tile.BoardIndex)) return false;
    if (!tile.ScoreOverride || !Tile::IsBlankTile(tile.Flags)) return true;
    auto golden = GetParcelOrFail<GoldenTileDataParcel>(game.Data)->GeneratedTilesPerPlayer.Get(userId);
    return *tile.ScoreOverride == Settings::AdventuresBlankTileScore() ||
        std::ranges::any_of(golden, [&](auto& own) {
            return own->Letter == Tile::BLANK_LETTER && own->Score == *tile.ScoreOverride;
        });
}

// The player's next level. One that he has left unfinished is lost.
Ref<Response> CreateLevel(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    const Adventure running = RunningFor(call.database, call.userId);
    auto journey = Journey::Find(call.database, call.userId, request.TreeClimbKey);
    if (!running.IsOpen(request.TreeClimbKey) || journey->Won >= std::ssize(adventuresFile->Levels)) {
        return Response::Failure(Errors::TreeClimb::CannotStartGame);
    }
    Hearts hearts(call.database, call.userId, *adventuresFile);
    const bool isRetry = !journey->GameId.Empty(), abandons = isRetry && !journey->IsLost;
    if (!hearts.AreUnlimited() && hearts.Count() < 1 + abandons) {
        return Response::Failure(Errors::Economy::InsufficientFunds);
    }
    if (abandons) hearts.Take();
    LeaveGame(call, journey->GameId);
    const int steps = StepsFor(call, *journey);
    journey->GameId = gameId;
    journey->Retries = isRetry ? journey->Retries + 1 : 0;
    if (isRetry) journey->Results.push_back(int(GamesResultType::Lost));
    journey->IsLost = journey->HasCostAHeart = false;
    journey->Save(call.database, call.userId, request.TreeClimbKey);

    const auto level = adventuresFile->Level(running, journey->Won, journey->Run, steps);
    auto game = NewAdventureGame(gameId, call.userId, request.Locale, *level, *adventuresFile->Tuning);
    auto& adventure = *GetParcelOrFail<AdventureDataParcel>(game->Data);
    adventure.TreeClimbKey = request.TreeClimbKey;
    adventure.Run = journey->Run;
    adventure.RetryNumber = journey->Retries;
    adventure.StageNumber = 1 + int(std::ranges::count_if(adventuresFile->Stages.Keys(), [&](int last) {
        return last < level->Number;
    }));
    auto& header = *GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    header.StartContext = game->StartContext = request.StartContext;
    header.GameMode = game->GameMode;
    header.GameType = game->GameType;
    game->GameCreateFunnel = request.GameCreationFunnel;
    game->LastTurnDate = game->StartDate;
    game->Players[0]->PlayerType = PlayerType::Human;
    OfferAdventureBoosts(*game);
    OfferStars(*game);

    DealRacks(game, request.Locale);
    return KeepGame(call, game);
}

Ref<Error> WhyRefusedInLevel(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    const auto play = action.As<PlayTilesAction>();
    const bool reshuffles = action.Is<RackReshuffleAction>(),
               isConsoles = reshuffles || action.Is<GameOverAction>();
    if (isConsoles && !game.IsGameOver() && Settings::DeveloperCommandsEnabled()) return nullptr;
    if (auto refusal = WhyRefusedOnBoard(call, game, action, Posted::InAdventures)) return refusal;
    const bool cheats = play
        ? !std::ranges::all_of(
              play->Tiles, [&](auto& tile) { return IsLaidHonestly(game, *tile, call.userId); })
        : reshuffles && HasMoves(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), call.userId);
    return cheats ? Ref<Error>(Errors::Turns::InvalidStateTransition) : nullptr;
}

// A level that has run out costs its heart at once, and gives it back if it goes on.
void Settle(Call& call, GameDetailDto& game) {
    auto& database = call.database;
    auto adventure = GetParcelOrFail<AdventureDataParcel>(game.Data);
    const int userId = game.Players.at(0)->UserId;
    auto journey = Journey::Find(database, userId, adventure->TreeClimbKey);
    if (journey->GameId != game.GameId) return;
    const bool isWon = game.IsGameOver() && game.GameOverReason == GameOverReason::WINNING_CONDITIONS_REACHED;
    const bool isLost = game.IsGameOver() && !isWon;
    if (std::exchange(journey->IsLost, isLost) != isLost) {
        Hearts hearts(database, userId, *adventuresFile);
        if (journey->HasCostAHeart && hearts.Missing() > 0) hearts.Add(1);
        journey->HasCostAHeart = isLost && hearts.Take();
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
    .KeptBy = BoardGames,
    .Lock = "Lock.Adventures",
    .Create = CreateLevel,
    .WhyRefused = WhyRefusedInLevel,
    .RunOut = NeverRunsOut,
    .Follow = Settle,
    .Pay = PayForTurns,  // its stages have the prizes
};

int AdventureLevel(Database& database, int userId) {
    return Journey::Find(database, userId, RunningFor(database, userId).Key)->Won;
}

void RefillHearts(Database& database, int userId) {
    if (database.Run("SELECT 1 FROM hearts WHERE user = ? AND due <= ?", {userId, Now().Ticks()}).empty()) {
        return;
    }
    [[maybe_unused]] const Hearts caughtUp(database, userId, *adventuresFile);
}

Routes AdventureRoutes() {
    return {
        {Api::ListAdventures, List},
        {Api::ResetAdventureLives, ResetLives},
        {Api::AcknowledgeAdventure, Acknowledge},
        {Api::ClaimAdventurePrize, [](Call& call) { return Claim(call, {call.names[1]}); }},
        {Api::ClaimAdventurePrizes,
            [](Call& call) { return Claim(call, call.Body<TreeClimbClaimMultipleRequest>()->RewardKeys); }},
        {Api::CompleteAdventure, Complete},
    };
}

}
