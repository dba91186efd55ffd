#pragma once

#include "sorvane/pages/controls/button.h"

namespace sorvane {

/// Buttons of which one is chosen and shown in green: the views of a page, the universes.
class CChoice : public QObject {
    Q_OBJECT

public:
    explicit CChoice(QWidget *page) : QObject(page), page(page) {}

    /// The first one is chosen at the start.
    void Add(CButton *button, Icon plain, Icon green);
    /// Makes a button that shares the width of its row with the others.
    CButton *Add(Icon plain, Icon green, const QString &name);
    CButton *Add(Icon plain, const QString &name) { return Add(plain, Green(plain), name); }

    int Current() const { return current; }
    /// Without a signal. A number that no button has leaves none chosen.
    void Show(int index);
    /// As if its button were pressed.
    void Choose(int index);

signals:
    void chosen(int index);

private:
    struct Entry {
        CButton *button;
        Icon plain, green;
    };

    QWidget *page;
    std::vector<Entry> entries;
    int current = 0;
};

}  // namespace sorvane
