#include "server/checks/unlikely_edits.h"

#include "base/json.h"
#include "base/strings.h"

namespace Lexaro::Server {

namespace {

// These members tell the entries of a list apart.
constexpr const char* EntryNames[] = {"Id", "Key", "Name", "ChallengeId", "FeatureId", "UserId"};

bool IsNumber(const Value& value) {
    return value.Is<int64_t>() || value.Is<double>();
}

class Comparison {
public:
    explicit Comparison(double leastFactor) : _leastFactor(leastFactor) {}

    void Compare(const Value& before, const Value& now, const std::string& place) {
        if (IsNumber(before) && IsNumber(now)) {
            CompareNumbers(before.To<double>(), now.To<double>(), place);
        } else if (before.Is<Value::Map>() && now.Is<Value::Map>()) {
            for (auto& [name, value] : now.As<Value::Map>()) {
                // These numbers aren't quantities.
                const bool isName = std::ranges::any_of(std::array{"Id", "Version", "DeepLink"},
                    [&](const char* ending) { return name.View().ends_with(ending); });
                if (!isName) Compare(before[name], value, Concat(place, place.empty() ? "" : ".", name));
            }
        } else if (before.Is<Value::List>() && now.Is<Value::List>()) {
            CompareLists(before.As<Value::List>(), now.As<Value::List>(), place);
        }
    }

    std::vector<std::string> messages;

private:
    void CompareNumbers(double before, double now, const std::string& place) {
        if (before <= 0 || now <= 0) return;
        const double factor = std::max(before, now) / std::min(before, now);
        if (factor < _leastFactor) return;
        messages.push_back(Concat(place, ": this was ", before, " and is now ", now));
    }

    // Entries are compared with the one of the same name. Without names, their positions count, unless some
    // were added or removed.
    void CompareLists(const Value::List& before, const Value::List& now, const std::string& place) {
        for (size_t i = 0; i < now.size(); ++i) {
            const Text name = NameOf(now[i]);
            const std::string entryPlace = Concat(place, '[', i, ']');
            const bool isInPlace = i < before.size() && NameOf(before[i]) == name;
            if (isInPlace && (!name.Empty() || before.size() == now.size())) {
                Compare(before[i], now[i], entryPlace);
            } else if (!name.Empty()) {
                const auto old = std::ranges::find(before, name, NameOf);
                if (old != before.end()) Compare(*old, now[i], entryPlace);
            }
        }
    }
    static Text NameOf(const Value& entry) {
        // The number of a quest is in its member Challenge.
        for (auto* object : {&entry, &entry["Challenge"]}) {
            for (const char* member : EntryNames) {
                const Text name = (*object)[member].ToText();
                if (!name.Empty()) return name;
            }
        }
        return "";
    }

    const double _leastFactor;
};

}

std::vector<std::string> FindUnlikelyEdits(const Value& before, const Value& now, double leastFactor) {
    Comparison comparison(leastFactor);
    comparison.Compare(before, now, "");
    return comparison.messages;
}

}
