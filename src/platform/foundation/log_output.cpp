#include "platform/foundation/log_output.h"

#include <execinfo.h>

#include "base/date_time.h"
#include "base/main_thread.h"

namespace Kindrel::LogOutput {

namespace {

constexpr int OldFiles = 2;

struct File {
    std::mutex lock;
    std::filesystem::path folder;
    std::ofstream stream;
    uintmax_t size = 0;
    uintmax_t limit = 0;

    std::filesystem::path Path(int age) const {
        return folder / (age ? Concat("log.", age, ".txt") : "log.txt");
    }
    void Start() {
        std::error_code ignored;
        size = std::filesystem::file_size(Path(0), ignored);
        if (ignored) size = 0;
        stream.open(Path(0), std::ios::app);
    }
    void Rotate() {
        stream.close();
        std::error_code ignored;  // if the file can't be renamed, it goes on growing
        for (int age = OldFiles; age > 0; --age) std::filesystem::rename(Path(age - 1), Path(age), ignored);
        Start();
    }
};

File& TheFile() {
    static File& file = *new File;
    return file;
}

// The functions on the call stack, one a line. addr2line finds the names for their addresses.
std::string Stack() {
    void* functions[32];
    const int count = backtrace(functions, std::size(functions));
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(functions, count), &std::free);
    std::string text;
    for (int i = 0; names && i < count; ++i) text += Concat("    ", names.get()[i], '\n');
    return text;
}

std::string Line(const LogEntry& entry) {
    std::string line =
        Concat(DateTime::UtcNow().Format("yyyy-MM-dd HH:mm:ss.fff"), ' ', EnumName(entry.level), ' ');
    if (!entry.exception.empty()) line += Concat(entry.exception, ": ");
    line += entry.message;
    const char* separator = " {";
    for (auto& [key, value] : entry.dimensions) {
        line += Concat(separator, key, ": ", value);
        separator = ", ";
    }
    if (!entry.dimensions.empty()) line += '}';
    const std::string file = std::filesystem::path(entry.where.file_name()).filename().string();
    return line += Concat(" (", file, ':', entry.where.line(), ")\n", tellsStack ? Stack() : "");
}

bool InWord(char c) {
    return std::isalnum(uint8_t(c)) || c == '_' || c == '-';
}
bool InAddress(char c) {
    return InWord(c) || c == '.' || c == '+' || c == '%';
}

// Returns where the e-mail address around the '@' at `at` starts and ends, or nothing if there is none.
std::optional<std::pair<size_t, size_t>> AddressAround(std::string_view text, size_t at) {
    size_t from = at;
    size_t to = at + 1;
    while (from > 0 && InAddress(text[from - 1])) --from;
    while (to < text.size() && InAddress(text[to])) ++to;
    if (from == at || text.substr(at, to - at).find('.') == std::string_view::npos) return std::nullopt;
    return std::pair(from, to);
}

}

void Open(const std::filesystem::path& folder, uintmax_t bytesPerFile) {
    MainThread::SetReporter(&ReportToLog);
    File& file = TheFile();
    std::lock_guard hold(file.lock);
    std::error_code ignored;  // without the folder, the log is still written to stderr
    std::filesystem::create_directories(folder, ignored);
    file.folder = folder;
    file.limit = bytesPerFile;
    file.stream.close();
    file.Start();
}

void Close() {
    std::lock_guard hold(TheFile().lock);
    TheFile().stream.close();
}

static std::atomic<int> errors = 0;
int ErrorCount() {
    return errors;
}

void Write(const LogEntry& entry) {
    errors += entry.level == LogLevel::Error;
    std::string line = Line(entry);
    std::fwrite(line.data(), 1, line.size(), stderr);
    File& file = TheFile();
    std::lock_guard hold(file.lock);
    if (!file.stream.is_open()) return;
    if (file.size + line.size() > file.limit) file.Rotate();
    file.stream.clear();  // the last write may have failed because the disk was full
    file.stream << line << std::flush;
    file.size += line.size();
}

void ReportToLog(std::string_view where, const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& e) {
        Log::Error(Concat(where, " - ", e.what()), {{"exception", TypeName(typeid(e))}});
    } catch (...) {
        Log::Error(where);
    }
}

bool IsSecretName(std::string_view name) {
    std::string lower(name);
    std::ranges::transform(
        lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    return lower.find("secret") != lower.npos || lower.find("password") != lower.npos ||
        lower.ends_with("token") || lower.ends_with("authorization") || lower.ends_with("email") ||
        lower.ends_with("cookie");
}

std::string Redacted(std::string_view text) {
    std::string out;
    size_t done = 0;  // how much of `text` has been copied to `out`
    auto blot = [&](size_t from, size_t to) {
        if (from < done) return;
        out += text.substr(done, from - done);
        out += "***";
        done = to;
    };
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '@') {
            if (auto address = AddressAround(text, i)) blot(address->first, address->second);
            continue;
        }
        // Secrets have one of these forms: name=value, name: value, "name":"value", Bearer value.
        const bool isWordStart = InWord(text[i]) && (i == 0 || !InWord(text[i - 1]));
        if (!isWordStart) continue;
        size_t end = i;
        while (end < text.size() && InWord(text[end])) ++end;
        std::string_view name = text.substr(i, end - i);
        bool bearer = name == "Bearer";
        if (!bearer && !IsSecretName(name)) continue;
        size_t value = text.find_first_not_of("\"' ", end);
        if (value == text.npos) break;
        if (!bearer) {
            if (text[value] != '=' && text[value] != ':') continue;
            value = text.find_first_not_of("\"' ", value + 1);
            if (value == text.npos) break;
        }
        // The token after "Bearer" is masked when the loop comes to that word.
        if (text.substr(value).starts_with("Bearer ")) continue;
        blot(value, std::min(text.find_first_of("\"' &,;}\n", value), text.size()));
    }
    out += text.substr(std::min(done, text.size()));
    return out;
}

}
