/*
 * Lists the connected WhatsApp numbers and loads the templates of one of them for the compose
 * dialog and the template screen. lineOrFirst looks in the list at each call, so a number that has
 * left it gives way to the first.
 */
import { computed } from '@preact/signals';
import { isConnected } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { listedOrRefused, type ListedTemplates } from '#features/whatsapp/listed-templates.ts';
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
  const templates = useResource<ListedTemplates>(async () => {
    // With no number there is nothing to ask for, so an empty success keeps screens from showing a
    // failure.
    if (!phoneNumberId) return succeed({ templates: [] });
    const query = { phoneNumberId, components: 1 } as const;
    return listedOrRefused(socialData.call('GET /social-media/whatsapp/templates', { bare: true, query }));
  }, [phoneNumberId]);
  return useFollow(templates, '/social-media/whatsapp/templates');
}

/**
 * Gives the failures of this folder one bilingual prefix; unreachable optionally words a network
 * failure.
 */
export const failedTo = (fallback: string, unreachable?: string) =>
  failedAs(lang('Failed: ', 'Imeshindwa: '), fallback, unreachable);
