/*
 * Holds and draws the form in which a hirer requests a vehicle for certain days. useBookingForm
 * owns the values, the sending and the saved draft, while BookingForm only draws the fields, so
 * the typed values do not depend on the form being on screen. The chosen vehicle and days arrive
 * as a prop of BookingForm, which copies them into the form values; submitting reads them from
 * there and not from the prop.
 */
import { useLayoutEffect } from 'preact/hooks';
import type { BookingRequest } from '#contract/fleet/portal-requests.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { keepForm } from '#ui/form/form-draft.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { phoneProblem } from '#ui/form/phone-problem.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { depositMethods, deskRefusals, identityDocuments } from './rental-terms.ts';

/**
 * These keys also define the type of the form's values. A key added here ends up in the identity
 * document that is sent, unless submit picks it out by name.
 */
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

/** The vehicle and the days that a request is for. */
export type Wanted = Omit<BookingRequest, 'customerName' | 'phone' | 'email' | 'depositMethod' | 'kycDocuments'>;

/**
 * Stands in until BookingForm fills in the real choice.
 */
const NOTHING_WANTED: Wanted = { vehicleId: '', pickupAt: '', returnAt: '' };

type BookingValues = typeof BLANK & { wanted: Wanted };
type BookingReply = { booking?: { bookingNumber?: string } };

/**
 * The book function makes the request, so this form does not know the address it goes to. onBooked
 * receives what was requested along with the booking number.
 */
export interface BookingFormOptions {
  /** What is known of a hirer who has signed in. */
  hirer?: Partial<Pick<typeof BLANK, 'customerName' | 'phone' | 'email'>> | undefined;
  book: (request: BookingRequest) => Promise<Result<BookingReply>>;
  onBooked: (wanted: Wanted, bookingNumber: string) => void;
}

/**
 * Lives as long as the desk, so that what was typed outlasts a search. A request keeps nobody from the vehicle: with a
 * corrected number, or for other days, it is another one, whatever became of the first.
 */
export function useBookingForm({ hirer, book, onBooked }: BookingFormOptions): FormState<BookingValues> {
  const form = useForm<BookingValues, BookingReply>({
    initial: { ...BLANK, ...hirer, wanted: NOTHING_WANTED },
    // The phone is the only value checked by this function; BookingForm also marks the name and
    // the phone as required.
    validate: ({ phone }) => ({ phone: phoneProblem(phone) }),
    // Whatever is not named here is gathered into document: documentType, documentNumber,
    // expiryDate and documentRef. It goes out as the single entry of kycDocuments, even when its
    // number was left blank.
    submit: ({ wanted, customerName, phone, email, depositMethod, ...document }) =>
      askOnce(() => book({ ...wanted, customerName, phone, email, depositMethod, kycDocuments: [document] })),
    // A reply without a booking number still counts as booked, so onBooked has to cope with an
    // empty string.
    onSaved: ({ booking }, { wanted }) => onBooked(wanted, booking?.bookingNumber ?? ''),
    failure: { fallback: lang('Booking failed.', 'Imeshindwa kuweka nafasi.'), codes: deskRefusals() },
  });
  // The draft is kept under the hirer's phone, or under the bare prefix when none is known, which
  // keeps the drafts of different hirers apart. The empty dependency list fixes that key at the
  // first render, and stop runs as the cleanup on unmount.
  useLayoutEffect(() => keepForm(form, `rental:${hirer?.phone ?? ''}`).stop, []);
  return form;
}

/**
 * The effect depends on the text of wanted and not on the object, so a parent that passes a new
 * but equal object on each render does not cause another prefill. As a layout effect it runs
 * before the browser paints, so the values match the choice by the time the member sees the form.
 */
export function BookingForm({ form, wanted }: { form: FormState<BookingValues>; wanted: Wanted }) {
  // Choosing a vehicle is no typing that leaving the page would lose.
  useLayoutEffect(() => form.prefill({ wanted }), [JSON.stringify(wanted)]);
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
      <TextField
        label={lang('Link to a copy (optional)', 'Kiungo cha nakala (si lazima)')}
        field={fields.documentRef}
      />
    </Form>
  );
}
