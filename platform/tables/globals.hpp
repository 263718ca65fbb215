// Values that windows and libraries share. One window thread runs at a time, so they need no locks. What nobody
// fills is 0 or empty.
#pragma once
#include "platform/values/fields.hpp"
#include "platform/values/queue.hpp"
#include <array>

// --- One a thread
extern constinit thread_local byte GLOBALREQUEST;   // what the next window is asked to do; it takes and clears it
extern constinit thread_local byte GLOBALRESPONSE;  // 1 completed, 2 cancelled
extern constinit thread_local int32 VCRREQUEST;     // next or previous record, asked from inside a form

// --- One a process: rows and groups
struct CompanyAccount : Group {
    COLUMN(Text<3>, SYM_WAL);
    COLUMN(ref,     ID_RACHUNKU);
};
struct OrderState : Group {  // RODZAJ 1 and AKTYWNY 0 are not offered by hand
    COLUMN(Text<1>, LITERA);
    COLUMN(byte,    RODZAJ);
    COLUMN(byte,    AKTYWNY);
};
struct CallingDocument : Group {  // the document that asks the article list for an article
    COLUMN(ref,     ID_DOKUMENTU);
    COLUMN(ref,     ID_TYPU);
    COLUMN(Text<3>, RODZAJ);  // DM, DH, ZAM, REM
    COLUMN(Text<4>, SYGNATURA);
    COLUMN(int32,   UZYCIE);       // kind of marks
    COLUMN(date,    deliveriesOf);  // those up to that day may be chosen; 0 = none
};
struct LinkedDocuments : Group {  // what the assistant of linked documents shows
    COLUMN(Text<101>, ID);
    COLUMN(Text<101>, ID2);
    COLUMN(byte,      RODZAJ);   // 1 commercial document, 2 warehouse document, 3 order
    COLUMN(int32,     UZYCIE);  // kind of marks
    COLUMN(Text<151>, TYTUL);
    COLUMN(Text<500>, OPIS);
};

// --- One a process: values
namespace GLO {
// The session, written at login.
extern ref ID_FIRMY, ID_MAGAZYNU, ID_UZYTKOWNIKA, ID_PRACOWNIKA, ID_KASY;
extern std::string NAZWA_MAGAZYNU, NAZWA_PRACOWNIKA;
extern Text<3> WAL_BAZOWA;
extern ref ID_KONTA_BANKOWEGO, ID_KONTA_MAGAZYNU;   // default account of the company and of the warehouse; the second wins
extern Queue<CompanyAccount> KOLRACHBANK;           // accounts by currency; win over both
extern byte MP, METODA_KASOWA;                      // small taxpayer, cash-basis VAT: copied to new sales
extern const std::array<text, 13> TABLICAMIESIECY;  // names from [1] on
extern std::string ILOSCARTBEZPRZECINKA;            // "Tak": quantities without decimals
extern byte WARIANTDEDYKOWANY;                      // special edition, 0 = none
extern byte WSPOLPRACAZRAKSEM;                      // 1 = outside accounting
extern byte SKLEPINTERNETOWY, CROSS;                // 1 = web shop, cartons
extern std::string TORVAN_WYROZNIK_SYNCHRONIZACJI;  // mark of this installation in synchronised rows

// Looks and folders.
extern int32 CONTR_LIST_HEIGHT, CONTR_LIST_FONT_SIZE;
extern std::string CONTR_LIST_FONT;
extern byte TOOLTIPTYPE;                       // 2 = tips of our own
extern byte RIBBONOKNAMAX;                     // 0 = windows do not open maximised
extern std::string LOCALPATH, PATH, PATH_INI;  // the program's folder, INI file of window positions
extern std::string CUTEMP, CUDOCUMENTS;        // the user's folders; empty = the current one
extern std::string OWNERNAME;                  // how printouts reach the database
extern int32 WATEKAPP;                         // thread of the host that takes events
extern byte ISINTERNETCONNECTION;

// From one window to the next. "Taken": the reader empties it when it opens.
extern Text<100> KONTEKST;                         // taken
extern Text<50> KONTEKST_ARTYKULU;                 // taken
extern int32 KONTEKST_GNIAZDO;                     // 1 = an extension slot opens the window; taken
extern Text<100> KONTRAHENT_RESPONSE;              // empty = one contractor, in the buffer; else " in (select …)"
extern Text<100> ARTYKUL_RESPONSE;                 // the same for articles
extern int32 ARTYKUL_THREAD, ARTYKUL_CALL_THREAD;  // of the open article list, of the window that asks it
extern ref ID_REK_REQUEST;                         // article to open on; taken
extern CallingDocument DOKUMENTGRUPA;
extern byte BRWOPENING, FORMARTOPENED;  // 1 while the article list opens, while an article's form is open
extern ref ID_ARTYKULU_WSKAZANEGO;      // article that the order form highlights

// Dates that all lists show, and those of the one window that asked. ZAKRESPOS 0 and 1 = all dates.
extern byte ZAKRESPOS, ZAKRESPOS_LOC;
extern date DATA_OD, DATA_DO, DATA_OD_LOC, DATA_DO_LOC;
extern Text<20> ZAKRES, ZAKRES_LOC;
extern Text<100> ZAKRESOPIS;

extern Text<300> LASTURL;  // address that the host opens
extern LinkedDocuments ASYSTENTGRUPA;
extern byte EXECRAPTRYBCICHY;               // 1 = the next printout asks nothing; taken
extern byte TRWAODCZYTZDJECIA;              // 1 = a picture is being read, new rows wait
extern ref ID_MAGAZYNU_LAST, ID_KATEGORII;  // the article list's warehouse (0 when closed), category chosen last

// Looked up once; emptied when the company or the warehouse changes.
extern ref ID_KONTR_SPRZEDAZY;  // contractor "Sprzedaż detaliczna"
extern ref ID_TYPU_PARAGONU;
extern Text<50> TORVAN_MIEJSCE_WYSTAWIENIA;
extern Queue<OrderState> KOLEJKASTATUSOWZAMOWIEN;
}

// --- One a process: groups and queues
struct PrintoutParameters : Group {  // cleared whole before each use
    COLUMN(Text<65535>, WARUNEK);    // filter of the list, fields with the buffer's prefix
    COLUMN(Text<65535>, FILTR);      // SQL condition of the list, after a "+"
    COLUMN(Text<199>,   KOLEJNOSC);
    COLUMN(ref,         ID);
    COLUMN(Text<100>,   OPIS);  // a number or a signature
};
extern PrintoutParameters PARAMETRYRPORTUG;

struct NewTask : Group {
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(ref,      ID_KONTAKTU);
    COLUMN(Text<99>, TEMAT);
    COLUMN(Text<99>, OPIS);
};
extern NewTask GENNOSTREL;

struct AccessConditions : Group {  // SQL over alias A that narrows what the user sees; empty = all
    COLUMN(std::string, DOKUMENTY_MAGAZYNOWE);
    COLUMN(std::string, DOKUMENTY_HANDLOWE);
    COLUMN(std::string, ZAMOWIENIA);
    COLUMN(std::string, ROZRACHUNKI);
};
extern AccessConditions FILTRYDOSTEPU;

struct UnapprovedDocument : Group {  // left open by the user last time
    COLUMN(int16, RODZAJ);           // 1 warehouse document, 2 commercial document or order, 11 warehouse correction
    COLUMN(ref,   ID);
};
extern Queue<UnapprovedDocument> DOKNIEZATWQ;

struct LabelColours : Group {
    COLUMN(ref,   ID_ETYKIETY);
    COLUMN(int32, KOLOR_NAPISU);
    COLUMN(int32, KOLOR_TLA);
};
extern Queue<LabelColours> ETYKIETYTABDOD;

struct VatRate : Group {
    COLUMN(Text<3>,    KOD);
    COLUMN(Decimal<2>, STAWKA);
};
extern Queue<VatRate> VATQ;  // active rates

struct OrderStateMark : Group {
    COLUMN(Text<1>,  LITERA);
    COLUMN(int32,    ZNACZNIK);  // 1 chosen in the filter, 2 not
    COLUMN(Text<40>, NAZWA);
};
extern Queue<OrderStateMark> Q_STATUSY;

// Filter trees beside the lists, loaded once: 0 in …_LOADED makes the next list load them again.
struct TreeNode : Group {
    COLUMN(Text<50>,  NAZWA);
    COLUMN(int32,     IKONA);
    COLUMN(int32,     POZIOM);  // negative while collapsed
    COLUMN(Text<31>,  KOD);  // place in the tree, by which nodes are found
    COLUMN(int32,     NUMER);
    COLUMN(Text<200>, WARUNEK);  // SQL over alias A
    COLUMN(Text<5>,   SYGNATURA);  // document type that the node gives a new document
    COLUMN(ref,       ID);             // category
};
extern Queue<TreeNode> DOKMAG_DRZEWKO, DOKHANDL_DRZEWKO, ZAM_DRZEWKO, KONTR_DRZEWKO, ART_DRZEWKO, ART_DRZEWKOTREE;
extern byte DOKMAG_DRZEWKO_LOADED, DOKHANDL_DRZEWKO_LOADED, ZAM_DRZEWKO_LOADED, KONTR_DRZEWKO_LOADED, ART_DRZEWKO_LOADED;

extern byte ART_STANYZEROWE_POKAZUJ;  // article lists: only what is available
