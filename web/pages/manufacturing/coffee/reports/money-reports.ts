/*
 * Builds the reports that put money on coffee: what farmers earned and owe, what buyers and
 * vendors traded, how consignments settled and what the closing stock is worth. Records are
 * filtered by type, grouped by a name where needed, and reduced to totals from which the key
 * figures and rows are made. Amounts recorded in another currency are restated before they are
 * summed with shillings. Average prices come from total worth over total weight. The two
 * contract-farming reports expect the whole history, while the other record reports cover just the
 * records they are given.
 */
import { inOrder } from '#contract/in-order.ts';
import {
  dayOfRecord,
  detailNumber,
  detailText,
  type ManufacturingAction,
  momentOfRecord,
} from '#contract/manufacturing/action.ts';
import { batchOf, DELIVERY_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import {
  ADVANCE,
  advancesOwed,
  earningsOf,
  farmerOf,
  isGrant,
  payoutsOf,
  SETTLEMENT,
} from '#contract/manufacturing/coffee/growers.ts';
import { type CoffeeSettings, rateOf } from '#contract/manufacturing/coffee/settings.ts';
import type { StockLedger } from '#contract/manufacturing/coffee/stock.ts';
import { acceptedKg } from '#contract/manufacturing/coffee/weight-chain.ts';
import { BASE_CURRENCY, sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { kpi, type Report, type ReportCell } from '#documents/reports/report.ts';
import { currencyOf, moneyText, restated } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { shillingCell } from '../../reports/shilling-cell.ts';
import { typeName } from '../frame/chain-words.ts';
import { ofType, type Records, shareText, totalOf, worthOf } from '../frame/figures.ts';
import { advancedOf, growerLedger, recoverableOf } from '../frame/roll-ups.ts';
import { commodities, HEADS, saleChannels } from '../frame/terms.ts';
import { lineName, linesOf } from '../ledger/ledger-data.ts';
import { inNameOrder, kgCell, perKgCell } from './report-cells.ts';

/**
 * Merges two sources into one list of lines: earnings from deliveries and settlements, and money
 * advanced. Both are given the same fields, so sorting, totals and rows need not know where a line
 * came from.
 */
export function farmerStatement(records: Records): Report {
  // One record can pay several farmers, so each share becomes its own entry and carries its record
  // along for the date, batch and currency. Shares with no farmer name are dropped.
  const earnings = ofType(records, ...DELIVERY_TYPES, SETTLEMENT)
    .flatMap((record) => earningsOf(record).map((share) => ({ ...share, record })))
    .filter(({ farmer }) => farmer);
  const advances = ofType(records, ADVANCE);
  // A grant is named as such instead of by its record type, so that it can be told apart from an
  // advance in the type column.
  const what = ({ actionType, details }: ManufacturingAction) =>
    isGrant(details) ? lang('Grant', 'Ruzuku') : typeName(actionType);
  // An advance has 0 earned and its amount as paid, so it raises "Total paid" without raising
  // "Coffee value". Lines are grouped by normalised farmer name, then run in order of time within
  // each farmer.
  const lines = [
    ...earnings.map(({ record, farmer, payout, deducted }) => {
      // The payout is restated before the deduction is taken off. With 500,000 earned and 120,000
      // deducted, the line shows 380,000 paid.
      const earned = restated(payout, record.details);
      return { record, farmer, earned, deducted, paid: earned - deducted };
    }),
    ...advances.map((record) => ({
      record,
      farmer: farmerOf(record.details),
      earned: 0,
      deducted: 0,
      paid: advancedOf([record]),
    })),
  ].toSorted(
    (one, other) =>
      nameKey(one.farmer).localeCompare(nameKey(other.farmer)) ||
      inOrder(momentOfRecord(one.record), momentOfRecord(other.record)),
  );
  // Farmers are counted by normalised name, so spellings that share a key count once. Amounts of 0
  // appear as dashes in the rows, which keeps advance lines from showing empty earnings as
  // figures.
  return {
    kpis: [
      kpi('Farmers', 'Wakulima', new Set(lines.map(({ farmer }) => nameKey(farmer))).size),
      kpi('Coffee value', 'Thamani ya kahawa', shillingCell(sumBy(lines, ({ earned }) => earned))),
      kpi('Advances and grants', 'Mikopo na ruzuku', shillingCell(advancedOf(advances))),
      kpi('Total paid', 'Jumla iliyolipwa', shillingCell(sumBy(lines, ({ paid }) => paid))),
    ],
    headers: [
      HEADS.farmer(),
      WORDS.date(),
      WORDS.type(),
      HEADS.batch(),
      HEADS.kg(),
      HEADS.value(),
      lang('Advance deducted', 'Mkopo uliokatwa'),
      lang('Paid', 'Imelipwa'),
    ],
    rows: lines.map(({ record, farmer, earned, deducted, paid }) => [
      farmer,
      formatCalendarDate(dayOfRecord(record)),
      what(record),
      batchOf(record.details) || '—',
      acceptedKg(record.details) || '—',
      ...[earned, deducted, paid].map((amount) => (amount ? shillingCell(amount) : '—')),
    ]),
  };
}

/**
 * A function, not a constant, so `lang` runs when a report is built and not once when the module
 * loads.
 */
const wholeHistory = () => lang('The whole history, whatever the period.', 'Historia yote, bila kujali kipindi.');

/**
 * Sets what growers delivered against what they contracted, with their advances and visits
 * alongside. The subtitle promises the whole history, so the caller must not pass records cut to a
 * period.
 */
export function contractPerformance(all: Records): Report {
  // Adds unlike things only to ask whether one of them is present: no contracts, nothing advanced
  // and 2 visits gives 2, so the grower stays. A grower who merely delivered is left out.
  const growers = growerLedger(all).filter(
    ({ contracts, advanced, visits }) => contracts.length + advanced + visits > 0,
  );
  const contracted = sumBy(growers, (grower) => grower.contracted);
  const delivered = sumBy(growers, ({ deliveredKg }) => deliveredKg);
  // `Object.values` spreads these into the headers in the order written here, so the keys must
  // stay in step with the contracted, delivered and share cells of each row.
  const heads = {
    contracted: lang('Contracted', 'Mkataba'),
    delivered: lang('Delivered', 'Iliyoletwa'),
    share: lang('Fulfilment', 'Utekelezaji'),
  };
  // A grower kept for visits or advances alone may have no contracted weight. The share cell is
  // then a dash, as there is nothing to divide by.
  return {
    subtitle: wholeHistory(),
    kpis: [
      kpi('Farmers', 'Wakulima', growers.length),
      { label: heads.contracted, value: kgCell(contracted) },
      { label: heads.delivered, value: kgCell(delivered) },
      { label: heads.share, value: shareText(delivered, contracted) },
    ],
    headers: [
      HEADS.farmer(),
      ...Object.values(heads),
      lang('Contract value', 'Thamani ya mkataba'),
      lang('Advanced', 'Mikopo'),
      lang('Recoverable', 'Ya kurejeshwa'),
      lang('Visits', 'Ziara'),
    ],
    rows: growers.map((grower) => [
      grower.farmer,
      kgCell(grower.contracted),
      kgCell(grower.deliveredKg),
      grower.contracted > 0 ? shareText(grower.deliveredKg, grower.contracted) : '—',
      ...[grower.contractValue, grower.advanced, grower.recoverable].map(shillingCell),
      grower.visits,
    ]),
  };
}

/**
 * Shows per farmer how much of the recoverable advances has come back. Recovery is not summed from
 * deductions but derived from what is still owed, so this report agrees with `advancesOwed`.
 */
export function costRecovery(all: Records): Report {
  const owed = advancesOwed(all);
  const debts = inNameOrder(ofType(all, ADVANCE), farmerOf)
    .map(([farmer, advances]) => {
      // Counts only the recoverable part of the farmer's advances. When that comes to 0, the
      // filter below removes the farmer.
      const issued = recoverableOf(advances);
      // With 300,000 issued and 120,000 still owed, 180,000 has been recovered. A farmer missing
      // from `owed` counts as owing 0, and so as fully recovered. The map is read by normalised
      // name.
      return { farmer, issued, recovered: issued - (owed.get(nameKey(farmer)) ?? 0) };
    })
    .filter(({ issued }) => issued > 0);
  const [issued, recovered] = [sumBy(debts, (debt) => debt.issued), sumBy(debts, (debt) => debt.recovered)];
  return {
    title: lang('Contract-Farming Cost Recovery', 'Urejeshaji wa Gharama za Kilimo cha Mkataba'),
    subtitle: wholeHistory(),
    kpis: [
      kpi('Total Advances Issued', 'Jumla ya Mikopo', shillingCell(issued)),
      kpi('Recovered', 'Iliyorejeshwa', shillingCell(recovered)),
      { label: HEADS.outstanding(), value: shillingCell(issued - recovered) },
    ],
    headers: [
      HEADS.farmer(),
      lang('Advances Issued', 'Mikopo Iliyotolewa'),
      lang('Recovered', 'Iliyorejeshwa'),
      HEADS.outstanding(),
    ],
    rows: debts.map((debt) => [
      debt.farmer,
      ...[debt.issued, debt.recovered, debt.issued - debt.recovered].map(shillingCell),
    ]),
  };
}

/**
 * Summarises the same sales twice, by buyer and then by channel, in one table. Adding up all the
 * rows would therefore double the revenue, which is why the key figures are computed straight from
 * `sales`.
 */
export function buyerSales(records: Records): Report {
  const sales = ofType(records, 'coffee-sale');
  // Shared by the buyer rows, the channel rows and the key figures, so all three follow the same
  // sums. The cells come back as weight, revenue and average price, matching the last three heads.
  const figuresOf = (some: Records) => {
    const [kg, revenue] = [totalOf(some, 'Kg sold'), worthOf(some, 'Kg sold')];
    // The average is weighted by quantity: 100 kg at 5,000 and 300 kg at 7,000 make 2,600,000 over
    // 400 kg, or 6,500 per kg, not the plain mean of 6,000.
    return [kgCell(kg), shillingCell(revenue), perKgCell(revenue, kg)];
  };
  const buyers = inNameOrder(
    sales,
    (details) => detailText(details, 'Buyer') || lang('Unknown buyer', 'Mnunuzi asiyejulikana'),
  );
  // Channels are grouped by normalised key, which `saleChannels.label` later turns into a name. A
  // sale with no channel counts as internal.
  const channels = inNameOrder(sales, (details) => nameKey(detailText(details, 'Channel')) || 'internal');
  // The weight cell is skipped, as the total weight is read separately for its key figure.
  const [, revenue, average] = figuresOf(sales);
  return {
    title: lang('Buyer / Channel Sales Summary', 'Muhtasari wa Mauzo kwa Mnunuzi/Njia'),
    kpis: [
      kpi('Total Revenue', 'Jumla ya Mapato', revenue),
      kpi('Total Kg Sold', 'Jumla ya Kilo Zilizouzwa', totalOf(sales, 'Kg sold')),
      kpi('Avg Price/kg', 'Wastani wa Bei/kg', average),
      kpi('Buyers', 'Wanunuzi', buyers.length),
    ],
    headers: [
      lang('Buyer / Channel', 'Mnunuzi / Njia'),
      lang('Kg Sold', 'Kilo Zilizouzwa'),
      lang('Revenue', 'Mapato'),
      lang('Avg Price/kg', 'Wastani wa Bei'),
    ],
    rows: [
      ...buyers.map(([buyer, own]) => [buyer, ...figuresOf(own)]),
      ...channels.map(([channel, own]) => [
        `— ${lang('Channel: ', 'Njia: ')}${saleChannels.label(channel)} —`,
        ...figuresOf(own),
      ]),
    ],
  };
}

/**
 * An amount in another currency is written in that currency and is not converted, so a row shows
 * what was recorded.
 */
const recordedCell = (amount: number, currency: string): ReportCell =>
  currency === BASE_CURRENCY ? shillingCell(amount) : moneyText(amount, currency);

/**
 * Rows keep each settlement's own currency, while the key figures are in shillings. A column can
 * therefore mix currencies, and its cells need not add up to the total above.
 */
export function consignmentHistory(records: Records): Report {
  const settlements = ofType(records, SETTLEMENT);
  // Each amount is restated with the details of its own settlement before summing, since two
  // settlements may differ in currency.
  const inShillings = (key: string) =>
    shillingCell(sumBy(settlements, ({ details }) => restated(detailNumber(details, key), details)));
  return {
    title: lang('Consignment Settlement History', 'Historia ya Malipo ya Amana'),
    kpis: [
      kpi('Settlements', 'Malipo', settlements.length),
      kpi('Total Payout Pool', 'Jumla ya Malipo', inShillings('_payoutPool')),
      kpi('Total Buyer Margin', 'Jumla ya Faida', inShillings('Buyer margin (TZS)')),
    ],
    headers: [
      WORDS.date(),
      HEADS.batch(),
      lang('Sale Revenue', 'Mapato'),
      lang('Buyer Costs', 'Gharama'),
      lang('Buyer Margin', 'Faida'),
      lang('Payout Pool', 'Kiasi cha Malipo'),
      lang('Farmers Paid', 'Wakulima Waliolipwa'),
    ],
    rows: settlements.map((settlement) => [
      formatCalendarDate(dayOfRecord(settlement)),
      batchOf(settlement.details) || '—',
      ...['Sale revenue (TZS)', 'Buyer costs (TZS)', 'Buyer margin (TZS)', '_payoutPool'].map((key) =>
        recordedCell(detailNumber(settlement.details, key), currencyOf(settlement.details)),
      ),
      payoutsOf(settlement.details)
        .map(({ farmer }) => farmer)
        .join(', ') || '—',
    ]),
  };
}

/**
 * Covers coffee bought from outside vendors, with one row per vendor. Purchases without a vendor
 * name are gathered under a single "Unnamed vendor" row, so the rows still account for every
 * purchase in the key figures.
 */
export function externalPurchases(records: Records): Report {
  const purchases = ofType(records, 'coffee-external-purchase');
  const vendors = inNameOrder(
    purchases,
    (details) => detailText(details, 'Vendor') || lang('Unnamed vendor', 'Muuzaji asiyejulikana'),
  );
  // Divides total cost by total weight: 200 kg for 800,000 and 100 kg for 700,000 average 5,000
  // per kg, where the mean of the two prices would be 5,500.
  const averageOf = (some: Records) => perKgCell(worthOf(some, 'Kg'), totalOf(some, 'Kg'));
  return {
    subtitle: lang(
      'Coffee bought in from vendors, auctions or other factories rather than from your own registered farmers.',
      'Kahawa iliyonunuliwa kutoka kwa wauzaji au minada, si wakulima wako.',
    ),
    kpis: [
      kpi('Deliveries', 'Safari', purchases.length),
      kpi('Total Bought', 'Jumla Iliyonunuliwa', kgCell(totalOf(purchases, 'Kg'))),
      kpi('Total Cost', 'Gharama Jumla', shillingCell(worthOf(purchases, 'Kg'))),
      kpi('Average Price', 'Bei ya Wastani', averageOf(purchases)),
    ],
    headers: [
      lang('Vendor', 'Muuzaji'),
      lang('Deliveries', 'Safari'),
      HEADS.kg(),
      HEADS.bags(),
      lang('Cost', 'Gharama'),
      lang('Avg price/kg', 'Bei kwa kilo'),
    ],
    rows: vendors.map(([vendor, own]) => [
      vendor,
      own.length,
      kgCell(totalOf(own, 'Kg')),
      totalOf(own, 'Bag count'),
      shillingCell(worthOf(own, 'Kg')),
      averageOf(own),
    ]),
  };
}

/**
 * Values the closing stock of a ledger at the rates in the settings. Stock without a rate is still
 * listed by weight but adds nothing to the value, and the subtitle changes to say so.
 */
export function stockValuation(ledger: StockLedger, settings: CoffeeSettings): Report {
  // A negative rate is raised to 0, which the rest of the report treats as no rate set. It can
  // therefore never pull the total value down.
  const lines = linesOf(ledger).map((line) => ({ ...line, rate: Math.max(0, rateOf(settings, line.commodity)) }));
  // A line of 500 kg at 4,000 adds 2,000,000, while 200 kg at rate 0 adds nothing.
  const value = sumBy(lines, ({ closingKg, rate }) => closingKg * rate);
  // Lines whose closing weight is 0 are not counted, so an unused stage without a rate does not
  // set off the warning subtitle.
  const unpriced = lines.filter(({ closingKg, rate }) => closingKg !== 0 && rate === 0).length;
  // Both branches of the rate cells return two entries, which keeps every row at five cells
  // whether or not the line is priced.
  return {
    subtitle:
      unpriced > 0
        ? lang(
            'Closing stock valued at your per-stage rates. Some rows have no rate set for their stage, so they are shown in kg only — set the rates in Coffee Settings to value them.',
            'Stoki iliyobaki kwa viwango vyako. Baadhi hazina kiwango, zimeonyeshwa kwa kilo tu — weka viwango kwenye Mipangilio.',
          )
        : lang(
            'Closing stock at the end of this period, valued at your own per-stage rates from Coffee Settings.',
            'Stoki iliyobaki mwisho wa kipindi, kwa viwango vyako.',
          ),
    kpis: [
      kpi('Stock on Hand', 'Stoki Iliyopo', kgCell(sumBy(lines, ({ closingKg }) => closingKg))),
      kpi('Valued At', 'Thamani', value > 0 ? shillingCell(value) : '—'),
      kpi('Lines', 'Mistari', lines.length),
      kpi('Unpriced Stages', 'Hatua Bila Bei', unpriced),
    ],
    headers: [
      lang('Stock', 'Stoki'),
      HEADS.bags(),
      lang('Closing kg', 'Kilo Zilizobaki'),
      lang('Rate/kg', 'Kiwango'),
      HEADS.value(),
    ],
    rows: lines.map((line) => [
      `${commodities.label(line.commodity)} — ${lineName(line)}`,
      line.closingBags || 0,
      kgCell(line.closingKg),
      ...(line.rate > 0
        ? [line.rate, line.closingKg * line.rate].map(shillingCell)
        : [lang('not valued', 'haijathaminiwa'), '—']),
    ]),
  };
}
