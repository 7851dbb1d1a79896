import { ArrowDown, ArrowUp, Plus, Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { isSame } from '#contract/same-value.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '../actions/button.tsx';
import { FieldFrame, groupAttributes } from './field-frame.tsx';
import type { Binding, Field, Fields } from './field.ts';
import { enterMovesOn } from './next-box.ts';
import { useControl, type FieldProps } from './use-control.ts';
import './rows-field.css';

interface RowColumn<Row> {
  header: string;
  /** A grid track: '120px', or '2fr' for twice the usual share. */
  width?: string;
  align?: 'end';
  /** On a phone it has a line to itself, as the first column always does. */
  wideOnPhones?: boolean;
  /** A bare control, named with `aria-label`, or a figure worked out from the row. */
  cell: (fields: Fields<Row>, row: Row, index: number) => ComponentChildren;
}

interface RowsProps<Row> extends FieldProps {
  columns: readonly RowColumn<NoInfer<Row>>[];
  /** Without it there is no Add button. */
  newRow?: () => NoInfer<Row>;
  addLabel?: string;
  minRows?: number;
  maxRows?: number;
  reorder?: boolean;
  /** Shown in place of the rows when there are none. */
  empty?: string;
  /** Opposite the Add button: a total. */
  footer?: ComponentChildren;
}

/** Handles on the members of one row. They read the list afresh, so two writes in a row both count. */
function rowFields<Row extends object>(rows: Field<Row[]>, index: number, drawn: Row): Fields<Row> {
  const row = () => rows.value[index] ?? drawn;
  return new Proxy<Fields<Row>>(Object.create(null), {
    get: (_target, name: keyof Row & string) => ({
      get value() {
        return row()[name];
      },
      set value(next) {
        rows.value = rows.value.with(index, { ...row(), [name]: next });
      },
    }),
  });
}

function swapped<Item>(items: Item[], index: number): Item[] {
  return items.toSpliced(index, 2, ...items.slice(index, index + 2).toReversed());
}

/** A short repeating group: guarantors, ingredients, allowances. Rows stack on a narrow screen. */
export function RowsField<Row extends object>(props: RowsProps<Row> & Binding<Row[]>) {
  const { columns, newRow, minRows = 0, maxRows = Infinity, disabled } = props;
  const control = useControl(props, { isGroup: true });
  const rows = control.value;
  const latest = useRef(rows);
  latest.current = rows;
  const list: Field<Row[]> = {
    get value() {
      return props.field?.value ?? latest.current;
    },
    set value(next) {
      latest.current = next;
      control.set(next);
    },
  };

  // Rows have no ids, so each gets a key that follows it, and with it its focus and half-typed text.
  const keys = useRef<symbol[]>([]);
  keys.current = rows.map((_row, index) => keys.current[index] ?? Symbol());

  function rearrange(change: <Item>(items: Item[]) => Item[]) {
    keys.current = change(keys.current);
    list.value = change(list.value);
  }

  const group = useRef<HTMLDivElement>(null);
  const isFocusWanted = useRef(false);
  useLayoutEffect(() => {
    if (!isFocusWanted.current) return;
    isFocusWanted.current = false;
    group.current?.querySelector<HTMLElement>('.rows-row:last-child input')?.focus();
  });

  function addRow(): boolean {
    const [last, fresh] = [list.value.at(-1), newRow?.()];
    if (!fresh || rows.length >= maxRows || isSame(last, fresh)) return false;
    isFocusWanted.current = true;
    list.value = [...list.value, fresh];
    return true;
  }

  const rowButtons = (index: number) => (
    <div class="rows-buttons">
      {props.reorder && (
        <>
          <IconButton
            icon={ArrowUp}
            size="small"
            label={lang('Move up', 'Sogeza juu')}
            disabled={disabled || index === 0}
            onClick={() => rearrange((items) => swapped(items, index - 1))}
          />
          <IconButton
            icon={ArrowDown}
            size="small"
            label={lang('Move down', 'Sogeza chini')}
            disabled={disabled || index === rows.length - 1}
            onClick={() => rearrange((items) => swapped(items, index))}
          />
        </>
      )}
      <IconButton
        icon={Trash2}
        size="small"
        label={lang('Remove row', 'Ondoa mstari')}
        disabled={disabled || rows.length <= minRows}
        onClick={() => rearrange((items) => items.toSpliced(index, 1))}
      />
    </div>
  );

  const tracks = columns.map(({ width = '1fr' }) => `minmax(0, ${width})`).join(' ');
  return (
    <FieldFrame of={{ wide: true, ...props }} control={control} labelFor={false}>
      <div role="group" class="rows-field" {...groupAttributes(props, control)}>
        {rows.length === 0 && props.empty && <p class="muted">{props.empty}</p>}
        {rows.length > 0 && (
          <div ref={group} class="rows-grid" style={{ '--tracks': tracks }} {...enterMovesOn({ addRow })}>
            {rows.map((row, index) => (
              <div key={keys.current[index]} class="rows-row">
                {columns.map(({ header, align, wideOnPhones, cell }) => (
                  <div class="rows-cell" data-header={header} data-align={align} data-wide={wideOnPhones}>
                    {cell(rowFields(list, index, row), row, index)}
                  </div>
                ))}
                {rowButtons(index)}
              </div>
            ))}
          </div>
        )}
        <div class="rows-footer">
          {newRow && rows.length < maxRows && (
            <Button
              icon={Plus}
              size="small"
              disabled={disabled}
              onClick={() => (list.value = [...list.value, newRow()])}
            >
              {props.addLabel ?? lang('Add row', 'Ongeza mstari')}
            </Button>
          )}
          {props.footer && <div class="rows-total">{props.footer}</div>}
        </div>
      </div>
    </FieldFrame>
  );
}
