/*
 * Edits the instalment settings: terms for new contracts, late payment and SMS reminders.
 * `SettingsForm` reloads the shared `settings` resource and hands the result to `Fields`, which
 * builds a single form over the whole record and submits it through `saveSettings`. The inputs
 * bind straight to the form's fields, so a new setting needs its place in the record as well as an
 * input here.
 */
import type { InstalmentSettings } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { saveSettings, settings } from './instalment-requests.ts';

/**
 * Limits shared by the day counts: whole numbers from 0 to 3650. The lower end has to stay 0,
 * since "Days late before default" uses 0 to mean never.
 */
const DAYS = { whole: true, min: 0, max: 3650 };

/**
 * `saved` is both the form's starting point and the record handed to `editedSettings`, so the two
 * must be the same loaded copy.
 */
function Fields({ saved }: { saved: InstalmentSettings }) {
  // The mapping returns the stored settings unchanged because they already have the shape of the
  // form's values. If the form ever held a converted value, this mapping would have to convert it
  // in the same way.
  const form = useForm({
    initial: saved,
    record: editedSettings(settings, saved, (stored) => stored),
    submit: saveSettings,
  });
  const { fields } = form;
  // "Days before" is drawn only while the reminder before the due date is ticked. Unticking hides
  // the input but does not clear `reminderDaysBefore` here, so the number is still in the form's
  // values.
  return (
    <Form form={form} submitLabel={lang('Save settings', 'Hifadhi mipangilio')}>
      <FieldSet legend={lang('New contracts', 'Mikataba mipya')} columns={3}>
        <PercentField
          label={lang('Minimum deposit %', 'Awali chini %')}
          hint={lang('Unless the plan has its own', 'Isipokuwa mpango una kiwango chake')}
          field={fields.minimumDepositPercent}
        />
        <MoneyField label={lang('Usual contract fee', 'Ada ya kawaida ya mkataba')} field={fields.processingFee} />
        <CheckboxField label={lang('Require a guarantor', 'Mdhamini ni lazima')} field={fields.requireGuarantor} wide />
      </FieldSet>
      <FieldSet
        legend={lang('Late payment', 'Kuchelewa kulipa')}
        description={lang(
          'A contract keeps the terms it was signed under.',
          'Mkataba unabaki na masharti uliyosainiwa nayo.',
        )}
        columns={3}
      >
        <PercentField
          label={lang('Late fee', 'Ada ya kuchelewa')}
          hint={lang('Once, on the unpaid part of an instalment', 'Mara moja, kwa sehemu ya rejesho isiyolipwa')}
          field={fields.lateFeePercent}
        />
        <NumberField
          label={lang('Days before a late fee', 'Siku kabla ya ada ya kuchelewa')}
          field={fields.lateFeeGraceDays}
          {...DAYS}
        />
        <NumberField
          label={lang('Days late before default', 'Siku za kuchelewa hadi kukiuka mkataba')}
          hint={lang('0 for never', '0 kama haitumiki')}
          field={fields.defaultAfterDays}
          {...DAYS}
        />
      </FieldSet>
      <FieldSet
        legend={lang('Automatic SMS reminders', 'Vikumbusho vya SMS')}
        description={lang('Each reminder uses SMS credits.', 'Kila kikumbusho kinatumia salio la SMS.')}
        columns={3}
      >
        <CheckboxField label={lang('Before the due date', 'Kabla ya siku ya rejesho')} field={fields.remindBeforeDue} />
        <CheckboxField label={lang('On the due date', 'Siku ya rejesho')} field={fields.remindOnDueDate} />
        <CheckboxField label={lang('Weekly while overdue', 'Kila wiki likichelewa')} field={fields.remindWhenOverdue} />
        {fields.remindBeforeDue.value && (
          <NumberField label={lang('Days before', 'Siku ngapi kabla')} field={fields.reminderDaysBefore} {...DAYS} />
        )}
        <TextAreaField
          label={lang('How to pay', 'Jinsi ya kulipa')}
          hint={lang('Added to every reminder', 'Inaongezwa kwenye kila kikumbusho')}
          field={fields.paymentInstructions}
          maxLength={300}
          rows={2}
        />
      </FieldSet>
    </Form>
  );
}

/**
 * The local resource wraps a reload of the shared one. `Loaded` therefore waits for this fresh
 * read instead of showing what `settings` already held, and other users of `settings` get the new
 * values too.
 */
export function SettingsForm() {
  // The whole set is saved, so the form starts from what colleagues have set since the page was opened.
  const current = useResource(() => settings.reload());
  return (
    <Card>
      <Loaded resource={current}>{(saved) => <Fields saved={saved} />}</Loaded>
    </Card>
  );
}
