/*
 * Collects the name, picture, size and time of a new tournament and sends them to the server. The
 * size and the time are kept as indexes into fixed lists; StepChoices moves them and writes the
 * matching texts. Accept checks the name, builds the request and waits for the answer. Success is
 * announced with a domain event before the popup closes, while an error opens another popup in
 * front of the form.
 */
#include "modes/tournaments/tournament_form.h"

#include "app/popups/api/error_popups.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/assets/time_format.h"
#include "framework/shell/api/popups_service.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/tournament_models.h"
#include "modes/tournaments/register.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/names.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "social/api/records/game_rooms.h"
#include "social/rooms/room_picture.h"
#include "social/rooms/room_requests.h"

namespace Lexaro {

// The player can't choose this. The bracket counts on it as well: its first round has MaxPlayers /
// 2 matches.
static constexpr int PlayersPerMatch = 2;

void TournamentFormPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    // The time has 7 choices with indexes 0 to 6, so a step of 7 is cut to 6, which is 72 hours.
    // The call also fills both texts, which would otherwise stay empty until the first button
    // press.
    StepChoices(/*playersStep=*/0, /*timeStep=*/int(TournamentMinuteChoices.size()));  // the longest time
}

void TournamentFormPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _name, _image, _hasImage, _uploadImage, _nameValidationResult, _whyInvalid,
        _numOfPlayers, _timePerPlayer, _numOfPlayersText, _timePerPlayerText, _onNameChanged, _fewerPlayers,
        _morePlayers, _lessTime, _moreTime);
    PopupContent::Fields(binder);
}

void TournamentFormPopup::StepChoices(int playersStep, int timeStep) {
    auto moveIndex = [](Observable<int>& index, int by, size_t count) {
        // At either end a further step changes nothing: 64 players have index 3, and one step up
        // stays at 3. The lookups below rely on an index within the list.
        index.Set(std::clamp(index.Value() + by, 0, int(count) - 1));
    };
    moveIndex(_numOfPlayers, playersStep, TournamentPlayerChoices.size());
    moveIndex(_timePerPlayer, timeStep, TournamentMinuteChoices.size());
    _numOfPlayersText.Set(Concat(TournamentPlayerChoices.at(size_t(_numOfPlayers.Value()))));
    _timePerPlayerText.Set(
        FormatTime(TimeSpan::FromMinutes(TournamentMinuteChoices.at(size_t(_timePerPlayer.Value()))),
            TimeRangeDisplay::SHORT_WITHOUT_ZEROES));
}

// Both the check and the request use this, so the name that is sent is the one that was checked. A
// name of nothing but spaces counts as empty and becomes the default name.
Text TournamentFormPopup::Name() const {
    return Text(Trim(_name.Value())).OrIfEmpty(TournamentModel::DefaultName);
}

TournamentFormPopup::NameResultCodes TournamentFormPopup::ValidateName() const {
    const Text name = Name();
    // The length is counted after trimming and in UTF-16 units. " a " has length 1 and is too
    // short, while a single emoji that takes two units is long enough.
    if (Utf16Length(name) < size_t(MIN_NAME_LENGTH)) return NameResultCodes::TOO_SHORT;
    return Service<IBadWordFilter>()->ContainsBadWord(name) || !IsValidCharSet(name)
        ? NameResultCodes::INVALID
        : NameResultCodes::OK;
}

void TournamentFormPopup::Accept() {
    _nameValidationResult.Set(ValidateName());
    // Set whatever the result is, though it explains only INVALID. If the characters are valid,
    // what remains is a forbidden word, which has the other text.
    _whyInvalid.Set(
        IsValidCharSet(Name()) ? "TOURNAMENT_NAME_INVALID"_text : "TOURNAMENT_NAME_CHARACTERS"_text);
    // A popup that is already closing must not create a tournament.
    if (_nameValidationResult.Value() != NameResultCodes::OK || IsBeingClosed()) return;
    auto& config = ConfigAs<Config>();
    auto request = Make<CreateTournamentRequest>();
    request->Name = Name();
    request->MaxPlayers = TournamentPlayerChoices.at(size_t(_numOfPlayers.Value()));
    request->PlayersPerMatch = PlayersPerMatch;
    request->PlayerTime = TimeSpan::FromMinutes(TournamentMinuteChoices.at(size_t(_timePerPlayer.Value())));
    request->Locale = config.Locale;
    // Without a picture of the player's choice, the request has no image at all.
    if (_hasImage) {
        request->Image = Make<ImageUpload>();
        request->Image->ImageStream = _image.Value()->EncodePng();
    }

    RequestBehindLoadingScreen(
        this, Api::CreateTournament(request, config.RoomId), [this](const auto& answer) {
            // The event below takes the first tournament of the answer as the new one, which is
            // clear only if there is exactly one. Any other number is handled like an error.
            if (!answer->IsSuccess || answer->Data->Tournaments.size() != 1) {
                return ShowCreationError(answer->Error);
            }
            GameRoomTournamentDomainEvent created;
            created.GameRoomId = ConfigAs<Config>().RoomId;
            created.Tournament = answer->Data->Tournaments[0];
            DomainEvents::Raise(created);
            // This is the Accept of the base class, which finishes the popup. The form's own
            // Accept would send the request again.
            PopupContent::Accept();
        });
}

void TournamentFormPopup::UploadImage() {
    ChoosePicture([self = Weak(this)](const Ref<Texture>& picture) {
        // The player may choose the picture after the form is gone.
        if (!self) return;
        // The picture is set before the flag, because Accept reads the picture whenever the flag
        // is set.
        self->_image.Set(picture);
        self->_hasImage.Set(true);
    });
}

// The form stays open, so that the player can try again.
void TournamentFormPopup::ShowCreationError(const Ref<Error>& error) {
    // Just the error for too many tournaments has a text of its own here; others get the general
    // popup for rooms.
    if (!LexaroErrors::GameRooms::GameRoomTournamentsFull.Is(error)) return OpenRoomErrorPopup(error);
    RoomScreen screen{.Id = "max_tournament_popup",
        .Name = "max_tournament_popup",
        .Subcategory = "impediment",
        .PreviousName = "create_tournament_popup",
        .PreviousCategory = nullptr};
    screen.Track("game_room_create_tournament", 1);
    auto popup = Make<ErrorPopupContent::Config>();
    popup->localizedTitle = "TOURNAMENT_MOST_TITLE"_text;
    popup->localizedMessage = "TOURNAMENT_MOST_TEXT"_text;
    // The message names the limit, which the opener of the form has passed in.
    popup->Args = Concat(ConfigAs<Config>().MaxTournaments);
    Service<IPopupsService>()->OpenPopup(popup);
}

void RegisterTournamentForm() {
    REGISTER_PARTS(TournamentFormPopup);
}

}
