/*
 * Answers the HTTP requests about contacts and groups for bulk texting: listing, changing,
 * trashing, bulk actions, import and CSV export. Bodies are described by valibot shapes, and the
 * handlers work on the stored `contacts` and `groups`. Numbers typed for one contact pass
 * `checkedNumbers` before anything is written, while imports go to `importContacts`, which leaves
 * bad numbers out instead of refusing. Opted-out numbers in the trash are looked up when a contact
 * is created or changed, so that an opt-out follows the number and not the record.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { isSameName } from '#contract/name-key.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import { type ContactAction, GROUP_NAME_LENGTH, MOST_IDS_AT_ONCE, PAGE_ALL } from '#contract/solvane/bulk.ts';
import { googleGrants } from '#server/crm/google/connection.ts';
import { sandboxPeople } from '#server/outside/google-people.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { serve } from '#server/platform/serve.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { type Contact, contacts, groups } from './bulk-records.ts';
import {
  birthdayOf,
  distinct,
  groupsOverview,
  importContacts,
  optedOutInTrash,
  requireFreeNumbers,
  variableFields,
} from './phonebook.ts';

const ids = v.array(v.string());
const fields = v.record(shortText, longText);

/**
 * Used through `v.partial`, so a request may leave fields out. A birthday must come out of
 * `birthdayOf` unchanged: a text that it would rewrite is refused here, while an import stores the
 * rewritten form.
 */
const contactInput = v.object({
  name: shortText,
  phones: v.pipe(v.array(shortText), v.maxLength(20)),
  email: shortText,
  birthday: v.pipe(
    v.string(),
    v.check(
      (text) => birthdayOf(text) === text,
      inBoth(['Expected a birthday as YYYY-MM-DD or MM-DD.', 'Weka siku ya kuzaliwa kama YYYY-MM-DD au MM-DD.']),
    ),
  ),
  groupIds: ids,
  fields: v.pipe(
    fields,
    v.transform((typed) => variableFields(typed)),
  ),
  notes: longText,
});

/**
 * Looser than `contactInput`: numbers and birthdays are plain text, because `importContacts` drops
 * what it cannot read and tallies a person without a reachable number as skipped. An unreachable
 * number thus does not refuse the whole import.
 */
const importedContact = v.object({
  phones: ids,
  ...v.entriesFromList(['name', 'email', 'birthday'], v.optional(shortText)),
  groups: v.optional(v.array(requiredName())),
  fields: v.optional(fields),
});

const groupInput = v.object({
  name: v.pipe(requiredName(), v.maxLength(GROUP_NAME_LENGTH)),
  description: v.optional(longText),
});

const bulkInput = v.object({
  action: v.picklist(['delete', 'add_to_group', 'remove_from_group', 'opt_out', 'opt_in']),
  ids: v.pipe(ids, v.maxLength(MOST_IDS_AT_ONCE)),
  groupIds: ids,
});

/**
 * Blank entries are dropped, but one unreachable number among the rest refuses the request, as
 * does a list with nothing left. The first number becomes `phone`, the main one. `ownId` lets a
 * contact that is being changed keep its own numbers.
 */
function checkedNumbers(context: TenantContext, typed: readonly string[], ownId?: string) {
  // Duplicates are removed after normalizing, so two spellings of one number count once.
  const phones = distinct(typed.filter(Boolean).map((phone) => normalizePhone(phone)));
  const [phone] = phones;
  if (!phone || !typed.filter(Boolean).every((number) => isReachablePhone(number)))
    refuse(400, 'invalid_phone', ['The phone number is not valid.', 'Namba ya simu si sahihi.']);
  requireFreeNumbers(context, phones, ownId);
  return { phone, phones };
}

function matcher(query: string): (contact: Contact) => boolean {
  const text = query.trim().toLowerCase();
  // A query of digits and phone punctuation also searches the numbers, without its leading zero:
  // "0754 000" becomes "754000", which is found inside a number stored without that zero. Other
  // text leaves `digits` empty, and the test for that below matters because every string includes
  // the empty one.
  const digits = /^[\d\s+()-]+$/.test(text) ? text.replace(/\D/g, '').replace(/^0/, '') : '';
  return ({ name, email, phones }) =>
    `${name} ${email}`.toLowerCase().includes(text) ||
    (digits !== '' && phones.some((phone) => phone.includes(digits)));
}

function act(context: TenantContext, contact: Contact, action: ContactAction, groupIds: string[]): void {
  // Adding goes through `distinct`, so a group the contact already has is not listed twice.
  const changes = {
    add_to_group: { groupIds: distinct(contact.groupIds, groupIds) },
    remove_from_group: { groupIds: contact.groupIds.filter((id) => !groupIds.includes(id)) },
    opt_out: { optedOut: true },
    opt_in: { optedOut: false },
  };
  if (action === 'delete') contacts.trash(context, contact.id);
  else contacts.update(context, contact.id, changes[action]);
}

function requireFreeName(context: TenantContext, name: string, ownId?: string): void {
  // A group may be saved again under its own name, since `ownId` leaves it out of the comparison.
  if (groups.list(context).some((group) => group.id !== ownId && isSameName(group.name, name))) {
    refuse(409, 'duplicate_group', ['Another group has this name.', 'Kundi jingine lina jina hili.']);
  }
}

export const contactRoutes = [
  serve('GET /solvane/bulk/contacts', (context) => {
    const { q = '', groupId, status } = context.query;
    const { limit, offset } = pagingOf(context.query, { most: PAGE_ALL });
    // An empty `q` matches everyone. A `status` of `opted_out` picks those who opted out, and
    // another non-empty value picks the rest. `total` is taken before the page is cut, so it
    // counts the matches and not the page.
    const found = contacts
      .list(context, {}, { orderBy: 'name' })
      .filter(matcher(q))
      .filter(
        ({ groupIds, optedOut = false }) =>
          (!groupId || groupIds.includes(groupId)) && (!status || optedOut === (status === 'opted_out')),
      );
    return { contacts: found.slice(offset, offset + limit), total: found.length };
  }),

  serve('POST /solvane/bulk/contacts', { body: v.partial(contactInput) }, (context) => {
    const numbers = checkedNumbers(context, context.body.phones ?? []);
    const blocked = optedOutInTrash(context);
    const blank = { name: '', email: '', birthday: '', groupIds: [], fields: {}, notes: '' };
    // The order of the spreads matters: the body overrides the blanks, and the normalized numbers
    // override the typed ones.
    return contacts.insert(context, {
      ...blank,
      ...context.body,
      ...numbers,
      optedOut: numbers.phones.some((phone) => blocked.has(phone)),
    });
  }),

  serve('PATCH /solvane/bulk/contacts/:id', { body: v.partial(contactInput) }, (context) => {
    const { body, params } = context;
    const numbers = body.phones && checkedNumbers(context, body.phones, params.id);
    const { phones: before, optedOut } = contacts.get(context, params.id);
    const blocked = optedOutInTrash(context);
    // A blocked number counts just when this change adds it. A contact that already held it, and
    // was opted in again, is not opted out by saving the same list.
    const takesBlocked = numbers?.phones.some((phone) => blocked.has(phone) && !before.includes(phone));
    // An existing opt-out survives whatever the body says; `opt_in` in the bulk route is what
    // lifts it.
    return contacts.update(context, params.id, { ...body, ...numbers, optedOut: optedOut || takesBlocked });
  }),

  serve('DELETE /solvane/bulk/contacts/:id', (context) => contacts.trash(context, context.params.id)),

  serve('POST /solvane/bulk/contacts/bulk', { body: bulkInput }, (context) => {
    const { action, ids: chosen, groupIds } = context.body;
    // The groups are looked up before the first contact is touched. Contact ids that are not found
    // are passed over below, so `affected` can be smaller than the number of ids sent.
    for (const id of groupIds) groups.get(context, id);
    const found = distinct(chosen).flatMap((id) => contacts.find(context, id) ?? []);
    for (const contact of found) act(context, contact, action, groupIds);
    return { affected: found.length };
  }),

  serve(
    'POST /solvane/bulk/contacts/import',
    { body: v.object({ contacts: v.array(importedContact), groupIds: ids }) },
    (context) => importContacts(context, context.body.contacts, context.body.groupIds),
  ),

  serve('GET /solvane/bulk/contacts/export', (context) => {
    const people = contacts.list(context, {}, { orderBy: 'name' });
    const names = new Map(groups.list(context).map(({ id, name }) => [id, name]));
    // Contacts can have different fields, so the columns are the union of their keys. Rows and
    // headers both spread `keys` last, and their fixed cells must stay in the same order.
    const keys = distinct(people.flatMap((contact) => Object.keys(contact.fields)));
    const rows = people.map((contact) => [
      contact.name,
      contact.phones.join('; '),
      contact.email,
      contact.birthday,
      contact.groupIds.flatMap((id) => names.get(id) ?? []).join('; '),
      contact.optedOut ? inBoth(['yes', 'ndiyo']) : '',
      ...keys.map((key) => contact.fields[key]),
    ]);
    const headers = [
      inBoth(['Name', 'Jina']),
      inBoth(['Phone', 'Simu']),
      inBoth(['Email', 'Barua pepe']),
      inBoth(['Birthday', 'Tarehe ya kuzaliwa']),
      inBoth(['Groups', 'Makundi']),
      inBoth(['Opted out', 'Amejiondoa']),
      ...keys,
    ];
    return downloadReply(reportFile({ title: 'Contacts', headers, rows }, 'csv', 'contacts'));
  }),

  serve('GET /solvane/bulk/contacts/google', (context) => {
    const connected = Boolean(googleGrants.find(context, context.userId));
    return { connected, accounts: connected ? [{ googleEmail: `${context.member.email} (sandbox)` }] : [] };
  }),

  serve('POST /solvane/bulk/contacts/google', { body: v.object({ groupIds: ids }) }, (context) => {
    googleGrants.get(context, context.userId);
    // Someone without a number gets an empty list here, and `importContacts` then tallies them as
    // skipped.
    const people = sandboxPeople().map(({ names, phoneNumbers = [], emailAddresses }) => ({
      name: names?.[0]?.displayName,
      phones: phoneNumbers.flatMap(({ value }) => value ?? []),
      email: emailAddresses?.[0]?.value,
    }));
    return importContacts(context, people, context.body.groupIds);
  }),

  serve('GET /solvane/bulk/optouts', (context) => ({
    contacts: contacts.list(context, { optedOut: true }, { orderBy: 'name' }),
  })),

  serve('GET /solvane/bulk/groups', (context) => groupsOverview(context)),

  serve('POST /solvane/bulk/groups', { body: groupInput }, (context) => {
    requireFreeName(context, context.body.name);
    return groups.insert(context, context.body);
  }),

  serve('PATCH /solvane/bulk/groups/:id', { body: groupInput }, (context) => {
    requireFreeName(context, context.body.name, context.params.id);
    return groups.update(context, context.params.id, context.body);
  }),

  // Its members keep its id, so that a restore brings them back with it.
  serve('DELETE /solvane/bulk/groups/:id', (context) => groups.trash(context, context.params.id)),
];
