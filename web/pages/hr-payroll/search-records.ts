/*
 * Searches payroll runs, candidates and jobs for one query and returns the hits as a single list.
 * Each search names its list, the texts to match and what opening a hit does.
 */
import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { payrollRuns } from './payroll/payroll-data.ts';
import { candidates, jobNumber, requisitions } from './recruiting/recruiting-records.ts';

/** The search finds employees from every page. */
export async function searchRecords(query: string): Promise<SearchRecord[]> {
  // The three searches run side by side, but their hits keep this order: payroll, candidates,
  // jobs.
  const hits = await Promise.all([
    searchList(query, {
      list: payrollRuns,
      badge: () => lang('Payroll', 'Mishahara'),
      texts: ({ payrollRunNumber, periodStart }) => [payrollRunNumber, periodStart],
      // The dialog's code is imported when a hit is opened, not when the search runs. If forDialog
      // yields nothing, nothing is opened.
      open: async ({ payrollRunId }) =>
        (await forDialog(import('./payroll/run-detail.tsx')))?.viewPayrollRun(payrollRunId),
    }),
    searchList(query, {
      list: candidates,
      badge: () => lang('Candidate', 'Mwombaji'),
      texts: ({ fullName, phone, email }) => [fullName, phone, email],
      open: async ({ candidateId }) =>
        (await forDialog(import('./recruiting/candidates/candidate-drawer.tsx')))?.openCandidateDrawer(candidateId),
    }),
    searchList(query, {
      list: requisitions,
      badge: () => lang('Job', 'Kazi'),
      texts: (job) => [job.title, jobNumber(job), job.department],
      // A job has no dialog here; the hit leads to the jobs section with the job's id as a
      // parameter.
      open: ({ requisitionId }) => goToSection('rec-jobs', { job: requisitionId }),
    }),
  ]);
  return hits.flat();
}
