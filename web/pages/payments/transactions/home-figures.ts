/*
 * Builds the payments figures for the home page from three shared resources. Each figure stays
 * undefined until its resource has data, so one slow answer doesn't hold back the others.
 */
import { Clock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { collectedDays, owedSums, paymentLinks } from '../payment-data.ts';
import { awaitedOnLinks, collectedThisMonth, collectedToday, owedOnInvoices } from './payment-figures.ts';

export function figures(): HomeFigures {
  const [rows, invoices] = [collectedDays.data, owedSums.data];
  // Undefined means not loaded and 0 means nothing is pending. The value below tests for
  // undefined, so a zero sum is still shown as money, while the tone warns just for a sum other
  // than zero.
  const awaited = paymentLinks.data && awaitedOnLinks(paymentLinks.data);
  return {
    headline: {
      label: lang('Collected this month', 'Makusanyo ya mwezi huu'),
      value: rows && formatMoney(collectedThisMonth(rows)),
    },
    pill: {
      label: lang('Pending on links', 'Yanayosubiri kwenye viungo'),
      value: awaited === undefined ? undefined : formatMoney(awaited),
      icon: Clock,
      tone: awaited ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Collected today', 'Makusanyo ya leo'), value: rows && formatMoney(collectedToday(rows)) },
      {
        label: lang('Unpaid invoices', 'Ankara zisizolipwa'),
        value: invoices && formatMoney(owedOnInvoices(invoices)),
      },
    ],
  };
}
