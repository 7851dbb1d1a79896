import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { isSentBefore, meanOneMore } from '#core/saves/save.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';

interface Receipt {
  reference?: string | undefined;
  amount: number;
  day: string;
}

const plain = ({ reference = '' }: Pick<Receipt, 'reference'>) => reference.trim().toLowerCase();

/**
 * Two people often enter the same transfer. The transaction's number gives it away: with the same sum on the same
 * document, loan or account it is asked about, and another part payment is not.
 */
export async function mayRecordAgain(
  holder: string,
  payment: Omit<Receipt, 'day'>,
  earlier: readonly Receipt[],
  currencyCode: string = BASE_CURRENCY,
): Promise<boolean> {
  if (isSentBefore()) return true;
  const same = plain(payment) && earlier.find((one) => plain(one) === plain(payment) && one.amount === payment.amount);
  if (!same) return true;

  const [day, sum] = [formatCalendarDate(same.day), formatMoney(same.amount, currencyCode)];
  const isMeant = await vxConfirm(
    lang(
      `${holder} already has a payment ${same.reference}, of ${day} for ${sum}. Record this one as well?`,
      `${holder} tayari ina malipo ${same.reference}, ya ${day} yenye ${sum}. Rekodi na haya pia?`,
    ),
    { okText: lang('Record it as well', 'Rekodi na haya') },
  );
  if (isMeant) meanOneMore();
  return isMeant;
}
