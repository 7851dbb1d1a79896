/*
 * Carries out the changes to contact groups that the group screens offer. Each function asks what
 * it needs to ask, sends one request through crmData and leaves the messages to the helper it
 * uses. syncWhatsAppLeads differs in that it has no dialog: it reports progress through tell and
 * returns a status for the status line.
 */
import type { ContactGroup } from '#contract/crm/contact.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { crmData } from '#features/crm-data.ts';
import { failedWith } from '#features/messaging-data.ts';
import type { Status } from '#features/status-line.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { askAboutContacts } from './contacts-question.tsx';

export async function createGroup(): Promise<void> {
  await askAndSend({
    question: lang('Group name:', 'Jina la kundi:'),
    request: (groupName) => crmData.call('POST /crm/contact-groups', { body: { groupName } }),
    failure: failedWith(),
  });
}

/**
 * Asks up to two questions before anything is sent: first whether to delete the group, then what
 * happens to its contacts. Backing out of either one ends the function with nothing changed.
 */
export async function deleteGroup({ groupId, groupName, memberCount = 0 }: ContactGroup): Promise<void> {
  // The leading space belongs to the name, so a nameless group reads "Delete the group?" without a
  // gap before the question mark.
  const named = groupName ? ` "${groupName}"` : '';
  const question = lang(
    `Delete the group${named}?\n\nIts ${counted(memberCount, 'contact stays', 'contacts stay')} in your CRM — only the group is removed.`,
    `Futa kundi${named}?\n\nAnwani zake ${memberCount} zinabaki kwenye CRM — kundi pekee linaondolewa.`,
  );
  if (!(await vxConfirm(question, { danger: true }))) return;
  // An empty group has no contacts to decide about, so the second question is skipped and "keep"
  // stands in for the answer.
  const contacts = memberCount > 0 ? await askAboutContacts(memberCount) : 'keep';
  if (!contacts) return;
  // The query holds true for "trash" and undefined for "keep", never false.
  await runRequest({
    request: () =>
      crmData.call('DELETE /crm/contact-groups/:groupId', {
        params: { groupId },
        query: { deleteContacts: contacts === 'trash' || undefined },
      }),
    // Counts what the server says it deleted, not the memberCount known beforehand. Three deleted
    // contacts give: Deleted "VIP" and 3 contacts. With none, the second half is left out.
    success: ({ contactsDeleted = 0 }) =>
      lang(`Deleted${named}`, `Limefutwa${named}`) +
      (contactsDeleted > 0 ? lang(` and ${counted(contactsDeleted, 'contact')}`, ` na anwani ${contactsDeleted}`) : ''),
    failure: failedWith({
      opening: lang('Could not delete: ', 'Imeshindwa kufuta: '),
      fallback: lang('Error', 'Hitilafu'),
    }),
  });
}

/**
 * Ends the membership only, which is why it needs both ids. The result is the boolean from
 * runRequest.
 */
export function removeMember(groupId: string, contactId: string): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Remove this contact from the group? (The contact itself is NOT deleted)',
      'Ondoa anwani hii kwenye kundi? (Anwani yenyewe HAIFUTWI)',
    ),
    request: () =>
      crmData.call('POST /crm/contact-groups/:groupId/remove-member', { params: { groupId }, body: { contactId } }),
    failure: failedWith({ opening: lang('Failed to remove: ', 'Imeshindwa kuondoa: ') }),
  });
}

/**
 * Acts on the contact itself and not on one membership, so it takes no group id.
 */
export function trashMember(contactId: string): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Move this contact to Trash?\n\nIt stops receiving campaigns straight away and can be restored for 30 days.',
      'Hamishia anwani hii Tupioni?\n\nInaacha kupokea kampeni mara moja, na inaweza kurejeshwa ndani ya siku 30.',
    ),
    request: () => crmData.call('DELETE /crm/contacts/:contactId', { params: { contactId } }),
    failure: failedWith({ opening: lang('Failed to delete: ', 'Imeshindwa kufuta: ') }),
  });
}

/**
 * Meant for reportOn: tell shows the text while the request runs, and the returned status replaces
 * it. A failed reply is turned into a danger status, so the caller need not catch it.
 */
export async function syncWhatsAppLeads(tell: (text: string) => void): Promise<Status> {
  tell(lang('Checking who wrote to your WhatsApp…', 'Inaangalia walioandika kwenye WhatsApp yako…'));
  const reply = await crmData.call('POST /crm/whatsapp-leads/sync', { body: {} });
  if (!reply.ok) {
    const opening = lang('Could not check WhatsApp leads: ', 'Imeshindwa kuangalia watarajiwa wa WhatsApp: ');
    return { tone: 'danger', text: failureText(reply, failedWith({ opening })) };
  }
  const { numbers = [], leadsCreated = 0 } = reply.data;
  // Must come before the check on leadsCreated. With no number connected that count would be zero
  // too, and the user would read that everyone is already saved.
  if (numbers.length === 0) {
    return {
      tone: 'warning',
      text: lang(
        'No WhatsApp number is connected yet. Connect one in Social Media Manager.',
        'Bado hakuna namba ya WhatsApp iliyounganishwa. Unganisha kwenye Mitandao ya Kijamii.',
      ),
    };
  }
  // One piece per connected number, as in "Shop leads — 3 leads", used in both remaining messages.
  const lines = dotted(
    ...numbers.map(
      ({ groupName, memberCount }) =>
        `${groupName} — ${lang(counted(memberCount, 'lead'), `watarajiwa ${memberCount}`)}`,
    ),
  );
  if (leadsCreated > 0) {
    return {
      tone: 'success',
      text: lang(
        `${counted(leadsCreated, 'new WhatsApp lead')} saved. ${lines}`,
        `Watarajiwa wapya ${leadsCreated} wa WhatsApp wamehifadhiwa. ${lines}`,
      ),
    };
  }
  // Carries no tone, because finding nothing new is neither a success nor a problem.
  return {
    text: lang(
      `No new WhatsApp leads — everyone who wrote in is already saved. ${lines}`,
      `Hakuna watarajiwa wapya wa WhatsApp — wote walioandika wameshahifadhiwa. ${lines}`,
    ),
  };
}
