/*
 * Clears the data folder in two passes, first choosing the files and then deleting them, and then
 * clears the preferences.
 */
#include "spare/clear_data.h"

#include "base/unicode.h"
#include "engine/device.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/log.h"

namespace Harbix {

void ClearAllExceptUserData() {
    constexpr std::string_view kept = "Kindrel.Services";
    // Collected first, so that the folders don't change while they are being walked.
    std::vector<std::filesystem::path> others;
    std::error_code none;
    for (auto& entry : std::filesystem::recursive_directory_iterator(Engine::Device::DataFolder(), none)) {
        const auto name = entry.path().filename().string();
        if (!entry.is_regular_file(none)) continue;
        // Only the start of the file's own name counts, not its folder. Folders themselves stay.
        const bool isKept = EqualIgnoreCase(std::string_view(name).substr(0, kept.size()), kept);
        if (!isKept) others.push_back(entry.path());
    }
    for (auto& file : others) std::filesystem::remove(file, none);
    Log::Info("Cleared Except User Data", {{"files", int(others.size())}});
    PlayerPrefsProxy::DeleteAll();
    Log::Info("Cleared Player Prefs");
}

}
