/*
 * Gives the crushing record pages their common columns and lists. The column makers take a detail
 * key and derive the heading and the cell from it, so a page names just its fields. typePanel
 * wraps TypeList as a tab, and TypeList binds a record type to its source, its refresh and the
 * correction list. Makers that read the language or the role must be called while rendering, not
 * at module level.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { CRUSHING_TYPES } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { processName } from '#features/crushing/process-name.ts';
import { badgeColumn, type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';
import type { RecordListProps } from '#ui/table/record-list.tsx';
import { ActionList } from '../../corrections/correctable-list.tsx';
import { usualTypeLabel } from '../../history/action-words.ts';
import { detailColumn, figureColumn, newestFirst } from '../../history/detail-columns.ts';
import type { RecordPanel } from '../../shared-mode/record-tabs.tsx';
import { isOn, seesPrices } from '../frame/quarry.ts';
import { approvalOf, type DetailKey, headOf, swahiliOf } from '../frame/terms.ts';

type RecordColumn = Column<ManufacturingAction>;
type Look = Parameters<typeof detailColumn>[2];
type ListProps = Omit<RecordListProps<ManufacturingAction>, 'rowKey' | 'source'>;

export const TITLE: Look = { strong: true, phone: 'title' };

export const NOT_ON_PHONE: Look = { phone: 'hidden' };

export const said = (key: DetailKey, look?: Look) => detailColumn(key, swahiliOf(key), look);

export const counted = (key: DetailKey, look?: Look) => figureColumn(key, swahiliOf(key), look);

/**
 * For fields that store a code: the label function turns the stored value into words and also
 * receives the empty text of a record without the field.
 */
export const termColumn = (key: DetailKey, label: (value: string) => string, look?: Look): RecordColumn =>
  textColumn(headOf(key), ({ details }) => label(detailText(details, key)), look);

export const processColumn = (look?: Look) => termColumn('Process', processName, look);

/**
 * Without the right to see prices the column stays, but its cells hold a fixed mask and the amount
 * is not read. With it, a zero or missing amount becomes null, so the cell does not claim a price
 * of 0.
 */
export const moneyColumn = (key: DetailKey): RecordColumn =>
  seesPrices()
    ? numberColumn(headOf(key), ({ details }) => detailNumber(details, key, 'Amount') || null)
    : textColumn(headOf(key), () => '•••', { align: 'end' });

/**
 * Shows the remarks sent with the verdict under the badge, so the reason for a return or rejection
 * is visible in the list.
 */
export const approvalColumn = (): RecordColumn =>
  badgeColumn(lang('Approval', 'Uthibitisho'), approvalOf, {
    detail: ({ details }) => detailText(details, 'certificationRemarks'),
  });

/**
 * Built once at load, so each render and each page that lists a type gets the same source. A type
 * outside CRUSHING_TYPES falls back to a source made on the spot.
 */
const lists = new Map(CRUSHING_TYPES.map((type) => [type, newestFirst(type)]));

/** The records of one type, newest first, with their corrections. */
export function TypeList({ type, ...list }: ListProps & { type: string }) {
  const source = lists.get(type) ?? newestFirst(type);
  useFresh(source, 30_000);
  // The caller's props are spread last, so a list may replace this text with its own.
  const empty = lang('Nothing recorded yet.', 'Hakuna kilichorekodiwa bado.');
  return <ActionList source={source} label={usualTypeLabel(type)} empty={empty} {...list} />;
}

/** None while the type's stage is off. */
export function typePanel(type: string, label: string, list: ListProps): RecordPanel | false {
  // The type serves as tab id, form flow and list source alike, which keeps the "add" form and the
  // records shown in step.
  const form = { flow: type, label: usualTypeLabel(type) };
  return isOn(type) && { id: type, label, form, content: <TypeList type={type} {...list} /> };
}
