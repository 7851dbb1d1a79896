/*
 * Changes or deletes one recorded payment from a single form, which requires a reason for either.
 * Both ways run through form.submit, and a ref set by the delete button tells the submit handler
 * which request to make. A change is first put to the duplicate question, which may hold it for a
 * round; a deletion skips that. Saving closes the dialog and shows a toast.
 */
import { useRef } from 'preact/hooks';
import { calendarDay } from '#contract/calendar-day.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { methodKey, type Payment } from '#contract/solvane/payment.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import { DeclaredTotalNotice } from '../family/declared-total.tsx';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { enteredIn, useDuplicateQuestion } from './duplicate-question.tsx';
import { holderKey, holderPatch, paymentRecorderName } from './holders.ts';
import { PaymentDetails, useGuestOptions } from './payment-fields.tsx';

interface Values {
  guestId: string;
  amountTzs: number | null;
  method: string;
  paidAt: string;
  holder: string;
  notes: string;
  /**
   * Starts empty at each opening; it goes along with a change, and is the only value sent with a
   * deletion.
   */
  reason: string;
}

/**
 * Turns a payment into what the fields edit: paidAt becomes a calendar day, the holder becomes one
 * key, and a method without a key falls back to 'mpesa'.
 */
const valuesOf = (payment: Payment): Values => ({
  guestId: payment.guestId,
  amountTzs: payment.amountTzs,
  method: methodKey(payment.method) || 'mpesa',
  paidAt: calendarDay(payment.paidAt),
  holder: holderKey(payment),
  notes: payment.notes ?? '',
  reason: '',
});

function EditPaymentDialog({ workspace, payment, close }: InEvent & { payment: Payment; close: () => void }) {
  const params = { ...workspace.params, paymentId: payment.id };
  // A ref and not state: deletePayment sets it and submits at once, and a state change would not
  // be seen before the next render.
  const isDeleting = useRef(false);
  // The payment is passed as the one being corrected, so that findDuplicate gets it with each
  // check.
  const question = useDuplicateQuestion(workspace, payment);
  const form = useForm<Values, unknown>({
    initial: valuesOf(payment),
    choice: () => isDeleting.current,
    record: editedRecord(
      () => eventData.rows('GET /solvane/events/:eventId/payments', 'payments', { params: workspace.params }),
      'id',
      payment,
      valuesOf,
    ),
    async submit(values, stored) {
      if (isDeleting.current) {
        return eventData.call('DELETE /solvane/events/:eventId/payments/:paymentId', {
          params,
          body: signed({ reason: values.reason }),
        });
      }
      const asks = await question.asks(enteredIn(values));
      // A failed read of payments or claims becomes the outcome of the submit, so the change is
      // not sent unchecked.
      if (!asks.ok) return asks;
      // No request is made in this round; the warning appears and another submit answers it.
      if (asks.data) return undefined;
      // These four are reworked before sending; method, notes and reason go as they are. An
      // emptied guest falls back to the payment's own, an emptied date becomes undefined, and a
      // holder equal to the stored one adds no fields.
      const { holder, guestId, amountTzs, paidAt, ...rest } = values;
      return eventData.call('PATCH /solvane/events/:eventId/payments/:paymentId', {
        params,
        body: signed({
          ...rest,
          guestId: guestId || payment.guestId,
          amountTzs: amountTzs ?? 0,
          paidAt: paidAt || undefined,
          ...holderPatch(holder, stored.holder),
        }),
      });
    },
    onSaved() {
      close();
      toast(EVENT_WORDS.saved());
    },
  });
  const { fields } = form;
  // Follows the values as they are typed, and its presence also turns the submit label into the
  // 'Save anyway' wording.
  const warning = question.warningFor(enteredIn(form.values));
  const recorder = paymentRecorderName(payment);

  // The flag must be set before the submit and cleared after it. If a missing reason stops the
  // deletion, the cleared flag lets the next ordinary submit be a change again.
  async function deletePayment() {
    isDeleting.current = true;
    await form.submit();
    isDeleting.current = false;
  }

  return (
    <FormDialog
      form={form}
      title={lang('Edit payment', 'Hariri malipo')}
      description={recorder && `${EVENT_WORDS.recordedBy()} ${recorder}`}
      submitLabel={warning && lang('Save anyway', 'Hifadhi hata hivyo')}
      busyLabel={WORDS.saving()}
      footer={
        <Button variant="danger" disabled={form.busy.value} onClick={deletePayment}>
          {WORDS.delete()}
        </Button>
      }
    >
      <PickerField
        field={fields.guestId}
        label={EVENT_WORDS.guest()}
        options={useGuestOptions(workspace.guests)}
        ofPeople
        hint={formatPhone(workspace.guestsById.get(form.values.guestId)?.phone)}
      />
      <MoneyField
        field={fields.amountTzs}
        nullable
        label={WORDS.amount()}
        required={EVENT_WORDS.enterAmount()}
        autoFocus
      />
      <PaymentDetails workspace={workspace} fields={fields} payment={payment} />
      <DeclaredTotalNotice workspace={workspace} guestId={form.values.guestId} />
      <TextField
        field={fields.reason}
        label={WORDS.reason()}
        hint={lang(
          'Shown to the other admins in the activity trail.',
          'Wasimamizi wengine wataiona kwenye orodha ya shughuli.',
        )}
        required={lang(
          'Say why this payment is changed or deleted.',
          'Eleza kwa nini malipo haya yanabadilishwa au kufutwa.',
        )}
        wide
      />
      {warning}
    </FormDialog>
  );
}

/**
 * Looks only among the workspace's loaded payments; an id that is not there opens nothing.
 */
export const showEditPayment = withWorkspace((workspace, paymentId: string) => {
  const payment = workspace.payments.find(({ id }) => id === paymentId);
  return payment && openDialog((close) => <EditPaymentDialog workspace={workspace} payment={payment} close={close} />);
});
