/*
 * Cell builders and a grouping by name for the coffee reports, which turn raw weights and sums
 * into what a report table shows.
 */
import { type Details, groupedByName } from '#contract/manufacturing/action.ts';
import { twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import type { ReportCell, StyledCell } from '#documents/reports/report.ts';
import { shillingCell } from '../../reports/shilling-cell.ts';
import { kgText, type Records } from '../frame/figures.ts';

/** Reads with its unit, and stays a number in a workbook. */
export const kgCell = (kg: number): StyledCell => ({ text: kgText(kg), value: twoPlaces(kg) });

/**
 * A weight of zero or less gives a dash, so nothing is divided by zero. 9,000 shillings over 2 kg
 * becomes a cell of 4,500.
 */
export const perKgCell = (shillings: number, kg: number): ReportCell => (kg > 0 ? shillingCell(shillings / kg) : '—');

export function inNameOrder(records: Records, nameOf: (details: Details) => string) {
  return groupedByName(records, nameOf).toSorted(([one], [other]) => one.localeCompare(other));
}
