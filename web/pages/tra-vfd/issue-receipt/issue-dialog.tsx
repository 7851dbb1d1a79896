/*
 * Leads the user through issuing a receipt by hand. It loads the device profiles, needs at least
 * one connected device, opens the form and then tells whether the receipt was filed or only saved.
 * Without a device it turns to the device registration instead. The check of the lines and the
 * request both pass through filledLines, so the lines that are checked are the lines that are
 * sent.
 */
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import type { FiscalReceipt, ReceiptLine } from '#contract/fiscal/receipt.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { connectedProfiles, deviceProfiles, providerName } from '../devices/device-data.ts';
import { recordStatus } from '../receipts/receipt-rows.ts';
import { CustomerFields } from './customer-fields.tsx';
import { ReceiptLines } from './receipt-lines.tsx';
import { blankLine, filledLines, receiptRequest, type ReceiptValues } from './receipt-values.ts';

/**
 * The chosen value is sent as the channel unless a provider code is typed, which takes its place
 * in paymentOf.
 */
const CHANNELS = [
  { value: 'MPESA', label: 'M-Pesa' },
  { value: 'TIGOPESA', label: 'Tigo Pesa' },
  { value: 'AIRTELMONEY', label: 'Airtel Money' },
  { value: 'HALOPESA', label: 'HaloPesa' },
];

/**
 * The keys are the payment types that go into the request. EMONEY is also compared by name in
 * PaymentFields and in paymentOf, so it must be the same in all three.
 */
const methods = vocabulary({
  CASH: PAID_BY.cash,
  EMONEY: PAID_BY.mobileMoney,
  CCARD: PAID_BY.card,
  CHEQUE: PAID_BY.cheque,
  INVOICE: PAID_BY.credit,
});

/**
 * Gives the message to show, or false when the lines are good. Untouched rows are dropped first: a
 * single blank row leaves no lines and gets the first message. A row with a price of 500 and no
 * description is kept and gets the second.
 */
function linesProblem(typed: ReceiptLine[]): string | false {
  const lines = filledLines(typed);
  if (lines.length === 0) return lang('Add at least one line.', 'Ongeza angalau mstari mmoja.');
  return (
    lines.some(({ description, quantity, unitPrice }) => !description.trim() || quantity <= 0 || unitPrice <= 0) &&
    lang('Each line needs a description, a quantity and a price.', 'Kila mstari unahitaji maelezo, idadi na bei.')
  );
}

/**
 * The channel, code and reference boxes exist only while EMONEY is chosen. For the other types
 * paymentOf leaves those values out of the request.
 */
function PaymentFields({ fields }: { fields: Fields<ReceiptValues> }) {
  return (
    <FormGrid columns={4}>
      <SelectField
        id="rf-pay"
        field={fields.paymentType}
        label={lang('Paid by', 'Njia ya malipo')}
        options={methods.options()}
      />
      {fields.paymentType.value === 'EMONEY' && (
        <>
          <SelectField
            id="rf-emoney-channel"
            field={fields.channel}
            label={lang('Channel', 'Mtandao')}
            options={CHANNELS}
          />
          <TextField
            id="rf-emoney-code"
            field={fields.providerCode}
            label={lang('Or provider code', 'Au msimbo wa mtandao')}
          />
          <TextField
            id="rf-emoney-ref"
            field={fields.transactionReference}
            label={lang('Transaction ref.', 'Namba ya muamala')}
            required={lang('Enter the transaction reference.', 'Weka namba ya muamala.')}
          />
        </>
      )}
    </FormGrid>
  );
}

/**
 * The caller takes an empty result to mean that no receipt was issued. The profile id passed in is
 * the device selected at first, and the user can change it to another from the list.
 */
function askForReceipt(profileId: string, devices: DeviceProfile[]) {
  return openFormDialog<ReceiptValues, FiscalReceipt>({
    title: lang('Issue Receipt', 'Toa Risiti'),
    description: lang(
      'Filed with TRA at once. It does not enter the sale in your books.',
      'Huwasilishwa TRA papo hapo. Haiingizi mauzo kwenye vitabu vyako.',
    ),
    size: 'large',
    columns: 3,
    submitLabel: lang('Issue Receipt', 'Toa Risiti'),
    initial: {
      profileId,
      customerName: '',
      customerTin: '',
      lines: [blankLine()],
      paymentType: 'CASH',
      channel: 'MPESA',
      providerCode: '',
      transactionReference: '',
    },
    // The problem is keyed by the field it belongs to, and false stands for no problem.
    validate: ({ lines }) => ({ lines: linesProblem(lines) }),
    // The request is built at the moment of submitting, so the payment amount comes from the lines
    // as they then stand.
    submit: (values) => companyData.call('POST /tra-vfd/receipts', { body: receiptRequest(values) }),
    body: ({ fields }) => (
      <>
        <SelectField
          id="rf-profile"
          field={fields.profileId}
          label={lang('Device', 'Kifaa')}
          options={devices.map((device) => ({
            value: device.profileId,
            label: device.displayName || providerName(device),
          }))}
        />
        <CustomerFields fields={fields} />
        <ReceiptLines field={fields.lines} />
        <PaymentFields fields={fields} />
      </>
    ),
  });
}

export async function openIssueReceiptModal(): Promise<void> {
  const profiles = await forDialog(deviceProfiles.load());
  // No result at all ends the action silently, while a failed read is explained to the user.
  if (!profiles) return;
  if (!profiles.ok) return toast(failureText(profiles), 'error');
  const devices = connectedProfiles(profiles.data);
  // Looking at the first element covers the empty list and lets the code below use it as the
  // starting device.
  if (!devices[0]) {
    toast(
      lang('Connect a VFD device before issuing a receipt.', 'Unganisha kifaa cha VFD kabla ya kutoa risiti.'),
      'warning',
    );
    // Runs the action by the name it is registered under in main.ts. Its promise is not awaited,
    // so this function ends while that dialog may still be open.
    return void runPageAction('openRegisterDeviceModal');
  }

  const receipt = await askForReceipt(devices[0].profileId, devices);
  if (!receipt) return;
  showSection('receipts');
  // A receipt can be saved without having reached TRA, so the record's own status decides between
  // the success and the warning.
  if (recordStatus(receipt) === 'completed') toast(lang('Receipt filed with TRA', 'Risiti imewasilishwa TRA'));
  else
    toast(
      lang('Receipt saved, but not yet filed with TRA.', 'Risiti imehifadhiwa, lakini bado haijafika TRA.'),
      'warning',
    );
}
