/*
 * Checks objects from the JSON of the server content for references that lead nowhere and for
 * settings without effect, and adds a fault with the place for what it finds. CollectNames must
 * run first, because it fills the lists of segments, FeatureIds and statistics that names are
 * compared with. CheckObject then takes one object and picks the narrower checks by the members it
 * has. Links, assets and components are put to the functions of ClientNames instead. Nested
 * objects aren't walked here, so the caller has to pass each of them with its place.
 */
#include "server/checks/live_ops_check.h"

#include "app/lobby/api/enums/lobby.h"
#include "base/encoding.h"
#include "base/files.h"
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "server/checks/content_check.h"
#include "server/core/content.h"
#include "server/checks/eligibility_check.h"
#include "server/players/statistics.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// An empty name gets no exemption: it is looked up like the others. A caller for which a missing
// name is fine has to test that first, as CheckReference does.
void CheckName(const std::string& place, const std::string& kind, const Text& name,
    const std::vector<Text>& names, ContentFaults& faults) {
    if (std::ranges::count(names, name)) return;
    // The kind is compared as text, so callers must pass exactly "FeatureId" to get this message.
    // It returns here, so that the general message isn't added as well.
    if (kind == "FeatureId") {
        return faults.Add(place,
            Concat("no rule in content/server/features has the FeatureId ", name,
                ". Was it removed by mistake?"));
    }
    const bool isNumber = ParseNumber<int64_t>(name).has_value();  // similar numbers say nothing
    faults.Add(place, Concat("there is no ", kind, " called ", name, isNumber ? "" : HintFor(name, names)));
}

// A second call would replace the segments and statistics but append the FeatureIds again. Doubles
// don't matter to CheckName, which just asks whether the count is above 0.
void LiveOpsCheck::CollectNames() {
    auto read = [](const fs::path& file) { return ParseJson(AsChars(*ReadFile(file)), true); };
    const auto folder = ContentFolder() / "server";
    _segments = read(folder / "segments.json").As<Value::Map>().Keys();
    for (auto& file : fs::directory_iterator(folder / "features")) {
        // directory_iterator doesn't go into subfolders, so a rule in one of them would count as
        // unknown when something refers to it.
        if (file.path().extension() != ".json" || IsHiddenOrBackup(file)) continue;
        const Value rules = read(file);
        // Ids are kept as text because they are compared with pieces cut out of links and event
        // names.
        for (auto& rule : rules.As<Value::List>()) _featureIds.push_back(rule["FeatureId"].ToText());
    }
    _statistics = StatisticNames();
}

// ---- Dates ----

// The records of the client have these dates as texts, which it reads as numbers.
static void CheckSeconds(const Value& data, const std::string& place, ContentFaults& faults) {
    for (const char* member :
        {"EventStartDate", "EventEndDate", "TimerStartDate", "TimerEndDate", "EndDate"}) {
        const Text text = data[member].ToText();
        if (text.Empty() || ParseNumber<double>(text)) continue;
        const auto date = DateTime::Parse(text);
        // If the text can be parsed as a date, the message ends with the number to write, cut to
        // whole seconds by int64_t. Otherwise it just says what is expected.
        const std::string seconds = date ? Concat(": ", int64_t(date->UnixSeconds())) : "";
        faults.Add(Concat(place, '.', member),
            Concat("this date must be the number of seconds since 1970", seconds));
    }
}

// ---- Rules and their components ----

// Finds rules in content/server/features that never have an effect.
void LiveOpsCheck::CheckRule(const Value& rule, const std::string& place, ContentFaults& faults) {
    if (rule["ContentType"].None()) faults.Add(place, "it needs \"ContentType\": \"DATA\"");
    // Comparing the two None() results finds the case where exactly one is set. Both or neither
    // passes.
    if (rule["MaxImpressionsPerSession"].None() != rule["SessionMinutes"].None()) {
        faults.Add(place, "MaxImpressionsPerSession and SessionMinutes only have an effect together");
    }
    if (rule["Credits"].None()) return;
    const std::string components = ToJson(rule["ServerComponents"]);
    // This searches the JSON text, so a match counts at whatever depth it stands. The quotes
    // around SERVER_ACTION demand the whole string, while _POPUP has just the closing one and so
    // matches strings that end in it.
    const bool canGive = components.find("\"SERVER_ACTION\"") != components.npos ||
        components.find("_POPUP\"") != components.npos;
    if (!canGive || rule["GameTriggers"].None()) {
        faults.Add(place,
            "players only get its Credits with GameTriggers and a component of the type SERVER_ACTION or "
            "GAME_POPUP");
    }
}

void LiveOpsCheck::CheckArt(const Value& data, const std::string& place, ContentFaults& faults) const {
    // One of the names is enough, and the fault mentions the first. An AssetId of "Spring" gives
    // the archive dlc/events/spring.ab. If that has neither BG nor PopupBG, the message says that
    // content/archives/dlc/events/spring has no BG.
    auto check = [&](const Text& archive, std::initializer_list<const char*> names) {
        const bool hasOne =
            std::ranges::any_of(names, [&](auto* name) { return _client.isAsset(archive, name); });
        if (!hasOne)
            faults.Add(
                place, Concat("content/archives/", Replace(archive, ".ab", ""), " has no ", *names.begin()));
    };
    // The archive of a promotion is written with "dynamic" instead of "dlc".
    const Text promotion = data["AssetRepositoryPath"].ToText();
    if (!promotion.Empty()) check(Replace(promotion, "dynamic", "dlc"), {"DynamicEventAssetRepository"});
    const Text event = data["AssetId"].ToText();
    if (!event.Empty()) check(ToLower(Concat("dlc/events/", event, ".ab")), {"BG", "PopupBG"});
    // A popup names its archive itself, and that name is used as written, without the lower case
    // that events get.
    const Text popup = data["PopupAssetName"].ToText();
    if (!popup.Empty()) check(data["PopupAssetBundle"].ToText(), {popup.Str().c_str()});
}

void LiveOpsCheck::CheckComponent(
    const Value& component, const std::string& place, ContentFaults& faults) const {
    const Value& data = component["Data"];
    faults.Try(place, [&] { _client.checkComponent(component["Type"].ToText(), ToJson(data)); });
    CheckSeconds(data, place, faults);
    static constexpr int LongestDelay = 3600;
    // Delay is optional, so None() is tested before the conversion. 3600 still passes, 3601
    // doesn't.
    if (const Value& delay = data["Delay"]; !delay.None() && delay.To<double>() > LongestDelay) {
        faults.Add(place, Concat("a Delay of ", delay.ToText(), " is too long. It is in seconds"));
    }
    CheckArt(data, place, faults);
    if (!data["FooterIndexValue"].None()) CheckTab(data, place, faults);
}

// A banner points to a tab of the lobby. If the banner's link leads to a tab, this must be the same one.
void LiveOpsCheck::CheckTab(const Value& banner, const std::string& place, ContentFaults& faults) {
    const Text setting = ServerSettings().FindSetting("home-lobby-footer-buttons");
    // Without the setting, or without a list in it, there are no tabs to compare with, and the
    // banner passes.
    if (setting.Empty()) return;
    const Value row = ParseJson(setting);
    if (!row["HomeLobbyButtons"].Is<Value::List>()) return;
    const auto& tabs = row["HomeLobbyButtons"].As<Value::List>();
    // The projection makes find compare the TopLevelRoute of the tabs with the banner's link. If
    // two tabs have the same route, the first one counts.
    const auto linked = std::ranges::find(
        tabs, banner["CTADeeplinkPath"], [](auto& tab) -> auto& { return tab["TopLevelRoute"]; });
    const bool hasPart = !banner["CTADeeplinkParams"].None();
    if (linked == tabs.end() || hasPart) return;
    // The distance from the first tab is the index that the banner must have: a link to the third
    // tab needs FooterIndexValue 2.
    const auto index = linked - tabs.begin();
    if (banner["FooterIndexValue"].To<int>() == index) return;
    faults.Add(place + ".FooterIndexValue",
        Concat(
            "it points to another tab than its link. In home-lobby-footer-buttons (content/server/settings.json), ",
            banner["CTADeeplinkPath"].ToText(), " has the number ", index, ", because the first one is 0"));
}

// ---- Links ----

std::string HintForLink(const Text& link) {
    // A text with "://" is taken for a web address. An ABSOLUTE_URL/ that is already there is
    // removed, or the suggestion would have it twice.
    if (link.View().find("://") != std::string_view::npos) {
        const std::string address = Replace(link, "ABSOLUTE_URL/", "");
        return Concat(". For a web page, write ABSOLUTE_URL/", UrlEscape(address));
    }
    std::vector<Text> places;
    for (auto route : EnumValues<TopLevelRoute>()) places.push_back(EnumName(route));
    // Without a slash, find returns npos and substr keeps the whole link. With one, just the part
    // before it is compared, so a known place with a wrong part gets its own message instead of
    // similar names.
    const Text place = link.View().substr(0, link.View().find('/'));
    if (std::ranges::count(places, place)) return ". What follows the / must be one of its parts";
    return Concat(HintFor(place, places), " (src/app/lobby/api/enums/lobby.h has all places)");
}

// The second part of a link can be in a member of its own.
void LiveOpsCheck::CheckLinks(const Value& object, const std::string& place, ContentFaults& faults) const {
    // Pairs the member that names the place with the one that has the rest of the link, if there
    // is one. CheckLinks passes over members that aren't listed here.
    static constexpr struct {
        const char *link, *argument;
    } members[] = {{"ActionDeepLink", ""}, {"DeepLink", ""}, {"DeepLinkPath", ""},
        {"CTADeeplinkPath", "CTADeeplinkParams"}, {"CTA2DeeplinkPath", "CTA2DeeplinkParams"},
        {"CtaDeepLink", "CtaDeepLinkParams"}, {"TopLevelRoute", "TopLevelRouteData"}};
    static constexpr std::string_view toRule = "DYNAMIC_CONTENT_DEEPLINKID/";
    for (auto& [linkMember, argumentMember] : members) {
        Text link = object[linkMember].ToText();
        if (link.Empty()) continue;
        // Some files have the number of a place instead of its name.
        if (const auto number = ParseNumber<int>(link)) link = EnumName(TopLevelRoute(*number));
        Text argument = object[argumentMember].ToText();
        // The game takes the address of a web page as it is, but a link only if it is escaped.
        if (link == "ABSOLUTE_URL") argument = UrlEscape(argument.View());
        // From here on, both ways to write a link look the same: a CTADeeplinkPath of
        // DYNAMIC_CONTENT_DEEPLINKID with the CTADeeplinkParams 110 becomes
        // DYNAMIC_CONTENT_DEEPLINKID/110.
        if (!argument.Empty()) link = Concat(link, '/', argument);
        if (!_client.isLink(link)) {
            faults.Add(place, Concat("no place is called ", link, HintForLink(link)));
        } else if (link.View().starts_with(toRule)) {
            // The client accepts the form of the link, but whether the rule exists is decided
            // here: what follows the prefix, such as 110, must be a known FeatureId.
            CheckName(place, "FeatureId", link.View().substr(toRule.size()), _featureIds, faults);
        }
    }
}

// ---- Names ----

void LiveOpsCheck::CheckReference(
    const Text& member, const Text& name, const std::string& place, ContentFaults& faults) const {
    if (name.Empty()) return;
    if (member == "StatKey") {
        // Some parts of the game count statistics that aren't in the list. So a name is only a mistake if it
        // is similar to one in the list.
        const Text root = LexaroStats::GetRootStat(name);
        if (!HintFor(root, _statistics).empty()) CheckName(place, "statistic", root, _statistics, faults);
    }
    // Rules can ask how often the player has seen what another rule shows:
    // "dynamic_content_event.impression.110".
    if (member == "EventName" && name.View().starts_with("dynamic_content_event.")) {
        // The prefix itself ends in a dot, so rfind can't fail here. The example above gives
        // "110".
        const Text id = name.View().substr(name.View().rfind('.') + 1);
        CheckName(place, "FeatureId", id, _featureIds, faults);
    }
}

void LiveOpsCheck::CheckObject(
    const Value& object, const std::string& place, const std::string& member, ContentFaults& faults) const {
    // Looks at the direct members with text values. Their keys decide in CheckReference whether
    // the text is a name at all.
    for (auto& [key, value] : object.As<Value::Map>()) {
        if (value.Is<Text>()) CheckReference(key, value.As<Text>(), place, faults);
    }
    if (object["Type"].ToText() == "SEGMENT") {
        CheckName(
            place, "group in content/server/segments.json", object["StrValue"].ToText(), _segments, faults);
    }
    if (object["RelatedFeatureIds"].Is<Value::List>()) {
        for (auto& id : object["RelatedFeatureIds"].As<Value::List>()) {
            CheckName(place, "FeatureId", id.ToText(), _featureIds, faults);
        }
    }
    if (const Value& id = object["DynamicContentId"]; !id.None()) {
        CheckName(place, "FeatureId", id.ToText(), _featureIds, faults);
    }
    const bool isList = object["Operator"].ToText() == "IN";
    if (isList && object["StrValue"].ToText().View().find(';') != std::string_view::npos) {
        faults.Add(place, "the parts of its StrValue must be separated by commas");
    }
    const bool isRule = !object["Params"]["$type"].None();
    if (isRule) faults.Try(place, [&] { CheckEligibilityRule(object); });
    // Both members together mark a whole rule. An object with just a FeatureId isn't held to what
    // CheckRule demands.
    if (!object["FeatureId"].None() && !object["ServerComponents"].None()) CheckRule(object, place, faults);
    // A component is recognised by where it stands, not by its own members, so the caller must
    // pass "ServerComponents" for the entries of that list.
    if (member == "ServerComponents") CheckComponent(object, place, faults);
    CheckLinks(object, place, faults);
}

}
