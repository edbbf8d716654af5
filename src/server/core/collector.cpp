/*
 * Answers clients that register, send batches of events, or ask for settings, forecasts and
 * consents. Handle chooses by method and path, and returns nothing for a path that it doesn't
 * know. Registering yields a token, which has to come first in each batch. A batch is checked,
 * turned into lines of JSON and appended to a file, and its id is remembered so that a repeat is
 * not stored again. One lock guards the files and the set of ids.
 */
#include "server/core/collector.h"

#include "base/encoding.h"
#include "base/files.h"
#include "base/hash.h"
#include "base/json.h"
#include "base/message_pack.h"
#include "base/strings.h"
#include "platform/foundation/log.h"
#include "server/core/content.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

static const Content<Value> sdkConfig{"sdk/config.json"};
static const Content<Value> adForecast{"sdk/ad_forecast.json"};
static const Content<Value> dynamicConfig{"sdk/dynamic_config.json"};
static constexpr const char* MessagePackType = "application/x-msgpack";
// When the file of events has this size, a new one begins. Only the previous file is kept.
static constexpr size_t MaxFileBytes = 4 << 20;

// The places of the values in the lists that clients send (sdk/analytics/event_batch.cpp).
enum { BatchToken, BatchSession, BatchNumber, BatchBuild, BatchEvents, BatchSource, BatchIds, BatchSize };
enum { EventTime, EventPriority, EventKind, EventName, EventRepeated, EventParameters, EventSize };

// Packs an answer: a list of whether the request has succeeded, the error, and further values.
static Collector::Answer PackAnswer(int status, const Value::List& answer) {
    return {status, std::string(AsChars(ToMessagePack(answer))), MessagePackType};
}

Collector::Collector(fs::path data)
    : _eventsFile(data / "events.jsonl"), _consentsFile(data / "consents.json") {}

std::optional<Collector::Answer> Collector::Handle(const Request& request) {
    const auto [method, path, body] = std::tie(request.method, request.path, request.body);
    auto parts = Split(path, "/");
    const bool isPost = method == "POST";
    const bool isV1 = parts[0] == "v1";
    try {
        if (isPost && (path == "register" || path == "event") && request.apiKey.empty()) {
            return PackAnswer(401, {false, "Who asks?"});
        }
        if (isPost && path == "register") return RegisterInstallation(body);
        if (isPost && path == "event") return StoreBatch(body);
        // The parts in the middle may be anything: "v1/a/b/corvane_sdk_config.json" matches.
        if (isV1 && parts.size() == 4 && parts[3] == "corvane_sdk_config.json") {
            return Answer{200, ToJson(*sdkConfig)};
        }
        if (parts[0] == "v2" && parts.size() == 4 && parts[3] == "ad-units") {
            return Answer{200, ToJson(*adForecast)};
        }
        if (isPost && isV1 && parts.size() == 4 && parts[3] == "configuration") return ListSettings(body);
        // In "v1/a/b/c/anna/data_sharing_consent" the user is "anna", the fifth part.
        if (isV1 && parts.size() == 6 && parts[5] == "data_sharing_consent") {
            return HandleConsent(request, parts[4]);
        }
        return std::nullopt;
    } catch (const IoError&) {
        throw;  // the client sends the request again
    } catch (const Exception& failure) {
        // The cause may also be a damaged file of the server.
        Log::Warn(failure, {{"path", path}});
        return PackAnswer(400, {false, failure.what()});
    }
}

// Counted in hexadecimal digits, so each half holds 64 bits of its hash and a whole token has 32
// characters.
static constexpr size_t HalfTokenLength = 16;

// Half of a token identifies the installation. The other half is a checksum, by which damaged tokens are
// recognised. Everybody can compute it.
static Text TokenFor(std::string_view installation) {
    return Concat(installation, HexLower(Sha256(Concat("token ", installation))).substr(0, HalfTokenLength));
}

// An installation gets the same token each time.
Collector::Answer Collector::RegisterInstallation(std::string_view body) const {
    Value properties = FromMessagePack(body);
    Text client = properties["sys.client_generated_id"].ToText();
    if (client.Empty()) throw FormatError("\"sys.client_generated_id\" is missing");
    // The id depends only on what the client sent, so no list of installations has to be kept. The
    // words "device " here and "token " in TokenFor make the two hashes differ.
    const auto installation = HexLower(Sha256("device " + client)).substr(0, HalfTokenLength);
    return PackAnswer(200, {/*success=*/true, /*error=*/nullptr, TokenFor(installation), "client"});
}

// Writes each event of a batch as a line of JSON.
static std::string LinesOf(const Value::List& batch, const std::string& batchId) {
    // An event without a name repeats an earlier event of the batch. It only has the
    // parameters with other values.
    std::vector<std::pair<Text, Value::Map>> completeEvents;
    std::string lines;
    for (auto& event : batch[BatchEvents].As<Value::List>()) {
        auto& fields = event.As<Value::List>();
        if (fields.size() < EventSize) throw FormatError("This is no event");
        Text name = fields[EventName].ToText();
        Value::Map parameters;
        if (name.Null()) {
            const auto place = fields[EventRepeated].To<size_t>();
            // The list holds only the events before this one, so an event can repeat neither
            // itself nor a later one.
            if (place >= completeEvents.size()) throw FormatError("An event repeats one that is not there");
            std::tie(name, parameters) = completeEvents[place];
        }
        // If event 0 has {a: 1, b: 2}, and event 1 repeats it with {b: 3}, event 1 gets {a: 1, b:
        // 3}. Event 0 stays as it was, because its parameters were copied.
        for (auto& [key, value] : fields[EventParameters].As<Value::Map>()) parameters.Set(key, value);
        // Repeated events are added too, so that places count all events of the batch and a repeat
        // can itself be repeated.
        completeEvents.emplace_back(name, parameters);
        // Each line carries the batch's id, from which ReadBatchIds restores the set. Times arrive
        // in milliseconds: 1500 becomes 1.5 seconds.
        lines += ToJson(Value::Map{
                     {"batch", batchId},
                     {"time", DateTime::FromUnixSeconds(fields[EventTime].To<double>() / 1000)},
                     {"name", name},
                     {"type", fields[EventKind]},
                     {"user", batch[BatchIds]["tenant"]},
                     {"device", batch[BatchToken]},
                     {"parameters", parameters},
                 }) +
            "\n";
        // Checked after each event, because a short event that repeats a long one is written out
        // in full.
        if (lines.size() > MaxFileBytes) throw FormatError("The events of one batch are too long");
    }
    return lines;
}

Collector::Answer Collector::StoreBatch(std::string_view body) {
    const Value batch = FromMessagePack(body);
    auto& parts = batch.As<Value::List>();
    if (parts.size() < BatchSize) throw FormatError("This is no batch of events");
    const Text token = parts[BatchToken].ToText();
    // Computes the checksum again from the first 16 characters. As whole tokens are compared, one
    // that is too short or too long fails as well.
    if (token != TokenFor(token.View().substr(0, HalfTokenLength))) {
        return PackAnswer(401, {false, "No installation has this token"});
    }
    const std::string id = Concat(parts[BatchSession].ToText(), "/", parts[BatchNumber].ToText());
    if (id.size() > 200) throw FormatError("Nobody's sessions have such names");
    const std::string lines = LinesOf(parts, id);
    if (lines.empty()) return PackAnswer(200, {/*success=*/true, /*error=*/nullptr});

    std::lock_guard hold(_lock);
    // The file is read only for the first batch with events. After that the set in memory is kept
    // up to date.
    if (!_batchIds) _batchIds = ReadBatchIds();
    if (!_batchIds->contains(id)) {
        AppendEvents(lines);
        // Must come after AppendEvents, which throws if it can't write. The batch then doesn't
        // count as stored, and the client can send it again.
        _batchIds->insert(id);
    }
    return PackAnswer(200, {/*success=*/true, /*error=*/nullptr});
}

// The caller must hold _lock, as this may also write to the file. A missing file gives an empty
// set.
std::set<std::string> Collector::ReadBatchIds() {
    const auto events = ReadFile(_eventsFile).value_or(Bytes());
    // If a server was killed while it was writing, the last line is incomplete.
    if (!events.empty() && events.back() != '\n') AppendEvents("\n");
    std::set<std::string> ids;
    for (auto& line : Split(AsChars(events), "\n", true)) {
        try {
            ids.insert(ParseJson(line)["batch"].ToText().Str());
        } catch (const FormatError&) {
            Log::Warn("A line of the events is only half there");
        }
    }
    return ids;
}

// The caller must hold _lock. The size is checked before writing, so a file may exceed the limit
// by its last batch.
void Collector::AppendEvents(std::string_view lines) {
    std::error_code none;
    // If there is no file yet, file_size returns the largest possible number and sets the error.
    // Without the second condition, that would look like a full file.
    if (fs::file_size(_eventsFile, none) > MaxFileBytes && !none) {
        fs::rename(_eventsFile, _eventsFile.string() + ".old", none);
    }
    std::ofstream file(_eventsFile, std::ios::app | std::ios::binary);
    file << lines;
    // Lines may still wait in the stream's buffer, so a full disk might only show after flushing.
    file.flush();
    if (!file) throw IoError("cannot write to " + _eventsFile.string());
}

Collector::Answer Collector::ListSettings(std::string_view body) const {
    const Value& settingsByType = *dynamicConfig;
    const Value request = ParseJson(body);
    Value::List settings;
    std::set<Text> types;
    for (auto& type : request["configTypes"].As<Value::List>()) {
        const bool isNew = types.insert(type.ToText()).second;
        // A type that is asked for twice is listed once, and an unknown type is left out without
        // an error.
        if (!isNew || settingsByType[type.ToText()].None()) continue;
        for (auto setting : settingsByType[type.ToText()].As<Value::List>()) {
            // This is a copy, so adding the type doesn't alter the shared configuration.
            auto fields = setting.As<Value::Map>();
            fields.Set("configType", type);
            settings.push_back(fields);
        }
    }
    return {200, ToJson(Value(settings))};
}

Collector::Answer Collector::HandleConsent(const Request& request, const Text& user) {
    const bool isChange = request.method == "POST";
    if (isChange && user != Concat(request.findCaller())) return {401, R"({"error": "not yours"})"};
    // Held from reading to writing. Otherwise, of two changes at the same time, the later one
    // could overwrite the other with an old list.
    std::lock_guard hold(_lock);
    const auto saved = ReadFile(_consentsFile);
    auto consents = saved ? FromJson<OrderedMap<Text, bool>>(AsChars(*saved)) : OrderedMap<Text, bool>();
    if (isChange) {
        const std::string_view consent = request.body;
        if (consent != "true" && consent != "false") throw FormatError("A consent is true or false");
        consents.Set(user, consent == "true");
        if (!WriteFile(_consentsFile, ToJson(consents))) {
            throw IoError("cannot write to " + _consentsFile.string());
        }
    }
    auto* consent = consents.Find(user);
    // A user who has never chosen gets 404 rather than "false", which would mean a refusal.
    if (!consent) return {404, R"({"error": "not found"})"};
    return {200, *consent ? "true" : "false"};
}

}
