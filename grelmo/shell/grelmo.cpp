/*
 * Sets up the main window and passes calls between the project, the windows and the services. News
 * from the project goes to the registered windows through ForEach, while keys and messages from
 * another start go to the trigger inputs or the file opener. Construction loads the settings
 * before it uses them, and destruction stops the outputs before the windows go.
 */
#include "grelmo/shell/grelmo.h"

#include <QCloseEvent>
#include <QDockWidget>
#include <QFileInfo>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/single_instance.h"
#include "common/widgets/theme.h"
#include "common/windows/shell/splash.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/shell/close_road.h"
#include "grelmo/widgets/skin_manager.h"

Grelmo::Grelmo(const QString &fileToOpen)
    : devices(DeviceManagerOptions::ForMapper(), TestDeviceKeys(), SystemUsbBus(), nullptr),
      startRoad(*this, fileToOpen) {
    LoadTranslations(QStringLiteral(":/Grelmo/Resources/"));
    ApplyMapperLook(this);
    options.Load();
    project.shapes.LoadCustomShapes();
    connect(&Theme(), &CTheme::changed, this, [this] { Windows().ForEach(&CMapperWindow::LanguageChanged); });

    SetSplashPicture(GetBranding().splashPicture);
    QApplication::setWindowIcon(QIcon(GetBranding().windowIcon));
    setWindowTitle(ProductName());
    setFocusPolicy(Qt::StrongFocus);

    // The MIDI managers were built on these choices, so they are filled from the loaded settings
    // before the devices are opened.
    midiInChoices.Take(options.midiIn);
    midiOutChoices.Take(options.midiOut);
    midiIn.OpenDevices();
    midiOut.OpenDevices();

    Windows().Add(layouts);
    Windows().Add(effectServices);
    Windows().Add(networks);
    SetModalHooks([this] { Windows().ForEach(&CMapperWindow::BoxOpening); },
                  [this] { Windows().ForEach(&CMapperWindow::BoxClosed); });
    filedProject.fileOpened = [this] { networks.TakeProjectNodes(); };
}

Grelmo::~Grelmo() {
    // Close takes its managers away from the DMX thread, so it has to run while the thread still
    // exists.
    networks.Close();
    dmxThread.reset();
    // Windows still use the project, the settings and this one while they go; they hear of nothing any more.
    Windows() = {};
    SetModalHooks({}, {});
    // Left to Qt, the children would go only in the base class's destructor, after the members
    // they still use have been destroyed.
    qDeleteAll(findChildren<QDockWidget *>(QString(), Qt::FindDirectChildrenOnly));  // Qt takes them out of their tabs
    qDeleteAll(findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly));
    ApplyMapperLook(nullptr);
}

void Grelmo::HandleMessage(const QString &text) {
    // A message that comes too early, while the window is busy or under a modal box is dropped,
    // not kept for later.
    if (!isStarted || IsBusy() || QApplication::activeModalWidget()) {
        return;
    }
    if (text.startsWith('-')) {
        // "-F5" hands on "F5". Text that is neither a key nor an existing file is ignored.
        triggerInputs.PressNamedKey(text.mid(1));
    } else if (QFileInfo(text).isFile()) {
        BringToFront(*this);
        file.OpenNamed(text);
    }
}

// What the project tells

void Grelmo::SceneState(CMatrixScene &scene, bool on) {
    feedback.SendTriggerOutput(scene.triggers, on);
    Windows().ForEach(&CMapperWindow::SceneState, scene, on);
    if (options.autoSave && !file.Path().isEmpty()) {  // it keeps what plays, but nobody is asked about that
        state.changes.AddPassing();
    }
}

void Grelmo::ViewsOutdated(Views views) {
    Windows().ForEach(&CMapperWindow::ViewsOutdated, views);
}

void Grelmo::ItemsRemoved() {
    Windows().ForEach(&CMapperWindow::ItemsRemoved);
}

void Grelmo::SceneGone(CMatrixScene &scene) {
    Windows().ForEach(&CMapperWindow::SceneGone, scene);
}

void Grelmo::TransitionGone(CTransition &transition) {
    Windows().ForEach(&CMapperWindow::TransitionGone, transition);
}

void Grelmo::MatrixGone(int index) {
    Windows().ForEach(&CMapperWindow::MatrixGone, index);
}

void Grelmo::ForEachSelection(const std::function<void(CMatrixSelection &)> &act) {
    Windows().ForEach(&CMapperWindow::ForEachSelection, act);
}

void Grelmo::LayoutChanged(const LayoutChange &change) {
    Windows().ForEach(&CMapperWindow::LayoutChanged, change);
}

void Grelmo::StoreViews() {
    Windows().ForEach(&CMapperWindow::StoreView);
}

// What windows ask for

void Grelmo::EnableFileActions(bool on) {
    // Counts the open editors: off adds one, on takes one away, and the count stops at zero. With
    // two editors open, closing one gives 2 - 1 = 1, so the file actions stay disabled until the
    // second closes too.
    openEditors = std::max(openEditors + (on ? -1 : 1), 0);
    commands.EnableFileActions(!IsEditorOpen());
}

// Events

void Grelmo::keyPressEvent(QKeyEvent *event) {
    triggerInputs.PressKey(*event);
}

void Grelmo::closeEvent(QCloseEvent *event) {
    // The close road may refuse; closed() is then not sent and the window stays.
    event->setAccepted(CCloseRoad(*this).Close());
    if (event->isAccepted()) {
        emit closed();
    }
}
