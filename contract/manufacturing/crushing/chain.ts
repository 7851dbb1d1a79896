import { calendarDay } from '../../calendar-day.ts';
import type { ScopeUnit } from '../../company/scope-units.ts';
import { roundMoney } from '../../money.ts';
import { detailNumber, type Details, detailText, type ManufacturingAction } from '../action.ts';
import type { ModeSettings } from '../shared-mode/mode-settings.ts';

export const TYPE = {
  blast: 'crushing-blast',
  activity: 'crushing-quarry-activity',
  run: 'crushing-run',
  mix: 'crushing-mix',
  move: 'crushing-stock-move',
  ticket: 'crushing-weighbridge',
  pass: 'crushing-gate-pass',
  delivery: 'crushing-delivery',
  card: 'crushing-equipment-card',
  fuel: 'crushing-fuel',
  cost: 'crushing-cost',
} as const;

export const TAB_FLOWS = {
  'crushing-quarry': [TYPE.blast, TYPE.activity],
  'crushing-plant': [TYPE.run, TYPE.mix, TYPE.move],
  'crushing-weighbridge': [TYPE.ticket],
  'crushing-gate': [TYPE.pass, TYPE.delivery],
  'crushing-equipment': [TYPE.card, TYPE.fuel],
  costing: [TYPE.cost],
};

export const CRUSHING_FLOW_TAB: Record<string, string> = Object.fromEntries(
  Object.entries(TAB_FLOWS).flatMap(([tab, flows]) => flows.map((flow) => [flow, tab])),
);

export const CRUSHING_TYPES: string[] = Object.values(TYPE);

export const CRUSHING_ACTION_TYPES = CRUSHING_TYPES.filter((type) => type !== TYPE.cost);

export const CERTIFIABLE_TYPES = [TYPE.ticket, TYPE.card];

/** Where a delivery keeps the action id of the pass that it confirms. */
export const PASS_KEY = 'Gate pass id';

export const TRANSPORT_KEY = 'Transport amount (TZS)';

/** On an older ticket: the invoice with which its load was matched, as its papers named none. */
export const MATCHED_INVOICE = '_invoiceRef';

/** What a delivery takes over from its pass. */
export const COPIED_FROM_PASS = [
  'Invoice ref',
  'Vehicle',
  'Product',
  'Quantity (t)',
  'Destination',
  'Transporter',
  TRANSPORT_KEY,
  'Weighbridge ticket',
];

interface Stage extends ScopeUnit {
  type: string;
  /** The coarser unit that an older scope names in its place. */
  legacy?: string;
}

export const CRUSHING_SCOPE_UNITS: Stage[] = [
  { id: 'quarry-blasting', type: TYPE.blast, legacy: 'quarry', label: ['Blasting', 'Ulipuaji'] },
  { id: 'quarry-activity', type: TYPE.activity, legacy: 'quarry', label: ['Quarrying', 'Uchimbaji'] },
  { id: 'crushing-runs', type: TYPE.run, legacy: 'plant', label: ['Crushing', 'Kusaga'] },
  { id: 'mixing', type: TYPE.mix, legacy: 'plant', label: ['Mixing', 'Kuchanganya'] },
  { id: 'stock-moves', type: TYPE.move, legacy: 'plant', label: ['Stock moves', 'Uhamisho'] },
  { id: 'weighbridge', type: TYPE.ticket, label: ['Weighbridge', 'Mzani'] },
  { id: 'gate-passes', type: TYPE.pass, legacy: 'gate', label: ['Gate passes', 'Hati za getini'] },
  { id: 'deliveries', type: TYPE.delivery, legacy: 'gate', label: ['Deliveries', 'Usafirishaji'] },
  { id: 'equipment-cards', type: TYPE.card, legacy: 'equipment', label: ['Equipment', 'Mitambo'] },
  { id: 'fuel', type: TYPE.fuel, legacy: 'equipment', label: ['Fuel', 'Mafuta'] },
];

export function isUnitOn({ enabledScope: enabled }: ModeSettings, unitId: string): boolean {
  if (!enabled?.length || enabled.includes(unitId)) return true;
  const parent = CRUSHING_SCOPE_UNITS.find(({ id }) => id === unitId)?.legacy ?? '';
  return enabled.includes(parent) && !CRUSHING_SCOPE_UNITS.some(({ id }) => enabled.includes(id));
}

/** A type without a stage is always on. */
export function isFlowOn(settings: ModeSettings, flow: string): boolean {
  const unit = CRUSHING_SCOPE_UNITS.find(({ type }) => type === flow);
  return !unit || isUnitOn(settings, unit.id);
}

export const crushingDate = ({ details, createdAt }: ManufacturingAction) =>
  detailText(details, 'Date').slice(0, 10) || calendarDay(createdAt);

export const isCustomerSale = (details: Details) => detailText(details, 'Pass type') === 'customer-sale';

export const isFuelPurchase = (details: Details) => detailText(details, 'Entry type') === 'purchase';

/** What a machine's meter ran, to a tenth of an hour. */
export const meteredHours = (card: Details) =>
  Math.round(roundMoney(detailNumber(card, 'Closing hours') - detailNumber(card, 'Opening hours')) * 10) / 10;

export const isFleetCost = (details: Details) => detailText(details, 'Destination').toLowerCase() === 'tarvolt';

/** Whether the fleet was given a copy of the record, which does not follow its corrections. */
export const isSentToFleet = ({ actionType, details }: ManufacturingAction) =>
  (actionType === TYPE.cost && isFleetCost(details)) ||
  (actionType === TYPE.fuel && detailText(details, 'Fuel tank') !== '');
