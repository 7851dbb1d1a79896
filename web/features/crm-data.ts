/*
 * Gives the CRM screens their requests, their activity vocabulary and one way to read records
 * whose fields may carry older names. Leads pass through the general renaming first and then get
 * their own defaults.
 */
import type { Person } from '#contract/crm/contact.ts';
import type { OlderNames } from '#contract/crm/lead.ts';
import type { ListedLead } from '#contract/crm/people-requests.ts';
import type { Activity, ActivityFields } from '#contract/crm/pipeline-requests.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const crmData = createModuleData({
  // A function, so the tenant is read when it is called and not once at import.
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/crm/opportunities': ['/crm/opportunities'],
    '/crm/activities': ['/crm/activities', '/crm/leads'],
    '/crm/contact-groups/preview-filter': [],
    '/crm/contacts/ai-organize': [],
    '/auth/google-contacts': ['/auth/google-contacts'],
  },
});

export const activityTypes = vocabulary({
  call: ['Call', 'Simu', 'success'],
  email: ['Email', 'Barua pepe', 'warning'],
  meeting: ['Meeting', 'Mkutano', 'danger'],
  note: ['Note', 'Dokezo', 'info'],
  task: ['Task', 'Kazi', 'warning'],
});

/** A record with its fields under their present names, whichever the server used. */
export function withPresentNames<Row extends Person & OlderNames>(person: Row): Row {
  // `||` lets an empty string give way to the older field too. A full name is joined from first
  // and last name only when both name fields are empty, and `filter` avoids a stray space when one
  // part is missing.
  return {
    ...person,
    fullName: person.fullName || person.displayName || [person.firstName, person.lastName].filter(Boolean).join(' '),
    phoneNumber: person.phoneNumber || person.phone,
    emailAddress: person.emailAddress || person.email,
    notes: person.notes || person.description,
  };
}

/**
 * A lead without any id gets an empty string, and one without a status counts as 'lead'.
 */
export function readLead(lead: ListedLead): ListedLead {
  return {
    ...withPresentNames(lead),
    leadId: lead.leadId || lead.id || '',
    status: lead.status || 'lead',
    nextFollowUpAt: lead.nextFollowUpAt || lead.followUpDate,
  };
}

/**
 * Falls back to 'note', which is a key of `activityTypes`.
 */
export const typeOfActivity = ({ type, activityType }: Activity) => type || activityType || 'note';
export const textOfActivity = ({ description, summary, notes }: Activity) => description || summary || notes || '';

export function logActivity({ nextFollowUpAt, ...activity }: ActivityFields) {
  // An emptied follow-up date becomes undefined, and the acting user is set last, over any value
  // in the fields.
  const body = { ...activity, nextFollowUpAt: nextFollowUpAt || undefined, createdByUserId: actingUserId() };
  return crmData.call('POST /crm/activities', { body });
}
