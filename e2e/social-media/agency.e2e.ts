/*
 * Follows an agency's work for its clients: billing a package, posting under a chosen client, and
 * keeping clients apart who share texts, pictures or a customer. The browser does what a user
 * would, while the server's stores supply the fixtures and confirm what was really recorded.
 * Intercepted requests create the awkward moments, such as a client changed in the middle of a
 * post, a list that fails or a reply that never comes. Between them the tests guard one rule: what
 * is shown, sent or deleted belongs to the client it is meant for.
 */
import { agree, popupOf, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { connections } from '#server/social-media/connections.ts';
import { posts } from '#server/social-media/posts.ts';
import { grantAccounts } from '#server/social-media/sandbox-networks.ts';
import { receiveMessage } from '#server/social-media/whatsapp-messages.ts';

test('a client is given a package, billed, and pays', async ({ page, company }) => {
  const credentials = { appName: 'a', clientId: 'b', clientSecret: 'c' };
  const gateway = { provider: 'azampay', mode: 'sandbox', credentials };
  await company.api.post('/api/payments/gateways/credentials', gateway);
  // The gateway is stored first and then verified with the same body, before a bill asks for a
  // checkout.
  await company.api.post('/api/payments/gateways/credentials/verify', gateway);
  await page.goto('/social-media/?tab=agency');
  await screenAction(page, 'Add package');
  await page.getByLabel('Package name').fill('Growth');
  await page.getByLabel('Price (TZS)').fill('300000');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Growth')).toContainText('TSh 300,000 · monthly');
  await screenAction(page, 'Add client');
  await page.getByLabel('Client name').fill('Kilimo Ltd');
  await choose(topDialog(page).getByRole('combobox', { name: 'Package' }), 'Growth');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page).last()).toContainText('Kilimo Ltd added · linked to CRM');

  const client = rowOf(page, 'Kilimo Ltd');
  // The confirmation is answered inside the callback, because the checkout window opens only after
  // it and the helper has to be listening by then.
  const checkout = await popupOf(page, async () => {
    await rowAction(client, 'Bill now');
    await expect(page.getByRole('alertdialog')).toContainText('Kilimo Ltd: TSh 300,000?');
    await agree(page);
  });
  await expect(toastOf(page).last()).toContainText('Invoice raised — opening checkout');
  await expect(client).toContainText('Pending');
  await press(checkout, 'Pay');
  await expect(checkout.getByText('Paid')).toBeVisible();
  // Payment happened in another window. The focus event stands for the user's return, after which
  // the row has to turn from Pending to Paid.
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  await expect(client).toContainText('Paid');
  // An array match also compares the length, so billing has raised exactly one invoice.
  expect(documents.list(company.context)).toMatchObject([
    { documentType: 'invoice', status: 'paid', totalAmount: 300_000 },
  ]);
});

test('after a change of client the composer posts to that client’s page', async ({ page, company }) => {
  // The first granted page stays without a client; the second is given to Kilimo Ltd below. Both
  // are Facebook pages, so a mix-up would post to the wrong one unnoticed.
  const [, offers] = grantAccounts(company.context, 'facebook');
  const { clientId } = await company.api.post<{ clientId: string }>('/api/social-media/clients', {
    name: 'Kilimo Ltd',
  });
  await company.api.post('/api/social-media/connections/assign-client', {
    connectionId: offers?.connectionId,
    clientId,
  });
  await page.goto('/social-media/?tab=compose');
  await page.getByLabel('Caption').fill('Mbegu mpya');
  await press(page, 'Facebook');
  // This works only while no client is chosen, since it opens the menu by its 'All Clients' label.
  const chooseClient = async () => {
    await press(page, 'All Clients');
    await page.getByRole('menu').getByText('Kilimo Ltd').click();
  };
  const noneChosen = () => expect(toastOf(page).last()).toContainText('Select at least one connected platform first');
  // The client is changed while the post is on its way, and only then does the post fail. The
  // failure must not tick the earlier page again, so the next Publish has to find nothing chosen.
  await page.route(
    '**/social-media/posts',
    (route) => chooseClient().then(() => route.fulfill({ status: 400, json: {} })),
    { times: 1 },
  );
  await press(page, 'Publish');
  await expect(toastOf(page).last()).toContainText('Not published — Facebook');
  await press(page, 'Publish');
  await noneChosen();
  // Under Kilimo Ltd this button now stands for the client's own page.
  await press(page, 'Facebook');
  // The first page of all clients is another's.
  await press(page, 'View all clients');
  await press(page, 'Publish');
  await noneChosen();
  await chooseClient();
  // A page starts with all clients, but for a post that was begun for one.
  await page.reload();
  await expect(page.getByLabel('Caption')).toHaveValue('Mbegu mpya');
  await expect(page.locator('#smScopeBanner')).toContainText('Kilimo Ltd');
  await press(page, 'Publish');
  await noneChosen();
  await press(page, 'Facebook');
  await press(page, 'Publish');
  await expect(toastOf(page).last()).toContainText('Processed 1 post');
  // The refused attempt was answered in the browser and never reached the server, so the one post
  // here is the last, on the client's page.
  expect(posts.list(company.context)).toMatchObject([{ connectionId: offers?.connectionId }]);

  // Neither a failed client list nor a failed inbox may hide the scope or the figures.
  await page.route(/social-media\/(clients|inbox)\?/, (route) => route.fulfill({ status: 503, json: {} }));
  // The event makes the page load its data anew, this time with both lists answering 503.
  await page.evaluate(() => dispatchEvent(new Event('vexla:data-changed')));
  await page.getByRole('navigation').getByText('Analytics').click();
  await expect(page.getByText('Could not load', { exact: true })).toBeVisible();
  await expect(page.getByText('Average — room to grow')).toBeVisible();
  await expect(page.locator('#smScopeBanner')).toContainText('Kilimo Ltd');
  // The wait is set up before the press, and the address it catches must carry the client's id.
  const report = page.waitForRequest('**/analytics/summary?*');
  await press(page, 'Export report');
  expect((await report).url()).toContain(`clientId=${clientId}`);

  // The device now holds the client's figures, which must not stand in for everybody's.
  await page.getByRole('navigation').getByText('Overview').click();
  await expect(page.getByText('2,000', { exact: true })).toBeVisible();
  // This handler never answers, so after the reload the page has nothing to show but what the
  // device kept.
  await page.route('**/connections/stats?*', () => undefined);
  await page.reload();
  // Seeing the row first proves that the page has been drawn; on a blank page the check for
  // missing figures would pass for no reason.
  await expect(page.getByRole('cell', { name: 'Mbegu mpya' })).toBeVisible();
  await expect(page.getByText('2,000', { exact: true })).toHaveCount(0);
});

test('two clients’ posts, pictures and numbers are not taken for each other’s', async ({
  page,
  company: { api, context },
}) => {
  const tomorrow = new Date(Date.now() + 86_400_000).toISOString();
  // A WhatsApp account takes its display name as its phone number id, so that a message can be
  // addressed to 'Kilimo WhatsApp' further down.
  const account = (provider: string, displayName: string, clientId: string) =>
    connections.insert(context, {
      provider,
      displayName,
      clientId,
      status: 'connected',
      phoneNumberId: provider === 'whatsapp' ? displayName : undefined,
    });
  // Two clients on two networks make four scheduled posts with one text and one picture. That is
  // the 4 in the delete question below.
  for (const name of ['Kilimo', 'Bahari']) {
    const { clientId } = await api.post<{ clientId: string }>('/api/social-media/clients', { name });
    account('whatsapp', `${name} WhatsApp`, clientId);
    for (const provider of ['facebook', 'instagram']) {
      const { connectionId } = account(provider, `${name} ${provider}`, clientId);
      const mediaUrls = ['https://picha.example/eid.png'];
      const post = { connectionId, provider, mediaUrls, body: 'Eid Mubarak', scheduledFor: tomorrow };
      posts.insert(context, { ...post, status: 'scheduled' });
    }
  }
  const draft = { connectionId: '', provider: 'facebook', mediaUrls: ['https://picha.example/mbegu.png'] };
  posts.insert(context, { ...draft, body: 'Mbegu', status: 'draft' });

  await page.goto('/social-media/?tab=library');
  await press(page, 'Delete eid.png');
  await expect(page.getByRole('alertdialog')).toContainText('4 posts that have not gone out yet lose it.');
  await press(page, 'Cancel');
  // On a slow connection, the question is for the picture that was pressed last.
  const { promise: isChosen, resolve: answer } = Promise.withResolvers<void>();
  await page.route('**/social-media/posts?*', (route) => isChosen.then(() => route.continue()));
  await press(page, 'Delete eid.png');
  await press(page, 'Delete mbegu.png');
  answer();
  await expect(page.getByRole('alertdialog')).toContainText('1 post that has not gone out yet loses it.');
  await agree(page);
  await expect(toastOf(page)).toContainText('Media deleted');
  await expect(page.getByRole('button', { name: 'Delete eid.png' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Delete mbegu.png' })).toHaveCount(0);
  // Handlers still at work are allowed to finish, so that none of them touches the next page.
  await page.unrouteAll({ behavior: 'wait' });

  await page.goto('/social-media/?tab=overview');
  await press(page.getByRole('row', { name: 'Eid Mubarak' }).first(), 'View');
  await press(topDialog(page), 'Edit');
  // One of the four equal posts is being edited, so three are offered as copies. Only one comes
  // ticked, as a single client has just one other network here.
  const copies = topDialog(page).getByRole('group', { name: 'Change it there too' }).getByRole('checkbox');
  await expect(copies).toHaveCount(3);
  await expect(copies.and(page.locator(':checked'))).toHaveCount(1);

  await page.goto('/social-media/?tab=calendar');
  // The draft stands on today, the others on tomorrow.
  await page.locator('[data-day]').filter({ hasText: '1 post' }).getByRole('button').last().click();
  // Either order is accepted. In the pattern [^] matches any character, line breaks included.
  await expect(page.locator('#sm-selected-day')).toContainText(
    /Bahari facebook[^]*Kilimo facebook|Kilimo facebook[^]*Bahari facebook/,
  );

  const asha = { phone: '0712000009', name: 'Asha', text: 'Mna mbegu?' };
  receiveMessage(context, 'Kilimo WhatsApp', asha);
  // The clock is replaced before the page loads, so that timers set by the inbox run on it and can
  // be moved forward without waiting.
  await page.clock.install();
  await page.goto('/social-media/?tab=inbox');
  await page.getByRole('button', { name: /Asha/ }).click();
  const reply = page.getByLabel('Type a reply');
  await reply.fill('Ndiyo, mbegu zipo.');
  // The same customer writes to the other client's number while a reply to the first is half
  // typed. Both messages share one conversation, so sending now would answer from Bahari.
  receiveMessage(context, 'Bahari WhatsApp', { ...asha, text: 'Mna samaki?' });
  await page.clock.fastForward(12_000);
  await expect(page.getByRole('log').getByText('Mna samaki?')).toBeVisible();
  // Cancel comes first because it must leave the text in place for the second round, where Send
  // empties the field.
  for (const answer of ['Cancel', 'Send']) {
    await press(page.locator('#sm-inbox-reply'), 'Send');
    await expect(page.getByRole('alertdialog')).toContainText('Send this reply from Bahari, and not from Kilimo?');
    await press(page.getByRole('alertdialog'), answer);
    await expect(reply).toHaveValue(answer === 'Send' ? '' : 'Ndiyo, mbegu zipo.');
  }
  await expect(toastOf(page)).toContainText('Reply sent on WhatsApp');
});
