/*
 * Tests the social media routes from the outside, with the collections used to prepare data or to
 * check what was stored. Tests that need a connected account get one from withAccount, and publish
 * creates a post and queues it, so its reply carries the outcome. decideInSandbox makes the choice
 * that a person would make on a sandbox page, such as allowing a connection or approving a
 * template. Time is moved by handing a moment to runDueWork, not by waiting.
 */
import { expect, it } from 'vitest';
import type { Post } from '#contract/social-media/post.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { companies } from '#server/platform/company/members.ts';
import { mediaFiles, storeMedia } from '#server/platform/media/media-store.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testBackend, testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { connectedLines, connections } from './connections.ts';
import { receiveItem } from './inbox-items.ts';
import { snapshots } from './posts.ts';
import { grantAccounts } from './sandbox-networks.ts';
import { sampleVideo } from './testing/sample-video.ts';

const API = '/api/social-media';
/**
 * Far enough ahead that a post stays pending until a test runs the due work for that day itself.
 */
const LATER = '2099-01-31T09:00:00+03:00';

/**
 * The given fields are spread last, so a test can replace the default text. The reply to queueing
 * is what comes back, with a failureReason if the network turned the post down.
 */
async function publish({ api }: SignedIn, post: object): Promise<Post> {
  const { postId } = await api.post<Post>(`${API}/posts`, { body: 'Ofa', ...post });
  return api.post<Post>(`${API}/posts/${postId}/queue`, {});
}

async function withAccount(provider: string) {
  const company = await testCompany();
  // Facebook grants two pages and only the first is handed back; the second still exists and shows
  // up in lists.
  const [account] = grantAccounts(company.context, provider);
  if (!account) throw new Error('No account was granted.');
  return { company, account, connectionId: account.connectionId };
}

it('renews a lapsed grant without a twin, and a consent page serves once', async () => {
  const { company, connectionId } = await withAccount('facebook');
  // A lapsed account no longer counts as connected, which networkObjection answers with 401.
  await decideInSandbox(`${API}/sandbox/accounts/${connectionId}`, 'lapse');
  expect((await publish(company, { connectionId })).failureReason).toContain(':401:');

  const intent = { provider: 'facebook', appRedirectUrl: 'https://elsewhere.example/social-media/' };
  const { authorization } = await company.api.post<{ authorization: { authorizationUrl: string } }>(
    `${API}/connection-intents`,
    intent,
  );
  // Both pages are counted, the lapsed one included. The pattern also demands that the answer
  // start with the path, although the intent named a full address on another host.
  expect(await decideInSandbox(authorization.authorizationUrl, 'allow')).toMatch(/^\/social-media\/\?.*Count=2/);
  // The same address a second time finds its request used up.
  expect(await decideInSandbox(authorization.authorizationUrl, 'allow')).toBeNull();
  // Two records and not three or four: the grant found the existing ones by their external ids and
  // connected the lapsed one again.
  expect(connections.list(company.context).map(({ status }) => status)).toEqual(['connected', 'connected']);
});

it('holds 30 pending posts at most, and publishes each once when it is due', async () => {
  const { company, connectionId } = await withAccount('x');
  for (let count = 0; count < 30; count += 1) await publish(company, { connectionId, scheduledFor: LATER });
  await expect(publish(company, { connectionId, scheduledFor: LATER })).rejects.toThrow(/At most 30/);

  // One minute early, exactly on time and one minute late. The middle run shows that a post is due
  // at its very minute, the last that a published post does not go out again. Each publication is
  // counted by the snapshot it leaves.
  const published = ['08:59', '09:00', '09:01'].map((time) => {
    company.runDueWork(`2099-01-31T${time}+03:00`);
    return snapshots.count(company.context);
  });
  expect(published).toEqual([0, 30, 30]);
});

// The rows give provider, video length, TikTok choices and expected answer. A length of 0 means a
// post without media, undefined choices mean that no tiktokPost is sent, and an empty object means
// the defaults. The pair 600 and 601 marks both sides of the TikTok limit, and 141 is one second
// over the limit for X.
it.each([
  ['tiktok', 5, undefined, /privacy_required/],
  ['tiktok', 5, { privacyLevel: 'SELF_ONLY', brandContent: true }, /cannot_be_private/],
  ['tiktok', 0, {}, /media_url_required/],
  ['tiktok', 601, {}, /longer than TikTok allows/],
  ['tiktok', 600, {}, /^published$/],
  ['x', 141, undefined, /video longer than/],
])('%s, given a video of %i seconds and %j, answers %s', async (provider, seconds, choices, outcome) => {
  const { company, connectionId } = await withAccount(provider);
  const mediaUrls = seconds ? [storeMedia(company.context, { name: 'clip', bytes: sampleVideo(seconds) }).url] : [];
  const allowed = {
    disableComment: false,
    disableDuet: false,
    disableStitch: true,
    brandOrganic: false,
    brandContent: false,
  };
  // The row's choices come last and win over the defaults. Undefined passes through the &&
  // unchanged, while an empty object is truthy and gives a full set.
  const tiktokPost = choices && { ...allowed, privacyLevel: 'PUBLIC_TO_EVERYONE', ...choices };
  const job = await publish(company, { connectionId, mediaUrls, tiktokPost });
  // A post that was not refused has no failureReason, so its status is matched instead.
  expect(job.failureReason ?? job.status).toMatch(outcome);
});

it('shows a client only what came through its own channels', async () => {
  const { company, account, connectionId } = await withAccount('facebook');
  const { api, context } = company;
  const { clientId } = await api.post<{ clientId: string }>(`${API}/clients`, { name: 'Kilimo Ltd' });
  await publish(company, { connectionId });
  receiveItem(context, account, { type: 'comment', fromName: 'Asha', body: 'Bei?' });

  async function seen() {
    const paths = ['connections', 'posts', 'inbox', 'analytics/snapshots', 'connections/stats'];
    const replies = await Promise.all(
      paths.map((path) => api.get<Record<string, unknown[]>>(`${API}/${path}?clientId=${clientId}`)),
    );
    // Counts the entries of all lists in a reply, so one that slips in under an unexpected key
    // changes the number too.
    return replies.map((reply) => Object.values(reply).flat().length);
  }
  // The post, its snapshot and the comment exist by now, but their page belongs to no client yet.
  expect(await seen()).toEqual([0, 0, 0, 0, 0]);
  await expect(publish(company, { connectionId, clientId })).rejects.toThrow(/not found/);
  await api.post(`${API}/connections/assign-client`, { connectionId, clientId });
  // Assigning the page also opens what was written before. There is one connection and not two,
  // because the second Facebook page stays unassigned.
  expect(await seen()).toEqual([1, 1, 1, 1, 1]);
});

it('bills the fee where there is no package or it was given up, and the bill follows its invoice', async () => {
  const { api, context } = await testCompany();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const { clientId } = await api.post<{ clientId: string }>(`${API}/clients`, { name: 'Kilimo Ltd' });
  await expect(api.post(`${API}/clients/${clientId}/bill`, {})).rejects.toThrow(/neither a package nor a fee/);
  const { packageId } = await api.post<{ packageId: string }>(`${API}/packages`, { name: 'Growth', priceTzs: 300_000 });
  // Keeps the packageId while switching to a flat fee: the billing model has to decide, not the
  // mere presence of a package.
  const moved = { name: 'Kilimo Ltd', packageId, billingModel: 'flat_fee', monthlyFeeTzs: 59_000 };
  await api.patch(`${API}/clients/${clientId}`, moved);
  const { invoiceId } = await api.post<{ invoiceId: string }>(`${API}/clients/${clientId}/bill`, { packageId });
  // The fee includes tax: 59,000 is 50,000 plus 18 percent, which is 9,000. The package price of
  // 300,000 plays no part, though the request names the package.
  expect(documents.get(context, invoiceId)).toMatchObject({ totalAmount: 59_000, taxAmount: 9000 });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 59_000, paymentMethod: 'cash' });
  // Paying the invoice in full is what turns the bill active; no request touches the bill itself.
  expect(await api.get(`${API}/clients/${clientId}/bills`)).toMatchObject({ bills: [{ status: 'active' }] });
});

it('stores an upload byte for byte, serves it in ranges, and never shows markup', async () => {
  const { token, context } = await testCompany();
  const { handle } = await testBackend();
  async function upload(name: string, bytes: Buffer) {
    const body = new FormData();
    body.append('file', new File([new Uint8Array(bytes)], name, { type: 'video/mp4' }));
    return (
      await handle(
        new Request(`http://local${API}/media/upload`, {
          method: 'POST',
          body,
          headers: { authorization: `Bearer ${token}` },
        }),
      )
    ).json();
  }
  // The filler repeats the line break and dashes that open a multipart boundary, so a parser that
  // cuts too early would damage the film.
  const film = Buffer.concat([sampleVideo(3), Buffer.alloc(300_000, '\r\n--')]);
  const { url, contentType } = await upload('tangazo.mp4', film);
  const fetchRange = (range: string) => handle(new Request(`http://local${url}`, { headers: { range } }));
  // The upload claims to be MP4 by name and by type; the answer has to come from the bytes, which
  // are WebM.
  expect(contentType).toBe('video/webm');
  expect(film.equals(await (await fetchRange('')).bytes())).toBe(true);
  // Both ends of an HTTP range count, so 1-3 is three bytes, while subarray leaves its end out and
  // needs 4.
  expect(Buffer.from(await (await fetchRange('bytes=1-3')).bytes())).toEqual(film.subarray(1, 4));
  // The start lies beyond the end of the film, which is little more than 300,000 bytes long.
  expect((await fetchRange('bytes=9999999-')).status).toBe(416);

  const page = await upload('page.html', Buffer.from('<script>alert(1)</script>'));
  // As an attachment the page is downloaded and its script does not run on this site.
  expect((await (await testVisitor()).send('GET', page.url)).headers.get('content-disposition')).toMatch(/^attachment/);

  // A record that claims 10 GiB uses up the allowance without any bytes being stored.
  mediaFiles.insert(context, { url: '', filename: '', contentType: '', size: 10 * 1024 ** 3 });
  expect(await upload('more.mp4', film)).toMatchObject({ error: 'storage_limit_exceeded' });
});

it('keeps other WhatsApp numbers connected, and sends a template only once it is approved', async () => {
  const { api, context } = await testCompany();
  // Number 1 is connected twice and must stay a single line, and number 2 must not push it out.
  for (const phoneNumberId of ['1', '2', '1'])
    await api.post(`${API}/whatsapp/connect-manual`, { phoneNumberId, wabaId: '', accessToken: 'x' });
  const lines = connectedLines(context);
  expect(lines).toHaveLength(2);

  await api.post(`${API}/whatsapp/templates/create`, {
    phoneNumberId: '1',
    name: 'karibu',
    category: 'UTILITY',
    language: 'sw',
    bodyText: 'Karibu!',
  });
  // A function, so that the identical request can be repeated before and after the approval.
  const send = () =>
    api.post(`${API}/whatsapp/send`, {
      to: '255712000001',
      type: 'template',
      templateName: 'karibu',
      templateComponents: [],
    });
  await expect(send()).rejects.toThrow(/not approved/);
  await decideInSandbox(`${API}/whatsapp/sandbox/${lines[0]?.connectionId}/review`, 'APPROVED');
  expect(await send()).toEqual({ success: true });
});
