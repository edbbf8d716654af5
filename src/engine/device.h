// Facts about the machine, the folders in which the program keeps its files, and what it asks of the desktop.
#pragma once
#include "base/signal.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

// Full: less than a megabyte can be written, because the disk or the user's quota has no more room. Locked:
// nothing can be written for another reason.
enum class DiskState : uint8_t { Good, Full, Locked };
enum class Reachability : uint8_t { None, Carrier, LocalNetwork };

class Device {
public:
    static constexpr const char* AppVersion = "1.75.1";
    static constexpr const char* AppIdentifier = "lexaro.desktop";

    static Text Model();
    static Text OperatingSystem();
    static Text Language();  // "en", "fr", …, from the user's locale
    static Text Region();  // "US", …, or none
    static float Battery();  // 0 to 1; −1 without a battery
    static Text UniqueId();  // made when a profile is first used, and kept with its data

    // LocalNetwork, because the game server runs on this machine. Tests and the console change it with
    // SetNetwork.
    static Reachability Network();
    static void SetNetwork(Reachability now);
    static Signal<Reachability>& NetworkChanged();

    // Chooses the profile, which has an account, data and settings of its own. Must be called before
    // anything asks for a folder.
    static void SetProfile(std::string_view name);
    static std::filesystem::path DataFolder();
    static std::filesystem::path CacheFolder();
    static std::filesystem::path ContentFolder();  // packaged content, read only
    static std::filesystem::path HomeFolder();  // the user's
    static std::filesystem::path PicturesFolder();  // the user's folder for pictures, as set in the desktop
    // A path as texts on the screen show it, with "~" for the home folder. The folder's own name is often the
    // user's real name, and others may watch.
    static Text PathToShow(const std::filesystem::path& path);
    static int64_t FreeDiskSpace();
    static DiskState CheckDisk();  // writes a file to find out; may be called on any thread
};

// The program's arguments, and what it asks of the desktop.
class System {
public:
    static void SetArguments(int count, char** values);
    static const std::vector<std::string>& Arguments();
    // Returns the value after "--name": none if the option is missing, "" if it has no value.
    static Text Argument(std::string_view name);

    static void CopyText(std::string_view text);
    // Copies a text and a picture; the program into which the user pastes takes what it can use. Returns
    // false if only the text could be copied.
    static bool CopyPicture(std::string_view text, Bytes png);
    static Text Clipboard();
    // Opens a web or mail address (http, https or mailto). If nothing can open it, calls `failed` later, or
    // raises OpenUrlFailed if there is no `failed`.
    static void OpenUrl(const Text& url, Function<void()> failed = nullptr);
    static Signal<const Text&>& OpenUrlFailed();  // raised with the address
    // Registers this program for links of the scheme. A click on such a link, in any program, then opens it
    // with this profile.
    static void RegisterForLinks(std::string_view scheme, std::string_view profile);
};

}
