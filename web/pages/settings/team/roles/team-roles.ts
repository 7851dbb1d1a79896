/*
 * Turns a role key into what the team screens show for it, and builds the list of roles a member
 * can be given. Wording comes from three sources: the built-in table below, the microfinance
 * roles, and the role catalogs that callers pass in. describeRole merges these for one key, while
 * offeredRoles and roleOptions filter and label whole catalogs for choosing. Text that originates
 * in an app goes through one English-to-Swahili lookup, so both paths word the same role alike.
 */
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { coffeeRoles } from '#contract/manufacturing/coffee/roles.ts';
import { crushingRoles } from '#contract/manufacturing/crushing/roles.ts';
import { factoryRoles } from '#contract/manufacturing/factory-roles.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { CatalogRole } from '#contract/team/team-member.ts';
import { projectRoles } from '#contract/teamwork/project-roles.ts';
import { lang } from '#core/language.ts';
import type { RoleCatalog } from '#features/team/role-catalogs.ts';
import { microfinanceRoles, PLATFORM_ROLES, platformRoleNames, readableKey } from '#features/team/role-keys.ts';
import type { Option } from '#ui/form/options/options.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { catalogLabel } from '../app-name.ts';

export interface TeamRole {
  key: string;
  label: string;
  tone: Tone;
  /** One sentence on what the role may do. */
  scope?: string | undefined;
  /** The apps that it usually needs. */
  preset?: string[] | undefined;
  /** The app whose role it is. */
  appLabel?: string;
}

/**
 * A function rather than a constant, so the lang calls run again on each use and are not fixed
 * when the module loads. Entries are partial: director and ceo carry nothing but a tone, and
 * describeRole supplies the rest.
 */
function builtInRoles(): Partial<Record<string, Partial<TeamRole> & { preset?: ModuleKey[] }>> {
  return {
    company_admin: {
      label: platformRoleNames.label('company_admin'),
      tone: 'warning',
      scope: lang(
        'Runs the whole workspace: every app, the team and the settings.',
        'Anasimamia kila kitu: programu zote, timu na mipangilio.',
      ),
    },
    cpa: {
      label: platformRoleNames.label('cpa'),
      tone: 'success',
      scope: lang(
        'Keeps the books, payments, taxes and financial reports.',
        'Anatunza hesabu, malipo, kodi na ripoti za fedha.',
      ),
      preset: ['accounting', 'payments', 'tra_vfd', 'reporting', 'inventory', 'filing_pro', 'teamwork'],
    },
    hr_manager: {
      label: platformRoleNames.label('hr_manager'),
      scope: lang('Looks after employees, leave and payroll.', 'Anasimamia wafanyakazi, likizo na mishahara.'),
      preset: ['hr_payroll', 'filing_pro', 'teamwork'],
    },
    sales_ops: {
      label: platformRoleNames.label('sales_ops'),
      scope: lang('Handles customers, stock and selling.', 'Anashughulikia wateja, bidhaa na mauzo.'),
      preset: ['inventory', 'pos', 'crm', 'ecommerce', 'teamwork'],
    },
    cashier: {
      label: platformRoleNames.label('cashier'),
      tone: 'neutral',
      scope: lang('Rings up sales and takes payments.', 'Anauza na kupokea malipo.'),
      preset: ['accounting', 'pos', 'payments'],
    },
    admin: { label: lang('Legacy Admin', 'Msimamizi (wa zamani)') },
    accountant: { label: lang('Legacy Accountant', 'Mhasibu (wa zamani)'), tone: 'success' },
    manager: { label: lang('Legacy Manager', 'Meneja (wa zamani)') },
    sales: { label: lang('Legacy Sales', 'Mauzo (wa zamani)') },
    employee: { label: lang('Employee', 'Mfanyakazi'), tone: 'neutral' },
    staff: { label: lang('Legacy Staff', 'Mfanyakazi (wa zamani)'), tone: 'neutral' },
    director: { tone: 'warning' },
    ceo: { tone: 'warning' },
  };
}

const customMark = (custom?: boolean) => (custom ? lang(' (custom)', ' (maalum)') : '');

export const primaryCatalogs = (catalogs: readonly RoleCatalog[] = []) =>
  catalogs.filter(({ slot }) => slot === 'primary');

/**
 * Keyed by the English text itself, not by role key, because readable receives a bare label or
 * description. A change to an English text in one of these role lists also changes the lookup key,
 * and an app that still sends the old wording then shows in English. If two roles share an English
 * text, the later pair wins.
 */
const swahiliTexts = new Map(
  [lending, firmRoles, projectRoles, fleetRoles, coffeeRoles, crushingRoles, factoryRoles]
    .flatMap(({ roles }) => Object.values(roles))
    .flatMap(({ label, swahiliLabel, description, swahiliDescription }) => [
      [label, swahiliLabel],
      [description, swahiliDescription],
    ]),
);

/** An app describes its roles in English. The Swahili is known for the built-in ones. */
const readable = (text: string, custom?: boolean) => lang(text, (!custom && swahiliTexts.get(text)) || text);

/**
 * A missing label falls back to the key. A custom role skips the Swahili lookup, so a label typed
 * by a user stays as typed even if it equals a built-in one.
 */
export const roleLabel = ({ key, label = key, custom }: CatalogRole): string => readable(label, custom);

/** An app's own name for a role wins over the built-in one. */
export function describeRole(key: string, catalogs: readonly RoleCatalog[] = []): TeamRole {
  const seed = microfinanceRoles().find((role) => role.key === key);
  // The spread comes last, so table entries override these defaults. For director, the table gives
  // tone 'warning' over 'info', while the label stays the microfinance one or, without that, the
  // key made readable.
  const builtIn: TeamRole = { key, label: seed?.label ?? readableKey(key), tone: 'info', ...builtInRoles()[key] };
  // Platform roles skip the catalogs, so an app that lists the same key cannot rename them. For
  // other keys the first catalog holding the key wins, which makes the order of the array matter.
  const catalog = PLATFORM_ROLES.includes(key)
    ? undefined
    : catalogs.find(({ roles }) => roles.some((role) => role.key === key));
  const role = catalog?.roles.find((one) => one.key === key);
  if (!catalog || !role) return builtIn;

  const appLabel = catalogLabel(catalog);
  // Without a description the sentence is made from the app's label: a custom role of an app
  // labelled Fleet reads "Fleet role (custom)."
  const scope = role.description
    ? readable(role.description, role.custom)
    : `${lang(`${appLabel} role`, `Jukumu la ${appLabel}`)}${customMark(role.custom)}.`;
  // Key and tone survive from the built-in role, but preset is replaced by the one app that owns
  // the role, even where the table lists several.
  return { ...builtIn, label: roleLabel(role), scope, preset: [catalog.app.key], appLabel };
}

export function offeredRoles(catalog: RoleCatalog) {
  // Legacy roles and platform keys are left out. roleOptions lists the platform roles itself, so
  // letting them through here would show them twice.
  return catalog.roles
    .filter(({ legacy, key }) => !legacy && !PLATFORM_ROLES.includes(key))
    .map(({ key, label, custom, description }) => ({
      key,
      description: description && readable(description, custom),
      label: roleLabel({ key, label, custom }) + customMark(custom),
    }));
}

/** A held role that is no longer offered stays selectable, so that saving does not wipe it. */
export function roleOptions(catalogs: readonly RoleCatalog[] | undefined, heldRole: string): Option[] {
  // describeRole needs no catalogs here, since it ignores them for platform roles. These come
  // first and without a group; catalog roles follow, grouped under their app's label.
  const options: Option[] = [
    ...PLATFORM_ROLES.map((key) => ({ value: key, label: describeRole(key).label })),
    ...primaryCatalogs(catalogs).flatMap((catalog) =>
      offeredRoles(catalog).map(({ key, label }) => ({ value: key, label, group: catalogLabel(catalog) })),
    ),
  ];
  // Catalogs still undefined count as none, so a held app role lands in the fallback below until
  // they arrive. The same happens to a role from a catalog whose slot is not primary.
  if (options.some(({ value }) => value === heldRole)) return options;
  return [...options, { value: heldRole, label: lang('Legacy role: ', 'Jukumu la zamani: ') + heldRole }];
}
