/*
 * Takes scenes, matrices, selections, transitions and shapes out of the open project, and adds
 * copies of scenes and new shapes. Other parts hold plain pointers to scenes and transitions, so
 * the mapper, time lines, trigger buttons and the like let go first and the list gives the object
 * up last. A matrix is known by its number instead: selections and scenes are told after it has
 * left the layout, when the ones behind it have moved up.
 */
#include "grelmo/project/project_editing.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"
#include "grelmo/project/scenes/fixture_moves.h"

bool CProjectEditing::RemoveScene(int index) {
    CMatrixScene *scene = project.content.scenes.At(index);
    if (!scene || project.playSlots.UsesScene(*scene)) {
        return false;
    }
    GetMapper().SceneGone(*scene);
    project.content.timeLines.ForgetScene(*scene);
    for (const auto &button : project.content.triggerButtons) {
        button->ForgetScene(*scene);
    }
    project.content.scenes.Take(index);
    return true;
}

bool CProjectEditing::DuplicateScene(int index) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    return scene && project.content.scenes.Append(scene->Duplicate());
}

bool CProjectEditing::RemoveMatrix(int index) {
    ProjectContent &content = project.content;
    // A wrong index has to stop here, as CFixtureMoves::Remove uses the matrix without a null
    // test.
    if (!content.layout.matrices.IsValid(index) || project.playSlots.HasItems()) {
        return false;
    }
    GetMapper().MatrixGone(index);
    // Refers to the layout and reads the patches of the matrices in it, so it must be done before
    // Take. Only with the matrix still there can it tell the channels that go from those that
    // another flat matrix also shows.
    CFixtureMoves moves(content.layout);
    moves.Remove(index);
    moves.Apply(project);
    content.layout.matrices.Take(index);
    // Time blocks and trigger entries that keep nothing of other matrices play nowhere.
    content.ForEachSelection([&](CMatrixSelection &selection) { selection.ForgetMatrix(index, content.layout); });
    // Backwards, because a removal moves the later ones down: if 1 and 2 are both without an area,
    // an upward loop would take out 1 and step over the other.
    for (int i = content.selections.Count() - 1; i >= 0; i--) {
        if (!content.selections.At(i)->HasArea()) {
            RemoveSelection(i);
        }
    }
    project.choices.WorkSelection().ForgetMatrix(index, content.layout);
    project.choices.WholeSelection().RemoveParts(index);
    for (const auto &scene : content.scenes) {
        scene->ForgetMatrix(index, content.layout);
    }
    project.UpdateMatrices();
    return true;
}

void CProjectEditing::ClearMatrices() {
    project.Layout().matrices.Clear();
    project.Layout().custom3D = {};
    project.UpdatePatch();
    project.choices.RebuildWholeSelection();
}

void CProjectEditing::RemoveTriggerButton(int index) {
    project.content.triggerButtons.Take(index);
}

void CProjectEditing::RemoveSelection(int index) {
    // Already out of the list, the selection lives on until this block ends, so that choices can
    // still be given a valid reference. A null pointer means that there was nothing at the index.
    if (const std::unique_ptr<CMatrixSelection> selection = project.content.selections.Take(index)) {
        project.choices.Forget(*selection);
    }
}

void CProjectEditing::RemoveTransition(int index) {
    CTransition *transition = project.content.transitions.At(index);
    if (!transition) {
        return;
    }
    GetMapper().TransitionGone(*transition);
    project.choices.Forget(*transition);
    // Unlike a scene, a transition may go while it is in use: the playing items drop it instead of
    // blocking the removal.
    project.playSlots.ForEachItem([transition](CSceneRenderer &item) { item.ForgetTransition(*transition); });
    project.content.timeLines.ForgetTransition(*transition);
    for (const auto &button : project.content.triggerButtons) {
        button->ForgetTransition(*transition);
    }
    project.content.transitions.Take(index);
}

bool CProjectEditing::AddCustomShape(const QString &path, const QColor &key, int tolerance) {
    const QImage shape = MakeShapeMask(path, key, tolerance);
    if (shape.isNull()) {
        return false;
    }
    project.choices.SetSelectionShape(project.shapes.Append(shape));
    return true;
}

bool CProjectEditing::RemoveCustomShape(int index) {
    if (!project.shapes.Remove(index)) {
        return false;
    }
    // Shared by the content's selections and the two that choices keeps; a selection with a
    // different shape gets its own value back.
    const auto forget = [index](CMatrixSelection &selection) {
        selection.shape = selection.shape == index ? CMatrixSelection::kNoShape : selection.shape;
    };
    project.content.ForEachSelection(forget);
    forget(project.choices.WholeSelection());
    forget(project.choices.WorkSelection());
    project.playSlots.ForEachItem([index](CSceneRenderer &item) { item.ForgetShape(index); });
    GetMapper().ViewsOutdated(View::Shape);
    project.choices.RefreshPlaySelection();
    return true;
}
