/*
 * Reads project files into a ProjectContent of its own and puts that into the project once reading
 * can't fail any more, so a bad file costs nothing. Saving goes the other way: BuildDocument turns
 * the content into XML, CFileSaver has it written, and when that succeeds the project takes its
 * name and the previews follow. Imported scenes and transitions wait in two lists between
 * ImportScenes and FinishImportScenes, while time lines go straight into the project. Wait must
 * come before work on a file that a save may still be writing.
 */
#include "grelmo/project/file/project_files.h"

#include <QtCore/QDir>
#include <QtCore/QFileInfo>

#include "grelmo/project/access.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

namespace {

// Cuts the folder and the last suffix only: "shows/club.v2.xml" gives "club.v2".
QString NameOf(const QString &path) {
    return QFileInfo(path).completeBaseName();
}

FileReport Load(CProjectXml &file, const QString &path) {
    FileReport report;
    report.ok = file.Load(path, &report.error);
    return report;
}

/// Shows, profiles and trigger files have the same root; opened as a project they would leave an empty one.
bool IsProject(CProjectXml &file) {
    // Within with an empty reader is a test for the element, and leaves the cursor at the root for
    // the sections. One of the two elements is enough.
    return file.Within("VNViewOptions", [] {}) || file.Within("VNMatrixs", [] {});
}

template <class Item>
void MoveChosen(OwnedList<Item> &from, const QVector<int> &chosen, OwnedList<Item> &to) {
    // The head is taken each time, so `index` counts places in the list as it was reported, though
    // the list shrinks. Of three items, {0, 2} moves the first and the third; the second is
    // destroyed at the end of its round. Items keep the order of `from`, whatever the order of
    // `chosen`, and `from` ends empty.
    for (int index = 0; !from.IsEmpty(); ++index) {
        std::unique_ptr<Item> item = from.Take(0);
        if (chosen.contains(index)) {
            to.Append(std::move(item));
        }
    }
}

}  // namespace

CProjectFiles::CProjectFiles(CProject &project)
    : project(project), saver([this](const std::function<void()> &breathe) { return BuildDocument(breathe); }) {
    // With one thread the batches of previews are written one after the other, so two saves never
    // write the same picture at once and the later one wins.
    previewWriter.setMaxThreadCount(1);
}

FileReport CProjectFiles::Open(const QString &path, const std::function<void()> &letGo) {
    Wait();  // it may be this very file
    ProjectContent content;
    // What the file doesn't mention stays as the user has it now. The position is the exception:
    // it counts only when this file brings one.
    content.view = project.content.view;
    content.view.hasPosition = false;
    content.layout.cells = project.Layout().cells;

    // The file keeps a pointer to this layout. ReadMatrices fills it, and the readers after it
    // find the new matrices there, so a section that needs them can't move up.
    CProjectXml file(content.layout);
    if (FileReport loaded = Load(file, path); !loaded.ok) {
        return loaded;
    }
    if (!IsProject(file)) {
        return {false, QStringLiteral("Bad file format.")};
    }
    ReadParams(file, content);
    ReadViewOptions(file, content);
    if (!ReadMatrices(file, content)) {
        return {false, QStringLiteral("The matrices have too many pixels.")};
    }
    ReadScenes(file, content.scenes, Reading::Open);
    ReadSelections(file, content);
    ReadTransitions(file, content.transitions, Reading::Open);
    ReadTriggerButtons(file, content);
    // Kept aside for now: slots belong to the playback of the project, which still holds the old
    // scenes.
    const std::vector<StoredSlot> playing = ReadPlaySelections(file);
    ReadTimeShow(file, content, Reading::Open);
    ReadDevices(file, content);
    for (int i = 0; i < content.scenes.Count(); ++i) {
        // The name comes from the path because project.name is still that of the old project.
        content.scenes.At(i)->LoadPreview(i, NameOf(path));
    }

    if (letGo) {
        letGo();
    }
    project.Clear();
    project.name = NameOf(path);
    project.content = std::move(content);
    // The slots come after this, when the new scenes and matrices are in place.
    project.UpdateMatrices();
    for (const StoredSlot &slot : playing) {
        project.playback.RestoreSlot(slot.selection, slot.scenes);
        // The buttons are lit for what plays in the shape that is chosen.
        if (slot.selection.shape >= 0 && slot.selection.shape < project.shapes.Count() &&
            slot.selection.HasSameParts(project.choices.WholeSelection())) {
            // A slot on a part of the matrices plays too, but doesn't touch the choice. The shape
            // is checked against the list first, since it comes from the file.
            project.choices.SetSelectionShape(slot.selection.shape);
        }
    }
    return {true, file.MissingMediaNotice()};
}

// Runs inside saver.Save, on behalf of Save and SaveCopy alike. The sections are added one by one
// to the root that NewDocument makes, and the returned document shares ownership of the file,
// which so outlives this call.
CFileSaver::Document CProjectFiles::BuildDocument(const std::function<void()> &breathe) {
    GetMapper().StoreViews();
    const ProjectContent &content = project.content;
    auto file = std::make_shared<CProjectXml>(content.layout);
    file->breathe = breathe;
    file->NewDocument();
    WriteParams(*file, content);
    WriteViewOptions(*file, content);
    WriteMatrices(*file, content);
    WriteScenes(*file, content);
    WriteSelections(*file, content);
    WriteTransitions(*file, content);
    WriteTriggerButtons(*file, content);
    WritePlaySelections(*file, content, project.playSlots);
    WriteTimeShow(*file, content);
    WriteDevices(*file, content);
    // The document lives on while it is written. The caller's function must not stay in it, as
    // what it refers to may be gone by then.
    file->breathe = nullptr;
    return {file};
}

void CProjectFiles::Save(const QString &path, const std::function<void()> &breathe, const CFileSaver::Done &done,
                         bool isSure) {
    // Path and `done` are captured by value, because Save returns before the file is written. The
    // name changes before the previews are saved and before `done` is told; after a failure the
    // old name stays, and `done` still hears of it.
    const auto finish = [this, path, done](const FileReport &report) {
        if (report.ok) {
            project.name = NameOf(path);
            SavePreviews(project.name);
        }
        if (done) {
            done(report);
        }
    };
    saver.Save(path, breathe, finish, {}, isSure);
}

void CProjectFiles::SavePreviews(const QString &projectName) {
    std::vector<std::pair<QString, QImage>> previews;
    // Pictures and paths are gathered here, so the worker never touches a scene that may be edited
    // or deleted meanwhile. Copying a QImage shares its pixels and costs little. Scenes without a
    // picture are left out, but the others keep their own index in the path.
    for (int i = 0; i < project.content.scenes.Count(); ++i) {
        const CMatrixScene &scene = *project.content.scenes.At(i);
        if (!scene.PreviewToSave().isNull()) {
            previews.emplace_back(scene.PreviewPath(i, projectName), scene.PreviewToSave());
        }
    }
    // The current folder is fixed now, as it may be another one when the worker gets to it.
    previewWriter.start([previews, folder = QDir::current()] {
        folder.mkpath(CMatrixScene::kPreviewFolder);
        for (const auto &[file, image] : previews) {
            image.save(folder.filePath(file));
        }
    });
}

FileReport CProjectFiles::Wait() {
    // The saver comes first: the end of a save is what queues the previews.
    const FileReport report = saver.Wait();
    previewWriter.waitForDone();
    return report;
}

FileReport CProjectFiles::SaveNow(const QString &path) {
    // No `done` is needed, since the report comes back from Wait.
    Save(path, {}, {});
    return Wait();
}

ImportReport CProjectFiles::ImportScenes(const QString &path) {
    // Drops what an earlier import left unanswered. Otherwise the new items would come after the
    // old ones, and their indexes in the report would be wrong.
    FinishImportScenes({}, {});
    CProjectXml file(project.Layout());
    ImportReport report{Load(file, path), {}, {}};
    if (!report.ok) {
        return report;
    }
    ReadScenes(file, importedScenes, Reading::Import);
    ReadTransitions(file, importedTransitions, Reading::Import);
    // Black-out scenes go before the names are listed, so that an index in the report is also one
    // in importedScenes. Going backwards, Take doesn't shift those still to be checked.
    for (int i = importedScenes.Count() - 1; i >= 0; i--) {
        if (importedScenes.At(i)->blackOut) {
            importedScenes.Take(i);
        }
    }
    for (const auto &scene : importedScenes) {
        scene->SetPreviewFromFirstLayer();
        report.scenes << scene->name;
    }
    for (const auto &transition : importedTransitions) {
        report.transitions << transition->name;
    }
    report.error = file.MissingMediaNotice();
    return report;
}

void CProjectFiles::FinishImportScenes(const QVector<int> &scenes, const QVector<int> &transitions) {
    // The chosen ones now belong to the project. Both lists end empty, so a second call adds
    // nothing.
    MoveChosen(importedScenes, scenes, project.content.scenes);
    MoveChosen(importedTransitions, transitions, project.content.transitions);
}

TimeLineReport CProjectFiles::ImportTimeLines(const QString &path, bool replace) {
    CProjectXml file(project.Layout());
    TimeLineReport report{Load(file, path), {}};
    if (!report.ok) {
        return report;
    }
    CTimeLineSet &timeLines = project.content.timeLines;
    // Only after the file has loaded, so a failed import keeps the time lines. Reading appends,
    // hence the old ones must go first.
    if (replace) {
        timeLines = {};
    }
    ReadTimeShow(file, project.content, Reading::Import, &report.missing);
    // Reached when the file brought no time line and none was there, or the old ones were just
    // replaced.
    if (timeLines.timeLines.empty()) {
        timeLines.Reset();
    }
    report.error = file.MissingMediaNotice();
    return report;
}
