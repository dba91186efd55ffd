#pragma once

#include <cxxabi.h>
#include <gtest/gtest.h>

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QColorDialog>
#include <QDirIterator>
#include <QDockWidget>
#include <QFileDialog>
#include <QFontDialog>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTest>
#include <QTimer>
#include <QWindow>
#include <algorithm>
#include <deque>
#include <random>

/// The same evening each time, so that a failure belongs to the change at hand. SEED plays another.
inline unsigned EveningSeed(unsigned usual) {
    const unsigned seed = qEnvironmentVariableIsSet("SEED") ? qEnvironmentVariable("SEED").toUInt() : usual;
    fprintf(stderr, "SEED=%u\n", seed);
    return seed;
}

/// LONGER=10 makes it ten times as long.
inline int EveningLength(int usual) {
    return usual * std::max(qEnvironmentVariableIntValue("LONGER"), 1);
}

/// Somebody who does whatever comes to his mind in the window that is in front, and prefers what he hasn't tried yet.
/// His clicks and keys enter Qt where those of the screen do, so he can do nothing that a person can't.
/// He never closes the main window, prints nothing, starts no browser, and keeps file dialogs inside `folder`.
/// With TRACE set he tells what he does.
class CRandomUser : public QObject {
public:
    CRandomUser(QWidget &mainWindow, const QString &ownFolder) : main(&mainWindow), folder(ownFolder) {
        qApp->installEventFilter(this);
        for (const char *wayToBrowser : {"PATH", "BROWSER", "DEFAULT_BROWSER"}) {
            environment.insert(wayToBrowser, qgetenv(wayToBrowser));
            qputenv(wayToBrowser, folder.toLocal8Bit());
        }
    }
    ~CRandomUser() override {
        LetGo();
        for (auto entry = environment.begin(); entry != environment.end(); ++entry) {
            qputenv(entry.key(), entry.value());
        }
    }

    /// Before the main window goes.
    void LetGo() {
        // A box that came up while he held a dock by its title took the button's release, with which Qt frees its
        // memory.
        for (QDockWidget *dock : main->findChildren<QDockWidget *>()) {
            QMouseEvent release(QEvent::MouseButtonRelease, {}, Qt::LeftButton, Qt::NoButton, Qt::NoModifier);
            QApplication::sendEvent(dock, &release);
        }
    }
    /// The program has started again.
    void ComeBack(QWidget &mainWindow) { main = &mainWindow; }

    /// Before each of his deeds, also under dialogs and menus: time passes and triggers come.
    std::function<void()> meanwhile;
    /// A program that waits for a file under one of his clicks takes no other input.
    std::function<bool()> waitsForFile;
    /// The classes of all widgets that were in a window in which he did something.
    QSet<QString> reached;

    int Random(int below) { return below > 1 ? int(random() % unsigned(below)) : 0; }

    /// Runs `opening`, does so many things, and closes all dialogs. In the main window he keeps to the widget
    /// of the class `area`, if there is one.
    void Play(unsigned seed, int deeds, const std::function<void()> &opening, const QString &area) {
        random.seed(seed);
        deedsLeft = deeds;
        mainArea = Find(area);
        if (auto *dock = qobject_cast<QDockWidget *>(mainArea)) {
            dock->show();
            dock->raise();
        }
        inputs.push_back(opening);
        QEventLoop loop;
        evening = &loop;
        PostStep();
        loop.exec();
    }

    QWidget *Find(const QString &className) const {
        for (QWidget *widget : main->findChildren<QWidget *>()) {
            if (ClassOf(*widget) == className) {
                return widget;
            }
        }
        return nullptr;
    }

    /// Those of the classes, divided by blanks, that he has not reached.
    QStringList Missed(const QString &classes) const {
        QStringList all = reached.values();
        all.sort();
        Tell("reached " + all.filter(QRegularExpression("^C.*(Wnd|Dlg)$")).join(' '));
        QStringList missed = classes.split(' ');
        missed.erase(std::remove_if(missed.begin(), missed.end(), [&](auto &name) { return all.contains(name); }),
                     missed.end());
        return missed;
    }

    static QString ClassOf(const QObject &object) {
        static QHash<const char *, QString> known;
        QString &found = known[typeid(object).name()];
        if (found.isEmpty()) {
            const std::unique_ptr<char, void (*)(void *)> name(
                abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), free);
            found = QString::fromLatin1(name.get()).section("::", -1);
        }
        return found;
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override {
        if (watched == main && event->type() == QEvent::Close) {
            event->ignore();
            return true;
        }
        if (event->type() == QEvent::Show && watched->isWidgetType() && watched != main) {
            auto *widget = static_cast<QWidget *>(watched);
            const bool isWindow = widget->isWindow() && widget->windowType() != Qt::ToolTip;
            if (isWindow && IsControl(*widget)) {
                ADD_FAILURE() << ClassOf(*widget).toStdString() << " flashes on the screen before it is in its window";
            }
            if (isWindow && !event->spontaneous()) {
                visits.push_back({widget, 0});
            }
        }
        return false;
    }

private:
    /// A window that has opened, and how much he has done there.
    struct Visit {
        QPointer<QWidget> window;
        int deeds;
    };
    static constexpr int kDeedsInWindow = 60;
    static constexpr int kDeedsInSmallWindow = 6;
    static constexpr int kLongClickMs = 1000;  // too long for a double click

    static bool IsControl(const QWidget &widget) {
        const char *const kinds[] = {"QAbstractButton", "QAbstractSpinBox", "QComboBox",      "QGroupBox",
                                     "QLabel",          "QLineEdit",        "QAbstractSlider"};
        return std::any_of(std::begin(kinds), std::end(kinds), [&](auto *kind) { return widget.inherits(kind); });
    }

    void PostStep() {
        QMetaObject::invokeMethod(
            this, [this] { Step(); }, Qt::QueuedConnection);
    }

    /// The next step is on its way before this one runs: a click may return only when the dialog that it opened closes.
    void Step() {
        if (inputs.empty() && deedsLeft <= 0 && depth == 0 && !Front() && !waitsForFile()) {
            return evening->quit();
        }
        PostStep();
        // Without a window over it, the program is still at work under his last click.
        if (depth > 0 && (waitsForFile() || (inputs.empty() && !Front()))) {
            return;
        }
        depth++;
        if (!inputs.empty()) {
            const std::function<void()> input = std::move(inputs.front());
            inputs.pop_front();
            input();
        } else {
            deedsLeft--;
            clockMs += kLongClickMs;
            meanwhile();
            DoSomething();
        }
        depth--;
    }

    /// Nothing for the main window.
    QWidget *Front() {
        const auto isOver = [](const Visit &visit) { return !visit.window || !visit.window->isVisible(); };
        visits.erase(std::remove_if(visits.begin(), visits.end(), isOver), visits.end());
        if (QWidget *popup = QApplication::activePopupWidget()) {
            return popup;
        }
        if (QWidget *modal = QApplication::activeModalWidget()) {
            return modal;
        }
        return visits.empty() ? nullptr : visits.back().window.data();
    }

    void DoSomething() {
        QWidget *front = Front();
        if (!front) {
            if (deedsLeft >= 0) {
                UseMainWindow();
            }
            return;
        }
        const auto visit = std::find_if(visits.begin(), visits.end(), [front](auto &v) { return v.window == front; });
        const int deeds = visit == visits.end() ? kDeedsInWindow : visit->deeds++;
        if (auto *menu = qobject_cast<QMenu *>(front)) {
            return deeds < 2 ? ChooseEntry(*menu) : void(menu->close());
        }
        if (auto *files = qobject_cast<QFileDialog *>(front)) {
            return deeds == 0 && Random(5) ? ChooseFile(*files) : files->reject();
        }
        if (front->inherits("QPrintDialog")) {
            return static_cast<QDialog *>(front)->reject();
        }
        if (auto *colors = qobject_cast<QColorDialog *>(front)) {
            colors->setCurrentColor(QRgb(random()));
            return static_cast<QDialog *>(colors)->done(Random(2));
        }
        if (QDialog *fonts = qobject_cast<QFontDialog *>(front)) {
            return fonts->done(Random(2));
        }
        if (auto *box = qobject_cast<QMessageBox *>(front); box && !box->buttons().isEmpty()) {
            Tell("answers " + box->text());
            return box->buttons().at(Random(box->buttons().size()))->click();
        }
        const QList<QWidget *> targets = Targets(*front);
        const int stay = std::min(kDeedsInWindow, kDeedsInSmallWindow + 2 * targets.size());
        if (deedsLeft < 0 || deeds >= stay) {
            return Leave(*front);
        }
        // A window that isn't modal leaves the main window within reach.
        if (!front->isModal() && front->windowType() != Qt::Popup && Random(6) == 0) {
            return UseMainWindow();
        }
        Use(*front, targets);
    }

    void UseMainWindow() {
        QWidget &area = mainArea && mainArea->isVisible() && Random(15) ? *mainArea : *main;
        Use(*area.window(), Targets(area));
    }

    /// With Return, Escape or its cross. One that may stay beside the main window is asked only once.
    void Leave(QWidget &window) {
        Tell("leaves " + ClassOf(window));
        const int way = Random(4);
        if (!window.isModal()) {
            visits.erase(std::remove_if(visits.begin(), visits.end(), [&](auto &v) { return v.window == &window; }),
                         visits.end());
        } else if (way < 2) {
            return Key(window, Qt::Key_Return);
        }
        if (way == 2) {
            return Key(window, Qt::Key_Escape);
        }
        window.close();
    }

    /// What can be seen and used there, in an order that is the same in each run.
    QList<QWidget *> Targets(QWidget &area) {
        QList<QWidget *> found{&area};
        reached.insert(ClassOf(area));
        for (QObject *child : area.children()) {
            auto *widget = qobject_cast<QWidget *>(child);
            if (widget && !widget->isWindow() && widget->isVisible() && widget->isEnabled() &&
                widget->geometry().intersects(area.rect())) {
                found += Targets(*widget);
            }
        }
        return found;
    }

    /// Of a few, the one that he has tried least.
    template <class Thing, class Name>
    Thing Prefer(const QList<Thing> &things, const Name &nameOf) {
        Thing best = things[Random(things.size())];
        for (int i = Random(6); i > 0; i--) {
            const Thing other = things[Random(things.size())];
            if (tries.value(nameOf(other)) < tries.value(nameOf(best))) {
                best = other;
            }
        }
        tries[nameOf(best)]++;
        Tell(nameOf(best));
        return best;
    }

    static QString NameOf(QWidget *widget) {
        auto *button = qobject_cast<QAbstractButton *>(widget);
        const QString parent = widget->parentWidget() ? ClassOf(*widget->parentWidget()) : QString();
        return QStringList{ClassOf(*widget->window()), parent, ClassOf(*widget),
                           button ? button->text() + button->toolTip() : QString()}
            .join('/');
    }

    /// Not what only holds others or shows a text, and seldom what ends a dialog.
    bool IsWorthTrying(QWidget &widget) {
        if (auto *button = qobject_cast<QPushButton *>(&widget); button && button->text().contains("Cancel")) {
            return Random(4) == 0;
        }
        const bool isPlain = typeid(widget) == typeid(QLabel) || typeid(widget) == typeid(QScrollBar);
        return (!isPlain && !widget.childAt(PlaceIn(widget))) || Random(8) == 0;
    }

    void Use(QWidget &window, const QList<QWidget *> &all) {
        QList<QWidget *> targets;
        std::copy_if(all.begin(), all.end(), std::back_inserter(targets),
                     [this](auto *w) { return IsWorthTrying(*w); });
        QWidget &target = *Prefer(targets.isEmpty() ? all : targets, NameOf);
        if (window.windowType() != Qt::Popup) {
            QApplication::setActiveWindow(&window);
        }
        if (auto *bar = qobject_cast<QMenuBar *>(&target); bar && !bar->actions().isEmpty()) {
            return Click(*bar, bar->actionGeometry(bar->actions().at(Random(bar->actions().size()))).center());
        }
        const QPoint place = PlaceIn(target);
        if (qobject_cast<QLineEdit *>(&target) || qobject_cast<QAbstractSpinBox *>(&target)) {
            Click(target, place);
            return Type(window);
        }
        const Qt::KeyboardModifiers keys = Random(5)   ? Qt::NoModifier
                                           : Random(2) ? Qt::ControlModifier
                                                       : Qt::ShiftModifier;
        switch (qobject_cast<QAbstractButton *>(&target) && Random(4) ? -1 : Random(12)) {
            case 0:
            case 1:
                return Click(target, place, Qt::RightButton);
            case 2:
                Click(target, place);
                return Click(target, place);
            case 3:
            case 4:
                return Drag(target, place, target, keys);
            case 5:
                return Drag(target, place, *all[Random(all.size())], keys);
            case 6:
                return Wheel(target, place, keys);
            case 7:
            case 8:
                Click(target, place);
                return PressSomeKey(window);
            default:
                return Click(target, place, Qt::LeftButton, keys);
        }
    }

    /// Lists and pages fill from the upper left.
    QPoint PlaceIn(QWidget &widget) {
        QRect room = widget.rect();
        for (QWidget *outer = &widget; !outer->isWindow(); outer = outer->parentWidget()) {
            QWidget *parent = outer->parentWidget();
            room &= QRect(widget.mapFrom(parent, QPoint()), parent->size());
        }
        const int x = Random(1000), y = Random(1000);
        if (Random(2)) {
            room.setSize(room.size().boundedTo({300, 120}));
        }
        return room.topLeft() + QPoint(room.width() * x / 1000, room.height() * y / 1000);
    }

    void ChooseEntry(QMenu &menu) {
        QList<QAction *> entries;
        for (QAction *entry : menu.actions()) {
            if (entry->isEnabled() && entry->isVisible() && !entry->isSeparator()) {
                entries << entry;
            }
        }
        if (entries.isEmpty() || deedsLeft < 0) {
            return void(menu.close());
        }
        menu.setActiveAction(Prefer(entries, [](QAction *entry) { return "menu/" + entry->text(); }));
        if (QApplication::activePopupWidget() == &menu) {
            Key(menu, Qt::Key_Return);
        }
    }

    /// Mostly one of the kind that is asked for.
    void ChooseFile(QFileDialog &dialog) {
        QString path = folder;
        if (dialog.acceptMode() == QFileDialog::AcceptSave) {
            path += QStringLiteral("/Saved %1").arg(Random(3));
        } else if (dialog.fileMode() != QFileDialog::Directory) {
            const QString kinds = dialog.selectedNameFilter().section('(', -1).section(')', 0, 0);
            QStringList files;
            for (QDirIterator found(folder, Random(10) ? kinds.split(' ') : QStringList(), QDir::Files,
                                    QDirIterator::Subdirectories);
                 found.hasNext();) {
                files << found.next();
            }
            if (files.isEmpty()) {
                return dialog.reject();
            }
            files.sort();
            path = files[Random(files.size())];
        }
        Tell("chooses " + path);
        dialog.findChild<QAbstractItemView *>("listView")->clearSelection();  // it would count more than the name
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(path);
        static_cast<QDialog &>(dialog).accept();
    }

    void Mouse(QWidget &widget, QPoint place, QEvent::Type type, Qt::MouseButton button, Qt::KeyboardModifiers keys) {
        const QPointer<QWindow> window = widget.window()->windowHandle();
        const QPoint inWindow = widget.mapTo(widget.window(), place);
        inputs.push_back([=] {
            held.setFlag(button, type == QEvent::MouseButtonPress);
            // The button comes up even when the window has gone.
            QWindow *to = window && window->isVisible() ? window.data() : nullptr;
            if (!to && type == QEvent::MouseButtonRelease) {
                to = main->windowHandle();
            }
            if (type == QEvent::MouseMove && to) {
                hand = to->mapToGlobal(inWindow);
            }
            if (to) {
                qt_handleMouseEvent(to, to->mapFromGlobal(hand), hand, held, button, type, keys, ++clockMs);
            }
        });
    }

    void Click(QWidget &widget, QPoint place, Qt::MouseButton button = Qt::LeftButton,
               Qt::KeyboardModifiers keys = {}) {
        Mouse(widget, place, QEvent::MouseMove, Qt::NoButton, keys);
        Mouse(widget, place, QEvent::MouseButtonPress, button, keys);
        Mouse(widget, place, QEvent::MouseButtonRelease, button, keys);
    }

    void Drag(QWidget &from, QPoint start, QWidget &to, Qt::KeyboardModifiers keys) {
        const QPoint end = from.mapFromGlobal(to.mapToGlobal(PlaceIn(to)));
        Mouse(from, start, QEvent::MouseMove, Qt::NoButton, keys);
        Mouse(from, start, QEvent::MouseButtonPress, Qt::LeftButton, keys);
        for (int third = 1; third <= 3; ++third) {
            Mouse(from, start + (end - start) * third / 3, QEvent::MouseMove, Qt::NoButton, keys);
        }
        if (Random(8) == 0) {
            PressSomeKey(*from.window());  // with the other hand
            Mouse(from, end + QPoint(3, 3), QEvent::MouseMove, Qt::NoButton, keys);
        }
        Mouse(from, end, QEvent::MouseButtonRelease, Qt::LeftButton, keys);
    }

    void Wheel(QWidget &widget, QPoint place, Qt::KeyboardModifiers keys) {
        QWheelEvent wheel(place, widget.mapToGlobal(place), {}, {0, Random(2) ? 120 : -120}, {}, keys,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(&widget, &wheel);
    }

    /// A key that is held repeats itself.
    void Key(QWidget &widget, int key, Qt::KeyboardModifiers keys = {}, const QString &text = {}, int repeats = 0) {
        for (int event = 0; event < 2 * (repeats + 1); ++event) {
            const QEvent::Type type = event % 2 ? QEvent::KeyRelease : QEvent::KeyPress;
            const bool isRepeated = event > 0 && event <= 2 * repeats;
            inputs.push_back([=, window = QPointer<QWidget>(widget.window())] {
                // What a click has opened meanwhile is not typed into: it may be a file dialog.
                const QWidget *modal = QApplication::activeModalWidget();
                if (window && window->isVisible() && (!modal || modal == window || window->windowType() == Qt::Popup)) {
                    qt_handleKeyEvent(window->windowHandle(), type, key, keys, text, isRepeated);
                }
            });
        }
    }

    void PressSomeKey(QWidget &window) {
        static const int kKeys[] = {Qt::Key_Delete, Qt::Key_Delete, Qt::Key_Return, Qt::Key_Escape, Qt::Key_Escape,
                                    Qt::Key_Space,  Qt::Key_Tab,    Qt::Key_Left,   Qt::Key_Right,  Qt::Key_Up,
                                    Qt::Key_Down,   Qt::Key_Home,   Qt::Key_End,    Qt::Key_F2,     Qt::Key_Insert};
        const int kind = Random(4);
        const int letter = Qt::Key_A + Random(26);
        const int repeats = Random(4) ? 0 : 5;
        if (kind == 0) {
            Key(window, letter, {}, QString(QChar(letter).toLower()), repeats);
        } else if (kind == 1) {
            Key(window, Random(4) ? "ACVXZ"[Random(5)] : letter, Qt::ControlModifier);
        } else {
            Key(window, kKeys[Random(int(std::size(kKeys)))], {}, {}, repeats);
        }
        Tell("and a key");
    }

    /// None of the texts leads out of a folder.
    void Type(QWidget &window) {
        static const QStringList kTexts{"", "0", "1", "2", "3", "7", "12", "40", "-1", "0.5", "Name", "<&\"ä光"};
        const QString text = kTexts[Random(kTexts.size())];
        Tell("types " + text);
        Key(window, Qt::Key_A, Qt::ControlModifier);
        Key(window, text.isEmpty() ? Qt::Key_Backspace : Qt::Key_unknown, {}, text);
        Key(window, Random(6) ? Qt::Key_Tab : Qt::Key_Return);
    }

    void Tell(const QString &deed) const {
        if (isTraced) {
            fprintf(stderr, "%5d %s\n", deedsLeft, qUtf8Printable(deed));
        }
    }

    QWidget *main;
    const QString folder;
    const bool isTraced = qEnvironmentVariableIsSet("TRACE");
    QMap<QByteArray, QByteArray> environment;  // as it was before
    std::mt19937 random;
    QPointer<QWidget> mainArea;
    QEventLoop *evening = nullptr;
    std::deque<std::function<void()>> inputs;  // the rest of the deed at hand
    std::vector<Visit> visits;
    QHash<QString, int> tries;
    Qt::MouseButtons held;
    QPoint hand;  // on the screen: no button moves it, and a window may have gone from beneath
    int deedsLeft = 0;
    int depth = 0;  // steps that wait for a dialog, a menu or a drag
    int clockMs = 0;
};
