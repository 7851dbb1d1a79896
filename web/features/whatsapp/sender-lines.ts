/*
 * Supplies the WhatsApp numbers that can send and the templates that go with each. The list of
 * numbers is one shared resource, whereas templates are loaded by the component that asks for
 * them, again whenever its number changes.
 */
import { describeTemplate, isUsableTemplate } from '#contract/social-media/whatsapp-template.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { messagingData } from '#features/messaging-data.ts';
import { listedOrRefused } from './listed-templates.ts';

export const senderLines = messagingData.list('GET /social-media/whatsapp/lead-senders', 'numbers?', {
  query: { limit: 1 },
});

/**
 * Reads what is loaded at the time of the call and gives an empty list before that. A number
 * without a label is shown by its identifier.
 */
export function lineOptions() {
  return (senderLines.data ?? []).map(({ phoneNumberId, label }) => ({
    value: phoneNumberId,
    label: label || phoneNumberId,
  }));
}

/** The templates that may be sent from a number, each as what it demands. */
export function useTemplates(phoneNumberId: string) {
  return useResource(async () => {
    // Without a number there is nothing to ask for, so an empty list succeeds without a request.
    if (!phoneNumberId) return succeed([]);
    const query = { components: 1, phoneNumberId } as const;
    const reply = await listedOrRefused(messagingData.call('GET /social-media/whatsapp/templates', { query }));
    return mapResult(reply, ({ templates }) => templates.filter(isUsableTemplate).map(describeTemplate));
  }, [phoneNumberId]);
}
