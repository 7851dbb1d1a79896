import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText, wholeNumber } from '#contract/field-shapes.ts';
import { quoteSms } from '#contract/sms-credits/sms-pricing.ts';
import { returnFromSandbox, sandboxLink, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { newLinkId } from '#server/platform/store/ids.ts';
import { addSmsCredits, rateCard, smsAccount } from './sms-account.ts';

interface Checkout {
  checkoutId: string;
  quantity: number;
  total: number;
  redirectUrl: string;
  paid: boolean;
}

const checkouts = defineCollection<Checkout, 'checkoutId'>({
  name: 'sms-credit-checkouts',
  module: 'messaging',
  noun: 'checkout',
  idField: 'checkoutId',
  indexes: ['checkoutId'],
  inBackups: false,
});

/** Credits nothing: the operators add the credits once they have seen the payment. */
const topUpRequests = defineCollection<
  { requestId: string; quantity: number; paymentRef?: string | undefined },
  'requestId'
>({
  name: 'sms-top-up-requests',
  module: 'messaging',
  noun: 'top-up request',
  idField: 'requestId',
});

const checkoutInput = v.object({ quantity: wholeNumber(1), redirectUrl: v.string() });
const topUpInput = v.object({ quantity: wholeNumber(1), paymentRef: v.optional(shortText) });

/** The payment page has no session: the unguessable id in its address names the order. */
function findCheckout(services: Services, checkoutId: string) {
  return checkouts.acrossTenants(services, { checkoutId })[0] ?? refuseAsMissing('checkout');
}

export const smsCreditsArea = defineArea({
  modules: ['messaging', 'crm', 'solvane'],
  routes: [
    serve('GET /sms-credits/balance', (context) => smsAccount.read(context)),

    serve('GET /sms-pricing/schemes', () => ({ schemes: [rateCard] })),

    serve('POST /sms-credits/top-up-request', { body: topUpInput }, (context) =>
      topUpRequests.insert(context, context.body),
    ),

    serve('POST /sms-credits/checkout', { body: checkoutInput }, (context) => {
      const { quantity, redirectUrl } = context.body;
      const { total } =
        quoteSms(rateCard.tiers, quantity) ??
        refuse(400, 'quantity_out_of_range', [
          'The rate card has no price for this quantity.',
          'Orodha ya bei haina bei ya idadi hii.',
        ]);
      const checkoutId = newLinkId('checkout');
      checkouts.insert(context, { checkoutId, quantity, total, redirectUrl, paid: false });
      return { checkoutUrl: sandboxLink(`/api/sms-credits/sandbox/${checkoutId}`), total, sandbox: true };
    }),

    servePublic('GET /sms-credits/sandbox/:checkoutId', (context) => {
      const { quantity, total, paid } = findCheckout(context, context.params.checkoutId);
      return sandboxPage({
        title: inBoth(['Pay for SMS credits', 'Lipia salio la SMS']),
        facts: [
          [inBoth(['Credits', 'Salio la SMS']), quantity.toLocaleString('en-US')],
          [inBoth(['Total', 'Jumla']), `${rateCard.currency} ${total.toLocaleString('en-US')}`],
          [
            inBoth(['Status', 'Hali']),
            paid ? inBoth(['Paid', 'Imelipwa']) : inBoth(['Awaiting payment', 'Inasubiri malipo']),
          ],
        ],
        buttons: paid
          ? [['cancel', inBoth(['Back', 'Rudi'])]]
          : [
              ['pay', inBoth(['Pay', 'Lipa'])],
              ['cancel', inBoth(['Cancel', 'Ghairi'])],
            ],
      });
    }),

    servePublic(
      'POST /sms-credits/sandbox/:checkoutId',
      { body: v.object({ decision: v.picklist(['pay', 'cancel']) }) },
      (context) => {
        const checkout = findCheckout(context, context.params.checkoutId);
        if (context.body.decision === 'pay' && !checkout.paid) {
          const tenant = forTenant(context, checkout.tenantId);
          checkouts.update(tenant, checkout.checkoutId, { paid: true });
          addSmsCredits(tenant, checkout.quantity);
        }
        return returnFromSandbox(checkout.redirectUrl);
      },
    ),
  ],
});
