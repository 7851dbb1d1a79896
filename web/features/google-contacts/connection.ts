/*
 * Connects and disconnects the signed-in member's Google contacts and tells whether they are
 * connected. The status is a resource registered with `follow` under '/auth/google-contacts', the
 * path that the start and disconnect requests also begin with. A reply without `connected` counts
 * as not connected. Connecting leaves the page for Google, while disconnecting is a request made
 * in place.
 */
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { crmData } from '../crm-data.ts';

/** Whether the signed-in member has connected a Google account. */
export const googleConnected = follow(
  createResource(async () =>
    mapResult(
      await crmData.call('GET /auth/google-contacts/status', { query: { userId: actingUserId() } }),
      ({ connected }) => connected === true,
    ),
  ),
  '/auth/google-contacts',
);

/** Asked before the contacts of one member come into the CRM. */
export async function connectGoogleToCrm(redirect: string): Promise<void> {
  const question = lang(
    'Everybody who can open the CRM will see the contacts of this Google account. Connect it?',
    'Kila anayeweza kufungua CRM ataona anwani za akaunti hii ya Google. Unganisha?',
  );
  // Declining ends here without a message, and nothing has been requested yet.
  if (await vxConfirm(question)) await connectGoogle(redirect);
}

/** Leaves for Google's consent page, which returns to `redirect`. */
export async function connectGoogle(redirect: string): Promise<void> {
  // Loaded only when somebody connects, and ahead of the `try` because the `catch` needs
  // `linkFailure` too.
  const { followRedirect, linkFailure } = await import('#core/session/authenticated-links.ts');
  try {
    await followRedirect('POST /auth/google-contacts/start-url', {
      tenantId: tenantId(),
      userId: actingUserId(),
      redirect,
    });
  } catch (error) {
    toast(lang('Google connection failed: ', 'Imeshindwa kuunganisha Google: ') + linkFailure(error), 'error');
  }
}

/**
 * The question, the request and both messages are handed to `runRequest`, whose boolean goes back
 * to the caller.
 */
export function disconnectGoogle(): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Disconnect Google Contacts? Your imported contacts will remain.',
      'Tenganisha Google Contacts? Anwani zilizoletwa zitabaki.',
    ),
    // Given as a function, so that building these options sends nothing by itself.
    request: () => crmData.call('POST /auth/google-contacts/disconnect', { body: { userId: actingUserId() } }),
    success: lang('Google Contacts disconnected', 'Google Contacts imetenganishwa'),
    failure: () => lang('Failed to disconnect', 'Imeshindwa kutenganisha'),
  });
}
