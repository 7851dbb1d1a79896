/*
 * Supplies the building blocks from which the coffee record pages are made: columns for batch,
 * moisture, terms and money, and a panel that lists the records of one type. A page passes a
 * record type and its columns to typePanel, which checks that the type is in use and wraps a
 * TypeList. The list then adds the date, the sign-off column and the review action where they
 * apply. List sources are kept in a module-level map, so a type keeps one source however often its
 * panel is drawn.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { batchOf, CERTIFIABLE_TYPES, typeCounts } from '#contract/manufacturing/coffee/chain.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import type { Joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { currencyOf, moneyText } from '#features/manufacturing-records/record-money.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { ActionList } from '../../corrections/correctable-list.tsx';
import { newestFirst, recordDateColumn } from '../../history/detail-columns.ts';
import type { RecordPanel } from '../../shared-mode/record-tabs.tsx';
import { typeName } from '../frame/chain-words.ts';
import { moistureVerdict } from '../frame/figures.ts';
import { HEADS } from '../frame/terms.ts';
import { seesPrices, settings } from '../frame/works.ts';
import { reviewAction } from './certify.ts';

export type RecordColumn = Column<ManufacturingAction>;

/**
 * The drawer's code is loaded when a batch is first opened, not with the page. If forDialog yields
 * no module, the optional call does nothing.
 */
export const openBatch = async (batch: string) =>
  (await forDialog(import('./batch-drawer.tsx')))?.openBatchDrawer(batch);

export function batchColumn(): RecordColumn {
  return {
    header: HEADS.batch(),
    nowrap: true,
    // The cell draws a button, so the plain batch text is given separately for the table to work
    // with.
    value: ({ details }) => batchOf(details),
    cell: ({ details }) =>
      batchOf(details) ? (
        <Button variant="link" size="small" onClick={() => openBatch(batchOf(details))}>
          {batchOf(details)}
        </Button>
      ) : (
        '—'
      ),
  };
}

/**
 * The key does two jobs: it names the detail to read and serves as the English heading. Rewording
 * the heading here would therefore read a different field.
 */
export function termColumn(key: string, swahili: string, terms: { label: (value: string) => string }): RecordColumn {
  return textColumn(lang(key, swahili), ({ details }) => terms.label(detailText(details, key)));
}

/**
 * A reading of 0 counts as not taken: the cell is blank and gets no tone. A reading of 11.5 shows
 * as "11.5%", coloured by its verdict.
 */
export function moistureColumn(key: string): RecordColumn {
  const reading = ({ details }: ManufacturingAction) => detailNumber(details, key);
  return textColumn(lang('Moisture', 'Unyevu'), (record) => (reading(record) ? `${reading(record)}%` : ''), {
    align: 'end',
    tone: (record) => reading(record) > 0 && moistureVerdict(reading(record)).tone,
  });
}

/** In the record's own currency. Not drawn for a role that sees no prices. */
export function moneyColumn(header: string, amountOf: (record: ManufacturingAction) => number): RecordColumn | false {
  // An amount of 0 is drawn as a dash, so an unpriced record does not look as if it were worth
  // nothing.
  const cell = (record: ManufacturingAction) =>
    amountOf(record) ? moneyText(amountOf(record), currencyOf(record.details)) : '—';
  // The role is checked when the column is built, not cell by cell. Callers get false in place of
  // a column and must put it in a list that accepts false items.
  return seesPrices() && { header, align: 'end', nowrap: true, value: amountOf, cell };
}

const certificationStates = vocabulary({
  pending: ['Awaiting sign-off', 'Inasubiri uthibitisho', 'info'],
  certified: ['Certified', 'Imethibitishwa', 'success'],
  returned: ['↩ Returned', '↩ Imerudishwa', 'warning'],
  rejected: ['✕ Rejected', '✕ Imekataliwa', 'danger'],
});

/**
 * A record without a certification state gets no badge. The remarks made at sign-off appear as the
 * detail of the same cell.
 */
const certificationColumn = (): RecordColumn =>
  badgeColumn(
    lang('Sign-off', 'Uthibitisho'),
    (record) => (certificationOf(record) ? certificationStates.look(certificationOf(record)) : undefined),
    {
      detail: ({ details }) => detailText(details, 'certificationRemarks'),
    },
  );

/**
 * Holds the source of each type for as long as the page's code is loaded, shared by every TypeList
 * of that type.
 */
const lists = new Map<string, Joined<ManufacturingAction[]>>();

interface TypeListProps {
  type: string;
  columns: OptionalItems<RecordColumn>;
  empty?: string;
  /**
   * These come first in the row's menu, ahead of the review action; leaving them out adds none.
   */
  rowActions?: (record: ManufacturingAction) => OptionalItems<Action>;
  /** False where the columns place the date themselves. */
  dated?: boolean;
}

/** The records of one type, newest first, with their corrections and, for a stage report, its sign-off. */
export function TypeList({ type, columns, empty, rowActions, dated = true }: TypeListProps) {
  // Reuses the source from an earlier render. Making a new one each time would hand useFresh and
  // the list a different object on every draw.
  const source = lists.get(type) ?? newestFirst(type);
  lists.set(type, source);
  useFresh(source, 30_000);
  // Switches on the sign-off column and the review action together, so a record that can be
  // reviewed also shows its state.
  const isCertifiable = CERTIFIABLE_TYPES.includes(type);
  return (
    <ActionList
      source={source}
      label={typeName(type)}
      empty={empty ?? lang('Nothing recorded yet.', 'Bado hakuna kilichorekodiwa.')}
      columns={[...columns, dated && recordDateColumn(), isCertifiable && certificationColumn()]}
      rowActions={(record) => [...(rowActions?.(record) ?? []), isCertifiable && reviewAction(record)]}
    />
  );
}

/** None while the type's phase is off. */
export function typePanel(
  type: string,
  columns: TypeListProps['columns'],
  more?: Omit<TypeListProps, 'type' | 'columns'>,
): RecordPanel | false {
  // The type string serves as panel id, form flow and list type at once, and one label names both
  // tab and form. When typeCounts is false the whole expression is false, and the caller's panel
  // list has to accept that.
  const label = typeName(type);
  const form = { flow: type, label };
  return (
    typeCounts(settings(), type) && {
      id: type,
      label,
      form,
      content: <TypeList type={type} columns={columns} {...more} />,
    }
  );
}
