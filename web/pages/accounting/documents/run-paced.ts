/** Runs the work on every item with at most `width` calls in flight, and answers in the items' order. */
export async function runPaced<Item, Outcome>(
  items: readonly Item[],
  work: (item: Item) => Promise<Outcome>,
  width = 4,
): Promise<Outcome[]> {
  const outcomes: Outcome[] = [];
  // The workers draw from one iterator, so each item is taken once.
  const waiting = items.entries();
  async function takeTurns() {
    for (const [index, item] of waiting) outcomes[index] = await work(item);
  }
  await Promise.all(Array.from({ length: width }, takeTurns));
  return outcomes;
}
