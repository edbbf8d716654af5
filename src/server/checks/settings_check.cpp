/*
 * Checks the settings for unknown names, for numbers that are too small and for gaps that would
 * leave players stuck. FindSettingFaults builds a SettingChecker for a single run. Run first goes
 * through the keys and the lists of events, then calls the checks that deal with particular
 * settings. These pass over a setting that is missing, and they collect their faults in one shared
 * ContentFaults instead of stopping at the first. Some compare the settings with other content,
 * such as charms, opponents and the texts and triggers that the client knows.
 */
#include "server/checks/settings_check.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "metagame/api/enums/feature_locks.h"
#include "modes/api/enums/events_lobby.h"
#include "modes/api/records/settings.h"
#include "server/checks/content_check.h"
#include "server/core/content.h"
#include "server/core/content_faults.h"
#include "server/games/opponents.h"
#include "server/checks/live_ops_check.h"

namespace Lexaro::Server {

namespace {

// Settings of which there are several, such as "home-lobby-footer-buttons", and the names that can stand between
// the beginning and the end of the key.
const struct {
    // A key belongs to a family if it has this start and this end, whatever is between them. So
    // home-lobby-foter-buttons belongs to the first family and is reported, because foter isn't
    // among its names.
    std::string_view start, end;
    std::vector<Text> names;
} SettingFamilies[] = {
    // ButtonRows in app/lobby/home_lobby_service.cpp
    {"home-lobby-", "-buttons",
        {"footer", "header", "reward-header", "redeeming-header", "new-games", "eott-footer"}},
    // EventControllerConfig::All in modes/events/containers.cpp, and the two lists of its containers
    {"events-lobby-", "-configuration",
        {"containers", "containers-v2", "game-modes", "special-events", "promoted-event",
            "recommended-events", "all-games"}},
    // GamePollingDelay in match/core/api/records/settings.h
    {"game-polling-delay-", "-v2", {"humans", "bots", "duels", "sync-self"}},
};

// With less than this, nobody can play.
constexpr struct {
    const char *setting, *member;  // without a member, the setting itself is the number
    // The least number that still passes: with 30, a setting of 30 is accepted and 29 is reported.
    int least;
    const char* unit;
} LeastNumbers[] = {
    {"blitz-player-seconds", "", 30, "seconds for a whole match"},
    {"standard-tournament-player-time-s", "", 30, "seconds for a whole match"},
    {"standard-tournament-max-players", "", 2, "players"},
};

// Takes the names from the enum itself, so that the checks accept a new value without a second
// list to maintain.
template <class E>
std::vector<Text> NamesOf() {
    std::vector<Text> names;
    for (E value : EnumValues<E>()) names.push_back(EnumName(value));
    return names;
}

// Keeps references to the settings, the client's names and the faults, so all three must outlive
// it. FindSettingFaults uses it as a temporary within one statement, which ensures this.
class SettingChecker {
public:
    SettingChecker(const Value& settings, const ClientNames& client, ContentFaults& faults)
        : _settings(settings), _client(client), _faults(faults) {}

    void Run() {
        for (auto& [key, value] : _settings.As<Value::Map>()) {
            CheckKey(key);
            // The test for a list keeps out maps whose keys begin in the same way, such as the
            // charm mapping, which CheckCharms handles.
            if (key.View().starts_with("events-lobby-") && value.Is<Value::List>()) CheckEvents(key, value);
        }
        for (auto& [setting, member, least, unit] : LeastNumbers) CheckLeast(setting, member, least, unit);
        CheckCharms();
        CheckFirstDays();
        CheckDifficulties();
        CheckButtons();
        CheckMatchCards();
    }

private:
    void CheckName(
        const std::string& place, const char* kind, const Text& name, const std::vector<Text>& names) {
        // Server:: is needed, because this member hides the function of the same name in the
        // namespace.
        Server::CheckName(place, kind, name, names, _faults);
    }
    void CheckNames(
        const std::string& place, const char* kind, const Value& list, const std::vector<Text>& names) {
        if (!list.Is<Value::List>()) return;
        for (int index = 0; auto& name : list.As<Value::List>()) {
            CheckName(Concat(place, '[', index++, ']'), kind, name.ToText(), names);
        }
        // Doubled names are a fault of the list as a whole, so their place has no index, unlike
        // that of an unknown name.
        for (auto& name : DoubledNames(list.As<Value::List>())) {
            _faults.Add(place, Concat(name, " is in this list twice"));
        }
    }

    void CheckKey(const Text& key) {
        static constexpr std::string_view alertSpot = "MultiAlertSpotConfig-";
        const std::string_view text = key.View();
        // The trigger is what follows the prefix: for MultiAlertSpotConfig-X, the client is asked
        // about X.
        if (text.starts_with(alertSpot) && !_client.isTrigger(text.substr(alertSpot.size()))) {
            _faults.Add(key.Str(), "nothing fires the trigger in its name (app/api/triggers.h)");
        }
        for (auto& [start, end, names] : SettingFamilies) {
            const bool belongs = text.starts_with(start) && text.ends_with(end);
            if (!belongs) continue;
            // Whole keys are compared instead of the part in the middle, because start and end can
            // overlap: home-lobby-buttons matches both with a single hyphen and has no middle to
            // cut out.
            std::vector<Text> keys;
            for (auto& name : names) keys.push_back(Concat(start, name, end));
            CheckName(key.Str(), "setting", key, keys);
        }
    }

    // Checks a list of events, or of the sections that contain them.
    void CheckEvents(const Text& key, const Value& list) {
        // This beginning covers both containers and containers-v2, which list sections. The other
        // lists contain events, so their names come from another enum.
        const bool hasSections = key.View().starts_with("events-lobby-containers");
        CheckNames(key.Str(), hasSections ? "section of the events" : "event", list,
            hasSections ? NamesOf<EventsLobbyContainerId>() : NamesOf<LobbyEventId>());
    }

    // Each event's tile shows the time that is left of a charm.
    void CheckCharms() {
        static constexpr const char* setting = "events-lobby-representative-charm-mapping";
        if (!_settings[setting].Is<Value::Map>()) return;
        std::vector<Text> groups;
        // Read after the test above, so settings without the mapping don't need this file. A group
        // may be in the list several times, which makes no difference for looking up names.
        const auto file = ParseJson(AsChars(*ReadFile(ContentFolder() / "server/charms.json")));
        for (auto& charm : file["CharmVariants"].As<Value::List>())
            groups.push_back(charm["Buff"]["Group"].ToText());
        // Events are the keys and groups the values. Both are checked, so one entry can give two
        // faults.
        for (auto& [event, group] : _settings[setting].As<Value::Map>()) {
            CheckName(setting, "event", event, NamesOf<LobbyEventId>());
            CheckName(setting, "Group in content/server/charms.json", group.ToText(), groups);
        }
    }

    // An unset value passes. With a member, the number is looked up inside the setting and the
    // fault is placed at setting.member, otherwise at the setting itself.
    void CheckLeast(const char* setting, const Text& member, int least, const char* unit) {
        const Value& value = member.Empty() ? _settings[setting] : _settings[setting][member];
        if (value.None() || value.To<double>() >= least) return;
        _faults.Add(Concat(setting, member.Empty() ? "" : ".", member),
            Concat(value.ToText(), " is too little. It is a number of ", unit));
    }

    void CheckFirstDays() {
        static constexpr const char* setting = "ftue-flow-config-abtest";
        const Value &variants = _settings[setting]["Configs"], &weights = _settings[setting]["Weights"];
        if (!variants.Is<Value::List>()) return;
        // Weights that are missing or aren't a list count as 0. So 3 Configs without Weights are
        // reported, but an empty list of Configs passes.
        const size_t weightCount = weights.Is<Value::List>() ? weights.As<Value::List>().size() : 0;
        if (weightCount != variants.As<Value::List>().size()) {
            _faults.Add(setting, "it needs as many Weights as Configs");
        }
    }

    // Players choose one of these for practice.
    void CheckDifficulties() {
        static constexpr const char* setting = "bot-ai-list";
        if (!_settings[setting].Is<Value::Map>()) return;
        std::set<Text> labels;
        for (auto& [difficulty, label] : _settings[setting].As<Value::Map>()) {
            // insert tells whether the label is new. If three strengths share a label, the second
            // and the third are reported.
            if (!labels.insert(label.ToText()).second) {
                _faults.Add(setting, Concat("two strengths are called ", label.ToText()));
            }
            // Opponents are matched by the key, which is the strength, and not by the label that
            // players see.
            const bool hasPartner = std::ranges::count(Opponents(), difficulty,
                                        [](auto& opponent) { return opponent->Strength; }) > 0;
            if (!hasPartner) {
                _faults.Add(setting,
                    Concat("no opponent in content/server/opponents.json has the Strength ", difficulty));
            }
            if (!_client.isText(label.ToText())) {
                _faults.Add(setting, Concat("content/texts/en_us has no text called ", label.ToText()));
            }
        }
    }

    void CheckButtons() {
        const Value& footer = _settings["home-lobby-footer-buttons"];
        // Searching the JSON text finds the route at any depth. The quotes keep a longer name that
        // contains HOME_LOBBY from counting.
        if (!footer.None() && ToJson(footer).find("\"HOME_LOBBY\"") == std::string::npos) {
            _faults.Add("home-lobby-footer-buttons",
                "players can't return to the home page without a button whose TopLevelRoute is HOME_LOBBY");
        }
        // Goes through all settings instead of the names in SettingFamilies, so that a row is
        // checked wherever it has HomeLobbyButtons.
        for (auto& [key, row] : _settings.As<Value::Map>()) {
            const Value& buttons = row["HomeLobbyButtons"];
            if (!buttons.Is<Value::List>()) continue;
            // Starts empty for each row, so two rows may have buttons for the same place.
            std::set<Text> places;
            for (int index = 0; auto& button : buttons.As<Value::List>()) {
                const std::string place = Concat(key, ".HomeLobbyButtons[", index++, ']');
                // The route and its data make up the place together, so two buttons with the same
                // route but different data aren't doubles.
                const Text opened =
                    Concat(button["TopLevelRoute"].ToText(), ' ', button["TopLevelRouteData"].ToText());
                const bool isNew = places.insert(opened).second;
                // Buttons without a route and data would all seem to open the same place. They get
                // the fault about the TopLevelRoute below instead.
                if (!isNew && !button["TopLevelRoute"].None())
                    _faults.Add(place, "another button here opens the same place");
                // A Prefab is enough as well, since it counts like a Text or an Image here.
                const bool isVisible = !button["Text"].ToText().Empty() ||
                    !button["Image"].ToText().Empty() || !button["Prefab"].ToText().Empty();
                if (!isVisible) _faults.Add(place, "a button needs a Text or an Image");
                const Text lock = button["FeatureLock"].ToText();
                if (!lock.Empty()) CheckName(place, "FeatureLock", lock, NamesOf<FeatureLocks>());
                if (button["TopLevelRoute"].None()) {
                    _faults.Add(place, "a button needs a TopLevelRoute, which is the place that it opens");
                }
            }
        }
    }

    // A match is on the card that belongs to its state. Without this card, players can't get to the match.
    void CheckMatchCards() {
        static constexpr const char* setting = "home-lobby-active-games-cards-config";
        if (_settings[setting].None()) return;
        const std::string sections = ToJson(_settings[setting]);
        auto isListed = [&](const std::string& card) {
            // With its quotes, a card matches just as a whole string, so a longer name that begins
            // with PVP_PLAY doesn't stand in for PVP_PLAY.
            return sections.find(Concat('"', card, '"')) != sections.npos;
        };
        // The type must be std::string. With const char*, the comparison below would compare
        // pointers, and kind + "ALL" wouldn't compile.
        for (const std::string kind : {"PVP_", "MULTIPLAYER_"}) {
            const bool isOff = kind == "MULTIPLAYER_" && !Settings::MultiplayerFeatureEnabledSegmented();
            // An ALL card replaces the cards for the single states. Without PVP_ALL, each state
            // needs its own: if just PVP_PLAY is listed, the other five are reported. Multiplayer
            // cards aren't needed while that feature is off.
            if (isOff || isListed(kind + "ALL")) continue;
            for (const char* state : {"PLAY", "WAITING", "NUDGE", "RESULTS", "CHALLENGE", "INVITED"}) {
                if (isListed(kind + state)) continue;
                _faults.Add(setting,
                    Concat("the card ", kind, state,
                        " is missing. Without it, players don't see some of their matches"));
            }
        }
    }

    const Value& _settings;
    const ClientNames& _client;
    ContentFaults& _faults;
};

}

void FindSettingFaults(const Value& settings, const ClientNames& client, ContentFaults& faults) {
    SettingChecker(settings, client, faults).Run();
}

}
