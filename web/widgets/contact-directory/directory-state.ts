/*
 * Creates the state behind a contact directory and the actions that change it. `view` says what to
 * ask for, and `readPage` fetches it for the `page` resource, so an action first writes the view
 * and then invalidates the page. `trash` and `assign` work on contact ids and finish in `changed`,
 * which trims the selection and tells the owner.
 */
import { signal } from '@preact/signals';
import type { DirectoryCounts, DirectoryFilter, DirectoryPage } from '#contract/crm/contact.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { contactGroups } from './contact-groups.ts';

/**
 * Serves as the request's limit and as the step of the pager, so both must go on using this one
 * value.
 */
export const PAGE_SIZE = 25;

interface DirectoryView {
  filter: DirectoryFilter;
  groupId: string;
  /**
   * The text last searched for; `typed` is what stands in the box meanwhile.
   */
  q: string;
  /**
   * How many contacts to skip, a multiple of `PAGE_SIZE`.
   */
  offset: number;
}

/** One directory's state. The page keeps it, to `reload` or `search` it and to show its `counts`. */
export function createContactDirectory({ onChange }: { onChange?: () => void } = {}) {
  const view = signal<DirectoryView>({ filter: 'all', groupId: '', q: '', offset: 0 });
  const typed = signal('');
  const counts = signal<DirectoryCounts | undefined>(undefined);
  // `show` leaves this alone, so ids picked under one view are still here under the next.
  const picked = signal<ReadonlySet<string>>(new Set());

  async function readPage(): Promise<Result<DirectoryPage>> {
    // `show` puts a new object into `view` each time, so comparing identity after the wait tells
    // whether the answer is outdated. An outdated one must not touch the counts or move the page.
    const asked = view.value;
    const result = await companyData.call('GET /crm/contacts/directory', { query: { ...asked, limit: PAGE_SIZE } });
    if (!result.ok || view.value !== asked) return result;

    const { total = 0 } = result.data;
    // An answer without counts leaves the last known ones in place.
    counts.value = result.data.counts ?? counts.value;
    // With 50 contacts left and offset 50, the line below gives ceil(50 / 25) - 1 = 1, so offset
    // 25. A total of 0 gives offset 0, where this test ends the repeat.
    if (asked.offset === 0 || asked.offset < total) return result;
    // The last page has just been emptied.
    view.value = { ...asked, offset: Math.max(0, Math.ceil(total / PAGE_SIZE) - 1) * PAGE_SIZE };
    return readPage();
  }

  const page = follow(createResource(readPage), '/crm');

  function show(changes: Partial<DirectoryView>) {
    // The spread order sends each new filter or search back to the first page, while the pager's
    // own `offset` in `changes` still wins.
    view.value = { ...view.value, offset: 0, ...changes };
    page.invalidate();
  }

  function reload() {
    contactGroups.invalidate();
    page.invalidate();
  }

  // Removes just the handled ids, so contacts ticked while the request was running stay picked.
  function changed(handledIds: string[]) {
    picked.value = new Set([...picked.value].filter((id) => !handledIds.includes(id)));
    onChange?.();
  }

  // One contact goes through its own DELETE call, several through the bulk call. The single answer
  // is mapped to `deleted: 1`, so the success text can read either.
  async function sendToTrash(contactIds: string[]): Promise<Result<{ deleted?: number }>> {
    const [only = '', ...others] = contactIds;
    if (others.length > 0) return companyData.call('POST /crm/contacts/bulk-delete', { body: { contactIds } });
    const result = await companyData.call('DELETE /crm/contacts/:contactId', { params: { contactId: only } });
    return mapResult(result, () => ({ deleted: 1 }));
  }

  async function trash(contactIds: string[]) {
    const count = contactIds.length;
    // Searches the loaded page only; a picked contact from another page is called "this contact".
    const contact = page.data?.contacts.find(({ contactId }) => contactId === contactIds[0]);
    const name = contact?.fullName || contact?.phoneNumber || lang('this contact', 'anwani hii');
    const message =
      count === 1
        ? lang(`Move ${name} to the trash?`, `Hamishia ${name} Tupioni?`)
        : lang(`Move ${counted(count, 'contact')} to the trash?`, `Hamishia anwani ${count} Tupioni?`);
    const done = await runRequest({
      confirm: { message, danger: true, okText: lang('Move to trash', 'Hamishia Tupioni') },
      request: () => sendToTrash(contactIds),
      success: ({ deleted = 0 }) => lang(`${deleted} moved to the trash.`, `${deleted} zimehamishiwa Tupioni.`),
      failure: lang('Could not move to the trash.', 'Imeshindwa kuhamishia Tupioni.'),
    });
    if (done) changed(contactIds);
  }

  async function assign(groupId: string) {
    const contactIds = [...picked.value];
    // The empty option and a group that is not in the loaded list both end here, before any
    // request.
    const group = contactGroups.data?.find((candidate) => candidate.groupId === groupId);
    if (!group) return toast(lang('Choose a group first.', 'Chagua kundi kwanza.'), 'error');
    const done = await runRequest({
      request: () => companyData.call('POST /crm/contacts/assign-to-group', { body: { groupId, contactIds } }),
      success: ({ assigned = contactIds.length }) =>
        lang(`${assigned} added to ${group.groupName}.`, `${assigned} zimewekwa kwenye ${group.groupName}.`),
      failure: lang('Could not add to the group.', 'Imeshindwa kuweka kwenye kundi.'),
    });
    if (done) changed(contactIds);
  }

  function search(text: string) {
    // `typed` is left alone when it differs just by outer spaces: with `asha ` in the box and
    // `asha` searched, the space being typed survives. Otherwise a search started from outside
    // fills the box.
    if (typed.value.trim() !== text) typed.value = text;
    show({ q: text });
  }

  return { view, typed, counts, picked, page, show, search, reload, trash, assign };
}

export type Directory = ReturnType<typeof createContactDirectory>;
