#pragma once
#include "framework/shell/api/popup_config.h"
#include "sdk/care/help_desk.h"

namespace Lexaro {

struct HelpConfig : PopupConfig {
    Text Section;  // the only one shown, if there is such

    explicit HelpConfig(Text section = {})
        : PopupConfig("HelpPopupContent", "popups/help.ab"), Section(std::move(section)) {}
};
struct HelpArticleConfig : PopupConfig {
    HelpArticle Article;

    explicit HelpArticleConfig(const HelpArticle& article)
        : PopupConfig("HelpArticlePopupContent", "popups/help.ab"), Article(article) {}
};

}
