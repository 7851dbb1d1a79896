let heldAt: number | undefined;

/** The present moment, unless `asOf` has moved it. */
export function now(): Date {
  return new Date(heldAt ?? Date.now());
}

/** Does synchronous work with `now()` and `today()` held at another moment. */
export function asOf<Result>(moment: Date, work: () => Result): Result {
  const before = heldAt;
  heldAt = moment.getTime();
  try {
    return work();
  } finally {
    heldAt = before;
  }
}
