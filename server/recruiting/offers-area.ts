/*
 * Keeps job offers and walks each from draft to sent and on to accepted or declined. Update is
 * left out of the collection routes, so here the status moves only through its own route, which
 * checks the order of steps. Expiry is not written to the record but worked out from the day
 * whenever an offer is shown or moved. Acceptance reaches furthest: it settles the terms and moves
 * the candidate to hired.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { offerInput, offerStep, type Offer } from '#contract/recruiting/offer.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { noteActivity, stateInSwahili } from './activity.ts';
import { moveCandidate, settleTerms } from './hiring.ts';
import { candidates, offers, requisitions } from './records.ts';

/**
 * Gives for each requested status the one status it may follow. Nothing follows accepted, declined
 * or expired, so those are final.
 */
const STATUS_BEFORE = { sent: 'draft', accepted: 'sent', declined: 'sent' };

/** An unanswered offer stands through its expiry day. */
function statusToday({ status, expiryDate }: Offer): Offer['status'] {
  // An accepted or declined offer keeps its status whatever the day, and one without an expiry day
  // never lapses. With expiry on the 10th, the strict comparison first holds on the 11th.
  const isUnanswered = status === 'draft' || status === 'sent';
  return isUnanswered && expiryDate && expiryDate < today() ? 'expired' : status;
}

export const offersArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(offers, {
      path: '/hr-payroll/offers',
      listKey: 'offers',
      omit: ['update', 'delete'],
      body: offerInput,
      // Set after the spread, so a new offer starts as a draft whatever the input holds.
      prepare: (_context, input) => ({ ...input, status: 'draft' as const }),
      // The title is reached from offer to candidate to job, and stays undefined if a link is
      // gone.
      present: (context, offer) => ({
        ...offer,
        requisitionTitle: requisitions.find(context, candidates.find(context, offer.candidateId)?.requisitionId)?.title,
        status: statusToday(offer),
      }),
      afterSave(context, { candidateId }) {
        const candidate = candidates.get(context, candidateId);
        noteActivity(context, candidate, 'offer_created', [
          `Offer drafted for ${candidate.fullName}`,
          `Rasimu ya ofa ya ${candidate.fullName} imeandaliwa`,
        ]);
      },
    }),

    serve('POST /hr-payroll/offers/:offerId/status', { body: v.object({ status: offerStep }) }, (context) => {
      const { status } = context.body;
      const offer = offers.get(context, context.params.offerId);
      // Compares today's status, not the stored one, so a stored 'sent' that has lapsed cannot be
      // accepted.
      if (statusToday(offer) !== STATUS_BEFORE[status]) {
        refuse(409, 'wrong_offer_status', [
          `This offer is ${statusToday(offer)} and cannot be marked ${status}.`,
          `Hali ya ofa hii ni "${statusInSwahili(statusToday(offer))}" na haiwezi kuwa "${statusInSwahili(status)}".`,
        ]);
      }
      offers.update(context, offer.offerId, { status });
      const candidate = candidates.get(context, offer.candidateId);
      noteActivity(context, candidate, `offer_${status}`, [
        `Offer to ${candidate.fullName} ${status}`,
        `Ofa ya ${candidate.fullName} ${stateInSwahili(status)}`,
      ]);
      if (status !== 'accepted') return { ok: true };
      settleTerms(context, candidate, offer);
      // What the move returns joins the reply, such as the createdEmployee of a new hire.
      return { ok: true, ...moveCandidate(context, candidate, 'hired', offer) };
    }),
  ],
});
