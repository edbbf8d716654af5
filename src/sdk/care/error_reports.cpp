#include "sdk/care/error_reports.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "platform/foundation/bugsnag_adapter.h"
#include "platform/foundation/build_commit.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log_output.h"
#include "sdk/care/hang_watch.h"
#include "sdk/care/log_service.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/common_config.h"
#include "sdk/core/core_api.h"
#include "sdk/core/feature_flag.h"
#include "sdk/core/native_info.h"
#include "sdk/core/package_registry.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

namespace fs = std::filesystem;

namespace {

constexpr const char* ServiceName = "bugsnag";  // as ErrorReporterServiceFilter names this service
constexpr size_t MaxReports = 50;
// The types of breadcrumbs. The setting EnabledBreadcrumbTypes has a bit for each, in this order.
constexpr std::string_view BreadcrumbTypes[] = {
    "navigation", "request", "process", "log", "user", "state", "error", "manual"};

constexpr std::string_view Levels[] = {"log", "warning", "error", "assert", "exception"};  // ascending

// A percentage. It is reset to 100 if a new configuration doesn't mention it.
struct Percentage final : RemoteSetting<int> {
    using RemoteSetting::RemoteSetting;
    void Read(const Value& document) const override {
        Set(100);
        RemoteSetting::Read(document);
    }
};
const Percentage ReportingDevices{"error_reporter/bugsnag/bugsnag_report_percentage",
    "QD.ErrorReporter.BugsnagReportPercentage", 100, 0, 100};
constexpr const char* RemoteConfigType =
    "BugsnagConfig-android";  // these settings can differ between players
// If it is set, ReportingDevices is ignored.
const DynamicSetting<int> ReportingPlayers{RemoteConfigType, "bugsnag_sampling_rate"};
const RemoteSetting<int> RemoteConfigMinutes{"error_reporter/bugsnag/bugsnag_dynamic_config_cache_time",
    "QD.ErrorReporter.BugsnagDynamicConfigCacheTime", 720, 0};

const RemoteSetting<Text> MinReportLevel{
    "error_reporter/bugsnag/bugsnag_notify_level", "QD.ErrorReporter.BugsnagNotifyLevel", "log"};
const RemoteSetting<Text> MinLogLevel{"error_reporter/bugsnag/bugsnag_breadcrumb_log_level",
    "QD.ErrorReporter.BugsnagBreadcrumbLogLevel", "log"};
const RemoteSetting<int> MaxBreadcrumbs{"error_reporter/bugsnag/bugsnag_max_breadcrumbs",
    "QD.ErrorReporter.BugsnagMaximumBreadcrumbs", 25, 1, 100};
// Two settings have an old and a new name. Settings are read in the order of their declarations, so the
// new name must come last to win.
const RemoteSetting<int> SecondsByOldName{"error_reporter/bugsnag/bugsnag_unique_logs_time_period",
    "QD.ErrorReporter.BugsnagSecondsPerUniqueLog", 5, 0};
const RemoteSetting<int> SecondsPerUniqueLog{"error_reporter/bugsnag/bugsnag_seconds_per_unique_log",
    "QD.ErrorReporter.BugsnagSecondsPerUniqueLog", 5, 0};
const RemoteSetting<int> EnabledBreadcrumbTypes{"error_reporter/bugsnag/bugsnag_enabled_breadcrumb_types",
    "QD.ErrorReporter.BugsnagEnabledBreadcrumbTypes", -1};
const RemoteSetting<bool> AutoNotify{
    "error_reporter/bugsnag/bugsnag_auto_notify", "QD.ErrorReporter.BugsnagAutoNotify", true};
const RemoteSetting<bool> ReportsHangs{
    "error_reporter/bugsnag/bugsnag_auto_detect_anrs", "QD.ErrorReporter.BugsnagAutodetectAnrs", true};
const RemoteSetting<bool> ReportsSession{"error_reporter/bugsnag/bugsnag_autocapture_sessions",
    "QD.ErrorReporter.BugsnagAutocaptureSession", true};
const RemoteSetting<bool> IsHandledByOldName{"error_reporter/bugsnag/bugsnag_uncaught_exceptions_handled",
    "QD.ErrorReporter.BugsnagExceptionLogsAsHandled", true};
const RemoteSetting<bool> IsLogHandled{"error_reporter/bugsnag/bugsnag_exceptions_logs_as_handled",
    "QD.ErrorReporter.BugsnagExceptionLogsAsHandled", true};

// Unknown names count as the highest level.
size_t LevelOf(const Text& name) {
    const auto found = std::ranges::find(Levels, ToLower(Trim(name.View())));
    return std::min(size_t(found - std::begin(Levels)), std::size(Levels) - 1);
}
size_t LevelOfSeverity(std::string_view severity) {
    if (severity == "info") return 0;
    if (severity == "warning") return 1;
    return std::size(Levels) - 1;
}

// Finds a name in a list, ignoring case. If there is no such name, the result is the last one of the list.
template <size_t N>
std::string_view OneOf(const std::string_view (&names)[N], const Text& name) {
    const auto found = std::ranges::find(names, ToLower(name));
    return found == std::end(names) ? names[N - 1] : *found;
}
constexpr std::string_view Severities[] = {"info", "warning", "error"};

// Returns the value as it may be written to a report: without secrets, and without e-mail addresses and
// tokens in texts. Lists and maps are only converted to JSON.
Value RedactedValue(const Text& name, const Value& value) {
    if (value.None()) return value;
    if (LogOutput::IsSecretName(name)) return "***";
    const bool isCollection = std::holds_alternative<Value::List>(value.AsVariant()) ||
        std::holds_alternative<Value::Map>(value.AsVariant());
    return isCollection ? ToJson(value) : LogOutput::Redacted(value.ToText());
}
Value RedactedMap(const Value::Map& data) {
    Value::Map redacted;
    for (auto& [name, value] : data) redacted.Set(name, RedactedValue(name, value));
    return redacted;
}

// Whether the filter includes this service.
bool IncludesThisService(const ErrorReporterServiceFilter& filter) {
    return filter.includeAllServices || !filter.excludeDefaultServices ||
        std::ranges::find(filter.serviceNames, ServiceName) != filter.serviceNames.end();
}

// What the signal handler needs for a crash report. It is prepared in advance, because a signal handler
// must not allocate memory.
struct {
    char path[1024];
    std::atomic<const std::string*> state;  // ErrorReports::_crashState
    std::atomic<bool> isReported;                 // the crash has been reported
} blackBox;

void WriteAll(int file, std::string_view text) {
    while (!text.empty()) {
        auto written = write(file, text.data(), text.size());
        if (written <= 0) return;
        text.remove_prefix(size_t(written));
    }
}

const char* SignalName(int signal) {
    switch (signal) {
        case SIGSEGV: return "SIGSEGV";
        case SIGABRT: return "SIGABRT";
        case SIGFPE: return "SIGFPE";
        case SIGILL: return "SIGILL";
        case SIGTRAP: return "SIGTRAP";
        default: return "SIGBUS";
    }
}

void OnSignal(int signal) {
    std::signal(signal, SIG_DFL);
    if (!blackBox.isReported.exchange(true)) {
        const char* name = SignalName(signal);
        int file = open(blackBox.path, O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600);
        if (const std::string* state = blackBox.state; file >= 0 && state) {
            WriteAll(file, "{\n  \"errorClass\": \"");
            WriteAll(file, name);
            WriteAll(file, "\",\n  \"message\": \"The program crashed\",\n  \"severity\": \"error\",\n");
            WriteAll(file, *state);
            WriteAll(file, "}\n");
        }
        if (file >= 0) close(file);
    }
    raise(signal);
}

[[noreturn]] void OnTerminate() {
    if (auto failure = std::current_exception()) {
        try {
            std::rethrow_exception(failure);
        } catch (const std::exception& e) {
            Service<IErrorReporterApi>()->ReportException(e, "nobody caught it", {}, {});
            blackBox.isReported = true;  // so that the signal of std::abort() doesn't report it again
        } catch (...) {}
    }
    std::abort();
}

}

void ErrorReports::Init() {
    SdkService<DynamicRemoteConfig>()->RegisterConfigType(RemoteConfigType, RemoteConfigMinutes.Get());
    if (!FeatureFlag::ShouldEnableFeature(
            Engine::Preferences::Shared(), "Bugsnag", ReportingPlayers.Or(ReportingDevices.Get()))) {
        return Kindrel::CommonServiceFactory::Register<IErrorReporterApi, NoErrorReports>();
    }
    auto reports = Make<ErrorReports>();
    Kindrel::CommonServiceFactory::Register<IErrorReporterApi>(reports);
    Harbix::LogService::Instance()->AddLogger(Make<Kindrel::BugsnagAdapter>(reports));
    if (!AutoNotify.Get()) return;
    CatchCrashes();
    if (ReportsHangs.Get()) ServiceBehaviourRegister::Add(Make<HangWatch>(reports));
}

void ErrorReports::CatchCrashes() {
    std::error_code ignored;
    fs::create_directories(Folder(), ignored);
    auto path =
        (Folder() / Concat(DateTime::UtcNow().Format("yyyy-MM-dd HH.mm.ss.fffffff"), " crash.json")).string();
    path.copy(blackBox.path, sizeof blackBox.path - 1);
    // The handler has its own stack, because an endless recursion fills the usual one.
    static std::array<char, 1 << 16> stackMemory;
    stack_t signalStack{};
    signalStack.ss_sp = stackMemory.data();
    signalStack.ss_size = stackMemory.size();
    sigaltstack(&signalStack, nullptr);
    struct sigaction action{};
    action.sa_handler = &OnSignal;
    action.sa_flags = SA_ONSTACK;
    for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS, SIGTRAP}) {
        sigaction(signal, &action, nullptr);
    }
    std::set_terminate(&OnTerminate);
}

fs::path ErrorReports::Folder() {
    return Engine::Device::DataFolder() / "reports";
}

ErrorReports::ErrorReports()
    : _maxBreadcrumbs(size_t(MaxBreadcrumbs.Get())),
      _secondsPerError(SecondsPerUniqueLog.Get()),
      _enabledTypes(EnabledBreadcrumbTypes.Get()),
      _minReportLevel(LevelOf(MinReportLevel.Get())),
      _minLogLevel(LevelOf(MinLogLevel.Get())),
      _isLogHandled(IsLogHandled.Get()) {
    _customData.Set("app",
        Value::Map{{"version", NativeInfo::GetAppVersion()}, {"build", NativeInfo::GetAppBuildNumber()},
            {"commit", BuildCommit()}, {"sdkVersion", CoreVersion},
            {"releaseStage", CommonConfig::GetConfig().IsProductionMode() ? "production" : "development"},
            {"compiler", __VERSION__}});
    _customData.Set("device",
        Value::Map{{"model", NativeInfo::GetDeviceModel()}, {"os", NativeInfo::GetOSVersion()},
            {"locale", NativeInfo::GetLocale()},
            {"astc_support", "False"}});  // the engine draws no compressed textures
    _customData.Set("user", Value::Map{{"id", SdkService<UserIdProvider>()->Get()}});
    if (ReportsSession.Get()) {
        _customData.Set("session",
            Value::Map{{"id", Guid::New().ToString()}, {"startedAt", DateTime::UtcNow().ToString()}});
    }
    _connections += SdkService<UserIdProvider>()->Changed.Connect(
        [this](const Text& id) { SetCustomData("user", "id", id, {}); });
    _connections += SdkService<CoreApi>()->OnApplicationFocusChanged.Connect(
        [this](bool inFront) { SetCustomData("app", "inForeground", inFront ? "true" : "false", {}); });
    PrepareCrashReport();
}

// Returns what was logged with the last breadcrumb, or an empty text.
static Text LastMessage(const std::deque<Value>& breadcrumbs) {
    return breadcrumbs.empty() ? Text() : breadcrumbs.back()["metadata"]["message"].ToText();
}

// Composes the part of a crash report that tells what happened before the crash. A
// signal handler can't do this.
void ErrorReports::PrepareCrashReport() {
    Value::Map state{{"context", _lastScreen}};
    if (const Text message = LastMessage(_breadcrumbs); !message.Empty()) {
        state.Set("custom", Value::Map{{"last_breadcrumb_name", message}});
    }
    state.Set("state", _customData);
    state.Set("breadcrumbs", Value::List(_breadcrumbs.begin(), _breadcrumbs.end()));
    std::string text = ToJson(Value(state), true);
    text = text.substr(text.find('{') + 1);
    text.erase(text.rfind('}'));
    auto prepared = std::make_shared<const std::string>(std::move(text));
    blackBox.state = prepared.get();
    _previousCrashState = std::exchange(_crashState, std::move(prepared));
}

void ErrorReports::LeaveBreadcrumb(const Breadcrumb& step, const ErrorReporterServiceFilter& filter) {
    const auto type = OneOf(BreadcrumbTypes, step.type);
    if (!IncludesThisService(filter)) return;
    const auto typeIndex = std::ranges::find(BreadcrumbTypes, type) - BreadcrumbTypes;
    const bool isTypeKept = _enabledTypes >> typeIndex & 1;
    if (!isTypeKept) return;
    // A breadcrumb from the log has its level as message: "Info" or "Warning".
    if (type == "log" && LevelOf(step.message == "Info" ? "log" : "warning") < _minLogLevel) return;
    Value entry = Value::Map{{"time", DateTime::UtcNow().ToString()}, {"type", type},
        {"message", LogOutput::Redacted(step.message)}, {"metadata", RedactedMap(step.metadata)}};
    std::lock_guard hold(_lock);
    if (type == "navigation") _lastScreen = step.message;
    _breadcrumbs.push_back(std::move(entry));
    if (_breadcrumbs.size() > _maxBreadcrumbs) _breadcrumbs.pop_front();
    PrepareCrashReport();
}

void ErrorReports::Log(
    const Text& message, const Text& breadcrumb, const ErrorReporterServiceFilter& filter) {
    LeaveBreadcrumb({breadcrumb, "log", {{"message", message}}}, filter);
}

void ErrorReports::SetCustomData(
    const Text& category, const Text& name, const Text& value, const ErrorReporterServiceFilter& filter) {
    if (!IncludesThisService(filter)) return;
    std::lock_guard hold(_lock);
    auto data = _customData[category].None() ? Value::Map() : _customData[category].As<Value::Map>();
    if (value.Null()) {
        data.Remove(name);
    } else {
        data.Set(name, RedactedValue(name, value));
    }
    _customData.Set(category, std::move(data));
    PrepareCrashReport();
}

void ErrorReports::ReportException(const std::exception& failure, const Text& context,
    const Value::Map& metadata, const ErrorReporterServiceFilter& filter) {
    NotifyErrorReport(
        {TypeName(typeid(failure)), failure.what(), "error", context, {{"custom", metadata}}, nullptr},
        filter);
}

// So an error that occurs in every frame doesn't make a report for each.
bool ErrorReports::IsNew(const std::string& error) {
    const auto now = DateTime::UtcNow();
    std::erase_if(_recentErrors, [&](auto& entry) {
        return entry.second > now || (now - entry.second).TotalSeconds() >= _secondsPerError;
    });
    return _recentErrors.emplace(error, now).second;
}

// Makes room for one more report.
static void DeleteOldReports() {
    std::error_code none;
    std::set<fs::path> reports;
    for (auto& entry : fs::directory_iterator(ErrorReports::Folder(), none)) reports.insert(entry.path());
    // The names begin with the date, so the oldest report comes first.
    while (reports.size() >= MaxReports) {
        fs::remove(*reports.begin(), none);
        reports.erase(reports.begin());
    }
}

void ErrorReports::NotifyErrorReport(const ErrorReport& report, const ErrorReporterServiceFilter& filter) {
    const auto severity = OneOf(Severities, report.severity);
    if (!IncludesThisService(filter) || LevelOfSeverity(severity) < _minReportLevel) return;
    std::lock_guard hold(_lock);
    if (!IsNew(Concat(report.errorClass, '\n', report.message))) return;
    auto now = DateTime::UtcNow();
    Value::Map file{{"errorClass", report.errorClass}, {"message", LogOutput::Redacted(report.message)},
        {"severity", severity}, {"context", report.context.Empty() ? _lastScreen : report.context},
        {"time", now.ToString()},
        {"unhandled", !_isLogHandled && report.metadataPerCategory.Contains("LOG")}};
    if (!report.groupingHash.Null()) file.Set("groupingHash", report.groupingHash);
    auto data = report.metadataPerCategory;
    const Text lastMessage = LastMessage(_breadcrumbs);
    if (!lastMessage.Empty()) data["custom"].Set("last_breadcrumb_name", lastMessage);
    for (auto& [category, metadata] : data) {
        if (!metadata.Empty()) file.Set(category, RedactedMap(metadata));
    }
    file.Set("state", _customData);
    file.Set("breadcrumbs", Value::List(_breadcrumbs.begin(), _breadcrumbs.end()));

    DeleteOldReports();
    // If the file can't be written, there is no other place to report this.
    (void)WriteFile(Folder() / Concat(now.Format("yyyy-MM-dd HH.mm.ss.fffffff"), " ", severity, ".json"),
        ToJson(Value(file), true));
}

}
