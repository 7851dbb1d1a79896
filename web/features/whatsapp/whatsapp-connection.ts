/*
 * Holds the company's current WhatsApp connection as a shared resource and disconnects it on
 * request. A read fetches the company's social connections and narrows them to one. Disconnecting
 * reads again, disables the connection found, and names the resource for reloading so that its
 * readers follow.
 */
import { inOrder } from '#contract/in-order.ts';
import type { SocialConnection } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';

function newestConnected(connections: SocialConnection[]): SocialConnection | null {
  const usable = connections.filter(({ provider, status }) => provider === 'whatsapp' && status === 'connected');
  // The arguments are swapped to put the latest `updatedAt` first. With no usable connection the
  // first element is undefined, which becomes null.
  return usable.toSorted((first, second) => inOrder(second.updatedAt, first.updatedAt))[0] ?? null;
}

/** The company's WhatsApp Business number; null when it has none. */
export const whatsAppConnection = createResource(async () => {
  const result = await companyData.rows('GET /social-media/connections', 'connections?');
  return mapResult(result, newestConnected);
});

async function disableConnection(): Promise<Result> {
  // A reload, not the value in hand, so the request names the connection as the server has it now.
  // If it was already disabled elsewhere, the result is null and no disable request goes out.
  const found = await whatsAppConnection.reload();
  if (!found.ok) return found;
  if (!found.data) return fail(lang('No WhatsApp connection found.', 'Hakuna muunganisho wa WhatsApp uliopatikana.'));
  return companyData.call('POST /social-media/connections/:connectionId/disable', {
    params: found.data,
    body: { disabledByUserId: actor.peek()?.userId ?? 'settings' },
  });
}

export function disconnectWhatsApp(): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Disconnect WhatsApp? This will stop all automated WhatsApp messages.',
      'Tenganisha WhatsApp? Hii itasimamisha jumbe zote za kiotomatiki za WhatsApp.',
    ),
    request: disableConnection,
    success: lang('WhatsApp disconnected.', 'WhatsApp imetenganishwa.'),
    failure: (failure) =>
      lang('Failed to disconnect: ', 'Imeshindwa kutenganisha: ') +
      failureText(failure, lang(`Request failed (${failure.status})`, `Ombi limeshindwa (${failure.status})`)),
    reload: whatsAppConnection,
  });
}
