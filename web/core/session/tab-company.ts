import { readForTab, writeForTab } from '../storage/storage.ts';

// The session belongs to the whole browser, so that a switch in one tab moves the others at their next page.
const KEY = 'vexla-tab-company';

export const noteTabCompany = (tenantId: string) => void writeForTab(KEY, tenantId || null);

/** The company that this tab was working in, when the page has opened in another one. */
export function leftCompany(tenantId: string): string | undefined {
  const known = readForTab(KEY);
  if (known && known !== tenantId) return known;
  noteTabCompany(tenantId);
  return undefined;
}
