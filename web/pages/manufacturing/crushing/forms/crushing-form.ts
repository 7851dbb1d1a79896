/*
 * Holds the field builders that the crushing forms share, and `crushingForm`, which wraps a set of
 * fields into an entry of the form table. A builder takes the key of a detail and finds its
 * Swahili label by that key, while the choices of product and process come from the quarry's
 * settings. On saving, the record is posted first and any follow-up runs after it; a shortfall
 * there is shown to the user but does not undo the record.
 */
import type { Details } from '#contract/manufacturing/action.ts';
import { kindOf } from '#contract/manufacturing/crushing/products.ts';
import { isUsable, type Process, type ProductKind } from '#contract/manufacturing/crushing/settings.ts';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { processName } from '#features/crushing/process-name.ts';
import { actionFailureText, postAction } from '#features/manufacturing-records/action-data.ts';
import type { Option } from '#ui/form/options/options.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { FillingOption, FormField, PlainForm } from '../../forms/plain-form.ts';
import { usualTypeLabel } from '../../history/action-words.ts';
import { fleetDrivers, fleetVehicles } from '../fleet/fleet-register.ts';
import { settings, settingsStore } from '../frame/quarry.ts';
import { costGroups, type DetailKey, swahiliOf } from '../frame/terms.ts';

/**
 * Leaves out `key`, `sw`, `kind` and `options`, which the builders set, so a caller cannot
 * override them by way of `extra`.
 */
export type Extra = Pick<
  FormField,
  'en' | 'required' | 'hint' | 'placeholder' | 'heading' | 'fills' | 'initial' | 'wide'
>;

export const REQUIRED = { required: true };

export const FLEET_LISTS = [fleetDrivers, fleetVehicles];

export const grossNotAboveTare = () => lang('Gross must be greater than tare.', 'Gross lazima izidi tare.');

/**
 * Sets no `kind`; the builders below spread this and add their own.
 */
export const text = (key: DetailKey, extra?: Extra) => ({ key, sw: swahiliOf(key), ...extra });

export const figure = (key: DetailKey, extra?: Extra): FormField => ({ ...text(key, extra), kind: 'number' });

export const money = (key: DetailKey, extra?: Extra): FormField => ({ ...text(key, extra), kind: 'money' });

export const choice = (key: DetailKey, options: readonly Option[], extra?: Extra): FormField => ({
  ...text(key, extra),
  kind: 'select',
  options,
});

export const suggested = (key: DetailKey, options: readonly FillingOption[], extra?: Extra): FormField => ({
  ...text(key, extra),
  kind: 'suggest',
  options,
});

export const NOTE: FormField = { ...text('Note'), kind: 'long' };

/**
 * Reads the settings at each call, so a form built later follows a changed list. Without a kind it
 * gives all the products.
 */
export const productsOf = (kind?: ProductKind) =>
  settings().products.filter((product) => !kind || kindOf(product) === kind);

export function productField(extra?: Extra, kind?: ProductKind): FormField {
  return choice(
    'Product',
    productsOf(kind).map(({ name }) => ({ value: name, label: name })),
    extra,
  );
}

/**
 * A missing `sortOrder` makes the difference NaN, which is falsy like the 0 of equal orders, so
 * the names decide. Orders 2 and 5 give -3 and put the first ahead.
 */
const inOrder = (one: Process, other: Process) =>
  (one.sortOrder ?? Number.NaN) - (other.sortOrder ?? Number.NaN) || one.name.localeCompare(other.name);

export function processField(extra?: Extra): FormField {
  const usable = settings().processes.filter(isUsable).toSorted(inOrder);
  // Only "overhead" is compared, so a process without a cost group gives false on both sides under
  // "direct" and is listed there, which is also where `processCosts` counts it. The saved value is
  // the name from the settings, whatever label is shown, because the costs are later matched to
  // their process by it.
  const options = costGroups.values.flatMap((group) =>
    usable
      .filter(({ costGroup }) => (costGroup === 'overhead') === (group === 'overhead'))
      .map(({ name }) => ({ value: name, label: processName(name), group: costGroups.label(group) })),
  );
  return choice('Process', options, extra);
}

/**
 * The keys are the reasons a refusal may carry and have to match them exactly; a failure with
 * another reason is left to `actionFailureText`.
 */
function refusalText(failure: Failure): string {
  return actionFailureText(failure, {
    role_required: lang('Your role does not allow this.', 'Jukumu lako haliruhusu hili.'),
    location_not_allowed: lang('Your role does not work at this location.', 'Jukumu lako halifanyi kazi eneo hili.'),
    step_switched_off: lang('This stage is switched off for your quarry.', 'Hatua hii imezimwa kwenye wigo wako.'),
    run_is_empty: lang('Enter what went in or what came out.', 'Andika kilichoingia au kilichotoka.'),
    output_above_input: lang('More cannot come out than went in.', 'Kilichotoka hakiwezi kuzidi kilichoingia.'),
    same_location: lang('Choose two different locations.', 'Chagua maeneo mawili tofauti.'),
    ticket_number_taken: lang('Another ticket has this number.', 'Tiketi nyingine ina namba hii.'),
    net_above_gross: lang('Net cannot be more than gross.', 'Uzito halisi hauwezi kuzidi jumla.'),
    already_delivered: lang('This pass has already been delivered.', 'Mzigo wa hati hii umeshafika.'),
    dispatch_not_cleared: lang(
      'This load needs a paid invoice, an invoice with payment terms, or a customer on the credit list.',
      'Mzigo huu unahitaji ankara iliyolipwa, ankara yenye muda wa kulipa, au mteja aliye kwenye orodha ya mkopo.',
    ),
  });
}

/**
 * `title` and `save` are left out because `crushingForm` makes them.
 */
interface OwnParts extends Omit<PlainForm, 'title' | 'save'> {
  /** Details that follow from the fields, such as the id behind a picked name. */
  adds?: (details: Details) => Details;
  /** What is posted elsewhere once the record stands. It answers what did not get through. */
  after?: (details: Details) => Promise<string | undefined>;
}

/** An entry of the form table. It waits for the settings, from which its lists come. */
export function crushingForm(type: string, { adds, after, ...own }: OwnParts): Record<string, PlainForm> {
  async function save(details: Details) {
    // What `adds` gives is spread last, so it wins over a typed detail of the same key.
    const saved = await postAction(type, { ...details, ...adds?.(details) });
    // Returns before `after` runs, so nothing is posted elsewhere for a record that was refused.
    // The form gets a text for a refusal and the result itself for a success.
    if (!saved.ok) return refusalText(saved);
    const shortfall = await after?.(details);
    // The alert is awaited, so the save does not finish until the user has been told; it still
    // answers as saved.
    if (shortfall) await vxAlert(shortfall);
    return saved;
  }
  // `own` is spread last, so a form may name other `needs` than the settings. The type is the key,
  // which lets the form tables be joined by spreading.
  return { [type]: { title: () => usualTypeLabel(type), needs: settingsStore.resource, save, ...own } };
}
