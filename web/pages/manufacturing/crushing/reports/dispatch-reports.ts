/*
 * Builds three dispatch reports from the log: weighbridge tickets, gate passes, and customer sales
 * with their deliveries. Each takes the records of its type, lays them out through register and
 * adds its own KPI totals. salePasses is the shared definition of a sale, so the sales counted in
 * the gate pass report are the same passes that the delivery report lists. The column helpers are
 * functions because their headings depend on the language at the time of the call.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { kpi, type Report, type ReportColumn } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { deliveredAt, deliveriesByPass, having, tonnesText, totalOf } from '../frame/figures.ts';
import { approvalOf, deliveryStates, headOf, passTypes } from '../frame/terms.ts';
import type { Log } from '../overview/kpis.ts';
import { asTyped, measured, register } from './report-tables.ts';

const invoiceColumn = () => asTyped('Invoice ref', WORDS.invoice());

const loadColumns = () => [
  asTyped('Vehicle'),
  asTyped('Product'),
  measured('Quantity (t)', lang('Qty (t)', 'Kiasi (t)')),
];

/**
 * Goes by the stored pass type, so a pass of another type, or with none, is not a sale and counts
 * as internal/other.
 */
export const salePasses = (log: Log) => having(log(TYPE.pass), 'Pass type', 'customer-sale');

/**
 * Approved and waiting need not add up to the ticket count, as a returned or rejected ticket is in
 * neither: of 10 tickets with 6 certified and 3 pending, one is left over. The net total is summed
 * in kilograms and divided by 1000 once, at the end.
 */
export function weighbridgeRegister(log: Log): Report {
  const tickets = log(TYPE.ticket);
  // The const assertion keeps the three keys as literals, which headOf needs for its typed key.
  const weights = (['Tare (kg)', 'Gross (kg)', 'Net (kg)'] as const).map((key): ReportColumn<ManufacturingAction> => [
    headOf(key),
    ({ details }) => detailNumber(details, key),
  ]);
  return {
    subtitle: lang(
      'Tare / gross / net tickets — the authoritative delivered quantity for dispatch and Madini trips. Approval is separate from delivery confirmation.',
      'Tiketi za tare/gross/net — kiasi halisi cha usafirishaji na safari za Madini. Uthibitisho ni tofauti na uthibitisho wa uwasilishaji.',
    ),
    ...register(tickets, [
      asTyped('Ticket ID', lang('Ticket', 'Tiketi')),
      asTyped('Vehicle'),
      asTyped('Driver'),
      asTyped('Product'),
      ...weights,
      invoiceColumn(),
      asTyped('Destination'),
      [lang('Approval', 'Uthibitisho'), (ticket) => approvalOf(ticket)?.label],
    ]),
    kpis: [
      kpi('Tickets', 'Tiketi', tickets.length),
      kpi('Net total', 'Jumla halisi', tonnesText(totalOf(tickets, 'Net (kg)') / 1000)),
      kpi('Approved', 'Zilizokubaliwa', having(tickets, 'certificationStatus', 'certified').length),
      kpi('Waiting for approval', 'Zinasubiri uthibitisho', having(tickets, 'certificationStatus', 'pending').length),
    ],
  };
}

/**
 * Lists the passes of every type, sales or not, and therefore shows the type as the first of its
 * own columns.
 */
export function gatePassRegister(log: Log): Report {
  // Sales are a subset of the passes in the same log, so the difference below cannot fall under
  // zero.
  const [passes, sales] = [log(TYPE.pass), salePasses(log).length];
  return {
    subtitle: lang(
      'Every vehicle that left the gate — sale, internal transfer or operational.',
      'Kila gari lililotoka getini — mauzo, uhamisho wa ndani au kiutendaji.',
    ),
    ...register(passes, [
      [WORDS.type(), ({ details }) => passTypes.label(detailText(details, 'Pass type'))],
      ...loadColumns(),
      invoiceColumn(),
      asTyped('Destination'),
      asTyped('Transporter'),
      asTyped('Madini receipt', 'Madini'),
    ]),
    kpis: [
      kpi('Passes', 'Hati', passes.length),
      kpi('Customer sales', 'Mauzo', sales),
      kpi('Internal/other', 'Ndani/nyingine', passes.length - sales),
    ],
  };
}

/**
 * Starts from the sale passes and looks up a delivery for each, so a sale without a delivery still
 * gets a row, while a delivery whose pass is not in the log gets none.
 */
export function deliveryRegister(log: Log): Report {
  const [passes, deliveries] = [salePasses(log), deliveriesByPass(log(TYPE.delivery))];
  // Gives the details of the delivery that names this pass, or undefined; the status, receiver and
  // time columns all hang on this one lookup.
  const receiptOf = ({ actionId }: ManufacturingAction) => deliveries.get(actionId)?.details;
  // Counts passes and not delivery records, so two deliveries for one pass count once. With 12
  // sales and 9 of them matched, 3 are in transit.
  const delivered = passes.filter(receiptOf).length;
  // A pass without a receipt reads as underway, with an empty object standing in for its details
  // so that the receiver comes out blank.
  const columns: ReportColumn<ManufacturingAction>[] = [
    ...loadColumns(),
    asTyped('Destination'),
    invoiceColumn(),
    [WORDS.status(), (pass) => deliveryStates.label(receiptOf(pass) ? 'delivered' : 'underway')],
    [lang('Received by', 'Aliyepokea'), (pass) => detailText(receiptOf(pass) ?? {}, 'Receiver')],
    [headOf('Delivered at'), (pass) => deliveredAt(receiptOf(pass))],
  ];
  return {
    subtitle: lang(
      'Customer-sale gate passes and whether the load was confirmed at destination.',
      'Hati za mauzo na kama mzigo umethibitishwa ulikofika.',
    ),
    ...register(passes, columns, lang('Dispatched', 'Imetoka')),
    kpis: [
      kpi('Dispatched', 'Zimetoka', passes.length),
      kpi('Delivered', 'Zimefika', delivered),
      kpi('In transit', 'Njiani', passes.length - delivered),
    ],
  };
}
