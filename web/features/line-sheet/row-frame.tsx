/*
 * Puts the shared controls around a row of any kind. The grip, the menu and the remove button
 * change nothing themselves: they pass the row's key to the sheet's controls, and the result comes
 * back as a new draw. A drag writes each new position at once, so there is nothing left to apply
 * when the pointer is released.
 */
import { useSignal } from '@preact/signals';
import { Ellipsis, GripVertical, X } from 'lucide-preact';
import type { ComponentChildren, TargetedKeyboardEvent, TargetedPointerEvent } from 'preact';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { classNames } from '#ui/class-names.ts';
import type { SheetControls } from './sheet-controls.ts';
import { blankRow, cloneRow, nextRowKey, type SheetRow } from './sheet-row.ts';

const KEY_STEPS: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 };

export interface RowPlace<Row> {
  row: Row;
  sheet: SheetControls;
  /** Whether the sheet offers header and subtotal rows. */
  sections: boolean;
}

/**
 * The dialog's code is loaded only when it is asked for. Without an answer the sheet stays as it
 * was; otherwise the items go below this row, or replace it if it is blank.
 */
async function insertItemsInBulk(sheet: SheetControls, afterKey: number) {
  const { chooseItems } = await import('./bulk-items-dialog.tsx');
  const items = await chooseItems(sheet.pricing());
  if (items) sheet.insertItems(afterKey, items);
}

/**
 * Where sections are off, the last two entries are false instead of being left out, so the menu is
 * handed gaps as well as actions.
 */
function rowActions({ row, sheet, sections }: RowPlace<SheetRow>) {
  const insert = (added: SheetRow) => sheet.insert(row.key, added);
  return [
    { label: lang('Clone', 'Nakili'), run: () => insert(cloneRow(row)) },
    { label: lang('Insert New Row', 'Weka Mstari Mpya'), run: () => insert(blankRow()) },
    { label: lang('Insert Items in Bulk', 'Weka Bidhaa Nyingi'), run: () => insertItemsInBulk(sheet, row.key) },
    sections && {
      label: lang('Insert New Header', 'Weka Kichwa Kipya'),
      // The key is taken when the action runs, so choosing it twice gives two rows with different
      // keys.
      run: () => insert({ kind: 'header', key: nextRowKey(), text: '' }),
    },
    sections && {
      label: lang('Insert New Subtotal', 'Weka Jumla Ndogo'),
      run: () => insert({ kind: 'subtotal', key: nextRowKey() }),
    },
  ];
}

/** What every row has: the grip that moves it, by drag or arrow keys, its menu and its remove button. */
export function RowFrame({
  firstAction,
  children,
  ...place
}: RowPlace<SheetRow> & { firstAction?: Action; children: ComponentChildren }) {
  const { row, sheet } = place;
  const isDragged = useSignal(false);

  function startDrag(start: TargetedPointerEvent<HTMLElement>) {
    // Looked up now, because the event's currentTarget is gone by the time the pointer moves.
    const list = start.currentTarget.closest('.line-rows');
    const drag = new AbortController();
    const follow = ({ clientY }: PointerEvent) => {
      // The new index is the number of other rows whose middle lies above the pointer. With
      // middles at 20, 60 and 100 and the pointer at 70, two count, so the row goes to index 2.
      // The dragged row is left out because moveRow also takes it out before placing it.
      const others = [...(list?.children ?? [])].filter((_, index) => index !== sheet.indexOf(row.key));
      const boxes = others.map((other) => other.getBoundingClientRect());
      sheet.moveTo(row.key, boxes.filter(({ top, height }) => top + height / 2 < clientY).length);
    };
    const end = () => {
      drag.abort();
      isDragged.value = false;
    };
    start.preventDefault();
    isDragged.value = true;
    // Listening on the window keeps the drag going when the pointer leaves the grip. One signal
    // removes all three listeners at the end, and a cancelled drag leaves the row where it last
    // was.
    addEventListener('pointermove', follow, { signal: drag.signal });
    addEventListener('pointerup', end, { signal: drag.signal });
    addEventListener('pointercancel', end, { signal: drag.signal });
  }

  function moveByKey(event: TargetedKeyboardEvent<HTMLElement>) {
    const step = KEY_STEPS[event.key];
    // Other keys have no step and keep their usual effect, such as Tab leaving the grip.
    if (!step) return;
    const grip = event.currentTarget;
    event.preventDefault();
    // A step past either end changes nothing: from the first row, ArrowUp asks for index -1, where
    // moveRow finds no row and returns the list as it is.
    sheet.moveTo(row.key, sheet.indexOf(row.key) + step);
    // An element loses the focus when it is moved.
    requestAnimationFrame(() => grip.focus());
  }

  // LineSheet finds the row to focus by its `data-row` key.
  return (
    <div class={classNames('line-row', `is-${row.kind}`, isDragged.value && 'is-dragged')} data-row={row.key}>
      {children}
      <button
        type="button"
        class="line-grip"
        aria-label={lang('Move line', 'Hamisha mstari')}
        title={lang('Drag to reorder', 'Buruta kupanga upya')}
        onPointerDown={startDrag}
        onKeyDown={moveByKey}
      >
        <GripVertical size={16} />
      </button>
      <div class="line-actions">
        <Menu
          label={lang('Line options', 'Chaguo za mstari')}
          icon={Ellipsis}
          iconOnly
          variant="ghost"
          size="small"
          actions={[firstAction, ...rowActions(place)]}
        />
        <IconButton
          icon={X}
          size="small"
          label={lang('Remove line', 'Ondoa mstari')}
          onClick={() => sheet.remove(row.key)}
        />
      </div>
    </div>
  );
}
