/*
 * Checks which modules `accessWithRole` gives a member who takes on a further role, perhaps within
 * one app. The rows cover what a role opens, what must stay closed, and when no list is expected.
 */
import { expect, test } from 'vitest';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { accessWithRole } from './app-access.ts';

/**
 * What a cashier is left with after gaining another role in microfinance. Accounting is not among
 * them; the `tarvolt360` row, where the new role is again cashier, adds it by name.
 */
const CASHIER = ['inventory', 'microfinance', 'payments', 'pos'];

// A row without `sent` expects `moduleAccess` to be undefined. That is not the same as `[]`: a
// cashier with only accounting ticked who becomes `marketing` is expected to get an empty list.
test.each<[roles: string[], ticks: string[] | undefined, role: string, app: ModuleKey | undefined, sent?: string[]]>([
  // A role of an app's own opens that app, and takes no other away.
  [['employee'], undefined, 'accountant', 'microfinance', ['microfinance', 'teamwork']],
  [['employee'], undefined, 'employee', 'tarvolt360', ['tarvolt360', 'teamwork']],
  [['employee'], ['pos'], 'loan_officer', 'microfinance', ['microfinance', 'pos']],
  [['employee'], undefined, 'marketing', undefined, ['teamwork']],
  [['employee'], undefined, 'cashier', 'microfinance', ['microfinance', 'teamwork']],
  // Nobody comes into the books by way of another app.
  [['cashier'], undefined, 'accountant', 'microfinance', CASHIER],
  [['cashier'], undefined, 'loan_officer', 'microfinance', CASHIER],
  [['cashier', 'factory_counter_clerk'], undefined, 'loan_officer', 'microfinance', CASHIER],
  [['cashier'], undefined, 'cashier', 'tarvolt360', ['accounting', ...CASHIER, 'tarvolt360']],
  [['cashier'], ['accounting', 'microfinance', 'pos'], 'loan_officer', 'microfinance', ['microfinance', 'pos']],
  [['cashier'], ['accounting', 'pos'], 'marketing', undefined, ['pos']],
  [['cashier'], ['accounting'], 'marketing', undefined, []],
  [['cashier'], ['accounting', 'pos'], 'cpa', undefined],
  [['director'], undefined, 'accountant', 'microfinance', ['microfinance']],
  // What is open already stays as it is.
  [['employee'], ['microfinance'], 'accountant', 'microfinance'],
  [['loan_officer'], undefined, 'branch_manager', 'microfinance'],
  [['employee'], undefined, 'director', 'microfinance'],
  [['employee'], undefined, 'cpa', undefined],
])('%j with the ticks %j becomes %s in %s', (roles, moduleAccess, role, app, sent) => {
  // Without ticks the `moduleAccess` key is absent altogether, as spreading undefined adds
  // nothing.
  const member = {
    userId: 'asha',
    fullName: 'Asha',
    email: '',
    role: '',
    roles,
    ...(moduleAccess && { moduleAccess }),
  };
  // Both sides are sorted, so the order of modules does not matter, and `?.` lets an absent list
  // equal an absent `sent`.
  expect(accessWithRole(member satisfies TeamMember, role, app).moduleAccess?.toSorted()).toEqual(sent?.toSorted());
});
