/*
 * Builds the access rules of the crushing mode from one set of permissions and the tabs of
 * `TAB_FLOWS`. `working` turns a role's tabs into its flows, `needing` ties flows to a permission,
 * and `CRUSHING_RULES` joins both with the reports. `crushingRoles` then reads each limited role's
 * permissions back from `CRUSHING_RULES.scoped`, so that the two agree.
 */
import { definePermissions } from '../../auth/permissions.ts';
import { AMEND_PERMISSION, type ReportRule, type RoleRules, type ScopedRole } from '../shared-mode/mode-access.ts';
import { CRUSHING_FLOW_TAB, TAB_FLOWS, TYPE } from './chain.ts';

export const PERMISSION = {
  production: 'manufacturing.crushing.production.record',
  equipment: 'manufacturing.crushing.equipment.record',
  weighbridge: 'manufacturing.crushing.weighbridge.record',
  gate: 'manufacturing.crushing.gatepass.issue',
  amend: AMEND_PERMISSION,
  prices: 'manufacturing.crushing.price.view',
  certify: 'manufacturing.crushing.certify',
};

/**
 * `Key` keeps each key as a literal type instead of `string`, which is what lets `ReportKey` be a
 * union of the exact keys.
 */
const report = <Key extends string>(key: Key, money: boolean, ...sources: string[]) => ({ key, money, sources });

export const CRUSHING_REPORT_DEFS = [
  report('production-yield', false, TYPE.run),
  report('stock-position', false, TYPE.run, TYPE.mix, TYPE.move, TYPE.ticket),
  report('weighbridge-register', false, TYPE.ticket),
  report('gatepass-register', false, TYPE.pass),
  report('blast-register', false, TYPE.blast),
  report('quarry-activity', false, TYPE.activity),
  report('equipment-utilization', false, TYPE.card),
  report('fuel-usage', false, TYPE.fuel, TYPE.card),
  report('mixing-register', false, TYPE.mix),
  report('royalty-summary', true, TYPE.ticket, TYPE.pass),
  report('delivery-register', false, TYPE.delivery, TYPE.pass),
  report('transporter-payables', true, TYPE.delivery),
  report('salesperson-commission', true, TYPE.pass),
] satisfies ReportRule[];

export type ReportKey = (typeof CRUSHING_REPORT_DEFS)[number]['key'];

/**
 * The flows follow from the tabs, but the permissions are given by hand. They must include what
 * `flowPermission` asks for those flows: the quarry supervisor has blasts and activities under
 * production, and cards and fuel under equipment, hence both permissions. The overview, reports
 * and amendments tabs bring no flows and come with every role made here.
 */
const working = (tabs: (keyof typeof TAB_FLOWS)[], ...permissions: string[]) =>
  ({
    tabs: ['overview', ...tabs, 'crushing-reports', 'amendments'],
    flows: tabs.flatMap((tab) => TAB_FLOWS[tab]),
    permissions: [...permissions, PERMISSION.amend],
  }) satisfies ScopedRole;

/**
 * None of these roles holds `PERMISSION.prices` or `PERMISSION.certify`.
 */
const scoped = {
  quarry_supervisor: working(['crushing-quarry', 'crushing-equipment'], PERMISSION.production, PERMISSION.equipment),
  crusher_operator: working(['crushing-plant'], PERMISSION.production),
  weighbridge_officer: working(['crushing-weighbridge'], PERMISSION.weighbridge),
  gate_officer: working(['crushing-gate'], PERMISSION.gate),
  equipment_clerk: working(['crushing-equipment'], PERMISSION.equipment),
};

const needing = (permission: string, ...flows: string[]) => Object.fromEntries(flows.map((flow) => [flow, permission]));

/**
 * `TYPE.cost` has a tab through `CRUSHING_FLOW_TAB` but no entry in `flowPermission`, and no
 * scoped role lists it among its flows.
 */
export const CRUSHING_RULES: RoleRules = {
  mode: 'crushing-minerals',
  keyPrefix: 'crushing_',
  fullAccess: ['crushing_production_manager'],
  scoped,
  flowTab: CRUSHING_FLOW_TAB,
  flowPermission: {
    ...needing(PERMISSION.production, ...TAB_FLOWS['crushing-quarry'], ...TAB_FLOWS['crushing-plant']),
    ...needing(PERMISSION.weighbridge, TYPE.ticket),
    ...needing(PERMISSION.gate, TYPE.pass, TYPE.delivery),
    ...needing(PERMISSION.equipment, TYPE.card, TYPE.fuel),
  },
  pricePermission: PERMISSION.prices,
  certifyPermission: PERMISSION.certify,
  reports: CRUSHING_REPORT_DEFS,
  listOpensMoney: false,
};

export const ROLE_NAMES = {
  quarry_supervisor: ['Quarry Supervisor', 'Msimamizi wa Machimbo'],
  crusher_operator: ['Crusher Operator', 'Opereta wa Kusaga'],
  weighbridge_officer: ['Weighbridge Officer', 'Afisa Mzani'],
  gate_officer: ['Gate / Dispatch Officer', 'Afisa Getini'],
  equipment_clerk: ['Equipment / Fuel Clerk', 'Karani wa Mitambo'],
  crushing_production_manager: ['Production Manager', 'Meneja wa Uzalishaji'],
} as const;

/**
 * A role of `ROLE_NAMES` without an entry in `scoped` gets 'all', as the production manager does.
 * A new limited role therefore has to be added to `scoped` as well, under the same key.
 */
export const crushingRoles = definePermissions({
  module: 'manufacturing',
  mode: { id: CRUSHING_RULES.mode, labelEn: 'Crushing & Minerals', labelSw: 'Machimbo na kokoto' },
  slot: 'specialty',
  permissions: Object.values(PERMISSION),
  withoutRole: 'all',
  yieldsToOtherModes: true,
  customKeyPrefix: CRUSHING_RULES.keyPrefix,
  roles: Object.fromEntries(
    Object.entries(ROLE_NAMES).map(([key, [label, swahiliLabel]]) => [
      key,
      { label, swahiliLabel, permissions: CRUSHING_RULES.scoped[key]?.permissions ?? ('all' as const) },
    ]),
  ),
});
