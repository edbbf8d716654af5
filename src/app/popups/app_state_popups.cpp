#include "app/popups/api/app_state_popups.h"

#include "framework/mvvm/main.h"

namespace Lexaro {

void QuitAppPopupContent::OnOutroAfterAcceptComplete() {
    Log::Warn("Player quit the game through the QuitAppPopup");
    Main::Quit();
}

}
