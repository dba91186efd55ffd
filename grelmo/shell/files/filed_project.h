#pragma once

#include <functional>

#include "common/windows/files/filed_document.h"

class CMainActions;
class CTickRunner;
class QWidget;
class UserLock;

/// The project, as the life of its file needs it. The show goes on but for the moment in which the project is replaced.
class CFiledProject : public FiledDocument {
public:
    CFiledProject(QWidget &window, const bool &isStarted, CMainActions &commands, CTickRunner &ticker, UserLock &lock)
        : window(window), isStarted(isStarted), commands(commands), ticker(ticker), lock(lock) {}

    /// Asks the user for the first matrix of a new project, and calls `make` with what adds it to the emptied project.
    /// False when he cancels. Without it a new project has the default matrix.
    std::function<bool(bool dmxOutput, const std::function<void(const std::function<void()> &addMatrix)> &make)>
        askFirstMatrix;
    /// Before the windows hear of it.
    std::function<void()> fileOpened;

    void KeepEdits() override;
    void Write(const QString &path, Wish wish, const CFileSaver::Done &done) override;
    FileReport SaveAside(const QString &path) override;
    FileReport Read(const QString &path) override;
    bool Clear(bool asks) override;
    void SetFile(const QString &path, const QString &name) override;
    CFileSaver &Saver() override;
    CChangeCount &Changes() override;
    bool IsReady() const override;
    bool IsHeld() const override;
    bool IsPlaying() const override;
    bool IsUnlocked() override;

private:
    bool MakeAsChosen();

    QWidget &window;
    const bool &isStarted;
    CMainActions &commands;
    CTickRunner &ticker;
    UserLock &lock;
};
