import { veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { documents } from '../documents/document-store.ts';

/** For what would open the customer's portal, which shows documents that are closed to some members. */
export function requireWholeAccount(context: MemberContext, customerId: string): void {
  const own = documents.list(context, { customerId });
  if (veiled(context, documents, own).some((shown) => !own.includes(shown)))
    refuse(403, 'customer_confidential', [
      'Part of this customer’s account is confidential. Ask a colleague.',
      'Sehemu ya akaunti ya mteja huyu ni ya siri. Muulize mwenzako.',
    ]);
}
