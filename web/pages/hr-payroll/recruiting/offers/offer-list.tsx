import type { HireReply } from '#contract/recruiting/candidate.ts';
import type { Offer, OfferStep } from '#contract/recruiting/offer.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/resource.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { employees } from '#features/hr/people.ts';
import { Avatar } from '#ui/avatar.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/layout.tsx';
import type { Action } from '#ui/menu.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Screen } from '#ui/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { findCandidate, offers, recordPath, recruitingRecords } from '../recruiting-records.ts';
import { failed } from '../recruiting-terms.ts';
import { openCreateOffer } from './offer-dialog.tsx';

const OFFER_STATUSES = vocabulary<Offer['status']>({
  draft: ['Draft', 'Rasimu', 'neutral'],
  sent: ['Sent', 'Imetumwa', 'info'],
  accepted: ['Accepted', 'Imekubaliwa', 'success'],
  declined: ['Declined', 'Imekataliwa', 'warning'],
  expired: ['Expired', 'Imeisha muda', 'warning'],
});

const nameOf = (offer: Offer) =>
  offer.candidateName ?? findCandidate(offer.candidateId)?.fullName ?? lang('Candidate', 'Mwombaji');

const columns = (): Column<Offer>[] => [
  {
    header: lang('Candidate', 'Mwombaji'),
    value: nameOf,
    strong: true,
    cell: (offer) => (
      <Row wrap={false}>
        <Avatar name={nameOf(offer)} size="small" />
        {nameOf(offer)}
      </Row>
    ),
  },
  textColumn(
    lang('Job', 'Kazi'),
    (offer) => offer.requisitionTitle ?? findCandidate(offer.candidateId)?.requisitionTitle,
    {
      detail: (offer) => offer.note,
    },
  ),
  {
    ...numberColumn(lang('Base Salary', 'Mshahara wa Msingi'), (offer: Offer) => offer.baseSalary),
    cell: (offer) => `${offer.currency || 'TZS'} ${formatNumber(offer.baseSalary, 2)}`,
  },
  dateColumn(lang('Start', 'Kuanza'), (offer) => offer.startDate),
  dateColumn(lang('Expiry', 'Kuisha'), (offer) => offer.expiryDate),
  badgeColumn(WORDS.status(), (offer) => OFFER_STATUSES.look(offer.status)),
];

function outcomeText(status: OfferStep, { createdEmployee }: HireReply): string {
  if (status !== 'accepted') return lang(`Offer ${status}`, `Ofa ${OFFER_STATUSES.label(status).toLowerCase()}`);
  return createdEmployee
    ? lang('Offer accepted → hired → employee created', 'Ofa imekubaliwa → ameajiriwa → mfanyakazi ameundwa')
    : lang('Offer accepted → candidate hired', 'Ofa imekubaliwa → mwombaji ameajiriwa');
}

function setOfferStatus({ offerId }: Offer, status: OfferStep) {
  return runRequest({
    request: () => hrApi.post<HireReply>(`${recordPath('offers', offerId)}/status`, { status }),
    success: (reply) => outcomeText(status, reply),
    failure: failed(),
    reload: [recruitingRecords, employees],
  });
}

function rowActions(offer: Offer): Action[] {
  if (offer.status === 'draft') return [{ label: WORDS.send(), run: () => setOfferStatus(offer, 'sent') }];
  if (offer.status !== 'sent') return [];
  return [
    { label: lang('Accept', 'Kubali'), run: () => setOfferStatus(offer, 'accepted') },
    { label: lang('Decline', 'Kataa'), danger: true, run: () => setOfferStatus(offer, 'declined') },
  ];
}

export function View() {
  useFresh(recruitingRecords);
  return (
    <Screen
      id="rec-view-offers"
      title={lang('Offers', 'Ofa za kazi')}
      mainAction={{ label: lang('Create Offer', 'Unda Ofa'), run: () => openCreateOffer() }}
    >
      <RecordList
        source={offers}
        rowKey={(offer) => offer.offerId}
        columns={columns()}
        rowActions={rowActions}
        empty={lang('No offers yet.', 'Bado hakuna ofa.')}
      />
    </Screen>
  );
}
