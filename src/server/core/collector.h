// What the client's SDK talks to, beside the game: it takes the events that the client reports, and serves the SDK's
// settings and the players' consents. Events need an installation's token and an API key, which may be any: it names
// the program, and keeps nobody out. A player changes his own consent alone.
//
//   POST register                                   names an installation: [success, error, token]
//   POST event                                      a batch of events; one that comes again counts once
//   GET  v1/PACKAGE/PLATFORM/corvane_sdk_config.json  content/server/sdk/config.json
//   POST v1/apps/KEY/configuration                  of content/server/sdk/dynamic_config.json the types that are asked for
//   GET  v2/product/KEY/ad-units                    content/server/sdk/ad_forecast.json: what adverts are expected to earn
//   GET, POST v1/apps/KEY/user/ID/data_sharing_consent  true or false
//
// The newest events stand in DATA/events.jsonl, a line each, for people to look at.
#pragma once
#include "base/ordered_map.h"
#include "base/value.h"

namespace Lexaro::Server {
using namespace Base;

class Collector {
public:
    struct Answer {
        int status = 200;
        std::string body = {};
        const char* type = "application/json";
    };
    explicit Collector(std::filesystem::path data);

    struct Question {
        std::string_view method, path, body;
        std::string_view apiKey;  // from its headers
        std::function<int()> caller;  // whose session it has; 0: nobody's
    };
    // None for a path that is none of these. Any thread.
    std::optional<Answer> Handle(const Question& question);

private:
    Answer Register(std::string_view body) const;
    Answer TakeBatch(std::string_view body);
    Answer Configuration(std::string_view body) const;
    Answer Consent(const Question& question, const Text& user);
    void Remember(std::string_view lines);

    std::mutex _lock;
    std::filesystem::path _events, _consents;
    // taken already; read from the events when the first one comes
    std::optional<std::set<std::string>> _batches;
};

}
