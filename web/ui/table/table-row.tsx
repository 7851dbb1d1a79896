import { useSignal } from '@preact/signals';
import { Fragment, type ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { ActionButtons } from '../actions/action-buttons.tsx';
import type { Action } from '../actions/menu.tsx';
import { classNames } from '../class-names.ts';
import { orDash, type OptionalItems } from '../present.ts';
import type { CellValue, Column } from './columns.tsx';
import { safely } from './odd-record.ts';
import { TickBox, type Selection } from './selection.tsx';

const LONGEST_IN_A_THIRD = '+255 713 497 430'.length;

const LONGEST_ON_ONE_LINE = 40;

/** `heading`, `subtotal` and `total` shape a statement; `muted` is for voided or inactive records. */
export type RowKind = 'heading' | 'subtotal' | 'total' | 'muted' | 'warning' | 'danger';

export interface RowOptions<Row> {
  onRowClick?: (row: Row) => unknown;
  /** The tooltip of a row that can be clicked. */
  rowHint?: string;
  /** The first stands in the row. The rest, and all on a phone's card, go into a menu. */
  rowActions?: (row: Row) => OptionalItems<Action>;
  rowKind?: (row: Row) => RowKind | false | undefined;
  /** Drawn across the table under its row, when it returns anything. */
  expanded?: (row: Row) => ComponentChildren;
}

interface TableRowProps<Row> extends RowOptions<Row> {
  row: Row;
  rowKey: string;
  onTouch: (rowKey: string) => void;
  index: number;
  columns: Column<Row>[];
  cellClasses: string[];
  isCard?: boolean;
  selection?: Selection;
  canTick?: boolean;
}

/** The class of each column's cells. A phone's card may leave out only what a tap on it tells. */
export function cellClassesOf<Row>(columns: Column<Row>[], { onRowClick }: RowOptions<Row>): string[] {
  const title = columns.find(({ phone }) => phone === 'title') ?? columns.find(({ phone }) => phone !== 'hidden');
  const status =
    columns.find(({ phone }) => phone === 'status') ??
    columns.findLast((column) => column.isBadge && !column.phone && column !== title);
  return columns.map((column) =>
    classNames(
      column.align && `cell-${column.align}`,
      column.strong && 'cell-strong',
      column.nowrap && 'cell-nowrap',
      column === title && 'cell-title',
      column === status && 'cell-status',
      column.phone && (column.phone !== 'hidden' || onRowClick) && `cell-phone-${column.phone}`,
    ),
  );
}

/** On a card an empty value takes no room, and a text that would wrap in a third of the line takes two. */
function cardRoom(content: ComponentChildren, detail: CellValue, saidElsewhere = false): string | false {
  if (saidElsewhere || (!detail && orDash(content) === '—')) return 'cell-blank';
  return typeof content === 'string' && content.length > LONGEST_IN_A_THIRD && 'cell-long';
}

function startsOnControl({ target }: Event): boolean {
  return target instanceof Element && target.closest('a, button, input, select, textarea, label, .cell-tick') !== null;
}

/** Keep its props the same between drawings: a keystroke in the search then spares the rows that stay. */
export function TableRow<Row>({
  row,
  rowKey,
  onTouch,
  index,
  columns,
  cellClasses,
  isCard,
  selection,
  canTick,
  onRowClick,
  rowActions,
  ...options
}: TableRowProps<Row>) {
  const expansion = safely(() => options.expanded?.(row));
  const touch = () => onTouch(rowKey);
  const opening = useSignal<string | undefined>(undefined);
  /** Once for a double click, and for an impatient press while the record still loads. */
  async function open() {
    if (opening.peek() === rowKey) return;
    opening.value = rowKey;
    try {
      await onRowClick?.(row);
    } finally {
      opening.value = undefined;
    }
  }
  const opener = onRowClick && {
    'aria-busy': opening.value === rowKey || undefined,
    title: options.rowHint,
    tabIndex: 0,
    onClick: (event: MouseEvent) => void (startsOnControl(event) || open()),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== 'Enter' || event.target !== event.currentTarget) return;
      event.preventDefault();
      void open();
    },
  };

  return (
    <>
      <tr
        class="table-row"
        data-kind={safely(() => options.rowKind?.(row)) || undefined}
        onFocusIn={touch}
        onClickCapture={touch}
        {...opener}
      >
        {selection && (
          <td class="cell-tick">
            <TickBox selection={selection} keys={canTick ? [rowKey] : []} label={lang('Select row', 'Chagua mstari')} />
          </td>
        )}
        {columns.map((column, place) => {
          const content = safely(() => column.cell(row, index), '—');
          const detail = safely(() => column.detail?.(row));
          // A cell's own components may hold state, which must not pass to the next record in this row's place.
          const mayHoldState = typeof content === 'object' && !column.isBadge && !column.isStateless;
          return (
            <td
              class={classNames(
                cellClasses[place],
                column.nowrap && typeof content === 'string' && content.length > LONGEST_ON_ONE_LINE && 'cell-wraps',
                isCard &&
                  cardRoom(
                    content,
                    detail,
                    safely(() => column.saidElsewhere?.(row)),
                  ),
              )}
              data-label={column.header}
              data-tone={safely(() => column.tone?.(row)) || undefined}
            >
              {mayHoldState ? <Fragment key={rowKey}>{content}</Fragment> : content}
              {detail ? <div class="cell-detail">{detail}</div> : null}
            </td>
          );
        })}
        {rowActions && (
          <td class="cell-actions">
            <ActionButtons actions={safely(() => rowActions(row), [])} inline={isCard ? 0 : 1} variant="ghost" />
          </td>
        )}
      </tr>
      {expansion && (
        <tr key={rowKey} class="table-expansion">
          <td colSpan={columns.length + (selection ? 1 : 0) + (rowActions ? 1 : 0)}>{expansion}</td>
        </tr>
      )}
    </>
  );
}
