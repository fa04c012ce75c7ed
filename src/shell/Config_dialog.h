#pragma once

#include <string>
#include <vector>

#include "host/Record.h"

// The texts and sizes of toasts and confirm dialogs.
namespace Config_dialog {
// {text, width, height}; the arguments fill the text's placeholders.
Record getPushTipsData(const std::string& id, const std::vector<Record>& arguments = {});
const Record& getErrTipsData(const std::string& errorCode); // empty when the code has no text
const Record& getFrameDialogData(const std::string& id);    // for Dialog_frameIcon
const Record& getContentIdx();                              // currency key to its display name
const Record& getTitleNameText(const std::string& titleId); // empty for an unknown title
} // namespace Config_dialog
