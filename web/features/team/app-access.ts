import {
  type AllowedModules,
  allowedModules,
  allowsModule,
  isAdministrator,
  isCashierInBooks,
} from '#contract/auth/role-access.ts';
import { MODULE_KEYS, type ModuleKey } from '#contract/company/module-keys.ts';
import { type MemberAccess, memberDisplayName, memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { readAfresh, saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { askWhich } from '#ui/overlay/questions.tsx';
import { roleCatalogs } from './role-catalogs.ts';
import { readMember, teamMembers } from './team-members.ts';

const appsOfRoles = (held: readonly string[], slot?: 'specialty'): string[] =>
  (roleCatalogs.data ?? [])
    .filter((catalog) => (!slot || catalog.slot === slot) && catalog.roles.some(({ key }) => held.includes(key)))
    .map(({ app }) => app.key);

const allowedTo = (member: TeamMember, roles = memberRoles(member)): AllowedModules =>
  allowedModules({ roles, moduleAccess: member.moduleAccess });

/** A member without a list of their own has the modules of their roles. A role that an app brings opens that app. */
export function modulesOf(member: TeamMember): string[] {
  if (member.moduleAccess) return member.moduleAccess;
  const allowed = allowedTo(member);
  // The company's `accountant` is not let into every app that also has a role of that name.
  const ofApps = appsOfRoles(memberRoles(member), allowed ? 'specialty' : undefined);
  return MODULE_KEYS.filter((key) => (allowed && allowsModule(allowed, key)) || ofApps.includes(key));
}

/**
 * What to tick besides a main role that leaves `app` closed or opens others with it, as the company's `cashier` does, or
 * whose apps the company's role table doesn't know.
 */
function ticksBeside(member: TeamMember, role: string, app?: ModuleKey): string[] | undefined {
  const [held = '', ...others] = memberRoles(member);
  const before = allowedTo(member);
  const after = allowedTo(member, [role, ...others]);
  const opensOthers =
    role !== held && !member.moduleAccess && after instanceof Set && [...after].some((key) => key !== app);
  const isSettled = after === null ? !(before instanceof Set) : !app || (allowsModule(after, app) && !opensOthers);
  const isNoLongerCashier = role !== held && isCashierInBooks({ roles: memberRoles(member) });
  const isBookkeeper = app ? isAdministrator({ roles: [role] }) : !isCashierInBooks({ roles: ['cashier', role] });
  const opensBooks = isNoLongerCashier && !isBookkeeper && member.moduleAccess?.includes('accounting');
  if (isSettled && !opensBooks) return undefined;
  // What was open to a former administrator is not handed on, nor are a cashier's sales, which would become the books.
  const kept = before === '*' ? [] : modulesOf(member);
  return [...new Set([...kept.filter((key) => key !== 'accounting' || !isNoLongerCashier), ...(app ? [app] : [])])];
}

/** Gives a member another main role, with the app that it is for. Needs `roleCatalogs` to be read. */
export function accessWithRole(member: TeamMember, role: string, app?: ModuleKey): MemberAccess & { role: string } {
  const [held = '', ...others] = memberRoles(member);
  const moduleAccess = ticksBeside(member, role, app);
  return {
    role,
    ...(moduleAccess && { moduleAccess }),
    // The first of somebody's factory roles stands in the place of the main one, and is not replaced by it.
    ...(held !== role && appsOfRoles([held], 'specialty').length > 0 && { manufacturingRoles: [...others, held] }),
  };
}

/** Opens `app` to somebody who was given a role or access in it: their ticks, or their main role, may leave it out. */
export async function openAppTo(userId: string, app: ModuleKey): Promise<void> {
  await roleCatalogs.load();
  const member = await readMember(userId);
  const [role = ''] = member.ok ? memberRoles(member.data) : [];
  const moduleAccess = member.ok ? ticksBeside(member.data, role, app) : undefined;
  if (member.ok && !moduleAccess) return;

  const tick = () =>
    companyData.call('PUT /auth/team/members/:userId', { params: { userId }, body: { role, moduleAccess } });
  if (member.ok && isAdministrator(actor.value) && (await saveOnce(tick)).ok) return;
  toast(
    lang(
      'Saved. They can open this app once an administrator has ticked it for them in Settings → Team.',
      'Imehifadhiwa. Ataweza kufungua programu hii msimamizi akishamchagulia kwenye Mipangilio → Timu.',
    ),
    'warning',
  );
}

/**
 * Whoever has no role in an app that is ticked for them may do everything in it. Asked before the last one goes, so that the
 * ticks are saved with it. Nothing comes back when the question was left. `appName` is for a page that is not the app's own.
 */
export async function closingApp<Change extends MemberAccess>(
  member: TeamMember,
  app: ModuleKey,
  change: Change,
  appName?: string,
): Promise<(Change & MemberAccess) | undefined> {
  await roleCatalogs.load();
  const [primary = '', ...others] = memberRoles(member);
  const role = change.role ?? primary;
  const roles = [role, ...(change.manufacturingRoles ?? others)];
  // Without ticks, a main role such as Sales Operations may open the app by itself.
  const after = { ...member, roles, moduleAccess: change.moduleAccess ?? member.moduleAccess };
  const allowed = allowedTo(after);
  const isOpen = allowed instanceof Set && allowed.has(app);
  if (!isOpen || isAdministrator({ roles }) || appsOfRoles(roles, 'specialty').includes(app)) return change;

  const name = memberDisplayName(member);
  const isClosed = await askWhich(
    lang(
      `${name} will have no role left ${appName ? `in ${appName}` : 'here'}, and could then use the whole app. Close the app to them?`,
      `${name} hatakuwa na jukumu tena ${appName ? `kwenye ${appName}` : 'hapa'}, na ataweza kutumia programu yote. Umfungie programu hii?`,
    ),
    { okText: lang('Close the app', 'Funga programu'), cancelText: lang('Leave it open', 'Iache wazi') },
  );
  if (isClosed === undefined) return undefined;
  return isClosed ? { ...change, role, moduleAccess: modulesOf(after).filter((key) => key !== app) } : change;
}

export const notAnswered = () => fail(lang('Nothing was changed.', 'Hakuna kilichobadilishwa.'));

/** Asks the same for an app that keeps its roles itself. Only once this has succeeded may they be taken away. */
export async function closeAppBefore(userIds: readonly string[], app: ModuleKey): Promise<Result> {
  const team = await readAfresh(() => teamMembers.reload({ quietly: true }));
  if (!team.ok) return team;
  const closed: (MemberAccess & { userId: string })[] = [];
  for (const member of team.data.filter(({ userId }) => userIds.includes(userId))) {
    const change = await closingApp(member, app, {});
    if (!change) return notAnswered();
    if (change.moduleAccess) closed.push({ ...change, userId: member.userId });
  }
  for (const { userId, role = '', moduleAccess } of closed) {
    const saved = await companyData.call('PUT /auth/team/members/:userId', {
      params: { userId },
      body: { role, moduleAccess },
    });
    if (!saved.ok) return saved;
  }
  return succeed(undefined);
}
