/*
 * Turns the position of an agreement, as pos works it out, into labelled figures ready for
 * display.
 */
import type { SalesAgreement } from '#contract/fleet/sales/sales-records.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fact } from '#ui/display/facts.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { nextDueText } from '../sales-words.ts';

/**
 * The late amount turns red only when it is not zero. drawers.tsx recognises the next-due entry by
 * its label, so that entry must keep TRADE.nextDue() for the drawer to be able to leave it out.
 */
export function positionFacts(agreement: SalesAgreement): Fact[] {
  const { arrearsAmount, penaltyOutstanding, balance, settlementAmount } = pos(agreement);
  return [
    {
      label: lang('Late now', 'Kilichochelewa'),
      value: formatMoney(arrearsAmount),
      tone: arrearsAmount ? 'danger' : undefined,
    },
    { label: TRADE.lateFees(), value: formatMoney(penaltyOutstanding) },
    { label: TRADE.nextDue(), value: nextDueText(agreement) },
    { label: WORDS.balance(), value: formatMoney(balance), strong: true },
    { label: lang('Pay-off today', 'Kumaliza leo'), value: formatMoney(settlementAmount) },
  ];
}
