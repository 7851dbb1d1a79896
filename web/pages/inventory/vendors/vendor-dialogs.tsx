import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { Facts } from '#ui/facts.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';

export const vendorPath = ({ vendorId }: Vendor) => `/accounting/vendors/${encodeURIComponent(vendorId)}`;

export const DETAIL_FIELDS = [
  ['companyName', 'Company', 'Kampuni'],
  ['contactPerson', 'Contact', 'Mhusika'],
  ['email', 'Email', 'Barua pepe'],
  ['phone', 'Phone', 'Simu'],
  ['tin', 'TIN', 'TIN'],
  ['vrn', 'VRN', 'VRN'],
  ['address', 'Address', 'Anwani'],
  ['city', 'City', 'Jiji'],
  ['country', 'Country', 'Nchi'],
] as const;

type VendorValues = Partial<Record<'displayName' | (typeof DETAIL_FIELDS)[number][0], string>>;

/** A new vendor is sent without its empty fields; an edit sends them, so that a field can be cleared. */
async function saveVendor(values: VendorValues, stored: Vendor | undefined) {
  const trimmed = Object.entries(values).map(([name, text]) => [name, text.trim()] as const);
  const result = stored
    ? await tenantApi.put<Vendor>(vendorPath(stored), Object.fromEntries(trimmed))
    : await tenantApi.post<Vendor>('/accounting/vendors', Object.fromEntries(trimmed.filter(([, text]) => text)));
  return result.ok
    ? result
    : lang('Failed: ', 'Imeshindwa: ') + failureText(result, lang('Unknown error', 'Hitilafu isiyojulikana'));
}

export function openVendorEditor(stored?: Vendor): Promise<Vendor | undefined> {
  return openFormDialog<VendorValues, Vendor>({
    title: stored ? lang('Edit Vendor', 'Hariri Msambazaji') : lang('New Vendor', 'Msambazaji Mpya'),
    submitLabel: lang('Save Vendor', 'Hifadhi Msambazaji'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: {},
    submit: (values) => saveVendor(values, stored),
    body: ({ values, set }) =>
      [['displayName', 'Name', 'Jina'] as const, ...DETAIL_FIELDS].map(([name, english, swahili]) => (
        <TextField
          label={lang(english, swahili)}
          required={name === 'displayName'}
          type={name === 'email' ? 'email' : 'text'}
          value={values[name] ?? stored?.[name] ?? ''}
          onChange={(text) => set({ [name]: text })}
        />
      )),
  });
}

export function viewInvVendor(vendor: Vendor) {
  return openDialog(() => (
    <Dialog title={vendor.displayName || '—'}>
      <Facts
        facts={[
          { label: lang('Vendor ID', 'Kitambulisho'), value: vendor.vendorId, wide: true },
          ...DETAIL_FIELDS.map(([name, english, swahili]) => ({ label: lang(english, swahili), value: vendor[name] })),
        ]}
      />
    </Dialog>
  ));
}
