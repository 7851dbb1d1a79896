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

type Words = readonly [english: string, swahili: string];

interface Category {
  title: Words;
  icon: LucideIcon;
  reports: Record<string, readonly [name: Words, description: Words]>;
}

const CATALOGUE = {
  business: {
    title: ['Business Overview', 'Muhtasari wa Biashara'],
    icon: TrendingUp,
    reports: {
      pnl: [
        ['Profit and Loss', 'Faida na Hasara'],
        ['What was earned and spent', 'Kilichopatikana na kutumika'],
      ],
      'pnl-detail': [
        ['Profit and Loss Detail', 'Faida na Hasara kwa Kina'],
        ['The documents behind each figure', 'Hati za kila takwimu'],
      ],
      'daily-pnl': [
        ['Daily Profit or Loss', 'Faida au Hasara ya Kila Siku'],
        ['Sales against expenses, day by day', 'Mauzo dhidi ya matumizi, kila siku'],
      ],
      bs: [
        ['Balance Sheet', 'Mizania'],
        ['What is owned and owed', 'Mali na madeni'],
      ],
      cf: [
        ['Cash Flow', 'Mtiririko wa Fedha'],
        ['Where the money came from and went', 'Fedha zilikotoka na kwenda'],
      ],
      bpr: [
        ['Performance Ratios', 'Uwiano wa Utendaji'],
        ['Margins, liquidity and debt', 'Faida, ukwasi na deni'],
      ],
      moe: [
        ['Movement of Equity', 'Mabadiliko ya Mtaji'],
        ["How the owners' share changed", 'Mtaji wa wamiliki ulivyobadilika'],
      ],
    },
  },
  sales: {
    title: ['Sales', 'Mauzo'],
    icon: ShoppingCart,
    reports: {
      'sales-by-customer': [
        ['Sales by Customer', 'Mauzo kwa Mteja'],
        ['Who buys the most', 'Nani hununua zaidi'],
      ],
      'sales-by-item': [
        ['Sales by Item', 'Mauzo kwa Bidhaa'],
        ['What sells the most', 'Nini huuzwa zaidi'],
      ],
      'sales-by-person': [
        ['Sales by Salesperson', 'Mauzo kwa Muuzaji'],
        ['Who sells the most', 'Nani huuza zaidi'],
      ],
      'profit-by-item': [
        ['Profit by Item', 'Faida kwa Bidhaa'],
        ['What each item earns over its cost', 'Faida ya kila bidhaa juu ya gharama'],
      ],
    },
  },
  receivables: {
    title: ['Receivables', 'Madeni ya Wateja'],
    icon: ArrowDownToLine,
    reports: {
      'ar-aging': [
        ['Receivables Aging', 'Umri wa Madeni ya Wateja'],
        ['Unpaid invoices by how late they are', 'Ankara zisizolipwa kwa uchelewaji'],
      ],
      'cust-balances': [
        ['Customer Balances', 'Salio la Wateja'],
        ['Invoiced, paid and still owed', 'Kilichodaiwa, kulipwa na kubaki'],
      ],
      'invoice-details': [
        ['Invoice Details', 'Orodha ya Ankara'],
        ['Every invoice of the period', 'Kila ankara ya kipindi'],
      ],
      'recv-payments': [
        ['Payments Received', 'Malipo Yaliyopokelewa'],
        ['Money in from customers', 'Fedha kutoka kwa wateja'],
      ],
    },
  },
  payables: {
    title: ['Payables', 'Madeni ya Wasambazaji'],
    icon: ArrowUpFromLine,
    reports: {
      'ap-aging': [
        ['Payables Aging', 'Umri wa Madeni ya Wasambazaji'],
        ['Unpaid bills by how late they are', 'Bili zisizolipwa kwa uchelewaji'],
      ],
      'vendor-balances': [
        ['Supplier Balances', 'Salio la Wasambazaji'],
        ['Billed, paid and still owed', 'Kilichodaiwa, kulipwa na kubaki'],
      ],
      'bill-details': [
        ['Bill Details', 'Orodha ya Bili'],
        ['Every bill of the period', 'Kila bili ya kipindi'],
      ],
      'payable-payments': [
        ['Payments Made', 'Malipo Yaliyofanywa'],
        ['Money out to suppliers', 'Fedha kwa wasambazaji'],
      ],
      expenses: [
        ['Expenses', 'Matumizi'],
        ['Spending by category', 'Matumizi kwa aina'],
      ],
    },
  },
  taxes: {
    title: ['Taxes', 'Kodi'],
    icon: Percent,
    reports: {
      'vat-summary': [
        ['VAT Summary', 'Muhtasari wa VAT'],
        ['Charged less claimed, by month', 'Iliyotozwa na kudaiwa, kwa mwezi'],
      ],
      'tax-withheld': [
        ['Withholding Tax', 'Kodi ya Zuio'],
        ['Held back from payments', 'Iliyozuiwa kwenye malipo'],
      ],
    },
  },
  accountant: {
    title: ['Accountant', 'Mhasibu'],
    icon: BookOpen,
    reports: {
      tb: [
        ['Trial Balance', 'Urari'],
        ['Debits and credits of each account', 'Debiti na krediti za kila akaunti'],
      ],
      'general-ledger': [
        ['General Ledger', 'Leja Kuu'],
        ['Every posting, account by account', 'Kila ingizo, kwa akaunti'],
      ],
      journal: [
        ['Journal Report', 'Ripoti ya Jarida'],
        ['Every entry with its lines', 'Kila ingizo na mistari yake'],
      ],
      'bank-book': [
        ['Cash and Bank Book', 'Kitabu cha Fedha na Benki'],
        ['Money in and out of each account', 'Fedha zilizoingia na kutoka'],
      ],
    },
  },
} as const satisfies Record<string, Category>;

export type CategoryKey = keyof typeof CATALOGUE;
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

const isCategoryKey = (key: string): key is CategoryKey => key in CATALOGUE;
const isReportKey = (key: string): key is ReportKey => Object.values(CATALOGUE).some(({ reports }) => key in reports);

export const reportCategories = Object.entries<Category>(CATALOGUE).flatMap(
  ([categoryKey, { title, icon, reports }]) => {
    if (!isCategoryKey(categoryKey)) return [];
    const listed = Object.entries(reports).flatMap(([key, [name, description]]) => {
      if (!isReportKey(key)) return [];
      const ownIcon = ICON_FAMILIES.find(([family]) => family.test(key))?.[1] ?? FileText;
      return { key, categoryKey, icon: ownIcon, name: () => lang(...name), description: () => lang(...description) };
    });
    return { key: categoryKey, icon, title: () => lang(...title), reports: listed };
  },
);

export const listedReports = reportCategories.flatMap((category) => category.reports);

export type ReportCategory = (typeof reportCategories)[number];
export type ListedReport = (typeof listedReports)[number];
