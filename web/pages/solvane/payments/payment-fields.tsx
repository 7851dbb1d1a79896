/*
 * Supplies the fields shared by the forms for recording and editing a payment, and the lists of
 * guests and holders to pick from. The guest list is built from the guests already at hand. The
 * holder list is fetched through a load function given to the picker, which reads committees and
 * admins and merges them through holderItems.
 */
import { useMemo } from 'preact/hooks';
import { formatPhone } from '#contract/phone-number.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { committeeData, eventAdmins, type Workspace } from '../event-data.ts';
import { EVENT_WORDS, methodOptions } from '../words.ts';
import { holderItems, paymentCollectorName } from './holders.ts';

/**
 * The list is rebuilt only when the guests array is another one, not at each keystroke. Callers
 * use this hook inside their JSX, so that picker must not be drawn conditionally.
 */
export function useGuestOptions(guests: readonly Guest[]) {
  return useMemo(
    () =>
      guests.map(({ id, fullName, phone = '' }) => ({
        value: id,
        label: fullName,
        sub: formatPhone(phone),
        keywords: phone,
        phone,
      })),
    [guests],
  );
}

async function loadHolders({ guestsById }: Workspace): Promise<Result<Option[]>> {
  // The two reads run side by side. Both must succeed for a list to come back, and if both fail
  // the committees' failure is returned.
  const [committees, admins] = await Promise.all([committeeData.load(), eventAdmins.load()]);
  if (!committees.ok) return committees;
  return admins.ok ? succeed(holderItems(committees.data.members, admins.data, guestsById)) : admins;
}

interface PaymentDetailsProps {
  workspace: Workspace;
  /**
   * Names only the four shared fields, so forms with more of them can pass their own set.
   */
  fields: Fields<{ method: string; paidAt: string; holder: string; notes: string }>;
  payment?: Payment;
}

/** How and when the money came, and who has it now. */
export function PaymentDetails({ workspace, fields, payment }: PaymentDetailsProps) {
  // For an existing payment the holder's name is taken from the payment and the guests, so
  // valueLabel does not depend on loadHolders having run. A new payment has no such label.
  return (
    <>
      <SelectField field={fields.method} label={WORDS.method()} options={methodOptions()} />
      <DateField field={fields.paidAt} label={WORDS.date()} />
      <PickerField
        field={fields.holder}
        label={EVENT_WORDS.heldBy()}
        placeholder={lang('Search an admin or kamati leader…', 'Tafuta msimamizi au kiongozi wa kamati…')}
        load={() => loadHolders(workspace)}
        ofPeople
        valueLabel={payment && paymentCollectorName(payment, workspace.guestsById)}
        wide
      />
      <TextField field={fields.notes} label={WORDS.notes()} wide />
    </>
  );
}
