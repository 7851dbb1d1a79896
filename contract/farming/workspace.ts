/** Each primary view of the scheme's dashboard with its secondary views; it starts on the first. */
export const WORKSPACE_VIEWS = {
  overview: ['overview'],
  farmers: ['farmers-directory', 'farms-plots', 'contracts'],
  'field-work': ['input-distribution', 'visit-board', 'crop-stages', 'advisories', 'issues'],
  harvest: ['harvest-forecast', 'intake-grading'],
  settlements: ['pending-review', 'approved', 'paid', 'disputes'],
  trace: ['trace'],
} as const;

/**
 * Derived from the table, so a view added there is part of these types at once.
 */
export type PrimaryView = keyof typeof WORKSPACE_VIEWS;
/**
 * Joins the secondary views of all primary ones, so the type does not tell whether a view belongs
 * to the primary one beside it.
 */
export type SecondaryView = (typeof WORKSPACE_VIEWS)[PrimaryView][number];

/** The status of the settlements that a view lists. */
export const SETTLEMENT_VIEWS: Partial<Record<string, string>> = {
  'pending-review': 'pending_review',
  approved: 'approved',
  paid: 'paid',
  disputes: 'dispute',
};

export interface Kpi {
  label: string;
  value: string;
  sub?: string;
}

export interface Entry {
  title: string;
  text?: string;
}

export interface AttentionItem extends Entry {
  action: string;
  flow: string;
}

interface Lane {
  title: string;
  meta?: string;
  cards?: Entry[];
  actionLabel?: string;
  actionFlow?: string;
}

/**
 * `kind` tells which content a panel has. The content itself is optional in each kind that has
 * any, so a reader has to cope with a table without rows or a board without lanes.
 */
export type Panel = { title?: string; meta?: string } & (
  | { kind: 'quick_actions' }
  | { kind: 'trend'; text?: string }
  | { kind: 'detail'; rows?: Entry[] }
  | { kind: 'queue'; items?: (Entry & { badge?: string; badgeClass?: string })[] }
  | { kind: 'table'; table?: { headers?: string[]; rows?: (string | number | null)[][] } }
  | { kind: 'attention'; items?: AttentionItem[] }
  | { kind: 'board'; lanes?: Lane[] }
);

/**
 * Both view names are plain strings here, not checked against `WORKSPACE_VIEWS`. The request for
 * it replies with a `Partial`, so even `kpis` may be missing.
 */
export interface Workspace {
  primary: string;
  secondary: string;
  kpis: Kpi[];
  main?: Panel[];
  side?: Panel[];
}

export interface TraceResult {
  chain: { label?: string; value?: string }[];
  generatedAt?: string;
}
