/*
 * Fills a demo company with ninety days of social media history, three scheduled posts, an inbox
 * and two agency clients. The accounts are granted first, since posts, snapshots and messages are
 * all written against them. Past records are written inside asOf, which runs each step at its own
 * past moment. The figures come from remainders of the loop counters, not from random numbers, so
 * they vary from post to post and yet repeat from run to run. The agency part comes after the
 * history and gives one of the accounts to a client.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import { campaignsDemo } from '#server/messaging/campaigns-demo.ts';
import { paintPng, type Rgb } from '#server/outside/plain-picture.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { storeMedia } from '#server/platform/media/media-store.ts';
import { type Account, connections } from './connections.ts';
import { addItem, receiveItem } from './inbox-items.ts';
import { posts, publishPost, takeSnapshot } from './posts.ts';
import { grantAccounts } from './sandbox-networks.ts';

const HISTORY_DAYS = 90;
/**
 * The keys also decide which networks are granted, and their order matters to fill. Facebook gives
 * two pages, so positions 0 and 1 are Facebook and position 2 is Instagram.
 */
const FOLLOWERS = { facebook: 8400, instagram: 6150, x: 1320, linkedin: 940, tiktok: 3780 };
const HOURS = ['08:30', '13:00', '18:15', '10:00', '19:30'];
const PAINTS: Rgb[] = [
  [226, 92, 61],
  [244, 184, 66],
  [52, 148, 118],
  [47, 104, 176],
];

/**
 * Each painter gives the colour of the pixel at x, y. The keys are the picture names that TEXTS
 * refers to.
 */
const PICTURES: Record<string, (x: number, y: number) => Rgb> = {
  // Rows are 30 pixels high with a joint of 4. The upright joints lie 60 apart and shift by 30
  // with each row: at x 0 to 3 in the first row, at x 30 to 33 in the second.
  matofali: (x, y) => (y % 30 < 4 || (x + Math.floor(y / 30) * 30) % 60 < 4 ? [222, 214, 200] : [176, 84, 58]),
  // The colour depends on x alone, which draws upright ribs about 31 pixels wide. The sine keeps
  // green within 62 to 130 and blue within 124 to 212.
  mabati: (x) => [40, 96 + 34 * Math.sin(x / 5), 168 + 44 * Math.sin(x / 5)],
  // Four squares of 120 pixels. In a picture of 240 by 240 the index stays within 0 to 3: x 130, y
  // 10 gives 1, and x 130, y 130 gives 3.
  rangi: (x, y) => PAINTS[Math.floor(x / 120) + 2 * Math.floor(y / 120)] ?? [0, 0, 0],
  // An odd sum of column and row is light, an even one dark, so neighbouring tiles differ.
  vigae: (x, y) => ((Math.floor(x / 40) + Math.floor(y / 40)) % 2 ? [236, 232, 224] : [96, 112, 124]),
};

const TEXTS: [body: string, picture: string][] = [
  ['Saruji imefika! Mfuko wa kilo 50 kwa TSh 18,500 tu wiki hii. #ujenzi #DarEsSalaam', 'matofali'],
  ['Rains are coming. Gauge 28 roofing sheets, cut to your length while you wait. #mabati', 'mabati'],
  ['Rangi mpya za nje zimewasili. Tunakuchanganyia rangi unayotaka bure. #rangi', 'rangi'],
  ['Tip from our fundis: soak wall tiles for 30 minutes before laying them.', 'vigae'],
  ['Tunafikisha mzigo bure ndani ya Dar kwa oda za zaidi ya TSh 500,000.', 'matofali'],
  ['Our Arusha branch on Sokoine Road now opens on Sundays, 10:00 to 14:00.', 'rangi'],
  ['Wakandarasi: fungua akaunti upate bei ya jumla na siku 30 za kulipa.', 'mabati'],
];

/**
 * Rows run from oldest to newest. An answered row is stored as read and gets its reply one hour
 * later, so the question of 27 hours ago is answered 26 hours ago, before the follow-up at 6. A
 * row with an answer must be more than an hour old, or its reply would lie in the future.
 */
const INCOMING: [hoursAgo: number, provider: string, type: string, name: string, text: string, answer?: string][] = [
  [700, 'facebook', 'comment', 'Saidi Mrisho', 'Mnapatikana wapi Arusha?', 'Karibu Sokoine Road, mkabala na stendi.'],
  [
    190,
    'linkedin',
    'comment',
    'Grace Mollel',
    'Do you supply government tenders?',
    'We do, Grace. Send us the bill of quantities.',
  ],
  [
    52,
    'x',
    'mention',
    'Fundi Rajabu',
    'Mzigo umefika site saa mbili kamili. Huduma safi kutoka @kilimanjarohardware 👏',
  ],
  [
    27,
    'instagram',
    'dm',
    'Zawadi Kimaro',
    'Habari, mna vigae vya 60x60 rangi ya kijivu?',
    'Ndiyo Zawadi, boksi ni *TSh 42,000*.',
  ],
  [6, 'instagram', 'dm', 'Zawadi Kimaro', 'Asante. Nahitaji boksi 35, mnafikisha Mbezi Beach?'],
  [4, 'facebook', 'comment', 'Emmanuel Lyimo', 'Bei ya mabati ya geji 30 ni ngapi kwa mita?'],
  [1.5, 'x', 'dm', 'Joyce Mwakyusa', 'Hello, can I pay by mobile money on delivery?'],
];

/**
 * The fixed offset makes 09:00 mean 06:00 UTC, whatever the time zone of the server.
 */
const at = (day: string, time: string) => `${day}T${time}:00+03:00`;

function fillPosts(context: TenantContext, accounts: Account[]): void {
  // Each picture is stored once, and the posts that use it share its address.
  const pictures = new Map(
    Object.entries(PICTURES).map(([name, paint]) => [
      name,
      storeMedia(context, { name, bytes: paintPng(240, 240, paint) }).url,
    ]),
  );
  // The posts that write builds carry no TikTok choices, and networkObjection refuses such posts
  // for that network.
  const takers = accounts.filter(({ provider }) => provider !== 'tiktok');

  function write(turn: number, scheduledFor: string) {
    const [body = '', picture = ''] = TEXTS[turn % TEXTS.length] ?? [];
    const mediaUrls = [pictures.get(picture) ?? ''];
    // Picks every third account from a start that moves with the turn. With five takers, turn 0
    // reaches positions 0 and 3, turn 1 position 2, and turn 2 positions 1 and 4.
    return takers
      .filter((_, index) => (index + turn) % 3 === 0)
      .map(({ connectionId, provider }) =>
        posts.insert(context, { connectionId, provider, body, mediaUrls, scheduledFor, status: 'scheduled' }),
      );
  }

  // Five posts in four days, with a day off now and then.
  for (let turn = 0; turn < HISTORY_DAYS * 1.25; turn += 1) {
    // Drops turns 5, 18, 31 and so on.
    if (turn % 13 === 5) continue;
    // Turns 0 and 1 both fall 90 days ago, at 08:30 and 13:00; turn 2 falls a day later. The last
    // turn, 112, gives yesterday, so no moment lies ahead of now.
    const moment = at(addDays(today(), Math.floor(turn / 1.25) - HISTORY_DAYS), HOURS[turn % HOURS.length] ?? '');
    asOf(new Date(moment), () => {
      for (const [index, post] of write(turn, moment).entries()) {
        // Grows by 3 a turn, with a spread below 240 on top. Turn 11, second post: 260 + 33 +
        // (1818 % 240 = 138) = 431, which gives 603 impressions and 11 likes.
        const reach = 260 + turn * 3 + ((turn * 137 + index * 311) % 240);
        const share = (fraction: number) => Math.round(reach * fraction);
        publishPost(context, post, {
          reach,
          impressions: share(1.4),
          likes: share(0.026),
          comments: share(0.005),
          shares: share(0.003),
        });
      }
    });
  }
  // Not published here, so these stay scheduled. All three turns leave remainder 1 when divided by
  // 3, so each reaches just position 2, the Instagram account.
  for (const turn of [1, 4, 7]) write(turn, at(addDays(today(), turn), '09:00'));
}

function fillGrowth(context: TenantContext, accounts: Account[]): void {
  for (let daysAgo = HISTORY_DAYS; daysAgo > 0; daysAgo -= 1) {
    // 23:00 is later than the last entry of HOURS, so the snapshot closes a day whose posts are
    // already out.
    asOf(new Date(at(addDays(today(), -daysAgo), '23:00')), () => {
      for (const [index, account] of accounts.entries()) {
        // Runs from 0 to 10, so a day brings between 2 followers lost and 8 gained. For 90 days
        // ago and the first account it is 630 % 11 = 3: 1 follower gained, a reach of 147 and 206
        // impressions.
        const swing = (daysAgo * 7 + index * 5) % 11;
        takeSnapshot(context, account, {
          followerDelta: swing - 2,
          reach: 120 + swing * 9,
          impressions: 170 + swing * 12,
        });
      }
    });
  }
}

function fillInbox(context: TenantContext, accounts: Account[]): void {
  for (const [hoursAgo, provider, type, fromName, body, answer] of INCOMING) {
    // Takes the first account of the provider, so Facebook comments go to the first page and not
    // to the one that fillAgency gives away.
    const account = accounts.find((one) => one.provider === provider);
    if (!account) continue;
    const moment = Date.now() - hoursAgo * HOUR_MS;
    const { messageId } = asOf(new Date(moment), () =>
      receiveItem(context, account, { type, fromName, body, isRead: !!answer }),
    );
    // parentId ties the reply to the message just received, and the account itself is named as the
    // sender.
    const own = { type, parentId: messageId, fromName: account.displayName ?? '', isOwnReply: true };
    if (answer) asOf(new Date(moment + HOUR_MS), () => addItem(context, account, { ...own, body: answer }));
  }
}

async function fillAgency({ api, context }: DemoCompany, page: Account | undefined): Promise<void> {
  const add = (name: string, priceTzs: number) =>
    api.post<{ packageId: string }>('/api/social-media/packages', { name, priceTzs, billingCycle: 'monthly' });
  await add('Starter: 8 posts', 180_000);
  const { packageId } = await add('Growth: 20 posts and inbox', 450_000);
  const { clientId } = await api.post<{ clientId: string }>('/api/social-media/clients', {
    name: 'Pwani Paints',
    contactPerson: 'Halima Said',
    phone: '0715 420 118',
    city: 'Dar es Salaam',
    packageId,
  });
  const timber = await api.post<{ clientId: string }>('/api/social-media/clients', {
    name: 'Meru Timber',
    contactPerson: 'Elia Nnko',
    phone: '0767 305 944',
    billingModel: 'flat_fee',
    monthlyFeeTzs: 250_000,
  });
  // The first client is billed by package and the second by its flat fee. Only the second invoice
  // is paid, so the demo shows an open bill and a settled one.
  const bill = (id: string) => api.post<{ invoiceId: string }>(`/api/social-media/clients/${id}/bill`, {});
  await bill(clientId);
  const { invoiceId } = await bill(timber.clientId);
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 250_000, paymentMethod: 'mpesa' });
  // Replaces the name, handle and follower count that fill gave this page earlier, so this has to
  // run after that.
  if (page)
    connections.update(context, page.connectionId, {
      clientId,
      displayName: 'Pwani Paints (sandbox)',
      accountHandle: '@pwanipaints',
      followers: 2260,
    });
}

export const socialMediaDemo = defineDemo({
  name: 'social-media',
  needs: [campaignsDemo, invoicesDemo],
  async fill(company) {
    const { context, api } = company;
    // The second update replaces the count set by grantAccounts. Both Facebook pages get the full
    // 8400 until fillAgency changes the second.
    const accounts = Object.entries(FOLLOWERS).flatMap(([provider, followers]) =>
      grantAccounts(context, provider).map(({ connectionId }) =>
        connections.update(context, connectionId, { followers }),
      ),
    );
    fillPosts(context, accounts);
    // Both Facebook pages and the Instagram account.
    fillGrowth(context, accounts.slice(0, 3));
    fillInbox(context, accounts);
    await fillAgency(company, accounts[1]);
    await api.post('/api/social-media/whatsapp/template-drafts', {
      payload: {
        name: 'mzigo_tayari',
        category: 'UTILITY',
        language: 'sw',
        bodyText: 'Habari {{1}}, mzigo wako {{2}} uko tayari kuchukuliwa.',
        bodyExample: ['Asha', 'SO-1042'],
      },
    });
  },
});
