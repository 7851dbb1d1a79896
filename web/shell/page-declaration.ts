import type { LucideIcon } from 'lucide-preact';
import type { ComponentType } from 'preact';

/** Called while drawing, so that it follows the language. */
export type Label = () => string;

export interface Section {
  /** What `?tab=` names. */
  id: string;
  label: Label;
  icon?: LucideIcon;
  /** The sidebar heading above this section. */
  group?: Label;
  /** Absent on a parent that only opens its children. */
  view?: () => Promise<{ View: ComponentType }>;
  children?: Section[];
  badge?: () => string | number | undefined;
  /** Hides the section from a member or a company that has no use for it. */
  visible?: () => boolean;
  /** The action behind the "+" on the section's row. */
  createAction?: string;
}

export interface PageAction {
  label: Label;
  icon?: LucideIcon;
  run: () => unknown;
  /** Whether `?action=` may run it. Only for an action that merely opens something. */
  linkable?: boolean;
  visible?: () => boolean;
}

/** Everything the shell knows of a module page. */
export interface PageDeclaration {
  /** The page's address without its slashes, as `hr-payroll`. */
  module: string;
  /** The first visible one opens by default. */
  sections: Section[];
  actions?: Record<string, PageAction>;
  /** Opens a record named in the address: the key `invoice` serves `?invoice=<id>`. */
  recordOpeners?: Record<string, (id: string) => unknown>;
}
