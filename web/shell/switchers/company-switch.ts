import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { getHeaders } from '#core/session/fetch/request-headers.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const memberCompanies = serverData.list('GET /auth/session/companies', 'companies');

export async function switchCompany(targetTenantId: string): Promise<void> {
  const options = { body: { targetTenantId }, headers: getHeaders() };
  const result = await serverData.call('POST /auth/session/switch', options);
  if (result.ok && result.data.token) {
    saveAuth({ ...result.data, token: result.data.token }, 'switch');
    await syncSessionCopies();
    location.reload();
    return;
  }
  const reason = result.ok ? undefined : (result.data.message ?? result.data.error);
  console.warn('[biz-branches] switch failed', reason ?? 'switch_failed');
  const fallback = lang('Could not switch company.', 'Imeshindwa kubadili kampuni.');
  toast(result.ok ? fallback : failureText(result, fallback), 'error');
}
