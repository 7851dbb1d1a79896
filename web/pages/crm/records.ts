import { computed, signal } from '@preact/signals';
import type { Person } from '#contract/crm/contact.ts';
import type { ListedContact, ListedLead } from '#contract/crm/people-requests.ts';
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import { currentRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type ResourceState } from '#core/requests/resource.ts';
import { crmData, readLead, withPresentNames } from '#features/crm-data.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

export type PersonKind = 'lead' | 'contact';

export const personKinds = vocabulary({
  lead: ['Lead', 'Mtarajiwa', 'info'],
  contact: ['Contact', 'Anwani', 'success'],
});

export const sources = vocabulary({
  manual: ['Added by hand', 'Imeandikwa kwa mkono'],
  csv_import: ['File import', 'Kutoka faili'],
  google_contacts: ['Google Contacts', 'Google Contacts'],
  whatsapp: ['WhatsApp', 'WhatsApp'],
  meta_ads: ['Meta ads', 'Matangazo ya Meta'],
  google_ads: ['Google ads', 'Matangazo ya Google'],
  x_ads: ['X ads', 'Matangazo ya X'],
  linkedin_ads: ['LinkedIn ads', 'Matangazo ya LinkedIn'],
  Referral: ['Referral', 'Kuelekezwa'],
  'Walk-in': ['Walk-in', 'Alifika mwenyewe'],
  'Phone call': ['Phone call', 'Simu'],
  Website: ['Website', 'Tovuti'],
  'Social media': ['Social media', 'Mitandao ya kijamii'],
  Event: ['Event', 'Tukio'],
});

export const dealStages = vocabulary({
  new_lead: ['New Lead', 'Mtarajiwa Mpya', 'info'],
  qualified: ['Qualified', 'Umehakikiwa', 'accent'],
  proposal: ['Proposal Sent', 'Pendekezo', 'warning'],
  negotiation: ['Negotiation', 'Majadiliano', 'highlight'],
  won: ['Won', 'Umepatikana', 'success'],
  lost: ['Lost', 'Umeshindikana', 'danger'],
});

export const leads = follow(
  createResource(async () => mapResult(await crmData.rows('GET /crm/leads', 'leads?'), (rows) => rows.map(readLead))),
  '/crm/leads',
);

export function readContact(contact: ListedContact): ListedContact {
  return { ...withPresentNames(contact), contactId: contact.contactId || contact.id || '' };
}

export const contacts = follow(
  createResource(async () =>
    mapResult(await crmData.rows('GET /crm/contacts', 'contacts?'), (rows) => rows.map(readContact)),
  ),
  '/crm/contacts',
);

/** Foreign deals arrive together with the rates that restate them. */
export const deals = follow(
  createResource(async () => {
    const reply = await crmData.rows('GET /crm/opportunities', 'opportunities?');
    if (reply.ok && reply.data.some((deal) => currencyCode(deal.currencyCode) !== BASE_CURRENCY))
      await currentRates.load();
    return reply;
  }),
  '/crm/opportunities',
);

export const activities = follow(
  createResource(async () =>
    mapResult(await crmData.rows('GET /crm/activities', 'activities?'), (rows) =>
      rows.map((row) => ({ ...row, activityId: row.activityId || row.id || '' })),
    ),
  ),
  '/crm/activities',
);

export const groups = crmData.list('GET /crm/contact-groups', 'groups?');

export const dealName = (deal: Deal) => deal.name || deal.opportunityName || lang('Untitled', 'Bila jina');
export const stageOf = (deal: Deal) => deal.stage || 'new_lead';

/** What a search looks at. A number is found as stored, and as it is dialled at home. */
export function personTexts({ fullName, companyName, phoneNumber, emailAddress }: Person) {
  return [fullName, companyName, phoneNumber, emailAddress, phoneNumber?.replace(/^255/, '0')];
}

/** A line of the contacts table. */
export type PersonRow = { key: string; id: string } & (
  | { kind: 'lead'; record: ListedLead }
  | { kind: 'contact'; record: ListedContact }
);

/** Every lead, then each contact whose number has not been seen. */
function mergePeople(allLeads: ListedLead[], allContacts: ListedContact[]): PersonRow[] {
  const seen = new Set(allLeads.map((lead) => lead.phoneNumber));
  const rows = allLeads.map((record): PersonRow => ({
    kind: 'lead',
    id: record.leadId,
    key: `lead:${record.leadId}`,
    record,
  }));
  for (const record of allContacts) {
    if (record.phoneNumber && seen.has(record.phoneNumber)) continue;
    seen.add(record.phoneNumber);
    rows.push({ kind: 'contact', id: record.contactId, key: `contact:${record.contactId}`, record });
  }
  return rows;
}

export const people: Loadable<PersonRow[]> = {
  reload: () => Promise.all([leads.reload(), contacts.reload()]),
  state: computed((): ResourceState<PersonRow[]> => {
    const [ofLeads, ofContacts] = [leads.state.value, contacts.state.value];
    if (ofLeads.status !== 'loaded') return ofLeads;
    if (ofContacts.status !== 'loaded') return ofContacts;
    return { status: 'loaded', data: mergePeople(ofLeads.data, ofContacts.data) };
  }),
};

/** Which kind the contacts table shows; empty for both. */
export const kindFilter = signal('');
