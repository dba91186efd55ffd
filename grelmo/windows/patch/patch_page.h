#pragma once

#include <QWidget>
#include <functional>
#include <optional>

#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/widgets/skin_pictures.h"

class CChannelFields;
class CTestOutput;
class CTestPlayBar;
class QAction;
class QToolBar;

/// A page of the patch dialog: tools and the fields that find a fixture above, test play below, and between them one
/// way of patching a matrix.
class CPatchPage : public QWidget {
    Q_OBJECT

public:
    const PixelProfile &Profile() const { return profile; }
    /// False when the page has told the user why it keeps its own.
    bool SetProfile(const PixelProfile &newProfile);
    /// Absolute.
    int Start() const { return start; }
    void SetStart(int channel);
    virtual CellCount Size() const = 0;
    virtual void SetSize(CellCount size) = 0;

    /// Stops test play, and drops what was picked.
    virtual void EndTests();
    virtual void ShowHighlights() = 0;

    virtual bool IsEmpty() const { return false; }
    /// What is patched by now, finished or not.
    virtual CMatrixLayout Draft() const = 0;
    /// Nothing when the user has to go on patching; he was told why. A volume, where the project is one.
    virtual std::optional<CMatrixLayout> MakeResult(bool isVolumeProject) = 0;

signals:
    // By the page itself.
    void sizeChanged();
    void profileChanged();
    void startChanged();

protected:
    CPatchPage(PixelProfile profile, int start, CTestOutput &output);

    /// `left` and `right` may be null.
    void Arrange(QWidget *left, QWidget *middle, QWidget *right);
    QAction *AddTool(QToolBar *bar, SkinPicture icon, const QString &text, const std::function<void()> &run);
    static void ShowIcon(QAction *tool, SkinPicture icon);
    static QPoint PlaceBelow(const QAction *tool);
    /// The tool of the background picture: asks for a file, or with a picture first whether to change or remove it.
    /// `set` gets an empty path for none.
    void OfferBackground(const QAction *tool, bool hasPicture, const std::function<void(const QString &)> &set);

    // The page has taken it by itself.
    void ShowProfile(const PixelProfile &newProfile);
    void ShowStart(int channel);
    virtual bool TakeProfile(const PixelProfile &newProfile) = 0;
    virtual void TakeStart() = 0;
    /// The user has typed an address.
    virtual void Find(int channel) = 0;
    virtual int CountTestSteps() = 0;
    virtual void ShowTestStep(int step) = 0;
    virtual void ShowTesting(bool on) = 0;

    CTestOutput &output;
    QToolBar *const tools;
    CChannelFields *const finder;
    CTestPlayBar *const testBar;

private:
    PixelProfile profile;
    int start;
};
