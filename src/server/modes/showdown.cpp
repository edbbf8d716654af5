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
#include "platform/foundation/random_choices.h"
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
#include "rules/modes/showdown_dealer.h"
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
using RewardLines = std::vector<Ref<LineItemAdjustmentDto>>;

// The computer players finish a round this many seconds before its end, so that a player who finishes last
// gets their results at once.
constexpr double ResultsLeadSeconds = 4;
// A player who has reached the target early watches the others for this long. Then the round is over.
constexpr double WatchingSeconds = 8;
constexpr size_t HighScores = 5;  // rows in a list of the best
// A reaction's number runs from 1 to this count, both for those that React accepts and for those
// that AnnounceAdvance picks.
constexpr int EmoteCount = 4;

// ---- The content file ----

struct Course : Record {
    // One level for each round, in order. PrepareOffer makes sure that there are as many as Terms
    // has Rounds, because the same round number is an index into both.
    std::vector<Ref<ShowdownLevelDto>> Levels;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The settings of all showdowns. Requests share this one object, so code that changes a part of it
// for an answer or a game has to work on a copy, as DescribeEvent and NewRound do.
struct Offer : Record {
    Ref<Server::Calendar> Calendar;
    // Acknowledge tops the player's free entries up to FreeEntries, but sets the video entries
    // anew. FreeBoosts is the number of free uses of each boost type in a tournament.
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
    // The default value stands for a contestant who is there from the beginning.
    DateTime Joins;
    // Only computer players get this. It can lie in the future, because PlayForOpponents decides
    // the whole round when the round is created.
    std::optional<DateTime> Leaves;  // when the contestant is eliminated, if that is known
    int Round = -1;  // the round in which Score and BestWord were reached
    int Score = 0, BestWord = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// One attempt of a player to get through all rounds. StartOf and EndOf derive the times of the
// rounds from WaitEnd, EarlyEnds and the terms. Game holds a copy of the current round's times in
// StartDate and Expires, so code that changes WaitEnd or EarlyEnds has to update Game too.
struct Tournament : Record {
    // These two numbers make up the tournament's id. Shard is one higher than in the player's
    // previous tournament, and starts at 1.
    int EventId = 0, Shard = 0;
    DateTime WaitEnd;
    int Round = 0;
    Ref<GameDetailDto> Game;  // the game of this round
    // BuyBack means that the player has failed a round and may pay to go on. Out ends the playing,
    // but says nothing about the rewards, which Claimed keeps track of.
    ShowdownPlayerStatus Status = Status::In;
    int Buybacks = 0;
    // UNDEFINED as long as the rewards are still to be claimed. Claim changes it to BASIC or
    // IMPROVED, and EnterTournament refuses a new tournament until then.
    ShowdownClaimRewardsType Claimed{};
    std::vector<Ref<Contestant>> Field;
    OrderedMap<int, DateTime> EarlyEnds;  // of the rounds that ended before their time limit

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// All that is stored for one player, packed as a whole. Last contains the tournament with its game
// and its field. A new tournament takes its place, so the earlier one is gone.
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
        Buybacks = 7, Claimed = 8, Field = 9, EarlyEnds = 10)});

const RecordType Entrant::record = RecordType::Of<Entrant>(
    "ShowdownEntrant", {RECORD_FIELDS(Entrant, EventId = 1, VideoAdEntries = 2, Locale = 3, Last = 4)});

// Ends the request by throwing. The code after a check can therefore rely on it, and changes that
// the step has made to the player's record aren't saved.
template <class... Values>
[[noreturn]] void Refuse(const ErrorRow& error, const Values&... values) {
    // An error that needs values is called with them to fill them in. One without values is thrown
    // as it is.
    if constexpr (sizeof...(values) > 0) {
        throw CommonException(error(values...));
    } else {
        throw CommonException(error);
    }
}

bool IsForDevelopment() {
    return Settings::ShowdownDebugEnabled();
}

// Throws FormatError for content that the rounds couldn't work with, such as a course that has no
// level for one of the rounds.
void PrepareOffer(Offer& offer) {
    CheckCalendar(offer);
    if (!offer.Terms || !offer.Rack) throw FormatError("it needs Terms and Rack");
    auto canBePlayed = [](auto& level) {
        constexpr int most = int(ShowdownDealer::MaxTiles);
        // NewRound takes the number of PremiumSquares as the length of the word, so it has the
        // same limits as the rack. With a limit of 8, a rack of 7 and 5 squares pass, and 9
        // squares don't.
        const int squares = int(level->PremiumSquares.size());
        return level->RackSize >= 2 && level->RackSize <= most && squares >= 2 && squares <= most;
    };
    for (auto& course : offer.Events) {
        if (course->Levels.size() != offer.Terms->Rounds.size()) {
            throw FormatError("Events: each needs a level for each of the Rounds in Terms");
        }
        if (!std::ranges::all_of(course->Levels, canBePlayed)) {
            throw FormatError("Events: the RackSize and the number of PremiumSquares must be from 2 to 8");
        }
    }
    // The events have no names, but different levels.
    TakeTurns("showdown", *offer.Calendar, offer.Events, [](auto& course) { return ToJson(course); });
}

const Content<Offer> showdownOffer{"showdown.json", PrepareOffer};

// ---- Requests ----

// Answers one request of a player. While it does, this object holds the player's last tournament.
class Showdown {
public:
    explicit Showdown(Call& call);
    // Writes the player's state to the database, and returns the answer.
    Ref<Response> SaveAndReturn(Ref<Response> answer) const;

    Ref<Response> GetOverview();
    Ref<Response> Acknowledge();
    Ref<Response> SetPreferences();
    Ref<Response> Join();
    Ref<Response> GetPlayerData() {
        RequireTournament();  // throws if the player has no tournament in this event
        return Response::Success<ShowdownPlayerEventResponse>(PlayerData());
    }
    Ref<Response> GetStatus();
    Ref<GameDetailDto> Game(const Text& id) const {
        return _tournament && _tournament->Game && _tournament->Game->GameId == id ? _tournament->Game
                                                                                   : nullptr;
    }
    Ref<Response> TakeTurn();  // only for a game that Game() has found, so there is a tournament
    Ref<Response> React();
    Ref<Response> DeclineBuyback();
    Ref<Response> Claim();

    // ---- For developers ----
    Ref<Response> StartNow();
    Ref<Response> Reset() {
        // The new record has no acknowledged event, so the next Acknowledge tops up the free
        // entries and sets the video entries again, even in the same event.
        _entrant = Make<Entrant>();
        return Response::Success();
    }
    Ref<Response> SetOpponentsScore();

private:
    // The player's last tournament. Throws if it doesn't belong to the event `eventId`, by default the event
    // in the request's route.
    Tournament& RequireTournament(std::optional<int> eventId = {}) const;
    void RequireCurrentEvent(int eventId) const;
    Ref<ShowdownEventResponse> DescribeEvent(const Round& event) const;
    Ref<ShowdownPlayerEventResponse> PlayerData() const;

    void EnterTournament(const ShowdownStartRequest& request);
    void ContinueTournament(const ShowdownStartRequest& request);
    void PayExpected(const Ref<LineItemAdjustmentDto>& expected, const CommodityCost& cost);
    void PayEntryFee(const Ref<LineItemAdjustmentDto>& expected);
    void ChooseContestants();
    void BeginRound(GameLocale locale);
    Ref<ShowdownDataParcel> NewRound(GameLocale locale) const;
    DataParcels NewBoosts() const;
    void PlayForOpponents();
    void AnnounceAdvance(const Contestant& contestant, double secondsAfterStart);
    void AnnounceElimination(const Contestant& contestant);
    void EndRoundSoon();
    Ref<ShowdownClaimRewardsResponse> HandOut(const RewardLines& rewards, bool toInbox);
    // The channel is built from the user and the tournament's id, so EventId and Shard must be set
    // before the first call.
    void Announce(DateTime time, const Record& event) const { _call.push.SendAt(time, PushChannel(), event); }
    std::vector<Ref<LiveTournamentPlayerScoreData>> HighScoresBy(int Contestant::* scoreField) const;

    // ---- The player's last tournament ----
    const std::vector<Ref<ShowdownLevelDto>>& Levels() const {
        // Uses the event in which the tournament began, not the current one. A player who goes on
        // after the event has changed keeps the same course of levels.
        return _offer.Calendar->RoundNumbered(_tournament->EventId).PickFrom(_offer.Events)->Levels;
    }
    // Rounds count from 0, so with 5 levels this is 4.
    int LastRound() const { return int(Levels().size()) - 1; }
    DateTime StartOf(int round) const;
    DateTime EndOf(int round) const;
    Text Id() const { return ShowdownTournamentId(_tournament->EventId, _tournament->Shard); }
    Text PushChannel() const { return Push::OwnChannel(_call.userId, Id()); }
    // Relies on ChooseContestants, which puts the person into the field before the others.
    Contestant& OwnContestant() const { return *_tournament->Field.front(); }
    // The content file may have been edited since the tournament began, so that it has fewer rounds now.
    bool IsRoundMissing() const { return _tournament->Round > LastRound(); }
    // Contestant::Round starts at -1, so nothing is reported in round 0 at first. When
    // ContinueTournament raises the tournament's round, this becomes false again by itself.
    bool HasReported() const { return OwnContestant().Round == _tournament->Round; }
    // The last round can't be passed, whatever the score. There Claim compares the person with the
    // others instead. The test for the last round also keeps the index within Levels.
    bool HasPassed() const {
        return HasReported() && _tournament->Round < LastRound() &&
            OwnContestant().Score >= Levels()[size_t(_tournament->Round)]->TargetScore;
    }
    bool HasResults() const {
        // IsRoundMissing has to come first, because EndOf looks up the level of the round and
        // would throw if there is none.
        return IsRoundMissing() || _now >= EndOf(_tournament->Round).AddSeconds(-ResultsLeadSeconds);
    }

    Call& _call;
    // One time for the whole request, so that all checks and all times derived from it agree.
    const DateTime _now = Now();
    // Members are initialised in the order of their declaration, so _offer must stay above _terms,
    // and _call above _trade.
    const Offer& _offer = *showdownOffer;
    const ShowdownEventResponse& _terms = *_offer.Terms;
    Trade _trade{_call};
    IRandom& _random = ThreadSafeRandom::Random();
    Ref<Entrant> _entrant;
    Ref<Tournament> _tournament;
};

// A player whose client hasn't reported a round in time is out, and so is one who hasn't gone on to the
// next round in time.
Showdown::Showdown(Call& call) : _call(call) {
    // A player who has no row yet gets an empty Entrant. So _entrant can be used at once, while
    // _tournament may be null.
    _entrant = UnpackStoredOrNew<Entrant>(
        call.database.Run("SELECT entrant FROM showdowns WHERE user = ?", {call.userId}));
    // This is the same object as _entrant->Last and not a copy, so changes made through
    // _tournament are saved with the entrant.
    _tournament = _entrant->Last;
    if (!_tournament || _tournament->Status == Status::Out) return;
    // Comes before the other tests because they call EndOf, which throws for a round without a
    // level.
    if (IsRoundMissing()) {
        _tournament->Status = Status::Out;
    } else if (!HasReported() && _now > EndOf(_tournament->Round).AddSeconds(_terms.RoundGracePeriod)) {
        // The client reports after it has played, so it gets some time for that. With a time limit
        // of 90 seconds and a grace period of 10, a report counts until 100 seconds after the
        // start.
        _tournament->Status = Status::Out;
    } else if (HasReported() && _tournament->Round < LastRound() && _now > EndOf(_tournament->Round + 1)) {
        // Whoever has reported can go on until the next round would be over. This holds for
        // BuyBack too, so an offer that gets no answer lapses. After the last round there is
        // nothing to miss, and the status stays.
        _tournament->Status = Status::Out;
    }
}

Ref<Response> Showdown::SaveAndReturn(Ref<Response> answer) const {
    // The server's date must not jump while the player is in a timed round.
    if (_tournament && _tournament->Status != Status::Out) {
        // The player may go on to the next round, so that one is included. The minimum is needed
        // in the last round, because EndOf would throw for the one after it.
        WorldClock::DelayStepsUntil(
            EndOf(std::min(_tournament->Round + 1, LastRound())).AddSeconds(_terms.RoundGracePeriod));
    }
    _call.database.Run(
        "INSERT OR REPLACE INTO showdowns (user, entrant) VALUES (?, ?)", {_call.userId, Pack(*_entrant)});
    return answer;
}

Tournament& Showdown::RequireTournament(std::optional<int> eventId) const {
    // By default the event's number comes from the route. Text that isn't a number becomes -1,
    // which Entrant uses for no event.
    const int requestedId = eventId ? *eventId : ParseNumber<int>(_call.pathArguments[0]).value_or(-1);
    if (!_tournament) Refuse(NoPlayerDataFound, requestedId);
    if (_tournament->EventId != requestedId) {
        Refuse(IncompatiblePlayerData, requestedId, _tournament->EventId);
    }
    return *_tournament;
}

// StartOf and EndOf call each other back to round 0, or to the latest round that ended early, so
// an early end moves all later rounds. For example, if the wait ends at 12:00:00, with a delay of
// 5 seconds and a preparation of 3, round 0 starts at 12:00:08.
DateTime Showdown::StartOf(int round) const {
    const int secondsBetweenRounds =
        _terms.BuyBackAndTopPlayersPhaseDurationSeconds + _terms.DecompressionPhaseDurationSeconds;
    const DateTime preparation = round == 0 ? _tournament->WaitEnd.AddSeconds(_terms.DelayAfterWaitTime)
                                            : EndOf(round - 1).AddSeconds(secondsBetweenRounds);
    return preparation.AddSeconds(_terms.RoundPreparationSeconds);
}

// With a time limit of 90 seconds, the round that starts at 12:00:08 ends at 12:01:38. If 20
// seconds lie between rounds and the preparation takes 3, the next one starts at 12:02:01.
DateTime Showdown::EndOf(int round) const {
    const DateTime* earlyEnd = _tournament->EarlyEnds.Find(round);
    return earlyEnd ? *earlyEnd : StartOf(round).AddSeconds(Levels().at(size_t(round))->TimeLimit);
}

// ---- Events ----

void Showdown::RequireCurrentEvent(int eventId) const {
    const Round event = _offer.Calendar->Current();
    if (eventId > event.Number) Refuse(FutureEvent);
    // The current event can be over already. Then its own number is refused as well, like that of
    // an earlier event.
    if (eventId < event.Number || event.IsOver()) Refuse(PastEvent);
}

Ref<ShowdownEventResponse> Showdown::DescribeEvent(const Round& event) const {
    // A copy, because the lines below write the numbers and times of one event into terms that all
    // events share.
    auto described = DeepCopy(_offer.Terms);
    described->EventId = event.Number;
    described->StartTime = event.Start;
    described->EndTime = event.End;
    described->TotalRounds = int(described->Rounds.size());
    for (int index = 0; auto& round : described->Rounds) {
        round->RoundIndex = index;
        ++index;
        // The index has been raised by now, so it is compared as a count. Of 5 rounds, the one
        // with RoundIndex 4 compares 5 with 5.
        round->IsJackpot = index == described->TotalRounds;  // the last round
    }
    // Before its start, an event has no player data and nothing to acknowledge.
    if (event.Start > _now) return described;
    described->AckPending = _entrant->EventId != event.Number;
    described->PlayerData = PlayerData();
    // PlayerData has made a new object, so this removes the game from the answer alone. The
    // tournament keeps it, and GetPlayerData sends it.
    described->PlayerData->Game = nullptr;
    // Until the player acknowledges the event, the entrant still holds the count from an earlier
    // one. The answer shows the count that Acknowledge is going to set.
    if (described->AckPending) described->PlayerData->VideoAdsEntriesAvailable = _offer.VideoAdEntries;
    return described;
}

Ref<ShowdownPlayerEventResponse> Showdown::PlayerData() const {
    auto data = Make<ShowdownPlayerEventResponse>();
    data->VideoAdsEntriesAvailable = _entrant->VideoAdEntries;
    // BASIC also means that no rewards are waiting.
    data->ClaimRewardsStatus = _tournament ? _tournament->Claimed : ShowdownClaimRewardsType::BASIC;
    // The fields below can't be filled without a tournament, since StartOf and PushChannel read
    // from it too.
    if (!_tournament) return data;
    data->EventId = _tournament->EventId;
    data->Status = _tournament->Status;
    data->Game = _tournament->Game;
    data->BuyBacksAvailable = _tournament->Buybacks;
    data->Shard = _tournament->Shard;
    data->CurrentRound = _tournament->Round;
    data->PusherChannel = PushChannel();
    data->TournamentWaitExpirationTime = _tournament->WaitEnd;
    data->TournamentStartTime = StartOf(0);
    return data;
}

Ref<Response> Showdown::GetOverview() {
    auto overview = Make<ShowdownOverviewResponse>();
    overview->Events = {DescribeEvent(_offer.Calendar->Current()), DescribeEvent(_offer.Calendar->Next())};
    overview->PlayerPreferences = Make<ShowdownPlayerPreferencesDto>();
    overview->PlayerPreferences->Locale = _entrant->Locale;
    return Response::Success<ShowdownOverviewResponse>(overview);
}

// The first time that the client acknowledges an event, the player gets its free entries. Those that are left
// from earlier events count towards them.
Ref<Response> Showdown::Acknowledge() {
    const int eventId = ParseNumber<int>(_call.pathArguments[0]).value_or(-1);
    RequireCurrentEvent(eventId);
    const int previousId = std::exchange(_entrant->EventId, eventId);
    // Acknowledging the same event again gives nothing, so the client can repeat the request.
    if (previousId == eventId) return Response::Success();
    // With FreeEntries at 3, a player who has 1 left gets 2 more, and one who has 3 or more gets
    // none.
    const int missingEntries = _offer.FreeEntries - _trade.CountOf(CommodityKeys::SHOWDOWN_FREE_ENTRY);
    if (missingEntries > 0) _trade.Give(CommodityKeys::SHOWDOWN_FREE_ENTRY, missingEntries);
    // Replaces what is left from an earlier event and doesn't add to it.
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
        EnterTournament(*request);
    } else {
        // Handles both a buyback and the way from a passed round to the next.
        ContinueTournament(*request);
    }
    return Response::Success<ShowdownPlayerEventResponse>(PlayerData());
}

// The client sends what it expects to pay, and the server knows the real cost. If they differ,
// nothing is taken. For example, if the client expects 50 tickets but the fee has become 60, the
// player gets an error instead of a higher bill.
void Showdown::PayExpected(const Ref<LineItemAdjustmentDto>& expected, const CommodityCost& cost) {
    if (!expected) Refuse(MissingStartRequestCommodity);
    if (expected->CommodityKey != cost.Key) Refuse(UnexpectedCommodity, expected->CommodityKey);
    if (expected->Quantity != cost.Amount) {
        Refuse(UnexpectedCommodityQuantity, cost.Key, cost.Amount, int(expected->Quantity));
    }
    if (!_trade.TryTake(cost.Key, cost.Amount)) Refuse(UserCannotAffordEntry);
}

void Showdown::PayEntryFee(const Ref<LineItemAdjustmentDto>& expected) {
    if (!expected) Refuse(MissingStartRequestCommodity);
    CommodityCost token;
    token.Key = expected->CommodityKey;
    token.Amount = 1;
    const bool hasFreeEntry = _trade.CountOf(CommodityKeys::SHOWDOWN_FREE_ENTRY) > 0;
    if (token.Key == CommodityKeys::SHOWDOWN_FREE_ENTRY) {
        if (!hasFreeEntry) Refuse(NoFreeEntriesAvailable);
        // The token was made from the key that the client sent, so what remains to be checked is
        // that the quantity is 1 and that the entry can be taken.
        return PayExpected(expected, token);
    }
    // Free entries have to be used up before the player can pay in another way.
    if (hasFreeEntry) Refuse(UserShouldUseFreeEntry);
    if (token.Key == CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY) {
        // Lowers the count even if the entry is then refused. The stored count stays as it was in
        // that case, because the exception skips SaveAndReturn.
        const int entriesLeft = _entrant->VideoAdEntries--;
        if (entriesLeft <= 0) Refuse(VideoAdLimitReached);
        // The count above only limits the entries. The player must also own a video entry, which
        // is taken here.
        return PayExpected(expected, token);
    }
    // The client has chosen between tickets and gems.
    const auto& fee =
        token.Key == _terms.TicketsEntryFee->Key ? *_terms.TicketsEntryFee : *_terms.GemsEntryFee;
    // A key that belongs to neither fee is compared with the gems fee, and PayExpected refuses it.
    PayExpected(expected, fee);
}

void Showdown::EnterTournament(const ShowdownStartRequest& request) {
    RequireCurrentEvent(request.EventId);
    if (IsLocked(_call.database, _call.userId, Showdowns.LockKey)) Refuse(Errors::General::Unauthorized);
    // The player must have acknowledged this event, because that is when its entries are given
    // out.
    if (_entrant->EventId != request.EventId) Refuse(NoPlayerDataFound, request.EventId);
    // Even a tournament that the player has lost blocks a new one until its rewards are claimed.
    // They would be lost otherwise, because the new tournament replaces the old one.
    if (_tournament && _tournament->Claimed == ShowdownClaimRewardsType::UNDEFINED) {
        Refuse(PlayerAlreadyAddedToShowdownEvent, _call.userId, Id());
    }
    // Payment comes after the checks and before the old tournament is replaced, so a player whose
    // entry is refused keeps the old one.
    PayEntryFee(request.ExpectedEntryCost);
    // Must be read before the old tournament is replaced. The number goes into the ids of the
    // tournament and its games and into the push channel, which keeps a new attempt apart from the
    // previous one.
    const int shard = _tournament ? _tournament->Shard + 1 : 1;
    _entrant->Last = Make<Tournament>();
    _tournament = _entrant->Last;
    _tournament->EventId = request.EventId;
    _tournament->Shard = shard;
    _tournament->WaitEnd = _now.AddSeconds(_offer.WaitSeconds);
    _tournament->Buybacks = _offer.Buybacks;
    // The contestants come before the round, because BeginRound lists them in the game and plays
    // for them. The id must be complete by now, since their arrivals are announced under it.
    ChooseContestants();
    BeginRound(request.Locale);
}

void Showdown::ContinueTournament(const ShowdownStartRequest& request) {
    auto& tournament = RequireTournament(request.EventId);
    const bool buysBack = request.StartMode == ShowdownGameStartMode::BuyBack;
    if (buysBack && tournament.Status != Status::BuyBack) Refuse(PlayerIsNotInBuybackStatus);
    // Going on without paying takes a passed round. After a failed one, TakeTurn has set the
    // status to BuyBack or Out.
    if (!buysBack && (tournament.Status != Status::In || !HasPassed())) {
        Refuse(InvalidPlayerStateToContinue, EnumName(tournament.Status));
    }
    // The client names the round that the player wants to buy back, or the next one.
    const int expectedRound = buysBack ? tournament.Round : tournament.Round + 1;
    // Suppose the tournament is in round 1. To buy it back, the client names 1. To go on after
    // passing it, the client names 2. Either way the player is in round 2 afterwards.
    if (request.RoundIndex != expectedRound) Refuse(PlayerNotInRound, tournament.Round, request.RoundIndex);
    // Before the results, the round is still going on for the computer players, and some of them
    // may have yet to leave.
    if (!HasResults()) Refuse(InactiveRound);
    if (buysBack) {
        // The price is that of the failed round, so it must be read before the round is raised
        // below.
        PayExpected(request.ExpectedEntryCost, *_terms.Rounds.at(size_t(tournament.Round))->BuybackCost);
        --tournament.Buybacks;
        tournament.Status = Status::In;
    }
    // A round that is bought back isn't played again. The player goes on to the next one as if it
    // had been passed.
    ++tournament.Round;
    // The language comes from the previous game, so a tournament keeps the one in which it began,
    // whatever the request says.
    BeginRound(*tournament.Game->GameLocale());
}

// Chooses the computer players. Some are there from the beginning, the others join while the player waits.
void Showdown::ChooseContestants() {
    auto opponents = Crowd();
    std::ranges::copy_if(Opponents(), std::back_inserter(opponents),
        [](auto& opponent) { return opponent->Identity == BotIdentity::ONLINE_NOW; });
    ShuffleInPlace(opponents, _random);
    // If there aren't enough computer players, the tournament has fewer contestants than
    // TotalPlayers.
    opponents.resize(std::min(opponents.size(), size_t(_terms.TotalPlayers - 1)));
    // The person must be the first in the field. OwnContestant takes the front, and the loops over
    // computer players skip one element.
    _tournament->Field.emplace_back(Make<Contestant>())->UserId = _call.userId;
    for (auto& other : opponents) {
        auto& contestant = *_tournament->Field.emplace_back(Make<Contestant>());
        contestant.UserId = other->UserId;
        // The part of the waiting time after which this computer player joins. Those who come very early are
        // there from the beginning, because the player's client isn't listening to events yet.
        const double share = 1.1 * _random.NextDouble() - 0.15;
        // The share lies between -0.15 and 0.95, so about 23 percent of the computer players are
        // there at once. The others join after 10 to 95 percent of the wait. For example, a random
        // number of 0.5 gives a share of 0.4, which is 24 seconds of a wait of 60.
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
    round->EventId = _tournament->EventId;
    round->RoomId = Id();
    round->Round = Make<ShowdownDataParcelRound>();
    round->Round->RoundIndex = _tournament->Round;
    // A copy, because WordSize is written into it below, while the level itself belongs to the
    // shared content.
    round->Round->Level = DeepCopy(Levels().at(size_t(_tournament->Round)));
    auto& level = *round->Round->Level;
    level.WordSize = int(level.PremiumSquares.size());
    round->SpecialTiles = _offer.SpecialTiles;
    round->RiggedRack = _offer.Rack;
    round->TileBag = ReadBoard(ContentFolder() / "rules/boards/classic.txt", locale)->TileBagState;
    while (round->TileBag->TryPullSpecificLetter(" ")) {}  // no blanks
    for (auto& contestant : _tournament->Field) {
        // A contestant with a time to leave has lost an earlier round. The person doesn't get one,
        // and so is in the list each time.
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
        // The boosts on offer are those that have a cooldown in the content file.
        boosts->BoostsAvailablePerUser[_call.userId].push_back(type);
        boosts->FreebiesLeft[_call.userId][type] = _offer.FreeBoosts;
        for (auto& line : Listings().GetListingDebits(
                 boosts->BoostStorefrontContext, BoostActionFactory::FromBoostType(type)->BoostListing)) {
            // Each debit of the listing becomes a price entry of its own, so one boost can have
            // several.
            auto& price = *terms->BoostCosts[type].emplace_back(Make<VariableIncrementalPrice>());
            price.CommodityKey = line->CommodityKey;
            price.Price = line->Quantity;
        }
    }
    // Free uses last for the whole tournament, so those that are left come from the previous round.
    if (_tournament->Game) {
        // Replaces the full counts that the loop has set. A new tournament has no game yet, so its
        // first round keeps them.
        boosts->FreebiesLeft = GetParcelOrFail<BoostsDataParcel>(_tournament->Game->Data)->FreebiesLeft;
    }
    return {boosts, terms};
}

void Showdown::BeginRound(GameLocale locale) {
    const auto round = NewRound(locale);
    // Must run before the game is replaced below, because it reads the free uses that are left
    // from the previous round's game.
    const auto boosts = NewBoosts();
    // For example, user 42 in round 0 of shard 3 gets showdown-42-3-0. ShowdownGames recognises
    // the games of this mode by the beginning of the id.
    const Text id = Concat("showdown-", _call.userId, '-', _tournament->Shard, '-', _tournament->Round);
    _tournament->Game =
        NewGame(id, {_call.userId}, GameType::RARADID, GameMode::SHOWDOWN, locale, _random.Next());
    auto game = _tournament->Game;
    // Both times are copies of what StartOf and EndOf give now. EndRoundSoon and StartNow update
    // them when the schedule changes.
    game->StartDate = StartOf(_tournament->Round);
    game->Expires = EndOf(_tournament->Round);
    game->Config->Modules = {"ShowdownModule", "ShowdownBoostModule"};
    game->Data.push_back(round);
    game->Data.insert(game->Data.end(), boosts.begin(), boosts.end());
    DealRacks(game, locale);
    // Has to follow the lines that fill the game's data, since it looks up the round there.
    PlayForOpponents();
}

// The computer players play the whole round at once. The player's client is told what they do when its time
// comes.
void Showdown::PlayForOpponents() {
    auto& round = *GetParcelOrFail<ShowdownDataParcel>(_tournament->Game->Data);
    const bool isJackpot = _tournament->Round == LastRound();
    const DateTime start = StartOf(_tournament->Round);
    // With a time limit of 90 seconds, the results come 86 seconds after the start. The computer
    // players get these 86 seconds for their round.
    const DateTime results = EndOf(_tournament->Round).AddSeconds(-ResultsLeadSeconds);
    for (auto& contestant : _tournament->Field | std::views::drop(1)) {
        if (contestant->Leaves) continue;
        const auto result = PlayShowdownRound(
            round, SkillOf(contestant->UserId), (results - start).TotalSeconds(), !isJackpot, _random);
        // The result is stored before the round has even started. GetStatus holds the scores back
        // until HasResults is true.
        contestant->Round = _tournament->Round;
        contestant->Score = result.Score;
        contestant->BestWord = result.BestWord;
        if (result.TargetReachedAfter) {
            AnnounceAdvance(*contestant, *result.TargetReachedAfter);
        } else if (!isJackpot) {
            // Whoever misses the target stays until the results and leaves then. In the last round
            // no one is eliminated, because the highest score decides.
            contestant->Leaves = results;
            AnnounceElimination(*contestant);
        }
    }
    // The person hasn't played this round yet, so this list consists of computer players.
    // GetStatus builds its own list at the time of the request, which includes the person after a
    // report.
    ShowdownRoundWordHighScoresEvent best;
    best.TournamentId = Id();
    best.Round = _tournament->Round;
    best.HighScores = HighScoresBy(&Contestant::BestWord);
    Announce(results, best);
}

// A computer player has reached the target score. One in four also reacts before the next goal is shown.
void Showdown::AnnounceAdvance(const Contestant& contestant, double secondsAfterStart) {
    const DateTime start = StartOf(_tournament->Round);
    LiveTournamentPlayerAdvancedEvent advanced;
    advanced.TournamentId = Id();
    advanced.UserId = contestant.UserId;
    advanced.NewRound = _tournament->Round + 1;
    Announce(start.AddSeconds(secondsAfterStart), advanced);
    if (_random.Next(4) > 0) return;

    ShowdownQuickReactionEvent reaction;
    reaction.TournamentId = Id();
    reaction.UserId = contestant.UserId;
    reaction.Round = _tournament->Round;
    reaction.ReactionId = 1 + _random.Next(EmoteCount);
    // The next goal is shown when the preparation of the next round begins. With a time limit of
    // 90 seconds and 20 seconds between rounds, that is 110 seconds after the start. A contestant
    // who reaches the target after 50 seconds then reacts between 50 and 110.
    const double secondsToNextGoal =
        (StartOf(_tournament->Round + 1) - start).TotalSeconds() - _terms.RoundPreparationSeconds;
    const double reactsAfter = std::lerp(secondsAfterStart, secondsToNextGoal, _random.NextDouble());
    Announce(start.AddSeconds(reactsAfter), reaction);
}

void Showdown::AnnounceElimination(const Contestant& contestant) {
    ShowdownPlayerEliminatedEvent eliminated;
    eliminated.TournamentId = Id();
    eliminated.UserId = contestant.UserId;
    eliminated.Round = _tournament->Round;
    Announce(*contestant.Leaves, eliminated);
}

// ---- During a round ----

// The best contestants of the current round, by Score or BestWord. If others have the same result, the person
// comes before them.
std::vector<Ref<LiveTournamentPlayerScoreData>> Showdown::HighScoresBy(int Contestant::* scoreField) const {
    // A copy of the list, because the next lines remove and reorder entries, while the stored
    // field must keep its order with the person in front.
    auto contestants = _tournament->Field;
    // Drops those who were eliminated in earlier rounds, and the person as long as there is no
    // report for this round.
    std::erase_if(contestants, [&](auto& contestant) { return contestant->Round != _tournament->Round; });
    // The sort has to be stable. The person is the first in the field, and that is what puts them
    // before others with the same result.
    std::ranges::stable_sort(
        contestants, std::greater(), [&](auto& contestant) { return (*contestant).*scoreField; });
    std::vector<Ref<LiveTournamentPlayerScoreData>> best;
    for (auto& contestant : contestants | std::views::take(HighScores)) {
        auto& row = *best.emplace_back(Make<LiveTournamentPlayerScoreData>());
        row.UserId = contestant->UserId;
        row.Score = (*contestant).*scoreField;
        // The row has been added already, so the size is its rank, counted from 1. Equal scores
        // get different ranks: a person with 120 points against 150 and 120 comes second.
        row.Rank = std::ssize(best);
    }
    return best;
}

Ref<Response> Showdown::GetStatus() {
    auto& tournament = RequireTournament();
    auto status = Make<ShowdownEventStatusResponse>();
    status->EventId = tournament.EventId;
    status->CurrentRoundIndex = tournament.Round;
    for (auto& contestant : tournament.Field) {
        // The whole field is chosen when the player enters, so those whose time to join is still
        // to come are left out.
        if (contestant->Joins > _now) continue;
        const auto profile = FindProfile(_call.database, contestant->UserId);
        if (!profile) continue;
        auto& player = *status->CurrentPlayers.emplace_back(Make<ShowdownPlayerDto>());
        player.PlayerId = profile->UserId;
        player.DisplayName = profile->DisplayName;
        player.PictureUrl = profile->PictureUrl;
        player.VanityItems = profile->VanityItems;
        if (profile->UserId == _call.userId) {
            player.Status = tournament.Status;
        } else {
            // The time to leave is known early. Until it comes, the contestant counts as playing,
            // in line with the event that announces the elimination.
            const bool hasLeft = contestant->Leaves && *contestant->Leaves <= _now;
            player.Status = hasLeft ? Status::Out : Status::In;
        }
    }
    // The times of later rounds are a forecast. They move forward if a round ends early.
    for (int round = 0; round <= LastRound(); ++round) {
        auto& times = *status->Rounds.emplace_back(Make<ShowdownTournamentRoundStatus>());
        times.Round = round;
        times.StartTime = StartOf(round);
        times.EndTime = EndOf(round);
    }
    // The computer players' scores exist from the moment the round is created, so this test is
    // what keeps them from showing too soon.
    if (HasResults()) {
        status->CurrentRoundWordHighScores = HighScoresBy(&Contestant::BestWord);
        status->CurrentRoundTotalHighScores = HighScoresBy(&Contestant::Score);
        // TakeTurn accepts no report from a player who is out, so there is nothing more to wait
        // for.
        status->CurrentRoundHasBeenProcessed = HasReported() || tournament.Status == Status::Out;
    }
    return Response::Success<ShowdownEventStatusResponse>(status);
}

Ref<Response> Showdown::TakeTurn() {
    // A round can be reported once. A late report ends here too, because the constructor has
    // already set the status to Out.
    if (HasReported() || _tournament->Status != Status::In) {
        Refuse(InvalidPlayerStateToPlay, EnumName(_tournament->Status));
    }
    const auto result = ApplyShowdownRound(
        _tournament->Game, _call.Body<ProcessEventsRequest>()->Actions, IsForDevelopment());
    // These three must be set before HasPassed is called, because it judges the round by them.
    OwnContestant().Round = _tournament->Round;
    OwnContestant().Score = result.Score;
    OwnContestant().BestWord = result.BestWord;
    // In the last round neither branch applies. The status stays as it is, and Claim finds out
    // whether the player has won.
    if (HasPassed()) {
        EndRoundSoon();
    } else if (_tournament->Round < LastRound()) {
        const int target = Levels()[size_t(_tournament->Round)]->TargetScore;
        // A game can't count as won with a score below the target. The exception also discards the
        // result that was set above, since nothing is saved.
        if (_tournament->Game->Status == GameStatus::Won) {
            Refuse(NotWinningScore, result.Score, result.Score, target);
        }
        const bool canBuyBack =
            _tournament->Buybacks > 0 && _terms.Rounds.at(size_t(_tournament->Round))->AllowsBuyback;
        // Out either because no buyback is left or because this round doesn't allow one. The
        // buyback itself is used up later, when ContinueTournament is paid.
        _tournament->Status = canBuyBack ? Status::BuyBack : Status::Out;
    }
    ++_tournament->Game->Version;
    return Response::Success<GameDetailDto>(_tournament->Game);
}

// Brings the end of the round forward, unless it is near anyway. What is still to happen until the results
// follows in the same order, but faster. Everything after that comes earlier by the same time.
void Showdown::EndRoundSoon() {
    // Must be read before the early end is set, because EndOf returns the new time from then on.
    const DateTime end = EndOf(_tournament->Round);
    const DateTime newEnd = _now.AddSeconds(WatchingSeconds);
    if (newEnd >= end) return;
    // This moves the later rounds too, since StartOf counts from the end of the round before.
    _tournament->EarlyEnds.Set(_tournament->Round, newEnd);
    _tournament->Game->Expires = newEnd;

    const DateTime results = end.AddSeconds(-ResultsLeadSeconds);
    // The time until the old results is squeezed into the 4 seconds until the new ones. If the
    // round would end in 60 seconds, the results are 56 seconds away and the pace is 4/56. What
    // was due in 28 seconds now happens in 2. The end comes 52 seconds earlier, and so does all
    // that was due from the results on. The check above makes sure that the divisor is more than 4
    // seconds.
    const double pace = (WatchingSeconds - ResultsLeadSeconds) / (results - _now).TotalSeconds();
    auto newTime = [now = _now, results, pace, savedTime = end - newEnd](DateTime time) {
        if (time <= now) return time;
        return time < results ? now.AddSeconds(pace * (time - now).TotalSeconds()) : time - savedTime;
    };
    // The stored times and the announced events go through the same function. Otherwise GetStatus
    // and the events would disagree about when a contestant leaves.
    for (auto& contestant : _tournament->Field) {
        if (contestant->Leaves) contestant->Leaves = newTime(*contestant->Leaves);
    }
    _call.push.Reschedule(PushChannel(), newTime);
}

Ref<Response> Showdown::React() {
    ShowdownQuickReactionEvent reaction;
    // Comes first because it throws if there is no tournament, and both the id and the channel
    // below need one.
    reaction.Round = RequireTournament().Round;
    reaction.TournamentId = Id();
    reaction.UserId = _call.userId;
    reaction.ReactionId = ParseNumber<int>(_call.pathArguments[1]).value_or(0);
    // A missing or unreadable number has become 0 and is refused here.
    if (reaction.ReactionId < 1 || reaction.ReactionId > EmoteCount) Refuse(MissingShowdownRequestData);
    Announce(_now, reaction);
    return Response::Success();
}

// ---- The end ----

Ref<Response> Showdown::DeclineBuyback() {
    if (RequireTournament().Status != Status::BuyBack) Refuse(PlayerIsNotInBuybackStatus);
    // The rewards stay unclaimed, so the player can still fetch them, and must do so before
    // entering again.
    _tournament->Status = Status::Out;
    return Response::Success();
}

// The rewards depend on how far the player has come, not on what the client says. A player who leaves in the
// middle of a tournament gets them in the inbox.
Ref<Response> Showdown::Claim() {
    auto request = _call.Body<ShowdownClaimRewardsRequest>();
    const bool forfeits = request->ExitType == ShowdownExitType::FORFEIT;
    // A player can also leave a tournament of an earlier event.
    auto& tournament = forfeits && _tournament ? *_tournament : RequireTournament();
    if (tournament.Claimed != ShowdownClaimRewardsType::UNDEFINED) Refuse(RewardsAlreadyGranted);
    // The test for a report comes before the list is built, so the list holds at least the person
    // and front() has an element. The person is listed first among equals, so a tie at the top is
    // a win.
    const bool hasWon = tournament.Round == LastRound() && HasReported() &&
        HighScoresBy(&Contestant::Score).front()->UserId == _call.userId;
    if (request->ExitType == ShowdownExitType::JACKPOT_WINNER && !hasWon) {
        Refuse(InvalidPlayerStateToContinue, EnumName(tournament.Status));
    }
    const bool hasCompletedRound = hasWon || HasPassed();
    // Rounds that were bought back count, because the tournament has moved past them. A player who
    // fails in round 2, counted from 0, has completed 2 rounds and gets the rewards of the second.
    // The minimum below matters if the content has fewer rounds now.
    const int completed = tournament.Round + (hasCompletedRound ? 1 : 0);
    // The terms of the last round that the player has completed, or null.
    auto* last = completed > 0 ? _terms.Rounds.at(std::min(size_t(completed), _terms.Rounds.size()) - 1).Get()
                               : nullptr;
    RewardLines rewards;
    if (last) {
        rewards = last->Rewards;
    } else if (!forfeits || HasReported()) {
        // A player without a completed round gets these, except one who forfeits before reporting
        // the first round. That player gets nothing.
        rewards = _terms.RewardsForFirstRoundLose;
    }
    tournament.Status = Status::Out;
    // From here on a second claim is refused, and the player can enter a new tournament.
    tournament.Claimed = ShowdownClaimRewardsType::BASIC;
    const bool wantsImproved = last && request->RewardsType == ShowdownClaimRewardsType::IMPROVED;
    // The item for improved rewards is taken only if the player asks for them and has completed a
    // round. Without the item, the claim goes through with the basic rewards.
    if (wantsImproved && _trade.TryTake(CommodityKeys::SHOWDOWN_IMPROVED_REWARDS, 1)) {
        // The list is a copy of the one in the terms, so adding to it leaves the shared content as
        // it is.
        rewards.insert(rewards.end(), last->ExtraRewards.begin(), last->ExtraRewards.end());
        tournament.Claimed = ShowdownClaimRewardsType::IMPROVED;
    }
    return Response::Success<ShowdownClaimRewardsResponse>(HandOut(rewards, /*toInbox=*/forfeits));
}

Ref<ShowdownClaimRewardsResponse> Showdown::HandOut(const RewardLines& rewards, bool toInbox) {
    auto answer = Make<ShowdownClaimRewardsResponse>();
    if (!toInbox) {
        // A separate Trade keeps the prizes apart from the item that Claim may have taken through
        // _trade.
        Trade prizes(_call);
        for (auto& line : rewards) prizes.Give(line->CommodityKey, line->Quantity);
        answer->Adjustments = prizes.Receipt()->Adjustments;
    } else if (!rewards.empty()) {
        // The entry is both sent to the client and posted to the inbox. If there are no rewards,
        // neither happens and the answer stays empty.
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
    if (RequireTournament().WaitEnd <= _now) Refuse(InvalidPlayerStateToJoin, EnumName(_tournament->Status));
    // Must be worked out before the next line overwrites WaitEnd.
    const TimeSpan savedTime = _tournament->WaitEnd - _now;
    _tournament->WaitEnd = _now;
    // Both times follow from WaitEnd, so they are right only after it has changed.
    _tournament->Game->StartDate = StartOf(0);
    _tournament->Game->Expires = EndOf(0);
    for (auto& contestant : _tournament->Field) {
        // Without the rest of the wait, those who were still to join are there at once.
        contestant->Joins = {};
        if (contestant->Leaves) contestant->Leaves = *contestant->Leaves - savedTime;
    }
    return Response::Success();
}

Ref<Response> Showdown::SetOpponentsScore() {
    auto request = _call.Body<ShowdownDebugOpponentsScoreRequest>();
    for (auto& contestant : RequireTournament().Field | std::views::drop(1)) {
        // Subtracting a positive number puts the computer players below the player's score, and a
        // negative one puts them above it. Zero makes a tie, which HighScoresBy decides in favour
        // of the person.
        contestant->Score = request->PlayerScore - int(request->ExpectedResult);
    }
    return Response::Success();
}

// ---- Routes ----

using RequestHandler = Ref<Response> (Showdown::*)();

// Answers a request without saving the player's state.
template <RequestHandler step>
Ref<Response> AnswerOnly(Call& call) {
    // The constructor may have set the status to Out. It isn't lost by not being saved, because
    // the next request works it out from the clock again.
    return (Showdown(call).*step)();
}

// Answers a request, and saves the player's state.
template <RequestHandler step>
Ref<Response> AnswerAndSave(Call& call) {
    // If the step throws, SaveAndReturn isn't reached, and the stored record stays as it was
    // before the request.
    Showdown showdown(call);
    return showdown.SaveAndReturn((showdown.*step)());
}

// Like AnswerAndSave, but without the developers' setting the step doesn't run at all and the
// client gets an error.
template <RequestHandler step>
Ref<Response> AnswerDeveloper(Call& call) {
    return IsForDevelopment() ? AnswerAndSave<step>(call) : Response::Failure(Errors::General::Unauthorized);
}

}

// A tournament has one game at a time, that of the current round. It isn't in the player's list of games.
static const GameHost ShowdownGames{
    .Find =
        [](Call& call, const Text& id) {
            // Looks at the id first, so that the ids of other modes don't cost a look into the
            // database.
            return id.View().starts_with("showdown-") ? Showdown(call).Game(id) : nullptr;
        },
    .FindChanged = [](Call&, OrderedMap<Text, int>&) { return std::vector<Ref<GameDetailDto>>(); },
    .TakeTurn = [](Call& call,
                    const Ref<GameDetailDto>&) { return AnswerAndSave<&Showdown::TakeTurn>(call); },
    .DismissFinished = [](Call&, const Text&) {},
};

// Connects showdowns to the code that all modes share. Much of it has nothing to do here: the
// rounds are created by BeginRound, the constructor of Showdown notices missed rounds by the
// clock, and Claim hands out the rewards.
const Mode Showdowns{
    .GameMode = GameMode::SHOWDOWN,
    .Host = ShowdownGames,
    .LockKey = "Lock.Showdown",
    // Showdown::BeginRound creates the games.
    .Create =
        [](Call&, const LexaroGameCreateRequest&) {
            return Response::Failure(LexaroErrors::HarbixGame::GameModuleConfigMissing);
        },
    // ApplyShowdownRound checks all actions of a round at once.
    .AdmitAction = [](Call&, GameDetailDto&,
                       const Ref<ActionBase>&) { return InvalidPlayerStateToPlay(EnumName(Status::In)); },
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = DoNothing,
    .PayPlayers = DoNothing,
};

// A step that changes the entrant or the tournament must be listed with AnswerAndSave or
// AnswerDeveloper, or its changes are lost. React can do without, because it sends an event and
// stores nothing in the record.
Routes ShowdownRoutes() {
    return {
        {Api::ListShowdowns, AnswerOnly<&Showdown::GetOverview>},
        {Api::SetShowdownPreferences, AnswerAndSave<&Showdown::SetPreferences>},
        {Api::JoinShowdown, AnswerAndSave<&Showdown::Join>},
        {Api::AcknowledgeShowdown, AnswerAndSave<&Showdown::Acknowledge>},
        {Api::GetMyShowdown, AnswerOnly<&Showdown::GetPlayerData>},
        {Api::GetShowdownStatus, AnswerOnly<&Showdown::GetStatus>},
        {Api::ReactInShowdown, AnswerOnly<&Showdown::React>},
        {Api::DeclineShowdownBuyback, AnswerAndSave<&Showdown::DeclineBuyback>},
        {Api::ClaimShowdownPrizes, AnswerAndSave<&Showdown::Claim>},
        {Api::DebugShowdownStart, AnswerDeveloper<&Showdown::StartNow>},
        {Api::DebugShowdownReset, AnswerDeveloper<&Showdown::Reset>},
        {Api::DebugShowdownScore, AnswerDeveloper<&Showdown::SetOpponentsScore>},
    };
}

}
