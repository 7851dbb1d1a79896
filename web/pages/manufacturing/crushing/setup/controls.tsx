/*
 * Shows the quarry's controls: approval switches, the customers who may buy on credit, and the
 * commission and fuel figures. Switches and the credit list are saved at each change, the two
 * figures only when their form is submitted. Every save goes through the shared settings store,
 * and the components read settings() again as they render, so they show what is stored and keep no
 * copy, apart from the form's own values.
 */
import { useEffect } from 'preact/hooks';
import type { CrushingSettings } from '#contract/manufacturing/crushing/settings.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { crushingCustomers } from '../forms/picker-lists.ts';
import { createCustomer } from '../forms/quick-dialogs.tsx';
import { settings, settingsStore } from '../frame/quarry.ts';
import { type Change, saveChange, submitChange } from './catalogue-card.tsx';

export const switchWord = (isOn: boolean) => (isOn ? lang('Enabled', 'Imewashwa') : lang('Disabled', 'Imezimwa'));

/**
 * The keys are field names of the settings, and `as const` keeps them as exact names so that they
 * can index the settings. It is a function so that the labels follow the language.
 */
const switches = () =>
  [
    ['ticketApprovalRequired', lang('Weighbridge tickets wait for approval', 'Tiketi za mzani zisubiri uthibitisho')],
    ['cardApprovalRequired', lang('Equipment cards wait for approval', 'Kadi za mitambo zisubiri uthibitisho')],
    [
      'dispatchClearanceRequired',
      lang('A sale leaves only when paid or on credit', 'Mauzo yatoke tu yakilipwa au kwa mkopo'),
    ],
  ] as const;

/**
 * A missing figure becomes null, the empty value of a nullable field. The comparison in Figures
 * needs this too, as undefined and null would otherwise count as different.
 */
const figuresOf = ({ salesCommissionPct = null, fuelReservoirMinLitres = null }: CrushingSettings) => ({
  salesCommissionPct,
  fuelReservoirMinLitres,
});

function Figures() {
  const { salesCommissionPct, fuelReservoirMinLitres } = figuresOf(settings());
  const form = useForm({
    initial: { salesCommissionPct, fuelReservoirMinLitres },
    record: editedSettings(settingsStore.resource, settings(), figuresOf),
    // Both figures are written together, whatever is stored, so a save that alters one also sends
    // the other as the form holds it.
    submit: (values) => submitChange(() => values),
    onSaved: () => toast(lang('Saved.', 'Imehifadhiwa.')),
  });
  useEffect(() => {
    // A colleague's figures, which may come after the form did, are not saved over.
    const { values } = form;
    // After the form's own save the stored figures equal its values, so no reset follows.
    const isStale =
      values.salesCommissionPct !== salesCommissionPct || values.fuelReservoirMinLitres !== fuelReservoirMinLitres;
    // If the stored commission goes from 2 to 3 while the form is untouched, the form moves to 3;
    // if the user has typed 5, the 5 stays. `peek` reads the flag without subscribing to it.
    if (isStale && !form.dirty.peek()) form.reset({ salesCommissionPct, fuelReservoirMinLitres });
  }, [salesCommissionPct, fuelReservoirMinLitres]);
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

/**
 * Gives the ids first and then the names, so a customer with id c1 named Quarry Shop yields both
 * "c1" and "Quarry Shop".
 */
const textsOf = (customers: Option[]) =>
  [...customers.map(({ value }) => value), ...customers.map(({ label }) => label)].map((text) => text.trim());

/** Stores only what was added or removed, since an earlier pick may still be on its way. */
function saveCreditList(shown: readonly string[], chosen: Option[]) {
  // Compared with what the picker showed, so only new picks count as added; each brings its id and
  // its name.
  const added = textsOf(chosen.filter(({ value }) => !shown.includes(value)));
  const dropped = shown.filter((text) => !chosen.some(({ value }) => value === text));
  // A dropped customer is known here by id only, so the name stored beside it is looked up. Left
  // behind, that name would show up in the list as an entry of its own.
  const names = crushingCustomers.data?.flatMap(({ value, label }) => (dropped.includes(value) ? label.trim() : []));
  const kept = textsOf(chosen);
  // Texts that still belong to a chosen customer are spared, for instance when two customers have
  // the same name and only one is removed.
  const gone = [...dropped, ...(names ?? [])].filter((text) => !kept.includes(text));
  // Runs on the list as stored at that moment: removals first, then additions at the end.
  const change: Change = ({ creditApprovedCustomers }) => {
    const texts = [...(creditApprovedCustomers ?? []).filter((text) => !gone.includes(text)), ...added];
    // Texts with the same nameKey are reduced to the first one, so an entry already stored wins
    // over one just added. Empty texts are dropped.
    const once = [...Map.groupBy(texts.filter(Boolean), nameKey).values()].flatMap((same) => same.slice(0, 1));
    return { creditApprovedCustomers: once };
  };
  return saveChange(change, { success: lang('Credit list saved.', 'Orodha ya mkopo imehifadhiwa.') });
}

function CreditList() {
  const stored = settings().creditApprovedCustomers ?? [];
  // A customer is stored by id and by name, and shown once.
  const names = new Set(
    crushingCustomers.data?.flatMap(({ value, label }) => (value !== label && stored.includes(value) ? label : [])),
  );
  // With "c1" and "Quarry Shop" stored for one customer, only "c1" is shown. A name without a
  // matching customer id stays visible. Options whose value equals their label are left out of
  // `names`, or they would hide themselves.
  const shown = stored.filter((text) => !names.has(text));
  // onChange does nothing because the value comes from the stored settings. Saving hangs on
  // onSelect, which gives whole options, and saveCreditList needs their labels as well as their
  // values.
  return (
    <MultiPickerField
      label={lang('Customers who may take material on credit', 'Wateja wanaoruhusiwa kuchukua kwa mkopo')}
      placeholder={lang('Search Accounting customers, or add…', 'Tafuta wateja wa Uhasibu, au ongeza…')}
      options={crushingCustomers}
      create={createCustomer}
      ofPeople
      value={shown}
      onChange={() => undefined}
      onSelect={(chosen) => saveCreditList(shown, chosen)}
    />
  );
}

export function Controls() {
  // A switch that was never set reads as off. Each one patches its own key alone, so switching one
  // leaves the others as stored.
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
