import { chooseSection } from '#shell/sections/section-navigation.ts';
import { mayOpen, warnIfClosed } from './access.ts';

export { mayOpen as mfCanViewTab, mfCan } from './access.ts';
export { mfOpenLoansTab } from './loans/loans-tab.ts';

export function showSection(id: string): Promise<void> {
  warnIfClosed(id);
  return chooseSection(mayOpen(id) ? id : 'dashboard');
}

export async function viewLoan(loanId: string): Promise<void> {
  (await import('./loans/loan-detail.tsx')).viewLoan(loanId);
}
