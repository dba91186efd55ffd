/*
 * Builds the frame that the editors fill with panels, and keeps track of which show an edit
 * belongs to. Begin takes a snapshot of the serial, the buttons and the held values: the values
 * tell whether anything changed, and the rest finds the buttons again later. Keep stores the edit,
 * has the scene board apply the looks and announces the end.
 */
#include "sorvane/pages/editors/editor_tab.h"

#include <QStackedWidget>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/tool_bar.h"
#include "sorvane/pages/editors/look_panel.h"

namespace sorvane {

CEditorTab::CEditorTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      customSwitch(new CSwitchIconCtrl(ControlSize(), tr("Custom look"), this)),
      panelChoice(new CChoice(this)),
      lookPanel(new CLookPanel(remote.store.pictureFolder, this)),
      bar(new CToolBar(kZones, &remote.session, this)),
      head(Row({customSwitch}, Margin() / 2)),
      panels(new QStackedWidget(this)) {
    setLayout(Column({bar, {Padded(Column({head, {panels, 1}}, Margin())), 1}}));
    head->setAlignment(customSwitch, Qt::AlignLeft);
    connect(panelChoice, &CChoice::chosen, panels, &QStackedWidget::setCurrentIndex);
    connect(lookPanel, &CLookPanel::edited, this, [this] { customSwitch->SetState(true); });
    connect(&remote.scenes, &CSceneBoard::tilesChanged, this, &CEditorTab::FollowShow);
    connect(bar->AddButton(kZones - 1, Icon::Check, tr("OK")), &CButton::pressed, this, &CEditorTab::Keep);
}

void CEditorTab::Keep() {
    // When the edited show isn't the one played, Store is handed to Revisit along with the
    // snapshot that identifies the show.
    IsThere() ? Store() : remote.store.Revisit(serial, buttons, [this] { Store(); });
    remote.scenes.ApplyCustom();
    emit finished();
}

/// Step by step, since a renamed button is only known by all others: several may get new names during an edit.
void CEditorTab::FollowShow() {
    if (!isVisible() || serial != remote.store.PlayedSerial()) {
        return;
    }
    const QHash<ButtonKey, ButtonCustom> present = PresentButtons();
    const auto isInPlace = [&present](const ButtonCustom &one) {
        return present.contains(one.key) && present[one.key].key == one.key;
    };
    // A button with a new key keeps the old snapshot in use, because the editor looks up its
    // buttons by the keys they had when it was loaded.
    if (std::all_of(buttons.begin(), buttons.end(), isInPlace)) {
        buttons = remote.store.Buttons();
    }
}

void CEditorTab::Begin(const QString &title) {
    bar->SetTitle(title);
    serial = remote.store.PlayedSerial();
    buttons = remote.store.Buttons();
    // Needs loaded controls: whatever is set after this counts as a change by the user.
    loaded = Held();
}

CButton *CEditorTab::AddPanel(Icon icon, const QString &name, QWidget *panel) {
    CButton *button = panelChoice->Add(icon, name);
    // The choice and the stack grow together, so a button's index is that of its panel.
    head->addWidget(button, 1);
    panels->addWidget(panel);
    return button;
}

}  // namespace sorvane
