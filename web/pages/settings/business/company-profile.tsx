/*
 * Edits the company's own details and saves them to more than one place. readProfile turns the
 * stored settings into form text, and SettingsForm saves that text back without the month in which
 * the financial year begins, which has a store of its own. After the save, keep writes that month
 * if it changed and copies the name, contacts and tax numbers into the session's tenant, so that
 * screens reading the session need no reload. A hint under the VAT number depends on what is typed
 * and what is already stored.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { updateTenant } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { monthName } from '#core/time/dates.ts';
import { fiscalStartMonth } from '#core/time/fiscal-year.ts';
import { booksInShillings, CurrencyField } from '#features/currency/currency-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingsForm } from '../frame/settings-form.tsx';

/**
 * The month is text from '1' to '12', to match the values of the select below. With nothing stored
 * the year begins in January.
 */
const yearBegins = () => fiscalStartMonth.read() ?? '1';

/**
 * Builds the form's starting values, and its return type also shapes what keep receives. Two
 * fields are not plain copies of a setting: an empty currency becomes BASE_CURRENCY, and
 * yearBegins comes from its own store and not from the settings passed in.
 */
function readProfile(settings: TenantSettings) {
  const text = (key: string) => settingText(settings, key);
  return {
    companyName: text('companyName'),
    legalName: text('legalName'),
    tin: text('tin'),
    brn: text('brn'),
    vrn: text('vrn'),
    phone: text('phone'),
    email: text('email'),
    website: text('website'),
    address: text('address'),
    currency: text('currency') || BASE_CURRENCY,
    invoiceFooter: text('invoiceFooter'),
    yearBegins: yearBegins(),
  };
}

/**
 * Passed as onSaved, so it gets the whole form, including the yearBegins that write leaves out.
 * The fields named in the parameter list go to the session, and the rest stay in profile, of which
 * the month alone is used here.
 */
function keep({ companyName, phone, email, address, tin, vrn, ...profile }: ReturnType<typeof readProfile>): void {
  // Comparing first means that saving another field does not turn the default '1' into a stored
  // choice. If the form says '7' and the store is empty, '7' differs from '1' and is written.
  if (profile.yearBegins !== yearBegins()) fiscalStartMonth.write(profile.yearBegins);
  // A company keeps its name when the field is left empty.
  updateTenant({ phone, email, address, tin, vrn, ...(companyName.trim() && { displayName: companyName }) });
}

/** The items that a company had before it was registered would be sold without VAT, which it then owes itself. */
const newlyRegistered = (vrn: string) =>
  vrn.trim() !== '' &&
  !settingText(tenantSettings.data, 'vrn') &&
  lang(
    'New items will bear VAT. Those that you have keep their tax: change it on each item in Inventory.',
    'Bidhaa mpya zitatozwa VAT. Zilizopo zinabaki na kodi yake: ibadilishe kwenye kila bidhaa kwenye Stoki.',
  );

/**
 * The month is dropped from write because keep stores it, and leaving it in would put a second
 * copy among the settings that nothing here reads. The VAT hint is worked out again from the typed
 * value on each render: it shows when a number is typed and none is stored, and goes away once the
 * stored settings hold one. The month options count from 1 while the array index counts from 0, so
 * index 6 gives the value '7' and the name of month 7.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Company Profile', 'Wasifu wa Kampuni')}
      description={lang(
        'These details head every document that you print.',
        'Taarifa hizi huonekana juu ya kila hati unayochapisha.',
      )}
    >
      <SettingsForm
        read={readProfile}
        write={({ yearBegins: _kept, ...profile }) => profile}
        onSaved={keep}
        failure={lang('Failed to save. Please try again.', 'Imeshindwa kuhifadhi. Jaribu tena.')}
      >
        {({ fields }) => (
          <>
            <TextField id="company_name" field={fields.companyName} label={lang('Company name', 'Jina la kampuni')} />
            <TextField id="legal_name" field={fields.legalName} label={lang('Legal name', 'Jina la kisheria')} />
            <FieldSet legend={lang('Registration', 'Usajili')} columns={3}>
              <TextField id="tin" field={fields.tin} label="TIN" placeholder="123-456-789" />
              <TextField
                id="vrn"
                field={fields.vrn}
                label={lang('VAT number (VRN)', 'Namba ya VAT (VRN)')}
                hint={newlyRegistered(fields.vrn.value)}
              />
              <TextField id="brn" field={fields.brn} label={lang('Registration number', 'Namba ya usajili')} />
            </FieldSet>
            <FieldSet legend={lang('Contacts', 'Mawasiliano')} columns={3}>
              <TextField id="company_phone" type="tel" field={fields.phone} label={WORDS.phone()} />
              <TextField id="company_email" field={fields.email} label={WORDS.email()} />
              <TextField id="company_website" type="url" field={fields.website} label={lang('Website', 'Tovuti')} />
              <TextAreaField id="company_address" rows={2} field={fields.address} label={WORDS.address()} />
            </FieldSet>
            <CurrencyField
              id="company_currency"
              field={fields.currency}
              label={WORDS.currency()}
              hint={booksInShillings()}
            />
            <SelectField
              id="company_fiscal_year"
              field={fields.yearBegins}
              label={lang('Financial year begins in', 'Mwaka wa fedha huanza')}
              options={Array.from({ length: 12 }, (_, place) => ({
                value: String(place + 1),
                label: monthName(place + 1),
              }))}
            />
            <TextField
              id="invoice_footer"
              field={fields.invoiceFooter}
              label={lang('Invoice footer', 'Maandishi ya chini ya ankara')}
            />
          </>
        )}
      </SettingsForm>
    </Screen>
  );
}
