import { detailText } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { nameKey } from '#contract/name-key.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import { fillsHaulageForms, keepsFleetRecords } from '#server/fleet/form-keepers.ts';
import { alsoOpen } from '#server/platform/also-open.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Address } from '#server/platform/route.ts';
import { liveActions } from '../action-records.ts';
import { requireRole } from '../shared-mode/mode-rights.ts';
import { crushingAccess, usesCrushing } from './crushing-rights.ts';

/** Opens a route to the members of a quarry who record `flow`, whose form picks from it, and to `others`. */
function openFor(flow: string, address: Address, others: (context: MemberContext) => boolean = () => false): void {
  alsoOpen(address, {
    modules: ['manufacturing', 'tarvolt360'],
    admits: (context) => (usesCrushing(context) && crushingAccess(context).records(flow)) || others(context),
  });
}

openFor(TYPE.pass, 'GET /accounting/customers');
openFor(TYPE.pass, 'POST /accounting/customers');
openFor(TYPE.fuel, 'GET /accounting/vendors');
openFor(TYPE.fuel, 'POST /accounting/vendors', keepsFleetRecords);

/** All that a quarry's member may read of the documents: the invoices that gate passes name, for the commission. */
shareDocuments({
  lists(context, documentType) {
    if (documentType !== 'invoice' || !usesCrushing(context)) return undefined;
    requireRole(crushingAccess(context).runs('salesperson-commission'));
    const named = new Set(
      liveActions(context, TYPE.pass).map(({ details }) => nameKey(detailText(details, 'Invoice ref'))),
    );
    return ({ invoiceId, referenceNumber }) => named.has(nameKey(referenceNumber)) || named.has(nameKey(invoiceId));
  },
});

/** Whether someone who reaches the fleet only through a plant may write this: its tanks and costs belong to two forms. */
export function keepsInFleet(context: MemberContext, recordType: string): boolean {
  const { records } = crushingAccess(context);
  if (recordType === 'maintenance') return records(TYPE.cost);
  return recordType.startsWith('fuel_tank') ? records(TYPE.fuel) : fillsHaulageForms(context);
}

const isMoney = (key: string) => /amount|cost|valueTzs|(daily|weekly|monthly)Rate/i.test(key);

/** The plants' forms send trips without sums, which are the fleet's to enter: they are paid from cash. */
export function requireOwnFields(context: MemberContext, recordType: string, fields: object): void {
  if (recordType !== 'trip' || holdsModule(context, ['tarvolt360'])) return;
  requireRole(!Object.entries(fields).some(([key, value]) => isMoney(key) && value));
}

/** The fleet's records, as someone who reaches them only through a plant may see them. */
export function fleetRowsFor(context: MemberContext, rows: object[]): object[] {
  if (holdsModule(context, ['tarvolt360']) || crushingAccess(context).seesPrices) return rows;
  return rows.map((row) => Object.fromEntries(Object.entries(row).filter(([key]) => !isMoney(key))));
}
