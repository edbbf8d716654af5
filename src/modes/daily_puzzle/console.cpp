// Console commands with which developers try out the daily puzzle.
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/mvvm/game_console.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "modes/daily_puzzle/popups.h"
#include "rules/board/character_mappings.h"
#include "devtools/api/game_command_service.h"

namespace Lexaro {

// Lets developers move the daily puzzle to another day, inspect and finish it, and change its
// calendar from the console. Some commands only touch the client's state or raise events, while
// those for a new day and for puzzle pieces also post a command to the server.
static constexpr const char* RESET_DAY_COMMAND = "puzzle-start";
static constexpr const char* GRANT_PUZZLE_PIECES = "puzzle-grant-puzzle-pieces";
static constexpr const char* AppliedLaterMessage = "Changes will be applied upon entering Daily Puzzle";

// Returns copies, in the spelling with multi-character tiles written out. Without a loaded day the
// list is empty, and the progress isn't read.
static std::vector<std::string> RemainingWords(const DailyPuzzleService& puzzle) {
    std::vector<std::string> words;
    if (!puzzle.DayData()) return words;
    for (auto& [length, missing] : puzzle.Progress().RemainingWords) {
        for (auto& word : missing) {
            words.push_back(
                CharacterMappings::ConvertAllToMultiCharacters(puzzle.CurrentLanguage, FromUtf16(word)));
        }
    }
    return words;
}

void DailyPuzzleService::AddConsoleCommands() {
    using Kindrel::Log;
    auto addCommand = [this](const char* name, auto command) {
        _commands += GameConsole::AddCallback(Concat("daily-puzzle-", name), command, "");
    };
    // The cached day is dropped before the server gets the command, so that the old day isn't
    // taken from the cache afterwards. "set-day 5" sends the argument "5", and "reset-day" sends
    // none.
    auto startDay = [this](std::vector<Text> arguments) {
        DailyPuzzleExpiredEvent::Raise();
        _dataProvider.Day.RemoveCache();
        Service<IGameCommandService>()->Post(RESET_DAY_COMMAND, std::move(arguments));
    };
    // Drops earlier registrations, so that a repeated call doesn't leave each command registered
    // twice.
    _commands.Clear();
    addCommand("reset-day", [startDay] { startDay({}); });
    addCommand("set-day", [startDay](int day) { startDay({Concat(day)}); });
    addCommand("set-day-lang", [startDay](int day, Text locale) { startDay({Concat(day), locale}); });
    addCommand("get-puzzle-key", [this] {
        Log::Info(
            _dayData ? Concat("Current puzzle key: ", _dayData->DailyPuzzleKey) : "No puzzle key found");
    });
    addCommand("reset-calendar", [this] {
        _dataProvider.Calendar.ResetCalendar();
        Log::Info(AppliedLaterMessage);
    });
    addCommand("list", [this] {
        auto words = RemainingWords(*this);
        Log::Info(words.empty() ? "No words left to play"
                                : "Required words pending to play:\n" + Join(words, "\n"));
    });
    // The calendar gets the pieces only after the server has answered. The service may be gone by
    // then, hence the weak reference.
    addCommand("grant-pieces", [this](int pieces) {
        Service<IGameCommandService>()->Post(
            GRANT_PUZZLE_PIECES, {Concat(pieces)}, [self = Weak(this), pieces](const Text& answer) {
                if (!self || answer.Null()) {
                    return Log::Warn("Couldn't add more puzzle pieces: the server has not taken the command");
                }
                self->_dataProvider.Calendar.GrantPieces(self->CalendarData->State, pieces);
                Log::Info(AppliedLaterMessage);
            });
    });
    // Without a loaded day the loop has no words, so _dayData isn't used, but the event is still
    // raised. The list is a copy, so playing a word can't disturb the loop.
    addCommand("auto-complete", [this] {
        for (auto& word : RemainingWords(*this)) {
            PlayWord(SpellOnWheel(*_dayData->TilesCollection, word), word);
        }
        DailyPuzzleWordsCompletedEvent::Raise();
    });
    addCommand("reset-default-language", [this] { SetDefaultLanguage(GameLocale::Unknown); });
    // Ends the day after that many seconds, on this device only.
    addCommand("set-expire-time",
        [this](int seconds) { AwaitExpiry(Clock::Instance()->ServerTime().AddSeconds(seconds)); });
    // Unlike "reset-day", this keeps the cached day and sends nothing to the server.
    addCommand("force-expired-event", [] { DailyPuzzleExpiredEvent::Raise(); });
    // A number that isn't a value of the enum is ignored without a message.
    addCommand("generic-popup", [this](int type) {
        if (std::ranges::count(EnumValues<GenericPopupType>(), GenericPopupType(type))) {
            ShowMascot(GenericPopupType(type), /*onClose=*/nullptr, /*chestIndex=*/0);
        }
    });
}

}
