/*
 * Sets up a floating window with a level grid, a box for its row count and a universe selector. A
 * change in the box goes to the caller's setting and to the grid at once. Showing and hiding pass
 * through one override, which remembers the window's place and tells listeners.
 */
#include "common/windows/levels/levels_dlg.h"

#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/numbers/universe_selector.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/program/window_places.h"
#include "common/widgets/theme.h"
#include "common/windows/levels/dmx_levels_wnd.h"

CLevelsDlg::CLevelsDlg(int &rows, int usableUniverses, int totalUniverses, QWidget *mainWindow)
    : QDialog(mainWindow, Qt::Tool),
      rowsLabel(new QLabel(this)),
      rowsBox(new CNumberBox(this)),
      grid(new CDMXLevelsWnd(this)),
      universes(new CSelUniverseCtrl(true, usableUniverses, totalUniverses, this)) {
    rowsBox->setRange(1, CDMXLevelsWnd::kMostRows);
    rowsBox->setValue(rows);
    rowsBox->setFocusPolicy(Qt::ClickFocus);  // or it would have the keys from the start
    // The grid takes the box's value, not the setting, since the box has already forced it into
    // the allowed range.
    grid->SetRows(rowsBox->value());
    setFocusPolicy(Qt::StrongFocus);
    PassKeysToParent(*this);
    // The setting is captured by reference, so it has to live as long as this dialog.
    connect(rowsBox, QOverload<int>::of(&QSpinBox::valueChanged), this, [this, &rows](int count) {
        rows = count;
        grid->SetRows(count);
    });
    connect(universes, &CSelUniverseCtrl::buttonPressed, this, &CLevelsDlg::optionsWanted);
    connect(&Theme(), &CTheme::changed, this, &CLevelsDlg::Retranslate);
    Retranslate();
}

int CLevelsDlg::Universe() const {
    return universes->Current();
}

void CLevelsDlg::Retranslate() {
    setWindowTitle(Translate(Text::DmxLevels));
    rowsLabel->setText(Translate(Text::Rows) + QStringLiteral(" :  "));
}

void CLevelsDlg::setVisible(bool visible) {
    // The place must be read while the window is still visible, and restored before it is shown.
    // QWidget's show() and hide() come through here too, so they need no handling of their own.
    if (isVisible()) {
        place = CWindowPlaces::PlaceOf(*this);
    } else {
        CWindowPlaces::Restore(*this, place);
    }
    QDialog::setVisible(visible);
    emit shownChanged(visible);
}
