import { nameKey } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form } from '#ui/form/form.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { crushingCustomers } from '../forms/picker-lists.ts';
import { createCustomer } from '../forms/quick-dialogs.tsx';
import { settings } from '../frame/quarry.ts';
import { saveChange, submitChange } from './catalogue-card.tsx';

export const switchWord = (isOn: boolean) => (isOn ? lang('Enabled', 'Imewashwa') : lang('Disabled', 'Imezimwa'));

const switches = () =>
  [
    ['ticketApprovalRequired', lang('Weighbridge tickets wait for approval', 'Tiketi za mzani zisubiri uthibitisho')],
    ['cardApprovalRequired', lang('Equipment cards wait for approval', 'Kadi za mitambo zisubiri uthibitisho')],
    [
      'dispatchClearanceRequired',
      lang('A sale leaves only when paid or on credit', 'Mauzo yatoke tu yakilipwa au kwa mkopo'),
    ],
  ] as const;

function Figures() {
  const { salesCommissionPct = null, fuelReservoirMinLitres = null } = settings();
  const form = useForm({
    initial: { salesCommissionPct, fuelReservoirMinLitres },
    submit: (values) => submitChange(() => values),
    onSaved: () => toast(lang('Saved.', 'Imehifadhiwa.')),
  });
  return (
    <Form form={form}>
      <NumberField
        nullable
        min={0}
        max={100}
        suffix="%"
        label={lang('Sales commission', 'Kamisheni ya mauzo')}
        hint={lang('On money collected', 'Kwa fedha zilizolipwa')}
        field={form.fields.salesCommissionPct}
      />
      <NumberField
        nullable
        min={0}
        suffix="L"
        label={lang('Fuel reservoir floor', 'Kiwango cha chini cha mafuta')}
        hint={lang('A warning shows below it', 'Onyo huonekana chini yake')}
        field={form.fields.fuelReservoirMinLitres}
      />
    </Form>
  );
}

function saveCreditList(chosen: Option[]) {
  const texts = [...chosen.map(({ value }) => value), ...chosen.map(({ label }) => label)].map((text) => text.trim());
  const once = [...Map.groupBy(texts.filter(Boolean), nameKey).values()].flatMap((same) => same.slice(0, 1));
  return saveChange(() => ({ creditApprovedCustomers: once }), {
    success: lang('Credit list saved.', 'Orodha ya mkopo imehifadhiwa.'),
  });
}

function CreditList() {
  const stored = settings().creditApprovedCustomers ?? [];
  // A customer is stored by id and by name, and shown once.
  const names = new Set(
    crushingCustomers.data?.flatMap(({ value, label }) => (value !== label && stored.includes(value) ? label : [])),
  );
  return (
    <MultiPickerField
      label={lang('Customers who may take material on credit', 'Wateja wanaoruhusiwa kuchukua kwa mkopo')}
      placeholder={lang('Search Accounting customers, or add…', 'Tafuta wateja wa Uhasibu, au ongeza…')}
      options={crushingCustomers}
      create={createCustomer}
      value={stored.filter((text) => !names.has(text))}
      onChange={() => undefined}
      onSelect={saveCreditList}
    />
  );
}

export function Controls() {
  return (
    <>
      <Card title={lang('Approvals and dispatch', 'Uthibitisho na utoaji')}>
        <Stack>
          {switches().map(([key, label]) => (
            <SwitchField
              key={key}
              label={label}
              hint={switchWord(Boolean(settings()[key]))}
              value={Boolean(settings()[key])}
              onChange={(isOn) => saveChange(() => ({ [key]: isOn }))}
            />
          ))}
          <CreditList />
        </Stack>
      </Card>
      <Card title={lang('Commission and fuel', 'Kamisheni na mafuta')}>
        <Figures />
      </Card>
    </>
  );
}
