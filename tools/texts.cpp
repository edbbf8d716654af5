// texts OUT FOLDER...
//
// Joins the texts of a language, which are in several files of a folder, into one table. Texts of a later
// folder replace those of the earlier ones. The first folder is English, so texts that a language lacks stay
// English.
//
// In languages other than English, straight apostrophes become curly ones. French punctuation marks get a
// non-breaking space. So translators don't have to type these characters.
//
// Reports texts that the game would show wrongly, with the file and the line of each.
#include <iostream>
#include <regex>
#include <unordered_map>

#include "base/files.h"
#include "base/json.h"
#include "base/json_lines.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "engine/text_tags.h"
#include "server/core/content_faults.h"
#include "rules/board/character_mappings.h"

using namespace Base;
namespace fs = std::filesystem;

// A text with the file that contains it.
struct Entry {
    Text text;
    std::string file;
};
using Texts = OrderedMap<Text, Entry>;

static Texts Read(const fs::path& folder) {
    Texts texts;
    for (auto& entry : std::set<fs::path>(fs::directory_iterator(folder), {})) {
        if (IsHiddenOrBackup(entry)) continue;
        const std::string file = entry.string();
        try {
            auto bytes = ReadFile(entry);
            if (!bytes) throw IoError();
            for (auto& [key, text] : FromJson<OrderedMap<Text, Text>>(AsChars(*bytes), true)) {
                if (texts.TryAdd(key, {text, file})) continue;
                throw FormatError(Concat(key, ": this text is also in ", texts.At(key).file));
            }
        } catch (const Exception& e) {
            throw FormatError(WithLine(Concat(file, ": ", e.what()), "."));
        }
    }
    return texts;
}

// ---- Faults ----

// Returns the placeholders in a text without their formats, such as {0} for {0:N0}.
static std::set<std::string> PlaceholdersIn(std::string_view text) {
    std::set<std::string> placeholders;
    for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) {
        const auto inner = text.substr(at + 1);
        placeholders.insert(Concat('{', inner.substr(0, inner.find_first_of(":}")), '}'));
    }
    return placeholders;
}

// Returns the numbers that players see in a text, in ascending order. They have no separators.
static std::vector<std::string> NumbersIn(std::string_view text) {
    static const std::regex invisible(R"(\{[^}]*\}|<[^>]*>)");
    static const std::regex separator("([0-9])(?:[.,]|\u00A0|\u202F)(?=[0-9])"), number("[0-9]+");
    if (text.find_first_of("0123456789") == text.npos) return {};
    std::string visible = std::regex_replace(std::string(text), invisible, " ");
    visible = std::regex_replace(visible, separator, "$1");
    std::vector<std::string> numbers;
    for (std::sregex_iterator found(visible.begin(), visible.end(), number), end; found != end; ++found) {
        numbers.push_back(found->str());
    }
    std::ranges::sort(numbers);
    return numbers;
}

// The game can't fill a text that has a brace without its other half, or {O} instead of {0}.
static std::string FindBraceFault(std::string text) {
    // Players see a single brace in place of a doubled one.
    text = Replace(Replace(text, "{{", ""), "}}", "");
    if (text.find('{') == text.npos) return "";  // the game may show it as it is, such as ":-}"
    bool isOpen = false;
    for (char c : text) {
        if (c != '{' && c != '}') continue;
        if (isOpen == (c == '{')) return Concat("a ", isOpen ? "}" : "{", " is missing");
        isOpen = !isOpen;
    }
    if (isOpen) return "a } is missing";
    for (auto& placeholder : PlaceholdersIn(text)) {
        if (!ParseNumber<uint8_t>(placeholder.substr(1, placeholder.size() - 2))) {
            return Concat(placeholder, " is no placeholder. These are {0}, {1} and so on");
        }
    }
    return "";
}

// ---- Tags ----

static bool IsTag(std::string_view name) {
    return std::ranges::count(Engine::pairedTags, name) + std::ranges::count(Engine::singleTags, name) > 0;
}

static std::string HintForTag(std::string_view name) {
    std::vector<Text> names;
    for (auto tag : Engine::pairedTags) {
        if (tag.size() > 1) names.push_back(tag);
    }
    return name.size() > 1 ? Lexaro::Server::HintFor(name, names) : "";
}

static const std::vector<Text>& NamedColors() {
    static const auto names = [] {
        const auto theme = ReadFile("content/theme.json");
        if (!theme) return std::vector<Text>();
        try {
            return FromJson<OrderedMap<Text, Text>>(AsChars(*theme), true).Keys();
        } catch (const FormatError&) {
            return std::vector<Text>();  // content/check.cpp reports it
        }
    }();
    return names;
}

// Finds colours that the game doesn't know. It would show the text in the label's usual colour.
static std::string FindColorFault(std::string_view value) {
    const std::string unquoted = Replace(Replace(Trim(value), "\"", ""), "'", "");
    const std::string color = unquoted.substr(0, unquoted.find(' '));  // an opacity may follow
    if (color.find('{') != color.npos) return "";
    if (!color.starts_with('#')) {
        const auto& names = NamedColors();
        const bool isKnown = names.empty() || std::ranges::count(names, color) > 0;
        return isKnown
            ? ""
            : Concat("theme.json has no colour called ", color, Lexaro::Server::HintFor(color, names));
    }
    const std::string digits = color.substr(1);
    const bool isRight = (digits.size() == 6 || digits.size() == 8) &&
        digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos;
    return isRight ? "" : Concat(color, " is no colour. Colours have six digits, such as #0078A1");
}

// Finds tags with a blank behind the < or the /. Translation programs add these.
static std::string FindBlankInTag(std::string_view text) {
    static const std::regex blank(R"(<(\s+/\s*|/\s+|\s+(?=\w+=))(\w+)[^<>]*>)");
    std::cmatch found;
    const bool isFound = std::regex_search(text.data(), text.data() + text.size(), found, blank);
    if (!isFound || !IsTag(found.str(2))) return "";
    return Concat("players would see ", found.str(), " like this. Delete the blank before ", found.str(2));
}

// Returns the tags that aren't closed, such as <b>. They apply to the rest of the text.
static std::vector<std::string_view> UnclosedTagsIn(std::string_view text) {
    std::vector<std::string_view> unclosed;
    for (auto tag : Engine::pairedTags) {
        auto count = [&](const std::string& start) {
            size_t found = 0;
            for (size_t at = 0; (at = text.find(start, at)) != text.npos; ++at) {
                const size_t end = at + start.size();
                found += end < text.size() && (text[end] == '>' || text[end] == '=' || text[end] == ' ');
            }
            return found;
        };
        if (count(Concat('<', tag)) > count(Concat("</", tag))) unclosed.push_back(tag);
    }
    return unclosed;
}

// Without its end, the rest of the text would belong to the link. Of two equal tags, the second one should
// usually be the end, as in "<b>now<b>".
static std::string FindOpenTag(std::string_view text) {
    for (auto tag : UnclosedTagsIn(text)) {
        if (tag == "link") return "the tag <link> has no end. Write </link> behind it";
        const std::string start = Concat('<', tag, '>');
        const size_t first = text.find(start);
        const size_t second = first == text.npos ? first : text.find(start, first + 1);
        const bool isDoubled = second != text.npos && text.find(Concat("</", tag, '>'), first) > second;
        if (isDoubled) return Concat(start, " stands twice. The end of it is written </", tag, '>');
    }
    return "";
}

// Finds tags such as <b>…</b> that the player would see. A text may have a < of its own, as in "<3".
static std::string FindTagFault(std::string_view text) {
    std::vector<std::string_view> openTags;
    for (size_t at = 0; (at = text.find('<', at)) != text.npos; ++at) {
        std::string_view tag = text.substr(at + 1);
        const bool isClosing = tag.starts_with('/');
        if (isClosing) tag.remove_prefix(1);
        const auto nameEnd = std::ranges::find_if_not(tag, [](char c) { return std::isalpha(uint8_t(c)); });
        const std::string_view name(tag.begin(), nameEnd);
        const size_t end = tag.find_first_of("<>");
        const bool isComplete = end != tag.npos && tag[end] == '>';
        if (name.empty()) {
            // <#ff8800> is short for <color=#ff8800>.
            const bool isColor = isComplete && end > 3 && tag.starts_with('#');
            if (!isColor) continue;
            const auto fault = FindColorFault(tag.substr(0, end));
            if (!fault.empty()) return fault;
            openTags.push_back("color");
            continue;
        }

        const std::string_view value = tag.substr(name.size(), end - name.size());
        if (!isComplete) {
            const bool isSurelyTag = isClosing || value.starts_with('=');
            if (isSurelyTag) return Concat("the tag <", isClosing ? "/" : "", name, " has no >");
            continue;
        }
        const std::string hint = IsTag(name) ? "" : HintForTag(name);
        const bool isUnknown = !IsTag(name) && (value.starts_with('=') || (isClosing && !hint.empty()));
        if (isUnknown) {
            return Concat("players would see <", isClosing ? "/" : "", name, value,
                "> like this, because there is no such tag", hint);
        }
        if (isClosing) {
            const auto opening = std::ranges::find(openTags, name);
            if (opening == openTags.end()) return Concat("there is no <", name, "> before </", name, ">");
            openTags.erase(opening);
        } else {
            openTags.push_back(name);
        }
        const bool isSeparated = value.empty() || value[0] == '=' || value[0] == ' ';
        if (!isSeparated && IsTag(name)) {
            return Concat(
                "players would see <", name, value, "> like this. Write <", name, value == "/" ? ">" : "=…>");
        }
        if (name == "color" && !isClosing) {
            const auto fault = FindColorFault(value.substr(std::min<size_t>(value.size(), 1)));
            if (!fault.empty()) return fault;
        }
    }
    const std::string fault = FindBlankInTag(text);
    return fault.empty() ? FindOpenTag(text) : fault;
}

// ---- Other signs ----

// Finds what other programs and web pages write in another way. Players would see it as it is.
static std::string FindForeignNotation(std::string_view text) {
    static const std::pair<std::regex, const char*> notations[] = {
        {std::regex(R"(\\n)"), "A line break is written \\n, with one backslash"},
        {std::regex("[.!?:,;]/n(?![a-z])"), "A line break is written \\n, with a backslash"},
        {std::regex(R"(%(\d\$)?[sd@](?![A-Za-z]))"), "Places for values are written {0}, {1} and so on"},
        {std::regex("&(amp|nbsp|quot|lt|gt|#\\d+);"), "Write the character itself"},
        {std::regex(R"(\B\*\*\w[^*]*\*\*\B|\[([bius])\].*\[/\1\])"), "Possible are <b>, <i>, <u> and <s>"},
        {std::regex("</?(strong|bold|em|italic|p|div|span|[BIUS])>"), "Possible are <b>, <i>, <u> and <s>"},
    };
    std::cmatch found;
    for (auto& [notation, hint] : notations) {
        if (!std::regex_search(text.data(), text.data() + text.size(), found, notation)) continue;
        return Concat("players would see ", found.str(), " like this. ", hint);
    }
    return "";
}

// Finds formats of numbers with a misspelt name, such as {0:NO} with the letter O.
static std::string FindFormatFault(std::string_view text) {
    static const std::regex format(R"(\{\d+:([NPFDCX])([A-Za-z]\w*)\})");
    std::cmatch found;
    if (!std::regex_search(text.data(), text.data() + text.size(), found, format)) return "";
    return Concat(found.str(), " has no valid format. Numbers are written {0:N0}, with a zero");
}

// Texts that were saved in one encoding and read in another have "Ã¼" in place of "ü".
static std::string FindBrokenLetters(std::string_view text) {
    for (size_t i = 0; i + 3 < text.size(); ++i) {
        const bool isBroken =
            (text.substr(i, 2) == "\u00C3" || text.substr(i, 2) == "\u00C2") && uint8_t(text[i + 2]) == 0xC2;
        if (isBroken) {
            return Concat("the letters ", text.substr(i, 4),
                " come from a file in another encoding. Save it as UTF-8, and type them again");
        }
    }
    return text.find("\uFFFD") == text.npos ? "" : "it has a letter that was lost. Type it again";
}

// ---- Languages ----

// Knows the words that the texts of a language have, and in how many texts.
class Vocabulary {
public:
    // Leaves out the texts of one file, if it is given.
    explicit Vocabulary(const Texts& texts, std::string_view withoutFile = {}) {
        for (auto& [key, entry] : texts) {
            if (entry.file == withoutFile) continue;
            for (auto& word : WordsOf(entry.text)) ++_counts[word];
        }
    }

    // The share of the words that other texts have, too. `isOwn` tells that this text was counted itself.
    double ShareOfKnown(const std::set<std::string>& words, bool isOwn) const {
        const auto known = std::ranges::count_if(words, [&](auto& word) {
            const auto found = _counts.find(word);
            return found != _counts.end() && found->second > int(isOwn);
        });
        return double(known) / double(words.size());
    }

    // Without tags and placeholders.
    static std::set<std::string> WordsOf(std::string_view text) {
        std::set<std::string> words;
        std::string word;
        char closing = 0;  // ends the tag or placeholder that is being left out
        auto endWord = [&] {
            if (!word.empty()) words.insert(std::exchange(word, ""));
        };
        for (size_t i = 0; i < text.size(); ++i) {
            const auto c = uint8_t(text[i]);
            if (closing) {
                if (text[i] == closing) closing = 0;
            } else if (c == 0xC2 || c == 0xE2) {  // begins a punctuation mark of several bytes
                endWord();
                i += c == 0xC2 ? 1 : 2;
            } else if (std::isalpha(c) || c >= 0x80) {
                word += char(std::tolower(c));
            } else {
                endWord();
                if (c == '{') closing = '}';
                if (c == '<') closing = '>';
            }
        }
        endWord();
        return words;
    }

private:
    std::unordered_map<std::string, int> _counts;
};

// Compares a language with English. Each message names the language that probably has the fault.
class Comparison {
public:
    Comparison(
        const Texts& english, const fs::path& englishFolder, const Texts& texts, const fs::path& folder)
        : _english(english), _englishFolder(englishFolder), _texts(texts), _folder(folder) {}

    std::vector<std::string> FindFaults() {
        for (auto& [key, entry] : _texts) {
            const Entry* english = _english.Find(key);
            if (!english) {
                ReportUnknownKey(key, entry);
            } else {
                ComparePlaceholders(key, entry, *english);
                CompareTags(key, entry, *english);
                CompareNumbers(key, entry, *english);
                CompareEnds(key, entry, *english);
                CheckDateFormat(key, entry, *english);
            }
        }
        FindCopiedFiles();
        FindReplacedEnglishFiles();
        MentionMissingTexts();
        MentionOtherLanguages();
        MentionLongLabels();
        MentionNotes();
        return std::move(_faults);
    }

    // Differences that can be meant.
    std::vector<std::string> mentions;

private:
    void Add(const Entry& entry, const Text& key, const std::string& fault) {
        _faults.push_back(Concat(entry.file, ": ", key, ": ", fault));
    }

    // The texts of all languages but English and the compared one.
    const std::vector<Texts>& Others() {
        if (!_others.empty()) return _others;
        for (auto& entry : fs::directory_iterator(_englishFolder.parent_path())) {
            const bool isOther = entry.path() != _englishFolder && entry.path() != _folder;
            if (isOther && entry.is_directory() && !IsHiddenOrBackup(entry)) {
                _others.push_back(Read(entry));
            }
        }
        return _others;
    }

    void ReportUnknownKey(const Text& key, const Entry& entry) {
        const bool isInOthers =
            std::ranges::any_of(Others(), [&](auto& texts) { return texts.Contains(key); });
        if (!isInOthers) {
            return Add(entry, key,
                Concat("no English text is called so", Lexaro::Server::HintFor(key, _english.Keys())));
        }
        const auto renamed = RenamedKeys().find(key);
        if (renamed != RenamedKeys().end()) {
            const Text& newKey = renamed->second;
            return Add(_english.At(newKey), newKey,
                Concat("this name of a text was probably changed by mistake. It was ", key,
                    ", as in the other languages. Only change what stands behind the colon. If the new name is meant, "
                    "also use it there"));
        }
        _faults.push_back(Concat(_englishFolder.string(), " has no text called ", key,
            ", but the other languages do. If it was deleted by mistake, put it back. If nothing needs it, "
            "delete it there, too"));
    }

    // Returns the English texts whose keys have changed: their keys in the other languages, and the new ones.
    const std::map<Text, Text>& RenamedKeys() {
        if (_renamedKeys) return *_renamedKeys;
        _renamedKeys.emplace();
        auto isInOthers = [this](const Text& key) {
            return std::ranges::any_of(Others(), [&](auto& texts) { return texts.Contains(key); });
        };
        std::map<Text, Text> newKeysAfter;  // by the key before them
        std::vector<Text> newKeys;
        Text before = "";
        for (auto& [key, english] : _english) {
            if (!_texts.Contains(key) && !isInOthers(key)) {
                newKeysAfter[before] = key;
                newKeys.push_back(key);
            }
            before = key;
        }
        auto match = [&](const Text& oldKey, const Text& newKey) {
            _renamedKeys->emplace(oldKey, newKey);
            std::erase(newKeys, newKey);
        };
        // The languages have their texts in the same order.
        std::vector<Text> unmatched;
        before = "";
        for (auto& [key, entry] : _texts) {
            const Text previous = std::exchange(before, key);
            if (_english.Contains(key) || !isInOthers(key)) continue;
            const auto renamed = _renamedKeys->find(previous);
            const auto next = newKeysAfter.find(renamed == _renamedKeys->end() ? previous : renamed->second);
            if (next == newKeysAfter.end()) {
                unmatched.push_back(key);
            } else {
                match(key, next->second);
            }
        }
        for (auto& key : unmatched) {
            const auto hint = Lexaro::Server::HintFor(key, newKeys);
            const auto similar = std::ranges::find_if(newKeys, [&](auto& newKey) {
                return !hint.empty() && hint == Lexaro::Server::HintFor(key, {newKey});
            });
            if (similar != newKeys.end()) match(key, Text(*similar));
        }
        return *_renamedKeys;
    }

    void ComparePlaceholders(const Text& key, const Entry& entry, const Entry& english) {
        const auto placeholders = PlaceholdersIn(entry.text), englishOnes = PlaceholdersIn(english.text);
        if (placeholders == englishOnes) return;
        size_t likeEnglish = 0, likeThis = 0;
        for (auto& texts : Others()) {
            const Entry* other = texts.Find(key);
            if (!other) continue;
            const auto otherOnes = PlaceholdersIn(other->text);
            likeEnglish += otherOnes == englishOnes;
            likeThis += otherOnes == placeholders;
        }
        auto listOf = [](auto& names) { return names.empty() ? "no placeholder" : Join(names, " "); };
        const bool isEnglishOther = likeThis > likeEnglish;
        if (isEnglishOther) {
            Add(english, key,
                Concat(
                    "it has ", listOf(englishOnes), ", but in the other languages ", listOf(placeholders)));
        } else {
            Add(entry, key,
                Concat("it has ", listOf(placeholders), ", but in English ", listOf(englishOnes)));
        }
        // A text may leave something out on purpose.
        const bool onlyLacksSome = isEnglishOther ? std::ranges::includes(placeholders, englishOnes)
                                                  : std::ranges::includes(englishOnes, placeholders);
        if (!onlyLacksSome) return;
        mentions.push_back(_faults.back());
        _faults.pop_back();
    }

    // A tag without its end changes the whole rest of the text. That can be meant, but then in all languages.
    void CompareTags(const Text& key, const Entry& entry, const Entry& english) {
        const auto unclosed = UnclosedTagsIn(entry.text), englishOnes = UnclosedTagsIn(english.text);
        auto compare = [&](auto& tags, const Entry& wrong, auto& otherTags, const Entry& other) {
            for (auto tag : tags) {
                const bool isClosedInOther =
                    other.text.View().find(Concat("</", tag, '>')) != std::string::npos;
                if (!isClosedInOther || std::ranges::count(otherTags, tag) > 0) continue;
                Add(wrong, key, Concat("the tag <", tag, "> has no end. Write </", tag, "> behind it"));
            }
        };
        compare(unclosed, entry, englishOnes, english);
        compare(englishOnes, english, unclosed, entry);
    }

    // Finds numbers that differ from those in all other languages, such as the points of a task.
    void CompareNumbers(const Text& key, const Entry& entry, const Entry& english) {
        const auto numbers = NumbersIn(entry.text), englishOnes = NumbersIn(english.text);
        // A language can have more numbers than another one, as in "1er" for "first".
        if (numbers == englishOnes || numbers.size() != englishOnes.size()) return;
        bool isLikeEnglish = false, isLikeThis = false;
        for (auto& texts : Others()) {
            const Entry* other = texts.Find(key);
            if (!other) continue;
            const auto otherOnes = NumbersIn(other->text);
            isLikeEnglish |= otherOnes == englishOnes;
            isLikeThis |= otherOnes == numbers;
        }
        if (isLikeEnglish == isLikeThis) return;
        if (isLikeThis) {
            Mention(english, key,
                Concat(
                    "it has ", Join(englishOnes, " "), ", but in the other languages ", Join(numbers, " ")));
        } else {
            Mention(entry, key,
                Concat("it has ", Join(numbers, " "), ", but in English ", Join(englishOnes, " ")));
        }
    }

    // Finds texts whose end was lost: only this one ends within a sentence.
    void CompareEnds(const Text& key, const Entry& entry, const Entry& english) {
        constexpr size_t longText = 20;
        auto endsSentence = [](const Text& text) {
            const std::string_view end = Trim(text);
            return end.ends_with('.') || end.ends_with('!') || end.ends_with('?') || end.ends_with("…");
        };
        const bool endsWithLetter = !entry.text.Empty() && std::isalpha(uint8_t(entry.text.View().back()));
        const bool isSentence =
            entry.text.Size() >= longText && std::isupper(uint8_t(english.text.View()[0]));
        if (!endsWithLetter || !isSentence || !endsSentence(english.text)) return;
        size_t count = 0;
        for (auto& texts : Others()) {
            const Entry* other = texts.Find(key);
            if (!other) continue;
            if (!endsSentence(other->text)) return;
            ++count;
        }
        if (count < 2) return;
        const std::string_view text = entry.text;
        Mention(entry, key,
            Concat("its end seems to be missing after \"", text.substr(text.rfind(' ') + 1), '"'));
    }

    // Somebody may have copied a file into the folder of the wrong language.
    void FindCopiedFiles() {
        static constexpr size_t LongText = 15;  // shorter ones can be the same in two languages
        static constexpr int FewTexts = 5;
        auto languageOf = [](const std::string& file) {
            return fs::path(file).parent_path().filename().string().substr(0, 2);
        };
        std::map<std::string, int> counts;  // of the long texts in each file
        std::map<std::pair<std::string, std::string>, int> sameTexts;  // with the file of the other language
        for (auto& [key, entry] : _texts) {
            const Entry* english = _english.Find(key);
            const bool isTranslated = english && english->text != entry.text;
            if (!isTranslated || entry.text.Size() < LongText) continue;
            ++counts[entry.file];
            for (auto& texts : Others()) {
                const Entry* other = texts.Find(key);
                const bool isSame = other && other->text == entry.text;
                if (isSame && languageOf(other->file) != languageOf(entry.file)) {
                    ++sameTexts[{entry.file, other->file}];
                }
            }
        }
        for (auto& [files, count] : sameTexts) {
            if (count < FewTexts || 2 * count < counts[files.first]) continue;
            const auto& [first, second] = std::minmax(files.first, files.second);
            _faults.push_back(Concat(first, " and ", second, " have ", count,
                " texts in common. One of them is in the wrong language"));
        }
    }

    // Somebody may have saved a translated file in the folder with the English ones. The other way round, texts
    // may still wait for their translation.
    void FindReplacedEnglishFiles() {
        static constexpr int fewTexts = 5;
        static constexpr double clearDifference = 0.2;
        if (_texts.Count() == 0 || LanguageOf(_texts).starts_with("en")) return;
        struct CommonTexts {
            int count = 0;
            std::set<std::string> words;
        };
        std::map<std::string, int> counts;  // of the texts in each file
        std::map<std::pair<std::string, std::string>, CommonTexts> commonTexts;  // by both files
        for (auto& [key, entry] : _texts) {
            ++counts[entry.file];
            const Entry* english = _english.Find(key);
            // Names are often the same in several languages.
            const bool isInOthers = std::ranges::any_of(Others(), [&](auto& texts) {
                const Entry* other = texts.Find(key);
                return other && other->text == entry.text;
            });
            if (!english || english->text != entry.text || isInOthers) continue;
            auto& common = commonTexts[{entry.file, english->file}];
            ++common.count;
            common.words.merge(Vocabulary::WordsOf(entry.text));
        }
        for (auto& [files, common] : commonTexts) {
            const bool isMostOfFile = 2 * common.count > counts[files.first];
            if (common.count < fewTexts || !isMostOfFile || common.words.empty()) continue;
            const Vocabulary own(_texts, files.first), english(_english, files.second);
            const double ownShare = own.ShareOfKnown(common.words, /*isOwn=*/false);
            const double englishShare = english.ShareOfKnown(common.words, /*isOwn=*/false);
            if (ownShare < englishShare + clearDifference) continue;
            _faults.push_back(
                Concat(files.second, ": ", common.count, " of its texts aren't English. They are those of ",
                    files.first, ". Put the English ones back"));
        }
    }

    static std::string LanguageOf(const Texts& texts) {
        const std::string file = texts.begin()->second.file;
        return fs::path(file).parent_path().filename().string();
    }
    void Mention(const Entry& entry, const Text& key, const std::string& difference) {
        mentions.push_back(Concat(entry.file, ": ", key, ": ", difference));
    }

    // If only this language lacks a text, somebody has probably deleted it.
    void MentionMissingTexts() {
        constexpr size_t fewLanguages = 3;
        auto isComplete = [this](const Texts& texts) { return 2 * texts.Count() > _english.Count(); };
        std::vector<const Texts*> complete;
        for (auto& texts : Others()) {
            if (isComplete(texts)) complete.push_back(&texts);
        }
        if (!isComplete(_texts) || complete.size() < fewLanguages) return;
        std::map<std::string, std::vector<Text>> missing;  // by the file
        for (auto& [key, english] : _english) {
            const bool isOnlyMissingHere = !_texts.Contains(key) &&
                std::ranges::all_of(complete, [&](auto* texts) { return texts->Contains(key); });
            if (isOnlyMissingHere) missing[fs::path(english.file).filename().string()].push_back(key);
        }
        for (auto& [file, keys] : missing) {
            const std::string others = keys.size() > 1 ? Concat(" and ", keys.size() - 1, " others") : "";
            mentions.push_back(Concat(_folder.string(), "/", file, ": it has no text called ", keys[0],
                others, ", so players see the English one, ", ToJson(_english.At(keys[0]).text)));
        }
    }

    // Finds single texts in the language of another folder.
    void MentionOtherLanguages() {
        constexpr size_t fewWords = 5;  // shorter texts can be the same in two languages
        constexpr double mostOwnWords = 0.5, leastForeignWords = 0.8;
        if (_texts.Count() == 0 || LanguageOf(_texts).starts_with("en")) return;
        const Vocabulary own(_texts);
        std::vector<std::pair<std::string, Vocabulary>> foreign;
        for (auto& [key, entry] : _texts) {
            const auto words = Vocabulary::WordsOf(entry.text);
            const bool isUnusual =
                words.size() >= fewWords && own.ShareOfKnown(words, /*isOwn=*/true) <= mostOwnWords;
            if (!isUnusual) continue;
            if (foreign.empty()) {
                foreign.emplace_back("en_us", _english);
                for (auto& texts : Others()) {
                    if (texts.Count() > 0) foreign.emplace_back(LanguageOf(texts), texts);
                }
            }
            for (auto& [language, vocabulary] : foreign) {
                const bool isVariant = language.substr(0, 2) == LanguageOf(_texts).substr(0, 2);
                if (isVariant || vocabulary.ShareOfKnown(words, /*isOwn=*/false) < leastForeignWords)
                    continue;
                Mention(entry, key, Concat("its words are those of ", language));
                break;
            }
        }
        if (!_faults.empty()) return;  // a whole file may be in the wrong language
        const Vocabulary englishWords(_english);
        for (auto& [key, english] : _english) {
            const auto words = Vocabulary::WordsOf(english.text);
            const bool isUnusual =
                words.size() >= fewWords && englishWords.ShareOfKnown(words, /*isOwn=*/true) <= mostOwnWords;
            if (!isUnusual) continue;
            const Entry* translated = _texts.Find(key);
            const bool isSame = translated && translated->text == english.text;
            if (own.ShareOfKnown(words, isSame) >= leastForeignWords) {
                Mention(english, key, Concat("its words are those of ", LanguageOf(_texts)));
            }
        }
    }

    // Finds notes that somebody has left in place of a text or in it.
    void MentionNotes() {
        if (_texts.Count() == 0) return;
        static const std::regex note(R"(\b(TODO|FIXME|TBD|XXX)\b)");
        const std::string language = LanguageOf(_texts).substr(0, 2);
        const bool hasWordTodo = language == "es" || language == "pt";
        for (auto& [key, entry] : _texts) {
            std::cmatch found;
            const std::string_view text = entry.text;
            if (!std::regex_search(text.data(), text.data() + text.size(), found, note)) continue;
            if (hasWordTodo && found.str() == "TODO") continue;
            Mention(entry, key, Concat("players would see the note ", found.str()));
        }
    }

    // Finds labels that are far longer than in all other languages. They don't fit on their buttons.
    void MentionLongLabels() {
        constexpr size_t longestLabel = 16;
        for (auto& [key, entry] : _texts) {
            const Entry* english = _english.Find(key);
            if (!english || entry.text.Size() <= longestLabel) continue;
            size_t longest = english->text.Size();
            for (auto& texts : Others()) {
                if (const Entry* other = texts.Find(key)) longest = std::max(longest, other->text.Size());
            }
            if (longest > longestLabel || entry.text.Size() < 2 * longest + 8) continue;
            Mention(entry, key,
                Concat("it is much longer than in the other languages, such as \"", english->text,
                    "\", and may not fit"));
        }
    }

    // The game fills formats of dates such as "dddd, MMMM d". Other letters would be shown as they are.
    void CheckDateFormat(const Text& key, const Entry& entry, const Entry& english) {
        static constexpr std::string_view codes = "dMyHhmst", separators = " :/.,-";
        const std::string_view format = english.text.View();
        const bool isFormat = (format.find("MM") != format.npos || format.find("HH") != format.npos) &&
            format.find_first_not_of(Concat(codes, separators)) == format.npos;
        if (!isFormat) return;
        bool isQuoted = false;
        for (char c : entry.text.View()) {
            if (c == '\'') isQuoted = !isQuoted;
            const bool isCode = codes.find(c) != codes.npos;
            if (isQuoted || isCode || !std::isalpha(uint8_t(c))) continue;
            return Add(entry, key,
                Concat("in dates, ", std::string(1, c),
                    " has no meaning. Write d, M, y, H, m and s in all languages, as in ", format,
                    ", and other letters between '"));
        }
    }

    const Texts& _english;
    const fs::path _englishFolder;
    const Texts& _texts;
    const fs::path _folder;
    std::vector<Texts> _others;
    std::optional<std::map<Text, Text>> _renamedKeys;
    std::vector<std::string> _faults;
};

// A button without a text can't be understood, and a translator may have left out this line.
static std::string FindEmptiness(const Entry& entry) {
    return entry.text.Empty() ? "it is empty. If nothing should be shown, write \" \"" : "";
}

// Finds names of texts that stand in the place of the text.
static std::string FindNameAsText(const Text& key, const Entry& entry) {
    const bool isName = entry.text == key && key.View().find('_') != std::string_view::npos;
    return isName ? "players would see this name. Write the text behind the colon" : "";
}

// Finds the faults that a text has in itself.
static std::vector<std::string> FindFaults(const Texts& texts) {
    std::vector<std::string> faults;
    for (auto& [key, entry] : texts) {
        for (auto& fault : {FindEmptiness(entry), FindNameAsText(key, entry),
                 FindBraceFault(entry.text.Str()), FindTagFault(entry.text), FindForeignNotation(entry.text),
                 FindFormatFault(entry.text), FindBrokenLetters(entry.text)}) {
            if (!fault.empty()) faults.push_back(Concat(entry.file, ": ", key, ": ", fault));
        }
    }
    return faults;
}

// ---- The table ----

// Replaces apostrophes within words by curly ones, and the spaces at French punctuation marks by non-breaking
// ones.
static std::string Typeset(std::string_view text, bool isFrench) {
    constexpr std::string_view noBreak = "\u00A0";
    auto isLetter = [](char c) { return std::isalpha(uint8_t(c)) || uint8_t(c) >= 0x80; };
    // Placeholders count as letters.
    auto endsWord = [&](char c) { return isLetter(c) || c == '}'; };
    auto beginsWord = [&](char c) { return isLetter(c) || c == '{'; };
    std::string set;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view rest = text.substr(i + 1);
        const bool isInside = i > 0 && !rest.empty();
        if (text[i] == '\'' && isInside && endsWord(text[i - 1]) && beginsWord(rest[0])) {
            set += "’";
        } else if (isFrench && text[i] == ' ' && isInside &&
            (std::string_view("!?:;%").find(rest[0]) != std::string_view::npos || rest.starts_with("»") ||
                set.ends_with("«"))) {
            set += noBreak;
        } else {
            set += text[i];
        }
    }
    return set;
}

// Prints the mentions, except those that it has printed before. `known` is the file in which it keeps them.
static void PrintNew(const std::vector<std::string>& mentions, const fs::path& known) {
    const Bytes read = ReadFile(known).value_or(Bytes());
    const auto old = SplitLines(AsChars(read));
    for (auto& mention : mentions) {
        if (std::ranges::count(old, mention)) continue;
        std::cerr << WithLine(mention, ".") << ". If this isn't meant, correct it\n";
    }
    WriteFile(known, Join(mentions, "\n"));
}

// The game only looks for texts in folders that are called like its languages, such as "de_de".
static void CheckLanguage(const std::string& folder) {
    std::vector<Text> languages;
    for (auto locale : Lexaro::LocalesInUse()) {
        languages.push_back(Replace(Lexaro::ToIsoString(locale), "-", "_"));
    }
    const Text language = fs::path(folder).filename().string();
    if (std::ranges::count(languages, language)) return;
    throw FormatError(
        Concat(folder, ": the game has no language with this name. Possible are ", Join(languages, " ")));
}

int main(int count, char** arguments) try {
    if (count < 3) throw InvalidArgument("Usage: texts OUT FOLDER...");
    const Texts english = Read(arguments[2]);
    OrderedMap<Text, Text> table;
    for (auto& [key, entry] : english) table.Set(key, entry.text);
    std::vector<std::string> faults = FindFaults(english);

    for (const char* folder : std::span(arguments + 3, size_t(count) - 3)) {
        CheckLanguage(folder);
        const std::string language = fs::path(folder).filename();
        const bool isEnglish = language.starts_with("en");
        const Texts texts = Read(folder);
        // A text with a fault of its own also differs from the others.
        if (faults.empty()) faults = FindFaults(texts);
        if (faults.empty()) {
            Comparison comparison(english, arguments[2], texts, folder);
            faults = comparison.FindFaults();
            PrintNew(comparison.mentions, fs::path(arguments[1]).parent_path() += ".mentions");
        }
        for (auto& [key, entry] : texts) {
            table.Set(key, isEnglish ? entry.text : Text(Typeset(entry.text, language.starts_with("fr"))));
        }
    }
    for (auto& fault : faults) std::cerr << WithLine(fault, ".") << "\n";
    if (!faults.empty()) return 1;
    if (!WriteFile(arguments[1], ToJson(table, true))) throw IoError(Concat("Can't write ", arguments[1]));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
