import { useEffect, useRef, useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { Claim } from '#contract/solvane/event.ts';
import { balanceOf, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { eventData, readClaims, readPayments, signed, withWorkspace } from '../event-data.ts';
import { DeclaredTotalNotice } from '../family/declared-total.tsx';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { AmountChips } from './amount-chips.tsx';
import { holderPatch, paymentRecorderName } from './holders.ts';
import { PaymentDetails, useGuestOptions } from './payment-fields.tsx';
import {
  amountChips,
  findApprovedReport,
  findListedTotal,
  findSameDayDuplicate,
  modeOf,
  type PaymentMode,
} from './payment-rules.ts';

interface Values {
  guestId: string;
  amountTzs: number | null;
  mode: PaymentMode;
  method: string;
  paidAt: string;
  holder: string;
  notes: string;
}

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

interface Duplicate {
  payment: Payment;
  reason: keyof typeof REASONS;
}

function DuplicateWarning({ of: { payment, reason }, guestName }: { of: Duplicate; guestName: string | undefined }) {
  const box = useRef<HTMLDivElement>(null);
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
      </Notice>
    </div>
  );
}

function PaymentDialog({ workspace, guestId, close }: InEvent & { guestId: string; close: () => void }) {
  const { params, guests, guestsById } = workspace;
  const [warned, setWarned] = useState<{ payment: Payment; claims: Claim[] }>();
  const amountBox = useRef<HTMLInputElement>(null);
  function duplicateIn(payments: readonly Payment[], claims: readonly Claim[], values: Values): Duplicate | undefined {
    const entered = { ...values, amountTzs: values.amountTzs ?? 0 };
    const sameDay = findSameDayDuplicate(payments, entered);
    if (sameDay) return { payment: sameDay, reason: 'sameDay' };
    const reported = findApprovedReport(payments, claims, guestsById.get(values.guestId), entered);
    if (reported) return { payment: reported, reason: 'reported' };
    const listed = findListedTotal(payments, entered);
    return listed && { payment: listed, reason: 'listed' };
  }

  const form = useForm<Values, unknown>({
    initial: { guestId, amountTzs: null, mode: '', method: 'mpesa', paidAt: today(), holder: '', notes: '' },
    validate: ({ amountTzs, mode }) => ({
      amountTzs: !amountTzs && EVENT_WORDS.enterAmount(),
      mode:
        Boolean(amountTzs) &&
        !mode &&
        lang('Say whether this finishes their contribution.', 'Chagua kama malipo haya yanakamilisha mchango wake.'),
    }),
    async submit(values) {
      const [payments, claims] = await Promise.all([readPayments(params), readClaims(params)]);
      if (!payments.ok) return payments;
      if (!claims.ok) return claims;
      const duplicate = duplicateIn(payments.data, claims.data, values);
      if (duplicate && duplicate.payment.id !== warned?.payment.id) {
        setWarned({ payment: duplicate.payment, claims: claims.data });
        return undefined;
      }
      const { holder, mode, amountTzs, paidAt, ...rest } = values;
      const body = {
        ...rest,
        ...holderPatch(holder),
        amountTzs: amountTzs ?? 0,
        paidAt: paidAt || undefined,
        markPaidFull: mode === 'full',
      };
      return eventData.call('POST /solvane/events/:eventId/payments', { params, body: signed(body) });
    },
    onSaved() {
      close();
      toast(EVENT_WORDS.saved());
    },
  });
  const { fields, values } = form;
  const guest = guestsById.get(values.guestId);
  const balance = guest ? balanceOf(guest) : 0;
  const warning = warned && duplicateIn([warned.payment], warned.claims, values);

  const setAmount = (amountTzs: number | null) =>
    form.set({ amountTzs, mode: modeOf(guestsById.get(form.values.guestId), amountTzs) });

  function offerBalance(mode: PaymentMode) {
    if (balance > 0) form.set({ amountTzs: balance });
    if (mode === 'partial') requestAnimationFrame(() => amountBox.current?.select());
  }

  return (
    <FormDialog
      form={form}
      title={EVENT_WORDS.recordPayment()}
      submitLabel={warning && lang('Record it anyway', 'Rekodi hata hivyo')}
    >
      <PickerField
        field={fields.guestId}
        label={EVENT_WORDS.guest()}
        options={useGuestOptions(guests)}
        onChange={() => setAmount(form.values.amountTzs)}
        hint={
          guest &&
          dotted(
            formatPhone(guest.phone),
            `${EVENT_WORDS.pledged()} ${formatMoney(pledgeOf(guest))}`,
            `${EVENT_WORDS.paid()} ${formatMoney(paidOf(guest))}`,
            `${WORDS.balance()} ${formatMoney(balance)}`,
          )
        }
        required
        wide
      />
      <MoneyField
        field={fields.amountTzs}
        nullable
        required={EVENT_WORDS.enterAmount()}
        label={values.mode === 'partial' ? lang('Amount paid now', 'Kiasi kinacholipwa sasa') : WORDS.amount()}
        inputRef={amountBox}
        autoFocus={Boolean(guestId)}
        onChange={setAmount}
        wide
      />
      <AmountChips
        chips={amountChips(balance, lang('Full balance', 'Salio lote'))}
        amount={values.amountTzs}
        onPick={(share) => {
          setAmount(share);
          amountBox.current?.focus();
        }}
      />
      <RadioField
        field={fields.mode}
        aria-label={lang('Kind of payment', 'Aina ya malipo')}
        layout="row"
        options={[
          { value: 'full', label: lang('Full payment', 'Malipo kamili') },
          { value: 'partial', label: lang('Part payment', 'Malipo ya sehemu') },
        ]}
        onChange={offerBalance}
        wide
      />
      <PaymentDetails workspace={workspace} fields={fields} />
      <DeclaredTotalNotice workspace={workspace} guestId={values.guestId} />
      {warning && <DuplicateWarning of={warning} guestName={guestsById.get(warning.payment.guestId)?.fullName} />}
    </FormDialog>
  );
}

export const showPayment = withWorkspace((workspace, guestId?: string) =>
  openDialog((close) => <PaymentDialog workspace={workspace} guestId={guestId ?? ''} close={close} />),
);
