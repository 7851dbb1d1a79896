/*
 * Answers how the messages of one send fared, with one entry for each channel. Outcomes are
 * indexed by message key, and the route gathers those whose key begins with the given prefix.
 */
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import type { Channel } from '#contract/documents/sending.ts';
import type { TrackedMessage } from '#contract/notifications/tracking-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface Outcome extends TrackedMessage {
  id: string;
  messageKey: string;
  channel: Channel;
}

/** How each message fared, for a page that follows a send. */
export const trackedMessages = defineCollection<Outcome, 'id'>({
  name: 'tracked-messages',
  module: 'messaging',
  noun: 'tracked message',
  idField: 'id',
  indexes: ['messageKey'],
});

export const trackingArea = defineArea({
  modules: MODULE_KEYS,
  routes: [
    serve('GET /notifications/track', (context) => {
      // `||` turns away an empty prefix too, which would otherwise match nearly every key.
      const prefix =
        context.query.prefix ||
        refuse(400, 'prefix_required', ['Give the start of a message key.', 'Weka mwanzo wa ufunguo wa ujumbe.']);
      // The range means "starts with": `doc-7` finds `doc-7:sms`, but `doc-70:sms` as well.
      const outcomes = trackedMessages.list(context, { messageKey: { from: prefix, to: `${prefix}\uFFFF` } });
      // When a channel occurs twice, the later outcome in the list replaces the earlier.
      return {
        channels: Object.fromEntries(
          outcomes.map(({ channel, status, failureMessage }) => [channel, { status, failureMessage }]),
        ),
      };
    }),
  ],
});
