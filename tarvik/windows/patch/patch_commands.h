#pragma once

#include <functional>

#include "tarvik/document/patching/patch_entry.h"

class CPatchCopy;
class CPatchSelection;
class CProfileChooser;
class QWidget;

/// What the user does to the working copy of the patch, with the questions and the dialogs that belong to it.
class CPatchCommands {
public:
    CPatchCommands(CPatchCopy &patch, CPatchSelection &selection, CProfileChooser &chooser, QWidget &window);
    Q_DISABLE_COPY(CPatchCommands)

    // --- New fixtures, of the chosen profile

    void Patch(int position, int count, int offset);
    void NewMatrix(int position);

    // --- The selected ones

    void Copy();
    bool CanPaste() const { return !clipboard.isEmpty(); }
    void Paste(int universe);
    void Rename();
    void Remove();
    void Invert(bool CPatchEntry::*axis);
    /// Lays the matrix of the last one out again, or makes one of single fixtures.
    void EditMatrix();
    /// Null when they don't all have the same.
    const CFixtureProfileData *CommonProfile();

    // --- The chosen profile in place of another

    void UpdateSelectedProfiles();
    void OfferProfileUpdate(CPatchEntry &entry);
    /// After its file was saved: for all fixtures that come from that file.
    void AskUpdateProfiles();

private:
    struct MatrixRequest;

    void MakeMatrixOfSelection();
    void LayOutAgain(CPatchItem &item);
    /// `use` gets the plan while the dialog closes, since the one for the patch may be next, and the profile, which is
    /// another when the user has moved its beams.
    void AskForPlan(CFixtureProfileData &profile, const MatrixRequest &request,
                    const std::function<void(CFixtureProfileData &profile, const MatrixPlan &plan)> &use);
    void ReportRoom(bool wasEnough);
    void ApplyProfile(const PatchEntries &entries);

    CPatchCopy &patch;
    CPatchSelection &selection;
    CProfileChooser &chooser;
    QWidget &window;
    PatchEntries clipboard;  // emptied whenever entries may end
};
