/*
 * Holds the coffee settings and the member's role, and turns the two into yes-or-no answers for
 * the coffee screens. The store reads and writes the settings on the server, and withDefaults
 * completes whatever comes back. A tab, a flow or a report must pass two tests: the scope kept in
 * the settings and the access of the current role. Both are read again on each call, so an answer
 * follows a change of settings or role.
 */
import { isFlowOn, isTabOn } from '#contract/manufacturing/coffee/chain.ts';
import { COFFEE_RULES, REPORT_RULES } from '#contract/manufacturing/coffee/roles.ts';
import { type CoffeeSettings, withDefaults } from '#contract/manufacturing/coffee/settings.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { createModeRoles } from '../../shared-mode/mode-roles.ts';
import { createModeSettings } from '../../shared-mode/mode-settings.ts';

/**
 * The first function loads the settings and the second saves them as a whole, not as a patch. If
 * the reply to a save carries no settings, those just sent are taken as the saved ones.
 */
export const settingsStore = createModeSettings<CoffeeSettings>(
  async () =>
    mapResult(await companyData.call('GET /manufacturing/coffee/settings'), (reply) => withDefaults(reply.settings)),
  async (whole) =>
    mapResult(await companyData.call('PUT /manufacturing/coffee/settings', { body: { settings: whole } }), (reply) =>
      withDefaults(reply.settings ?? whole),
    ),
);

/** The defaults until the company's own have loaded. A form waits for those. */
export const settings = () => settingsStore.resource.data ?? withDefaults();

export const roles = createModeRoles(
  COFFEE_RULES,
  {
    raw_material_receiver: {
      label: ['Raw Material Receiver', 'Mpokeaji wa Malighafi'],
      work: ['Farmers, intake, weighbridge', 'Wakulima, upokeaji, mzani'],
    },
    production: {
      label: ['Production', 'Uzalishaji'],
      work: ['Wet mill, milling, retention, bagging', 'Kusindika, kusaga, retention, magunia'],
    },
    warehouse_manager: {
      label: ['Warehouse Manager', 'Meneja wa Ghala'],
      work: ['Stock in/out, releases (no prices)', 'Kupokea na kutoa stoki (bila bei)'],
    },
    export_manager: {
      label: ['Export Manager', 'Meneja wa Mauzo Nje'],
      work: ['Release orders, sales, cupping', 'Oda za kutoa, mauzo, ladha'],
    },
    operations_in_charge: {
      label: ['In Charge (Operations)', 'Msimamizi Mkuu'],
      work: ['All operations + approves/certifies every report', 'Shughuli zote + huthibitisha ripoti zote'],
    },
    assistant_in_charge: {
      label: ['Assistant In Charge', 'Msaidizi wa Msimamizi'],
      work: [
        'Deputises the In Charge — all operations + approvals',
        'Humsaidia msimamizi — shughuli zote + uthibitisho',
      ],
    },
    factory_manager: {
      label: ['Factory Manager', 'Meneja wa Kiwanda'],
      work: ['Full Coffee setup and operational access', 'Ufikiaji kamili wa usanidi na uendeshaji'],
    },
  },
  settingsStore,
);

export const seesPrices = () => roles.access.value.seesPrices;

export const mayViewTab = (tab: string) => isTabOn(settings(), tab) && roles.access.value.opens(tab);

/**
 * Three tests must all pass: the scope has the flow on, the role may record it, and the role opens
 * the tab that the flow belongs to.
 */
export function mayRecord(flow: string): boolean {
  const { records, opens } = roles.access.value;
  return isFlowOn(settings(), flow) && records(flow) && opens(COFFEE_RULES.flowTab[flow] ?? '');
}

/** The scope switches a report off once none of the work behind it is on. */
export function mayRunReport(report: string): boolean {
  // A report with no entry in REPORT_RULES gives undefined here, not false. It therefore passes
  // the scope test below, and the role alone decides.
  const isOn = REPORT_RULES.find(({ key }) => key === report)?.sources.some((type) => isFlowOn(settings(), type));
  return isOn !== false && roles.access.value.runs(report);
}
