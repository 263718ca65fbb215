// What the windows of this library leave for each other.
#include "dokument/analyses.hpp"
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "platform/services/session.hpp"

OrderTypes TypyZamowien;
PositionCriteria GLOFP, GLOFPZ;
const OfUser positionFilter{GLOFP}, orderPositionFilter{GLOFPZ};
MarkupForecast ParametryPrognozyNarzutu;
const OfUser markupForecast{ParametryPrognozyNarzutu};

// One a thread, or two open forms would take each other's.
constinit thread_local CreditLeft PozostalyLimitKupiecki;
constinit thread_local PositionContext KontekstPozycjiDokumentu;
