import { signal } from '@preact/signals';
import { openMode } from '../frame/modes.ts';

/** `dashboard`, `invoices`, `paid` or `documents`. */
export const openTab = signal('dashboard');

export function showTab(tab: string): void {
  openTab.value = tab;
  openMode.value = 'accounting';
}
