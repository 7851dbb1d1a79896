/*
 * Fills a demo company with a day or so of chat: the default channel, a public one, a private one
 * and a direct message. Everything goes through the same functions that serve the real routes,
 * under a clock set back for each message. The order matters where a reply or a receipt needs the
 * id of an earlier message, and the members looked up by e-mail must exist before it starts.
 */
import { randomUUID } from 'node:crypto';
import { DEFAULT_CHANNEL, directMessageId } from '#contract/chat/chat-ids.ts';
import { asOf, now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { teamDemo } from '#server/team/team-demo.ts';
import { createConversation } from './conversations.ts';
import { noteReceipt, postMessage } from './messages.ts';

/**
 * In minutes, like minutesAgo: YESTERDAY + 90 is 1530 minutes, so 25 and a half hours ago.
 */
const YESTERDAY = 24 * 60;

function say(author: MemberContext, channelId: string, minutesAgo: number, text: string, threadOf?: string): string {
  const written = { id: randomUUID(), channelId, text, attachments: [], xrefs: [], threadOf };
  // The clock is set back only while the message is posted. The id comes back so that replies and
  // receipts can point to it.
  return asOf(new Date(now().getTime() - minutesAgo * MINUTE_MS), () => postMessage(author, written)).id;
}

function openChannel(creator: MemberContext, name: string, topic: string, only?: MemberContext): string {
  // Without `only` the channel is public and its draft lists no members. With it, the channel is
  // private and lists that one person; the creator is known from the context instead.
  const audience = only ? ({ privacy: 'private' } as const) : ({ privacy: 'public' } as const);
  const draft = { id: `c-${name}`, name, topic, ...audience, members: only ? [only.userId] : [] };
  return createConversation(creator, draft).conversation.id;
}

export const chatDemo = defineDemo({
  name: 'chat',
  needs: [teamDemo],
  fill({ context: neema }) {
    function colleague(name: string): MemberContext {
      const member = members.findBy(neema, { email: `${name}@demo.test` }) ?? refuseAsMissing('member');
      // Both member and userId are replaced, since a copy with only one of them changed would act
      // as two people at once. An e-mail that no member has ends the demo with a refusal.
      return { ...neema, member, userId: member.userId };
    }
    const [godfrey, zawadi, hamisi] = [colleague('godfrey'), colleague('zawadi'), colleague('hamisi')];

    const general = DEFAULT_CHANNEL.id;
    say(neema, general, YESTERDAY + 90, 'Habari za asubuhi @everyone. **Stock take is on Saturday**, from 8:00.');
    say(zawadi, general, YESTERDAY + 70, 'Please send your leave requests before payroll closes on the 25th.');
    // Kept as the root of the thread that the next two messages answer.
    const delivery = say(hamisi, general, 180, 'The cement lorry has reached Arusha: 600 bags, 4 of them torn.');
    say(godfrey, general, 170, 'Send me a photo of the delivery note and I will raise the debit note.', delivery);
    say(hamisi, general, 165, 'Sawa, on its way.', delivery);
    // The inner call posts first and gives its id. The receipt is noted outside the set-back
    // clock, so it is later than the message.
    noteReceipt(godfrey, say(neema, general, 120, 'Asante wote. Price questions go to #sales from now on.'), 'seen');

    const sales = openChannel(hamisi, 'sales', 'Quotations, prices and big orders');
    say(hamisi, sales, 95, 'A contractor in Njiro wants 200 roofing sheets, gauge 28. Can we give 5% off?');
    say(godfrey, sales, 80, 'Up to *4%* keeps our margin, if they pay before delivery.');

    const finance = openChannel(neema, 'finance', 'Month end, VAT and the bank', godfrey);
    say(godfrey, finance, YESTERDAY, 'The VAT return is ready for your review. It is due on the 20th.');
    noteReceipt(neema, say(neema, finance, YESTERDAY - 30, 'Reviewed. Go ahead and file it.'), 'seen');

    say(
      zawadi,
      directMessageId(neema.userId, zawadi.userId),
      25,
      'Two candidates for the storekeeper post come at 14:00. Will you join?',
    );
  },
});
