/*
 * Pins down the wording of reversal notices, the cleaning and numbering of titles, and how job
 * replies add up to one outcome.
 */
import { expect, test } from 'vitest';
import { asOf } from '#contract/clock.ts';
import { fail, NO_REPLY, succeed } from '#core/requests/request.ts';
import { defaultMeetingOrdinal, meetingReversalBody, stripKikaoChaPrefix, stripNonGsm7 } from './meeting-wording.ts';
import { noticeOutcome } from './notice-outcome.ts';

/**
 * The start is expected as 4:30 PM in the notices, three hours ahead of the UTC time given here.
 */
const meeting = {
  id: 'm',
  type: 'kamati',
  title: 'Tatu cha Kamati',
  startsAt: '2026-09-05T13:30:00.000Z',
  location: 'Sinza',
};

// The first case falls on the meeting's own day and reads "leo"; the second is four days ahead,
// past the near days, so the date is written out.
test.each([
  [
    '2026-09-05',
    'cancel',
    'sw',
    'MUHIMU: Kikao cha kamati cha leo kimefutwa. Sababu: Mvua.\n\nTunaomba radhi kwa usumbufu wowote utakaojitokeza.',
  ],
  [
    '2026-09-01',
    'restore',
    'en',
    'NOTICE: The committee meeting of 05/09/2026 is going ahead as planned on 05/09/2026, 4:30 PM, Sinza. You are welcome. Reason: Mvua.',
  ],
] as const)('on %s, the %s notice in %s', (day, mode, locale, text) => {
  // The clock is fixed because the notice names the day relative to today. The spaces around the
  // reason must not reach the text.
  expect(asOf(new Date(`${day}T06:00Z`), () => meetingReversalBody(meeting, { mode, reason: ' Mvua ' }, locale))).toBe(
    text,
  );
});

test('titles lose their opening, and number the next meeting', () => {
  expect(['Kikao cha pili cha kamati', 'Kikao', 'chatatu', 'Chakula', ''].map(stripKikaoChaPrefix)).toEqual([
    'Pili cha kamati',
    'Kikao',
    'Tatu',
    'Chakula',
    '',
  ]);
  // "Tatu" counts as 3, so the next is 4; a type without meetings starts at 1.
  expect([defaultMeetingOrdinal([meeting], 'kamati'), defaultMeetingOrdinal([meeting], 'familia')]).toEqual([4, 1]);
  expect(stripNonGsm7('Karibu 🎉 “sana” — leo… \nasante')).toBe('Karibu "sana" - leo...\nasante');
});

test("a simulated job is not a delivery, and a failed job's error shows beside a delivered one", () => {
  const job = { id: 'j', status: 'sent', recipientCount: 2, sentCount: 2 };
  expect(noticeOutcome([succeed({ job: { ...job, errorMessage: 'sms_simulated_not_delivered' } })])).toMatchObject({
    ok: false,
    sub: expect.stringContaining('Sent 0/2'),
  });
  // Everyone in the delivered job was reached, yet the failed one keeps isWhole false.
  expect(noticeOutcome([fail('No credits'), succeed({ job })])).toEqual({
    ok: true,
    isInDoubt: false,
    isWhole: false,
    sub: 'Sent 2/2 · No credits',
  });
  expect(noticeOutcome([NO_REPLY])).toMatchObject({ ok: false, isInDoubt: true });
});
