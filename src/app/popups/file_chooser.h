// A popup in which the player chooses a file from this computer. It shows previews of pictures.
#pragma once
#include "engine/texture.h"
#include "framework/mvvm/action.h"
#include "framework/shell/api/popup_config.h"

namespace Lexaro {

// The game can't read the last three. It lists them all the same, because players would miss their photos.
inline const std::vector<Text> PictureFiles{
    ".png", ".jpg", ".jpeg", ".jfif", ".gif", ".bmp", ".heic", ".webp", ".avif"};

struct FileChooserConfig final : PopupConfig {
    Text TitleKey;
    std::vector<Text> Extensions;  // of the files that are listed, such as ".png"
    std::filesystem::path Folder;  // the folder that is shown first
    Answer<Text> OnFileChosen;  // the file's path, or nothing if the player chose none

    // A link below the list, for a choice that needs no file. Without a key there is no link.
    Text OtherKey = "";
    Action<> OnOtherChosen{};

    FileChooserConfig(
        Text titleKey, std::vector<Text> extensions, std::filesystem::path folder, Answer<Text> chosen)
        : PopupConfig("FileChooserPopupContent", "popups/files.ab"),
          TitleKey(std::move(titleKey)),
          Extensions(std::move(extensions)),
          Folder(std::move(folder)),
          OnFileChosen(std::move(chosen)) {}
};

// Reads a picture file, scales it and crops it to a square with sides of `size` pixels. Returns nothing if
// the file isn't a picture or can't be opened. Can be called on any thread.
std::optional<Bitmap> ReadSquarePicture(const std::filesystem::path& file, int size);
// Tells the player why ReadSquarePicture has returned nothing.
void OpenPictureError(const std::filesystem::path& file);

void RegisterFileChooser();

}
