import { trapTab } from './focus.ts';

export interface Overlay {
  /** A direct child of the body. */
  element: HTMLElement;
  /** A question stays above every dialog, even one opened after it. */
  kind: 'popover' | 'dialog' | 'question';
  /** Asks the overlay to close, as Escape does. It may decline. */
  dismiss: () => void;
}

let stack: readonly Overlay[] = [];
const madeInert = new Set<Element>();

function topModal(): Overlay | undefined {
  return stack.findLast((overlay) => overlay.kind !== 'popover');
}

/** The overlays opened after the one with this element. */
export function overlaysAbove(element: Element): Overlay[] {
  return stack.slice(stack.findIndex((overlay) => overlay.element === element) + 1);
}

/** For Escape and the phone's back button. False when nothing was open. */
export function closeTopOverlay(): boolean {
  const top = stack.at(-1);
  top?.dismiss();
  return top !== undefined;
}

function handleKey(event: KeyboardEvent) {
  if (event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape' && closeTopOverlay()) {
    event.preventDefault();
    event.stopPropagation();
  }
  const top = stack.at(-1);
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
  stack = overlays.toSorted((first, second) => Number(first.kind === 'question') - Number(second.kind === 'question'));
  if (overlays.length > 0) document.addEventListener('keydown', handleKey);
  else document.removeEventListener('keydown', handleKey);
  freezeBackground();
}

/** Puts an overlay on top, and returns the function that takes it off again. */
export function pushOverlay(overlay: Overlay): () => void {
  if (overlay.kind !== 'popover') {
    for (const open of stack) if (open.kind === 'popover') open.dismiss();
  }
  setStack([...stack, overlay]);
  return () => setStack(stack.filter((open) => open !== overlay));
}
