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

export type Panel = { title?: string; meta?: string } & (
  | { kind: 'quick_actions' }
  | { kind: 'trend'; text?: string }
  | { kind: 'detail'; rows?: Entry[] }
  | { kind: 'queue'; items?: (Entry & { badge?: string; badgeClass?: string })[] }
  | { kind: 'table'; table?: { headers?: string[]; rows?: (string | number | null)[][] } }
  | { kind: 'attention'; items?: AttentionItem[] }
  | { kind: 'board'; lanes?: Lane[] }
);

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
