import { isPhoneLayout } from '../theme/phone-layout.ts';

const FIELD = 'input, select, textarea, [role="combobox"], [contenteditable="true"]';
const FOCUSABLE = `${FIELD}, button, a[href], summary, iframe, [tabindex]`;

function tabStops(container: Element): HTMLElement[] {
  return [...container.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) => !element.matches(':disabled, [tabindex="-1"]') && element.getClientRects().length > 0,
  );
}

/** Keeps Tab and Shift+Tab circling inside the container. */
export function trapTab(event: KeyboardEvent, container: Element) {
  const stops = event.shiftKey ? tabStops(container).toReversed() : tabStops(container);
  const active = document.activeElement;
  const isInside = container.contains(active) && !active?.matches('[aria-modal]');
  if (stops.length === 0 || (isInside && active !== stops.at(-1))) return;
  event.preventDefault();
  stops[0]?.focus();
}

/** Focuses what asks for it, else the first field (not on phones: the keyboard would cover the sheet). */
export function focusDialog(container: Element) {
  if (container.contains(document.activeElement)) return;
  const stops = tabStops(container);
  const asked = stops.find((element) => element.hasAttribute('autofocus'));
  const field = isPhoneLayout.peek() ? undefined : stops.find((element) => element.matches(FIELD));
  const target = asked ?? field ?? container.querySelector<HTMLElement>('[aria-modal]');
  target?.focus({ preventScroll: true });
  // As after Tab, a name that is typed replaces the one that the box began with.
  if (target instanceof HTMLInputElement && target.role === 'combobox') target.select();
}

/** Notes who has the focus now, and returns the function that gives it back. */
export function rememberFocus(): () => void {
  const element = document.activeElement;
  return () => {
    if (element instanceof HTMLElement && element.isConnected) {
      element.focus({ preventScroll: true });
    }
  };
}
