// What the windows of this library leave for each other.
#include "dokument/analyses.hpp"
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"

OrderTypes TypyZamowien;
PositionCriteria GLOFP, GLOFPZ;
MarkupForecast ParametryPrognozyNarzutu;

// One a thread, or two open forms would take each other's.
constinit thread_local CreditLeft PozostalyLimitKupiecki;
constinit thread_local PositionContext KontekstPozycjiDokumentu;
