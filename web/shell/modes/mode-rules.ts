import type { PageDeclaration, PageMode, Section } from '../page-declaration.ts';
import { buildSectionTree, findSection, type SectionNode } from '../sections/section-tree.ts';

/** A mode that the member may use, with the sections that they see in it. */
export interface OfferedMode {
  mode: PageMode;
  tree: SectionNode[];
}

export function declaredSections({ sections = [] }: Pick<PageDeclaration, 'sections'>): Section[] {
  return typeof sections === 'function' ? sections() : sections;
}

export function offerModes(page: PageDeclaration): OfferedMode[] {
  return (page.modes?.list ?? [])
    .filter((mode) => mode.visible?.() !== false)
    .map((mode) => ({ mode, tree: buildSectionTree([...declaredSections(mode), ...declaredSections(page)]) }));
}

export function modesWithSection(offered: readonly OfferedMode[], id: string): OfferedMode[] {
  return offered.filter(({ tree }) => findSection(tree, id));
}

interface ModeWishes {
  tab: string;
  linked: string | null;
  remembered: string | null | undefined;
}

/** A link to a section leads to a mode that has it. Beyond that the link's mode counts, then the remembered one. */
export function pickMode(offered: readonly OfferedMode[], { tab, linked, remembered }: ModeWishes) {
  const owners = modesWithSection(offered, tab);
  const candidates = owners.length > 0 ? owners : offered;
  const named = (id: string | null | undefined) => candidates.find(({ mode }) => mode.id === id?.toLowerCase());
  return named(linked) ?? (owners.length > 0 ? undefined : named(tab)) ?? named(remembered) ?? candidates[0];
}
