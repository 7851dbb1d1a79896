/*
 * Draws a reference table of what each role starts with: the platform roles first, then the roles
 * of each catalog under a heading. platformRow and catalogRows bring both kinds into one row
 * shape, and View joins them and adds a column for each area. The levels come from the constants
 * here and only choose which badge is shown; changing one grants nobody anything. Levels and areas
 * are matched by position alone, so their order has to stay the same.
 */
import { lang } from '#core/language.ts';
import { type RoleCatalog, roleCatalogs } from '#features/team/role-catalogs.ts';
import { PLATFORM_ROLES } from '#features/team/role-keys.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { appName, catalogLabel } from '../app-name.ts';
import { describeRole, offeredRoles, primaryCatalogs } from './team-roles.ts';

type Level = 'full' | 'view' | 'none' | 'in-app';

/**
 * Serves for headings and roles alike; a row without levels is drawn as a heading.
 */
interface PermissionRow {
  id: string;
  label: string;
  description?: string | undefined;
  /** One for each area, in the order of the columns. A heading has none. */
  levels?: Level[];
  apps?: string;
  appLabel?: string;
}

/**
 * One entry for each area in View: finance, payroll, stock, selling, settings. Several rows share
 * this array, so it must not be changed in place.
 */
const EVERYTHING: Level[] = ['full', 'full', 'full', 'full', 'full'];

/**
 * Read by position: cpa has 'full' in the first and third places, so finance and stock. A platform
 * role without an entry here would have no levels and be drawn as a heading.
 */
const PLATFORM_LEVELS: Record<string, Level[]> = {
  company_admin: EVERYTHING,
  cpa: ['full', 'none', 'full', 'none', 'none'],
  hr_manager: ['none', 'full', 'none', 'none', 'none'],
  sales_ops: ['none', 'none', 'full', 'full', 'none'],
  cashier: ['none', 'none', 'none', 'full', 'none'],
};

/**
 * Matched by role key alone, so these sets apply to such a key in whichever catalog it occurs.
 */
const SENIOR_ROLES = new Set(['director', 'ceo']);
const READ_ONLY_ROLES = new Set(['internal_auditor', 'marketing_officer']);
const FINANCE_LEVELS: Partial<Record<string, Level>> = { accountant: 'full', internal_auditor: 'view' };

/**
 * A function, so that lang runs at each use and not once when the module loads.
 */
const everyApp = () => lang('Every app of the company', 'Programu zote za kampuni');

/**
 * A role without a preset is shown as having every app; otherwise the preset's apps are listed by
 * name.
 */
function platformRow(key: string): PermissionRow {
  const { label, scope, preset } = describeRole(key);
  return {
    id: key,
    label,
    description: scope,
    levels: PLATFORM_LEVELS[key],
    apps: preset?.map(appName).join(', ') ?? everyApp(),
  };
}

function catalogRows(catalog: RoleCatalog): PermissionRow[] {
  const appLabel = catalogLabel(catalog);
  const rows = offeredRoles(catalog).map(({ key, label, description }): PermissionRow => {
    // The app's key is part of the id because two catalogs may use the same role key, and row ids
    // must stay distinct.
    const row = { id: `${catalog.app.key}:${key}`, label, description, appLabel };
    if (SENIOR_ROLES.has(key)) return Object.assign(row, { levels: EVERYTHING, apps: everyApp() });
    // Only finance varies: accountant gets 'full', internal_auditor 'view' and other roles
    // 'in-app'. The read-only suffix is decided separately, so marketing_officer has 'in-app'
    // along with the suffix.
    const levels: Level[] = [FINANCE_LEVELS[key] ?? 'in-app', 'none', 'none', 'none', 'none'];
    return Object.assign(row, {
      levels,
      apps: appLabel + (READ_ONLY_ROLES.has(key) ? lang(' (read-only)', ' (kusoma tu)') : ''),
    });
  });
  return [{ id: catalog.app.key, label: lang(`${appLabel} roles`, `Majukumu ya ${appLabel}`) }, ...rows];
}

/**
 * Only the last case, 'in-app', uses appLabel. Platform rows have no appLabel, but none of their
 * levels is 'in-app'.
 */
function LevelBadge({ level, appLabel }: { level: Level; appLabel: string | undefined }) {
  if (level === 'full') return <Badge tone="success">{lang('Full', 'Kamili')}</Badge>;
  if (level === 'view') return <Badge>{lang('View', 'Kutazama')}</Badge>;
  if (level === 'none') return <Badge tone="danger">{lang('None', 'Hakuna')}</Badge>;
  return (
    <Badge
      tone="info"
      title={lang(`Enforced inside the ${appLabel} app`, `Inasimamiwa ndani ya programu ya ${appLabel}`)}
    >
      {lang('In app', 'Ndani yake')}
    </Badge>
  );
}

/**
 * `place` is the index that areas.map passes in, which is what ties a column to its position in
 * `levels`.
 */
function levelColumn(header: string, place: number): Column<PermissionRow> {
  return {
    header,
    // A heading has no levels, so its cell stays empty.
    cell: ({ levels, appLabel }) => levels?.[place] && <LevelBadge level={levels[place]} appLabel={appLabel} />,
  };
}

export function View() {
  const areas = [
    lang('Finance', 'Fedha'),
    lang('Payroll', 'Mishahara'),
    lang('Stock', 'Bidhaa'),
    lang('Selling', 'Mauzo'),
    WORDS.settings(),
  ];
  // Search and paging are off, so the rows stay together in source order and each heading keeps
  // its roles below it.
  return (
    <Screen
      title={lang('Roles & Permissions', 'Majukumu na Ruhusa')}
      description={lang(
        'What each role starts with. The apps ticked for a member have the last word.',
        'Kila jukumu huanza na haya. Programu alizowekewa mwanatimu ndizo zinazoamua.',
      )}
    >
      <RecordList<PermissionRow>
        id="role-permissions-table"
        source={[...PLATFORM_ROLES.map(platformRow), ...primaryCatalogs(roleCatalogs.data).flatMap(catalogRows)]}
        rowKey={(row) => row.id}
        rowKind={(row) => !row.levels && 'heading'}
        search={false}
        paged={false}
        columns={[
          {
            ...textColumn(lang('Role', 'Jukumu'), (row) => row.label, {
              strong: true,
              detail: (row) => row.description,
            }),
            value: undefined,
          },
          ...areas.map(levelColumn),
          { header: lang('Apps', 'Programu'), phone: 'wide', cell: (row) => row.apps },
        ]}
      />
    </Screen>
  );
}
