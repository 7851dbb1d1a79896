/** A shell's file server answers every path without a file ending with the root page, which must then name the file. */
export function rootForwardTarget(page: Pick<Location, 'pathname' | 'search' | 'hash'>, hasToken: boolean): string {
  // `//host/` would be an address on another host.
  const path = page.pathname.replace(/^[/\\]*/, '/');
  if (path === '/' || path.endsWith('/index.html')) return hasToken ? '/dashboard/index.html' : '/app-login/index.html';
  return `${path.replace(/\/?$/, '/')}index.html${page.search}${page.hash}`;
}
