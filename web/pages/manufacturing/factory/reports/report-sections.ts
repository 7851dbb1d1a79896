/*
 * Declares the menu of reports: their titles and the sections that lead to them. The keys of
 * `reportTitles` define `ReportKey`, so the sections here and the report definitions on the
 * reports screen are checked against one set of names.
 */
import {
  Boxes,
  CalendarDays,
  ChartBar,
  Coins,
  PackagePlus,
  ReceiptText,
  Scale,
  ShoppingCart,
  Wallet,
  Warehouse,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { modeWords } from '../mode-words.ts';

/**
 * The reports screen passes the same prefix on, so section ids and report keys stay matched.
 */
export const REPORT_PREFIX = 'report:';

export const reportTitles = (isFactory?: boolean) => ({
  sales: lang('Sales Summary', 'Muhtasari wa Mauzo'),
  receipts: modeWords(isFactory).receiptsReport,
  'daily-sales': lang('Daily Sales', 'Mauzo ya Kila Siku'),
  expenses: lang('Expenses', 'Matumizi'),
  'daily-pnl': lang('Daily Profit / Loss', 'Faida/Hasara kwa Siku'),
  'stock-status': lang('Stock Status', 'Hali ya Stoo'),
  'stock-purchases': lang('Stock Purchasing', 'Ununuzi wa Stoo'),
  'stock-capital': lang('Stock Capital', 'Mtaji wa Stoo'),
  charts: lang('Charts', 'Chati'),
});

export type ReportKey = keyof ReturnType<typeof reportTitles>;

export function reportSections(isFactory: boolean): Section[] {
  const entry = (key: ReportKey, icon: Section['icon']): Section => ({
    id: REPORT_PREFIX + key,
    icon,
    // Evaluated on each call, so the title isn't fixed when the sections are built.
    label: () => reportTitles(isFactory)[key],
  });
  // Daily sales is for factories only. 'stock-reports' has no prefix because it merely groups
  // three reports.
  return [
    entry('sales', ShoppingCart),
    entry('receipts', PackagePlus),
    ...(isFactory ? [entry('daily-sales', CalendarDays)] : []),
    entry('expenses', Wallet),
    entry('daily-pnl', Scale),
    {
      id: 'stock-reports',
      label: () => lang('Stock Reports', 'Ripoti za Stoki'),
      icon: Warehouse,
      children: [entry('stock-status', Boxes), entry('stock-purchases', ReceiptText), entry('stock-capital', Coins)],
    },
    entry('charts', ChartBar),
  ];
}
