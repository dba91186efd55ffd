// Part of every program that is built for tests: it tells them where its controls are, so that they click what a user
// reads and not a point of the screen. It listens at the local socket that SUITE_PROBE names. For each line that it
// gets it answers "x y width height" of what is visible, a line each, the front window first, and a line "." at last.
//
// A line is a path: "Patch/Next" is "Next" somewhere in "Patch". A part is an object name, a class, a window's title,
// or the text or tool tip of a button, a label, a tab, a menu's entry or a cell; "EditStepsWnd/QTableView[2,0]" is the
// cell in row 2.

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QHeaderView>
#include <QLabel>
#include <QLocalServer>
#include <QLocalSocket>
#include <QMenu>
#include <QMenuBar>
#include <QRegularExpression>
#include <QTabBar>
#include <QTextDocument>
#include <QTextDocumentFragment>
#include <algorithm>

namespace {

struct Place {
    QWidget *widget;
    QRect area;  ///< in the widget
};

QString Plain(const QString &text) {
    const QString plain = Qt::mightBeRichText(text) ? QTextDocumentFragment::fromHtml(text).toPlainText() : text;
    return QString(plain).remove('&').section('\t', 0, 0).trimmed();
}

/// A tool tip may go on with a shortcut or a second line.
bool IsCalled(const QString &text, const QString &name) {
    const QString plain = Plain(text);
    return plain.startsWith(name) &&
           (plain.size() == name.size() || plain.mid(name.size()).startsWith(" (") || plain[name.size()] == '\n');
}

bool IsCalled(const QWidget &widget, const QString &name) {
    if (widget.objectName() == name || IsCalled(widget.toolTip(), name) ||
        (widget.isWindow() && IsCalled(widget.windowTitle(), name))) {
        return true;
    }
    for (const QMetaObject *type = widget.metaObject(); type != nullptr; type = type->superClass()) {
        if (type->className() == name) {
            return true;
        }
    }
    const auto *button = qobject_cast<const QAbstractButton *>(&widget);
    const auto *label = qobject_cast<const QLabel *>(&widget);
    return (button != nullptr && IsCalled(button->text(), name)) || (label != nullptr && IsCalled(label->text(), name));
}

/// What a widget paints itself and a user takes for a control.
void FindInside(QWidget &widget, const QString &name, QVector<Place> &found) {
    const auto findActions = [&](auto &menu) {
        for (QAction *action : widget.actions()) {
            if (action->isVisible() && IsCalled(action->text(), name)) {
                found << Place{&widget, menu.actionGeometry(action)};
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
                found << Place{tabs, tabs->tabRect(i)};
            }
        }
    } else if (auto *view = qobject_cast<QAbstractItemView *>(&widget); view != nullptr && view->model() != nullptr) {
        const auto *start = view->model();
        for (const QModelIndex &index : start->match(start->index(0, 0), Qt::DisplayRole, name, -1,
                                                     Qt::MatchExactly | Qt::MatchCaseSensitive | Qt::MatchRecursive)) {
            found << Place{view->viewport(), view->visualRect(index)};
        }
    }
}

QVector<Place> Find(QWidget &root, const QString &part) {
    static const QRegularExpression cell("^(.*)\\[(\\d+),(\\d+)\\]$");
    const QRegularExpressionMatch match = cell.match(part);
    const QString name = match.hasMatch() ? match.captured(1) : part;
    QVector<Place> found;
    QList<QWidget *> widgets = root.findChildren<QWidget *>();
    widgets.prepend(&root);
    for (QWidget *widget : widgets) {
        if (!widget->isVisible() || widget->window() != root.window()) {
            continue;
        }
        if (!IsCalled(*widget, name)) {
            FindInside(*widget, name, found);
        } else if (auto *view = qobject_cast<QAbstractItemView *>(widget); view != nullptr && match.hasMatch()) {
            const QModelIndex index = view->model()->index(match.captured(2).toInt(), match.captured(3).toInt());
            found << Place{view->viewport(), view->visualRect(index)};
        } else {
            found << Place{widget, widget->rect()};
        }
    }
    return found;
}

/// Only what a click would reach is answered: nothing scrolled away, or behind a dialog.
QByteArray Answer(const QStringList &path) {
    QWidgetList windows = QApplication::topLevelWidgets();
    const auto isInFront = [](const QWidget *window) {
        return window == QApplication::activePopupWidget()   ? 3
               : window == QApplication::activeModalWidget() ? 2
               : window->isActiveWindow()                    ? 1
                                                             : 0;
    };
    std::stable_sort(windows.begin(), windows.end(),
                     [&](const QWidget *a, const QWidget *b) { return isInFront(a) > isInFront(b); });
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
                for (const int number : {corner.x(), corner.y(), area.width(), area.height()}) {
                    answer += QByteArray::number(number) + ' ';
                }
                answer.back() = '\n';
            }
        }
    }
    return answer + ".\n";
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
    QObject::connect(server, &QLocalServer::newConnection, server, [server] {
        QLocalSocket *socket = server->nextPendingConnection();
        QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        QObject::connect(socket, &QLocalSocket::readyRead, socket, [socket] {
            while (socket->canReadLine()) {
                socket->write(Answer(QString::fromUtf8(socket->readLine()).trimmed().split('/')));
            }
        });
    });
}

}  // namespace

Q_COREAPP_STARTUP_FUNCTION(Listen)
