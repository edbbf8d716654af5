/*
 * Runs typed commands and keeps their history. All state is in one Console object that exists
 * between Enable and Disable; without it, registrations return an empty Connection and Parse
 * returns false. Parse splits the line, finds the command by its lower-case name, stores the line
 * in the history, lets overrides replace arguments and then calls the command. The history is also
 * kept in the player's preferences, so it survives Disable.
 */
#include "framework/mvvm/game_console.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/log.h"
#include "sdk/core/native_info.h"

namespace Harbix {

namespace {

constexpr size_t MaxHistory = 10;

// Replaces an argument by other words. With takesNext, the function also gets the argument that
// follows and may replace both.
struct Override {
    Function<GameConsole::Words(const Text& next)> words;
    bool takesNext = false;
    Text description;
};

struct Console {
    std::map<Text, GameConsole::Command> commands;
    std::map<Text, Override> overrides;
    std::vector<Text> history;
    size_t historyIndex = 0;  // the command in the history that was shown last
};
std::unique_ptr<Console> console;

Text HistoryKey(size_t i) {
    return Concat("commands_history_", i);
}

// Keeps the last ten lines, duplicates included. The index is set just past the end, so that
// GetPreviousCommand starts with the newest line.
void AddToHistory(const Text& typed) {
    auto& history = console->history;
    history.push_back(typed);
    if (history.size() > MaxHistory) history.erase(history.begin());
    console->historyIndex = history.size();
    // All entries are written again, because dropping the oldest moves each of the others down by
    // one key.
    for (size_t i = 0; i < history.size(); ++i) PlayerPrefsProxy::PutString(HistoryKey(i), history[i]);
}

// Splits at white space of any length. Quotes have no meaning, so an argument can't contain a
// space.
GameConsole::Words Split(std::string_view typed) {
    GameConsole::Words words;
    std::istringstream in{std::string(typed)};
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

Connection RegisterOverride(std::map<Text, Override>& overrides, Text key, Override override) {
    overrides[key] = std::move(override);
    return Connection([key] {
        // The connection may end after the console has been disabled.
        if (console) console->overrides.erase(key);
    });
}

// Replaces words in place; their number never changes. With the words "a b c" and an override of
// "a" that takes the next word and returns "x y", the result is "x y c", and the search goes on at
// "c". If it returns only "x", "b" stays and is looked up itself.
void ApplyOverrides(GameConsole::Words& words) {
    for (size_t index = 0; index < words.size();) {
        auto found = console->overrides.find(words[index]);
        const bool hasNext = index + 1 < words.size();
        GameConsole::Words replacement;
        // An override that needs a next word is ignored at the end of the line.
        if (found != console->overrides.end() && (hasNext || !found->second.takesNext)) {
            replacement = found->second.words(hasNext ? words[index + 1] : "");
        }
        // With no replacement the word stays as it is. Otherwise the loop below moves the index
        // past the new words, so they are not replaced again, and words beyond the end of the line
        // are dropped.
        if (replacement.empty()) ++index;
        for (auto& word : replacement | std::views::take(words.size() - index)) words[index++] = word;
    }
}

}

void GameConsole::Enable() {
    // A second call must not discard the commands registered so far.
    if (console) return;
    console = std::make_unique<Console>();
    // The keys are numbered without gaps, so the first missing one ends the history.
    for (size_t i = 0; i < MaxHistory && PlayerPrefsProxy::HasKey(HistoryKey(i)); ++i) {
        console->history.push_back(PlayerPrefsProxy::GetString(HistoryKey(i)));
    }
    console->historyIndex = console->history.size();

    auto logCommand = [](const Text& key, const Text& description) {
        Log::WithDimension("key", key).WithDimension("description", description).Info("Command");
    };
    // The built-in commands last as long as the console, so they need no Connection.
    auto addCommand = [](const char* key, Function<void(const Words&)> run, const char* description) {
        console->commands[key] = {std::move(run), description};
    };
    addCommand(
        "help",
        [logCommand](const Words&) {
            Log::Info("Writing all commands recorded:");
            for (auto& [key, command] : console->commands) logCommand(key, command.description);
        },
        "Show all recorded commands");
    addCommand(
        "console-show-overrides",
        [logCommand](const Words&) {
            Log::Info("Writing all argument overrides :");
            for (auto& [key, override] : console->overrides) logCommand(key, override.description);
        },
        "Show all argument overrides");
    addCommand(
        "version-display",
        [](const Words&) {
            Log::Info(
                Concat(Corvane::NativeInfo::GetAppVersion(), "-", Corvane::NativeInfo::GetAppBuildNumber()));
        },
        "Displays the app version and build number");
}

void GameConsole::Disable() {
    console = nullptr;
}
bool GameConsole::IsInitialized() {
    return console != nullptr;
}

const std::map<Text, GameConsole::Command>& GameConsole::Commands() {
    // The function returns a reference, so the empty map has to outlive the call.
    static const std::map<Text, Command> noCommands;
    return console ? console->commands : noCommands;
}

Connection GameConsole::Add(Text key, Command command) {
    if (!console) return {};
    key = ToLower(key);
    auto found = console->commands.find(key);
    // A fixed command can't be replaced. Any other command with the same key is overwritten.
    if (found != console->commands.end() && found->second.fixed) return {};
    console->commands[key] = std::move(command);
    return Connection([key] { RemoveCallback(key); });
}

void GameConsole::RemoveCallback(const Text& key) {
    if (console) console->commands.erase(ToLower(key));
}

Connection GameConsole::AddOverride(Text key, Function<Text()> value, Text description) {
    if (!console) return {};
    // Wraps the value as a list of one word and ignores the next argument. The value is fetched
    // anew each time the key is typed.
    auto words = [value = std::move(value)](const Text&) { return Words{value()}; };
    return RegisterOverride(
        console->overrides, ToLower(key), {std::move(words), /*takesNext=*/false, std::move(description)});
}

Connection GameConsole::AddOverride(Text key, Function<Words(const Text&)> words, Text description) {
    if (!console) return {};
    return RegisterOverride(
        console->overrides, ToLower(key), {std::move(words), /*takesNext=*/true, std::move(description)});
}

bool GameConsole::Parse(const Text& typed) {
    if (!console) return false;
    Words words = Split(typed);
    // A blank line isn't added to the history.
    if (words.empty()) return false;
    Text name = ToLower(words[0]);
    words.erase(words.begin());

    auto found = console->commands.find(name);
    bool isCaseSensitive =
        found != console->commands.end() && found->second.caseSensitive == CaseSensitive::YES;
    // Comes before the check for unknown commands, so a mistyped line can be called up and
    // corrected.
    AddToHistory(isCaseSensitive ? typed : ToLower(typed));
    if (found == console->commands.end()) {
        Log::WithDimension("command", ToLower(typed)).Warn("UNKNOWN COMMAND");
        return false;
    }
    // Override keys are in lower case, so the words must be lowered before the lookup.
    // Case-sensitive commands get their words just as typed, without overrides.
    if (!isCaseSensitive) {
        for (auto& word : words) word = ToLower(word);
        ApplyOverrides(words);
    }
    Log::Info("COMMAND", {{"betterS", Join(words, " ")}});
    try {
        found->second.run(words);
        // ToInt, ToFloat and ToBool throw this when a command converts a word that doesn't fit.
        // Wrong input is thus only a warning, while other exceptions are logged as errors.
        return true;
    } catch (const InvalidArgument& e) {
        Log::WithDimension("exception", e.Message()).Warn("Parameters do not match method signature!");
    } catch (const std::exception& e) {
        Log::Error(Concat("Command ", name, " failed: ", e.what()));
    }
    return false;
}

// ---- The history ----

Text GameConsole::GetPreviousCommand() {
    if (!console || console->history.empty()) return "";
    size_t& index = console->historyIndex;
    index = index == 0 ? console->history.size() - 1 : index - 1;
    return console->history[index];
}
Text GameConsole::GetNextCommand() {
    if (!console || console->history.empty()) return "";
    size_t& index = console->historyIndex;
    // Right after an input the index is past the end, so the first call shows the oldest line.
    index = index + 1 >= console->history.size() ? 0 : index + 1;
    return console->history[index];
}

// ---- Conversion of words ----

int GameConsole::ToInt(const Text& word) {
    if (auto number = ParseNumber<int>(word)) return *number;
    throw InvalidArgument(Concat(word, " is no whole number"));
}
float GameConsole::ToFloat(const Text& word) {
    if (auto number = ParseNumber<float>(word)) return *number;
    throw InvalidArgument(Concat(word, " is no number"));
}
bool GameConsole::ToBool(const Text& word) {
    Text lower = ToLower(word);
    // Accepts any case, such as "TRUE", but no other forms: "1" and "yes" throw.
    if (lower == "true" || lower == "false") return lower == "true";
    throw InvalidArgument(Concat(word, " is neither true nor false"));
}

}
