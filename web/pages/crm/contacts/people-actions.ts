/*
 * Carries out what can be done to a lead or contact: moving it to the trash, turning a lead into
 * an opportunity, opening the person's drawer and writing to them. Requests go through runRequest,
 * which takes the confirmation and the messages and answers with a boolean. Deleting one row and
 * deleting several share one sender that splits the rows by kind, while deleteLead calls an
 * endpoint of its own. Opening and messaging look the person up in the lists already in memory, so
 * what they can do depends on those lists having loaded.
 */
import type { ListedContact, PeopleIds } from '#contract/crm/people-requests.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { fail, isNetworkFailure, type Result, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { crmData } from '#features/crm-data.ts';
import { installLeadView, openPersonDrawer } from '#features/lead-view/lead-view.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CRM_WORDS, refusedAs } from '../crm-words.ts';
import { openCrmEmailCompose, viewLead } from '../openers.ts';
import { contacts, leads, type PersonKind } from '../records.ts';

/**
 * The least a row needs in order to be deleted, so full list rows and a bare pair made on the spot
 * both fit.
 */
type Named = { kind: string; id: string };

export function offerLeadView(): void {
  // Hands the lead view a callback for writing an email. The id goes along as leadId for a lead
  // only; a contact's id is not a lead's, so it is left out.
  installLeadView(({ kind, id, email: to, name, phone, status }) =>
    openCrmEmailCompose({ to, name, phone, status, leadId: kind === 'lead' ? id : '' }),
  );
}

/**
 * Whatever is not a lead counts as a contact, so no row gets lost: lead, contact, lead gives two
 * leadIds and one contactId.
 */
export function idsByKind(rows: readonly Named[]): PeopleIds {
  return {
    leadIds: rows.filter(({ kind }) => kind === 'lead').map(({ id }) => id),
    contactIds: rows.filter(({ kind }) => kind !== 'lead').map(({ id }) => id),
  };
}

/** Answers how many went to the trash. */
async function sendDeletes(rows: readonly Named[]): Promise<Result<number>> {
  const { leadIds, contactIds } = idsByKind(rows);
  // Each kind has its own endpoint, so a mixed selection makes two calls side by side, and a kind
  // without ids makes none. With no rows at all, the replies are empty and the result is a success
  // of 0.
  const replies = await writeInBulk(() =>
    Promise.all([
      ...(leadIds.length > 0 ? [crmData.call('POST /crm/leads/bulk-delete', { body: { leadIds } })] : []),
      ...(contactIds.length > 0 ? [crmData.call('POST /crm/contacts/bulk-delete', { body: { contactIds } })] : []),
    ]),
  );
  // One refusal stands for the whole, even if the other kind's delete went through. Otherwise the
  // counts add up: 3 leads and 2 contacts give 5.
  return replies.find((reply) => !reply.ok) ?? succeed(sumBy(replies, (reply) => (reply.ok ? reply.data.deleted : 0)));
}

export function crmDeleteOne(kind: PersonKind, id: string, name?: string): Promise<boolean> {
  return runRequest({
    confirm: lang(
      `Move ${name ? `"${name}"` : `this ${kind}`} to Trash?\n\nIt leaves your lists straight away and can be restored from Trash for 30 days.`,
      `Hamishia ${name ? `"${name}"` : 'rekodi hii'} Tupioni?\n\nInaondoka kwenye orodha mara moja, na inaweza kurejeshwa ndani ya siku 30.`,
    ),
    async request() {
      const deleted = await sendDeletes([{ kind, id }]);
      // A reply that succeeds but reports 0 deleted moved nothing, so it becomes a failure and the
      // user doesn't read that the record is in the trash.
      return deleted.ok && deleted.data === 0 ? fail('') : deleted;
    },
    success: CRM_WORDS.movedToTrash(),
    failure: CRM_WORDS.deleteFailed,
  });
}

export function trashPeople(rows: readonly Named[]): Promise<boolean> {
  return runRequest({
    confirm: lang(
      `Move ${counted(rows.length, 'record')} to Trash?\n\nThey leave your lists straight away and can be restored from Trash for 30 days.`,
      `Hamishia rekodi ${rows.length} Tupioni?\n\nZinaondoka kwenye orodha mara moja, na zinaweza kurejeshwa ndani ya siku 30.`,
    ),
    request: () => sendDeletes(rows),
    // This is the count the replies report, not the number of rows named in the confirmation.
    success: (count) => lang(`Moved ${count} to Trash`, `${count} zimehamishiwa Tupioni`),
    // A refusal that is not a network failure speaks of some records, because one of the two calls
    // may still have succeeded.
    failure: (failure) =>
      isNetworkFailure(failure)
        ? CRM_WORDS.deleteFailed()
        : lang('Some records could not be deleted', 'Baadhi ya rekodi hazikufutwa'),
  });
}

export function deleteLead(leadId: string): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Move this lead to Trash?\n\nIt leaves the pipeline straight away and can be restored from Trash for 30 days.',
      'Hamishia mtarajiwa huyu Tupioni?\n\nAnaondoka kwenye orodha mara moja, na anaweza kurejeshwa ndani ya siku 30.',
    ),
    request: () => crmData.call('DELETE /crm/leads/:leadId', { params: { leadId }, bare: true }),
    success: lang('Lead deleted', 'Mtarajiwa amefutwa'),
    failure: refusedAs(lang('Failed to delete lead', 'Imeshindwa kufuta mtarajiwa')),
  });
}

export async function convertLeadToOpportunity(leadId: string, fullName = '', companyName = ''): Promise<boolean> {
  // The name joins what is known: a full name of Asha and a company of Duka give "Asha – Duka", no
  // company gives "Asha", and no full name gives "Opportunity – Duka".
  const body = {
    name: [fullName || 'Opportunity', companyName].filter(Boolean).join(' – '),
    companyName,
    leadId,
    stage: 'new_lead',
    createdByUserId: actingUserId(),
  };
  const isConverted = await runRequest({
    request: () => crmData.call('POST /crm/opportunities', { body }),
    failure: lang('Failed to convert.', 'Imeshindwa kugeuza.'),
  });
  // The section changes only once the opportunity exists; after a failure the user stays where
  // they are.
  if (isConverted) showSection('pipeline');
  return isConverted;
}

export function openContact({
  contactId: id,
  fullName,
  firstName,
  lastName,
  companyName: company,
  emailAddress: email,
  phoneNumber: phone,
}: Omit<ListedContact, 'groupIds'>): Promise<void> {
  // The first and last names stand in when fullName is empty, and a missing one leaves no stray
  // space.
  return openPersonDrawer({
    kind: 'contact',
    id,
    name: fullName || [firstName, lastName].filter(Boolean).join(' '),
    company,
    email,
    phone,
  });
}

/**
 * Before its list has loaded, a lookup answers undefined, just as it does for an unknown id.
 */
const leadById = (id: string) => leads.data?.find(({ leadId }) => leadId === id);
const contactById = (id: string) => contacts.data?.find(({ contactId }) => contactId === id);

/**
 * The two kinds differ when the person is not in the list: a contact opens nothing, while a lead
 * goes to viewLead, which needs only the id.
 */
export async function openCrm360(kind: PersonKind, id: string): Promise<void> {
  if (kind === 'contact') {
    const contact = contactById(id);
    return contact && openContact(contact);
  }
  const lead = leadById(id);
  if (!lead) return viewLead(id);
  const {
    fullName: name,
    companyName: company,
    emailAddress: email,
    phoneNumber: phone,
    status,
    nextFollowUpAt: followUp,
  } = lead;
  return openPersonDrawer({
    kind,
    id,
    name,
    company,
    email,
    phone,
    status,
    followUp,
    // Converts with the name and company read when the drawer was opened, not with later changes
    // to the list.
    onOpportunity: () => convertLeadToOpportunity(id, name, company),
  });
}

export async function sendCrmPersonMessage(kind: PersonKind, id: string): Promise<void> {
  const person = kind === 'lead' ? leadById(id) : contactById(id);
  if (!person) return toast(lang('Contact not found', 'Anwani haikupatikana'), 'error');
  const { emailAddress: to, fullName: name, phoneNumber: phone, status } = person;
  return openCrmEmailCompose({ to, name, phone, status, leadId: kind === 'lead' ? id : '' });
}

export async function crmOpenInAddressBook(text: string): Promise<void> {
  // The directory module is fetched on demand and given the search before the section changes. If
  // the import fails, the promise rejects and the section stays as it was.
  (await import('./directory.ts')).directory.search(text);
  showSection('new-contacts');
}
