import { isInstalledAppShell } from '#core/surface/surface.ts';

/** A shell's file server does not turn a folder into its page, so there `/crm/?tab=leads` names the file. */
export function pageAddress(path: string): string {
  return isInstalledAppShell() ? path.replace(/^([^?#]*\/)(?=$|[?#])/, '$1index.html') : path;
}

export function loginUrl(query = ''): string {
  return `/login/${query}`;
}

export function returnPath(): string {
  return location.pathname + location.search + location.hash;
}
