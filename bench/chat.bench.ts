/*
 * Stores a channel of 10,000 messages through the server's own functions, then times opening it
 * from the chat list and typing in its composer. The processor is slowed after the unread row has
 * appeared, so loading the list is not part of either figure.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { createConversation } from '#server/chat/conversations.ts';
import { postMessage } from '#server/chat/messages.ts';
import { report, slowProcessor, timeToPaint, timeTyping } from './measure.ts';

test('a channel of 10,000 messages', async ({ page, company }) => {
  const [owner, colleague] = [company.context, company.addMember({ moduleAccess: ['teamwork'] }).context];
  createConversation(owner, { id: 'c-sales', name: 'sales', topic: '', privacy: 'public', members: [] });
  owner.db.transaction(() => {
    for (let index = 1; index <= 10_000; index += 1) {
      const text = `Order ${index}: **40 bags** for #general`;
      // The owner writes every third message and the colleague the rest, message 10,000 included,
      // since 10,000 % 3 is 1.
      postMessage(index % 3 ? colleague : owner, {
        id: `m-${index}`,
        channelId: 'c-sales',
        text,
        attachments: [],
        xrefs: [],
      });
    }
  });
  await page.goto('/teamwork/?tab=chat');
  const row = page.locator('.chat-row.is-unread .chat-row-opener');
  await row.waitFor();
  await slowProcessor(page);

  report('opening the channel', await timeToPaint(page, () => row.click()), 'ms', 500);
  // The newest message in view shows that the channel opened at its end.
  await expect(page.getByText('Order 10000:')).toBeInViewport();
  await page.locator('#vxChatComposerInput').focus();
  await timeTyping(page, 'a keystroke', 'Habari za asubuhi wote');
});
