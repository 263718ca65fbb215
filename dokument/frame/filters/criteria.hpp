// The criteria of both document filters. Saved filters keep the fields by name. 0 or an empty text = not set.
// Texts are looked for as parts unless said otherwise; of the three-way choices 1 means yes and 2 no.
#pragma once
#include "platform/values/fields.hpp"

namespace document_filter {

inline constexpr ref marked = -1;                  // in place of an id: those that the user has marked
inline constexpr auto fullRange = "pełny zakres";  // the period that sets no bounds, as an empty one does
inline constexpr auto positionRegister = "Pozycja_dokumentu_magazynowego";

struct DocumentCriteria : Group {
    enum TypeChoice : byte { anyType, bySignature, byKind };
    enum Posting : byte { anyPosting, sent, postedThere, notPostedThere, toBePosted };  // there: in the accounting program

    COLUMN(byte,       WG_TYPU_SYGN);  // TypeChoice
    COLUMN(Text<5>,    SYGN);
    COLUMN(Text<20>,   TYP);
    COLUMN(ref,        ASORTYMENT);  // an article, or `marked`
    COLUMN(ref,        KATEGORIA);
    COLUMN(ref,        KATEGORIA_TREE);
    COLUMN(byte,       FLAGAKWOTA);  // the bounds of the value apply
    COLUMN(byte,       BRUTTO);
    COLUMN(Decimal<2>, KWOTAOD);
    COLUMN(Decimal<2>, KWOTADO);
    COLUMN(Text<200>,  UWAGI);
    COLUMN(Text<200>,  UWAGI_POZYCJI);
    COLUMN(Text<30>,   NUMER_DOK);
    COLUMN(Text<30>,   NUMER_ZAM);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(Texts10,    TAB_USE);  // additional fields of documents and of positions, and their operators
    COLUMN(Texts10,    TAB_USE_POZ);
    COLUMN(Texts10,    TAB_OPER);
    COLUMN(Texts10,    TAB_OPER_POZ);
    COLUMN(Text<100>,  KOD_EGZEMPLARZOWY);  // its beginning
    COLUMN(Text<29>,   NR_SERII);
    COLUMN(Text<20>,   WYROZNIK);
    COLUMN(ref,        ID_TABELI);  // an additional table and the condition on it
    COLUMN(std::string, FILTRTABELI);
    COLUMN(byte,       ZAKSIEGOWANYFK);  // Posting
    COLUMN(byte,       MARZOWY);
    COLUMN(int32,      ID_FILTRAF8);    // the saved filter that these values came from
    COLUMN(byte,       DO_KSIEGOWANIA);  // only carried along in saved filters
    COLUMN(Text<20>,   DATAVATOKRES);
};

struct WarehouseCriteria : DocumentCriteria {
    static constexpr auto listKey = "DOKMAG_BRW", owner = "Dokument_magazynowy";

    COLUMN(byte,     FAKTUROWANE);
    COLUMN(byte,     WYCENA);  // 1 at purchase prices, 2 at sale prices
    COLUMN(Text<30>, NUMER_DOK_HAN);
    COLUMN(Text<30>, NUMER_ZLE);
    COLUMN(Text<30>, NUMER_SAD);
    COLUMN(ref,      ID_MAGAZYNU_DOC);
    COLUMN(date,     DATA_WAZNOSCI);
    COLUMN(Text<30>, NUMER_WZ_RO);
    COLUMN(byte,     RO_DM);  // that number is 0 an RO's, 1 that of the document which an RO settles
    COLUMN(byte,     DM_FZAL);
    COLUMN(byte,     WZ_WZK);             // of each chain of corrections only the last document
    COLUMN(byte,     DO_ZAFAKTUROWANIA);  // 1 invoiced, 2 to be invoiced, 3 overdue
    COLUMN(Text<49>, ODEBRAL);
    COLUMN(byte,     AKCYZA);      // 1 not subject, 2 with delivery documents, 3 without them
    COLUMN(byte,     DHTYP_DATY);  // the invoice's day 0 of sale, 1 of issue
    COLUMN(Text<19>, DHZAKRESOKRES);
    COLUMN(date,     DHZAKRESDATAOD);
    COLUMN(date,     DHZAKRESDATADO);
    COLUMN(date,     DATA_VAT_OD);
    COLUMN(date,     DATA_VAT_DO);
    COLUMN(Text<50>, FORMA_DOSTAWY);  // its whole name
};

struct CommercialCriteria : DocumentCriteria {
    static constexpr auto listKey = "DOKHAN_BRW", owner = "Dokument_handlowy";
    enum Series : byte { anySeries, serial, ofTemplate, corrected };

    COLUMN(byte,     FISKALNY);
    COLUMN(Text<50>, FORMA_PLAT);   // its whole name
    COLUMN(byte,     STAN_TRANSAKCJI);  // 1 settled, 2 partly, 3 not at all
    COLUMN(byte,     TRYB_SUMOWANIA);   // 1 net, 2 gross
    COLUMN(ref,      ID_MAGAZYNU);       // a warehouse, or `marked`
    COLUMN(Text<30>, NUMER_PARAGONU);
    COLUMN(byte,     ZAM_KLIENTA);      // NUMER_ZAM is the customer's own number
    COLUMN(Text<19>, ZAKRESOKRES);  // days of sale or purchase
    COLUMN(date,     ZAKRESDATAOD);
    COLUMN(date,     ZAKRESDATADO);
    COLUMN(Text<19>, WPLYWOKRES);  // days of the warehouse documents
    COLUMN(date,     WPLYWDATAOD);
    COLUMN(date,     WPLYWDATADO);
    COLUMN(byte,     TROJSTRONNYUE);
    COLUMN(byte,     POTWIERDZONYUE);
    COLUMN(byte,     ZALICZKOWY);  // place in the list of kinds of advance invoices
    COLUMN(byte,     DOKSER);      // Series
    COLUMN(Text<30>, NRSZABLONU);
    COLUMN(byte,     Z_SADU);
    COLUMN(byte,     KOSZTYDODATKOWE);
    COLUMN(byte,     UPROSZCZONY);
    COLUMN(byte,     ODWROTNY);
    COLUMN(byte,     ZALICZKA_ODROCZONA);
    COLUMN(date,     DATAVATOD);
    COLUMN(date,     DATAVATDO);
    COLUMN(Text<20>, DATA_OTRZYMANIA_OKRES);
    COLUMN(date,     DATA_OTRZYMANIA_OD);
    COLUMN(date,     DATA_OTRZYMANIA_DO);
    COLUMN(byte,     DOK_ZABLOKOWANE);
};

// As last confirmed; one for all lists of their kind.
extern WarehouseCriteria GLOFM;
extern CommercialCriteria GLOFH;

// Conditions over alias A, the view of the documents. Empty = all.
std::string BudujFiltrDokMag(const WarehouseCriteria&);
std::string BudujFiltrDokHandl(const CommercialCriteria&);

}
