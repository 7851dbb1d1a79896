import type { MemberCompany } from '#contract/auth/company-switch.ts';
import type { SessionReply } from '#contract/auth/session.ts';
import { lang } from '#core/language.ts';
import { api, failureText, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { toast } from '#ui/toast.tsx';

export const memberCompanies = createResource(async () =>
  mapResult(await api.get<{ companies: MemberCompany[] }>('/auth/session/companies'), (data) => data.companies),
);

export async function switchCompany(targetTenantId: string): Promise<void> {
  const result = await api.post<Partial<SessionReply>>('/auth/session/switch', { targetTenantId });
  if (result.ok && result.data.token) {
    saveAuth({ ...result.data, token: result.data.token });
    await syncSessionCopies();
    location.reload();
    return;
  }
  const reason = result.ok ? undefined : (result.data.message ?? result.data.error);
  console.warn('[biz-branches] switch failed', reason ?? 'switch_failed');
  const fallback = lang('Could not switch company.', 'Imeshindwa kubadili kampuni.');
  toast(result.ok ? fallback : failureText(result, fallback), 'error');
}
