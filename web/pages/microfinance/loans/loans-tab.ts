import { signal } from '@preact/signals';
import { goToSection } from '#shell/sections/section-navigation.ts';

/** `approved` or a loan status; empty for all. */
export const loansTab = signal('');

export function mfOpenLoansTab(tab: string): void {
  loansTab.value = tab === 'all' ? '' : tab;
  goToSection('loans');
}
