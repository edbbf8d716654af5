/*
 * Finds mistakes in the files of content/rules and returns them as messages. FindRuleFaults first
 * reports required files that are missing, then the faults of the coach, and then walks the folder
 * and hands each file to FindFileFaults, which picks the checks by folder and file name. Several
 * checks simply run a reader of the rules: if it throws, Try turns this into a fault of the file.
 * The lists of words are also compared with everyday words, which are counted once from
 * content/texts and then shared.
 */
#include "server/checks/rules_check.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "rules/board/board_design.h"
#include "rules/board/character_mappings.h"
#include "rules/board/letter_sets.h"
#include "rules/board/spelling.h"
#include "rules/modes/coach.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/win_prob.h"
#include "server/checks/coach_check.h"
#include "rules/words/dawg_file.h"
#include "server/core/content.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Without these files, the game or a mode doesn't start. Express and the daily puzzle check theirs themselves.
static std::set<std::string> RequiredFiles() {
    // Paths relative to content/rules. A set keeps a path once even if two locales yield the same
    // one, so a missing file isn't reported twice.
    std::set<std::string> files = {
        "ai_tunings.json", "bad_words.txt", "boards/classic.txt", "coach.json", "win_chances.txt"};
    for (GameLocale locale : LocalesInUse()) {
        files.insert(Concat("bags/", ToIsoString(locale), ".txt"));
        files.insert(Concat("unplayed_words/", UnplayedWords::FileName(locale)));
    }
    return files;
}

// ---- Tile bags ----

static void FindBagFaults(GameLocale locale, std::string_view text, ContentFaults& faults) {
    const LetterSet bag = ReadLetterSet(locale, text);
    int allTiles = 0;
    for (auto& letter : bag) allTiles += letter.count;

    const auto letters = CharacterMappings::CharacterMap(locale);
    for (uint8_t id = 1; id < letters.size(); ++id) {  // a game may have no blanks, which have the id 0
        const auto entry = std::ranges::find(bag, id, &TileBagEntity::letterId);
        const int count = entry == bag.end() ? 0 : entry->count;
        const std::string letter(letters[id]);
        // Multiplying avoids the rounding of an integer division. In a bag of 100 tiles, 25 of one
        // letter pass, as 100 isn't more than 100, but 26 give 104 and are reported. Blanks are
        // part of the total, although the loop skips them.
        if (count * 4 > allTiles) {
            faults.Add(letter, Concat(count, " tiles are more than a quarter of the whole bag"));
        }
    }
}

// ---- Lists of words ----

// Reports entries that never match anything.
static void FindEntryFaults(std::string_view text, ContentFaults& faults) {
    auto isSmallLetter = [](char32_t c) { return IsLetter(c) && ToLower(c) == c; };
    int lineNumber = 0;
    for (auto line : SplitLines(text)) {
        // Counted before comments are skipped, since the message must name the line as people see
        // it in the file.
        ++lineNumber;
        if (line.starts_with('#')) continue;
        for (auto& entry : Split(line, " ", /*skipEmpty=*/true)) {
            // One entry can stand for several words, so each gets its own WordEntries and the
            // message can quote it as it was written. A single word that is empty or has anything
            // but small letters is enough to report the entry.
            WordEntries words;
            words.Add(entry);
            const bool canMatch = std::ranges::all_of(words.All(), [&](auto& word) {
                return !word.empty() && std::ranges::all_of(CodePoints(word), isSmallLetter);
            });
            if (canMatch) continue;
            faults.Add(Concat("line ", lineNumber),
                Concat('"', entry,
                    "\" finds nothing. Write words in small letters, with only spaces between them, "
                    "and endings as in wank/s/er"));
        }
    }
}

// Whatever isn't a letter ends a word, so "Don't stop" yields don, t and stop. The space added at
// the end closes the last word; without it, a text that ends with a letter would lose that word.
// Repeated words stay in the result, which ReadTexts needs for counting.
std::vector<std::string> WordsOf(std::string_view text) {
    std::vector<std::string> words;
    std::u32string word;
    for (char32_t c : CodePoints(Concat(text, ' '))) {
        if (IsLetter(c)) {
            word += ToLower(c);
        } else if (!word.empty()) {
            // The exchange leaves an empty word for the next letters, so several separators in a
            // row add nothing.
            words.push_back(FromCodePoints(std::exchange(word, {})));
        }
    }
    return words;
}

// Each folder in content/texts becomes a language. Only the values in strings.txt are split into
// words, not their keys. If a folder has no readable strings.txt, value() throws, which ends the
// whole count instead of giving incomplete numbers.
static WordsByLanguage ReadTexts() {
    WordsByLanguage languages;
    for (auto& folder : fs::directory_iterator(ContentFolder() / "texts")) {
        if (!folder.is_directory()) continue;
        auto& words = languages[folder.path().filename()];
        const Bytes file = ReadFile(folder.path() / "strings.txt").value();
        for (auto& [key, text] : FromJson<OrderedMap<Text, Text>>(AsChars(file), true)) {
            for (auto& word : WordsOf(text)) ++words[word];
        }
    }
    return languages;
}

// The texts are read at the first call and kept, so later changes to them aren't noticed. If
// reading throws, the static stays uninitialized and the next call tries again.
const WordsByLanguage& EverydayWords() {
    static const WordsByLanguage words = ReadTexts();
    return words;
}

static std::string Examples(const std::vector<std::string>& words) {
    return Join(words | std::views::take(5), ", ");
}

// All languages share the list, so a word that is offensive in one of them may be harmless in another one.
static void FindBadWordFaults(const fs::path& file, std::string_view text, ContentFaults& faults) {
    static constexpr int EverydayCount = 3;  // rarer words may be in a text that is new
    FindEntryFaults(text, faults);
    // The words go through the filter instead of being compared with the entries, so that longer
    // forms which an entry hides are found, too.
    const AllLanguageBadWordFilter filter(file);
    std::vector<std::string> hidden;
    for (auto& [language, words] : EverydayWords()) {
        for (auto& [word, count] : words) {
            // A word that is used 3 times is reported, one that is used twice isn't. Languages are
            // counted separately: 2 uses in one and 2 in another don't add up to 4.
            if (count >= EverydayCount && filter.IsBadWord(word))
                hidden.push_back(Concat(word, " (", language, ')'));
        }
    }
    if (hidden.empty()) return;
    faults.Add("",
        Concat("chats would hide everyday words, which the game's own texts have, too: ", Examples(hidden),
            ". To hide only longer forms, write a hyphen, as in put-/a/o"));
}

// `name` includes the extension, because it is compared with UnplayedWords::FileName. Several
// locales may share a file; the function returns after the first of them that has everyday words.
static void FindUnplayedWordFaults(const std::string& name, std::string_view text, ContentFaults& faults) {
    constexpr size_t mostOnPurpose = 20;
    FindEntryFaults(text, faults);
    WordEntries unplayed;
    for (auto line : SplitLines(text)) {
        if (!line.starts_with('#')) unplayed.Add(line);
    }
    for (GameLocale locale : LocalesInUse()) {
        if (UnplayedWords::FileName(locale) != name) continue;
        for (auto& word : unplayed.All()) {
            // The lookup of everyday words below uses the spelling on tiles, so an entry that is
            // spelled differently wouldn't match there.
            const std::string onTiles = SpellWithTiles(locale, word);
            if (word != onTiles) faults.Add(word, Concat("write it as on tiles: ", onTiles));
        }

        // The folders of the texts have underscores in their names, so en-us has to become en_us.
        const auto everyday = EverydayWords().find(Replace(ToIsoString(locale), "-", "_"));
        if (everyday == EverydayWords().end()) continue;
        std::vector<std::string> found;
        for (auto& [word, count] : everyday->second) {
            if (unplayed.Contains(SpellWithTiles(locale, word))) found.push_back(word);
        }
        // Up to 20 everyday words may be listed on purpose, and the 21st makes the list
        // suspicious. One short beginning with a star can match many words at once.
        if (found.size() > mostOnPurpose) {
            faults.Add("",
                Concat("computer players would no longer use ", found.size(), " everyday words, such as ",
                    Examples(found), ". Is a beginning with a star too short?"));
        }
        return;
    }
}

// ---- Computer players ----

static void FindPhaseFaults(const Value::Map& phase, const std::string& place, ContentFaults& faults) {
    static const std::set<std::string_view> unlimited = {
        "ScoreBoundsLower", "ScoreBoundsUpper", "ScoreShift"};
    for (auto& [name, value] : phase) {
        const std::string member = Concat(place, '.', name);
        // A text is judged just by whether FromSuffix accepts it. The ranges below are for the
        // other types.
        if (value.Is<Text>()) {
            faults.Try(member, [&] { FromSuffix(value.As<Text>()); });
        } else if (name == "SearchWidth") {
            if (value.To<int>() < 1) faults.Add(member, "it must be at least 1");
        } else if (!value.Is<bool>() && !unlimited.contains(name.View())) {
            // Both ends of the range are allowed. For WordLengthDimension, -0.5 passes, but for
            // the other shares it is a fault.
            const int least = name == "WordLengthDimension" ? -1 : 0;
            const double share = value.To<double>();
            if (share < least || share > 1) faults.Add(member, Concat("it must be from ", least, " to 1"));
        }
    }
}

// Before the bag is empty, a computer player mustn't know the letters that its opponent has. So these settings
// must not depend on them. `settings` are those of the phase, with what it has from earlier phases.
static void FindUnfairSettings(const Value::Map& settings, const std::string& place, ContentFaults& faults) {
    static constexpr const char* knowing[] = {
        "BlockRackEmpty", "TryBlockMoves", "ReduceHighestScores", "GrantBingoProbability"};
    static constexpr const char
        *bounds[] = {"ScoreBoundsLower", "ScoreBoundsUpper"},
        *end =
            "before the last phase, because the computer player would know the letters "
            "of its opponent";
    // An unset member passes, so a default other than 0 must already be in `settings`, as
    // FindTuningFaults does for BlockRackEmpty.
    for (const char* name : knowing) {
        const Value value = settings.Get(name);
        if (!value.None() && value.To<double>() != 0) faults.Add(place, Concat(name, " must be 0 ", end));
    }
    for (const char* name : bounds) {
        const Value value = settings.Get(name);
        if (!value.None() && value.To<double>() < 0)
            faults.Add(place, Concat(name, " can't be below 0 ", end));
    }
}

// Reads the text twice: AiTunings shows whether it can be loaded at all, and the plain tree shows
// which members were really written, which is needed to carry settings from phase to phase. If
// AiTunings throws, the checks below don't run.
static void FindTuningFaults(const fs::path& file, std::string_view text, ContentFaults& faults) {
    const AiTunings readable(file);  // throws if a name or the type of a value is wrong
    const Value tree = ParseJson(text, true);
    const auto& players = tree.As<Value::Map>();

    std::vector<Text> names;
    for (auto difficulty : EnumValues<BotDifficultyKey>()) names.push_back(ToAiConfigKey(difficulty, "ai"));
    for (auto& name : names) {
        if (!players.Contains(name)) faults.Add("", Concat("the entry ", name, " is missing"));
    }

    const size_t phaseCount = EnumValues<AiPhaseState>().size();
    for (auto& [name, player] : players) {
        const bool isKnown = std::ranges::find(names, name) != names.end();
        // The phases of an unknown name are checked all the same, since the name may just be
        // misspelled.
        if (!isKnown) faults.Add(name.Str(), "no computer player is called so" + HintFor(name, names));
        if (player["Phases"].None()) continue;
        if (!player["Phases"].Is<Value::List>()) {
            faults.Add(Concat(name, ".Phases"), "it must be a list, such as [{}, {}]");
            continue;
        }
        const auto& phases = player["Phases"].As<Value::List>();
        if (phases.size() > phaseCount) {
            faults.Add(name.Str(), Concat("a game has only ", phaseCount, " phases"));
        }
        // Grows from phase to phase, as each keeps what earlier ones have set. If the first phase
        // sets BlockRackEmpty to 0 and the second is {}, the second still has 0 and passes.
        Value::Map settings;
        if (name.View().starts_with("ai-config")) settings.Set("BlockRackEmpty", 1);  // the default
        if (phases.empty()) faults.Add(Concat(name, ".Phases"), "it needs at least one phase");
        for (size_t i = 0; i < phases.size(); ++i) {
            const std::string place = Concat(name, ".Phases[", i, ']');
            // With a Try for each phase, one of a wrong type doesn't keep the others from being
            // checked.
            faults.Try(place, [&] {
                FindPhaseFaults(phases[i].As<Value::Map>(), place, faults);
                // Must come before the check for fairness, so that a value of this phase replaces
                // the earlier one.
                for (auto& [member, value] : phases[i].As<Value::Map>()) settings.Set(member, value);
                // The limit is the number of phases in a game, not the length of the list. If a
                // game had 4 phases, a list of 2 would have both checked, and a list of 4 just the
                // first 3.
                if (i + 1 < phaseCount) FindUnfairSettings(settings, place, faults);
            });
        }
    }
}

static void FindWinChanceFaults(std::string_view text, ContentFaults& faults) {
    const WinProb chances(text);
    for (int lead = -WinProb::MaxLead; lead <= WinProb::MaxLead; ++lead) {
        for (int tiles = 1; tiles <= WinProb::MaxTiles; ++tiles) {
            const double chance = chances.GetWinProb(lead, tiles);
            // Put this way, NaN is a fault as well, because it fails both comparisons.
            if (chance >= 0 && chance <= 1) continue;
            faults.Add("",
                Concat("it needs a line that begins with \"", lead, ' ', tiles,
                    "\" and ends with a chance from 0 to 1"));
            return;  // if a part of the file was deleted, thousands of lines are missing
        }
    }
}

// ---- All files ----

static void FindFileFaults(const fs::path& file, ContentFaults& faults) {
    const Bytes read = ReadFile(file).value();
    const std::string_view text = AsChars(read);
    // Files directly in content/rules have "rules" as their folder, so just the tests of the name
    // can apply to them.
    const std::string folder = file.parent_path().filename(), name = file.stem();
    if (Trim(text).empty()) {
        faults.Add("", "the file is empty. Has its text been deleted by mistake?");
        return;
    }
    if (folder == "bags") {
        const GameLocale locale = ToGameLocale(name);
        const bool isUsed = IsInUse(locale);  // otherwise, it may be somebody's copy
        if (isUsed) FindBagFaults(locale, text, faults);
    }
    // The result is dropped, as reading is the whole check: a design that can't be read throws.
    if (folder == "boards") ReadBoardDesign(text);
    if (folder == "unplayed_words") FindUnplayedWordFaults(file.filename(), text, faults);
    if (name == "bad_words") FindBadWordFaults(file, text, faults);
    if (name == "ai_tunings") FindTuningFaults(file, text, faults);
    if (name == "win_chances") FindWinChanceFaults(text, faults);
    if (name.starts_with("coach")) FromJson<CoachTexts>(text, true);
}

std::vector<std::string> FindRuleFaults() {
    const fs::path folder = ContentFolder() / "rules";
    std::vector<std::string> faults;
    for (auto& file : RequiredFiles()) {
        if (fs::exists(folder / file)) continue;
        const char* hint = file.starts_with("bags/") ? ". tools/tilebag.cpp can create one" : "";
        faults.push_back(Concat(
            "content/rules/", file, " is missing. Without it, the game or a mode doesn't start", hint));
    }
    for (auto& fault : FindCoachFaults(folder)) faults.push_back(fault);
    // Without this option, the iterator wouldn't enter folders that are symbolic links.
    for (auto& entry :
        fs::recursive_directory_iterator(folder, fs::directory_options::follow_directory_symlink)) {
        if (!entry.is_regular_file() || IsHiddenOrBackup(entry)) continue;
        ContentFaults ofFile(Concat("content/rules/", fs::relative(entry, folder).string()));
        // Catches what a reader throws, so a broken file gets a fault and the walk goes on with
        // the next one.
        ofFile.Try("", [&] { FindFileFaults(entry, ofFile); });
        for (auto& fault : ofFile.Messages()) faults.push_back(fault);
    }
    return faults;
}

}
