/*
 * Checks when money that is being entered or reported may be counted already by an imported list.
 * Both tests share one fixture, two list payments of one guest that together make 70,000.
 */
import { expect, test } from 'vitest';
import type { Payment } from '#contract/solvane/payment.ts';
import { findDuplicate, findListedReport, hasOwnSinceList } from './payment-rules.ts';

const asha = { id: 'asha', fullName: 'Asha' };

/**
 * The defaults make a payment by hand. With the method set to other and no notes it passes as
 * listed, because paidAt and createdAt fall on the same day.
 */
function paid(id: string, amountTzs: number, day: string, more: Partial<Payment> = {}): Payment {
  return { id, guestId: 'asha', amountTzs, method: 'mpesa', paidAt: day, createdAt: `${day}T09:00:00Z`, ...more };
}

// The committee's list said 50,000, and 70,000 once it was corrected.
const listed = [
  paid('second', 20_000, '2026-12-28', { method: 'other' }),
  paid('first', 50_000, '2026-12-26', { method: 'other' }),
];

test('money that a list has counted is asked about, typed at once or after a slip', () => {
  // Gives the doubtful amount, or false when nothing is asked. The payment under correction is put
  // among the stored ones, as in real use.
  const asks = (now: Partial<Payment>, before?: Payment) =>
    findDuplicate(
      [...listed, ...(before ? [before] : [])],
      [],
      asha,
      { ...paid('new', 70_000, '2026-12-24'), ...now },
      before,
    )?.doubtfulTzs ?? false;
  const found = (now: Partial<Payment>) =>
    findDuplicate(listed, [], asha, { ...paid('new', 70_000, '2026-12-24'), ...now })?.payment.amountTzs;
  // On 24 December both list payments are still to come and sum to 70,000. On 28 December only the
  // 20,000 counts.
  expect([found({}), found({ amountTzs: 15_000, paidAt: '2026-12-28' })]).toEqual([70_000, 20_000]);
  expect([found({ amountTzs: 80_000 }), found({ paidAt: '2026-12-29' })]).toEqual([undefined, undefined]);

  const before = paid('old', 5000, '2026-12-24');
  // Raised from 5,000 to 50,000, so only the added 45,000 is in doubt.
  expect(asks({ amountTzs: 50_000 }, before)).toBe(45_000);
  // A lowered sum is in doubt as a whole. The old 500,000 was above the list's 70,000, so it had
  // not been asked about before.
  expect(asks({ amountTzs: 50_000 }, { ...before, amountTzs: 500_000 })).toBe(50_000);
  expect(asks({ amountTzs: 50_000 }, { ...before, amountTzs: 50_000, guestId: 'baraka' })).toBe(50_000);
  // Moved from after the list to before it, so all of it is in doubt.
  expect(asks({ amountTzs: 50_000 }, paid('old', 50_000, '2026-12-30'))).toBe(50_000);
  expect(asks({ amountTzs: 5000, notes: 'By phone' }, before)).toBe(false);
  // The old 5,000 already fitted into the list, so lowering it asks nothing again.
  expect(asks({ amountTzs: 4000 }, before)).toBe(false);
});

test('a report may be part of a list, and a list may lack what was recorded by hand since the last one', () => {
  const claim = {
    id: 'claim',
    kind: 'payment',
    claimantName: 'Asha',
    phone: '255711222678',
    status: 'pending',
  } as const;
  const report = { ...claim, claimedAmountTzs: 30_000, createdAt: '2026-12-30T09:00:00Z' };
  expect(findListedReport(listed, [asha], report)).toMatchObject({ amountTzs: 70_000 });
  expect(hasOwnSinceList(listed, asha)).toBe(false);
  expect(hasOwnSinceList([...listed, paid('own', 20_000, '2026-12-29')], asha)).toBe(true);
});
