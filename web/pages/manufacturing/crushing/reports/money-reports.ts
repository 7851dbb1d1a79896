/*
 * Builds three money reports for the crushing pages: royalty by product, amounts owed to
 * transporters, and commission by salesperson. The first two are worked out at once from the log
 * of the period. The commission report also has to read invoices from the server, so it returns a
 * promise, and it needs two logs: the full one to find which invoices belong to crushing sales,
 * and the period's one to count gate passes.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { detailNumber, type Details, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { MATCHED_INVOICE, TRANSPORT_KEY, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { kpi, type Report, tableOf } from '#documents/reports/report.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { WORDS } from '#ui/common-words.ts';
import { settings } from '../frame/quarry.ts';
import { headOf } from '../frame/terms.ts';
import type { Log } from '../overview/kpis.ts';
import { salePasses } from './dispatch-reports.ts';
import { howMany, summary, summed, sumOf } from './report-tables.ts';
import { royaltyByProduct, royaltyDue } from './royalty.ts';

export function royaltySummary(log: Log): Report {
  // Passes and tickets both go in, because royaltyByProduct chooses between them once for the
  // whole log, not product by product.
  const rows = royaltyByProduct(log(TYPE.pass), log(TYPE.ticket), settings().products);
  // A rate of 0 shows as "not set" and its total as a dash, so a product without a rate still
  // shows its trips. With a rate of 5000, 12 trips give 60000.
  return {
    subtitle: lang(
      'Royalty is a fixed amount per trip by product — never a percentage.',
      'Mrabaha ni kiasi cha kudumu kwa safari kwa bidhaa — si asilimia.',
    ),
    ...tableOf(rows, [
      [WORDS.product(), ({ name }) => name],
      [headOf('Trips'), ({ trips }) => trips],
      [lang('Royalty/trip (TZS)', 'Mrabaha/safari (TZS)'), ({ rate }) => rate || lang('not set', 'haijawekwa')],
      [lang('Total (TZS)', 'Jumla (TZS)'), ({ rate, trips }) => rate * trips || '—'],
    ]),
    kpis: [
      kpi(
        'Dispatch trips',
        'Safari',
        sumBy(rows, ({ trips }) => trips),
      ),
      kpi('Royalty due (TZS)', 'Mrabaha (TZS)', royaltyDue(rows)),
      kpi('Basis', 'Msingi', lang('amount per trip', 'kiasi kwa safari')),
    ],
  };
}

export function transporterPayables(log: Log): Report {
  // A delivery counts only when it names a transporter and has a transport amount above zero. The
  // table and the kpis share this list, so "Completed trips" leaves out the other deliveries too.
  const owed = log(TYPE.delivery).filter(
    ({ details }) => detailText(details, 'Transporter') && detailNumber(details, TRANSPORT_KEY) > 0,
  );
  return {
    title: lang('Transporter Payables (from completed deliveries)', 'Madeni ya Wasafirishaji (safari zilizokamilika)'),
    subtitle: lang(
      'Amounts owed to third-party transporters from confirmed deliveries.',
      'Kiasi kinachodaiwa wasafirishaji wa nje kutoka safari zilizothibitishwa.',
    ),
    ...summary(
      owed,
      ['Transporter'],
      [
        howMany(headOf('Trips')),
        summed('Delivered qty (t)', lang('Tonnes', 'Tani')),
        summed(TRANSPORT_KEY, lang('Payable (TZS)', 'Deni (TZS)')),
      ],
    ),
    kpis: [
      kpi('Completed trips', 'Safari zilizokamilika', owed.length),
      kpi('Payable (TZS)', 'Deni (TZS)', sumOf(owed, TRANSPORT_KEY)),
      kpi('Posted as', 'Imeingizwa kama', lang('bills in Accounting', 'bili kwenye Uhasibu')),
    ],
  };
}

/**
 * Each invoice is turned into shillings by its own data before the sum, since amounts in different
 * currencies cannot be added. Rounding comes once, on the total.
 */
const shillingsOf = (invoices: AccountingDocument[], field: 'totalAmount' | 'paidAmount') =>
  roundMoney(sumBy(invoices, (invoice) => inShillings(invoice[field], invoice)));

/**
 * Expects invoices that are already filtered. `linkedSales` is shown as a kpi and takes no part in
 * the amounts.
 */
function commissionOn(counted: AccountingDocument[], linkedSales: number): Report {
  // An unset percentage becomes 0 or NaN here. Neither is above 0, so both end up as "not set" and
  // a dash below.
  const rate = Number(settings().salesCommissionPct);
  // Commission is on money paid, not on money invoiced: 1,000,000 collected at 2.5% gives 25,000.
  // Each seller and the total are rounded separately, so two sellers with 50 collected at 1% show
  // 1 each while the total shows 1.
  const commission = (own: AccountingDocument[]) =>
    rate > 0 ? Math.round((shillingsOf(own, 'paidAmount') * rate) / 100) : '—';
  // Invoices without a seller share one named group, so their money stays visible in the table and
  // in the totals.
  const bySeller = Map.groupBy(
    counted,
    ({ salesPersonName }) => salesPersonName || lang('(no salesperson)', '(hakuna muuzaji)'),
  );
  return {
    title: lang(
      'Salesperson Commission (on collected crushing sales)',
      'Kamisheni ya Wauzaji (kwa mauzo ya kusaga yaliyolipwa)',
    ),
    subtitle: lang(
      'Only invoices linked from customer-sale gate passes.',
      'Invoice zilizounganishwa kutoka hati za mauzo pekee.',
    ),
    ...tableOf(
      [...bySeller].toSorted(([one], [other]) => (one < other ? -1 : 1)),
      [
        [lang('Salesperson', 'Muuzaji'), ([name]) => name],
        [lang('Invoices', 'Invoice'), ([, own]) => own.length],
        [lang('Invoiced (TZS)', 'Zilizotolewa (TZS)'), ([, own]) => shillingsOf(own, 'totalAmount')],
        [lang('Collected (TZS)', 'Zilizolipwa (TZS)'), ([, own]) => shillingsOf(own, 'paidAmount')],
        [lang('Commission (TZS)', 'Kamisheni (TZS)'), ([, own]) => commission(own)],
      ],
    ),
    kpis: [
      kpi('Commission rate', 'Kiwango', rate > 0 ? `${rate}%` : lang('not set (Setup)', 'haijawekwa (Usanidi)')),
      kpi('Collected (TZS)', 'Zilizolipwa', shillingsOf(counted, 'paidAmount')),
      kpi('Commission due (TZS)', 'Kamisheni (TZS)', commission(counted)),
      kpi('Gate-pass sales', 'Hati za mauzo', linkedSales),
    ],
  };
}

/** An invoice earns it in its own month, also where its load leaves in another one. */
export async function salespersonCommission(log: Log, period: Period | null, all: Log) {
  const numberOf = (details: Details, key: string) => nameKey(detailText(details, key));
  // Taken from every period, because a pass may point to a ticket weighed in an earlier one. Where
  // two tickets have the same key, the later one in the log wins.
  const tickets = new Map(all(TYPE.ticket).map(({ details }) => [numberOf(details, 'Ticket ID'), details]));
  const referencesOf = ({ details }: ManufacturingAction) => {
    // A pass whose ticket is not found gets empty details, which leaves its own 'Invoice ref' as
    // the one possible link.
    const ticket = tickets.get(numberOf(details, 'Weighbridge ticket')) ?? {};
    // Empty keys must be dropped here. One left in the set would match every invoice whose id or
    // reference number also has an empty key.
    return [numberOf(details, 'Invoice ref'), numberOf(ticket, MATCHED_INVOICE)].filter(Boolean);
  };
  const linked = new Set(salePasses(all).flatMap(referencesOf));
  // An invoice is linked by its id or by its reference number, since a pass may carry either. Both
  // sides go through nameKey; if only one did, equal references could fail to match. The first ten
  // characters of the issue date are its calendar day.
  const counts = ({ status, deletedAt, issueDate, invoiceId, referenceNumber }: AccountingDocument) =>
    status !== 'voided' &&
    !deletedAt &&
    inPeriod(issueDate.slice(0, 10), period) &&
    [invoiceId, referenceNumber].some((name) => linked.has(nameKey(name)));
  // Without a period both bounds are undefined. The issue date is tested again in `counts`, so the
  // result does not rest on the request alone.
  const bounds = { periodStart: period?.start, periodEnd: period?.end };
  const query = { documentType: 'invoice', includeLines: 0, ...bounds } as const;
  const read = await companyData.rows('GET /accounting/invoices', 'invoices?', { query, headers: EVERY_BRANCH });
  // The last figure counts the period's passes that carry some reference, whether or not an
  // invoice was found for it. It can therefore differ from the number of invoices in the table.
  return mapResult(read, (invoices) =>
    commissionOn(
      invoices.map(documentFrom).filter(counts),
      salePasses(log).filter((pass) => referencesOf(pass).length > 0).length,
    ),
  );
}
