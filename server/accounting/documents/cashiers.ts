import { holderOn } from '#contract/accounting/holding-accounts.ts';
import { isLedgerSource, sourceAccountCode } from '#contract/accounting/payment-source.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { isCashAccount } from '#contract/ledger/cash-account-rules.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { holdsModule, isCashierOf } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';

type Paper = { documentType?: string | undefined; status?: string | undefined };

export const isSale = ({ documentType = 'invoice' }: Paper) => documentType === 'invoice';

/** A cashier deals with invoices, which sales receipts are as well. `modules` are those that open the same to others. */
export function requireSale(context: MemberContext, paper: Paper, modules: readonly ModuleKey[] = ['accounting']) {
  if (isSale(paper) || !isCashierOf(context, modules)) return;
  refuse(403, 'permission_denied', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.']);
}

/** What has been issued stays as it is, whatever a cashier would change in it. */
export function requireUnissued(context: MemberContext, paper: Paper): void {
  requireSale(context, paper);
  if (paper.status === 'draft' || !isCashierOf(context, ['accounting'])) return;
  refuse(403, 'permission_denied', [
    'Your role lets you sell and take payments, but not change what has been issued.',
    'Jukumu lako linakuruhusu kuuza na kupokea malipo, lakini si kubadilisha hati zilizokwisha kutolewa.',
  ]);
}

/**
 * A cashier, or a member of Payments alone, takes a customer's money into a cash box, a bank or a wallet. On an account
 * such as wages an invoice would be settled without any. `mayBeHeld` also lets what the customer paid before pay it.
 */
export function requireMoney(
  context: MemberContext,
  paymentMethod = '',
  { mayBeHeld }: { mayBeHeld: boolean } = { mayBeHeld: false },
): void {
  const keepsBooks = holdsModule(context, ['accounting']) && !isCashierOf(context, ['accounting']);
  if (keepsBooks || !isLedgerSource(paymentMethod.trim())) return;
  const accountCode = sourceAccountCode(paymentMethod);
  if (mayBeHeld && holderOn(accountCode)) return;
  const account = accounts.findBy(context, { accountCode });
  if (account && isCashAccount(account)) return;
  refuse(403, 'permission_denied', [
    'Choose a cash, bank or mobile money account.',
    'Chagua akaunti ya fedha taslimu, benki au pesa kwa simu.',
  ]);
}

/** A cashier's invoice that is paid as it is saved. */
export function requirePaidInMoney(
  context: MemberContext,
  paper: Paper & { paymentMethod?: string | undefined },
): void {
  if (isSale(paper) && isCashierOf(context, ['accounting'])) requireMoney(context, paper.paymentMethod);
}
