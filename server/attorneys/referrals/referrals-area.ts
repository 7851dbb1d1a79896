/*
 * Serves the firm's referral partners, the referrals sent or received, and the fees on them. Reads
 * are narrowed to referrals the member may see, and a fee is reached through its referral, so the
 * same limit covers both. A fee's status is read through asBooked, because once it is in
 * Accounting the document there decides it. Pushing a fee creates that document and stores its id
 * on the fee. Changes to the document come back through followDocumentsOf, which corrects the
 * amount or refuses a return that no longer fits.
 */
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { canPushFee, feeMoves } from '#contract/attorneys/referral-fee-moves.ts';
import {
  feeInput,
  partnerInput,
  type Referral,
  type ReferralFee,
  referralInput,
  type ReferralPartner,
} from '#contract/attorneys/referral.ts';
import { inBoth } from '#contract/both-languages.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { isOpenTo } from '#contract/status-actions.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { getMatter, inSight, requireInSight, withCaseNames } from '../case-access.ts';
import { FIRM_AREA } from '../firm-records.ts';
import { partnerLinks, partnerSessions } from './partner-portal-area.ts';
import { asBooked, fees, partners, REFERRAL_BOOKS, referrals, type StoredPartner } from './referral-records.ts';

const permission = firmRoles.right('referrals.write');

/**
 * Ends the partner's links and sessions and issues one new link. The returned record holds the
 * sealed token, so a caller that replies with it has to take that out first.
 */
function renewToken(context: TenantContext, partnerId: string): StoredPartner {
  // Signing out comes first, since doing it after signIn would end the new link as well.
  for (const way of [partnerLinks, partnerSessions]) way.signOutEverywhere(context, partnerId);
  const { token } = partnerLinks.signIn(context, partnerId);
  return partners.update(context, partnerId, { sealedToken: context.secrets.seal(token) });
}

/** The token opens the partner's portal, so only those are told it who manage referrals and may see all of them. */
function shownPartner(context: MemberContext, { sealedToken, ...partner }: StoredPartner): ReferralPartner {
  // The sealed token was split off in the parameters, so neither branch below returns it.
  const { partnerId } = partner;
  // A partner without referrals passes this test, since every is true of an empty list. One
  // referral out of the member's sight is enough to withhold the token.
  return sealedToken && can(context, permission) && referrals.list(context, { partnerId }).every(inSight(context))
    ? { ...partner, portalToken: context.secrets.open(sealedToken) }
    : partner;
}

const visibleReferrals = (context: TenantContext) =>
  referrals.list(context, {}, { descending: true }).filter(inSight(context));
/**
 * Routes that take a referral's id go through here, so knowing the id does not get a member past
 * the limits on sight.
 */
const getReferral = (context: TenantContext, referralId: string) =>
  requireInSight(context, referrals.get(context, referralId));

/**
 * Loads the fee of the route as Accounting has it. Fetching the referral also checks that the
 * member may see it, which matters even to a caller that uses only the fee.
 */
function namedFee(context: TenantContext & { params: { feeId: string } }) {
  const fee = asBooked(context, fees.get(context, context.params.feeId));
  return { fee, referral: getReferral(context, fee.referralId) };
}

/** What the firm owes becomes a bill, and what it is owed an invoice. */
function bookFee(context: TenantContext, fee: ReferralFee, { subject }: Referral): string {
  const { firmName, email, phone } = partners.get(context, fee.partnerId);
  // A payable fee of 50,000 becomes a bill with one line of 1 × 50,000 at no tax. The source
  // fields lead followDocumentsOf back to the fee, and the returned invoiceId is what the caller
  // stores as accountingLinkId.
  return createDocument(context, {
    documentType: fee.kind === 'payable' ? 'bill' : 'invoice',
    status: 'sent',
    customerName: firmName,
    customerEmail: email,
    customerPhone: phone,
    notes: fee.notes,
    sourceModule: REFERRAL_BOOKS,
    sourceRecordId: fee.feeId,
    lines: [
      {
        description: inBoth([`Referral fee: ${subject}`, `Ada ya uelekezaji: ${subject}`]),
        quantity: 1,
        unitPrice: fee.amountTzs,
        taxRate: 0,
      },
    ],
  }).invoiceId;
}

// A document that was voided or deleted has set its fee free, which may have been settled otherwise since.
followDocumentsOf(REFERRAL_BOOKS, (context, before, after) => {
  // Say document A was voided and the fee was pushed again as document B. The fee now links to B,
  // so bringing A back into force is refused, or the fee would stand in the books twice. A fee
  // settled by hand has no link, and its old document is refused in the same way.
  const fee = fees.find(context, after.sourceRecordId);
  if (fee && isInForce(after) && !isInForce(before) && fee.accountingLinkId !== after.invoiceId)
    refuse(409, 'fee_settled_since', [
      `The referral fee on ${after.referenceNumber} has been recorded again or settled since.`,
      `Ada ya uelekezaji iliyo kwenye ${after.referenceNumber} imerekodiwa upya au imeshamalizwa.`,
    ]);
  // A sum that was typed wrong may be corrected there.
  const { subtotalAmount: amountTzs, currencyCode } = after;
  // A fee of 100,000 whose document is corrected to 120,000 becomes 120,000 too. Amounts in
  // another currency are not copied, because the fee is kept in the base currency, and neither is
  // a change that leaves the document out of force.
  if (fee && isInForce(after) && amountTzs !== before.subtotalAmount && currencyCode === BASE_CURRENCY)
    fees.update(context, fee.feeId, { amountTzs });
});

type Order = v.InferOutput<typeof referralInput>;

/**
 * Called for its refusals alone: what the lookups return is not used. A matter is looked up only
 * when the order names one.
 */
function requireKnown(context: TenantContext, { partnerId, matterId }: Order): void {
  partners.get(context, partnerId);
  if (matterId) getMatter(context, matterId);
}

/** What is still owed on it goes along to another partner firm. */
function changeReferral(context: TenantContext, { referralId }: Referral, order: Order): Referral {
  // Checked before anything is written, so that fees are not moved to a partner the lookup
  // refuses.
  requireKnown(context, order);
  const { partnerId } = order;
  // Fees that can still be pushed follow the referral to its partner. They are judged through
  // asBooked, so a fee whose document was voided counts as accrued here, while the others keep the
  // partner they were settled or booked with.
  for (const fee of fees.list(context, { referralId }))
    if (canPushFee(asBooked(context, fee))) fees.update(context, fee.feeId, { partnerId });
  // A PUT carries the whole referral. Optional fields start as undefined and the order is spread
  // last, so a summary missing from the request is passed on as undefined and does not quietly
  // keep its old text.
  const emptied = { matterId: undefined, summary: undefined, responseDueAt: undefined };
  const free = { feeFixedTzs: undefined, matterValueTzs: undefined };
  return referrals.update(context, referralId, { ...emptied, ...free, ...order });
}

/**
 * A fee cannot be set back to accrued by request. It starts so when it is recorded, and asBooked
 * returns it to that when its document is voided.
 */
const feeChange = v.object({ status: v.picklist(['paid', 'invoiced', 'cancelled']) });

export const referralsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/referral-partners', (context) => ({
      partners: partners.list(context, {}, { orderBy: 'firmName' }).map((partner) => shownPartner(context, partner)),
    })),
    serve('POST /attorneys/referral-partners', { body: partnerInput, permission }, (context) => {
      // The partner is inserted first because the link is issued to its partnerId.
      const { partnerId } = partners.insert(context, context.body);
      // A reply to a write is kept for its repeats, so it carries no token.
      const { sealedToken: _sealed, ...partner } = renewToken(context, partnerId);
      return reply(201, partner);
    }),
    serve('POST /attorneys/referral-partners/:partnerId/rotate-token', { permission }, (context) => {
      // The new token is not in the reply. A member who may have it reads it from the partner
      // list.
      renewToken(context, context.params.partnerId);
      return { ok: true };
    }),

    serve('GET /attorneys/referrals', (context) => ({
      referrals: visibleReferrals(context).map((referral) => withCaseNames(context, referral)),
    })),
    serve('POST /attorneys/referrals', { body: referralInput, permission }, (context) => {
      requireKnown(context, context.body);
      return reply(201, referrals.insert(context, context.body));
    }),
    serve('PUT /attorneys/referrals/:referralId', { body: referralInput, permission }, (context) =>
      changeReferral(context, getReferral(context, context.params.referralId), context.body),
    ),

    serve('GET /attorneys/referral-fees', (context) => {
      // Fees carry no test of sight of their own, so they are matched against the ids of the
      // referrals this member sees.
      const visible = new Set(visibleReferrals(context).map(({ referralId }) => referralId));
      const listed = fees.list(context, {}, { descending: true }).filter(({ referralId }) => visible.has(referralId));
      return { fees: listed.map((fee) => asBooked(context, fee)) };
    }),
    serve('POST /attorneys/referral-fees', { body: feeInput, permission }, (context) => {
      // The partner comes from the referral and is set after the body is spread, as is the status,
      // so a request decides neither.
      const { partnerId } = getReferral(context, context.body.referralId);
      return reply(201, fees.insert(context, { ...context.body, partnerId, status: 'accrued' }));
    }),
    serve('PATCH /attorneys/referral-fees/:feeId', { body: feeChange, permission }, (context) => {
      const { fee } = namedFee(context);
      const { status } = context.body;
      if (!isOpenTo<ReferralFee>(feeMoves[status], fee))
        refuse(409, 'invalid_status', [
          `This fee cannot be marked ${status}.`,
          `Ada hii haiwezi kuwekwa kuwa ${statusInSwahili(status)}.`,
        ]);
      // asBooked drops the link of a voided or missing document, so a link still present here
      // means that the document is in force.
      if (fee.accountingLinkId)
        refuse(409, 'fee_in_accounting', [
          'This fee is in Accounting. Record its payment there.',
          'Ada hii iko kwenye Uhasibu. Rekodi malipo yake huko.',
        ]);
      // Clearing the link matters even though namedFee may already show none. The stored fee can
      // still point to a voided document, and asBooked would then go on reading it as accrued,
      // whatever status is written here.
      return fees.update(context, fee.feeId, { status, accountingLinkId: undefined });
    }),
    serve('POST /attorneys/referral-fees/:feeId/accounting', { permission }, (context) => {
      const { fee, referral } = namedFee(context);
      if (!canPushFee(fee))
        refuse(409, 'invalid_status', [
          'This fee is settled, or is in Accounting already.',
          'Ada hii imeshalipwa, au tayari iko kwenye Uhasibu.',
        ]);
      // Only the link is stored. From then on asBooked works out invoiced, paid or cancelled from
      // the document.
      return fees.update(context, fee.feeId, { accountingLinkId: bookFee(context, fee, referral) });
    }),
  ],
});
