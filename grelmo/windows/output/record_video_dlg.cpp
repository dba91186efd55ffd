/*
 * Steers the recorder that belongs to the matrix view and keeps no recording state of its own. The
 * record button starts or stops it with the chosen name, size and rate, and ShowState then reads
 * back what the recorder is doing. A timer repeats this, because a recording can end or fail
 * without a click. When the dialog is closed, done stops the recorder.
 */
#include "grelmo/windows/output/record_video_dlg.h"

#include <QButtonGroup>
#include <QComboBox>
#include <QDir>
#include <QGridLayout>
#include <QLineEdit>
#include <QRadioButton>

#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/views/matrix_view.h"

namespace {

constexpr QSize kSizes[] = {{400, 300}, {800, 600}, {}};  // none for the real one
constexpr int kWatchMs = 500;

}  // namespace

CRecordVideoDlg::CRecordVideoDlg(CMatrixView &view, QWidget *parent)
    : QDialog(parent, Qt::Tool),
      view(view),
      recordButton(new CIconButton(Icon32::Record, this)),
      fileName(new QLineEdit(QStringLiteral("Output.avi"), this)),
      rate(Form::List({"25", "20", "15", "10"})),
      sizes(new QButtonGroup(this)) {
    // The dialog deletes itself, so it has to be created with new.
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowTitle(Translate(Text::VideoRecording));
    auto *closeButton = new CIconButton(Icon60::Cancel, this);
    Form::Follow(this, [this, closeButton] {
        recordButton->setToolTip(Translate(Text::Record));
        closeButton->setToolTip(Translate(Text::Close));
    });
    auto *choices = new QWidget(this);
    auto *row = new QHBoxLayout(choices);
    row->setContentsMargins({});
    for (const QSize &size : kSizes) {
        QRadioButton *choice = size.isValid()
                                   ? Form::Radio(QStringLiteral("%1 x %2").arg(size.width()).arg(size.height()))
                                   : Form::Radio(Text::RealSize);
        // The count before adding is the index in kSizes: 800 x 600 gets id 1, and Record looks it
        // up with checkedId.
        sizes->addButton(choice, row->count());
        row->addWidget(choice);
    }
    sizes->button(0)->setChecked(true);

    auto *grid = new QGridLayout(this);
    grid->setSpacing(10);
    grid->setSizeConstraint(QLayout::SetFixedSize);
    grid->addWidget(recordButton, 0, 0, Qt::AlignRight);
    grid->addWidget(fileName, 0, 1);
    Form::AddRow(grid, "FPS", rate);
    Form::AddRow(grid, Text::Dimensions, choices);
    grid->addWidget(closeButton, grid->rowCount(), 1, Qt::AlignRight);

    connect(recordButton, &QPushButton::clicked, this, &CRecordVideoDlg::Record);
    connect(closeButton, &QPushButton::clicked, this, &QDialog::reject);
    startTimer(kWatchMs);
}

void CRecordVideoDlg::Record() {
    // A bare name lands in the program's folder; an absolute path is kept as typed.
    const QString path = QDir(QCoreApplication::applicationDirPath()).filePath(fileName->text());
    if (view.recorder.IsRecording()) {
        view.recorder.Stop();
    } else if (CGlThread::ForViews().IsUnavailable()) {
        ShowWarning(this, windowTitle(), CGlThread::UnavailableText());
    } else if (!QFileInfo(path).isFile() || AskToReplace(this, NameThings({}, {fileName->text()}))) {
        // Reached when there is no such file or the user lets it be replaced.
        view.recorder.Start(path, kSizes[sizes->checkedId()], view.size(), rate->currentText().toInt());
    }
    ShowState();
}

void CRecordVideoDlg::ShowState() {
    recordButton->SetSkinPixmap(view.recorder.IsRecording() ? Icon32::Stop : Icon32::Record);
    // TakeError has to give out an error just once, or the timer would repeat the message twice a
    // second.
    if (const QString error = view.recorder.TakeError(); !error.isEmpty()) {
        PostInformation(windowTitle(),
                        QStringLiteral("%1\n%2: %3").arg(Translate(Text::CannotSave), fileName->text(), error));
    }
}

void CRecordVideoDlg::timerEvent(QTimerEvent *) {
    ShowState();
}

void CRecordVideoDlg::done(int result) {
    // Comes before QDialog::done, which closes the dialog and leads to its deletion. view has to
    // be alive still.
    view.recorder.Stop();
    QDialog::done(result);
}
