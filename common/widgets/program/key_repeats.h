#pragma once

#include <QEvent>
#include <QHash>
#include <QObject>

class QKeyEvent;

/// Makes QKeyEvent::isAutoRepeat() true for every repeat of a held key. For each the X server tells that the key was
/// let go and pressed again at the same moment; on a busy machine Qt handles the one before it has read the other, and
/// takes both for real. A repeat runs no shortcut.
class CKeyRepeats : public QObject {
public:
    explicit CKeyRepeats(QObject *application);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct LetGo {
        ulong time;
        bool isWithheld;  // the key was down again: the press that follows tells why
    };

    bool IsRepeat(QObject &window, const QKeyEvent &event);
    /// In place of one that Qt made; true when somebody had a use for it.
    bool Send(QObject &window, const QKeyEvent &event, QEvent::Type type, bool isRepeat);

    QHash<quint32, LetGo> lastLetGo;  // by native code
    bool isSending = false;
};
