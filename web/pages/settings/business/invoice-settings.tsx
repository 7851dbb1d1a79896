/*
 * Edits how invoices are numbered, what a new one starts with and how it is sent. Loading and
 * saving go through readInvoiceDefaults and writeInvoiceDefaults, so this screen knows no setting
 * keys for its values. While the user types, the current values feed the preview of the next
 * reference and the list of payment terms. The counter is the one field checked before saving.
 */
import { documentReference } from '#contract/accounting/invoice-numbering.ts';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingsForm } from '../frame/settings-form.tsx';
import { DUE_ON_RECEIPT, isBlankOrPositive, readInvoiceDefaults, writeInvoiceDefaults } from './document-defaults.ts';

/**
 * The stored value is the English text, such as "Net 30", whichever language is shown; just the
 * label is translated. A company that switches language therefore keeps the same terms.
 */
function termOptions(stored: string) {
  const offered = [
    { value: DUE_ON_RECEIPT, label: lang('Due on Receipt', 'Lipa ukipokea') },
    ...[7, 14, 15, 30, 45, 60, 90].map((days) => ({
      value: `Net ${days}`,
      label: lang(`Net ${days}`, `Siku ${days}`),
    })),
  ];
  // Terms outside the list, for example "Net 21", are added as a plain string at the end. Without
  // that the select would have no option matching its own value.
  return offered.some(({ value }) => value === stored) ? offered : [...offered, stored];
}

/**
 * Shows the reference that the typed prefix and counter would give, dated today, before anything
 * is saved.
 */
function nextReferenceHint(prefix: string, nextNumber: string): string {
  const counter = Number.parseInt(nextNumber, 10);
  // Written as a negated >= so that NaN lands here as well: an empty field parses to NaN, and NaN
  // < 1 would be false. The texts "0" and "-3" get the same hint, and validate then refuses them
  // on saving.
  if (!(counter >= 1)) return lang('Leave empty to number automatically.', 'Acha wazi ili namba ziwekwe zenyewe.');
  // A blank prefix is previewed as INV-, the same fallback that writeInvoiceDefaults saves. Change
  // both together, or the hint will promise a reference that differs from the saved one.
  return lang('Next invoice: ', 'Ankara inayofuata: ') + documentReference(prefix.trim() || 'INV-', today(), counter);
}

/**
 * writeInvoiceDefaults is handed over as it is, and takes the form's values first and the values
 * as opened second; the second lets it leave an untouched counter alone. validate gives false for
 * an accepted number and the message for a refused one, and a blank number is accepted. The hint
 * and the terms read values, the current state of the form, while the inputs are bound through
 * fields.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Invoices', 'Ankara')}
      description={lang(
        'How invoices are numbered, and what a new one starts with.',
        'Jinsi ankara zinavyopewa namba, na ankara mpya inaanza na nini.',
      )}
    >
      <SettingsForm
        read={readInvoiceDefaults}
        write={writeInvoiceDefaults}
        validate={({ nextNumber }) => ({
          nextNumber:
            !isBlankOrPositive(nextNumber) &&
            lang('Next invoice number must be at least 1.', 'Namba ya ankara inayofuata iwe angalau 1.'),
        })}
        success={lang('Invoice settings saved.', 'Mipangilio ya ankara imehifadhiwa.')}
        failure={{
          fallback: lang('Failed to save invoice settings.', 'Imeshindwa kuhifadhi mipangilio ya ankara.'),
          unreachable: lang(
            'Network error saving invoice settings.',
            'Hitilafu ya mtandao katika kuhifadhi mipangilio ya ankara.',
          ),
        }}
      >
        {({ fields, values }) => (
          <>
            <FieldSet legend={lang('Numbering', 'Namba')}>
              <TextField id="inv-prefix" field={fields.prefix} label={lang('Prefix', 'Kiambishi')} placeholder="INV-" />
              <TextField
                id="inv-next-number"
                inputMode="numeric"
                field={fields.nextNumber}
                label={lang('Next number', 'Namba inayofuata')}
                hint={nextReferenceHint(values.prefix, values.nextNumber)}
              />
              <SwitchField
                wide
                id="inv-auto-increment"
                field={fields.autoIncrement}
                label={lang('Raise the number after each invoice', 'Ongeza namba baada ya kila ankara')}
              />
            </FieldSet>
            <FieldSet legend={lang('New invoices', 'Ankara mpya')}>
              <SelectField
                id="inv-payment-terms"
                field={fields.terms}
                label={lang('Payment terms', 'Masharti ya malipo')}
                options={termOptions(values.terms)}
              />
              <TextAreaField
                id="inv-default-notes"
                field={fields.notes}
                label={lang('Default notes', 'Maelezo ya kawaida')}
              />
            </FieldSet>
            <FieldSet legend={lang('Sending', 'Utumaji')} columns={1}>
              <SwitchField
                id="inv-attach-pdf"
                field={fields.attachPdf}
                label={lang('Attach the PDF to emails', 'Ambatisha PDF kwenye barua pepe')}
              />
              <SwitchField
                id="inv-enable-e-invoicing"
                field={fields.eInvoicing}
                label={lang('Electronic invoicing', 'Ankara za kielektroniki')}
              />
              <SwitchField
                id="inv-tra-fiscal-auto-attach"
                field={fields.attachFiscalReceipt}
                label={lang('Attach the TRA fiscal receipt', 'Ambatisha risiti ya TRA')}
              />
            </FieldSet>
          </>
        )}
      </SettingsForm>
    </Screen>
  );
}
