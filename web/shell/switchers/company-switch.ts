/*
 * Moves the session to another of the member's companies. The server issues a new token for the
 * target company, the token is saved, and the page reloads so that everything is read again under
 * it; a failure leaves the session as it was and shows a toast.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { getHeaders } from '#core/session/fetch/request-headers.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { mayLeaveBehind } from '../links/left-behind.ts';

export const memberCompanies = serverData.list('GET /auth/session/companies', 'companies');

const question = (left: number) => ({
  text: lang(
    `${counted(left, 'change')} could not be sent. What is left stays on this device, and is sent only when you open this company here again.`,
    `Mabadiliko ${left} hayakutumwa. Yatabaki kwenye kifaa hiki, na yatatumwa tu ukifungua tena kampuni hii hapa.`,
  ),
  title: lang('Switch company now?', 'Badili kampuni sasa?'),
  okText: lang('Switch', 'Badili'),
});

/** What waits on this device belongs to the company that is being left. */
export async function switchCompany(targetTenantId: string): Promise<void> {
  // A refusal stops here, before the server is asked for anything.
  if (!(await mayLeaveBehind(question))) return;
  const options = { body: { targetTenantId }, headers: getHeaders() };
  const result = await serverData.call('POST /auth/session/switch', options);
  // An answer without a token counts as a failure, since there is no session to save.
  if (result.ok && result.data.token) {
    saveAuth({ ...result.data, token: result.data.token }, 'switch');
    // The copies are awaited because the reload would cut off work that is still running.
    await syncSessionCopies();
    location.reload();
    return;
  }
  // A successful answer that lacks a token has no reason to give, so it logs 'switch_failed' and
  // shows the fallback text.
  const reason = result.ok ? undefined : (result.data.message ?? result.data.error);
  console.warn('[biz-branches] switch failed', reason ?? 'switch_failed');
  const fallback = lang('Could not switch company.', 'Imeshindwa kubadili kampuni.');
  toast(result.ok ? fallback : failureText(result, fallback), 'error');
}
