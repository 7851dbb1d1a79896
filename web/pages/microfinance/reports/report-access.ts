import type { LendingPermission } from '#contract/microfinance/lending-roles.ts';
import { mfCan } from '../access.ts';

/** A category opens to whoever holds one of its rights, so that it follows the module's one table of roles. */
const CATEGORY_RIGHTS = {
  business: ['open:reports'],
  customers: ['open:clients'],
  loans: ['open:loans'],
  repayments: ['open:payments'],
  risk: ['open:arrears'],
  financial: ['open:bot-returns'],
  compliance: ['open:audit'],
  forms: ['open:clients'],
  custom: ['open:audit', 'open:bot-returns'],
  bot: ['open:bot-returns'],
  history: ['view_history'],
} satisfies Record<string, LendingPermission[]>;

export type Category = keyof typeof CATEGORY_RIGHTS;

export function mayOpenCategory(category: Category): boolean {
  const rights: LendingPermission[] = CATEGORY_RIGHTS[category];
  return rights.some(mfCan);
}
