/*
 * Lets the player browse folders and pick a file, and turns picture files into square bitmaps. The
 * popup lists a folder as rows of files; each row's view model passes its files on, and each
 * file's view model loads a preview on a worker. A click travels back up the node tree to the
 * popup, which opens the folder or remembers the file and accepts. The result is delivered on
 * closing, so the callback also hears when nothing was chosen.
 */
#include "app/popups/file_chooser.h"

#include <unistd.h>

#include "app/popups/api/error_popups.h"
#include "base/files.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"

namespace Lexaro {

namespace fs = std::filesystem;

// The try block spans the whole function, so a FormatError thrown while decoding or scaling ends
// in the handler below and gives an empty result.
std::optional<Bitmap> ReadSquarePicture(const fs::path& file, int size) try {
    constexpr uintmax_t maxBytes = 64 << 20;
    std::error_code error;
    // The size is checked before reading, so a file above 64 MiB is never loaded into memory. On
    // failure file_size returns the largest possible value, which is also rejected.
    if (fs::file_size(file, error) > maxBytes || error) return std::nullopt;
    const auto bytes = ReadFile(file);
    if (!bytes) return std::nullopt;
    Bitmap whole = Bitmap::Decode(*bytes, size);
    // The shorter side is fitted to `size` and the longer one overhangs. A picture of 400 by 300
    // with size 160 gives a factor of about 0.533 and becomes 213 by 160; the crop then starts at
    // left 26 and top 0. Smaller pictures are enlarged.
    const float factor = float(size) / float(std::min(whole.width, whole.height));
    // Rounding must not leave a side shorter than `size`, or the crop would read outside the
    // picture.
    auto scaled = [&](int length) { return std::max(int(std::nearbyint(factor * float(length))), size); };
    if (factor != 1) whole = whole.Scaled(scaled(whole.width), scaled(whole.height));
    const int left = (whole.width - size) / 2;
    const int top = (whole.height - size) / 2;
    Bitmap square(size, size);
    for (int y = 0; y < size; ++y) std::copy_n(whole.Row(top + y) + left, size, square.Row(y));
    return square;
} catch (const FormatError& failure) {
    Log::Warn("A picture can't be read", {{"reason", failure.what()}});
    return std::nullopt;
}

void OpenPictureError(const fs::path& file) {
    auto config = Make<ErrorPopupContent::Config>();
    // Readability is tested now, not when the picture was read. A readable file is reported as an
    // unknown format, which also covers one that was too large.
    if (access(file.c_str(), R_OK) == 0) {
        config->localizedTitle = "UPLOAD_PHOTO_UNRECOGNIZED_FORMAT_TITLE"_text;
        config->localizedMessage = "UPLOAD_PHOTO_UNRECOGNIZED_FORMAT_MESSAGE"_text;
    } else {
        // The file has gone since it was listed, or the player has no permission to read it.
        config->localizedTitle = "UPLOAD_PHOTO_GENERIC_ERROR_TITLE"_text;
        config->localizedMessage = "UPLOAD_PHOTO_GENERIC_ERROR_MESSAGE"_text;
    }
    Service<IPopupsService>()->OpenPopup(config);
}

namespace {

constexpr int PreviewSize = 160;

bool IsPicture(const fs::path& file) {
    // The extension is put in lower case first, so "PHOTO.JPG" counts as a picture.
    return std::ranges::count(PictureFiles, Text(ToLower(file.extension().string())));
}

struct ListedFile final : ModelBase {
    const fs::path Path;
    const bool IsFolder;

    ListedFile(fs::path path, bool isFolder) : Path(std::move(path)), IsFolder(isFolder) {}
};
struct FileRow final : ModelBase {
    static constexpr size_t MaxFiles = 3;  // files in a row
    std::vector<Ref<ListedFile>> Files;
};

// Lets a file's view model reach the popup through its parent nodes without knowing the popup's
// class.
struct IFilePicker {
    virtual ~IFilePicker() = default;
    virtual void PickFile(const ListedFile& file) = 0;
};

class FileRowVM final : public ViewModel<FileRow> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _files);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _files.Clear(false);
        _files.AddRange(Model()->Files);
    }
    ObservableList<Ref<ListedFile>> _files;
};

class FileVM final : public ViewModel<ListedFile> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _isFolder, _isText, _isBroken, _preview, _choose);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& file = *Model();
        _name.Set(file.Path.filename().string());
        node->name = file.Path.filename().string();
        _isFolder.Set(file.IsFolder);
        _isText.Set(!file.IsFolder && !IsPicture(file.Path));
        // A view can be bound to another file, so the mark left by an unreadable picture has to
        // go.
        _isBroken.Set(false);
        // The view may have shown another file before.
        _preview.Set(nullptr);
        if (!file.IsFolder && IsPicture(file.Path)) Start(LoadPreview(file.Path));
    }
    // The path is taken by value, because the routine goes on after its caller has returned and
    // the model may be gone by then.
    Routine LoadPreview(fs::path file) {
        auto preview = co_await Worker([file] { return ReadSquarePicture(file, PreviewSize); });
        _isBroken.Set(!preview);
        // The worker returns just the bitmap; the texture is made from it after the wait.
        if (preview) _preview.Set(Make<Texture>(std::move(*preview)));
    }
    void Choose() {
        if (auto* picker = node->GetInParents<IFilePicker>()) picker->PickFile(*Model());
    }

    Observable<Text> _name;
    Observable<bool> _isFolder, _isText, _isBroken;
    Observable<Ref<Texture>> _preview;
    Observable<Action<>> _choose{{this, &FileVM::Choose}};
};

class FileChooserPopupContent final : public PopupContent, public IFilePicker {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows, _isEmpty, _folder, _canGoUp, _goUp, _other, _hasOther, _chooseOther);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        titleLocalizationKey = Config().TitleKey;
        _other.Set({Config().OtherKey, ""});
        _hasOther.Set(!Config().OtherKey.Empty());
        OpenFolder(Config().Folder);
    }

    // Lists the folders first, then the files. Hidden ones are left out.
    void OpenFolder(fs::path folder) {
        _folderPath = std::move(folder);
        // A root such as "/" has no file name, so its whole path is shown. It has no relative part
        // either, which turns off going up.
        _folder.Set(_folderPath.has_filename() ? _folderPath.filename().string() : _folderPath.string());
        _canGoUp.Set(_folderPath.has_relative_path());
        std::vector<Ref<ListedFile>> files;
        std::error_code error;
        // With an error code instead of exceptions, a folder that can't be read simply appears
        // empty, and an error midway keeps the entries found so far.
        for (fs::directory_iterator file(_folderPath, fs::directory_options::skip_permission_denied, error),
            end;
            !error && file != end; file.increment(error)) {
            std::error_code ignored;
            const bool isFolder = file->is_directory(ignored);
            // Folders are listed whatever their extension, or the player couldn't reach the files
            // inside. Extensions in the config must be in lower case to match.
            const bool isOffered = isFolder ||
                std::ranges::count(Config().Extensions, ToLower(file->path().extension().string()));
            if (isOffered && !file->path().filename().string().starts_with('.')) {
                files.push_back(Make<ListedFile>(file->path(), isFolder));
            }
        }
        // False sorts before true, so negating IsFolder puts folders first. Within each group
        // names are compared in lower case.
        std::ranges::sort(files, {},
            [](auto& file) { return std::pair(!file->IsFolder, ToLower(file->Path.filename().string())); });
        _rows.Clear(false);
        // Seven entries make rows of 3, 3 and 1; std::min keeps the last row within the list.
        for (size_t i = 0; i < files.size(); i += FileRow::MaxFiles) {
            auto row = Make<FileRow>();
            row->Files.assign(files.begin() + ptrdiff_t(i),
                files.begin() + ptrdiff_t(std::min(i + FileRow::MaxFiles, files.size())));
            _rows.Add(row);
        }
        _isEmpty.Set(files.empty());
    }
    void PickFile(const ListedFile& file) override {
        // OpenFolder takes the path by value. It clears the rows, which may release the very file
        // that this reference points to.
        if (file.IsFolder) return OpenFolder(file.Path);
        // A second click during closing must not replace the chosen file before OnClose reports
        // it.
        if (IsBeingClosed()) return;
        _chosenFile = file.Path.string();
        Accept();
    }
    void ChooseOther() {
        // Cancelling leaves _chosenFile as it was, normally empty, so OnFileChosen reports no file
        // besides the call to OnOtherChosen.
        Cancel();
        Config().OnOtherChosen();
    }
    void OnClose() override {
        PopupContent::OnClose();
        // Runs however the popup is closed. The text is empty unless PickFile has stored a path.
        Config().OnFileChosen(_chosenFile);
    }
    FileChooserConfig& Config() const { return ConfigAs<FileChooserConfig>(); }

    fs::path _folderPath;
    Text _chosenFile;
    ObservableList<Ref<FileRow>> _rows;
    Observable<bool> _isEmpty, _canGoUp, _hasOther;
    Observable<Text> _folder;
    Observable<LocalizableString> _other;
    Observable<Action<>> _goUp{[this] { OpenFolder(_folderPath.parent_path()); }};
    Observable<Action<>> _chooseOther{{this, &FileChooserPopupContent::ChooseOther}};
};

}

void RegisterFileChooser() {
    REGISTER_PARTS(FileChooserPopupContent, FileRowVM, FileVM);
}

}
