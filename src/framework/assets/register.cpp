#include "framework/assets/register.h"

#include "engine/parts.h"
#include "framework/assets/language_select_vm.h"
#include "framework/assets/localized_text.h"

namespace Harbix {

void RegisterAssets() {
    Parts::Register<Lexaro::LanguageItemVM>("LanguageItemVM");
    Parts::Register<Lexaro::LanguageSelectVM>("LanguageSelectVM");
    REGISTER_PARTS(LocalizedText);
    RegisterAudioBinders();
    RegisterAssetImageBinders();
}

}
