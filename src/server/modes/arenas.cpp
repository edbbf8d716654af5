#include "server/modes/arenas.h"

#include "base/strings.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/random.h"
#include "platform/games/api/records/game_routes.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/arena_prizes.h"
#include "rules/modes/new_game.h"
#include "rules/modes/score_rewards.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/game_progress_manager.h"
#include "sdk/ads/api/records/settings.h"
#include "server/core/content.h"
#include "server/economy/collections.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/boosts.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/games/opponents.h"
#include "server/modes/calendar.h"
#include "server/modes/minigames.h"
#include "server/players/accounts.h"
#include "server/players/levels.h"
#include "server/players/players.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

// How long after its time limit a round may still end: opening the screen, the countdown and the last
// word take time.
constexpr int ExtraSecondsForRound = 20;
constexpr int SecondsToBuyExtension = 60;

struct Arena : Record {
    Ref<Server::Calendar> Calendar;
    Ref<SitAndGoTierDto> Tier;
    std::vector<int> Stars;  // the score that each star needs, in ascending order
    int JackpotPerEntry = 0;
    int LeastRivalScore = 0, MostRivalScore = 0;
    double RivalGrowth = 1;  // with less than 1, rivals improve more slowly than the player
    std::vector<Text> Styles;  // the folders in dlc/events that its rooms use in turn
    bool BeginsWithVideo = false;  // the first round in a room is paid with a video ad

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Arena, Calendar = 1, Tier = 2, Stars = 3, JackpotPerEntry = 4, LeastRivalScore = 5, MostRivalScore = 6,
    Styles = 7, BeginsWithVideo = 8, RivalGrowth = 9);

struct ArenaFile : Record {
    Ref<SitAndGoTierDto> Common;  // used where an arena has no settings of its own
    std::vector<Ref<Arena>> Arenas;
    // For players who have already earned all stars in the same room.
    std::vector<Ref<RewardThreshold>> FurtherRewardThresholds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(ArenaFile, Common = 1, Arenas = 2, FurtherRewardThresholds = 3);

void CheckArenas(ArenaFile& file) {
    if (!file.Common) throw FormatError("it needs Common, the settings of all arenas");
    for (auto& arena : file.Arenas) {
        CheckCalendar(*arena);
        if (!arena->Tier || !arena->Tier->MinJackpot) {
            throw FormatError("an arena needs a Tier with a MinJackpot");
        }
    }
}

const Content<ArenaFile> arenasFile{"arenas.json", CheckArenas};

void MultiplyPacks(SitAndGoTierDto& tier) {
    // Without collections the packs can't be opened, so there are none.
    const int multiplier =
        AreCollectionsOn() ? PackManiaMultiplier(tier.VureDuvidFixedEventId, GameMode::SIT_N_GO) : 0;
    for (auto& rank : tier.RankPrizes) {
        for (auto& prize : rank->Prizes) {
            if (IsCardPack(prize->CommodityKey)) prize->Quantity *= multiplier;
        }
        std::erase_if(rank->Prizes, [](auto& prize) { return prize->Quantity < 1; });
    }
}

// A copy of an arena in the file, completed with the common settings.
Ref<Arena> WithCommonSettings(const Ref<Arena>& source) {
    auto arena = DeepCopy(source);
    const auto common = DeepCopy(arenasFile->Common);
    if (arena->Tier->RankPrizes.empty()) arena->Tier->RankPrizes = common->RankPrizes;
    if (arena->Tier->RewardThresholds.empty()) arena->Tier->RewardThresholds = common->RewardThresholds;
    if (!arena->Tier->VureDuvidFixedEventId.Empty()) MultiplyPacks(*arena->Tier);
    return arena;
}

struct Standing {
    int UserId, Score;
};

// One round of an arena.
struct Room {
    Ref<Arena> arena;
    Round round;
    // Set if the number of the round is used again. "3-812-1" is an old round 812 of arena 3: see
    // RenameRoomsAhead.
    Text suffix;

    static Ref<Arena> FindArena(int tierId) {
        const auto found =
            std::ranges::find(arenasFile->Arenas, tierId, [](auto& arena) { return arena->Tier->TierId; });
        return found == arenasFile->Arenas.end() ? nullptr : WithCommonSettings(*found);
    }
    static std::optional<Room> FindCurrent(int tierId) {
        auto arena = FindArena(tierId);
        return arena ? std::optional(Room{arena, arena->Calendar->Current(), {}}) : std::nullopt;
    }
    static std::optional<Room> Find(const Text& id) {
        const auto parts = Split(id.View(), "-");
        const auto tierId = parts.size() > 1 ? ParseNumber<int>(parts[0]) : std::nullopt;
        const auto number = tierId ? ParseNumber<int>(parts[1]) : std::nullopt;
        auto arena = number && *number >= 0 ? FindArena(*tierId) : nullptr;
        if (!arena) return std::nullopt;
        return Room{arena, arena->Calendar->StoredRound(*number), parts.size() > 2 ? "-" + parts[2] : Text()};
    }

    Text Id() const { return Concat(arena->Tier->TierId, '-', round.Number, suffix); }
    // The id of the inbox entry with a player's prizes.
    static Text InboxIdOf(const Text& roomId) { return "arena-" + roomId; }
    Text InboxId() const { return InboxIdOf(Id()); }
    bool IsFinal() const { return Now() >= round.End.AddMinutes(MinutesToFinishRounds); }

    // The places as this person sees them. The first player finds an empty room. Computer players of about
    // the same strength then take the free seats, quickly at first, and the last one shortly before the end.
    // A person who comes later and is weaker sees weaker ones there. The people are the same for everybody.
    std::vector<Standing> Standings(Database& database, int viewerId) const {
        std::vector<Standing> standings;
        const bool addsUpScores = arena->Tier->UpdateRule == LeaderboardUpdateRule::CUMULATIVE;
        for (auto& row :
            database.Run("SELECT user, sum(score), max(score) FROM arena_games WHERE room = ? GROUP BY user "
                         "ORDER BY min(rowid)",
                {Id()})) {
            standings.push_back({row[0].To<int>(), row[addsUpScores ? 1 : 2].To<int>()});
        }
        const auto first = database.Run(
            "SELECT entered, level FROM arena_games WHERE room = ? ORDER BY rowid LIMIT 1", {Id()});
        if (first.empty()) return standings;
        const DateTime firstEntry(first[0][0].To<int64_t>(), DateTimeKind::Utc);
        const int firstLevel = first[0][1].To<int>();
        int level = firstLevel;
        for (auto& row :
            database.Run("SELECT level FROM arena_games WHERE room = ? AND user = ? ORDER BY rowid LIMIT 1",
                {Id(), viewerId})) {
            level = std::min(level, row[0].To<int>());
        }
        auto firstStandings = standings;  // as the first player sees them
        AddRivals(standings, firstEntry, level);
        if (level < firstLevel) {
            // With luck, a weaker rival would score more than the first player's rival in the same seat.
            AddRivals(firstStandings, firstEntry, firstLevel);
            std::ranges::transform(
                standings, firstStandings, standings.begin(), [](Standing own, const Standing& other) {
                    return Standing{own.UserId, std::min(own.Score, other.Score)};
                });
        }
        std::ranges::stable_sort(standings, std::greater(), &Standing::Score);
        return standings;
    }

    // `firstEntry` is when the first player came. The rivals are those whose level is closest to `level`.
    void AddRivals(std::vector<Standing>& standings, DateTime firstEntry, int level) const {
        const int maxPlayers = arena->Tier->MaxPlayers;
        auto rivals = Crowd();
        std::ranges::stable_sort(rivals, {}, [&](auto& rival) { return std::abs(rival->Level - level); });
        rivals.resize(std::min(rivals.size(), size_t(2 * maxPlayers)));

        // The seed has no suffix, so the standings stay the same when the room is set aside.
        PseudoRandom random(StringToSeed(Concat(arena->Tier->TierId, '-', round.Number)));
        const size_t seatsTaken = size_t(maxPlayers * ShareOfSeatsTaken(firstEntry));
        while (standings.size() < seatsTaken && !rivals.empty()) {
            const auto rival = rivals.begin() + random.Next(int(rivals.size()));
            const double luck = random.NextDouble();
            const double form = random.NextDouble();
            // Close to 0 for the weakest players.
            const double strength = (luck + form) / 2 * std::pow((*rival)->Skill->Choice, 4);
            const double least = arena->LeastRivalScore * (0.4 + 0.8 * form);
            standings.push_back(
                {(*rival)->UserId, int(least + strength * (arena->MostRivalScore - arena->LeastRivalScore))});
            rivals.erase(rival);
        }
    }

    double ShareOfSeatsTaken(DateTime entered) const {
        if (round.IsOver()) return 1;
        const DateTime opened = std::max(entered, round.Start);
        return std::sqrt(
            std::clamp((Now() - opened).TotalSeconds() / (round.End - opened).TotalSeconds(), 0.0, 1.0));
    }

    // Null if the player hasn't played here.
    Ref<SitAndGoEntryDto> FindEntry(Database& database, int userId) const {
        const auto games = database.Run(
            "SELECT game_id, due, state FROM arena_games WHERE room = ? AND user = ? ORDER BY rowid",
            {Id(), userId});
        if (games.empty()) return nullptr;
        const auto standings = Standings(database, userId);
        const auto ownStanding = std::ranges::find(standings, userId, &Standing::UserId);
        const int entryCount =
            database.Run("SELECT count(*) FROM arena_games WHERE room = ?", {Id()})[0][0].To<int>();
        auto entry = Make<SitAndGoEntryDto>();
        entry->RoomId = Id();
        entry->Rank = int(ownStanding - standings.begin()) + 1;
        entry->Score = ownStanding->Score;
        entry->NumEntries = int(standings.size());
        entry->NumPlayerEntries = int(games.size());
        entry->GameId = games.back()[0].As<Text>();
        entry->Expiration = DateTime(games.back()[1].To<int64_t>(), DateTimeKind::Utc);
        entry->Status = SitAndGoStatus(games.back()[2].To<int>());
        if (entry->Status == SitAndGoStatus::Completed && WaitsInInbox(database, userId, InboxId())) {
            entry->RewardInboxId = InboxId();
        }
        entry->JackpotAmount = DeepCopy(arena->Tier->MinJackpot);
        entry->JackpotAmount->Quantity += arena->JackpotPerEntry * entryCount;
        return entry;
    }

    Ref<SitAndGoTierDto> DescribeTier(Call& call) const {
        auto tier = DeepCopy(arena->Tier);
        tier->StartDate = round.Start;
        tier->EndDate = round.End;
        if (!arena->Styles.empty()) tier->StyleId = round.PickFrom(arena->Styles);
        tier->MaxDurationMinutes = int((round.End - round.Start).TotalMinutes()) + MinutesToFinishRounds;
        tier->Entry = FindEntry(call.database, call.userId);
        if (arena->BeginsWithVideo && !tier->Entry && Settings::AdsEnabled()) {
            tier->EntryCommodityKey = CommodityKeys::VideoAd;
            tier->EntryCommodityQuantity = 1;
            tier->OverrideEntryCommodityKey = nullptr;
        }
        return tier;
    }
};

// The rooms in which the caller has games that haven't reached this status.
std::vector<Room> FindRoomsBefore(Call& call, SitAndGoStatus status) {
    std::vector<Room> rooms;
    for (auto& row : call.database.Run("SELECT DISTINCT room FROM arena_games WHERE user = ? AND state < ?",
             {call.userId, int(status)})) {
        if (auto room = Room::Find(row[0].As<Text>())) rooms.push_back(*room);
    }
    return rooms;
}

// ---- Entering ----

// The level of rivals who suit the caller's scores in the last rooms. The caller's own level would only say
// how long the caller has played. The scores of rivals grow much faster than their strength (see AddRivals).
// So good players get rivals who are weaker than they are, or each improvement would cost them places.
int ChooseRivalLevel(Call& call, const Arena& arena) {
    static constexpr int LastRooms = 10;
    const double strength = ArenaRecordOf(call.database, call.userId, LastRooms).strengthForRivals;
    const double growth = arena.RivalGrowth;
    return LevelInCrowd(std::min(strength, growth * std::pow(strength, growth)));
}

// Takes the price of a round. Returns what the caller has paid, and how much of it can be refunded. Throws
// CommonException if the caller can't pay, or if `expected` is another price: the one that the player has
// seen.
std::pair<Text, int> PayArenaEntry(
    Call& call, const SitAndGoTierDto& tier, const Ref<LineItemAdjustmentDto>& expected) {
    Trade trade(call);
    auto tryTake = [&](const Text& key, int count) {
        const bool isExpected = !expected || (expected->CommodityKey == key && expected->Quantity == count);
        return !key.Empty() && isExpected && trade.TryTake(key, count);
    };
    if (tryTake(tier.OverrideEntryCommodityKey, tier.OverrideEntryCommodityQuantity)) {
        return {tier.OverrideEntryCommodityKey, tier.OverrideEntryCommodityQuantity};
    }
    if (tier.EntryCommodityQuantity < 1) return {"", 0};
    if (!tryTake(tier.EntryCommodityKey, tier.EntryCommodityQuantity)) {
        throw CommonException(Errors::Economy::InsufficientFunds);
    }
    // A video ad can't be refunded.
    return {tier.EntryCommodityKey,
        tier.EntryCommodityKey == CommodityKeys::VideoAd ? 0 : tier.EntryCommodityQuantity};
}

// Orders boosts for the start of the game. The rules take their price then, without checking whether the
// player has enough.
void OrderBoosts(Call& call, BoostsDataParcel& boosts, const std::vector<Text>& listings) {
    OrderedMap<Text, int> priceByCommodity;
    for (auto& listing : listings) {
        const auto debits = Listings().GetListingDebits(
            StoreFrontContexts::PreGameBoosts(boosts.BoostStorefrontContext), listing);
        if (debits.empty()) throw CommonException(Errors::Store::StoreListingNotFound);
        int& total = priceByCommodity[debits[0]->CommodityKey];
        total += debits[0]->Quantity;
        if (total > Trade(call).CountOf(debits[0]->CommodityKey)) {
            throw CommonException(Errors::Economy::InsufficientFunds);
        }
    }
    boosts.PreGameBoostListings = listings;
}

Ref<GameDetailDto> NewRushGame(const Text& id, int userId, GameLocale locale) {
    auto game =
        NewClassicGame(id, {userId}, ReadBoard(ContentFolder() / "rules/boards/classic.txt", locale), locale);
    game->GameMode = GameMode::SIT_N_GO;
    AddBoosts(*game, 1);
    // The player can get another rack while waiting for the start.
    GetParcelOrFail<BoostsDataParcel>(game->Data)->AllowPreGameBoost = true;
    AddStarRewards(*game);
    ChooseRandomSeed(game);
    return game;
}

template <class Parcel>
Parcel& AddModule(GameDetailDto& game, const Text& module, bool comesFirst = false) {
    auto& modules = game.Config->Modules;
    modules.insert(comesFirst ? modules.begin() : modules.end(), module);
    return *game.Data.emplace_back(Make<Parcel>()).template As<Parcel>();
}

bool HasEarnedAllStars(Call& call, const Room& room) {
    const auto& stars = room.arena->Stars;
    if (stars.empty()) return false;
    return !call.database
                .Run("SELECT 1 FROM arena_games WHERE room = ? AND user = ? AND stars >= ?",
                    {room.Id(), call.userId, int(stars.size())})
                .empty();
}

void AddArenaRules(Call& call, GameDetailDto& game, const Room& room) {
    auto& tier = *room.arena->Tier;
    // This module comes first, so that a late word doesn't reach the others.
    auto& clock = AddModule<TimeLimitDataParcel>(game, "TimeLimitGameModule", true);
    clock.TimeLimit = tier.RoundTimeMilliseconds.value();
    clock.TimeLimitConfirmationBuffer = ExtraSecondsForRound * 1000;
    if (tier.RoundTurns) {
        AddModule<TurnLimitDataParcel>(game, "TurnLimitGameModule").TurnLimit = *tier.RoundTurns;
    }

    auto& arenaRound = AddModule<SitNGoDataParcel>(game, "SitNGoModule");
    arenaRound.TierId = tier.TierId;
    arenaRound.RoomId = room.Id();
    arenaRound.UpdateRule = tier.UpdateRule;
    arenaRound.ExtensionsRemaining = 1;
    arenaRound.StaleTime = SecondsToBuyExtension * 1000;

    auto& starRewards = AddModule<ThresholdRewardsDataParcel>(game, "ThresholdRewardsModule");
    const auto furtherRewards = arenasFile.Copy()->FurtherRewardThresholds;
    starRewards.RewardThresholds =
        !furtherRewards.empty() && HasEarnedAllStars(call, room) ? furtherRewards : tier.RewardThresholds;
    for (int score : room.arena->Stars) {
        auto& star = *starRewards.ScoreThresholds.emplace_back(Make<ScoreThreshold>());
        star.RewardLevel = int(starRewards.ScoreThresholds.size());
        star.Score = score;
    }
}

int64_t ExpirationTicks(const GameDetailDto& game) {
    return GetParcelOrFail<TimeLimitDataParcel>(game.Data)->Expiration.Ticks();
}

Ref<Response> CreateRound(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    const auto room = Room::FindCurrent(request.SitAndGoTierId);
    if (!room || room->round.IsOver()) throw CommonException(Errors::Turns::GameNotPlayable);
    auto& tier = *room->arena->Tier;
    const GameLocale locale = request.Locale;
    auto game = IsMinigame(tier.GameType) ? NewMinigame(gameId, call.userId, tier.GameType, locale)
                                          : NewRushGame(gameId, call.userId, locale);
    auto header = GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    header->StartContext = game->StartContext = request.StartContext;
    header->GameMode = game->GameMode;
    header->GameType = game->GameType;
    game->LastTurnDate = game->StartDate;
    game->Players[0]->PlayerType = PlayerType::Human;
    AddArenaRules(call, *game, *room);

    auto& boosts = *GetParcelOrFail<BoostsDataParcel>(game->Data);
    boosts.BoostStorefrontContext = tier.BoostStorefrontOverride.OrIfEmpty(
        StoreFrontContexts::GameBoosts(tier.GameType, GameMode::SIT_N_GO));
    const auto [paidKey, refundable] =
        PayArenaEntry(call, *room->DescribeTier(call), request.ExpectedEntryCost);
    OrderBoosts(call, boosts, request.PreGameBoostListings);

    DealRacks(game, locale);
    GetParcelOrFail<GameRulesDataParcel>(game->Data)->Events.clear();
    call.database.Run(
        "INSERT INTO arena_games (game_id, user, room, due, paid, price, entered, level) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        {gameId, call.userId, room->Id(), ExpirationTicks(*game), paidKey, refundable, Now().Ticks(),
            ChooseRivalLevel(call, *room->arena)});
    PrepareBoosts(*game);
    return SaveNewGame(call, game);
}

// ---- Results ----

// Gives the player the prizes of the stars. A game that was extended ends twice, but each star
// pays only once.
void GrantStarPrizes(Call& call, GameDetailDto& game) {
    int paidLevel = 0;
    for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        auto starAction = action.As<ThresholdRewardAction>();
        if (!starAction) continue;
        const int previousLevel = std::exchange(paidLevel, std::max(paidLevel, starAction->RewardLevel));
        if (!starAction->Rewards.empty()) continue;
        for (auto& star : GetParcelOrFail<ThresholdRewardsDataParcel>(game.Data)->RewardThresholds) {
            const bool isNew = star->RewardLevel > previousLevel && star->RewardLevel <= paidLevel;
            if (!isNew) continue;
            for (auto& prize : star->Rewards) {
                if (prize->Type != RewardType::CommodityGranted) continue;
                starAction->Rewards.push_back(
                    Trade(call.database, starAction->UserId).Give(prize->CommodityKey, int(prize->Amount)));
            }
        }
    }
}

int CountEarnedStars(const GameDetailDto& game) {
    const auto& stars = GetParcelOrFail<ThresholdRewardsDataParcel>(game.Data)->ScoreThresholds;
    return int(std::ranges::count_if(
        stars, [score = ScoreWithoutStars(game)](auto& star) { return star->Score <= score; }));
}

// The user id of the best person, or 0 if this person sees a computer player in first place.
int FindLeadingPerson(Call& call, const Room& room) {
    const auto standings = room.Standings(call.database, call.userId);
    const auto best =
        std::ranges::find_if(standings, [](auto& standing) { return !FindOpponent(standing.UserId); });
    if (best == standings.end()) return 0;
    const bool isLeading = room.Standings(call.database, best->UserId)[0].UserId == best->UserId;
    return isLeading ? best->UserId : 0;
}

void RecordRound(Call& call, GameDetailDto& game) {
    // A round is played alone, so it is neither a win nor a loss.
    GetParcelOrFail<GameRulesDataParcel>(game.Data)->Events.clear();
    GrantStarPrizes(call, game);
    const auto room = Room::Find(GetParcelOrFail<SitNGoDataParcel>(game.Data)->RoomId);
    if (!room || room->IsFinal()) return;
    const auto status = game.IsGameOver() ? SitAndGoStatus::WaitingForPlayers : SitAndGoStatus::Playing;
    const int leader = FindLeadingPerson(call, *room);
    call.database.Run("UPDATE arena_games SET score = ?, stars = ?, due = ?, state = ? WHERE game_id = ?",
        {game.Players[0]->Score, CountEarnedStars(game), ExpirationTicks(game), int(status), game.GameId});
    // If the caller has taken over the first place, the last leader is told.
    if (leader == 0 || leader == call.userId || FindLeadingPerson(call, *room) == leader) return;
    ArenaLostPlacementDomainEvent overtaken;
    overtaken.TierId = room->arena->Tier->TierId;
    call.push.Send(leader, overtaken);
}

Ref<Error> AdmitArenaAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    // The client's clock may be wrong, or may have been set during the round. The action gets a date between
    // the previous action and now.
    const DateTime now = Now();
    const DateTime lastActionDate = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions.back()->TurnDate;
    action->TurnDate = std::clamp(action->TurnDate, std::min(lastActionDate, now), now);
    return IsMinigame(game.GameType) ? AdmitMinigameAction(call, game, action)
                                     : AdmitBoardAction(call, game, action, Posted::InRushes);
}

void PayRoundRewards(Call& call, GameDetailDto& game) {
    if (!IsMinigame(game.GameType)) PayTurnRewards(call.database, game);
}

// Ends a round that the player has left, for example by closing the program.
void EndAbandonedRound(HxGameProgressManager& manager) {
    auto& game = *manager.CurrentGame;
    const auto clock = GetParcelOrFail<TimeLimitDataParcel>(game.Data);
    auto gameOver = Make<GameOverAction>();
    gameOver->UserId = game.Players[0]->UserId;
    gameOver->ResultingStatus = GameStatus::Won;
    gameOver->Reason = GameOverReason::RAN_OUT_OF_TIME;
    gameOver->TurnDate = clock->Expiration.AddMilliseconds(
        clock->TimeLimitConfirmationBuffer + GetParcelOrFail<SitNGoDataParcel>(game.Data)->StaleTime);
    manager.ProcessAction(gameOver);
}

}

const Mode ArenaGames{
    .GameMode = GameMode::SIT_N_GO,
    .Host = BoardGames,
    .LockKey = "Lock.Arenas",
    .Create = CreateRound,
    .AdmitAction = AdmitArenaAction,
    .HandleTimeout = EndAbandonedRound,
    .UpdateProgress = RecordRound,
    .PayPlayers = PayRoundRewards,
};

static void PostArenaPrizes(Call& call, const Room& room, const SitAndGoEntryDto& entry) {
    auto& tier = *room.arena->Tier;
    auto inboxEntry = InboxEntry(room.InboxId(), {}, "SitAndGo");
    if (!room.arena->Styles.empty()) inboxEntry.StyleId = room.round.PickFrom(room.arena->Styles);
    int trophies = 0;
    for (auto& prize : ArenaPrizesOf(tier, *entry.Rank, entry.JackpotAmount->Quantity)) {
        inboxEntry.Rewards.push_back(LineOf(prize->CommodityKey, prize->Quantity));
        if (prize->CommodityKey == CommodityKeys::LEXARO_TROPHIES) trophies += prize->Quantity;
    }
    // After an edit of the calendar, the dates of an old room can be years too early. The player may also
    // have entered while the clock was ahead.
    const auto row = call.database.Run(
        "SELECT min(entered) FROM arena_games WHERE room = ? AND user = ?", {room.Id(), call.userId})[0];
    const DateTime entered(row[0].To<int64_t>(), DateTimeKind::Utc);
    const DateTime date = entered < room.round.End ? room.round.Start : std::min(entered, Now());
    inboxEntry.Metadata = ToJson(Value::Map{{"TierId", tier.TierId}, {"TierName", tier.TierName},
        {"RoomId", room.Id()}, {"RoomCreateDate", date}, {"TrophyQuantity", trophies}});
    PostToInbox(call.database, call.userId, inboxEntry);

    LexaroSitAndGoEndEvent ended;
    ended.UserId = call.userId;
    ended.GameType = tier.GameType;
    ended.RoomId = room.Id();
    call.push.Send(call.userId, ended);
}

static void EndRound(Call& call, const Text& gameId) {
    auto game = GameStore(call.database).Find(gameId);
    if (!game) return;
    if (!game->IsGameOver()) {
        HxGameProgressManager manager(game);
        manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
        EndAbandonedRound(manager);
        RecordRound(call, *game);
        ++game->Version;
        GameStore(call.database).Save(*game);
    }
    // RecordRound doesn't save the score once the room is final. It may include points from the
    // end of the round.
    call.database.Run("UPDATE arena_games SET score = ?, stars = ?, state = ? WHERE game_id = ?",
        {game->Players[0]->Score, CountEarnedStars(*game), int(SitAndGoStatus::WaitingForPlayers), gameId});
}

// Ends all rounds in a room that is over, so that its places are final before the first player gets a prize.
static void EndRounds(Call& call, const Room& room) {
    for (auto& row : call.database.Run("SELECT game_id FROM arena_games WHERE room = ? AND state = ?",
             {room.Id(), int(SitAndGoStatus::Playing)})) {
        const Text gameId = row[0].As<Text>();
        ChangeSeparately(call.database, {{"game_id", gameId}}, [&] { EndRound(call, gameId); });
    }
}

// The id for a room that is set aside: "3-812-1", or with a higher number at the end if that is taken.
static Text FreeRoomId(Database& database, const Text& roomId) {
    for (int number = 1;; ++number) {
        const Text id = Concat(roomId, '-', number);
        if (database.Run("SELECT 1 FROM arena_games WHERE room = ? LIMIT 1", {id}).empty()) return id;
    }
}

// Gives the inbox entries of all players in a room the room's new id.
static void RenameInboxEntries(Database& database, const Text& oldRoomId, const Text& newRoomId) {
    for (auto& row : database.Run("SELECT number, entry FROM inbox WHERE id = ? "
                                  "AND user IN (SELECT user FROM arena_games WHERE room = ?)",
             {Room::InboxIdOf(oldRoomId), oldRoomId})) {
        auto entry = UnpackStored<LexaroRewardInboxEntryModel>(row[1]);
        if (!entry) continue;
        entry->RewardId = Room::InboxIdOf(newRoomId);
        auto metadata = ParseJson(entry->Metadata.View()).As<Value::Map>();
        metadata.Set("RoomId", newRoomId);
        entry->Metadata = ToJson(metadata);
        database.Run("UPDATE inbox SET id = ?, entry = ? WHERE number = ?",
            {entry->RewardId, Pack(*entry), row[0].To<int>()});
    }
}

// Renames rooms whose number lies ahead of the current round. They were played before an edit of the
// calendar, or while a clock was ahead. Their numbers will be used again, so the rooms and the inbox entries
// of all their players get new ids.
static void RenameRoomsAhead(Call& call) {
    for (auto& arena : arenasFile->Arenas) {
        const Text beginning = Concat(arena->Tier->TierId, '-');
        for (auto& row :
            call.database.Run("SELECT DISTINCT room FROM arena_games WHERE user = ? AND room GLOB ? "
                              "AND room NOT GLOB '*-*-*' AND CAST(substr(room, ?) AS INTEGER) > ?",
                {call.userId, beginning + "*", int(beginning.View().size()) + 1,
                    arena->Calendar->Current().Number})) {
            const Text oldId = row[0].As<Text>();
            ChangeSeparately(call.database, {{"room", oldId}}, [&] {
                const Text newId = FreeRoomId(call.database, oldId);
                RenameInboxEntries(call.database, oldId, newId);
                call.database.Run("UPDATE arena_games SET room = ? WHERE room = ?", {newId, oldId});
            });
        }
    }
}

// Players without points have no place, so their entries are hidden.
static void SettleRoom(Call& call, const Room& room) {
    EndRounds(call, room);
    const auto status = room.FindEntry(call.database, call.userId)->Score > 0 ? SitAndGoStatus::Completed
                                                                              : SitAndGoStatus::Hidden;
    call.database.Run("UPDATE arena_games SET state = ? WHERE room = ? AND user = ?",
        {int(status), room.Id(), call.userId});
    for (auto& row : call.database.Run(
             "SELECT game_id FROM arena_games WHERE room = ? AND user = ?", {room.Id(), call.userId})) {
        GameStore(call.database).Close(row[0].As<Text>());
    }
    if (status == SitAndGoStatus::Completed) {
        PostArenaPrizes(call, room, *room.FindEntry(call.database, call.userId));
    }
}

void SettleArenas(Call& call) {
    RenameRoomsAhead(call);
    for (auto& room : FindRoomsBefore(call, SitAndGoStatus::Completed)) {
        if (!room.IsFinal()) continue;
        ChangeSeparately(call.database, {{"room", room.Id()}}, [&] { SettleRoom(call, room); });
    }
}

// Gives back the price of one round, or returns null if there is none to give back. Rounds are refunded if
// the room is over and the caller hasn't scored there. If the arena was removed, its rooms can't be settled,
// and all rounds are refunded.
static Ref<RefundDTO> RefundRound(Call& call) {
    SettleArenas(call);
    for (auto& row : call.database.Run(
             "SELECT game_id, room, paid, price, state FROM arena_games a WHERE user = ?1 AND price > 0 "
             "AND (state < ?2 OR NOT EXISTS "
             "(SELECT 1 FROM arena_games b WHERE b.user = ?1 AND b.room = a.room AND b.score > 0))",
             {call.userId, int(SitAndGoStatus::Completed)})) {
        const auto room = Room::Find(row[1].As<Text>());
        // A room that has become final after SettleArenas is settled by the next call.
        if (room && (row[4].To<int>() < int(SitAndGoStatus::Completed) || !room->IsFinal())) continue;
        call.database.Run("UPDATE arena_games SET price = 0, state = ? WHERE game_id = ?",
            {int(SitAndGoStatus::Hidden), row[0].As<Text>()});
        auto refund = Make<RefundDTO>();
        refund->Mode = GameMode::SIT_N_GO;
        if (room) {
            refund->Type = room->arena->Tier->GameType;
            refund->TierId = room->arena->Tier->TierId;
            refund->RoomName = room->arena->Tier->TierName;
        }
        refund->RefundedItems = LineOf(row[2].As<Text>(), row[3].To<int>());
        Trade(call).Give(refund->RefundedItems->CommodityKey, refund->RefundedItems->Quantity);
        return refund;
    }
    return nullptr;
}

static ArenaRecord::Rounds& RoundsOfType(ArenaRecord& record, GameType type) {
    switch (type) {
        case GameType::WORD_FIND: return record.wordFind;
        case GameType::RARADID: return record.tumbler;
        default: return record.rush;
    }
}

ArenaRecord ArenaRecordOf(Database& database, int userId, int rooms) {
    struct Mean {
        double sum = 0;
        int count = 0;
        void Add(double value) {
            sum += value;
            ++count;
        }
        double Value() const { return count ? sum / count : 0; }
    };
    ArenaRecord record;
    Mean strength, strengthForRivals;
    for (auto& row : database.Run(
             "SELECT room FROM arena_games WHERE user = ? GROUP BY room ORDER BY max(rowid) DESC LIMIT ?",
             {userId, rooms})) {
        const auto room = Room::Find(row[0].As<Text>());
        if (!room || room->arena->Stars.empty()) continue;
        const auto& stars = room->arena->Stars;
        auto& rounds = RoundsOfType(record, room->arena->Tier->GameType);
        for (auto& game : database.Run("SELECT score, stars, max(score) OVER () FROM arena_games "
                                       "WHERE user = ? AND room = ? AND score > 0",
                 {userId, room->Id()})) {
            const int score = game[0].To<int>();
            ++rounds.count;
            rounds.points += score;
            // Old rounds have no number of stars, only a score that includes the stars' bonus.
            record.stars += game[1].None()
                ? int(std::ranges::count_if(stars, [&](int needed) { return score >= needed; }))
                : game[1].To<int>();
            const double roundStrength = std::min(1.0, double(score) / stars.back());
            strength.Add(roundStrength);
            const int bestScore = game[2].To<int>();
            if (2 * score >= bestScore) strengthForRivals.Add(roundStrength);
        }
        const auto entry = room->IsFinal() ? room->FindEntry(database, userId) : nullptr;
        if (!entry || entry->Score <= 0) continue;
        const int rank = *entry->Rank;
        record.relativeRanks.push_back(double(rank) / room->arena->Tier->MaxPlayers);
        for (auto& prize : ArenaPrizesOf(*room->arena->Tier, rank, entry->JackpotAmount->Quantity)) {
            if (prize->CommodityKey == CommodityKeys::LEXARO_TROPHIES) record.trophies += prize->Quantity;
        }
    }
    record.strength = strength.Value();
    record.strengthForRivals = strengthForRivals.Value();
    return record;
}

// ---- Routes ----

// Lists the open room of each arena, or its next one. Adds closed rooms whose results the caller hasn't seen.
static Ref<Response> ListTiers(Call& call) {
    SettleArenas(call);
    auto answer = Make<SitAndGoTiersResponse>();
    for (auto& arena : arenasFile->Arenas) {
        const Round current = arena->Calendar->Current();
        const Room room{WithCommonSettings(arena), current.IsOver() ? arena->Calendar->Next() : current, {}};
        answer->Tiers.push_back(room.DescribeTier(call));
    }
    for (auto& room : FindRoomsBefore(call, SitAndGoStatus::Hidden)) {
        const auto tier = room.DescribeTier(call);
        const bool isSeen =
            tier->Entry->Status == SitAndGoStatus::Completed && tier->Entry->RewardInboxId.Empty();
        if (room.round.IsOver() && !isSeen) answer->Tiers.push_back(tier);
    }
    return Response::Success<SitAndGoTiersResponse>(answer);
}

static std::vector<Ref<LeaderboardEntry>> ListLeaderboard(Call& call, const Room& room) {
    std::vector<Ref<LeaderboardEntry>> entries;
    for (auto& standing : room.Standings(call.database, call.userId)) {
        auto profile = FindBriefProfile(call.database, standing.UserId);
        if (!profile) continue;
        auto& entry = *entries.emplace_back(Make<LeaderboardEntry>());
        entry.UserId = standing.UserId;
        entry.Player = PublicProfile(call, *profile);
        entry.Rank = std::ssize(entries);
        entry.Score = standing.Score;
    }
    return entries;
}

static Ref<Response> GetTierAndLeaderboard(Call& call) {
    const auto room = Room::Find(call.pathArguments[1]);
    if (!room) return Response::Failure(Errors::General::EntityNotFound);
    auto answer = Make<TierWithLeaderboardResponse>();
    answer->Tier = room->DescribeTier(call);
    answer->Entries = ListLeaderboard(call, *room);
    return Response::Success<TierWithLeaderboardResponse>(answer);
}

// A page of the leaderboard. It begins at a rank or has the caller in the middle. Without a page size, it is
// the whole leaderboard.
static Ref<Response> GetLeaderboard(Call& call) {
    const auto room = Room::Find(call.pathArguments[0]);
    if (!room) return Response::Failure(Errors::General::EntityNotFound);
    const auto request = call.Body<LeaderboardRequest>();
    const auto entries = ListLeaderboard(call, *room);
    const int64_t count = std::ssize(entries);
    const int64_t size =
        request && request->PageSize > 0 ? std::min<int64_t>(request->PageSize, count) : count;
    int64_t first = request ? std::clamp<int64_t>(request->StartRank, 1, count + 1) - 1 : 0;
    if (request && request->LoadType == LeaderboardLoadType::AroundMe) {
        const auto own = std::ranges::find(entries, call.userId, [](auto& entry) { return entry->UserId; });
        first =
            own == entries.end() ? 0 : std::clamp<int64_t>(own - entries.begin() - size / 2, 0, count - size);
    }
    auto answer = Make<LeaderboardResponse>();
    answer->Entries.assign(entries.begin() + first, entries.begin() + std::min(first + size, count));
    return Response::Success<LeaderboardResponse>(answer);
}

// The server doesn't know the players' Facebook friends.
static Ref<Response> GetFacebookLeaderboard(Call&) {
    return Response::Success<LeaderboardResponse>(Make<LeaderboardResponse>());
}

static void AddEntry(Call& call, const Room& room, SitAndGoEntriesResponse& answer) {
    const auto tier = room.DescribeTier(call);
    if (!tier->Entry) return;
    auto& entry = *answer.Entries.emplace_back(Make<SitAndGoPlayerEntryDto>());
    CopyFields(*tier->Entry, entry);
    entry.UserId = call.userId;
    entry.Tier = tier;
}

static Ref<Response> ListEntries(Call& call) {
    SettleArenas(call);
    auto answer = Make<SitAndGoEntriesResponse>();
    for (auto& room : FindRoomsBefore(call, SitAndGoStatus::Hidden)) AddEntry(call, room, *answer);
    return Response::Success<SitAndGoEntriesResponse>(answer);
}

static Ref<Response> GetEntry(Call& call) {
    const auto room = Room::Find(call.pathArguments[0]);
    if (!room) return Response::Failure(Errors::General::EntityNotFound);
    SettleArenas(call);
    auto answer = Make<SitAndGoEntriesResponse>();
    AddEntry(call, *room, *answer);
    return Response::Success<SitAndGoEntriesResponse>(answer);
}

// There is nothing to save: clients announce all rooms that open.
static Ref<Response> EnableNotification(Call&) {
    return Response::Success();
}

static Ref<Response> HideEntry(Call& call) {
    call.database.Run("UPDATE arena_games SET state = ? WHERE room = ? AND user = ? AND state = ?",
        {int(SitAndGoStatus::Hidden), call.pathArguments[0], call.userId, int(SitAndGoStatus::Completed)});
    return Response::Success();
}

static Ref<Response> Refund(Call& call) {
    auto answer = Make<RefundResponse>();
    answer->Data = RefundRound(call);
    return Response::Success<RefundResponse>(answer);
}

Routes ArenaRoutes() {
    return {
        {Api::RefundGames, Refund},
        {Api::ListArenas, ListTiers},
        {Api::GetArenaStandings, GetTierAndLeaderboard},
        {Api::HideArenaEntry, HideEntry},
        {Api::ListArenaEntries, ListEntries},
        {Api::GetArenaEntry, GetEntry},
        {Api::GetArenaLeaderboard, GetLeaderboard},
        {Api::GetArenaFacebookLeaderboard, GetFacebookLeaderboard},
        {Api::EnableArenaNotification, EnableNotification},
    };
}

}
