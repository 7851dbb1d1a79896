/*
 * Pins the rules behind the social media screens with fixed inputs: failure wording, TikTok
 * choices, chat markup, read marks, East African time, snapshot days, media addresses and template
 * payloads. The cases call the rule functions directly and share no state. Where the outcome hangs
 * on the present moment, the call runs inside asOf with a set date, so the day of the test run
 * does not matter.
 */
import { renderToString } from 'preact-render-to-string';
import { expect, it } from 'vitest';
import { asOf } from '#contract/clock.ts';
import { submissionProblem } from '#contract/social-media/template-payload.ts';
import { heatCellOf, periodBefore, periodOfRange, snapshotDay, snapshotsIn } from './analytics/analytics-rules.ts';
import { dailySeries, reachIn } from './analytics/kpi-cards.tsx';
import { smWaFormat } from './inbox/chat-text.tsx';
import { gatherConversations, itemsOfChat } from './inbox/conversations.ts';
import { fixMediaUrl } from './media/media-rules.ts';
import { smPublishFailureReason } from './posts/failure-reason.ts';
import { passedTimeText, wallClock } from './posts/post-rules.ts';
import { NO_CHOICES, tikTokGate, withChoice } from './publishing/tiktok-rules.ts';
import { payloadOf, valuesOf } from './whatsapp/template-values.ts';

// Several rows are near misses. The 429 late in the first reason must not outrank its 401, and
// code 40 must not be taken for code 4, whose row also has a space after the colon. An empty
// reason still gets a general sentence.
it.each([
  ['x:401::429:', /connection has expired/],
  ['x:402:Credits-Depleted', /credits are used up/],
  ['fb:400:{"code": 4}', /^Meta is rate-limiting/],
  ['fb:400:{"code":40,"message":"Bad picture"}', /^Bad picture$/],
  ['social_threads_container_error:', /process the video\.$/],
  ['social_x_publish_failed:network', /Could not reach/],
  ['x:400:{"detail":"no"}', /^x:400/],
  ['', /refused the post/],
])('words the failure %s', (failureReason, reason) => {
  expect(smPublishFailureReason({ status: 'failed', failureReason })).toMatch(reason);
  // The status decides first: the same reason on a post that has not failed gives no text.
  expect(smPublishFailureReason({ status: 'scheduled', failureReason })).toBe('');
});

it('never lets branded content be private, and holds a video to the limit', () => {
  const branded = { ...NO_CHOICES, privacy: 'PUBLIC_TO_EVERYONE', commercial: true, branded: true };
  // Privacy and branding exclude each other, and the latest choice wins. Picking SELF_ONLY drops
  // branded, while turning branded back on empties the privacy, so the user has to choose again.
  const onlyMe = withChoice(branded, { privacy: 'SELF_ONLY' });
  expect(onlyMe.branded).toBe(false);
  expect(withChoice(onlyMe, { branded: true }).privacy).toBe('');
  expect(withChoice(branded, { commercial: false }).branded).toBe(false);

  const creator = { privacyLevels: ['PUBLIC_TO_EVERYONE', 'SELF_ONLY'], canPost: true, maxVideoSeconds: 600 };
  // onlyMe still has commercial on although branded was dropped, so the gate asks what is being
  // promoted.
  expect(tikTokGate(creator, onlyMe, { seconds: 1 })).toMatch(/need to indicate/);
  expect(tikTokGate({ ...creator, privacyLevels: ['SELF_ONLY'] }, branded, { seconds: 1 })).toMatch(/Choose who/);
  // The limit is inclusive: 600 passes and 600.5 does not. Null and undefined differ, since null
  // lets the post through and undefined holds it back.
  expect([600, null, 600.5, undefined].map((seconds) => tikTokGate(creator, branded, { seconds }) === '')).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

// Marks nest and may touch punctuation, but stay literal between digits or letters and beside
// spaces. Inside backticks nothing is formatted, and typed HTML comes out escaped.
it.each([
  ['*bei* (_leo_), ~jana~', '<strong>bei</strong> (<em>leo</em>), <s>jana</s>'],
  ['2*3*4 a_b_c * x *', '2*3*4 a_b_c * x *'],
  ['`*a*` <b>', '<code>*a*</code> &lt;b>'],
])('formats %s', (text, markup) => {
  expect(renderToString(<>{smWaFormat(text)}</>)).toBe(markup);
});

it("lets a customer's newer message clear the device's read mark, but not one's own", () => {
  const isReadWith = (isOwnReply: boolean) => {
    // The device mark reaches 08:00 and message b comes at 09:00. As an own reply, b leaves the
    // chat read; from the customer, it makes the chat unread again.
    const messages = [
      { messageId: 'a', body: 'Habari', isOwnReply: false, timestamp: '2026-03-01T08:00:00Z' },
      { messageId: 'b', body: 'Tena', isOwnReply, timestamp: '2026-03-01T09:00:00Z' },
    ];
    const items = itemsOfChat({ phone: '255', name: 'Asha', saved: false, unread: true, last: '', ts: '', messages });
    return gatherConversations(items, { wa_conv_255: { readUpTo: '2026-03-01T08:00:00Z' } })[0]?.isRead;
  };
  expect([isReadWith(true), isReadWith(false)]).toEqual([true, false]);

  const messages = [{ messageId: 'a', body: 'Habari', isOwnReply: false, timestamp: '2026-03-01T08:00:00Z' }];
  const items = itemsOfChat({ phone: '255', name: 'Asha', saved: false, unread: false, last: '', ts: '', messages });
  // The device's isKeptUnread wins even where the chat itself says unread: false.
  expect(gatherConversations(items, { wa_conv_255: { isKeptUnread: true } })[0]?.isRead).toBe(false);
});

it('reckons periods and hours in East Africa', () => {
  const december = periodOfRange('last_month', '2026-01-15');
  expect(december).toEqual({ start: '2025-12-01', end: '2025-12-31' });
  // The earlier period has the same length, not the same calendar shape: December's 31 days reach
  // back from 30 November to 31 October.
  expect(periodBefore(december)).toEqual({ start: '2025-10-31', end: '2025-11-30' });
  expect(wallClock('2026-03-05T06:00:00.000Z')).toBe('2026-03-05T09:00');
  const mayBeScheduled = (time: string) => !passedTimeText(`2026-03-05T${time}`);
  // The clock stands at 09:00:30 local time, yet 09:00 may still be chosen, because the running
  // minute does not count as passed.
  expect(asOf(new Date('2026-03-05T06:00:30Z'), () => ['08:59', '09:00'].map(mayBeScheduled))).toEqual([false, true]);
  // Rows start on Monday and columns at six in the morning, so 05:59 on a Sunday lands in row 6,
  // column 3, and 06:00 on Monday in row 0, column 0.
  expect(['2026-03-01T05:59+03:00', '2026-03-02T06:00+03:00'].map(heatCellOf)).toEqual([
    [6, 3],
    [0, 0],
  ]);
});

// A local day starts at 21:00 UTC, and each row must land on 5 March whether its period was cut in
// UTC or local time. An end exactly at midnight belongs to the day before it.
it.each([
  ['a whole UTC day', '2026-03-05T00:00:00.000Z', '2026-03-05T23:59:59.999Z'],
  ['one that ends at midnight', '2026-03-05T00:00:00Z', '2026-03-06T00:00:00Z'],
  ['one of ours', '2026-03-04T21:00:00.000Z', '2026-03-05T20:59:59.999Z'],
  ['one of ours that ends at midnight', '2026-03-04T21:00:00Z', '2026-03-05T21:00:00Z'],
  ['one that has just begun', '2026-03-04T21:00:00Z', '2026-03-04T22:30:00Z'],
  ['a moment of its first hours', '2026-03-04T21:30:00Z', '2026-03-04T21:30:00Z'],
  ['a week', '2026-02-27T00:00:00Z', '2026-03-05T23:59:59Z'],
  ['a period without a start', undefined, '2026-03-05T23:59:59Z'],
  ['no period', undefined, undefined],
])('puts the figures of %s on their day', (_name, periodStart, periodEnd) => {
  // With a period end the capture lies two days later, so using it by mistake would fail the case.
  // Without one, the capture is the sole clue: 20:00 UTC is 23:00 local on the fifth.
  const capturedAt = periodEnd ? '2026-03-07T01:00:00Z' : '2026-03-05T20:00:00Z';
  expect(snapshotDay({ provider: 'x', periodStart, periodEnd, capturedAt })).toBe('2026-03-05');
});

it('counts a snapshot in one period alone, and in its chart', () => {
  const reached = (reach: number, start: string, end: string) => ({
    provider: 'x',
    reach,
    periodStart: `2026-03-${start}T00:00:00.000Z`,
    periodEnd: `2026-03-${end}T23:59:59.999Z`,
  });
  // The week from the second still runs on the fifth.
  const sent = [reached(1, '03', '03'), reached(20, '04', '04'), reached(300, '02', '08')];
  // The week that overlaps both periods may add its 300 only to the fifth, so the first period
  // stays at [0, 1].
  const seriesOf = (start: string, end: string) => {
    const period = { start: `2026-03-${start}`, end: `2026-03-${end}` };
    return dailySeries({ period, snapshots: snapshotsIn(period, sent) }, reachIn);
  };
  asOf(new Date('2026-03-05T09:00:00Z'), () => {
    expect([seriesOf('02', '03'), seriesOf('04', '05')]).toEqual([
      [0, 1],
      [20, 300],
    ]);
  });
});
// Just the leading route is cut: the later social-media folder in the first address survives, and
// an address elsewhere passes unchanged.
it.each([
  ['https://api.example/social-media/media/social-media/a.png', '/media/social-media/a.png'],
  ['/api/social-media/media/b.png', '/media/b.png'],
  ['https://cdn.example/c.png', 'https://cdn.example/c.png'],
])('brings %s to its present form', (url, fixed) => {
  expect(fixMediaUrl(url)).toBe(fixed);
});

it('keeps an unfinished template as a draft, but does not submit it', () => {
  // The double space becomes one underscore, the TEXT header without text leaves no header in the
  // payload, and the missing sample for {{1}} holds its place as an empty string.
  const payload = payloadOf({
    ...valuesOf(),
    name: 'Order  Update 2',
    headerType: 'TEXT',
    bodyText: 'Hi {{1}}, {{3}}',
    bodySamples: { 3: 'ready' },
  });
  expect(payload).toEqual({
    name: 'order_update_2',
    category: 'UTILITY',
    language: 'en',
    bodyText: 'Hi {{1}}, {{3}}',
    bodyExample: ['', 'ready'],
  });
  // That empty first example is what stops the submission.
  expect(submissionProblem(payload)?.[0]).toMatch(/every body variable/);
});
