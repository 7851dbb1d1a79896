/*
 * Serves the life of a campaign: preview, test message, creation, sending, cancelling, resending
 * of failures and export. A new campaign is either run at once or stored as a draft or scheduled
 * one, and only those two waiting states can later be sent or cancelled. Planning and sending are
 * left to the functions of campaign-sending, which need the campaign stored first because they
 * write the outcome onto its record. The recipients of a waiting campaign are planned afresh on
 * each read, while those of other campaigns come from the saved rows.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '#contract/field-shapes.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { RECURRENCES } from '#contract/solvane/bulk.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { serve } from '#server/platform/serve.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { moment } from '../input-shapes.ts';
import { requireCreditsFor, sendText } from '../sms/sms-link.ts';
import { campaigns, sendings, type StoredCampaign } from './bulk-records.ts';
import { NOBODY, planMessages, requireRecipients, runCampaign, scheduleRepeat } from './campaign-sending.ts';

const NAME_FROM_BODY = 40;

/**
 * Used for the typed phone numbers too. Lists left out become empty, so an empty audience object
 * is valid and reaches nobody.
 */
const ids = v.optional(v.array(v.string()), []);
const audience = v.object({
  allContacts: v.optional(v.boolean(), false),
  groupIds: ids,
  contactIds: ids,
  phones: ids,
  numberMode: v.optional(v.picklist(['one', 'all']), 'one'),
});
/**
 * The preview accepts an empty text, while creating and test sending need at least one character
 * that is not white space.
 */
const anyBody = v.pipe(v.string(), v.maxLength(4000));
const messageBody = v.pipe(anyBody, v.regex(/\S/, inBoth(['Write a message first.', 'Andika ujumbe kwanza.'])));

/**
 * The time is optional here because only schedule mode needs it; the handler refuses when it is
 * missing there.
 */
const newCampaign = v.object({
  body: messageBody,
  name: v.optional(shortText, ''),
  audience,
  mode: v.picklist(['send', 'schedule', 'draft']),
  scheduledFor: v.optional(moment),
  recurrence: v.optional(v.picklist(RECURRENCES), 'none'),
  recurrenceUntil: v.optional(moment),
});

/**
 * Undefined means that no sending was ever stored, which is not the same as an empty list:
 * resending tells a campaign refused whole by it.
 */
const rowsOf = (context: TenantContext, id: string) => sendings.find(context, id)?.rows;

const isWaiting = ({ status }: StoredCampaign) => status === 'draft' || status === 'scheduled';

/** Those who were texted, or who would be now. */
function recipientsOf(context: TenantContext, campaign: StoredCampaign) {
  // Planning again shows today's contacts, opt-outs and footer, so the list can differ from the
  // count stored at creation. A cancelled campaign has no rows and gives undefined.
  return isWaiting(campaign)
    ? planMessages(context, campaign.body, campaign.audience).rows
    : rowsOf(context, campaign.id);
}

/**
 * Guards sending and cancelling, so that a campaign that has already run is not run again under
 * the same id.
 */
function waitingCampaign(context: TenantContext, id: string): StoredCampaign {
  const campaign = campaigns.get(context, id);
  if (!isWaiting(campaign))
    refuse(409, 'invalid_status', ['This campaign is no longer waiting.', 'Kampeni hii haisubiri tena.']);
  return campaign;
}

export const campaignRoutes = [
  serve(
    'POST /solvane/bulk/preview',
    { body: v.object({ body: anyBody, audience }) },
    (context) => planMessages(context, context.body.body, context.body.audience).preview,
  ),

  serve('POST /solvane/bulk/test-send', { body: v.object({ phone: shortText, body: messageBody }) }, (context) => {
    const { phone, body } = context.body;
    if (!isReachablePhone(phone))
      refuse(400, 'invalid_phone', ['The phone number is not valid.', 'Namba ya simu si sahihi.']);
    // Planned like a campaign, so the footer is added and the variables are filled from the
    // contact that owns the number. A number nobody owns gets blanks, and an opted-out one is
    // refused by the next check.
    const { rows, preview } = planMessages(context, body, { ...NOBODY, phones: [phone] });
    requireRecipients(preview);
    requireCreditsFor(context, preview.creditsEstimate);
    const { status, error } = sendText(context, phone, rows[0]?.body ?? body);
    if (error) refuse(409, 'send_failed', [error, error]);
    return { simulated: status === 'simulated' };
  }),

  serve('GET /solvane/bulk/campaigns', (context) => ({ campaigns: campaigns.list(context).toReversed() })),

  serve('POST /solvane/bulk/campaigns', { body: newCampaign }, (context) => {
    const { mode, scheduledFor, recurrence, recurrenceUntil, ...message } = context.body;
    // Cut by code points, not by string index, so an emoji at the fortieth place is not split in
    // half.
    const name = message.name || Array.from(message.body.trim()).slice(0, NAME_FROM_BODY).join('');
    // Inserted before it runs because runCampaign stores the rows under this id and updates this
    // record.
    if (mode === 'send')
      return runCampaign(context, campaigns.insert(context, { ...message, name, status: 'sending' }));
    const { preview } = planMessages(context, message.body, message.audience);
    // The count is only what the audience gives now; running the campaign plans again and
    // overwrites it.
    const waiting = { ...message, name, recipientCount: preview.recipientCount };
    // A draft may have nobody to reach yet, and any time or recurrence sent with it is dropped.
    if (mode === 'draft') return campaigns.insert(context, { ...waiting, status: 'draft' });
    if (!scheduledFor)
      refuse(400, 'scheduled_for_invalid', ['Say when the campaign is to be sent.', 'Weka muda wa kutuma kampeni.']);
    requireRecipients(preview);
    return campaigns.insert(context, { ...waiting, status: 'scheduled', scheduledFor, recurrence, recurrenceUntil });
  }),

  serve('GET /solvane/bulk/campaigns/:id', (context) => {
    const campaign = campaigns.get(context, context.params.id);
    return { campaign, recipients: recipientsOf(context, campaign) };
  }),

  // A scheduled campaign comes back from the trash as a draft, so that a restore sends nothing.
  serve('DELETE /solvane/bulk/campaigns/:id', (context) => {
    const { id, status } = campaigns.get(context, context.params.id);
    if (status === 'scheduled')
      campaigns.update(context, id, { status: 'draft', scheduledFor: undefined, recurrence: 'none' });
    return campaigns.trash(context, id);
  }),

  serve('POST /solvane/bulk/campaigns/:id/send', (context) => {
    const campaign = waitingCampaign(context, context.params.id);
    // Sending a repeating campaign early keeps the series going. If the one due on the 31st is
    // sent by hand on the 20th, the next is dated after the 31st. Cancelling makes no such call,
    // which ends the series.
    scheduleRepeat(context, campaign);
    return runCampaign(context, campaign);
  }),

  serve('POST /solvane/bulk/campaigns/:id/cancel', (context) =>
    campaigns.update(context, waitingCampaign(context, context.params.id).id, { status: 'cancelled' }),
  ),

  serve('POST /solvane/bulk/campaigns/:id/resend-failed', (context) => {
    const { id, name, body, status, resentAs, audience: whole } = campaigns.get(context, context.params.id);
    if (resentAs)
      refuse(409, 'already_resent', [
        'The failed messages were already sent again.',
        'Zilizoshindwa zimeshatumwa tena.',
      ]);
    const rows = rowsOf(context, id);
    // Simulated messages reached nobody, so they count as failed here as they do in the campaign's
    // totals. Skipped numbers are left out because they opted out.
    const phones = (rows ?? []).filter((row) => ['failed', 'simulated'].includes(row.status)).map(({ phone }) => phone);
    // A campaign that was refused whole has no rows: everyone is still to be reached.
    const failed = !rows && status === 'failed' ? whole : { ...NOBODY, phones };
    // The original text is used, so the variables are filled again and opt-outs made since then
    // are respected.
    const resent = runCampaign(context, campaigns.insert(context, { name, body, audience: failed, status: 'sending' }));
    // Set only once the new run has returned. A refusal, such as for too few credits, leaves the
    // mark unset and the resend can be tried again.
    campaigns.update(context, id, { resentAs: resent.id });
    return resent;
  }),

  serve('GET /solvane/bulk/campaigns/:id/export', (context) => {
    const campaign = campaigns.get(context, context.params.id);
    // Without rows the file holds the headers alone. The cells follow the order of the headers
    // below.
    const rows = (recipientsOf(context, campaign) ?? []).map((row) => [
      row.name,
      row.phone,
      statusLabel(row.status),
      row.delivery && statusLabel(row.delivery),
      row.providerState,
      row.parts,
      row.body,
    ]);
    const headers = [
      inBoth(['Name', 'Jina']),
      inBoth(['Phone', 'Simu']),
      inBoth(['Status', 'Hali']),
      inBoth(['Delivery', 'Kufika']),
      inBoth(['Note', 'Maelezo']),
      'SMS',
      inBoth(['Message', 'Ujumbe']),
    ];
    return downloadReply(reportFile({ title: campaign.name, headers, rows }, 'csv', 'campaign'));
  }),
];
