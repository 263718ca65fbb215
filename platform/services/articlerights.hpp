// Rights to articles that are changed together, which may lie in several warehouses.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <vector>

struct DokumentMagazynowy;

ref warehouseOfArticle(ref article);
bool maySeeStockBefore(const DokumentMagazynowy& count);              // who counts unseen sees neither the stock nor what differs from it
bool mayOpenArticles();                                               // their list, at work in the present warehouse; a refusal is told
std::vector<ref> warehousesOfArticles(int32 marks, ref current = 0);  // of the marked ones, or of the current one when none is marked
std::vector<ref> warehousesOfCompany();
// The right holds in each of them; else the refusal is told.
bool permittedIn(const std::vector<ref>& warehouses, text right, text refusal = "Brak uprawnień!");
