// Saved filters, named lists of objects and profiles. List keys: DOKMAG_BRW, DOKHAN_BRW, ZAM_BRW, ART_BRW, KONTR_BRW, DOSTAWA_BRW.
#pragma once
#include "platform/values/fields.hpp"

std::string GRUPADOXML(const Record& group);
void XMLDOGRUPY(text xml, const Record& group);  // unknown fields are ignored, missing ones kept

// Settings that each user keeps for himself under a named definition, which is made when it is missing; 0 = failed.
ref POBIERZIDFILTRAXML(text name, text context, text type, text subsystem);
void POBIERZXMLFILTRUZYTKOWNIKA(ref id, const Record& group);  // the group stays as it is when nothing is kept
void POBIERZXMLFILTRUZYTKOWNIKA(ref id, std::string& values);
bool ZAPISZXMLFILTRUZYTKOWNIKA(ref id, const Record& group);  // false = failed, and the user was told
bool ZAPISZXMLFILTRUZYTKOWNIKA(ref id, text values, text description);

// --- Windows
// Request 4 or 14. Response 1: `criteria` is filled by field name, with the row's id in its ID_FILTRAF8; the row is in MDF.
void LISTAFILTROWAPLIKACJI_BRW(text listKey, const Record& criteria);
// Asks for a name. Request 1 stores a new filter, 2 changes row ID_FILTRAF8. Response 1: stored, ID_FILTRAF8 set.
void FILTRAPLIKACJI_UPD(text listKey, const Record& criteria);

// Lists of articles (`kind` "102") or contractors ("120"); `mode` "4" or "14" chooses. Response 1: the row is in MLO.
void LISTY_OBIEKTOW(text kind, text mode, text = "", ref warehouse = 0);
void LISTY_OBIEKTOW_UPD(int32 kind);   // request 2: the name of the row in MLO
void PROFILE_USTAWIEN_BRW(text type);  // "XML"; request 4, response 1: the row is in PUX
