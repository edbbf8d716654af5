/*
 * Compares two versions of a file and collects messages about edits that look like slips.
 * FindUnlikelyEdits determines the changes once and hands them to three groups of rules, which
 * write into the same UnlikelyEdits. Their order matters: the first message about a place wins,
 * and later ones about the same place, or one around or inside it, are dropped.
 */
#include "server/checks/unlikely_edits.h"

#include "server/checks/edit_rules.h"

namespace Lexaro::Server {

void UnlikelyEdits::Add(const std::string& place, const std::string& message) {
    const bool isKnown =
        std::ranges::any_of(_places, [&](auto& known) { return HaveSamePlace(known, place); });
    if (isKnown) return;
    _places.push_back(place);
    _messages.push_back(Concat(place, ": ", message));
}

bool IsInAnimation(std::string_view place) {
    return place.starts_with("tracks");
}

bool HasNames(std::string_view member) {
    constexpr std::array endings = {"Id", "Ids", "ids", "Members", "Priority", "Version", "DeepLink"};
    return std::ranges::any_of(endings, [&](const char* ending) { return member.ends_with(ending); });
}

// "olor" without its first letter fits both Color and color.
bool MayRepeat(const Text& member) {
    // The endings of Color, Type and their like.
    constexpr std::array endings = {"olor", "Background", "ype", "template", "Operator"};
    return std::ranges::any_of(endings, [&](const char* ending) { return member.View().ends_with(ending); });
}

std::vector<std::string> FindUnlikelyEdits(const Value& before, const Value& now, EditedFile kind) {
    const FileChanges changes = FindChanges(before, now);
    UnlikelyEdits edits;
    FindUnlikelyValues(changes, kind, edits);
    FindUnlikelyRows(changes, kind, edits);
    FindUnlikelyRemovals(changes, kind, edits);
    return edits.Messages();
}

bool HaveSamePlace(std::string_view message, std::string_view other) {
    auto place = message.substr(0, message.find(": ")), inner = other.substr(0, other.find(": "));
    if (place.size() > inner.size()) std::swap(place, inner);
    const std::string_view rest = inner.substr(place.size());
    // Levels[3] contains Levels[3].Turns, as the rest begins with a dot. Level doesn't contain
    // Levels, whose rest is "s".
    return inner.starts_with(place) && (rest.empty() || rest[0] == '.' || rest[0] == '[');
}

std::vector<std::string> SumUp(const std::vector<std::string>& edits) {
    constexpr size_t most = 5;
    if (edits.size() <= most) return edits;
    return {Concat(edits[0], ". ", edits.size() - 1, " more edits of this file are as unusual")};
}

}
