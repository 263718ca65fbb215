#include "platform/services/filters.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/xml.hpp"

std::string GRUPADOXML(const Record& group) { return toXml(group); }
void XMLDOGRUPY(text xml, const Record& group) { fromXml(xml, group); }

ref POBIERZIDFILTRAXML(text name, text context, text type, text subsystem)
{
    const std::string named = sqlText(" from TORVAN_DEFINICJA_FILTRA where NAZWA_KONTEKSTU={} and NAZWA={} and TYP={} and PODSYSTEM={}",
                                      context, name, type, subsystem);
    if (const ref known = one<ref>("select ID_FILTRA" + named)) return known;
    runOrWarn(sqlText("insert into TORVAN_DEFINICJA_FILTRA (NAZWA, NAZWA_KONTEKSTU, TYP, PODSYSTEM) select {}, {}, {}, {}", name, context,
                      type, subsystem)
              + " where not exists (select 1" + named + ")");
    return one<ref>("select ID_FILTRA" + named);
}

void POBIERZXMLFILTRUZYTKOWNIKA(ref id, std::string& values)
{
    values = one<std::string>("select DEFINICJA from TORVAN_FILTR_UZYTKOWNIKA where ID_FILTRA={} and ID_FIRMY={} and ID_UZYTKOWNIKA={}", id,
                              GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA);
}

void POBIERZXMLFILTRUZYTKOWNIKA(ref id, const Record& group)
{
    std::string kept;
    POBIERZXMLFILTRUZYTKOWNIKA(id, kept);
    if (!kept.empty()) fromXml(kept, group);
}

bool ZAPISZXMLFILTRUZYTKOWNIKA(ref id, const Record& group) { return ZAPISZXMLFILTRUZYTKOWNIKA(id, toXml(group), ""); }

bool ZAPISZXMLFILTRUZYTKOWNIKA(ref id, text values, text description)
{
    return id
           && runOrWarn("insert or replace into TORVAN_FILTR_UZYTKOWNIKA (ID_FILTRA, ID_FIRMY, ID_UZYTKOWNIKA, DEFINICJA, OPIS_DEFINICJI)"
                        " values ({}, {}, {}, {}, {})",
                        id, GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, values, description);
}
