/*
 * Gives each kind of content its own enumeration, and the type of a value decides where it is
 * looked up: ContentStorage has one LinksFor overload and one map for each of these types but
 * TapticEventType. Equal numbers in different enumerations therefore don't clash, as with Gallery
 * in GuiScreenType and UiWindowOut in SoundType, which are both 1. The names matter at run time as
 * well, since Engine::NameOf puts them into error texts and into the keys of the banner locks.
 */
#pragma once

#include "engine/core/Type.h"

// Names of everything that the game creates or uses at run time; the asset registry knows what they stand for. Numbers
// are stored and must not change.
namespace Game {

// The numbers are written out so that adding or leaving out a name doesn't move the rest: here 44
// is followed by 46, and GuiScreenType goes from 5 to 10. PolygonTrail is 34 here and 14 in
// EffectType; these are two separate entries in two maps. Zero is None except in
// GameplayInputType, where it is Default.
ENUMERATION(CommonPrefabType, None = 0, TessamirFooter = 1, TessamirHeader = 2, PreviewButtonNew = 3,
    PreviewButtonTessamir = 4, DailyHeader = 5, AchievementItem = 6, NewsItem = 7, PreviewFrames = 8, CompleteLabel = 9,
    LabelNew = 10, NotificationCategory = 11, MenuNotification = 12, ButtonWaiter = 13, PopupMessage = 14,
    AchievementPopup = 15, TessamirUnlockPopup = 16, PolygonGlare = 17, PolygonGlowHint = 18, PolygonGlow = 19,
    Tutorial = 20, Announcer = 21, CategoryCaption = 22, GalleryTagButton = 23, ActiveCategory = 24, Dot = 25,
    DayLabel = 26, TutorialHand = 27, UnfinishedPopup = 28, ShareCamera = 29, NotActiveFilter = 30,
    GUIFragmentItem = 31, PolygonScrollItem = 32, Polygon = 33, PolygonTrail = 34, TrailObject = 35,
    PolygonScrollItemDrag = 36, PolygonScrollItemColor = 37, SideScreenHint = 38, ResultPolygon = 39,
    PolygonPulsar = 40, ColoredPolygonPulsar = 41, BoosterController = 42, AnnouncerItem = 43, PuzzlePolygonGlare = 44,
    CrossPromoAnnouncerItem = 46)

ENUMERATION(GuiScreenType, None = 0, Gallery = 1, Settings = 2, VellorGameplay = 3, VellorResult = 4,
    VellorTutorial = 5, TransactionScreen = 10, Loader = 11)

ENUMERATION(GuiPopupType, None = 0, Achievements = 1, NoInternet = 2, RateUs = 3, NoVideo = 5, Loading = 6,
    PreviewArtwork = 7, BoosterTutorial = 8, BoosterSuggestion = 10, GdprRequestError = 11)

ENUMERATION(SoundType, None = 0, UiWindowOut = 1, Click = 2, Achievement = 3, LevelEnd = 4, PolygonFail = 5,
    PolygonTake = 6, AchievementNotice = 7, HintButton = 8, SwitchCategory = 9, LevelStart = 10, MusicGameplay = 11)

ENUMERATION(EffectType, None = 0, CompletePuzzleWave = 1, AchievementUnlock = 2, ProgressBar = 3, UnlockTessamir = 4,
    PolygonsWind = 5, PresentOpen = 6, BoosterActiveDefault = 7, BoosterActiveRotating = 8, BoosterActiveBack = 9,
    PolygonInsertSparkles = 11, Confetti = 12, AchievementStars = 13, PolygonTrail = 14, AchievementUpdate = 15,
    BoosterStartBurst = 16)

// What the player feels.
ENUMERATION(TapticEventType, None = 0, ReleasePolygon = 1, InsertPolygon = 2, EnableTaptic = 3, LevelLaunch = 4,
    BoosterUse = 5, ScrollPolygon = 6, ScrollFragment = 7, FillFragment = 8, AchievementShow = 9, UiButton = 10,
    FragmentCentered = 11, CompletedArt = 13, SettingsEnable = 14, SettingsDisable = 15, HintArrowClick = 16,
    BoosterTutorAnimation = 17, FragmentScrollOpen = 18)

ENUMERATION(FontType, None = 0, PtSans_bold = 1)

ENUMERATION(MaterialType, None = 0, Wireframe = 1, Puzzle = 2, Hexels = 3)

ENUMERATION(GameplayInputType, Default = 0, Inverse = 1, Moving = 2, Tap = 3, DragAndDrop = 4, TapColor = 5)

}
