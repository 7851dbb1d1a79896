/*
 * Builds the three forms that a load passes through: weighbridge ticket, gate pass and delivery.
 * The data flows forward, since a pass takes its load from the ticket whose number is typed, and a
 * delivery takes its details from the chosen pass. Both lookups work on saved records, through the
 * ticket index and the list of passes. The pass and delivery fields are functions of the typed
 * values, so they change with what has been entered, and the fill helpers return further values
 * for the form to take.
 */
import { dayAndTimeOf } from '#contract/calendar-day.ts';
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import {
  COPIED_FROM_PASS,
  crushingDate,
  isCustomerSale,
  PASS_KEY,
  TRANSPORT_KEY,
  TYPE,
} from '#contract/manufacturing/crushing/chain.ts';
import { crushingMatchProduct } from '#contract/manufacturing/crushing/products.ts';
import { netTonnes, weighedNet } from '#contract/manufacturing/crushing/stock-position.ts';
import { nameKey } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { actionsOf, readFrom } from '#features/manufacturing-records/action-data.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { type OptionalItems, present } from '#ui/present.ts';
import { dateField } from '../../forms/common-fields.ts';
import { fillIn } from '../../forms/form-details.ts';
import type { FieldControlProps, FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { crushingFmt, deliveriesByPass, type Records } from '../frame/figures.ts';
import { seesPrices, settings, settingsStore } from '../frame/quarry.ts';
import { passTypes } from '../frame/terms.ts';
import {
  choice,
  crushingForm,
  figure,
  FLEET_LISTS,
  grossNotAboveTare,
  money,
  productField,
  REQUIRED,
  suggested,
  text,
} from './crushing-form.ts';
import { DeliveryPhoto, PHOTO_KEY } from './delivery-photo.tsx';
import { CUSTOMER_ID, crushingCustomers, knowsAllCustomers } from './picker-lists.ts';
import { driverPicker, picker } from './pickers.ts';

/** Held by the form but never saved: the net was typed, so tare and gross leave it alone. */
const NET_BY_HAND = 'netByHand';

const [passes, deliveries] = [actionsOf(TYPE.pass), actionsOf(TYPE.delivery)];

/**
 * Goes by the highest number and not by the count, so gaps do no harm: WB-0007 and WB-0012 give
 * WB-0013. Numbers in another pattern count as 0, and with none that fit the first is WB-0001. The
 * padding is a minimum width, so WB-9999 is followed by WB-10000.
 */
function nextTicketNumber(numbers: string[]): string {
  const last = numbers.reduce((most, number) => Math.max(most, Number(/^WB-(\d+)$/i.exec(number)?.[1] ?? 0)), 0);
  return `WB-${String(last + 1).padStart(4, '0')}`;
}

function ticketIndex(records: Records) {
  const byNumber = new Map<string, Details>();
  for (const { details } of records) {
    const key = nameKey(detailText(details, 'Ticket ID'));
    // A ticket without a number cannot be looked up and is left out. Where two records share a
    // number, the first in the list is kept, and the options show that same record.
    if (key && !byNumber.has(key)) byNumber.set(key, details);
  }
  const options = [...byNumber.values()].toReversed().map((details) => {
    const value = detailText(details, 'Ticket ID');
    return { value, label: value, sub: detailText(details, 'Vehicle') };
  });
  return { byNumber, options, next: nextTicketNumber([...byNumber.keys()]) };
}

const tickets = readFrom([TYPE.ticket], ticketIndex);

/**
 * Sale passes that no delivery names yet, the last in the records' order first. It depends on both
 * lists, so a saved delivery takes its pass off once the deliveries are read again.
 */
const passesUnderway = joined([passes, deliveries], () => {
  const delivered = deliveriesByPass(deliveries.data ?? []);
  return (passes.data ?? [])
    .filter((pass) => isCustomerSale(pass.details) && !delivered.has(pass.actionId))
    .toReversed();
});

/**
 * With gross 30000 and tare 12000 the net becomes 18000. Nothing is returned when the net is not
 * above zero or was typed by hand. Emptying the net field blanks the mark as well, so the next
 * change of tare or gross fills it again.
 */
const fillNet = (typed: Typed): Typed =>
  weighedNet(typed) > 0 && !typed[NET_BY_HAND] ? { 'Net (kg)': String(weighedNet(typed)) } : {};

function NetHint({ typed }: { typed: Typed }) {
  if (weighedNet(typed) > 0) {
    return (
      <Notice id="crushingWbNetHint">
        <strong>{`${lang('Net: ', 'Halisi: ')}${crushingFmt(weighedNet(typed))} kg`}</strong>{' '}
        <Text tone="neutral">(gross − tare)</Text>
        {detailNumber(typed, 'Tare (kg)') <= 0 && (
          <Text tone="danger">
            {' '}
            {lang(
              "Without a tare, the lorry's own weight counts as load.",
              'Bila tare, uzito wa gari lenyewe unahesabiwa kama mzigo.',
            )}
          </Text>
        )}
      </Notice>
    );
  }
  if (detailNumber(typed, 'Gross (kg)') <= 0) return null;
  return (
    <Notice id="crushingWbNetHint" tone="danger">
      {grossNotAboveTare()}
    </Notice>
  );
}

/** Those of these details that the record has, with its product under the name that it has now. */
function copied(details: Details, keys: string[]): Typed {
  const label = detailText(details, 'Product');
  const now = { ...details, Product: crushingMatchProduct(settings().products, label)?.name ?? label };
  return Object.fromEntries(keys.map((key) => [key, detailText(now, key)]).filter(([, value]) => value));
}

const LOAD_KEYS = ['Vehicle', 'Driver', 'Product', 'Invoice ref', 'Destination', 'Quantity (t)'];

function loadOf(typed: Typed): Typed {
  const ticket = tickets.data?.byNumber.get(nameKey(typed['Weighbridge ticket'] ?? ''));
  // The tonnes come from netTonnes and are put over the ticket's own details before the keys are
  // picked. A number that matches no ticket brings nothing.
  return ticket ? copied({ ...ticket, 'Quantity (t)': netTonnes(ticket) }, LOAD_KEYS) : {};
}

/** Another ticket is another load: one without an invoice must not keep the invoice of the one before. */
function fillLoad(typed: Typed): Typed {
  const load = loadOf(typed);
  const brought = Object.fromEntries(LOAD_KEYS.map((key) => [key, load[key] ?? '']));
  return fillIn(typed, 'Weighbridge ticket', brought, true);
}

/** Whom Accounting knows by the customer's name, and which of them was meant. */
function customerMeant(details: Details) {
  const name = nameKey(detailText(details, 'Customer'));
  const namesakes = crushingCustomers.data?.filter(({ label }) => nameKey(label) === name) ?? [];
  const picked = namesakes.find(({ value }) => value === details[CUSTOMER_ID]);
  // The stored id counts only among customers who bear the typed name, so one left from an earlier
  // name is ignored. A single namesake is taken without an id; with two and no matching id, nobody
  // is meant.
  return { namesakes, meant: picked ?? (namesakes.length === 1 ? namesakes[0] : undefined) };
}

/** An invoice finds its loads by their customer, so a slip in the name leaves the load without its invoice. */
function customerHint(typed: Typed): string | undefined {
  const { namesakes, meant } = customerMeant(typed);
  if (namesakes.length > 1) {
    return (
      meant?.sub ??
      lang('Several customers have this name. Pick yours from the list.', 'Wateja kadhaa wana jina hili. Chagua wako.')
    );
  }
  // No warning while the name is blank, or while the customer list is not loaded or may be cut
  // short, because a missing name then proves nothing.
  const isKnown = namesakes.length === 1 || !typed.Customer?.trim() || !knowsAllCustomers();
  if (isKnown) return undefined;
  return lang(
    'Not a customer in Accounting. Check the spelling: an invoice finds its loads by the name.',
    'Si mteja wa Uhasibu. Hakikisha tahajia: ankara hupata mizigo yake kwa jina.',
  );
}

function customerFields(typed: Typed): FormField[] {
  return [
    picker('Customer', { hint: customerHint(typed) }),
    { key: CUSTOMER_ID, sw: CUSTOMER_ID, kind: 'custom', Control: () => null },
  ];
}

/**
 * Looks the pass up by its action id among the loaded passes. With no pass chosen, or the list not
 * there, the result is empty and the delivery gets no first values from it.
 */
function passOf(details: Details): Typed {
  const pass = passes.data?.find(({ actionId }) => actionId === details[PASS_KEY]);
  return copied(pass?.details ?? {}, COPIED_FROM_PASS);
}

function passField(): FormField {
  const options = (passesUnderway.data ?? []).map((pass) => ({
    value: pass.actionId,
    label: dotted(
      ...['Vehicle', 'Product', 'Destination'].map((key) => detailText(pass.details, key)),
      formatCalendarDate(crushingDate(pass)),
    ),
  }));
  return { key: PASS_KEY, en: 'Gate pass', sw: 'Hati ya getini', kind: 'select', options, required: true, wide: true };
}

function DeliveredAt({ label, value, set }: FieldControlProps) {
  return <DateTimeField wide label={label} value={value} onChange={(moment) => set({ 'Delivered at': moment })} />;
}

export const DISPATCH_FORMS: FormTable = {
  ...crushingForm(TYPE.ticket, {
    // They tell the next number. Without them it is typed.
    needs: joined([settingsStore.resource], () => true, [tickets]),
    renews: [...FLEET_LISTS, tickets],
    fields: () => [
      text('Ticket ID', { ...REQUIRED, initial: tickets.data?.next }),
      dateField(),
      picker('Vehicle', REQUIRED),
      driverPicker(),
      productField(REQUIRED),
      figure('Tare (kg)', { fills: fillNet }),
      figure('Gross (kg)', { ...REQUIRED, fills: fillNet }),
      figure('Net (kg)', { fills: (typed) => ({ [NET_BY_HAND]: typed['Net (kg)'] ?? '' }) }),
      text('Invoice ref'),
      text('Destination'),
    ],
    Note: NetHint,
    // The check waits for a gross to be entered. It yields the message when the net is zero or
    // less, and false otherwise.
    validate: (typed) => Boolean(typed['Gross (kg)']) && weighedNet(typed) <= 0 && grossNotAboveTare(),
  }),
  ...crushingForm(TYPE.pass, {
    renews: [...FLEET_LISTS, tickets, crushingCustomers],
    fields(typed) {
      // Again as first values: the tickets may come after the number was typed.
      const load = loadOf(typed);
      const fields: OptionalItems<FormField> = [
        choice('Pass type', passTypes.options(), { initial: 'customer-sale' }),
        dateField(),
        suggested('Weighbridge ticket', tickets.data?.options ?? [], { wide: true, fills: fillLoad }),
        picker('Vehicle', REQUIRED),
        driverPicker(),
        productField({ required: isCustomerSale(typed) }),
        figure('Quantity (t)'),
        ...(isCustomerSale(typed) ? customerFields(typed) : []),
        isCustomerSale(typed) && text('Invoice ref'),
        text('Destination'),
        text('Madini receipt'),
        picker('Transporter', { required: detailNumber(typed, TRANSPORT_KEY) > 0 }),
        money(TRANSPORT_KEY),
      ];
      // The load gives a first value, and a field's own initial, spread later, wins over it.
      // Fields that do not apply to this pass type are false and are removed by present.
      return present(fields).map((field) => ({ initial: load[field.key], ...field }));
    },
    // Works out the id from the name, so a name typed by hand gets its customer's id when it has
    // one namesake. An ambiguous name gives undefined.
    adds: (details) => ({ [CUSTOMER_ID]: customerMeant(details).meant?.value }),
  }),
  ...crushingForm(TYPE.delivery, {
    needs: joined([settingsStore.resource, passesUnderway], () => true),
    renews: [passesUnderway],
    fields(typed) {
      // The same copy gives the first values here and the base of what adds returns. In adds the
      // later spreads win: the pass, then a transport amount of 0 for those who see prices, then
      // the entered details. Without sight of prices the field is absent, and the pass's amount
      // stands unless the details carry one.
      const pass = passOf(typed);
      return [
        passField(),
        dateField(),
        text('Receiver', REQUIRED),
        figure('Delivered qty (t)', { initial: pass['Quantity (t)'] }),
        picker('Transporter', { initial: pass.Transporter, required: detailNumber(typed, TRANSPORT_KEY) > 0 }),
        seesPrices() &&
          money(TRANSPORT_KEY, {
            initial: pass[TRANSPORT_KEY],
            hint: lang('It becomes a bill to pay the transporter.', 'Inakuwa bili ya kumlipa msafirishaji.'),
          }),
        { ...text('Delivered at', { initial: dayAndTimeOf(new Date()) }), kind: 'custom', Control: DeliveredAt },
        { key: PHOTO_KEY, en: 'Delivery photo', sw: 'Picha ya mzigo', kind: 'custom', Control: DeliveryPhoto },
      ];
    },
    // A transport amount that was emptied in the form must not come back from the pass.
    adds: (details) => ({ ...passOf(details), ...(seesPrices() && { [TRANSPORT_KEY]: '0' }), ...details }),
  }),
};
