/*
 * Defines the coffee KPIs and decides which of them, and which quick forms, the current role gets.
 * Each KPI computes its figure on demand from one KpiContext, which holds the log records and the
 * movements. presetInForce picks KPI keys and flows for the role; kpisInScope then turns keys into
 * KPIs and drops those whose source flows are all off. The settings act at two points: isFlowOn
 * decides whether a KPI appears, while typeCounts decides which record types feed a figure built
 * with over.
 */
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import {
  CERTIFIABLE_TYPES,
  DELIVERY_TYPES,
  isFlowOn,
  TAB_FLOWS,
  typeCounts,
} from '#contract/manufacturing/coffee/chain.ts';
import { isOpenMovement, type Movement } from '#contract/manufacturing/coffee/movement.ts';
import { acceptedKg, PRICE_KEY } from '#contract/manufacturing/coffee/weight-chain.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import type { Kpi } from '../../shared-mode/role-dashboard.tsx';
import { coffeeLog } from '../frame/coffee-log.ts';
import { kgText, meanText, ofType, type Records, shareText, totalOf, worthOf } from '../frame/figures.ts';
import { driverAccounts, releasesIn } from '../frame/roll-ups.ts';
import { mayRecord, roles, settings } from '../frame/works.ts';
import { movements } from '../movements/movement-data.ts';

interface KpiContext {
  records: Records;
  movements: readonly Movement[];
}

/** Shown while any of its `sources` is on. */
type CoffeeKpi = Kpi<KpiContext> & { sources: string[] };

/**
 * The empty-array fallbacks let the compute functions work without null checks: with no data a
 * count is simply 0.
 */
export const kpiContext = joined([coffeeLog, movements], (): KpiContext => ({
  records: coffeeLog.data ?? [],
  movements: movements.data ?? [],
}));

type Figure = ReturnType<CoffeeKpi['compute']>;

/** A figure over the records of its sources that count. */
function over(sources: string[], english: string, swahili: string, figure: (records: Records) => Figure): CoffeeKpi {
  // A function, not a list, because KPIS is built once when the module loads while the settings
  // can change later; they are read each time a figure is computed. Inside over this name hides
  // the imported wording helper.
  const counted = () => sources.filter((type) => typeCounts(settings(), type));
  return { sources, label: [english, swahili], compute: ({ records }) => figure(ofType(records, ...counted())) };
}

/**
 * Takes the detail key now and returns the figure function that over runs later on the filtered
 * records.
 */
const weighing = (key: string) => (records: Records) => ({ value: kgText(totalOf(records, key)) });

/** On one basis only: kilograms of cherry and of parchment are never added together. */
function conversionToGreen({ records }: KpiContext): Figure {
  // Works on the context directly instead of through over, because it needs delivery records as
  // well as milling, its only listed source. The typeCounts filter is therefore not applied here.
  const deliveries = ofType(records, ...DELIVERY_TYPES);
  const [cherry, parchment] = [totalOf(deliveries, 'Cherry kg'), totalOf(deliveries, 'Parchment kg')];
  // `cherry || parchment` picks the divisor: cherry as soon as any was delivered, parchment only
  // when cherry totals 0. With 1,000 kg of cherry, 300 kg of parchment and 180 kg of green, the
  // share is 180 of 1,000; the 300 kg stay out and the sub text says that dry intake exists.
  const value = shareText(totalOf(ofType(records, 'coffee-milling'), 'Green bean kg out'), cherry || parchment);
  if (cherry && parchment)
    return { value, sub: lang('cherry basis (also has dry intake)', 'msingi wa cherry (pia kuna upokeaji kavu)') };
  if (cherry) return { value, sub: lang('cherry → green', 'cherry → kijani') };
  // With neither cherry nor parchment there is no basis, so the value worked out above is dropped
  // and the figure stays empty.
  return parchment ? { value, sub: lang('parchment → green', 'parchment → kijani') } : {};
}

/** Custom roles store these keys, so none may be renamed. */
export const KPIS: Record<string, CoffeeKpi> = {
  intake_kg: over(DELIVERY_TYPES, 'Coffee accepted', 'Kahawa iliyopokelewa', (records) => ({
    value: kgText(Math.round(sumBy(records, ({ details }) => acceptedKg(details)))),
    sub: lang(counted(records.length, 'delivery', 'deliveries'), `Mizigo ${records.length}`),
  })),
  tickets: over(['coffee-weighbridge'], 'Weighbridge tickets', 'Tiketi za mzani', (records) => ({
    value: records.length,
  })),
  driver_owed: over(
    ['coffee-weighbridge', 'coffee-driver-liability'],
    'Owed by drivers',
    'Deni la madereva',
    (records) => ({
      value: kgText(sumBy(driverAccounts(records), ({ outstanding }) => outstanding)),
    }),
  ),
  green_kg: over(['coffee-milling'], 'Green milled', 'Punje zilizosagwa', weighing('Green bean kg out')),
  conversion: {
    sources: ['coffee-milling'],
    label: ['Conversion to green', 'Ubadilishaji kuwa punje za kijani'],
    compute: conversionToGreen,
  },
  bags: over(['coffee-bagging'], 'Bags filled', 'Magunia yaliyofungwa', (records) => ({
    value: totalOf(records, 'Bag count'),
    sub: kgText(totalOf(records, 'Net kg')),
  })),
  retention_failed: over(['coffee-retention'], 'Failed retention tests', 'Vipimo vilivyoshindwa', (records) => ({
    value: records.filter(({ details }) => nameKey(detailText(details, 'Result')) === 'fail').length,
  })),
  roasted_kg: over(['coffee-roasting'], 'Roasted', 'Iliyochomwa', weighing('Roasted kg out')),
  stored_kg: over(['coffee-warehouse-intake'], 'Taken into store', 'Iliyoingizwa ghalani', weighing('Parchment kg')),
  open_movements: {
    sources: ['coffee-movement-request'],
    label: ['Open movements', 'Uhamishaji unaoendelea'],
    // Counts from the movements list, not from the log records, which is why this entry is written
    // out instead of using over.
    compute: (context) => ({ value: context.movements.filter(isOpenMovement).length }),
  },
  to_release: over(
    ['coffee-release-order', 'coffee-release-fulfil'],
    'Still to release',
    'Iliyobaki kutolewa',
    (records) => ({
      value: kgText(sumBy(releasesIn(records), ({ outstanding }) => outstanding)),
    }),
  ),
  sold_kg: over(['coffee-sale'], 'Coffee sold', 'Kahawa iliyouzwa', weighing('Kg sold')),
  revenue: {
    money: true,
    ...over(['coffee-sale'], 'Sales revenue', 'Mapato ya mauzo', (records) => {
      // A price of 0 counts as unpriced, just like a missing one. Two such sales out of five give
      // the sub text "2 without a price"; with none, the sub is left out. The money flag above
      // survives the spread because over returns no such key, and it is what hides this KPI on the
      // home figures from users who may not see prices.
      const unpriced = records.filter(({ details }) => !detailNumber(details, PRICE_KEY)).length;
      return {
        value: moneyText(worthOf(records, 'Kg sold')),
        sub: unpriced > 0 ? lang(`${unpriced} without a price`, `${unpriced} bila bei`) : undefined,
      };
    }),
  },
  cupping_score: over(['coffee-cupping'], 'Avg Cupping Score', 'Wastani wa Alama', (records) => ({
    value: meanText(records.map(({ details }) => detailNumber(details, 'Score'))),
  })),
  awaiting_certification: over(CERTIFIABLE_TYPES, 'Awaiting Sign-off', 'Zinasubiri Uthibitisho', (records) => ({
    value: records.filter((record) => certificationOf(record) === 'pending').length,
  })),
};

/**
 * Keeps the order of the keys, which matters because the home figures take the first KPI as
 * headline. A key that KPIS does not know yields nothing instead of an error. One active source is
 * enough: driver_owed stays while coffee-driver-liability is on, even if coffee-weighbridge is
 * off.
 */
export function kpisInScope(keys: readonly string[]): CoffeeKpi[] {
  return keys
    .flatMap((key) => KPIS[key] ?? [])
    .filter(({ sources }) => sources.some((type) => isFlowOn(settings(), type)));
}

/**
 * The kpis are keys of KPIS; the flows are record types offered as quick actions on the dashboard.
 */
interface Preset {
  kpis: string[];
  flows: string[];
}

/**
 * Used when the account has no role. Its first key, intake_kg, leads the home figures as long as
 * one of the delivery flows is on.
 */
const GENERAL_PRESET: Preset = {
  kpis: ['intake_kg', 'green_kg', 'conversion', 'revenue', 'awaiting_certification'],
  flows: ['coffee-cherry-intake', 'coffee-parchment-intake', 'coffee-milling', 'coffee-sale'],
};

/**
 * Looked up by role name before any custom definition, so a role listed here ignores its stored
 * kpis and tabs. The strings must match KPIS keys exactly, since an unknown one disappears
 * silently in kpisInScope.
 */
export const ROLE_PRESETS: Partial<Record<string, Preset>> = {
  raw_material_receiver: {
    kpis: ['intake_kg', 'tickets', 'driver_owed'],
    flows: ['coffee-cherry-intake', 'coffee-parchment-intake', 'coffee-weighbridge', 'coffee-farmer'],
  },
  production: {
    kpis: ['green_kg', 'conversion', 'bags', 'retention_failed'],
    flows: ['coffee-wet-mill', 'coffee-milling', 'coffee-retention', 'coffee-bagging'],
  },
  warehouse_manager: {
    kpis: ['stored_kg', 'bags', 'open_movements', 'to_release'],
    flows: ['coffee-warehouse-intake', 'coffee-custody-handoff', 'coffee-movement-request', 'coffee-release-fulfil'],
  },
  export_manager: {
    kpis: ['sold_kg', 'revenue', 'to_release', 'cupping_score'],
    flows: ['coffee-release-order', 'coffee-sale', 'coffee-cupping'],
  },
};

/** A custom role gets its own figures, and the main form of each of its tabs. */
export function presetInForce(): Preset {
  const { role, custom, isSuspended } = roles.access.value;
  // The order matters: an account without a role gets the general preset before suspension is
  // looked at, while a suspended role gets neither figures nor forms.
  if (!role) return GENERAL_PRESET;
  if (isSuspended) return { kpis: [], flows: [] };
  // Takes, for each tab the custom role holds, the first flow in TAB_FLOWS order that the user may
  // record. If a tab lists two flows and only the second may be recorded, the second is used; a
  // tab with none adds nothing.
  const mainForms = Object.entries(TAB_FLOWS).flatMap(([tab, flows]) =>
    custom?.tabs?.includes(tab) ? (flows.find(mayRecord) ?? []) : [],
  );
  // Tabs can bring in flows of other kinds, so only those with the coffee- prefix are kept. A role
  // with neither a preset nor a custom definition ends up with two empty lists.
  return (
    ROLE_PRESETS[role] ?? { kpis: custom?.kpis ?? [], flows: mainForms.filter((flow) => flow.startsWith('coffee-')) }
  );
}
