#pragma once

#include <QWidget>
#include <vector>

class CIconButton;
class OLButtonsWnd;
class QStackedWidget;
class QTabWidget;

/// The stills of the shaders: a tab for each category, with one page or several, and a filter for those that hear.
class CShaderPages : public QWidget {
    Q_OBJECT

public:
    /// It opens at that shader, if a page has it.
    explicit CShaderPages(int shader, QWidget *parent = nullptr);

signals:
    void shaderChosen(int shader);

private:
    struct Page {
        QStackedWidget *category;
        OLButtonsWnd *buttons;
        std::vector<int> shaders;
    };

    void FillPages(bool soundOnly);
    void Choose(const Page &page, int button);
    void Show(int shader);
    QStackedWidget &Category() const;
    void TurnPage(int by);
    void UpdatePageButtons();

    QTabWidget *tabs;
    std::vector<Page> pages;  // in the order of the table
    CIconButton *left, *right;
};
