import type { ReplyOf } from '#contract/requests.ts';
import type { Refusal, Result } from '#core/requests/request.ts';

export type ListedTemplates = ReplyOf<'GET /social-media/whatsapp/templates'>;

/** Meta's refusal may come under a status of success: it lacks the list, and its words are in `detail`. */
export async function listedOrRefused(reply: Promise<Result<ListedTemplates>>): Promise<Result<ListedTemplates>> {
  const result = await reply;
  if (result.ok && Array.isArray(result.data.templates)) return result;
  const { detail, ...refusal }: Refusal = { ...result.data };
  return {
    ok: false,
    status: result.status,
    data: typeof detail === 'string' ? { ...refusal, message: detail } : refusal,
  };
}
