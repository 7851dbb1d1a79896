import { Check } from 'lucide-preact';
import { Fragment, type ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { classNames } from '../../class-names.ts';
import { Avatar } from '../../display/avatar.tsx';
import type { Option, OptionValue } from './options.ts';
import './option-list.css';

export function rowId(listId: string, index: number): string | undefined {
  return index < 0 ? undefined : `${listId}-${index}`;
}

/** The next row that can be chosen in that direction, wrapping round; -1 when there is none. */
export function stepRow(rows: readonly Option<OptionValue>[], from: number, step: 1 | -1): number {
  const start = from < 0 && step < 0 ? 0 : from;
  for (let distance = 1; distance <= rows.length; distance += 1) {
    const index = (start + step * distance + rows.length) % rows.length;
    if (!rows[index]?.disabled) return index;
  }
  return -1;
}

/** Pressing in a list must not take the focus from the box that drives it. */
export function keepFocus(event: Event) {
  event.preventDefault();
}

/** More than the list has room for. */
const FIRST_ROWS = 14;
const TYPING_PAUSE_MS = 300;

/** While someone types, only the rows in sight are drawn. Those that must be scrolled to follow once the list stands. */
function useRowsInTurn<Row extends Option<OptionValue>>(rows: readonly Row[], active: number): readonly Row[] {
  const [standing, setStanding] = useState<readonly Row[]>([]);
  const isWhole =
    rows.length <= FIRST_ROWS ||
    active >= FIRST_ROWS ||
    (rows.length === standing.length && rows.every(({ value }, place) => value === standing[place]?.value));
  useEffect(() => {
    const timer = isWhole ? undefined : setTimeout(() => setStanding(rows), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  });
  return isWhole ? rows : rows.slice(0, FIRST_ROWS);
}

interface OptionListProps<Row> {
  id: string;
  label: string | undefined;
  rows: readonly Row[];
  active: number;
  chosen?: OptionValue | undefined;
  /** The row that offers to create a record, which stands out from the others. */
  createRow?: Row | undefined;
  rowAction?: ((row: Row) => ComponentChildren) | undefined;
  onChoose: (row: Row) => void;
}

/** The rows of an open select or picker. The focus stays in the control, which points at `active`. */
export function OptionList<Row extends Option<OptionValue>>(props: OptionListProps<Row>) {
  const { id, active } = props;
  const rows = useRowsInTurn(props.rows, active);
  useEffect(() => {
    document.getElementById(rowId(id, active) ?? '')?.scrollIntoView({ block: 'nearest' });
  }, [id, active]);
  if (rows.length === 0) return null;

  return (
    <div id={id} class="option-list" role="listbox" aria-label={props.label} onMouseDown={keepFocus}>
      {rows.map((row, index) => (
        <Fragment key={index}>
          {row.group && row.group !== rows[index - 1]?.group && (
            <div class="option-group" role="presentation">
              {row.group}
            </div>
          )}
          <div
            id={rowId(id, index)}
            class={classNames('option', index === active && 'vx-active', row === props.createRow && 'option-create')}
            role="option"
            data-i={row === props.createRow ? undefined : index}
            aria-selected={row !== props.createRow && row.value === props.chosen}
            aria-disabled={row.disabled}
            onClick={() => !row.disabled && props.onChoose(row)}
          >
            {row.icon && <row.icon size={16} />}
            {row.initialsOf !== undefined && <Avatar name={row.initialsOf} size="small" />}
            <span class="option-text">
              {row.label}
              {row.sub && <small>{row.sub}</small>}
            </span>
            {row.aside && <span class="option-aside">{row.aside}</span>}
            {props.rowAction?.(row)}
            {row !== props.createRow && row.value === props.chosen && <Check size={14} />}
          </div>
        </Fragment>
      ))}
    </div>
  );
}
