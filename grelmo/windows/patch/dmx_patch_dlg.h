#pragma once

#include <QDialog>
#include <QHash>

#include "common/widgets/working_copy.h"
#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/project/layout/matrix_layout.h"

class CChannelFields;
class CPatchPage;
class CProfileChooser;
class CSpinButtonCtrl;
class CUniversesClrCtrl;
class QLineEdit;
class QPushButton;
class QTabWidget;

/// Makes a matrix, or patches one anew: its name, profile, start and size, and a page for each way of patching. It
/// changes nothing in the project but the levels, as long as it lives; the show has to rest meanwhile.
class CDmxPatchDlg : public QDialog {
public:
    /// `layout` is the project's, or an empty one for the first matrix of a new project, which alone may become a
    /// volume. Without `matrix` a further one is made, behind all others.
    CDmxPatchDlg(const CMatrixLayout &layout, const CMatrix *matrix, CUniverseStore &universes, QWidget *parent);
    ~CDmxPatchDlg() override;

    /// Takes the tab in front. An empty patch is rejected; one that can't be used keeps the dialog open.
    void accept() override;
    /// Once, after it was accepted.
    CMatrixLayout TakeResult() { return std::move(result); }

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void AddNewPages(bool isNewProject);
    void AddPageOf(const CMatrixLayout &layout, const CMatrix &matrix);
    void AddPage(CPatchPage *added, const QString &title);
    QLayout *MakeHead();
    void OnTabChanged();
    void OnStartChanged(int channel);
    void ShowStart(int channel);
    void OnProfileChosen(const PixelProfile &chosen);
    void ShowSize();
    void ApplySize();
    bool IsEasy() const;
    bool IsChanged() const;
    /// A drawing is easily lost: its Cancel button asks, too.
    void Leave();
    bool Keep();
    /// Runs a change that comes from the head of the dialog: where there are several tabs, it alone makes no work of
    /// what one holds.
    void FollowHead(const std::function<void()> &change);
    /// The tabs on which something was patched by hand.
    QVector<int> TabsWithWork() const;
    /// Brings the tab to the front that holds work. False when there are several, and the user wants none of them yet.
    bool ShowWork();
    /// Of name, start and profile.
    QStringList Head() const;

    const bool isVolumeProject, hasDepth;
    const int firstFreeChannel;
    const qint64 otherPixels;
    const CMatrixLayout &rig;
    const CMatrix *const replaced;
    CTestOutput output;
    PixelProfile profile;
    CMatrixLayout result;

    QLineEdit *name;
    CChannelFields *start;
    CSpinButtonCtrl *columns, *rows, *stages;
    QPushButton *applySize;
    CProfileChooser *profiles;
    QTabWidget *tabs;
    CUniversesClrCtrl *universeColors;
    CPatchPage *page = nullptr;
    QHash<const CPatchPage *, QVector<QByteArray>> untouched;  // as files have them, with each head that was tried
    QStringList headBefore;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }};
};
