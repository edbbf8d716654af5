// Lets the player choose a file of this computer. Pictures are shown.
#pragma once
#include "engine/texture.h"
#include "framework/mvvm/action.h"
#include "framework/shell/api/popup_config.h"

namespace Lexaro {

inline const std::vector<Text> PictureFiles{".png", ".jpg", ".jpeg", ".gif", ".bmp"};

struct FileChooserConfig final : PopupConfig {
    Text TitleKey;
    std::vector<Text> Extensions;  // ".png": others are not offered
    std::filesystem::path Folder;  // the first to be seen
    Answer<Text> Chosen;           // the file; nothing when he closes it

    Text OtherKey = "";  // a way out that needs no file, named below the list
    Action<> Other{};

    FileChooserConfig(
        Text titleKey, std::vector<Text> extensions, std::filesystem::path folder, Answer<Text> chosen)
        : PopupConfig("FileChooserPopupContent", "popups/files.ab"),
          TitleKey(std::move(titleKey)),
          Extensions(std::move(extensions)),
          Folder(std::move(folder)),
          Chosen(std::move(chosen)) {}
};

// The middle of a picture file, so many pixels wide and high; nothing when it is none. On any thread.
std::optional<Bitmap> ReadSquarePicture(const std::filesystem::path& file, int size);

void RegisterFileChooser();

}
