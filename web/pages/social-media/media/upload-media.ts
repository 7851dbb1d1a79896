/*
 * Uploads one file for the current tenant and answers with its address and name, reporting
 * progress if asked.
 */
import type { OfTenant } from '#contract/requests.ts';
import { type UploadProgress, uploadWithProgress } from '#core/files/upload.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';

interface UploadOptions {
  query?: OfTenant;
  onProgress?: (progress: UploadProgress) => void;
}

/** A reply without an address is a failure, whatever its status. */
export async function uploadMedia(file: File, options?: UploadOptions): Promise<Result<{ url: string; name: string }>> {
  const form = { file, tenantId: tenantId() };
  const result = await uploadWithProgress('POST /social-media/media/upload', { ...options, form });
  // Keeps the rest of the result, so failureText can still draw on it; callers need only check ok.
  if (result.ok && !result.data.url) return { ...result, ok: false };
  // An empty filename also falls back to the name of the local file.
  return mapResult(result, ({ url = '', filename }) => ({ url, name: filename || file.name }));
}
