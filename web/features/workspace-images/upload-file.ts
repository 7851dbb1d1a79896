/*
 * Sends one file, with its purpose and the current company's id, as a form and reduces the reply
 * to a Result.
 */
import type { UploadPurpose } from '#contract/tenants/workspace-requests.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';

/** Stores one of the company's pictures and answers its address. */
export async function uploadFile(file: File, purpose: UploadPurpose, userId?: string): Promise<Result<string>> {
  const form = { file, purpose, userId, tenantId: tenantId() };
  const result = await companyInQuery.call('POST /tenants/upload', { form });
  if (!result.ok) return result;
  // A reply without an address counts as a failure, so a success carries one.
  return result.data.url ? succeed(result.data.url) : fail('');
}
