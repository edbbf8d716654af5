// What challenges count.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace ChallengeTrackedAction {
// The texts identify counters, so compare them exactly, including case. A game with several
// players has separate keys with the prefix "Multiplayer", for example "GamesWon" and
// "MultiplayerGamesWon".
inline constexpr std::string_view GamesStarted = "GamesStarted";
inline constexpr std::string_view MultiplayerGamesStarted = "MultiplayerGamesStarted";
inline constexpr std::string_view GamesCompleted = "GamesCompleted";
inline constexpr std::string_view MultiplayerGamesCompleted = "MultiplayerGamesCompleted";
inline constexpr std::string_view GamesWon = "GamesWon";
inline constexpr std::string_view MultiplayerGamesWon = "MultiplayerGamesWon";
// Losses and ties have no multiplayer key of their own, so don't build one by adding the prefix.
inline constexpr std::string_view GamesLost = "GamesLost";
inline constexpr std::string_view GamesTied = "GamesTied";
inline constexpr std::string_view TotalScore = "TotalScore";
inline constexpr std::string_view MultiplayerTotalScore = "MultiplayerTotalScore";
inline constexpr std::string_view TotalScoreAgainst = "TotalScoreAgainst";
// The text is plural although the constant is singular. Use the constant instead of deriving the
// text from its name.
inline constexpr std::string_view ChallengeCompleted = "ChallengesCompleted";
}

namespace ChallengeTrackedAction::LexaroTrackedActions {
// These keys sit in a nested namespace but their texts carry no prefix for it, so a new text must
// differ from those in the outer namespace too.
inline constexpr std::string_view WordsPlayed = "WordsPlayed";
inline constexpr std::string_view MultiplayerWordsPlayed = "MultiplayerWordsPlayed";
inline constexpr std::string_view WordScoreMin = "WordScoreMin";
inline constexpr std::string_view WordsWithLettersPlayed = "WordsWithLettersPlayed";
inline constexpr std::string_view PremiumSquarePlayed = "PremiumSquarePlayed";
inline constexpr std::string_view BingoWordsPlayed = "BingoWordsPlayed";
inline constexpr std::string_view TurnTypePlayed = "TurnTypePlayed";
inline constexpr std::string_view MultiplayerTurnTypePlayed = "MultiplayerTurnTypePlayed";
}

namespace ChallengeTrackedAction::Social {
// These count actions between friends.
inline constexpr std::string_view FriendsInvited = "FriendsInvited";
inline constexpr std::string_view FriendsChallenged = "FriendsChallenged";
inline constexpr std::string_view FriendsDefeated = "FriendsDefeated";
}

}
