// Records of two word puzzles: one with reels (Raradid, Veruvov), and one with a letter grid (VadiRive).
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/modes/api/enums/puzzles.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/enums/celebrations.h"

namespace Lexaro {

// The player state parcels below derive from this type, so its full definition must come from the
// includes. The others are needed only inside a Ref.
struct BasePlayerStateDataParcel;
struct BonusPointsConfiguration;
struct LetterWeightData;
struct PremiumTile;
struct PremiumTypeWeightData;
struct ScoreBonuses;
struct WordCelebrationsConfig;

}

namespace Lexaro::Veruvov {

// Declared early because RaradidDataParcel refers to it, while the definition comes at the end of
// the header.
struct GeneratorConfiguration;

}

namespace Lexaro {

struct RaradidReel : Record {
    std::vector<Ref<PremiumTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The tiles lie two levels down: the collection holds reels, and each reel holds its own tiles.
// Reels may therefore differ in length as far as this type is concerned; BoardConfiguration states
// the intended size.
struct RaradidReelCollection : Record {
    std::vector<Ref<RaradidReel>> Reels;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardConfiguration : Record {
    int ReelLength = 0;
    int ReelCount = 0;
    // Empty in a new record, so an override exists only if someone fills it in.
    std::vector<Ref<PremiumTile>> FirstRackOverride;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidDataParcel : GameRulesDataParcel {
    Ref<BoardConfiguration> BoardSettings;
    // The qualification matters: without Veruvov:: the name would mean
    // Lexaro::GeneratorConfiguration, the settings of the grid puzzle.
    Ref<Veruvov::GeneratorConfiguration> GeneratorSettings;
    Ref<BonusPointsConfiguration> BonusesSettings;
    OrderedMap<PhraseType, std::vector<Text>> FeedbackPhrases;
    // The leading :: is needed because the member has the same name as its type and hides it
    // inside the struct.
    Ref<::Lexaro::WordCelebrationsConfig> WordCelebrationsConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidPlayerStateDataParcel : BasePlayerStateDataParcel {
    // Belongs to the player state and not to the rules parcel, so each player's state has its own
    // reels.
    Ref<RaradidReelCollection> Reels;
    int TotalScore = 0;
    std::vector<Text> SubmittedWords;
    Ref<ScoreBonuses> Bonuses;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveTileCollection : Record {
    std::vector<Ref<PremiumTile>> Tiles;
    // The counts are stored, not computed from Tiles. Whoever adds, removes or replaces a tile
    // must adjust them too, or they no longer describe the list. A tile can fall under more than
    // one count, so they needn't add up to the number of tiles.
    int PremiumTilesCount = 0;
    int VowelTilesCount = 0;
    int ConsonantTilesCount = 0;
    int WordPremiumTilesCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GeneratorConfiguration : Record {
    std::vector<Ref<LetterWeightData>> LetterWeights;
    // Weights for the setup, with their own limits in the two fields below. The rest of the game
    // uses separate lists and limits.
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeightsSetup;
    int MaxPremiumTilesSetup = 0;
    int MinPremiumTilesSetup = 0;
    // This list and the next two are named for the ranges that MinPremiumTilesGame and
    // MaxPremiumTilesGame mark off. Changing a limit therefore also moves the border between the
    // lists.
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeightsGameBetweenMinMax;
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeightsGameBelowMinimum;
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeightsGameAfterMaximum;
    int MaxPremiumTilesGame = 0;
    int MinPremiumTilesGame = 0;
    // Whole percentages, so 40 stands for 40 percent. Divide as floating point when comparing with
    // a ratio, since an int division of 40 by 100 gives 0.
    int MinVowelsRatioPercent = 0;
    int MaxVowelsRatioPercent = 0;
    int MaxWordPremiumTiles = 0;
    int DefaultSameLetterLimit = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveDataParcel : GameRulesDataParcel {
    // Without a qualifier this is the type defined just above, not the one in Veruvov.
    Ref<GeneratorConfiguration> GeneratorSettings;
    // A flat list of tile types, held by value. No width or height is stored with it, so code that
    // reads it must know the shape of the grid.
    std::vector<PremiumTileType> BoardLayout;
    OrderedMap<PhraseType, std::vector<Text>> FeedbackPhrases;
    Ref<BonusPointsConfiguration> BonusesSettings;
    Ref<::Lexaro::WordCelebrationsConfig> WordCelebrationsConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRivePlayerStateDataParcel : BasePlayerStateDataParcel {
    Ref<VadiRiveTileCollection> TileCollection;
    int TotalScore = 0;
    std::vector<Text> SubmittedWords;
    Ref<ScoreBonuses> Bonuses;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro::Veruvov {

// A separate type from Lexaro::GeneratorConfiguration, which it hides inside this namespace. It
// has a single list of premium weights and one maximum, where the other splits them between setup
// and game.
struct GeneratorConfiguration : Record {
    std::vector<Ref<LetterWeightData>> LetterWeights;
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeights;
    double PremiumOccurrence = 0;
    int MaxPremiumTiles = 0;
    int MinVowelsRatioPercent = 0;
    int MaxVowelsRatioPercent = 0;
    int MaxWordPremiumTiles = 0;
    int DefaultSameLetterLimit = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
