// The criteria of the article filter. Saved filters keep the fields by name. 0 or an empty text = not set.
#pragma once
#include "platform/values/fields.hpp"

inline constexpr auto articleFilterKey = "ART_BRW", articleRegister = "Artykul";

struct ArticleCriteria : Group {
    static constexpr auto everything = "Wszystko", noIndex = "brak", anyRate = "dowolny", markedContractors = "Zaznaczeni kontrahenci";
    enum Bound : byte { ownLimit, number };  // the article's minimum or maximum stock, or a typed quantity
    enum Fund : int32 { anyFund = -2, noFund = -1 };

    // The words that stand for "not set", in place of blanks.
    void fillBlanks();
    // The name and the code of the branch as they are now: codes change when branches are moved.
    void readBranch();
    // Takes away what would tell, in a few tries, a price or a stock that the user may not see there.
    void keepToRights(ref warehouse, bool stockWithheld = false);

    COLUMN(Text<50>,   NAZWA);
    COLUMN(Text<20>,   RODZAJ);  // blank = the criteria were never set
    COLUMN(ref,        KATEGORIAID);
    COLUMN(Text<30>,   KATEGORIANAZ);  // the category counts while it has a name
    COLUMN(Text<30>,   TYP_INDEKSU);   // what POLE_INDEKSU begins: "katalogowy", "handlowy", "kod kreskowy"
    COLUMN(Text<30>,   POLE_INDEKSU);
    COLUMN(int32,      PLU);  // only carried
    COLUMN(Text<50>,   NAZWACD);
    COLUMN(Text<50>,   NAZWAORYG);

    COLUMN(byte,       CZY_VATS);
    COLUMN(Text<10>,   VATS);
    COLUMN(byte,       CZY_VATZ);
    COLUMN(Text<10>,   VATZ);
    COLUMN(byte,       ODWROTNY);  // reverse charge: 1 without a limit, 2 with one, 3 none

    COLUMN(byte,       CZY_JEDNOSTKA);
    COLUMN(ref,        JEDNOSTKAID);
    COLUMN(Text<30>,   JEDNOSTKANAZ);
    COLUMN(Text<11>,   SWWKW);
    COLUMN(Text<15>,   PKWIU);
    COLUMN(Text<20>,   KOD_KRESKOWY);

    COLUMN(byte,       CZY_CERTYFIKAT);
    COLUMN(date,       DATACERTYFIKATUOD);
    COLUMN(date,       DATACERTYFIKATUDO);

    COLUMN(byte,       CZY_CENAZ);    // purchase price
    COLUMN(Text<10>,   CENA_NB);  // "netto", "brutto"
    COLUMN(Decimal<2>, CENAZOD);
    COLUMN(Decimal<2>, CENAZDO);

    COLUMN(byte,       CZY_STAN);
    COLUMN(Text<30>,   STAN_ILOSC);  // which quantity
    COLUMN(byte,       STANOD);          // Bound
    COLUMN(Text<10>,   ODMINMAX);    // "min", "max"
    COLUMN(Decimal<4>, ODILOSC);
    COLUMN(byte,       STANDO);
    COLUMN(Text<10>,   DOMINMAX);
    COLUMN(Decimal<4>, DOILOSC);
    COLUMN(byte,       MIN_MAX_0);  // only articles whose limits are set
    COLUMN(Text<50>,   LOKALIZACJA);

    COLUMN(byte,       CZY_KONTRAHENT);
    COLUMN(Text<9>,    PRZY_ROZ_KONTRAHENTA);  // "Przychód", "Rozchód"
    COLUMN(Text<49>,   NAZWA_KONTRAHENTA);    // the contractor counts while it has a name
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<1500>, KONTRAHENT_RESPONSE);  // " in (4,7)": the marked contractors; " in (select …)" where they are very many

    COLUMN(Text<50>,   WYROZNIK);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(byte,       CZY_WALUTA);
    COLUMN(Text<50>,   NR_SERII);
    COLUMN(Texts10,    TAB_USE);  // additional fields and their operators
    COLUMN(Texts10,    TAB_OPER);
    COLUMN(byte,       ART_Z_CENAMI_IND);  // only carried
    COLUMN(byte,       ZABLOKOWANY);       // this and the other marks of an article: 1 yes, 2 no

    COLUMN(ref,        TREE_ID_KATEGORII);  // a branch with all below it
    COLUMN(Text<49>,   TREE_NAZWA_KATEGORII);
    COLUMN(byte,       TREE_POZIOM);
    COLUMN(Text<30>,   TREE_KOD);

    COLUMN(Text<50>,   PRODUCENT);
    COLUMN(date,       DATA_PROMOCJI);
    COLUMN(byte,       PRG_LOJAL);
    COLUMN(byte,       AKTYWNY_DLA_SYS_ZEW);
    COLUMN(byte,       ZDJECIE);
    COLUMN(ref,        ID_TABELI);  // an additional table and the condition on it
    COLUMN(std::string, FILTRTABELI);
    COLUMN(byte,       AKCYZA);
    COLUMN(byte,       SKLEPINTERNETOWY);  // the article's DOSTEPNY_W_SKLEPIE_INTER + 1; 5 = in any shop
    COLUMN(Text<19>,   KODCN);
    COLUMN(int32,      ID_FILTRAF8);  // the saved filter that these values came from
    COLUMN(ref,        ID_PRODUCENTA);  // none = PRODUCENT begins the name
    COLUMN(ref,        ID_DOSTAWCY_PREFEROWANEGO);
    COLUMN(byte,       BEZ_DOKUMENTOW);  // 1 warehouse documents, 2 orders, 3 commercial documents
    COLUMN(Text<3>,    KRAJ_POCHODZENIA);

    COLUMN(Text<4>,    JED_WAGI);  // a measure counts only with its unit
    COLUMN(Text<4>,    JED_WYMIARU);
    COLUMN(Decimal<3>, WAGA);
    COLUMN(byte,       WAGA_ZNAK);  // = < <= > >=
    COLUMN(Decimal<3>, WYMIAR_W);
    COLUMN(byte,       WYMIAR_W_ZNAK);
    COLUMN(Decimal<3>, WYMIAR_S);
    COLUMN(byte,       WYMIAR_S_ZNAK);
    COLUMN(Decimal<3>, WYMIAR_G);
    COLUMN(byte,       WYMIAR_G_ZNAK);

    COLUMN(ref,        ID_CENY);             // has a price in that column
    COLUMN(Decimal<2>, NARZUT_CENY);  // per cent over the purchase price
    COLUMN(byte,       ZNAK_CENY);          // < = >
    COLUMN(int32,      ID_FPROM);          // a fund, or Fund
    COLUMN(byte,       DOSTEPNY_W_AUKCJACH);
    COLUMN(date,       DATA_WAZNOSCI);  // some position expires before that day
};

extern ArticleCriteria FA;  // one for all article lists; blank until somebody asks for it

ArticleCriteria defaultArticleCriteria();
// BUDUJFILTRARTYKULU for a list that shows another warehouse than the current one.
// `stockWithheld`: whatever the ordinary right says, as while stock is being taken.
std::string articleCondition(ref warehouse, bool stockWithheld = false);
