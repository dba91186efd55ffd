#pragma once

#include <QWidget>
#include <functional>

/// What the scene editor shows in place of its layers, until the user ends it with one of three buttons.
class CEditorPane : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;

    virtual void Ok();
    void OkClose();
    virtual void Cancel();
    /// Ok and Cancel end one that is shown within it first.
    virtual bool HasInnerEditor() const { return false; }
    /// What is half done becomes part of what is edited, which is about to be kept.
    virtual void Complete() {}
    /// The edit is over, also where the owner ends it. No signal.
    void Leave(bool keep);
    /// Whether it holds other than when Remember was called.
    virtual bool IsChanged() const = 0;
    virtual void Remember() = 0;
    /// The current selection has changed.
    virtual void Restart() = 0;

    /// Makes the field in which the user is typing report its value. The buttons don't: they take no focus.
    void FinishTyping();

    /// Asked before the user's Ok counts. False when he has to go on, or wants to.
    std::function<bool()> mayKeep = [] { return true; };

    /// The owner may show it below the pane, where nothing scrolls.
    QWidget *ButtonBar() const { return buttonBar; }

signals:
    void ok();
    void okClose();
    void cancel();

protected:
    /// Ok and close, Ok, Cancel, at the right end.
    QWidget *CreateButtonBar();
    /// The content above the button bar.
    void SetContent(QLayout *content);
    virtual void OnLeave(bool /*keep*/) {}

private:
    QWidget *buttonBar = nullptr;
};
