/*
 * Puts several kinds of picker side by side, each bound to its own signal, and lists most of the
 * held values underneath. Options come from three places: constants in memory, a server request
 * for contact groups, and text the user types. The session is installed before the module finishes
 * loading, so the group requests run after it.
 */
import { useSignal } from '@preact/signals';
import type { ContactGroup } from '#contract/crm/contact.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { installSession } from '#core/session/install-session.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';

await installSession();

const GOODS = ['Cement', 'Iron sheet', 'Nails', 'Paint', 'PVC pipe'];
/**
 * Generated once at module load, to give the picker a long list. Index 7 becomes "Nails 7" with
 * SKU-100007, since 7 % 5 = 2; starting from 100,000 keeps all the numbers at six digits.
 */
const ITEMS = Array.from({ length: 20_000 }, (_, index) => ({
  value: `item-${index}`,
  label: `${GOODS[index % GOODS.length]} ${index}`,
  sub: `SKU-${100_000 + index}`,
}));

/**
 * The first entry has the value '', the same as the starting value of the `account` signal, so the
 * prompt is itself the selected option until an account is chosen.
 */
const ACCOUNTS = [
  { value: '', label: 'Choose account…' },
  { value: 'cash', label: 'Cash', group: 'Payment methods' },
  { value: 'mpesa', label: 'Mobile money: M-Pesa', group: 'Payment methods' },
  { value: 'airtel', label: 'Mobile money: Airtel', group: 'Payment methods' },
  { value: '1100', label: 'CRDB current account', sub: '1100', group: 'Ledger accounts' },
];

const CURRENCIES = [
  { value: 'TZS', label: 'TZS — Tanzanian shilling', aside: 'TSh' },
  { value: 'USD', label: 'USD — US dollar', aside: '$' },
  { value: 'EUR', label: 'EUR — Euro', aside: '€' },
];

const groupOption = (group: ContactGroup) => ({ value: group.groupId, label: group.groupName });

/**
 * Serves both the picker's own loading and the lookup after a group is created, so both give
 * options of the same shape.
 */
const loadGroups = async () =>
  mapResult(await companyData.rows('GET /crm/contact-groups', 'groups?'), (groups) => groups.map(groupOption));

/**
 * Stores the group, then finds it again in a freshly loaded list, because the option needs the
 * `groupId` and the reply to the POST is used just to tell success from failure.
 */
const createGroup = quickCreate({
  title: 'New group',
  fields: [{ name: 'groupName', label: 'Name', required: true }],
  async endpoint(body) {
    const stored = await companyData.call('POST /crm/contact-groups', { body });
    // A failed POST is returned as it is, before any reload.
    if (!stored.ok) return stored;
    // The lookup goes by exact name. Should two groups share it, the first in the list is taken;
    // if none matches, the result is undefined and `pick` has to cope with that.
    return mapResult(await loadGroups(), (groups) => groups.find(({ label }) => label === body.groupName));
  },
  // Falls back to an option with an empty value when the stored group was not found in the
  // reloaded list, so the picker still gets an option object.
  pick: (group) => group ?? { value: '', label: '' },
  successToast: 'Group added',
});

export function Showcase() {
  const item = useSignal('');
  const group = useSignal('');
  const areas = useSignal(['Land']);
  const account = useSignal('');
  const currency = useSignal('TZS');
  const mailbox = useSignal('sales@example.test');
  // Separate from `mailbox`: pinning an address changes the default and leaves the current
  // selection alone.
  const defaultMailbox = useSignal('sales@example.test');

  // Reading `held.value` while rendering is what keeps the facts in step with the pickers.
  // `String` joins the array of areas with commas, as in "Land,Tax". An area typed by the user
  // becomes an option at once, its text serving as both value and label, with no request.
  return (
    <Card>
      <FormGrid columns={3}>
        <PickerField id="item" field={item} label="Item" hint="20,000 options" options={ITEMS} />
        <PickerField
          id="group"
          field={group}
          label="Contact group"
          hint="From the server: sign in first."
          load={loadGroups}
          create={createGroup}
        />
        <MultiPickerField
          id="areas"
          field={areas}
          label="Practice areas"
          options={['Land', 'Labour', 'Tax'].map((label) => ({ value: label, label }))}
          create={(typed) => ({ value: typed, label: typed })}
        />
        <SearchSelectField id="account" field={account} label="Paid from" options={ACCOUNTS} />
        <SelectField
          id="currency"
          field={currency}
          label="Currency"
          options={CURRENCIES}
          search
          searchPlaceholder="Search name or symbol"
        />
        <SelectField
          field={mailbox}
          label="Mailbox"
          options={['sales@example.test', 'accounts@example.test']}
          pinned={defaultMailbox.value}
          onPin={(address) => (defaultMailbox.value = address)}
        />
      </FormGrid>
      <Facts
        facts={Object.entries({ item, group, areas, account, currency }).map(([label, held]) => ({
          label,
          value: String(held.value),
        }))}
      />
    </Card>
  );
}
