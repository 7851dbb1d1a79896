import type { Section, ViewLoader } from '../page-declaration.ts';

/** A section that the member may see, with its place in the page's tree. */
export interface SectionNode {
  id: string;
  section: Section;
  /** From the first tier down to its own parent. */
  parents: SectionNode[];
  children: SectionNode[];
  group: Section['group'];
  /** Its own view, or the one that a leaf borrows from the nearest parent. */
  view: ViewLoader | undefined;
  /** The section that the view belongs to: moving between the sections of one view keeps it mounted. */
  viewOwner: string;
}

function toNodes(sections: readonly Section[], parents: SectionNode[]): SectionNode[] {
  let group = parents[0]?.group;
  return sections.flatMap((section) => {
    // A heading outlives the hidden section that declares it.
    if (parents.length === 0) group = section.group ?? group;
    if (section.visible?.() === false) return [];

    const { id, view, children, onSelect } = section;
    const lender = view || children || onSelect ? undefined : parents.findLast((parent) => parent.view);
    const node: SectionNode = {
      id,
      section,
      parents,
      children: [],
      group,
      view: view ?? lender?.view,
      viewOwner: lender?.id ?? id,
    };
    node.children = toNodes(children ?? [], [...parents, node]);
    return node.view || onSelect || node.children.length > 0 ? [node] : [];
  });
}

export function buildSectionTree(sections: readonly Section[]): SectionNode[] {
  return toNodes(sections, []);
}

/** Depth first, each section before its children. */
export function flattenSections(nodes: readonly SectionNode[]): SectionNode[] {
  return nodes.flatMap((node) => [node, ...flattenSections(node.children)]);
}

export function listedSections(nodes: readonly SectionNode[]): SectionNode[] {
  return nodes.filter((node) => !node.section.unlisted);
}

export function findSection(nodes: readonly SectionNode[], id: string): SectionNode | undefined {
  const all = flattenSections(nodes);
  return all.find((node) => node.id === id) ?? all.find((node) => node.section.aliases?.includes(id));
}

/** The first section that has something to show: a parent that only opens a list stands for its first child. */
export function firstShowable(nodes: readonly SectionNode[]): SectionNode | undefined {
  return flattenSections(nodes).find((node) => node.view && !node.section.opensFirst);
}

/** The headings above a section: its group, then its parents. */
export function sectionPath({ group, parents }: SectionNode): string[] {
  return [group?.(), ...parents.map((parent) => parent.section.label())].filter((text): text is string => !!text);
}

export function sectionSearchText(node: SectionNode): string {
  const { label, keywords = [] } = node.section;
  return [label(), ...sectionPath(node), node.id.replaceAll(/[-_:]/g, ' '), ...keywords].join(' ').toLowerCase();
}

/** The first tier under its headings, each heading once. */
export function groupSections(nodes: readonly SectionNode[]): [heading: string, nodes: SectionNode[]][] {
  const groups = new Map<string, SectionNode[]>();
  for (const node of nodes) {
    const heading = node.group?.() ?? '';
    groups.set(heading, [...(groups.get(heading) ?? []), node]);
  }
  return [...groups];
}
