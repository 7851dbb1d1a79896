/*
 * Mirrors the address's tab and query in signals, which readSectionFromAddress brings up to date.
 */
import { batch, signal } from '@preact/signals';
import { linkedTab } from './deep-link.ts';

export const requestedTab = signal(linkedTab(location));

export const addressQuery = signal(new URLSearchParams(location.search));

export function readSectionFromAddress(): void {
  // Batched, so that no effect sees the new tab beside the old query.
  batch(() => {
    requestedTab.value = linkedTab(location);
    addressQuery.value = new URLSearchParams(location.search);
  });
}
