/*
 * Gives the labelled sections that the phone's bar offers for a few apps, in the order in which
 * they should be taken when room is short.
 */
import { lang } from '#core/language.ts';
import type { FooterPlace } from './footer-tabs.ts';

const place = (sectionId: string, english: string, swahili: string) => ({ sectionId, label: lang(english, swahili) });

/** The places most used inside an app, which come first in a member's bar. */
export function placesInside(appKey: string): FooterPlace[] {
  // Built anew at each call, so the labels are asked of lang each time.
  const places: Record<string, FooterPlace[]> = {
    accounting: [
      place('invoices', 'Invoices', 'Ankara'),
      place('expenses', 'Expenses', 'Matumizi'),
      place('customers', 'Customers', 'Wateja'),
    ],
    inventory: [place('products', 'Products', 'Bidhaa'), place('movements', 'Movements', 'Mabadiliko')],
    hr_payroll: [place('employees', 'Employees', 'Wafanyakazi'), place('leave', 'Leave', 'Likizo')],
    microfinance: [place('clients', 'Clients', 'Wateja'), place('loans', 'Loans', 'Mikopo')],
  };
  // An app without an entry has no places, which callers get as an empty list.
  return places[appKey] ?? [];
}
