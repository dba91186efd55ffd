// Part of every program that is built for tests: it tells them where its controls are, so that they click what a user
// reads and not a point of the screen. It listens at the local socket that SUITE_PROBE names. For each line that it
// gets it answers "x y width height enabled" (or "disabled") of what is visible, a line each, the front window first,
// and behind it how the control is called. The last line is "." and how many clicks the program has taken so far.
//
// A line is a path: "Patch/Next" is "Next" somewhere in "Patch". A part is an object's or accessible name, a class, a
// window's title, or the text or tool tip of a button, a label, a tab, a menu's entry or a cell;
// "EditStepsWnd/QTableView[2,0]" is the cell in row 2, "Name :" the field behind such a label, and "EditStepsWnd/*" is
// all that is in the window. What a widget paints itself is found by its text or colour ("#ff0000"), and in a path that
// ends at the widget by its tool tip: "CVTabsWnd/Timeline".

#include <cxxabi.h>
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QHeaderView>
#include <QHelpEvent>
#include <QLabel>
#include <QLocalServer>
#include <QLocalSocket>
#include <QMenu>
#include <QMenuBar>
#include <QRegularExpression>
#include <QStyleOptionButton>
#include <QTabBar>
#include <QTextDocument>
#include <QTextDocumentFragment>
#include <QToolButton>
#include <QToolTip>
#include <algorithm>
#include <memory>

#include "tests/common/support/paint_recorder.h"

namespace {

const QString kAll = "*";

struct Place {
    QWidget *widget;
    QRect area;  ///< in the widget
    bool isEnabled = true;
    QString text = {};
};

/// The texts, or else the colours, that a widget paints itself: some paint a row of buttons or a whole page.
QVector<Place> PaintedParts(QWidget &widget, bool texts) {
    CPaintRecorder recorder(widget.size());
    widget.render(&recorder, {}, {}, {});
    QVector<Place> parts;
    const auto add = [&](const QRectF &area, const QString &name) {
        parts << Place{&widget, area.toAlignedRect(), true, name};
    };
    if (texts) {
        for (const DrawnText &drawn : recorder.texts) {
            add(drawn.line, drawn.text);
        }
        return parts;
    }
    for (const DrawnShape &drawn : recorder.shapes) {
        add(drawn.area, drawn.color.name());
    }
    return parts;
}

/// A click counts once it has done its work, or has opened a box that waits for the user.
class CClickCounter : public QObject {
public:
    using QObject::QObject;

    int clicks = 0;

private:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() == QEvent::MouseButtonRelease && object->isWindowType()) {
            clicks++;
        }
        return false;
    }
};

QString Plain(const QString &text) {
    const QString plain = Qt::mightBeRichText(text) ? QTextDocumentFragment::fromHtml(text).toPlainText() : text;
    return QString(plain).remove('&').section('\t', 0, 0).trimmed();
}

/// A tool tip may go on with a shortcut or a second line.
bool IsCalled(const QString &text, const QString &name) {
    const QString plain = Plain(text);
    return name == kAll ||
           (plain.startsWith(name) &&
            (plain.size() == name.size() || plain.mid(name.size()).startsWith(" (") || plain[name.size()] == '\n'));
}

/// Also of one that Qt takes for its base class.
QString ClassOf(const QWidget &widget) {
    const std::unique_ptr<char, decltype(&free)> name(
        abi::__cxa_demangle(typeid(widget).name(), nullptr, nullptr, nullptr), &free);
    return QString(name.get()).section("::", -1);
}

QString TextOn(const QWidget &widget) {
    const auto *button = qobject_cast<const QAbstractButton *>(&widget);
    const auto *label = qobject_cast<const QLabel *>(&widget);
    return button != nullptr ? button->text() : label != nullptr ? label->text() : QString();
}

bool IsCalled(const QWidget &widget, const QString &name) {
    if (widget.objectName() == name || widget.accessibleName() == name || ClassOf(widget) == name ||
        IsCalled(widget.toolTip(), name) || (widget.isWindow() && IsCalled(widget.windowTitle(), name))) {
        return true;
    }
    for (const QMetaObject *type = widget.metaObject(); type != nullptr; type = type->superClass()) {
        if (type->className() == name) {
            return true;
        }
    }
    const auto *tool = qobject_cast<const QToolButton *>(&widget);
    const bool isOfAction =
        tool != nullptr && tool->defaultAction() != nullptr && tool->defaultAction()->objectName() == name;
    return isOfAction || IsCalled(TextOn(widget), name);
}

QByteArray NamesOf(const Place &place) {
    QStringList names{ClassOf(*place.widget)};
    for (const QString &name : {place.widget->objectName(), place.widget->accessibleName(), TextOn(*place.widget),
                                place.widget->toolTip(), place.text}) {
        if (!name.isEmpty()) {
            names << '"' + Plain(name).replace('\n', ' ') + '"';
        }
    }
    return names.join(' ').toUtf8();
}

/// A field is called by the label before it: "Name :".
QWidget &FieldOf(QWidget &label) {
    QWidget *field = &label;
    const bool isCaption = qobject_cast<QLabel *>(&label) != nullptr && TextOn(label).trimmed().endsWith(':');
    const auto siblings = isCaption
                              ? label.parentWidget()->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly)
                              : QList<QWidget *>();
    for (QWidget *other : siblings) {
        const QRect place = other->geometry();
        const bool isBehind = place.left() > label.geometry().right() && place.top() <= label.geometry().center().y() &&
                              place.bottom() >= label.geometry().center().y();
        if (other->isVisible() && isBehind && (field == &label || place.left() < field->x())) {
            field = other;
        }
    }
    return *field;
}

/// Beside their text, boxes that can be ticked ignore a click.
QRect AreaOf(const QWidget &widget) {
    const auto *button = qobject_cast<const QAbstractButton *>(&widget);
    const bool isRadio = widget.inherits("QRadioButton");
    if (button == nullptr || (!isRadio && !widget.inherits("QCheckBox"))) {
        return widget.rect();
    }
    QStyleOptionButton option;
    option.initFrom(&widget);
    option.text = button->text();
    option.icon = button->icon();
    option.iconSize = button->iconSize();
    return widget.style()->subElementRect(isRadio ? QStyle::SE_RadioButtonClickRect : QStyle::SE_CheckBoxClickRect,
                                          &option, &widget);
}

/// What a widget paints itself and a user takes for a control.
void FindInside(QWidget &widget, const QString &name, QVector<Place> &found) {
    const auto findActions = [&](auto &menu) {
        for (QAction *action : widget.actions()) {
            if (action->isVisible() && IsCalled(action->text(), name)) {
                found << Place{&widget, menu.actionGeometry(action), action->isEnabled(), action->text()};
            }
        }
    };
    if (auto *menu = qobject_cast<QMenu *>(&widget)) {
        findActions(*menu);
    } else if (auto *bar = qobject_cast<QMenuBar *>(&widget)) {
        findActions(*bar);
    } else if (auto *tabs = qobject_cast<QTabBar *>(&widget)) {
        for (int i = 0; i < tabs->count(); ++i) {
            if (IsCalled(tabs->tabText(i), name) || IsCalled(tabs->tabToolTip(i), name)) {
                found << Place{tabs, tabs->tabRect(i), tabs->isTabEnabled(i), tabs->tabText(i)};
            }
        }
    } else if (auto *view = qobject_cast<QAbstractItemView *>(&widget); view != nullptr && view->model() != nullptr) {
        const auto *start = view->model();
        for (const int role : {Qt::DisplayRole, Qt::ToolTipRole}) {
            for (const QModelIndex &index :
                 start->match(start->index(0, 0), role, name, -1,
                              Qt::MatchExactly | Qt::MatchCaseSensitive | Qt::MatchRecursive)) {
                found << Place{view->viewport(), view->visualRect(index)};
            }
        }
    }
}

/// A text may be painted in several lines.
void FindPainted(QWidget &widget, const QString &name, QVector<Place> &found) {
    static const QRegularExpression color("^#[0-9a-f]{6}$");  // "#9" is a channel
    const QVector<Place> texts = PaintedParts(widget, !color.match(name).hasMatch());
    for (int first = 0; first < texts.size(); ++first) {
        Place together = texts[first];
        for (int next = first + 1; !IsCalled(together.text, name) && next < texts.size(); ++next) {
            together.text += ' ' + texts[next].text;
            together.area |= texts[next].area;
            if (!name.startsWith(together.text)) {
                break;
            }
        }
        if (IsCalled(together.text, name)) {
            found << together;
        }
    }
}

/// The parts of a widget that have tool tips of their own, as the mouse would find them.
void FindTipped(QWidget &widget, const QString &name, QVector<Place> &found) {
    constexpr int kStep = 12;
    const QString kNoTip = "-";
    QMap<QString, QRect> parts;
    for (QPoint point(kStep / 2, kStep / 2); point.y() < widget.height(); point.ry() += kStep) {
        for (point.rx() = kStep / 2; point.x() < widget.width(); point.rx() += kStep) {
            QHelpEvent help(QEvent::ToolTip, point, widget.mapToGlobal(point));
            QToolTip::showText(help.globalPos(), kNoTip);  // the last one would stay for a moment
            QCoreApplication::sendEvent(&widget, &help);
            if (widget.hasMouseTracking()) {  // it may tell at once
                QMouseEvent hover(QEvent::MouseMove, point, help.globalPos(), Qt::NoButton, {}, {});
                QCoreApplication::sendEvent(&widget, &hover);
            }
            if (const QString text = QToolTip::text(); text != kNoTip && IsCalled(text, name)) {
                parts[text] |= {point, QSize(1, 1)};
            }
        }
    }
    QToolTip::hideText();
    for (auto part = parts.cbegin(); part != parts.cend(); ++part) {
        found << Place{&widget, part.value(), true, part.key()};
    }
}

/// A widget and all that is in it, without windows of their own such as its tool tip.
QList<QWidget *> SeenIn(QWidget &root) {
    QList<QWidget *> seen = root.findChildren<QWidget *>();
    seen.prepend(&root);
    const auto isElsewhere = [&root](QWidget *widget) {
        return !widget->isVisible() || widget->window() != root.window();
    };
    seen.erase(std::remove_if(seen.begin(), seen.end(), isElsewhere), seen.end());
    return seen;
}

QVector<Place> Find(QWidget &root, const QString &part) {
    static const QRegularExpression cell("^(.*)\\[(\\d+),(\\d+)\\]$");
    const QRegularExpressionMatch match = cell.match(part);
    const QString name = match.hasMatch() ? match.captured(1) : part;
    QVector<Place> found;
    const QList<QWidget *> widgets = SeenIn(root);
    for (QWidget *widget : widgets) {
        const bool isMeant = IsCalled(*widget, name);
        if (!isMeant || name == kAll) {
            FindInside(*widget, name, found);
        }
        if (!isMeant) {
            continue;
        }
        if (auto *view = qobject_cast<QAbstractItemView *>(widget); view != nullptr && match.hasMatch()) {
            const QModelIndex index = view->model()->index(match.captured(2).toInt(), match.captured(3).toInt());
            found << Place{view->viewport(), view->visualRect(index)};
        } else {
            QWidget &meant = name == kAll ? *widget : FieldOf(*widget);
            found << Place{&meant, AreaOf(meant)};
        }
    }
    const bool goesOn = found.isEmpty() || name == kAll;
    for (QWidget *widget : widgets) {
        const bool isOurs = !ClassOf(*widget).startsWith('Q') || widget->objectName() == "qt_scrollarea_viewport";
        if (goesOn && isOurs) {
            FindPainted(*widget, name, found);
        }
    }
    if (goesOn && widgets.size() == 1) {
        FindTipped(root, name, found);
    }
    return found;
}

/// Only what a click would reach is answered: nothing scrolled away, or behind a dialog.
QByteArray Answer(const QStringList &path) {
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    QWidgetList windows = QApplication::topLevelWidgets();
    const auto isInFront = [](const QWidget *window) {
        return window == QApplication::activePopupWidget()   ? 3
               : window == QApplication::activeModalWidget() ? 2
               : window->isActiveWindow()                    ? 1
                                                             : 0;
    };
    std::stable_sort(windows.begin(), windows.end(),
                     [&](const QWidget *a, const QWidget *b) { return isInFront(a) > isInFront(b); });
    const auto isTip = [](const QWidget *window) { return window->windowType() == Qt::ToolTip; };
    windows.erase(std::remove_if(windows.begin(), windows.end(), isTip), windows.end());  // looking for one hides them
    QByteArray answer;
    for (QWidget *window : qAsConst(windows)) {
        const QWidget *modal = QApplication::activeModalWidget();
        if (modal != nullptr && window != modal && window != QApplication::activePopupWidget() &&
            !modal->isAncestorOf(window) && window->parentWidget() != modal) {
            continue;
        }
        QVector<Place> places = {{window, window->rect()}};
        for (const QString &part : path) {
            QVector<Place> inner;
            for (const Place &place : qAsConst(places)) {
                inner += Find(*place.widget, part);
            }
            places = inner;
        }
        for (const Place &place : qAsConst(places)) {
            const QRect area = place.area & place.widget->visibleRegion().boundingRect();
            if (!area.isEmpty()) {
                const QPoint corner = place.widget->mapToGlobal(area.topLeft());
                if (answer.isEmpty() && QApplication::topLevelAt(corner + area.center() - area.topLeft()) != window) {
                    window->raise();  // from below another window of the program
                }
                for (const int number : {corner.x(), corner.y(), area.width(), area.height()}) {
                    answer += QByteArray::number(number) + ' ';
                }
                answer += place.isEnabled && place.widget->isEnabled() ? "enabled " : "disabled ";
                answer += NamesOf(place) + '\n';
            }
        }
    }
    return answer;
}

void Listen() {
    const QString name = qEnvironmentVariable("SUITE_PROBE");
    if (name.isEmpty() || qobject_cast<QApplication *>(qApp) == nullptr) {
        return;
    }
    // A program that this one starts has a socket of its own, or none.
    qunsetenv("SUITE_PROBE");
    auto *server = new QLocalServer(qApp);
    QLocalServer::removeServer(name);
    if (!server->listen(name)) {
        qWarning("The controls can't be asked for at %s", qPrintable(name));
        return;
    }
    auto *counter = new CClickCounter(server);
    qApp->installEventFilter(counter);
    QObject::connect(server, &QLocalServer::newConnection, server, [server, counter] {
        QLocalSocket *socket = server->nextPendingConnection();
        QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        QObject::connect(socket, &QLocalSocket::readyRead, socket, [socket, counter] {
            static const QRegularExpression slash("(?<! )/(?! )");  // not the one of "LAN / WLAN"
            while (socket->canReadLine()) {
                socket->write(Answer(QString::fromUtf8(socket->readLine()).trimmed().split(slash)));
                socket->write(". " + QByteArray::number(counter->clicks) + '\n');
            }
        });
    });
}

}  // namespace

Q_COREAPP_STARTUP_FUNCTION(Listen)
