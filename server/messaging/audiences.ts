/*
 * Gathers the people a campaign can be sent to, as groups built afresh from contacts, leads,
 * customers and those who wrote in by WhatsApp. Each source is mapped to the same shape of person
 * and given a group key with a prefix or name of its own. Campaigns pick groups by key to get
 * their people. When a message goes out over several days, those still waiting are matched again
 * with the current records, which is why people carry the id of their record.
 */
import { inBoth } from '#contract/both-languages.ts';
import type { Person } from '#contract/crm/contact.ts';
import { LEAD_STATUSES, type LeadStatus } from '#contract/crm/lead.ts';
import { type AudienceGroup, type AudiencePerson, peopleOf, phoneOf } from '#contract/messaging/audience.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { contactGroups, contacts } from '#server/crm/contacts.ts';
import { leads } from '#server/crm/lead-routes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { connectedLines, lineLabel } from '#server/social-media/connections.ts';
import { peopleWhoWrote } from '#server/social-media/whatsapp-messages.ts';

/**
 * A number that normalizes to nothing becomes undefined, so that a person without a phone is not
 * given an empty one.
 */
export function asAudiencePerson({ fullName, companyName, emailAddress, phoneNumber }: Person): AudiencePerson {
  return { name: fullName, company: companyName, email: emailAddress, phone: normalizePhone(phoneNumber) || undefined };
}

function crmGroups(context: TenantContext): AudienceGroup[] {
  // Inactive contacts are dropped here, before grouping, which keeps them out of the named groups
  // as well as out of all contacts.
  const active = contacts.list(context, { status: { not: 'inactive' } });
  const group = (key: string, label: string, members: typeof active) => ({
    key,
    label,
    source: 'crm',
    contacts: members.map((contact) => ({ id: contact.contactId, ...asAudiencePerson(contact) })),
  });
  const named = contactGroups.list(context).map(({ groupId, groupName }) =>
    group(
      `crm-group:${groupId}`,
      groupName,
      active.filter(({ groupIds }) => groupIds.includes(groupId)),
    ),
  );
  // Holds every active contact, grouped or not. The check of those still waiting falls back on
  // this key when a group has been deleted.
  return [...named, group('crm-contacts', inBoth(['All contacts', 'Anwani zote']), active)];
}

/**
 * Swahili words that complete the label after "Watarajiwa:". The Record type makes a new lead
 * status fail to compile until it has one.
 */
const STAGES: Record<LeadStatus, string> = {
  lead: 'wapya',
  qualified: 'waliothibitishwa',
  proposal: 'waliopewa ofa',
  negotiation: 'wa majadiliano',
  won: 'waliokubali',
  lost: 'waliokataa',
};

function leadGroups(context: TenantContext): AudienceGroup[] {
  // A stage without leads has no entry in the map, hence the empty list below; such groups are
  // dropped later.
  const byStage = Map.groupBy(leads.list(context), (lead) => lead.status);
  return LEAD_STATUSES.map((stage) => ({
    key: `leads:${stage}`,
    label: inBoth([`Leads: ${stage === 'lead' ? 'new' : stage}`, `Watarajiwa: ${STAGES[stage]}`]),
    source: 'leads',
    contacts: (byStage.get(stage) ?? []).map((lead) => ({ recordId: lead.leadId, ...asAudiencePerson(lead) })),
  }));
}

/**
 * A customer has one display name, which serves as both the person's and the company's name.
 */
function customerGroup(context: TenantContext): AudienceGroup {
  const people = customers.list(context).map(({ customerId, displayName, email, phone }) => ({
    recordId: customerId,
    ...asAudiencePerson({
      fullName: displayName,
      companyName: displayName,
      emailAddress: email,
      phoneNumber: phone,
    }),
  }));
  return { key: 'customers', label: inBoth(['All customers', 'Wateja wote']), source: 'accounting', contacts: people };
}

function whatsAppGroups(context: TenantContext): AudienceGroup[] {
  return connectedLines(context).map(({ phoneNumberId }) => ({
    key: `whatsapp-leads:${phoneNumberId}`,
    label: inBoth([`Wrote to ${lineLabel(phoneNumberId)}`, `Walioandikia ${lineLabel(phoneNumberId)}`]),
    source: 'whatsapp',
    contacts: peopleWhoWrote(context, phoneNumberId),
  }));
}

/** Every group that holds somebody. */
export function audienceGroups(context: TenantContext): AudienceGroup[] {
  const groups = [...crmGroups(context), ...leadGroups(context), customerGroup(context), ...whatsAppGroups(context)];
  // A key whose group is empty is therefore not among the groups either.
  return groups.filter((group) => group.contacts.length > 0);
}

export function audienceOf(context: TenantContext, groupKeys: readonly string[]): AudiencePerson[] {
  return peopleOf(audienceGroups(context), groupKeys);
}

/**
 * Of people who wait for a message to these groups, those who are still to get it, as they are recorded now. A lead may
 * have moved on to another stage, and a deleted group leaves its contacts.
 */
export function stillInAudience(
  context: TenantContext,
  groupKeys: readonly string[],
  waiting: readonly AudiencePerson[],
): AudiencePerson[] {
  const groups = audienceGroups(context);
  const isDeleted = (key: string) => {
    const [kind, groupId = ''] = key.split(':');
    // Only keys such as crm-group:42 can be of a deleted group; other kinds keep their key as it
    // is.
    return kind === 'crm-group' && !contactGroups.find(context, groupId);
  };
  // Widening the keys adds no recipients, since the result is drawn from those already waiting. It
  // just lets a person be found who is now in another place.
  const keys = groupKeys.map((key) => (isDeleted(key) ? 'crm-contacts' : key));
  // One lead stage brings in all of them, so a lead that moved from lead to qualified while
  // waiting is still found.
  if (keys.some((key) => key.startsWith('leads:'))) keys.push(...LEAD_STATUSES.map((stage) => `leads:${stage}`));
  // In a Map the last entry for a key wins, so reversing lets the first person listed win where
  // two share a phone number.
  const present = peopleOf(groups, keys).toReversed();
  const byRecord = new Map(present.map((person) => [person.id ?? person.recordId, person]));
  const byPhone = new Map(present.map((person) => [phoneOf(person), person]));
  return waiting.flatMap((person) => {
    const recordId = person.id ?? person.recordId;
    // The record id goes first, so a corrected phone number is picked up; the phone is tried when
    // the id finds nobody.
    const current = (recordId && byRecord.get(recordId)) || byPhone.get(phoneOf(person));
    // Who has only written in has no record that could be removed.
    return current ?? (recordId ? [] : person);
  });
}
