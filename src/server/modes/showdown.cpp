// Showdowns are knock-out tournaments (content/server/showdown.json). Each time a player enters, a new
// tournament begins: one person against computer players. The player's client runs the rounds, and reports
// each one as a single turn.
#include "base/strings.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/live_tournaments.h"
#include "modes/api/records/settings.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/showdown_routes.h"
#include "platform/foundation/algorithms.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/new_game.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/store_front_contexts.h"
#include "server/core/content.h"
#include "server/core/world_clock.h"
#include "server/economy/metagame.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/games/opponents.h"
#include "server/modes/calendar.h"
#include "server/modes/showdown_round.h"
#include "server/players/accounts.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

using namespace LexaroErrors::Showdown;
using Status = ShowdownPlayerStatus;
using Lines = std::vector<Ref<LineItemAdjustmentDto>>;

// The computer players finish a round this many seconds before its end, so that a player who finishes last
// gets their results at once.
constexpr double ResultsLead = 4;
constexpr size_t HighScores = 5;  // rows in a list of the best
constexpr int Emotes = 4;

// ---- The content file ----

struct Course : Record {
    std::vector<Ref<ShowdownLevelDto>> Levels;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Offer : Record {
    Ref<Server::Calendar> Calendar;
    int FreeEntries = 0, VideoAdEntries = 0, Buybacks = 0, FreeBoosts = 0, WaitSeconds = 0;
    Ref<RiggedRackConfig> Rack;
    std::vector<Ref<ShowdownSpecialTile>> SpecialTiles;
    OrderedMap<BoostType, int> BoostCooldowns;
    Ref<ShowdownEventResponse> Terms;  // the same for all events
    std::vector<Ref<Course>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// ---- Records in the database ----

// A player in a tournament. The first one in Tournament::Field is the person.
struct Contestant : Record {
    int UserId = 0;
    DateTime Joins;
    std::optional<DateTime> Leaves;  // when the contestant is eliminated, if that is known
    int Round = -1;  // the round in which Score and BestWord were reached
    int Score = 0, BestWord = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Tournament : Record {
    int EventId = 0, Shard = 0;
    DateTime WaitEnd;
    int Round = 0;
    Ref<GameDetailDto> Game;  // the game of this round
    ShowdownPlayerStatus Status = Status::In;
    int Buybacks = 0;
    ShowdownClaimRewardsType Claimed{};
    std::vector<Ref<Contestant>> Field;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Entrant : Record {
    int EventId = -1;  // the last event that the player has acknowledged
    int VideoAdEntries = 0;
    GameLocale Locale{};
    Ref<Tournament> Last;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const RecordType Course::record =
    RecordType::Of<Course>("ShowdownCourse", {RECORD_FIELDS(Course, Levels = 1)});

const RecordType Offer::record = RecordType::Of<Offer>("ShowdownOffer",
    {RECORD_FIELDS(Offer, Calendar = 1, FreeEntries = 2, VideoAdEntries = 3, Buybacks = 4, FreeBoosts = 5,
        WaitSeconds = 6, Rack = 7, SpecialTiles = 8, BoostCooldowns = 9, Terms = 10, Events = 11)});

const RecordType Contestant::record = RecordType::Of<Contestant>("ShowdownContestant",
    {RECORD_FIELDS(Contestant, UserId = 1, Joins = 2, Leaves = 3, Round = 4, Score = 5, BestWord = 6)});

const RecordType Tournament::record = RecordType::Of<Tournament>("ShowdownTournament",
    {RECORD_FIELDS(Tournament, EventId = 1, Shard = 2, WaitEnd = 3, Round = 4, Game = 5, Status = 6,
        Buybacks = 7, Claimed = 8, Field = 9)});

const RecordType Entrant::record = RecordType::Of<Entrant>(
    "ShowdownEntrant", {RECORD_FIELDS(Entrant, EventId = 1, VideoAdEntries = 2, Locale = 3, Last = 4)});

template <class... Values>
[[noreturn]] void Refuse(const ErrorRow& error, const Values&... values) {
    if constexpr (sizeof...(values) > 0) {
        throw CommonException(error(values...));
    } else {
        throw CommonException(error);
    }
}

bool IsForDevelopment() {
    return Settings::ShowdownDebugEnabled();
}

const Content<Offer> showdownOffer{"showdown.json", TryCalendar};

// ---- Requests ----

// Answers one request of a player. While it does, this object holds the player's last tournament.
class Showdown {
public:
    explicit Showdown(Call& call);
    // Writes the player's state to the database, and returns the answer.
    Ref<Response> Saved(Ref<Response> answer) const;

    Ref<Response> Overview();
    Ref<Response> Acknowledge();
    Ref<Response> SetPreferences();
    Ref<Response> Join();
    Ref<Response> Me() {
        Run();  // throws if the player has no tournament in this event
        return Response::Success<ShowdownPlayerEventResponse>(PlayerData());
    }
    Ref<Response> GetStatus();
    Ref<GameDetailDto> Game(const Text& id) const {
        return _run && _run->Game && _run->Game->GameId == id ? _run->Game : nullptr;
    }
    Ref<Response> TakeTurn();  // only for a game that Game() has found, so there is a tournament
    Ref<Response> React();
    Ref<Response> DeclineBuyback();
    Ref<Response> Claim();

    // ---- For developers ----
    Ref<Response> StartNow();
    Ref<Response> Reset() {
        _entrant = Make<Entrant>();
        return Response::Success();
    }
    Ref<Response> SetOpponentsScore();

private:
    // The player's last tournament. Throws if it doesn't belong to the event `eventId`, by default the event
    // in the request's route.
    Tournament& Run(std::optional<int> eventId = {}) const;
    void RequireCurrent(int eventId) const;
    Ref<ShowdownEventResponse> Describe(const Round& event) const;
    Ref<ShowdownPlayerEventResponse> PlayerData() const;

    void Enter(const ShowdownStartRequest& request);
    void GoOn(const ShowdownStartRequest& request);
    void Pay(const Ref<LineItemAdjustmentDto>& expected, const CommodityCost& cost);
    void PayEntry(const Ref<LineItemAdjustmentDto>& expected);
    void GatherField();
    void BeginRound(GameLocale locale);
    Ref<ShowdownDataParcel> NewRound(GameLocale locale) const;
    DataParcels NewBoosts() const;
    void LetFieldPlay();
    void AnnounceAdvance(const Contestant& contestant, double secondsAfterStart);
    void AnnounceElimination(const Contestant& contestant);
    Ref<ShowdownClaimRewardsResponse> HandOut(const Lines& rewards, bool toInbox);
    void Announce(DateTime time, const Record& event) const { _call.push.SendAt(time, Channel(), event); }
    std::vector<Ref<LiveTournamentPlayerScoreData>> Best(int Contestant::* by) const;

    // ---- The player's last tournament ----
    const std::vector<Ref<ShowdownLevelDto>>& Levels() const {
        return _offer.Calendar->Numbered(_run->EventId).Of(_offer.Events)->Levels;
    }
    int LastRound() const { return int(Levels().size()) - 1; }
    DateTime Start(int round) const;
    DateTime End(int round) const { return Start(round).AddSeconds(Levels().at(size_t(round))->TimeLimit); }
    Text Id() const { return ShowdownTournamentId(_run->EventId, _run->Shard); }
    Text Channel() const { return Push::OwnChannel(_call.userId, Id()); }
    Contestant& Own() const { return *_run->Field.front(); }
    // The content file may have been edited since the tournament began, so that it has fewer rounds now.
    bool IsRoundGone() const { return _run->Round > LastRound(); }
    bool HasReported() const { return Own().Round == _run->Round; }
    bool HasPassed() const {
        return HasReported() && _run->Round < LastRound() &&
            Own().Score >= Levels()[size_t(_run->Round)]->TargetScore;
    }
    bool HasResults() const { return IsRoundGone() || _now >= End(_run->Round).AddSeconds(-ResultsLead); }

    Call& _call;
    const DateTime _now = Clock::Instance()->ServerTime();
    const Offer& _offer = *showdownOffer;
    const ShowdownEventResponse& _terms = *_offer.Terms;
    Trade _trade{_call};
    IRandom& _random = ThreadSafeRandom::Random();
    Ref<Entrant> _entrant;
    Ref<Tournament> _run;
};

// A player whose client hasn't reported a round in time is out, and so is one who hasn't gone on to the
// next round in time.
Showdown::Showdown(Call& call) : _call(call) {
    _entrant =
        KeptOrNew<Entrant>(call.database.Run("SELECT entrant FROM showdowns WHERE user = ?", {call.userId}));
    _run = _entrant->Last;
    if (!_run || _run->Status == Status::Out) return;
    if (IsRoundGone()) {
        _run->Status = Status::Out;
    } else if (!HasReported() && _now > End(_run->Round).AddSeconds(_terms.RoundGracePeriod)) {
        _run->Status = Status::Out;
    } else if (HasReported() && _run->Round < LastRound() && _now > End(_run->Round + 1)) {
        _run->Status = Status::Out;
    }
}

Ref<Response> Showdown::Saved(Ref<Response> answer) const {
    // The server's date must not jump while the player is in a timed round.
    if (_run && _run->Status != Status::Out) {
        WorldClock::LetRoundEnd(
            End(std::min(_run->Round + 1, LastRound())).AddSeconds(_terms.RoundGracePeriod));
    }
    _call.database.Run(
        "INSERT OR REPLACE INTO showdowns (user, entrant) VALUES (?, ?)", {_call.userId, Pack(*_entrant)});
    return answer;
}

Tournament& Showdown::Run(std::optional<int> eventId) const {
    const int wanted = eventId ? *eventId : ParseNumber<int>(_call.names[0]).value_or(-1);
    if (!_run) Refuse(NoPlayerDataFound, wanted);
    if (_run->EventId != wanted) Refuse(IncompatiblePlayerData, wanted, _run->EventId);
    return *_run;
}

DateTime Showdown::Start(int round) const {
    const int pause =
        _terms.BuyBackAndTopPlayersPhaseDurationSeconds + _terms.DecompressionPhaseDurationSeconds;
    const DateTime preparation =
        round == 0 ? _run->WaitEnd.AddSeconds(_terms.DelayAfterWaitTime) : End(round - 1).AddSeconds(pause);
    return preparation.AddSeconds(_terms.RoundPreparationSeconds);
}

// ---- Events ----

void Showdown::RequireCurrent(int eventId) const {
    const Round event = _offer.Calendar->Current();
    if (eventId > event.Number) Refuse(FutureEvent);
    if (eventId < event.Number || event.IsOver()) Refuse(PastEvent);
}

Ref<ShowdownEventResponse> Showdown::Describe(const Round& event) const {
    auto described = DeepCopy(_offer.Terms);
    described->EventId = event.Number;
    described->StartTime = event.Start;
    described->EndTime = event.End;
    described->TotalRounds = int(described->Rounds.size());
    for (int index = 0; auto& round : described->Rounds) {
        round->RoundIndex = index;
        ++index;
        round->IsJackpot = index == described->TotalRounds;  // the last round
    }
    if (event.Start > _now) return described;
    described->AckPending = _entrant->EventId != event.Number;
    described->PlayerData = PlayerData();
    described->PlayerData->Game = nullptr;
    if (described->AckPending) described->PlayerData->VideoAdsEntriesAvailable = _offer.VideoAdEntries;
    return described;
}

Ref<ShowdownPlayerEventResponse> Showdown::PlayerData() const {
    auto data = Make<ShowdownPlayerEventResponse>();
    data->VideoAdsEntriesAvailable = _entrant->VideoAdEntries;
    // BASIC also means that no rewards are waiting.
    data->ClaimRewardsStatus = _run ? _run->Claimed : ShowdownClaimRewardsType::BASIC;
    if (!_run) return data;
    data->EventId = _run->EventId;
    data->Status = _run->Status;
    data->Game = _run->Game;
    data->BuyBacksAvailable = _run->Buybacks;
    data->Shard = _run->Shard;
    data->CurrentRound = _run->Round;
    data->PusherChannel = Channel();
    data->TournamentWaitExpirationTime = _run->WaitEnd;
    data->TournamentStartTime = Start(0);
    return data;
}

Ref<Response> Showdown::Overview() {
    auto overview = Make<ShowdownOverviewResponse>();
    overview->Events = {Describe(_offer.Calendar->Current()), Describe(_offer.Calendar->Next())};
    overview->PlayerPreferences = Make<ShowdownPlayerPreferencesDto>();
    overview->PlayerPreferences->Locale = _entrant->Locale;
    return Response::Success<ShowdownOverviewResponse>(overview);
}

// The first time that the client acknowledges an event, the player gets its free entries. Those that are left
// from earlier events count towards them.
Ref<Response> Showdown::Acknowledge() {
    const int eventId = ParseNumber<int>(_call.names[0]).value_or(-1);
    RequireCurrent(eventId);
    const int previousId = std::exchange(_entrant->EventId, eventId);
    if (previousId == eventId) return Response::Success();
    const int missing = _offer.FreeEntries - _trade.Owns(CommodityKeys::SHOWDOWN_FREE_ENTRY);
    if (missing > 0) _trade.Give(CommodityKeys::SHOWDOWN_FREE_ENTRY, missing);
    _entrant->VideoAdEntries = _offer.VideoAdEntries;
    return Response::Success();
}

Ref<Response> Showdown::SetPreferences() {
    const GameLocale locale = _call.Body<ShowdownUpdatePreferencesRequest>()->Locale;
    if (!IsInUse(locale)) Refuse(MissingShowdownRequestData);
    _entrant->Locale = locale;
    return Response::Success();
}

// ---- Entering a round ----

Ref<Response> Showdown::Join() {
    auto request = _call.Body<ShowdownStartRequest>();
    if (!request || !IsInUse(request->Locale)) Refuse(MissingShowdownRequestData);
    if (request->StartMode == ShowdownGameStartMode::Join) {
        Enter(*request);
    } else {
        GoOn(*request);
    }
    return Response::Success<ShowdownPlayerEventResponse>(PlayerData());
}

void Showdown::Pay(const Ref<LineItemAdjustmentDto>& expected, const CommodityCost& cost) {
    if (!expected) Refuse(MissingStartRequestCommodity);
    if (expected->CommodityKey != cost.Key) Refuse(UnexpectedCommodity, expected->CommodityKey);
    if (expected->Quantity != cost.Amount) {
        Refuse(UnexpectedCommodityQuantity, cost.Key, cost.Amount, int(expected->Quantity));
    }
    if (!_trade.TryTake(cost.Key, cost.Amount)) Refuse(UserCannotAffordEntry);
}

void Showdown::PayEntry(const Ref<LineItemAdjustmentDto>& expected) {
    if (!expected) Refuse(MissingStartRequestCommodity);
    CommodityCost token;
    token.Key = expected->CommodityKey;
    token.Amount = 1;
    const bool hasFreeEntry = _trade.Owns(CommodityKeys::SHOWDOWN_FREE_ENTRY) > 0;
    if (token.Key == CommodityKeys::SHOWDOWN_FREE_ENTRY) {
        if (!hasFreeEntry) Refuse(NoFreeEntriesAvailable);
        return Pay(expected, token);
    }
    if (hasFreeEntry) Refuse(UserShouldUseFreeEntry);
    if (token.Key == CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY) {
        const int entriesLeft = _entrant->VideoAdEntries--;
        if (entriesLeft <= 0) Refuse(VideoAdLimitReached);
        return Pay(expected, token);
    }
    const auto& fee =
        token.Key == _terms.TicketsEntryFee->Key ? *_terms.TicketsEntryFee : *_terms.GemsEntryFee;
    Pay(expected, fee);
}

void Showdown::Enter(const ShowdownStartRequest& request) {
    RequireCurrent(request.EventId);
    if (IsLocked(_call.database, _call.userId, Showdowns.Lock)) Refuse(Errors::General::Unauthorized);
    if (_entrant->EventId != request.EventId) Refuse(NoPlayerDataFound, request.EventId);
    if (_run && _run->Claimed == ShowdownClaimRewardsType::UNDEFINED) {
        Refuse(PlayerAlreadyAddedToShowdownEvent, _call.userId, Id());
    }
    PayEntry(request.ExpectedEntryCost);
    const int shard = _run ? _run->Shard + 1 : 1;
    _entrant->Last = Make<Tournament>();
    _run = _entrant->Last;
    _run->EventId = request.EventId;
    _run->Shard = shard;
    _run->WaitEnd = _now.AddSeconds(_offer.WaitSeconds);
    _run->Buybacks = _offer.Buybacks;
    GatherField();
    BeginRound(request.Locale);
}

void Showdown::GoOn(const ShowdownStartRequest& request) {
    auto& run = Run(request.EventId);
    const bool buysBack = request.StartMode == ShowdownGameStartMode::BuyBack;
    if (buysBack && run.Status != Status::BuyBack) Refuse(PlayerIsNotInBuybackStatus);
    if (!buysBack && (run.Status != Status::In || !HasPassed())) {
        Refuse(InvalidPlayerStateToContinue, EnumName(run.Status));
    }
    // The client names the round that the player wants to buy back, or the next one.
    const int expectedRound = buysBack ? run.Round : run.Round + 1;
    if (request.RoundIndex != expectedRound) Refuse(PlayerNotInRound, run.Round, request.RoundIndex);
    if (!HasResults()) Refuse(InactiveRound);
    if (buysBack) {
        Pay(request.ExpectedEntryCost, *_terms.Rounds.at(size_t(run.Round))->BuybackCost);
        --run.Buybacks;
        run.Status = Status::In;
    }
    ++run.Round;
    BeginRound(*run.Game->GameLocale());
}

// Chooses the computer players. Some are there from the beginning, the others join while the player waits.
void Showdown::GatherField() {
    auto others = Crowd();
    std::ranges::copy_if(Opponents(), std::back_inserter(others),
        [](auto& one) { return one->Identity == BotIdentity::ONLINE_NOW; });
    ShuffleInPlace(others, _random);
    others.resize(std::min(others.size(), size_t(_terms.TotalPlayers - 1)));
    _run->Field.emplace_back(Make<Contestant>())->UserId = _call.userId;
    for (auto& other : others) {
        auto& contestant = *_run->Field.emplace_back(Make<Contestant>());
        contestant.UserId = other->UserId;
        // The part of the waiting time after which this computer player joins. Those who come very early are
        // there from the beginning, because the player's client isn't listening to events yet.
        const double share = 1.1 * _random.NextDouble() - 0.15;
        if (share < 0.1) continue;
        contestant.Joins = _now.AddSeconds(share * _offer.WaitSeconds);
        ShowdownPlayerJoinedEvent joined;
        joined.TournamentId = Id();
        joined.UserId = other->UserId;
        joined.DisplayName = other->Name;
        joined.PictureUrl = other->Profile()->PictureUrl;
        Announce(contestant.Joins, joined);
    }
}

Ref<ShowdownDataParcel> Showdown::NewRound(GameLocale locale) const {
    auto round = Make<ShowdownDataParcel>();
    round->Locale = locale;
    round->EventId = _run->EventId;
    round->RoomId = Id();
    round->Round = Make<ShowdownDataParcelRound>();
    round->Round->RoundIndex = _run->Round;
    round->Round->Level = DeepCopy(Levels().at(size_t(_run->Round)));
    auto& level = *round->Round->Level;
    level.WordSize = int(level.PremiumSquares.size());
    round->SpecialTiles = _offer.SpecialTiles;
    round->RiggedRack = _offer.Rack;
    round->TileBag = ReadBoard(ContentFolder() / "rules/boards/classic.txt", locale)->TileBagState;
    while (round->TileBag->TryPullSpecificLetter(" ")) {}  // no blanks
    for (auto& contestant : _run->Field) {
        if (!contestant->Leaves) {
            round->Players.emplace_back(Make<ShowdownPlayerStateDataParcel>())->UserId = contestant->UserId;
        }
    }
    return round;
}

DataParcels Showdown::NewBoosts() const {
    auto boosts = Make<BoostsDataParcel>();
    auto terms = Make<ShowdownBoostsDataParcel>();
    boosts->BoostStorefrontContext = StoreFrontContexts::GameBoostsShowdown;
    boosts->MinPercentOfAvgScoreQuickWord = 1.5f;
    boosts->MaxPercentOfAvgScoreQuickWord = 2.5f;
    terms->BoostCooldowns = _offer.BoostCooldowns;
    for (auto& [type, seconds] : _offer.BoostCooldowns) {
        boosts->BoostsAvailablePerUser[_call.userId].push_back(type);
        boosts->FreebiesLeft[_call.userId][type] = _offer.FreeBoosts;
        for (auto& line : Listings().GetListingDebits(
                 boosts->BoostStorefrontContext, BoostActionFactory::FromBoostType(type)->BoostListing)) {
            auto& price = *terms->BoostCosts[type].emplace_back(Make<VariableIncrementalPrice>());
            price.CommodityKey = line->CommodityKey;
            price.Price = line->Quantity;
        }
    }
    // Free uses last for the whole tournament, so those that are left come from the previous round.
    if (_run->Game) boosts->FreebiesLeft = GetParcelOrFail<BoostsDataParcel>(_run->Game->Data)->FreebiesLeft;
    return {boosts, terms};
}

void Showdown::BeginRound(GameLocale locale) {
    const auto round = NewRound(locale);
    const auto boosts = NewBoosts();
    const Text id = Concat("showdown-", _call.userId, '-', _run->Shard, '-', _run->Round);
    _run->Game = NewGame(id, {_call.userId}, GameType::RARADID, GameMode::SHOWDOWN, locale, _random.Next());
    auto game = _run->Game;
    game->StartDate = Start(_run->Round);
    game->Expires = End(_run->Round);
    game->Config->Modules = {"ShowdownModule", "ShowdownBoostModule"};
    game->Data.push_back(round);
    game->Data.insert(game->Data.end(), boosts.begin(), boosts.end());
    DealRacks(game, locale);
    LetFieldPlay();
}

// The computer players play the whole round at once. The player's client is told what they do when its time
// comes.
void Showdown::LetFieldPlay() {
    auto& round = *GetParcelOrFail<ShowdownDataParcel>(_run->Game->Data);
    const bool isJackpot = _run->Round == LastRound();
    const DateTime start = Start(_run->Round);
    const DateTime results = End(_run->Round).AddSeconds(-ResultsLead);
    for (auto& contestant : _run->Field | std::views::drop(1)) {
        if (contestant->Leaves) continue;
        const auto result = PlayShowdownRound(
            round, SkillOf(contestant->UserId), (results - start).TotalSeconds(), !isJackpot, _random);
        contestant->Round = _run->Round;
        contestant->Score = result.Score;
        contestant->BestWord = result.BestWord;
        if (result.ReachedAfter) {
            AnnounceAdvance(*contestant, *result.ReachedAfter);
        } else if (!isJackpot) {
            contestant->Leaves = results;
            AnnounceElimination(*contestant);
        }
    }
    ShowdownRoundWordHighScoresEvent best;
    best.TournamentId = Id();
    best.Round = _run->Round;
    best.HighScores = Best(&Contestant::BestWord);
    Announce(results, best);
}

// A computer player has reached the target score. One in four also reacts before the next round begins.
void Showdown::AnnounceAdvance(const Contestant& contestant, double secondsAfterStart) {
    const DateTime start = Start(_run->Round);
    LiveTournamentPlayerAdvancedEvent advanced;
    advanced.TournamentId = Id();
    advanced.UserId = contestant.UserId;
    advanced.NewRound = _run->Round + 1;
    Announce(start.AddSeconds(secondsAfterStart), advanced);
    if (_random.Next(4) > 0) return;

    ShowdownQuickReactionEvent reaction;
    reaction.TournamentId = Id();
    reaction.UserId = contestant.UserId;
    reaction.Round = _run->Round;
    reaction.ReactionId = 1 + _random.Next(Emotes);
    const double secondsToNextRound = (Start(_run->Round + 1) - start).TotalSeconds();
    const double reactsAfter = std::lerp(secondsAfterStart, secondsToNextRound, _random.NextDouble());
    Announce(start.AddSeconds(reactsAfter), reaction);
}

void Showdown::AnnounceElimination(const Contestant& contestant) {
    ShowdownPlayerEliminatedEvent eliminated;
    eliminated.TournamentId = Id();
    eliminated.UserId = contestant.UserId;
    eliminated.Round = _run->Round;
    Announce(*contestant.Leaves, eliminated);
}

// ---- During a round ----

// The best contestants of the current round, by Score or BestWord. If others have the same result, the person
// comes before them.
std::vector<Ref<LiveTournamentPlayerScoreData>> Showdown::Best(int Contestant::* by) const {
    auto field = _run->Field;
    std::erase_if(field, [&](auto& contestant) { return contestant->Round != _run->Round; });
    std::ranges::stable_sort(field, std::greater(), [&](auto& contestant) { return (*contestant).*by; });
    std::vector<Ref<LiveTournamentPlayerScoreData>> best;
    for (auto& contestant : field | std::views::take(HighScores)) {
        auto& row = *best.emplace_back(Make<LiveTournamentPlayerScoreData>());
        row.UserId = contestant->UserId;
        row.Score = (*contestant).*by;
        row.Rank = std::ssize(best);
    }
    return best;
}

Ref<Response> Showdown::GetStatus() {
    auto& run = Run();
    auto status = Make<ShowdownEventStatusResponse>();
    status->EventId = run.EventId;
    status->CurrentRoundIndex = run.Round;
    for (auto& contestant : run.Field) {
        if (contestant->Joins > _now) continue;
        const auto profile = FindProfile(_call.database, contestant->UserId);
        if (!profile) continue;
        auto& player = *status->CurrentPlayers.emplace_back(Make<ShowdownPlayerDto>());
        player.PlayerId = profile->UserId;
        player.DisplayName = profile->DisplayName;
        player.PictureUrl = profile->PictureUrl;
        player.VanityItems = profile->VanityItems;
        if (profile->UserId == _call.userId) {
            player.Status = run.Status;
        } else {
            const bool hasLeft = contestant->Leaves && *contestant->Leaves <= _now;
            player.Status = hasLeft ? Status::Out : Status::In;
        }
    }
    for (int round = 0; round <= LastRound(); ++round) {
        auto& times = *status->Rounds.emplace_back(Make<ShowdownTournamentRoundStatus>());
        times.Round = round;
        times.StartTime = Start(round);
        times.EndTime = End(round);
    }
    if (HasResults()) {
        status->CurrentRoundWordHighScores = Best(&Contestant::BestWord);
        status->CurrentRoundTotalHighScores = Best(&Contestant::Score);
        status->CurrentRoundHasBeenProcessed = HasReported() || run.Status == Status::Out;
    }
    return Response::Success<ShowdownEventStatusResponse>(status);
}

Ref<Response> Showdown::TakeTurn() {
    if (HasReported() || _run->Status != Status::In) Refuse(InvalidPlayerStateToPlay, EnumName(_run->Status));
    const auto result =
        JudgeShowdownRound(_run->Game, _call.Body<ProcessEventsRequest>()->Actions, IsForDevelopment());
    Own().Round = _run->Round;
    Own().Score = result.Score;
    Own().BestWord = result.BestWord;
    if (_run->Round < LastRound() && !HasPassed()) {
        const int target = Levels()[size_t(_run->Round)]->TargetScore;
        if (_run->Game->Status == GameStatus::Won) {
            Refuse(NotWinningScore, result.Score, result.Score, target);
        }
        const bool canBuyBack = _run->Buybacks > 0 && _terms.Rounds.at(size_t(_run->Round))->AllowsBuyback;
        _run->Status = canBuyBack ? Status::BuyBack : Status::Out;
    }
    ++_run->Game->Version;
    return Response::Success<GameDetailDto>(_run->Game);
}

Ref<Response> Showdown::React() {
    ShowdownQuickReactionEvent reaction;
    reaction.Round = Run().Round;
    reaction.TournamentId = Id();
    reaction.UserId = _call.userId;
    reaction.ReactionId = ParseNumber<int>(_call.names[1]).value_or(0);
    if (reaction.ReactionId < 1 || reaction.ReactionId > Emotes) Refuse(MissingShowdownRequestData);
    Announce(_now, reaction);
    return Response::Success();
}

// ---- The end ----

Ref<Response> Showdown::DeclineBuyback() {
    if (Run().Status != Status::BuyBack) Refuse(PlayerIsNotInBuybackStatus);
    _run->Status = Status::Out;
    return Response::Success();
}

// The rewards depend on how far the player has come, not on what the client says. A player who leaves in the
// middle of a tournament gets them in the inbox.
Ref<Response> Showdown::Claim() {
    auto request = _call.Body<ShowdownClaimRewardsRequest>();
    const bool forfeits = request->ExitType == ShowdownExitType::FORFEIT;
    // A player can also leave a tournament of an earlier event.
    auto& run = forfeits && _run ? *_run : Run();
    if (run.Claimed != ShowdownClaimRewardsType::UNDEFINED) Refuse(RewardsAlreadyGranted);
    const bool hasWon =
        run.Round == LastRound() && HasReported() && Best(&Contestant::Score).front()->UserId == _call.userId;
    if (request->ExitType == ShowdownExitType::JACKPOT_WINNER && !hasWon) {
        Refuse(InvalidPlayerStateToContinue, EnumName(run.Status));
    }
    const bool hasCompletedRound = hasWon || HasPassed();
    const int completed = run.Round + (hasCompletedRound ? 1 : 0);
    // The terms of the last round that the player has completed, or null.
    auto* last = completed > 0 ? _terms.Rounds.at(std::min(size_t(completed), _terms.Rounds.size()) - 1).Get()
                               : nullptr;
    Lines rewards;
    if (last) {
        rewards = last->Rewards;
    } else if (!forfeits || HasReported()) {
        rewards = _terms.RewardsForFirstRoundLose;
    }
    run.Status = Status::Out;
    run.Claimed = ShowdownClaimRewardsType::BASIC;
    const bool wantsImproved = last && request->RewardsType == ShowdownClaimRewardsType::IMPROVED;
    if (wantsImproved && _trade.TryTake(CommodityKeys::SHOWDOWN_IMPROVED_REWARDS, 1)) {
        rewards.insert(rewards.end(), last->ExtraRewards.begin(), last->ExtraRewards.end());
        run.Claimed = ShowdownClaimRewardsType::IMPROVED;
    }
    return Response::Success<ShowdownClaimRewardsResponse>(HandOut(rewards, /*toInbox=*/forfeits));
}

Ref<ShowdownClaimRewardsResponse> Showdown::HandOut(const Lines& rewards, bool toInbox) {
    auto answer = Make<ShowdownClaimRewardsResponse>();
    if (!toInbox) {
        Trade prizes(_call);
        for (auto& line : rewards) prizes.Give(line->CommodityKey, line->Quantity);
        answer->Adjustments = prizes.Receipt()->Adjustments;
    } else if (!rewards.empty()) {
        answer->InboxRewards =
            Make<LexaroRewardInboxEntryModel>(InboxEntry(Id(), "SHOWDOWN_INBOX", "Showdown"));
        auto& entry = *answer->InboxRewards;
        entry.Rewards = rewards;
        PostToInbox(_call.database, _call.userId, entry);
    }
    return answer;
}

// ---- For developers ----

Ref<Response> Showdown::StartNow() {
    if (Run().WaitEnd <= _now) Refuse(InvalidPlayerStateToJoin, EnumName(_run->Status));
    const TimeSpan saved = _run->WaitEnd - _now;
    _run->WaitEnd = _now;
    _run->Game->StartDate = Start(0);
    _run->Game->Expires = End(0);
    for (auto& contestant : _run->Field) {
        contestant->Joins = {};
        if (contestant->Leaves) contestant->Leaves = *contestant->Leaves - saved;
    }
    return Response::Success();
}

Ref<Response> Showdown::SetOpponentsScore() {
    auto request = _call.Body<ShowdownDebugOpponentsScoreRequest>();
    for (auto& contestant : Run().Field | std::views::drop(1)) {
        contestant->Score = request->PlayerScore - int(request->ExpectedResult);
    }
    return Response::Success();
}

// ---- Routes ----

using Step = Ref<Response> (Showdown::*)();

// Answers a request without saving the player's state.
template <Step step>
Ref<Response> Asks(Call& call) {
    return (Showdown(call).*step)();
}

// Answers a request, and saves the player's state.
template <Step step>
Ref<Response> Changes(Call& call) {
    Showdown showdown(call);
    return showdown.Saved((showdown.*step)());
}

template <Step step>
Ref<Response> Debugs(Call& call) {
    return IsForDevelopment() ? Changes<step>(call) : Response::Failure(Errors::General::Unauthorized);
}

}

// A tournament has one game at a time, that of the current round. It isn't in the player's list of games.
static const Keeper ShowdownGames{
    .Find =
        [](Call& call, const Text& id) {
            return id.View().starts_with("showdown-") ? Showdown(call).Game(id) : nullptr;
        },
    .News = [](Call&, OrderedMap<Text, int>&) { return std::vector<Ref<GameDetailDto>>(); },
    .Take = [](Call& call, const Ref<GameDetailDto>&) { return Changes<&Showdown::TakeTurn>(call); },
    .Leave = [](Call&, const Text&) {},
};

const Mode Showdowns{
    .GameMode = GameMode::SHOWDOWN,
    .KeptBy = ShowdownGames,
    .Lock = "Lock.Showdown",
    // Showdown::BeginRound creates the games.
    .Create =
        [](Call&, const LexaroGameCreateRequest&) {
            return Response::Failure(LexaroErrors::HarbixGame::GameModuleConfigMissing);
        },
    // JudgeShowdownRound checks all actions of a round at once.
    .WhyRefused = [](Call&, GameDetailDto&,
                      const Ref<ActionBase>&) { return InvalidPlayerStateToPlay(EnumName(Status::In)); },
    .RunOut = NeverRunsOut,
    .Follow = NothingFollows,
    .Pay = NothingFollows,
};

Routes ShowdownRoutes() {
    return {
        {Api::ListShowdowns, Asks<&Showdown::Overview>},
        {Api::SetShowdownPreferences, Changes<&Showdown::SetPreferences>},
        {Api::JoinShowdown, Changes<&Showdown::Join>},
        {Api::AcknowledgeShowdown, Changes<&Showdown::Acknowledge>},
        {Api::GetMyShowdown, Asks<&Showdown::Me>},
        {Api::GetShowdownStatus, Asks<&Showdown::GetStatus>},
        {Api::ReactInShowdown, Asks<&Showdown::React>},
        {Api::DeclineShowdownBuyback, Changes<&Showdown::DeclineBuyback>},
        {Api::ClaimShowdownPrizes, Changes<&Showdown::Claim>},
        {Api::DebugShowdownStart, Debugs<&Showdown::StartNow>},
        {Api::DebugShowdownReset, Debugs<&Showdown::Reset>},
        {Api::DebugShowdownScore, Debugs<&Showdown::SetOpponentsScore>},
    };
}

}
