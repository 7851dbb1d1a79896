/*
 * Turns what is typed in the rail into a list of hits and draws them as buttons. `railHits` reads
 * the page's sections and the member's apps from shared signals, so a list being drawn follows
 * their changes. Each hit carries its own way to open, which lets `RailHits` treat a section, an
 * app and the global search alike.
 */
import { Search } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { appLabel, groupLabel } from '../apps/app-catalogue.ts';
import { matchesApp } from '../apps/app-rules.ts';
import { memberApps, openApp } from '../apps/member-apps.ts';
import { moduleLook } from '../apps/module-icons.ts';
import { isSoloProduct, sectionTree } from '../current-page.ts';
import { closeDrawer } from '../frame/sidebar-state.ts';
import { IconTile } from '../icon-tile.tsx';
import { openSearch } from '../search/open-search.ts';
import { SectionIcon } from './section-icon.tsx';
import { selectSection } from './section-navigation.ts';
import { flattenSections, listedSections, sectionPath, sectionSearchText } from './section-tree.ts';

interface RailHit {
  icon: ComponentChildren;
  label: string;
  path: string;
  open: () => unknown;
}

/** Sections, then apps, and last the way on to the global search. */
export function railHits(query: string): RailHit[] {
  // The query is compared as it comes, neither trimmed nor put in lower case here. An empty one
  // matches every listed section.
  const sections = listedSections(flattenSections(sectionTree.value))
    .filter((node) => sectionSearchText(node).includes(query))
    .map((node) => ({
      icon: <SectionIcon node={node} />,
      label: node.section.label(),
      path: sectionPath(node).join(' › '),
      // `selectSection` closes the drawer itself, and only for a section without a list of its
      // own, so nothing is closed here.
      open: () => selectSection(node.id),
    }));
  // A product that stands alone offers no other apps, whatever the member has.
  const apps = (isSoloProduct.value ? [] : memberApps.value)
    .filter((app) => matchesApp(app, query))
    .map((app) => ({
      icon: <IconTile {...moduleLook(app.appKey)} />,
      label: appLabel(app),
      path: `${lang('Apps', 'Programu')} › ${groupLabel(app.group)}`,
      open: () => openApp(app),
    }));
  // This hit depends on no match, so the list is never empty and a query that finds nothing still
  // leads somewhere.
  const more = {
    icon: <IconTile icon={Search} />,
    label: lang(`Search everything for “${query}”`, `Tafuta “${query}” kila mahali`),
    path: lang('Actions and records', 'Vitendo na rekodi'),
    open() {
      closeDrawer();
      return openSearch(query);
    },
  };
  return [...sections, ...apps, more];
}

export function RailHits({ query, onChosen }: { query: string; onChosen: () => void }) {
  // The caller hears of the choice before the hit opens. What `open` returns is not awaited, so
  // the caller can't tell from here whether the move went through.
  function choose(hit: RailHit) {
    onChosen();
    hit.open();
  }

  return (
    <ul class="nav-list plain-list" aria-label={lang('Search results', 'Matokeo ya utafutaji')}>
      {railHits(query).map((hit) => (
        <li class="nav-row">
          <button type="button" class="nav-item" onClick={() => choose(hit)}>
            {hit.icon}
            <span class="nav-label truncate">
              {hit.label}
              {hit.path && <small class="truncate">{hit.path}</small>}
            </span>
          </button>
        </li>
      ))}
    </ul>
  );
}
