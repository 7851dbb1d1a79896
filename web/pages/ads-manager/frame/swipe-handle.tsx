/*
 * Lets a dialog on a phone be swiped shut by its header. `SwipeHandle` finds the dialog around it
 * once mounted and hands it to `followSwipes`, which tracks one pull from press to release and
 * either closes the dialog or lets it return to its place.
 */
import { useEffect, useRef } from 'preact/hooks';
import './swipe-handle.css';

const FAR_PX = 110;
/**
 * A short pull must pass both limits: 60 px in 80 ms is 0.75 px per ms and closes, while 60 px in
 * 200 ms is 0.3 and does not.
 */
const FLICK = { px: 40, pxPerMs: 0.6 };

/** Lets the sheet follow a finger down from its header. Answers how to stop. */
function followSwipes(sheet: HTMLElement, header: HTMLElement, close: () => void): () => void {
  let start: PointerEvent | undefined;

  // Measured from the press and never below 0, so the sheet cannot be pushed upwards.
  const pulled = ({ clientY }: PointerEvent) => Math.max(0, clientY - (start?.clientY ?? clientY));
  function press(event: PointerEvent) {
    // Buttons and fields in the header keep their own taps.
    const isOnControl = event.target instanceof Element && event.target.closest('button, a, input, select, textarea');
    if (isOnControl || !matchMedia('(max-width: 640px)').matches) return;
    start = event;
    header.setPointerCapture(event.pointerId);
  }
  function move(event: PointerEvent) {
    if (!start) return;
    // Without this a CSS transition could make the sheet lag behind the finger.
    sheet.style.transition = 'none';
    sheet.style.translate = `0 ${pulled(event)}px`;
  }
  function release(event: PointerEvent) {
    if (!start) return;
    const distance = pulled(event);
    const isFlick = distance > FLICK.px && distance / (event.timeStamp - start.timeStamp) > FLICK.pxPerMs;
    // Cleared only after the distance and speed are read, since both are measured from it.
    start = undefined;
    sheet.style.transition = '';
    sheet.style.translate = '';
    if (distance > FAR_PX || isFlick) close();
  }

  const listening = new AbortController();
  const { signal } = listening;
  header.addEventListener('pointerdown', press, { signal });
  header.addEventListener('pointermove', move, { signal });
  header.addEventListener('pointerup', release, { signal });
  header.addEventListener('pointercancel', release, { signal });
  return () => listening.abort();
}

/** On phones, the dialog around it gets a handle, and closes when it is swiped down by its header. */
export function SwipeHandle({ close }: { close: () => void }) {
  const mark = useRef<HTMLSpanElement>(null);
  const latest = useRef(close);
  // The effect runs once, so it reads the callback through this ref and calls the one from the
  // latest render.
  latest.current = close;
  useEffect(() => {
    const sheet = mark.current?.closest<HTMLElement>('.dialog');
    const header = sheet?.querySelector<HTMLElement>('.dialog-header');
    return sheet && header ? followSwipes(sheet, header, () => latest.current()) : undefined;
  }, []);
  return <span ref={mark} class="swipe-handle" hidden />;
}
