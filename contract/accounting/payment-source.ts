import { MONEY_ACCOUNT } from '#contract/ledger/money-accounts.ts';
import { isValidTzPhone } from '../phone-number.ts';

const LEDGER_PREFIX = 'account:';

const METHOD_ALIASES = new Map(
  Object.entries({
    cash_on_hand: 'cash',
    cashonhand: 'cash',
    mpesa: 'mobile_money',
    m_pesa: 'mobile_money',
    mobilemoney: 'mobile_money',
    momo: 'mobile_money',
    bank: 'bank_transfer',
    banktransfer: 'bank_transfer',
    credit_card: 'card',
    debit_card: 'card',
  }),
);

const METHOD_ACCOUNTS = new Map<string, string>(
  Object.entries({
    cash: MONEY_ACCOUNT.cash,
    bank_transfer: MONEY_ACCOUNT.bank,
    mobile_money: MONEY_ACCOUNT.mobileMoney,
  }),
);

/** A payment source is a method, such as `cash`, or this form of a ledger account. */
export function ledgerSource(accountCode: string): string {
  return LEDGER_PREFIX + accountCode;
}

export function isLedgerSource(source: string): boolean {
  return source.toLowerCase().startsWith(LEDGER_PREFIX);
}

/** Stored sources come in many spellings: M-Pesa, Cash on hand, Debit Card. */
export function normalisePaymentSource(stored: string): string {
  const trimmed = stored.trim();
  if (isLedgerSource(trimmed)) return ledgerSource(trimmed.slice(LEDGER_PREFIX.length));
  const word = trimmed.toLowerCase().replaceAll(/[\s-]+/gu, '_');
  return METHOD_ALIASES.get(word) ?? word;
}

const CASH = /taslimu|mkononi|\bcash\b/iu;
const MOBILE_MONEY = /pesa|money|momo|simu|lipa namba|\b(?:phone|airtel|mixx|yas|tigo|vodacom|halotel)\b/iu;
const BANK =
  /bank|benki|cheque|hundi|\b(?:crdb|nmb|nbc|tcb|pbz|dtb|kcb|absa|exim|stanbic|equity|azania|akiba|boa|i&m|uba|dcb)\b/iu;

/** The method that a free text names, in either language: "Tigo Pesa" is mobile money. Anything unknown is cash. */
export function methodNamed(text = ''): 'bank_transfer' | 'cash' | 'mobile_money' {
  if (CASH.test(text)) return 'cash';
  if (MOBILE_MONEY.test(text)) return 'mobile_money';
  if (BANK.test(text)) return 'bank_transfer';
  return isValidTzPhone(text) ? 'mobile_money' : 'cash';
}

/** The ledger account that a source stands for; a card has none of its own. */
export function sourceAccountCode(source: string): string | undefined {
  const normal = normalisePaymentSource(source);
  return isLedgerSource(normal) ? normal.slice(LEDGER_PREFIX.length) : METHOD_ACCOUNTS.get(normal);
}

/** The method that a source amounts to, for a reader who does not know the company's own accounts. */
export function sourceMethod(source: string): string {
  const normal = normalisePaymentSource(source);
  if (!isLedgerSource(normal)) return normal;
  const code = normal.slice(LEDGER_PREFIX.length);
  const [known] = [...METHOD_ACCOUNTS].find(([, account]) => account === code) ?? [];
  return known ?? (code < '1100' ? 'cash' : 'bank_transfer');
}
