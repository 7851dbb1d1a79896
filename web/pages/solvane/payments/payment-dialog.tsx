/*
 * Records a new payment for a guest while keeping the amount and the full-or-part choice in step.
 * Typing an amount or picking a chip sets the mode through modeOf, picking a mode offers the
 * guest's balance as the amount, and changing the guest works out both afresh. On submit the entry
 * passes the duplicate question, which may hold it for a round, and is then posted. Saving closes
 * the dialog and shows a toast.
 */
import { useRef, useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { balanceOf, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import { DeclaredTotalNotice } from '../family/declared-total.tsx';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { AmountChips } from './amount-chips.tsx';
import { enteredIn, useDuplicateQuestion } from './duplicate-question.tsx';
import { holderPatch } from './holders.ts';
import { PaymentDetails, useGuestOptions } from './payment-fields.tsx';
import { amountChips, modeOf, type PaymentMode } from './payment-rules.ts';

interface Values {
  guestId: string;
  amountTzs: number | null;
  mode: PaymentMode;
  method: string;
  paidAt: string;
  holder: string;
  notes: string;
}

function PaymentDialog({ workspace, guestId, close }: InEvent & { guestId: string; close: () => void }) {
  const { params, guests, guestsById } = workspace;
  const question = useDuplicateQuestion(workspace);
  const amountBox = useRef<HTMLInputElement>(null);
  const form = useForm<Values, unknown>({
    initial: { guestId, amountTzs: null, mode: '', method: 'mpesa', paidAt: today(), holder: '', notes: '' },
    // The mode is asked for only once there is an amount, so an empty form does not complain of
    // both. Zero counts as no amount.
    validate: ({ amountTzs, mode }) => ({
      amountTzs: !amountTzs && EVENT_WORDS.enterAmount(),
      mode:
        Boolean(amountTzs) &&
        !mode &&
        lang('Say whether this finishes their contribution.', 'Chagua kama malipo haya yanakamilisha mchango wake.'),
    }),
    async submit(values) {
      const asks = await question.asks(enteredIn(values));
      if (!asks.ok) return asks;
      // Nothing is posted in this round; the warning appears and another submit answers it.
      if (asks.data) return undefined;
      // The mode is not sent itself but becomes markPaidFull. With no earlier key to compare,
      // holderPatch adds no fields for an empty holder.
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
  // Made in useState's initialiser, so the same fill-in serves the dialog for as long as it is
  // open.
  const [fillAmount] = useState(() => createFillIn<number | null>());
  const guest = guestsById.get(values.guestId);
  const balance = guest ? balanceOf(guest) : 0;
  const warning = question.warningFor(enteredIn(values));

  // The mode is worked out again with each amount, so a choice made earlier may be replaced.
  const setAmount = (amountTzs: number | null) =>
    form.set({ amountTzs, mode: modeOf(guestsById.get(form.values.guestId), amountTzs) });

  function offer(share: number) {
    // Emptied before the fill, so that an amount typed earlier does not stand in the way of the
    // offered one.
    fields.amountTzs.value = null;
    fillAmount(fields.amountTzs, share);
  }

  function offerBalance(mode: PaymentMode) {
    // With nothing owed, or no guest picked, the amount already entered stays.
    if (balance > 0) offer(balance);
    // Waits for the next frame so that the offered balance is in the box before it is selected;
    // typing then replaces it with the part being paid.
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
        ofPeople
        onChange={() => {
          const next = guestsById.get(form.values.guestId);
          // Clearing the guest leaves the amount and mode as they are.
          if (!next) return;
          // One guest's balance is not offered for another. A full payment takes over the next one's.
          const owed = form.values.mode === 'full' ? balanceOf(next) : 0;
          fillAmount(fields.amountTzs, owed > 0 ? owed : null);
          // Comes after the fill, so the mode is judged by the new guest and by the amount that
          // now stands in the form.
          setAmount(form.values.amountTzs);
        }}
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
          offer(share);
          // offer changes the amount alone, so the mode has to be brought up to date here.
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
      {warning}
    </FormDialog>
  );
}

/**
 * Without a guest id the picker starts empty; with one, the amount box takes the focus.
 */
export const showPayment = withWorkspace((workspace, guestId?: string) =>
  openDialog((close) => <PaymentDialog workspace={workspace} guestId={guestId ?? ''} close={close} />),
);
