import type { Signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { BookingRequest } from '#contract/fleet/portal-requests.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { depositMethods, deskRefusals, identityDocuments } from './rental-terms.ts';

export type Hirer = Pick<BookingRequest, 'customerName' | 'phone' | 'email' | 'depositMethod' | 'kycDocuments'>;

const BLANK = {
  customerName: '',
  phone: '',
  email: '',
  depositMethod: 'mobile_money',
  documentType: 'driver_license',
  documentNumber: '',
  expiryDate: '',
  documentRef: '',
};

export type HirerDetails = typeof BLANK;

export interface BookingFormProps {
  /** What is known of a hirer who has signed in. */
  hirer?: Partial<Pick<typeof BLANK, 'customerName' | 'phone' | 'email'>> | undefined;
  /** What was typed for an earlier search or vehicle. */
  typed: Signal<HirerDetails | undefined>;
  book: (hirer: Hirer) => Promise<Result>;
}

export function BookingForm({ hirer, typed, book }: BookingFormProps) {
  const form = useForm({
    initial: typed.peek() ?? { ...BLANK, ...hirer },
    submit: ({ customerName, phone, email, depositMethod, ...document }) =>
      book({ customerName, phone, email, depositMethod, kycDocuments: [document] }),
    failure: { fallback: lang('Booking failed.', 'Imeshindwa kuweka nafasi.'), codes: deskRefusals() },
  });
  useEffect(() => () => void (typed.value = form.values), []);
  const { fields } = form;
  return (
    <Form
      form={form}
      columns={1}
      footer={<SubmitButton of={form}>{lang('Request booking', 'Omba nafasi')}</SubmitButton>}
    >
      <TextField label={lang('Full name', 'Jina kamili')} field={fields.customerName} autoComplete="name" required />
      <TextField label={WORDS.phone()} field={fields.phone} type="tel" autoComplete="tel" required />
      <TextField label={WORDS.email()} field={fields.email} type="email" autoComplete="email" />
      <SelectField
        label={lang('Deposit by', 'Dhamana kwa')}
        field={fields.depositMethod}
        options={depositMethods.options()}
      />
      <SelectField
        label={lang('Identity document', 'Kitambulisho')}
        field={fields.documentType}
        options={identityDocuments.options()}
      />
      <TextField label={lang('Document number', 'Namba ya kitambulisho')} field={fields.documentNumber} />
      <DateField label={lang('Expires on', 'Kinaisha tarehe')} field={fields.expiryDate} />
      <TextField label={lang('Link to a copy (optional)', 'Kiungo cha nakala (hiari)')} field={fields.documentRef} />
    </Form>
  );
}
