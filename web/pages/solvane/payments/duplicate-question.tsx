/*
 * Holds back a payment that looks like one already recorded until the form is submitted again. On
 * submit a form calls asks, which reads payments and claims and, on a match, remembers the payment
 * and answers true, meaning that nothing should be sent yet. While rendering, the form calls
 * warningFor, which tests the remembered payment against what is entered now. A later submit that
 * finds the same payment goes through.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import type { Claim } from '#contract/solvane/event.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { isSentBefore, meanOneMore } from '#core/saves/save.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { readClaims, readPayments, type Workspace } from '../event-data.ts';
import { paymentRecorderName } from './holders.ts';
import { type Duplicate, type Entered, findDuplicate } from './payment-rules.ts';

/**
 * Functions rather than texts, so lang runs when the warning is drawn and not when the module
 * loads.
 */
const REASONS = {
  sameDay: () =>
    lang(
      'The same amount was recorded for this guest on the same day.',
      'Kiasi hiki hiki kimerekodiwa kwa mwalikwa huyu siku hiyo hiyo.',
    ),
  reported: () =>
    lang(
      'It came in as a claim by the guest, which was approved.',
      'Yaliingia kama dai la mwalikwa, lililoidhinishwa.',
    ),
  listed: () =>
    lang(
      'It may be part of what was recorded for this guest later, as from an imported list.',
      'Huenda ni sehemu ya kiasi kilichorekodiwa baadaye kwa mwalikwa huyu, kama kutoka kwenye orodha iliyoingizwa.',
    ),
};

function DuplicateWarning({
  of: { payment, reason, doubtfulTzs },
  guestName,
}: {
  of: Duplicate;
  guestName: string | undefined;
}) {
  const box = useRef<HTMLDivElement>(null);
  // Runs after the first draw and again only when the payment object changes, so other redraws do
  // not pull the form back to the warning.
  useEffect(() => box.current?.scrollIntoView({ block: 'nearest' }), [payment]);
  return (
    <div ref={box} class="is-wide" role="alert">
      <Notice tone="warning" title={lang('This payment may be recorded already', 'Huenda malipo haya yamesharekodiwa')}>
        <p>{REASONS[reason]()}</p>
        {dotted(
          paymentRecorderName(payment) || lang('An admin', 'Msimamizi'),
          formatDateTime(payment.createdAt || payment.paidAt),
          formatMoney(payment.amountTzs),
          guestName || lang('this guest', 'mwalikwa huyu'),
        )}
        {doubtfulTzs && (
          <p>
            {lang(
              `If so, save this and then lower that payment by ${formatMoney(doubtfulTzs)}.`,
              `Kama ndivyo, hifadhi hii kisha punguza malipo hayo kwa ${formatMoney(doubtfulTzs)}.`,
            )}
          </p>
        )}
      </Notice>
    </div>
  );
}

/** What a form says of the money, whose amount may be empty yet. */
export const enteredIn = <Values extends { amountTzs: number | null }>(values: Values) => ({
  ...values,
  amountTzs: values.amountTzs ?? 0,
});

/** Asks once before money is saved that may be recorded already. `before` is the payment that a form corrects. */
export function useDuplicateQuestion({ params, guestsById }: Workspace, before?: Payment) {
  // The claims are kept beside the payment because warningFor runs during rendering and cannot
  // wait for a read.
  const [asked, setAsked] = useState<{ payment: Payment; claims: Claim[] }>();
  const find = (payments: readonly Payment[], claims: readonly Claim[], entered: Entered) =>
    findDuplicate(payments, claims, guestsById.get(entered.guestId), entered, before);
  return {
    /** Whether the save must wait for an answer. */
    async asks(entered: Entered): Promise<Result<boolean>> {
      // Comes before the reads, so in this case nothing is fetched and no question is raised.
      if (isSentBefore()) return succeed(false);
      const [payments, claims] = await Promise.all([readPayments(params), readClaims(params)]);
      if (!payments.ok) return payments;
      if (!claims.ok) return claims;
      const duplicate = find(payments.data, claims.data, entered);
      if (!duplicate) return succeed(false);
      // Compared by id: if the admin was warned of payment A and the changed values now match B, B
      // gets its own question instead of passing on the answer for A.
      if (duplicate.payment.id === asked?.payment.id) {
        meanOneMore();
        return succeed(false);
      }
      setAsked({ payment: duplicate.payment, claims: claims.data });
      return succeed(true);
    },
    warningFor(entered: Entered) {
      // Tested anew on each render, so a changed amount can make the warning go away without a
      // submit. Until a first match, asked is undefined and nothing is drawn.
      const duplicate = asked && find([asked.payment], asked.claims, entered);
      return (
        duplicate && <DuplicateWarning of={duplicate} guestName={guestsById.get(duplicate.payment.guestId)?.fullName} />
      );
    },
  };
}
