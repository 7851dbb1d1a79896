/*
 * Turns a receipt or task status into the label and tone of its badge; any status without a branch
 * of its own reads as Pending.
 */
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

export function receiptLook(status: string): BadgeLook {
  if (status === 'completed') return { label: lang('Filed', 'Imewasilishwa'), tone: 'success' };
  if (status === 'failed') return { label: lang('Failed', 'Imeshindwa'), tone: 'danger' };
  if (status === 'cancelled') return { label: lang('Cancelled', 'Imeghairiwa') };
  return { label: lang('Pending', 'Inasubiri'), tone: 'warning' };
}
