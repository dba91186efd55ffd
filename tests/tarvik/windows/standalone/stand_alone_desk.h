#pragma once

#include <QApplication>
#include <QListWidget>
#include <QMessageBox>
#include <QSignalSpy>
#include <QTabWidget>
#include <QTableView>
#include <QTemporaryDir>
#include <QTest>

#include "tarvik/engine/dmx_thread.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/standalone/stand_alone_dlg.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/common/support/stand_alone_user.h"
#include "tests/standin/interface_rack.h"
#include "tests/standin/show_image.h"
#include "tests/tarvik/support/show_builder.h"

/// The stand-alone window of a desk whose interfaces are stand-ins, and a user of it.
class StandAloneDesk : public testing::Test {
protected:
    enum Tab { kConfigTab, kClockTab, kOptionsTab, kRolesTab, kContactsTab, kAreasTab };
    enum Table { kOutside, kMemory };

    StandAloneDesk() {
        LoadTranslations(":/Tarvik/Resources/");
        CSkinManager::Load(1);
        SetTheme(&GetSkinTheme());
    }
    ~StandAloneDesk() override {
        dialog.reset();
        // Boxes are top-level widgets, so one that is still open would show up in the next test.
        // For other windows the cast gives null, and deleting null does nothing.
        for (QWidget *window : QApplication::topLevelWidgets()) {
            delete qobject_cast<QMessageBox *>(window);  // a success that nobody has closed
        }
        SetTheme(nullptr);
    }

    // Before it opens

    CScene &AddScene(const QString &name, bool isInMemory = false, int page = 0, int steps = 1) {
        CScene &scene = desk.AddScene(name, page);
        for (int i = 0; i < steps; ++i) {
            // The counter grows with each step, not with each scene, so that steps differ in their
            // first level. The very first step holds 1, 0, 255; the cast wraps to 0 after 255
            // steps.
            desk.AddStep(scene, 0, 40, {{par, {quint8(++sceneCount), 0, 255}}});
        }
        scene.memory = isInMemory;
        return scene;
    }
    void UseAreas() {
        desk.show.standAlone.usesAreas = true;
        desk.show.standAlone.pageCount = kSaAreas;
    }
    void Connect(std::initializer_list<const char *> models) {
        DeviceSearchPlan plan;
        for (const char *model : models) {
            // The count grows with each interface added, so the first one gets 2, the next one 3,
            // and so on.
            plan.addresses += LoopbackAddress(rack.Count() + 2);
            rack.Add(plan.addresses.last(), FindInterfaceModel(model));
        }
        ASSERT_TRUE(devices.OpenNetworkSocket(LoopbackAddress()));
        // The spy has to exist before the search starts, or an early end of the search would go
        // unnoticed.
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        ASSERT_TRUE(finished.wait(60000));
        ASSERT_EQ(devices.OpenList().size(), rack.Count());
        devices.AssignUniverses(desk.show.UniverseCount());
        thread.StartOutput();
    }
    QWidget &Open() {
        if (!dialog) {
            dialog = std::make_unique<CStandAloneDlg>(devices, thread, nullptr);
        }
        dialog->Start();
        WaitForInterfaces();
        // Whatever the preparation changed counts as saved from here on, so a later check for
        // unsaved changes sees only what was done in the window.
        desk.desk.state.showChanges.SetSaved();
        return *dialog;
    }

    // Using it

    static bool Soon(const std::function<bool()> &isSo) { return QTest::qWaitFor(isSo, 60000); }
    void WaitForInterfaces() {
        for (const DeviceRef &record : devices.OpenList()) {
            EXPECT_TRUE(Soon([&] { return record->pauses == 0; }));
        }
    }
    template <class Widget>
    Widget &Find() {
        return Inside<Widget>(*dialog);
    }
    QWidget &ShowTab(Tab tab) {
        Find<QTabWidget>().setCurrentIndex(tab);
        return *Find<QTabWidget>().currentWidget();
    }
    void ChooseDevice(int row) {
        Find<QListWidget>().setCurrentRow(row);
        WaitForInterfaces();
    }
    QTableView &TableOf(Table table) { return Called<QTableView>(*dialog, table == kMemory ? "memory" : "scenes"); }
    QString Names(Table table) {
        QStringList names;
        const QAbstractItemModel &rows = *TableOf(table).model();
        for (int row = 0; row < rows.rowCount(); ++row) {
            names += rows.index(row, CSaSceneModel::kName).data().toString();
        }
        return names.join(' ');
    }
    QPoint RowPoint(Table table, int row) {
        return TableOf(table).visualRect(TableOf(table).model()->index(row, CSaSceneModel::kName)).center();
    }
    void Select(Table table, int row) {
        QTest::mouseClick(TableOf(table).viewport(), Qt::LeftButton, {}, RowPoint(table, row));
    }
    /// Runs `answer` in the dialog that `action` opens, at once or later.
    void InDialog(const std::function<void()> &action, const std::function<void(QDialog &)> &answer) {
        bool isAnswered = false;
        QTimer timer;
        // An action that opens a modal dialog returns only when that is closed, so the answer has
        // to come from a timer that fires inside the dialog's own event loop. `before` is the
        // modal window at the time of the call; it keeps a dialog that was already open from being
        // taken for the new one.
        QObject::connect(&timer, &QTimer::timeout, [&, before = QApplication::activeModalWidget()] {
            if (auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget()); box && box != before) {
                // Stopped before answering, because an answer may run an event loop itself and
                // would then be called a second time.
                timer.stop();
                answer(*box);
                isAnswered = true;
            }
        });
        timer.start(5);
        action();
        ASSERT_TRUE(Soon([&] { return isAnswered; }));
    }
    QString BoxAfter(const std::function<void()> &action) {
        QString text;
        InDialog(action, [&](QDialog &box) {
            // This is the object name that Qt gives to the text label of a QMessageBox.
            text = box.findChild<QLabel *>("qt_msgbox_label")->text();
            box.accept();
        });
        return text;
    }

    /// What the operation tells at its end; empty for a success.
    QString Outcome(const std::function<void(CSaWriter &)> &operation) {
        const QString told = OutcomeOf(*dialog, operation);
        WaitForInterfaces();
        return told;
    }
    QString WriteMemory() {
        return Outcome([](CSaWriter &writer) { writer.WriteDevices(true); });
    }
    QString WriteCard(SaTarget target = SaTarget::Card, const QString &folder = {}) {
        return Outcome(
            [&](CSaWriter &) { Find<CSaWriteBar>().writeToFolder(folder.isEmpty() ? card.path() : folder, target); });
    }
    ShowImage Image(const QString &name = "sdcardshowv2.sdq") {
        const ShowImage image = ShowImage::ReadFile(card.filePath(name));
        EXPECT_EQ(image.fault, "");
        return image;
    }
    CShowMemory Memory(int number = 0) {
        // The result is a copy, so a block kept from it doesn't change when the interface is
        // written again.
        return rack.With(number, [](CWiredInterface &it) { return it.memory; });
    }
    CSaConfig &Config(int row = 0) { return devices.OpenList()[row]->saConfig; }

    static DeviceManagerOptions ManagerOptions() {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = 200;
        return options;
    }

    // The order of the members matters: the fixture lives in the show, the manager uses the bus,
    // the thread uses the manager and the sink, and the dialog uses manager and thread. Each is
    // destroyed before what it refers to.
    ShowBuilder desk{10};
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    // Numbers the steps that AddScene has made so far.
    int sceneCount = 0;
    QTemporaryDir card;
    CInterfaceRack rack{LoopbackAddress()};
    struct : DmxInputSink {
        void UniverseChanged(int) override {}
        void Buttons(const quint8 *, bool) override {}
        void Text(const QString &) override {}
    } silence;
    NoBus bus;
    CDeviceManager devices{ManagerOptions(), TestDeviceKeys(), bus, nullptr};
    CDmxThread thread{devices, 10, silence};
    std::unique_ptr<CStandAloneDlg> dialog;
};
