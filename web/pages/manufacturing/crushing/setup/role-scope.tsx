/*
 * Supplies the role and scope sheet with the stages, permissions, tabs, reports, figures and sites
 * of the crushing module. scopeTable covers which stages are on and how that is saved, and
 * roleChoices covers what a role can be given, with grantsOf as the starting point for a built-in
 * role. Everything is built inside functions, because the labels depend on the language and the
 * sites and stages on the current settings. Choices pair a stored value with a label, so wording
 * can change without touching saved roles.
 */
import { CRUSHING_SCOPE_UNITS, CRUSHING_TYPES, isUnitOn } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_REPORT_DEFS, CRUSHING_RULES, PERMISSION } from '#contract/manufacturing/crushing/roles.ts';
import { lang } from '#core/language.ts';
import { messageOr } from '#core/requests/request.ts';
import type { ScopeTable } from '#features/role-scope/scope-editor.tsx';
import { usualTypeLabel } from '../../history/action-words.ts';
import type { RoleChoices } from '../../shared-mode/role-builder.tsx';
import { roleScopeOpener } from '../../shared-mode/role-scope-sheet.tsx';
import { REPORT_NAMES, tabs } from '../frame/names.ts';
import { roles, settings, settingsStore } from '../frame/quarry.ts';
import { viewAs } from '../frame/role-bar.tsx';
import { couldNotSave } from '../frame/terms.ts';
import { CRUSHING_ROLE_PRESETS, KPIS } from '../overview/kpis.ts';
import { StagePicture } from '../overview/stage-picture.tsx';

const scopeTable = (): ScopeTable => ({
  groups: [{ heading: lang('Stages', 'Hatua'), units: CRUSHING_SCOPE_UNITS, startsOpen: true }],
  // Reads settings() at each call, so the answer follows a save without the table being rebuilt.
  isOn: (unit) => isUnitOn(settings(), unit),
  Picture: StagePicture,
  // The enabled scope is replaced whole, but names are laid over the stored ones: with entries for
  // stages A and B, saving a name for B leaves A alone. The spread is shallow, so B's own entry is
  // replaced entirely.
  save: (enabledScope, names) =>
    settingsStore.patch(({ scopeUnitMeta }) => ({ enabledScope, scopeUnitMeta: { ...scopeUnitMeta, ...names } })),
  words: {
    noneOn: lang('At least one stage must stay on.', 'Angalau hatua moja lazima ibaki.'),
    saved: lang('Scope saved.', 'Wigo umehifadhiwa.'),
    failure: messageOr(couldNotSave()),
  },
});

function permissionChoices() {
  // The two headings are worked out once, so entries meant for one group carry exactly the same
  // text.
  const [work, oversight] = [lang('Recording', 'Kurekodi'), lang('Oversight', 'Usimamizi')];
  return [
    {
      group: work,
      value: PERMISSION.production,
      label: lang('Quarry and plant production', 'Uzalishaji wa machimbo na kiwanda'),
    },
    {
      group: work,
      value: PERMISSION.equipment,
      label: lang('Equipment use and fuel', 'Matumizi ya mitambo na mafuta'),
    },
    { group: work, value: PERMISSION.weighbridge, label: lang('Weighbridge tickets', 'Tiketi za mzani') },
    {
      group: work,
      value: PERMISSION.gate,
      label: lang('Gate passes and deliveries', 'Hati za getini na usafirishaji'),
    },
    { group: oversight, value: PERMISSION.amend, label: lang('Correct records', 'Kurekebisha rekodi') },
    { group: oversight, value: PERMISSION.prices, label: lang('See money', 'Kuona fedha') },
    {
      group: oversight,
      value: PERMISSION.certify,
      label: lang('Approve, send back or reject', 'Kukubali, kurudisha au kukataa'),
    },
  ];
}

/**
 * Turns the rule of a role key into the selections to start from.
 */
function grantsOf(key: string) {
  // Each default works on its own: a key without a rule gets no tabs and only the amend
  // permission, and a rule that lists tabs but no permissions also gets amend.
  const { tabs: own = [], permissions = [PERMISSION.amend] } = CRUSHING_RULES.scoped[key] ?? {};
  // The permissions are copied, so changing the result cannot alter the shared rule. Overview and
  // amendments are taken out of the tabs, so a rule with those two and one more yields just that
  // one. The kpis are undefined for a key without a preset.
  return {
    permissions: [...permissions],
    tabs: own.filter((tab) => tab !== 'overview' && tab !== 'amendments'),
    kpis: CRUSHING_ROLE_PRESETS[key]?.kpis,
  };
}

/**
 * Settings without locations give an empty list of sites. Report and figure names are stored as
 * language pairs, which are spread into lang() here.
 */
const roleChoices = (): RoleChoices => ({
  permissions: permissionChoices(),
  // Whoever changes the setup can change roles, so it stays with full access.
  tabs: tabs.options().filter(({ value }) => value !== 'crushing-setup'),
  flows: CRUSHING_TYPES.map((value) => ({ value, label: usualTypeLabel(value) })),
  reports: CRUSHING_REPORT_DEFS.map(({ key }) => ({ value: key, label: lang(...REPORT_NAMES[key]) })),
  kpis: Object.entries(KPIS).map(([value, { label }]) => ({ value, label: lang(...label) })),
  sites: (settings().locations ?? []).map(({ id, name }) => ({ value: id, label: name })),
  presets: Object.keys(roles.builtIn).map((value) => ({ value, label: roles.labelOf(value) })),
  grantsOf,
  grantsFormPermissions: true,
});

/**
 * Hands over a function and not a finished object, so loading this module reads neither settings
 * nor language.
 */
export const openRoleScope = roleScopeOpener(() => ({
  roles,
  viewAs,
  scope: scopeTable(),
  choices: roleChoices(),
  words: {
    adminWork: lang('Every tab, every action, every report', 'Kila ukurasa, kila kitendo, kila ripoti'),
    tabs: lang('tabs', 'kurasa'),
    deleteFailed: couldNotSave(),
    confirmDelete: lang(
      'Delete this role? Assigned members keep it until you reassign them. This cannot be undone.',
      'Futa jukumu hili? Waliopewa wataendelea nalo hadi uwape jingine. Hatua hii haiwezi kutenduliwa.',
    ),
  },
}));
