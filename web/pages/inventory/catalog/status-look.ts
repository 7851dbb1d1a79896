/*
 * Turns a stock or expiry status into the label and tone of its badge. Each look is a function, so
 * lang runs when the badge is asked for and not once at load.
 */
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { StockStatus } from './stock-item.ts';

export type StatusFilter = StockStatus | 'Expiring Soon' | 'Expired';

const LOOKS: Record<StatusFilter, () => BadgeLook> = {
  'In Stock': () => ({ label: lang('In Stock', 'Ipo'), tone: 'success' }),
  'Low Stock': () => ({ label: lang('Low Stock', 'Imepungua'), tone: 'warning' }),
  'Out of Stock': () => ({ label: lang('Out of Stock', 'Imeisha'), tone: 'danger' }),
  Service: () => ({ label: lang('Service', 'Huduma'), tone: 'info' }),
  'Expiring Soon': () => ({ label: lang('Expiring Soon', 'Muda Unakaribia Kuisha'), tone: 'warning' }),
  Expired: () => ({ label: lang('Expired', 'Muda Umepita'), tone: 'danger' }),
};

/**
 * LOOKS must have an entry for each status or it won't compile, but a status left out of this
 * array goes unnoticed.
 */
export const STATUS_FILTERS: StatusFilter[] = [
  'In Stock',
  'Low Stock',
  'Out of Stock',
  'Service',
  'Expiring Soon',
  'Expired',
];

export function statusLook(status: StatusFilter): BadgeLook {
  return LOOKS[status]();
}
