function tabOfFragment(hash: string): string {
  const [tab = ''] = hash.replace(/^#\/?/, '').split(/[?&]/, 1);
  try {
    return decodeURIComponent(tab);
  } catch {
    return tab;
  }
}

/** The tab comes from `?tab=`, else from a fragment such as `#/employees?x=1`. */
export function linkedTab({ search, hash }: { search: string; hash: string }): string {
  return new URLSearchParams(search).get('tab') || tabOfFragment(hash);
}

/** Takes one-time keys out of the address, so that a reload does not act on them again. */
export function dropFromAddress(...keys: string[]): void {
  const address = new URL(location.href);
  for (const key of keys) address.searchParams.delete(key);
  history.replaceState(history.state, '', address);
}
