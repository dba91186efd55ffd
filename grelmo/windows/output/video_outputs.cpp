/*
 * Keeps the open video outputs in a map, each under the key of what it shows, and builds the menu
 * that switches them. An entry of the menu and the dock's callback both lead to SwitchOutput,
 * which opens a window or closes it. Closing by that switch, by the window's own signal or from an
 * index on goes through Close, so that the place is stored and the dock's icon stays right.
 */
#include "grelmo/windows/output/video_outputs.h"

#include <QMenu>

#include "common/widgets/program/floating_keys.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/output/record_video_dlg.h"
#include "grelmo/windows/output/video_output.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"

namespace {

/// What an output is listed under: that of all matrices stays the same when their number grows.
int KeyOf(int number) {
    // The largest int sorts behind every matrix, so CloseFrom closes the output of all matrices
    // too, whatever index it starts from.
    return GetProject()->Layout().matrices.IsValid(number) ? number : std::numeric_limits<int>::max();
}

}  // namespace

CVideoOutputs::CVideoOutputs(QMenu &menu, CDockMatrixViewWnd &dock) : QObject(&dock), menu(menu), dock(dock) {
    dock.switchVideoOutput = [this] { SwitchOutput(GetProject()->Layout().matrices.Count()); };
    connect(&menu, &QMenu::aboutToShow, this, &CVideoOutputs::BuildMenu);
    BuildMenu();
}

CVideoOutputs::~CVideoOutputs() = default;

void CVideoOutputs::BoxOpening() {
    for (const auto &[number, output] : outputs) {
        output->StepAside(menu.parentWidget()->window()->frameGeometry());
    }
}

void CVideoOutputs::BoxClosed() {
    for (const auto &[number, output] : outputs) {
        output->StepBack();
    }
}

void CVideoOutputs::BuildMenu() {
    const ProjectContent &content = GetProject()->content;
    const int all = content.layout.matrices.Count();
    // Noted before the loop, since addAction puts the new entries into the same menu.
    const QList<QAction *> old = menu.actions();
    // With DMX output the loop starts at its end, so the only entry is that of all matrices.
    for (int number = content.dmxOutput ? all : 0; number <= all; ++number) {
        QAction *entry = menu.addAction(CVideoOutput::Title(number), this, [this, number] { SwitchOutput(number); });
        entry->setCheckable(true);
        entry->setChecked(outputs.count(KeyOf(number)) > 0);
        entry->setEnabled(!content.layout.is3D);
    }
    // Not earlier: a menu that is empty for a moment leaves the menu bar, and the arrow keys stop there.
    qDeleteAll(old);
}

void CVideoOutputs::SwitchOutput(int number) {
    const int key = KeyOf(number);
    if (outputs.count(key) > 0) {
        Close(key);
    } else if (!GetProject()->Layout().is3D) {
        CVideoOutput &output = *(outputs[key] = std::make_unique<CVideoOutput>(number));
        // Queued, because Close destroys the window that sends the signal, which must first have
        // left its own handler.
        connect(
            &output, &CVideoOutput::closed, this, [this, key] { Close(key); }, Qt::QueuedConnection);
        ShareShortcuts(*menu.parentWidget()->window(), output);
        output.ShowOutput();
        dock.SetVideoOutputIcon(true);
    }
}

void CVideoOutputs::Close(int key) {
    // The window leaves the map but lives until the end of this block, long enough to store its
    // geometry. A key that is already gone does no harm.
    if (const auto open = outputs.extract(key)) {
        open.mapped()->StoreGeometry();
    }
    dock.SetVideoOutputIcon(!outputs.empty());
}

void CVideoOutputs::CloseFrom(int first) {
    // Close removes the entry, so the last one is looked up anew each time.
    while (!outputs.empty() && outputs.rbegin()->first >= first) {
        Close(outputs.rbegin()->first);
    }
}

void CVideoOutputs::SwitchRecordDialog() {
    if (recordDialog) {
        recordDialog->reject();
        return;
    }
    recordDialog = new CRecordVideoDlg(dock.MatrixView(), menu.parentWidget()->window());
    recordDialog->show();
    recordDialog->activateWindow();
}

void CVideoOutputs::StorePlaces() {
    for (const auto &[number, output] : outputs) {
        output->StoreGeometry();
    }
}

void CVideoOutputs::ProgramClosing() {
    if (recordDialog) {
        recordDialog->reject();
    }
}

void CVideoOutputs::TimerTick(int) {
    for (const auto &[number, output] : outputs) {
        output->Refresh();
    }
}
