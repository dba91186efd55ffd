/*
 * Opens the common password box under the lock text and lets a callback compare what is typed with
 * `password`.
 */
#include "tarvik/windows/pages/buttons/button_password.h"

#include "common/base/password.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"

bool AskButtonPassword(QWidget *parent, const QString &password) {
    return AskPassword(parent, Translate(Text::Lock), {},
                       [&password](const QString &typed) { return MatchesPassword(typed, password); });
}
