import {
  ArrowLeftRight,
  CalendarCheck,
  CircleDollarSign,
  CreditCard,
  Layers,
  TriangleAlert,
  Truck,
} from 'lucide-preact';
import { lang } from '#core/language.ts';

export const INV_REPORTS = [
  {
    key: 'stock-status',
    isUndated: true,
    icon: Layers,
    name: () => lang('Stock Status Report', 'Ripoti ya Hali ya Stoki'),
    desc: () =>
      lang('On-hand, reorder levels and value per product', 'Idadi, kiwango cha kuagiza na thamani ya kila bidhaa'),
  },
  {
    key: 'daily-closing',
    isUndated: false,
    icon: CalendarCheck,
    name: () => lang('Daily Closing Stock Report', 'Ripoti ya Stoki ya Kufunga Siku'),
    desc: () => lang('Closing quantities and value at end of day', 'Idadi na thamani mwisho wa siku'),
  },
  {
    key: 'stock-purchases',
    isUndated: false,
    icon: Truck,
    name: () => lang('Stock Purchasing Report', 'Ripoti ya Manunuzi ya Stoki'),
    desc: () => lang('Goods received into stock for the period', 'Bidhaa zilizopokelewa katika kipindi'),
  },
  {
    key: 'supplier-credit',
    isUndated: true,
    icon: CreditCard,
    name: () => lang('Supplier Credit Report', 'Ripoti ya Madeni ya Wasambazaji'),
    desc: () => lang('Outstanding vendor bills per supplier', 'Bili ambazo hazijalipwa kwa kila msambazaji'),
  },
  {
    key: 'stock-capital',
    isUndated: true,
    icon: CircleDollarSign,
    name: () => lang('Stock Capital Report', 'Ripoti ya Mtaji wa Stoki'),
    desc: () =>
      lang('Capital tied up in stock and each product’s share', 'Mtaji uliopo kwenye stoki na sehemu ya kila bidhaa'),
  },
  {
    key: 'reorder',
    isUndated: true,
    icon: TriangleAlert,
    name: () => lang('Product Re-ordering Report', 'Ripoti ya Kuagiza Bidhaa'),
    desc: () =>
      lang(
        'Products at/below reorder level and restock cost',
        'Bidhaa zilizofikia kiwango cha kuagiza na gharama ya kujaza',
      ),
  },
  {
    key: 'transfers',
    isUndated: false,
    icon: ArrowLeftRight,
    name: () => lang('Stock Transfer Report', 'Ripoti ya Uhamisho wa Stoki'),
    desc: () => lang('Stock moved between warehouses/branches', 'Stoki iliyohamishwa kati ya maghala au matawi'),
  },
] as const;

export type ReportKey = (typeof INV_REPORTS)[number]['key'];

export const reportSectionId = (key: string) => `invrpt:${key}`;
