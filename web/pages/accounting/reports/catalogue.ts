/*
 * Holds the report catalogue by category, in two languages, and turns it into the lists that pages
 * can show. The keys written in `CATALOGUE` also make the types `CategoryKey` and `ReportKey`, so
 * a report added there is at once typed and listed. Categories and reports keep the order in which
 * they are written.
 */
import {
  ArrowDownToLine,
  ArrowUpFromLine,
  BookOpen,
  FileText,
  Landmark,
  Percent,
  Receipt,
  Scale,
  ShoppingCart,
  TrendingUp,
  type LucideIcon,
} from 'lucide-preact';
import { lang } from '#core/language.ts';

/**
 * The order matters, as the pair is spread into `lang` as its two arguments.
 */
export type Words = readonly [english: string, swahili: string];

interface Category {
  title: Words;
  icon: LucideIcon;
  reports: Record<string, Words>;
}

/**
 * `as const` keeps the exact keys for the types below, while `satisfies` checks the shape without
 * widening them.
 */
const CATALOGUE = {
  business: {
    title: ['Business Overview', 'Muhtasari wa Biashara'],
    icon: TrendingUp,
    reports: {
      pnl: ['Profit and Loss', 'Faida na Hasara'],
      'pnl-detail': ['Profit and Loss Detail', 'Faida na Hasara kwa Kina'],
      'daily-pnl': ['Daily Profit or Loss', 'Faida au Hasara ya Kila Siku'],
      bs: ['Balance Sheet', 'Mizania'],
      cf: ['Cash Flow', 'Mtiririko wa Fedha'],
      bpr: ['Performance Ratios', 'Uwiano wa Utendaji'],
      moe: ['Movement of Equity', 'Mabadiliko ya Mtaji'],
    },
  },
  sales: {
    title: ['Sales', 'Mauzo'],
    icon: ShoppingCart,
    reports: {
      'sales-by-customer': ['Sales by Customer', 'Mauzo kwa Mteja'],
      'sales-by-item': ['Sales by Item', 'Mauzo kwa Bidhaa'],
      'sales-by-person': ['Sales by Salesperson', 'Mauzo kwa Muuzaji'],
      'profit-by-item': ['Profit by Item', 'Faida kwa Bidhaa'],
    },
  },
  receivables: {
    title: ['Receivables', 'Madeni ya Wateja'],
    icon: ArrowDownToLine,
    reports: {
      'ar-aging': ['Receivables Aging', 'Umri wa Madeni ya Wateja'],
      'cust-balances': ['Customer Balances', 'Salio la Wateja'],
      'invoice-details': ['Invoice Details', 'Orodha ya Ankara'],
      'recv-payments': ['Payments Received', 'Malipo Yaliyopokelewa'],
    },
  },
  payables: {
    title: ['Payables', 'Madeni ya Wasambazaji'],
    icon: ArrowUpFromLine,
    reports: {
      'ap-aging': ['Payables Aging', 'Umri wa Madeni ya Wasambazaji'],
      'vendor-balances': ['Supplier Balances', 'Salio la Wasambazaji'],
      'bill-details': ['Bill Details', 'Orodha ya Bili'],
      'payable-payments': ['Payments Made', 'Malipo Yaliyofanywa'],
      expenses: ['Expenses', 'Matumizi'],
    },
  },
  taxes: {
    title: ['Taxes', 'Kodi'],
    icon: Percent,
    reports: {
      'vat-summary': ['VAT Summary', 'Muhtasari wa VAT'],
      'tax-withheld': ['Withholding Tax', 'Kodi ya Zuio'],
    },
  },
  accountant: {
    title: ['Accountant', 'Mhasibu'],
    icon: BookOpen,
    reports: {
      tb: ['Trial Balance', 'Urari'],
      'general-ledger': ['General Ledger', 'Leja Kuu'],
      journal: ['Journal Report', 'Ripoti ya Jarida'],
      'bank-book': ['Cash and Bank Book', 'Kitabu cha Fedha na Benki'],
    },
  },
} as const satisfies Record<string, Category>;

export type CategoryKey = keyof typeof CATALOGUE;
/**
 * Takes the keys category by category and then joins them. `keyof` on the union of all `reports`
 * would give just the keys they share, which is none.
 */
export type ReportKey = { [Key in CategoryKey]: keyof (typeof CATALOGUE)[Key]['reports'] }[CategoryKey];

/** A report's icon goes by the beginning of its key. */
const ICON_FAMILIES: [RegExp, LucideIcon][] = [
  [/^(?:sales|profit-by-item)/, ShoppingCart],
  [/^(?:ar|recv|cust|invoice)/, ArrowDownToLine],
  [/^(?:ap|bill|vendor|payable)/, ArrowUpFromLine],
  [/^bank/, Landmark],
  [/^(?:vat|tax)/, Percent],
  [/^(?:tb|general-ledger|journal)/, BookOpen],
  [/^expenses/, Receipt],
  [/^(?:pnl|daily-pnl|bpr|moe)/, TrendingUp],
  [/^(?:bs|cf)/, Scale],
];

/**
 * `Object.entries` gives keys as plain strings, and these two guards bring them back to the exact
 * types.
 */
const isCategoryKey = (key: string): key is CategoryKey => key in CATALOGUE;
/**
 * Looks through all categories, so it tells that a report exists and not where it belongs.
 */
const isReportKey = (key: string): key is ReportKey => Object.values(CATALOGUE).some(({ reports }) => key in reports);

export const reportCategories = Object.entries<Category>(CATALOGUE).flatMap(
  ([categoryKey, { title, icon, reports }]) => {
    // Here for the type: the keys come from `CATALOGUE` itself, so nothing is dropped.
    if (!isCategoryKey(categoryKey)) return [];
    const listed = Object.entries(reports).flatMap(([key, name]) => {
      if (!isReportKey(key)) return [];
      // The first family that fits wins, so their order counts where beginnings overlap.
      // `bank-book` gets `Landmark`, though its category shows `BookOpen`. A key that fits no
      // family gets `FileText`.
      const ownIcon = ICON_FAMILIES.find(([family]) => family.test(key))?.[1] ?? FileText;
      // The name is a function, so the language is looked up when it is shown and not when the
      // module loads.
      return { key, categoryKey, icon: ownIcon, name: () => lang(...name) };
    });
    return { key: categoryKey, icon, title: () => lang(...title), reports: listed };
  },
);

/**
 * One flat list, in category order. A key put in two categories would be in it twice.
 */
export const listedReports = reportCategories.flatMap((category) => category.reports);

/**
 * Taken from the built lists, so a field added to them above is in these types as well.
 */
export type ReportCategory = (typeof reportCategories)[number];
export type ListedReport = (typeof listedReports)[number];
