import { signal } from '@preact/signals';
import type { ModeKey } from '#contract/customer-portal/session-requests.ts';
import { openMode } from '../frame/modes.ts';

/** `dashboard`, `invoices`, `paid` or `documents`. */
export const openTab = signal('dashboard');

export function showTab(tab: string): void {
  openTab.value = tab;
  openMode.value = 'accounting';
}

/** Invoices open on their dashboard. */
export function showMode(mode: ModeKey): void {
  if (mode === 'accounting') showTab('dashboard');
  else openMode.value = mode;
}
