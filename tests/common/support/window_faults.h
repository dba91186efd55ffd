#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractScrollArea>
#include <QHeaderView>
#include <QLineEdit>
#include <QProgressBar>
#include <QTabWidget>
#include <QTest>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "tests/common/support/paint_recorder.h"
#include "tests/common/support/random_user.h"

/// Finds what a person would call broken at a glance: texts that are cut off or lie over each other, controls that are
/// partly out of sight, and windows that don't fit a small screen.
class CWindowFaults {
public:
    /// Of a window or a part of one, and of all pages of its tabs.
    static QStringList Of(QWidget &widget) {
        SavePicture(widget);
        // A busy machine may still be laying it out.
        const bool isWhole = QTest::qWaitFor([&] { return CWindowFaults(widget).found.isEmpty(); }, kLayoutMs);
        QStringList faults = isWhole ? QStringList() : CWindowFaults(widget).found;
        for (QTabWidget *tabs : widget.findChildren<QTabWidget *>()) {
            const int shown = tabs->currentIndex();
            for (int i = 0; tabs->isVisible() && i < tabs->count(); ++i) {
                if (i != shown && tabs->isTabEnabled(i)) {
                    tabs->setCurrentIndex(i);
                    faults += Of(*tabs->currentWidget());
                }
            }
            tabs->setCurrentIndex(shown);
        }
        return faults;
    }

    /// Buttons that have neither words nor a tool tip, also on pages that aren't in sight, and tool bars that hide some
    /// of theirs.
    static QStringList Unnamed(const QWidget &window) {
        QStringList faults;
        for (const QAbstractButton *button : window.findChildren<QAbstractButton *>()) {
            if (button->objectName() == "qt_toolbar_ext_button" && button->isVisible()) {
                faults << "hides buttons: " + PathOf(*button->parentWidget());
            } else if (button->window()->isVisible() && !IsPartOfAnother(*button) && button->text().isEmpty() &&
                       TipOf(*button).isEmpty()) {
                faults << "has no words: " + PathOf(*button);
            }
        }
        faults.removeDuplicates();
        return faults;
    }

private:
    /// With PICTURES=FOLDER a person can look too.
    static void SavePicture(QWidget &widget) {
        if (const QString folder = qEnvironmentVariable("PICTURES"); !folder.isEmpty()) {
            static int number = 100;
            QTest::qWait(200);
            widget.grab().save(
                QStringLiteral("%1/%2 %3.png").arg(folder).arg(number++).arg(CRandomUser::ClassOf(widget)));
        }
    }

    /// Of a tab bar, or of a table whose titles say what it does.
    static bool IsPartOfAnother(const QWidget &button) {
        const QWidget *outer = button.parentWidget();
        while (outer && !qobject_cast<const QAbstractItemView *>(outer)) {
            outer = outer->parentWidget();
        }
        return outer || qobject_cast<QTabBar *>(button.parentWidget()) || button.objectName().startsWith("qt_");
    }

    /// One without a tip shows that of what it lies in.
    static QString TipOf(const QWidget &widget) {
        const bool asksParent = widget.toolTip().isEmpty() && !widget.isWindow() && widget.parentWidget();
        return asksParent ? TipOf(*widget.parentWidget()) : widget.toolTip();
    }

    static QString PathOf(const QWidget &widget) {
        QStringList path;
        for (const QWidget *outer = &widget; outer; outer = outer->isWindow() ? nullptr : outer->parentWidget()) {
            path.prepend(CRandomUser::ClassOf(*outer));
        }
        return path.join('/');
    }

    struct Seen {
        QWidget *widget;
        QString text;
        QRectF ink;  // in the window
    };
    static constexpr int kLayoutMs = 1000;
    static constexpr QSize kSmallScreen{1366, 768 - 36};  // without the frame that a window manager adds

    explicit CWindowFaults(QWidget &checked) : window(checked) {
        const QSize size = window.minimumSizeHint().expandedTo(window.minimumSize());
        if (window.isWindow() && size.boundedTo(kSmallScreen) != size) {
            Tell("too large", window, QStringLiteral("%1 x %2").arg(size.width()).arg(size.height()));
        }
        Check(window, window.rect());
        CheckOverlaps();
    }

    void Tell(const char *fault, const QWidget &widget, const QString &text) {
        found << QStringLiteral("%1: '%2' in %3").arg(QLatin1String(fault), text, PathOf(widget));
    }

    static bool IsOneOf(const QWidget &widget, const QStringList &kinds) {
        return kinds.contains(CRandomUser::ClassOf(widget));
    }

    /// What is in it can be brought into sight, or has no end.
    static bool Scrolls(const QWidget &widget) {
        auto *area = qobject_cast<QAbstractScrollArea *>(widget.parentWidget());
        return (area && area->viewport() == &widget) ||
               IsOneOf(widget, {"CMarkerBar", "CTransportBar", "CTimeScaleCtrl", "CSaTimeScaleCtrl"});
    }

    /// A button at its end unfolds it.
    static bool IsInFoldedBar(const QWidget &widget) {
        const QWidget *outer = &widget;
        while (outer && !IsOneOf(*outer, {"CCustomBar"})) {
            outer = outer->parentWidget();
        }
        return outer;
    }

    void Check(QWidget &widget, const QRect &sight) {
        CheckTexts(widget, sight);
        for (QObject *child : widget.children()) {
            auto *inner = qobject_cast<QWidget *>(child);
            if (!inner || inner->isWindow() || !inner->isVisible() || inner->size().isEmpty()) {
                continue;
            }
            if (!Scrolls(widget) && !widget.rect().adjusted(-1, -1, 1, 1).contains(inner->geometry())) {
                Tell("partly out of sight", *inner, inner->toolTip());
            }
            Check(*inner, sight & QRect(inner->mapTo(&window, QPoint()), inner->size()));
        }
    }

    void CheckTexts(QWidget &widget, const QRect &sight) {
        if (widget.inherits("QOpenGLWidget")) {
            return;
        }
        CPaintRecorder recorder(widget.size());
        widget.render(&recorder, {}, {}, {});
        // Rows and fields that scroll may end in the middle of a text; a progress bar paints its own in two colours.
        const bool mayBeCut = (Scrolls(widget) && !qobject_cast<QHeaderView *>(widget.parentWidget())) ||
                              qobject_cast<QLineEdit *>(&widget) || qobject_cast<QProgressBar *>(&widget);
        for (const DrawnText &drawn : recorder.texts) {
            // The font that stands in for Asian letters is a little larger than the lines.
            if (!mayBeCut && !drawn.room.adjusted(-3, -3, 3, 3).contains(drawn.ink)) {
                Tell("cut off", widget, drawn.text);
            }
            const QRectF ink = (drawn.ink & drawn.room).translated(widget.mapTo(&window, QPoint())) & sight;
            if (ink.width() > kTouch && ink.height() > kTouch) {
                seen.push_back({&widget, drawn.text, ink});
            }
        }
    }
    static constexpr int kTouch = 3;

    void CheckOverlaps() {
        for (size_t i = 0; i < seen.size(); ++i) {
            const Seen &text = seen[i];
            const QWidget *top = window.childAt(text.ink.center().toPoint());
            if (top && top != text.widget && !top->isAncestorOf(text.widget) && !IsInFoldedBar(*text.widget)) {
                Tell("covered", *text.widget, text.text);
            }
            for (size_t j = i + 1; j < seen.size(); ++j) {
                const QRectF both = text.ink & seen[j].ink;
                if (seen[j].widget != text.widget && both.width() > kTouch && both.height() > kTouch) {
                    Tell("overlapping", *text.widget, text.text + " / " + seen[j].text);
                }
            }
        }
    }

    QWidget &window;
    std::vector<Seen> seen;
    QStringList found;
};

/// Runs `look` in each language that is shipped, or in that of the number LANGUAGE_ONLY.
inline void InEachLanguage(const std::function<void()> &look) {
    bool isOne = false;
    const int only = qEnvironmentVariableIntValue("LANGUAGE_ONLY", &isOne);
    for (int language = isOne ? only : 0; language < (isOne ? only + 1 : kLanguages); ++language) {
        SetLanguage(language);
        Theme().AnnounceChange();
        SCOPED_TRACE(GetLanguageName(language).toStdString());
        look();
    }
    SetLanguage(0);
}

inline void ExpectReadable(QWidget &widget) {
    EXPECT_EQ(CWindowFaults::Of(widget).join('\n').toStdString(), "");
}

inline void ExpectNamed(const QWidget &widget) {
    EXPECT_EQ(CWindowFaults::Unnamed(widget).join('\n').toStdString(), "");
}
