/*
 * Holds the crushing mode's settings and roles, and answers what the current user may see or do.
 * Settings are read and saved through settingsStore, which the roles are also built on, so it has
 * to be created before them. The checks join two questions: whether the company has a stage
 * switched on, and whether the role in force allows it. Both must hold, so switching a stage off
 * also stops a role that would otherwise be let in.
 */
import { CRUSHING_FLOW_TAB, isFlowOn } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_REPORT_DEFS, CRUSHING_RULES, ROLE_NAMES } from '#contract/manufacturing/crushing/roles.ts';
import { type CrushingSettings, withDefaults } from '#contract/manufacturing/crushing/settings.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantText } from '#core/storage/tenant-storage.ts';
import { VexlaCrushing } from '#features/crushing/crushing-probe.ts';
import { createModeRoles } from '../../shared-mode/mode-roles.ts';
import { createModeSettings } from '../../shared-mode/mode-settings.ts';

/** "1" once the company has set its quarry up. */
export const inUseHint = tenantText('vexla-crushing-in-use-');

async function saveSettings(whole: CrushingSettings) {
  const saved = await companyData.call('PUT /manufacturing/crushing/settings', { body: { settings: whole } });
  // Only a save that succeeded drops the probe's old answer and marks the quarry as in use. After
  // a failure both stay as they were.
  if (saved.ok) {
    VexlaCrushing.invalidate();
    inUseHint.write('1');
  }
  // The server's version wins over what was sent. withDefaults runs here as it does on load, so
  // readers of the store get the same shape from either path.
  return mapResult(saved, (reply) => withDefaults(reply.settings ?? whole));
}

export const settingsStore = createModeSettings<CrushingSettings>(
  async () =>
    mapResult(await companyData.call('GET /manufacturing/crushing/settings'), (reply) => withDefaults(reply.settings)),
  saveSettings,
);

/** The defaults until the company's own have loaded. A form waits for those. */
export const settings = () => settingsStore.resource.data ?? withDefaults();

/**
 * Rules come from the contract; this adds the label and a two-language line on the work of each
 * role.
 */
export const roles = createModeRoles(
  CRUSHING_RULES,
  {
    quarry_supervisor: {
      label: ROLE_NAMES.quarry_supervisor,
      work: ['Blasting, quarry activity, equipment cards', 'Ulipuaji, shughuli za machimbo, kadi za mitambo'],
    },
    crusher_operator: {
      label: ROLE_NAMES.crusher_operator,
      work: ['Crusher runs, mixing, stock position', 'Mizunguko ya kusaga, michanganyiko, stoki'],
    },
    weighbridge_officer: {
      label: ROLE_NAMES.weighbridge_officer,
      work: ['Weighbridge tickets only (no prices)', 'Tiketi za mzani pekee (bila bei)'],
    },
    gate_officer: {
      label: ROLE_NAMES.gate_officer,
      work: ['Gate passes and delivery confirmation', 'Hati za getini na uthibitisho wa usafirishaji'],
    },
    equipment_clerk: {
      label: ROLE_NAMES.equipment_clerk,
      work: ['Daily equipment cards and fuel reservoir', 'Kadi za mitambo na hifadhi ya mafuta'],
    },
    crushing_production_manager: {
      label: ROLE_NAMES.crushing_production_manager,
      work: ['Full Crushing setup and operational access', 'Ufikiaji kamili wa usanidi na uendeshaji'],
    },
  },
  settingsStore,
);

export const seesPrices = () => roles.access.value.seesPrices;

/**
 * Asks the settings at each call, so before they load the answer comes from the defaults.
 */
export const isOn = (type: string) => isFlowOn(settings(), type);

/**
 * A flow outside the crushing stages is refused first, before settings or role are asked.
 */
export const mayRecord = (flow: string) => flow in CRUSHING_FLOW_TAB && isOn(flow) && roles.access.value.records(flow);

/** A tab goes once all of its stages are off. */
export function mayViewTab(tab: string): boolean {
  const flows = Object.keys(CRUSHING_FLOW_TAB).filter((flow) => CRUSHING_FLOW_TAB[flow] === tab);
  // With two stages, one on is enough to keep the tab, and both off hide it. A tab that has no
  // stage in CRUSHING_FLOW_TAB depends on the role alone, which is why the empty list is tested:
  // `some` on it would be false.
  return roles.access.value.opens(tab) && (flows.length === 0 || flows.some(isOn));
}

/**
 * One switched-on source is enough, so a report drawing on three stages stays while two are off.
 * An unknown report key is refused, and so is a definition with no sources.
 */
export const mayRunReport = (report: string) =>
  CRUSHING_REPORT_DEFS.some(({ key, sources }) => key === report && sources.some(isOn)) &&
  roles.access.value.runs(report);
