import { fail, type Result, succeed } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

export type UploadPurpose = 'logo' | 'favicon' | 'og-image' | 'seal' | 'staff_signature';

/** Stores one of the company's pictures and answers its address. */
export async function uploadFile(file: File, purpose: UploadPurpose, userId?: string): Promise<Result<string>> {
  const form = new FormData();
  form.set('file', file);
  form.set('purpose', purpose);
  if (userId) form.set('userId', userId);
  form.set('tenantId', tenantId());
  const result = await tenantApi.post<{ url?: string }>('/tenants/upload', form);
  if (!result.ok) return result;
  return result.data.url ? succeed(result.data.url) : fail('');
}
