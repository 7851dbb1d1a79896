/*
 * Finds the lead behind a message, logs the message on it and moves leads between stages. noteSend
 * ties these together: it looks the lead up by id, email or phone, writes an activity and, when
 * asked, advances the stage. The summaries it writes by default are the ones by which isSendLog
 * later tells such entries from work done by hand, so the two must change together.
 */
import type { LeadStatus } from '#contract/crm/lead.ts';
import type { ListedLead } from '#contract/crm/people-requests.ts';
import type { Activity } from '#contract/crm/pipeline-requests.ts';
import { normalizePhone, noticePhone } from '#contract/phone-number.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { crmData, logActivity, readLead, typeOfActivity } from '../crm-data.ts';

/**
 * One step forward per status. A won lead, like any status not listed, has no next one, and
 * nextStatus then gives undefined.
 */
const NEXT = new Map<string, LeadStatus>([
  ['lead', 'qualified'],
  ['qualified', 'proposal'],
  ['proposal', 'negotiation'],
  ['negotiation', 'won'],
]);

export const nextStatus = (status: string) => NEXT.get(status);

/** A landline too is the same number with and without its country code. */
const subscriber = (phone: string | undefined) => noticePhone(phone) || normalizePhone(phone);

export function samePhone(first: string | undefined, second: string | undefined): boolean {
  // The first test keeps two missing numbers from counting as the same phone.
  return subscriber(first) !== '' && subscriber(first) === subscriber(second);
}

export function changeStage(leadId: string, status: LeadStatus) {
  return crmData.call('POST /crm/leads/:leadId/stage', {
    params: { leadId },
    body: { status, updatedByUserId: actingUserId() },
  });
}

interface LeadClues {
  leadId?: string | undefined;
  email?: string | undefined;
  phone?: string | undefined;
}

/**
 * Three outcomes are kept apart: a failed request, a success with a lead, and a success with
 * undefined when nobody matches.
 */
export async function findLead({ leadId, email, phone }: LeadClues): Promise<Result<ListedLead | undefined>> {
  // An id settles the search, and the email and phone are then ignored.
  if (leadId) {
    const found = await crmData.call('GET /crm/leads/:leadId', { params: { leadId }, bare: true });
    return mapResult(found, (lead) => (lead.leadId ? readLead(lead) : undefined));
  }
  const q = email || phone;
  // With nothing to search by, no request is made.
  if (!q) return succeed(undefined);
  // The search may return more than the wanted lead, so each row is checked for an equal email,
  // ignoring case, or the same phone.
  const isTheOne = (lead: ListedLead) =>
    (email && lead.emailAddress?.toLowerCase() === email.toLowerCase()) || samePhone(lead.phoneNumber, phone);
  return mapResult(await crmData.rows('GET /crm/leads', 'leads?', { query: { q } }), (leads) =>
    leads.map(readLead).find(isTheOne),
  );
}

interface SentMessage extends LeadClues {
  channel: 'email' | 'sms';
  subject?: string;
  summary?: string;
  note?: string;
  /** Moves the lead one stage on. */
  autopromote?: boolean;
}

/** Logs a message on the lead that it went to. Resolves with that lead as it now stands. */
export async function noteSend({
  channel,
  subject = '',
  summary,
  note = '',
  autopromote,
  ...clues
}: SentMessage): Promise<ListedLead | null> {
  const found = await findLead(clues);
  // A failed lookup and an unknown recipient both end in null, and nothing is logged.
  if (!found.ok || !found.data) return null;
  const lead = found.data;
  const usual =
    channel === 'email'
      ? { activityType: 'email', summary: `Email: ${subject}` }
      : { activityType: 'note', summary: 'SMS sent' };
  await logActivity({ leadId: lead.leadId, activityType: usual.activityType, summary: summary || usual.summary, note });
  const next = autopromote && nextStatus(lead.status);
  // The new status is returned only if the server accepted it. A qualified lead comes back as
  // proposal on success and still as qualified on failure.
  return next && (await changeStage(lead.leadId, next)).ok ? { ...lead, status: next } : lead;
}

/** Whether a page has logged this by itself after it sent something, and nobody as work to do. */
export function isSendLog(activity: Activity): boolean {
  // An email entry is recognised by the start of its summary, because the subject follows, but a
  // note must match a whole phrase.
  const type = typeOfActivity(activity);
  const { summary = '' } = activity;
  return (
    type === 'campaign' ||
    (type === 'email' && summary.startsWith('Email: ')) ||
    (type === 'note' && ['SMS sent', 'Follow-up from SMS history'].includes(summary))
  );
}
