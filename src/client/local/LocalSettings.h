// What the player has set on this device.
#pragma once

#include "engine/data/Describe.h"
#include "src/shared/texts/Language.h"

namespace Brastel {

struct LocalNetSettings {
    float requestDelay = 0;  // seconds before every request, to see how slow networks feel
};
DESCRIBE(LocalNetSettings, requestDelay)

struct LocalGameSettings {
    int32_t maxLocalRunHistorySize = 10;  // the newest runs that a list keeps; 0 keeps all
    int32_t maxUnfinishedLocalRunHistorySize = 10;
    bool disableGhostsInProximity = false;      // hides ghosts that come near the own character,
    bool disableGhostNamesInProximity = false;  // and their names
    bool showInputDuringReplay = false;
    bool showSpeedMeter = false;
    bool saveUnfinishedRuns = false;
};
DESCRIBE(
    LocalGameSettings, maxLocalRunHistorySize, maxUnfinishedLocalRunHistorySize, disableGhostsInProximity,
    disableGhostNamesInProximity, showInputDuringReplay, showSpeedMeter, saveUnfinishedRuns)

struct LocalAudioSettings {
    float masterVolume = 1, sfxVolume = 1, gameMusicVolume = 1, menuMusicVolume = 1;  // 0 to 1
};
DESCRIBE(LocalAudioSettings, masterVolume, sfxVolume, gameMusicVolume, menuMusicVolume)

struct LocalVideoSettings {
    bool useBlur = true;
    int32_t windowWidth = 0, windowHeight = 0;  // as it was last; 0 before the first start
    bool fullScreen = false;
};
DESCRIBE(LocalVideoSettings, useBlur, windowWidth, windowHeight, fullScreen)

struct LocalGeneralSettings {
    bool languageSet = false;  // by the first start, or by the player
    Language language = Language::EN;
    bool cleanInterface = false;              // hides what only administrators see
    bool runBrowserDefaultTabGlobal = false;  // instead of the local one
    bool showPerformanceStats = false;
};
DESCRIBE(
    LocalGeneralSettings, languageSet, language, cleanInterface, runBrowserDefaultTabGlobal,
    showPerformanceStats)

struct LocalEditorSettings {
    bool defaultKeyboardForNumericPropertiesV2 = false;  // the platform's usual one, not the one for numbers
};
DESCRIBE(LocalEditorSettings, defaultKeyboardForNumericPropertiesV2)

struct LocalSettings {
    LocalNetSettings net;
    LocalGameSettings game;
    LocalAudioSettings audio;
    LocalVideoSettings video;
    LocalGeneralSettings general;
    LocalEditorSettings editor;
};
DESCRIBE(LocalSettings, net, game, audio, video, general, editor)

}
