// Checks the parts of content/server that live operations use, and that other files have, too: links, dates,
// rules that ask about the player, and the names of groups of players, statistics and other rules.
// Only the build uses this.
#pragma once
#include "base/value.h"
#include "server/core/content_faults.h"

namespace Lexaro::Server {

struct ClientNames;

// Adds a fault if the name isn't among `names`. `kind` says what is named, such as "storefront".
void CheckName(const std::string& place, const std::string& kind, const Text& name,
    const std::vector<Text>& names, ContentFaults& faults);

// Explains what is wrong with a link that leads nowhere.
std::string HintForLink(const Text& link);

class LiveOpsCheck {
public:
    explicit LiveOpsCheck(const ClientNames& client) : _client(client) {}
    // Collects the names to which objects can refer. Must be called before the first CheckObject.
    void CollectNames();
    // `member` is the name of the member that contains the object.
    void CheckObject(const Value& object, const std::string& place, const std::string& member,
        ContentFaults& faults) const;

private:
    void CheckReference(
        const Text& member, const Text& name, const std::string& place, ContentFaults& faults) const;
    static void CheckRule(const Value& rule, const std::string& place, ContentFaults& faults);
    void CheckComponent(const Value& component, const std::string& place, ContentFaults& faults) const;
    void CheckArt(const Value& data, const std::string& place, ContentFaults& faults) const;
    static void CheckTab(const Value& banner, const std::string& place, ContentFaults& faults);
    void CheckLinks(const Value& object, const std::string& place, ContentFaults& faults) const;

    const ClientNames& _client;
    std::vector<Text> _segments, _featureIds, _statistics;
};

}
