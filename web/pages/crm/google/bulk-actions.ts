/*
 * Carries out actions on the selected contacts: tagging, grouping, deactivating and moving to
 * Trash. The bulk actions first ask the user, then go through report, which writes progress and
 * outcome into the shared status signal. Tags, groups and deactivation all use one bulk-update
 * request, while deletion has its own. The two that take contacts out of the lists answer whether
 * it was done, so that the caller can act on it.
 */
import type { ContactUpdate, ListedContact } from '#contract/crm/people-requests.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { crmData } from '#features/crm-data.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { status } from './google-state.ts';

/**
 * The wording and the request of one bulk action, as report runs it.
 */
interface BulkWork {
  progress: string;
  /** Answers how many contacts it reached. */
  send: () => Promise<Result<number>>;
  /**
   * Gets the number from the reply, which may be lower than the number of contacts selected.
   */
  success: (count: number) => string;
  failure: string;
}

/**
 * Shows the progress text, waits, then replaces it with the outcome. The reply is passed on
 * unchanged, so callers can still tell success from failure. A failure shows the action's own text
 * and not the reply's.
 */
async function report({ progress, send, success, failure }: BulkWork): Promise<Result<number>> {
  status.value = { text: progress };
  const reply = await send();
  status.value = reply.ok ? { tone: 'success', text: success(reply.data) } : { tone: 'danger', text: failure };
  return reply;
}

/**
 * Sends all changes in one request and reduces the reply to a count. A reply without a count is
 * taken as 0.
 */
async function update(updates: ContactUpdate[]) {
  return mapResult(
    await crmData.call('POST /crm/contacts/bulk-update', { body: { updates }, bare: true }),
    ({ updated = 0 }) => updated,
  );
}

function addTag(contacts: ListedContact[], tag: string) {
  // Each update carries the contact's full list of tags as it was listed, with the new one at the
  // end. The set drops repeats: "vip" added to "vip" and "new" leaves those two. A contact without
  // tags starts from an empty list.
  return update(contacts.map(({ contactId, tags = [] }) => ({ contactId, tags: [...new Set([...tags, tag])] })));
}

/**
 * The tag is used just as it was entered. The same failure text serves both the status line and
 * askAndSend.
 */
export async function bulkTag(contacts: ListedContact[]): Promise<void> {
  const { length } = contacts;
  const failure = lang('Bulk tag failed', 'Imeshindwa kuweka lebo');
  await askAndSend({
    question: lang(
      `Enter tag to add to ${counted(length, 'contact')}:`,
      `Andika lebo ya kuongeza kwa anwani ${length}:`,
    ),
    request: (tag) =>
      report({
        progress: lang(`Tagging ${counted(length, 'contact')}...`, `Inaweka lebo kwa anwani ${length}...`),
        send: () => addTag(contacts, tag),
        success: (count) =>
          lang(
            `Tagged ${counted(count, 'contact')} with "${tag}"`,
            `Anwani ${count} ${haveBeen(count, 'wekewa')} lebo "${tag}"`,
          ),
        failure,
      }),
    failure: () => failure,
  });
}

/** This kind of group is only a tag that its contacts carry. */
export async function bulkGroup(contacts: ListedContact[]): Promise<void> {
  const { length } = contacts;
  const failure = lang('Group creation failed', 'Imeshindwa kuunda kundi');
  await askAndSend({
    question: lang(
      `Create a new contact group.\n\nGroup name for ${counted(length, 'contact')}:`,
      `Unda kundi jipya la anwani.\n\nJina la kundi la anwani ${length}:`,
    ),
    request: (name) =>
      report({
        progress: lang(
          `Creating group "${name}" with ${counted(length, 'contact')}...`,
          `Inaunda kundi "${name}" lenye anwani ${length}...`,
        ),
        // The name becomes lower case, and each run of characters other than a to z and digits
        // becomes one hyphen: "Dar Traders 2" gives "group:dar-traders-2". Names that differ only
        // in case or punctuation therefore share a tag, so "Top-10" and "top 10" mean the same
        // group. The name as typed appears only in the messages.
        send: () => addTag(contacts, `group:${name.toLowerCase().replaceAll(/[^a-z0-9]+/g, '-')}`),
        success: (count) =>
          lang(
            `Group "${name}" created with ${counted(count, 'contact')}`,
            `Kundi "${name}" limeundwa likiwa na anwani ${count}`,
          ),
        failure,
      }),
    failure: () => failure,
  });
}

/**
 * Answers true only after a successful request. Declining the question and a failed request both
 * give false.
 */
export async function bulkDeactivate(contacts: ListedContact[]): Promise<boolean> {
  const { length } = contacts;
  const question = lang(
    `Deactivate ${counted(length, 'contact')}? They will be hidden from marketing lists.`,
    `Zima anwani ${length}? Hazitaonekana kwenye orodha za matangazo.`,
  );
  // Asked before report starts, so declining leaves the status line as it was.
  if (!(await vxConfirm(question))) return false;
  const reply = await report({
    progress: lang(`Deactivating ${counted(length, 'contact')}...`, `Inazima anwani ${length}...`),
    // Only the id and the status are sent, so the update names no tags.
    send: () => update(contacts.map(({ contactId }) => ({ contactId, status: 'inactive' }))),
    success: (count) => lang(`Deactivated ${counted(count, 'contact')}`, `Anwani ${count} ${haveBeen(count, 'zimwa')}`),
    failure: lang('Deactivation failed', 'Imeshindwa kuzima'),
  });
  return reply.ok;
}

export async function bulkDelete(contacts: ListedContact[]): Promise<boolean> {
  const { length } = contacts;
  const question = lang(
    `Move ${counted(length, 'contact')} to Trash?\n\nThey leave your lists and campaigns straight away and can be restored from Trash for 30 days.`,
    `Hamishia anwani ${length} Tupioni?\n\nZinaondoka kwenye orodha na kampeni mara moja, na zinaweza kurejeshwa ndani ya siku 30.`,
  );
  if (!(await vxConfirm(question, { danger: true }))) return false;
  // Deletion needs nothing but the ids, unlike the updates, which send an object for each contact.
  const body = { contactIds: contacts.map(({ contactId }) => contactId) };
  const reply = await report({
    progress: lang(`Moving ${counted(length, 'contact')} to Trash...`, `Inahamishia anwani ${length} Tupioni...`),
    // Reduces the reply to the count that report expects, with 0 when none is given.
    send: async () =>
      mapResult(await crmData.call('POST /crm/contacts/bulk-delete', { body }), ({ deleted = 0 }) => deleted),
    success: (count) =>
      lang(`Moved ${counted(count, 'contact')} to Trash`, `Anwani ${count} ${haveBeen(count, 'hamishiwa')} Tupioni`),
    failure: lang('Bulk delete failed', 'Imeshindwa kufuta kwa wingi'),
  });
  return reply.ok;
}

/**
 * Works on a single contact through runRequest, which gets the question, the request and both
 * texts. It does not go through report, so the shared status is not written here.
 */
export function trashContact({ contactId }: ListedContact): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Move this contact to Trash?\n\nIt can be restored for 30 days.',
      'Hamishia anwani hii Tupioni?\n\nInaweza kurejeshwa ndani ya siku 30.',
    ),
    // The id fills the placeholder in the path, so this request needs no body.
    request: () => crmData.call('DELETE /crm/contacts/:contactId', { params: { contactId } }),
    success: CRM_WORDS.movedToTrash(),
    failure: () => lang('Failed', 'Imeshindwa'),
  });
}
