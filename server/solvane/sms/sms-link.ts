/*
 * Decides which sender a company's event SMS go through, what they cost in credits, and sends them
 * one at a time. The choice rests on two stored values, the company's own senders and the gateway
 * setting, and smsLinkOf is the one place that combines them. Pricing and sending both ask it each
 * time, so a changed setting counts from the next text on. The settings routes write both values
 * together to keep them in step.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { requiredText, shortText } from '#contract/field-shapes.ts';
import { smsCredentials } from '#contract/notifications/senders.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import type { SmsLink } from '#contract/solvane/sms-requests.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import { maskedUsername, ownSenders } from '#server/notifications/own-senders.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { requireCredits, smsAccount } from '#server/sms-credits/sms-account.ts';
import { requireAccountOwner } from '../records.ts';

/**
 * This is the platform's gateway, not the company's own account. It is the one provider whose
 * texts take credits.
 */
const OWN_GATEWAY = 'vexlasms';

/** Never reached, so that a failure and its resend can be tried. */
export const SANDBOX_FAILING_NUMBER = '255699999999';

/**
 * Linked by default, so a company that never opened the settings sends through the platform's
 * gateway.
 */
const gateway = defineCompanyValue<{ linked: boolean; senderName: string; updatedAt?: string }>(
  'solvane-sms-gateway',
  { linked: true, senderName: 'VEXLA' },
  { module: 'solvane', inBackups: false },
);

/** The company's own account goes before the platform's gateway, as it does for every other SMS. */
export function smsLinkOf(context: TenantContext): SmsLink | null {
  const { linked, senderName, updatedAt } = gateway.read(context);
  // An own sender wins whatever 'linked' says. Its updatedAt still comes from the gateway value,
  // because that is where saving writes the time.
  const own = ownSenders.read(context).sms?.sender;
  if (own) return { ...own, enabled: true, updatedAt };
  return linked ? { provider: OWN_GATEWAY, senderName, enabled: true, updatedAt } : null;
}

/** What a sending takes from the balance: nothing of it through the company's own account. */
export function creditsFor(context: TenantContext, parts: number): number {
  // With no link at all the provider is undefined, which also costs 0, so a simulated job is not
  // held up by an empty balance.
  return smsAccount.read(context).isWaived || smsLinkOf(context)?.provider !== OWN_GATEWAY ? 0 : parts;
}

/** Asked before the first text. */
export const requireCreditsFor = (context: TenantContext, parts: number) =>
  requireCredits(context, creditsFor(context, parts));

/**
 * A body of 3 parts against a balance of 2 gives false through the gateway, but true through the
 * company's own account, where the cost is 0.
 */
export const hasCreditsFor = (context: TenantContext, body: string) =>
  creditsFor(context, smsMeter(body).parts) <= smsAccount.read(context).balance;

export interface TextOutcome {
  /**
   * 'simulated' means that no sender was linked and nothing was handed over. Parts are above 0
   * only for a text that was sent.
   */
  status: 'sent' | 'simulated' | 'failed';
  parts: number;
  error?: string;
  /** Not sent for want of credits: what goes out by itself then waits for them. */
  isUnpaid?: boolean;
}

/** Every SMS of the events pages. One that cannot go out changes nothing and stops nothing else. */
export function sendText(context: TenantContext, to: string, body: string, messageGroup?: string): TextOutcome {
  const link = smsLinkOf(context);
  // The number is checked before the link, so a bad one fails even where sending is only
  // simulated. The sandbox number comes after it and is simulated like any other when nothing is
  // linked.
  if (!isReachablePhone(to))
    return {
      status: 'failed',
      parts: 0,
      error: inBoth(['The phone number is not valid.', 'Namba ya simu si sahihi.']),
    };
  if (!link) return { status: 'simulated', parts: 0 };
  // Normalised first, so that another spelling of the same number is caught as well.
  if (normalizePhone(to) === SANDBOX_FAILING_NUMBER) {
    return {
      status: 'failed',
      parts: 0,
      error: inBoth(['Sandbox: this number always fails.', 'Majaribio: namba hii hushindwa kila mara.']),
    };
  }
  // Set from inside the callback, since attempt returns only the refusal. A send that reports no
  // segment count is taken as one part.
  let parts = 0;
  const refusal = attempt(context, () => {
    parts = sendSms(context, { to, body, messageGroup, senderId: link.senderName }).segmentCount ?? 1;
  });
  if (!refusal) return { status: 'sent', parts };
  const isUnpaid = refusal.error === 'out_of_sms_credits';
  return { status: 'failed', parts: 0, error: inBoth(refusal.words), isUnpaid };
}

/**
 * The password may be blank here; whether that is acceptable depends on what is stored, which
 * saveAccount looks up.
 */
const linkInput = v.object({
  provider: v.pipe(v.string(), v.picklist([OWN_GATEWAY, ...smsCredentials.entries.provider.options])),
  senderName: v.pipe(
    requiredText(inBoth(['The sender name is required.', 'Jina la mtumaji linahitajika.'])),
    v.maxLength(16),
  ),
  username: shortText,
  password: v.string(),
});

/** Blank credentials keep those that are stored for the same provider. */
function saveAccount(context: TenantContext, input: v.InferOutput<typeof linkInput>): void {
  const { provider, senderName, username, password } = input;
  const stored = ownSenders.read(context).sms;
  if (provider === OWN_GATEWAY) {
    // The own sender has to go, or smsLinkOf would keep preferring it to the gateway just chosen.
    ownSenders.merge(context, { sms: undefined, international: undefined });
  } else if (username && password) {
    // User name and password are sealed together; beside them only a masked user name stays
    // readable, for display.
    const sender = { provider, senderName, maskedUsername: maskedUsername(username) };
    ownSenders.merge(context, {
      sms: { sender, sealed: context.secrets.seal(JSON.stringify({ username, password })) },
    });
  } else if (!username && !password && stored?.sender.provider === provider) {
    // Only the sender name changes and the sealed credentials stay. Giving just one of the two, or
    // switching provider with both blank, ends in the refusal below.
    ownSenders.merge(context, { sms: { ...stored, sender: { ...stored.sender, senderName } } });
  } else
    refuse(400, 'credentials_required', [
      'This provider needs a user name and a password.',
      'Mtoa huduma huyu anahitaji jina la mtumiaji na nenosiri.',
    ]);
}

export const smsLinkRoutes = [
  serve('GET /solvane/settings/sms', (context) => ({ sms: smsLinkOf(context) })),
  serve('GET /solvane/settings/sms-balance', (context) => smsAccount.read(context)),

  serve('PUT /solvane/settings/sms', { body: linkInput }, (context) => {
    requireAccountOwner(context);
    // Runs before the gateway is touched, so refused credentials leave the link as it was.
    saveAccount(context, context.body);
    // Setting linked to true undoes an earlier removal. The sender name is stored here too,
    // because the platform's gateway takes it from this value.
    gateway.merge(context, { linked: true, senderName: context.body.senderName, updatedAt: now().toISOString() });
    recordAudit(context, { entityType: 'sender', entityId: 'sms', action: 'updated', summary: 'SMS' });
    return { tenantId: context.tenantId, ...smsLinkOf(context) };
  }),

  serve('DELETE /solvane/settings/sms', (context) => {
    requireAccountOwner(context);
    // Both writes are needed: clearing the own sender alone would fall back to the gateway, and
    // unlinking alone would leave the own sender in use. Afterwards texts to valid numbers are
    // simulated.
    ownSenders.merge(context, { sms: undefined, international: undefined });
    gateway.merge(context, { linked: false });
    recordAudit(context, { entityType: 'sender', entityId: 'sms', action: 'deleted', summary: 'SMS' });
    return { ok: true };
  }),
];
