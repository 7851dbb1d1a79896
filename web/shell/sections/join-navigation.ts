import type { Label, PageDeclaration, Section } from '../page-declaration.ts';

/** One folder's share of a large page's declaration, exported as `navigation` from its `navigation.ts`. */
export interface FolderNavigation extends Pick<PageDeclaration, 'actions' | 'recordOpeners' | 'phoneHome'> {
  sections?: Section[];
}

/** The sidebar's headings, each with the ids of its sections in order, parted by blanks. */
export type Sidebar = [heading: Label | undefined, sectionIds: string][];

export function joinNavigation(sidebar: Sidebar, folders: FolderNavigation[]) {
  const declared = folders.flatMap((folder) => folder.sections ?? []);
  const sections = sidebar.flatMap(([group, ids]) =>
    ids
      .split(/\s+/)
      .flatMap((id) => declared.filter((section) => section.id === id).map((section) => ({ ...section, group }))),
  );
  return {
    sections,
    actions: Object.fromEntries(folders.flatMap((folder) => Object.entries(folder.actions ?? {}))),
    recordOpeners: Object.fromEntries(folders.flatMap((folder) => Object.entries(folder.recordOpeners ?? {}))),
    phoneHome: folders.find((folder) => folder.phoneHome)?.phoneHome,
  };
}
