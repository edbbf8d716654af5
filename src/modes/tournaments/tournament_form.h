// The popup in which the leader or an admin of a game room creates a tournament.
#pragma once
#include "engine/texture.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

inline constexpr std::array TournamentPlayerChoices{8, 16, 32, 64};
// The time that each player has for a whole match, in minutes.
inline constexpr std::array TournamentMinuteChoices{20, 60, 4 * 60, 8 * 60, 24 * 60, 48 * 60, 72 * 60};

class TournamentFormPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Text RoomId;
        GameLocale Locale;
        int MaxTournaments;  // the number of open tournaments of this kind that a room can have
        Config(Text roomId, GameLocale locale, int maxTournaments)
            : PopupConfig("CreateTournamentPopup", "popups/gamerooms.ab"),
              RoomId(std::move(roomId)),
              Locale(locale),
              MaxTournaments(maxTournaments) {}
    };
    enum class NameResultCodes : int32_t { NONE = 0, OK = 1, TOO_SHORT = 2, INVALID = 3 };

    void ProcessConfig() override;
    void Accept() override;

private:
    static constexpr int MIN_NAME_LENGTH = 2;

    void Fields(ObservableBinder& binder) override;
    Text Name() const;
    NameResultCodes ValidateName() const;
    void StepChoices(int playersStep, int timeStep);
    void UploadImage();
    void ShowCreationError(const Ref<Error>& error);

    Observable<Text> _name{""};
    Observable<NameResultCodes> _nameValidationResult;
    Observable<LocalizableString> _whyInvalid;
    Observable<int> _numOfPlayers, _timePerPlayer;  // indexes into the choices above
    Observable<Text> _numOfPlayersText, _timePerPlayerText;
    Observable<Ref<Texture>> _image;
    Observable<bool> _hasImage;
    Observable<Action<>> _uploadImage{{this, &TournamentFormPopup::UploadImage}};
    Observable<Action<>> _onNameChanged{[this] { _nameValidationResult.Set(NameResultCodes::NONE); }};
    Observable<Action<>> _fewerPlayers{[this] { StepChoices(/*playersStep=*/-1, /*timeStep=*/0); }};
    Observable<Action<>> _morePlayers{[this] { StepChoices(/*playersStep=*/1, /*timeStep=*/0); }};
    Observable<Action<>> _lessTime{[this] { StepChoices(/*playersStep=*/0, /*timeStep=*/-1); }};
    Observable<Action<>> _moreTime{[this] { StepChoices(/*playersStep=*/0, /*timeStep=*/1); }};
};

}
