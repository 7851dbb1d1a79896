/*
 * Remembers one recently used case file, in a signal for the running page and in storage for later
 * page loads.
 */
import { signal } from '@preact/signals';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import type { CaseLink } from '../case-link.ts';

interface RecentFile extends CaseLink {
  title: string;
  matterNo: string | undefined;
  tabLabel: string;
}

// A colleague on the same device may be behind the case's ethical wall.
const storageKey = () => `vexla-att-recent-file:${tenantId()}:${actingUserId()}`;

export const recentFile = signal(readStoredJson<RecentFile>(storageKey()));

/**
 * Passing null clears both copies.
 */
export function rememberRecentFile(file: RecentFile | null): void {
  recentFile.value = file;
  writeStoredJson(storageKey(), file);
}

export function forgetRecentFile(matterId: string): void {
  // Leaves the entry alone if it names another case; peek reads it without subscribing the caller.
  if (recentFile.peek()?.matterId === matterId) rememberRecentFile(null);
}
