/*
 * Gives the shared role sheet everything it needs to know about coffee: which units of the value
 * chain are on, and which permissions, tabs, flows, reports and figures a role can be given.
 * openRoleScope hands over a function and not a finished object, so settings, language and plant
 * modes are read when that function runs and not when the module loads. The scope is saved here,
 * through settingsStore.patch. For roles this code only supplies choices and the grants that each
 * preset starts with.
 */
import { FLOW_TAB, FUNCTIONS, isUnitOn, LATE_UNITS_ASKED, PIPELINE } from '#contract/manufacturing/coffee/chain.ts';
import { COFFEE_RULES, PERMISSION, REPORT_RULES } from '#contract/manufacturing/coffee/roles.ts';
import { reportsEarned } from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { type Failure, isNetworkFailure } from '#core/requests/request.ts';
import type { ScopeTable } from '#features/role-scope/scope-editor.tsx';
import { plantModes } from '../../frame/plant-mode.ts';
import { typeLabel } from '../../history/feed.ts';
import type { RoleChoices } from '../../shared-mode/role-builder.tsx';
import { roleScopeOpener } from '../../shared-mode/role-scope-sheet.tsx';
import { PHASE_NAMES, REPORT_NAMES, tabWords } from '../frame/chain-words.ts';
import { viewAs } from '../frame/role-bar.tsx';
import { StageArt } from '../frame/stage-art.tsx';
import { roles, settings, settingsStore } from '../frame/works.ts';
import { KPIS, ROLE_PRESETS } from '../overview/kpis.ts';

/**
 * Keyed by the ids in PIPELINE and FUNCTIONS, so a unit added to either does not compile until it
 * has words here. Each pair is English first and Swahili second, the order that `lang` takes.
 */
const UNIT_WORK: Record<(typeof PIPELINE | typeof FUNCTIONS)[number], Words> = {
  'coffee-advances': ['Contracts, advances and field visits', 'Mikataba, mikopo na ziara za mashamba'],
  'coffee-cherry-intake': ['Receiving fresh cherry', 'Kupokea cherry mbichi'],
  'coffee-wet-mill': ['Pulping and fermenting', 'Kumenya na kuvundika'],
  'coffee-drying': ['Moisture readings on the beds', 'Vipimo vya unyevu kwenye vichanja'],
  'coffee-parchment-intake': ['Receiving parchment, green or dry cherry', 'Kupokea parchment, punje za kijani au buni'],
  'coffee-redry': ['Drying what arrived too wet', 'Kukausha iliyofika na unyevu mwingi'],
  'coffee-warehouse-intake': ['Storing, and handing bags over', 'Kuhifadhi na kukabidhi magunia'],
  'coffee-milling': ['Hulling parchment into green coffee', 'Kukoboa parchment kuwa punje za kijani'],
  'coffee-grading': ['Sorting green coffee by grade', 'Kupanga punje kwa madaraja'],
  'coffee-cupping': ['Scoring the cup', 'Kupima ladha'],
  'coffee-roasting': ['Roasting green coffee', 'Kuchoma punje za kijani'],
  'coffee-grinding': ['Grinding roasted coffee', 'Kusaga kahawa iliyochomwa'],
  'coffee-sale': ['Selling to buyers', 'Kuuza kwa wanunuzi'],
  'coffee-farmers': ['The register of growers', 'Daftari la wakulima'],
  'coffee-weighbridge': ['Permits, tickets and drivers', 'Vibali, tiketi na madereva'],
  'coffee-releases': ['Release orders and their shipments', 'Oda za kutoa na usafirishaji wake'],
  'coffee-movements': ['Moving stock between sites', 'Kuhamisha stoki kati ya maeneo'],
};

/**
 * Goes from the most specific cause to the least. A refusal because of the role comes first, then
 * a lost connection, then a general text that shows the error code if there is one: the code
 * `busy` would read "Could not save scope (busy)", and no code ends in a full stop.
 */
function scopeFailure(failure: Failure): string {
  const { error } = failure.data;
  if (error === 'role_required')
    return lang(
      'Only a manager/admin can change the value-chain scope.',
      'Meneja/admin pekee ndiye anaweza kubadili upeo.',
    );
  if (isNetworkFailure(failure))
    return lang(
      'Network error — check your connection and try again.',
      'Hitilafu ya mtandao — angalia muunganisho ujaribu tena.',
    );
  return lang('Could not save scope', 'Imeshindwa kuhifadhi upeo') + (error ? ` (${error})` : '.');
}

/**
 * A function, so that the words and the state of the switches are taken afresh each time the table
 * is asked for.
 */
const scopeTable = (): ScopeTable => ({
  groups: [
    {
      startsOpen: true,
      heading: lang('Pipeline', 'Mnyororo'),
      units: PIPELINE.map((id) => ({ id, label: PHASE_NAMES[id], description: UNIT_WORK[id] })),
    },
    {
      heading: lang('Supporting functions', 'Kazi saidizi'),
      units: FUNCTIONS.map((id) => ({ id, label: tabWords(id), description: UNIT_WORK[id] })),
    },
  ],
  // Reads the stored settings, not the choices that are still being made in the sheet.
  isOn: (unit) => isUnitOn(settings(), unit),
  Picture: StageArt,
  async save(enabled, names) {
    // The patch is worked out from the stored settings, so units that are absent from `names` keep
    // their scopeUnitMeta. The merge is shallow: an entry that is present in `names` replaces the
    // stored one whole. LATE_UNITS_ASKED is stored among the enabled ids, so code that reads
    // enabledScope must expect an entry besides the units that were switched on. enabledTabs is
    // set to null in the same save.
    const saved = await settingsStore.patch(({ scopeUnitMeta }) => ({
      enabledScope: [...enabled, LATE_UNITS_ASKED],
      enabledTabs: null,
      scopeUnitMeta: { ...scopeUnitMeta, ...names },
    }));
    // A returned string is the message to show, while the saved result itself stands for success.
    return saved.ok ? saved : scopeFailure(saved);
  },
  words: {
    noneOn: lang('Keep at least one phase on.', 'Acha angalau hatua moja.'),
    saved: lang('Value-chain scope saved.', 'Upeo umehifadhiwa.'),
  },
});

function permissionChoices() {
  // Each choice carries its heading as plain text. Taking both headings from here keeps the text
  // the same for all the choices that belong together.
  const [oversight, moving] = [lang('Money and sign-off', 'Fedha na uthibitisho'), lang('Movements', 'Uhamishaji')];
  // Takes word pairs and translates them here, so the calls below can list both languages without
  // calling `lang` each time.
  const choice = (group: string, value: string, label: Words, work: Words) => ({
    group,
    value,
    label: lang(...label),
    sub: lang(...work),
  });
  return [
    choice(
      oversight,
      PERMISSION.prices,
      ['See prices', 'Kuona bei'],
      ['Prices, amounts and the money reports', 'Bei, kiasi na ripoti za fedha'],
    ),
    choice(
      oversight,
      PERMISSION.certify,
      ['Certify reports', 'Kuthibitisha ripoti'],
      ['Approve, return or reject a stage report', 'Kukubali, kurudisha au kukataa ripoti ya hatua'],
    ),
    choice(
      oversight,
      PERMISSION.amend,
      ['Correct records', 'Kurekebisha rekodi'],
      ['Ask to correct or cancel a record', 'Kuomba kurekebisha au kufuta rekodi'],
    ),
    choice(
      moving,
      PERMISSION.request,
      ['Request', 'Kuomba'],
      ['Ask for coffee to be moved', 'Kuomba kahawa ihamishwe'],
    ),
    choice(
      moving,
      PERMISSION.approve,
      ['Approve', 'Kuidhinisha'],
      ['Decide a request, up to the ceiling', 'Kuamua ombi, hadi kikomo'],
    ),
    choice(moving, PERMISSION.dispatch, ['Weigh out', 'Kupima kutoka'], ['At the sending site', 'Eneo linalotuma']),
    choice(moving, PERMISSION.receive, ['Weigh in', 'Kupima kuingia'], ['At the receiving site', 'Eneo linalopokea']),
  ];
}

/**
 * Left out both of the tabs on offer and of a preset's grants. The two must agree, or a preset
 * would grant a tab that the builder has no choice for.
 */
const ALWAYS_OPEN = ['overview', 'amendments'];

/**
 * What a preset starts with. Lists are copied, so a change made in the builder cannot reach the
 * shared COFFEE_RULES. A key without a rule gives empty tabs, flows and permissions, and a key
 * without an entry in ROLE_PRESETS leaves `kpis` undefined. Reports are not listed in the rule
 * here but derived from the flows and from whether the role sees prices.
 */
function grantsOf(key: string) {
  const { tabs = [], flows = [], permissions = [] } = COFFEE_RULES.scoped[key] ?? {};
  return {
    permissions: [...permissions],
    tabs: tabs.filter((tab) => !ALWAYS_OPEN.includes(tab)),
    flows: [...flows],
    reports: reportsEarned(COFFEE_RULES, flows, permissions.includes(PERMISSION.prices)),
    kpis: ROLE_PRESETS[key]?.kpis,
  };
}

function roleChoices(): RoleChoices {
  // Undefined when there is no coffee mode. The array check below then offers no tabs, where
  // filtering directly would throw.
  const sections = plantModes.value.find(({ id }) => id === 'coffee')?.sections;
  return {
    permissions: permissionChoices(),
    tabs: (Array.isArray(sections) ? sections : [])
      .filter(({ id }) => !ALWAYS_OPEN.includes(id))
      .map(({ id, label }) => ({ value: id, label: label() })),
    flows: Object.keys(FLOW_TAB).map((value) => ({ value, label: typeLabel(value) })),
    reports: REPORT_RULES.map(({ key }) => ({ value: key, label: lang(...REPORT_NAMES[key]) })),
    kpis: Object.entries(KPIS).map(([value, { label }]) => ({ value, label: lang(...label) })),
    presets: Object.keys(COFFEE_RULES.scoped).map((value) => ({ value, label: roles.labelOf(value) })),
    grantsOf,
    hasCeiling: true,
  };
}

/**
 * The outer function is called for the sheet's content, so nothing inside it may be moved to
 * module level without freezing the language and the settings.
 */
export const openRoleScope = roleScopeOpener(() => ({
  roles,
  viewAs,
  scope: scopeTable(),
  choices: roleChoices(),
  words: {
    adminWork: lang('Everything + certification queue', 'Kila kitu + foleni ya uthibitisho'),
    tabs: lang('tabs', 'vichupo'),
    deleteFailed: lang('Could not delete role.', 'Imeshindwa kufuta.'),
  },
}));
