import { computed } from '@preact/signals';
import type { ReplyOf } from '#contract/requests.ts';
import { isConnected } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { type Refusal, succeed } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { connections, failedAs, socialData } from '../social-data.ts';

/** The connected numbers, each by its phone number id. */
export const lines = computed(() =>
  (connections().data ?? [])
    .filter((account) => account.provider === 'whatsapp' && isConnected(account))
    .map(({ externalAccountId = '', displayName, accountHandle }) => ({
      value: externalAccountId,
      label: displayName || accountHandle || `WhatsApp ${externalAccountId}`,
    })),
);

/** The wanted number while it is connected, else the first; empty when there is none. */
export const lineOrFirst = (wanted: string) =>
  (lines.value.find(({ value }) => value === wanted) ?? lines.value[0])?.value ?? '';

export function useLineTemplates(phoneNumberId: string) {
  const templates = useResource<ReplyOf<'GET /social-media/whatsapp/templates'>>(async () => {
    if (!phoneNumberId) return succeed({});
    const reply = await socialData.call('GET /social-media/whatsapp/templates', {
      bare: true,
      query: { phoneNumberId, components: 1 },
    });
    if (reply.ok && reply.data.templates) return reply;
    // Without its list, even a reply under a status of success is a refusal. Meta's own words are in `detail`.
    const { detail, ...refusal }: Refusal = { ...reply.data };
    return {
      ok: false,
      status: reply.status,
      data: typeof detail === 'string' ? { ...refusal, message: detail } : refusal,
    };
  }, [phoneNumberId]);
  return useFollow(templates, '/social-media/whatsapp/templates');
}

export const failedTo = (fallback: string, unreachable?: string) =>
  failedAs(lang('Failed: ', 'Imeshindwa: '), fallback, unreachable);
