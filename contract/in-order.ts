/**
 * Sorts days, moments and codes: the earliest first, and what has none before all. For names there is `localeCompare`,
 * which knows languages, but whose first call takes a slow phone a twentieth of a second.
 */
export function inOrder(one: string | null | undefined, other: string | null | undefined): number {
  return Number((one ?? '') > (other ?? '')) - Number((one ?? '') < (other ?? ''));
}
