// What the windows of this library leave for each other.
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"

NewDocumentPresets UstawieniaNowegoDokumentu;
OrderTypes TypyZamowien;
PositionCriteria GLOFP, GLOFPZ;
MarkupForecast ParametryPrognozyNarzutu;

// One a thread, or two open forms would take each other's.
constinit thread_local CreditLeft PozostalyLimitKupiecki;
constinit thread_local PositionContext KontekstPozycjiDokumentu;
constinit thread_local AdvanceChain GLOFZAL;
constinit thread_local byte ZmianaCenNaAktualneDM = 0, ZmianaCenNaAktualneDH = 0, OdswiezZaznaczeniaDM = 0;
constinit thread_local byte OdswiezZaznaczeniaDH = 0, TrybKorektyFR = 0;
