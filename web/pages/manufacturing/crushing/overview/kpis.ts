/*
 * Defines the quarry's key figures and chooses which of them, and which entry buttons, the role in
 * force gets. Records are read once for the crushing types and grouped into a log, and each
 * figure's compute draws what it needs from that log. A preset then names figures and flows by
 * key, and kpisInForce and flowsInForce strip out what the settings or the role do not allow.
 * Callers should go through those two, since KPIS itself applies no permissions.
 */
import { today } from '#contract/calendar-day.ts';
import {
  crushingDate,
  CRUSHING_ACTION_TYPES,
  isCustomerSale,
  TAB_FLOWS,
  TYPE,
} from '#contract/manufacturing/crushing/chain.ts';
import { crushingComputeStock } from '#contract/manufacturing/crushing/stock-position.ts';
import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import type { Kpi } from '../../shared-mode/role-dashboard.tsx';
import { fuelHeld } from '../fleet/fleet-register.ts';
import {
  crushingFmt,
  deliveriesByPass,
  litresText,
  plantYield,
  type Records,
  tonnesText,
  totalOf,
  totalOutput,
} from '../frame/figures.ts';
import { isOn, mayRecord, roles, settings } from '../frame/quarry.ts';
import { onHand } from '../records/stock.ts';
import { royaltyByProduct, royaltyDue } from '../reports/royalty.ts';

/**
 * Caps the quick entry buttons, applied in flowsInForce after the permission filter.
 */
const MOST_BUTTONS = 4;

/** The records of each operational type, oldest first. */
export type Log = (type: string) => Records;

/**
 * Groups once, so asking for a type is a lookup and not a new scan. Grouping keeps the order of
 * the input, so oldest first holds only if the records arrive that way. A type without records
 * gives an empty list, and the figures need no test for it.
 */
function logOf(records: Records): Log {
  const byType = Map.groupBy(records, ({ actionType }) => actionType);
  return (type) => byType.get(type) ?? [];
}

/**
 * For a log over a narrower set of types; a type that was not read simply looks empty.
 */
export const crushingLogOf = (types: readonly string[]) => readFrom(types, logOf);

export const crushingLog = crushingLogOf(CRUSHING_ACTION_TYPES);

/** It is left out while the stage of `type` is off. */
type QuarryKpi = Kpi<Log> & { type: string };

/** A figure of the records whose day begins as today does: ten characters for today, seven for this month. */
function over(characters: number, sub: () => string) {
  return (type: string, label: Words, figure: (records: Records, log: Log) => string): QuarryKpi => ({
    type,
    label,
    compute(log) {
      // Today is asked on each compute, so a page left open past midnight moves to the new day the
      // next time it computes.
      const start = today().slice(0, characters);
      // The period applies to other types too. A figure that reaches for a second type through
      // this log, as the royalty does for tickets, sees only that type's records of the same
      // period.
      const inPeriod: Log = (other) => log(other).filter((record) => crushingDate(record).startsWith(start));
      return { value: figure(inPeriod(type), inPeriod), sub: sub() };
    },
  });
}

const daily = over(10, () => lang('Today', 'Leo'));
const monthly = over(7, () => lang('This month', 'Mwezi huu'));
const count = (records: Records) => formatNumber(records.length);
/**
 * Tickets hold kilograms, so 12,500 kg is shown as 12.5 t.
 */
const weighed = (tickets: Records) => tonnesText(totalOf(tickets, 'Net (kg)') / 1000);

/**
 * Not bound to a period: a customer sale pass from an earlier month still counts until a delivery
 * names its action id. Passes of other kinds are not counted.
 */
function underway(log: Log) {
  const delivered = deliveriesByPass(log(TYPE.delivery));
  return {
    value: count(log(TYPE.pass).filter((pass) => isCustomerSale(pass.details) && !delivered.has(pass.actionId))),
  };
}

function reservoir(log: Log) {
  const [litres, floor] = [fuelHeld(log(TYPE.fuel)), settings().fuelReservoirMinLitres ?? 0];
  // No known fuel level gives a figure without a value, which is different from an empty reservoir
  // at 0 L.
  if (litres === undefined) return {};
  // A floor of 0, also used when none is set, turns the warning off. With a floor of 500, 499 L is
  // low and 500 L is not.
  const isLow = floor > 0 && litres < floor;
  return { value: litresText(litres), sub: isLow ? lang('Below its floor', 'Chini ya kiwango') : undefined };
}

/**
 * Presets and custom roles refer to these keys, so renaming one drops the figure from their lists
 * without an error.
 */
export const KPIS: Record<string, QuarryKpi> = {
  blasted: monthly(TYPE.blast, ['Blasted', 'Zilizolipuliwa'], (blasts) => tonnesText(totalOf(blasts, 'Tonnage'))),
  hauled: monthly(TYPE.activity, ['Rock moved', 'Mawe yaliyohamishwa'], (work) => tonnesText(totalOf(work, 'Tonnage'))),
  produced: monthly(TYPE.run, ['Produced', 'Imezalishwa'], (runs) => tonnesText(totalOutput(runs))),
  yield: monthly(TYPE.run, ['Plant yield', 'Ufanisi wa kiwanda'], (runs) => plantYield(runs).text),
  mixed: monthly(TYPE.mix, ['Blended', 'Imechanganywa'], (mixes) => tonnesText(totalOf(mixes, 'Quantity (t)'))),
  stock: {
    type: TYPE.run,
    label: ['Stock on hand', 'Stoki iliyopo'],
    // Uses the full log, not a period, because stock is what all runs, mixes and tickets leave
    // behind. The records are joined type by type, so they are not in date order across types.
    compute: (log) => ({
      value: tonnesText(
        onHand(crushingComputeStock([TYPE.run, TYPE.mix, TYPE.ticket].flatMap(log), settings().products)),
      ),
    }),
  },
  ticketsToday: daily(TYPE.ticket, ['Tickets', 'Tiketi'], count),
  weighedToday: daily(TYPE.ticket, ['Net weighed', 'Uzito halisi'], weighed),
  weighedOut: monthly(TYPE.ticket, ['Weighed out', 'Imetoka'], weighed),
  passesToday: daily(TYPE.pass, ['Gate passes', 'Hati za getini'], count),
  inTransit: { type: TYPE.delivery, label: ['In transit', 'Njiani'], compute: underway },
  delivered: monthly(TYPE.delivery, ['Delivered', 'Zimefika'], count),
  machineHours: monthly(TYPE.card, ['Machine hours', 'Saa za mitambo'], (cards) =>
    crushingFmt(totalOf(cards, 'Hours used')),
  ),
  downtime: monthly(TYPE.card, ['Downtime (h)', 'Kusimama (saa)'], (cards) =>
    crushingFmt(totalOf(cards, 'Downtime (hrs)')),
  ),
  reservoir: { type: TYPE.fuel, label: ['Fuel reservoir', 'Hifadhi ya mafuta'], compute: reservoir },
  royalty: {
    ...monthly(TYPE.pass, ['Royalty due', 'Mrabaha'], (passes, log) =>
      formatMoney(royaltyDue(royaltyByProduct(passes, log(TYPE.ticket), settings().products))),
    ),
    money: true,
  },
};

interface Preset {
  kpis: string[];
  flows: string[];
}

/**
 * A role missing here, such as crushing_production_manager, gets WHOLE_QUARRY instead.
 */
export const CRUSHING_ROLE_PRESETS: Partial<Record<string, Preset>> = {
  quarry_supervisor: {
    kpis: ['blasted', 'hauled', 'machineHours', 'downtime'],
    flows: [TYPE.activity, TYPE.blast, TYPE.card],
  },
  crusher_operator: { kpis: ['produced', 'yield', 'mixed', 'stock'], flows: TAB_FLOWS['crushing-plant'] },
  weighbridge_officer: { kpis: ['ticketsToday', 'weighedToday', 'weighedOut'], flows: [TYPE.ticket] },
  gate_officer: { kpis: ['passesToday', 'inTransit', 'delivered'], flows: TAB_FLOWS['crushing-gate'] },
  equipment_clerk: { kpis: ['machineHours', 'downtime', 'reservoir'], flows: TAB_FLOWS['crushing-equipment'] },
};

const WHOLE_QUARRY: Preset = {
  kpis: ['produced', 'yield', 'weighedOut', 'stock', 'reservoir', 'royalty'],
  flows: [TYPE.ticket, TYPE.pass, TYPE.run, TYPE.fuel],
};

/**
 * Keeps the first flow of each tab, so the order within TAB_FLOWS decides which one a custom role
 * is offered. The slice keeps a list, which stays empty for a tab without flows.
 */
const PRIMARY_FLOWS = new Map(Object.entries(TAB_FLOWS).map(([tab, flows]) => [tab, flows.slice(0, 1)]));

function presetInForce(): Preset {
  const { role, custom, isSuspended } = roles.access.value;
  // Tested before role and custom settings, so a suspended user gets neither figures nor buttons
  // whatever else is set.
  if (isSuspended) return { kpis: [], flows: [] };
  if (!custom) return CRUSHING_ROLE_PRESETS[role] ?? WHOLE_QUARRY;
  // A custom role names its figures directly, but its buttons come from its tabs: two tabs with
  // flows give two buttons. Missing lists count as empty.
  return { kpis: custom.kpis ?? [], flows: (custom.tabs ?? []).flatMap((tab) => PRIMARY_FLOWS.get(tab) ?? []) };
}

/**
 * Keys that KPIS does not know are dropped by the empty list. What is left needs its stage
 * switched on, and a figure marked as money, here the royalty, also needs the right to see prices.
 */
export const kpisInForce = () =>
  presetInForce()
    .kpis.flatMap((key) => KPIS[key] ?? [])
    .filter(({ type, money }) => isOn(type) && (!money || roles.access.value.seesPrices));

/**
 * Filtering comes before the cut, so a refused flow does not use up a place: of five flows with
 * one refused, four remain, where cutting first could leave three.
 */
export const flowsInForce = () => presetInForce().flows.filter(mayRecord).slice(0, MOST_BUTTONS);
