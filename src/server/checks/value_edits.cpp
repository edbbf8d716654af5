#include "base/date_time.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "server/checks/edit_rules.h"

namespace Lexaro::Server {

namespace {

// ---- Numbers ----

// Also reads numbers in texts, such as "0.05". "04:00:00" is four hours.
std::optional<double> NumberOf(const Value& value) {
    if (IsNumber(value)) return value.To<double>();
    if (!value.Is<Text>()) return std::nullopt;
    const Text& text = value.As<Text>();
    if (const auto number = ParseNumber<double>(text)) return number;
    const auto time = text.View().find(':') == std::string_view::npos ? std::nullopt : TimeSpan::Parse(text);
    return time ? std::optional(time->TotalSeconds()) : std::nullopt;
}

// Whether a hurried hand has typed two neighbouring digits in the wrong order, such as 73 for 37.
bool HasExchangedDigits(std::string before, const std::string& now) {
    if (before.size() != now.size()) return false;
    const size_t first = size_t(std::ranges::mismatch(before, now).in1 - before.begin());
    if (first + 1 >= before.size()) return false;
    std::swap(before[first], before[first + 1]);
    return before == now && std::isdigit(uint8_t(now[first])) && std::isdigit(uint8_t(now[first + 1]));
}

void CheckNumber(const ChangedValue& change, EditedFile kind, UnlikelyEdits& edits) {
    const auto before = NumberOf(*change.before), now = NumberOf(*change.now);
    if (!before || !now || HasNames(change.member)) return;
    const bool isSwitched = change.member == "_activeState" && *before + *now == 1;  // 0 or 1
    if (isSwitched) {
        edits.Add(change.place, "this is now shown when it was hidden before, and hidden when it was shown");
        return;
    }

    // A slip of the keyboard makes a number ten times as large, and a wrong unit at least 24 times. Positions on
    // a screen and in an animation often change as much on purpose.
    const bool isPosition =
        kind == EditedFile::ARCHIVES && (change.owner.ends_with("rect") || IsInAnimation(change.place));
    const double leastFactor = isPosition ? 50 : 8;
    const bool isOtherSize =
        *before > 0 && *now > 0 && std::max(*before, *now) >= leastFactor * std::min(*before, *now);
    const Text textBefore = change.before->ToText(), textNow = change.now->ToText();
    const bool hasOtherSign = *before != 0 && *before == -*now && !isPosition;
    const bool isSlip = isOtherSize || hasOtherSign || HasExchangedDigits(textBefore.Str(), textNow.Str());
    if (isSlip) edits.Add(change.place, Concat("this was ", textBefore, " and is now ", textNow));
}

// ---- Names ----

// Finds names by which saved data refer to a row.
void CheckId(const ChangedValue& change, EditedFile kind, UnlikelyEdits& edits) {
    constexpr std::array<std::string_view, 4> ids = {"Id", "ChallengeId", "FeatureId", "UserId"};
    const bool isId = std::ranges::count(ids, change.member.View()) > 0;
    if (!isId || kind != EditedFile::OTHER) return;
    edits.Add(change.place,
        Concat("this was ", change.before->ToText(), " and is now ", change.now->ToText(),
            ". What is saved for players has the old name. For a new entry, that is right"));
}

// ---- Colours ----

struct Tone {
    float light, opacity;  // from 0 to 1
};

// Returns the tone of a colour like "#3a281b" or "#3a281bff".
std::optional<Tone> ToneOf(const Value& value) {
    const std::string color = value.Is<Text>() ? value.As<Text>().Str() : "";
    const bool isColor = color.starts_with('#') && (color.size() == 7 || color.size() == 9) &&
        std::ranges::all_of(color.substr(1), [](char c) { return std::isxdigit(uint8_t(c)); });
    if (!isColor) return std::nullopt;
    auto channel = [&](size_t start) { return float(std::stoi(color.substr(start, 2), nullptr, 16)) / 255; };
    // The eye sees green best.
    const float light = 0.3f * channel(1) + 0.59f * channel(3) + 0.11f * channel(5);
    return Tone{light, color.size() == 9 ? channel(7) : 1};
}

void CheckColor(const ChangedValue& change, UnlikelyEdits& edits) {
    constexpr float dark = 0.4f, bright = 0.6f, faint = 0.2f, solid = 0.5f;
    const auto before = ToneOf(*change.before), now = ToneOf(*change.now);
    if (!before || !now) return;
    const std::string colorBefore = change.before->ToText().Str(), colorNow = change.now->ToText().Str();
    // Other programs write the opacity first, as in "#ff3a281b".
    const bool beginsWithOpacity =
        colorBefore.size() == 7 && colorNow.size() == 9 && colorNow.ends_with(colorBefore.substr(1));
    if (beginsWithOpacity) {
        edits.Add(change.place,
            Concat("the opacity belongs at the end, as in ", colorBefore, colorNow.substr(1, 2)));
    } else if (before->opacity <= faint && now->opacity >= solid) {
        edits.Add(change.place, "this was transparent, and now it hides what is behind it");
    } else if (before->opacity >= solid && now->opacity <= faint) {
        edits.Add(change.place,
            Concat("with ", change.now->ToText(),
                ", this is nearly transparent. The last two of eight digits are the opacity"));
    } else if (before->light <= dark && now->light >= bright) {
        edits.Add(change.place, "this colour was dark and is now light");
    } else if (before->light >= bright && now->light <= dark) {
        edits.Add(change.place, "this colour was light and is now dark");
    }
}

// ---- Texts ----

void CheckLength(const ChangedValue& change, EditedFile kind, UnlikelyEdits& edits) {
    if (!change.before->Is<Text>() || !change.now->Is<Text>()) return;
    const Text& before = change.before->As<Text>();
    const Text& now = change.now->As<Text>();
    const bool wasLong = before.Size() > 20, wasAbbreviation = before.Size() <= 3;
    if (before.Empty()) return;
    if (now.Empty()) {
        edits.Add(change.place, "this is now empty");
    } else if (wasLong && now.Size() * 6 < before.Size()) {
        edits.Add(change.place, Concat("only \"", now, "\" is left of this text"));
    } else if (kind == EditedFile::TEXTS && wasAbbreviation && now.Size() >= 8) {
        edits.Add(change.place, Concat("\"", now, "\" may not fit in the place of \"", before, "\""));
    }
}

// Returns the numbers of the placeholders before each word, such as 2 for "points" in "{2} points".
std::map<std::string, std::set<std::string>> PlaceholdersByWord(const Text& text) {
    std::map<std::string, std::set<std::string>> placeholders;
    std::string before;
    for (auto& part : Split(text, " ", /*skipEmpty=*/true)) {
        std::string word = part.Str();
        // The last one counts in "{0}/{1}". A format may follow its number, as in "{0:N0}".
        const size_t start = word.rfind('{');
        if (start != word.npos && word.find('}', start) != word.npos) {
            before = word.substr(start + 1, word.find_first_of(":}", start) - start - 1);
            continue;
        }
        std::erase_if(
            word, [](char c) { return std::string_view("!?.,:;\"").find(c) != std::string_view::npos; });
        if (!before.empty()) placeholders[word].insert(before);
        before = "";
    }
    return placeholders;
}

// Finds reworded texts whose placeholders were numbered anew. Each number has its own value.
void CheckPlaceholders(const ChangedValue& change, EditedFile kind, UnlikelyEdits& edits) {
    constexpr size_t fewestLetters = 4;  // shorter words, such as "of", can stand at any value
    if (kind != EditedFile::TEXTS || !change.before->Is<Text>() || !change.now->Is<Text>()) return;
    const auto before = PlaceholdersByWord(change.before->As<Text>());
    for (auto& [word, numbers] : PlaceholdersByWord(change.now->As<Text>())) {
        const auto old = before.find(word);
        if (word.size() < fewestLetters || old == before.end()) continue;
        const bool isSame =
            std::ranges::any_of(numbers, [&](auto& number) { return old->second.contains(number); });
        if (isSame) continue;
        edits.Add(change.place,
            Concat("\"", word, "\" stood behind {", *old->second.begin(), "} and now stands behind {",
                *numbers.begin(), "}. Each number has its own value, also in another order"));
        return;
    }
}

// How often each text is used. Texts with different meanings, such as links and pictures, are counted separately.
class Uses {
public:
    Uses(const Value& file, EditedFile kind) : _kind(kind) { Add(file, nullptr, ""); }

    struct Use {
        size_t count = 0;
        std::string place;  // the first one
    };
    Use Of(const Text& text, const Text& member) const {
        const auto found = _uses.find({MeaningOf(member), text});
        return found == _uses.end() ? Use() : found->second;
    }

private:
    // In content/texts, all members are texts that players read.
    Text MeaningOf(const Text& member) const { return _kind == EditedFile::TEXTS ? nullptr : member; }

    void Add(const Value& value, const Text& member, const std::string& place) {
        if (value.Is<Value::Map>()) {
            for (auto& [name, inner] : value.As<Value::Map>()) Add(inner, name, PlaceOfMember(place, name));
        } else if (value.Is<Value::List>()) {
            auto& list = value.As<Value::List>();
            for (size_t i = 0; i < list.size(); ++i) Add(list[i], member, PlaceOfRow(place, list, i));
        } else if (value.Is<Text>()) {
            Use& use = _uses[{MeaningOf(member), value.As<Text>()}];
            if (use.count++ == 0) use.place = place;
        }
    }

    const EditedFile _kind;
    std::map<std::pair<Text, Text>, Use> _uses;
};

// Finds texts, links and pictures that were replaced by those of another entry.
void FindRepetitions(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    std::optional<Uses> before, now;
    for (auto& change : changes.values) {
        const bool isText = change.before->Is<Text>() && change.now->Is<Text>();
        // The rows of a board are texts in a list, and may repeat.
        const bool isInList = kind == EditedFile::OTHER && change.place.ends_with(']');
        if (!isText || isInList || change.now->As<Text>().Empty() || MayRepeat(change.member)) continue;
        if (!before) {
            before.emplace(*changes.before, kind);
            now.emplace(*changes.now, kind);
        }
        const Text& text = change.now->As<Text>();
        const auto model = before->Of(text, change.member);
        // Several entries may have the same option, such as an UpdateRule.
        const bool isOption = model.count > 1;
        const bool isOldTextGone = now->Of(change.before->As<Text>(), change.member).count == 0;
        const bool isOnlyCopy = now->Of(text, change.member).count == model.count + 1;
        if (model.count == 0 || isOption || !isOldTextGone || !isOnlyCopy) continue;
        edits.Add(change.place,
            Concat("this is now \"", text, "\", like ", model.place, ", and nothing is \"",
                change.before->ToText(), "\" any more"));
    }
}

// Finds two values that have changed places.
void FindExchanges(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    std::multimap<std::pair<Text, Text>, const ChangedValue*> earlier;
    for (auto& change : changes.values) {
        const bool areTexts = change.before->Is<Text>() && change.now->Is<Text>();
        const bool areNumbers = IsNumber(*change.before) && IsNumber(*change.now);
        if (!areTexts && !areNumbers) continue;
        const Text before = change.before->ToText(), now = change.now->ToText();
        if (before.Empty() || now.Empty()) continue;
        const auto [first, last] = earlier.equal_range({now, before});
        for (auto found = first; found != last; ++found) {
            const ChangedValue& other = *found->second;
            // The same number can be anywhere by chance, and the positions on a screen are often exchanged.
            const bool isSameMember = other.member == change.member;
            const bool isInSameObject = other.owner == change.owner && !change.owner.ends_with("rect");
            const bool belongTogether = isSameMember ? kind != EditedFile::ARCHIVES : isInSameObject;
            if (areNumbers && !belongTogether) continue;
            edits.Add(other.place, Concat("this has changed places with ", change.place));
            edits.LeaveOut(change.place);
        }
        earlier.insert({{before, now}, &change});
    }
}

}

void FindUnlikelyValues(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    FindExchanges(changes, kind, edits);
    for (auto& change : changes.values) {
        CheckNumber(change, kind, edits);
        CheckId(change, kind, edits);
        CheckColor(change, edits);
        CheckLength(change, kind, edits);
        CheckPlaceholders(change, kind, edits);
    }
    FindRepetitions(changes, kind, edits);
}

}
