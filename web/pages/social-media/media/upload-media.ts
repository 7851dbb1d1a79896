import type { ReplyOf } from '#contract/requests.ts';
import { uploadWithProgress } from '#core/files/upload.ts';
import { mapResult, type Result } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';

type Reply = ReplyOf<'POST /social-media/media/upload'>;

/** A reply without an address is a failure, whatever its status. */
export async function uploadMedia(
  file: File,
  options?: Parameters<typeof uploadWithProgress>[2],
): Promise<Result<{ url: string; name: string }>> {
  const result = await uploadWithProgress<Reply>('/social-media/media/upload', { file, tenantId: tenantId() }, options);
  if (result.ok && !result.data.url) return { ...result, ok: false };
  return mapResult(result, ({ url = '', filename }) => ({ url, name: filename || file.name }));
}
