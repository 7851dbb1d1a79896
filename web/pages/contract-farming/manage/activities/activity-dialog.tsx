import { today } from '#contract/calendar-day.ts';
import { withBothDates } from '#contract/farming/manage/farm-blob.ts';
import { idsOf } from '#contract/farming/manage/farm-index.ts';
import type { Activity, Practice } from '#contract/farming/manage/farm-records.ts';
import { isInputCalled } from '#contract/farming/manage/practice-words.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { countedIn } from '#contract/inventory/counted-units.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { may } from '../../oversight/rights.ts';
import { addRecords, farmBlob, findRecord, newRecordId } from '../../store/farm-store.ts';
import { activityKinds, usesStock } from '../cost-kinds.ts';
import { PaymentMethodField, UnitField, WordField } from '../fields.tsx';
import { PlaceField, placeWithId } from '../places/place-field.tsx';
import { practiceText, storedPracticeText } from '../practice-text.ts';
import { inputs } from '../suggestions.ts';
import { activityStatuses, FARM_WORDS } from '../terms.ts';
import { WorkerPicker, workerName } from '../workers/worker-picker.tsx';
import { saveActivityChange } from './activity-changes.ts';
import { PhotosField } from './activity-photos.tsx';

export interface ActivityStart {
  activityId?: string;
  placeId?: string | undefined;
  /** The step of a formula that is being carried out. */
  step?: Practice;
}

function valuesOf(activity: Partial<Activity>) {
  return {
    placeId: activity.subPlotId || activity.plotId || activity.farmId || '',
    action: practiceText(activity.action),
    kind: activity.kind ?? '',
    activityDate: activity.activityDate ?? '',
    day: activity.day ?? null,
    input: practiceText(activity.input),
    qty: (activity.qty ?? activity.quantity) || null,
    unitQty: activity.unitQty || activity.unit || '',
    totalCost: activityCost({ id: '', ...activity }) || null,
    workerId: activity.workerId ?? '',
    paidBy: activity.paidBy ?? '',
    status: activity.status || 'pending',
    images: activity.images ?? [],
  };
}

type Values = ReturnType<typeof valuesOf>;

function storedFields({ placeId, day, qty, totalCost, ...values }: Values): Partial<Activity> {
  return {
    ...values,
    ...idsOf(placeWithId(placeId)),
    action: storedPracticeText(values.action),
    input: storedPracticeText(values.input),
    date: values.activityDate,
    // 0 is the day of planting.
    day: day ?? undefined,
    qty: qty ?? 0,
    totalCost: totalCost ?? 0,
    workerName: workerName(values.workerId),
  };
}

function fromStep({ action, kind = '', input, qtyPerAcre, unitQty, day }: Practice = {}): Partial<Activity> {
  return { action, kind: kind === 'plant' ? 'Planting' : capitalise(kind), input, qty: qtyPerAcre, unitQty, day };
}

const stockItemCalled = (input: string) =>
  catalogue.data?.find((item) => isInputCalled(item.name, storedPracticeText(input)));

/** Weeding takes nothing out of the stock, whatever it names. */
function kindHint({ kind, input }: Fields<Values>): string | undefined {
  const item = input.value && !usesStock(kind.value) ? stockItemCalled(input.value) : undefined;
  return (
    item &&
    lang(
      `The stock of ${item.name} changes only with a kind such as Herbicide, Pesticide or Fertilizer.`,
      `Stoki ya ${item.name} hubadilika kwa aina kama Dawa ya magugu, Dawa ya wadudu au Mbolea tu.`,
    )
  );
}

/** Bags say nothing about a stock that is counted in kilos. */
function unitHint({ kind, input, unitQty }: Fields<Values>): string | undefined {
  if (!input.value || !unitQty.value || !usesStock(kind.value)) return undefined;
  const { name, unitOfMeasure = '' } = stockItemCalled(input.value) ?? {};
  if (!name || countedIn(unitOfMeasure, 1, unitQty.value) !== undefined) return undefined;
  return lang(
    `The stock of ${name} is counted in ${unitOfMeasure} and will not change.`,
    `Stoki ya ${name} huhesabiwa kwa ${unitOfMeasure}, na haitabadilika.`,
  );
}

function ActivityFields({ fields, stored }: { fields: Fields<Values>; stored?: Activity }) {
  const waitsForApproval = stored?.paid && farmBlob().security.requirePaidActivityDualApproval;
  return (
    <>
      <PlaceField field={fields.placeId} required={!stored} />
      <TextField
        label={FARM_WORDS.activity()}
        placeholder={lang('e.g. First weeding', 'mf. Palizi ya kwanza')}
        required
        field={fields.action}
      />
      <WordField label={FARM_WORDS.kind()} hint={kindHint(fields)} options={activityKinds()} field={fields.kind} />
      <DateField label={WORDS.date()} field={fields.activityDate} />
      <NumberField
        label={lang('Day from planting', 'Siku tangu kupanda')}
        nullable
        whole
        min={-999}
        field={fields.day}
      />
      <SuggestField label={FARM_WORDS.input()} options={inputs()} wide field={fields.input} />
      <NumberField label={WORDS.quantity()} nullable min={0} field={fields.qty} />
      <UnitField field={fields.unitQty} hint={unitHint(fields)} />
      <WorkerPicker field={fields.workerId} storedName={stored?.workerName} />
      <MoneyField
        label={lang('Total cost', 'Gharama yote')}
        hint={
          waitsForApproval &&
          lang('Paid already: a change needs two approvals.', 'Imeshalipwa: badiliko linahitaji idhini mbili.')
        }
        nullable
        field={fields.totalCost}
      />
      <PaymentMethodField field={fields.paidBy} />
      {!stored && (
        <SelectField<string> label={WORDS.status()} options={activityStatuses.options()} field={fields.status} />
      )}
      <PhotosField field={fields.images} />
    </>
  );
}

function editActivity(stored: Activity) {
  const initial = valuesOf(stored);
  return openFormDialog({
    title: lang('Edit Activity', 'Hariri Shughuli'),
    initial,
    body: ({ fields }) => <ActivityFields fields={fields} stored={stored} />,
    submit(values) {
      const changes = changedFields(storedFields(initial), storedFields(values));
      return Object.keys(changes).length === 0 || saveActivityChange(stored, changes) ? succeed(null) : undefined;
    },
  });
}

function addActivity({ placeId = '', step }: ActivityStart) {
  return openFormDialog({
    title: lang('Add Activity', 'Ongeza Shughuli'),
    initial: { ...valuesOf({ ...fromStep(step), activityDate: today() }), placeId },
    body: ({ fields }) => <ActivityFields fields={fields} />,
    submit(values) {
      const loggedAt = new Date().toISOString();
      addRecords(
        'activities',
        withBothDates({ id: newRecordId('act'), ...storedFields(values), paid: false, loggedAt }),
      );
      return succeed(null);
    },
    success: lang('Activity added.', 'Shughuli imeongezwa.'),
  });
}

export function openActivityDialog(start: ActivityStart = {}): void {
  const stored = findRecord('activities', start.activityId);
  if (stored) void editActivity(stored);
  else if (may('activity.create')) void addActivity(start);
  else toast(lang('You do not have permission to create activities.', 'Huna ruhusa ya kuongeza shughuli.'), 'error');
}
