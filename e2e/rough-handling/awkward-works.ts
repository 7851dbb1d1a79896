/*
 * Fills a company with production, coffee and quarry records that carry the awkward names and
 * amounts in nearly every field. Each entry pairs a record type with its details, and the entries
 * are handed to the plant's recorder one by one. Groups of fields that several types share are
 * built once for each name and spread into the entries, so a change to a group reaches all of its
 * users.
 */
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { record } from '#server/manufacturing/testing/plant.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { AWKWARD_NAMES, HUGE_AMOUNT } from './awkward-records.ts';

/** The same names and amounts in the records of a factory, a coffee works and a quarry. */
export async function addAwkwardWorks(company: SignedIn): Promise<void> {
  // Two names are enough to try both markup and length. Each added name would cost another full
  // round of records.
  for (const name of [AWKWARD_NAMES.markup, AWKWARD_NAMES.unbroken]) {
    const money = { 'Amount (TZS)': HUGE_AMOUNT, Notes: name };
    // Set against the actual weight of 1 in the weighbridge entry, this declared weight also gives
    // a huge difference.
    const lorry = { Driver: name, 'Vehicle reg': name, 'Permit ref': name, 'Declared kg': HUGE_AMOUNT };
    // The product stays an ordinary one while the people and places around it are awkward.
    const load = { Vehicle: name, Driver: name, Product: 'Dust', Destination: name, Customer: name, Transporter: name };
    const work = { Equipment: name, Operator: name, Process: name, Hours: '8' };
    // The list is built inside the loop because the details hold the current name. Its order
    // counts: the farmer stands before the contract and the advance that name that farmer. A
    // ticket has a tare of 1 under a huge gross, so its net weight is huge as well.
    const steps: [string, Record<string, unknown>][] = [
      ['menu-item', { name, category: name, description: name, 'Bei (TZS)': HUGE_AMOUNT }],
      ['stock-receive', { items: [{ name, qty: 1, unit: name }], Supplier: name, 'Total cost': HUGE_AMOUNT }],
      ['sale-record', { Product: name, Quantity: 1, 'Unit price': HUGE_AMOUNT }],
      ['production-order', { Product: name, 'Planned qty': HUGE_AMOUNT, Unit: 'pcs', Line: name, Shift: name }],
      ['expense-record', { 'Expense type': name, Amount: HUGE_AMOUNT }],
      ['dispatch-confirm', { Product: name, Quantity: HUGE_AMOUNT, Unit: name, ...lorry }],
      ['log-breakdown', { Equipment: name, Issue: name }],
      ['coffee-farmer', { 'Farmer name': name, Village: name, Phone: name }],
      ['coffee-farm-contract', { Farmer: name, Plot: name, 'Contract ref': name }],
      ['coffee-farmer-advance', { Farmer: name, 'Given as': name, ...money }],
      ['coffee-external-purchase', { Vendor: name, Kg: 9_999_999, Grade: name, Batch: name }],
      ['coffee-permit', { ...lorry, Origin: name }],
      ['coffee-weighbridge', { ...lorry, 'Actual kg': 1 }],
      ['coffee-cupping', { Batch: name, Score: 80, Cupper: name }],
      ['coffee-transit-hold', { Batch: name, Kg: 9_999_999, 'Held at': name, Reason: name }],
      [TYPE.blast, { Blaster: name, Tonnage: HUGE_AMOUNT, 'Area / bench': name }],
      [TYPE.activity, { ...work, Tonnage: HUGE_AMOUNT }],
      [TYPE.ticket, { ...load, 'Ticket ID': name, 'Tare (kg)': 1, 'Gross (kg)': HUGE_AMOUNT }],
      [TYPE.pass, { ...load, 'Pass type': 'operational', 'Quantity (t)': HUGE_AMOUNT }],
      [TYPE.card, { ...work, 'Maintenance needed': name }],
      [TYPE.cost, { 'Cost type': name, Process: name, Payee: name, ...money }],
    ];
    // Waiting for each record keeps them in the order of the list, which running them together
    // would not.
    for (const [type, details] of steps) await record(company, type, details);
  }
}
