/*
 * Decides which tabs stand in the phone's bottom bar and which one is marked. With up to two apps
 * the bar is filled with places inside them; with more, a fixed recipe comes first, ranking fills
 * the rest and one slot is kept for the apps button. It reads no shared state: the caller passes
 * in counts, capacity and whereabouts.
 */
import { basePath, type ClickCounts, type MemberApp } from '../apps/app-rules.ts';

export interface FooterTab {
  app: MemberApp;
  href: string;
  /** Set on a tab that opens a place inside its module. */
  place?: FooterPlace;
}

export interface FooterPlace {
  sectionId: string;
  label: string;
}

export interface FooterChoice {
  apps: readonly MemberApp[];
  pinnedHref: string;
  clickCounts: ClickCounts;
  placesOf: (app: MemberApp) => readonly FooterPlace[];
  /** The places in the bar, the apps button's among them. */
  capacity: number;
}

interface Whereabouts {
  pathname: string;
  activeSection: string;
}

function moduleTab(app: MemberApp): FooterTab {
  return { app, href: app.effectiveHref };
}

/**
 * The pin outweighs up to 999 clicks, at 10 points each. A pinOrder of 1 adds 39, so four clicks
 * (40) beat it; from 40 on it adds nothing.
 */
function footerRank(app: MemberApp, pinned: MemberApp | undefined, clickCounts: ClickCounts): number {
  const pinOrderBonus = app.pinOrder ? Math.max(0, 40 - app.pinOrder) : 0;
  return (app === pinned ? 10_000 : 0) + 10 * (clickCounts[app.effectiveHref] ?? 0) + pinOrderBonus;
}

/** With only one or two apps there is room for the places inside them, shared out evenly. */
function tabsWithPlaces(apps: readonly MemberApp[], { placesOf, capacity }: FooterChoice): FooterTab[] {
  const roomy = apps.filter((app) => placesOf(app).length > 0);
  // With capacity 5 and two apps that both have places, floor(3 / 2) gives one place each. The
  // Math.max avoids dividing by zero when neither has any.
  const share = Math.floor((capacity - apps.length) / Math.max(roomy.length, 1));
  return apps.flatMap((app) => [
    moduleTab(app),
    ...placesOf(app)
      .slice(0, share)
      .map((place) => ({
        app,
        place,
        href: `${basePath(app.effectiveHref)}?tab=${encodeURIComponent(place.sectionId)}`,
      })),
  ]);
}

export function buildMobileFooterTabs(choice: FooterChoice): { tabs: FooterTab[]; includeApps: boolean } {
  const { pinnedHref, clickCounts, capacity } = choice;
  const apps = choice.apps.filter((app) => !app.external && !app.projectsOnly);
  if (apps.length <= 2) return { tabs: tabsWithPlaces(apps, choice), includeApps: false };

  const byKey = (appKey: string) => apps.find((app) => app.appKey === appKey);
  const pinned = apps.find((app) => app.href === pinnedHref || app.otherHalf?.href === pinnedHref);
  const recipe = [byKey('dashboard'), byKey('accounting'), pinned, byKey('social_media') ?? byKey('messaging')];
  const rank = (app: MemberApp) => footerRank(app, pinned, clickCounts);
  // A Set keeps the first position of a repeated app, so recipe apps stay in front and the ranked
  // list only adds those not yet there.
  const chosen = new Set([...recipe.filter((app) => app !== undefined), ...apps.toSorted((a, b) => rank(b) - rank(a))]);
  return { tabs: [...chosen].slice(0, capacity - 1).map(moduleTab), includeApps: true };
}

function isFooterTabActive(tab: FooterTab, { pathname, activeSection }: Whereabouts): boolean {
  const onItsPage = pathname.startsWith(basePath(tab.href));
  if (tab.place) return onItsPage && tab.place.sectionId === activeSection;
  return onItsPage || (tab.app.appKey === 'dashboard' && pathname === '/');
}

/** A place inside a module takes the mark from the module's own tab. */
export function activeFooterTab(tabs: readonly FooterTab[], whereabouts: Whereabouts): FooterTab | undefined {
  const active = tabs.filter((tab) => isFooterTabActive(tab, whereabouts));
  // Both tabs match when a place is open, as they share a path.
  return active.find((tab) => tab.place) ?? active[0];
}
