import { accountInput } from '#contract/ledger/ledger-input.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { accounts, addAccount, seedChart } from './accounts.ts';

/** Drafts and voided entries count too: they still name the account. */
function hasEntries({ db }: TenantContext, accountId: string): boolean {
  return db.first('SELECT 1 FROM journal_lines WHERE account_id = ? LIMIT 1', accountId) !== undefined;
}

export const accountsArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  onCompanyCreated: seedChart,
  routes: [
    // The chart holds no amounts, and every module that posts offers its accounts.
    serve('GET /accounting/accounts', { modules: 'any-member' }, (context) => ({
      accounts: accounts.list(context).toSorted((first, second) => first.accountCode.localeCompare(second.accountCode)),
    })),

    serve('POST /accounting/accounts', { body: accountInput }, (context) => {
      const account = addAccount(context, { ...context.body, description: context.body.description || undefined });
      recordAudit(context, {
        entityType: 'account',
        entityId: account.accountId,
        action: 'created',
        summary: account.name,
      });
      return reply(201, account);
    }),

    serve('DELETE /accounting/accounts/:accountId', (context) => {
      const { accountId, name, isSystem } = accounts.get(context, context.params.accountId);
      if (isSystem)
        refuse(409, 'system_account', [
          `${name} is a system account and cannot be deleted.`,
          `${name} ni akaunti ya mfumo na haiwezi kufutwa.`,
        ]);
      if (hasEntries(context, accountId))
        refuse(409, 'account_in_use', [
          `${name} has journal entries and cannot be deleted.`,
          `${name} ina maingizo ya jarida na haiwezi kufutwa.`,
        ]);
      accounts.remove(context, accountId);
      recordAudit(context, { entityType: 'account', entityId: accountId, action: 'deleted', summary: name });
      return { ok: true };
    }),
  ],
});
