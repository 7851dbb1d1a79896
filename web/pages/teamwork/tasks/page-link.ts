/** The server's links are followed only to pages of our own. */
export function isPageAddress(href: string | undefined): href is string {
  return href !== undefined && /^\/[a-z]/u.test(href);
}
