import { computed, signal } from '@preact/signals';
import { trapTab } from './focus.ts';

export interface Overlay {
  /** A direct child of the body. */
  element: HTMLElement;
  /** A question stays above every dialog, even one opened after it. */
  kind: 'popover' | 'dialog' | 'question';
  /** Asks the overlay to close, as Escape does. It may decline. */
  dismiss: () => void;
}

const stack = signal<readonly Overlay[]>([]);
const madeInert = new Set<Element>();

export const hasOpenOverlay = computed(() => stack.value.length > 0);

function topModal(): Overlay | undefined {
  return stack.peek().findLast((overlay) => overlay.kind !== 'popover');
}

/** The overlays opened after the one with this element. */
export function overlaysAbove(element: Element): Overlay[] {
  const overlays = stack.peek();
  return overlays.slice(overlays.findIndex((overlay) => overlay.element === element) + 1);
}

/** For Escape and the phone's back button. False when nothing was open. */
export function closeTopOverlay(): boolean {
  const top = stack.peek().at(-1);
  top?.dismiss();
  return top !== undefined;
}

function handleKey(event: KeyboardEvent) {
  if (event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape' && closeTopOverlay()) {
    event.preventDefault();
    event.stopPropagation();
  }
  const top = stack.peek().at(-1);
  if (event.key === 'Tab' && top && top.kind !== 'popover') trapTab(event, top.element);
}

function freezeBackground() {
  for (const element of madeInert) element.removeAttribute('inert');
  madeInert.clear();
  const modal = topModal();
  document.documentElement.classList.toggle('has-modal', modal !== undefined);
  if (!modal) return;

  const live = new Set<Element>([modal, ...overlaysAbove(modal.element)].map(({ element }) => element));
  for (const element of document.body.children) {
    if (live.has(element) || element.matches('[inert], [data-above-overlays]')) continue;
    element.setAttribute('inert', '');
    madeInert.add(element);
  }
}

function setStack(overlays: readonly Overlay[]) {
  stack.value = overlays.toSorted(
    (first, second) => Number(first.kind === 'question') - Number(second.kind === 'question'),
  );
  if (overlays.length > 0) document.addEventListener('keydown', handleKey);
  else document.removeEventListener('keydown', handleKey);
  freezeBackground();
}

/** Puts an overlay on top, and returns the function that takes it off again. */
export function pushOverlay(overlay: Overlay): () => void {
  if (overlay.kind !== 'popover') {
    for (const open of stack.peek()) if (open.kind === 'popover') open.dismiss();
  }
  setStack([...stack.peek(), overlay]);
  return () => setStack(stack.peek().filter((open) => open !== overlay));
}
