/*
 * Supplies the module's figures for the home page from whatever receipt data is already there,
 * without starting a load itself.
 */
import { RefreshCw } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { companyOverview, receiptOverview } from '../receipts/receipt-data.ts';
import { fmtTSh } from '../short-money.ts';
import { portalBalance, receiptFigures } from './receipt-figures.ts';

export function figures(): HomeFigures {
  // Stays empty until the receipt overview has data, and each value built from it then stays empty
  // too. Once loaded, `known` is an object, so a count of 0 is still formatted and shown. The pill
  // warns only for a pending count above zero.
  const known = receiptOverview.data && receiptFigures(receiptOverview.data.all);
  return {
    headline: { label: lang('VAT collected', 'VAT iliyokusanywa'), value: known && fmtTSh(known.vatThisMonth) },
    pill: {
      label: lang('pending sync', 'zinasubiri kutumwa'),
      value: known && formatNumber(known.pendingSync),
      icon: RefreshCw,
      tone: known?.pendingSync ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Receipts (MTD)', 'Risiti (mwezi huu)'), value: known && formatNumber(known.filedThisMonth) },
      {
        label: lang('TRA portal balance: all sales filed', 'Salio la TRA: mauzo yote yaliyowasilishwa'),
        value: companyOverview.data && fmtTSh(portalBalance(companyOverview.data.all)),
      },
    ],
  };
}
