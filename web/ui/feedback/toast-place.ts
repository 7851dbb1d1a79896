interface Box {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

const GAP = 16;
const OPEN_DIALOG = ':is(.overlay-dialog, .overlay-question):not([hidden], [inert]) .dialog';
const KEPT_CLEAR = '.dialog-header, .question-body > h2, .dialog-footer';

const meets = (one: Box, other: Box) =>
  one.top < other.bottom && other.top < one.bottom && one.left < other.right && other.left < one.right;

/** How far a toast moves from its usual place, so that it covers none of the boxes. Stays where no place is free. */
export function clearanceOf(toast: Box, boxes: readonly Box[], windowHeight: number): number {
  const moves = boxes.flatMap(({ top, bottom }) => [top - GAP - toast.bottom, bottom + GAP - toast.top]);
  const isFree = (move: number) => {
    const moved = { ...toast, top: toast.top + move, bottom: toast.bottom + move };
    return moved.top >= 0 && moved.bottom <= windowHeight && !boxes.some((box) => meets(moved, box));
  };
  return [0, ...moves.toSorted((one, other) => Math.abs(one) - Math.abs(other))].find(isFree) ?? 0;
}

/** Keeps toasts off the title and the buttons of the dialog on top, also of one that opens or grows later. */
export function keepToastClear(): void {
  // Its host has a size only while it shows a toast.
  const sizes = new ResizeObserver(place);

  function place() {
    const host = document.querySelector<HTMLElement>('.toast-host');
    if (!host) return;
    host.style.translate = '';
    const { top, bottom, left, right, height } = host.getBoundingClientRect();
    if (!height) return;
    const dialog = [...document.querySelectorAll(OPEN_DIALOG)].at(-1);
    const boxes = [...(dialog?.querySelectorAll(KEPT_CLEAR) ?? [])].map((part) => part.getBoundingClientRect());
    const move = clearanceOf({ top, bottom, left, right }, boxes, innerHeight);
    if (move) host.style.translate = `0 ${move}px`;
  }

  function follow() {
    sizes.disconnect();
    for (const element of document.querySelectorAll(`.toast-host, ${OPEN_DIALOG}`)) sizes.observe(element);
  }

  // Each observed element reports its size once, and so places the toast anew.
  new MutationObserver(follow).observe(document.body, { childList: true });
  addEventListener('resize', place);
  follow();
}
