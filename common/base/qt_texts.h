#pragma once

/// Has Qt's own texts (Yes, No, Cancel, the file dialogs, the months of a calendar that opens from now on) speak the
/// language of a column of the text tables.
void SetLanguageOfQt(int language);
