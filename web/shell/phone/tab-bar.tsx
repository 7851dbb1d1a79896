/*
 * Draws the bar at the bottom of the phone screen in two forms. TabBar feeds the member's apps,
 * pin and click counts to buildMobileFooterTabs, marks one tab through activeFooterTab, and adds
 * an apps button when the builder asks for it. SoloTabBar shows a given list of sections with a
 * button that opens the drawer. Both take the shown section from the same signal, and taps within
 * a page go through chooseSection.
 */
import { useComputed } from '@preact/signals';
import { Ellipsis, LayoutGrid, type LucideIcon } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { appLabel } from '../apps/app-catalogue.ts';
import { type MemberApp, ownsPath } from '../apps/app-rules.ts';
import { clickCounts, defaultModule, memberApps } from '../apps/member-apps.ts';
import { moduleLook } from '../apps/module-icons.ts';
import { sectionTree } from '../current-page.ts';
import { drawerOpen } from '../frame/sidebar-state.ts';
import { IconTile } from '../icon-tile.tsx';
import { onPlainClick } from '../links/plain-click.ts';
import { onDemand } from '../on-demand.ts';
import { chooseSection, shownSection } from '../sections/section-navigation.ts';
import { findSection, firstShowable, listedSections } from '../sections/section-tree.ts';
import { placesInside } from './footer-places.ts';
import { activeFooterTab, buildMobileFooterTabs, type FooterPlace, type FooterTab } from './footer-tabs.ts';
import { manufacturingTab } from './manufacturing-tab.ts';
import './tab-bar.css';

/**
 * Counts the apps button too, so with more than two apps four tabs remain for them.
 */
const CAPACITY = 5;

const isIn = (list: readonly FooterPlace[]) => (place: FooterPlace) =>
  list.some(({ sectionId }) => sectionId === place.sectionId);

/** On an app's own page its other sections fill up the bar. Its first one is what the app's tab opens. */
function placesOf(app: MemberApp): FooterPlace[] {
  const places = placesInside(app.appKey);
  if (!ownsPath(app, location.pathname)) return places;
  // The tree belongs to the current page, so it is read only after the path check above; for other
  // apps the usual places stand unchecked.
  const sections = listedSections(sectionTree.value)
    .filter((node) => firstShowable([node]))
    .map(({ id, section }) => ({ sectionId: id, label: section.label() }));
  const isUsual = isIn(places);
  // The usual places that this page has come first, then the rest. With products and movements as
  // usual and a page listing summary, products and counts, the result is products, counts:
  // movements is not on the page, and summary is skipped as the first.
  return [...places.filter(isIn(sections)), ...sections.slice(1).filter((place) => !isUsual(place))];
}

/** An app whose caption is also that of a place in the bar, as "Loans", is called by what its tab opens. */
function captionOf(app: MemberApp, tabs: readonly FooterTab[]): string {
  const caption = app.shortLabel?.() ?? appLabel(app);
  return tabs.some(({ place }) => place?.label === caption) ? WORDS.overview() : caption;
}

function lookOf({ app, place }: FooterTab, tabs: readonly FooterTab[]): { label: string; icon: LucideIcon | string } {
  const { icon } = moduleLook(app.appKey);
  if (place) {
    // A section's own icon can be found only on its app's page. Elsewhere the place borrows the
    // app's icon.
    const section = ownsPath(app, location.pathname) ? findSection(sectionTree.value, place.sectionId)?.section : null;
    return { label: place.label, icon: section?.icon ?? icon };
  }
  // Manufacturing takes its name from the plant's mode and so skips the caption check.
  return app.appKey === 'manufacturing' ? manufacturingTab() : { label: captionOf(app, tabs), icon };
}

function TabFace({ label, icon }: { label: string; icon: LucideIcon | string }) {
  return (
    <>
      <IconTile icon={icon} />
      <span class="truncate">{label}</span>
    </>
  );
}

function Tab({ tab, tabs, isActive }: { tab: FooterTab; tabs: readonly FooterTab[]; isActive: boolean }) {
  // On the app's own page a plain click switches section without a page load. Otherwise the link
  // is followed as usual.
  const isOnThisPage = location.pathname.startsWith(tab.app.effectiveHref);
  // An app's own tab has no place and opens the first showable section. The tree is peeked at,
  // since a click handler needs the value of that moment and no subscription.
  const showInPlace = () => chooseSection(tab.place?.sectionId ?? firstShowable(sectionTree.peek())?.id ?? '');
  return (
    <a
      class={classNames('vexla-mtab', isActive && 'active')}
      href={pageAddress(tab.href)}
      aria-current={isActive ? 'page' : undefined}
      onClick={isOnThisPage ? onPlainClick(showInPlace) : undefined}
    >
      <TabFace {...lookOf(tab, tabs)} />
    </a>
  );
}

async function openLauncher() {
  // The sheet's code is imported on the first tap. If forDialog settles with nothing, the optional
  // call makes the tap do nothing.
  await (await forDialog(onDemand(import('./launcher-sheet.tsx'))))?.openLauncherSheet();
}

export function TabBar() {
  // Computed again when a signal read inside changes, including the section tree that placesOf
  // reads.
  const { tabs, includeApps } = useComputed(() =>
    buildMobileFooterTabs({
      apps: memberApps.value,
      pinnedHref: defaultModule.value,
      clickCounts,
      placesOf,
      capacity: CAPACITY,
    }),
  ).value;
  const shown = shownSection.value;
  // A nested section counts as its first parent, so the parent's tab stays marked while a child is
  // open.
  const activeSection = (shown?.parents[0] ?? shown)?.id ?? '';
  // Returns one of the objects in tabs, which is why the marking below can compare by identity.
  // With none active, the apps button takes the mark.
  const active = activeFooterTab(tabs, { pathname: location.pathname, activeSection });

  return (
    <nav class="vexla-mtabs" aria-label={lang('Shortcuts', 'Njia za mkato')}>
      {tabs.map((tab) => (
        <Tab key={tab.href} tab={tab} tabs={tabs} isActive={tab === active} />
      ))}
      {includeApps && (
        <button type="button" class={classNames('vexla-mtab', !active && 'active')} onClick={() => void openLauncher()}>
          <TabFace icon={LayoutGrid} label={lang('Apps', 'Programu')} />
        </button>
      )}
    </nav>
  );
}

/**
 * Ids not found in the tree get no button. Here the shown section's own id is compared, not its
 * parent's, so a nested section outside ids marks the last button.
 */
export function SoloTabBar({ ids }: { ids: readonly string[] }) {
  const shownId = shownSection.value?.id ?? '';
  const sections = ids.flatMap((id) => findSection(sectionTree.value, id)?.section ?? []);
  return (
    <nav class="vexla-mtabs" aria-label={lang('Shortcuts', 'Njia za mkato')}>
      {sections.map(({ id, label, icon = LayoutGrid }) => (
        <button
          key={id}
          type="button"
          class={classNames('vexla-mtab', id === shownId && 'active')}
          aria-current={id === shownId ? 'page' : undefined}
          onClick={() => chooseSection(id)}
        >
          <TabFace icon={icon} label={label()} />
        </button>
      ))}
      <button
        type="button"
        class={classNames('vexla-mtab', !ids.includes(shownId) && 'active')}
        onClick={() => (drawerOpen.value = true)}
      >
        <TabFace icon={Ellipsis} label={lang('More', 'Zaidi')} />
      </button>
    </nav>
  );
}
