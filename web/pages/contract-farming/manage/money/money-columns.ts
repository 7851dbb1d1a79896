/*
 * Holds what the expense and sale tables have in common: the row order, the place column and the
 * look of the accounting badge.
 */
import { namesOf, placeOfNamed, placePath } from '#contract/farming/manage/farm-index.ts';
import { type FarmRecord, live, type NamedPlace, type Posted } from '#contract/farming/manage/farm-records.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { farmIndex } from '../../store/farm-view.ts';
import { FARM_WORDS } from '../terms.ts';

/**
 * Sorting is stable, so reversing first decides between equal dates: the record further down the
 * list comes out first. With a (1 May), b (2 May), c (1 May), the reversal gives c, b, a and the
 * sort then b, c, a.
 */
export function latestFirst<Row extends FarmRecord & { date?: string }>(records: readonly Row[]): Row[] {
  return live(records)
    .reverse()
    .sort((first, second) => inOrder(second.date, first.date));
}

/** The place by its present names; one that is gone, by the names that it had. */
export function placeColumn<Row extends NamedPlace>() {
  const pathOf = (record: Row) => placePath(namesOf(placeOfNamed(farmIndex(), record))) || placePath(record);
  return textColumn(FARM_WORDS.place(), pathOf, { phone: 'wide' });
}

/**
 * The invoice id alone decides whether a record counts as posted. The reference number is just the
 * label, so an id without a number reads "Posted".
 */
export function postingLook({ accountingInvoiceId, accountingReferenceNumber }: Posted): BadgeLook {
  return accountingInvoiceId
    ? { label: accountingReferenceNumber || lang('Posted', 'Imeingizwa'), tone: 'neutral' }
    : { label: lang('Not posted', 'Haijaingizwa'), tone: 'danger' };
}
