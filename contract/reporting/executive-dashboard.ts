export interface DayFigures {
  date: string;
  revenue: number;
  /** Money paid out. */
  expense: number;
  /** At the day's end: cash, stock and fixed assets, less supplier debt and loans. */
  netWorth: number;
}

export interface MonthFigures {
  /** As 2026-03. */
  month: string;
  revenue: number;
  /** The cost of sales included. */
  expenses: number;
  /** At the month's end. */
  cash: number;
  assets: number;
}

export interface CategoryFigures {
  name: string;
  revenue: number;
  sharePct: number;
  /** Null without a figure for the year before. */
  yoyChange: number | null;
}

export interface CustomerFigures {
  name: string;
  revenue: number;
  invoiceCount: number;
  paymentRate: number;
}

/** The income statement's lines, which the server names in English, with their Swahili. */
export const INCOME_LINES = {
  Revenue: 'Mapato',
  'Cost of Sales': 'Gharama za Mauzo',
  'Gross Profit': 'Faida Ghafi',
  'Operating Expenses': 'Gharama za Uendeshaji',
  'Net Profit': 'Faida Halisi',
};

export interface IncomeRow {
  label: string;
  /** One for each quarter; costs are negative. */
  columns: number[];
  total?: number;
  yoyChange: number | null;
  isTotal: boolean;
}

/** Null where a figure has no meaning, as a ratio to nothing. */
export type KeyMetrics = Record<
  | 'netMarginPercent'
  | 'daysSalesOutstanding'
  | 'payableDays'
  | 'currentRatio'
  | 'debtToEquity'
  | 'inventoryTurnover'
  | 'collectionRatePercent',
  number | null
>;

/** All amounts are in shillings. */
export interface ExecutiveDashboard {
  /** Up to twelve months that end with the period, oldest first; none before the books begin. */
  days: DayFigures[];
  /** The twelve months that end with the period. */
  months: MonthFigures[];
  /** Absent when the server names none: the books then tell. */
  categories: CategoryFigures[] | undefined;
  customers: CustomerFigures[];
  /** The quarters of the period that have begun. */
  incomeStatement: IncomeRow[];
  metrics: Partial<KeyMetrics>;
}
