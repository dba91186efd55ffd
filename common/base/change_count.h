#pragma once

#include <QtGlobal>

/// The changes of a document since it was opened or made. Whoever changes it adds one; whoever has written its file
/// says up to which count the file holds them.
class CChangeCount {
public:
    void Add() { made = ++count; }
    /// For what only plays or is chosen: the file holds that, too, but nobody has made it.
    void AddPassing() { ++count; }
    quint64 Count() const { return count; }

    void SetSaved() { saved = count; }
    void SetSaved(quint64 upTo) { saved = upTo; }
    bool HasUnsaved() const { return count != saved; }
    /// Of what somebody has made or changed.
    bool HasUnsavedWork() const { return made > saved; }

private:
    quint64 count = 0, made = 0, saved = 0;
};
