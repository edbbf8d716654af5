// The server for the client's SDK. It receives the events that clients report, and provides the SDK's
// settings and the players' consents.
//
//   POST register                     gives an installation its token: [success, error, token]
//   POST event                        takes a batch of events. If it arrives again, it is ignored
//   GET  v1/PACKAGE/PLATFORM/corvane_sdk_config.json
//                                     returns content/server/sdk/config.json
//   POST v1/apps/KEY/configuration    returns the requested types of content/server/sdk/dynamic_config.json
//   GET  v2/product/KEY/ad-units      returns content/server/sdk/ad_forecast.json: the expected earnings of
//                                     adverts
//   GET, POST v1/apps/KEY/user/ID/data_sharing_consent
//                                     true or false. Players can only change their own consent
//
// Events need the token of an installation, and an API key. Any text is accepted as key, because
// it only names the program.
//
// The newest events are in DATA/events.jsonl, one in each line, so that people can read them.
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

    struct Request {
        std::string_view method, path, body;
        std::string_view apiKey;          // from the headers
        std::function<int()> findCaller;  // returns the id of the player who is signed in, or 0
    };
    // Returns nothing if the path isn't one of those above. Any thread may call this.
    std::optional<Answer> Handle(const Request& request);

private:
    Answer RegisterInstallation(std::string_view body) const;
    Answer StoreBatch(std::string_view body);
    Answer ListSettings(std::string_view body) const;
    Answer HandleConsent(const Request& request, const Text& user);
    void AppendEvents(std::string_view lines);
    std::set<std::string> ReadBatchIds();

    std::mutex _lock;
    std::filesystem::path _eventsFile, _consentsFile;
    // The ids of all batches that were received. They are read from _eventsFile when
    // the first batch arrives.
    std::optional<std::set<std::string>> _batchIds;
};

}
