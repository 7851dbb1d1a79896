/*
 * Shows a phone home's tiles for the sections of the current page. The tiles come from the
 * declared ids or, without these, from the listed sections, and a short first set can be expanded
 * to all of them. A tap chooses the section, while the extra tile at the end of the expanded set
 * opens the drawer.
 */
import { useSignal } from '@preact/signals';
import { LayoutGrid } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { sectionTree } from '../current-page.ts';
import { drawerOpen } from '../frame/sidebar-state.ts';
import { IconTile } from '../icon-tile.tsx';
import type { Section } from '../page-declaration.ts';
import { sectionAccent } from '../sections/section-accent.ts';
import { chooseSection, shownSectionId } from '../sections/section-navigation.ts';
import { findSection, listedSections } from '../sections/section-tree.ts';

function SectionTile({ section, onClick }: { section: Section; onClick: () => unknown }) {
  // A count of 0 or an empty text shows no badge.
  const badge = section.badge?.();
  return (
    <li>
      <button type="button" class="tile" onClick={onClick}>
        <IconTile icon={section.icon ?? LayoutGrid} accent={sectionAccent(section)} size="large" />
        {(section.tileLabel ?? section.label)()}
        {badge ? <span class="tile-badge figure">{badge}</span> : null}
      </button>
    </li>
  );
}

/** Two rows. What the member has made stands under the tiles, and must not be pushed off the screen. */
const MOST_TILES = 8;

/**
 * Dressed as a section only to reuse SectionTile. Its id is not in the tree, so its tile has its
 * own click and never goes through chooseSection.
 */
const ALL_SECTIONS: Section = { id: 'all-sections', label: () => lang('All sections', 'Sehemu zote') };

export function SectionTiles({ tiles, moreTiles }: Record<'tiles' | 'moreTiles', string[] | undefined>) {
  const expanded = useSignal(false);
  const tree = sectionTree.value;
  // Ids that are not found in the tree are dropped. The fallback leaves out the section already
  // shown under the tiles.
  const all = tiles
    ? [...tiles, ...(moreTiles ?? [])].flatMap((id) => findSection(tree, id) ?? [])
    : listedSections(tree).filter((node) => node.id !== shownSectionId.value);
  if (all.length === 0) return null;
  // The ids in moreTiles wait for expansion even when there is room. With 10 tiles and 3 more, 8
  // show first and 13 after expanding; with 5 tiles and none more, the row with the button is left
  // out.
  const first = all.filter(({ id }) => !moreTiles?.includes(id)).slice(0, MOST_TILES);
  const nodes = expanded.value ? all : first;
  return (
    <>
      {all.length > first.length && (
        <Row justify="between">
          <Text strong>{lang('Tabs Quick Access', 'Vichupo vya haraka')}</Text>
          <Button variant="link" aria-expanded={expanded.value} onClick={() => (expanded.value = !expanded.value)}>
            {expanded.value ? lang('Show less', 'Punguza') : WORDS.viewAll()}
          </Button>
        </Row>
      )}
      <ul class="vxmh-tiles tile-grid plain-list">
        {nodes.map(({ id, section }) => (
          <SectionTile key={id} section={section} onClick={() => chooseSection(id)} />
        ))}
        {expanded.value && <SectionTile section={ALL_SECTIONS} onClick={() => (drawerOpen.value = true)} />}
      </ul>
    </>
  );
}
