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
static std::mutex memoryLock;

void RememberTurnsIn(const std::filesystem::path& file) {
    std::lock_guard hold(memoryLock);
    memoryFile = file;
}

static KnownLists Parse(const std::optional<Bytes>& memory) try {
    return memory ? FromJson<KnownLists>(AsChars(*memory)) : KnownLists();
} catch (const FormatError& failure) {
    Log::Error(failure);
    return {};
}

// How many events a server knows that has never saved the list. They are the first ones.
static ptrdiff_t CountKnown(const Text& list) {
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
        known->Names.assign(names.begin(), names.begin() + std::min(std::ssize(names), CountKnown(list)));
        known->Calendar = Make<Calendar>(calendar);
    }
    const Round oldRound = known->Calendar->Current();
    const size_t oldPlace = size_t(oldRound.Number + known->TurnShift) % known->Names.size();
    const auto current = std::ranges::find(names, known->Names[oldPlace]);
    const auto place = current == names.end() ? ptrdiff_t(oldPlace) : current - names.begin();

    // The smallest number that leads from the current round to this place.
    const auto count = std::ssize(names);
    calendar.TurnShift = int((place + count - calendar.Current().Number % count) % count);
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
