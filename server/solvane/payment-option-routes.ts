/*
 * Keeps the accounts through which guests can pay for an event, each with a method, an account
 * name and an account number. Options are looked up within the opened event, and changes are noted
 * in the activity trail under the account number.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { serve } from '#server/platform/serve.ts';
import { openEvent, paymentOptions } from './records.ts';
import { changesOf, noteActivity } from './trail.ts';

/**
 * Serves both POST and PUT, so an edit has to send the three fields again, even those that stay
 * the same.
 */
const body = v.object({
  method: requiredName(),
  accountName: requiredName(inBoth(['Enter the account name.', 'Weka jina la akaunti.'])),
  accountNumber: requiredName(inBoth(['Enter the account number.', 'Weka namba ya akaunti.'])),
});

export const paymentOptionRoutes = [
  serve('GET /solvane/events/:eventId/payment-options', (context) => ({
    paymentOptions: paymentOptions.of(context, openEvent(context)),
  })),

  serve('POST /solvane/events/:eventId/payment-options', { body }, (context) => {
    const event = openEvent(context);
    noteActivity(context, event, 'payment_option.create', { label: context.body.accountNumber });
    return { paymentOption: paymentOptions.insert(context, { ...context.body, eventId: event.id }) };
  }),

  serve('PUT /solvane/events/:eventId/payment-options/:optionId', { body }, (context) => {
    const event = openEvent(context);
    const before = paymentOptions.within(context, event, context.params.optionId);
    // Worked out before the update, while the old values are at hand. The entry is labelled with
    // the old account number, so a changed number appears among the changes and the label still
    // names the option as it was known.
    const changes = changesOf(before, context.body);
    noteActivity(context, event, 'payment_option.update', { label: before.accountNumber, changes });
    return { paymentOption: paymentOptions.update(context, before.id, context.body) };
  }),

  serve('DELETE /solvane/events/:eventId/payment-options/:optionId', (context) => {
    const event = openEvent(context);
    const { id, accountNumber } = paymentOptions.within(context, event, context.params.optionId);
    paymentOptions.remove(context, id);
    noteActivity(context, event, 'payment_option.delete', { label: accountNumber });
    return { ok: true };
  }),
];
