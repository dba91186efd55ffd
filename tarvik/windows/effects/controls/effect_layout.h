#pragma once

#include <QBoxLayout>

#include "common/widgets/form.h"

// What the editors of effects are laid out with. All of it gets its parent from the layout that it is put into.

constexpr int kEffectMargin = 6;

/// With as much room around the parts as between them. A null stands for free room.
QBoxLayout *NewEffectRow(std::initializer_list<QWidget *> parts, int room = kEffectMargin);
QBoxLayout *NewEffectColumn(std::initializer_list<QWidget *> parts, int room = kEffectMargin);

/// A framed box whose title follows the language.
QWidget *NewEffectBox(const Form::CCaption &title, QBoxLayout *content);
/// Makes one part of several, without a frame.
QWidget *NewEffectPane(QLayout *content);
