#include "server/core/router.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/request_signing.h"
#include "platform/foundation/storage_names.h"
#include "platform/foundation/tellable_route.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/content.h"
#include "server/core/world_clock.h"

namespace Lexaro::Server {

// ---- Routes ----

static const Text Name = "{}";  // stands for any name in a pattern

std::optional<std::vector<Text>> Route::Match(HttpMethod method, std::span<const Text> path) const {
    if (endpoint.Method != method || pattern.size() != path.size()) return std::nullopt;
    std::vector<Text> names;
    for (size_t i = 0; i < path.size(); ++i) {
        if (pattern[i] == Name) {
            names.push_back(UrlUnescape(path[i]));
        } else if (pattern[i] != path[i]) {
            return std::nullopt;
        }
    }
    return names;
}

// If two routes fit a path, the more exact one comes first: in "hxgame/list", "list"
// isn't the name of a game.
static bool ComesFirst(const Route& one, const Route& other) {
    auto isName = [](const Text& part) { return part == Name; };
    return std::ranges::lexicographical_compare(one.pattern, other.pattern, {}, isName, isName);
}

// Runs each request of a batch as if it had been sent alone. Parameters that all of them share are in the
// query of the batch.
static Ref<Response> RunBatch(Call& batch) {
    static constexpr size_t MostRequests = 50;    // clients send ten
    static constexpr size_t MostBytes = 8 << 20;  // of all answers
    // Batches within batches could go on without end.
    if (batch.isBatched) return Response::Failure(Errors::General::ParameterValidationFailed);
    const auto requests = Serializer().Deserialize<std::vector<Ref<BatchedRequest>>>(batch.body);
    if (requests.size() > MostRequests) return Response::Failure(Errors::General::BatchSizeLimitExceeded);
    auto answer = Make<BatchedResponse>();
    size_t bytes = 0;
    for (auto& request : requests) {
        Call call = batch;
        for (auto& [name, value] : request->QueryParams) call.query.Set(name, value);
        call.body = request->Content;
        call.isBatched = true;
        const auto one = bytes < MostBytes ? batch.router.Run(request->Method, request->MethodName, call)
                                           : Response::Failure(Errors::General::BatchSizeLimitExceeded);
        const auto& packed = answer->Data.emplace_back(Pack(*one));
        bytes += packed.size();
    }
    return answer;
}

Router::Router(Database& database, Rooms rooms) : _database(database), _rooms(std::move(rooms)) {
    auto& routes = _rooms.routes;
    routes.insert(routes.end(),
        {{Api::RunBatch, RunBatch, /*isForEverybody=*/true},
            {Api::RunParallelBatch, RunBatch, /*isForEverybody=*/true}});
    std::ranges::stable_sort(routes, ComesFirst);
}

static bool IsSigned(const Request& request) {
    using Signing = RequestSigningUtility;
    std::string token =
        request.token.empty() ? Signing::GetDefaultSessionToken() : std::string(request.token);
    std::string message = Signing::BuildMessageString(
        EnumName(request.method), request.route, request.query, request.isObfuscated, request.body);
    return SameSecret(
        request.signature, Signing::ComputeSignature(Signing::DeriveSigningKey(token), message));
}

static OrderedMap<Text, Text> Parameters(std::string_view query) {
    OrderedMap<Text, Text> parameters;
    for (auto& pair : Split(query, "&", true)) {
        size_t end = std::min(pair.View().find('='), pair.Size());
        parameters.Set(UrlUnescape(pair.View().substr(0, end)),
            UrlUnescape(pair.View().substr(std::min(end + 1, pair.Size()))));
    }
    return parameters;
}

// ---- Errands ----

void Router::RunErrands() {
    std::lock_guard hold(_lock);
    RunDueErrands();
}

void Router::FollowClock() {
    if (const auto clock = Clock::Instance().As<WorldClock>()) _moved = _moved + clock->Follow();
    if (_moved == TimeSpan()) return;
    try {
        Database::Change change(_database);
        Call call{.router = *this, .database = _database, .push = push};
        _rooms.dateMoved(call, _moved);
        change.Keep();
    } catch (const IoError& failure) {
        // The next request tries again.
        Log::Error(failure);
        return;
    } catch (const std::exception& failure) {
        Log::Error(failure);
    }
    _moved = {};
}

void Router::RunDueErrands() try {
    if (isReadOnly) return;
    FollowClock();
    for (;;) {
        // An errand may crash the server. Until those from before the start have run, each try is counted
        // before it begins, so that such an errand is given up in the end.
        if (!_hasCaughtUp) _rooms.noteErrand(_database, 1);
        Database::Change change(_database);
        const auto errand = _rooms.takeErrand(_database);
        _hasCaughtUp |= !errand;
        if (!errand) return;
        ContentFile::LookForEdits();
        const auto answer = Run(errand->method, errand->route,
            {.router = *this,
                .database = _database,
                .push = push,
                .userId = errand->userId,
                .body = errand->body});
        if (answer && !answer->IsSuccess) {
            Log::Warn("An errand was refused", {{"route", errand->route}, {"error", answer->Error->Message}});
        }
        change.Keep();
    }
} catch (const DiskFullError&) {
    // The server is still running, so this wasn't a failed try.
    if (!std::exchange(_hasCaughtUp, true)) _rooms.noteErrand(_database, -1);
    throw;
}

void Router::Attend() {
    static constexpr double MinPause = 0.05, MaxPause = 60;  // seconds; the clock may be set meanwhile
    std::unique_lock hold(_lock);
    for (;;) {
        double seconds = MaxPause;
        try {
            RunDueErrands();
            if (const auto next = _rooms.nextErrand(_database)) {
                seconds = (*next - Clock::Instance()->ServerTime()).TotalSeconds();
            }
        } catch (const std::exception& failure) {
            Log::Error(failure);
        }
        _answered.wait_for(hold, std::chrono::duration<double>(std::clamp(seconds, MinPause, MaxPause)));
    }
}

// ---- Requests ----

Bytes Router::Answer(const Request& request) {
    if (!IsSigned(request)) return Pack(*Response::Failure(Errors::General::RequestMustBeSigned));
    if (!request.isObfuscated) return AnswerSigned(request);
    Bytes body(request.body.begin(), request.body.end());
    Obfuscate(body);
    Request plain = request;
    plain.body = body;
    plain.isObfuscated = false;
    Bytes answer = AnswerSigned(plain);
    Obfuscate(answer);
    return answer;
}

namespace {

// Thrown by Reckon if the result isn't known yet.
struct Work {
    Text name;
    std::function<Bytes()> run;
};
// The results for the request that this thread answers, by their names.
thread_local std::map<Text, Bytes> reckoned;

}

Bytes Reckon(const Text& name, std::function<Bytes()> work) {
    const auto known = reckoned.find(name);
    if (known == reckoned.end()) throw Work{name, std::move(work)};
    return known->second;
}

// A request that waits is run again after each other request, and at least this often,
// as it may wait for a date.
static constexpr auto NextLook = std::chrono::milliseconds(500);

// Waits until isReadOnly is no longer set. Each request that waits occupies a thread. Their number is
// limited, because requests that only read need threads, too.
void Router::AwaitCheck(std::unique_lock<std::mutex>& hold) {
    static constexpr int MostHeld = 100;
    // The client sends the request again.
    if (_held == MostHeld) throw IoError("Too many wait until the database has been looked through");
    ++_held;
    while (isReadOnly) _answered.wait_for(hold, NextLook);
    --_held;
}

Bytes Router::AnswerSigned(const Request& request) {
    // A new password needs two results. The whole request runs again after each one.
    static constexpr size_t MostReckoned = 2;
    reckoned.clear();
    for (;;) {
        try {
            if (auto answer = TryToAnswer(request)) return std::move(*answer);
            std::unique_lock hold(_lock);
            if (isReadOnly) {
                AwaitCheck(hold);
            } else {
                _answered.wait_for(hold, NextLook);
            }
        } catch (const Work& work) {
            if (reckoned.size() == MostReckoned) {
                return Pack(*Response::Failure(Errors::General::BatchSizeLimitExceeded));
            }
            reckoned[work.name] = work.run();
        }
    }
}

static constexpr int LongAnswer = 64 << 10;  // bytes
static constexpr int MostBytesOfLongAnswers = 32 << 20;  // in one session

// Deletes the oldest of a session's long answers. Short ones stay: they take little room, and clients that
// have no session yet share one.
//
// The innermost SELECT reads the sizes alone. Its LIMIT has no other purpose than to keep SQLite from merging
// it into the outer one, which would sort the answers with all their bytes.
static void KeepOnlyTheNewest(Database& database, std::string_view session) {
    database.Run(
        "DELETE FROM answers WHERE rowid IN (SELECT id FROM (SELECT id, size, sum(size) OVER (ORDER BY id DESC) bytes FROM "
        "(SELECT rowid id, length(answer) size FROM answers WHERE session = ? LIMIT -1)) "
        "WHERE bytes > ? AND size > ?)",
        {session, MostBytesOfLongAnswers, LongAnswer});
}

// Returns nothing if the request has to wait, and run again later. If the disk is full, all changes are
// undone, and the client sends the request again later.
std::optional<Bytes> Router::TryToAnswer(const Request& request) try {
    std::lock_guard hold(_lock);
    try {
        RunDueErrands();
    } catch (const DiskFullError&) {
        // The errands stay due. Requests that only read can still be answered.
    }
    ContentFile::LookForEdits();
    int userId = 0;
    if (!request.token.empty()) {
        userId = _rooms.findSession(_database, request.token);
        if (!userId) return Pack(*Response::Failure(Errors::Sessions::SessionTokenInvalid));
    }
    Call call{.router = *this,
        .database = _database,
        .push = push,
        .userId = userId,
        .session = request.token,
        .query = Parameters(request.query),
        .body = request.body};
    auto tellOfPurse = [&] {
        if (request.purse && userId) *request.purse = _rooms.purseState(userId);
    };

    // The signature covers the whole request, including its player and its nonce. So if it is known, this is
    // the same request again.
    auto known = _database.Run("SELECT answer FROM answers WHERE signature = ?", {request.signature});
    if (!known.empty()) {
        tellOfPurse();
        return known[0][0].As<Bytes>();
    }
    Database::Change change(_database);
    // While nothing may change, the request is only tried. If it changes or sends
    // something, it is undone and waits.
    std::optional<Push::SendingBlock> trial;
    if (isReadOnly) trial.emplace();
    const bool isGuest = !userId && !request.guest.Empty();
    if (isGuest && trial) return std::nullopt;
    if (isGuest) call.userId = userId = _rooms.accountOfGuest(call, request.guest);
    if (userId && request.method != HttpMethod::Get && !trial) _rooms.noteSeen(call);
    auto changes = [&] { return _database.Run("SELECT total_changes()")[0][0].To<int64_t>(); };
    const int64_t before = changes();
    const auto response = Run(request.method, request.route, call);
    if (!response) {
        if (!trial) change.Keep();
        return std::nullopt;
    }
    Bytes answer = Pack(*response);
    const bool hasChanged = changes() != before;
    if (trial && (hasChanged || trial->HasBlockedEvents())) return std::nullopt;
    // If nothing has changed, the same request can simply run again, and its answer needn't be kept.
    if (hasChanged) {
        _database.Run("INSERT INTO answers (signature, answer, session, time) VALUES (?, ?, ?, unixepoch())",
            {request.signature, answer, request.token});
        if (answer.size() > LongAnswer) KeepOnlyTheNewest(_database, request.token);
    }
    change.Keep();
    _answered.notify_all();
    tellOfPurse();
    return answer;
} catch (const CommonException& refused) {
    // The guest hasn't got an account.
    return Pack(*Response::Failure(refused.Error));
} catch (const DiskFullError& failure) {
    Log::Error(failure, {{"route", TellableRoute(request.route)}});
    return Pack(*Response::Failure(LexaroErrors::General::DiskFull));
}

// Clients repeat a request within minutes, so most answers are kept for an hour. A computer that was asleep
// meanwhile asks for its last answers, on the next day at the latest.
void Router::ForgetOldAnswers() {
    static constexpr int SessionsAtOnce = 100;  // then other requests have their turn
    for (Text last = "";;) {
        std::lock_guard hold(_lock);
        _database.Run("DELETE FROM answers WHERE day < unixepoch() / 86400 - 1");
        const auto sessions =
            _database.Run("SELECT DISTINCT session FROM answers WHERE session > ? ORDER BY session LIMIT ?",
                {last, SessionsAtOnce});
        if (sessions.empty()) return;
        for (auto& session : sessions) {
            _database.Run(
                "DELETE FROM answers WHERE session = ?1 AND time < unixepoch() - 3600 AND rowid NOT IN "
                "(SELECT rowid FROM answers WHERE session = ?1 ORDER BY time DESC, rowid DESC LIMIT 5)",
                {session[0]});
        }
        last = sessions.back()[0].As<Text>();
    }
}

int Router::UserOf(const Text& session) {
    std::lock_guard hold(_lock);
    return _rooms.findSession(_database, session);
}

std::optional<std::pair<int, Text>> Router::FindGuest(const Text& guest) {
    std::lock_guard hold(_lock);
    return _rooms.findGuest(_database, guest);
}

// Whether such a record can hold a picture: it has a field for bytes, or,
// unless `itselfOnly` is set, one of its records has.
static bool CanHoldPicture(const RecordType& type, bool itselfOnly = false) {
    return std::ranges::any_of(type.Fields(), [itselfOnly](auto* field) {
        if (field->type->kind == Kind::Bytes) return true;
        return !itselfOnly && field->type->kind == Kind::Record &&
            CanHoldPicture(*field->type->record, /*itselfOnly=*/true);
    });
}

Ref<Response> Router::Run(HttpMethod method, std::string_view path, Call call) {
    // The longest body of a request that can't hold a picture. A longer one would keep
    // all other requests waiting for too long.
    static constexpr size_t MaxBytesWithoutPicture = 1 << 20;
    auto parts = Split(path, "/", true);
    for (auto& route : _rooms.routes) {
        auto names = route.Match(method, parts);
        if (!names) continue;
        if (!route.everybody && !call.userId) {
            return Response::Failure(Errors::Sessions::SessionTokenRequired);
        }
        const bool isLong = call.body.size() > MaxBytesWithoutPicture;
        if (isLong && route.bodyType && !CanHoldPicture(*route.bodyType)) {
            return Response::Failure(Errors::General::ParameterValidationFailed);
        }
        call.names = *names;
        if (BeforeRoute) BeforeRoute(route);
        Database::Change change(_database);
        try {
            auto answer = route.answer(call);
            if (!answer || answer->IsSuccess) change.Keep();
            return answer;
        } catch (const CommonException& refused) {
            if (refused.Error) return Response::Failure(refused.Error);
            Log::Error(refused, {{"route", route.endpoint.Path}});
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError& failure) {
            // The disk can't be read or written at the moment.
            Log::Error(failure, {{"route", route.endpoint.Path}});
            return Response::Failure(Errors::General::ServiceUnavailable);
        } catch (const std::exception& failure) {
            Log::Error(failure, {{"route", route.endpoint.Path}});
        }
        return Response::Failure(Errors::General::InternalServerError);
    }
    return Response::Failure(Errors::General::EntityNotFound);
}

}
