/*
 * Lists the claims guests send for an event, pledges and payments alike, and lets an organiser
 * approve or reject them. An approval first matches the claimant against the workspace's guests
 * and, for a payment claim, against the recorded payments. Each doubt becomes a question, and the
 * questions are joined into one confirmation before the review is posted. Both question builders
 * rest on the same guess at who the claimant is, and return an empty string when there is nothing
 * to ask.
 */
import { nameKey } from '#contract/name-key.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { Claim } from '#contract/solvane/event.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import { isOutdated, personKey, recogniseGuests } from '#contract/solvane/same-guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, perEvent, readPayments, signed, type Workspace } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { claimSearch, searchTest } from '../frame/tab-search.tsx';
import { paymentRecorderName } from '../payments/holders.ts';
import { findListedReport, findReportedPayment, paidDay } from '../payments/payment-rules.ts';
import { methodLabel, refusals, savedWithNotice, TAB_NAMES } from '../words.ts';
import { PublicLinks } from './public-links.tsx';

/**
 * The table shows this list, and questionBefore reads its data too, to judge a claim against the
 * others of the same event.
 */
const claims = perEvent((params) => eventData.rows('GET /solvane/events/:eventId/claims', 'claims', { params }));

const kinds = vocabulary({ pledge: ['Pledge', 'Ahadi'], payment: ['Payment', 'Malipo'] });

/**
 * A rejection is worded as a request to clarify because it is not final: the row still offers
 * approval for a rejected claim.
 */
const statuses = vocabulary({
  pending: ['Waiting', 'Linasubiri', 'warning'],
  approved: ['Approved', 'Limeidhinishwa', 'success'],
  rejected: ['Asked to clarify', 'Ufafanuzi umeombwa', 'neutral'],
});

/**
 * The type column and the search filter both use this text, so whatever is shown there can also be
 * searched for. The method is optional and is tested before it is labelled.
 */
const detailsOf = (claim: Claim) => dotted(claim.method && methodLabel(claim.method), claim.reference, claim.notes);

/** Whom a claim may be of: the guest of its name and number, else whoever has one of the two, its number first. */
function claimantsIn(guests: readonly Guest[], { claimantName: fullName, phone }: Claim) {
  const person = { fullName, phone };
  const known = recogniseGuests(guests, [person]).get(personKey(person));
  // Numbers must be equal as stored, while names are compared through nameKey on both sides.
  const withNumber = guests.filter((guest) => guest.phone === phone);
  const namesakes = guests.filter((guest) => nameKey(guest.fullName) === nameKey(fullName));
  // A recognised guest stands alone. Otherwise the order matters, since questionBefore asks about
  // the first entry only, so a shared number outranks a shared name.
  return { known, likely: known ? [known] : [...withNumber, ...namesakes] };
}

/** What to ask before an approval that would change a pledge, or add a guest who may be on the list already. */
function questionBefore(claim: Claim, guests: readonly Guest[]): string {
  const { kind, claimantName: fullName, phone, claimedAmountTzs } = claim;
  const amount = formatMoney(claimedAmountTzs);
  const { known, likely } = claimantsIn(guests, claim);
  const [holder] = likely;
  // Nobody on the list resembles the claimant, so the approval adds no doubt and needs no
  // question.
  if (!holder) return '';
  // A guest without a pledge counts as 0 here, so a first pledge is not treated as a change below.
  const pledged = holder.pledgeAmountTzs ?? 0;
  const present = formatMoney(pledged);
  // The number matches but the guest was not recognised, so the name on the claim differs from the
  // holder's and approval would mean a second guest on one number.
  if (!known && holder.phone === phone)
    return lang(
      `This number belongs to ${holder.fullName}, who has pledged ${present}. Add ${fullName} as another guest, with ${amount}?`,
      `Namba hii ni ya ${holder.fullName}, aliyeahidi ${present}. Ongeza ${fullName} kama mwalikwa mwingine, mwenye ${amount}?`,
    );
  // Past the check above, an unrecognised holder can only have come from the namesakes: same name,
  // different number.
  if (!known)
    return lang(
      `${holder.fullName} is on the list with the number ${formatPhone(holder.phone)}, and has pledged ${present}. Add another guest of this name, with ${amount}?`,
      `${holder.fullName} yupo kwenye orodha kwa namba ${formatPhone(holder.phone)}, na ameahidi ${present}. Ongeza mwalikwa mwingine wa jina hili, mwenye ${amount}?`,
    );
  // With 50,000 pledged, a pledge claim of 80,000 is a change and gets a question; a claim of
  // 50,000 again, or any claim against a pledge of 0, is not.
  const isChange = kind === 'pledge' && pledged > 0 && pledged !== claimedAmountTzs;
  // This comes before the plain change question so that an overtaken claim gets the more telling
  // warning, whatever its kind. Until the claims have loaded, the comparison runs against an empty
  // list.
  if (isOutdated(claim, claims.data ?? []))
    return lang(
      `${holder.fullName} has pledged ${present} since. Approve this older claim all the same?`,
      `${holder.fullName} ameahidi ${present} baada ya hapo. Idhinisha dai hili la zamani hata hivyo?`,
    );
  return isChange
    ? lang(
        `${holder.fullName} has pledged ${present}. Change the pledge to ${amount}?`,
        `${holder.fullName} ameahidi ${present}. Badilisha ahadi iwe ${amount}?`,
      )
    : '';
}

/** The treasurer may have recorded what the guest reports. */
function recordedAlready(claim: Claim, { guests, guestsById }: Workspace, payments: readonly Payment[]): string {
  // Unlike questionBefore, this passes on the whole list of likely guests, so a payment recorded
  // under the second or third of them can be found too.
  const { likely } = claimantsIn(guests, claim);
  // The second lookup runs only when the first finds nothing; either way a single payment is
  // described in the question.
  const payment = findReportedPayment(payments, likely, claim) ?? findListedReport(payments, likely, claim);
  if (!payment) return '';
  const recorded = dotted(
    guestsById.get(payment.guestId)?.fullName,
    formatMoney(payment.amountTzs),
    methodLabel(payment.method),
    formatCalendarDate(paidDay(payment)),
    paymentRecorderName(payment),
    payment.notes,
  );
  return lang(
    `This payment may be recorded already: ${recorded}. Approve it as another payment?`,
    `Huenda malipo haya yamesharekodiwa: ${recorded}. Idhinisha kama malipo mengine?`,
  );
}

function ClaimList({ workspace }: InEvent) {
  useFresh(claims);
  const matches = searchTest(claimSearch.value);
  const reviewClaim = async (claim: Claim, decision: 'approved' | 'rejected') => {
    // A rejection and a pledge approval cannot double a payment, so they skip the read and take an
    // empty successful result, which lets the lines below treat every case alike.
    const isPayment = decision === 'approved' && claim.kind === 'payment';
    const payments = isPayment ? await readPayments(workspace.params) : succeed([]);
    // Without the payments a duplicate could not be noticed, so a failed read ends the approval
    // here and nothing is posted.
    if (!payments.ok) return toast(failureText(payments, refusals()), 'error');
    const questions =
      decision === 'approved'
        ? [questionBefore(claim, workspace.guests), recordedAlready(claim, workspace, payments.data)]
        : [];
    // Both questions can arise at once, for example a shared number and a payment already
    // recorded. The filter drops the empty strings, so the joined message is empty only if neither
    // has anything to ask.
    const message = questions.filter(Boolean).join(' ');
    await runRequest({
      ...(message && { confirm: { message, danger: false } }),
      // The body carries only the decision; the claim is named by its id in the path.
      request: () =>
        eventData.call('POST /solvane/events/:eventId/claims/:claimId/review', {
          params: { ...workspace.params, claimId: claim.id },
          body: signed({ decision }),
        }),
      success: savedWithNotice,
      failure: refusals(),
    });
  };
  // The list's own search is switched off because the text comes from claimSearch, outside this
  // table. That text is also given as filterKey, so the list is told when the filter's outcome may
  // have changed.
  return (
    <Screen title={TAB_NAMES.claims()}>
      <RecordList<Claim>
        source={claims}
        rowKey={(claim) => claim.id}
        search={false}
        filter={(claim) => matches(dotted(claim.claimantName, claim.phone, detailsOf(claim)))}
        filterKey={claimSearch.value}
        filters={[statusFilter(statuses.options())]}
        empty={lang(
          'No claims yet. Share the links below with your guests.',
          'Bado hakuna madai. Watumie waalikwa viungo vilivyo hapa chini.',
        )}
        columns={[
          textColumn(WORDS.name(), (claim) => claim.claimantName, {
            strong: true,
            detail: (claim) => formatPhone(claim.phone),
          }),
          textColumn(WORDS.type(), (claim) => kinds.label(claim.kind), { detail: detailsOf, phone: 'wide' }),
          amountColumn(WORDS.amount(), (claim) => claim.claimedAmountTzs),
          dateColumn(WORDS.date(), (claim) => claim.createdAt),
          badgeColumn(WORDS.status(), (claim) => statuses.look(claim.status)),
        ]}
        rowActions={(claim) => [
          claim.status !== 'approved' && { label: WORDS.approve(), run: () => reviewClaim(claim, 'approved') },
          claim.status === 'pending' && {
            label: lang('Reject and ask to clarify', 'Kataa na omba ufafanuzi'),
            danger: true,
            run: () => reviewClaim(claim, 'rejected'),
          },
        ]}
      />
      <PublicLinks workspace={workspace} />
    </Screen>
  );
}

export const View = eventView(ClaimList, [claims]);
