// What the program may know about the machine, and where it keeps its files. What only a phone has answers "none".
#pragma once
#include "base/signal.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

// the last: nothing may be written, for whatever reason
enum class DiskState : uint8_t { Good, Full, Locked };
enum class Reachability : uint8_t { None, Carrier, LocalNetwork };

class Device {
public:
    static constexpr const char* AppVersion = "1.0.0";
    static constexpr const char* AppIdentifier = "lexaro.desktop";

    static Text Model();
    static Text OperatingSystem();
    static Text Language();  // "en", "fr", …: the person's, from the environment
    static Text Region();  // "US", or none
    static float Battery();  // 0 to 1; −1 without one
    static Text UniqueId();  // made at the first start of a profile, kept with its data

    // The loopback is a way to our server, so this is LocalNetwork wherever it exists. Tests set it.
    static Reachability Network();
    static void SetNetwork(Reachability now);
    static Signal<Reachability>& NetworkChanged();

    // Each profile has its own account, data and settings. Chosen once, before anything asks for a folder.
    static void SetProfile(std::string_view name);
    static std::filesystem::path DataFolder();
    static std::filesystem::path CacheFolder();
    static std::filesystem::path ContentFolder();  // packaged content, read only
    static std::filesystem::path HomeFolder();  // this person's, on the desktop
    static std::filesystem::path PicturesFolder();  // where this person keeps pictures: the desktop says
    static int64_t FreeDiskSpace();
    static DiskState Disk();  // tries it. On any thread
};

// What the program asks of the desktop around it.
class System {
public:
    static void SetArguments(int count, char** values);
    static const std::vector<std::string>& Arguments();
    // the value after "--name"; none when missing, "" when it stands alone
    static Text Argument(std::string_view name);

    static void Copy(std::string_view text);
    // whoever pastes gets what he can use; false: only the text
    static bool CopyPicture(std::string_view text, Bytes png);
    static Text Clipboard();
    // http, https and mailto only. Later: nothing here opens it
    static void OpenUrl(const Text& url, Function<void()> failed = nullptr);
    static Signal<const Text&>& NothingOpens();  // an address, and who has asked for it doesn't tell
    // clicked anywhere, they open this program from now on
    static void TakeLinks(std::string_view scheme, std::string_view profile);

    // Phone only: false, and nothing happens.
    static bool Share(std::string_view) { return false; }
};

}
