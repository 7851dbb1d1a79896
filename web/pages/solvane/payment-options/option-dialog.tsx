/*
 * Opens one small form that either adds a payment option to an event or edits an existing one,
 * depending on whether an option is passed in. The option gives the form its starting values, and
 * on submit they go out signed, as a PUT for that option or as a POST to the event's list. The
 * event's params come from withWorkspace, so callers pass only the option.
 */
import type { PaymentOption } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import { EVENT_WORDS, methodOptions } from '../words.ts';

/**
 * Also handed to editedRecord, so a stored row is turned into the same shape as the form. Without
 * an option it gives 'mpesa' and two empty texts.
 */
const valuesOf = (option?: PaymentOption) => ({
  method: option?.method ?? 'mpesa',
  accountName: option?.accountName ?? '',
  accountNumber: option?.accountNumber ?? '',
});

export const showPaymentOption = withWorkspace(({ params }, option?: PaymentOption) =>
  openFormDialog({
    title: lang('Payment option', 'Njia ya malipo'),
    size: 'small',
    initial: valuesOf(option),
    record: editedRecord(
      () => eventData.rows('GET /solvane/events/:eventId/payment-options', 'paymentOptions', { params }),
      'id',
      option,
      valuesOf,
      { together: ['method', 'accountNumber'] },
    ),
    // The option given at opening picks the request, so an edit that changes the method or number
    // still updates the same id.
    submit: (values) =>
      option
        ? eventData.call('PUT /solvane/events/:eventId/payment-options/:optionId', {
            params: { ...params, optionId: option.id },
            body: signed(values),
          })
        : eventData.call('POST /solvane/events/:eventId/payment-options', { params, body: signed(values) }),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <SelectField field={fields.method} label={WORDS.method()} options={methodOptions()} />
        <TextField field={fields.accountName} label={lang('Account name', 'Jina la akaunti')} required />
        <TextField
          field={fields.accountNumber}
          label={lang('Account or phone number', 'Namba ya akaunti au simu')}
          required
        />
      </>
    ),
  }),
);
