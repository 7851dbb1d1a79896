/*
 * Checks email addresses, sends one letter to a list of people, and keeps timed letter sequences
 * for leads. Both ways of sending pass each address through judgeAddress, fill the shortcodes for
 * one person at a time and hand sendEmail a letter with a single recipient. A sequence is stored
 * first and sends when its run route is called: sendDueSteps works out from each lead's dates
 * which steps are due, and onceFor keeps a later run from repeating a letter.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { LEAD_STATUSES } from '#contract/crm/lead.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import {
  optionalText,
  requiredLongText,
  requiredName,
  requiredText,
  trimmedText,
  wholeNumber,
} from '#contract/field-shapes.ts';
import { fillShortcodes } from '#contract/messaging/audience.ts';
import type { AddressVerdict } from '#contract/messaging/email-requests.ts';
import { leads } from '#server/crm/lead-routes.ts';
import { letterText, sendEmail } from '#server/email/send-email.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { onceFor } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import { asAudiencePerson } from './audiences.ts';

const subject = requiredText(inBoth(['The subject is required.', 'Mada inahitajika.']));

/**
 * Callers may name the content either contentBase64 or data; the second shape is renamed here, so
 * the code that sends sees only contentBase64.
 */
const attachment = v.union([
  v.object({ filename: v.string(), contentBase64: v.string() }),
  v.pipe(
    v.object({ filename: v.string(), data: v.string() }),
    v.transform(({ filename, data }) => ({ filename, contentBase64: data })),
  ),
]);

const mailInput = v.object({
  recipients: v.pipe(
    v.array(v.object({ email: trimmedText, name: optionalText })),
    v.nonEmpty(inBoth(['Add at least one recipient.', 'Weka angalau mpokeaji mmoja.'])),
  ),
  subject,
  bodyHtml: requiredText(inBoth(['The message is empty.', 'Ujumbe hauna kitu.'])),
  attachments: v.optional(v.array(attachment), []),
});

/**
 * A step that arrives without an id is given a new one. The id is part of the once-only key in
 * sendDueSteps, so an edit has to send back the ids of the steps it keeps, or those steps count as
 * new and go out again.
 */
const step = v.object({
  stepId: v.optional(v.string(), () => newId('step')),
  delayDays: wholeNumber(0, 3650),
  subject,
  body: requiredLongText,
});

const sequenceInput = v.object({
  name: requiredName(inBoth(['A sequence needs a name.', 'Mfululizo unahitaji jina.'])),
  audienceStage: v.pipe(v.string(), v.picklist(LEAD_STATUSES)),
  steps: v.array(step),
});

const sequences = defineCollection<v.InferOutput<typeof sequenceInput> & { automationId: string }, 'automationId'>({
  name: 'email-automations',
  module: 'messaging',
  noun: 'automation',
  idField: 'automationId',
});

/** No name server is asked here: only the domain that is reserved for never existing is refused. */
function judgeAddress(email: string): AddressVerdict {
  if (!isEmailAddress(email)) return { email, ok: false, reason: inBoth(['Not an email address', 'Si barua pepe']) };
  if (/\.invalid$/i.test(email))
    return { email, ok: false, reason: inBoth(['The domain has no mail server', 'Kikoa hakina seva ya barua']) };
  return { email, ok: true };
}

function sendToEach(context: MemberContext, mail: v.InferOutput<typeof mailInput>) {
  // Addresses that differ only in letter case become one entry, and the last person given for an
  // address wins, so that person's name fills the shortcodes.
  const distinct = new Map(mail.recipients.map((person) => [person.email.toLowerCase(), person]));
  const reachable = [...distinct.values()].filter(({ email }) => judgeAddress(email).ok);
  // The text is made from the HTML once, with the shortcodes still in it; they are filled per
  // person inside the loop.
  const text = letterText(mail.bodyHtml);
  for (const person of reachable) {
    // Each person gets a letter of their own, which keeps the other addresses out of it and lets
    // the subject carry the person's details.
    const letter = {
      toEmails: [person.email],
      subject: fillShortcodes(mail.subject, person),
      attachments: mail.attachments,
    };
    sendEmail(context, letter, fillShortcodes(text, person));
  }
  return { sent: reachable.length, skipped: distinct.size - reachable.length };
}

/** A lead joins once it is at the stage and the sequence exists; a step is due its `delayDays` later, and reaches an address once. */
function sendDueSteps(context: MemberContext, automationId: string): number {
  const sequence = sequences.get(context, automationId);
  let sent = 0;
  for (const lead of leads.list(context, { status: sequence.audienceStage })) {
    const person = asAudiencePerson(lead);
    const { email = '' } = person;
    if (!judgeAddress(email).ok) continue;
    const { stageSince = lead.createdAt } = lead;
    // The later of the two moments counts, so a lead who was at the stage long before the sequence
    // existed starts at day 0 on the day it was created, and does not get every step at once.
    const joinedAt = stageSince > sequence.createdAt ? stageSince : sequence.createdAt;
    const daysIn = daysBetween(calendarDay(joinedAt), today());
    // Picks every step whose delay has passed, not just today's, so a run after a gap catches up.
    // With delays of 0, 3 and 7 days and a lead 3 days in, the first two are picked.
    for (const due of sequence.steps.filter(({ delayDays }) => delayDays <= daysIn)) {
      // The key joins sequence, step and lowercased address, not the lead, so two leads who share
      // an address get the step once between them.
      onceFor(context, `sequence:${automationId}:${due.stepId}:${email.toLowerCase()}`, () => {
        sendEmail(
          context,
          { toEmails: [email], subject: fillShortcodes(due.subject, person) },
          fillShortcodes(due.body, person),
        );
        // Counted inside the callback, so a step that was already sent adds nothing to the result.
        sent += 1;
      });
    }
  }
  return sent;
}

export const marketingMailArea = defineArea({
  modules: ['messaging', 'crm'],
  routes: [
    serve(
      'POST /email/validate-addresses',
      { body: v.object({ emails: v.pipe(v.array(v.string()), v.maxLength(500)) }) },
      ({ body }) => ({
        results: body.emails.map(judgeAddress),
      }),
    ),

    serve('POST /email/send-marketing', { body: mailInput }, (context) => sendToEach(context, context.body)),

    serve('GET /email/automations', (context) => ({ automations: sequences.list(context) })),

    serve('POST /email/automations', { body: sequenceInput }, (context) => sequences.insert(context, context.body)),

    serve('PUT /email/automations/:automationId', { body: sequenceInput }, (context) =>
      sequences.update(context, context.params.automationId, context.body),
    ),

    serve('DELETE /email/automations/:automationId', (context) => {
      sequences.remove(context, context.params.automationId);
      return { ok: true };
    }),

    serve('POST /email/automations/:automationId/run', (context) => ({
      sent: sendDueSteps(context, context.params.automationId),
    })),
  ],
});
