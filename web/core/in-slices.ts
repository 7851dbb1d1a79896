const SLICE_LENGTH = 500;

/**
 * Works through a long list in the background, a slice to a task, so that no keystroke waits for all of it.
 * Answers the function that stops it.
 */
export function forEachInSlices<Item>(items: readonly Item[], work: (item: Item) => unknown): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function continueFrom(start: number) {
    if (start >= items.length) return;
    timer = setTimeout(() => {
      for (const item of items.slice(start, start + SLICE_LENGTH)) work(item);
      continueFrom(start + SLICE_LENGTH);
    });
  }
  continueFrom(0);
  return () => clearTimeout(timer);
}
