// The player's profile picture: an image file is cropped to a square, shown for confirmation, and uploaded.
#include "app/options/photo.h"
#include "app/options/popups.h"
#include "app/popups/file_chooser.h"
#include "base/awaited.h"
#include "base/routine.h"
#include "engine/device.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_request.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

namespace {

// Views are reported without a button, so ButtonName stays empty for them.
void ReportPhoto(const char* interaction, const char* button = "") {
    ScreenInteractionEvent event;
    event.InteractionType = interaction;
    event.InteractionCategory = "photo";
    event.ScreenName = "profile";
    event.EntityName = "profile_photo";
    event.ButtonName = button;
    Service<IDataEventService>()->Publish(event);
}

struct UploadImageEvent : MarketingEvent {
    bool Success = false;
    Text GetAnalyticsEventName() const override { return "image_uploaded"; }
    Value::Map ToEventSpec() const override { return {{"success", Success}}; }
};

struct PhotoConfirmationConfig : PopupConfig {
    Ref<Texture> Photo;

    explicit PhotoConfirmationConfig(Ref<Texture> photo)
        : PopupConfig("UploadPhotoConfirmationPopupContent", "popups/uploadphoto.ab"),
          Photo(std::move(photo)) {}
};

// The player may also change the display name here. Accept sends a changed name, then uploads the
// picture with _isBusy set. The answer's callback or, after a timeout, LookForUploadedPicture
// leads to OnUploadEnded, which closes the popup or reports the failure.
class UploadPhotoConfirmationPopupContent final : public PopupContent {
    // Limits the upload and then, separately, the profile check after a timeout: up to about 10 +
    // 10 = 20 seconds of waiting.
    static constexpr float UploadTimeoutSeconds = 10;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _avatar, _name, _submitNewName, _isBusy);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _avatar.Set(ConfigAs<PhotoConfirmationConfig>().Photo);
        _name.Set(_profiles->Self()->DisplayName());
        // Compares with the name last taken from the profile, not with the field, so events about
        // other changes leave unsaved typing alone. With "Ann" in the profile and "Bob" typed, an
        // event that still carries "Ann" changes nothing, while "Ann2" replaces "Bob".
        _profileUpdated = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
            [this, shownName = _name.Value()](auto& e) mutable {
                // Shows the name that OpenNameError suggests, once the player has accepted it.
                if (e.Model == _profiles->Self() && e.Model->DisplayName() != shownName) {
                    shownName = e.Model->DisplayName();
                    _name.Set(shownName);
                }
            });
    }
    void Accept() override {
        // The network check comes last, so clicks during an upload or while the popup closes are
        // dropped before it runs.
        if (_isBusy || IsBeingClosed() ||
            !NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) {
            return;
        }
        // A name refused at once stops here, before the upload. Otherwise the upload starts
        // without waiting for the server's answer about the name.
        if (_name.Value() != _profiles->Self()->DisplayName()) {
            const auto result = _profiles->SetDisplayName(_name, ShowErrorIfNameIsTaken);
            if (result != LexaroUsernameResultCodes::OK) return OpenNameError(result, _name);
        }
        ReportPhoto("CLICK", "photo_uploaded");
        _isBusy.Set(true);
        _upload = _profiles->UploadPicture(
            _avatar.Value()->EncodePng(), [self = Weak(this)](const HarbixResponse<>& answer) {
                if (!self) return;
                // A failure after the timer has fired comes from the popup's own cancellation, so
                // the profile is checked instead. The exchange also resets the flag for another
                // attempt. A success counts even if it is late.
                const bool wasLate = std::exchange(self->_hasTimedOut, false);
                if (wasLate && !answer.IsSuccess()) {
                    self->_lookup.Start(self->LookForUploadedPicture());
                    return;
                }
                self->OnUploadEnded(answer.IsSuccess(),
                    answer.ErrorCode == LexaroErrors::User::ImageUploadRejected.ErrorCode);
            });
        _timeout = TickerTimeout(UploadTimeoutSeconds, [this] {
            // Must be set before Cancel, because the callback reads it to tell a timeout from a
            // refusal.
            _hasTimedOut = true;
            _upload->Cancel();  // the callback above then gets a failure
        });
    }
    // After a timeout, the server may have saved the picture although its answer hasn't arrived.
    Routine LookForUploadedPicture() {
        // Read before the profile is loaded again, because the picture counts as saved only if
        // this value differs afterwards. If it hasn't changed when the wait ends, the upload is
        // reported as failed.
        const Text before = _profiles->Self()->PictureUrl;
        const Awaited<HarbixResponse<>> profileLoaded;
        _profiles->SetDirty(_profiles->Self()->UserId);
        _profiles->LoadSelf(profileLoaded.Callback());
        co_await Until([profileLoaded] { return profileLoaded.Ready(); }, UploadTimeoutSeconds);
        OnUploadEnded(_profiles->Self()->PictureUrl != before, /*isForbidden=*/false);
    }
    void OnUploadEnded(bool isSaved, bool isForbidden) {
        // Cleared for every outcome, because the popup stays open after a failure other than a
        // rejected picture and must take clicks again.
        _isBusy.Set(false);
        // After an answer at 3 seconds, the timer would otherwise still fire at 10 and cancel a
        // request that has ended.
        _timeout.Dispose();
        UploadImageEvent event;
        event.Success = isSaved;
        Service<IDataEventService>()->Publish(event);
        // Calls the base class directly, because this class's own Accept would start another
        // upload.
        if (isSaved) return PopupContent::Accept();
        ReportPhoto("IMPRESSION");  // of the popup that tells the player what went wrong
        OpenErrorPopup(
            "PHOTO_REFUSED_TITLE"_text, isForbidden ? "PHOTO_REJECTED"_text : "PHOTO_NOT_SENT"_text);
        // The server would refuse a forbidden picture again.
        if (isForbidden) PopupContent::Cancel();
    }
    void Cancel() override {
        if (!_isBusy) PopupContent::Cancel();
    }

    void CheckName() {
        // An emptied field falls back to the current name instead of being reported as invalid.
        if (_name.Value().Empty()) _name.Set(_profiles->Self()->DisplayName());
        if (!IsBeingClosed()) OpenNameError(_profiles->IsNameValid(_name), _name);
    }

    Observable<Ref<Texture>> _avatar;
    Observable<Text> _name;
    Observable<Action<>> _submitNewName{{this, &UploadPhotoConfirmationPopupContent::CheckName}};
    Observable<bool> _isBusy;
    bool _hasTimedOut = false;
    Connection _profileUpdated;
    Ref<NetworkRequest> _upload;
    TickerTimeout _timeout;
    Routines _lookup;
    Service<ILexaroProfileService> _profiles;
};

// Whether the picture has only one colour, or nearly so, like one from a camera whose lens is covered.
bool HasSingleColor(const Bitmap& photo) {
    static constexpr int MaxNoise = 12;  // largest difference within a colour channel
    // A black drawing without a background differs only in its opacity.
    static constexpr std::array channels{&Color32::r, &Color32::g, &Color32::b, &Color32::a};
    // Every channel must stay within the limit: red values from 100 to 112 differ by 12 and pass,
    // while 100 to 113 differ by 13, so the picture isn't refused. minmax needs at least one
    // pixel, so the bitmap must not be empty.
    return std::ranges::all_of(channels, [&](auto channel) {
        const auto [darkest, brightest] = std::ranges::minmax(photo.pixels | std::views::transform(channel));
        return brightest - darkest <= MaxNoise;
    });
}

// Takes the path by value because the coroutine still uses it after co_await, when the caller's
// argument may be gone.
Routine OpenPhotoConfirmation(std::filesystem::path file) {
    constexpr int size = 256;
    auto photo = co_await Worker([file] { return ReadSquarePicture(file, size); });
    if (photo && HasSingleColor(*photo)) {
        OpenErrorPopup("PHOTO_REFUSED_TITLE"_text, "PHOTO_REJECTED"_text);
    } else if (photo) {
        OpenPopup(Make<PhotoConfirmationConfig>(Make<Texture>(std::move(*photo))));
    } else {
        OpenPictureError(file);
    }
}

// Belongs to no popup, so that reading doesn't depend on the file chooser staying open.
Routines photoRoutines;  // reads the chosen file

}

void ChoosePhoto() {
    ReportPhoto("IMPRESSION");
    auto onFileChosen = [](const Text& file) {
        if (!file.Empty()) photoRoutines.Start(OpenPhotoConfirmation(file.Str()));
    };
    auto chooser = Make<FileChooserConfig>(
        "UPLOAD_PHOTO_MODAL_TITLE", PictureFiles, Device::PicturesFolder(), onFileChosen);
    // Removal is offered only if the profile has a picture when the chooser opens.
    if (!Service<ILexaroProfileService>()->Self()->PictureUrl.Empty()) {
        chooser->OtherKey = "PHOTO_REMOVE";
        chooser->OnOtherChosen = [] { Service<ILexaroProfileService>()->DeletePicture(); };
    }
    OpenPopup(chooser);
}

void RegisterPhotoPopups() {
    REGISTER_PARTS(UploadPhotoConfirmationPopupContent);
}

}
