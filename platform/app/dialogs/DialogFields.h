#pragma once

// Moves one control's value to or from a member, inside DoDataExchange; and checks it on the way to the member. A value
// that is refused is explained to the user, gets the keyboard, and ends the exchange.

#include "platform/app/dialogs/DataExchange.h"

/// Ties the object to the dialog's control; the member is from then on that control.
void DDX_Control(CDataExchange* exchange, int id, CWnd& control);

void DDX_Text(CDataExchange* exchange, int id, CString& value);
void DDX_Text(CDataExchange* exchange, int id, BYTE& value);
void DDX_Text(CDataExchange* exchange, int id, short& value);
void DDX_Text(CDataExchange* exchange, int id, int& value);
void DDX_Text(CDataExchange* exchange, int id, UINT& value);
void DDX_Text(CDataExchange* exchange, int id, LONGLONG& value);
void DDX_Text(CDataExchange* exchange, int id, ULONGLONG& value);
void DDX_Text(CDataExchange* exchange, int id, float& value);
void DDX_Text(CDataExchange* exchange, int id, double& value);

void DDX_Check(CDataExchange* exchange, int id, int& value);
/// Of the group that begins with `id`: the place of the checked button, -1 when there is none.
void DDX_Radio(CDataExchange* exchange, int id, int& value);
void DDX_LBIndex(CDataExchange* exchange, int id, int& index);
void DDX_LBString(CDataExchange* exchange, int id, CString& value);
void DDX_LBStringExact(CDataExchange* exchange, int id, CString& value);
void DDX_CBIndex(CDataExchange* exchange, int id, int& index);
void DDX_CBString(CDataExchange* exchange, int id, CString& value);
void DDX_CBStringExact(CDataExchange* exchange, int id, CString& value);
void DDX_Scroll(CDataExchange* exchange, int id, int& position);

/// These follow the exchange of the value they check.
void DDV_MaxChars(CDataExchange* exchange, const CString& value, int most);
void DDV_MinMaxInt(CDataExchange* exchange, int value, int least, int most);
void DDV_MinMaxUInt(CDataExchange* exchange, UINT value, UINT least, UINT most);
void DDV_MinMaxDouble(CDataExchange* exchange, double value, double least, double most);
