import { ArrowDown, ArrowUp } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useMemo, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';
import { EmptyState } from '../feedback/empty-state.tsx';
import { enterMovesOn } from '../form/next-box.ts';
import { present, type OptionalItems } from '../present.ts';
import { isPhoneLayout } from '../theme/phone-layout.ts';
import type { Column } from './columns.tsx';
import type { SortDirection } from './list-rules.ts';
import { safely } from './odd-record.ts';
import { RowBlock, ROWS_PER_BLOCK } from './row-block.tsx';
import { createRowSlots } from './row-slots.ts';
import { useRowsInTurn } from './rows-in-turn.ts';
import { TickBox, type Selection } from './selection.tsx';
import { cellClassesOf, TableRow, type RowOptions } from './table-row.tsx';
import './table.css';
import './table-cards.css';

export interface Sort {
  /** The column's place among those shown, from 0. */
  column: number;
  direction: SortDirection;
}

export interface TableOptions<Row> extends RowOptions<Row> {
  columns: OptionalItems<Column<Row>>;
  /** The table's accessible name. */
  label?: string;
  /** Needed for a selection, and for cells that hold state. */
  rowKey?: (row: Row) => string;
  /** Adds a column of tick boxes. */
  selection?: Selection;
  canSelect?: (row: Row) => boolean;
  /** Makes the header's tick box cover the matching rows of every page, under this name. */
  selectAllLabel?: string;
  /** The first cell of the totals row, "Total" unless said. */
  totalLabel?: string;
  /** Shown when there are no rows: a text, or an `EmptyState`. */
  empty?: ComponentChildren;
  /** On phones each row becomes a card, in place of scrolling sideways. */
  cards?: boolean;
  id?: string;
}

interface TableProps<Row> extends TableOptions<Row> {
  rows: readonly Row[];
  /** When `rows` is one page: the rows to total, and the place of the page's first row among them. */
  allRows?: readonly Row[];
  firstIndex?: number;
  /** Draws the rows that the window can show first, and the others after the paint. */
  inTurn?: boolean;
  sort?: Sort;
  onSort?: (sort: Sort) => void;
  /** What a column must have to be sorted. */
  sortsBy?: 'value' | 'sortKey';
}

function HeaderCell<Row>({
  column,
  place,
  sort,
  onSort,
}: { column: Column<Row>; place: number } & Pick<TableProps<Row>, 'sort' | 'onSort'>) {
  const direction = sort?.column === place ? sort.direction : undefined;
  const Arrow = direction === 'descending' ? ArrowDown : ArrowUp;
  const sortByThis = () =>
    onSort?.({ column: place, direction: direction === 'ascending' ? 'descending' : 'ascending' });
  if (!column.header) return <td style={{ width: column.width }} />;
  return (
    <th
      scope="col"
      class={column.align && `cell-${column.align}`}
      style={{ width: column.width }}
      aria-sort={direction}
    >
      {onSort ? (
        <button type="button" class="table-sort" onClick={sortByThis}>
          {column.header}
          <Arrow size={12} aria-hidden="true" />
        </button>
      ) : (
        column.header
      )}
    </th>
  );
}

function TotalsRow<Row>({ columns, table }: { columns: Column<Row>[]; table: TableProps<Row> }) {
  if (!columns.some((column) => column.footer)) return null;
  const cellClasses = cellClassesOf(columns, table);
  const label = table.totalLabel ?? WORDS.total();
  // A phone's card leaves some columns out, and must still say that this is the total.
  const labelled = Math.max(
    0,
    columns.findIndex(({ footer, phone }) => !footer && phone !== 'hidden'),
  );
  return (
    <tfoot>
      <tr class="table-row" data-kind="total">
        {table.selection && <td />}
        {columns.map((column, place) => (
          <td class={cellClasses[place]} data-label={column.footer && column.header}>
            {safely(() => column.footer?.(table.allRows ?? table.rows), '—') ?? (place === labelled && label)}
          </td>
        ))}
        {table.rowActions && <td />}
      </tr>
    </tfoot>
  );
}

const canAlwaysSelect = () => true;
const NO_ROWS: readonly never[] = [];

/** Rows after these are drawn in blocks, and only near the screen. */
const ALWAYS_DRAWN = 2 * ROWS_PER_BLOCK;

/** Rows under headers, with an optional totals row. For search, sorting and paging, use `RecordList`. */
export function Table<Row>(props: TableProps<Row>) {
  const { rowKey, selection, canSelect = canAlwaysSelect, firstIndex = 0, empty } = props;
  // A server may give null for a record's empty list.
  const rows = props.rows ?? NO_ROWS;
  const columns = useMemo(() => present(props.columns), [props.columns]);
  const cellClasses = useMemo(() => cellClassesOf(columns, props), [columns, !props.onRowClick]);
  const rowSlots = useMemo(createRowSlots, []);
  const asCards = props.cards && isPhoneLayout.value;
  const keyOf = (row: Row, index: number) => rowKey?.(row) ?? String(firstIndex + index);
  const selectable = props.selectAllLabel ? (props.allRows ?? rows) : rows;
  // There may be tens of thousands, and a tick changes none of them.
  const selectableKeys = useMemo(
    () => (selection ? selectable.filter(canSelect).map(keyOf) : []),
    [selection, selectable, canSelect, rowKey, firstIndex],
  );
  const body = useRef<HTMLTableSectionElement>(null);
  const firstRows = useMemo(() => rows.slice(0, ALWAYS_DRAWN), [rows]);
  const drawnRows = useRowsInTurn(firstRows, body, props.inTurn && rowKey);
  if (rows.length === 0 && empty) return typeof empty === 'string' ? <EmptyState>{empty}</EmptyState> : <>{empty}</>;

  const slots = rowSlots.assign(drawnRows.map(keyOf));

  const drawRow = (row: Row, index: number) => (
    <TableRow
      key={slots.get(keyOf(row, index)) ?? keyOf(row, index)}
      rowKey={keyOf(row, index)}
      onTouch={rowSlots.touch}
      row={row}
      index={firstIndex + index}
      columns={columns}
      cellClasses={cellClasses}
      isCard={asCards}
      selection={selection}
      canTick={selection && canSelect(row)}
      onRowClick={props.onRowClick}
      rowHint={props.rowHint}
      rowActions={props.rowActions}
      rowKind={props.rowKind}
      expanded={props.expanded}
    />
  );
  const drawBlock = (start: number) =>
    rows.slice(start, start + ROWS_PER_BLOCK).map((row, offset) => drawRow(row, start + offset));

  const blockCount = Math.max(0, Math.ceil((rows.length - ALWAYS_DRAWN) / ROWS_PER_BLOCK));
  const blockStarts = Array.from({ length: blockCount }, (_, block) => ALWAYS_DRAWN + block * ROWS_PER_BLOCK);

  return (
    // A tab stop, so that a wide table can be scrolled by keyboard.
    <div class="table-scroll" tabIndex={asCards ? undefined : 0}>
      <table
        id={props.id}
        class={classNames('table', asCards && 'table-cards')}
        aria-label={props.label}
        {...enterMovesOn()}
      >
        <thead>
          <tr>
            {selection && (
              <th class="cell-tick" data-label={lang('Select all', 'Chagua zote')}>
                <TickBox
                  selection={selection}
                  keys={selectableKeys}
                  label={
                    props.selectAllLabel ?? lang('Select all rows on this page', 'Chagua mistari yote ya ukurasa huu')
                  }
                />
              </th>
            )}
            {columns.map((column, place) => (
              <HeaderCell
                column={column}
                place={place}
                sort={props.sort}
                onSort={column[props.sortsBy ?? 'value'] ? props.onSort : undefined}
              />
            ))}
            {props.rowActions && (
              <th class="cell-actions">
                <span class="visually-hidden">{lang('Actions', 'Vitendo')}</span>
              </th>
            )}
          </tr>
        </thead>
        <tbody ref={body}>{drawnRows.map(drawRow)}</tbody>
        {blockStarts.map((start) => (
          <RowBlock
            key={start}
            rowCount={Math.min(ROWS_PER_BLOCK, rows.length - start)}
            drawRows={() => drawBlock(start)}
          />
        ))}
        <TotalsRow columns={columns} table={props} />
      </table>
    </div>
  );
}
