import type { Label, PageDeclaration, PageMode } from '#shell/page-declaration.ts';

/** Each of the page's two modes is the `mode` that a folder's `mode.ts` exports. */
export interface FarmingMode extends PageMode, Pick<PageDeclaration, 'onReady' | 'searchRecords' | 'recordOpeners'> {
  id: 'farm_manage' | 'contract';
  /** The groups of the "New" menu, by the names of the mode's `actions`. */
  newMenu: { head: Label; actions: string[] }[];
}

const folders = import.meta.glob<FarmingMode>('../*/mode.ts', { eager: true, import: 'mode' });

/** A company works its own farms unless it chose the scheme. */
export const FARMING_MODES = ['farm_manage', 'contract'].flatMap((id) =>
  Object.values(folders).filter((mode) => mode.id === id),
);
