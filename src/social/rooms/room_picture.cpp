/*
 * Opens a file chooser, reads the chosen file on a worker so that the caller needn't wait, and
 * hands the square picture to the callback as a texture or reports an error.
 */
#include "social/rooms/room_picture.h"

#include "app/popups/file_chooser.h"
#include "engine/device.h"
#include "framework/shell/api/popups_service.h"

namespace Lexaro {

static Routine ReadPicture(std::filesystem::path file, Ref<Function<void(Ref<Texture>)>> onChosen) {
    constexpr int size = 256;
    auto picture = co_await Worker([file] { return ReadSquarePicture(file, size); });
    if (picture) {
        (*onChosen)(Make<Texture>(std::move(*picture)));
    } else {
        OpenPictureError(file);
    }
}

void ChoosePicture(Function<void(Ref<Texture>)> onChosen) {
    // Static, because the reading goes on after ChoosePicture has returned.
    static Routines reading;
    auto onFileChosen = [onChosen = Make<Function<void(Ref<Texture>)>>(std::move(onChosen))](
                            const Text& file) {
        if (!file.Empty()) reading.Start(ReadPicture(file.Str(), onChosen));
    };
    Service<IPopupsService>()->OpenPopup(Make<FileChooserConfig>(
        "UPLOAD_PHOTO_MODAL_TITLE", PictureFiles, Device::PicturesFolder(), onFileChosen));
}

}
