/*
 * Sets out which permissions, tabs, flows and reports belong to coffee manufacturing and its
 * roles. Most lists are spread from the tables in `chain.ts`, so a flow added to a tab there
 * reaches the roles and reports that spread that tab. `scoped` feeds both `COFFEE_RULES`, which
 * takes it whole, and `coffeeRoles`, which takes its permissions, so the two agree on what a role
 * holds. All of it is built once, when the module loads.
 */
import { definePermissions } from '../../auth/permissions.ts';
import { AMEND_PERMISSION, type ReportRule, type RoleRules } from '../shared-mode/mode-access.ts';
import { CERTIFIABLE_TYPES, DELIVERY_TYPES, FARMING_TYPES, FLOW_TAB, MOVEMENT_TYPES, TAB_FLOWS } from './chain.ts';

/**
 * `coffeeRoles` registers every value in this object, so a permission added here is declared there
 * too. `amend` takes its id from the shared mode rules instead of having one of its own.
 */
export const PERMISSION = {
  prices: 'manufacturing.coffee.price.view',
  certify: 'manufacturing.coffee.certify',
  amend: AMEND_PERMISSION,
  request: 'manufacturing.coffee.movement.request',
  approve: 'manufacturing.coffee.movement.approve',
  dispatch: 'manufacturing.coffee.movement.dispatch',
  receive: 'manufacturing.coffee.movement.receive',
};

/**
 * Prefixes each name in a list parted by single spaces: `grading cupping` gives `coffee-grading`
 * and `coffee-cupping`. A double space would leave a bare `coffee-` in the list. It serves for tab
 * ids as well as record types.
 */
const types = (names: string) => names.split(' ').map((name) => `coffee-${name}`);

/**
 * The type parameter keeps each key as a literal. With a plain `string`, `ReportKey` would accept
 * any text.
 */
const report = <Key extends string>(key: Key, money: boolean, sources: string[]) => ({ key, money, sources });

/**
 * `satisfies` checks the rules without widening them, which an annotation of `ReportRule[]` would
 * do to the keys. Some types appear in a source list although no tab records them, such as
 * `coffee-stock-transfer`.
 */
export const REPORT_RULES = [
  report('farmer-statement', true, [...DELIVERY_TYPES, ...types('farmer farmer-advance consignment-settlement')]),
  report('contract-performance', true, FARMING_TYPES),
  report('grade-mix', false, types('grading cupping')),
  report('moisture-trail', false, [
    ...DELIVERY_TYPES,
    ...types('drying redry warehouse-intake milling grading roasting grinding'),
  ]),
  report('buyer-sales', true, types('sale')),
  report('consignment-history', true, types('consignment-settlement')),
  report('cost-recovery', true, types('farmer-advance')),
  report('external-purchases', true, types('external-purchase')),
  report('reception-weighbridge', false, TAB_FLOWS['coffee-weighbridge']),
  report('processing-yield', false, types('wet-mill drying redry milling roasting grinding')),
  report('bagging-custody', false, types('bagging custody-handoff transit-hold stock-transfer')),
  report('release-dispatch', false, TAB_FLOWS['coffee-releases']),
  report('certification-status', false, CERTIFIABLE_TYPES),
  report('stock-valuation', true, [
    ...TAB_FLOWS['coffee-intake'],
    ...types('grading warehouse-intake sale milling roasting grinding'),
  ]),
  report('batch-traceability', false, [
    ...DELIVERY_TYPES,
    ...TAB_FLOWS['coffee-processing'],
    ...types('warehouse-intake cupping sale custody-handoff'),
  ]),
  report('movement-register', false, MOVEMENT_TYPES),
  report('movement-trail', false, MOVEMENT_TYPES),
  report('movement-losses', false, MOVEMENT_TYPES),
] satisfies ReportRule[];

export type ReportKey = (typeof REPORT_RULES)[number]['key'];

const WITH_EVERY_ROLE = ['overview', 'coffee-reports', 'amendments'];

/**
 * A role may see a tab without recording all of its flows: production has the movements tab but
 * only the request flow, and of the release flows the warehouse manager has the fulfilment and the
 * export manager the order. None of these four roles holds `approve` or `certify`, and the
 * warehouse manager has no `prices`.
 */
const scoped = {
  raw_material_receiver: {
    tabs: [...WITH_EVERY_ROLE, ...types('farmers advances intake weighbridge')],
    flows: ['coffee-farmer', ...FARMING_TYPES, ...TAB_FLOWS['coffee-intake'], ...TAB_FLOWS['coffee-weighbridge']],
    permissions: [PERMISSION.prices, PERMISSION.amend],
  },
  production: {
    tabs: [...WITH_EVERY_ROLE, ...types('processing movements batches'), 'maintenance'],
    flows: [...TAB_FLOWS['coffee-processing'], 'coffee-movement-request', ...TAB_FLOWS.maintenance],
    permissions: [PERMISSION.prices, PERMISSION.amend, PERMISSION.request],
  },
  warehouse_manager: {
    tabs: [...WITH_EVERY_ROLE, ...types('warehouse movements releases batches')],
    flows: [...TAB_FLOWS['coffee-warehouse'], ...TAB_FLOWS['coffee-movements'], 'coffee-release-fulfil'],
    permissions: [PERMISSION.amend, PERMISSION.request, PERMISSION.dispatch, PERMISSION.receive],
  },
  export_manager: {
    tabs: [...WITH_EVERY_ROLE, ...types('releases sales batches')],
    flows: ['coffee-release-order', ...TAB_FLOWS['coffee-sales']],
    permissions: [PERMISSION.prices, PERMISSION.amend],
  },
};

/**
 * The ids in `fullAccess` are the ones that `coffeeRoles` gives `all`, and they have no entry in
 * `scoped`. Change both places together. `flowPermission` pairs three movement flows with their
 * own permissions; approval is not among them, as it is not a flow of the movements tab.
 */
export const COFFEE_RULES: RoleRules = {
  mode: 'coffee',
  keyPrefix: 'coffee_',
  fullAccess: ['operations_in_charge', 'assistant_in_charge', 'factory_manager'],
  scoped,
  flowTab: FLOW_TAB,
  flowPermission: {
    'coffee-movement-request': PERMISSION.request,
    'coffee-movement-dispatch': PERMISSION.dispatch,
    'coffee-movement-receipt': PERMISSION.receive,
  },
  pricePermission: PERMISSION.prices,
  certifyPermission: PERMISSION.certify,
  reports: REPORT_RULES,
  listOpensMoney: true,
};

/**
 * The mode id and the key prefix are read from `COFFEE_RULES`, so they cannot drift apart. A new
 * limited role needs an entry here for its labels and one in `scoped` for its tabs and flows.
 */
export const coffeeRoles = definePermissions({
  module: 'manufacturing',
  mode: { id: COFFEE_RULES.mode, labelEn: 'Coffee', labelSw: 'Kahawa' },
  slot: 'specialty',
  permissions: Object.values(PERMISSION),
  withoutRole: 'all',
  yieldsToOtherModes: true,
  customKeyPrefix: COFFEE_RULES.keyPrefix,
  roles: {
    raw_material_receiver: {
      label: 'Raw Material Receiver',
      swahiliLabel: 'Mpokeaji wa Malighafi',
      permissions: scoped.raw_material_receiver.permissions,
    },
    production: { label: 'Production', swahiliLabel: 'Uzalishaji', permissions: scoped.production.permissions },
    warehouse_manager: {
      label: 'Warehouse Manager',
      swahiliLabel: 'Meneja wa Ghala',
      permissions: scoped.warehouse_manager.permissions,
    },
    export_manager: {
      label: 'Export Manager',
      swahiliLabel: 'Meneja wa Mauzo Nje',
      permissions: scoped.export_manager.permissions,
    },
    operations_in_charge: { label: 'In Charge (Operations)', swahiliLabel: 'Msimamizi Mkuu', permissions: 'all' },
    assistant_in_charge: { label: 'Assistant In Charge', swahiliLabel: 'Msaidizi wa Msimamizi', permissions: 'all' },
    factory_manager: { label: 'Factory Manager', swahiliLabel: 'Meneja wa Kiwanda', permissions: 'all' },
  },
});
