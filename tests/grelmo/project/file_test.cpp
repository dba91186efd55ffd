/*
 * Fills projects with settings, saves them, opens them again and checks that nothing changed, in
 * the fields, in what plays and in the levels sent. CDescription turns a project into text without
 * using the file code, and ExpectNothingIsLost compares that text and the saved XML from before
 * and after. Other tests pass damaged, handwritten or foreign XML through OpenXml, import parts of
 * one project into another, or store custom shapes. The file names are relative, so the
 * ProjectFile fixture first moves into a temporary folder and leaves it again at the end.
 */
#include <gtest/gtest.h>

#include <QDebug>
#include <QDir>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/timeline/block_player.h"
#include "tests/common/support/mutator.h"
#include "tests/grelmo/support/effect_elements.h"
#include "tests/grelmo/support/effects.h"

namespace {

/// Every stored field as text, without the code that writes files.
class CDescription {
public:
    // Inside the constructor `content` is the parameter, in the Add methods the member of the same
    // name; both refer to the same project. Nothing is copied, so the text has to be taken while
    // that project is unchanged.
    explicit CDescription(const ProjectContent &content) : content(content) {
        const CMatrixLayout &layout = content.layout;
        const ViewOptions &view = content.view;
        Line(content.dmxOutput, layout.is3D, layout.xyWay, layout.zWay, layout.cells.size, layout.cells.spacing);
        Line(layout.custom3D.addresses, layout.custom3D.positions, layout.custom3D.stages);
        Line(view.separateCells, view.cellAlpha, view.color, view.hasPosition, view.zoom, view.x, view.y);
        Line(view.background.shown, view.background.file, view.background.opacity, view.background.fit,
             view.background.rect);
        Line(content.artNetNodes.value_or(QStringList()));
        AddAll(layout.matrices);
        AddAll(content.scenes);
        AddAll(content.selections);
        AddAll(content.transitions);
        AddAll(content.triggerButtons);
        Add(content.timeLines);
        for (const OfflineDevice &device : content.devices) {
            Line(device.model, device.universes);
        }
    }

    std::string text;

private:
    // Writes the fields with QDebug, which puts spaces between them and quotes around strings, so
    // an empty string remains visible. The temporary QDebug ends with its statement, and `line` is
    // complete before it is appended.
    template <class... Fields>
    void Line(const Fields &...fields) {
        QString line;
        (QDebug(&line) << ... << fields);
        text += line.toStdString() + '\n';
    }
    template <class Item>
    void AddAll(const OwnedList<Item> &list) {
        // Goes by the list's order, so two items that change places alter the text as well.
        for (const auto &item : list) {
            Add(*item);
        }
    }

    void Add(const CMatrix &m) {
        Line(m.name, int(m.patchKind), m.Size(), m.viewOffsetX, m.viewOffsetY, int(m.outputKind), m.GetChannelCount(),
             m.cellsPerFixture, m.firstAddress, m.lastAddress, m.wiringWay, m.jumpUniverse, m.hasBackground,
             m.backgroundFile, m.backgroundAlpha, m.editColumns, m.editRows, m.editOffsetX, m.editOffsetY,
             m.stripIndexes);
        for (const PatchEntry &e : m.patch) {
            Line(e.universe, e.address, e.x, e.y, e.redChannel, e.greenChannel, e.blueChannel, e.dimmerChannel);
        }
    }
    void Add(const ButtonLook &look) {
        Line(look.column, look.row, look.size, look.color, look.defaultPicture, look.picture);
    }
    void Add(const CMatrixScene &scene) {
        Line(scene.name, int(scene.type), scene.blackOut, scene.intensity, scene.staticLevels,
             scene.triggers.ToSettingsText());
        Add(scene.look);
        for (const auto &layer : scene.layers) {
            // The cast gives null for other kinds of effect. Their line then ends with an invalid
            // color, and their own settings stay out of this text.
            const auto *color = dynamic_cast<const CColorEffect *>(layer.get());
            Line(int(layer->type), layer->name, int(layer->beatMode), int(layer->blendMode),
                 color ? color->color : QColor());
        }
    }
    void Add(const CMatrixSelection &s) {
        Line(s.name, s.shape, s.button.column, s.button.row, s.button.size, s.showName, s.color,
             s.triggers.ToSettingsText());
        Line(s.areaSizes, s.areaRects);
        for (const CMatrixArea &part : s.shapeParts) {
            Line(part.matrix, part.GetRect());
        }
    }
    void Add(const CTransition &t) {
        Line(t.name, int(t.family), t.kind, t.number, t.duration, t.reverse, t.button.column, t.button.row,
             t.triggers.ToSettingsText());
    }
    void Add(const CTriggerButtonData &button) {
        Line(button.name, button.triggers.ToSettingsText(), button.timeTrigger.startDate, button.timeTrigger.startTime);
        Add(button.look);
        for (const CTriggerEntry &entry : button.entries) {
            // Scenes and transitions are given by their index, since the pointers differ after
            // each load even if nothing was lost.
            Line(int(entry.type), content.scenes.IndexOf(entry.scene), content.transitions.IndexOf(entry.fadeIn),
                 content.transitions.IndexOf(entry.fadeOut));
            Add(entry.selection);
        }
    }
    void Add(const CTimeBlockRecord &b) {
        Line(int(b.kind), b.start, b.stop, b.length, content.scenes.IndexOf(b.scene),
             content.transitions.IndexOf(b.transition), b.media.file, b.media.length, b.media.loop, b.media.stereo,
             b.media.beats, b.media.filter, b.media.filterWidth, b.media.filterShift);
        Add(b.selection);
        // The cast selects the overload for SaSettings. Without it the call would match this very
        // method and never return.
        Add(static_cast<const SaSettings &>(b));
    }
    void Add(const SaSettings &s) { Line(s.enabled, s.position, s.isDefault, s.trigger.button); }
    void Add(const CTimeLineSet &set) {
        Line(set.currentTab, set.playing, set.visible, set.onTop, set.maximized, set.videoRect);
        for (const CTimeLineData &t : set.timeLines) {
            Line(t.name, t.length, t.currentTime, t.viewStart, t.viewWidth, t.playLength, t.loop, t.playFrom,
                 t.keepPlaying, t.lock, t.lockMarker, t.moveMarker);
            Add(t.standAlone);
            for (const CTimeLineTrack &track : t.tracks) {
                Line(track.name, track.kind, track.display, track.sound, track.wave);
                for (const CTimeBlockRecord &block : track.blocks) {
                    Add(block);
                }
            }
            for (const CTimeMarkerData &marker : t.markers) {
                Line(marker.time, marker.name, marker.pause, marker.triggers.ToSettingsText());
            }
        }
    }

    const ProjectContent &content;
};

/// Runs in a folder of its own, since previews and shapes are kept below the current one.
class ProjectFile : public testing::Test, public CEffectProject {
protected:
    // The initializer of `before` has already run when this body begins, so it holds the folder
    // the process came from.
    ProjectFile() { QDir::setCurrent(folder.path()); }
    // Leaves the folder while it still exists: this body runs before the QTemporaryDir member is
    // destroyed and removes it.
    ~ProjectFile() override { QDir::setCurrent(before); }

    void FillMatrices();
    void FillButtons();
    void FillTimeLines();
    void FillEffects();
    void PlayEverything();
    // The order matters: selections are made for the matrices, and the blocks of the time lines
    // point to scenes, selections and transitions that must exist by then. Scene 1, which plays at
    // the end, is the one FillButtons adds after the black-out.
    void FillAll() {
        FillMatrices();
        FillButtons();
        FillTimeLines();
        PlayOn(*content.selections.At(0), 1);
        PlayOn(*content.selections.At(1), 2);
        project.playback.PlayScene(1);
    }

    // Saves the project and returns the XML that the file then holds. A failure is recorded
    // without ending the test, because a function that returns a value can't use the fatal
    // assertions.
    QByteArray SavedXml(const QString &path = "Show.ol4", int indentation = 1) {
        CVNFile file("");
        EXPECT_TRUE(project.files.SaveNow(path).ok && file.Load(path));
        return file.GetXml(indentation);
    }
    FileReport OpenXml(const QByteArray &xml) {
        QFile file("Edited.ol4");
        // The flush is needed because the QFile is still open when the project reads the same file
        // by its name.
        EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(xml) == xml.size() && file.flush());
        return project.files.Open(file.fileName());
    }
    void ExpectNothingIsLost() {
        // Text and playing scenes are noted first. Then the time advances by 25 ms before the
        // levels are copied, and after loading it advances by the same 25 ms, so both sets of
        // levels belong to the same moment.
        const std::string description = CDescription(content).text;
        const QString playing = Playing();
        Advance(25);
        const LevelBank levels = project.universes.output;
        const QByteArray xml = SavedXml();
        project.Clear();
        // Emptied by hand before opening, so that a field the loader skips can't pass with its old
        // value.
        content = {};
        ASSERT_TRUE(project.files.Open("Show.ol4").ok);
        EXPECT_EQ(CDescription(content).text, description);
        // The second save must give the same XML as the first, which also covers effect settings
        // that the description leaves out.
        EXPECT_EQ(SavedXml().toStdString(), xml.toStdString());
        EXPECT_EQ(Playing(), playing);
        Advance(25);
        EXPECT_TRUE(project.universes.output == levels);
    }

    const QString before = QDir::currentPath();
    QTemporaryDir folder;
    // Another name for the project's own content and not a copy: assigning to it empties the
    // project.
    ProjectContent &content = project.content;
};

void ProjectFile::FillMatrices() {
    using namespace ChannelType;
    // Sizes are stored in hundredths. 0.29f lies slightly below 0.29, so a hundred times it,
    // simply cut off, could become 28 instead of 29. Several values in this method are of that
    // kind.
    content.layout.cells = {{0.29f, 0.57f, 0.58f}, {0.07f, 0.14f, 0.28f}};
    // The bar in the file name is also the character that separates numbers in lists such as the
    // areas, so it must come through as part of the name.
    content.view = {true, 0.29f,  Qt::darkCyan, {true, "back|ground.png", 0.57f, false, {1, 2, 30, 40}},
                    true, 12.34f, -1.13f,       4.35f};
    content.artNetNodes = QStringList{"2.0.0.5|0x01|A|Node A|1|16;3;0x00", "2.0.0.6|0x00|B|Node B|0|0;0;0x00"};
    content.devices = {{"OLSA E PRO", {3, 1, 2, 7}}};

    // Seven channels: one dimmer shared by both beams, then red, green and blue for beam 0 and
    // again for beam 1, which sits one place to the right.
    const auto twoBeams = MakeProfile(
        {{Dimmer}, {Red, {0}}, {Green, {0}}, {Blue, {0}}, {Red, {1}}, {Green, {1}}, {Blue, {1}}}, {{0, 0}, {1, 0}});
    CMatrix &grid = AddMatrix({4, 3}, 0, twoBeams);
    // These characters have a meaning in XML and survive only if they are escaped.
    grid.name = "Wall <&>";
    grid.viewOffsetX = -8.2f;
    grid.viewOffsetY = 0.29f;
    grid.firstAddress = 10;
    grid.lastAddress = 60;
    grid.wiringWay = 13;
    // Addresses run on through the universes with 512 channels each, so this is offset 17 in
    // universe 1.
    PatchMatrix(grid, 512 + 17);

    for (const PatchKind kind : {PatchKind::Custom, PatchKind::Strips}) {
        const bool isStrips = kind == PatchKind::Strips;
        CMatrix &matrix =
            *content.layout.matrices.Append(std::make_unique<CMatrix>("Free", kind, QSize(4, 3), twoBeams));
        matrix.viewOffsetY = isStrips ? 4.55f : 0;
        matrix.hasBackground = true;
        matrix.backgroundFile = "plan.png";
        matrix.backgroundAlpha = 0.58f;
        matrix.outputKind = isStrips ? OutputKind::Rgb : OutputKind::Dimmer;
        // The bool counts as 0 or 1, so the custom matrix lies in universe 7 and the strips in
        // universe 8. The strips also get positions between the cells, such as 1.15 and 2.29.
        matrix.patch = {{7 + isStrips, 20, isStrips ? 1.15f : 2, 1}, {7 + isStrips, 20, 3, isStrips ? 2.29f : 1}};
        // Follows the new patch, since the map is made from it.
        matrix.UpdateChannelMap(CMatrix::kEveryCell);
        if (isStrips) {
            std::tie(matrix.editColumns, matrix.editRows, matrix.editOffsetX, matrix.editOffsetY) =
                std::tuple(9, 8, 15, 25);
            matrix.stripIndexes = {0, 1};
        }
    }
    project.UpdateMatrices();
}

void ProjectFile::FillButtons() {
    // Derives different values from n, so that mixed-up fields show: 1 gives column 1, row 2, size
    // 3 and the key F1, while 4 gives 4, 5, 6 and F4. The cast assigns the position alone and
    // leaves the rest of the look for the lines below it.
    const auto dress = [](ButtonLook &look, CTriggerSet &triggers, int n) {
        static_cast<GridButton &>(look) = {n, n + 1, n + 2};
        look.color = QColor(n, 2, 3);
        look.defaultPicture = false;
        look.picture = "button.png";
        triggers.SetShortCut(QString("F%1").arg(n));
    };
    // The black-out takes index 0, which puts "Sun/../set" at 1 and "Picker" at 2. Other methods
    // and tests use these numbers.
    content.scenes.Append(CMatrixScene::MakeBlackOut())->layers[0]->blendMode = QPainter::CompositionMode_Darken;
    // The name holds a path separator and two dots because it also becomes part of a preview's
    // file name, which a later test checks.
    CMatrixScene &scene = Scene(AddScene("Sun/../set", QColor(0, 128, 255)));
    scene.intensity = 73;
    // The length is given because the text contains a zero byte, at which the array would
    // otherwise end. The empty middle entry makes sure that a gap is kept and the third does not
    // move up.
    scene.staticLevels = {QByteArray("\xff\x00\x07", 3), {}, "\x10"};
    CEffect &layer = *scene.layers.emplace_back(MakeEffect(EffectType::Color));
    layer.name = "Glow";
    layer.beatMode = BeatMode::Beat;
    layer.blendMode = QPainter::CompositionMode_Screen;
    dress(scene.look, scene.triggers, 1);
    content.scenes.Append(CMatrixScene::MakeColorControl())->name = "Picker";

    AddSelection({{1, 0, 2, 1}, {4, 1, 3, 2}}).ConvertToShape(content.layout);
    CMatrixSelection &selection = AddSelection({{0, 1, 4, 2}}, 2);
    // Higher than the number of any shape in these tests; it still has to come back as it was.
    selection.shape = 99;
    selection.button = {2, 3, 4};
    selection.showName = false;
    selection.color = Qt::yellow;
    selection.triggers.SetShortCut("F2");

    AddTransition(100);
    CTransition &transition = AddTransition(750, TransitionFamily::Scale, 7);
    transition.number = 9;
    transition.reverse = false;
    transition.button = {5, 6};
    transition.triggers.SetShortCut("F3");

    CTriggerButtonData &button = *content.triggerButtons.Append(std::make_unique<CTriggerButtonData>("Go"));
    dress(button.look, button.triggers, 4);
    button.timeTrigger.hasStart = true;
    button.timeTrigger.startDate = QDate(2031, 5, 6);
    button.timeTrigger.startTime = QTime(7, 8);
    // Two entries, one left at its defaults and one with all its links set, so both forms are
    // stored.
    button.AddEntry(project.choices.WholeSelection());
    CTriggerEntry &entry = button.AddEntry(selection);
    entry.type = CTriggerEntry::Type::StartAndStop;
    // The entry points to a scene owned by the list. It stays valid as the list grows, because
    // each item is allocated on its own.
    entry.scene = &scene;
    entry.fadeIn = &transition;
    entry.fadeOut = content.transitions.At(0);
}

void ProjectFile::FillTimeLines() {
    CTimeLineSet &set = content.timeLines;
    // The line added below is the second one, so tab 1 makes it the current one.
    std::tie(set.currentTab, set.playing, set.visible, set.onTop, set.maximized) =
        std::tuple(1, true, true, false, true);
    set.videoRect = {10, 20, 640, 480};
    CTimeLineData &line = set.timeLines.emplace_back(
        CTimeLineData{{{true, false, false, true, true, true, false}, "Act", 60000, 0, 1234, 100, 500, {}, {}}, {}});
    // Each block gets a track of its own and lasts from 100 to 900 ms. Callers fill the block they
    // receive before they call again, because another track may move the earlier ones in memory.
    const auto add = [&line](TrackKind trackKind, CTimeBlock::Kind kind) -> CTimeBlockRecord & {
        CTimeLineTrack &track = line.tracks.emplace_back();
        track.name = "Track";
        track.kind = trackKind;
        CTimeBlockRecord &block = track.blocks.emplace_back(kind);
        std::tie(block.start, block.stop, block.length) = std::tuple(100, 900, 800);
        return block;
    };
    CTimeBlockRecord &scene = add(kSceneTrack, CTimeBlock::Scene);
    scene.scene = &Scene(1);
    scene.selection.CopyAreas(*content.selections.At(0));
    add(kSceneTrack, CTimeBlock::Transition).transition = content.transitions.At(1);
    CTimeBlockRecord &standAlone = add(kStandAloneTrack, CTimeBlock::StandAlone);
    std::tie(standAlone.enabled, standAlone.position, standAlone.trigger.button) = std::tuple(false, 1, 3);
    std::tie(line.standAlone.isDefault, line.standAlone.trigger.button) = std::tuple(true, 4);
    add(kVideoTrack, CTimeBlock::Media).media = {"clip.avi", 4000, false, true, true, true, 300, 50};
    std::tie(line.tracks.back().display, line.tracks.back().sound, line.tracks.back().wave) = std::tuple(2, true, true);
    CTimeMarkerData &marker = line.markers.emplace_back();
    std::tie(marker.time, marker.name, marker.pause) = std::tuple(500, "Cue", true);
    marker.triggers.SetShortCut("F5");
}

void ProjectFile::FillEffects() {
    QImage picture(8, 8, QImage::Format_RGB32);
    picture.fill(Qt::red);
    // Saved before the effects are loaded, so the files are in the current folder by then.
    ASSERT_TRUE(picture.save("a.png") && picture.save("p.png"));
    for (const QString &element : EffectElements()) {
        // The loaded effect comes on top of the white one that the scene was made with.
        Scene(AddScene("Effect", Qt::white)).layers.emplace_back(Loaded(element))->beatMode = BeatMode::Time;
    }
}

/// Whoever reads a bad index would use it here.
void ProjectFile::PlayEverything() {
    Advance(25);
    for (int scene = 0; scene < content.scenes.Count(); ++scene) {
        // The index runs one past the end, where there is no selection, so each round also
        // includes the whole selection. With two selections, scenes 0 and 1 take them, scene 2
        // takes everything and scene 3 starts over. The added one also prevents a division by zero
        // when the list is empty.
        if (CMatrixSelection *selection = content.selections.At(scene % (content.selections.Count() + 1))) {
            Choose(*selection);
        } else {
            Choose(project.choices.WholeSelection());
        }
        // Works the same way: the place past the end stands for playing without a transition.
        project.choices.SetCurrentTransition(content.transitions.At(scene % (content.transitions.Count() + 1)));
        project.playback.PlayScene(scene);
        project.playback.OnNewBeat();
        project.Tick(60);
        // Stops what was started, so that scenes do not pile up from one round to the next.
        project.playback.StopAllOnSelection();
    }
    for (const CTimeLineData &timeLine : content.timeLines.timeLines) {
        TimeLines lines;
        for (const CTimeLineTrack &track : timeLine.tracks) {
            LinkBlocks(*lines.emplace_back(MakeTimeLine(track)));
        }
        CBlockPlayer player(project);
        // Three windows that follow each other, 0 to 500, 500 to 1000 and 1000 to 1500 ms. The
        // last argument is true for the first of them alone.
        for (const int ms : {0, 500, 1000}) {
            player.Play(lines, {ms, ms + 500, timeLine.length, ms == 0});
            project.Tick(500);
        }
    }
    mapper.Take();
}

}  // namespace

TEST_F(ProjectFile, MutantsAreRefusedOrPlayAndAreSaved) {
    FillAll();
    FillEffects();
    const QByteArray flat = SavedXml("Flat.ol4", 0);
    // The volume starts from an emptied project, so nothing of the flat one gets into the second
    // file.
    project.Clear();
    content = {};
    AddVolume({4, 3}, 3);
    FillEffects();
    const QByteArray volume = SavedXml("Volume.ol4", 0);

    TryMutants(200, [&](CMutator &mutator) {
        // A zero from Below(4) picks the volume, any other number the flat project.
        const bool opens = OpenXml(mutator.Xml(mutator.Below(4) ? flat : volume)).ok;
        // A mutant may be refused. If it is accepted, though, it must get through a full playback
        // and be saved again.
        if (opens) {
            PlayEverything();
            EXPECT_TRUE(project.files.SaveNow("Again.ol4").ok);
        }
        return opens;
    });
}

TEST_F(ProjectFile, NothingIsLost) {
    FillAll();
    ExpectNothingIsLost();
    // Equal levels would prove little if all were zero, so some light is required.
    EXPECT_FALSE(IsDark());
}

TEST_F(ProjectFile, NothingIsLostOfANewProject) {
    project.Reset(true, true);
    ExpectNothingIsLost();
}

TEST_F(ProjectFile, NothingIsLostOfAVideoProject) {
    project.SetProjectMode(false);
    content.layout.matrices.Append(std::make_unique<CMatrix>("DVI", PatchKind::Grid, QSize(400, 300), nullptr));
    project.Reset(false, false);
    ExpectNothingIsLost();
}

TEST_F(ProjectFile, NothingIsLostOfAVolume) {
    AddVolume({7, 6}, 5);
    project.SetModes(true, 6, kZSnakeBackward);
    for (const auto &stage : content.layout.matrices) {
        // Set before the patch is made, with limits inside the universe, so that the patch has to
        // go round them: channels 4 to 400 instead of 0 to 511.
        std::tie(stage->firstAddress, stage->lastAddress, stage->jumpUniverse) = std::tuple(4, 400, true);
    }
    Patch3DMatrices(content.layout, 1024 + 50);
    project.UpdateMatrices();
    project.playback.PlayScene(AddScene("Red", Qt::red));
    ExpectNothingIsLost();

    // Second round with the stages patched by hand: the limits go back to the full universe, and
    // the addresses come from the lists assigned below.
    for (const auto &stage : content.layout.matrices) {
        std::tie(stage->firstAddress, stage->lastAddress, stage->jumpUniverse) = std::tuple(0, 511, false);
        stage->patchKind = PatchKind::Custom;
    }
    content.layout.custom3D = {{1030, 1033}, {{0, 1}, {2, 3}}, {{true, false}, {false, true}}};
    ExpectNothingIsLost();
}

TEST(StoredNumbers, WhatWasReadIsWrittenUnchanged) {
    // Covers each hundredth from -2000.00 to 2000.00. Many of these have no exact float and may
    // lie just below the true value, yet the stored whole number has to come back.
    for (int stored = -200'000; stored <= 200'000; ++stored) {
        ASSERT_EQ(TruncateScaled(float(stored / 100.0), 100), stored);
    }
    // Real further digits are still cut off toward zero: -123.4 becomes -123, and 1234.9 becomes
    // 1234, not 1235.
    EXPECT_EQ(TruncateScaled(-1.234f, 100), -123);
    EXPECT_EQ(TruncateScaled(12.349f, 100), 1234);
}

TEST_F(ProjectFile, AnOlderFileWrittenByHand) {
    ASSERT_TRUE(OpenXml(R"(<VNFile Version="2.0"><VNParams VNProjectMode="1"/>
        <VNViewOptions VNMatrixType="1" VNMCellSize="25" VNMCellSpace="10"/>
        <VNMatrixs><VNMatrix VNMatrixSizeX="3" VNMatrixSizeY="2" VNAddress="512" VNMatrixXYWay="8"/></VNMatrixs>
        <VNScenes><VNScene Type="1"/><VNScene><VNEffects><VNEffect Type="14"/><VNEffect/></VNEffects></VNScene>
          <VNScene><VNEffects><VNEffect Type="1" VNEColor="0|128|255"/></VNEffects></VNScene></VNScenes>
        <VNTransitions><VNTransition Type="3" VNParam="9" VNDuration="500"/></VNTransitions>
        <VNPlaySelections><VNPlaySelection><VNSelection><VNMatrixRects><VNMatrixRect><VNMatrixAreas>
          <VNMatrixArea VNArea="1|2|0|0"/></VNMatrixAreas></VNMatrixRect></VNMatrixRects></VNSelection>
          <VNPlayScene/><VNPlayScene VNScene="0"/><VNPlayScene VNScene="1"/></VNPlaySelection></VNPlaySelections>
        <VNTimeShow VNTOLlaying="1"><VNTimeLines VNTOLlayLen="1"/></VNTimeShow></VNFile>)")
                    .ok);
    Advance(25);
    // Three channels make a pixel, so offset 6 is the third one. It alone shows the scene's color,
    // while the first and the fourth, at offsets 0 and 9, stay dark.
    EXPECT_EQ(std::tuple(Sent(512), Sent(512 + 6), Sent(512 + 9)), std::tuple(0u, 0x0080ffu, 0u));
    // The 25 and 10 of the file are hundredths: 0.25 for the cell plus 0.10 for the space.
    EXPECT_FLOAT_EQ(content.layout.cells.Pitch().z(), 0.35f);
    EXPECT_EQ(Scene(0).layers.size(), 1u);
    // The 9 from the file ends up as kind 0, while the duration next to it is kept.
    EXPECT_EQ(std::tuple(content.transitions.At(0)->kind, content.transitions.At(0)->duration), std::tuple(0, 500));
    EXPECT_TRUE(content.timeLines.playing && content.timeLines.timeLines.at(0).playLength);
    // A file that says nothing about nodes leaves the list unset, which is not the same as an
    // empty list.
    EXPECT_FALSE(content.artNetNodes);
}

TEST_F(ProjectFile, WithoutTimeLinesItGetsTheFirst) {
    ASSERT_TRUE(OpenXml(R"(<VNFile><VNParams VNProjectMode="1"/><VNMatrixs>
        <VNMatrix VNMatrixSizeX="3" VNMatrixSizeY="2"/></VNMatrixs></VNFile>)")
                    .ok);
    ASSERT_EQ(content.timeLines.timeLines.size(), 1u);
    EXPECT_EQ(content.timeLines.timeLines[0].name, "Line 1");
}

TEST_F(ProjectFile, TheViewsColorStaysWithItsProject) {
    project.Reset(true, true);
    SavedXml("Plain.ol4");
    // Changed after saving, so the file knows nothing of the red. Opening it must reset the color
    // instead of keeping the one from the project before.
    content.view.color = Qt::red;
    ASSERT_TRUE(project.files.Open("Plain.ol4").ok);
    EXPECT_FALSE(content.view.color.isValid());
}

TEST_F(ProjectFile, PicturesComeAlongWithTheFolderOfTheProject) {
    project.Reset(true, true);
    CMatrix &matrix = *content.layout.matrices.At(0);
    matrix.patchKind = PatchKind::Custom;
    matrix.hasBackground = true;
    // Nothing exists under this path, so each of the three pictures has to be looked for
    // elsewhere.
    matrix.backgroundFile = "/gone/plan.png";
    content.view.background.shown = true;
    content.view.background.file = "/gone/hall.png";
    AddScene("Logo", Qt::red);
    Scene(1).look.defaultPicture = false;
    Scene(1).look.picture = "/gone/button.png";
    ASSERT_TRUE(QDir().mkpath("Carried/Media") && project.files.SaveNow("Carried/Show.ol4").ok);

    // The Media folder is still empty at this point, so the report must name all three old paths.
    const QString missing = project.files.Open("Carried/Show.ol4").error;
    for (const char *name : {"plan.png", "hall.png", "button.png"}) {
        EXPECT_TRUE(missing.contains(QString("/gone/") + name)) << name;
        // Same name, new place: a picture beside the project now stands in for the one at the old
        // path.
        ASSERT_TRUE(QImage(1, 1, QImage::Format_RGB32).save(QString("Carried/Media/") + name));
    }
    EXPECT_EQ(project.files.Open("Carried/Show.ol4").error, "");
    const QString media = QDir::current().filePath("Carried/Media/");
    EXPECT_EQ(content.layout.matrices.At(0)->backgroundFile, media + "plan.png");
    EXPECT_EQ(content.view.background.file, media + "hall.png");
    EXPECT_EQ(Scene(1).look.picture, media + "button.png");
}

TEST_F(ProjectFile, WhatCantBeOpenedOrSavedChangesNothing) {
    FillAll();
    const QByteArray xml = SavedXml();
    const QString playing = Playing();
    // Each matrix alone has 9 million cells, and the file that uses this asks for two of them.
    const QByteArray matrix = R"(<VNMatrix VNMatrixSizeX="3000" VNMatrixSizeY="3000"/>)";
    const QByteArray files[] = {
        "",
        xml.left(xml.size() / 2),
        qCompress(xml).left(200),
        R"(<VNFile Version="2.0"><VNParams/><VNPages/></VNFile>)",
        "<VNFile><VNMatrixs>" + matrix + matrix + "</VNMatrixs></VNFile>",
        R"(<VNFile><VNMatrixs><VNMatrix VNMatrixSizeX="2000000000" VNMatrixSizeY="1"/></VNMatrixs></VNFile>)",
    };
    for (const QByteArray &file : files) {
        const FileReport report = OpenXml(file);
        // The difference of the addresses is the index of the file, which tells which one failed.
        EXPECT_TRUE(!report.ok && !report.error.isEmpty()) << &file - files;
    }
    // Show.ol4 is a file and can't serve as a folder, so the save must fail whatever rights the
    // user has.
    const FileReport saved = project.files.SaveNow("Show.ol4/Other.ol4");
    EXPECT_TRUE(!saved.ok && !saved.error.isEmpty());
    EXPECT_EQ(project.name, "Show");
    EXPECT_EQ(Playing(), playing);
    EXPECT_EQ(SavedXml(), xml);
}

// The sanitizers are the judges.
TEST_F(ProjectFile, NoNumberOfAFileIsTrusted) {
    FillAll();
    const QString xml = SavedXml();
    mapper.state.staticFades = true;
    QSet<QString> tried;
    // Finds attributes whose whole value consists of digits, minus signs and bars, which takes in
    // lists like "1|2|0|0" as well as single numbers.
    auto numbers = QRegularExpression(R"((\w+)="[-0-9|]+")").globalMatch(xml);
    while (numbers.hasNext()) {
        const QString name = numbers.next().captured(1);
        if (tried.contains(name)) {
            continue;
        }
        tried.insert(name);
        // Both ends of the int range, values around zero, the last channel of a universe, and a
        // list with one extreme after another.
        for (const char *value : {"-2147483648", "-1", "0", "511", "2147483647", "-9|2147483647|70000|-2147483648"}) {
            SCOPED_TRACE(qPrintable(name + "=" + value));
            QString damaged = xml;
            // Replaces the attribute wherever it occurs in the file. The leading space keeps a
            // name from matching as the tail of a longer one.
            damaged.replace(QRegularExpression(" " + name + R"(="[^"]*")"), QString(" %1=\"%2\"").arg(name, value));
            // The result does not matter here. Whether the file was opened or refused, the project
            // that remains must be able to play.
            OpenXml(damaged.toUtf8());
            project.choices.SetCurrentTransition(content.transitions.At(1));
            project.playback.PlayScene(1);
            Advance(25);
        }
    }
    // Guards the test itself: if the pattern stopped matching, the loop would end early and prove
    // nothing.
    EXPECT_GT(tried.size(), 90);
}

TEST_F(ProjectFile, ChannelsBeyondTheUniverseAreCutOff) {
    ASSERT_TRUE(OpenXml(R"(<VNFile><VNParams VNProjectMode="1"/><VNMatrixs>
        <VNMatrix VNMatrixPatch="1" VNMatrixSizeX="2" VNMatrixSizeY="1"><VNFixtures><VNFixture VNAddress="510"/>
          <VNFixture VNUniverse="254" VNAddress="511" VNPosX="1"/><VNFixture VNUniverse="255"/>
          <VNFixture VNUniverse="3" VNPosX="2"/></VNFixtures></VNMatrix></VNMatrixs></VNFile>)")
                    .ok);
    const int white = AddScene("", Qt::white);
    // 600 levels are 88 more than a universe has channels.
    Scene(white).staticLevels = {QByteArray(600, 9)};
    project.playback.PlayScene(white);
    Advance(25);
    // The pixel starts at 510, so red and green fit on 510 and 511, and blue would fall on the
    // next universe. It is cut off, which leaves yellow.
    EXPECT_EQ(Sent(510), 0xffff00u);
    // Three channels are lit in all: two of the first fixture and one of the fixture at 511 in
    // universe 254. The other two fixtures, in universe 255 and outside the two columns, add
    // nothing.
    EXPECT_EQ(std::count(project.universes.output.begin(), project.universes.output.end(), 0), kAllChannels - 3);
}

TEST_F(ProjectFile, TheShowPlaysOnWhileItIsSavedAndPreviewsStayInTheirFolder) {
    FillAll();
    project.choices.SetCurrentTransition(content.transitions.At(1));
    project.playback.StopScene(2);
    int ticks = 0;
    // The callback counts in a local variable by reference, so Wait has to come before the test
    // can return.
    project.files.Save("Night.ol4", [&] { project.Tick(1), ticks++; }, {});
    ASSERT_TRUE(project.files.Wait().ok);
    EXPECT_GT(ticks, 5);
    // "Picker" was stopped just before the save and still stands in parentheses. After the file is
    // opened again, further down, it is gone.
    EXPECT_EQ(Playing(), "Sun/../set | (Picker) Sun/../set");

    project.choices.UpdatePlayingPreview(Scene(1));
    SavedXml("Night.ol4");
    // Each slash becomes an underscore, so the name stays within the folder. The 2 is scene index
    // 1 counted from one.
    EXPECT_EQ(QDir("Projects/Previews").entryList(QDir::Files), QStringList{"Night_Sun_.._set_2.png"});
    ASSERT_TRUE(project.files.Open("Night.ol4").ok);
    EXPECT_EQ(Scene(1).preview.image.size(), QSize(4, 2));
    EXPECT_EQ(Playing(), "Sun/../set | Sun/../set");
}

TEST_F(ProjectFile, ImportsTakeWhatFitsThisProject) {
    FillAll();
    SavedXml();
    project.Reset(true, false);
    AddScene("Own", Qt::red);

    const ImportReport report = project.files.ImportScenes("Show.ol4");
    // The black-out of the other project is not offered, so index 0 in this report is its scene 1.
    EXPECT_EQ(report.scenes, (QStringList{"Sun/../set", "Picker"}));
    // Takes the first reported scene and the second transition, the one with 750 ms. With the
    // black-out and "Own" already here, that makes three scenes.
    project.files.FinishImportScenes({0}, {1});
    ASSERT_EQ(std::tuple(content.scenes.Count(), content.transitions.Count()), std::tuple(3, 1));
    // The intensity comes along. The place of the button and the static levels belong to the other
    // project and are left behind.
    EXPECT_TRUE(Scene(2).intensity == 73 && Scene(2).look.column == -1 && Scene(2).staticLevels.empty());
    EXPECT_EQ(content.transitions.At(0)->duration, 750);

    const TimeLineReport lines = project.files.ImportTimeLines("Show.ol4", false);
    ASSERT_TRUE(lines.ok);
    // Index 0 is this project's own line, and the two of the other file follow it.
    const CTimeLineData &line = content.timeLines.timeLines.at(2);
    EXPECT_TRUE(!content.timeLines.playing && !line.lock);
    EXPECT_EQ(line.tracks[0].blocks[0].scene, &Scene(2)) << "by its name, though it has another number here";
    // The areas of the other project mean nothing for these matrices, so the block applies to all
    // of them.
    EXPECT_TRUE(line.tracks[0].blocks[0].selection.IsSame(project.choices.WholeSelection()));
    EXPECT_EQ(line.tracks[1].blocks[0].transition, content.transitions.At(0));
    EXPECT_FALSE(project.files.ImportTimeLines("None.ol4", true).ok);
    EXPECT_EQ(content.timeLines.timeLines.size(), 3u);
}

TEST_F(ProjectFile, AfterAStartTheButtonsOfWhatPlaysInAShapeAreLit) {
    constexpr int kCircle = 1;
    AddMatrix({4, 4}, 0);
    project.choices.SetSelectionShape(kCircle);
    project.playback.PlayScene(AddScene("Red", Qt::red));
    Scene(AddScene("Steps", Qt::black)).layers[0] = std::make_unique<CStepEffect>();
    project.playback.PlayScene(1);
    ASSERT_TRUE(project.files.SaveNow("Night.ol4").ok);
    // Cleared after saving, so that the circle found below can come from nowhere but the file.
    project.choices.SetSelectionShape(CMatrixSelection::kNoShape);
    ASSERT_TRUE(project.files.Open("Night.ol4").ok);
    EXPECT_EQ(project.choices.GetSelectionShape(), kCircle);
    EXPECT_TRUE(project.playback.IsScenePlaying(Scene(0)));
}

TEST_F(ProjectFile, ASceneThatAHandTookBackStaysAwayAfterAStart) {
    AddMatrix({4, 4}, 0);
    project.playback.PlayScene(AddScene("Red", Qt::red));
    project.choices.SetCurrentTransition(&AddTransition(2520));
    project.playback.PlayScene(AddScene("Blue", Qt::blue));
    // About a fifth of the 2520 ms has passed, so both scenes are on when the hand takes over.
    Advance(500);
    project.choices.playingTransition->Pause();
    // Moves back to the very start in two steps, which leaves blue at nothing without the
    // transition having ended by itself.
    for (const int percent : {1, 0}) {
        project.choices.playingTransition->SetProgress(percent);
    }
    ASSERT_TRUE(project.files.SaveNow("Night.ol4").ok && project.files.Open("Night.ol4").ok);
    Advance(25);
    // The mask drops the alpha bits, which QColor sets and the shown level does not carry.
    EXPECT_EQ(Shown(0, 0), QColor(Qt::red).rgb() & RGB_MASK);
}

TEST_F(ProjectFile, ASceneThatStillWaitsForItsPictureIsSaved) {
    AddMatrix({4, 4}, 0);
    QImage picture(4, 4, QImage::Format_RGB32);
    picture.fill(Qt::green);
    ASSERT_TRUE(picture.save("green.png"));
    auto effect = std::make_unique<CPictureEffect>();
    effect->file = QDir().absoluteFilePath("green.png");
    Scene(AddScene("Green", Qt::red)).layers[0] = std::move(effect);
    project.playback.PlayScene(0);
    project.choices.SetCurrentTransition(&AddTransition(1000));
    // No time advances between playing and saving, so the picture has had no tick in which to
    // appear.
    ASSERT_TRUE(project.files.SaveNow("Night.ol4").ok && project.files.Open("Night.ol4").ok);
    EXPECT_TRUE(project.playback.IsScenePlaying(Scene(0)));
}

TEST_F(ProjectFile, CustomShapesKeepTheirNumbers) {
    // Each is told by its width. The first pixel is background, the others differ from it in green.
    for (int width = 2; width < 14; ++width) {
        QImage picture(width, 1, QImage::Format_RGB32);
        picture.fill(0xffffc8ff);
        // Green is 255 here and 200 in the other pixels. The difference of 55 is well above the
        // tolerance of 10 passed below.
        picture.setPixel(0, 0, 0xffe5ffff);
        ASSERT_TRUE(picture.save("picture.png") && project.editing.AddCustomShape("picture.png", Qt::white, 10));
    }
    EXPECT_EQ(project.choices.GetSelectionShape(), 31);
    // The background becomes fully transparent and the rest opaque white, whatever colors the
    // picture had.
    EXPECT_EQ(std::tuple(project.shapes.At(20).pixel(0, 0), project.shapes.At(20).pixel(1, 0)), std::tuple(0u, ~0u));
    ASSERT_TRUE(project.shapes.SaveCustomShapes());

    // Other projects name them by these numbers.
    ASSERT_TRUE(project.editing.RemoveCustomShape(22));
    EXPECT_EQ(project.choices.GetSelectionShape(), 31);
    ASSERT_TRUE(project.editing.RemoveCustomShape(31));
    // The removed shape was the chosen one, so the choice falls back to 0.
    EXPECT_EQ(project.choices.GetSelectionShape(), 0);
    ASSERT_TRUE(project.shapes.SaveCustomShapes());
    CShapes read;
    read.LoadCustomShapes();
    // Twenty built-in places and twelve custom ones: even the empty last place is counted after
    // loading.
    ASSERT_EQ(read.Count(), 32);
    for (int index = 20; index < 32; ++index) {
        // Both removed numbers read as width 0 and the others keep theirs, for example 5 for
        // number 23.
        EXPECT_EQ(read.At(index).width(), index == 22 || index == 31 ? 0 : index - 18);
    }

    // A folder stands in the way of the first file: the others stay.
    const QString first = "Projects/Shapes/CustomShape#1.png";
    // Shape 20 has the file with #1, so shape 30 has the one with #11. It is removed in memory,
    // but as the save fails, its file must still be there.
    ASSERT_TRUE(QFile::remove(first) && QDir().mkdir(first) && read.Remove(30));
    EXPECT_FALSE(read.SaveCustomShapes());
    EXPECT_TRUE(QFile::exists("Projects/Shapes/CustomShape#11.png"));
}
