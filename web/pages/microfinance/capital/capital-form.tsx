/*
 * Opens the form that records working capital put into the bank, mobile money and cash accounts.
 * The capital status passed in supplies each account's balance, the amount suggested for it and
 * the starting date. On submit, the accounts with an amount become the lines of a single request.
 */
import { today } from '#contract/calendar-day.ts';
import { CAPITAL_ACCOUNTS, type CapitalAccount, type CapitalStatus } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { lendingData, serverReason } from '../lending-data.ts';

/**
 * Typed by CapitalAccount, so a new account code needs a name here. The order of the form's fields
 * comes from CAPITAL_ACCOUNTS, not from this object, whose number-like keys JavaScript lists in
 * ascending order anyway.
 */
const accountNames = vocabulary<CapitalAccount>({
  1100: ['Into bank', 'Benki'],
  1120: ['Into mobile money', 'Pesa kwa simu'],
  1000: ['Cash on hand', 'Taslimu mkononi'],
});

/**
 * A balance of -200,000 with a shortfall of 200,000 gives the balance followed by the 200,000
 * needed to reach zero. With a shortfall of zero or less the balance stands alone.
 */
function balanceHint({ balance, shortfall }: { balance: number; shortfall: number }): string {
  const now = `${lang('Balance now', 'Salio sasa')}: ${formatMoney(balance)}`;
  if (shortfall <= 0) return now;
  const needed = formatMoney(shortfall);
  return (
    now + lang(` — at least ${needed} is needed to reach zero.`, ` — angalau ${needed} inahitajika kufikia sifuri.`)
  );
}

export function openWorkingCapitalForm({ accounts = [], suggestedDate }: CapitalStatus) {
  // An account the status does not mention counts as having balance 0 and shortfall 0, so its
  // field still appears, with an ordinary hint.
  const standing = (code: CapitalAccount) =>
    accounts.find(({ accountCode }) => accountCode === code) ?? { balance: 0, shortfall: 0 };
  // Turns a shortfall of 0 into null, which leaves the field empty instead of filled with a zero.
  const needed = (code: CapitalAccount) => standing(code).shortfall || null;

  // The date falls back to today when the suggested one is missing or an empty string. The amounts
  // start at the shortfall, the least that brings an account to zero, and can be changed.
  return openFormDialog({
    title: lang('Add working capital', 'Ongeza mtaji wa kufanyia kazi'),
    columns: 1,
    submitLabel: lang('Record capital', 'Rekodi mtaji'),
    initial: {
      '1100': needed('1100'),
      '1120': needed('1120'),
      '1000': needed('1000'),
      date: suggestedDate || today(),
      reference: '',
    },
    // Taking out date and reference leaves the amounts under their account codes. With 1100 at
    // 500,000, 1120 empty and 1000 at 0, the empty one becomes 0, both zeros are filtered out, and
    // one line for 1100 is sent.
    submit({ date, reference, ...amounts }) {
      const lines = CAPITAL_ACCOUNTS.map((accountCode) => ({ accountCode, amount: amounts[accountCode] ?? 0 })).filter(
        ({ amount }) => amount > 0,
      );
      // With no amount above zero the text is returned instead of a request, so nothing is sent.
      if (lines.length === 0) return lang('Enter the capital amount.', 'Weka kiasi cha mtaji.');
      return lendingData.call('POST /mf/accounting/working-capital', { body: { lines, date, reference } });
    },
    failure: serverReason(),
    success: ({ total }) => `${lang('Capital recorded', 'Mtaji umerekodiwa')}: ${formatMoney(total)}`,
    // The hints come from the status given at opening and do not move with the amounts being
    // typed.
    body: ({ fields }) => (
      <>
        {CAPITAL_ACCOUNTS.map((code) => (
          <MoneyField
            key={code}
            label={`${accountNames.label(code)} (TZS)`}
            hint={balanceHint(standing(code))}
            field={fields[code]}
            nullable
          />
        ))}
        <DateField
          label={lang('Date the capital came in', 'Tarehe mtaji ulipoingia')}
          hint={lang(
            'Use the day the money was put into the business (on or before the first loan).',
            'Tumia siku fedha ziliingizwa kwenye biashara (kabla au siku ya mkopo wa kwanza).',
          )}
          field={fields.date}
          required
        />
        <TextField
          label={lang('Reference / note', 'Kumbukumbu / maelezo')}
          placeholder={lang("e.g. Directors' capital", 'mf. Mtaji wa wakurugenzi')}
          field={fields.reference}
        />
      </>
    ),
  });
}
