#include "server/modes/calendar.h"

#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/log.h"

namespace Lexaro::Server {

RECORD(Calendar, Hours = 1, ShiftHours = 2, BreakHours = 3);

// Rounds are counted from Monday, 3 January 2000, so that their numbers stay small.
static constexpr int64_t FirstHour = int64_t(730'121) * 24;

static DateTime DateAtHour(int64_t hour) {
    return DateTime(hour * TimeSpan::PerHour, DateTimeKind::Utc);
}

bool Round::IsOver() const {
    return End <= Now();
}

Round Calendar::RoundNumbered(int number) const {
    const int64_t start = FirstHour + ShiftHours + int64_t(number) * Hours;
    return {number, DateAtHour(start), DateAtHour(start + Hours - BreakHours), TurnShift};
}

Round Calendar::RoundAt(DateTime time) const {
    if (Hours <= BreakHours) throw InvalidOperation("A calendar's Hours must be more than its BreakHours");
    return RoundNumbered(
        int(std::max<int64_t>(time.Ticks() / TimeSpan::PerHour - FirstHour - ShiftHours, 0) / Hours));
}

Round Calendar::Current() const {
    return RoundAt(Now());
}

Round Calendar::StoredRound(int number) const {
    const int current = Current().Number;
    Round round = RoundNumbered(number > current ? current - 1 : number);
    round.Number = number;
    return round;
}

// ---- Turns ----

namespace {

// A list as it was when it was last read.
struct KnownList : Record {
    std::vector<Text> Names;
    Ref<Server::Calendar> Calendar;
    int TurnShift = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(KnownList, Names = 1, Calendar = 2, TurnShift = 3);

using KnownLists = OrderedMap<Text, Ref<KnownList>>;

}

static std::filesystem::path memoryFile;
static bool arePlayersOlder = false;  // whether people have played here before there was such a file
static std::mutex memoryLock;

void RememberTurnsIn(const std::filesystem::path& file, bool hasPlayers) {
    std::lock_guard hold(memoryLock);
    memoryFile = file;
    arePlayersOlder = hasPlayers && !std::filesystem::exists(file);
}

static KnownLists Parse(const std::optional<Bytes>& memory) try {
    return memory ? FromJson<KnownLists>(AsChars(*memory)) : KnownLists();
} catch (const FormatError& failure) {
    Log::Error(failure);
    return {};
}

// How many events the players know if they are older than the file. They are the first ones.
static size_t CountOldest(const Text& list) {
    return list == "albums" || list == "masters" ? 3 : 2;
}

void TakeTurns(const Text& list, Calendar& calendar, const std::vector<Text>& names) {
    std::lock_guard hold(memoryLock);
    if (memoryFile.empty() || names.empty()) return;
    const auto memory = ReadFile(memoryFile);
    KnownLists lists = Parse(memory);
    auto& known = lists[list];
    if (!known) {
        known = Make<KnownList>();
        known->Names = names;
        if (arePlayersOlder) known->Names.resize(std::min(names.size(), CountOldest(list)));
        known->Calendar = Make<Calendar>(calendar);
    }
    const DateTime now = Now();
    const auto count = std::ssize(names);
    auto place = (known->Calendar->RoundAt(now).Number + known->TurnShift) % std::ssize(known->Names);
    // Another event may be equal to the current one, so this looks for it only if it isn't at its old place.
    if (const Text current = known->Names[size_t(place)]; place >= count || names[size_t(place)] != current) {
        const auto moved = std::ranges::find(names, current);
        if (moved != names.end()) place = moved - names.begin();
    }

    // The smallest number that leads from the current round to this place.
    calendar.TurnShift = int((place + count - calendar.RoundAt(now).Number % count) % count);
    known->Names = names;
    known->Calendar = Make<Calendar>(calendar);
    known->TurnShift = calendar.TurnShift;
    const std::string newMemory = ToJson(lists, /*indented=*/true);
    if (memory && AsChars(*memory) == newMemory) return;
    if (!WriteFile(memoryFile, AsBytes(newMemory))) {
        Log::Error("The turns can't be saved", {{"file", memoryFile.string()}});
    }
}

}
