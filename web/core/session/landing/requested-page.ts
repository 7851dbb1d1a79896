/** Where the address asks to go after signing in. It is outside input: only `navigateAfterAuth` may follow it. */
export function requestedPage(search = location.search): string {
  const query = new URLSearchParams(search);
  return query.get('redirect') || query.get('next') || '';
}

/** The address of another way in, carrying the requested page and nothing else. */
export function withRequestedPage(address: string): string {
  const target = requestedPage();
  return target ? `${address}?redirect=${encodeURIComponent(target)}` : address;
}
