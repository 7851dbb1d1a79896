/*
 * Makes a link with which a customer enters the portal. The member's role is checked first, then
 * that the customer exists and that the member may deal with the whole account, and only then is a
 * token issued and the act recorded.
 */
import { canMintCustomerLoginLink, CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import { DAY_MS } from '#contract/durations.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { issueToken } from '#server/platform/company/tokens.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { addresseeOf } from './link-addressee.ts';
import { customers } from './party-books.ts';
import { requireWholeAccount } from './whole-account.ts';

/**
 * A link lapses three days after it is made.
 */
const LINK = { kind: 'customer-portal-link', lifetimeMs: 3 * DAY_MS };

export const customerPortalLinkArea = defineArea({
  modules: ['accounting'],
  routes: [
    serve('POST /accounting/customers/:customerId/portal-link', (context) => {
      if (!canMintCustomerLoginLink(context.member)) {
        refuse(403, 'role_required', [
          'Only an administrator or an accountant can create a portal link.',
          'Ni msimamizi au mhasibu pekee anayeweza kuunda kiungo cha portal.',
        ]);
      }
      const customer = customers.get(context, context.params.customerId);
      const { customerId, displayName } = customer;
      requireWholeAccount(context, customerId);
      // The token remembers the phone, the e-mail and the portal's state of this moment, so that
      // `isStillFor` can later tell whether they have changed.
      const { token, expiresAt } = issueToken(context, customerId, {
        ...LINK,
        details: { addressee: addresseeOf(customer) },
      });
      // Records whose link was made, but not the token, which would open the portal.
      recordAudit(context, {
        entityType: 'customer',
        entityId: customerId,
        action: 'portal link created',
        summary: displayName,
      });
      return { magicLinkUrl: `${CUSTOMER_PORTAL}?token=${token}`, expiresAt };
    }),
  ],
});
