import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';

type Look = Parameters<typeof textColumn<ManufacturingAction>>[2];

/** A detail under its key, which is its English heading. */
export function detailColumn(key: string, swahili: string, look?: Look): Column<ManufacturingAction> {
  return textColumn(lang(key, swahili), ({ details }) => detailText(details, key), look);
}

export function figureColumn(key: string, swahili: string, look?: Look): Column<ManufacturingAction> {
  return numberColumn(lang(key, swahili), ({ details }) => detailNumber(details, key) || null, look);
}

export const momentOf = ({ details, createdAt }: ManufacturingAction) => detailText(details, 'Date') || createdAt;

export const recordDateColumn = () => dateColumn(WORDS.date(), momentOf);

/** The records of one type, for a table. Call it once, not while drawing. */
export const newestFirst = (type: string) => readFrom([type], (actions) => actions.toReversed());
