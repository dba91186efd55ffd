#include "grelmo/windows/output/video_outputs.h"

#include <QMenu>

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/output/record_video_dlg.h"
#include "grelmo/windows/output/video_output.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"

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
    menu.clear();
    for (int number = content.dmxOutput ? all : 0; number <= all; number++) {
        const QString text = number == all ? Translate(Text::DisplayAll)
                                           : Translate(Text::Output) + QStringLiteral(" #%1").arg(number + 1);
        QAction *entry = menu.addAction(text, this, [this, number] { SwitchOutput(number); });
        entry->setCheckable(true);
        entry->setChecked(outputs.count(number) > 0);
        entry->setEnabled(!content.layout.is3D);
    }
}

void CVideoOutputs::SwitchOutput(int number) {
    if (outputs.count(number) > 0) {
        Close(number);
    } else if (!GetProject()->Layout().is3D) {
        CVideoOutput &output = *(outputs[number] = std::make_unique<CVideoOutput>(number));
        connect(
            &output, &CVideoOutput::closed, this, [this, number] { Close(number); }, Qt::QueuedConnection);
        output.ShowOutput();
        dock.SetVideoOutputIcon(true);
    }
}

void CVideoOutputs::Close(int number) {
    if (const auto open = outputs.extract(number)) {
        open.mapped()->StoreGeometry();
    }
    dock.SetVideoOutputIcon(!outputs.empty());
}

void CVideoOutputs::CloseFrom(int first) {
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
}

void CVideoOutputs::StorePlaces() {
    CloseFrom(0);
    if (recordDialog) {
        recordDialog->reject();
    }
}

void CVideoOutputs::TimerTick(int) {
    for (const auto &[number, output] : outputs) {
        output->update();
    }
}
