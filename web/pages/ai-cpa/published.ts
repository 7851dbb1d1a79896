/*
 * Gathers the functions that this page offers by name, most of them passed on unchanged from the
 * modules that own them.
 */
import { runPageAction, showSection } from '#core/page-navigation.ts';

export { VexlaAccounting } from '#features/financial-data/published.tsx';
export { cpaDeleteSession, cpaResumeSession } from './assistant/conversation.ts';
export { cpaExportCSV, exportCompanyProfileDOCX, exportCompanyProfilePDF } from './company/profile-exports.ts';
export { cpaExportAll } from './statements/export-statements.ts';

export const switchTab = showSection;
/**
 * Goes through the page's action of the same name, so the upload code is still imported only on
 * use.
 */
export const cpaUploadDocument = () => runPageAction('cpaUploadDocument');
