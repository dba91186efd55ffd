#pragma once

#include <QListWidget>
#include <QMenu>
#include <QMimeData>
#include <QSignalSpy>
#include <QTabWidget>
#include <QTableView>
#include <QTemporaryDir>
#include <QTest>

#include "common/windows/standalone/scenes/sa_table_wnd.h"
#include "common/windows/standalone/writing/sa_progress_dlg.h"
#include "common/windows/standalone/writing/sa_write_bar.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/standalone/stand_alone_dlg.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/no_usb_bus.h"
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
        SetTheme(nullptr);
    }

    // Before it opens

    CScene &AddScene(const QString &name, bool isInMemory = false, int page = 0, int steps = 1) {
        CScene &scene = desk.AddScene(name, page);
        for (int i = 0; i < steps; i++) {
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
            plan.addresses += LoopbackAddress(rack.Count() + 2);
            rack.Add(plan.addresses.last(), FindInterfaceModel(model));
        }
        ASSERT_TRUE(devices.OpenNetworkSocket(LoopbackAddress()));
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
        desk.desk.state.showModified = false;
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
        for (QWidget *widget : dialog->findChildren<QWidget *>()) {
            if (auto *found = dynamic_cast<Widget *>(widget)) {
                return *found;
            }
        }
        throw std::runtime_error("no such window");
    }
    QWidget &ShowTab(Tab tab) {
        Find<QTabWidget>().setCurrentIndex(tab);
        return *Find<QTabWidget>().currentWidget();
    }
    void ChooseDevice(int row) {
        Find<QListWidget>().setCurrentRow(row);
        WaitForInterfaces();
    }
    QTableView &TableOf(Table table) { return Control<QTableView>(*dialog, table); }
    QString Names(Table table) {
        QStringList names;
        const QAbstractItemModel &rows = *TableOf(table).model();
        for (int row = 0; row < rows.rowCount(); row++) {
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
    /// False when the widget doesn't take the current scene there.
    static bool DropScene(QWidget &target, const QPoint &point) {
        QMimeData data;
        data.setData(kSaSceneFormat, {});
        QDragEnterEvent enter(point, Qt::MoveAction, &data, Qt::LeftButton, {});
        QDropEvent drop(point, Qt::MoveAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&target, &enter);
        return enter.isAccepted() && QCoreApplication::sendEvent(&target, &drop) && drop.isAccepted();
    }
    /// The entries of the menu that is open; the named one is chosen.
    static QString UseMenu(const QString &entry = {}) {
        const QPointer<QMenu> menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        QStringList entries;
        for (QAction *action : menu ? menu->actions() : QList<QAction *>()) {
            entries += action->text();
            if (action->text() == entry) {
                menu->hide();
                action->trigger();
            }
        }
        delete menu;
        return entries.join('|');
    }
    static QString RightClick(QWidget &widget, const QPoint &point, const QString &entry = {}) {
        QContextMenuEvent event(QContextMenuEvent::Mouse, point, widget.mapToGlobal(point));
        QCoreApplication::sendEvent(&widget, &event);
        return UseMenu(entry);
    }
    /// Runs `answer` in the dialog that `action` opens, at once or later.
    void InDialog(const std::function<void()> &action, const std::function<void(QDialog &)> &answer) {
        bool isAnswered = false;
        QTimer timer;
        QObject::connect(&timer, &QTimer::timeout, [&, before = QApplication::activeModalWidget()] {
            if (auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget()); box && box != before) {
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
            text = box.findChild<QLabel *>("qt_msgbox_label")->text();
            box.accept();
        });
        return text;
    }

    /// What the operation tells at its end; empty for a success.
    QString Outcome(const std::function<void(CSaWriter &)> &operation) {
        CSaWriter &writer = *Find<CSaWriteBar>().writer;
        QSignalSpy finished(&writer, &CSaWriter::finished);
        operation(writer);
        EXPECT_TRUE(Soon([&] { return !finished.isEmpty(); }));
        auto &progress = Find<CSaProgressDlg>();
        EXPECT_EQ(finished.value(0).value(0).toBool(), !progress.isVisible());
        const QString told = progress.isVisible() ? progress.findChildren<QLabel *>().last()->text() : QString();
        progress.reject();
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
        return rack.With(number, [](CWiredInterface &it) { return it.memory; });
    }
    CSaConfig &Config(int row = 0) { return devices.OpenList()[row]->saConfig; }

    static DeviceManagerOptions ManagerOptions() {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = 200;
        return options;
    }

    ShowBuilder desk{10};
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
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
