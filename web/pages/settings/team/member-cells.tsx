/*
 * Draws the role, apps and branches cells for one team member. The cells work from the member's
 * record and look up readable names in the loaded catalogs, apps and branches. A missing limit is
 * shown as open access, which is why an absent list and an empty one are told apart for apps. The
 * star marks the app or branch that the member starts with.
 */
import { normalKey } from '#contract/auth/role-access.ts';
import { memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { roleCatalogs } from '#features/team/role-catalogs.ts';
import { splitRoles } from '#features/team/role-keys.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { appName } from './app-name.ts';
import { describeRole } from './roles/team-roles.ts';

/**
 * The most chips in the apps cell, counting the "+n more" chip.
 */
const MOST_CHIPS = 6;

export function RoleCell({ member }: { member: TeamMember }) {
  const { primaryRoles, specialtyRoles } = splitRoles(memberRoles(member));
  // Only the first primary role gets the main badge, and a member without one is described as a
  // cashier. Specialty roles follow as plain badges.
  const { label, tone, scope, appLabel } = describeRole(primaryRoles[0] ?? 'cashier', roleCatalogs.data);
  return (
    <Row gap="tight">
      <Badge tone={tone} title={scope}>
        {label}
      </Badge>
      {appLabel && (
        <Text tone="neutral" size="small">
          {lang(`${appLabel} role`, `Jukumu la ${appLabel}`)}
        </Text>
      )}
      {specialtyRoles.map((key) => (
        <Badge key={key}>{describeRole(key, roleCatalogs.data).label}</Badge>
      ))}
    </Row>
  );
}

export function AppsCell({ member: { moduleAccess, primaryModule = '' } }: { member: TeamMember }) {
  // Both sides go through normalKey, so two spellings that it reduces to the same key still match.
  const isPrimary = (key: string) => normalKey(key) === normalKey(primaryModule);
  // No list at all means no restriction, whereas an empty list, handled below, means no apps.
  if (!Array.isArray(moduleAccess)) {
    const meaning = lang(
      'Not restricted: sees every app the company has switched on, as far as the role allows',
      'Hana kizuizi: anaona kila programu iliyowashwa, kadiri jukumu linavyoruhusu',
    );
    return (
      <Badge tone="info" title={meaning}>
        {lang('Not restricted', 'Hana kizuizi')}
      </Badge>
    );
  }
  if (moduleAccess.length === 0) return <Text tone="neutral">{lang('None', 'Hakuna')}</Text>;

  // toSorted returns a copy, which matters because the splice below shortens it and the member's
  // own list must stay whole. The sort is stable: the primary app moves to the front and the
  // others keep their order.
  const keys = moduleAccess.toSorted((first, second) => Number(isPrimary(second)) - Number(isPrimary(first)));
  // One place is kept for the "+n more" chip. Six apps are all shown; with eight, splice(5) leaves
  // five in `keys` and moves three to `rest`, giving five chips and "+3 more".
  const rest = keys.length > MOST_CHIPS ? keys.splice(MOST_CHIPS - 1) : [];
  const landsHere = lang('Primary App — lands here after login', 'Programu kuu — hufunguka baada ya kuingia');
  return (
    <Row gap="tight">
      {keys.map((key) =>
        isPrimary(key) ? (
          <Badge key={key} tone="info" title={landsHere}>
            ★ {appName(key)}
          </Badge>
        ) : (
          <Badge key={key}>{appName(key)}</Badge>
        ),
      )}
      {rest.length > 0 && (
        <Badge title={rest.map(appName).join(', ')}>{lang(`+${rest.length} more`, `+${rest.length} zaidi`)}</Badge>
      )}
    </Row>
  );
}

export function BranchesCell({ member: { accessAllBranches, branchIds, primaryBranchId } }: { member: TeamMember }) {
  // Only an explicit false together with at least one id is shown as a limit; an undefined flag
  // gives the badge for all branches.
  if (accessAllBranches !== false || !branchIds?.length) {
    return <Badge title={lang('Sees every branch', 'Anaona kila tawi')}>{lang('All branches', 'Matawi yote')}</Badge>;
  }
  // Falls back to the id while the branches aren't loaded or when none of them matches.
  const nameOf = (id: string) => branches.data?.find(({ branchId }) => branchId === id)?.name ?? id;
  const isDefault = lang('Default branch — new records are stamped here', 'Tawi la msingi — rekodi mpya huwekwa hapa');
  return (
    <Row gap="tight">
      {branchIds.map((id) =>
        id === primaryBranchId ? (
          <Badge key={id} tone="info" title={isDefault}>
            ★ {nameOf(id)}
          </Badge>
        ) : (
          <Badge key={id} title={lang('Branch access', 'Ruhusa ya tawi')}>
            {nameOf(id)}
          </Badge>
        ),
      )}
    </Row>
  );
}
