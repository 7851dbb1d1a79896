/*
 * Fetches two kinds of file, the PDF of one credit report and the spreadsheet for the credit
 * bureau, and saves them on the user's device. Both exports request the file as a blob result and
 * pass it to one shared helper, which reports either the failure or the success in a toast.
 */
import { today } from '#contract/calendar-day.ts';
import type { CreditReport } from '#contract/microfinance/reports/credit-report.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { languageChoice } from '#features/microfinance/credit-standing.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { lendingData } from '../lending-data.ts';

/**
 * A failed request ends in an error toast, with the HTTP status as the fallback text, and nothing
 * is saved.
 */
async function saveDownload(file: Result<Blob>, name: string, success: string): Promise<void> {
  if (!file.ok)
    return toast(
      failureText(file, {
        order: ['detail', 'message', 'error'],
        opening: lang('Error: ', 'Hitilafu: '),
        fallback: `HTTP ${file.status}`,
      }),
      'error',
    );
  // Cancelling the save is the user's own choice, so it brings neither a success nor an error
  // message.
  if (!(await saveFile(file.data, name)).canceled) toast(success);
}

export async function downloadCreditReportPdf({ reportId }: CreditReport): Promise<void> {
  toast(lang('Generating PDF...', 'Inatengeneza PDF...'), 'info');
  const file = await lendingData.call('GET /mf/credit-reports/:reportId/pdf', {
    bare: true,
    params: { reportId },
    query: languageChoice(),
    as: 'file',
  });
  // The first eight characters of the id keep the name short: an id that starts `3f2a9c1b-77`
  // gives `credit-report-3f2a9c1b.pdf`.
  await saveDownload(file, `credit-report-${reportId.slice(0, 8)}.pdf`, lang('PDF downloaded.', 'PDF imepakuliwa.'));
}

export async function exportCrbSubmission(): Promise<void> {
  const institutionName = settingText(tenantSettings.data, 'mfInstitutionName', 'companyName');
  const file = await lendingData.call('GET /mf/crb-export', {
    query: { institutionName },
    headers: EVERY_BRANCH,
    as: 'file',
  });
  await saveDownload(
    file,
    `crb-submission-${today()}.xlsx`,
    lang('CRB export downloaded.', 'Faili la CRB limepakuliwa.'),
  );
}
