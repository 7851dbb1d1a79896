/*
 * Fills a company with a quarry's work from nine days ago until today. The settings are stored
 * first, because admitting a record reads them; then come production, machines and the loads.
 * Within a load the ticket precedes its gate pass and the pass its delivery, since each later
 * paper refers to the one before. Finally the tickets and equipment cards of earlier days are
 * certified, while today's ticket is left open.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { CERTIFIABLE_TYPES, PASS_KEY, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { productNamed } from '#contract/manufacturing/crushing/products.ts';
import { withDefaults } from '#contract/manufacturing/crushing/settings.ts';
import { consumedKey, outputKey } from '#contract/manufacturing/crushing/stock-position.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineDemo, workingDays } from '#server/platform/demo.ts';
import { liveActions } from '../action-records.ts';
import { recordAction } from '../record-action.ts';
import { certify } from '../shared-mode/certification.ts';
import { crushingSettings, storedSettings } from './crushing-rights.ts';

/** Records something so many days ago, and answers its id. */
type RecordOn = (daysAgo: number, type: string, details: Details) => string;

/**
 * These have to match names in the default products that `fill` stores. `sellForCash` finds the
 * item by name, and an unknown name would leave its invoice line without one.
 */
const [COARSE, FINE, DUST, BASE] = ['Aggregate 3/4', 'Aggregate 1/2', 'Dust', 'CRR base'];
const CUSTOMER = 'Pwani Roadworks Ltd';
const CASH_CUSTOMER = 'Kibaha Block Makers';
const EXCAVATOR = { Equipment: 'T 615 DPE', Operator: 'Hamisi Mkude', Process: 'Loading & hauling' };

/**
 * Days ago, vehicle, driver, product, tare and gross in kg, destination. The first load weighs
 * 32,400 − 12,150 = 20,250 kg, or 20.25 t.
 */
const LOADS = [
  [4, 'T 274 DXA', 'Salum Mrisho', COARSE, 12_150, 32_400, 'Chalinze bypass'],
  [3, 'T 908 EBC', 'Godfrey Lyimo', BASE, 13_020, 41_260, 'Msata junction'],
  [1, 'T 274 DXA', 'Salum Mrisho', FINE, 12_180, 30_940, 'Kibaha'],
  [0, 'T 531 DRK', 'Rajabu Kondo', DUST, 11_640, 29_800, 'Bagamoyo'],
] as const;

function produce(record: RecordOn): void {
  record(9, TYPE.blast, {
    Blaster: 'Lugoba Drilling Co.',
    'Target material': 'Granite',
    Explosive: 'ANFO',
    'Explosive qty': '420',
    'Explosive unit': 'kg',
    'Holes (RM)': '310',
    CBM: '980',
    Tonnage: '2600',
    'Area / bench': 'North face, bench 2',
  });
  // The blend below is dated four days ago and so rests on the first two rounds: 164 t coarse, 122
  // t fine and 108 t dust.
  for (const daysAgo of [7, 5, 0]) {
    const shift = { Operator: 'Yusufu Mgaya', Hours: '7' };
    record(daysAgo, TYPE.activity, { ...EXCAVATOR, Trips: '14', Tonnage: '240', Hours: '8' });
    record(daysAgo, TYPE.run, { ...shift, Stage: 'primary', 'Input (t)': '220' });
    // Dust comes to 55, 53 and 48 t. With 82 and 61 t of the others, the largest output is 198 t
    // and stays under the input of 210 t.
    const outputs = { [outputKey(COARSE)]: '82', [outputKey(FINE)]: '61', [outputKey(DUST)]: String(48 + daysAgo) };
    record(daysAgo, TYPE.run, { ...shift, Stage: 'secondary', 'Input (t)': '210', ...outputs });
  }
  // The parts add up to the blend: 24 + 24 + 32 = 80 t. Change them together with its quantity.
  const used = { [consumedKey(COARSE)]: '24', [consumedKey(FINE)]: '24', [consumedKey(DUST)]: '32' };
  record(4, TYPE.mix, { Product: BASE, 'Quantity (t)': '80', ...used });
  // Places are given by name and must equal the location names in `fill`, as access to stock moves
  // looks the ids up by these names.
  const route = { 'From location': 'Plant stockpile', 'To location': 'Roadside yard' };
  record(3, TYPE.move, { ...route, Product: COARSE, 'Quantity (t)': '40' });
}

/** Paid before it was loaded. Answers the invoice's number. */
function sellForCash(context: MemberContext, daysAgo: number, product: string, tonnes: number): string {
  const item = productNamed(crushingSettings(context).products, product)?.inventoryItemId;
  return createDocument(context, {
    documentType: 'invoice',
    status: 'paid',
    paymentMethod: 'bank_transfer',
    issueDate: addDays(today(), -daysAgo),
    customerName: CASH_CUSTOMER,
    salesPersonName: 'Zawadi Kimaro',
    lines: [{ description: product, productId: item, quantity: tonnes, unitPrice: 40_000, taxRate: 0.18 }],
  }).referenceNumber;
}

function dispatch(context: MemberContext, record: RecordOn): void {
  for (const [index, [daysAgo, Vehicle, Driver, Product, tare, gross, Destination]] of LOADS.entries()) {
    // Details hold text, so the tonnes are turned into a string here and back into a number for
    // the invoice.
    const [number, tonnes] = [`WB-000${index + 1}`, String((gross - tare) / 1000)];
    const load = { Vehicle, Driver, Product, Destination };
    const isCash = Product === FINE;
    record(daysAgo, TYPE.ticket, { ...load, 'Ticket ID': number, 'Tare (kg)': `${tare}`, 'Gross (kg)': `${gross}` });
    // The cash customer is not on the credit list, so this pass relies on its paid invoice. That
    // invoice is made while the details are being built, before `record` enters the day, which is
    // why `sellForCash` works out its own issue date.
    const pass = record(daysAgo, TYPE.pass, {
      ...load,
      'Pass type': 'customer-sale',
      'Quantity (t)': tonnes,
      'Weighbridge ticket': number,
      'Madini receipt': `MC-${88_410 + index}`,
      Customer: isCash ? CASH_CUSTOMER : CUSTOMER,
      ...(isCash && { 'Invoice ref': sellForCash(context, daysAgo, Product, Number(tonnes)) }),
      Transporter: 'Mwambao Haulage',
      'Transport amount (TZS)': '120000',
    });
    const receipt = { Receiver: 'Eng. Mallya', 'Delivered at': `${addDays(today(), -daysAgo)}T15:20` };
    // The loads of four and three days ago have arrived; the two later ones have a pass but no
    // delivery yet.
    if (daysAgo > 1) record(daysAgo, TYPE.delivery, { ...receipt, [PASS_KEY]: pass, 'Delivered qty (t)': tonnes });
  }
}

function runMachines(record: RecordOn): void {
  // With 110 of these 300 litres issued below, 190 remain, which is under the minimum of 200 that
  // `fill` sets.
  const bought = { 'Entry type': 'purchase', Litres: '300', 'Amount (TZS)': '885000' };
  record(8, TYPE.fuel, { ...bought, 'Supplier / note': 'Lugoba Filling Station' });
  record(7, TYPE.fuel, { ...EXCAVATOR, 'Entry type': 'issue', Litres: '110' });
  // Hours and fuel repeat the excavator's activity and fuel issue of the same day, so the three
  // records agree.
  record(7, TYPE.card, {
    ...EXCAVATOR,
    'Equipment type': 'Excavator',
    'Hours used': '8',
    'Fuel issued (L)': '110',
    'Downtime (hrs)': '1',
    'Maintenance needed': 'Bucket teeth worn',
  });
  // Names a payee and no vehicle, as the cost check demands of a cost that does not belong to the
  // fleet.
  record(6, TYPE.cost, {
    'Cost type': 'Explosives',
    Process: 'Drilling & blasting',
    'Amount (TZS)': '340000',
    Destination: 'accounting',
    Payee: 'Lugoba Drilling Co.',
  });
}

export const crushingDemo = defineDemo({
  name: 'crushing',
  fill({ context }) {
    const { products, processes } = withDefaults();
    storedSettings.merge(context, {
      settings: {
        products: products.map((product) => ({ ...product, madiniRoyaltyPerTrip: 15_000 })),
        processes,
        locations: [
          { id: 'plant-stockpile', name: 'Plant stockpile', type: 'stockpile' },
          { id: 'roadside-yard', name: 'Roadside yard', type: 'yard' },
        ],
        equipmentTypes: ['Excavator', 'Wheel loader', 'Dump truck', 'Generator'],
        creditApprovedCustomers: [CUSTOMER],
        salesCommissionPct: 2,
        fuelReservoirMinLitres: 200,
        ticketApprovalRequired: true,
        dispatchClearanceRequired: true,
      },
    });
    const onDay = workingDays();
    // The day is used twice, for the moment of recording and for the `Date` detail. A `Date` among
    // the details would win, because they are spread last.
    const record: RecordOn = (daysAgo, type, details) =>
      onDay(daysAgo, () => recordAction(context, type, { Date: addDays(today(), -daysAgo), ...details }).actionId);
    produce(record);
    runMachines(record);
    dispatch(context, record);
    // Days are written year first, so comparing them as text puts them in order. This picks three
    // tickets and the one card.
    const earlier = liveActions(context, TYPE.ticket, TYPE.card).filter(
      ({ details }) => detailText(details, 'Date') < today(),
    );
    for (const { actionId } of earlier)
      certify(context, CERTIFIABLE_TYPES, { actionId, decision: 'certified', remarks: '' });
  },
});
