// Finds edits of screens and texts after which players can't see, read or press something any more.
#pragma once
#include "base/text.h"

class SpoiltScreens {
public:
    // `content` is the folder that people edit.
    explicit SpoiltScreens(std::filesystem::path content) : _content(std::move(content)) {}

    // `file` is relative to the folder, such as "archives/lobby/cards/GameCard.json". Other files are ignored.
    void AddEdit(const std::filesystem::path& file, const Base::Bytes& before, const Base::Bytes& now);
    // Each message begins with the file and the path of a node or the key of a text, such as
    // "content/archives/lobby/cards/GameCard.json: Game/Name: ".
    std::vector<std::string> Find() const;

private:
    struct Edit {
        std::string file;
        Base::Bytes before, now;
    };
    std::vector<std::string> FindIn(const Edit& edit) const;

    std::filesystem::path _content;
    std::vector<Edit> _edits;
};
