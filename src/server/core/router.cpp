#include "server/core/router.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/request_signing.h"
#include "platform/foundation/storage_files.h"
#include "platform/foundation/route_without_secrets.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/content.h"
#include "server/core/world_clock.h"

namespace Lexaro::Server {

// ---- Routes ----

static const Text NamePlaceholder = "{}";  // stands for any name in a pattern

std::optional<std::vector<Text>> Route::MatchPath(HttpMethod method, std::span<const Text> path) const {
    if (endpoint.Method != method || pattern.size() != path.size()) return std::nullopt;
    std::vector<Text> names;
    for (size_t i = 0; i < path.size(); ++i) {
        if (pattern[i] == NamePlaceholder) {
            names.push_back(UrlUnescape(path[i]));
        } else if (pattern[i] != path[i]) {
            return std::nullopt;
        }
    }
    return names;
}

// If two routes fit a path, the more exact one comes first: in "hxgame/list", "list"
// isn't the name of a game.
static bool IsMoreExact(const Route& one, const Route& other) {
    auto isName = [](const Text& part) { return part == NamePlaceholder; };
    return std::ranges::lexicographical_compare(one.pattern, other.pattern, {}, isName, isName);
}

// Runs each request of a batch as if it had been sent alone. Parameters that all of them share are in the
// query of the batch.
static Ref<Response> RunBatch(Call& batch) {
    static constexpr size_t MaxRequests = 50;    // clients send ten
    static constexpr size_t MaxAnswerBytes = 8 << 20;  // of all answers
    // Batches within batches could go on without end.
    if (batch.isBatched) return Response::Failure(Errors::General::ParameterValidationFailed);
    const auto requests = Serializer().Deserialize<std::vector<Ref<BatchedRequest>>>(batch.body);
    if (requests.size() > MaxRequests) return Response::Failure(Errors::General::BatchSizeLimitExceeded);
    auto answer = Make<BatchedResponse>();
    size_t answerBytes = 0;
    for (auto& request : requests) {
        Call call = batch;
        for (auto& [name, value] : request->QueryParams) call.query.Set(name, value);
        call.body = request->Content;
        call.isBatched = true;
        const auto response = answerBytes < MaxAnswerBytes
            ? batch.router.RunRoute(request->Method, request->MethodName, call)
            : Response::Failure(Errors::General::BatchSizeLimitExceeded);
        const auto& packed = answer->Data.emplace_back(Pack(*response));
        answerBytes += packed.size();
    }
    return answer;
}

Router::Router(Database& database, RouterHooks hooks) : _database(database), _hooks(std::move(hooks)) {
    auto& routes = _hooks.routes;
    routes.insert(routes.end(),
        {{Api::RunBatch, RunBatch, /*isForEverybody=*/true},
            {Api::RunParallelBatch, RunBatch, /*isForEverybody=*/true}});
    std::ranges::stable_sort(routes, IsMoreExact);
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

static OrderedMap<Text, Text> ParseQuery(std::string_view query) {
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

void Router::ApplyClockStep() {
    if (const auto clock = Clock::Instance().As<WorldClock>()) {
        _pendingStep = _pendingStep + clock->AdoptMachineDate();
    }
    if (_pendingStep == TimeSpan()) return;
    try {
        Database::Transaction transaction(_database);
        Call call{.router = *this, .database = _database, .push = push};
        _hooks.onDateMoved(call, _pendingStep);
        transaction.Commit();
    } catch (const IoError& failure) {
        // The next request tries again.
        Log::Error(failure);
        return;
    } catch (const std::exception& failure) {
        Log::Error(failure);
    }
    _pendingStep = {};
}

void Router::RunDueErrands() try {
    if (isReadOnly) return;
    ApplyClockStep();
    for (;;) {
        // An errand may crash the server. Until those from before the start have run, each try is counted
        // before it begins, so that such an errand is given up in the end.
        if (!_hasCaughtUp) _hooks.countErrandTries(_database, 1);
        Database::Transaction transaction(_database);
        const auto errand = _hooks.popNextErrand(_database);
        _hasCaughtUp |= !errand;
        if (!errand) return;
        ContentFile::LookForEdits();
        const auto answer = RunRoute(errand->method, errand->route,
            {.router = *this,
                .database = _database,
                .push = push,
                .userId = errand->userId,
                .body = errand->body});
        if (answer && !answer->IsSuccess) {
            Log::Warn("An errand was refused", {{"route", errand->route}, {"error", answer->Error->Message}});
        }
        transaction.Commit();
    }
} catch (const DiskFullError&) {
    // The server is still running, so this wasn't a failed try.
    if (!std::exchange(_hasCaughtUp, true)) _hooks.countErrandTries(_database, -1);
    throw;
}

void Router::RunErrandsForever() {
    static constexpr double MinPause = 0.05, MaxPause = 60;  // seconds; the clock may be set meanwhile
    std::unique_lock hold(_lock);
    for (;;) {
        double seconds = MaxPause;
        try {
            RunDueErrands();
            if (const auto next = _hooks.nextErrandDate(_database)) {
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

// Thrown by RunLongWork if the result isn't known yet.
struct LongWork {
    Text name;
    std::function<Bytes()> run;
};
// The results for the request that this thread answers, by their names.
thread_local std::map<Text, Bytes> resultsByName;

}

Bytes RunLongWork(const Text& name, std::function<Bytes()> work) {
    const auto result = resultsByName.find(name);
    if (result == resultsByName.end()) throw LongWork{name, std::move(work)};
    return result->second;
}

// A request that waits is run again after each other request, and at least this often,
// as it may wait for a date.
static constexpr auto RetryInterval = std::chrono::milliseconds(500);

// Waits until isReadOnly is no longer set. Each request that waits occupies a thread. Their number is
// limited, because requests that only read need threads, too.
void Router::WaitForDatabaseCheck(std::unique_lock<std::mutex>& hold) {
    static constexpr int MaxWaiting = 100;
    // The client sends the request again.
    if (_waitingCount == MaxWaiting) {
        throw IoError("Too many wait until the database has been looked through");
    }
    ++_waitingCount;
    while (isReadOnly) _answered.wait_for(hold, RetryInterval);
    --_waitingCount;
}

Bytes Router::AnswerSigned(const Request& request) {
    // A new password needs two results. The whole request runs again after each one.
    static constexpr size_t MaxResults = 2;
    resultsByName.clear();
    for (;;) {
        try {
            if (auto answer = TryToAnswer(request)) return std::move(*answer);
            std::unique_lock hold(_lock);
            if (isReadOnly) {
                WaitForDatabaseCheck(hold);
            } else {
                _answered.wait_for(hold, RetryInterval);
            }
        } catch (const LongWork& work) {
            if (resultsByName.size() == MaxResults) {
                return Pack(*Response::Failure(Errors::General::BatchSizeLimitExceeded));
            }
            resultsByName[work.name] = work.run();
        }
    }
}

static constexpr int LongAnswerBytes = 64 << 10;  // bytes
static constexpr int MaxLongAnswerBytes = 32 << 20;  // in one session

// Deletes the oldest of a session's long answers. Short ones stay: they take little room, and clients that
// have no session yet share one.
//
// The innermost SELECT reads the sizes alone. Its LIMIT has no other purpose than to keep SQLite from merging
// it into the outer one, which would sort the answers with all their bytes.
static void DeleteOldestLongAnswers(Database& database, std::string_view session) {
    database.Run(
        "DELETE FROM answers WHERE rowid IN (SELECT id FROM (SELECT id, size, sum(size) OVER (ORDER BY id DESC) bytes FROM "
        "(SELECT rowid id, length(answer) size FROM answers WHERE session = ? LIMIT -1)) "
        "WHERE bytes > ? AND size > ?)",
        {session, MaxLongAnswerBytes, LongAnswerBytes});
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
        userId = _hooks.findUserBySession(_database, request.token);
        if (!userId) return Pack(*Response::Failure(Errors::Sessions::SessionTokenInvalid));
    }
    Call call{.router = *this,
        .database = _database,
        .push = push,
        .userId = userId,
        .session = request.token,
        .query = ParseQuery(request.query),
        .body = request.body};
    auto reportPurse = [&] {
        if (request.purse && userId) *request.purse = _hooks.purseState(userId);
    };

    // The signature covers the whole request, including its player and its nonce. So if it is known, this is
    // the same request again.
    auto savedAnswer = _database.Run("SELECT answer FROM answers WHERE signature = ?", {request.signature});
    if (!savedAnswer.empty()) {
        reportPurse();
        return savedAnswer[0][0].As<Bytes>();
    }
    Database::Transaction transaction(_database);
    // While nothing may change, the request is only tried. If it changes or sends
    // something, it is undone and waits.
    const bool isTrial = isReadOnly;
    const bool isGuest = !userId && !request.guest.Empty();
    if (isGuest && isTrial) return std::nullopt;
    if (isGuest) call.userId = userId = _hooks.getOrCreateGuestAccount(call, request.guest);
    if (userId && request.method != HttpMethod::Get && !isTrial) _hooks.recordVisit(call);
    auto countChanges = [&] { return _database.Run("SELECT total_changes()")[0][0].To<int64_t>(); };
    const int64_t oldChangeCount = countChanges();
    const auto response = RunRoute(request.method, request.route, call);
    if (!response) {
        if (!isTrial) transaction.Commit();
        return std::nullopt;
    }
    Bytes answer = Pack(*response);
    const bool hasChanged = countChanges() != oldChangeCount;
    if (isTrial && (hasChanged || transaction.HasWorkAfterCommit())) return std::nullopt;
    // If nothing has changed, the same request can simply run again, and its answer needn't be kept.
    if (hasChanged) {
        _database.Run("INSERT INTO answers (signature, answer, session, time) VALUES (?, ?, ?, unixepoch())",
            {request.signature, answer, request.token});
        if (answer.size() > LongAnswerBytes) DeleteOldestLongAnswers(_database, request.token);
    }
    transaction.Commit();
    _answered.notify_all();
    reportPurse();
    return answer;
} catch (const CommonException& refused) {
    // The guest hasn't got an account.
    return Pack(*Response::Failure(refused.Error));
} catch (const DiskFullError& failure) {
    Log::Error(failure, {{"route", RouteWithoutSecrets(request.route)}});
    return Pack(*Response::Failure(LexaroErrors::General::DiskFull));
}

// Clients repeat a request within minutes, so most answers are kept for an hour. A computer that was asleep
// meanwhile asks for its last answers, on the next day at the latest.
void Router::DeleteOldAnswers() {
    static constexpr int SessionsAtOnce = 100;  // then other requests have their turn
    for (Text lastSession = "";;) {
        std::lock_guard hold(_lock);
        _database.Run("DELETE FROM answers WHERE day < unixepoch() / 86400 - 1");
        const auto sessions =
            _database.Run("SELECT DISTINCT session FROM answers WHERE session > ? ORDER BY session LIMIT ?",
                {lastSession, SessionsAtOnce});
        if (sessions.empty()) return;
        for (auto& session : sessions) {
            _database.Run(
                "DELETE FROM answers WHERE session = ?1 AND time < unixepoch() - 3600 AND rowid NOT IN "
                "(SELECT rowid FROM answers WHERE session = ?1 ORDER BY time DESC, rowid DESC LIMIT 5)",
                {session[0]});
        }
        lastSession = sessions.back()[0].As<Text>();
    }
}

int Router::FindUserBySession(const Text& session) {
    std::lock_guard hold(_lock);
    return _hooks.findUserBySession(_database, session);
}

std::optional<std::pair<int, Text>> Router::FindGuest(const Text& guest) {
    std::lock_guard hold(_lock);
    return _hooks.findGuest(_database, guest);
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

Ref<Response> Router::RunRoute(HttpMethod method, std::string_view path, Call call) {
    // The longest body of a request that can't hold a picture. A longer one would keep
    // all other requests waiting for too long.
    static constexpr size_t MaxBytesWithoutPicture = 1 << 20;
    auto parts = Split(path, "/", true);
    for (auto& route : _hooks.routes) {
        auto names = route.MatchPath(method, parts);
        if (!names) continue;
        if (!route.isForEverybody && !call.userId) {
            return Response::Failure(Errors::Sessions::SessionTokenRequired);
        }
        const bool isLong = call.body.size() > MaxBytesWithoutPicture;
        if (isLong && route.bodyType && !CanHoldPicture(*route.bodyType)) {
            return Response::Failure(Errors::General::ParameterValidationFailed);
        }
        call.pathArguments = *names;
        if (beforeRoute) beforeRoute(route);
        Database::Transaction transaction(_database);
        try {
            auto answer = route.handler(call);
            if (!answer || answer->IsSuccess) transaction.Commit();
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
