#pragma once

#include "platform/base/text/String.h"

/// The path that was typed, or pasted as other programs copy it: in quotes, or as an address (file://…). `~` is the
/// user's own folder. What is there under exactly this text is meant as it stands.
CString PathMeantBy(const CString& typed);
