#pragma once

#include <QTabWidget>

class QListWidget;

/// A tab for each fixture type, with the symbols that such a fixture can have.
class CSymbolTabs : public QTabWidget {
    Q_OBJECT

public:
    explicit CSymbolTabs(QWidget *parent);

    void ShowSymbol(int fixtureType, int symbol);

signals:
    void chosen(int fixtureType, int symbol);  // by the user

private:
    QListWidget &List(int fixtureType) const;
    void ShowLook();
};

/// A list of icons that stay in their places, and of which only the mouse chooses one.
QListWidget *NewIconList(int entries, int iconSize, QWidget *parent);
