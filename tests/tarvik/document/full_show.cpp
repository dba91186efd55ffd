/*
 * Builds the show that the tests save, load and import. The constructor runs its steps in a fixed
 * order, because later ones look up by index what earlier ones appended: groups, pages and
 * position presets refer to fixtures, while time lines, custom channels and the default scenes
 * refer to scenes. Fixtures 0 to 3 stand alone, and 4 and 5 are the cells of the matrix. Page 0
 * holds the scenes Full and Plain, and page 1 holds the third scene, which also contains steps
 * made by an effect.
 */
#include "tests/tarvik/document/full_show.h"

#include <QImage>

#include "common/base/password.h"
#include "common/profiles/channel_types.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

namespace {

/// A trigger of every kind; `number` tells it from others.
void Fill(CTriggerSet &triggers, int number) {
    triggers.SetShortCut(QStringLiteral("F%1").arg(number));
    triggers.midiIn.kind = CMidiTrigger::Note;
    triggers.midiIn.number = quint8(number);
    triggers.midiOut.kind = CMidiTrigger::Controller;
    triggers.midiOut.number = quint8(number);
    triggers.dmxIn.kind = CDmxTrigger::Level;
    triggers.dmxIn.channel = number;
    triggers.midiFeedBack = true;
    // A set with valueTrigger gets a value and nothing further; the fields below keep their
    // defaults in that case.
    if (triggers.valueTrigger) {
        triggers.value = number;
        return;
    }
    triggers.rs232In = QStringLiteral("in; %1").arg(number);
    // Angle brackets and the ampersand have a meaning in XML, so they come back unchanged only if
    // they are escaped.
    triggers.rs232Out = QStringLiteral("<out> & %1").arg(number);
    triggers.saTrigger = {1, 2, 3};
    triggers.autoRelease = true;
    triggers.onOff = false;
}

void Fill(ButtonLook &look, int number, const QString &picture) {
    // Column and row differ by one, so mixing them up would show: 6 gives column 6 and row 7.
    look.column = number;
    look.row = number + 1;
    look.size = 2;
    look.displayInfos = false;
    look.defaultPicture = false;
    look.picture = picture;
    look.color = QColor(number, 20, 30);
}

// The effect scene gets just this part; for an ordinary scene FillScene() adds the rest.
void FillPlaySettings(CScene &scene) {
    scene.fadeIn = 301;
    scene.fadeOut = 302;
    scene.loops = 3;
    scene.priority = 0;
    scene.speed = 60;
    scene.dimmer = 61;
    scene.phasing = 62;
    scene.paused = scene.blackOut = scene.beamOn = scene.liveColor = true;
    scene.color = {1, 2, 3, 4};
    scene.playInCurPage = false;
    scene.button.column = 4;
    scene.button.row = 5;
    scene.button.size = 2;
    Fill(scene.triggers[CScene::StartTrigger], 2);
}

void FillScene(CScene &scene, CScene &other, const QString &picture) {
    FillPlaySettings(scene);
    // Goes on from PauseTrigger, since FillPlaySettings() has set the start trigger. Each trigger
    // gets its own number, 3 + i.
    for (int i = CScene::PauseTrigger; i < CScene::kTriggers; ++i) {
        Fill(scene.triggers[size_t(i)], 3 + i);
    }
    scene.password = ProtectPassword("secret");
    scene.standAloneIndex = 7;
    scene.memory = true;
    scene.inFadeInList = scene.inFadeOutList = scene.checkedIn = scene.checkedOut = true;
    scene.fadeInId = 8;
    scene.fadeOutId = 9;
    scene.fadeInDelay = 101;
    scene.fadeOutDelay = 102;
    scene.customFadeIn = 103;
    scene.customFadeOut = 104;
    scene.dynamicFadeIn = scene.dynamicFadeOut = true;
    scene.jumpMode = Jump::Target;
    // The jump target and the release list both point to another scene of the same show. An import
    // that leaves that scene out therefore has to drop both links.
    scene.jumpTarget = &other;
    scene.release = Release::List;
    scene.releaseScenes = {&other};
    scene.beatMode = BeatMode::PassOnBeat;
    // With 4 as the number, column 4, row 5 and size 2 stay as FillPlaySettings() set them, and
    // the rest of the look is added.
    Fill(scene.button, 4, picture);
    scene.playSound = true;
    scene.soundFile = "horn.wav";
    scene.timeTrigger.hasStart = true;
    scene.timeTrigger.startDate = QDate(2030, 5, 6);
    scene.timeTrigger.startTime = QTime(7, 8);
}

}  // namespace

FullShow::FullShow() : ShowBuilder(4) {
    // The path is set before the steps below run, since several of them store it.
    picture = Path("picture.png");
    QImage(2, 2, QImage::Format_RGB32).save(picture);
    AddPatch();
    AddGroups();
    AddPages();
    AddEffects();
    AddTimeLines();
    AddCustomChannels();
    AddParams();
    show.UpdatePatch(true);
}

void FullShow::AddPatch() {
    CFixture &par = AddFixture(GenericProfile::Rgb, 0, 10);
    AddFixture(GenericProfile::MovingHead, 1, 100);
    AddFixture(GenericProfile::Rgb, 0, 20);

    // The same profile in another mode.
    CProfile twoModes(Profile(GenericProfile::Rgb));
    // twoModes is a copy, so the extra mode does not reach the fixtures that use the plain Rgb
    // profile.
    twoModes.modes.push_back(Profile(GenericProfile::Rgbw).modes[0]);
    twoModes.currentMode = 1;
    AddFixture(AddProfile(twoModes), 2, 30);

    ShowContent &content = show.Content();
    CMatrix &matrix = *content.matrices.Append(std::make_unique<CMatrix>(&Profile(GenericProfile::Dimmer), 5, 2, 1));
    matrix.AddGroupLayout({{70, 80}, 1, 1});
    matrix.AddGroupLayout({{71, 81}, 1, 2});
    for (int i = 0; i < 2; ++i) {
        CFixture &cell = AddFixture(GenericProfile::Dimmer, 3, 100 + i);
        // The link runs both ways: the cell carries the id of the matrix, and the matrix lists the
        // cell with its rectangle. The rectangle of the second cell starts at x = 20, right beside
        // the first.
        cell.matrixId = matrix.id;
        cell.groupLayouts = {{{20 * i, 0}, 1, 1}};
        matrix.AddFixture(&cell, QRect(20 * i, 0, 20, 20));
    }
    // Runs once the matrix holds both of its cells.
    matrix.UpdateFixtureOrder();
    content.allFixturesGroup->AddMatrix(matrix);

    // Quotes and angle brackets have to survive the XML as well.
    par.name = "Front \"left\" <1>";
    par.angle = 90;
    par.invertPan = par.invertTilt = true;
    par.displayName = true;
    par.nameColor = QColor(1, 2, 3);
    par.defaultPicture = false;
    par.picture = picture;
    // 1.15 and 0.29 have no exact binary form, so a careless conversion to text and back would
    // change them.
    par.groupLayouts = {{{-11, 12}, 1.15f, 2}, {{13, 14}, 0.29f, 3}};
    par.defaultPresetValues = {1, 200, 3};
    par.defaultPresetStates = {true, false, true};
    content.invertedFixtures.append(&par);
}

void FullShow::AddGroups() {
    ShowContent &content = show.Content();
    CGroup &general = *content.allFixturesGroup;
    CGroup &left = *content.groups.Append(std::make_unique<CGroup>("Left"));
    // An order other than that of the patch: fixture 2 comes first, then 0, then 4.
    for (const int index : {2, 0, 4}) {
        left.AddFixture(*content.fixtures.At(index));
    }
    left.AddMatrix(*content.matrices.At(0));
    left.commonPos = true;
    left.cropRect = {10, 20, 100, 50};
    general.name = "Everything";
    general.sceneRect = {0, 0, 1200, 800};

    for (CGroup *group : {&general, &left}) {
        Fill(group->triggers, group == &left ? 5 : 6);
        group->zoom = 1.15f;
        group->scroll = {15, -16};
        group->drawGrid = group->magnetGrid = group->drawImageBack = true;
        group->linkedPage = 1;
        group->backColor = QColor(4, 5, 6);
        group->imageBack = "stage.png";
        group->imageMode = 2;
        CSubGroup &subGroup = *group->subGroups.Append(std::make_unique<CSubGroup>());
        subGroup.name = "Two";
        subGroup.place.column = 3;
        subGroup.place.row = 4;
        subGroup.color = QColor(7, 8, 9);
        Fill(subGroup.triggers, 7);
        // The members are listed in reverse and just one flag is true, so both the order and the
        // flag of each member count.
        subGroup.fixtures = {{group->fixtures[1], {true}}, {group->fixtures[0], {false}}};
        // Skips index 1, so that a stored index can't be taken for a running number. The group
        // needs at least three fixtures for this.
        for (const int index : {0, 2}) {
            group->fixtureCells[index] = {true};
            group->selectedFixtures.append(group->fixtures[index]);
        }
    }
    left.selectedMatrices.append(content.matrices.At(0));
    int number = 10;
    // number++ gives 10 to the profile of fixture 3, 11 to that of fixture 0 and 12 to that of
    // fixture 1. Fixture 2 shares the profile of fixture 0.
    for (const int index : {3, 0, 1}) {
        *general.GetPresetConfig(content.fixtures.At(index)->profile, 1, 0) = {1, 0, number++, 2, 3, 4, 5};
    }
}

void FullShow::AddPages() {
    ShowContent &content = show.Content();
    show.masks.AddMask("Aisle");
    show.masks.AddMask("Stage");
    // 511 is the last channel of a DMX universe, counted from 0.
    content.masks.At(1)->channels = {{0, 12, 99}, {3, 511, 0}};

    CFixture &par = *content.fixtures.At(0), &head = *content.fixtures.At(1);
    CScene &full = AddScene("Full");
    CScene &plain = AddScene("Plain");
    CScene &second = AddScene("On page 2", 1);
    for (CScene *scene : {&full, &plain, &second}) {
        AddStep(*scene, 10, 20, {{par, {1, 2, 3}}});
        AddStep(*scene, 30, 40, {{par, {4, 0, 6}}, {head, {7, 8, 9, 10}}});
    }
    CStepRenderer &step = *plain.steps.At(1);
    // Channel 17 lies before address 30, where the fixture of universe 2 starts, so this writer
    // drives a channel on which nothing is patched.
    step.AddWriter(*show.patch.GetChannelFixture(2, 17)).SetLevel(0, 77);
    auto wave = std::make_unique<CCurveEffect>(1000);
    wave->channels.resize(1);
    wave->channels[0].channelType = ChannelType::Red;
    wave->channels[0].active = true;
    wave->fixtures = {{&par, true}};
    wave->cells = {{&par, 0, true}};
    // Count() as the index puts the steps of the wave behind the two made by hand.
    show.effectSteps.ComputeEffect(std::move(wave), second, second.steps.Count());
    // Has to follow the last change to the steps, since the duration depends on them.
    second.ComputeDuration();
    // The order of the arguments makes Full jump to Plain and release it. Plain itself keeps its
    // default settings.
    FillScene(full, plain, picture);
    full.AddMask(content.masks.At(1));

    CPage &page = Page(1);
    page.drawPicture = true;
    page.picture = picture;
    page.displayMode = 2;
    Fill(page.triggers, 8);
    CTriggerButtonData &button = page.AddTriggerButton("All on");
    CTriggerButtonData &other = Page(0).AddTriggerButton("Other");
    Fill(button.button, 6, picture);
    Fill(button.triggers, 9);
    button.password = ProtectPassword("pass");
    button.mode = CTriggerButtonData::AutoRelease;
    button.releaseAll = button.go = button.pause = true;
    button.playInCurPage = false;
    button.goTime = 1234;
    button.timeLineIndex = 1;
    button.markerIndex = 2;
    button.timeTrigger.hasStart = true;
    button.timeTrigger.startDate = QDate(2031, 1, 2);
    button.timeTrigger.startTime = QTime(3, 4);
    // The links are given as pointers to page and scene, with -1 in both leading numbers. The
    // first leads to a scene on the button's own page, the second to one on another page.
    button.scenes = {{-1, -1, &page, &second, false}, {-1, -1, &Page(0), &plain, true}};
    button.buttons = {{-1, -1, &Page(0), &other, false}};

    CFadingButton &fading = *content.fadingButtons.Append(std::make_unique<CFadingButton>());
    fading.name = "Cross";
    fading.position = 3;
    Fill(fading.triggers, 10);
    fading.fadeOut = {{&page, &second}};
    // Plain comes before Full, the opposite of their order on the page, so the list has to keep an
    // order of its own.
    fading.fadeIn = {{&Page(0), &plain}, {&Page(0), &full}};
}

void FullShow::AddEffects() {
    CEffectScene &scene = *show.Content().effectScenes.Append(std::make_unique<CEffectScene>("Wave"));
    FillPlaySettings(scene);
    auto effect = std::make_unique<CCurveEffect>(1000);
    scene.effects.Append(std::move(effect));
    // The entries are not in ascending order, here and in the inner list below, so sorting them on
    // the way would show.
    scene.dmxLevels = {{1, 2, 3}, {0, 511, 255}};
    scene.profileLevels = {{"Generic/RGB.op1", 1, {{2, 5}, {0, 6}}}};
}

void FullShow::AddTimeLines() {
    CTimeLineSet &set = show.Content().timeLineSet;
    set.currentTab = 1;
    set.playing = set.visible = set.maximized = true;
    set.onTop = false;
    set.videoRect = {10, 20, 640, 480};
    // The first time line keeps its defaults, and an import test counts on its default length. The
    // resize also has to come before the reference below is taken, because growing the vector
    // later could leave that reference dangling.
    set.timeLines.resize(2);
    CTimeLineData &timeLine = set.timeLines[1];
    timeLine.name = "Finale";
    timeLine.length = 60000;
    timeLine.currentTime = 1500;
    timeLine.viewStart = 100;
    timeLine.viewWidth = 250;
    timeLine.playLength = timeLine.keepPlaying = timeLine.lock = timeLine.lockMarker = true;
    timeLine.loop = timeLine.playFrom = timeLine.moveMarker = false;

    CTimeLineTrack scenes, video;
    scenes.name = "Scenes";
    scenes.blocks.resize(2);  // one without a scene
    scenes.blocks[0].page = &Page(1);
    scenes.blocks[0].scene = Page(1).scenes.At(0);
    scenes.blocks[0].holdsAtEnd = true;
    // Just the start is set, so this block has no end. An import that moves it must shift the
    // start and leave the stop alone.
    scenes.blocks[1].start = 5000;
    video.name = "Film";
    video.kind = kVideoTrack;
    video.display = 2;
    video.sound = video.wave = true;
    CTimeBlockData film;
    film.start = 100;
    film.stop = 900;
    // Equals stop minus start: 900 - 100 = 800.
    film.length = 800;
    film.media = {"film.mp4", 12345, false, true, false, true, 300, 5000};
    video.blocks.push_back(film);
    // Copies both tracks, so they have to be complete by now.
    timeLine.tracks = {scenes, video};

    CTimeMarkerData marker;
    marker.time = 700;
    // push_back() copies the marker. The first one therefore stays without a name and triggers,
    // while the second gets both and lies at the same time, 700.
    timeLine.markers.push_back(marker);
    marker.name = "Bang";
    marker.pause = true;
    Fill(marker.triggers, 12);
    timeLine.markers.push_back(marker);
}

void FullShow::AddCustomChannels() {
    ShowContent &content = show.Content();
    content.commandPositions = "4|3|2|1|0|6|5";
    // Both types get the same settings here. What they act on follows after the loop: universes
    // with channels for Scaling, scenes for Speed.
    for (const int type : {CCustomChannel::Scaling, CCustomChannel::Speed}) {
        CCustomChannel &channel = *content.customChannels.Append(std::make_unique<CCustomChannel>(type));
        channel.name = "Haze";
        channel.picture = picture;
        channel.color = QColor(1, 2, 3);
        channel.minimum = 10;
        channel.maximum = 90;
        channel.value = 30;
        channel.noOverride = true;
        Fill(channel.triggers, 13);
    }
    content.customChannels.At(0)->universes = {{2, {5, 6, 7}}, {3, {511}}};
    content.customChannels.At(1)->scenes = {{-1, -1, &Page(1), Page(1).scenes.At(0), true, false, 20},
                                            {-1, -1, &Page(0), Page(0).scenes.At(1), false, true, 40}};
}

void FullShow::AddParams() {
    ShowContent &content = show.Content();
    Fill(content.effectsTriggerSet, 11);
    content.effectsPicturePath = picture;
    content.effectsPictureMode = 2;
    content.effectsPictureOn = true;
    content.saAreaBounds = {10, 20, -1, 1023, 0};
    // Plain, then the scene of the second page, then three empty places that have to stay empty.
    content.saDefaultScenes = {content.pages.At(0)->scenes.At(1), content.pages.At(1)->scenes.At(0), nullptr, nullptr,
                               nullptr};
    content.fixturesLocked = true;
    // The second name contains a bar, which also separates the numbers in commandPositions. A list
    // joined with bars would have to escape it.
    content.artNetNodes = QStringList({"node one", "node|two"});
    for (int i = 0; i < 2; ++i) {
        CPositionPreset &preset = *content.posPresets.Append(std::make_unique<CPositionPreset>());
        for (const int index : {1, 0}) {
            // 65535 is the largest 16-bit value. The second preset, with i = 1, holds {1007,
            // 65534} for fixture 1 and then {1007, 65535} for fixture 0.
            preset.entries.push_back({content.fixtures.At(index), {1000 * i + 7, 65535 - index}});
        }
    }
}
