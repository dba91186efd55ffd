/*
 * Gives a fixed set of editing shortcuts to one pane at a time. OfferEditingKeys hangs a CPaneKeys
 * on the pane, with its shortcuts switched off. The one CKeyOwner filters the application's
 * events; a click, a drop or an editor that is shown makes it switch the last set off and another
 * on. The shortcuts hold for the whole application, so two sets switched on at once would be
 * ambiguous, and neither would run. The owner knows the sets through QPointer, so that a pane may
 * go at any time.
 */
#include "common/widgets/program/editing_keys.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QShortcut>
#include <algorithm>
#include <memory>

namespace {

/// In the order of EditingKey.
constexpr int kKeys[] = {Qt::Key_Delete,       Qt::CTRL | Qt::Key_A, Qt::CTRL | Qt::Key_C, Qt::CTRL | Qt::Key_V,
                         Qt::CTRL | Qt::Key_X, Qt::CTRL | Qt::Key_Y, Qt::CTRL | Qt::Key_Z};

/// What a pane offers; its child. The shortcuts only hear while the keys are the pane's.
class CPaneKeys : public QObject {
public:
    CPaneKeys(QWidget &pane, const EditingCommands &commands);

    QWidget &Pane() const { return *static_cast<QWidget *>(parent()); }
    void Enable(bool on) {
        for (const auto &shortcut : shortcuts) {
            shortcut->setEnabled(on);
        }
    }

private:
    // They are children of the pane as well. This object became its child before them, so a dying
    // pane deletes it first, and the shortcuts leave the pane's list before their turn. The other
    // way round they would be deleted twice.
    std::vector<std::unique_ptr<QShortcut>> shortcuts;
};

CPaneKeys *KeysOf(const QWidget &pane) {
    for (QObject *child : pane.children()) {
        if (auto *keys = dynamic_cast<CPaneKeys *>(child)) {
            return keys;
        }
    }
    return nullptr;
}

/// Knows whose the keys are. There is one in a program.
class CKeyOwner : public QObject {
public:
    explicit CKeyOwner(QObject *application) : QObject(application) { application->installEventFilter(this); }

    static CKeyOwner &Get() {
        // The application owns the object, and the pointer clears itself when that goes. Another
        // application then gets a new owner.
        static QPointer<CKeyOwner> owner;
        if (!owner) {
            owner = new CKeyOwner(qApp);
        }
        return *owner;
    }

    void AddEditor(CPaneKeys &keys) { editors.push_back(&keys); }
    bool IsInEditor(const QWidget &widget) const {
        return std::any_of(editors.begin(), editors.end(), [&widget](const auto &keys) {
            return keys && (&keys->Pane() == &widget || keys->Pane().isAncestorOf(&widget));
        });
    }
    // The old set goes off before the new one comes on, so they are never on together. Null leaves
    // nobody with the keys.
    void Give(CPaneKeys *keys) {
        if (current) {
            current->Enable(false);
        }
        current = keys;
        if (current) {
            current->Enable(true);
        }
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override {
        // A spontaneous one comes from the window system, as when a window is no longer minimized,
        // and doesn't take the keys from the pane in use.
        if (event->type() == QEvent::Show && !event->spontaneous()) {
            OnShown(watched);
            return false;
        }
        if (event->type() == QEvent::Drop && watched->isWidgetType()) {
            OnClick(static_cast<QWidget *>(watched));
            return false;
        }
        const bool isClick = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
        if (isClick && watched->isWidgetType()) {
            const auto &click = static_cast<const QInputEvent &>(*event);
            // What a widget has no use for goes on to its parents, as the same click.
            if (std::exchange(lastClick, click.timestamp()) != click.timestamp()) {
                // The widget that was hit is asked first, and OnClick climbs from there, so its
                // parents need no turn of their own.
                OnClick(static_cast<QWidget *>(watched));
            }
        }
        return false;
    }

private:
    void OnClick(QWidget *clicked) {
        // The nearest pane wins. parentWidget() also leads out of a window, so a click in a
        // floating one can count for a pane that it belongs to.
        for (QWidget *widget = clicked; widget; widget = widget->parentWidget()) {
            if (CPaneKeys *keys = KeysOf(*widget)) {
                return Give(keys);
            }
        }
        // A menu or a question belongs to what was clicked before it.
        if (clicked->window()->windowType() != Qt::Popup && !clicked->window()->isModal()) {
            Give(OpenEditor());
        }
    }

    void OnShown(const QObject *shown) {
        const auto editor = std::find_if(editors.begin(), editors.end(),
                                         [shown](const auto &keys) { return keys && keys->parent() == shown; });
        if (editor != editors.end()) {
            Give(*editor);
        }
    }

    // The visible editor that was offered last, or null. Entries whose set has gone are removed
    // first, so that the search needs no check for null.
    CPaneKeys *OpenEditor() {
        editors.erase(std::remove(editors.begin(), editors.end(), nullptr), editors.end());
        const auto open =
            std::find_if(editors.rbegin(), editors.rend(), [](const auto &keys) { return keys->Pane().isVisible(); });
        return open == editors.rend() ? nullptr : *open;
    }

    QPointer<CPaneKeys> current;
    std::vector<QPointer<CPaneKeys>> editors;  // in the order in which they came
    ulong lastClick = 0;
};

CPaneKeys::CPaneKeys(QWidget &pane, const EditingCommands &commands) : QObject(&pane) {
    for (const auto &[key, run] : commands) {
        // The enum is the index: Copy is 2 and finds Ctrl+C. A new EditingKey needs its entry at
        // the same place in kKeys.
        auto shortcut = std::make_unique<QShortcut>(QKeySequence(kKeys[int(key)]), &pane);
        shortcut->setContext(Qt::ApplicationShortcut);  // the click may have been in another window than the keyboard
        shortcut->setAutoRepeat(false);
        shortcut->setEnabled(false);
        // A copy, as the command must outlive `commands`; before C++20 a structured binding can't
        // be captured by its bare name either.
        connect(shortcut.get(), &QShortcut::activated, &pane, [run = run] {
            if (!QApplication::activePopupWidget()) {
                run();
            }
        });
        shortcuts.push_back(std::move(shortcut));
    }
}

}  // namespace

void OfferEditingKeys(QWidget &pane, EditingCommands commands, EditingPane kind) {
    // A pane has one set at most, as KeysOf finds just the first. The new one starts switched off,
    // even if the old one had the keys.
    WithdrawEditingKeys(pane);
    CKeyOwner &owner = CKeyOwner::Get();
    auto *keys = new CPaneKeys(pane, commands);
    if (kind == EditingPane::Editor) {
        owner.AddEditor(*keys);
    }
}

void WithdrawEditingKeys(QWidget &pane) {
    delete KeysOf(pane);
}

bool IsInEditor(const QWidget &widget) {
    return CKeyOwner::Get().IsInEditor(widget);
}

bool IsEditingKey(int key, Qt::KeyboardModifiers modifiers) {
    // Of the modifiers only Ctrl counts: Ctrl+Shift+Z is taken for Ctrl+Z, but Ctrl+Delete isn't
    // Delete.
    const int pressed = key | int(modifiers & Qt::ControlModifier);
    return std::find(std::begin(kKeys), std::end(kKeys), pressed) != std::end(kKeys);
}
