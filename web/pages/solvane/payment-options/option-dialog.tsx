import type { PaymentOption } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { editOfStored, eventData, signed, withWorkspace } from '../event-data.ts';
import { EVENT_WORDS, methodOptions } from '../words.ts';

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
    async submit(values) {
      if (!option) {
        return eventData.call('POST /solvane/events/:eventId/payment-options', { params, body: signed(values) });
      }
      const listed = eventData.rows('GET /solvane/events/:eventId/payment-options', 'paymentOptions', {
        params,
        cache: 'reload',
      });
      const edit = await editOfStored(listed, option, valuesOf, values);
      if (!edit.ok) return edit;
      return eventData.call('PUT /solvane/events/:eventId/payment-options/:optionId', {
        params: { ...params, optionId: option.id },
        body: signed(edit.data.values),
      });
    },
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
