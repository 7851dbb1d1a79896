/*
 * Exports the microfinance functions that open sections, dialogs and print forms by id, together
 * with access checks and place lists. Each view function loads its dialog's module only when
 * called, through `forDialog`, and does nothing further if that yields no module.
 */
import { loadDistricts, loadRegions, loadStreets, loadVitongoji, loadWards } from '#features/place/place-lists.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayOpen, warnIfClosed } from './access.ts';

export { mayOpen as mfCanViewTab, mfCan } from './access.ts';
export { mfOpenLoansTab } from './loans/loans-tab.ts';

/**
 * A section that may not be opened leads to 'dashboard' instead. `warnIfClosed` is given the
 * requested id first, before it is replaced.
 */
export function showSection(id: string): Promise<void> {
  warnIfClosed(id);
  return chooseSection(mayOpen(id) ? id : 'dashboard');
}

export async function viewLoan(loanId: string): Promise<void> {
  (await forDialog(import('./loans/loan-detail.tsx')))?.viewLoan(loanId);
}

/**
 * The promise resolves once the dialog function has been called; what that function returns is
 * dropped.
 */
export async function viewClientFullProfile(clientId: string): Promise<void> {
  void (await forDialog(import('./clients/profile/client-profile.tsx')))?.viewClientFullProfile(clientId);
}

export async function viewGroup(groupId: string): Promise<void> {
  void (await forDialog(import('./groups/group-view.tsx')))?.viewGroup(groupId);
}

/**
 * This dialog takes an object, unlike the others, which take the bare id.
 */
export async function viewApplication(applicationId: string): Promise<void> {
  (await forDialog(import('./applications/application-view.tsx')))?.viewApplication({ applicationId });
}

export const MfPickers = { loadRegions, loadDistricts, loadWards, loadStreets, loadVitongoji };

export { MfReports, runClientFilledForm, runClientFilledForm as renderPrintForm } from './reports/mf-reports.ts';
