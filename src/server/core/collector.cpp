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
static constexpr const char* messagePack = "application/x-msgpack";
// When the file of events has this size, a new one begins. Only the previous file is kept.
static constexpr size_t mostBytes = 4 << 20;

// Packs an answer: a list of whether the request has succeeded, the error, and further values.
static Collector::Answer Packed(int status, Value::List answer) {
    return {status, std::string(AsChars(ToMessagePack(answer))), messagePack};
}

Collector::Collector(fs::path data) : _events(data / "events.jsonl"), _consents(data / "consents.json") {}

std::optional<Collector::Answer> Collector::Handle(const Question& question) {
    const auto [method, path, body] = std::tie(question.method, question.path, question.body);
    auto parts = Split(path, "/");
    const bool posts = method == "POST";
    const bool isV1 = parts[0] == "v1";
    try {
        if (posts && (path == "register" || path == "event") && question.apiKey.empty()) {
            return Packed(401, {false, "Who asks?"});
        }
        if (posts && path == "register") return Register(body);
        if (posts && path == "event") return TakeBatch(body);
        if (isV1 && parts.size() == 4 && parts[3] == "corvane_sdk_config.json") {
            return Answer{200, ToJson(*sdkConfig)};
        }
        if (parts[0] == "v2" && parts.size() == 4 && parts[3] == "ad-units") {
            return Answer{200, ToJson(*adForecast)};
        }
        if (posts && isV1 && parts.size() == 4 && parts[3] == "configuration") return Configuration(body);
        if (isV1 && parts.size() == 6 && parts[5] == "data_sharing_consent") {
            return Consent(question, parts[4]);
        }
        return std::nullopt;
    } catch (const IoError&) {
        throw;  // the client sends the request again
    } catch (const Exception& failure) {
        return Packed(400, {false, failure.what()});
    }
}

// Makes the token of an installation. `half` identifies the installation. The other half is computed from
// it, and shows that this server has made the token.
static Text TokenOf(std::string_view half) {
    return Concat(half, HexLower(Sha256(Concat("token ", half))).substr(0, 16));
}

// An installation gets the same token each time.
Collector::Answer Collector::Register(std::string_view body) const {
    Value properties = FromMessagePack(body);
    Text client = properties["sys.client_generated_id"].ToText();
    if (client.Empty()) throw FormatError("\"sys.client_generated_id\" is missing");
    return Packed(200,
        {/*success=*/true, /*error=*/nullptr, TokenOf(HexLower(Sha256("device " + client)).substr(0, 16)),
            "client"});
}

Collector::Answer Collector::TakeBatch(std::string_view body) {
    Value batch = FromMessagePack(body);
    auto& parts = batch.As<Value::List>();
    if (parts.size() < 7) throw FormatError("This is no batch of events");
    const Text device = parts[0].ToText();
    if (device != TokenOf(device.View().substr(0, 16))) {
        return Packed(401, {false, "No installation has this token"});
    }
    auto& events = parts[4].As<Value::List>();
    const std::string id = Concat(parts[1].ToText(), "/", parts[2].ToText());
    if (id.size() > 200) throw FormatError("Nobody's sessions have such names");
    if (events.empty()) return Packed(200, {/*success=*/true, /*error=*/nullptr});

    // An event without a name repeats an earlier event of the batch. It only has the
    // parameters with other values.
    std::vector<std::pair<Text, Value::Map>> whole;
    std::string lines;
    for (auto& event : events) {
        auto& fields = event.As<Value::List>();
        if (fields.size() < 6) throw FormatError("This is no event");
        Text name = fields[3].ToText();
        Value::Map parameters;
        if (name.Null()) {
            auto first = fields[4].To<size_t>();
            if (first >= whole.size()) throw FormatError("An event repeats one that is not there");
            std::tie(name, parameters) = whole[first];
        }
        for (auto& [key, value] : fields[5].As<Value::Map>()) parameters.Set(key, value);
        whole.emplace_back(name, parameters);
        lines += ToJson(Value::Map{
                     {"batch", id},
                     {"time", DateTime::FromUnixSeconds(fields[0].To<double>() / 1000)},
                     {"name", name},
                     {"type", fields[2]},
                     {"user", parts[6]["tenant"]},
                     {"device", parts[0]},
                     {"parameters", parameters},
                 }) +
            "\n";
        if (lines.size() > mostBytes) throw FormatError("The events of one batch are too long");
    }

    std::lock_guard hold(_lock);
    if (!_batches) {
        _batches.emplace();
        auto kept = ReadFile(_events).value_or(Bytes());
        // If a server was killed while it was writing, the last line is incomplete.
        if (!kept.empty() && kept.back() != '\n') Remember("\n");
        for (auto& line : Split(AsChars(kept), "\n", true)) {
            try {
                _batches->insert(ParseJson(line)["batch"].ToText().Str());
            } catch (const FormatError&) {
                Log::Warn("A line of the events is only half there");
            }
        }
    }
    if (!_batches->contains(id)) {
        Remember(lines);
        _batches->insert(id);
    }
    return Packed(200, {/*success=*/true, /*error=*/nullptr});
}

void Collector::Remember(std::string_view lines) {
    std::error_code none;
    if (fs::file_size(_events, none) > mostBytes && !none) {
        fs::rename(_events, _events.string() + ".old", none);
    }
    std::ofstream file(_events, std::ios::app | std::ios::binary);
    file << lines;
    file.flush();
    if (!file) throw IoError("cannot write to " + _events.string());
}

Collector::Answer Collector::Configuration(std::string_view body) const {
    const Value& known = *dynamicConfig;
    const Value question = ParseJson(body);
    Value::List properties;
    std::set<Text> told;
    for (auto& type : question["configTypes"].As<Value::List>()) {
        const bool isNew = told.insert(type.ToText()).second;
        if (!isNew || known[type.ToText()].None()) continue;
        for (auto property : known[type.ToText()].As<Value::List>()) {
            auto fields = property.As<Value::Map>();
            fields.Set("configType", type);
            properties.push_back(fields);
        }
    }
    return {200, ToJson(Value(properties))};
}

Collector::Answer Collector::Consent(const Question& question, const Text& user) {
    const auto body = question.body;
    if (question.method == "POST" && user != Concat(question.caller())) {
        return {401, R"({"error": "not yours"})"};
    }
    std::lock_guard hold(_lock);
    auto kept = ReadFile(_consents);
    auto consents = kept ? FromJson<OrderedMap<Text, bool>>(AsChars(*kept)) : OrderedMap<Text, bool>();
    if (question.method == "POST") {
        if (body != "true" && body != "false") throw FormatError("A consent is true or false");
        consents.Set(user, body == "true");
        if (!WriteFile(_consents, ToJson(consents))) throw IoError("cannot write to " + _consents.string());
    }
    auto* consent = consents.Find(user);
    if (!consent) return {404, R"({"error": "not found"})"};
    return {200, *consent ? "true" : "false"};
}

}
