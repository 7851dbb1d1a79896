/** Shorter than a frame, so that a key pressed meanwhile is answered in the next one. */
const SLICE_MS = 8;
const ITEMS_BETWEEN_LOOKS = 100;

/**
 * Works through a long list in the background, a short task at a time, so that no keystroke waits for all of it.
 * Answers the function that stops it.
 */
export function forEachInSlices<Item>(items: readonly Item[], work: (item: Item) => unknown): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let next = 0;
  function doSlice() {
    const end = performance.now() + SLICE_MS;
    while (next < items.length && performance.now() < end) {
      for (const item of items.slice(next, next + ITEMS_BETWEEN_LOOKS)) work(item);
      next += ITEMS_BETWEEN_LOOKS;
    }
    if (next < items.length) timer = setTimeout(doSlice);
  }
  timer = setTimeout(doSlice);
  return () => clearTimeout(timer);
}
