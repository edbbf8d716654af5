/*
 * Builds the dotted keys of statistics and takes them apart again. GetQualifiedStat appends the
 * type and then either a style or a mode, and the Extract functions and GetRootStat read these
 * segments from the end backwards. The rules on dates and on profile pages are built on top of
 * that, so a change to the order of segments has to be made on both sides.
 */
#include "social/api/records/stat_keys.h"

#include "base/unicode.h"
#include "rules/board/mode_rules.h"

namespace Lexaro::LexaroStats {

Text GetQualifiedStat(const Text& root, GameType type, GameStyle style, std::optional<GameMode> mode) {
    std::string key = root.Str();
    if (type != GameType::UNDEFINED) key += Concat('.', EnumName(type));
    if (style != GameStyle::ALL) key += Concat('.', EnumName(style));
    else if (mode) key += Concat('.', EnumName(*mode));
    return key;
}

Text GetQualifiedStat(const Text& root, GameLocale locale) {
    return locale == GameLocale::Unknown ? root : Text(Concat(root, '.', EnumName(locale)));
}

// The mode's own keys are added in any case, but the key without a mode only if the mode counts
// among all. "Wins" for LEXARO and EXPRESS gives "Wins.LEXARO.EXPRESS" and "Wins.EXPRESS", among
// others.
std::vector<Text> GetImpactedGroupings(const Text& root, GameType type, GameMode mode) {
    std::vector<Text> keys;
    if (ModeRules::CountsAmongAll(mode)) keys.push_back(GetQualifiedStat(root, type, GameStyle::ALL));
    for (GameType countedType : {type, GameType::UNDEFINED}) {
        keys.push_back(GetQualifiedStat(root, countedType, GameStyle::ALL, mode));
    }
    for (GameType countedType : {type, GameType::UNDEFINED}) {
        for (GameStyle style : EnumValues<GameStyle>()) {
            if (ModeRules::Styles(mode).Has(style)) keys.push_back(GetQualifiedStat(root, countedType, style));
        }
    }
    return keys;
}

// Removes the last segment of a key if it is the name of a member.
template <class E>
static std::optional<E> RemoveLastSegment(std::string_view& key) {
    const size_t dot = key.rfind('.');
    // A dot at the start doesn't count as a separator, so the key never becomes empty.
    if (dot == key.npos || dot == 0) return {};
    for (E member : EnumValues<E>()) {
        if (!EqualIgnoreCase(key.substr(dot + 1), EnumName(member))) continue;
        key = key.substr(0, dot);
        return member;
    }
    return {};
}

GameStyle ExtractGameStyle(const Text& qualified) {
    std::string_view key = qualified.View();
    return RemoveLastSegment<GameStyle>(key).value_or(GameStyle::ALL);
}

std::optional<GameMode> ExtractGameMode(const Text& qualified) {
    std::string_view key = qualified.View();
    return RemoveLastSegment<GameMode>(key);
}

GameType ExtractGameType(const Text& qualified) {
    std::string_view key = qualified.View();
    if (auto type = RemoveLastSegment<GameType>(key)) return *type;
    // The last segment may be a mode or style, so it is dropped unchecked: "Wins.LEXARO.EXPRESS"
    // becomes "Wins.LEXARO", which ends in the type.
    key = key.substr(0, key.rfind('.'));
    return RemoveLastSegment<GameType>(key).value_or(GameType::UNDEFINED);
}

Text GetRootStat(const Text& qualified) {
    std::string_view key = qualified.View();
    // A key has a mode or a style, not both, so the style is tried only if no mode was found. The
    // type comes before them and must be removed last.
    if (!RemoveLastSegment<GameMode>(key)) RemoveLastSegment<GameStyle>(key);
    RemoveLastSegment<GameType>(key);
    return key;
}

bool LastDatePlayed::IsKeyWhitelisted(const Text& key) {
    constexpr std::string_view roots[] = {"TurnBased.Start", "TurnBased.TurnsTaken", "TurnBased.Play",
        "Challenges.Completed", "Words.LargestScore", "Words.Longest", "HighScore", "Words.LastBingo"};
    return std::ranges::count(roots, GetRootStat(key).View()) > 0;
}

DateTime LastDatePlayed::GetDate(int dayValue) {
    // The upper limit keeps the addition below within the range of DateTime.
    const bool isValid = dayValue > 0 && dayValue < GetDayValue(DateTime::Max());
    return DateTime::Min() + TimeSpan::FromDays(isValid ? dayValue : 0);
}

// Merges all ordinary modes into one, so their pages have the same keys.
Page::Page(GameMode gameMode) : mode(ModeRules::IsOrdinary(gameMode) ? GameMode::MODERN : gameMode) {}

Text Page::CounterKey(const Text& root) const {
    return ModeRules::IsOrdinary(mode) ? GetQualifiedLexaroPvPStat(root)
                                       : GetQualifiedStat(root, GameType::LEXARO, GameStyle::ALL, mode);
}

Text Page::NamedKey(const char* before, const char* after) const {
    return Concat(before, ModeRules::StatName(mode), after);
}

}
