import type { TargetedKeyboardEvent } from 'preact';

const TYPED_BOXES =
  'input:not([type=hidden], [type=checkbox], [type=radio], [type=file], [aria-hidden=true], [readonly], :disabled)';

/** The class of a field that names a row's item, and may be filled by a scanner. */
export const ITEM_BOX = 'item-box';

/** A barcode, also one that is not known yet: six digits at least, and nothing like words. */
export const isScannedCode = (text: string) => /^(?=(\D*\d){6})[\w-]+$/.test(text.trim());

/** Whether the form asks for nothing else. */
export function isOnlyField({ target }: Event): boolean {
  return target instanceof HTMLInputElement && target.form?.querySelectorAll('.field').length === 1;
}

interface RowsRules {
  /** Adds a row and takes the focus there, or answers false. */
  addRow?: (() => boolean) | undefined;
  isCode?: (text: string) => boolean;
}

/** Whether Enter is the table's own, as `enterMovesOn` makes it. */
export function isInRows({ target }: Event): boolean {
  return target instanceof Element && target.closest('[data-rows]') !== null;
}

function moveOn(
  { target, currentTarget }: TargetedKeyboardEvent<HTMLElement>,
  isScan: boolean,
  addRow?: () => boolean,
) {
  if (!(target instanceof HTMLInputElement)) return;
  const boxes = [...currentTarget.querySelectorAll<HTMLInputElement>(TYPED_BOXES)];
  const next = boxes.find(
    (box) =>
      target.compareDocumentPosition(box) & Node.DOCUMENT_POSITION_FOLLOWING &&
      (!isScan || box.matches(`.${ITEM_BOX} :placeholder-shown`)),
  );
  next?.focus();
  next?.select();
  if (next || addRow?.()) return;
  target.form?.querySelector<HTMLElement>('[type=submit]')?.focus();
}

/** The keys that were pressed in an item's box when it held a code. */
const scans = new WeakSet<Event>();

/** The boxes that were typed in since Tab last left them: from a code of earlier, Tab goes on as usual. */
const typedIn = new WeakSet<EventTarget>();

/**
 * To spread on a table of rows: Enter goes on to the next box, in place of saving the form. From the last one it goes to
 * a new row, else to the button that saves. A scanner ends each code with Enter or Tab: after one comes the next row's
 * item.
 */
export function enterMovesOn({ addRow, isCode = isScannedCode }: RowsRules = {}) {
  return {
    'data-rows': true,
    // The box may turn the code into its item's name with the same key.
    onKeyDownCapture(event: TargetedKeyboardEvent<HTMLElement>) {
      const { target } = event;
      if (target instanceof HTMLInputElement && target.closest(`.${ITEM_BOX}`) && isCode(target.value))
        scans.add(event);
    },
    onInput({ target }: Event) {
      if (target) typedIn.add(target);
    },
    onKeyDown(event: TargetedKeyboardEvent<HTMLElement>) {
      const { key, target, defaultPrevented, isComposing } = event;
      if (defaultPrevented || !(target instanceof HTMLInputElement)) return;
      const endsScan = key === 'Tab' && !event.shiftKey && typedIn.delete(target) && scans.has(event);
      if (key !== 'Enter' && !endsScan) return;
      event.preventDefault();
      // What the box did with the key may have moved the focus already.
      if (!isComposing && document.activeElement === target) moveOn(event, scans.has(event), addRow);
    },
  };
}
