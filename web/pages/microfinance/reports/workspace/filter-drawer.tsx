/*
 * Edits the report filters in a drawer. Fields change a local draft, and the shared filterState is
 * written on Apply, on Clear all or on loading a preset. All three go through setFilters, which
 * keeps the marked period of the date picker in step. Closing the drawer in another way drops the
 * draft. The field choices come from the loaded report records, so the fields wait for those.
 */
import { useSignal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { genders } from '#features/microfinance/client-terms.ts';
import { asWords, paymentMethods, statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { memberOption } from '#features/team/team-members.ts';
import { Button } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { reportRecords } from '../report-data.ts';
import { type Filters, filterState, NO_FILTERS } from '../report-filters.ts';
import type { ReportData } from '../report-records.ts';
import { setFilters } from './date-range.tsx';
import { Presets } from './presets.tsx';

const LOAN_STATUSES = ['active', 'rescheduled', 'completed', 'defaulted', 'written_off'];

/**
 * The state may lack some filters; loading fills the gaps from NO_FILTERS.
 */
const filterPresets = tenantJson<{ name: string; state: Partial<Filters> }[]>('vexla-mf-report-filters:');

type Fields = ReturnType<typeof fieldsOf<Filters>>;

function FilterFields({ fields, data }: { fields: Fields; data: ReportData }) {
  // Puts an empty choice ahead of the options, so a filter can be taken off again.
  const choice = (key: keyof Filters, label: string, options: Option[]) => (
    <SelectField
      id={`flt-${key}`}
      label={label}
      field={fields[key]}
      options={[{ value: '', label: '—' }, ...options]}
    />
  );
  // Filters keep figures as text, while the number field works with a number or null. An empty
  // text shows as null and null is stored as an empty text again; "30" shows as 30, and "0" stays
  // a real 0 because the text is not empty.
  const figure = (key: keyof Filters, label: string) => (
    <NumberField
      id={`flt-${key}`}
      label={label}
      nullable
      value={fields[key].value ? Number(fields[key].value) : null}
      onChange={(value) => (fields[key].value = String(value ?? ''))}
    />
  );
  // Offers the values that the loaded clients really have: "Arusha", a missing value and "Arusha"
  // again give one choice. Sorting goes by the stored value, not by the label shown. The
  // businessSector filter takes its choices from the client field businessType.
  const amongClients = (field: 'region' | 'district' | 'ward' | 'businessType' | 'kycStatus') =>
    [...new Set(data.clients.flatMap((client) => client[field] || []))]
      .sort()
      .map((value) => ({ value, label: field === 'kycStatus' ? statusLook(value).label : asWords(value) }));
  // The filter stores the id, and the name is just what the person sees.
  const branches = data.branches.map(({ branchId, name }) => ({ value: branchId, label: name }));
  const products = data.products.map(({ productId, name }) => ({ value: productId, label: name }));

  return (
    <>
      <FieldSet legend={lang('Dates and branch', 'Tarehe na tawi')}>
        <DateField id="flt-dateFrom" label={lang('From', 'Kuanzia')} field={fields.dateFrom} />
        <DateField id="flt-dateTo" label={lang('To', 'Hadi')} field={fields.dateTo} />
        {choice('branchId', lang('Branch', 'Tawi'), branches)}
      </FieldSet>
      <FieldSet legend={lang('Loans and payments', 'Mikopo na malipo')}>
        {choice('loanOfficerId', lang('Loan Officer', 'Afisa Mikopo'), data.users.map(memberOption))}
        {choice('productId', lang('Product', 'Bidhaa'), products)}
        {choice('loanStatus', lang('Loan Status', 'Hali ya Mkopo'), statusOptions(LOAN_STATUSES))}
        {figure('daysInArrears', lang('Days in Arrears ≥', 'Siku za Madeni ≥'))}
        {figure('minAmount', lang('Min amount', 'Kiasi cha chini'))}
        {figure('maxAmount', lang('Max amount', 'Kiasi cha juu'))}
        {choice('paymentMethod', lang('Payment Method', 'Njia'), paymentMethods.options())}
      </FieldSet>
      <FieldSet legend={lang('Clients', 'Wateja')}>
        {choice('region', lang('Region', 'Mkoa'), amongClients('region'))}
        {choice('district', lang('District', 'Wilaya'), amongClients('district'))}
        {choice('ward', lang('Ward', 'Kata'), amongClients('ward'))}
        {choice('gender', lang('Gender', 'Jinsia'), genders.options())}
        {choice('businessSector', lang('Business Sector', 'Sekta'), amongClients('businessType'))}
        {choice('kycStatus', lang('KYC status', 'Hali ya KYC'), amongClients('kycStatus'))}
      </FieldSet>
    </>
  );
}

function FilterDrawer({ onDone }: { onDone: () => void }) {
  // Reads the filters without subscribing, so a later change to filterState does not render the
  // drawer again. The value counts at the first render; after that the draft goes its own way.
  const draft = useSignal(filterState.peek());
  // The draft signal stays the same between renders, so the fields are made once.
  const fields = useMemo(() => fieldsOf(draft), [draft]);
  const presetName = useSignal('');

  // Used by both footer buttons: the filters take effect first, then the drawer closes.
  function apply(filters: Filters) {
    setFilters(filters);
    onDone();
  }

  // Clear all takes effect at once, without Apply, and removes the dates along with the other
  // filters.
  const footer = (
    <>
      <Button onClick={() => apply(NO_FILTERS)}>{lang('Clear all', 'Ondoa vyote')}</Button>
      <Button variant="primary" onClick={() => apply(draft.value)}>
        {lang('Apply', 'Tumia')}
      </Button>
    </>
  );
  // The presets stand outside Loaded, so they can be used before the records have arrived.
  return (
    <Drawer id="mfRptFilters" title={lang('Report filters', 'Vichujio vya ripoti')} footer={footer}>
      <Stack>
        <Loaded resource={reportRecords}>{(data) => <FilterFields fields={fields} data={data} />}</Loaded>
        <Presets
          store={filterPresets}
          name={presetName}
          nameId="flt-preset-name"
          collect={(name) => ({ name, state: draft.value })}
          savedText={(name) => lang(`Filter preset “${name}” saved.`, 'Mpangilio umehifadhiwa.')}
          onLoad={({ name, state }) => {
            // Filters that the preset does not name are cleared and not kept from the earlier
            // draft: a preset with just a branch also empties the dates.
            draft.value = { ...NO_FILTERS, ...state };
            // A loaded preset applies straight away, yet the drawer stays open so that the person
            // can go on adjusting the draft.
            setFilters(draft.value);
            toast(lang(`Loaded preset “${name}”`, 'Mpangilio umepakuliwa.'));
          }}
        />
      </Stack>
    </Drawer>
  );
}

/**
 * Each opening starts a new draft from the filters then in force.
 */
export function openFilterDrawer() {
  return openDialog((close) => <FilterDrawer onDone={() => close()} />);
}
