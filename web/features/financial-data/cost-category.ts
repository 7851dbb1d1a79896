import type { Account } from '#contract/ledger/account.ts';
import { capitalise } from '#contract/wording.ts';
import { shownAccountName } from './account-name.ts';
import { costKindLabel, isCostKind } from './cost-kinds.ts';

type Coded = Partial<Record<'accountCode' | 'account_code', string>>;
type Cost = Coded & { lines?: readonly (Coded & { category?: string })[] };

/** Of a line or of a whole document. Older records spell the field differently. */
export function ownAccountCode(record: Coded | undefined): string {
  return record?.accountCode || record?.account_code || '';
}

/** As shown to the reader. Other modules name a category on their lines; without one it is the account's name. */
export function getDocumentPrimaryCategory(
  document: Cost,
  chart: readonly Pick<Account, 'accountCode' | 'name'>[],
): string {
  const line = document.lines?.[0];
  const code = ownAccountCode(line) || ownAccountCode(document);
  if (line?.category && isCostKind(line.category)) return costKindLabel(line.category);
  const category = capitalise(line?.category ?? '');
  return shownAccountName(category || (chart.find((account) => account.accountCode === code)?.name ?? ''));
}
