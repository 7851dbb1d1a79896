/*
 * Provides the dialogs for creating a client, editing one and setting a new login password. Create
 * and edit share one set of fields and one conversion from stored WHMCS details to form values, so
 * typed and stored values can be compared key by key. Creating sends the whole profile, while
 * editing works out the differences and sends those. Both refresh the client roster after saving,
 * whereas the password dialog leaves it alone.
 */
import { useSignal } from '@preact/signals';
import type { AccountingCustomerMatch } from '#contract/hosting/connector-requests.ts';
import type { ClientDetails, ClientProfile, Settings } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { roster } from '../clients/roster.ts';
import { connector } from '../frame/connector.ts';
import { NewPasswordField, passwordProblem, ReportedSelect, unlessStored } from '../frame/fields.tsx';
import { changedFields, isEmpty, trimmed } from '../frame/rules.ts';
import { clientSettings, settingsWarning, switchesOf } from './client-settings.ts';

/**
 * Keeps the suggestion list short; further matches are dropped, so the user has to type a narrower
 * search.
 */
const CUSTOMERS_SHOWN = 10;

/**
 * Lives at module level, so the create and edit forms share one country list.
 */
const countries = createResource(() => connector.rows('GET /whmcs-connector/countries', 'countries?'));

/**
 * Converts stored details, with their lowercase names, into the form's own names. Missing fields
 * become empty strings, so a field that was never stored and one left blank compare as equal.
 */
function profileOf({
  email = '',
  address1 = '',
  city = '',
  state = '',
  postcode = '',
  tin = '',
  notes = '',
  ...details
}: ClientDetails): ClientProfile {
  // The country prefers countrycode, then a two-letter country, then TZ. So an empty code with
  // country "ke" gives "KE", while the full name "Kenya" is not two letters long and gives "TZ".
  return {
    email,
    address1,
    city,
    state,
    postcode,
    tin,
    notes,
    firstName: details.firstname ?? '',
    lastName: details.lastname ?? '',
    phoneNumber: details.phonenumber ?? '',
    companyName: details.companyname ?? '',
    country: (details.countrycode || (details.country?.length === 2 ? details.country : 'TZ')).toUpperCase(),
  };
}

/**
 * Needs settings as a single field next to the profile fields, because the switches all write to
 * that one object.
 */
function ProfileFields({ fields }: { fields: Fields<ClientProfile & { settings: Settings }> }) {
  // Until the countries are there, or if the list is empty, Tanzania stands in, so the select has
  // at least one option.
  const listed = countries.data?.length ? countries.data : [{ code: 'TZ', name: 'Tanzania' }];
  // Flipping a switch replaces the whole settings object with a copy. Changing a key in place
  // would leave the signal's value the same object and notify nobody.
  const { settings } = fields;
  return (
    <>
      <TextField field={fields.firstName} label={lang('First name', 'Jina la kwanza')} autoFocus />
      <TextField field={fields.lastName} label={lang('Last name', 'Jina la mwisho')} />
      <TextField field={fields.email} label={WORDS.email()} />
      <TextField field={fields.phoneNumber} label={WORDS.phone()} />
      <TextField field={fields.companyName} label={lang('Company', 'Kampuni')} />
      <TextField field={fields.tin} label="TIN" />
      <FieldSet legend={WORDS.address()}>
        <TextField field={fields.address1} label={lang('Street', 'Mtaa')} wide />
        <TextField field={fields.city} label={lang('City', 'Mji')} />
        <TextField field={fields.state} label={lang('State or region', 'Mkoa')} />
        <TextField field={fields.postcode} label={lang('Postcode', 'Postikodi')} />
        <ReportedSelect
          field={fields.country}
          label={lang('Country', 'Nchi')}
          options={listed.map(({ code, name }) => ({ value: code, label: name }))}
        />
      </FieldSet>
      <FieldSet legend={WORDS.settings()}>
        {clientSettings.values.map((key) => (
          <SwitchField
            key={key}
            label={clientSettings.label(key)}
            value={Boolean(settings.value[key])}
            onChange={(isOn) => (settings.value = { ...settings.value, [key]: isOn })}
          />
        ))}
      </FieldSet>
      <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
    </>
  );
}

/**
 * Blank text answers with an empty list at once, without a request. Each option carries the full
 * customer record, so picking one can fill the form without a second read.
 */
async function searchAccountingCustomers(text: string) {
  if (!text) return succeed([]);
  const found = await connector.rows('GET /accounting/customers/search', 'customers?', { query: { q: text } });
  return mapResult(found, (customers) =>
    customers.slice(0, CUSTOMERS_SHOWN).map((customer) => ({
      value: customer.customerId,
      label: customer.displayName || customer.email || lang('(unnamed)', '(bila jina)'),
      sub: dotted(customer.email, customer.phone),
      customer,
    })),
  );
}

/**
 * Splits the display name at whitespace: "One Two Three" gives first name "One" and last name "Two
 * Three". A single word leaves no last name, so "(unset)" is filled in. Address and country are
 * not part of the result, so a pick supplies no values for them.
 */
function prefillOf({ displayName = '', email = '', phone = '', ...customer }: AccountingCustomerMatch) {
  const [firstName = '', ...otherNames] = displayName.trim().split(/\s+/);
  return {
    firstName,
    lastName: otherNames.join(' ') || '(unset)',
    email,
    phoneNumber: phone,
    companyName: customer.companyName || customer.businessName || '',
    tin: customer.tin || customer.companyTin || '',
  };
}

/**
 * Keeps its own two signals outside the client form: picked drives the hint about the prefill, and
 * asked decides which text appears when there are no matches. Neither is sent with the client.
 */
function CustomerPrefill({ onPick }: { onPick: (profile: Partial<ClientProfile>) => void }) {
  const picked = useSignal('');
  const asked = useSignal('');
  return (
    <PickerField
      wide
      field={picked}
      ofPeople
      label={lang('Fill from a Vexla customer', 'Jaza kutoka kwa mteja wa Vexla')}
      hint={
        picked.value &&
        lang(`Prefilled from Vexla customer #${picked.value}`, `Imejazwa kutoka kwa mteja #${picked.value}`)
      }
      search={(text) => {
        // Stored before the search runs, so an empty result can be told apart: after typed text it
        // means no match, and with an empty box it invites the user to type.
        asked.value = text;
        return searchAccountingCustomers(text);
      }}
      noMatch={
        asked.value
          ? lang('No matching Vexla customer.', 'Hakuna mteja wa Vexla anayelingana.')
          : lang('Type a name, an email or a phone number.', 'Andika jina, barua pepe au simu.')
      }
      onSelect={({ customer }) => onPick(prefillOf(customer))}
    />
  );
}

/**
 * Starts from profileOf({}), so the text fields are blank and the country is TZ, with the switches
 * at the values switchesOf() gives without stored settings.
 */
export function openNewClientForm() {
  return openFormDialog({
    title: lang('New Client', 'Mteja Mpya'),
    size: 'large',
    submitLabel: lang('Create client', 'Unda mteja'),
    initial: { ...profileOf({}), password: '', settings: switchesOf() },
    // Settings are taken out first because they are switches and not text to trim. A blank tin or
    // notes is sent as undefined instead of an empty string; the other profile fields go out even
    // when blank.
    submit({ settings, ...typed }) {
      const { tin, notes, ...profile } = trimmed(typed);
      return worded(
        connector.call('POST /whmcs-connector/clients', {
          body: { ...profile, tin: tin || undefined, notes: notes || undefined, settings, noEmail: false },
        }),
        lang('Failed to create client', 'Imeshindwa kuunda mteja'),
      );
    },
    body: (form) => (
      <>
        <CustomerPrefill onPick={form.set} />
        <ProfileFields fields={form.fields} />
        <NewPasswordField field={form.fields.password} label={lang('Password', 'Nenosiri')} />
      </>
    ),
    // The client can exist although its settings were not all applied, so the settings warning is
    // appended to the success text instead of replacing it.
    success: ({ whmcsClientId: id, settings, settingsError }) =>
      lang(`Client #${id} created in WHMCS.`, `Mteja #${id} ameundwa WHMCS.`) +
      settingsWarning(settings, settingsError),
    // Brings the new client into the roster; the dialog does not wait for this read.
    onSaved: () => void roster.refresh(),
  });
}

/**
 * Opens at once with the details the caller already has, and also gets a way to read the stored
 * record anew. Values from both sources pass through valuesOf, so they have the same shape when
 * compared.
 */
export function openEditClientModal(clientId: string, details: ClientDetails) {
  const valuesOf = (stored: ClientDetails) => ({ ...profileOf(stored), settings: switchesOf(stored.settings) });
  // A reply without details becomes an empty object, which profileOf can turn into blank fields.
  const readDetails = async () =>
    mapResult(
      await connector.call('GET /whmcs-connector/clients/:clientId', { params: { clientId } }),
      (client) => client.details ?? {},
    );
  return openFormDialog({
    title: lang('Edit client', 'Hariri mteja'),
    description: lang(
      `Editing WHMCS client #${clientId}. Only fields you change are sent to WHMCS.`,
      `Unahariri mteja #${clientId}. Unachobadilisha tu ndicho kinachotumwa WHMCS.`,
    ),
    size: 'large',
    initial: valuesOf(details),
    record: editedSettings(readDetails, details, valuesOf),
    // The second argument holds the values to compare with, split here into switches and profile
    // fields.
    submit({ settings, notes, ...typed }, { settings: switches, ...profile }) {
      // Notes bypass the trimming on purpose of the comparison: spaces and line breaks at their
      // ends are kept as typed, while the other fields are compared and sent trimmed.
      const changes = changedFields(profile, { ...trimmed(typed), notes });
      // Keeps the switches that differ: with a on and b off in the form, and both on in the
      // record, the result is just b set to false.
      const flipped = Object.fromEntries(Object.entries(settings).filter(([key, isOn]) => isOn !== switches[key]));
      // With no difference left there is nothing to send, so the profile request is skipped.
      if (isEmpty(changes) && isEmpty(flipped)) {
        // Compares with the details the dialog was opened with, not with the second argument. The
        // two can differ when the record has changed since, and unlessStored is given what the
        // user altered from that starting point.
        const typedHere = changedFields(profileOf(details), { ...trimmed(typed), notes });
        return unlessStored({ whmcsClientId: clientId }, typedHere);
      }
      // The server needs the country to bring a phone number into form.
      const body = {
        ...changes,
        ...('phoneNumber' in changes && { country: typed.country }),
        ...(!isEmpty(flipped) && { settings: flipped }),
      };
      // The body holds changed fields, the country when the phone number changed, and a settings
      // key just when a switch was flipped.
      return worded(
        connector.call('POST /whmcs-connector/clients/:clientId/profile', {
          params: { clientId },
          body,
          updates: true,
        }),
        lang('Failed to update client', 'Imeshindwa kusasisha mteja'),
      );
    },
    body: ({ fields }) => <ProfileFields fields={fields} />,
    // Lists the fields the reply reports as updated, for example "(city, tin)", and not the ones
    // the form sent.
    success: ({ whmcsClientId: id, updatedFields = [], settings }) =>
      `${lang(`Client #${id} updated in WHMCS`, `Mteja #${id} amesasishwa WHMCS`)} (${updatedFields.join(', ')}).${settingsWarning(settings)}`,
    onSaved: () => void roster.refresh(),
  });
}

/**
 * The label is used in the wording alone; the request goes by clientId. The form has the single
 * value newPassword, so its values serve as the request body unchanged.
 */
export function openPasswordModal(clientId: string, label: string) {
  return openFormDialog({
    title: lang('Change password', 'Badilisha nenosiri'),
    description: lang(
      `Setting a new WHMCS login password for "${label}" (#${clientId}).`,
      `Unaweka nenosiri jipya la WHMCS la "${label}" (#${clientId}).`,
    ),
    size: 'small',
    submitLabel: lang('Set password', 'Weka nenosiri'),
    initial: { newPassword: '' },
    // Uses the same module's rule as the password field, so the check and the field come from one
    // place.
    validate: ({ newPassword }) => passwordProblem(newPassword),
    submit: (body) =>
      worded(connector.call('POST /whmcs-connector/clients/:clientId/password', { params: { clientId }, body })),
    body: ({ fields }) => (
      <NewPasswordField field={fields.newPassword} label={lang('New password', 'Nenosiri jipya')} />
    ),
    // The sentence about the sign-in email is added when the reply names one, since the login may
    // use another address than the user expects.
    success: ({ loginEmail }) =>
      lang(
        `Password changed and verified in WHMCS for ${label}.`,
        `Nenosiri la ${label} limebadilishwa na kuthibitishwa WHMCS.`,
      ) + (loginEmail ? lang(` They sign in with ${loginEmail}.`, ` Anaingia kwa ${loginEmail}.`) : ''),
  });
}
