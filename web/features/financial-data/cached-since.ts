let writes = 0;

/** Call after a write to the books: what was read of them before is out of date. */
export function invalidateCache(): void {
  writes += 1;
}

/** The same as long as nothing has been written. */
export const writesSoFar = (): number => writes;
