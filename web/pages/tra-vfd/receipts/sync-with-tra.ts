/*
 * Starts a processor run with the EVERY_BRANCH headers and tells the user how it ended. One toast
 * announces the start, and a second gives the outcome: the count processed, a network failure, or
 * the reason of the refusal.
 */
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { refusedAs } from '../fiscal-data.ts';
import { tellRun } from './resubmit.ts';

export async function syncWithTRA(): Promise<void> {
  toast(lang('Syncing with TRA...', 'Inasawazisha na TRA...'), 'info');
  const result = await saveOnce(() =>
    companyData.call('POST /payments/invoices/fiscalization/processor/run', { headers: EVERY_BRANCH }),
  );
  if (result.ok) {
    // A reply that leaves the count out is announced as 0.
    const { processed = 0 } = result.data;
    const done = lang(
      `TRA sync completed — processed ${processed} receipt(s)`,
      `Usawazishaji na TRA umekamilika — risiti ${processed} zimeshughulikiwa`,
    );
    // A request that succeeded may still report refused receipts, so the message goes through
    // tellRun, which then makes it a warning.
    tellRun(done, result.data);
  } else if (isNetworkFailure(result)) {
    toast(
      lang('Network error — could not reach TRA service', 'Hitilafu ya mtandao — huduma ya TRA haipatikani'),
      'error',
    );
  } else {
    toast(failureText(result, refusedAs(lang('Sync failed: ', 'Imeshindwa kusawazisha: '))), 'error');
  }
}
