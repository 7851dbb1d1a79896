import type { ModuleKey } from '#contract/company/module-keys.ts';
import { isCashierOf } from '#server/platform/company/rights.ts';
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
