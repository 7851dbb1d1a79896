/*
 * Offers some of the filing page's actions as plain functions under fixed export names. Each
 * opener imports its dialog when called, so loading this module doesn't load the forms.
 */
import { forDialog } from '#ui/overlay/open-dialog.tsx';
export { showSection as switchTab } from '#core/page-navigation.ts';
export { exportComplianceReport as fpExportComplianceReport } from './filings/filing-exports.ts';

export const fpOpenNewFilingModal = async () => (await import('./filings/filing-form.tsx')).openFilingForm();
export const fpOpenAddTaskModal = async () => (await import('./tasks/task-dialogs.tsx')).openTaskForm();
export const dgStartWizard = async () => (await import('./documents/wizard/wizard-dialog.tsx')).startWizard();
/**
 * Passes the category on unchanged, undefined included, unlike the page's own action, which names
 * one.
 */
export const dgSmartCreate = async (category?: string) =>
  (await forDialog(import('./documents/smart/smart-dialog.tsx')))?.openSmartCreate(category);
