#include "sdk/care/error_reports.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>

#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log_output.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

namespace fs = std::filesystem;

namespace {

constexpr const char* serviceName = "bugsnag";  // by which filters speak of it
constexpr size_t mostReports = 50;
constexpr std::string_view stepTypes[] = {"navigation", "request", "process", "log", "user", "state", "error", "manual"};  // bits of a mask

const RemoteSetting<int> mostBreadcrumbs{"error_reporter/bugsnag/bugsnag_max_breadcrumbs", "QD.ErrorReporter.BugsnagMaximumBreadcrumbs", 25, 1, 100};
const RemoteSetting<int> secondsPerUniqueLog{"error_reporter/bugsnag/bugsnag_seconds_per_unique_log", "QD.ErrorReporter.BugsnagSecondsPerUniqueLog", 5, 0};
const RemoteSetting<int> breadcrumbTypes{"error_reporter/bugsnag/bugsnag_enabled_breadcrumb_types", "QD.ErrorReporter.BugsnagEnabledBreadcrumbTypes", -1};
const RemoteSetting<bool> autoNotify{"error_reporter/bugsnag/bugsnag_auto_notify", "QD.ErrorReporter.BugsnagAutoNotify", true};

// Nothing that must not be written down.
Value Clean(const Text& name, const Value& value) {
    if (value.None()) return value;
    if (LogOutput::IsSecretName(name)) return "***";
    return std::holds_alternative<Value::List>(value.Inside()) || std::holds_alternative<Value::Map>(value.Inside())
               ? ToJson(value) : LogOutput::Redacted(value.ToText());
}
Value Clean(const Value::Map& data) {
    Value::Map clean;
    for (auto& [name, value] : data) clean.Set(name, Clean(name, value));
    return clean;
}

bool IsMeant(const ErrorReporterServiceFilter& filter) {
    return filter.includeAllServices || !filter.excludeDefaultServices || std::ranges::find(filter.serviceNames, serviceName) != filter.serviceNames.end();
}

// All that a signal handler may touch: written beforehand, in memory of its own.
struct {
    char path[1024];
    std::atomic<const std::string*> state;  // the inside of a report
    std::atomic<bool> told;
} blackBox;

void Write(int file, std::string_view text) {
    while (!text.empty()) {
        auto written = write(file, text.data(), text.size());
        if (written <= 0) return;
        text.remove_prefix(size_t(written));
    }
}

void OnSignal(int signal) {
    std::signal(signal, SIG_DFL);
    if (!blackBox.told.exchange(true)) {
        const char* name = signal == SIGSEGV ? "SIGSEGV" : signal == SIGABRT ? "SIGABRT" : signal == SIGFPE ? "SIGFPE" : signal == SIGILL ? "SIGILL" : signal == SIGTRAP ? "SIGTRAP" : "SIGBUS";
        int file = open(blackBox.path, O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600);
        if (const std::string* state = blackBox.state; file >= 0 && state) {
            Write(file, "{\n  \"errorClass\": \"");
            Write(file, name);
            Write(file, "\",\n  \"message\": \"The program crashed\",\n  \"severity\": \"error\",\n");
            Write(file, *state);
            Write(file, "}\n");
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
            blackBox.told = true;
        } catch (...) {
        }
    }
    std::abort();
}

}

void ErrorReports::Init() {
    SdkService<RemoteConfig>()->Register({&mostBreadcrumbs, &secondsPerUniqueLog, &breadcrumbTypes, &autoNotify});
    auto reports = Make<ErrorReports>();
    Kindrel::CommonServiceFactory::Register<IErrorReporterApi>(reports);
    if (autoNotify.Get()) CatchCrashes();
}

void ErrorReports::CatchCrashes() {
    std::error_code full;
    fs::create_directories(Folder(), full);
    auto path = (Folder() / Concat(DateTime::UtcNow().Format("yyyy-MM-dd HH.mm.ss.fff"), " crash.json")).string();
    path.copy(blackBox.path, sizeof blackBox.path - 1);
    for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS, SIGTRAP}) std::signal(signal, &OnSignal);
    std::set_terminate(&OnTerminate);
}

fs::path ErrorReports::Folder() { return Engine::Device::DataFolder() / "reports"; }

ErrorReports::ErrorReports() : _mostSteps(size_t(mostBreadcrumbs.Get())), _secondsPerError(secondsPerUniqueLog.Get()), _stepTypes(breadcrumbTypes.Get()) {
    _custom.Set("app", Value::Map{{"version", NativeInfo::GetAppVersion()}, {"build", NativeInfo::GetAppBuildNumber()}});
    _custom.Set("device", Value::Map{{"model", NativeInfo::GetDeviceModel()}, {"os", NativeInfo::GetOSVersion()}, {"locale", NativeInfo::GetLocale()}});
    _custom.Set("user", Value::Map{{"id", SdkService<UserIdProvider>()->Get()}});
    Prepare();
}

// What a report says of the state and the steps, ready for a crash that leaves no time to write it.
void ErrorReports::Prepare() {
    Value state = Value::Map{{"state", _custom}, {"breadcrumbs", Value::List(_steps.begin(), _steps.end())}};
    std::string text = ToJson(state, true);
    text = text.substr(text.find('{') + 1);
    text.erase(text.rfind('}'));
    auto prepared = std::make_shared<const std::string>(std::move(text));
    blackBox.state = prepared.get();
    _preparedBefore = std::exchange(_prepared, std::move(prepared));
}

void ErrorReports::LeaveBreadcrumb(const Breadcrumb& step, const ErrorReporterServiceFilter& filter) {
    auto type = std::ranges::find(stepTypes, step.type.View());
    if (!IsMeant(filter) || (type != std::end(stepTypes) && !(_stepTypes >> (type - stepTypes) & 1))) return;
    Value entry = Value::Map{{"time", DateTime::UtcNow().ToString()}, {"type", step.type}, {"message", LogOutput::Redacted(step.message)},
                             {"metadata", Clean(step.metadata)}};
    std::lock_guard hold(_lock);
    _steps.push_back(std::move(entry));
    if (_steps.size() > _mostSteps) _steps.pop_front();
    Prepare();
}

void ErrorReports::Log(const Text& message, const Text& breadcrumb, const ErrorReporterServiceFilter& filter) {
    LeaveBreadcrumb({breadcrumb, "log", {{"message", message}}}, filter);
}

void ErrorReports::SetCustomData(const Text& category, const Text& name, const Text& value, const ErrorReporterServiceFilter& filter) {
    if (!IsMeant(filter)) return;
    std::lock_guard hold(_lock);
    auto data = _custom[category].None() ? Value::Map() : _custom[category].As<Value::Map>();
    if (value.Null()) data.Remove(name);
    else data.Set(name, Clean(name, value));
    _custom.Set(category, std::move(data));
    Prepare();
}

void ErrorReports::ReportException(const std::exception& failure, const Text& context, const Value::Map& metadata, const ErrorReporterServiceFilter& filter) {
    NotifyErrorReport({TypeName(typeid(failure)), failure.what(), "error", context, {{"custom", metadata}}, nullptr}, filter);
}

// A fault that comes again in every frame is one report.
bool ErrorReports::IsNew(const std::string& error) {
    auto now = DateTime::UtcNow();
    if (error == _lastError && (now - _lastTime).TotalSeconds() < _secondsPerError) return false;
    _lastError = error;
    _lastTime = now;
    return true;
}

void ErrorReports::NotifyErrorReport(const ErrorReport& report, const ErrorReporterServiceFilter& filter) {
    if (!IsMeant(filter)) return;
    std::lock_guard hold(_lock);
    if (!IsNew(Concat(report.errorClass, '\n', report.message))) return;
    auto now = DateTime::UtcNow();
    Value::Map file{{"errorClass", report.errorClass}, {"message", LogOutput::Redacted(report.message)}, {"severity", report.severity},
                    {"context", report.context}, {"time", now.ToString()}};
    if (!report.groupingHash.Null()) file.Set("groupingHash", report.groupingHash);
    for (auto& [category, metadata] : report.metadataPerCategory) {
        if (!metadata.Empty()) file.Set(category, Clean(metadata));
    }
    file.Set("state", _custom);
    file.Set("breadcrumbs", Value::List(_steps.begin(), _steps.end()));

    std::error_code none;
    std::set<fs::path> reports;
    for (auto& entry : fs::directory_iterator(Folder(), none)) reports.insert(entry.path());
    for (; reports.size() >= mostReports; reports.erase(reports.begin())) fs::remove(*reports.begin(), none);
    // Who cannot write here cannot write of it either: the log has the error already.
    (void)WriteFile(Folder() / Concat(now.Format("yyyy-MM-dd HH.mm.ss.fff"), " ", report.severity, ".json"), ToJson(Value(file), true));
}

}
