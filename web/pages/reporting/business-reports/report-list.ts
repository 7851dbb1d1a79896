/*
 * Lists the business reports in menu order, each with its key, icon and words. The sidebar and the
 * report hub both read this list, and the keys tie each entry to its builder. Labels and
 * descriptions are functions, so the language is looked up when they are shown and not once at
 * loading.
 */
import { ChartBar, Clock, Package, Receipt, ShoppingCart, Truck, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';

/** Names only: the sidebar lists them without loading their builders. */
export const REPORT_LIST = [
  {
    key: 'sales',
    icon: ShoppingCart,
    label: () => lang('Sales Report', 'Ripoti ya Mauzo'),
    desc: () => lang('Sales, tax and collections by status', 'Mauzo, kodi na makusanyo kwa hali'),
  },
  {
    key: 'items',
    icon: Package,
    label: () => lang('Item Profitability', 'Faida kwa Bidhaa'),
    desc: () => lang('What each item sold for and cost', 'Mauzo na gharama za kila bidhaa'),
  },
  {
    key: 'customers',
    icon: Users,
    label: () => lang('Sales by Customer', 'Mauzo kwa Mteja'),
    desc: () => lang('Who bought, and how much they paid', 'Nani alinunua, na amelipa kiasi gani'),
  },
  {
    key: 'receivables',
    icon: Clock,
    label: () => lang('Unpaid Invoices', 'Ankara Zisizolipwa'),
    desc: () => lang('What customers still owe', 'Wateja wanachodaiwa bado'),
  },
  {
    key: 'expenses',
    icon: Receipt,
    label: () => lang('Expenses Report', 'Ripoti ya Matumizi'),
    desc: () => lang('Spending by category', 'Matumizi kwa kundi'),
  },
  {
    key: 'purchases',
    icon: Truck,
    label: () => lang('Bills by Supplier', 'Bili kwa Msambazaji'),
    desc: () => lang('What was bought on credit, and from whom', 'Kilichonunuliwa kwa mkopo, na kwa nani'),
  },
  {
    key: 'charts',
    icon: ChartBar,
    label: () => lang('Charts Report', 'Ripoti ya Chati'),
    desc: () => lang('Best products and recent days', 'Bidhaa bora na siku za karibuni'),
  },
] as const;

/**
 * Drawn from the list through `as const`, so a new entry without a builder in `reportBuilders`
 * fails the type check.
 */
export type BusinessReportKey = (typeof REPORT_LIST)[number]['key'];

/**
 * Turns `sales` into `rep:sales`. The sidebar's ids and the hub's search for the open report must
 * both come from here, or an opened report would not be recognised.
 */
export const reportSection = (key: string) => `rep:${key}`;
