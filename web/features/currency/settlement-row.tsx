/*
 * Renders one row for a currency settlement, in a warning tone for a cost and a success tone for
 * any other kind, with the amount beside the label, or nothing at all for null.
 */
import type { Settlement } from '#contract/currencies.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import './settlement-row.css';

/** What `fxSettlement` found, if anything. */
export function SettlementRow({ settlement }: { settlement: Settlement | null }) {
  if (!settlement) return null;
  const isCost = settlement.kind === 'cost';
  return (
    <div class="fx-settle-row" data-tone={isCost ? 'warning' : 'success'}>
      <span>{lang(settlement.label, isCost ? 'Gharama ya ubadilishaji fedha' : 'Akiba ya ubadilishaji fedha')}</span>
      <strong class="figure">{formatMoney(settlement.amountTzs)}</strong>
    </div>
  );
}
