import { expect, test } from '#e2e/harness/test.ts';
import { reportTimes, slowProcessor, timeSteps, timeTyping } from './measure.ts';

const NETWORKS = ['facebook', 'instagram', 'x'];

function inboxAt(round: number) {
  return Array.from({ length: 5000 }, (_, index) => ({
    messageId: `comment-${index}`,
    connectionId: 'page',
    provider: NETWORKS[index % NETWORKS.length],
    type: index % 2 ? 'dm' : 'comment',
    fromName: `Mteja ${index}`,
    fromId: String(index),
    body: `Bei ya saruji ni ngapi? (${round})`,
    timestamp: new Date(Date.UTC(2026, 0, 1) + index * 60_000).toISOString(),
    isRead: index % 3 > 0,
  }));
}

test('5,000 conversations, on a slow processor', async ({ page, company: _company }) => {
  test.setTimeout(120_000);
  let round = 0;
  await page.route('**/api/social-media/inbox?*', (route) =>
    route.fulfill({ json: { messages: inboxAt((round += 1)) } }),
  );
  await page.goto('/social-media/?tab=inbox');
  await expect(page.getByText('Mteja 4999')).toBeVisible();
  await slowProcessor(page);

  await timeSteps(page, 'Filter', ['Unread', 'Messages', 'Comments', 'Unread'], (name) =>
    page.locator('.inbox-filters').getByText(name).click(),
  );
  await page.locator('#sm-inbox-search').focus();
  await timeTyping(page, 'Keystroke in the search', 'mteja');

  // From the moment the poll's reply is parsed until its change is painted.
  const nextPoll = () =>
    new Promise<number>((resolve) => {
      const parse = Object.getOwnPropertyDescriptor(Response.prototype, 'json')?.value;
      let arrivedAt = 0;
      Response.prototype.json = async function json(this: Response) {
        const reply = await parse.call(this);
        if (/inbox|whatsapp/.test(this.url)) arrivedAt = performance.now();
        return reply;
      };
      const observer = new MutationObserver(() => {
        observer.disconnect();
        Response.prototype.json = parse;
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - arrivedAt)));
      });
      observer.observe(document.querySelector('.inbox-rows') ?? document, { subtree: true, characterData: true });
    });
  reportTimes(
    'Changed poll',
    [await page.evaluate(nextPoll), await page.evaluate(nextPoll), await page.evaluate(nextPoll)],
    100,
  );
});
