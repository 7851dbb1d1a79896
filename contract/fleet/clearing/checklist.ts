import type { ChecklistItem } from './clearing-records.ts';

const DOCUMENTS = {
  bill_of_lading: 'Bill of lading / AWB',
  commercial_invoice: 'Commercial invoice',
  packing_list: 'Packing list',
  certificate_of_origin: 'Certificate of origin',
  authorisation_letter: 'Authorisation letter',
};

/** What every shipment needs, and a new job starts with. */
export function standardChecklist(status = 'pending'): ChecklistItem[] {
  return Object.entries(DOCUMENTS).map(([key, label]) => ({ key, label, status }));
}
