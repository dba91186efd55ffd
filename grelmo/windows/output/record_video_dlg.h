#pragma once

#include <QDialog>

class CIconButton;
class CMatrixView;
class QButtonGroup;
class QComboBox;
class QLineEdit;

/// Records the matrix view into a video file. Closing it ends the recording, and deletes it.
class CRecordVideoDlg : public QDialog {
public:
    CRecordVideoDlg(CMatrixView &view, QWidget *parent);
    void done(int result) override;

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    void Record();
    /// And says what has gone wrong.
    void ShowState();

    CMatrixView &view;
    CIconButton *recordButton;
    QLineEdit *fileName;
    QComboBox *rate;
    QButtonGroup *sizes;
};
