import type {
  CategoryFigures,
  CustomerFigures,
  DayFigures,
  ExecutiveDashboard,
  IncomeRow,
  KeyMetrics,
  MonthFigures,
} from './executive-dashboard.ts';

// The overview as a server may give it. Any panel may be absent, and a row's fields go by several names.

interface ServedCategory extends Partial<CategoryFigures> {
  category?: string;
  label?: string;
  value?: number;
  share?: number;
}

interface ServedCustomer extends Partial<CustomerFigures> {
  customer?: string;
}

interface ServedIncomeRow extends Partial<IncomeRow> {
  lineItem?: string;
  isBold?: boolean;
}

/** Production: the names of the panels are our own. A server that has others shows no figures. */
export interface ServedDashboard {
  days?: DayFigures[];
  months?: MonthFigures[];
  categories?: ServedCategory[];
  customers?: ServedCustomer[];
  incomeStatement?: ServedIncomeRow[];
  metrics?: Partial<KeyMetrics>;
}

function categoryFrom(row: ServedCategory): CategoryFigures {
  return {
    name: row.name || row.category || row.label || '—',
    revenue: row.revenue ?? row.value ?? 0,
    sharePct: row.sharePct ?? row.share ?? 0,
    yoyChange: row.yoyChange ?? null,
  };
}

function customerFrom({ name, customer, ...row }: ServedCustomer): CustomerFigures {
  return { revenue: 0, invoiceCount: 0, paymentRate: 0, ...row, name: name || customer || '—' };
}

function incomeRowFrom({ label, lineItem, isBold = false, ...row }: ServedIncomeRow): IncomeRow {
  return { columns: [], yoyChange: null, isTotal: isBold, ...row, label: label || lineItem || '' };
}

export function dashboardFrom(served: ServedDashboard): ExecutiveDashboard {
  const { days = [], months = [], categories, customers = [], incomeStatement = [], metrics = {} } = served;
  return {
    days,
    months,
    categories: categories?.map(categoryFrom),
    customers: customers.map(customerFrom),
    incomeStatement: incomeStatement.map(incomeRowFrom),
    metrics,
  };
}
