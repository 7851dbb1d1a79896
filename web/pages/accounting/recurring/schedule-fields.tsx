/*
 * Draws the inputs for a schedule's cycle, date, emailing and copy addresses, and finds what is
 * wrong with them. ScheduleFields splits one composite form field into a field per setting and
 * attaches problemOf to them, so a form that embeds it needs no checks of its own for these.
 * CopyFields is the part for the two address lists and also stands alone in a dialog that brings
 * its own validation.
 */
import { useContext, useMemo } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { type Field, type Fields, fieldsOf } from '#ui/form/field.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { copyAddressProblem } from './copy-addresses.ts';
import { billingCycles, type ScheduleValues } from './schedule-values.ts';

/**
 * Gives the message for one setting, or undefined when there is nothing to report. Only the two
 * address lists and the number of days are checked here.
 */
function problemOf(name: keyof ScheduleValues, values: ScheduleValues): string | undefined {
  if (name === 'cc' || name === 'bcc') return copyAddressProblem(values[name]);
  // An empty number counts as 0, which is below the range: null, 0, 366 and 1.5 are refused, while
  // 1 and 365 pass.
  const days = values.customDays ?? 0;
  if (name !== 'customDays' || (Number.isInteger(days) && days >= 1 && days <= 365)) return undefined;
  return lang(
    'Custom frequency needs a number of days between 1 and 365.',
    'Mzunguko maalum unahitaji idadi ya siku kati ya 1 na 365.',
  );
}

export function CopyFields({ fields }: { fields: Fields<Pick<ScheduleValues, 'cc' | 'bcc'>> }) {
  const look = {
    class: 'is-double',
    autoComplete: 'off',
    placeholder: lang('Separate addresses with commas', 'Tenganisha anwani kwa koma'),
  };
  return (
    <>
      <TextField {...look} field={fields.cc} label="CC" />
      <TextField {...look} field={fields.bcc} label="BCC" />
    </>
  );
}

interface ScheduleFieldsProps {
  field: Field<ScheduleValues>;
  /** A stored schedule always has a next billing day. */
  isStored?: boolean;
  /** False for bills, which go to nobody. */
  sends?: boolean;
}

/** A schedule's settings. They check themselves, in whichever form they stand. */
export function ScheduleFields({ field, isStored, sends = true }: ScheduleFieldsProps) {
  // Outside a form there is no context, and then no problem is reported.
  const form = useContext(FormContext);
  // Problems stay hidden until the form was attempted, so a user isn't corrected while still
  // filling it in. The callback reads `attempted` and `field.value` when it is called, which is
  // why `field` is the only dependency that rebuilds the fields.
  const fields = useMemo(
    () => fieldsOf(field, (name) => (form?.attempted.value ? problemOf(name, field.value) : undefined)),
    [field],
  );
  return (
    <>
      <SelectField field={fields.billingCycle} label={lang('Billing cycle', 'Mzunguko')} options={billingCycles()} />
      {fields.billingCycle.value === 'custom' && (
        <NumberField field={fields.customDays} label={lang('Every (days)', 'Kila (siku)')} nullable />
      )}
      <DateField
        field={fields.billingDate}
        label={isStored ? lang('Next billing date', 'Tarehe inayofuata') : lang('Start date', 'Tarehe ya kuanza')}
        required={isStored && lang('Choose the next billing date.', 'Chagua tarehe inayofuata ya kutoa ankara.')}
        hint={!isStored && lang('Leave empty to follow the document’s date.', 'Acha wazi kufuata tarehe ya hati.')}
      />
      {sends && (
        <>
          <SwitchField
            field={fields.autoSend}
            label={lang('Email each new invoice to the customer', 'Tuma kila ankara mpya kwa mteja')}
            wide
          />
          <CopyFields fields={fields} />
        </>
      )}
    </>
  );
}
