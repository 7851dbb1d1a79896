/*
 * Shares the selected tab as one signal, starting at the overview.
 */
import { signal } from '@preact/signals';

export type Tab = 'overview' | 'contracts' | 'collections' | 'receipts' | 'plans' | 'settings';

export const openTab = signal<Tab>('overview');
