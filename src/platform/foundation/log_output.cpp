/*
 * Formats log entries as lines, writes them to stderr and a rotating file, and finds the secrets
 * to mask in a text. Write formats a line without a lock; WriteToFile then takes the file's lock,
 * so that lines and rotations from several threads don't mix. Nothing goes to the file before Open
 * or after Close. Write doesn't mask anything itself: Log calls Redacted and IsSecretName before
 * it passes an entry on.
 */
#include "platform/foundation/log_output.h"

#include <execinfo.h>

#include "base/date_time.h"
#include "base/main_thread.h"

namespace Kindrel::LogOutput {

namespace {

constexpr int OldFileCount = 2;
constexpr const char* DateFormat = "yyyy-MM-dd HH:mm:ss.fff";

// `lock` guards the other members. OpenStream and Rotate expect their caller to hold it.
struct RotatingFile {
    std::mutex lock;
    std::filesystem::path folder;
    std::ofstream stream;
    uintmax_t size = 0;
    uintmax_t limit = 0;

    std::filesystem::path PathOf(int age) const {
        return folder / (age ? Concat("log.", age, ".txt") : "log.txt");
    }
    void OpenStream() {
        std::error_code ignored;
        // The stream appends, so what an earlier run left in the file counts towards the limit. If
        // there is no file yet, the size is 0.
        size = std::filesystem::file_size(PathOf(0), ignored);
        if (ignored) size = 0;
        stream.open(PathOf(0), std::ios::app);
    }
    void Rotate() {
        stream.close();
        std::error_code ignored;  // if the file can't be renamed, it goes on growing
        // Starts with the oldest file: log.1.txt becomes log.2.txt, then log.txt becomes
        // log.1.txt. In the other order, log.txt would overwrite log.1.txt before that had been
        // moved.
        for (int age = OldFileCount; age > 0; --age) {
            std::filesystem::rename(PathOf(age - 1), PathOf(age), ignored);
        }
        OpenStream();
    }
};

RotatingFile& LogFile() {
    static RotatingFile& file = *new RotatingFile;
    return file;
}

// The functions on the call stack, one a line. addr2line finds the names for their addresses.
std::string CallStack() {
    void* functions[32];
    const int count = backtrace(functions, std::size(functions));
    // backtrace_symbols puts all names in a single block, so one call of free releases them. If it
    // returns null, the text stays empty.
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(functions, count), &std::free);
    std::string text;
    for (int i = 0; names && i < count; ++i) text += Concat("    ", names.get()[i], '\n');
    return text;
}

std::string FormatLine(const LogEntry& entry) {
    std::string line = Concat(DateTime::UtcNow().Format(DateFormat), ' ', EnumName(entry.level), ' ');
    if (!entry.exception.empty()) line += Concat(entry.exception, ": ");
    line += entry.message;
    const char* separator = " {";
    for (auto& [key, value] : entry.dimensions) {
        line += Concat(separator, key, ": ", value);
        separator = ", ";
    }
    if (!entry.dimensions.empty()) line += '}';
    const std::string file = std::filesystem::path(entry.where.file_name()).filename().string();
    return line += Concat(" (", file, ':', entry.where.line(), ")\n", logsCallStack ? CallStack() : "");
}

bool IsWordCharacter(char c) {
    // std::isalnum needs a value from 0 to 255. Without the cast, a byte of a non-ASCII character
    // could be negative.
    return std::isalnum(uint8_t(c)) || c == '_' || c == '-';
}
bool IsAddressCharacter(char c) {
    return IsWordCharacter(c) || c == '.' || c == '+' || c == '%';
}

// Returns where the e-mail address around the '@' at `at` starts and ends, or nothing if there is none.
std::optional<std::pair<size_t, size_t>> FindAddressAround(std::string_view text, size_t at) {
    size_t from = at;
    size_t to = at + 1;
    while (from > 0 && IsAddressCharacter(text[from - 1])) --from;
    while (to < text.size() && IsAddressCharacter(text[to])) ++to;
    // There must be a character before the @ and a dot somewhere after it, so "x@y" isn't taken
    // for an address.
    if (from == at || text.substr(at, to - at).find('.') == std::string_view::npos) return std::nullopt;
    return std::pair(from, to);
}

// If the word at `wordStart` names a secret, returns where its value begins. Secrets have one of these forms:
// name=value, name: value, "name":"value", Bearer value.
std::optional<size_t> FindSecretOf(std::string_view text, size_t wordStart) {
    static constexpr const char* blanksAndQuotes = "\"' ";
    size_t wordEnd = wordStart;
    while (wordEnd < text.size() && IsWordCharacter(text[wordEnd])) ++wordEnd;
    const std::string_view name = text.substr(wordStart, wordEnd - wordStart);
    const bool isBearer = name == "Bearer";
    if (!isBearer && !IsSecretName(name)) return std::nullopt;

    size_t value = text.find_first_not_of(blanksAndQuotes, wordEnd);
    if (value != text.npos && !isBearer) {
        // Without = or : after it, the name is an ordinary word, as in "the token expired". Only
        // "Bearer" is followed directly by its value.
        if (text[value] != '=' && text[value] != ':') return std::nullopt;
        value = text.find_first_not_of(blanksAndQuotes, value + 1);
    }
    if (value == text.npos) return std::nullopt;
    // In "Authorization: Bearer value", the word "Bearer" names the secret.
    if (text.substr(value).starts_with("Bearer ")) return std::nullopt;
    return value;
}

}

void Open(const std::filesystem::path& folder, uintmax_t bytesPerFile) {
    MainThread::SetReporter(&ReportToLog);
    RotatingFile& file = LogFile();
    std::lock_guard hold(file.lock);
    std::error_code ignored;  // without the folder, the log is still written to stderr
    std::filesystem::create_directories(folder, ignored);
    file.folder = folder;
    file.limit = bytesPerFile;
    // Needed if Open is called again, because a stream that is still open can't open another file.
    file.stream.close();
    file.OpenStream();
}

void Close() {
    std::lock_guard hold(LogFile().lock);
    LogFile().stream.close();
}

static std::atomic<int> errorCount = 0;
int ErrorCount() {
    return errorCount;
}

static void WriteToFile(const std::string& line) {
    RotatingFile& file = LogFile();
    std::lock_guard hold(file.lock);
    if (!file.stream.is_open()) return;
    // Checked before writing, so that a line isn't split between two files. With a limit of
    // 2,000,000 and a size of 1,999,950, a line of 100 bytes goes to a new file.
    if (file.size + line.size() > file.limit) file.Rotate();
    file.stream.clear();  // the last write may have failed because the disk was full
    file.stream << line << std::flush;
    file.size += line.size();
}

void Write(const LogEntry& entry) {
    if (entry.level == LogLevel::Error) ++errorCount;
    const std::string line = FormatLine(entry);
    std::fwrite(line.data(), 1, line.size(), stderr);
    WriteToFile(line);
}

void NoteStart(std::string_view commit) {
    WriteToFile(Concat(DateTime::UtcNow().Format(DateFormat), " Started. Commit: ", commit, '\n'));
}

void ReportToLog(std::string_view where, const std::exception_ptr& failure) {
    // An exception_ptr shows what it holds only when it is rethrown. Anything that isn't a
    // std::exception has no text to log, so just the place is logged.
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
    // "secret" and "password" count anywhere in the name, the other words only at its end:
    // "passwordHash" and "access_token" match, "tokenCount" doesn't.
    return lower.find("secret") != lower.npos || lower.find("password") != lower.npos ||
        lower.ends_with("token") || lower.ends_with("authorization") || lower.ends_with("email") ||
        lower.ends_with("cookie");
}

std::string Redacted(std::string_view text) {
    std::string out;
    size_t copiedEnd = 0;  // how much of `text` has been copied to `out`
    auto mask = [&](size_t from, size_t to) {
        // Skips a match that begins in text already masked. If an address follows "email=", it is
        // masked as that name's value first, and found again at its @.
        if (from < copiedEnd) return;
        out += text.substr(copiedEnd, from - copiedEnd);
        out += "***";
        copiedEnd = to;
    };
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isWordStart = IsWordCharacter(text[i]) && (i == 0 || !IsWordCharacter(text[i - 1]));
        if (text[i] == '@') {
            if (auto address = FindAddressAround(text, i)) mask(address->first, address->second);
        } else if (isWordStart) {
            const auto secret = FindSecretOf(text, i);
            // The value ends before the next of these characters or at the end of the text:
            // "token=abc&id=7" becomes "token=***&id=7".
            if (secret) mask(*secret, std::min(text.find_first_of("\"' &,;}\n", *secret), text.size()));
        }
    }
    out += text.substr(std::min(copiedEnd, text.size()));
    return out;
}

}
