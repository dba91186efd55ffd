#pragma once

#include <QDialog>

class QLabel;
class QPushButton;

/// Explains a feature in pages, each a text above a picture. A subclass shows the pages and calls ShowPage at the end
/// of its constructor.
class CHelpDlg : public QDialog {
    Q_OBJECT

public:
    CHelpDlg(int width, int height, int textHeight, int pageCount, QWidget *parent = nullptr);

    QSize sizeHint() const override { return maximumSize(); }

protected:
    /// The current page: sets the labels, and shows or hides the buttons.
    virtual void ShowPage() {}
    int Page() const { return page; }

    QLabel *textLabel;
    QLabel *pictureLabel;
    QPushButton *previousButton;
    QPushButton *nextButton;

private:
    void GoTo(int newPage);

    int page = 0;
    int pageCount;
};

/// How to scroll on a trackpad.
class CScrollHelpDlg : public CHelpDlg {
    Q_OBJECT

public:
    explicit CScrollHelpDlg(QWidget *parent = nullptr);
};
