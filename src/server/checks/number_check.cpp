#include "server/checks/number_check.h"

#include "base/date_time.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "server/economy/inventory.h"

namespace Lexaro::Server {

namespace {

using Names = std::set<std::string_view>;

// Two members whose names differ only in these words are the ends of a range.
constexpr std::pair<std::string_view, std::string_view> RangeWords[] = {
    {"Min", "Max"}, {"min", "max"}, {"Least", "Most"}};

const Names SharesOf1 = {"Declines", "Invites", "JackpotShare", "PremiumOccurrence"};
// Members whose names end in "Percent" are such shares, too.
const Names SharesOf100 = {"Chance", "samplingPercentage"};

// In a list, these numbers ascend: each is a step that players reach after the one before.
const Names Steps = {"Milestone", "RankThreshold", "RequiredPieces", "RewardLevel", "ScoreRangeMin", "Stars"};

// Pairs of numbers: the shortest and the longest time.
const Names TimeRanges = {"Answer", "BeforeAnswer", "BeforeInvitation", "BetweenTiles", "LiveTurn", "Turn",
    "opponents-seconds-a-word"};

std::optional<double> NumberIn(const Value& value) {
    const bool isNumber = value.Is<int64_t>() || value.Is<uint64_t>() || value.Is<double>();
    return isNumber ? std::optional(value.To<double>()) : std::nullopt;
}

// Dates are written as dates, or as the number of seconds since 1970.
std::optional<DateTime> DateIn(const Value& value) {
    if (!value.Is<Text>()) return std::nullopt;
    const Text& text = value.As<Text>();
    if (const auto seconds = ParseNumber<int64_t>(text)) return DateTime::FromUnixSeconds(double(*seconds));
    return DateTime::Parse(text);
}

std::string PlaceOf(const std::string& object, const Text& member) {
    return Concat(object, object.empty() ? "" : ".", member);
}

// Returns the value of the member whose name has `to` in place of `from`, and this name.
std::pair<Text, Value> Counterpart(
    const Value& object, const Text& member, std::string_view from, std::string_view to) {
    const size_t at = member.View().find(from);
    if (at == std::string_view::npos) return {};
    const Text name = Concat(member.View().substr(0, at), to, member.View().substr(at + from.size()));
    return {name, object[name]};
}

void CheckRange(
    const Value& object, const Text& member, double least, const std::string& place, ReportFault& report) {
    for (auto& [low, high] : RangeWords) {
        const auto [name, value] = Counterpart(object, member, low, high);
        const auto most = NumberIn(value);
        // A negative end means that there is no limit.
        if (!most || *most < 0 || least <= *most) continue;
        report(place, Concat(member, " (", least, ") can't be more than ", name, " (", *most, ")"));
    }
}

void CheckPeriod(const Value& object, const Text& member, const std::string& place, ReportFault& report) {
    const auto [name, value] = Counterpart(object, member, "Start", "End");
    const auto start = DateIn(object[member]), end = DateIn(value);
    if (!start || !end || *start < *end) return;
    const char* advice = *start == *end ? ". If it lasts for a day, the next day is its end" : "";
    report(place,
        Concat(member, " (", object[member].ToText(), ") must be before ", name, " (", value.ToText(), ")",
            advice));
}

void CheckQuantity(const Text& commodity, double quantity, const std::string& place, ReportFault& report) {
    const bool hasContents =
        commodity.View().starts_with("PrizeBox.") || commodity.View().starts_with("CardPack.");
    if (quantity < 0) report(place, "it can't be less than 0");
    if (hasContents && quantity > Inventory::MaxPacksAtOnce) {
        report(place, Concat("players can't get more than ", Inventory::MaxPacksAtOnce, " of them at once"));
    }
}

void CheckTimeRange(const Value::List& times, const std::string& place, ReportFault& report) {
    const bool isRange = times.size() == 2 && NumberIn(times[0]) <= NumberIn(times[1]);
    if (!isRange) report(place, "it needs two numbers, first the shortest time and then the longest");
}

void CheckSteps(const Text& name, const Value::List& steps, const std::string& place, ReportFault& report) {
    for (size_t i = 1; i < steps.size(); ++i) {
        const auto previous = NumberIn(steps[i - 1]), step = NumberIn(steps[i]);
        if (!previous || !step) continue;
        const auto stepPlace = Concat(place, '[', i, ']');
        if (*step <= *previous) {
            report(
                stepPlace, Concat(name, " (", *step, ") must be more than the one before (", *previous, ")"));
        }
        // Only the last step can have a digit too many. After any other, the next one would be too low.
        const bool isLast = i > 1 && i + 1 == steps.size();
        if (name == "Stars" && isLast && *step >= 10 * *previous) {
            report(stepPlace,
                Concat(name, " (", *step, ") is more than ten times the one before (", *previous,
                    "). Does it have a digit too many?"));
        }
    }
}

}

void CheckNumbers(const Value& object, bool holdsQuantities, const std::string& place, ReportFault& report) {
    for (auto& [member, value] : object.As<Value::Map>()) {
        CheckPeriod(object, member, place, report);
        const auto number = NumberIn(value);
        if (!number) continue;
        CheckRange(object, member, *number, place, report);
        const auto memberPlace = PlaceOf(place, member);
        const auto name = member.View();
        if (holdsQuantities) CheckQuantity(member, *number, memberPlace, report);
        if (name.ends_with("Quantity") || name == "Amount") {
            CheckQuantity(object["CommodityKey"].ToText(), *number, memberPlace, report);
        }
        if (name.ends_with("Weight") && *number < 0) report(memberPlace, "it can't be less than 0");
        if (SharesOf1.contains(name) && (*number < 0 || *number > 1)) {
            report(memberPlace, "it must be from 0 to 1. For 50 %, write 0.5");
        }
        const bool isPercentage = SharesOf100.contains(name) || name.ends_with("Percent");
        if (isPercentage && (*number < 0 || *number > 100)) report(memberPlace, "it must be from 0 to 100");
    }
}

void CheckOrder(const Value& list, const std::string& place, const std::string& member, ReportFault& report) {
    auto& elements = list.As<Value::List>();
    if (elements.empty()) return;
    if (NumberIn(elements[0]) && TimeRanges.contains(member)) CheckTimeRange(elements, place, report);
    if (NumberIn(elements[0]) && Steps.contains(member)) CheckSteps(member, elements, place, report);
    if (!elements[0].Is<Value::Map>()) return;

    // A rank can be a place or a percentage, and these can't be compared.
    const bool hasMixedRanks = std::ranges::any_of(elements, [&](auto& element) {
        return element["RankType"] != elements[0]["RankType"] ||
            element["RankMethod"] != elements[0]["RankMethod"];
    });
    if (hasMixedRanks) return;
    // Players get the first praise whose range contains their score. So ranges mustn't overlap.
    for (size_t i = 1; i < elements.size(); ++i) {
        const auto previousEnd = NumberIn(elements[i - 1]["ScoreRangeMax"]);
        const auto start = NumberIn(elements[i]["ScoreRangeMin"]);
        if (!previousEnd || !start || *previousEnd < *start) continue;
        report(Concat(place, '[', i - 1, "].ScoreRangeMax"),
            Concat(*previousEnd, " is in the next range, which begins with ", *start));
    }
    for (auto name : Steps) {
        Value::List steps;
        for (auto& element : elements) steps.push_back(element[name]);
        CheckSteps(name, steps, place, report);
    }
}

}
