#pragma once

#include <QDialog>
#include <vector>

#include "common/widgets/dialog_copy.h"
#include "common/widgets/form.h"

class CCustomButtonBox;
class COptionPage;
class QListWidget;
class QStackedWidget;

/// The options dialog without its pages: a column of icons, one page at a time, and Apply, Ok and Cancel. A page is
/// built when it is first shown, as some of them have to ask the machine what it has. Ok applies all that were shown.
class COptionsFrame : public QDialog {
    Q_OBJECT

public:
    explicit COptionsFrame(QWidget *parent = nullptr);

    void AddPage(const QIcon &icon, const Form::CCaption &title, std::function<COptionPage *()> build);
    void ShowPage(int row);
    COptionPage *BuiltPage(int row) const;  ///< null for one that was never shown

    void Apply();  ///< the page that is shown
    void ApplyAll();

    void accept() override;
    void done(int result) override;

signals:
    void applied();  ///< also when it closes: some choices are stored at once

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    struct Entry {
        std::function<COptionPage *()> build;
        COptionPage *page = nullptr;
        QWidget *view = nullptr;   // scrolls the page on a small screen
        QVariantList stored = {};  // what its waiting fields showed when they were last the settings
    };

    void Build(Entry &entry);
    static void Store(Entry &entry);
    bool IsChanged() const;
    void Lock(bool locked);

    QListWidget *icons;
    QStackedWidget *stack;
    CCustomButtonBox *buttons;
    std::vector<Entry> entries;
    bool isLocked = false;
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
