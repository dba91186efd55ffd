#pragma once

#include "common/base/change_count.h"
#include "common/files/file_saver.h"

/// What a program gives to the life of its file (COpenFile): how its document is written, read and cleared, and what
/// the program does meanwhile. GUI thread only.
class FiledDocument {
public:
    FiledDocument() = default;
    virtual ~FiledDocument() = default;
    Q_DISABLE_COPY(FiledDocument)

    enum class Wish {
        ByItself,  // nobody is asked anything
        ByUser,
        Over,  // the user also wants it when the file has changed
    };
    /// The user saves: editors take over what they show, and stay open.
    virtual void KeepEdits() {}
    /// Builds it, has a worker write it with all that belongs to it, and then tells how that went.
    virtual void Write(const QString &path, Wish wish, const CFileSaver::Done &done) = 0;
    /// A copy with all that is unsaved. It is written on return, and the event loop doesn't run meanwhile.
    virtual FileReport SaveAside(const QString &path) = 0;
    /// What is open stays after a failure.
    virtual FileReport Read(const QString &path) = 0;
    /// Puts a new one in its place, whose changes count anew. `asks`: the user chooses what it has, and may cancel;
    /// then false.
    virtual bool Clear(bool asks) = 0;
    /// It has another file, or none: then `name` is what its file would be called.
    virtual void SetFile(const QString &path, const QString &name) = 0;

    virtual CFileSaver &Saver() = 0;
    virtual CChangeCount &Changes() = 0;
    /// What belongs to it and was left out when it was saved.
    virtual bool HasUnsavedParts() const { return false; }
    /// The file that it names, and that is saved with it; empty for none.
    virtual QString Companion() const { return {}; }

    /// The program runs, and isn't busy with replacing or patching it.
    virtual bool IsReady() const = 0;
    /// An editor or a dialog has hold of it.
    virtual bool IsHeld() const = 0;
    virtual bool IsPlaying() const = 0;
    /// May ask for the password of its owner.
    virtual bool IsUnlocked() = 0;
    /// The file that was just refused can be opened after a restart of the program.
    virtual bool NeedsRestart() const { return false; }
    /// Asks the user whether to restart now.
    virtual bool AskToRestart() { return false; }
};
