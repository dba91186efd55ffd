#include "tarvik/windows/pages/buttons/button_password.h"

#include "common/base/password.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"

bool AskButtonPassword(QWidget *parent, const QString &password) {
    return MatchesPassword(AskPassword(parent, Translate(Text::Lock), QStringLiteral("Password :")), password);
}
