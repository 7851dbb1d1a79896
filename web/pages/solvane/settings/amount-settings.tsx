/*
 * Edits the amounts an event is run by: the family's pledge and payment, the committee minimum,
 * and the sums that earn a guest a single or double card. Both cards share one form hook, which
 * turns settings into form values, turns them back on submit, and sends just the fields that
 * differ from what is stored. When the workspace changes, the hook brings an untouched form up to
 * date. Zero in the settings and an empty field in the form mean the same, so the conversions on
 * both sides must stay in step.
 */
import { useEffect } from 'preact/hooks';
import { type CardCuts, cardCutsFromSettings } from '#contract/solvane/card-rule.ts';
import type { EventSettings } from '#contract/solvane/event.ts';
import { COMMITTEE_GROUP } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import type { JoinRules } from '#core/saves/join.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { readSettings, saveSettings, type Workspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { sendMinimum } from '../guests/bulk-actions.tsx';
import { EVENT_WORDS } from '../words.ts';
import { confirmCuts } from './confirm-cuts.ts';
import { followStored } from './follow-stored.ts';

/**
 * `confirm` runs before saving and gets the settings as they would become. Answering false stops
 * the save.
 */
interface FormRules<Values> extends Pick<JoinRules<Values>, 'compared'> {
  confirm?: (workspace: Workspace, next: EventSettings) => Promise<boolean>;
}

/** Saves only what was changed here: another organiser may have changed the rest, or recorded a family payment. */
function useSettingsForm<Values extends object>(
  workspace: Workspace,
  valuesOf: (settings: EventSettings) => Values,
  settingsOf: (values: Values) => EventSettings,
  { confirm, ...rules }: FormRules<Values> = {},
) {
  // An event may have no settings yet; the empty object lets `valuesOf` fill in its own blanks.
  const settings = workspace.event.settings ?? {};
  const form = useForm({
    initial: valuesOf(settings),
    record: editedSettings(() => readSettings(workspace), settings, valuesOf, rules),
    async submit(values, stored) {
      // Both sides go through `settingsOf`, so form-only values such as the switch never count as
      // a change. With 500 pledged and 200 paid in storage, and a form holding 600 and 200, the
      // pledge differs and the paid amount does not.
      const next = settingsOf(values);
      // Undefined stands for a save that was called off: it leaves before `saveSettings`, so
      // nothing is written.
      if (confirm && !(await confirm(workspace, next))) return undefined;
      return saveSettings(workspace, () => changedFields(settingsOf(stored), next));
    },
    onSaved: () => toast(EVENT_WORDS.saved()),
  });
  // Runs after the workspace is replaced, not after each keystroke. A form that is being edited or
  // saved is left as it is by `followStored`.
  useEffect(() => followStored(form, valuesOf(settings)), [workspace]);
  return form;
}

/**
 * Missing amounts count as 0, and 0 becomes null so that the field shows empty. The pledge must be
 * above zero for the switch to be on, or an event with neither amount would read as paid in full,
 * 0 being equal to 0.
 */
function familyValues({ familyPledgeAmountTzs: pledge = 0, familyPaidAmountTzs: declared = 0 }: EventSettings) {
  return {
    pledge: pledge || null,
    declared: declared || null,
    isPaidInFull: pledge > 0 && declared === pledge,
    /** What the switch replaced, for whoever switches it on by mistake. */
    replaced: null as number | null,
  };
}

export function FamilySettings({ workspace }: InEvent) {
  // Drops `isPaidInFull` and `replaced`, which exist in the form alone. What is stored about full
  // payment is just that the two amounts are equal.
  const settingsOf = ({ pledge, declared }: ReturnType<typeof familyValues>) => ({
    familyPledgeAmountTzs: pledge ?? 0,
    familyPaidAmountTzs: declared ?? 0,
  });
  // The switch follows from the two amounts, so nobody else can have changed it.
  const form = useSettingsForm(workspace, familyValues, settingsOf, { compared: { isPaidInFull: () => undefined } });
  // The flag in the values is not enough to show the switch as on; the amounts must still match.
  // With 500 pledged and 500 paid, raising the pledge to 600 turns the switch off on screen and
  // brings the paid field back, still holding 500.
  const { fields, values } = form;
  // Another pledge changes nothing about what was paid.
  const isPaidInFull = values.isPaidInFull && values.declared === values.pledge;

  /** Switched off after it was saved, the declaration is gone: the members' payments count again. */
  function declareInFull(isInFull: boolean) {
    // Without a pledge there is no amount to copy into the paid field, so the switch is refused
    // and the form stays untouched.
    if (isInFull && !values.pledge) {
      toast(lang('Set the family pledge first', 'Weka kwanza ahadi ya familia'), 'error');
      return false;
    }
    // With a pledge of 500 and 200 paid, switching on gives 500 paid and remembers 200; switching
    // off again gives 200 back and forgets it. If nothing was remembered, switching off empties
    // the paid field, which is saved as 0.
    const [declared, replaced] = isInFull ? [values.pledge, values.declared] : [values.replaced, null];
    form.set({ isPaidInFull: isInFull, declared, replaced });
    return true;
  }

  // Typing in the paid field clears the flag, so reaching the pledge by hand does not hide the
  // field under the typist's fingers. The switch shows on again once it is used, or once the form
  // is filled from stored amounts that are equal.
  return (
    <Card
      title={lang('Family pot', 'Mfuko wa familia')}
      description={lang(
        'The family gives as one household, toward one pledge.',
        'Familia huchanga kwa pamoja, kufikia ahadi moja.',
      )}
    >
      <Form form={form}>
        <MoneyField field={fields.pledge} nullable label={lang('Family pledge', 'Ahadi ya familia')} />
        {(!isPaidInFull || form.others.value['declared']) && (
          <MoneyField
            field={fields.declared}
            nullable
            onChange={() => form.set({ isPaidInFull: false })}
            label={lang('Paid so far', 'Wamelipa hadi sasa')}
            hint={lang(
              "Left empty, it is the sum of the members' payments.",
              'Ikiachwa wazi, ni jumla ya malipo ya wanafamilia.',
            )}
          />
        )}
        <SwitchField
          value={isPaidInFull}
          label={lang('The family has paid in full', 'Familia imelipa yote')}
          onChange={declareInFull}
          wide
        />
      </Form>
    </Card>
  );
}

function applyMinimumNow(workspace: Workspace) {
  // Takes the minimum from the stored settings, not from the field beside the button. An amount
  // that was typed but not yet saved is therefore not applied, and with none stored the organiser
  // is told to set it first.
  const minimum = workspace.event.settings?.committeeMinPledgeTzs ?? 0;
  if (minimum <= 0) return toast(lang('Set the committee minimum first', 'Weka kima cha chini kwanza'), 'info');
  const question = lang(
    `Set the committee minimum (${formatMoney(minimum)}) as the pledge for all unpledged wanakamati now? Existing pledges stay as they are.`,
    `Weka ahadi ya kima cha chini (${formatMoney(minimum)}) kwa wanakamati wote wasioahidi sasa? Ahadi zilizopo hazibadilishwi.`,
  );
  return sendMinimum(workspace, { guestGroup: COMMITTEE_GROUP }, question);
}

function cardHint({ singleFromTzs, doubleFromTzs }: CardCuts): string {
  // The lowest sum that earns a card: the single amount when there is one, otherwise the double
  // amount. Zero for both means no rule is set, and the hint asks for the amounts instead.
  const floor = singleFromTzs || doubleFromTzs;
  if (!floor)
    return lang(
      'Set how much a guest must have paid for each card.',
      'Weka kiasi ambacho mwalikwa awe amelipa ili kupata kila kadi.',
    );
  // With single from 50,000 and double from 100,000, the parts say double from 100,000, single
  // from 50,000 up to 100,000, and no card below 50,000. With double alone, the single part drops
  // out and the no-card limit becomes 100,000.
  const [single, double] = [formatMoney(singleFromTzs), formatMoney(doubleFromTzs)];
  const upTo = doubleFromTzs > 0 ? lang(` up to ${double}`, ` hadi chini ya ${double}`) : '';
  const parts = dotted(
    doubleFromTzs > 0 && lang(`Double from ${double}`, `Double kuanzia ${double}`),
    singleFromTzs > 0 && lang(`Single from ${single}`, `Single kuanzia ${single}`) + upTo,
    lang(`below ${formatMoney(floor)} no card`, `chini ya ${formatMoney(floor)} hakuna kadi`),
  );
  return parts + lang('. Attendance = single + 2 × double.', '. Mahudhurio = single + 2 × double.');
}

export function ThresholdSettings({ workspace }: InEvent) {
  const valuesOf = ({ committeeMinPledgeTzs, cardSingleFromTzs, cardDoubleFromTzs }: EventSettings) => ({
    minimum: committeeMinPledgeTzs || null,
    single: cardSingleFromTzs || null,
    double: cardDoubleFromTzs || null,
  });
  // The reverse of `valuesOf`. An emptied minimum is stored as 0, but an emptied card amount as an
  // empty string, so the two must not be folded into one rule.
  const settingsOf = ({ minimum, single, double }: ReturnType<typeof valuesOf>): EventSettings => ({
    committeeMinPledgeTzs: minimum ?? 0,
    cardSingleFromTzs: single ?? '',
    cardDoubleFromTzs: double ?? '',
  });
  // Guests may already hold cards that depend on these amounts, so the save waits for the
  // organiser's answer when some of them would admit fewer people.
  const form = useSettingsForm(workspace, valuesOf, settingsOf, { confirm: confirmCuts });
  // These are the values being typed, and the hint under the fields is built from them: it shows
  // what the new amounts would mean before they are saved.
  const { fields, values } = form;
  const applyNow = (
    <Button id="btnApplyMinNow" variant="link" size="small" onClick={() => applyMinimumNow(workspace)}>
      {lang('Apply now', 'Weka sasa')}
    </Button>
  );
  return (
    <Card title={lang('Committee and cards', 'Kamati na kadi')}>
      <Form form={form}>
        <MoneyField
          field={fields.minimum}
          nullable
          label={lang('Committee minimum', 'Kima cha chini cha wanakamati')}
          labelAction={applyNow}
          wide
        />
        <MoneyField
          id="setCardSingleFrom"
          field={fields.single}
          nullable
          label={lang('Single card from', 'Kadi ya Single kuanzia')}
        />
        <MoneyField
          id="setCardDoubleFrom"
          field={fields.double}
          nullable
          label={lang('Double card from', 'Kadi ya Double kuanzia')}
        />
        <p id="cardHint" class="is-wide muted">
          {cardHint(cardCutsFromSettings(settingsOf(values)))}
        </p>
      </Form>
    </Card>
  );
}
