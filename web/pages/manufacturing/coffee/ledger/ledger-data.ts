/*
 * Reads the coffee stock ledger and shapes it into rows of figures that the screen, the printout
 * and the workbook can share. A period becomes a pair of instants for the query, and the reply
 * holds a list of lines under each commodity. gridsOf joins two such replies, one for the period
 * and one for the season up to its end.
 */
import { addDays, startOfDay } from '#contract/calendar-day.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { COMMODITIES, type LedgerRow, type StockLedger } from '#contract/manufacturing/coffee/stock.ts';
import { capitalise } from '#contract/wording.ts';
import { companyData } from '#core/session/company-data.ts';

/** The period's first instant, and the first one after it. */
export function boundsOf(period: Period | null) {
  const { start, end } = period ?? ALL_TIME;
  // The end is exclusive, so the last day counts in full: 1 to 31 March runs from the start of 1
  // March to the start of 1 April.
  return { from: startOfDay(start), to: startOfDay(addDays(end, 1)) };
}

export function readLedger(period: Period | null, locationId = '') {
  const query = { ...boundsOf(period), ...(locationId && { locationId }) };
  return companyData.call('GET /manufacturing/coffee/stock-ledger', { query });
}

export const stockInHand = companyData.resource('GET /manufacturing/coffee/stock-ledger', { query: boundsOf(null) });

export const linesOf = (ledger: StockLedger) =>
  COMMODITIES.flatMap((commodity) => (ledger[commodity] ?? []).map((row) => ({ ...row, commodity })));

/**
 * A line stays if either closing figure is other than zero, so bags without kilograms still show.
 */
export const heldLines = (ledger: StockLedger) =>
  linesOf(ledger).filter(({ closingKg, closingBags }) => closingKg || closingBags);

export const lineName = ({ cropType, grade }: LedgerRow) => `${capitalise(cropType || '—')} ${grade ?? ''}`.trim();

/** The season opens on 1 July. */
export function seasonUpTo({ end }: Period): Period {
  const year = Number(end.slice(0, 4));
  // Month and day are compared as text, which works because both have two digits. An end of
  // 2025-03-15 gives 2024-07-01, and 2025-07-01 gives that same day.
  return { start: `${end.slice(5) >= '07-01' ? year : year - 1}-07-01`, end };
}

/** Bags and kilograms of opening, in, out, dispatched, closing and the season's closing, for each commodity that has lines. */
export function gridsOf(period: StockLedger, season: StockLedger) {
  const grids = COMMODITIES.map((commodity) => ({
    commodity,
    rows: (period[commodity] ?? []).map((row) => {
      // Lines are matched by key. One that the season lacks uses its own closing figures as the
      // cumulative ones.
      const cumulative = season[commodity]?.find(({ key }) => key === row.key) ?? row;
      const figures = [
        [row.openingBags, row.openingKg],
        [row.inBags, row.inKg],
        [row.outBags, row.outKg],
        [row.dispatchBags ?? 0, row.dispatchKg ?? 0],
        [row.closingBags, row.closingKg],
        [cumulative.closingBags, cumulative.closingKg],
      ];
      return { name: lineName(row), figures: figures.flat() };
    }),
  }));
  return grids.filter(({ rows }) => rows.length > 0);
}

export type Grid = ReturnType<typeof gridsOf>[number];
