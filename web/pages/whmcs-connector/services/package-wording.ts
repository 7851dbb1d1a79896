/*
 * Decides whether a quoted package change can be charged at once, and words the outcome after it
 * is submitted. The wording splits on the mode the server reports: an upgrade order that waits for
 * payment, or a move already made.
 */
import type { Id } from '#contract/hosting/billing.ts';
import type { PackageChange, PackageQuote } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

/**
 * Ids 12 and 15 give "#12, #15"; a missing or empty list gives an empty string, which callers test
 * as false.
 */
export const numbered = (ids: Id[] = []) => ids.map((id) => `#${id}`).join(', ');

/**
 * Each condition must hold, so a missing quote, a missing direction or an absent dueNow all give
 * false.
 */
export const isChargeable = ({ message, upgradeInProgress, direction, dueNow = 0 }: PackageQuote = {}) =>
  !message && !upgradeInProgress && direction === 'upgrade' && dueNow > 0;

/**
 * The pieces carry their own spaces and punctuation, hence the join without a separator. An amount
 * of 0 is still printed; only null or undefined is skipped.
 */
function describeUpgradeOrder(
  id: string,
  { invoiceId, amountDueNow, currentProductName: plan, staleUnpaidInvoiceIds }: PackageChange,
  currency?: string,
) {
  const stale = numbered(staleUnpaidInvoiceIds);
  return [
    lang(`Service #${id} upgrade raised`, `Oda ya kupandisha huduma #${id} imetolewa`),
    invoiceId ? lang(` — invoice #${invoiceId}`, ` — ankara #${invoiceId}`) : '',
    amountDueNow == null ? '' : ` ${lang('for', 'ya')} ${formatMoney(amountDueNow, currency)}`,
    lang(
      `. The service stays on ${plan || 'its current plan'} — same price, same package on the server — until that invoice is paid. WHMCS applies the change on payment.`,
      `. Huduma inabaki kwenye ${plan || 'kifurushi chake'} kwa bei ileile hadi ankara ilipwe. WHMCS itabadilisha baada ya malipo.`,
    ),
    stale &&
      lang(
        ` Note: invoice(s) ${stale} are also unpaid on this client.`,
        ` Ankara ${stale} za mteja huyu pia hazijalipwa.`,
      ),
  ].join('');
}

export function describePackageChange(id: string, change: PackageChange, currency?: string): string {
  if (change.mode === 'prorata_now') return describeUpgradeOrder(id, change, currency);
  const { newProductId, newRecurringAmount, effectiveFrom, priceWarning, moduleChanged, moduleMessage } = change;
  const stale = numbered(change.staleUnpaidInvoiceIds);
  const from = effectiveFrom ? ` ${lang('from', 'kuanzia')} ${formatCalendarDate(effectiveFrom)}` : '';
  // False and empty parts are filtered out before joining. A price warning takes the place of the
  // module message, which otherwise shows only when the module was not changed.
  const parts = [
    lang(`Service #${id} moved to product #${newProductId}`, `Huduma #${id} imehamia bidhaa #${newProductId}`),
    newRecurringAmount != null &&
      `${lang('renews at', 'itahuishwa kwa')} ${formatMoney(newRecurringAmount, currency)}${from}`,
    priceWarning || (!moduleChanged && moduleMessage && `${lang('module', 'moduli')}: ${moduleMessage}`),
    stale &&
      lang(`unpaid invoice(s) ${stale} were issued at the old price`, `ankara ${stale} zilitolewa kwa bei ya zamani`),
  ];
  return `${parts.filter(Boolean).join(' — ')}.`;
}
