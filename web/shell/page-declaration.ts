import type { LucideIcon } from 'lucide-preact';
import type { ComponentType } from 'preact';
import type { Resource } from '#core/requests/resource.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';

/** Called while drawing, so that it follows the language. */
export type Label = () => string;

export interface ViewCode {
  View: ComponentType;
  /** Begins the first reads of a main list. Where their replies are here before its code, it is drawn once, with its rows. */
  load?: () => Promise<unknown>;
}

export type ViewLoader = () => Promise<ViewCode>;

export interface Section {
  /** What `?tab=` names. */
  id: string;
  label: Label;
  /** A shorter name for its tile on the phone home. */
  tileLabel?: Label;
  /** An icon, or an emoji. */
  icon?: LucideIcon | string;
  /** The colour of the icon's tile, as `#0f766e`. By default one is chosen by the id. */
  accent?: string;
  /** The sidebar heading above this section. The sections after it stay under it until the next heading. */
  group?: Label;
  /**
   * Absent on a parent that only opens its children. A child without one is drawn by the nearest parent's view,
   * which tells its children apart by `activeSection`.
   */
  view?: ViewLoader;
  /** For a parent whose view is nothing but its children's: it opens the first of them. */
  opensFirst?: boolean;
  /** The section is a main list, which has tighter limits on its size and time than others. */
  isMainList?: true;
  /**
   * The reads that a main list opens with, as `/inventory/items?tenantId=:tenant`, or any section that opens with a
   * large reply or with many. When the address names the section they go out together with the session's check.
   * `:branch` is the active branch, whose parameter is left out where there is none, `:today`, `:weekAgo` and
   * `:monthAgo` are days, `:halfYearAgo` begins the last six months, and `:year` and `:lastYear` are calendar years.
   * The build reads `id`, `aliases`, `view`, the marks and these from the source, so write them out in place, or in a
   * constant of the same file.
   */
  firstReads?: string[];
  /** The section does without the `data-first-reads` of its page, which then leave the connections to its own. */
  readsAlone?: true;
  /** For a row that does something other than show a view, such as changing the page's mode. */
  onSelect?: () => unknown;
  children?: Section[];
  badge?: () => string | number | undefined;
  /** Hides the section from a member or a company that has no use for it. It may read signals. */
  visible?: () => boolean;
  /** Reached by links and `showSection`, but given no row of its own. */
  unlisted?: boolean;
  /** Other names that `?tab=` accepts. */
  aliases?: string[];
  /** More words that find it in the search, in lower case. */
  keywords?: string[];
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
  /** More words that find it in the search, in lower case. */
  keywords?: string[];
}

export interface SearchRecord {
  title: string;
  sub?: string;
  /** The kind of record, as "Customer". */
  badge: string;
  open: () => unknown;
}

/** One figure of the phone home, already formatted: "TSh 1,210,000", "340 L", "12". Empty while unknown. */
export interface HomeFigure {
  label: string;
  value: string | undefined;
  /** A margin or a change beside it, which stays when the amounts are hidden. */
  note?: string | undefined;
  /** Shows what the figure is made of. Only for one of the `ticker`. */
  open?: (() => unknown) | undefined;
}

export interface HomePill extends HomeFigure {
  icon?: LucideIcon;
  /** By default red when the value is negative, else green. */
  tone?: 'pos' | 'neg' | 'warn' | 'info';
}

export interface HomeFigures {
  headline: HomeFigure;
  /** While it is unknown it has no value, yet is there, as the ticker is: their room is kept, so that nothing moves. */
  pill?: HomePill;
  ticker?: HomeFigure[];
  /**
   * What has to be set up first, in place of the pill and the ticker. The screen underneath shows it with
   * `ScreenNextStep`.
   */
  nextStep?: NextStep | undefined;
  /** In place of the usual words. */
  words?: Partial<Record<'name' | 'greeting' | 'hide' | 'ticker', string>>;
  /** The page's own period selector, shown beside the greeting. */
  period?: { value: string; options: { value: string; label: string }[]; onChange: (value: string) => void };
}

/** What a phone shows at the top of the page's landing section. Mark what it repeats with the class `vxmh-repeat`. */
export interface PhoneHome {
  /** The section it fronts; the page's first by default. */
  section?: string;
  /** Whether it gives way, as to the hits of a search under it. It may read signals. */
  givesWay?: () => boolean;
  /** `figures` is called while drawing, so it may read resources and signals. */
  load: () => Promise<{ figures: () => HomeFigures }>;
  /** The round buttons, by action name. `noPlus` is for one that creates nothing. Every action by default. */
  rail?: (string | { action: string; label?: Label; noPlus?: boolean })[];
  /** The tiles, by section id, or the member's apps. Every other top-level section by default. */
  tiles?: string[] | 'apps';
  /** Further sections, behind "View all". */
  moreTiles?: string[];
}

/** One side of a page that does several jobs. Its views load on first use, and are fetched ahead only while it is on. */
export interface PageMode extends Pick<PageDeclaration, 'sections' | 'defaultSection' | 'actions' | 'phoneHome'> {
  /** What `?mode=` names, and what is remembered. */
  id: string;
  label: Label;
  icon?: LucideIcon;
  /** Hides the mode from a member or a company that has no use for it. It may read signals. */
  visible?: () => boolean;
}

export interface PageModes {
  /** Names the switch. */
  label: Label;
  /** Where the last mode is remembered. It includes the tenant's id. */
  storageKey: () => string;
  /** The mode to start in, when that need not be the remembered one. A link still goes before it. */
  startIn?: (remembered: string | null) => string | null | undefined;
  /** The page draws its own switch, from `activeMode` and `chooseMode`. */
  ownSwitch?: boolean;
  /** The first is the default. Two modes may use one section id. */
  list: PageMode[];
}

/** The detail of `vexla:data-changed` after a switch; an empty id means all. */
export type ScopeChange = { branchId: string } | { warehouseId: string };

/** Everything the shell knows of a module page. */
export interface PageDeclaration {
  /** The page's address without its slashes, as `hr-payroll`. */
  module: string;
  /** The name above the sections; the app's name by default. */
  title?: Label;
  /**
   * The first visible one opens by default. A function may read signals. With `modes`, these follow each mode's own.
   * A page with a single section shows the app list in place of a section rail.
   */
  sections?: Section[] | (() => Section[]);
  modes?: PageModes;
  /** The section that opens by default, when that is not the first. */
  defaultSection?: string;
  actions?: Record<string, PageAction>;
  /** Opens a record named in the address: the key `invoice` serves `?invoice=<id>`. */
  recordOpeners?: Record<string, (id: string) => unknown>;
  /** The page's own records for the global search. The query is in lower case. */
  searchRecords?: (query: string) => SearchRecord[] | Promise<SearchRecord[]>;
  /** Keeps the search to this page's sections, actions and records. */
  searchScope?: 'module';
  phoneHome?: PhoneHome;
  /** Section icons without their coloured tiles. */
  plainIcons?: boolean;
  /** A product of its own: no launcher and no other apps. */
  solo?: () => boolean;
  /** Where the logo of a `solo` page leads, if not to the first page of its module. */
  soloHome?: () => string;
  /** The sections in the phone's bottom bar of a `solo` page, which otherwise has none. "More" opens the rest. */
  soloTabs?: string[];
  /** Drawn above every section: a fiscal year, the choice of a client. */
  Banner?: ComponentType;
  /** What tells whether the banner shows. A phone's home waits for it, or the banner would push it down. */
  bannerData?: Pick<Resource<unknown>, 'load'>[];
  /** Warnings that come late, above every section but under a phone's home, which they would push down. */
  Notices?: ComponentType;
  /** Drawn at the start of the top bar. */
  TopBarControl?: ComponentType;
  /** Loads a `published.ts`, whose exports are put on `window` once the page has settled. */
  published?: () => Promise<object>;
  /** Runs once, when the session is confirmed and the member may use the page. */
  onReady?: () => unknown;
  /** Set by a page that follows a switch of branch or shop in place. Without it a switch reloads the page. */
  reloadData?: (change: ScopeChange) => void;
}
