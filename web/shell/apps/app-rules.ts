/*
 * Decides which catalogue entries a member may open, where each one lands and in what order they
 * stand. An entry without a landing is dropped, the rest are sorted once, and the grouping keeps
 * that order within each group. All facts about the member come in as arguments, and the catalogue
 * is never changed.
 */
import { type App, type AppGroup, appGroups } from './app-catalogue.ts';

/** An app that the member may open, with the page on which they land. */
export interface MemberApp extends App {
  effectiveHref: string;
}

/**
 * Keyed by an app's href, not by the page on which the member lands.
 */
export type ClickCounts = Readonly<Record<string, number>>;

export interface AppAudience {
  isOperator: boolean;
  usesProjects: boolean;
  hasAppAccess: (appKey: string) => boolean;
  hasPage: (path: string) => boolean;
}

/** `/accounting?tab=bills` gives `/accounting/`. */
export function basePath(link: string): string {
  const path = link.split(/[?#]/, 1)[0] ?? '';
  return path.endsWith('/') ? path : `${path}/`;
}

function landingOf(app: App, audience: AppAudience): string | undefined {
  if (app.ownerOnly && !audience.isOperator) return undefined;
  if (app.projectsOnly && !audience.usesProjects) return undefined;
  const own = { appKey: app.opensWith ?? app.appKey, href: app.href };
  // An external app has no page here to check. An empty address is falsy, so accessibleApps drops
  // the entry.
  if (app.external !== undefined) return audience.hasAppAccess(own.appKey) ? app.external : undefined;
  const halves = app.otherHalf ? [own, app.otherHalf] : [own];
  // The entry's own half is tried first, so a member with both lands there.
  return halves.find((half) => audience.hasAppAccess(half.appKey) && audience.hasPage(basePath(half.href)))?.href;
}

/** The one list behind the sidebar, the launcher, the search and the phone tabs: pinned apps, then the most used. */
export function accessibleApps(catalogue: readonly App[], audience: AppAudience, clicks: ClickCounts): MemberApp[] {
  // Two unpinned apps differ by 0, which passes the decision on to the clicks; equal clicks leave
  // the catalogue order, as the sort is stable.
  const pinRank = (app: App) => app.pinOrder ?? Number.MAX_SAFE_INTEGER;
  const clicksOf = (app: App) => clicks[app.href] ?? 0;
  return catalogue
    .flatMap((app) => {
      const effectiveHref = landingOf(app, audience);
      return effectiveHref ? [{ ...app, effectiveHref }] : [];
    })
    .toSorted((first, second) => pinRank(first) - pinRank(second) || clicksOf(second) - clicksOf(first));
}

export function groupApps(apps: readonly MemberApp[]): { group: AppGroup; apps: MemberApp[] }[] {
  const order = Object.keys(appGroups);
  return [...new Set(apps.map((app) => app.group))]
    .toSorted((first, second) => order.indexOf(first) - order.indexOf(second))
    .map((group) => ({ group, apps: apps.filter((app) => app.group === group) }));
}

export function ownsPath(app: App, pathname: string): boolean {
  // The closing slash in an href matters: /pos/ does not claim /pos-app/.
  return [app.href, app.otherHalf?.href].some((href) => href !== undefined && pathname.startsWith(href));
}

/** Matches the app's name or group, in either language. */
export function matchesApp(app: App, query: string): boolean {
  // Only the app's texts are lowered, so the query must arrive in lower case.
  return [app.name, app.swahiliName, app.group, appGroups[app.group]].some((text) =>
    text.toLowerCase().includes(query),
  );
}
