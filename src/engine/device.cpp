#include "engine/device.h"

#include <SDL.h>
#include <pwd.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/encoding.h"
#include "base/files.h"
#include "base/guid.h"
#include "base/hash.h"
#include "base/main_thread.h"

extern char** environ;

namespace Engine {

namespace fs = std::filesystem;

static std::string FirstLine(const char* file) {
    std::ifstream in(file);
    std::string line;
    std::getline(in, line);
    return line;
}

Text Device::Model() {
    auto name = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    return name.empty() ? "Desktop" : name;
}

Text Device::OperatingSystem() {
    std::ifstream in("/etc/os-release");
    for (std::string line; std::getline(in, line);) {
        constexpr std::string_view key = "PRETTY_NAME=\"";
        if (line.starts_with(key)) return line.substr(key.size(), line.size() - key.size() - 1);
    }
    return "Linux";
}

// The user's locale, such as "de_AT.UTF-8".
static std::string Locale() {
    for (auto* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = getenv(name);
        if (!value || !*value) continue;
        const std::string_view locale = value;
        const bool isNeutral = locale == "C" || locale.starts_with("C.") || locale == "POSIX";
        if (!isNeutral) return value;
    }
    return "en_US";
}
Text Device::Language() {
    return Locale().substr(0, 2);
}
Text Device::Region() {
    auto locale = Locale();
    return locale.size() >= 5 && locale[2] == '_' ? Text(locale.substr(3, 2)) : Text();
}

float Device::Battery() {
    std::error_code none;
    for (auto& supply : fs::directory_iterator("/sys/class/power_supply", none)) {
        const bool isOfAccessory = FirstLine((supply.path() / "scope").c_str()) == "Device";
        if (isOfAccessory) continue;  // such as a wireless mouse
        auto capacity = FirstLine((supply.path() / "capacity").c_str());
        if (!capacity.empty()) return float(std::atoi(capacity.c_str())) / 100;
    }
    return -1;
}

Text Device::UniqueId() {
    static std::map<fs::path, std::string> idsByFile;
    auto file = DataFolder() / "device";
    auto& id = idsByFile[file];
    if (id.empty()) {
        auto stored = ReadFile(file);
        auto guid = stored ? Guid::Parse(AsChars(*stored)) : std::nullopt;
        id = (guid ? *guid : Guid::New()).Digits();
        if (!guid) {
            // A file that can't be read is kept for inspection, as Preferences does.
            std::error_code ignored;
            fs::rename(file, file.string() + ".broken", ignored);
            WriteFile(file, AsBytes(id));
        }
    }
    return id;
}

// ---- Network ----

static Reachability reachability = Reachability::LocalNetwork;

Reachability Device::Network() {
    return reachability;
}
void Device::SetNetwork(Reachability now) {
    if (reachability == now) return;
    reachability = now;
    NetworkChanged().Raise(now);
}
Signal<Reachability>& Device::NetworkChanged() {
    static Signal<Reachability> changed;
    return changed;
}

// ---- Folders ----

static std::string profile = "player";

// A folder for the files of all profiles. Some of these files can sign a player in, so other users get no
// access.
static fs::path SharedFolder(const char* variable, const char* below) {
    auto* base = getenv(variable);
    const bool isBaseSet = base && *base == '/';
    fs::path root = isBaseSet ? fs::path(base) : Device::HomeFolder() / below;
    fs::path folder = root / "lexaro";
    std::error_code ignored;  // a full disk is reported when a file is written
    fs::create_directories(folder, ignored);
    fs::permissions(folder, fs::perms::owner_all, ignored);
    return folder;
}
static fs::path AllDataFolder() {
    return SharedFolder("XDG_DATA_HOME", ".local/share");
}
static fs::path AllCachesFolder() {
    return SharedFolder("XDG_CACHE_HOME", ".cache");
}

// The profile's own folder.
static fs::path ProfileFolder(const fs::path& all) {
    std::error_code ignored;
    fs::create_directories(all / profile, ignored);
    return all / profile;
}
fs::path Device::DataFolder() {
    return ProfileFolder(AllDataFolder());
}
fs::path Device::CacheFolder() {
    return ProfileFolder(AllCachesFolder());
}

void Device::SetProfile(std::string_view name) {
    constexpr size_t maxLength = 40;
    std::string plainName;
    for (char c : name.substr(0, maxLength)) {
        plainName += isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_' ? c : '_';
    }
    profile = plainName.empty() ? "player" : plainName;
    const bool isUnchanged = name.size() <= maxLength && plainName.find('_') == plainName.npos;
    if (isUnchanged) return;
    // Other characters have become "_", and a long name was cut, so different names may now look the same. A
    // number made from the whole name tells them apart. A folder without such a number goes to the first
    // profile that asks for it.
    profile += "-" + HexLower(Md5(AsBytes(name))).substr(0, 8);
    for (auto& all : {AllDataFolder(), AllCachesFolder()}) {
        std::error_code none;
        if (!fs::exists(all / profile, none)) fs::rename(all / plainName, all / profile, none);
    }
}

// The build puts it beside the program. The environment variable names another one.
fs::path Device::ContentFolder() {
    if (auto* set = getenv("LEXARO_CONTENT")) return set;
    std::error_code none;
    return fs::read_symlink("/proc/self/exe", none).parent_path() / "content";
}

fs::path Device::HomeFolder() {
    if (auto* home = getenv("HOME")) return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

// The desktop keeps it in the file user-dirs.dirs, in a line such as XDG_PICTURES_DIR="$HOME/Bilder".
fs::path Device::PicturesFolder() {
    auto* settings = getenv("XDG_CONFIG_HOME");
    const fs::path home = HomeFolder();
    const bool isConfigSet = settings && *settings == '/';
    const fs::path configFolder = isConfigSet ? fs::path(settings) : home / ".config";
    std::ifstream in(configFolder / "user-dirs.dirs");
    constexpr std::string_view inHomePrefix = "XDG_PICTURES_DIR=\"$HOME/";
    constexpr std::string_view anywherePrefix = "XDG_PICTURES_DIR=\"";
    fs::path folder = home / "Pictures";
    for (std::string line; std::getline(in, line);) {
        if (!line.ends_with('"')) continue;
        if (line.starts_with(inHomePrefix)) {
            folder = home / line.substr(inHomePrefix.size(), line.size() - inHomePrefix.size() - 1);
        } else if (line.starts_with(anywherePrefix)) {
            folder = line.substr(anywherePrefix.size(), line.size() - anywherePrefix.size() - 1);
        }
    }
    std::error_code none;
    return fs::is_directory(folder, none) ? folder : home;
}

Text Device::PathToShow(const fs::path& path) {
    const fs::path belowHome = path.lexically_relative(HomeFolder());
    const bool isOutside = belowHome.empty() || *belowHome.begin() == "..";
    return (isOutside ? path : "~" / belowHome).string();
}

int64_t Device::FreeDiskSpace() {
    std::error_code none;
    return int64_t(fs::space(DataFolder(), none).available);
}

DiskState Device::CheckDisk() {
    constexpr size_t neededBytes = 1 << 20;
    const auto trialFile = DataFolder() / "trial";
    const bool isWritten = WriteFile(trialFile, Bytes(neededBytes));
    const int reason = errno;
    std::error_code none;
    fs::remove(trialFile, none);
    if (isWritten) return DiskState::Good;
    return reason == ENOSPC || reason == EDQUOT ? DiskState::Full : DiskState::Locked;
}

// ---- System ----

static std::vector<std::string> arguments;

void System::SetArguments(int count, char** values) {
    arguments.assign(values, values + count);
}
const std::vector<std::string>& System::Arguments() {
    return arguments;
}

Text System::Argument(std::string_view name) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        const bool isWanted =
            argument.size() == name.size() + 2 && argument.starts_with("--") && argument.ends_with(name);
        if (!isWanted) continue;
        const bool hasValue = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
        return hasValue ? Text(arguments[i + 1]) : Text("");
    }
    return {};
}

static Text ownClipboard = "";  // used when there is no display

void System::CopyText(std::string_view text) {
    ownClipboard = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(ownClipboard.CStr());
}

Text System::Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownClipboard;
    std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? Text(text.get()) : Text("");
}

Signal<const Text&>& System::OpenUrlFailed() {
    static Signal<const Text&> signal;
    return signal;
}

// Starts a program without a shell, so its arguments need no quotes. `command` ends with null. Returns
// nothing if the program can't be started.
static std::optional<pid_t> StartProgram(const char* const* command) {
    // The program gets its own session. Otherwise, closing the game's terminal would also end a browser that
    // the game has opened.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    pid_t child;
    const int failure = posix_spawnp(&child, command[0], /*file_actions=*/nullptr, &attributes,
        const_cast<char* const*>(command), environ);
    posix_spawnattr_destroy(&attributes);
    return failure == 0 ? std::optional(child) : std::nullopt;
}

void System::OpenUrl(const Text& url, Function<void()> failed) {
    auto reportResult = [url, failed = std::move(failed)](bool opens) {
        if (opens) return;
        if (failed) {
            failed();
        } else {
            OpenUrlFailed().Raise(url);
        }
    };
    const auto view = url.View();
    const bool isAllowed =
        view.starts_with("https://") || view.starts_with("http://") || view.starts_with("mailto:");
    const char* command[] = {"xdg-open", url.CStr(), nullptr};
    const auto started = isAllowed ? StartProgram(command) : std::nullopt;
    if (!started) {
        return MainThread::Post([tell = std::move(reportResult)] { tell(false); });
    }
    std::thread([child = *started, tell = std::move(reportResult)]() mutable {
        const auto start = std::chrono::steady_clock::now();
        int status = 0;
        waitpid(child, &status, 0);
        // xdg-open may run as long as the program that it has opened. Then its status doesn't matter.
        const bool hasRunLong = std::chrono::steady_clock::now() - start > std::chrono::seconds(10);
        MainThread::Post([opens = status == 0 || hasRunLong, tell = std::move(tell)] { tell(opens); });
    }).detach();
}

// Quotes an argument for a desktop entry. A backslash escapes a character there and must itself be doubled;
// a "%" is doubled because a single one has a meaning of its own.
static std::string Quoted(std::string_view argument) {
    std::string quoted = "\"";
    for (char c : argument) {
        if (c == '\\') quoted += R"(\\\)";
        if (c == '"' || c == '`' || c == '$') quoted += R"(\\)";
        if (c == '%') quoted += c;
        quoted += c;
    }
    return quoted + '"';
}

// Whether an argument has a character that means something else in a desktop entry, unless it is quoted.
static bool NeedsQuotes(std::string_view argument) {
    return argument.empty() || argument.find_first_of(" \t\n\"'\\><~|&;$*?#()`%") != argument.npos;
}

// Writes a text as the value of a desktop entry.
static std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char c : text) escaped.append(c == '\\' ? 2 : 1, c);
    return escaped;
}

void System::RegisterForLinks(std::string_view scheme, std::string_view profile) {
    std::error_code none;
    const fs::path program = fs::read_symlink("/proc/self/exe", none);
    const fs::path folder = AllDataFolder().parent_path() / "applications";
    const fs::path file = folder / "lexaro.desktop";
    const fs::path cache = folder / "mimeinfo.cache";
    // On i3, Sway, LXQt and LXDE, xdg-open reads the entry by itself, and takes quotes for a part of the
    // arguments. So most entries have none. If one argument needs quotes, both get them. Then xdg-open can't
    // start the program. With quotes around the profile alone, it would open a new account.
    const bool hasQuotes = NeedsQuotes(program.string()) || NeedsQuotes(profile);
    auto write = [&](std::string_view argument) {
        return hasQuotes ? Quoted(argument) : std::string(argument);
    };
    const std::string entry =
        Concat("[Desktop Entry]\nType=Application\nName=Lexaro Live\nNoDisplay=true\nIcon=",
            Escaped((Device::ContentFolder() / "pictures/lexaro.png").string()),
            "\nTryExec=", Escaped(program.string()),  // without the program, desktops ignore the entry
            "\nExec=", write(program.string()), " --profile ", write(profile),
            " %u\nMimeType=x-scheme-handler/", scheme, ";\n");
    const auto oldEntry = ReadFile(file);
    const bool isUpToDate = oldEntry && AsChars(*oldEntry) == entry;
    // Many desktops only read the cache that the command below makes of the folder. The command may have been
    // missing when the entry was written.
    const bool isKnown = fs::last_write_time(cache, none) >= fs::last_write_time(file, none);
    if (isUpToDate && isKnown) return;
    if (!isUpToDate && !WriteFile(file, AsBytes(entry))) return;
    const char* command[] = {"update-desktop-database", folder.c_str(), nullptr};
    if (const auto child = StartProgram(command)) waitpid(*child, /*status=*/nullptr, /*options=*/0);
}

}
