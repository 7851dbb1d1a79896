import { currentPage } from '../current-page.ts';
import { IconTile } from '../icon-tile.tsx';
import { sectionAccent } from './section-accent.ts';
import type { SectionNode } from './section-tree.ts';

/** First-tier rows carry a coloured tile; the rows under them, and a page that asks for calm, a plain icon. */
export function SectionIcon({ node: { section, parents } }: { node: SectionNode }) {
  const plain = currentPage.value.plainIcons || parents.length > 0;
  return <IconTile icon={section.icon} accent={plain ? undefined : sectionAccent(section)} />;
}
